/*
 * Checks how an accessor reads, writes and reports members of an object by key texts such as
 * "m_rect.width". A write goes to the target and to extra targets, and is noted in a batch until
 * propertyChanged ends it; true hands the batch to the registered handler, false drops it. Further
 * tests cover conversions between number types, list writes that build on each other within a
 * batch, and targets that are copied or deleted, even in the middle of a write. Handlers have to
 * be registered before the batch ends, and what they capture must outlive their use.
 */
#include "PropertyTarget.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <memory>

namespace
{

/// One name for the operations on values and those on enumerations.
template<class T>
struct Access
{
    // Only refers to the accessor, which has to outlive this.
    CqPropertyAccessor& accessor;

    bool read(T& value)
    {
        // The choice has to be made at compile time: with a plain if, both calls would have to
        // compile for every T.
        if constexpr (std::is_enum_v<T>)
            return accessor.obtainEnum("m_value", value);
        else
            return accessor.obtainValue("m_value", value);
    }
    bool readElement(T& value, int index)
    {
        if constexpr (std::is_enum_v<T>)
            return accessor.obtainVectorEnum("m_values", value, index);
        else
            return accessor.obtainVectorValue("m_values", value, index);
    }
    void write(const T& value)
    {
        if constexpr (std::is_enum_v<T>)
            accessor.updateEnum("m_value", value);
        else
            accessor.updateValue("m_value", value);
    }
    void writeElement(const T& value, int index)
    {
        if constexpr (std::is_enum_v<T>)
            accessor.updateVectorEnum("m_values", value, index);
        else
            accessor.updateVectorValue("m_values", value, index);
    }
};

using Count = int (CqPropertyAccessor::*)(const std::string&);

// The count operation is passed in because each type has its own. The second value must differ
// from T{} and from the first, or a read that leaves its output untouched could go unnoticed.
template<class T>
void expectRoundTrip(const char* type, Count count, const T& first, const T& second)
{
    SCOPED_TRACE(type);
    TypedTarget<T> target;
    Access<T> access{target};

    T value{};
    access.write(second);
    EXPECT_TRUE(target.value == second);
    EXPECT_TRUE(access.read(value) && value == second);

    // Outside the vector every index appends; inside it replaces.
    access.writeElement(first, 5);
    // Starting from an empty list, index 5 gives {first}, -1 gives {first, first}, and 0 then
    // gives {second, first}.
    access.writeElement(first, -1);
    access.writeElement(second, 0);
    EXPECT_TRUE(target.values == (std::vector<T>{second, first}));
    EXPECT_EQ((target.*count)("m_values"), 2);
    // Each read expects another value than the one that the variable holds from the step before,
    // so the read must really store something.
    EXPECT_TRUE(access.readElement(value, 1) && value == first);
    EXPECT_TRUE(access.readElement(value, 0) && value == second);
    // Reads are stricter than writes: an index outside the list fails instead of meaning the end.
    EXPECT_FALSE(access.readElement(value, 2) || access.readElement(value, -1));

    // One value is no vector, and a vector is no value.
    EXPECT_EQ((target.*count)("m_value"), 0);
    // For T = bool even the element type matches, and the read still has to fail because the
    // member is a list.
    bool flag = false;
    EXPECT_FALSE(target.obtainValue("m_values", flag));
}

// The entries of keys and jsons at the same index belong to the same write, while oldProperty is
// one text for the whole batch. All are copies, so they can be examined after the handler has
// returned.
struct Batch
{
    std::vector<std::string> keys;
    std::string oldProperty;
    std::vector<std::string> jsons;
};

/// Keeps every batch that the target reports.
void record(CqPropertyAccessor& accessor, std::vector<Batch>& batches)
{
    // The list is captured by reference and must live as long as the target may report.
    // Registering replaces an earlier handler.
    accessor.registerPropertyChangedHandler(
        [&batches](const auto& keys, const auto& oldProperty, const auto& jsons) {
            batches.push_back({keys, oldProperty, jsons});
        });
}

} // namespace

