/*
 * Checks the JSON text that objects write, mostly against exact strings, so the order of keys and
 * the form of numbers count as well. Single values go through Writer, which runs a lambda as its
 * write hook, and membersOf cuts the frame off the result. Whole object graphs are built from
 * TestObject and written in full, without ids, without defaults, as properties or through a
 * template. Ids are drawn from a counter that outlives a single test, so the tests compare them
 * with each other or set them by loading, and don't expect fixed first numbers.
 */
#include "TestObject.h"

#include "scene/CqPanel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace
{

constexpr double infinity = std::numeric_limits<double>::infinity();

/// Writes just what a test tells it to.
class Writer : public CqJsonObject
{
public:
    // The using declarations below make the write functions public, so that lambdas outside the
    // class can call them on the Writer they are given.
    explicit Writer(std::function<void(Writer&)> write) : m_write(std::move(write)) {}

    void customSerialize() override { m_write(*this); }
    std::string customSerializeTypeID() override { return "W"; }
    bool customDeserialize() override { return true; }

    using CqJsonObject::serializeArrayBegin;
    using CqJsonObject::serializeArrayEnd;
    using CqJsonObject::serializeCqColor;
    using CqJsonObject::serializeNull;
    using CqJsonObject::serializeObjectBegin;
    using CqJsonObject::serializeObjectEnd;
    using CqJsonObject::serializeValue;

private:
    std::function<void(Writer&)> m_write;
};

// Removes the opening brace and the closing type id, but leaves the comma before it, which is why
// the expected texts end in a comma. With "a" set to 1 the text has 22 characters and the tail 15,
// so the 6 from index 1 remain.
std::string membersOf(const std::function<void(Writer&)>& write)
{
    const std::string text = Writer(write).obtainJsonStringProperties();
    const std::string tail = "\"_typeID_\":\"W\"}";
    EXPECT_TRUE(text.ends_with(tail));
    return text.substr(1, text.size() - tail.size() - 1);
}

/// How often a key stands in a text.
int count(const std::string& text, const std::string& part)
{
    int found = 0;
    // The search goes on one character after each hit, so overlapping hits count too: "aa" stands
    // twice in "aaa".
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1))
        ++found;
    return found;
}

} // namespace

