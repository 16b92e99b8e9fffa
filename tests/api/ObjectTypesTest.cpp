/*
 * Checks for each registered object type that its JSON text and its reading agree: changed values
 * survive a round trip, a text without defaults restores the same object, and a node can be laid
 * out and painted alone. The helpers vary a parsed text place by place, let a new object read it
 * and compare what that writes. A table exempts values that reading is meant to change. Two
 * further tests cover nodes stored under a former type name and a factory that is used for many
 * pages.
 */
#include "chart/CqChart.h"
#include "foundation/storedEnumerations.h"
#include "host/CqDiagram.h"
#include "render/PixelCanvas.h"
#include "serialization/CqJsonObject.h"
#include "serialization/documents.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqChartToolboxMenuContext.h"
#include "widgets/CqChartToolboxMenuContextAction.h"
#include "widgets/CqMenu.h"

#include <gtest/gtest.h>
#include <rapidjson/pointer.h>

#include <algorithm>
#include <memory>
#include <regex>

using rapidjson::Document;
using rapidjson::Pointer;
using rapidjson::Value;

/// The name of a test case; the default would print addresses.
void PrintTo(const CqObjectType& type, std::ostream* stream)
{
    *stream << type.typeId;
}

namespace
{

/// Values that reading changes on purpose. A path stands for all below it, an
/// empty type id for every class that has the path.
constexpr struct
{
    std::string_view typeId;
    std::string_view path;
    // For whoever reads the table; `isDerived` looks only at the other two. A new row needs a
    // reason that holds for the class, since it takes the value out of the round trip.
    const char* reason;
} derivedValues[] = {
    {"", "/m_align", "can't be Client beside automatic resizing"},
    {"", "/m_color", "shows highlight and selection"},
    {"", "/m_highlighted", "the pointer was somewhere else when the text was written"},
    {"", "/m_hintInfo/title", "is about the last datum under the pointer"},
    {"", "/m_hintInfo/rowInfos", "are about the last datum under the pointer"},
    {"CqBarChartDataView", "/cqStackedBars_keys", "counts only with as many bars"},
    {"CqTornadoChartDataView", "/cqStackedBars_keys", "counts only with as many bars"},
    {"CqWaterfallChartDataView", "/cqStackedBars_keys", "counts only with as many bars"},
    {"CqAreaChart", "/m_areaPointRadius", "is the same for all charts"},
    {"CqAxis", "/m_extraLengths_key", "counts only with as many lengths"},
    {"CqAxis", "/m_extraLengths_value", "counts only with as many keys"},
    {"CqHeatMapContentPanel", "/m_leftIndex", "counts only with as many labels"},
    {"CqHeatMapContentPanel", "/m_leftInfo", "counts only with as many indices"},
    {"CqHeatMapContentPanel", "/m_topIndex", "counts only with as many labels"},
    {"CqHeatMapContentPanel", "/m_topInfo", "counts only with as many indices"},
    {"CqHeatMapContentPanel", "/m_valueXIndex", "counts only with the other three"},
    {"CqHeatMapContentPanel", "/m_valueYIndex", "counts only with the other three"},
    {"CqHeatMapContentPanel", "/m_valueStrInfo", "counts only with the other three"},
    {"CqHeatMapContentPanel", "/m_valueColorInfo", "counts only with the other three"},
    {"CqPie", "/m_valueLabelsWidth", "counts only with the other two"},
    {"CqPie", "/m_categoryLabelsWidth", "counts only with the other two"},
    {"CqPie", "/m_valuePercentageLabelsWidth", "counts only with the other two"},
    {"CqPie", "/m_labels", "counts only with the other four"},
    {"CqPie", "/m_values", "counts only with the other four"},
    {"CqPie", "/m_groupIndexes", "counts only with the other four"},
    {"CqPie", "/m_labelIsNullList", "counts only with the other four"},
    {"CqPie", "/m_labelIsEmptyList", "counts only with the other four"},
    {"CqToolbox", "/m_pinToolbox", "its menu is closed"},
    {"CqChartToolbox", "/m_pinToolbox", "its menu is closed"},
    {"CqScatterPlotData", "/subGroupValue", "comes from the provider"},
    {"CqScatterPoint", "/m_plotData/subGroupValue", "comes from the provider"},
    {"CqTableChart", "/m_topPanelHeight", "follows the font"},
    {"CqTableChart", "/m_bottomPanelHeight", "follows the font"},
    {"CqTableChart", "/m_columnLabels", "counts only with as many widths"},
    {"CqTableChart", "/m_columnWidths", "counts only with as many labels"},
    {"CqTableChart", "/m_draggedWidths", "counts only with such columns"},
    {"CqTableChart", "/m_draggedPlaces", "counts only with the other three"},
    {"CqTableChart", "/m_draggedPixels", "counts only with the other three"},
    {"CqTableChart", "/m_draggedFigures", "counts only with the other three"},
    {"CqTableChart", "/m_valueDataFormats", "counts only with as many labels"},
    {"CqTableChart", "/m_databarInfos", "counts only with as many labels"},
    {"CqTablePanel", "", "its lists count only together: it has a test of its own"},
    {"CqPaper", "/m_sizeInCMAndPortrait.width", "follows a size in pixels"},
    {"CqPaper", "/m_sizeInCMAndPortrait.height", "follows a size in pixels"},
};

// The added slash keeps a row to whole names: "/m_hintInfo/title" covers "/m_hintInfo/title/0" but
// not "/m_hintInfo/titles". With an empty path the prefix is just "/", with which each place's
// path begins, so such a row exempts the whole class.
bool isDerived(std::string_view typeId, std::string_view path)
{
    return std::ranges::any_of(derivedValues, [=](const auto& row) {
        return (row.typeId.empty() || row.typeId == typeId)
            && (path == row.path || path.starts_with(std::string(row.path) + "/"));
    });
}

// Gives the form that the table uses, such as "/m_labels/0" for the first element of an array.
std::string pathOf(const Pointer& place)
{
    rapidjson::StringBuffer buffer;
    place.Stringify(buffer);
    return buffer.GetString();
}

/// What a new object writes after it has read the text.
Document readAndWrite(const CqObjectType& type, const Value& text)
{
    const std::unique_ptr<CqJsonObject> object(type.create());
    // A factory for this reading alone, so that nothing carries over from one trial to the next.
    CqJsonObjectFactory factory;
    object->loadJsonString(textOf(text), &factory);
    return parse(object->obtainJsonStringProperties());
}

/// Writes an array of each type that vectors have.
class Arrays : public CqJsonObject
{
public:
    // Each array gets one element, because an empty one would equal the empty array that it is to
    // replace. An element type missing here leaves empty arrays of that type without a candidate
    // that their reader accepts.
    void customSerialize() override
    {
        add(true);
        add(7);
        add(0.25);
        add(std::string("x"));
        add(CqPoint(1, 2));
        add(CqSize(1, 2));
        add(CqRect(1, 2, 3, 4));
        add(CqColor(1, 2, 3, 0.5));
        add(CqFont());
        add(CqTextProperty());
        add(CqHintInfo());
        add(CqHintRowInfo());
        // The last entry of each stored enumeration, so that arrays of these have a candidate too.
        for (const auto& names : storedEnumerations())
            add(names.back());
    }
    std::string customSerializeTypeID() override { return "Arrays"; }
    bool customDeserialize() override { return true; }

private:
    template<class T>
    void add(const T& value)
    {
        // The keys count up from 0, so no array takes another's place.
        serializeVector(std::to_string(m_count++), std::vector<T>{value});
    }