TEST(CqPropertyAccessor, readsBackWhatItWroteForEveryType)
{
    using A = CqPropertyAccessor;
    CqTextProperty text;
    // Nested members get unusual values, so that one lost on the way shows in the comparison.
    text.font = CqFont("Arial", 20, true, false, 45.0);
    text.textOption = CqTextOption::SingleLineEllipsis;
    CqHintInfo hint;
    hint.title = "title";
    hint.addRow("category", "value");
    hint.addRow("next", "more").symbolColor = {1, 2, 3, 0.5};

    // The type is named wherever the arguments alone would give another one or none, as with 1 for
    // an unsigned type or a literal for a string.
    expectRoundTrip<bool>("bool", &A::obtainBoolVectorCount, false, true);
    // Quotes, a line break and bytes outside ASCII have to survive being escaped in JSON.
    expectRoundTrip<std::string>("string", &A::obtainStringVectorCount, "", "a \"b\"\n\xc3\xa4");
    expectRoundTrip<int>("int", &A::obtainIntVectorCount, 1, std::numeric_limits<int>::min());
    // This is beyond the range of int, just as the limits of the 64-bit types below are.
    expectRoundTrip<unsigned int>("unsigned", &A::obtainUIntVectorCount, 1, 4294967295u);
    expectRoundTrip<long long>("int64", &A::obtainInt64VectorCount, 1, std::numeric_limits<long long>::min());
    expectRoundTrip<unsigned long long>("uint64", &A::obtainUInt64VectorCount, 1, ~0ULL);
    // Depending on the platform, std::int64_t is long or long long; either has to work with the
    // same count operation.
    expectRoundTrip<std::int64_t>("std::int64_t", &A::obtainInt64VectorCount, 1, -5);
    expectRoundTrip<std::uint64_t>("std::uint64_t", &A::obtainUInt64VectorCount, 1, ~std::uint64_t{0});
    // 9.0 / 7 has no short decimal form, so rounding it in a text would break the exact
    // comparison.
    expectRoundTrip<double>("double", &A::obtainDoubleVectorCount, 1.0, 9.0 / 7);
    expectRoundTrip<CqPoint>("CqPoint", &A::obtainCqPointVectorCount, {1, 2}, {-3, 4});
    expectRoundTrip<CqSize>("CqSize", &A::obtainCqSizeVectorCount, {1, 2}, {-3, 4});
    expectRoundTrip<CqRect>("CqRect", &A::obtainCqRectVectorCount, {1, 2, 3, 4}, {-5, 6, 7, 8});
    expectRoundTrip<CqColor>("CqColor", &A::obtainCqColorVectorCount, {1, 2, 3}, {4, 5, 6, 0.25});
    expectRoundTrip<CqFont>("CqFont", &A::obtainCqFontVectorCount, {"Arial", 9}, text.font);
    expectRoundTrip<CqTextProperty>("CqTextProperty", &A::obtainCqTextPropertyVectorCount, {}, text);
    expectRoundTrip<CqHintInfo>("CqHintInfo", &A::obtainCqHintInfoVectorCount, CqHintInfo(), hint);
    expectRoundTrip("CqRectEdge", &A::obtainCqRectEdgeVectorCount, CqRectEdge::MinYEdge,
                    CqRectEdge::MaxYEdge);
    expectRoundTrip("CqTextOption", &A::obtainCqTextOptionVectorCount, CqTextOption::SingleLine,
                    CqTextOption::MultiLineWordWrap);
    expectRoundTrip("CqAlign", &A::obtainCqAlignVectorCount, CqAlign::Center, CqAlign::Custom);
    expectRoundTrip("CqPosition", &A::obtainCqPositionVectorCount, CqPosition::Left, CqPosition::BottomRight);
    expectRoundTrip("CqHintPosition", &A::obtainCqHintPositionVectorCount, CqHintPosition::AboveValue,
                    CqHintPosition::Top);
    expectRoundTrip("CqArrangement", &A::obtainCqArrangementVectorCount, CqArrangement::Horizontal,
                    CqArrangement::Vertical);
    expectRoundTrip("CqSymbolStyle", &A::obtainCqSymbolStyleVectorCount, CqSymbolStyle::Line,
                    CqSymbolStyle::ThreeVerticalDots);
}