TEST(JsonWriting, writesEachKindOfValue)
{
    // JSON has no infinity or NaN, so such a double becomes 0.0 with a marker member beside it.
    // The largest unsigned 64-bit number comes out as -1, its bits taken as signed, while the
    // 32-bit one keeps its value. A string ends at its first null character, so the "b" behind it
    // is gone.
    const struct
    {
        std::function<void(Writer&)> write;
        const char* members;
    } cases[] = {
        {[](Writer& w) { w.serializeValue("d", 1.0); }, R"("d":{"d_VALUE_":1.0},)"},
        {[](Writer& w) { w.serializeValue("d", -infinity); }, R"("d":{"d_VALUE_":0.0,"d_NEG_INF_":true},)"},
        {[](Writer& w) {
             // Within an array the value and marker keys carry no name in front; 1.5 needs no
             // marker, NaN does.
             w.serializeValue("v", std::vector<double>{1.5, std::nan("")});
         },
         R"("v":[{"_VALUE_":1.5},{"_VALUE_":0.0,"_NAN_":true}],)"},
        {[](Writer& w) { w.serializeValue("u", std::vector<unsigned>{4294967295u}); },
         R"("u":[4294967295],)"},
        {[](Writer& w) { w.serializeValue("u", std::vector<unsigned long long>{~0ull}); }, R"("u":[-1],)"},
        {[](Writer& w) {
             w.serializeValue("b", std::vector<bool>{true, false});
         },
         R"("b":[true,false],)"},
        {[](Writer& w) {
             // CqAlign(7) has no name and becomes an empty string, so the list keeps its length.
             w.serializeValue("e", std::vector{CqAlign::Center, CqAlign(7)});
         },
         R"("e":["Center",""],)"},
        {[](Writer& w) { w.serializeValue("s", std::string("a\"\n\x01\0b", 6)); }, R"("s":"a\"\n\u0001",)"},
        {[](Writer& w) {
             // A colour has no marker for an infinite alpha; it is just written as 0.0.
             w.serializeCqColor("c", {1, 2, 3, infinity});
         },
         R"("c":{"R":1,"G":2,"B":3,"A":0.0},)"},
        {[](Writer& w) { w.serializeValue("m", CqMargin(1, 2, 3, 4)); },
         R"("m":{"top":1,"bottom":2,"left":3,"right":4},)"},
        // A later value of the same key counts, at its own place.
        {[](Writer& w) {
             // Both first values disappear, even though the third call changes the type from
             // number to text. What remains stands in the order of the last two calls.
             w.serializeValue("a", 1);
             w.serializeValue("b", 2);
             w.serializeValue("a", std::string("x"));
             w.serializeValue("b", 3);
         },
         R"("a":"x","b":3,)"},
        // Containers whose key comes last, and a keyed value within an array.
        {[](Writer& w) {
             // The number under "o" gives way to the object, whose key is known only when it is
             // closed. Inside the array, the value with key "k" gets an object of its own around
             // it.
             w.serializeValue("o", 0);
             w.serializeObjectBegin();
             w.serializeArrayBegin();
             w.serializeValue("", 1);
             w.serializeNull("k");
             w.serializeArrayEnd("list");
             w.serializeObjectEnd("o");
         },
         R"("o":{"list":[1,{"k":null}]},)"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(membersOf(c.write), c.members);
}

// Hosts reach these by key, and whatever a text leaves out has its default.
TEST(JsonWriting, hintsKeepTheirKeysAndDefaults)
{
    // The expected text is put together from parts, as the same colours and font settings occur in
    // it several times.
    const std::string white = R"({"R":255,"G":255,"B":255,"A":1.0})";
    const std::string grey = R"({"R":66,"G":78,"B":84,"A":0.9})";
    const auto style = [](const std::string& isBold, const std::string& color) {
        return R"({"font":{"fontName":"Arial","fontSize":12,"isBold":)" + isBold
            + R"(,"isItalic":false,"degree":0.0},"textAlign":"Left","lineMargin":0,)"
            + R"("textOption":"MultiLine","color":)" + color + "}";
    };
    const std::string row = R"({"showSymbol":false,"symbolColor":)" + white
        + R"(,"showSymbolBorder":false,"symbolBorderColor":)" + white
        + R"(,"symbolStyle":"Rectangle","category":"","value":"","categoryProperty":)"
        + style("false", R"({"R":225,"G":225,"B":225,"A":1.0})") + R"(,"valueProperty":)"
        + style("true", white) + "}";
    const std::string hint = R"("h":{"chartStyle":false,"showTitleSymbol":false,"titleSymbolColor":)" + white
        + R"(,"showTitleSymbolBorder":false,"titleSymbolBorderColor":)" + white
        + R"(,"titleSymbolStyle":"Rectangle","title":"","rowInfos":[)" + row + R"(],"titleProperty":)"
        + style("true", white) + R"(,"defaultDirection":"Top","offset":0,"backgroundColor":)" + grey
        + R"(,"showBorder":true,"borderColor":)" + grey + R"(,"showTail":true,"roundCorner":true},)";
    // One default row is added because an empty list would show none of the row's keys.
    const auto write = [](Writer& w) {
        CqHintInfo info;
        info.addRow(CqHintRowInfo());
        w.serializeValue("h", info);
    };
    EXPECT_EQ(membersOf(write), hint);
}

TEST(JsonWriting, endsEachObjectWithItsReservedMembers)
{
    TestObject root;
    root.version = "1.1";
    root.owned = new TestObject;
    root.owned->version = "2.0";
    const std::string text = root.obtainJsonString();
    // The outermost object closes with type and version, whereas in a nested one the id still
    // follows the version.
    EXPECT_TRUE(text.ends_with("\"_typeID_\":\"Test\",\"_VER_\":\"1.1\"}"));
    EXPECT_NE(text.find("\"_VER_\":\"2.0\",\"_ID_\":"), std::string::npos);

    // Children get their ids before their owner, and everybody keeps them.
    const auto idAfter = [&text](std::size_t at) {
        // Adding 6 skips the key, its closing quote and the colon; stoll then stops at the first
        // character that is no digit.
        return std::stoll(text.substr(text.find("_ID_", at) + 6));
    };
    // The first id in the text is that of the owned object and the last one that of the root,
    // which must be the next number.
    EXPECT_EQ(idAfter(0) + 1, idAfter(text.rfind("_ID_") - 1));
    EXPECT_EQ(root.obtainJsonString(), text);

    // So they do in a text that leaves the ids out.
    TestObject other;
    EXPECT_EQ(other.obtainJsonStringNoObjectIDs().find("_ID_"), std::string::npos);
    // The writing just before has already given the object its id, though that text doesn't show
    // it, so it lies one below the number obtained here.
    const std::string id = std::to_string(CqJsonObjectFactory().obtainLastObjectID() - 1);
    EXPECT_NE(other.obtainJsonString().find("\"_ID_\":" + id + ","), std::string::npos);
}

TEST(JsonWriting, givesEqualObjectsEqualTextsToCompare)
{
    // Each call builds new objects with new ids, so equal texts prove that no id leaks in. With 0
    // the reference is null and the list empty; 1 and 2 differ only in how often the list names
    // the child.
    const auto write = [](int friends) {
        TestObject object;
        TestObject* const child = object.addChild();
        object.friendObject = friends > 0 ? child : nullptr;
        object.friends.assign(friends, child);
        return object.obtainJsonStringNoObjectIDs();
    };
    EXPECT_EQ(write(1), write(1));
    EXPECT_NE(write(1), write(0));
    EXPECT_NE(write(1), write(2));
}

TEST(JsonWriting, keepsOtherObjectsOutOfThePropertiesForm)
{
    TestObject root;
    root.owned = root.addChild();
    root.friendObject = root.owned;
    root.friends = {root.owned};
    const std::string text = root.obtainJsonString(CqJsonObjectUseCase::Properties);
    // Neither owned objects nor references may leave a trace, be it a key, an id or a handle; the
    // empty list of plain values checked below does stay.
    for (const char* key : {"_ID_", "_PTR_", "_WEAK_", "m_owned", "m_children", "m_friends"})
        EXPECT_EQ(text.find(key), std::string::npos) << key;
    EXPECT_NE(text.find("\"m_values\":[]"), std::string::npos);
    // The same object is in children too and would otherwise be deleted twice by the destructor.
    root.owned = nullptr;
}

TEST(JsonWriting, leavesOutDefaultsButNeverObjectsAndReferences)
{
    // The type must be one that the library's own factory creates.
    class Owner : public TestObject
    {
    public:
        Owner() : TestObject("CqPaper") {}
        void customSerialize() override
        {
            // The empty name and the negative zero equal the defaults of a CqPaper and are
            // dropped; the infinite height differs and stays.
            serializeString("m_name", "");
            serializeDouble("m_sizeInCMAndPortrait.width", -0.0);
            serializeDouble("m_sizeInCMAndPortrait.height", infinity);
            serializeObject("m_owned", owned);
            serializeObjectList("m_children", children);
            serializeObjectWeakRef("m_friend", friendObject);
        }
    };
    Owner owner;
    owner.owned = new Owner;
    owner.children = {new Owner};
    owner.friendObject = owner.owned;
    const std::string text = owner.obtainJsonStringNoDefaults();
    EXPECT_EQ(count(text, "m_name"), 0);
    EXPECT_EQ(count(text, ".width\""), 0) << "equal as numbers, not as text";
    // The closing quote limits the search to the outer key, since the inner keys go on with a
    // suffix. It is found once each in the root, the owned object and the child.
    EXPECT_EQ(count(text, ".height\""), 3);
    EXPECT_EQ(count(text, "\"_typeID_\""), 3);
    // Only the root has a friend; a null reference does not write this key.
    EXPECT_EQ(count(text, "m_friend_WEAK_"), 1);
    EXPECT_TRUE(text.ends_with(R"("_typeID_":"CqPaper"})")) << "the rest keeps its order";
    // The template lets only m_name through, and that equals its default, so nothing is left.
    EXPECT_EQ(
        owner.obtainJsonStringFromTemplate(CqJsonObjectUseCase::Default, R"({"m_name":0})", true, false),
        "{}");

    // A list goes only while it is as empty as the default one.
    CqPanel panel;
    EXPECT_EQ(count(panel.obtainJsonStringNoDefaults(), "m_children"), 0);
    panel.addChild(new CqPanel);
    // One and not two, because the nested panel's own list is empty and left out.
    EXPECT_EQ(count(panel.obtainJsonStringNoDefaults(), "m_children"), 1);
}

TEST(JsonWriting, givesDefaultsWithoutUsingUpIds)
{
    CqJsonObjectFactory factory;
    const long long before = factory.obtainLastObjectID();
    const std::unique_ptr<CqJsonObject> paper(factory.create("CqPaper"));
    EXPECT_NE(paper->obtainJsonStringDefaults().find("\"_ID_\":0"), std::string::npos);
    // The two numbers may differ by exactly one, so ids drawn for the default text would show as a
    // larger gap.
    EXPECT_EQ(factory.obtainLastObjectID(), before + 1);
    EXPECT_EQ(TestObject("Unknown").obtainJsonStringDefaults(), "");
}

TEST(JsonWriting, writesOnlyWhatATemplateHolds)
{
    constexpr auto plain = CqJsonObjectUseCase::Default;
    constexpr auto properties = CqJsonObjectUseCase::Properties;
    TestObject root;
    root.owned = new TestObject;
    // Loading just an id fixes the number that the weak reference must show in the last row. No
    // factory is needed, as the text holds no nested object.
    root.owned->loadJsonString(R"({"_ID_":1000000})", nullptr);
    root.ratio = infinity;
    root.addChild();
    root.friends = {root.owned, nullptr};
    // The handle is known only at run time, so the expected texts are built with it.
    const std::string handle = std::to_string(root.owned->obtainObjectHandle());
    const struct
    {
        // By default, a nested object is written only if its type is the one in the template. The
        // properties use case accepts another type, as the row with "Other" shows, but the
        // template must name some type or the object is dropped.
        CqJsonObjectUseCase useCase;
        // Keys and type ids do the choosing, the other values don't matter: a 0 also lets a flag
        // through. The order is that of the writing object, so the handle comes before m_owned
        // even where the template has it after.
        const char* templateText;
        std::string text;
    } cases[] = {
        {plain, R"({"m_number":0})", R"({"m_number":1})"},
        {plain, R"({"m_style":{"textAlign":""}})", R"({"m_style":{"textAlign":"Left"}})"},
        {properties, R"({"m_ratio":{"m_ratio_VALUE_":0.0}})",
         R"({"m_ratio":{"m_ratio_VALUE_":0.0,"m_ratio_INF_":true}})"},
        {plain, R"({"m_owned":{"m_number":0,"_typeID_":"Test"}})",
         R"({"m_owned":{"m_number":1,"_typeID_":"Test"}})"},
        {plain, R"({"m_owned":{"m_number":0,"_typeID_":"Other"}})", "{}"},
        {properties, R"({"m_owned":{"m_number":0,"_typeID_":"Other"}})",
         R"({"m_owned":{"m_number":1,"_typeID_":"Test"}})"},
        {properties, R"({"m_owned":{"m_number":0}})", "{}"},
        {properties, R"({"m_owned_PTR_":0})", "{\"m_owned_PTR_\":" + handle + "}"},
        {plain, R"({"m_owned":{"m_flag":0,"_typeID_":"Test"},"m_owned_PTR_":0})",
         "{\"m_owned_PTR_\":" + handle + R"(,"m_owned":{"m_flag":false,"_typeID_":"Test"}})"},
        // Only the properties use case knows objects of any type, and so an absent one.
        {plain, R"({"m_owned":{"m_owned":0,"_typeID_":"Test"}})", R"({"m_owned":{"_typeID_":"Test"}})"},
        {properties, R"({"m_owned":{"m_owned":0,"_typeID_":"Test"}})",
         R"({"m_owned":{"m_owned":null,"_typeID_":"Test"}})"},
        // In lists only references carry handles.
        {plain, R"({"m_children":[{"_PTR_":0},{"m_number":0,"_typeID_":"Test"}]})",
         R"({"m_children":[{"m_number":1,"_typeID_":"Test"}]})"},
        {plain, R"({"m_friends":0})", R"({"m_friends":[null]})"},
        {plain, R"({"m_friends":[{"_WEAK_":0,"_PTR_":0}]})",
         "{\"m_friends\":[{\"_WEAK_\":1000000,\"_PTR_\":" + handle + "},null]}"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(root.obtainJsonStringFromTemplate(c.useCase, c.templateText, false, true), c.text)
            << c.templateText;

    // Nothing to go by: nothing is filtered.
    EXPECT_EQ(root.obtainJsonStringFromTemplate(plain, "{", false, false), root.obtainJsonString());
}

// A host may save its document as late as this: in the destructor of a static
// object that is older than all that writing needs.
TEST(JsonWriting, worksUntilTheProcessHasEnded)
{
    struct Document
    {
        // _Exit ends the process from within this destructor with the result of the comparison,
        // replacing the code given to exit.
        ~Document() { std::_Exit(TestObject().obtainJsonStringProperties() == saved ? 0 : 1); }
        std::string saved;
    };
    const auto end = [] {
        static Document document;
        // The document must exist before this first writing: statics are destroyed in reverse
        // order, so those created by the writing go before it. The 2 below would be seen only if
        // the destructor did not end the process.
        document.saved = TestObject().obtainJsonStringProperties();
        std::exit(2);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // a process in which nothing was written before
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "");
}

// A derived class may write a value of its base class again.
TEST(JsonWriting, writesEachKeyOnceHoweverManyThereAre)
{
    struct Wide : CqJsonObject
    {
        explicit Wide(int count) : count(count) {}
        void customSerialize() override
        {
            // Every key is written with 0 in the first round and with 1 in the second. Reading
            // adds the values up, so the sum equals the count only if the second value of each key
            // has won.
            for (int value : {0, 1})
                for (int i = 0; i < count; ++i)
                    serializeInt64("m_" + std::to_string(i), value);
        }
        std::string customSerializeTypeID() override { return "Wide"; }
        bool customDeserialize() override
        {
            for (int i = 0, value = 0; i < count; ++i)
                sum += deserializeInt64("m_" + std::to_string(i), value) ? value : 0;
            return true;
        }
        int count;
        int sum = 0;
    };
    for (int count : {3, 16, 17, 200}) {
        Wide object(count);
        const std::string text = object.obtainJsonString();
        // No value contains a colon, so colons count members: 3 numbers give 5.
        EXPECT_EQ(std::ranges::count(text, ':'), count + 2) << "with id and type";
        object.loadJsonString(text, nullptr);
        EXPECT_EQ(object.sum, count);
    }
}
