/*
 * Loads JSON texts into test objects and checks what a read changes, keeps, creates, deletes and
 * reports. Many tests set up an owner with children of known ids and types, read a text made by
 * the helpers below through a factory, and compare the children's letters or pointers. Factories
 * carry state from one read to the next: the use case and the objects known by their ids. The live
 * counts of TestObject and StrangerObject show what leaked.
 */
#include "TestObject.h"

#include "foundation/CqAlive.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <stdexcept>

namespace
{

// Joins the letters in list order, so one comparison checks content and order. A null entry shows
// as 0; each other pointer must still be alive.
std::string namesOf(const std::vector<TestObject*>& objects)
{
    std::string names;
    for (const TestObject* object : objects)
        names += object ? object->text : "0";
    return names;
}

/// The text of an owned object.
std::string element(long long id, const std::string& text, const std::string& type = "Test")
{
    // The text goes in unescaped, so it must hold nothing that JSON escapes. For 7 and x this
    // gives {"m_text":"x","_ID_":7,"_typeID_":"Test"}.
    return "{\"m_text\":\"" + text + "\",\"_ID_\":" + std::to_string(id) + ",\"_typeID_\":\"" + type + "\"}";
}

// The caller puts the commas between elements. An empty argument makes a list that is there but
// empty, which is not the same as no list.
std::string listOf(const std::string& elements)
{
    return "{\"m_children\":[" + elements + "]}";
}

/// Gives a present child an id, as an earlier text would.
void setId(TestObject& object, long long id)
{
    object.loadJsonString("{\"_ID_\":" + std::to_string(id) + "}", nullptr);
}

} // namespace

TEST(JsonReading, bringsBackWhatWasWritten)
{
    TestObject source;
    source.ratio = 9.0 / 7; // a hasty parser misses its last bit
    // Two UTF-8 bytes for one letter, then a quote and a line break, which JSON can hold only
    // escaped.
    source.text = "\xC3\xA4 \"\n";
    source.align = CqAlign::Custom;
    source.style.font.fontName = "Serif";
    source.hint.addRow("category", "value");
    source.values = {-0.0, std::nan(""), -std::numeric_limits<double>::infinity()};
    source.unsignedValues = {~0ull, 1};
    source.owned = new TestObject;
    source.owned->text = "owned";
    source.friendObject = source.addChild("a");
    source.friends = {source.addChild("b"), source.children[0]};
    source.children[0]->friendObject = source.children[1]; // which is read after it

    TestObject copy;
    TestFactory factory;
    copy.loadJsonString(source.obtainJsonString(), &factory);
    EXPECT_EQ(copy.obtainJsonString(), source.obtainJsonString());
    EXPECT_EQ(copy.friendObject, copy.children[0]);
    EXPECT_EQ(copy.children[0]->friendObject, copy.children[1]);
    EXPECT_EQ(namesOf(copy.friends), "ba");
    // Four in each tree: the root, its owned object and two children.
    EXPECT_EQ(TestObject::alive, 8);
}

TEST(JsonReading, refusesValuesOfTheWrongKind)
{
    // Among the faults are a fraction for an integer, 9223372036854775808 just past the range of
    // long long, a bare number where a double is wrapped in an object, 2147483648 just past int,
    // and half a point outside the use case for properties.
    const char* texts[] = {
        R"({"m_number":1.0})",
        R"({"m_number":9223372036854775808})",
        R"({"m_ratio":5.0})",
        R"({"m_text":null})",
        R"({"m_flag":1})",
        R"({"m_align":"center"})",
        R"({"m_point":{"x":7}})",
        R"({"m_point":{"x":7,"y":2147483648}})",
        R"({"m_color":{"R":1.0,"G":2,"B":3,"A":1.0}})",
        R"({"m_values":{}})",
        R"([1])",
    };
    const std::string before = TestObject().obtainJsonStringProperties();
    for (const char* text : texts) {
        TestObject object;
        EXPECT_FALSE(object.loadJsonString(text, nullptr)) << text;
        EXPECT_EQ(object.obtainJsonStringProperties(), before) << text;
    }
}

TEST(JsonReading, takesWhatAValueCanHold)
{
    // 4294967298 is 2^32 + 2, and what is kept are its lower 32 bits, which make 2. The infinity
    // mark counts beside a value of 0, while the NaN mark beside 2.0 leaves the number as it is.
    const struct
    {
        const char* text;
        const char* written;
    } cases[] = {
        {R"({"m_number":4294967298})", R"("m_number":2,)"},
        // Texts that have been through other programs have no fraction where there is none to tell.
        {R"({"m_ratio":{"m_ratio_VALUE_":5}})", R"({"m_ratio_VALUE_":5.0})"},
        {R"({"m_ratio":{"m_ratio_VALUE_":0,"m_ratio_INF_":true}})", R"("m_ratio_INF_":true)"},
        {R"({"m_color":{"R":1,"G":2,"B":3,"A":1}})", R"({"R":1,"G":2,"B":3,"A":1.0})"},
        {R"({"m_ratio":{"m_ratio_VALUE_":2.0,"m_ratio_NAN_":true}})", R"({"m_ratio_VALUE_":2.0})"},
        {R"({"m_ratio":{"m_ratio_VALUE_":0.0,"m_ratio_NAN_":false}})", R"({"m_ratio_VALUE_":0.0})"},
    };
    for (const auto& c : cases) {
        TestObject object;
        object.loadJsonString(c.text, nullptr);
        EXPECT_NE(object.obtainJsonStringProperties().find(c.written), std::string::npos) << c.text;
    }
}

