/*
 * Checks how a composite node keeps the nodes that its members point at when a text is read into
 * it. The constructor builds the children and then registers them with parts(): fixed ones stay
 * the same objects, derived ones are forgotten, and pools are filled from what the text brings.
 * customSerialize writes references that tell a reader which node of the text stands for which
 * part, and customDeserialize ends with areNamed(). After a read that has brought children, the
 * wired callback runs. The tests compare pointers from before and after such a read.
 */
#include "SceneTestTools.h"

#include "scene/CqLayout.h"
#include "scene/CqPanel.h"
#include "scene/CqParts.h"
#include "widgets/CqLabel.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace
{

/// Two fixed panels, one that stands in a container, and some that are rebuilt.
class Composite : public CqObject
{
public:
    Composite()
    {
        for (CqPanel** part : {&m_title, &m_legend, &m_frame}) {
            *part = new CqPanel;
            addChild(*part);
        }
        m_label = new CqPanel;
        m_frame->addChild(m_label);
        m_title->setName("title");
        m_legend->setName("legend");
        m_frame->setName("frame");
        m_label->setName("label");
        // The names are those under which customSerialize writes the references, so the two must
        // change together. m_frame is not listed, yet it has to stay, because it holds m_label.
        parts()
            .fixed(m_title, "m_title")
            .fixed(m_legend, "m_legend")
            .fixed(m_label, "m_label")
            .derived(m_bars)
            .wired([this] { ++wirings; });
    }

    void customSerialize() override
    {
        CqObject::customSerialize();
        serializeObjectWeakRef("m_title", m_title);
        serializeObjectWeakRef("m_legend", m_legend);
        serializeObjectWeakRef("m_label", m_label);
    }
    bool customDeserialize() override
    {
        const bool isComplete = CqObject::customDeserialize();
        // areNamed() stands on the left of &&, so it is called even if the base has failed to read
        // a member.
        return parts().areNamed() && isComplete;
    }

    void addBars(int count)
    {
        // The tree owns the bars, and m_bars merely points at them. When a read drops them the
        // list has to be emptied, or its pointers would dangle.
        for (int i = 0; i < count; ++i) {
            m_bars.push_back(new CqPanel);
            m_bars.back()->setName("bar");
            addChild(m_bars.back());
        }
    }
    std::string order() const { return childNames(*this); }

    CqPanel* m_title;
    CqPanel* m_legend;
    CqPanel* m_frame;
    CqPanel* m_label;
    std::vector<CqPanel*> m_bars;
    int wirings = 0;
};

/// Bars by row, segments in a list, and labels that layout fills again.
class Rows : public CqObject
{
public:
    Rows()
    {
        addChild(m_panel = new CqPanel);
        m_panel->addChild(m_title = new CqPanel);
        for (int row : {-1, 7})
            addChild(m_bars[row] = new CqPanel);
        for (int i = 0; i < 2; ++i)
            m_segments.push_back(new CqPanel);
        for (CqPanel* segment : m_segments)
            m_bars[7]->addChild(segment);
        // Both pools draw on m_panel: m_labels takes CqPanels, m_others CqLabels. The callback
        // then removes from the panel what is neither a part nor in a pool.
        parts()
            .fixed(m_title)
            .fixed(m_bars)
            .fixed(m_segments)
            .pool(m_labels, "m_labels", m_panel)
            .pool(m_others, {}, m_panel)
            .wired([this] { parts().dropOthers(*m_panel); });
    }

    void customSerialize() override
    {
        CqObject::customSerialize();
        if (writesReferences)
            serializeObjectWeakRefList("m_labels", m_labels);
    }
    bool customDeserialize() override
    {
        const bool isComplete = CqObject::customDeserialize();
        return parts().areNamed() && isComplete;
    }

    /// One letter each, in the panel and in the pool that is named first.
    void addLabels(const std::string& letters)
    {
        for (const char letter : letters) {
            auto* const label = new CqPanel;
            label->setName({letter});
            m_panel->addChild(label);
            m_labels.push_back(label);
        }
    }
    std::string labels() const
    {
        std::string names;
        for (CqPanel* label : m_labels)
            names += label->getName();
        return names;
    }

    CqPanel* m_panel;
    CqPanel* m_title;
    std::map<int, CqPanel*> m_bars;
    std::vector<CqPanel*> m_segments;
    std::vector<CqPanel*> m_labels;
    std::vector<CqLabel*> m_others;
    bool writesReferences = true;
};

// The factory makes the nodes that the text brings. False means that something in the text did not
// fit, though the rest may have been applied.
template<class Node>
bool read(Node& composite, const std::string& text)
{
    CqJsonObjectFactory factory;
    return composite.loadJsonString(text, &factory);
}

} // namespace

