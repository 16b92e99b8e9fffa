/*
 * Reads parsed JSON into objects, their values, owned objects and references. A loader parses the
 * text and puts a CqJsonReader on the stack, which holds the current level, the factory and the
 * use case; m_reader points to it while the object is read, and the deserialize methods take their
 * members from its current level. Owned objects get readers of their own with the same settings.
 * Setters and host callbacks may delete an object in the middle of its read, so the destructor
 * marks the readers, and code that goes on afterwards asks hasDiedInRead first. Ids must be
 * registered before members are read, because references are resolved through the factory.
 */
#include "foundation/CqAlive.h"
#include "foundation/CqFinally.h"
#include "serialization/CqJsonListMatch.h"
#include "serialization/CqJsonObject.h"
#include "serialization/CqJsonParserEngine.h"
#include "serialization/CqJsonReaderEngine.h"
#include "serialization/CqValueMembers.h"

#include <cassert>
#include <cmath>
#include <limits>
#include <memory>
#include <optional>
#include <utility>

using Value = rapidjson::Value;

namespace
{

/// Of all objects, the one that is read right now.
CqJsonReader* s_innermostReader = nullptr;

// The parser stores 5 as an integer and 5.0 as a double, so 5.0 gives nothing here. A null pointer
// gives nothing either, which lets callers pass on a failed lookup.
std::optional<long long> toInt64(const Value* value)
{
    return value && value->IsInt64() ? std::optional<long long>(value->GetInt64()) : std::nullopt;
}

/// From the end, where the reserved members stand.
const Value* memberOf(const Value& object, std::string_view key, std::string_view suffix = {})
{
    // When a name occurs twice, the last member is the one found.
    for (auto member = object.MemberEnd(); member != object.MemberBegin();) {
        --member;
        // The three tests together mean that the name equals key plus suffix, without building
        // that string: key a with suffix _VALUE_ fits just a_VALUE_.
        const std::string_view name = cqJsonText(member->name);
        if (name.size() == key.size() + suffix.size() && name.ends_with(suffix) && name.starts_with(key))
            return &member->value;
    }
    return nullptr;
}

/// Of the current value, past the order in which its other members are read.
const Value* reservedMember(CqJsonReader& reader, std::string_view key)
{
    const Value* const object = reader.current().value();
    return object && object->IsObject() ? memberOf(*object, key) : nullptr;
}

// 14.0 gives 14 and 14.5 nothing. NaN fails the comparisons and infinity the range. The upper end
// is excluded because 2^63 is one more than the largest 64-bit integer, and casting it would be
// undefined.
std::optional<long long> toWhole(double value)
{
    constexpr double end = 0x1p63; // of 64-bit integers
    const bool isWhole = -end <= value && value < end && value == std::floor(value);
    return isWhole ? std::optional(static_cast<long long>(value)) : std::nullopt;
}

// Fields of flat value types: stricter than the readers of single values, since
// a wrong one makes the whole value wrong.

bool takeField(const Value& field, int& target)
{
    // The comma expression assigns only after the type test and then yields true, so target keeps
    // its value when the type is wrong. The overloads below work the same way.
    return field.IsInt() && (target = field.GetInt(), true);
}
/// Other programs write 1.0 as 1.
bool takeField(const Value& field, double& target)
{
    return field.IsNumber() && (target = field.GetDouble(), true);
}
bool takeField(const Value& field, bool& target)
{
    return field.IsBool() && (target = field.GetBool(), true);
}
bool takeField(const Value& field, std::string& target)
{
    return field.IsString() && (target.assign(field.GetString()), true);
}

/// A whole number that a host has written with decimals.
bool takeWhole(const Value& field, int& target)
{
    // 14.0 becomes 14; 14.5 has a fraction and 3000000000.0 is too large for int, so both are
    // refused and target stays.
    const auto number = field.IsDouble() ? toWhole(field.GetDouble()) : std::nullopt;
    return number && std::in_range<int>(*number) && (target = static_cast<int>(*number), true);
}
// Chosen for targets other than int, so that readFlatValue can call takeWhole for a field of any
// type.
template<class T>
bool takeWhole(const Value&, T&)
{
    return false;
}

/// What the elements of a list of objects are; false for anything else.
bool peekList(const Value* list, unsigned long long& count, std::vector<long long>& ids,
              std::vector<std::string>& typeIds)
{
    // Both vectors are appended to, so callers pass empty ones. They may be partly filled even
    // when the answer is false.
    if (!list || !list->IsArray())
        return false;
    count = list->Size();
    for (const Value& element : list->GetArray()) {
        if (element.IsNull()) {
            typeIds.emplace_back();
            continue;
        }
        if (!element.IsObject())
            return false;
        if (const auto id = toInt64(memberOf(element, "_ID_")))
            ids.push_back(*id);
        const Value* const typeId = memberOf(element, "_typeID_");
        if (typeId && typeId->IsString())
            typeIds.emplace_back(typeId->GetString());
    }
    // True only if every element has an integer _ID_ and a string _typeID_; then ids[i] and
    // typeIds[i] belong to element i. A null element adds no id, so a list with one gives false.
    return count == ids.size() && count == typeIds.size();
}

/// Any of them may be an event, in which the host may delete the object, or throw. The others run all the same.
void runEndActions(CqJsonReader& reader, std::size_t first)
{
    // The size is asked anew at each step, so an action that is added by a running one gets its
    // turn too. Once the object is dead, the remaining actions are dropped.
    if (first >= reader.endActions.size() || reader.isObjectDead)
        return;
    // The guard is made before the action runs, so the next action follows both after a normal
    // return and while an exception passes through.
    const CqFinally others([&reader, first] { runEndActions(reader, first + 1); });
    // The action is moved out of the vector before the call: it may add further actions, and the
    // vector would move its elements while one of them runs.
    std::exchange(reader.endActions[first], {})();
}

/// Hands the parsed text to `read`; the document lives until that has returned.
template<class Read>
bool load(const std::string& text, Read read)
{
    // Declared before the document, so it is destroyed after it. The copy ends at a null character
    // in the text.
    std::string buffer = text.c_str();
    rapidjson::Document document;
    return cqParseJson(buffer, document) && read(&document);
}

} // namespace

