#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"
#include "foundation/CqFixedInt64.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqInsets.h"
#include "foundation/CqLiving.h"
#include "foundation/CqPoint.h"
#include "foundation/CqRect.h"
#include "foundation/CqSize.h"
#include "serialization/CqJsonObjectFactory.h"

#include <functional>
#include <stack>
#include <string>
#include <type_traits>
#include <vector>

class CqJsonReader;
class CqJsonValue;
class CqJsonWriter;
template<class T>
class CqFields;
template<class Entry>
class CqEntryLists;

/// Base of every class that has a JSON text.
///
/// A class takes part with the hooks below: it writes its values one by one in
/// `customSerialize` and reads the same keys in `customDeserialize`, or it lists
/// them once in a `CqFields` table that does both. Reading never builds an
/// object from nothing: a text changes in a present object what it names.
///
/// Writers do nothing and readers return false outside a write or a read.
/// Readers return true when they applied the member, and leave their target
/// alone otherwise.
class CQ_API CqJsonObject : public CqLiving
{
public:
    CqJsonObject() = default;
    /// Copies the id and the version that was read, nothing else.
    CqJsonObject(const CqJsonObject& other);
    CqJsonObject& operator=(const CqJsonObject& other);
    /// Changes nothing: the object stays who it is.
    CqJsonObject& operator=(CqJsonObject&&) { return *this; }
    ~CqJsonObject() override;

    // Hooks.

    virtual void customSerialize() = 0;
    /// The name of the class in texts.
    virtual std::string customSerializeTypeID() = 0;
    /// "major.minor"; empty: the class has no version and reads every text.
    virtual std::string customSerializeVersion();
    virtual bool customDeserialize() = 0;

    // Writing. All give compact JSON text.

    std::string obtainJsonString();
    /// The properties form for `Properties`, else the same as without use case.
    std::string obtainJsonString(CqJsonObjectUseCase useCase);
    /// The object's own values: no ids, no owned objects, no references.
    std::string obtainJsonStringProperties();
    /// Leaves out what a fresh object of the same type has, too, with its parts.
    std::string obtainJsonStringNoDefaults();
    /// To compare texts. Who reads one leaves its lists of objects, such as children,
    /// as they are.
    std::string obtainJsonStringNoObjectIDs();
    /// Only the key paths that `templateText` holds; all when it doesn't parse.
    std::string obtainJsonStringFromTemplate(CqJsonObjectUseCase useCase, const std::string& templateText,
                                             bool noDefaults, bool pointerAddress);
    /// The text of a fresh object of this type; empty when no text can create it.
    std::string obtainJsonStringDefaults();

    // Reading. False when the text doesn't parse or a member was not applied;
    // a text that holds only some members therefore often gives false.

    /// Without a factory no owned object and no reference is read. The page of another file goes into a new
    /// diagram: charts that stay keep their provider. In texts that are written by hand, each object of a list
    /// needs a number as its `_ID_`.
    bool loadJsonString(const std::string& text, CqJsonObjectFactory* factory);
    /// The same in the properties use case: value objects take over just the
    /// fields that the text holds.
    bool loadJsonStringProperties(const std::string& text, CqJsonObjectFactory* factory);
    /// Makes a factory of its own when it gets none. Afterwards the objects that
    /// `resetIds` returns lose their ids.
    bool loadJsonString(CqJsonObjectUseCase useCase, const std::string& text, CqJsonObjectFactory* factory,
                        std::function<std::vector<CqJsonObject*>()> resetIds);
    /// False for good once a text was too new for the class.
    bool getDeserializedObjectIsCompatible() const { return m_isCompatible; }

    /// Null for 0, a dead object or a number that never was a handle.
    static CqJsonObject* obtainObjectByHandle(long long handle);

    /// An object as it stands in a text, without being read.
    struct PeekedObject
    {
        long long id = 0;
        std::string typeId;
        int parent = -1; ///< whose list holds it, as an index; -1: the list itself
    };

protected:
    // Writers.

    void serializeString(const std::string& key, const std::string& value);
    void serializeInt64(const std::string& key, long long value);
    void serializeInt64(const std::string& key, int value);
    template<CqFixedInt64 T>
    void serializeInt64(const std::string& key, T value)
    {
        serializeValue(key, value);
    }
    void serializeDouble(const std::string& key, double value);
    void serializeBool(const std::string& key, bool value);
    void serializeNull(const std::string& key);
    void serializeObjectVersion(const std::string& version);

