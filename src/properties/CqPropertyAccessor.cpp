/*
 * Reads and writes the properties of a JSON object by dotted keys, as values of many types. A
 * CqPropertyCell with the key's path stands in between: for reading, its text is a template that
 * the target fills in and the cell reads back; for writing, its text goes to the target and the
 * extra targets. Writes gather their keys and texts in a batch until propertyChanged hands them to
 * the handler. A vector is written whole, and its last text is cached for the next write to build
 * on. The accessor may be part of its own target, which copying and deleting have to respect.
 */
#include "properties/CqPropertyAccessor.h"

#include "foundation/CqAlive.h"

#include <algorithm>
#include <utility>

// The accessor and its targets.

CqPropertyAccessor::CqPropertyAccessor(CqJsonObject* target) : m_targetJsonObject(target) {}

// The target goes in by delegation; the assignment then copies the rest and settles whether that
// target was the source itself.
CqPropertyAccessor::CqPropertyAccessor(const CqPropertyAccessor& other)
    : CqPropertyAccessor(other.m_targetJsonObject)
{
    *this = other;
}

CqPropertyAccessor& CqPropertyAccessor::operator=(const CqPropertyAccessor& other)
{
    if (this == &other)
        return *this;
    // Asked for, not copied from the member. Say A targets itself, B is a copy of A and C a copy
    // of B: B's member still holds A, but its answer is B, so C is noted as the copy of an object
    // that targets itself. With the bare member, C would go on working on A.
    m_targetJsonObject = other.getTargetJsonObject();
    m_extraTargetJsonObjectsForUpdate = other.m_extraTargetJsonObjectsForUpdate;
    m_propertiesForTargetJsonObjectsToUpdate = other.m_propertiesForTargetJsonObjectsToUpdate;
    m_oldProperty = other.m_oldProperty;
    m_changedPropertyJsons = other.m_changedPropertyJsons;
    m_vectorJsonCache = other.m_vectorJsonCache;
    m_propertyChangedHandler = other.m_propertyChangedHandler;
    m_changedPropertyKeys = other.m_changedPropertyKeys;
    m_textsRead = other.m_textsRead;
    m_livingExtraTargets = other.m_livingExtraTargets;
    m_livingTargetsOfKeys = other.m_livingTargetsOfKeys;
    // Only noted: during a copy constructor this is no whole object yet.
    m_isCopyOfOwnTarget =
        m_targetJsonObject && m_targetJsonObject == dynamic_cast<const CqJsonObject*>(&other);
    return *this;
}

CqPropertyAccessor::~CqPropertyAccessor() = default;

// Worked out at each call, since the cast finds the whole object only once that is constructed.
// The copy of an object that was its own target thus works on itself, not on the source. Null when
// no target was set.
CqJsonObject* CqPropertyAccessor::getTargetJsonObject() const
{
    if (!m_isCopyOfOwnTarget)
        return m_targetJsonObject;
    // A bare accessor can be the copy of a whole object; it keeps the source.
    auto* self = dynamic_cast<CqJsonObject*>(const_cast<CqPropertyAccessor*>(this));
    return self ? self : m_targetJsonObject;
}

void CqPropertyAccessor::setTargetJsonObject(CqJsonObject* target)
{
    m_targetJsonObject = target;
    m_isCopyOfOwnTarget = false;
}

void CqPropertyAccessor::setExtraTargetJsonObjectsForUpdate(Targets targets)
{
    // Filled before the move empties `targets`. Writes go by this list, in which a deleted object
    // reads as null, so both lists must change together.
    m_livingExtraTargets = {targets.begin(), targets.end()};
    m_extraTargetJsonObjectsForUpdate = std::move(targets);
}

void CqPropertyAccessor::setPropertiesForTargetJsonObjectsToUpdate(
    const std::map<std::string, Targets>& targets)
{
    m_propertiesForTargetJsonObjectsToUpdate = targets;
    m_livingTargetsOfKeys.clear();
    for (const auto& [key, objects] : targets)
        m_livingTargetsOfKeys[key] = {objects.begin(), objects.end()};
}