    int m_count = 0;
};

/// Other values that may take the place of this one. Only the object knows which
/// of them it reads: texts may be names, and an empty array tells no type.
std::vector<Document> otherValues(const Value& value)
{
    // Stays empty for null and for objects, and `anotherValue` relies on at least one candidate;
    // `collectPlaces` lists neither of the two.
    std::vector<Document> others;
    const auto add = [&others](Value&& other) { others.push_back(copyOf(other)); };
    const auto addText = [&others](const std::string& text) {
        Document other;
        // The text is copied into the document's own allocator, so it outlives the string it came
        // from.
        other.SetString(text.c_str(), text.size(), other.GetAllocator());
        others.push_back(std::move(other));
    };
    if (value.IsBool()) {
        add(Value(!value.GetBool()));
    } else if (value.IsInt64()) { // towards 0: most limits are on the other side
        // The result always differs: 5 becomes 4, -3 becomes -2 and 0 becomes 1. A number written
        // without a fraction takes this branch even if the member is a double.
        add(Value(value.GetInt64() > 0 ? value.GetInt64() - 1 : value.GetInt64() + 1));
    } else if (value.IsDouble()) {
        // Halving 0 would change nothing, so it becomes 0.25; 3.0 becomes 1.5.
        add(Value(value.GetDouble() == 0 ? 0.25 : value.GetDouble() / 2));
    } else if (value.IsString()) {
        const std::string text = value.GetString();
        for (const std::string& name : otherNames(text))
            addText(name);
        // Comes last on purpose: `anotherValue` falls back on the last candidate if none is kept.
        addText(text + "x");
    } else if (value.IsArray()) {
        // Only empty arrays get here from `collectPlaces`, which goes into the others. The filter
        // leaves out members that are no arrays, such as the type id.
        const Document arrays = parse(Arrays().obtainJsonStringProperties());
        for (const auto& member : arrays.GetObject())
            if (member.value.IsArray())
                others.push_back(copyOf(member.value));
    }
    return others;
}

/// The places of all single values and empty arrays.
void collectPlaces(const Value& value, const Pointer& place, std::vector<Pointer>& places)
{
    // For {"a": {"b": 1}, "c": [2, 3], "d": []} this gives /a/b, /c/0, /c/1 and /d. An empty
    // object or a null adds no place.
    if (value.IsObject()) {
        for (const auto& member : value.GetObject())
            collectPlaces(member.value, place.Append(member.name.GetString(), member.name.GetStringLength()),
                          places);
    } else if (value.IsArray() && !value.Empty()) {
        for (rapidjson::SizeType i = 0; i < value.Size(); ++i)
            collectPlaces(value[i], place.Append(i), places);
    } else if (!value.IsNull()) {
        places.push_back(place);
    }
}

/// Doubles that are no numbers become 0.
void removeFlagsOfDoubles(Value& value)
{
    if (value.IsArray())
        for (Value& element : value.GetArray())
            removeFlagsOfDoubles(element);
    if (!value.IsObject())
        return;
    // Erasing moves the later members up and returns the one that follows, so the iterator
    // advances by itself only when nothing was erased.
    for (auto member = value.MemberBegin(); member != value.MemberEnd();) {
        const std::string_view name = member->name.GetString();
        removeFlagsOfDoubles(member->value);
        // Has to be settled before the erasure, because `name` points into the member.
        const bool isFlag = name.ends_with("_NAN_") || name.ends_with("_INF_"); // and _NEG_INF_
        member = isFlag ? value.EraseMember(member) : member + 1;
    }
}

// Changes this one place and leaves the rest of the text as it was, so that the answer doesn't
// depend on other changes.
bool isKept(const CqObjectType& type, const Value& text, const Pointer& place, const Value& value)
{
    Document changed = copyOf(text);
    place.Set(changed, value);
    const Document written = readAndWrite(type, changed);
    // Null if the place is gone, for instance because an array came back shorter.
    const Value* const kept = place.Get(written);
    return kept && *kept == value;
}

/// Another value that the object reads there, if there is any.
Document anotherValue(const CqObjectType& type, const Value& text, const Pointer& place)
{
    // A single candidate, as for numbers and booleans, is returned untried; if the object doesn't
    // keep it, the test reports that. Of several, the first that is kept wins, since most may be
    // names or arrays of the wrong type.
    std::vector<Document> others = otherValues(*place.Get(text));
    if (others.size() > 1)
        for (Document& other : others)
            if (isKept(type, text, place, other))
                return std::move(other);
    // No candidate was kept, or there is just one. Documents can't be copied, and an element of a
    // vector isn't moved out by itself, hence the explicit move.
    return std::move(others.back());
}

/// The text as another process writes it, where ids start again.
std::string withNewIds(const std::string& text)
{
    // The second group is the number alone, so the key before it is copied unchanged.
    static const std::regex id(R"re("(_ID_|\w*_WEAK_)":(\d+))re");
    std::map<std::string, std::size_t> ids;
    std::string result;
    auto rest = text.begin();
    for (std::sregex_iterator match(text.begin(), text.end(), id), end; match != end; ++match) {
        const std::ssub_match& number = (*match)[2];
        result.append(rest, number.first);
        // Numbers are given out in order of first appearance, and a repeated id gets the same one
        // again: 17, 42, 17 become 1, 2, 1. So references still match their objects, and two texts
        // of the same structure become equal.
        result += std::to_string(ids.try_emplace(number, ids.size() + 1).first->second);
        rest = number.second;
    }
    return result.append(rest, text.end());
}

/// Gives each owned object the values that a new one of its type has.
void resetOwned(Value& value, Document::AllocatorType& allocator)
{
    if (value.IsArray())
        for (Value& element : value.GetArray())
            resetOwned(element, allocator);
    if (!value.IsObject())
        return;
    // Goes to the innermost objects first. Those without a type id are only passed through.
    for (auto& member : value.GetObject())
        resetOwned(member.value, allocator);
    if (!value.HasMember("_typeID_"))
        return;
    // If the factory creates nothing for this type, the empty text below has no members and the
    // object stays as it is.
    const std::unique_ptr<CqJsonObject> fresh(CqJsonObjectFactory().create(value["_typeID_"].GetString()));
    const Document values = parse(fresh ? fresh->obtainJsonStringProperties() : "{}");
    // Replaces only members that the text already has and adds none. The values are copied into
    // the text's allocator, because `values` ends with this call.
    for (const auto& member : values.GetObject())
        if (value.HasMember(member.name))
            value[member.name].CopyFrom(member.value, allocator);
}

class ObjectTypes : public testing::TestWithParam<CqObjectType>
{
};

} // namespace