TEST(CqPropertyAccessor, keyPathsNameMembersAndFieldsOfValues)
{
    // One dot at the end is tolerated, but not two, nor one at the start or an empty step in
    // between. A path leads into fields of values such as rectangles and fonts, but not into
    // another object. A key that names a whole rectangle or a text is not found as a number.
    const struct
    {
        const char* key;
        bool isFound;
        int value;
    } cases[] = {
        {"m_number", true, 7},
        {"m_number.", true, 7},
        {"m_rect.width", true, 3},
        {"m_rect.width.", true, 3},
        {"m_label.color.R", true, 0},
        {"m_hint.titleProperty.font.fontSize", true, 12},
        {"m_rect..width", false, 0},
        {"m_number..", false, 0},
        {".m_number", false, 0},
        {"", false, 0},
        {".", false, 0},
        {"m_rect", false, 0},
        {"m_rect.depth", false, 0},
        {"m_text", false, 0},
        {"m_text.x", false, 0},
        {"m_missing", false, 0},
        {"m_part.m_number", false, 0},
    };
    PropertyTarget part;
    PropertyTarget target;
    // With a real part in place, "m_part.m_number" fails because of the path and not because of a
    // null pointer.
    target.m_part = &part;
    for (const auto& c : cases) {
        // No case expects -1, so it shows that a failed read left the output alone.
        int value = -1;
        EXPECT_EQ(target.obtainValue(c.key, value), c.isFound) << c.key;
        EXPECT_EQ(value, c.isFound ? c.value : -1) << c.key;
    }

    // The member exists but is an int, and reading does not convert.
    double fraction = 0.0;
    EXPECT_FALSE(target.obtainValue("m_number", fraction)) << "editors find the type by trying";

    // Writing to what isn't there changes nothing.
    const std::string before = target.obtainJsonStringProperties();
    // This includes members that exist with another type, such as m_text and m_rect.
    for (const auto& c : cases)
        if (!c.isFound)
            target.updateValue(c.key, 99);
    EXPECT_EQ(target.obtainJsonStringProperties(), before);
    EXPECT_EQ(part.m_number, 7);
}

// A host may write 100 where a setting has decimals, and 14.0 where it has none.
TEST(CqPropertyAccessor, takesWholeNumbersOfEitherType)
{
    TypedTarget<double> decimal;
    TypedTarget<int> whole;
    TypedTarget<unsigned long long> large;
    decimal.updateValue("m_value", 100);
    whole.updateValue("m_value", 14.0);
    // 3e9 is too large for an int but whole and within the range of the member, so it is taken.
    large.updateValue("m_value", 3e9);
    EXPECT_EQ(decimal.value, 100.0);
    EXPECT_EQ(whole.value, 14);
    EXPECT_EQ(large.value, 3000000000u);
    // One has a fraction, one is far beyond int and two are not finite. The 14 from above has to
    // be there after each of them.
    for (const double other :
         {14.5, 1e300, std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()}) {
        whole.updateValue("m_value", other);
        EXPECT_EQ(whole.value, 14) << other;
    }

    PropertyTarget target;
    // The same conversions apply to single fields within a value, in both directions.
    target.updateValue("m_rect.width", 50.0);
    target.updateValue("m_label.font.degree", 45);
    EXPECT_EQ(target.m_rect.width, 50);
    EXPECT_EQ(target.m_label.font.degree, 45.0);

    // Editors find the type of a setting by trying to read it, and a list by its elements.
    int integer = 0;
    double number = 0.0;
    // Only writes convert. If reads did so too, the first type tried would seem to be the right
    // one.
    EXPECT_FALSE(decimal.obtainValue("m_value", integer));
    EXPECT_FALSE(whole.obtainValue("m_value", number));
    decimal.values = {1.5, 2.5};
    // A list of doubles refuses an int that a single double would take, so {1.5, 2.5} stays as it
    // is.
    decimal.updateVectorValue("m_values", 5, 0);
    EXPECT_EQ(decimal.values, (std::vector{1.5, 2.5}));
}