// Copies and death.

CqJsonObject::CqJsonObject(const CqJsonObject& other)
    : CqLiving(other), m_objectId(other.m_objectId), m_readVersion(other.m_readVersion)
{
}

// Only the id and the read version are copied. A reader that is at work on the target stays
// attached to it, and its former id remains.
CqJsonObject& CqJsonObject::operator=(const CqJsonObject& other)
{
    m_objectId = other.m_objectId;
    m_readVersion = other.m_readVersion;
    return *this;
}

CqJsonObject::~CqJsonObject()
{
    // An object can be in several reads at once, when a callback loads a text into it again. Each
    // of those calls is still on the stack and has to learn that its object is gone.
    for (CqJsonReader* reader = m_reader; reader; reader = reader->outer)
        reader->isObjectDead = true;
}

CqJsonObject* CqJsonObject::obtainObjectByHandle(long long handle)
{
    // A handle may belong to a living object of another kind; the cast turns that into null.
    return dynamic_cast<CqJsonObject*>(CqLiving::obtainLivingByHandle(handle));
}

// Loaders.

bool CqJsonObject::loadJsonString(const std::string& text, CqJsonObjectFactory* factory)
{
    return load(text, [&](const Value* root) {
        return read(factory, factory ? factory->getUseCase() : CqJsonObjectUseCase::Default, root);
    });
}

bool CqJsonObject::loadJsonStringProperties(const std::string& text, CqJsonObjectFactory* factory)
{
    // Unlike loadJsonString without a use case, this one sets the use case on the factory too, and
    // the factory is back at Default afterwards.
    return load(text, [&](const Value* root) {
        return readForUseCase(factory, CqJsonObjectUseCase::Properties, root);
    });
}

bool CqJsonObject::loadJsonString(CqJsonObjectUseCase useCase, const std::string& text,
                                  CqJsonObjectFactory* factory,
                                  std::function<std::vector<CqJsonObject*>()> resetIds)
{
    // The enum may have been cast from any number, so values outside 0 to 3 are refused before the
    // text is parsed.
    if (useCase < CqJsonObjectUseCase::Default || useCase > CqJsonObjectUseCase::Third)
        return false;
    return load(text, [&](const Value* root) {
        // Without a factory, owned objects and references would be skipped. A local one makes them
        // readable and takes its tables with it at the end.
        CqJsonObjectFactory own;
        const bool isRead = readForUseCase(factory ? factory : &own, useCase, root);
        // Runs after the read whether that succeeded or not, but not when the text didn't parse.
        // The former id must go as well, since readOwnedObject would otherwise still match the
        // object by it.
        if (resetIds)
            for (CqJsonObject* object : resetIds())
                object->m_objectId = object->m_formerId = 0;
        return isRead;
    });
}