const CqPropertyAccessor::LivingTargets&
CqPropertyAccessor::obtainExtraTargetJsonObjectsForUpdate(const std::string& key) const
{
    // A key with targets of its own doesn't get the general ones as well, and an empty list of its
    // own means no extra targets. The key has to match as a whole: a list for "a" doesn't serve
    // "a.b".
    const auto own = m_livingTargetsOfKeys.find(key);
    return own == m_livingTargetsOfKeys.end() ? m_livingExtraTargets : own->second;
}

// The batch.

void CqPropertyAccessor::markOldProperty()
{
    // The first call in a batch takes the snapshot and later ones keep it, until propertyChanged
    // clears it. To hold the state before the batch, it has to come before the first write. A
    // target must be set.
    if (m_oldProperty.empty())
        m_oldProperty = getTargetJsonObject()->obtainJsonStringProperties();
}

void CqPropertyAccessor::propertyChanged(bool notify)
{
    // Taken out first, so that writes by the handler gather in lists of their own. The two run
    // side by side: the text at an index belongs to the key there. Without `notify` the batch is
    // dropped unreported.
    const std::vector<std::string> keys = std::exchange(m_changedPropertyKeys, {});
    const std::vector<std::string> jsons = std::exchange(m_changedPropertyJsons, {});
    m_vectorJsonCache.clear();
    if (notify && m_propertyChangedHandler) {
        // Copied first: the handler may replace itself or delete the target, and
        // this accessor with it.
        const CqAlive<CqPropertyAccessor> self(this);
        const PropertyChangedHandler handler = m_propertyChangedHandler;
        const std::string oldProperty = m_oldProperty;
        handler(keys, oldProperty, jsons);
        if (!self)
            return;
    }
    m_oldProperty.clear();
}

void CqPropertyAccessor::registerPropertyChangedHandler(PropertyChangedHandler handler)
{
    m_propertyChangedHandler = std::move(handler);
}

// The way of a value.

void CqPropertyAccessor::obtainKeyPath(const std::string& key, std::vector<std::string>& pieces) const
{
    pieces.clear();
    // A dot at the end starts no further piece.
    for (std::size_t begin = 0; begin < key.size();) {
        // Without a further dot the piece reaches to the end. "a.b." gives "a" and "b", "a..b" has
        // an empty piece in between, and an empty key gives no pieces.
        const std::size_t end = std::min(key.find('.', begin), key.size());
        pieces.push_back(key.substr(begin, end - begin));
        begin = end + 1;
    }
}

template<class T>
CqPropertyCell<T> CqPropertyAccessor::makeCell(const std::string& key, bool isArray) const
{
    CqPropertyCell<T> cell;
    cell.setIsArray(isArray);
    obtainKeyPath(key, cell.getKeyPath());
    return cell;
}

namespace
{

/// A value with all its parts: the target writes only members that the template
/// names, down to the rows of a hint.
template<class T>
T sample()
{
    return {};
}

template<>
CqHintInfo sample()
{
    CqHintInfo hint;
    hint.addRow(CqHintRowInfo());
    return hint;
}

} // namespace

/// The target writes the member that the cell names, and the cell reads it.
template<class T>
void CqPropertyAccessor::readTarget(CqPropertyCell<T>& cell) const
{
    // The sample makes the template name the member with its parts. It has to go again before the
    // answer is read, so that it isn't taken for a value of the target.
    cell.getValues().push_back(sample<T>());
    const std::string templateText = cell.obtainJsonStringProperties();
    cell.getValues().clear();

    constexpr bool noDefaults = false;
    constexpr bool withHandles = true;
    const std::string answer = getTargetJsonObject()->obtainJsonStringFromTemplate(
        CqJsonObjectUseCase::Properties, templateText, noDefaults, withHandles);
    cell.readByKeyPath(answer);
}