// Each class is changed in all its own values at once. A value that comes back as
// it was has no reader, or one for another key.
TEST_P(ObjectTypes, readsEveryValueThatItWrites)
{
    const CqObjectType& type = GetParam();
    const std::unique_ptr<CqJsonObject> object(type.create());
    Document text = parse(object->obtainJsonStringProperties());
    // Without its flag such a double is a plain 0, which can be varied like other numbers.
    removeFlagsOfDoubles(text);

    std::vector<Pointer> places;
    for (const auto& member : text.GetObject())
        if (member.name != "_typeID_" && member.name != "_VER_")
            collectPlaces(member.value,
                          Pointer().Append(member.name.GetString(), member.name.GetStringLength()), places);
    // A context has only its diagrams.
    ASSERT_EQ(places.empty(), type.typeId == "CqContext");

    // Candidates are tried against the untouched `text` and then set together in `changed`.
    // Derived places keep their first value, so that they don't disturb the others. The places
    // were collected before, so elements of newly set arrays are not visited separately.
    Document changed = copyOf(text);
    for (const Pointer& place : places)
        if (!isDerived(type.typeId, pathOf(place)))
            place.Set(changed, anotherValue(type, text, place));

    const Document written = readAndWrite(type, changed);
    // Goes on after a lost value, so that one run names all of them for the class.
    for (const Pointer& place : places) {
        const std::string path = pathOf(place);
        const Value* const kept = place.Get(written);
        const Value& wanted = *place.Get(changed);
        if (!isDerived(type.typeId, path) && !(kept && *kept == wanted))
            ADD_FAILURE() << path << " was " << textOf(wanted) << " and came back as "
                          << (kept ? textOf(*kept) : "nothing");
    }
}