/// For property access: the same as `loadJsonStringProperties` without a factory, but it doesn't count as
/// a text that is read into the object.
bool CqJsonObject::loadMember(const std::string& text, bool isAnswer)
{
    return load(text, [&](const Value* root) {
        // Without a factory, readsObjects is false, so owned objects and references are left
        // alone. The reader already at work, if any, becomes the outer one.
        CqJsonReader reader(nullptr, CqJsonObjectUseCase::Properties, root, m_reader);
        reader.isWriteByKeyPath = true;
        reader.isAnswer = isAnswer;
        return read(reader);
    });
}

bool CqJsonObject::isWrittenByKeyPath() const
{
    return m_reader && m_reader->isWriteByKeyPath;
}

/// The factory carries the use case during the read, for whoever asks it.
bool CqJsonObject::readForUseCase(CqJsonObjectFactory* factory, CqJsonObjectUseCase useCase,
                                  const void* value)
{
    if (factory)
        factory->setUseCase(useCase);
    // The use case goes back to Default even if the read throws, and whatever was set before the
    // call.
    const CqFinally ended([factory] {
        if (factory)
            factory->setUseCase(CqJsonObjectUseCase::Default);
    });
    return read(factory, useCase, value);
}

bool CqJsonObject::read(CqJsonObjectFactory* factory, CqJsonObjectUseCase useCase, const void* value)
{
    // An outer reader is present when the object is loaded again during its own read; read(reader)
    // puts it back at the end.
    CqJsonReader reader(factory, useCase, static_cast<const Value*>(value), m_reader);
    if (factory)
        factory->beginRead();
    // endRead must match beginRead even when the read throws, or the tables of the factory would
    // stay one level too deep.
    const CqFinally ended([factory] {
        if (factory)
            factory->endRead();
    });
    return read(reader);
}

/// One object, the root or an owned one. Charts may ask their provider meanwhile, who may throw.
bool CqJsonObject::read(CqJsonReader& reader)
{
    m_reader = &reader;
    // The innermost reader is put back in any case, but m_reader belongs to the object and must
    // not be written once that is dead. The reader itself lives on the caller's stack and can
    // still be asked.
    const CqFinally ended([this, &reader, interrupted = std::exchange(s_innermostReader, &reader)] {
        s_innermostReader = interrupted;
        if (!reader.isObjectDead)
            m_reader = reader.outer;
    });
    // Declared after the guard above and therefore run before it: during the end actions m_reader
    // still points to this reader, so they can read members and add actions.
    const CqFinally acted([&reader] { runEndActions(reader, 0); });
    return readMembers();
}

void CqJsonObject::runAfterRead(std::function<void()> action)
{
    // Outside a read there is nothing to wait for, so the action runs at once. During a read it
    // waits until readMembers has returned or thrown.
    if (m_reader)
        m_reader->endActions.push_back(std::move(action));
    else
        action();
}

bool CqJsonObject::readMembers()
{
    // The version is checked before anything is taken, so an object that can't read the text keeps
    // its id and its members.
    checkObjectVersionCompatibility();
    if (!m_isCompatible)
        return false;
    // Adds 1 for a text that is read as a whole and 0 for a write by key path.
    m_textsRead += !m_reader->isWriteByKeyPath;
    if (const auto id = toInt64(reservedMember(*m_reader, "_ID_"))) {
        if (m_formerId != 0)
            takeTextId(*id);
        m_objectId = *id;
        // Registered before the members are read, so that something inside this object can already
        // refer to it.
        if (m_reader->factory)
            m_reader->factory->registerDeserializedObject(*id, this);
    }
    return customDeserialize();
}

/// Reads an object that this one owns. It may die while it is read: its own
/// setters may replace it.
bool CqJsonObject::readOwned(CqJsonObject* object, const void* value)
{
    // The owned object may itself be in the middle of a read, so its own reader becomes the outer
    // one, not that of the owner. The factory, the use case and the two flags come from the owner.
    CqJsonReader reader(m_reader->factory, m_reader->useCase, static_cast<const Value*>(value),
                        object->m_reader);
    reader.isWriteByKeyPath = m_reader->isWriteByKeyPath;
    reader.isAnswer = m_reader->isAnswer;
    object->m_readVersion = m_readVersion;
    const bool isRead = object->read(reader);
    // Two deaths are possible: that of the owned object, which its reader tells, and that of the
    // owner, whose reader is the innermost one again. Either would make this line touch freed
    // memory. An incompatible part makes the owner incompatible too.
    if (!reader.isObjectDead && !hasDiedInRead())
        m_isCompatible &= object->m_isCompatible;
    return isRead;
}

bool CqJsonObject::hasDiedInRead()
{
    // Uses no member of the object, since it is asked just when that may be gone. The answer is
    // about the object whose read is innermost, so nested reads must have ended first.
    return s_innermostReader && s_innermostReader->isObjectDead;
}