// Ids start again in each process, so the two have the same numbers for different
// parts.
TEST(Parts, keepTheirNodesThroughATextFromElsewhere)
{
    Composite source;
    source.m_legend->setName("Legend of the text");
    source.m_label->setName("Label of the text");
    source.m_legend->bringToBack();
    source.addBars(2);
    const std::string text = source.obtainJsonString();

    Composite target;
    target.addBars(3);
    // Writing the label first gives it an id before its siblings. The same numbers now mean other
    // parts than in the source, so matching by id alone would mix them up.
    target.m_label->obtainJsonString(); // gives ids in another order
    target.obtainJsonString();
    const Composite& before = target;
    CqPanel* const parts[] = {before.m_title, before.m_legend, before.m_frame, before.m_label};

    EXPECT_TRUE(read(target, text));
    CqPanel* const now[] = {target.m_title, target.m_legend, target.m_frame, target.m_label};
    for (std::size_t i = 0; i < std::size(parts); ++i)
        EXPECT_EQ(now[i], parts[i]) << i;
    // Order and names are those of the text. The three bars of the target are gone, and the two of
    // the text have come as plain children that m_bars doesn't list.
    EXPECT_EQ(target.order(), "Legend of the texttitleframebarbar");
    EXPECT_EQ(target.m_label->getName(), "Label of the text");
    EXPECT_EQ(target.m_label->getParent(), target.m_frame);
    EXPECT_TRUE(target.m_bars.empty());
    EXPECT_EQ(target.wirings, 1);
}

// A host may copy the settings of one part to another by their text.
TEST(Parts, mayHaveOneIdTogether)
{
    Composite source;
    source.m_title->setName("x");
    // The legend takes over the id of the title with its settings, so the text holds one id twice.
    // Still the title must get x and the legend y.
    source.m_legend->loadJsonString(source.m_title->obtainJsonString(), nullptr);
    source.m_legend->setName("y");
    Composite target;
    CqPanel* const parts[] = {target.m_title, target.m_legend};
    EXPECT_TRUE(read(target, source.obtainJsonString()));
    EXPECT_EQ(target.order(), "xyframe");
    EXPECT_EQ(target.getChild(0), parts[0]);
    EXPECT_EQ(target.getChild(1), parts[1]);
}

TEST(Parts, stayWhereTheyAreWhenTheTextLacksThem)
{
    Composite target;
    target.obtainJsonString();
    CqPanel* const legend = target.m_legend;
    CqPanel* const label = target.m_label;

    read(target, R"({"m_name":"x"})"); // brings no children: nothing happens
    EXPECT_EQ(target.wirings, 0);

    // An empty list drops plain children, but the parts stay, and so does the container of the
    // label. A count of 1 shows that the read before did not run the callback.
    read(target, R"({"m_children":[]})");
    EXPECT_EQ(target.getChildrenCount(), 3u);
    EXPECT_EQ(target.m_legend, legend);
    EXPECT_EQ(target.m_label, label);
    EXPECT_EQ(label->getParent(), target.m_frame);
    EXPECT_EQ(target.wirings, 1);
}