    void serializeCqPoint(const std::string& key, CqPoint value);
    void serializeCqSize(const std::string& key, CqSize value);
    void serializeCqRect(const std::string& key, CqRect value);
    void serializeCqColor(const std::string& key, CqColor value);
    void serializeCqMargin(const std::string& key, CqMargin value);
    void serializeCqPadding(const std::string& key, CqPadding value);
    void serializeCqFont(const std::string& key, const CqFont& value);
    void serializeCqTextProperty(const std::string& key, const CqTextProperty& value);
    void serializeCqHintInfo(const std::string& key, const CqHintInfo& value);
    void serializeCqHintRowInfo(const std::string& key, const CqHintRowInfo& value);

    /// By name; a value without a name gives an empty text.
    template<class E>
    void serializeEnum(const std::string& key, E value)
    {
        serializeString(key, CqEnum::toString<E>(value));
    }
    /// Any type that has a writer: vectors, enumerations and value types too.
    template<class T>
    void serializeValue(const std::string& key, const T& value);
    template<class T>
    void serializeVector(const std::string& key, const std::vector<T>& values);
    template<class T>
    void serializeVectorElement(const T& value)
    {
        serializeValue(std::string(), value);
    }

    /// An owned object, whole; null gives null.
    void serializeObject(const std::string& key, CqJsonObject* object);
    /// A reference to an object that somebody else owns.
    void serializeObjectWeakRef(const std::string& key, CqJsonObject* object);
    template<class T>
    void serializeObjectList(const std::string& key, const std::vector<T*>& objects);
    template<class T>
    void serializeObjectWeakRefList(const std::string& key, const std::vector<T*>& objects);

    /// Open a container whose key comes with its end. Pair them.
    void serializeObjectBegin();
    void serializeObjectEnd(const std::string& key);
    void serializeArrayBegin();
    void serializeArrayEnd(const std::string& key);

    CqJsonObjectUseCase getSerializeUseCase() const;

    // Readers.

    bool deserializeString(const std::string& key, std::string& value);
    /// Any integer of 64 bits; the shorter target takes its low 32 bits.
    bool deserializeInt64(const std::string& key, int& value);
    bool deserializeInt64(const std::string& key, long long& value);
    template<CqFixedInt64 T>
    bool deserializeInt64(const std::string& key, T& value)
    {
        return deserializeValue(key, value);
    }
    bool deserializeDouble(const std::string& key, double& value);
    bool deserializeBool(const std::string& key, bool& value);
    /// True when the member is there and null; reads nothing.
    bool deserializeIsNull(const std::string& key);
    bool deserializeObjectVersion(std::string& version);

    bool deserializeCqPoint(const std::string& key, CqPoint& value);
    bool deserializeCqSize(const std::string& key, CqSize& value);
    bool deserializeCqRect(const std::string& key, CqRect& value);
    bool deserializeCqColor(const std::string& key, CqColor& value);
    bool deserializeCqMargin(const std::string& key, CqMargin& value);
    bool deserializeCqPadding(const std::string& key, CqPadding& value);
    bool deserializeCqFont(const std::string& key, CqFont& value);
    bool deserializeCqTextProperty(const std::string& key, CqTextProperty& value);
    bool deserializeCqHintInfo(const std::string& key, CqHintInfo& value);
    bool deserializeCqHintRowInfo(const std::string& key, CqHintRowInfo& value);

    template<class E>
    bool deserializeEnum(const std::string& key, E& value)
    {
        std::string name;
        return deserializeString(key, name) && CqEnum::fromString<E>(name, value);
    }
    /// Any type that has a reader. Start `value` from the current one: a partial
    /// text keeps what it does not name.
    template<class T>
    bool deserializeValue(const std::string& key, T& value);
    /// Runs the setter only after a successful read. Start `value` as above.
    template<class T>
    bool deserializeWithSetter(const std::string& key, T& value, const std::function<void()>& setter);
    /// An array replaces the whole vector; elements that don't read are left out
    /// and make the result false.
    template<class T>
    bool deserializeVector(const std::string& key, std::vector<T>& values);
    template<class T>
    bool deserializeVectorElement(unsigned long long index, T& value);