bool CqJsonObject::readsObjects() const
{
    // False outside a read and for a read without a factory, where neither owned objects nor
    // references can be resolved.
    return m_reader && m_reader->factory;
}

CqJsonObjectUseCase CqJsonObject::getDeserializeUseCase() const
{
    return m_reader ? m_reader->useCase : CqJsonObjectUseCase::Default;
}

// Scalars.

bool CqJsonObject::deserializeString(const std::string& key, std::string& value)
{
    const Value* const member = m_reader ? m_reader->current().member(key) : nullptr;
    return member && takeField(*member, value);
}

/// Hosts write 100 where a setting has decimals, and 14.0 where it has none. But editors find the type of a setting by
/// reading it, and whoever writes an element of a list has read the others in its own type.
bool CqJsonObject::tellsNumbersApart(const std::string& key) const
{
    // True means strict: an integer reader refuses 14.0 and a plain double must have decimals.
    // False lets 14.0 into an integer and 100 into a double. The empty key stands for an element
    // of a list. Needs a reader.
    return m_reader->useCase != CqJsonObjectUseCase::Properties || m_reader->isAnswer
        || (m_reader->isWriteByKeyPath && key.empty());
}

bool CqJsonObject::deserializeInt64(const std::string& key, long long& value)
{
    if (!m_reader)
        return false;
    const Value* const member = m_reader->current().member(key);
    std::optional<long long> number = toInt64(member);
    // The second try goes through deserializeDouble, so it also understands a number wrapped in an
    // object with _VALUE_. A fraction, as in 14.5, still gives false and leaves value alone.
    if (double decimal = 0.0; member && !number && !tellsNumbersApart(key) && deserializeDouble(key, decimal))
        number = toWhole(decimal);
    if (number)
        value = *number;
    return number.has_value();
}

bool CqJsonObject::deserializeInt64(const std::string& key, int& value)
{
    long long number = 0;
    if (!deserializeInt64(key, number))
        return false;
    value = static_cast<int>(number);
    return true;
}

bool CqJsonObject::deserializeBool(const std::string& key, bool& value)
{
    const Value* const member = m_reader ? m_reader->current().member(key) : nullptr;
    // Only true and false count; the numbers 0 and 1 are refused.
    return member && takeField(*member, value);
}

bool CqJsonObject::deserializeIsNull(const std::string& key)
{
    const Value* const member = m_reader ? m_reader->current().member(key) : nullptr;
    // A missing member is not null: the answer is true only if the text spells null out.
    return member && member->IsNull();
}

bool CqJsonObject::deserializeDouble(const std::string& key, double& value)
{
    const Value* const member = m_reader ? m_reader->current().member(key) : nullptr;
    if (!member)
        return false;
    // As a field of a value type, where a key path can lead, it stands plain.
    if (!member->IsObject())
        return m_reader->useCase == CqJsonObjectUseCase::Properties
            && (member->IsDouble() || !tellsNumbersApart(key)) && takeField(*member, value);
    // The usual form of a double is an object whose member names repeat the key, such as
    // {"w":{"w_VALUE_":1.5}}. Under an empty key the member is just _VALUE_.
    const Value* const number = memberOf(*member, key, "_VALUE_");
    if (!number || !takeField(*number, value))
        return false;
    // JSON has no NaN or infinity. They are marked by flags beside a 0, so any other number is
    // final and spares the three lookups.
    if (value != 0.0)
        return true;
    const struct
    {
        const char* suffix;
        double meaning;
    } flags[] = {{"_NAN_", std::numeric_limits<double>::quiet_NaN()},
                 {"_INF_", std::numeric_limits<double>::infinity()},
                 {"_NEG_INF_", -std::numeric_limits<double>::infinity()}};
    // A flag counts only if it is true. Without one, the 0 that was read stands.
    for (const auto& flag : flags) {
        const Value* const isSet = memberOf(*member, key, flag.suffix);
        if (isSet && isSet->IsTrue())
            value = flag.meaning;
    }
    return true;
}

bool CqJsonObject::deserializeObjectVersion(std::string& version)
{
    const Value* const member = m_reader ? reservedMember(*m_reader, "_VER_") : nullptr;
    return member && takeField(*member, version);
}

// Value types.