/// A text that was read into the target has brought vectors of its own. True when there was one since the
/// last call.
bool CqPropertyAccessor::forgetReplacedVectors(const CqJsonObject& target)
{
    // The exchange takes over the target's number and compares the one from before, so a change is
    // reported once. A text may have replaced any vector, so the whole cache goes.
    if (std::exchange(m_textsRead, target.m_textsRead) == target.m_textsRead)
        return false;
    m_vectorJsonCache.clear();
    return true;
}

/// Everybody reads the cell's text, and the batch gets it.
void CqPropertyAccessor::updateTargets(const std::string& key, CqJsonObject& cell, bool isVector)
{
    const std::string json = cell.obtainJsonStringProperties();

    // A setter may delete any of these objects, even the one we are part of.
    const CqAlive<CqPropertyAccessor> self(this);
    CqJsonObject* const target = getTargetJsonObject();
    // Brings the number of texts up to date, so that the call at the end notices those read during
    // the write itself.
    forgetReplacedVectors(*target);
    // The target comes first, which the last condition below relies on, and isn't written twice
    // when it is among the extra ones too. The list is a copy, since a setter may give this
    // accessor other targets meanwhile.
    std::vector<CqAlive<CqJsonObject>> receivers{target};
    for (const auto& extra : obtainExtraTargetJsonObjectsForUpdate(key))
        if (extra.get() != target)
            receivers.push_back(extra);
    for (const auto& receiver : receivers)
        if (CqJsonObject* const object = receiver.get())
            object->writeByKeyPath(json);
    if (!self)
        return;

    m_changedPropertyKeys.push_back(key);
    m_changedPropertyJsons.push_back(json);
    // Kept if the target still lives and has read no text meanwhile, which could have brought
    // another vector. The order matters: forgetReplacedVectors looks into the target.
    if (isVector && receivers.front() && !forgetReplacedVectors(*target))
        m_vectorJsonCache[key] = json;
}

// On failure `value` stays as it was. A single value is read as index 0 of a cell that isn't an
// array.
template<class T>
bool CqPropertyAccessor::obtainValueImpl(const std::string& key, T& value, int index, bool isArray)
{
    if (index < 0)
        return false;
    auto cell = makeCell<T>(key, isArray);
    readTarget(cell);
    auto& values = cell.getValues();
    if (index >= static_cast<int>(values.size()))
        return false;
    value = std::move(values[index]);
    return true;
}

// Reads the whole vector to count it, as obtainValueImpl does for one element; neither uses the
// cache.
template<class T>
int CqPropertyAccessor::obtainVectorCountImpl(const std::string& key)
{
    auto cell = makeCell<T>(key, true);
    readTarget(cell);
    return static_cast<int>(cell.getValues().size());
}

template<class T>
void CqPropertyAccessor::updateValueImpl(const std::string& key, T value)
{
    auto cell = makeCell<T>(key, false);
    cell.getValues().push_back(std::move(value));
    updateTargets(key, cell, false);
}

// Changes one element and writes the whole vector again. With 5 and 6 in it, a 9 for index 1 gives
// 5, 9; for index 2, 7 or -1 it goes to the end and gives 5, 6, 9.
template<class T>
void CqPropertyAccessor::updateVectorValueImpl(const std::string& key, T value, int index)
{
    auto cell = makeCell<T>(key, true);
    // Comes before the look into the cache, which may hold a vector that a text has since
    // replaced.
    forgetReplacedVectors(*getTargetJsonObject());
    const auto cached = m_vectorJsonCache.find(key);
    // The last write may have had another type, which the target has not taken.
    if (cached == m_vectorJsonCache.end() || !cell.readByKeyPath(cached->second))
        readTarget(cell);
    auto& values = cell.getValues();
    if (index >= 0 && index < static_cast<int>(values.size()))
        values[index] = std::move(value);
    else
        values.push_back(std::move(value));
    updateTargets(key, cell, true);
}