    /// Reads an owned object into the present one, or into a new one when the
    /// text names another object. The present one is destroyed (by `deleter`
    /// where there is one) only when a new one has taken its place. `onSet` runs
    /// after a successful read.
    template<class T>
    bool deserializeObject(const std::string& key, T*& object, const std::function<void()>& onSet = {},
                           const std::function<void(T*)>& deleter = {});
    /// Finds the object among those read so far: not yet one in a later panel of the
    /// page. An object that is no T is not taken.
    template<class T>
    bool deserializeObjectWeakRef(const std::string& key, T*& object,
                                  const std::function<void()>& onSet = {});
    /// Makes the list hold the text's objects in the text's order. Present ones
    /// that the text names stay, the others are destroyed (by `deleter` where
    /// there is one, after they have left the list). Where none of the present ones
    /// has an id, they are matched by type, and only with `replacesNew` the others go.
    /// `onStored` runs when the list is complete, before its objects are read; `onSet`
    /// at the end, only when every element was read.
    template<class T>
    bool deserializeObjectList(const std::string& key, std::vector<T*>& objects,
                               const std::function<void()>& onSet = {},
                               const std::function<void(T*)>& deleter = {},
                               const std::function<void()>& onStored = {}, bool replacesNew = false);
    template<class T>
    bool deserializeObjectWeakRefList(const std::string& key, std::vector<T*>& objects,
                                      const std::function<void()>& onSet = {});
    template<class T>
    bool deserializeObjectWeakRefListElement(unsigned long long index, T*& object);
    /// Whether the text refers to `object` under `key`, for owners that keep it anyway. One that has
    /// the same id counts as this one.
    bool deserializeRefersTo(const std::string& key, const CqJsonObject* object);

    /// All objects of a list, then those of the lists under the same key within
    /// them, and so on: each depth in the order of the text.
    std::vector<PeekedObject> deserializePeekObjectTree(const std::string& key);

    /// For owners that know who an element of the text is: during this read the
    /// list of `owner` takes this object for it, which must stand in no list. Null
    /// takes the offer back.
    void offerObject(const CqJsonObject& owner, long long id, CqJsonObject* object);
    /// Whether the read under way has a factory: owned objects and references are
    /// left alone without one.
    bool readsObjects() const;
    /// Whether the object that is being read has died of it: a setter may have run a
    /// handler of the host. Whoever reads on after a base class asks this first,
    /// since nothing of the object may be touched any more:
    ///
    /// ```cpp
    /// bool isComplete = CqObject::customDeserialize();
    /// if (hasDiedInRead())
    ///     return false;
    /// ```
    static bool hasDiedInRead();

    /// Id and type id of an owned object without reading it; 0 and "" for null.
    bool deserializePeekObject(const std::string& key, long long& id, std::string& typeId);
    template<CqFixedInt64 T>
    bool deserializePeekObject(const std::string& key, T& id, std::string& typeId)
    {
        return cqReadAsLongLong(id, [&](auto& number) { return deserializePeekObject(key, number, typeId); });
    }
    bool deserializeExistingObject(const std::string& key, CqJsonObject* object);
    /// Appends. False when an element lacks an id or a type id.
    bool deserializePeekObjectList(const std::string& key, unsigned long long& count,
                                   std::vector<long long>& ids, std::vector<std::string>& typeIds);
    template<CqFixedInt64 Count, CqFixedInt64 Id>
    bool deserializePeekObjectList(const std::string& key, Count& count, std::vector<Id>& ids,
                                   std::vector<std::string>& typeIds)
    {
        std::vector<long long> numbers;
        const bool isRead = cqReadAsLongLong(
            count, [&](auto& number) { return deserializePeekObjectList(key, number, numbers, typeIds); });
        ids.insert(ids.end(), numbers.begin(), numbers.end());
        return isRead;
    }
    /// Element i into `objects[i]`; null objects want null elements.
    bool deserializeExistingObjectList(const std::string& key, const std::vector<CqJsonObject*>& objects);

    /// Make a member the current value. Both push a level whatever they return,
    /// and the end pops it: call it once for each begin.
    bool deserializeObjectBegin(const std::string& key);
    bool deserializeArrayBegin(const std::string& key);
    bool deserializeObjectEnd();
    bool deserializeArrayEnd() { return deserializeObjectEnd(); }
    /// The size of the current value when it is an array.
    bool deserializePeekArray(unsigned long long& count);
    template<CqFixedInt64 T>
    bool deserializePeekArray(T& count)
    {
        return cqReadAsLongLong(count, [&](auto& number) { return deserializePeekArray(number); });
    }
    /// A level for one element of the current array. The caller pushes it on the
    /// level stack, and `deserializeArrayEnd` pops and frees it.
    bool deserializeArrayElement(unsigned long long index, CqJsonValue** level);
    std::stack<CqJsonValue*, std::vector<CqJsonValue*>>& getDeserializedJsonValueStack();