/// In the properties use case the text changes the fields that it names; else it
/// must hold them all.
template<class T>
bool CqJsonObject::readFlatValue(const std::string& key, T& value)
{
    const Value* const object = m_reader ? m_reader->current().member(key) : nullptr;
    if (!object || !object->IsObject())
        return false;
    const bool isPartial = m_reader->useCase == CqJsonObjectUseCase::Properties;
    // Fields are read into a copy, so that a value that turns out to be incomplete leaves the
    // original untouched.
    T read = value;
    CqJsonValue fields(object);
    bool isAnyTaken = false;
    // Tries the exact type first. Only a partial text may also give 14.0 to an int field. A field
    // that isn't taken keeps what the copy started with.
    const auto take = [&](const std::string& name, auto& target) {
        const Value* field = fields.member(name);
        // Who writes a double by its key path doesn't know that it stands plain here.
        if (field && field->IsObject() && isPartial)
            field = memberOf(*field, name, "_VALUE_");
        const bool isTaken = field && (takeField(*field, target) || (isPartial && takeWhole(*field, target)));
        isAnyTaken |= isTaken;
        return isTaken;
    };
    // The single & doesn't stop at the first failure, so each field is tried. With four fields of
    // which the text holds one, a partial read changes that one and succeeds, while a full read
    // fails.
    const bool isComplete = std::apply(
        [&](const auto&... row) { return (take(row.key, read.*row.member) & ...); }, cqValueMembers(value));
    // A written element that names no field of this type is refused, so the caller can tell that
    // the list holds something else. In other partial reads, an object without known fields
    // succeeds and changes nothing.
    const bool isOfAnotherType = !isAnyTaken && key.empty() && isWrittenByKeyPath(); // an element of a list
    if ((!isComplete && !isPartial) || isOfAnotherType)
        return false;
    value = std::move(read);
    return true;
}

/// The same for types whose members have readers of their own. Members that no
/// text holds start from the defaults, but a text that names only some of the others
/// changes just those.
template<class T>
bool CqJsonObject::readCompoundValue(const std::string& key, T& value)
{
    // The level is pushed even if the object is missing, so it has to be ended on this way out
    // too.
    if (!deserializeObjectBegin(key)) {
        deserializeObjectEnd();
        return false;
    }
    const bool isPartial = m_reader->useCase == CqJsonObjectUseCase::Properties;
    const auto isNamed = [this](const auto& row) { return m_reader->current().member(row.key) != nullptr; };
    // Asks only whether the names are there, not whether their values can be read.
    const bool isWhole =
        std::apply([&](const auto&... row) { return (isNamed(row) && ...); }, cqValueMembers(value));
    // A partial text that names two of three members starts from the present value and keeps the
    // third. One that names all three starts from the defaults, so whatever a member's own reader
    // doesn't find in it is at its default, not at its old value.
    T read = isPartial && !isWhole ? value : T();
    int missing = 0;
    int found = 0;
    const auto take = [&](const auto& row) {
        // The conditional picks the counter to raise, so found and missing add up to the number of
        // members.
        ++(deserializeValue(row.key, read.*row.member) ? found : missing);
    };
    std::apply([&](const auto&... row) { (take(row), ...); }, cqValueMembers(value));
    deserializeObjectEnd();
    // A partial read needs at least one member that could be read, a full read all of them.
    // Otherwise the copy is dropped and value stays as it was.
    if (isPartial ? found == 0 : missing > 0)
        return false;
    value = std::move(read);
    return true;
}

bool CqJsonObject::deserializeCqPoint(const std::string& key, CqPoint& value)
{
    // This type and the six after it go through readFlatValue, which takes the fields from the
    // table of cqValueMembers; a new field is read as soon as it has a row there.
    return readFlatValue(key, value);
}

bool CqJsonObject::deserializeCqSize(const std::string& key, CqSize& value)
{
    return readFlatValue(key, value);
}

bool CqJsonObject::deserializeCqRect(const std::string& key, CqRect& value)
{
    return readFlatValue(key, value);
}

bool CqJsonObject::deserializeCqColor(const std::string& key, CqColor& value)
{
    return readFlatValue(key, value);
}

bool CqJsonObject::deserializeCqMargin(const std::string& key, CqMargin& value)
{
    return readFlatValue(key, value);
}

bool CqJsonObject::deserializeCqPadding(const std::string& key, CqPadding& value)
{
    return readFlatValue(key, value);
}

bool CqJsonObject::deserializeCqFont(const std::string& key, CqFont& value)
{
    return readFlatValue(key, value);
}

bool CqJsonObject::deserializeCqTextProperty(const std::string& key, CqTextProperty& value)
{
    // Compound types call deserializeValue for each member, one level deeper, so value types can
    // be nested.
    return readCompoundValue(key, value);
}

bool CqJsonObject::deserializeCqHintRowInfo(const std::string& key, CqHintRowInfo& value)
{
    return readCompoundValue(key, value);
}

bool CqJsonObject::deserializeCqHintInfo(const std::string& key, CqHintInfo& value)
{
    return readCompoundValue(key, value);
}