// Parts differ from new objects of their type: a caption has a text, and a title is large.
TEST_P(ObjectTypes, comesBackFromATextWithoutDefaults)
{
    const std::unique_ptr<CqJsonObject> object(GetParam().create()), copy(GetParam().create());
    Document text = parse(object->obtainJsonString());
    // Resets what the members own, not the object's own plain values. The object then holds parts
    // that equal new ones of their type but differ from those its constructor makes. If the text
    // without defaults left such values out, the copy would keep its constructor's values and the
    // comparison would fail.
    for (auto& member : text.GetObject())
        resetOwned(member.value, text.GetAllocator());
    // One factory for each reading, so that the copy can't draw on what the first one met.
    CqJsonObjectFactory first, second;
    object->loadJsonString(textOf(text), &first);
    copy->loadJsonString(object->obtainJsonStringNoDefaults(), &second);
    // The two objects have ids of their own, which would differ even if everything else agreed.
    EXPECT_EQ(withNewIds(copy->obtainJsonString()), withNewIds(object->obtainJsonString()));
}

// A text may bring a part without the chart that it is made for. What asks for that then ends the program.
TEST_P(ObjectTypes, isPaintedAlone)
{
    // Expects nothing of the picture: the test passes if layout and painting come to their end.
    // Types that are no nodes return early and pass as well.
    const std::unique_ptr<CqJsonObject> object(GetParam().create());
    auto* const node = dynamic_cast<CqObject*>(object.get());
    if (!node)
        return;
    node->setRect({0, 0, 100, 100});
    node->layout();
    PixelCanvas canvas;
    node->paint(canvas.config(), node->getBoundingRect());
}

// A type added to `cqObjectTypes()` gets the three tests above without a change here.
INSTANTIATE_TEST_SUITE_P(All, ObjectTypes, testing::ValuesIn(cqObjectTypes()),
                         [](const testing::TestParamInfo<CqObjectType>& row) {
                             // Becomes the end of the test's name, as in
                             // All/ObjectTypes.isPaintedAlone/CqPie. Googletest wants these names
                             // unique and made of letters, digits and underscores, so the type ids
                             // have to be that too.
                             return std::string(row.param.typeId);
                         });

