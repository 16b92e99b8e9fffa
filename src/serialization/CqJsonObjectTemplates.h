#pragma once

// The member templates of CqJsonObject: they cast and hand over to plain
// functions. Included by CqJsonObject.h, never alone.

#include "serialization/CqJsonObject.h"

template<class T>
void CqJsonObject::serializeValue(const std::string& key, const T& value)
{
    if constexpr (std::is_enum_v<T>)
        serializeEnum(key, value);
    else if constexpr (std::is_same_v<T, bool>)
        serializeBool(key, value);
    else if constexpr (std::is_integral_v<T>)
        serializeInt64(key, static_cast<long long>(value));
    else if constexpr (std::is_floating_point_v<T>)
        serializeDouble(key, value);
    else
        putValue(key, value);
}

template<class T>
bool CqJsonObject::deserializeValue(const std::string& key, T& value)
{
    if constexpr (std::is_enum_v<T>) {
        return deserializeEnum(key, value);
    } else if constexpr (std::is_same_v<T, bool>) {
        return deserializeBool(key, value);
    } else if constexpr (std::is_integral_v<T>) {
        // Unsigned numbers travel as the signed ones with the same bits.
        long long number = 0;
        if (!deserializeInt64(key, number))
            return false;
        value = static_cast<T>(number);
        return true;
    } else if constexpr (std::is_floating_point_v<T>) {
        return deserializeDouble(key, value);
    } else {
        return takeValue(key, value);
    }
}

template<class T>
bool CqJsonObject::deserializeWithSetter(const std::string& key, T& value,
                                         const std::function<void()>& setter)
{
    if (!deserializeValue(key, value))
        return false;
    if (setter)
        setter();
    return true;
}

template<class T>
void CqJsonObject::serializeVector(const std::string& key, const std::vector<T>& values)
{
    if (!beginVector(key))
        return;
    for (const auto& value : values)
        serializeVectorElement<T>(value);
    endVector();
}

/// `readElement` gets an index and a new value.
template<class T, class ReadElement>
bool CqJsonObject::readArray(const std::string& key, std::vector<T>& values, ReadElement readElement)
{
    unsigned long long count = 0;
    if (!deserializeArrayBegin(key) || !deserializePeekArray(count)) {
        deserializeArrayEnd();
        return false;
    }
    std::vector<T> read;
    bool isComplete = true;
    for (unsigned long long i = 0; i < count; ++i) {
        T value{};
        if (readElement(i, value))
            read.push_back(std::move(value));
        else
            isComplete = false;
    }
    deserializeArrayEnd();
    if (isComplete || !read.empty() || !isWrittenByKeyPath()) // else they are of another type
        values = std::move(read);
    return isComplete;
}

template<class T>
bool CqJsonObject::deserializeVector(const std::string& key, std::vector<T>& values)
{
    return readArray(key, values, [this](auto i, T& value) { return deserializeVectorElement(i, value); });
}

template<class T>
bool CqJsonObject::deserializeVectorElement(unsigned long long index, T& value)
{
    if (!beginElement(index))
        return false;
    const bool isRead = deserializeValue(std::string(), value);
    deserializeArrayEnd();
    return isRead;
}

template<class T>
void CqJsonObject::serializeObjectList(const std::string& key, const std::vector<T*>& objects)
{
    if (!beginObjectList(key))
        return;
    for (T* object : objects)
        reserveId(object);
    for (T* object : objects)
        serializeObject(std::string(), object);
    endVector();
}

template<class T>
void CqJsonObject::serializeObjectWeakRefList(const std::string& key, const std::vector<T*>& objects)
{
    if (!beginObjectList(key))
        return;
    for (T* object : objects)
        serializeObjectWeakRef(std::string(), object);
    endVector();
}

template<class T>
std::function<void(CqJsonObject*)> CqJsonObject::destroyer(const std::function<void(T*)>& deleter)
{
    return [deleter](CqJsonObject* object) {
        if (deleter)
            deleter(dynamic_cast<T*>(object));
        else
            delete object;
    };
}

template<class T>
bool CqJsonObject::deserializeObject(const std::string& key, T*& object, const std::function<void()>& onSet,
                                     const std::function<void(T*)>& deleter)
{
    const OwnedObject owner{isA<T>, [&object](CqJsonObject* read) { object = dynamic_cast<T*>(read); },
                            destroyer(deleter)};
    if (!readOwnedObject(key, object, owner))
        return false;
    if (onSet)
        onSet();
    return true;
}

template<class T>
bool CqJsonObject::deserializeObjectWeakRef(const std::string& key, T*& object,
                                            const std::function<void()>& onSet)
{
    bool isFound = false;
    CqJsonObject* const found = findReferencedObject(key, isFound);
    T* const typed = dynamic_cast<T*>(found);
    if (!isFound || (found && !typed))
        return false;
    object = typed;
    if (onSet)
        onSet();
    return true;
}

template<class T>
bool CqJsonObject::deserializeObjectList(const std::string& key, std::vector<T*>& objects,
                                         const std::function<void()>& onSet,
                                         const std::function<void(T*)>& deleter,
                                         const std::function<void()>& onStored, bool replacesNew)
{
    const auto store = [&objects, &onStored](const std::vector<CqJsonObject*>& read) {
        objects.clear();
        for (CqJsonObject* object : read)
            objects.push_back(dynamic_cast<T*>(object));
        if (onStored)
            onStored();
    };
    const auto present = [&objects] { return std::vector<CqJsonObject*>(objects.begin(), objects.end()); };
    const OwnedObjectList owner{present, isA<T>, store, destroyer(deleter), replacesNew};
    if (!readOwnedObjectList(key, owner))
        return false;
    if (onSet)
        onSet();
    return true;
}

template<class T>
bool CqJsonObject::deserializeObjectWeakRefList(const std::string& key, std::vector<T*>& objects,
                                                const std::function<void()>& onSet)
{
    const bool isComplete = readArray(
        key, objects, [this](auto i, T*& object) { return deserializeObjectWeakRefListElement(i, object); });
    if (isComplete && onSet)
        onSet();
    return isComplete;
}

template<class T>
bool CqJsonObject::deserializeObjectWeakRefListElement(unsigned long long index, T*& object)
{
    if (!beginElement(index))
        return false;
    const bool isRead = deserializeObjectWeakRef(std::string(), object);
    deserializeArrayEnd();
    return isRead;
}
