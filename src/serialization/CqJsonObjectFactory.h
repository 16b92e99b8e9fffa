#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqExport.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

class CqJsonObject;

/// What a text is written or read for. Only `Properties` changes how values are
/// read; the two others travel along for classes that ask.
enum class CqJsonObjectUseCase : int
{
    Default = 0,
    Properties = 1, ///< a partial text changes only what it names
    Second = 2,
    Third = 3,
};

/// One class that a text can create.
struct CqObjectType
{
    std::string_view typeId;
    CqJsonObject* (*create)();
};

/// Every class that a text can create (the table stands in api/objectTypes.cpp,
/// because only that folder knows them all).
std::span<const CqObjectType> cqObjectTypes();

/// Settings and state of one write or one read. A host may pass its own to the
/// loaders, and a subclass may create further types.
class CQ_API CqJsonObjectFactory
{
public:
    CqJsonObjectFactory() = default;
    CqJsonObjectFactory(const CqJsonObjectFactory&) = default;
    CqJsonObjectFactory& operator=(const CqJsonObjectFactory&) = default;
    virtual ~CqJsonObjectFactory() = default;

    // What a write leaves out or adds.

    bool getSerializeDefaultProperties() const { return m_serializeDefaultProperties; }
    void setSerializeDefaultProperties(bool value) { m_serializeDefaultProperties = value; }
    bool getSerializeObjectIDs() const { return m_serializeObjectIDs; }
    void setSerializeObjectIDs(bool value) { m_serializeObjectIDs = value; }
    /// Only the root's own values: no ids, no owned objects, no references.
    bool getSerializeRootLevelOnly() const { return m_serializeRootLevelOnly; }
    void setSerializeRootLevelOnly(bool value) { m_serializeRootLevelOnly = value; }
    /// Adds the handle of each object, which property access resolves.
    bool getSerializePointerAddress() const { return m_serializePointerAddress; }
    void setSerializePointerAddress(bool value) { m_serializePointerAddress = value; }
    /// Writes only the key paths of the registered templates.
    bool getSerializeUsingTemplateKeys() const { return m_serializeUsingTemplateKeys; }
    void setSerializeUsingTemplateKeys(bool value) { m_serializeUsingTemplateKeys = value; }
    /// False: new ids are 0, and ids that are read leave the counter alone.
    bool getGenerateUniqueLastObjectID() const { return m_generateUniqueLastObjectID; }
    void setGenerateUniqueLastObjectID(bool value) { m_generateUniqueLastObjectID = value; }

    CqJsonObjectUseCase getUseCase() const { return m_useCase; }
    void setUseCase(CqJsonObjectUseCase useCase) { m_useCase = useCase; }

    /// A new default object of the type, which the caller owns; null for a type
    /// that no text can create. The flag changes nothing.
    CqJsonObject* create(const std::string& typeId) { return customCreate(typeId); }
    CqJsonObject* create(const std::string& typeId, bool) { return customCreate(typeId); }

    /// The next id of this process, or 0 when unique ids are switched off.
    long long obtainLastObjectID();

    // The template filter.

    /// Adds the key paths of a text; one that doesn't parse adds none, and
    /// without any path nothing is filtered. Set the use case first: the paths
    /// depend on it.
    void registerSerializeJsonTemplate(const std::string& templateText);
    void serializePropertyBegin(const std::string& key);
    void serializePropertyEnd();
    /// Whether the templates hold the current path, which ends with `key`.
    bool hasKeyInJsonTemplate(const std::string& key) const;

    // Objects read so far.

    /// An id names the object that was registered last under it and still lives: copies have the ids of
    /// their source, and ids start again in each process. Id 0 is no id.
    void registerDeserializedObject(long long id, CqJsonObject* object);
    /// For one that the text doesn't hold: what it does hold under this id goes before.
    void registerPresentObject(long long id, CqJsonObject* object);
    /// False, and `object` stays, for an id that was not read or whose object
    /// has died since.
    bool obtainDeserializedObject(long long id, CqJsonObject** object) const;

    /// Keeps an object that stands in no list ready for the element with this id in a
    /// list of `owner`, which takes it instead of creating a new one. Several with one id
    /// are taken in the order in which they came. Null withdraws all of this id.
    void offerObject(const CqJsonObject& owner, long long id, CqJsonObject* object);
    /// Null when none of this id and type is on offer. Each is taken once.
    CqJsonObject* takeOfferedObject(const CqJsonObject& owner, long long id, const std::string& typeId);

protected:
    /// Creates all classes, also the library's: whoever adds classes of their own asks this one for the others.
    /// Null: unknown. Objects of unknown types are left out of the page that is read, which must not be saved
    /// over its text then.
    virtual CqJsonObject* customCreate(const std::string& typeId);

private:
    /// What one read has registered.
    class ObjectsById
    {
    public:
        void add(long long id, CqJsonObject* object);
        CqJsonObject* find(long long id);
        void takeOver(ObjectsById later);

    private:
        void sort();

        /// Not yet in the table below: only a reference that asks needs it.
        std::vector<std::pair<long long, CqAlive<CqJsonObject>>> m_added;
        std::unordered_map<long long, CqAlive<CqJsonObject>> m_objects;
    };

    friend class CqJsonObject;
    /// Around each text, also one that is read while another one is.
    void beginRead();
    void endRead();

    void addTemplateKeyPath(const std::string& path);
    friend class CqTemplateKeyCollector;

    bool m_serializeDefaultProperties = true;
    bool m_serializeObjectIDs = true;
    bool m_serializeRootLevelOnly = false;
    bool m_serializePointerAddress = false;
    bool m_serializeUsingTemplateKeys = false;
    bool m_generateUniqueLastObjectID = true;
    CqJsonObjectUseCase m_useCase = CqJsonObjectUseCase::Default;

    std::unordered_set<std::string> m_templateKeyPaths;
    /// Bit n is set when some path has n characters (modulo 64): most keys of a
    /// filtered write are refused by this look alone.
    std::uint64_t m_templatePathLengths = 0;
    std::string m_joinedPath;                 ///< the open keys, joined by dots
    std::vector<std::size_t> m_joinedLengths; ///< of the path before each open key

    mutable ObjectsById m_deserializedObjects; ///< of the innermost read
    /// By owner and id: a text may hold an id twice.
    std::multimap<std::pair<const CqJsonObject*, long long>, CqAlive<CqJsonObject>> m_offeredObjects;
    /// Of all that has ended, and of each read that another one interrupts.
    mutable std::vector<ObjectsById> m_outerObjects;
};