// Formats divide by some of them.
TEST(JsonReading, readsNumbersOfAnyLength)
{
    const std::string zeros(400, '0');
    const struct
    {
        std::string text;
        double value;
    } cases[] = {
        {"0.00000000000000000000000", 0.0},
        {"0e300", 0.0},
        {"-0.0", -0.0},
        {"0.1", 0.1},
        {"1e+2", 100.0},
        {"0." + zeros + "1", 0.0},
        {"123456789012345678901234567890.0", 123456789012345678901234567890.0},
        {"1.7976931348623157e308", std::numeric_limits<double>::max()},
    };
    for (const auto& c : cases) {
        TestObject object;
        object.loadJsonString("{\"m_ratio\":{\"m_ratio_VALUE_\":" + c.text + "}}", nullptr);
        EXPECT_EQ(object.ratio, c.value) << c.text;
        // 0.0 and -0.0 compare equal, so the sign needs a check of its own.
        EXPECT_EQ(std::signbit(object.ratio), std::signbit(c.value)) << c.text;
    }
    // Past the largest double there is nothing to round to: the value is refused, and the ratio
    // stays at its default of 0.5.
    for (const char* tooLarge : {"1e309", "-1e99999999999999999999"}) {
        TestObject object;
        object.loadJsonString("{\"m_ratio\":{\"m_ratio_VALUE_\":" + std::string(tooLarge) + "}}", nullptr);
        EXPECT_EQ(object.ratio, 0.5) << tooLarge;
    }
}

TEST(JsonReading, isPartialOnlyInThePropertiesUseCase)
{
    TestObject object;
    TestFactory factory;
    const std::string text = R"({"m_point":{"x":7}})";
    // Outside the use case for properties a point without y is refused, and (1, 2) stays. The
    // properties loader takes just the x and keeps the 2.
    object.loadJsonString(CqJsonObjectUseCase::Second, text, &factory, {});
    EXPECT_EQ(object.point, CqPoint(1, 2));
    object.loadJsonStringProperties(text, &factory);
    EXPECT_EQ(object.point, CqPoint(7, 2));
    // The factory is as before, until the host sets it.
    object.loadJsonString(R"({"m_point":{"x":8}})", &factory);
    EXPECT_EQ(object.point, CqPoint(7, 2));
    factory.setUseCase(CqJsonObjectUseCase::Properties);
    object.loadJsonString(R"({"m_point":{"x":8}})", &factory);
    EXPECT_EQ(object.point, CqPoint(8, 2));
    // No such use case.
    object.loadJsonString(CqJsonObjectUseCase(4), R"({"m_number":5})", &factory, {});
    EXPECT_EQ(object.number, 1);
}

TEST(JsonReading, changesOnlyWhatAPartialTextNames)
{
    TestObject object;
    object.style.font = CqFont("Serif", 20);
    object.hint.titleSpacing = 9;
    object.hint.footer = "footer";
    object.hint.addRow("category", "value");
    // Each nested object names just some of its members: G becomes 9 while R, B and the alpha of
    // 0.5 stay, and the style gets a red of 5 but keeps its font.
    object.loadJsonStringProperties(R"({"m_point":{"x":7},"m_color":{"G":9},"m_style":{"color":{"R":5}},)"
                                    R"("m_hint":{"title":"t","rowInfos":[{"category":"c"}]}})",
                                    nullptr);
    EXPECT_EQ(object.point, CqPoint(7, 2));
    EXPECT_EQ(object.color, CqColor(1, 9, 3, 0.5));
    EXPECT_EQ(object.style.font, CqFont("Serif", 20));
    EXPECT_EQ(object.style.color, CqColor(5, 0, 0));
    EXPECT_EQ(object.hint.title, "t");
    EXPECT_EQ(object.hint.footer, "footer");
    EXPECT_EQ(object.hint.titleSpacing, 9);
    // Elements of an array are new ones.
    ASSERT_EQ(object.hint.rowInfos.size(), 1u);
    EXPECT_EQ(object.hint.rowInfos[0].category, "c");
    EXPECT_EQ(object.hint.rowInfos[0].value, "");
    // A whole hint replaces also what no text holds, alone and with all the others.
    const std::string whole = TestObject().obtainJsonStringProperties();
    object.loadJsonStringProperties("{" + whole.substr(whole.find("\"m_hint\"")), nullptr);
    EXPECT_EQ(object.hint, CqHintInfo());
    object.hint.footer = "footer";
    object.loadJsonString(TestObject().obtainJsonString(), nullptr);
    EXPECT_EQ(object.hint.footer, "");
}