TEST(CqPropertyAccessor, writingAFieldKeepsTheRestOfTheValue)
{
    PropertyTarget target;
    target.m_label.font = CqFont("Courier", 30);
    target.m_hint.title = "title";
    target.m_hint.addRow("category", "value");
    // These copies receive the same changes as the target and show at the end what it should
    // contain.
    CqTextProperty label = target.m_label;
    CqHintInfo hint = target.m_hint;

    // The assignment in the argument changes the copy and passes on the same value. The whole
    // colour has to come before its A, since it would overwrite an A that was set earlier.
    target.updateValue("m_label.color", label.color = CqColor(9, 8, 7));
    target.updateValue("m_label.color.A", label.color.A = 0.25);
    target.updateValue("m_label.font.isBold", label.font.isBold = true);
    target.updateValue("m_label.font.degree", label.font.degree = 45.0);
    target.updateValue("m_hint.titleProperty.color.G", hint.titleProperty.color.G = 50);

    // Comparing whole values also finds damage to neighbours that were never written, such as the
    // font's name or the row of the hint.
    EXPECT_EQ(target.m_label, label);
    EXPECT_EQ(target.m_hint, hint);

    double alpha = 0.0;
    EXPECT_TRUE(target.obtainValue("m_label.color.A", alpha));
    EXPECT_EQ(alpha, 0.25);
}

TEST(CqPropertyAccessor, doublesKeepNaNAndInfinities)
{
    constexpr double infinity = std::numeric_limits<double>::infinity();
    TypedTarget<double> target;
    target.value = -infinity;
    target.values = {std::nan(""), infinity, 1.0};

    double value = 0.0;
    EXPECT_TRUE(target.obtainValue("m_value", value));
    EXPECT_EQ(value, -infinity);
    EXPECT_TRUE(target.obtainVectorValue("m_values", value, 0));
    // NaN is unequal even to itself, so a comparison with EXPECT_EQ could never succeed.
    EXPECT_TRUE(std::isnan(value));

    // Replacing one element must not harm the others: {NaN, infinity, 1.0} becomes {NaN, infinity,
    // -infinity}.
    target.updateVectorValue("m_values", -infinity, 2);
    EXPECT_TRUE(std::isnan(target.values[0]));
    EXPECT_EQ(target.values[1], infinity);
    EXPECT_EQ(target.values[2], -infinity);
}

TEST(CqPropertyAccessor, givesTheObjectsOfMembersAndLeavesThemAlone)
{
    PropertyTarget part, other;
    PropertyTarget target;
    target.m_part = &part;
    target.m_friend = &other;
    target.m_children = {new PropertyTarget, new PropertyTarget};

    // A member that is found but holds no object gives true and null. When the key names no such
    // member, the result is false and the output keeps what it had.
    const struct
    {
        const char* key;
        bool isFound;
        CqJsonObject* object;
    } cases[] = {
        {"m_part", true, &part},        {"m_friend", true, &other},   {"m_noPart", true, nullptr},
        {"m_noFriend", false, &target}, {"m_number", false, &target}, {"m_forged", false, &target},
    };
    for (const auto& c : cases) {
        // Starts as the target instead of null, so an untouched output can be told from an empty
        // member.
        CqJsonObject* object = &target;
        EXPECT_EQ(target.obtainObject(c.key, &object), c.isFound) << c.key;
        EXPECT_EQ(object, c.object) << c.key;
    }

    // Copying the pointers first allows the comparison below, and the children can be deleted even
    // if the list had lost them.
    const auto children = target.m_children;
    target.clearVectorInt("m_children");
    target.updateVectorValue("m_children", 5, 0);
    target.updateValue("m_part", 5);
    EXPECT_EQ(target.m_children, children);
    EXPECT_EQ(target.m_part, &part);
    for (PropertyTarget* child : children)
        delete child;
}