    CqJsonObjectUseCase getDeserializeUseCase() const;

    /// For who leaves its owner: beside an object with the same id, this one gets another in the next text. Those
    /// from before mean the one that has stayed.
    void giveWayInTexts();

    /// For reactions that want the whole text: runs when this object has been read to the
    /// end, in the order of the calls, unless it died meanwhile; at once outside a read.
    void runAfterRead(std::function<void()> action);

    // The version of the text being read against another one. A text without a
    // version is older than every version.

    bool isDeserializingObjectVersionLT(const std::string& major, const std::string& minor) const;
    bool isDeserializingObjectVersionLE(const std::string& major, const std::string& minor) const;
    bool isDeserializingObjectVersionGT(const std::string& major, const std::string& minor) const;
    bool isDeserializingObjectVersionGE(const std::string& major, const std::string& minor) const;

    // Named forms for single enumerations.

    void serializeCqRectEdge(const std::string& key, CqRectEdge value);
    void serializeCqTextAlign(const std::string& key, CqTextAlign value);
    void serializeCqTextOption(const std::string& key, CqTextOption value);
    void serializeCqAlign(const std::string& key, CqAlign value);
    void serializeCqPosition(const std::string& key, CqPosition value);
    void serializeCqHintPosition(const std::string& key, CqHintPosition value);
    void serializeCqArrangement(const std::string& key, CqArrangement value);
    void serializeCqSymbolStyle(const std::string& key, CqSymbolStyle value);
    void serializeCqUniquenessChartMode(const std::string& key, CqUniquenessChartMode value);
    bool deserializeCqRectEdge(const std::string& key, CqRectEdge& value);
    bool deserializeCqTextAlign(const std::string& key, CqTextAlign& value);
    bool deserializeCqTextOption(const std::string& key, CqTextOption& value);
    bool deserializeCqAlign(const std::string& key, CqAlign& value);
    bool deserializeCqPosition(const std::string& key, CqPosition& value);
    bool deserializeCqHintPosition(const std::string& key, CqHintPosition& value);
    bool deserializeCqArrangement(const std::string& key, CqArrangement& value);
    bool deserializeCqSymbolStyle(const std::string& key, CqSymbolStyle& value);
    bool deserializeCqUniquenessChartMode(const std::string& key, CqUniquenessChartMode& value);

private:
    template<class T>
    friend class CqFields;
    template<class Entry>
    friend class CqEntryLists;
    friend class CqPropertyAccessor;

    /// What the untyped readers need of a typed pointer or list.
    struct OwnedObject
    {
        std::function<bool(CqJsonObject*)> isAccepted; ///< is it a T?
        std::function<void(CqJsonObject*)> store;
        std::function<void(CqJsonObject*)> destroy;
    };
    struct OwnedObjectList
    {
        std::function<std::vector<CqJsonObject*>()> present;
        std::function<bool(CqJsonObject*)> isAccepted;
        std::function<void(const std::vector<CqJsonObject*>&)> store;
        std::function<void(CqJsonObject*)> destroy;
        bool replacesNew; ///< also objects that never got an id go when the text doesn't name them
    };

    template<class T>
    static bool isA(CqJsonObject* object)
    {
        return dynamic_cast<T*>(object) != nullptr;
    }
    template<class T>
    static std::function<void(CqJsonObject*)> destroyer(const std::function<void(T*)>& deleter);

    // Overloads behind the two value templates.