TEST(JsonReading, reactsOnlyToWhatItHasRead)
{
    // Notes a letter for each call whose reaction ran. It owns the object in owned and those in
    // children; the friends only point at objects.
    class Owner : public StrangerObject
    {
    public:
        ~Owner() override
        {
            delete owned;
            for (StrangerObject* child : children)
                delete child;
        }
        bool customDeserialize() override
        {
            const auto note = [this](char letter) { return [this, letter] { reactions += letter; }; };
            deserializeWithSetter("number", number, note('n'));
            deserializeObject("owned", owned, note('o'));
            deserializeObjectList("children", children, note('c'));
            deserializeObjectWeakRef("friend", friendObject, note('f'));
            return deserializeObjectWeakRefList("friends", friends, note('l'));
        }

        int number = 0;
        StrangerObject* owned = nullptr;
        std::vector<StrangerObject*> children;
        StrangerObject* friendObject = nullptr;
        std::vector<StrangerObject*> friends;
        std::string reactions;
    };
    const struct
    {
        // In the first text the references come before the list that holds object 2, and still
        // resolve; the letters follow the order of the calls above and not of the text. In the
        // second nothing reads, and the references name objects that were never created.
        const char* text;
        const char* reactions;
    } cases[] = {
        {R"({"number":1,"owned":{"_ID_":1,"_typeID_":"Stranger"},"friend_WEAK_":1,"friends":[{"_WEAK_":2}],)"
         R"("children":[{"_ID_":2,"_typeID_":"Stranger"}]})",
         "nocfl"},
        {R"({"number":"1","owned":{"_ID_":1,"_typeID_":"Nobody"},"friend_WEAK_":1,"friends":[{"_WEAK_":2}],)"
         R"("children":[{"_ID_":2,"_typeID_":"Nobody"}]})",
         ""},
    };
    for (const auto& c : cases) {
        Owner owner;
        TestFactory factory;
        owner.loadJsonString(c.text, &factory);
        EXPECT_EQ(owner.reactions, c.reactions);
    }
}

TEST(JsonReading, readsIntoObjectsThatTheirOwnerChooses)
{
    class Owner : public TestObject
    {
    public:
        bool customDeserialize() override
        {
            // The objects are handed over by pointer and read in place, so no factory is needed.
            // In the list each entry takes the element at its position, and the null entry goes
            // with the null in the text.
            deserializeExistingObject("one", children[0]);
            return deserializeExistingObjectList("all", {children[1], nullptr, children[2]});
        }
    };
    Owner owner;
    for (int i = 0; i < 3; ++i)
        owner.addChild();
    owner.loadJsonString("{\"one\":" + element(1, "a") + ",\"all\":[" + element(2, "b") + ",null,"
                             + element(3, "c") + "]}",
                         nullptr);
    EXPECT_EQ(namesOf(owner.children), "abc");
}

TEST(JsonReading, leavesOutElementsThatDoNotRead)
{
    TestObject object;
    EXPECT_FALSE(object.loadJsonString(R"({"m_unsigned":[1,"x",3]})", nullptr));
    EXPECT_EQ(object.unsignedValues, (std::vector<unsigned long long>{1, 3}));
}

TEST(JsonReading, checksTheVersion)
{
    const struct
    {
        // Against version 1.1 a newer minor number still reads, up to 9999, while 1.10000 and the
        // major number 2 are refused. A version that is no number, or empty, is accepted.
        const char* version;
        bool isAccepted;
    } cases[] = {{"1.0", true},  {"1.9999", true}, {"1.10000", false},
                 {"2.0", false}, {"x", true},      {"", true}};
    for (const auto& c : cases) {
        TestObject object;
        object.version = "1.1";
        object.loadJsonString(R"({"m_number":5,"_VER_":")" + std::string(c.version) + "\"}", nullptr);
        EXPECT_EQ(object.number, c.isAccepted ? 5 : 1) << c.version;
        // Once refused, always refused.
        object.loadJsonString(R"({"m_number":6,"_VER_":"1.0"})", nullptr);
        EXPECT_EQ(object.number, c.isAccepted ? 6 : 1) << c.version;
        EXPECT_EQ(object.getDeserializedObjectIsCompatible(), c.isAccepted) << c.version;
    }
}

TEST(JsonReading, closesAnObjectWhoseOwnedOneIsTooNew)
{
    class Owner : public TestObject
    {
    public:
        ~Owner() override { delete later; }
        bool customDeserialize() override
        {
            TestObject::customDeserialize();
            return deserializeObject("m_later", later);
        }
        TestObject* later = nullptr;
    };
    // The owned object has version 1.0 and meets the version given here. Its id 3 is what the
    // owner's reference names, and that reference has to find it even when it refuses its content.
    const auto read = [](Owner& owner, const std::string& version) {
        TestFactory factory;
        owner.owned = new TestObject;
        owner.owned->version = "1.0";
        owner.loadJsonString(R"({"m_number":5,"m_owned":{"m_number":5,"_VER_":")" + version
                                 + R"(","_ID_":3,"_typeID_":"Test"},"m_friend_WEAK_":3,"m_later":)"
                                 + element(4, "x") + "}",
                             &factory);
        EXPECT_EQ(owner.number, 5);
        EXPECT_EQ(owner.friendObject, owner.owned);
    };
    Owner current, outdated;
    read(current, "1.5");
    EXPECT_EQ(current.owned->number, 5);
    EXPECT_TRUE(current.later);
    read(outdated, "2.0");
    // The refused object keeps its default number, and the owner reads no further: later is not
    // created, and the owner counts as incompatible itself.
    EXPECT_EQ(outdated.owned->number, 1);
    EXPECT_FALSE(outdated.later);
    EXPECT_FALSE(outdated.getDeserializedObjectIsCompatible());
}

