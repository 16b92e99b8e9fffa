#include "SceneTestTools.h"

#include "scene/CqPanel.h"
#include "scene/CqParts.h"

#include <gtest/gtest.h>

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
        bool isComplete = CqObject::customDeserialize();
        isComplete &= deserializeObjectWeakRef("m_title", m_title);
        isComplete &= deserializeObjectWeakRef("m_legend", m_legend);
        return deserializeObjectWeakRef("m_label", m_label) && isComplete;
    }

    void addBars(int count)
    {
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

bool read(Composite& composite, const std::string& text)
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
    target.m_label->obtainJsonString(); // gives ids in another order
    target.obtainJsonString();
    const Composite& before = target;
    CqPanel* const parts[] = {before.m_title, before.m_legend, before.m_frame, before.m_label};

    EXPECT_TRUE(read(target, text));
    CqPanel* const now[] = {target.m_title, target.m_legend, target.m_frame, target.m_label};
    for (std::size_t i = 0; i < std::size(parts); ++i)
        EXPECT_EQ(now[i], parts[i]) << i;
    EXPECT_EQ(target.order(), "Legend of the texttitleframebarbar");
    EXPECT_EQ(target.m_label->getName(), "Label of the text");
    EXPECT_EQ(target.m_label->getParent(), target.m_frame);
    EXPECT_TRUE(target.m_bars.empty());
    EXPECT_EQ(target.wirings, 1);
}

TEST(Parts, stayWhereTheyAreWhenTheTextLacksThem)
{
    Composite target;
    target.obtainJsonString();
    CqPanel* const legend = target.m_legend;
    CqPanel* const label = target.m_label;

    read(target, R"({"m_name":"x"})"); // brings no children: nothing happens
    EXPECT_EQ(target.wirings, 0);

    read(target, R"({"m_children":[]})");
    EXPECT_EQ(target.getChildrenCount(), 3u);
    EXPECT_EQ(target.m_legend, legend);
    EXPECT_EQ(target.m_label, label);
    EXPECT_EQ(label->getParent(), target.m_frame);
    EXPECT_EQ(target.wirings, 1);
}

TEST(Parts, comeBackInTheirOrder)
{
    Composite target;
    target.obtainJsonString();
    read(target, R"({"m_children":[]})");
    EXPECT_EQ(target.order(), "titlelegendframe");
}

TEST(Parts, followTheTextToAnotherPlace)
{
    Composite source;
    source.m_frame->addChild(source.m_title);
    Composite target;
    CqPanel* const title = target.m_title;
    target.obtainJsonString();
    read(target, source.obtainJsonString());
    EXPECT_EQ(target.m_title, title);
    EXPECT_EQ(target.order(), "legendframe");
    EXPECT_EQ(target.m_title->getName(), "title");
    EXPECT_EQ(target.m_title->getParent(), target.m_frame);

    Composite original; // and back, out of a container that holds two parts
    original.addBars(1);
    read(target, original.obtainJsonString());
    EXPECT_EQ(target.m_title, title);
    EXPECT_EQ(target.order(), "titlelegendframebar");
}

// Copies of one object write the same id, so a text may hold it twice.
TEST(Parts, areNotTakenByAnotherListOfTheText)
{
    CqObject root;
    auto* const composite = new Composite;
    root.addChild(composite);
    CqJsonObjectFactory factory;
    root.loadJsonString(R"({"m_children":[
        {"_ID_":1,"_typeID_":"CqObject","m_children":[
            {"_ID_":2,"_typeID_":"Unknown","m_children":[{"_ID_":9,"_typeID_":"CqPanel"}]}]},
        {"_ID_":3,"_typeID_":"CqPanel","m_children":[{"_ID_":9,"_typeID_":"CqPanel"}]}]})",
                        &factory);
    ASSERT_EQ(root.getChildrenCount(), 2u);
    EXPECT_EQ(root.getChild(1)->getChildrenCount(), 1u);
    EXPECT_EQ(composite->m_label->getParent(), composite->m_frame);
}