TEST(Parts, stayWhenATextComesToTheirHolderAlone)
{
    CqPanel source;
    source.setName("x");
    source.addChild(new CqPanel);
    Composite target;
    CqPanel* const label = target.m_label;
    // The frame takes its name from the text, but the text's child does not come in beside the
    // label, which the composite still points at.
    read(*target.m_frame, source.obtainJsonString());
    EXPECT_EQ(target.m_frame->getName(), "x");
    ASSERT_EQ(target.m_frame->getChildrenCount(), 1u);
    EXPECT_EQ(target.m_frame->getChild(0), label);

    read(*label, source.obtainJsonString()); // nobody points at what is in it
    EXPECT_EQ(label->getChildrenCount(), 1u);
}

TEST(Parts, learnThatThePointerHasLeftAfterARead)
{
    Composite composite;
    // Puts the point into the composite, the frame and the label, so that the label is entered
    // through both. If the read made it miss the leave, it would look hovered from then on.
    for (CqObject* node : {static_cast<CqObject*>(&composite), static_cast<CqObject*>(composite.m_frame),
                           static_cast<CqObject*>(composite.m_label)})
        node->setRect({0, 0, 100, 100});
    CqEvent event;
    event.point = {50, 50};
    composite.mouseEnter(event);
    ASSERT_TRUE(composite.m_label->getMouseOvering());
    read(composite, composite.obtainJsonString());
    composite.mouseLeave(event);
    EXPECT_FALSE(composite.m_label->getMouseOvering());
}

// Each write by key path is such a read.
TEST(Parts, stayWhereTheyAreWithoutAFactory)
{
    Composite composite;
    composite.addBars(3);
    // Without a factory the children could not be made again, so the list in the text is ignored
    // and the bars stay too.
    composite.loadJsonStringProperties(R"({"m_children":[]})", nullptr);
    composite.loadJsonString(composite.obtainJsonString(), nullptr);
    EXPECT_EQ(composite.order(), "titlelegendframebarbarbar");
    EXPECT_EQ(composite.wirings, 0);
}

TEST(Parts, keepTheAlignmentThatTheirContainerGives)
{
    struct Divided : CqObject
    {
        Divided()
        {
            addChild(frame);
            // Being added to a layout sets the part to Client, and leaving a parent sets a node
            // back to Custom. A read that takes the part out and puts it back must therefore
            // restore the alignment too.
            frame->addChild(part);
            parts().fixed(part);
        }
        CqLayout* frame = new CqLayout;
        CqPanel* part = new CqPanel;
    };
    Divided composite;
    composite.obtainJsonString();
    read(composite, R"({"m_children":[]})");
    EXPECT_EQ(composite.part->getParent(), composite.frame);
    EXPECT_EQ(composite.part->getAlign(), CqAlign::Client);
}

TEST(Parts, comeBackInTheirOrder)
{
    Composite target;
    target.obtainJsonString();
    read(target, R"({"m_children":[]})");
    EXPECT_EQ(target.order(), "titlelegendframe");

    // Two nodes of the text stand before the parts that it has, and the last one is missing.
    read(target, R"({"m_children":[{"_typeID_":"CqLabel","_ID_":1,"m_name":"a"},
        {"_typeID_":"CqLabel","_ID_":2,"m_name":"b"}, {"_typeID_":"CqPanel","_ID_":3},
        {"_typeID_":"CqPanel","_ID_":4}]})");
    EXPECT_EQ(target.order(), "abtitlelegendframe");
}

// Some charts ask their provider while they read.
TEST(Parts, comeBackWhenTheHostThrows)
{
    struct Asking : CqPanel
    {
        // Throws in the middle of the read. The parts have to be back in the tree by the time the
        // exception reaches the caller.
        bool customDeserialize() override { throw std::runtime_error("no answer"); }
    };
    Composite composite;
    composite.addChild(new Asking);
    EXPECT_THROW(read(composite, composite.obtainJsonString()), std::runtime_error);
    EXPECT_EQ(composite.order(), "titlelegendframe");
    EXPECT_EQ(composite.m_label->getParent(), composite.m_frame);
}