TEST(JsonReading, tellsWhetherATextIsOlder)
{
    class Reader : public TestObject
    {
    public:
        /// Whether the text is LT, LE, GT and GE.
        std::string compare(const std::string& major, const std::string& minor) const
        {
            // Equal versions give 0101, an older text 1100 and a newer one 0011.
            std::string answers;
            for (const bool answer :
                 {isDeserializingObjectVersionLT(major, minor), isDeserializingObjectVersionLE(major, minor),
                  isDeserializingObjectVersionGT(major, minor), isDeserializingObjectVersionGE(major, minor)})
                answers += answer ? '1' : '0';
            return answers;
        }
    };
    Reader reader;
    EXPECT_EQ(reader.compare("", ""), "1100") << "a text without a version is older than all";
    // The blank is skipped and reading stops at the x, which gives 1.10. As numbers 10 is more
    // than 9; as texts it would be less.
    reader.loadJsonString(R"({"_VER_":" 1.10x.7"})", nullptr);
    EXPECT_EQ(reader.compare("1", "9"), "0011");
    EXPECT_EQ(reader.compare("1", "10"), "0101");
    EXPECT_EQ(reader.compare("2", ""), "1100");
    reader.loadJsonString(R"({"_VER_":"99999999999"})", nullptr); // no int
    EXPECT_EQ(reader.compare("", ""), "0101");

    // An owned object without a version of its own has its owner's.
    TestObject owner;
    auto* const owned = new Reader;
    owner.owned = owned;
    TestFactory factory;
    owner.loadJsonString(R"({"_VER_":"3.4","m_owned":)" + element(1, "x") + "}", &factory);
    EXPECT_EQ(owned->compare("3", "4"), "0101");
}

TEST(JsonReading, updatesOwnedLists)
{
    // `present` and `elements`: a letter names the object, the digit its id.
    const struct
    {
        // Id and type of each object that is there before the read. They are called A, B and C in
        // order; an id of 0 stands for none.
        std::vector<std::pair<long long, std::string>> present;
        std::string elements;
        std::string names; ///< the list afterwards
        bool result;
        const char* what;
    } cases[] = {
        {{{1, "Test"}, {2, "Test"}},
         element(2, "x") + "," + element(1, "y"),
         "xy",
         true,
         "same objects, new order"},
        {{{5, "Test"}}, element(7, "x"), "x", true, "another id: another object"},
        {{{5, "Test"}}, element(5, "x") + "," + element(5, "y"), "xy", true, "one id twice: two objects"},
        {{{0, "Test"}}, element(7, "x"), "x", true, "no ids: matched by type"},
        {{{0, "Test"}, {0, "Fixed"}, {0, "Test"}},
         element(7, "x"),
         "xBC",
         true,
         "unnamed ones stay without ids"},
        {{{5, "Test"}}, "", "", true, "an empty list removes what has an id"},
        {{{0, "Test"}}, "", "A", true, "and keeps what has none"},
        {{{5, "Test"}},
         element(7, "x", "Nobody") + "," + element(8, "y"),
         "y",
         false,
         "a type that can't be created is skipped, and keeps nothing that could come back"},
        {{{5, "Fixed"}},
         element(7, "x", "Nobody") + "," + element(8, "y"),
         "yA",
         false,
         "what couldn't come back doesn't die for it"},
        {{{5, "Fixed"}}, element(7, "x", "Fixed"), "x", true, "a present one stands in for it"},
        {{{5, "Fixed"}}, element(7, "x", "Stranger"), "A", false, "an object of another class is not taken"},
        {{{0, "Fixed"}, {5, "Test"}}, element(0, "x", "Fixed"), "x", true, "nor does it need an id for that"},
    };
    // A capital in the result belongs to an object that no element was read into. In "xBC" the
    // element takes the first Test, A, and the two without ids stay behind it. In "yA" element 7
    // can't be created, so the Fixed object is kept, after the new y.
    for (const auto& c : cases) {
        {
            // The block ends the owner and the factory before the counts are taken, so what is
            // still alive afterwards has leaked.
            TestObject owner;
            std::string names = "ABC";
            for (std::size_t i = 0; i < c.present.size(); ++i)
                setId(*owner.addChild(names.substr(i, 1), c.present[i].second), c.present[i].first);
            TestFactory factory;
            owner.onRead = [&] { EXPECT_EQ(namesOf(owner.children), c.names) << c.what; };
            owner.loadJsonString(listOf(c.elements), &factory);
        }
        EXPECT_EQ(TestObject::alive, 0) << c.what;
        EXPECT_EQ(StrangerObject::alive, 0) << c.what;
    }
}

