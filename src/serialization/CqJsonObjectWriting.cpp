#include "foundation/CqRestored.h"
#include "serialization/CqJsonDefaults.h"
#include "serialization/CqJsonObject.h"
#include "serialization/CqJsonWriter.h"
#include "serialization/CqValueMembers.h"

#include <cmath>
#include <memory>
#include <utility>

namespace
{

/// One key on the path of a filtered write; it leaves the path with the scope.
/// Without a filter every key passes.
class KeyCheck
{
public:
    KeyCheck(const CqJsonWriter* writer, const std::string& key)
    {
        if (!writer)
            return;
        m_passes = true;
        if (!writer->factory().getSerializeUsingTemplateKeys())
            return;
        m_factory = &writer->factory();
        m_factory->serializePropertyBegin(key);
        m_passes = m_factory->hasKeyInJsonTemplate(key);
    }
    ~KeyCheck()
    {
        if (m_factory)
            m_factory->serializePropertyEnd();
    }
    KeyCheck(const KeyCheck&) = delete;
    KeyCheck& operator=(const KeyCheck&) = delete;

    /// False also outside a write.
    explicit operator bool() const { return m_passes; }

private:
    CqJsonObjectFactory* m_factory = nullptr;
    bool m_passes = false;
};

const std::string idKey = "_ID_";
const std::string typeIdKey = "_typeID_";
const std::string versionKey = "_VER_";
const std::string weakSuffix = "_WEAK_";
const std::string handleSuffix = "_PTR_";

} // namespace

// The texts.

std::string CqJsonObject::obtainJsonString()
{
    CqJsonObjectFactory factory;
    return write(factory);
}

std::string CqJsonObject::obtainJsonString(CqJsonObjectUseCase useCase)
{
    return useCase == CqJsonObjectUseCase::Properties ? obtainJsonStringProperties() : obtainJsonString();
}

std::string CqJsonObject::obtainJsonStringProperties()
{
    CqJsonObjectFactory factory;
    factory.setSerializeRootLevelOnly(true);
    factory.setSerializePointerAddress(true);
    factory.setGenerateUniqueLastObjectID(false);
    return write(factory);
}

std::string CqJsonObject::obtainJsonStringNoDefaults()
{
    CqJsonObjectFactory factory;
    factory.setSerializeDefaultProperties(false);
    return write(factory);
}

std::string CqJsonObject::obtainJsonStringNoObjectIDs()
{
    CqJsonObjectFactory factory;
    factory.setSerializeObjectIDs(false);
    return write(factory);
}

std::string CqJsonObject::obtainJsonStringFromTemplate(CqJsonObjectUseCase useCase,
                                                       const std::string& templateText, bool noDefaults,
                                                       bool pointerAddress)
{
    CqJsonObjectFactory factory;
    factory.setSerializeDefaultProperties(!noDefaults);
    factory.setSerializePointerAddress(pointerAddress);
    factory.setSerializeUsingTemplateKeys(true);
    factory.setUseCase(useCase);
    factory.registerSerializeJsonTemplate(templateText);
    return write(factory);
}

std::string CqJsonObject::obtainJsonStringDefaults()
{
    const std::unique_ptr<CqJsonObject> fresh(CqJsonObjectFactory().create(customSerializeTypeID()));
    return fresh ? fresh->writeAsDefaults() : std::string();
}

/// The object is thrown away afterwards and must not use up ids.
std::string CqJsonObject::writeAsDefaults()
{
    CqJsonObjectFactory factory;
    factory.setGenerateUniqueLastObjectID(false);
    return write(factory);
}

std::string CqJsonObject::write(CqJsonObjectFactory& factory)
{
    CqJsonWriter writer(factory);
    writeMembers(writer, true);
    if (factory.getSerializeDefaultProperties())
        return writer.finish();
    return cqWithoutDefaults(writer.finish(), *this, factory);
}

void CqJsonObject::writeMembers(CqJsonWriter& writer, bool isRoot)
{
    const CqRestored attached(m_writer, &writer);
    if (m_objectId != 0)
        obtainObjectId(writer); // before what refers to its copies
    customSerialize();
    const std::string version = customSerializeVersion();
    if (!isRoot && !version.empty())
        serializeObjectVersion(version);
    writeObjectId(writer);
    serializeString(typeIdKey, customSerializeTypeID());
    if (isRoot && !version.empty())
        serializeObjectVersion(version);
}

void CqJsonObject::writeObjectId(CqJsonWriter& writer)
{
    if (writer.factory().getSerializeRootLevelOnly())
        return;
    obtainObjectId(writer);
    if (writer.factory().getSerializeObjectIDs())
        serializeInt64(idKey, m_objectId);
}