// A cell without values writes an empty vector. An updateVectorValue with index 0 then appends,
// since 0 isn't below the size of 0, so a vector can be filled anew by counting up from 0.
template<class T>
void CqPropertyAccessor::clearVectorImpl(const std::string& key)
{
    auto cell = makeCell<T>(key, true);
    updateTargets(key, cell, true);
}

// An object is reached by its handle, a number under the key with `_PTR_` at its end. The handle 0
// is a success and gives null; one for which no object is found is a failure and leaves `*object`
// alone.
bool CqPropertyAccessor::obtainObject(const std::string& key, CqJsonObject** object)
{
    long long handle = 0;
    if (!obtainValue(key + "_PTR_", handle))
        return false;
    CqJsonObject* const found = CqJsonObject::obtainObjectByHandle(handle);
    if (handle != 0 && !found)
        return false;
    *object = found;
    return true;
}

// The operations of each value type.

#define CQ_DEFINE_VALUE_OPERATIONS(T, Name)                                                 \
    bool CqPropertyAccessor::obtainValue(const std::string& key, T& value)                  \
    {                                                                                       \
        return obtainValueImpl(key, value, 0, false);                                       \
    }                                                                                       \
    bool CqPropertyAccessor::obtainVectorValue(const std::string& key, T& value, int index) \
    {                                                                                       \
        return obtainValueImpl(key, value, index, true);                                    \
    }                                                                                       \
    int CqPropertyAccessor::obtain##Name##VectorCount(const std::string& key)               \
    {                                                                                       \
        return obtainVectorCountImpl<T>(key);                                               \
    }                                                                                       \
    void CqPropertyAccessor::updateValue(const std::string& key, T value)                   \
    {                                                                                       \
        updateValueImpl<T>(key, std::move(value));                                          \
    }                                                                                       \
    void CqPropertyAccessor::updateVectorValue(const std::string& key, T value, int index)  \
    {                                                                                       \
        updateVectorValueImpl<T>(key, std::move(value), index);                             \
    }

// Each value type needs a line of its own. The count takes no value that could choose an overload,
// so the second argument goes into the function's name, as in obtainUInt64VectorCount.
CQ_DEFINE_VALUE_OPERATIONS(bool, Bool)
CQ_DEFINE_VALUE_OPERATIONS(std::string, String)
CQ_DEFINE_VALUE_OPERATIONS(int, Int)
CQ_DEFINE_VALUE_OPERATIONS(unsigned int, UInt)
CQ_DEFINE_VALUE_OPERATIONS(long long, Int64)
CQ_DEFINE_VALUE_OPERATIONS(unsigned long long, UInt64)
CQ_DEFINE_VALUE_OPERATIONS(double, Double)
CQ_DEFINE_VALUE_OPERATIONS(CqPoint, CqPoint)
CQ_DEFINE_VALUE_OPERATIONS(CqSize, CqSize)
CQ_DEFINE_VALUE_OPERATIONS(CqRect, CqRect)
CQ_DEFINE_VALUE_OPERATIONS(CqColor, CqColor)
CQ_DEFINE_VALUE_OPERATIONS(CqFont, CqFont)
CQ_DEFINE_VALUE_OPERATIONS(CqTextProperty, CqTextProperty)
CQ_DEFINE_VALUE_OPERATIONS(CqHintInfo, CqHintInfo)

#undef CQ_DEFINE_VALUE_OPERATIONS

#define CQ_DEFINE_CLEAR(T, Name)                                       \
    void CqPropertyAccessor::clearVector##Name(const std::string& key) \
    {                                                                  \
        clearVectorImpl<T>(key);                                       \
    }