TEST(JsonReading, givesEachElementTheNextObjectWithItsId)
{
    TestObject owner;
    for (const char* type : {"Test", "Fixed", "Test"})
        setId(*owner.addChild("A", type), 5);
    const std::vector<TestObject*> before = owner.children;
    TestFactory factory;
    owner.loadJsonString(listOf(element(5, "x") + "," + element(5, "y") + "," + element(5, "z", "Fixed")),
                         &factory);
    // All three share id 5. y passes over the Fixed object, whose type doesn't fit, and takes the
    // second Test, which leaves the Fixed one to z.
    EXPECT_EQ(owner.children, (std::vector{before[0], before[2], before[1]}));
}

// Pasted by its text, a copy has the id of its source.
TEST(JsonReading, tellsACopyFromItsSource)
{
    TestFactory factory;
    TestObject page;
    TestObject* const source = page.addChild("a");
    const std::string before = page.obtainJsonString();
    TestObject* const copy = page.addChild();
    // Gives the copy the id of its source, so writing the page has to tell the two apart.
    copy->loadJsonString(source->obtainJsonString(), &factory);
    copy->text = "b";
    source->friendObject = copy; // written before it
    const std::string both = page.obtainJsonString();
    std::swap(page.children[0], page.children[1]);
    page.loadJsonString(both, &factory);
    EXPECT_EQ(page.children, (std::vector{source, copy}));
    EXPECT_EQ(source->friendObject, copy);

    // The vector is set by hand to what is left. The text then brings back a new source, and the
    // copy is still known as itself.
    delete source;
    page.children = {copy};
    page.loadJsonString(both, &factory);
    EXPECT_EQ(page.children[1], copy);
    EXPECT_EQ(namesOf(page.children), "ab");

    // Goes null when the copy dies. The text in before knows just the source, so the copy, though
    // once read with the same id, must not stand in for it.
    const CqAlive<TestObject> pasted(copy);
    delete page.children[0];
    page.children = {copy};
    page.loadJsonString(before, &factory);
    EXPECT_EQ(namesOf(page.children), "a");
    EXPECT_FALSE(pasted);

    TestObject* const former = page.addChild();
    former->loadJsonString(page.children[0]->obtainJsonString(), &factory);
    std::swap(page.children[0], page.children[1]);
    // Writing the page sorts out the shared id. The original must keep it even though the copy now
    // comes first.
    page.obtainJsonString();
    TestObject* const kept = page.children[1];
    page.loadJsonString(before, &factory);
    EXPECT_EQ(page.children, std::vector{kept}) << "the copy stood before it";
}

// Saved together, a page and its copy get ids of their own. Each has texts from before, to which an undo goes back.
TEST(JsonReading, knowsObjectsAlsoByTheirFormerIds)
{
    TestFactory factory;
    TestObject document;
    TestObject* const page = document.addChild();
    page->addChild("a");
    TestObject* const copy = document.addChild();
    copy->loadJsonString(page->obtainJsonString(), &factory);
    const std::vector<TestObject*> content = copy->children;
    // This text has the ids that the copy shares with the page. Writing the whole document gives
    // the copy others, which show in after.
    const std::string before = copy->obtainJsonString();
    document.obtainJsonString();
    const std::string after = copy->obtainJsonString();
    EXPECT_NE(after, before);
    // An undo, a redo and an undo. Each has to find the same children, and the next write has to
    // bring back the newer ids and not the old ones.
    for (const std::string& text : {before, after, before}) {
        copy->loadJsonString(text, &factory);
        EXPECT_EQ(copy->children, content);
        document.obtainJsonString();
        EXPECT_EQ(copy->obtainJsonString(), after);
    }

    // Texts of older versions have one id twice.
    const std::string old = listOf(element(5, "x") + "," + element(5, "y"));
    page->loadJsonString(old, &factory);
    const std::vector<TestObject*> both = page->children;
    // This write separates the ids, so the old text no longer matches what the objects are now
    // called, and must still find both in order.
    page->obtainJsonString();
    page->loadJsonString(old, &factory);
    EXPECT_EQ(page->children, both);
}

TEST(JsonReading, takesNoPresentObjectOfAnotherType)
{
    TestObject owner;
    setId(*owner.addChild("A", "Fixed"), 5);
    TestFactory factory;
    owner.loadJsonString(listOf(element(5, "x")), &factory);
    ASSERT_EQ(namesOf(owner.children), "x");
    EXPECT_EQ(owner.children[0]->typeId, "Test");
}

TEST(JsonReading, findsObjectsThatStayedThoughNoElementNamesThem)
{
    TestObject owner;
    setId(*owner.addChild("A", "Fixed"), 5);
    TestFactory factory;
    // Element 7 can't be created, which keeps A in the list. Its id 5 then answers the reference,
    // although the text has no element 5.
    owner.loadJsonString(R"({"m_children":[)" + element(7, "x", "Nobody") + R"(],"m_friend_WEAK_":5})",
                         &factory);
    ASSERT_EQ(namesOf(owner.children), "A");
    EXPECT_EQ(owner.friendObject, owner.children[0]);

    // Now an element has id 5 as well, but as a Test it can't be read into the Fixed A. Both end
    // up in the list, and the reference goes to the one from the text.
    owner.loadJsonString(R"({"m_children":[)" + element(7, "x", "Nobody") + ',' + element(5, "y")
                             + R"(],"m_friend_WEAK_":5})",
                         &factory);
    ASSERT_EQ(namesOf(owner.children), "yA");
    EXPECT_EQ(owner.friendObject, owner.children[0]) << "the text has one itself";
}