/// Whom earlier texts have named keeps its id, also behind a copy that has come since.
void CqJsonObject::reserveId(CqJsonObject* element)
{
    if (element && element->m_objectId != 0 && element->m_formerId != 0)
        element->obtainObjectId(*m_writer);
}

/// A copy has the ids of its source. In one text each object needs its own, or the reader takes one for the other.
void CqJsonObject::obtainObjectId(CqJsonWriter& writer)
{
    CqJsonObjectFactory& factory = writer.factory();
    const auto isFree = [&](long long id) {
        return id != 0 && (!factory.getSerializeObjectIDs() || writer.noteId(id, *this));
    };
    if (isFree(m_objectId))
        return;
    if (m_formerId == 0)
        m_objectId = 0; // that of its source: no text means this object by it
    takeTextId(isFree(m_formerId) ? m_formerId : factory.obtainLastObjectID());
}

void CqJsonObject::giveWayInTexts()
{
    if (m_formerId == m_objectId)
        m_formerId = 0;
}

/// By which a text names it beside others. Those from before may do so by the former one.
void CqJsonObject::takeTextId(long long id)
{
    if (m_objectId != id)
        m_formerId = std::exchange(m_objectId, id);
    if (m_formerId == 0)
        m_formerId = id;
}

CqJsonObjectUseCase CqJsonObject::getSerializeUseCase() const
{
    return m_writer ? m_writer->factory().getUseCase() : CqJsonObjectUseCase::Default;
}

// Scalars.

void CqJsonObject::serializeString(const std::string& key, const std::string& value)
{
    if (const KeyCheck check(m_writer, key); check)
        m_writer->put(key, value);
}

void CqJsonObject::serializeInt64(const std::string& key, long long value)
{
    if (const KeyCheck check(m_writer, key); check)
        m_writer->put(key, value);
}

void CqJsonObject::serializeInt64(const std::string& key, int value)
{
    serializeInt64(key, static_cast<long long>(value));
}

void CqJsonObject::serializeBool(const std::string& key, bool value)
{
    if (const KeyCheck check(m_writer, key); check)
        m_writer->put(key, value);
}

void CqJsonObject::serializeNull(const std::string& key)
{
    if (const KeyCheck check(m_writer, key); check)
        m_writer->putNull(key);
}

void CqJsonObject::serializeDouble(const std::string& key, double value)
{
    const KeyCheck check(m_writer, key);
    if (!check)
        return;
    m_writer->beginObject(key);
    m_writer->put(key + "_VALUE_", value);
    // The flags belong to the value: a filter that lets it pass lets them pass.
    if (std::isnan(value))
        m_writer->put(key + "_NAN_", true);
    else if (std::isinf(value))
        m_writer->put(key + (value > 0.0 ? "_INF_" : "_NEG_INF_"), true);
    m_writer->end();
}

void CqJsonObject::serializeObjectVersion(const std::string& version)
{
    serializeString(versionKey, version);
}

// Value types.

/// A filter lets such a value pass whole or not at all.
template<class T>
void CqJsonObject::writeFlatValue(const std::string& key, const T& value)
{
    const KeyCheck check(m_writer, key);
    if (!check)
        return;
    m_writer->beginObject(key);
    std::apply([&](const auto&... row) { (m_writer->put(row.key, value.*row.member), ...); },
               cqValueMembers(value));
    m_writer->end();
}

/// Each member passes the filter by itself.
template<class T>
void CqJsonObject::writeCompoundValue(const std::string& key, const T& value)
{
    const KeyCheck check(m_writer, key);
    if (!check)
        return;
    m_writer->beginObject(key);
    std::apply([&](const auto&... row) { (serializeValue(row.key, value.*row.member), ...); },
               cqValueMembers(value));
    m_writer->end();
}

void CqJsonObject::serializeCqPoint(const std::string& key, CqPoint value)
{
    writeFlatValue(key, value);
}

void CqJsonObject::serializeCqSize(const std::string& key, CqSize value)
{
    writeFlatValue(key, value);
}

void CqJsonObject::serializeCqRect(const std::string& key, CqRect value)
{
    writeFlatValue(key, value);
}

void CqJsonObject::serializeCqColor(const std::string& key, CqColor value)
{
    writeFlatValue(key, value);
}

void CqJsonObject::serializeCqMargin(const std::string& key, CqMargin value)
{
    writeFlatValue(key, value);
}

void CqJsonObject::serializeCqPadding(const std::string& key, CqPadding value)
{
    writeFlatValue(key, value);
}

void CqJsonObject::serializeCqFont(const std::string& key, const CqFont& value)
{
    writeFlatValue(key, value);
}

void CqJsonObject::serializeCqTextProperty(const std::string& key, const CqTextProperty& value)
{
    writeCompoundValue(key, value);
}

void CqJsonObject::serializeCqHintRowInfo(const std::string& key, const CqHintRowInfo& value)
{
    writeCompoundValue(key, value);
}