CQ_DEFINE_CLEAR(bool, Bool)
CQ_DEFINE_CLEAR(std::string, String)
CQ_DEFINE_CLEAR(int, Int)
CQ_DEFINE_CLEAR(unsigned int, UInt)
CQ_DEFINE_CLEAR(long long, Int64)
CQ_DEFINE_CLEAR(unsigned long long, UInt64)
CQ_DEFINE_CLEAR(double, Double)

#undef CQ_DEFINE_CLEAR

// The operations of each enumeration, by value and by name.

namespace
{

// `read` gets a variable of the enumeration, which selects the overload for it. `name` changes
// only on success.
template<class E, class Read>
bool obtainName(std::string& name, Read read)
{
    E value{};
    if (!read(value))
        return false;
    name = CqEnum::toString(value);
    return true;
}

// A name that the enumeration doesn't know writes nothing: no target changes and the batch gets no
// entry.
template<class E, class Write>
void updateByName(const std::string& name, Write write)
{
    E value{};
    if (CqEnum::fromString(name, value))
        write(value);
}

} // namespace

// A name is turned into its value before a write and made from it after a read, so both forms
// share the templates and their rules for indexes, batch and cache.
#define CQ_DEFINE_ENUM_OPERATIONS(E)                                                                       \
    bool CqPropertyAccessor::obtainEnum(const std::string& key, E& value)                                  \
    {                                                                                                      \
        return obtainValueImpl(key, value, 0, false);                                                      \
    }                                                                                                      \
    bool CqPropertyAccessor::obtainVectorEnum(const std::string& key, E& value, int index)                 \
    {                                                                                                      \
        return obtainValueImpl(key, value, index, true);                                                   \
    }                                                                                                      \
    int CqPropertyAccessor::obtain##E##VectorCount(const std::string& key)                                 \
    {                                                                                                      \
        return obtainVectorCountImpl<E>(key);                                                              \
    }                                                                                                      \
    void CqPropertyAccessor::updateEnum(const std::string& key, E value)                                   \
    {                                                                                                      \
        updateValueImpl(key, value);                                                                       \
    }                                                                                                      \
    void CqPropertyAccessor::updateVectorEnum(const std::string& key, E value, int index)                  \
    {                                                                                                      \
        updateVectorValueImpl(key, value, index);                                                          \
    }                                                                                                      \
    bool CqPropertyAccessor::obtain##E##String(const std::string& key, std::string& name)                  \
    {                                                                                                      \
        return obtainName<E>(name, [&](E& value) { return obtainValueImpl(key, value, 0, false); });       \
    }                                                                                                      \
    bool CqPropertyAccessor::obtainVector##E##String(const std::string& key, std::string& name, int index) \
    {                                                                                                      \
        return obtainName<E>(name, [&](E& value) { return obtainVectorEnum(key, value, index); });         \
    }                                                                                                      \
    void CqPropertyAccessor::update##E##String(const std::string& key, std::string name)                   \
    {                                                                                                      \
        updateByName<E>(name, [&](E value) { updateEnum(key, value); });                                   \
    }                                                                                                      \
    void CqPropertyAccessor::updateVector##E##String(const std::string& key, std::string name, int index)  \
    {                                                                                                      \
        updateByName<E>(name, [&](E value) { updateVectorEnum(key, value, index); });                      \
    }

// The argument serves as a type and is also pasted into function names, as in
// obtainCqAlignVectorCount, so it has to be a plain name without `::`.
CQ_DEFINE_ENUM_OPERATIONS(CqRectEdge)
CQ_DEFINE_ENUM_OPERATIONS(CqTextOption)
CQ_DEFINE_ENUM_OPERATIONS(CqAlign)
CQ_DEFINE_ENUM_OPERATIONS(CqPosition)
CQ_DEFINE_ENUM_OPERATIONS(CqHintPosition)
CQ_DEFINE_ENUM_OPERATIONS(CqArrangement)
CQ_DEFINE_ENUM_OPERATIONS(CqSymbolStyle)

#undef CQ_DEFINE_ENUM_OPERATIONS