TEST(JsonReading, takesNoOfferedObjectOfAnotherClass)
{
    StrangerObject stranger;
    TestFactory factory;
    TestObject owner;
    // The stranger matches id 7, but it can't go into a list of TestObjects. It lives on the
    // stack, so the read must not take it over or delete it.
    factory.offerObject(owner, 7, &stranger);
    owner.loadJsonString(listOf(element(7, "x", "Stranger") + "," + element(8, "y")), &factory);
    EXPECT_EQ(namesOf(owner.children), "y");
}

TEST(JsonReading, refusesListsWithoutIdsAsAWhole)
{
    // A missing list, a null or a number as an element, and an element without id or type: each
    // voids the list as a whole, and the children stay as they were.
    for (const char* list : {"null", "[null]", R"([{"_typeID_":"Test"}])", R"([{"_ID_":1}])", "[5]"}) {
        TestObject owner;
        owner.addChild("A");
        TestFactory factory;
        owner.loadJsonString("{\"m_children\":" + std::string(list) + "}", &factory);
        EXPECT_EQ(namesOf(owner.children), "A") << list;
    }
}

TEST(JsonReading, replacesAnOwnedObjectOnlyByAnother)
{
    const struct
    {
        std::string owned;
        bool keepsPresent;
        std::string text;
        std::string type = "Test";
    } cases[] = {
        {element(5, "x"), true, "x"},
        {element(7, "x"), false, "x"},
        {element(0, "x"), false, "x"},
        {element(7, "x", "Nobody"), true, "A"},
        {element(7, "x", "Stranger"), true, "A"},
        {element(7, "x", "Fixed"), true, "x", "Fixed"},
        {"null", true, "A"},
    };
    for (const auto& c : cases) {
        TestObject owner;
        owner.owned = new TestObject(c.type);
        owner.owned->text = "A";
        setId(*owner.owned, 5);
        // Becomes null when the object is deleted, so a new one at the same address can't pass for
        // it.
        const CqAlive<TestObject> present(owner.owned);
        TestFactory factory;
        // For a Test, an id of 7 or 0 makes a new object, while a type that can't be created or
        // doesn't fit leaves the present one unread. The Fixed object takes element 7 itself.
        owner.loadJsonString("{\"m_owned\":" + c.owned + "}", &factory);
        EXPECT_EQ(owner.owned->text, c.text) << c.owned;
        EXPECT_EQ(present.get() == owner.owned, c.keepsPresent) << c.owned;
    }
}

TEST(JsonReading, leavesOtherObjectsAloneWithoutAFactory)
{
    TestObject owner;
    setId(*owner.addChild("A"), 5);
    // Without a factory even an empty list removes nothing, although the child has an id, and a
    // reference isn't looked up.
    owner.loadJsonString(listOf(""), nullptr);
    owner.loadJsonStringProperties(listOf(""), nullptr);
    owner.loadJsonString(R"({"m_friend_WEAK_":5})", nullptr);
    EXPECT_EQ(namesOf(owner.children), "A");
    // The loader with a use case makes a factory of its own.
    owner.loadJsonString(CqJsonObjectUseCase::Default, listOf(""), nullptr, {});
    EXPECT_EQ(namesOf(owner.children), "");
}

TEST(JsonReading, givesCopiesTheSameIdsUnlessTheyAreReset)
{
    TestObject source;
    const std::string text = source.obtainJsonString();
    TestObject copy, other;
    copy.loadJsonString(text, nullptr);
    EXPECT_EQ(copy.obtainJsonString(), text);
    // The callback names the objects whose ids are to be made new. The text then differs from its
    // source in the ids alone.
    other.loadJsonString(CqJsonObjectUseCase::Default, text, nullptr,
                         [&other] { return std::vector<CqJsonObject*>{&other}; });
    EXPECT_NE(other.obtainJsonString(), text);
    EXPECT_EQ(other.obtainJsonStringNoObjectIDs(), source.obtainJsonStringNoObjectIDs());
}

TEST(JsonReading, givesNoReferenceToAWrongOrDeadObject)
{
    TestFactory factory;
    StrangerObject stranger;
    factory.registerDeserializedObject(7, &stranger);
    {
        TestObject dead;
        factory.registerDeserializedObject(8, &dead);
    }
    TestObject former, target;
    factory.registerDeserializedObject(9, &former);
    factory.registerDeserializedObject(9, &target); // a copy, read later
    const std::string liveHandle = std::to_string(target.obtainObjectHandle());
    const struct
    {
        std::string text;
        // Each object starts out with former as its friend, so former as the result means that the
        // text has changed nothing.
        TestObject* expected;
    } cases[] = {
        {R"({"m_friend_WEAK_":9})", &target},
        {R"({"m_friend_WEAK_":7})", &former},
        {R"({"m_friend_WEAK_":8})", &former},
        {R"({"m_friend":null})", &former},
        {R"({"m_friend_WEAK_":1,"m_friend_PTR_":)" + liveHandle + "}", &target},
        {R"({"m_friend_WEAK_":1,"m_friend_PTR_":12345678901})", &former},
        {R"({"m_friend_WEAK_":1,"m_friend_PTR_":0})", nullptr},
    };
    // Beside the unknown id 1, a live handle still finds target, a handle of 0 clears the
    // reference, and an unknown one leaves it as it was.
    for (const auto& c : cases) {
        TestObject object;
        object.friendObject = &former;
        object.loadJsonString(c.text, &factory);
        EXPECT_EQ(object.friendObject, c.expected) << c.text;
    }
    TestObject object;
    object.loadJsonString(R"({"m_friends":[{"_WEAK_":7},null,{"_WEAK_":9},{"_WEAK_":8}]})", &factory);
    EXPECT_EQ(object.friends, std::vector{&target});
}