TEST(CqPropertyAccessor, reportsEachWriteOfABatchInOrder)
{
    PropertyTarget target;
    std::vector<Batch> batches;
    record(target, batches);

    const std::string before = target.obtainJsonStringProperties();
    // The first mark of a batch counts: the second one comes after a write, yet the reported text
    // is the one from before it.
    target.markOldProperty();
    target.updateValue("m_number", 8);
    target.markOldProperty();
    // This is a write of its own under its own key text, although it reaches the same member with
    // the same value.
    target.updateValue("m_number.", 8);
    target.updateValue("m_rect.x", 255);
    target.updateCqAlignString("m_align", "center"); // no such name
    // Neither of these two texts names a value, so both writes are dropped and no key is reported
    // for them.
    target.updateVectorCqAlignString("m_aligns", "", 0);
    // Unlike an unknown name, a number without a name is reported, with an empty text, and the
    // member ends up as Custom.
    target.updateEnum("m_align", static_cast<CqAlign>(-5));
    target.propertyChanged(true);

    // Has to stop the test on failure, because the following lines index into the batch.
    ASSERT_EQ(batches.size(), 1u);
    EXPECT_EQ(batches[0].keys, (std::vector<std::string>{"m_number", "m_number.", "m_rect.x", "m_align"}));
    EXPECT_EQ(batches[0].oldProperty, before);
    ASSERT_EQ(batches[0].jsons.size(), 4u);
    // Each JSON text holds just the path that was written, not the whole object.
    EXPECT_EQ(batches[0].jsons[2], R"({"m_rect":{"x":255},"_typeID_":"CqPropertyAccessorObject"})");
    EXPECT_EQ(batches[0].jsons[3], R"({"m_align":"","_typeID_":"CqPropertyAccessorEnumObject"})");
    EXPECT_EQ(target.m_align, CqAlign::Custom);
    EXPECT_EQ(target.m_aligns, std::vector{CqAlign::Client});

    // A silent end discards, and an empty batch is reported too.
    target.markOldProperty();
    target.updateValue("m_number", 9);
    // The write of 9 is dropped from the batch without a call to the handler. The next end
    // therefore has nothing to report but still calls it, which makes two batches and not three.
    target.propertyChanged(false);
    target.propertyChanged(true);
    ASSERT_EQ(batches.size(), 2u);
    EXPECT_TRUE(batches[1].keys.empty() && batches[1].jsons.empty() && batches[1].oldProperty.empty());
}