// Levels.

bool CqJsonObject::deserializeObjectBegin(const std::string& key)
{
    const Value* const member = m_reader ? m_reader->current().member(key) : nullptr;
    // A missing member, or one that isn't an object, pushes an empty level and returns false.
    // Callers therefore end the level whatever the answer was, as readCompoundValue does.
    return pushLevel(member && member->IsObject() ? member : nullptr);
}

bool CqJsonObject::deserializeArrayBegin(const std::string& key)
{
    const Value* const member = m_reader ? m_reader->current().member(key) : nullptr;
    return pushLevel(member && member->IsArray() ? member : nullptr);
}

bool CqJsonObject::pushLevel(const void* value)
{
    // The parameter is a void pointer because the type of the parser isn't part of the signature;
    // callers must pass a rapidjson value or null.
    if (m_reader)
        m_reader->push(static_cast<const Value*>(value));
    return value != nullptr;
}

bool CqJsonObject::deserializeObjectEnd()
{
    // Outside a read, or with no open level, this does nothing and still returns true, so the
    // result tells nothing about pairing.
    if (m_reader && !m_reader->levels.empty())
        m_reader->pop();
    return true;
}

bool CqJsonObject::deserializePeekArray(unsigned long long& count)
{
    const Value* const value = m_reader ? m_reader->current().value() : nullptr;
    // Looks at the current level, so deserializeArrayBegin comes first. For anything but an array,
    // count stays as it was.
    if (!value || !value->IsArray())
        return false;
    count = value->Size();
    return true;
}

bool CqJsonObject::deserializeArrayElement(unsigned long long index, CqJsonValue** level)
{
    unsigned long long count = 0;
    // The index is compared with the size of the array before it is narrowed for the parser, so
    // the cast loses nothing. On failure the pointer in level isn't touched.
    if (!deserializePeekArray(count) || index >= count)
        return false;
    *level = new CqJsonValue(&(*m_reader->current().value())[static_cast<rapidjson::SizeType>(index)]);
    return true;
}

/// Makes an element the current value; false pushes nothing.
bool CqJsonObject::beginElement(unsigned long long index)
{
    CqJsonValue* level = nullptr;
    if (!deserializeArrayElement(index, &level))
        return false;
    // The stack takes the new level over, so each call that returned true needs one
    // deserializeObjectEnd, and one that returned false needs none.
    m_reader->levels.push(level);
    return true;
}

std::stack<CqJsonValue*, std::vector<CqJsonValue*>>& CqJsonObject::getDeserializedJsonValueStack()
{
    assert(m_reader && "asked only while the object is read");
    return m_reader->levels;
}

// Owned objects.

bool CqJsonObject::deserializePeekObject(const std::string& key, long long& id, std::string& typeId)
{
    const Value* const member = m_reader ? m_reader->current().member(key) : nullptr;
    if (!member || !(member->IsObject() || member->IsNull()))
        return false;
    // Null is an answer of its own: true with id 0 and an empty type. That differs from false,
    // which means that the member is missing, is something else or has no integer id.
    if (member->IsNull()) {
        id = 0;
        typeId.clear();
        return true;
    }
    const auto foundId = toInt64(memberOf(*member, "_ID_"));
    if (!foundId)
        return false;
    id = *foundId;
    // Without a type in the text, typeId keeps what the caller passed in, so it should come in
    // empty.
    if (const Value* const type = memberOf(*member, "_typeID_"))
        takeField(*type, typeId);
    return true;
}

bool CqJsonObject::deserializeExistingObject(const std::string& key, CqJsonObject* object)
{
    const Value* const member = m_reader ? m_reader->current().member(key) : nullptr;
    // Neither id nor type is compared: the caller has decided that the member belongs to this
    // object.
    return member && object && readOwned(object, member);
}