// Ids start again in each process, and copies have those of their source.
TEST(JsonFactory, knowsObjectsByTheLastReadThatHadTheirId)
{
    // The reference comes before the children, and both children have its id 5. The later one,
    // twin, is the one it has to find.
    const auto list = [](const char* names) {
        return R"({"m_friend_WEAK_":5,"m_children":[)" + element(5, names) + ',' + element(5, "twin") + "]}";
    };
    TestFactory factory;
    TestObject first, second, inner, third;
    first.loadJsonString(list("a"), &factory);
    // This nested read brings objects with id 5 too. They must not be taken for those of the
    // finished read before it, which second falls back on.
    second.onRead = [&] { inner.loadJsonString(list("c"), &factory); };
    second.loadJsonString(R"({"m_friend_WEAK_":5})", &factory);
    EXPECT_EQ(second.friendObject, first.children[1]) << "the text has no such id of its own";
    EXPECT_EQ(inner.friendObject, inner.children[1]);

    third.addChild("before");
    // The child is read as part of its parent's list, so inner brings its own objects with id 5
    // while third is still being read.
    third.children[0]->onRead = [&] { inner.loadJsonString(list("d"), &factory); };
    third.loadJsonString(list("b"), &factory);
    EXPECT_EQ(inner.friendObject, inner.children[1]);
    EXPECT_EQ(third.friendObject, third.children[1]) << "a read within it leaves it alone";
}

TEST(JsonReading, survivesWhatItsOwnSettersDelete)
{
    TestObject owner;
    TestObject* const first = owner.addChild("A");
    owner.addChild("B");
    // Runs during the read of the list and deletes the object that element 2 would go to. It
    // leaves the vector too, so that nothing deletes it twice. y gets no new object in its place.
    first->onRead = [&owner] {
        delete owner.children[1];
        owner.children.pop_back();
    };
    TestFactory factory;
    owner.loadJsonString(listOf(element(1, "x") + "," + element(2, "y")), &factory);
    EXPECT_EQ(namesOf(owner.children), "x");
}

// Charts ask their providers, who ask databases.
TEST(JsonReading, endsAsAnyOtherWhenTheHostThrows)
{
    struct Asking : TestObject
    {
        using CqJsonObject::readsObjects;
        bool customDeserialize() override
        {
            // Both actions throw, and both still have to run, in order, before an exception
            // reaches the caller.
            for (const char* action : {"a", "b"})
                runAfterRead([this, action] {
                    actions += action;
                    throw std::runtime_error(action);
                });
            throw std::runtime_error("no answer");
        }
        std::string actions;
    };
    TestFactory factory;
    {
        TestObject owner;
        auto* const asking = new Asking;
        owner.children.push_back(asking);
        EXPECT_THROW(owner.loadJsonStringProperties(listOf(element(5, "x")), &factory), std::runtime_error);
        EXPECT_EQ(asking->actions, "ab");
        EXPECT_FALSE(asking->readsObjects());
    } // they tell no read that they die
    // The properties loader works with another use case for its own read; an exception must not
    // leave it set.
    EXPECT_EQ(factory.getUseCase(), CqJsonObjectUseCase::Default);
    TestObject next;
    next.loadJsonString(R"({"m_number":5})", &factory);
    EXPECT_EQ(next.number, 5);
}

// A constructor may ask the host for words.
TEST(JsonReading, heedsWhatTheHostDoesWhileAnObjectIsCreated)
{
    struct Host : TestFactory
    {
        CqJsonObject* customCreate(const std::string& typeId) override
        {
            // Empties the hook before calling it, so it acts once, and a creation within it
            // doesn't start it again.
            if (const auto act = std::exchange(onCreate, {}))
                act();
            return TestFactory::customCreate(typeId);
        }
        std::function<void()> onCreate;
    };
    const struct
    {
        std::function<void(std::unique_ptr<TestObject>& owner)> act;
        const char* names;
    } cases[] = {
        {[](auto& owner) { owner->addChild("N"); }, "xyzN"},
        {[](auto& owner) {
             delete owner->children[0];
             owner->children.erase(owner->children.begin());
         },
         "xyz"},
        {[](auto& owner) { owner.reset(); }, "dead"},
    };
    for (const bool hasIds : {true, false}) {
        for (const auto& c : cases) {
            const int aliveBefore = TestObject::alive;
            auto owner = std::make_unique<TestObject>();
            // The children are added either way and get ids only if hasIds is set. x and y find
            // them by id or by type, so z is the one that needs a new object and starts the hook.
            for (const int id : {5, 6})
                if (TestObject* const child = owner->addChild("A"); hasIds)
                    setId(*child, id);
            Host host;
            host.onCreate = [&] { c.act(owner); };
            owner->loadJsonString(listOf(element(5, "x") + "," + element(6, "y") + "," + element(7, "z")),
                                  &host);
            EXPECT_EQ(owner ? namesOf(owner->children) : "dead", c.names) << hasIds;
            owner.reset();
            EXPECT_EQ(TestObject::alive, aliveBefore);
        }
    }
}