TEST(CqPropertyAccessor, handlerMayWriteReplaceItselfOrDeleteTheTarget)
{
    // A plain pointer, because the second handler deletes the target itself.
    auto* target = new PropertyTarget;
    std::vector<Batch> batches;
    target->registerPropertyChangedHandler([&](const auto&, const auto&, const auto&) {
        target->markOldProperty(); // too early: the old batch still has its text
        // This write falls into the next batch. It starts from the list of the target again, so
        // its text is [1,2,3,5], without the 4 of the batch that is being reported.
        target->updateVectorValue("m_fixedNumbers", 5, 9);
        // Comes last in the handler, since it replaces the very handler that is running; nothing
        // captured is used after it.
        record(*target, batches);
    });
    target->markOldProperty();
    target->updateVectorValue("m_fixedNumbers", 4, 9);
    target->propertyChanged(true);
    // The first call runs the handler that records nothing, the second the one it has installed.
    // Hence there is one batch, holding only the write of the 5.
    target->propertyChanged(true);
    ASSERT_EQ(batches.size(), 1u);
    EXPECT_EQ(batches[0].keys, std::vector<std::string>{"m_fixedNumbers"});
    EXPECT_TRUE(batches[0].jsons[0].starts_with(R"({"m_fixedNumbers":[1,2,3,5])"));
    EXPECT_EQ(batches[0].oldProperty, "");

    // Captures the pointer by value. The arguments must stay valid after the target is gone, which
    // is why the old text is examined after the deletion.
    target->registerPropertyChangedHandler([target](const auto&, const auto& oldProperty, const auto&) {
        delete target;
        EXPECT_FALSE(oldProperty.empty());
    });
    target->markOldProperty();
    // The target is deleted within this call, so nothing may use the pointer afterwards.
    target->propertyChanged(true);
}

TEST(CqPropertyAccessor, elementWritesOfABatchBuildOnEachOther)
{
    PropertyTarget target;
    std::vector<Batch> batches;
    record(target, batches);

    // This vector never changes, so the texts show where each write started.
    target.updateVectorValue("m_fixedNumbers", 4, 9);
    // Starts from the pending [1,2,3,4] and not from the target's [1,2,3], so it gives
    // [1,2,3,4,5]. Clearing makes the pending list empty, and the 6 then stands alone.
    target.updateVectorValue("m_fixedNumbers", 5, 9);
    target.clearVectorInt("m_fixedNumbers");
    target.updateVectorValue("m_fixedNumbers", 6, 9);
    target.propertyChanged(true);
    // The end of the batch has dropped the pending list, so index 0 replaces the 1 of the target
    // and gives [7,2,3].
    target.updateVectorValue("m_fixedNumbers", 7, 0);
    target.propertyChanged(true);

    std::string numbers;
    // Cuts the part from the first bracket to its end out of each text and strings them together
    // in the order of the writes.
    for (const Batch& batch : batches)
        for (const std::string& json : batch.jsons)
            numbers += json.substr(json.find('['), json.find(']') - json.find('[') + 1);
    EXPECT_EQ(numbers, "[1,2,3,4][1,2,3,4,5][][6][7,2,3]");

    int value = 0;
    EXPECT_TRUE(target.obtainVectorValue("m_fixedNumbers", value, 0));
    EXPECT_EQ(value, 1) << "reads ask the target";
}

TEST(CqPropertyAccessor, numbersLeaveListsOfAnotherTypeAlone)
{
    // Both arguments have the element type of the list; value fills it and other is a valid
    // replacement.
    const auto writeInto = [](auto value, auto other) {
        TypedTarget<decltype(value)> target;
        target.values = {value, value, value};
        const std::vector before = target.values;
        CqPropertyAccessor& accessor = target;
        // Index 0 would replace an element and index 3 would append one. Both numbers have to be
        // refused.
        accessor.updateVectorValue("m_values", 5, 0);
        accessor.updateVectorValue("m_values", 5.5, 3);
        EXPECT_EQ(target.values, before);
        // A refused number must not linger in the pending list either, or this write would bring
        // it into the target along with its own element.
        accessor.updateVectorValue("m_values", other, 1);
        EXPECT_EQ(target.values, (std::vector{value, other, value})) << "in the same batch";
        // Despite its name it empties lists of each of the types used here.
        accessor.clearVectorInt("m_values");
        EXPECT_TRUE(target.values.empty());
    };
    writeInto(CqColor(1, 2, 3), CqColor(4, 5, 6));
    writeInto(std::string("a"), std::string("b"));
    writeInto(CqPoint(1, 2), CqPoint(3, 4));
}