// It would go with the container that the text has put it into.
TEST(Parts, stayWithTheNodeThatHoldsThem)
{
    Composite source;
    source.m_frame->addChild(source.m_title);
    Composite target;
    CqPanel* const title = target.m_title;
    CqPanel* const label = target.m_label;
    target.obtainJsonString();
    EXPECT_FALSE(read(target, source.obtainJsonString())); // what it refers to is not the title
    EXPECT_EQ(label->getParent(), target.m_frame);
    // Had the read moved the title into the frame, it would be cleared with the rest and m_title
    // would dangle. The label is checked before this call because it does lie in the frame.
    target.m_frame->clearChildren();
    EXPECT_EQ(target.m_title, title);
    EXPECT_EQ(title->getParent(), &target);
}

TEST(Parts, mayStandInListsAndMaps)
{
    Rows source;
    source.m_bars[7]->setName("bar of the text");
    source.m_segments[1]->setName("segment of the text");
    Rows target;
    const std::map<int, CqPanel*> bars = target.m_bars;
    const std::vector<CqPanel*> segments = target.m_segments;
    EXPECT_TRUE(read(target, source.obtainJsonString()));
    EXPECT_EQ(target.m_bars, bars);
    EXPECT_EQ(target.m_segments, segments);
    EXPECT_EQ(bars.at(7)->getName(), "bar of the text");
    EXPECT_EQ(segments[1]->getName(), "segment of the text");
    EXPECT_EQ(segments[1]->getParent(), bars.at(7));
}

// A read that left the nodes of a pool in the tree would show them below the new ones for ever.
TEST(Parts, takeOverWhatATextBringsForAPool)
{
    Rows source;
    source.addLabels("abc");
    auto* const stranger = new CqPanel;
    stranger->setName("x");
    source.m_panel->addChild(stranger, 1);
    source.m_panel->addChild(new CqLabel);
    // The list is now c, b, a while the panel still has a, b, c. The pool must take its order from
    // the references, the children theirs from the tree.
    std::swap(source.m_labels[0], source.m_labels[2]);
    const std::string referring = source.obtainJsonString();
    source.writesReferences = false;
    const std::string plain = source.obtainJsonString();

    Rows target;
    target.addLabels("12345");
    EXPECT_TRUE(read(target, referring));
    EXPECT_EQ(target.labels(), "cba");
    EXPECT_EQ(childNames(*target.m_panel), "abc"); // title and text have no name
    // These are the title, a, b, c and the CqLabel. No reference names x, so it is dropped, and
    // the five old labels are gone.
    EXPECT_EQ(target.m_panel->getChildrenCount(), 5u);
    EXPECT_EQ(target.m_others.size(), 1u);

    EXPECT_FALSE(read(target, plain));
    // Without references the pool takes the CqPanels in their order in the panel, x included. The
    // title is left out, because it is fixed.
    EXPECT_EQ(target.labels(), "xabc");

    read(target, R"({"m_labels":[]})"); // brings no children
    EXPECT_EQ(target.labels(), "xabc");
}

// Copies of one object write the same id, so a text may hold it twice.
TEST(Parts, areNotTakenByAnotherListOfTheText)
{
    CqObject root;
    auto* const composite = new Composite;
    root.addChild(composite);
    CqJsonObjectFactory factory;
    // Id 9 stands here twice, below the node of type Unknown and below node 3. Node 3 has to get a
    // child of its own for it, and the label must stay in its frame.
    root.loadJsonString(R"({"m_children":[
        {"_ID_":1,"_typeID_":"CqObject","m_children":[
            {"_ID_":2,"_typeID_":"Unknown","m_children":[{"_ID_":9,"_typeID_":"CqPanel"}]}]},
        {"_ID_":3,"_typeID_":"CqPanel","m_children":[{"_ID_":9,"_typeID_":"CqPanel"}]}]})",
                        &factory);
    ASSERT_EQ(root.getChildrenCount(), 2u);
    EXPECT_EQ(root.getChild(1)->getChildrenCount(), 1u);
    EXPECT_EQ(composite->m_label->getParent(), composite->m_frame);
}