TEST(JsonReading, survivesWhatARemovedObjectTakesWithIt)
{
    struct Companion : TestObject
    {
        explicit Companion(TestObject& owner) : owner(owner) {}
        ~Companion() override
        {
            // Empties the owner's list before deleting, so nothing finds a dead sibling there. The
            // list must no longer hold the Companion itself by now, or it would be deleted twice.
            for (TestObject* sibling : std::exchange(owner.children, {}))
                delete sibling;
        }
        TestObject& owner;
    };
    TestObject owner;
    setId(*owner.addChild("A"), 5);
    owner.children.push_back(new Companion(owner));
    TestFactory factory;
    // No element goes to the Companion. Its removal takes along what was just read, so the read
    // must not go on with those pointers.
    owner.loadJsonString(listOf(element(5, "x") + "," + element(6, "y")), &factory);
    EXPECT_EQ(namesOf(owner.children), "");
}

TEST(JsonReading, refusesTextsThatNestTooDeep)
{
    const auto nested = [](int depth) {
        // The object around the arrays is a level of its own, so 999 of them make 1000 levels, the
        // most that is read. The number comes first in the text and still stays 1 when the rest is
        // too deep.
        return "{\"m_number\":5,\"x\":" + std::string(depth, '[') + std::string(depth, ']') + "}";
    };
    TestObject object;
    object.loadJsonString(nested(1000), nullptr);
    EXPECT_EQ(object.number, 1);
    object.loadJsonString(nested(999), nullptr);
    EXPECT_EQ(object.number, 5);
}

// They are other types than `long long` here, and a host may write either.
TEST(JsonReading, countsInTheTypesOfFixedSize)
{
    struct Shelf : CqJsonObject
    {
        std::int64_t number = 0;
        // Starts with an entry to show that the ids are appended and don't replace what is there.
        std::vector<std::int64_t> ids{7};
        std::vector<std::string> typeIds;
        std::uint64_t count = 0;

        std::string customSerializeTypeID() override { return "Shelf"; }
        void customSerialize() override { serializeInt64("m_number", number); }
        bool customDeserialize() override
        {
            // Looks at the list for its count, ids and types without creating an object, so it
            // works with no factory. It is reached only when the number has been read.
            return deserializeInt64("m_number", number)
                && deserializePeekObjectList("m_books", count, ids, typeIds);
        }
    };
    Shelf shelf;
    EXPECT_TRUE(shelf.loadJsonString(
        R"({"m_number":-4294967297,"m_books":[)" + element(1, "a") + ',' + element(2, "b") + "]}", nullptr));
    EXPECT_EQ(shelf.number, -4294967297);
    EXPECT_EQ(shelf.count, 2u);
    EXPECT_EQ(shelf.ids, (std::vector<std::int64_t>{7, 1, 2}));
    EXPECT_NE(shelf.obtainJsonString().find("\"m_number\":-4294967297"), std::string::npos);
}

TEST(JsonFactory, countsIdsPastThoseThatWereRead)
{
    CqJsonObjectFactory factory;
    TestObject object;
    const long long next = factory.obtainLastObjectID() + 1000;
    // The id next - 1 moves the counter on to next. The negative one doesn't count, and the
    // largest one can't, as there is no number after it.
    for (const long long id : {next - 1, -5LL, std::numeric_limits<long long>::max()})
        factory.registerDeserializedObject(id, &object);
    EXPECT_EQ(factory.obtainLastObjectID(), next);
    factory.setGenerateUniqueLastObjectID(false);
    // While no unique ids are made, 0 is handed out and ids that are read don't move the counter.
    // It goes on with next + 1 afterwards, and not past next + 1000.
    factory.registerDeserializedObject(next + 1000, &object);
    EXPECT_EQ(factory.obtainLastObjectID(), 0);
    factory.setGenerateUniqueLastObjectID(true);
    EXPECT_EQ(factory.obtainLastObjectID(), next + 1);
}

TEST(Alive, knowsDeadObjectsAndCopies)
{
    auto object = std::make_unique<TestObject>();
    const CqAlive<CqJsonObject> alive(object.get());
    const long long handle = object->obtainObjectHandle();
    // A copy is an object of its own, so copying must not take over the handle.
    const auto copy = std::make_unique<TestObject>(*object);
    copy->children.clear();
    EXPECT_EQ(CqJsonObject::obtainObjectByHandle(handle), object.get());
    EXPECT_NE(copy->obtainObjectHandle(), handle);
    object.reset();
    EXPECT_EQ(alive.get(), nullptr);
    EXPECT_EQ(CqJsonObject::obtainObjectByHandle(handle), nullptr);
    // A new object in the same slot gets another handle.
    EXPECT_NE(TestObject().obtainObjectHandle(), handle);
}