// A host that never ends its batches opens another page.
TEST(CqPropertyAccessor, elementWritesStartAnewFromATextThatWasRead)
{
    PropertyTarget page;
    PropertyTarget target;
    // The target is a child of the page, so reading the page's text also reads the target.
    page.m_children = {&target};
    std::vector<Batch> batches;
    record(target, batches);
    // Three ways in which a text can reach the target. Each of them has to end the building on
    // earlier element writes, though the batch itself stays open.
    const std::pair<const char*, std::function<void()>> reads[] = {
        {"alone", [&] { target.loadJsonString(R"({"m_number":1})", nullptr); }},
        {"as properties", [&] { target.loadJsonStringProperties(R"({"m_number":1})", nullptr); }},
        {"with its page",
         [&] {
             CqJsonObjectFactory factory;
             page.loadJsonString(page.obtainJsonString(), &factory);
         }},
    };
    for (const auto& [name, read] : reads) {
        target.updateVectorValue("m_fixedNumbers", 4, 9);
        target.updateValue("m_number", 2); // is no such text
        // Builds on the 4 although another key was written in between, giving [1,2,3,4,5].
        target.updateVectorValue("m_fixedNumbers", 5, 9);
        read();
        target.updateVectorValue("m_fixedNumbers", 6, 9);
        // Ends the batch in each round, so the next way of reading starts with an empty one.
        target.propertyChanged(true);
        const std::vector<std::string>& jsons = batches.back().jsons;
        // The four texts are those of 4, m_number, 5 and 6 in this order, so the lists of interest
        // are at 2 and 3.
        ASSERT_EQ(jsons.size(), 4u);
        EXPECT_TRUE(jsons[2].starts_with(R"({"m_fixedNumbers":[1,2,3,4,5])")) << name << jsons[2];
        EXPECT_TRUE(jsons[3].starts_with(R"({"m_fixedNumbers":[1,2,3,6])")) << name << jsons[3];
    }
}

TEST(CqPropertyAccessor, extraTargetsGetTheSameWrites)
{
    PropertyTarget target, extra, special;
    // The target is listed among its own extra targets on purpose; it must not be written twice.
    target.setExtraTargetJsonObjectsForUpdate({&target, &extra});
    // A list for a key takes the place of the general extra targets for that key. An empty one
    // means that no extra target gets the write.
    target.setPropertiesForTargetJsonObjectsToUpdate({{"m_rect.x", {&special}}, {"m_text", {}}});

    target.updateValue("m_number", 20);
    EXPECT_EQ(target.readCount, 1) << "a target among its extra targets reads once";
    EXPECT_EQ(extra.m_number, 20);

    target.updateValue("m_rect.x", 21);
    EXPECT_EQ(special.m_rect.x, 21);
    EXPECT_EQ(extra.m_rect.x, 1);

    // Only the same key text is the same key.
    target.updateValue("m_rect.x.", 22);
    // The dot at the end makes it another key text, so the special list does not apply: special
    // keeps 21 and extra gets 22.
    EXPECT_EQ(special.m_rect.x, 21);
    EXPECT_EQ(extra.m_rect.x, 22);

    target.updateValue("m_text", std::string("own"));
    EXPECT_EQ(extra.m_text, "seven");
}

TEST(CqPropertyAccessor, aSetterMayDeleteTargets)
{
    auto* target = new PropertyTarget;
    auto* extra = new PropertyTarget;
    PropertyTarget last;
    target->setExtraTargetJsonObjectsForUpdate({extra, &last});
    // Deletes an extra target while it is being written. The one after it in the list still has to
    // get its 30.
    target->onNumber = [extra] { delete extra; };
    target->updateValue("m_number", 30);
    EXPECT_EQ(last.m_number, 30);

    // The first extra target is dead by now; from here on only the last one is listed.
    target->setExtraTargetJsonObjectsForUpdate({&last});
    last.onNumber = [target] { delete target; };
    // The old setter hook would delete the first extra target a second time.
    target->onNumber = {};
    // Leaves an element write in the open batch, so the target dies with one pending.
    target->updateVectorValue("m_numbers", 4, 9);
    // The hook of the last target deletes the accessor that is carrying out this very write. The
    // pointer must not be used afterwards.
    target->updateValue("m_number", 31);
    EXPECT_EQ(last.m_number, 31);
}