bool CqJsonObject::readOwnedObject(const std::string& key, CqJsonObject* present, const OwnedObject& owner)
{
    long long id = 0;
    std::string typeId;
    // Null in the text has an empty type id and ends here as well, so the present object stays and
    // the caller has to deal with null.
    if (!deserializePeekObject(key, id, typeId) || typeId.empty() || !m_reader->factory)
        return false;
    checkObjectVersionCompatibility();
    if (!m_isCompatible)
        return false;
    // The present object is kept if it has no id yet or if the id of the text is its own or its
    // former one. With id 12 and former id 4, the text ids 12 and 4 keep it, and 15 asks for a new
    // one.
    const bool isSame = present
        && (present->m_objectId < 1 || present->m_objectId == id || (id != 0 && present->m_formerId == id));
    CqJsonObject* object = isSame ? present : createAccepted(typeId, owner.isAccepted);
    // If the owner has died, neither it nor present may be touched. The new object has no owner
    // yet, so it is deleted here.
    if (!isSame && hasDiedInRead()) { // the constructor may have asked the host
        delete object;
        return false;
    }
    if (!object && present && present->customSerializeTypeID() == typeId)
        object = present; // Nothing can replace it, but the text speaks of its like.
    if (!object)
        return false;
    if (object != present) {
        // The new object is stored before the old one is destroyed, so the owner doesn't hold a
        // dangling pointer in between.
        owner.store(object);
        if (present)
            owner.destroy(present);
    }
    // The id is set and registered before the read, so that references inside the object, even to
    // itself, are resolved.
    object->takeTextId(id);
    m_reader->factory->registerDeserializedObject(id, object);
    return readOwned(object, m_reader->current().member(key));
}

/// Null for a type that the factory doesn't know or the owner can't hold.
CqJsonObject* CqJsonObject::createAccepted(const std::string& typeId,
                                           const std::function<bool(CqJsonObject*)>& isAccepted) const
{
    // The pointer owns the object while isAccepted looks at it: a refused one is deleted here, an
    // accepted one passes to the caller.
    std::unique_ptr<CqJsonObject> created(m_reader->factory->create(typeId));
    return created && isAccepted(created.get()) ? created.release() : nullptr;
}

// Owned lists.

bool CqJsonObject::deserializePeekObjectList(const std::string& key, unsigned long long& count,
                                             std::vector<long long>& ids, std::vector<std::string>& typeIds)
{
    return peekList(m_reader ? m_reader->current().member(key) : nullptr, count, ids, typeIds);
}

std::vector<CqJsonObject::PeekedObject> CqJsonObject::deserializePeekObjectTree(const std::string& key)
{
    // Goes through the tree level by level, and parent is an index into the result, -1 at the top.
    // For A, which holds C, followed by B, the result is A (-1), B (-1), C (0). Elements that
    // aren't objects are left out.
    std::vector<PeekedObject> objects;
    std::vector<const Value*> lists; // of each object
    const auto addObjects = [&](const Value* list, int parent) {
        if (!list || !list->IsArray())
            return;
        for (const Value& element : list->GetArray()) {
            if (!element.IsObject())
                continue;
            PeekedObject object{toInt64(memberOf(element, "_ID_")).value_or(0), {}, parent};
            if (const Value* const type = memberOf(element, "_typeID_"))
                takeField(*type, object.typeId);
            objects.push_back(std::move(object));
            lists.push_back(memberOf(element, key));
        }
    };
    addObjects(m_reader ? m_reader->current().member(key) : nullptr, -1);
    // The list grows while the loop runs, which is how deeper levels get their turn, so its size
    // must be asked each time. Entry i of lists belongs to entry i of objects.
    for (std::size_t i = 0; i < lists.size(); ++i)
        addObjects(lists[i], static_cast<int>(i));
    return objects;
}

bool CqJsonObject::deserializeExistingObjectList(const std::string& key,
                                                 const std::vector<CqJsonObject*>& objects)
{
    // The plain pointers become CqAlive, which gives null for an object that has been deleted
    // since.
    return m_reader && readElements(m_reader->current().member(key), {objects.begin(), objects.end()});
}

/// What one element's setters delete, a later element must not touch.
bool CqJsonObject::readElements(const void* value, const std::vector<CqAlive<CqJsonObject>>& objects)
{
    const auto* const list = static_cast<const Value*>(value);
    if (!list || !list->IsArray())
        return false;
    bool isComplete = true;
    for (rapidjson::SizeType i = 0; i < list->Size(); ++i) {
        // Setters of the element before may have deleted the owner, and readOwned uses the owner's
        // members.
        if (hasDiedInRead())
            return false;
        const Value& element = (*list)[i];
        CqJsonObject* const object = i < objects.size() ? objects[i].get() : nullptr;
        if (object)
            isComplete &= element.IsObject() && readOwned(object, &element);
        else
            isComplete &= i < objects.size() && element.IsNull();
    }
    return isComplete;
}