void CqJsonObject::serializeCqHintInfo(const std::string& key, const CqHintInfo& value)
{
    writeCompoundValue(key, value);
}

// Containers.

void CqJsonObject::serializeObjectBegin()
{
    if (m_writer)
        m_writer->beginUnnamed(false);
}

void CqJsonObject::serializeObjectEnd(const std::string& key)
{
    if (m_writer)
        m_writer->endUnnamed(key);
}

void CqJsonObject::serializeArrayBegin()
{
    if (m_writer)
        m_writer->beginUnnamed(true);
}

void CqJsonObject::serializeArrayEnd(const std::string& key)
{
    serializeObjectEnd(key);
}

/// True when the array is open; `endVector` then closes it.
bool CqJsonObject::beginVector(const std::string& key)
{
    if (!m_writer)
        return false;
    CqJsonObjectFactory& factory = m_writer->factory();
    if (factory.getSerializeUsingTemplateKeys()) {
        // The key stays on the path while the elements are written.
        factory.serializePropertyBegin(key);
        if (!factory.hasKeyInJsonTemplate(key)) {
            factory.serializePropertyEnd();
            return false;
        }
    }
    m_writer->beginArray(key);
    return true;
}

void CqJsonObject::endVector()
{
    m_writer->end();
    if (m_writer->factory().getSerializeUsingTemplateKeys())
        m_writer->factory().serializePropertyEnd();
}

bool CqJsonObject::beginObjectList(const std::string& key)
{
    return m_writer && !m_writer->factory().getSerializeRootLevelOnly() && beginVector(key);
}

// Other objects.

void CqJsonObject::serializeObject(const std::string& key, CqJsonObject* object)
{
    if (!m_writer || m_writer->factory().getSerializeRootLevelOnly())
        return;
    const bool isFiltered = m_writer->factory().getSerializeUsingTemplateKeys();
    std::string typeKey;
    if (isFiltered)
        typeKey = typeIdKey + ":" + (object ? object->customSerializeTypeID() : std::string());
    const Admission admission = isFiltered ? admit(key, typeKey, object) : Admission::Whole;
    if (admission == Admission::Nothing)
        return;
    // Before the object's keys open: a template names the handle beside the object.
    if (object || admission == Admission::HandleOnly)
        writeHandle(key, object);
    if (admission == Admission::HandleOnly)
        return;
    // Both keys stay on the path of what is written below them.
    const KeyCheck keyCheck(m_writer, key);
    const KeyCheck typeCheck(m_writer, typeKey);
    writeWhole(key, object);
}

void CqJsonObject::writeWhole(const std::string& key, CqJsonObject* object)
{
    if (!object) {
        m_writer->putNull(key);
        return;
    }
    m_writer->beginObject(key);
    object->writeMembers(*m_writer, false);
    object->takeTextId(object->m_objectId);
    m_writer->end();
}

/// What a template says of an owned object: it selects the member, then the type
/// below it, then the type's own member. Who asks for the handle alone names the
/// handle's key and not the member's.
CqJsonObject::Admission CqJsonObject::admit(const std::string& key, const std::string& typeKey,
                                            const CqJsonObject* object) const
{
    const KeyCheck keyCheck(m_writer, key);
    if (!keyCheck)
        return Admission::HandleOnly;
    const KeyCheck typeCheck(m_writer, typeKey);
    if (!typeCheck)
        return Admission::Nothing;
    const KeyCheck memberCheck(m_writer, typeIdKey);
    return !object || memberCheck ? Admission::Whole : Admission::HandleOnly;
}

void CqJsonObject::writeHandle(const std::string& key, CqJsonObject* object)
{
    // In a list it would stand as an element of its own, which no reader expects.
    if (m_writer->factory().getSerializePointerAddress() && !m_writer->isInArray())
        serializeInt64(key + handleSuffix, object ? object->obtainObjectHandle() : 0LL);
}

void CqJsonObject::serializeObjectWeakRef(const std::string& key, CqJsonObject* object)
{
    if (!m_writer || m_writer->factory().getSerializeRootLevelOnly())
        return;
    if (!object) {
        serializeNull(key);
        return;
    }
    object->obtainObjectId(*m_writer);
    // Texts to compare only tell that there is a reference.
    const long long id = m_writer->factory().getSerializeObjectIDs() ? object->m_objectId : 0;
    if (!m_writer->isInArray()) {
        serializeInt64(key + weakSuffix, id);
        writeHandle(key, object);
        return;
    }
    // In a list id and handle share one element.
    if (!KeyCheck(m_writer, key + weakSuffix))
        return;
    m_writer->beginObject(std::string());
    serializeInt64(key + weakSuffix, id);
    writeHandle(key, object);
    m_writer->end();
}