    void putValue(const std::string& key, const std::string& value) { serializeString(key, value); }
    void putValue(const std::string& key, const CqPoint& value) { serializeCqPoint(key, value); }
    void putValue(const std::string& key, const CqSize& value) { serializeCqSize(key, value); }
    void putValue(const std::string& key, const CqRect& value) { serializeCqRect(key, value); }
    void putValue(const std::string& key, const CqColor& value) { serializeCqColor(key, value); }
    void putValue(const std::string& key, const CqMargin& value) { serializeCqMargin(key, value); }
    void putValue(const std::string& key, const CqPadding& value) { serializeCqPadding(key, value); }
    void putValue(const std::string& key, const CqFont& value) { serializeCqFont(key, value); }
    void putValue(const std::string& key, const CqTextProperty& value)
    {
        serializeCqTextProperty(key, value);
    }
    void putValue(const std::string& key, const CqHintInfo& value) { serializeCqHintInfo(key, value); }
    void putValue(const std::string& key, const CqHintRowInfo& value) { serializeCqHintRowInfo(key, value); }
    template<class T>
    void putValue(const std::string& key, const std::vector<T>& values)
    {
        serializeVector(key, values);
    }
    bool takeValue(const std::string& key, std::string& value) { return deserializeString(key, value); }
    bool takeValue(const std::string& key, CqPoint& value) { return deserializeCqPoint(key, value); }
    bool takeValue(const std::string& key, CqSize& value) { return deserializeCqSize(key, value); }
    bool takeValue(const std::string& key, CqRect& value) { return deserializeCqRect(key, value); }
    bool takeValue(const std::string& key, CqColor& value) { return deserializeCqColor(key, value); }
    bool takeValue(const std::string& key, CqMargin& value) { return deserializeCqMargin(key, value); }
    bool takeValue(const std::string& key, CqPadding& value) { return deserializeCqPadding(key, value); }
    bool takeValue(const std::string& key, CqFont& value) { return deserializeCqFont(key, value); }
    bool takeValue(const std::string& key, CqTextProperty& value)
    {
        return deserializeCqTextProperty(key, value);
    }
    bool takeValue(const std::string& key, CqHintInfo& value) { return deserializeCqHintInfo(key, value); }
    bool takeValue(const std::string& key, CqHintRowInfo& value)
    {
        return deserializeCqHintRowInfo(key, value);
    }
    template<class T>
    bool takeValue(const std::string& key, std::vector<T>& values)
    {
        return deserializeVector(key, values);
    }

    // Writing (CqJsonObjectWriting.cpp).

    std::string write(CqJsonObjectFactory& factory);
    std::string writeAsDefaults();
    friend class CqDefaultsRemover;
    void writeMembers(CqJsonWriter& writer, bool isRoot);
    void writeObjectId(CqJsonWriter& writer);
    void writeHandle(const std::string& key, CqJsonObject* object);
    void writeWhole(const std::string& key, CqJsonObject* object);
    enum class Admission
    {
        Nothing,
        HandleOnly,
        Whole,
    };
    Admission admit(const std::string& key, const std::string& typeKey, const CqJsonObject* object) const;
    void obtainObjectId(CqJsonWriter& writer);
    void takeTextId(long long id);
    void reserveId(CqJsonObject* element);
    bool beginVector(const std::string& key);
    void endVector();
    bool beginObjectList(const std::string& key);
    template<class T>
    void writeFlatValue(const std::string& key, const T& value);
    template<class T>
    void writeCompoundValue(const std::string& key, const T& value);

    // Reading (CqJsonObjectReading.cpp).

    bool writeByKeyPath(const std::string& text) { return loadMember(text, false); }
    bool readByKeyPath(const std::string& answer) { return loadMember(answer, true); }
    bool loadMember(const std::string& text, bool isAnswer);
    bool isWrittenByKeyPath() const;
    bool tellsNumbersApart(const std::string& key) const;
    bool readForUseCase(CqJsonObjectFactory* factory, CqJsonObjectUseCase useCase, const void* value);
    bool read(CqJsonObjectFactory* factory, CqJsonObjectUseCase useCase, const void* value);
    bool read(CqJsonReader& reader);
    bool readMembers();
    bool readOwned(CqJsonObject* object, const void* value);
    bool readElements(const void* list, const std::vector<CqAlive<CqJsonObject>>& objects);
    void checkObjectVersionCompatibility();
    bool readOwnedObject(const std::string& key, CqJsonObject* present, const OwnedObject& owner);
    bool readOwnedObjectList(const std::string& key, const OwnedObjectList& owner);
    CqJsonObject* findReferencedObject(const std::string& key, bool& isFound);
    CqJsonObject* createAccepted(const std::string& typeId,
                                 const std::function<bool(CqJsonObject*)>& isAccepted) const;
    bool pushLevel(const void* value);
    bool beginElement(unsigned long long index);
    template<class T, class ReadElement>
    bool readArray(const std::string& key, std::vector<T>& values, ReadElement readElement);
    template<class T>
    bool readFlatValue(const std::string& key, T& value);
    template<class T>
    bool readCompoundValue(const std::string& key, T& value);

    long long m_objectId = 0;         ///< 0: none yet
    std::string m_readVersion;        ///< of the last text that had one
    CqJsonWriter* m_writer = nullptr; ///< the write under way
    CqJsonReader* m_reader = nullptr; ///< the read under way
    bool m_isCompatible = true;
    unsigned m_textsRead = 0; ///< without writes by key path
    /// By which texts from before may name it: beside its source, a copy needs another id. 0: no text has named it.
    long long m_formerId = 0;
};

#include "serialization/CqJsonObjectTemplates.h"