namespace
{

/// What a page writes after it has read the text.
std::string readPage(CqDiagram& page, const std::string& text, CqJsonObjectFactory& factory)
{
    // Loading has to come before writing, hence a statement of its own. Its result goes into the
    // text, so one comparison covers both the content and whether reading was complete.
    const bool isComplete = page.loadJsonString(text, &factory);
    return (isComplete ? "complete " : "in parts ") + withNewIds(page.obtainJsonString());
}

} // namespace

// Older texts have these nodes under the names of their base classes, which nothing can create.
TEST(JsonFactory, bringsBackNodesThatHadNoNameOfTheirOwn)
{
    const struct
    {
        std::string typeId, former;
    } cases[] = {{"CqCircle", "CqObject"},
                 {"CqHorizontalBar", "CqObject"},
                 {"CqHorizontalSegmentBarChart", "CqChart"},
                 {"CqLayout", "CqObject"}};
    for (const auto& c : cases) {
        CqJsonObjectFactory factory;
        CqDiagram page, other;
        // First the way under the present name: the node must come back from a page's text with
        // its own type.
        page.addChild(dynamic_cast<CqObject*>(factory.create(c.typeId)));
        EXPECT_TRUE(other.loadJsonString(page.obtainJsonString(), &factory));
        ASSERT_EQ(other.getChildrenCount(), 1u) << c.typeId;
        EXPECT_EQ(other.getChild(0)->customSerializeTypeID(), c.typeId);

        const std::unique_ptr<CqJsonObject> chart(factory.create("CqValueChart"));
        auto& holder = dynamic_cast<CqObject&>(*chart);
        CqObject* const node = dynamic_cast<CqObject*>(factory.create(c.typeId));
        holder.addChild(node);
        // The quotes are part of the pattern, so only whole names are replaced and not the
        // beginning of a longer one.
        const std::string older = std::regex_replace(chart->obtainJsonString(),
                                                     std::regex('"' + c.typeId + '"'), '"' + c.former + '"');
        // The same text twice: with the ids that the living chart wrote, and with new ones, as
        // after a restart.
        for (const std::string& saved : {older, withNewIds(older)}) {
            EXPECT_TRUE(chart->loadJsonString(saved, &factory)) << c.typeId;
            // Compares pointers: the chart must still hold this very node, and hold it once,
            // rather than lose it or add it again.
            EXPECT_EQ(std::ranges::count(holder.getChildren(), node), 1) << c.typeId;
        }
    }
}

// A host may keep one factory for all that it reads.
TEST(JsonFactory, readsEachPageAsIfItWereTheFirst)
{
    CqChartToolboxMenuContext entries;
    for (const char* label : {"Sort", "Export"}) {
        auto* const entry = new CqChartToolboxMenuContextAction;
        entry->setShowLabel(true);
        entry->setLabel(label);
        entries.addAction(entry);
    }
    std::vector<CqChartToolboxMenuContextAction*> actions = entries.getActions();
    CqJsonObjectFactory kept;
    for (const CqObjectType& type : cqObjectTypes()) {
        std::unique_ptr<CqJsonObject> object(type.create());
        // Only nodes can be children, and a page is what holds them here. Skipped objects are
        // deleted by the pointer.
        if (!dynamic_cast<CqObject*>(object.get()) || dynamic_cast<CqDiagram*>(object.get()))
            continue;
        CqDiagram page;
        // The cast was checked above, so the released object can't get lost; the page has it from
        // here on.
        page.addChild(dynamic_cast<CqObject*>(object.release()));
        // Charts get entries in their toolbox and its menu, so that their texts cover these too.
        if (auto* const chart = dynamic_cast<CqChart*>(page.getChild(0))) {
            chart->getToolbox()->prepareToolbox(actions);
            chart->getToolbox()->getMenu()->prepareMenu(actions);
        }
        // The ids start at 1 for each type, so the kept factory meets the same numbers again for
        // different objects. If it remembered those of an earlier page, it would connect the wrong
        // ones, and the result would differ from that of the fresh factory.
        const std::string text = withNewIds(page.obtainJsonString());
        CqJsonObjectFactory fresh;
        CqDiagram alone, first, second;
        const std::string expected = readPage(alone, text, fresh);
        // The first reading follows the pages of other types, the second follows the same text
        // while the page read from it still exists.
        for (CqDiagram* next : {&first, &second})
            EXPECT_EQ(readPage(*next, text, kept), expected) << type.typeId;
    }
}
