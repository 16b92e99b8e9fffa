/*
 * Lays out and paints a legend with a colour bar above two labels and checks places, pixels and
 * texts. The second test loads JSON texts that bring two labels, one or none, and then sets new
 * values to see that the legend still reaches both. Texts are read after a layout, because their
 * order comes from the x of the children.
 */
#include "foundation/showValues.h"
#include "render/PixelCanvas.h"
#include "widgets/CqLabel.h"
#include "widgets/CqLineGradientLegend.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <map>

namespace
{

/// The texts from the left to the right.
std::string labels(CqLineGradientLegend& legend)
{
    legend.layout();
    // A multimap keeps two labels with the same x, where a map would drop the second.
    std::multimap<int, std::string> texts;
    for (CqObject* child : legend.getChildren())
        texts.emplace(child->getRect().x, dynamic_cast<CqLabel&>(*child).getText());
    std::string all;
    for (const auto& [x, text] : texts)
        all += text + "|";
    return all;
}

void setValues(CqLineGradientLegend& legend, const std::string& min, const std::string& max)
{
    legend.setMinLabelValue(min);
    legend.setMaxLabelValue(max);
}

} // namespace

TEST(LineGradientLegend, hasItsLabelsBelowTheHalvesOfTheBar)
{
    CqLineGradientLegend legend;
    legend.setRect({0, 0, 200, 40});
    legend.setBackgroundColor({0, 0, 0, 1.0});
    legend.setMinColor({255, 0, 0, 1.0});
    legend.setMaxColor({0, 0, 255, 1.0});
    legend.getTextProperty().textAlign = CqTextAlign::Center;
    legend.setTextProperty(legend.getTextProperty());
    legend.layout();
    // With 5 at either side 190 of the 200 remain, so a label is 95 wide: from 5 to 100 and from
    // 100 to 195.
    EXPECT_EQ(show(legend.getChild(0)->getRect()), "5 20 95 10");
    EXPECT_EQ(show(legend.getChild(1)->getRect()), "100 20 95 10");
    EXPECT_EQ(legend.getTextProperty().textAlign, CqTextAlign::Center);
    EXPECT_EQ(dynamic_cast<CqLabel&>(*legend.getChild(1)).getTextProperty().textAlign, CqTextAlign::Right);

    PixelCanvas image(200, 40);
    legend.paint(image.config(), legend.getBoundingRect());
    EXPECT_EQ(image.at(4, 10), "000000");
    EXPECT_EQ(image.at(100, 15), "000000");
    EXPECT_EQ(image.at(192, 10), "0000ff");
    const auto redAt = [&](int x) { return std::strtol(image.at(x, 10).substr(0, 2).c_str(), nullptr, 16); };
    // Over a length of 190 from x = 0, red is 255 * (1 - 5 / 190) = 248 here and 127.5 at x = 95.
    // A run from 5 to 195 would give 134 there, outside the tolerance.
    EXPECT_GT(redAt(5), 240);
    EXPECT_NEAR(redAt(95), 127, 2); // the colours run from the legend's left edge
}

// Whatever labels a text brings, the legend goes on with both of its own.
TEST(LineGradientLegend, keepsItsLabelsThroughEveryText)
{
    CqLineGradientLegend other;
    other.setRect({0, 0, 200, 40});
    setValues(other, "0", "9");
    labels(other);
    const std::string text = other.obtainJsonString();
    other.getChild(0)->bringToFront();
    const std::string reversed = other.obtainJsonString();
    CqObject single;
    single.setRect({0, 0, 200, 40});
    single.addChild(new CqLabel);

    // A text with one label replaces the first and leaves the second, so an empty text stands
    // before b.
    const struct
    {
        const char* what;
        std::string text;
        const char* labels;
    } cases[] = {
        {"another legend", text, "0|9|"},
        {"the other order", reversed, "0|9|"},
        {"one label", single.obtainJsonString(), "|b|"},
        {"no label", R"({"m_children":[]})", "a|b|"},
        {"no children", R"({"m_name":"x"})", "a|b|"},
    };
    for (const auto& c : cases)
        for (const bool hasForeignIds : {false, true}) {
            CqLineGradientLegend legend;
            legend.setRect({0, 0, 200, 40});
            setValues(legend, "a", "b");
            if (hasForeignIds) // the numbers of the text belong to others here
                for (const int child : {1, 0})
                    legend.getChild(child)->obtainJsonString();
            legend.obtainJsonString();

            CqJsonObjectFactory factory;
            legend.loadJsonString(c.text, &factory);
            EXPECT_EQ(labels(legend), c.labels) << c.what << hasForeignIds;
            setValues(legend, "min", "max");
            EXPECT_EQ(labels(legend), "min|max|") << c.what << hasForeignIds;
        }
}