bool CqJsonObject::readOwnedObjectList(const std::string& key, const OwnedObjectList& owner)
{
    unsigned long long count = 0;
    std::vector<long long> ids;
    std::vector<std::string> typeIds;
    if (!m_reader || !m_reader->factory)
        return false;
    const Value* const list = m_reader->current().member(key);
    // A list that isn't complete, with an id or type missing somewhere, is refused before anything
    // is changed.
    if (!peekList(list, count, ids, typeIds))
        return false;
    if (count == 0 && owner.present().empty()) { // most objects of a tree are leaves
        // The owner is told even about an empty list, so it can note that the text held one.
        owner.store({});
        return true;
    }

    // Objects on offer come from a list that gave them up, so an element that moved between owners
    // keeps its identity instead of being built anew.
    const auto take = [&](long long id, const std::string& typeId) {
        CqJsonObject* const offered = m_reader->factory->takeOfferedObject(*this, id, typeId);
        return offered && owner.isAccepted(offered) ? offered : nullptr;
    };
    // A constructor may ask the host, who deletes this object before it answers.
    std::vector<CqAlive<CqJsonObject>> created;
    const auto create = [&](const std::string& typeId) -> CqJsonObject* {
        if (hasDiedInRead())
            return nullptr;
        // Each new object is remembered, because until the list is stored nobody else would delete
        // it.
        created.emplace_back(createAccepted(typeId, owner.isAccepted));
        return created.back().get();
    };
    // Asked through a function, not once up front, since creating an element may change the list
    // or delete its owner. A dead owner counts as having none.
    const auto present = [&] { return hasDiedInRead() ? std::vector<CqJsonObject*>() : owner.present(); };
    const auto idsOf = [](const CqJsonObject& object) {
        return std::pair(object.m_objectId, object.m_formerId);
    };
    const CqJsonListMatch match =
        cqMatchJsonList(present, ids, typeIds, idsOf, take, create, owner.replacesNew);
    if (hasDiedInRead()) {
        // The match hasn't been stored, so the new objects belong to nobody. Those that something
        // else has deleted already give null, which delete ignores.
        for (const CqAlive<CqJsonObject>& object : created)
            delete object.get();
        return false;
    }

    // All ids first: elements may refer to each other in any direction.
    for (std::size_t i = 0; i < match.elements.size(); ++i)
        if (CqJsonObject* const object = match.elements[i]) {
            // Entry i of the match belongs to element i of the text, so ids[i] is its id.
            object->takeTextId(ids[i]);
            m_reader->factory->registerDeserializedObject(ids[i], object);
        }
    // Kept objects aren't in the text, but references may name them. Where the text has an object
    // with the same id, that one goes first.
    for (CqJsonObject* object : match.kept)
        m_reader->factory->registerPresentObject(object->m_objectId, object);

    // Who is destroyed now may take an element with it.
    const std::vector<CqAlive<CqJsonObject>> elements(match.elements.begin(), match.elements.end());
    // The owner gets the new list before the removed objects are destroyed, so code that runs
    // during their destruction doesn't find them in it.
    owner.store(match.list());
    for (const CqAlive<CqJsonObject>& object : match.removed)
        if (object)
            owner.destroy(object.get());
    // The members come last: by now each id is registered and the list is in its final state, so
    // setters that look at siblings or follow references find them.
    return readElements(list, elements);
}

void CqJsonObject::offerObject(const CqJsonObject& owner, long long id, CqJsonObject* object)
{
    // Without a read that has a factory, the offer is dropped silently, and the object stays with
    // the caller.
    if (readsObjects())
        m_reader->factory->offerObject(owner, id, object);
}

// References.

bool CqJsonObject::deserializeRefersTo(const std::string& key, const CqJsonObject* object)
{
    CqJsonObject* named = nullptr;
    if (!deserializeObjectWeakRef(key, named))
        return false;
    // Two objects with the same id count as the same, which lets a copy stand for its source. A
    // reference that names nothing matches a null object.
    return named == object || (named && object && named->m_objectId == object->m_objectId);
}

/// The object that a reference names; null is a valid answer for a handle of 0.
CqJsonObject* CqJsonObject::findReferencedObject(const std::string& key, bool& isFound)
{
    isFound = false;
    CqJsonObject* object = nullptr;
    // A reference is spelled as key plus _WEAK_ for the id. Without an integer there the handle
    // isn't tried either.
    const auto id =
        m_reader && m_reader->factory ? toInt64(m_reader->current().member(key + "_WEAK_")) : std::nullopt;
    if (!id)
        return nullptr;
    if (m_reader->factory->obtainDeserializedObject(*id, &object)) {
        isFound = true;
        return object;
    }
    // The handle is the second choice, for an object that lives in this process but wasn't part of
    // a text read through this factory.
    const auto handle = toInt64(m_reader->current().member(key + "_PTR_"));
    if (handle)
        object = obtainObjectByHandle(*handle);
    // Handle 0 counts as found with a null object. A handle whose object no longer lives counts as
    // not found, so the caller can tell "refers to nothing" from "can't be resolved".
    isFound = handle && (*handle == 0 || object);
    return object;
}