TEST(CqPropertyAccessor, leavesTargetsAloneThatHaveDied)
{
    PropertyTarget target;
    auto extra = std::make_unique<PropertyTarget>(), special = std::make_unique<PropertyTarget>();
    int writes = 0;
    extra->onNumber = special->onNumber = [&writes] { ++writes; };
    target.setExtraTargetJsonObjectsForUpdate({extra.get()});
    // The two keys differ by the dot, so "m_number" leads to extra and "m_number." to special.
    target.setPropertiesForTargetJsonObjectsToUpdate({{"m_number.", {special.get()}}});
    // The copy takes over both kinds of target lists, so it too has to notice that their objects
    // have died.
    PropertyTarget copy(target);
    // Others take their places in memory.
    for (const auto& dead : {&extra, &special}) {
        PropertyTarget* const place = dead->get();
        // Destroying in place and building a new object at the same address makes a remembered
        // address look valid again. The smart pointers go on owning that memory and destroy the
        // new objects at the end.
        place->~PropertyTarget();
        (new (place) PropertyTarget)->onNumber = [&writes] { ++writes; };
    }
    // Two accessors with two keys each make four writes, and none may reach an object that merely
    // took over the place of a target.
    for (PropertyTarget* accessor : {&target, &copy})
        for (const char* key : {"m_number", "m_number."})
            accessor->updateValue(key, 30);
    EXPECT_EQ(writes, 0);
}

TEST(CqPropertyAccessor, aCopiedObjectIsItsOwnTarget)
{
    auto source = std::make_unique<PropertyTarget>();
    const auto copy = std::make_unique<PropertyTarget>(*source);
    const auto copyOfCopy = std::make_unique<PropertyTarget>(*copy);
    PropertyTarget assigned;
    // Gives it another target first, to show that the assignment makes the object its own target
    // again.
    assigned.setTargetJsonObject(copy.get());
    assigned = *source;
    // Copies only the accessor part of the source. With no object of its own around it, it goes on
    // writing to the source and must not be used once that is gone.
    CqPropertyAccessor accessor(*source);

    accessor.updateValue("m_number", 40);
    EXPECT_EQ(source->m_number, 40) << "a bare accessor keeps the target";
    // A copy that still pointed to the source would now write to a dead object.
    source.reset();
    for (PropertyTarget* object : {copy.get(), copyOfCopy.get(), &assigned}) {
        object->updateValue("m_number", 41);
        EXPECT_EQ(object->m_number, 41);
        EXPECT_EQ(object->getTargetJsonObject(), object);
    }

    // One that has another target shares it.
    PropertyTarget other;
    // Here the target is a different object from the start, so a copy keeps pointing to it instead
    // of to itself.
    other.setTargetJsonObject(copy.get());
    EXPECT_EQ(PropertyTarget(other).getTargetJsonObject(), copy.get());
}

TEST(CqPropertyAccessor, takesLiteralsAsTexts)
{
    TypedTarget<std::string> target;
    CqPropertyAccessor& accessor = target;
    accessor.updateValue("m_value", "EUR");
    accessor.updateVectorValue("m_values", "USD", 0);
    // A null pointer of this type must be caught before a std::string is made of it, since that
    // would be undefined. Both writes are ignored, and the texts from before stay.
    const char* const none = nullptr;
    accessor.updateValue("m_value", none);
    accessor.updateVectorValue("m_values", none, 0);
    EXPECT_EQ(target.value, "EUR");
    EXPECT_EQ(target.values, std::vector<std::string>{"USD"});
}
