/*
 * Tests a label that shows a default text while its own is empty. What is shown is told by the
 * width after autoResize, and a copy has to keep the default.
 */
#include "chart/CqChartLabel.h"

#include <gtest/gtest.h>

namespace
{

int widthOf(CqLabel& label)
{
    label.autoResize();
    return label.getRect().width;
}

} // namespace

TEST(ChartLabel, showsItsDefaultTextWhileItHasNoOther)
{
    CqChartLabel label;
    EXPECT_EQ(label.getTextProperty().font.fontName, "Segoe UI");
    EXPECT_EQ(widthOf(label), 0);
    label.setDefaultText("a long default text");
    const int defaultWidth = widthOf(label);
    label.setText("title");
    const int width = widthOf(label);
    EXPECT_GT(width, 0);
    EXPECT_LT(width, defaultWidth);
    label.setText("");
    EXPECT_EQ(widthOf(label), defaultWidth);

    CqChartLabel copy(label);
    EXPECT_EQ(widthOf(copy), defaultWidth);
}

TEST(ChartLabel, laysOutANewDefaultText)
{
    CqChartLabel label;
    label.layout();
    label.setDefaultText("text");
    EXPECT_TRUE(label.requireLayout());
    label.layout();
    label.setDefaultText("text");
    EXPECT_FALSE(label.requireLayout());
    // The text lacks the default, so the label keeps the one it has and needs no new layout. Only
    // a default that differs asks for one, whether set or read.
    EXPECT_FALSE(label.loadJsonString(R"({"m_name":"x"})", nullptr));
    EXPECT_EQ(label.getDefaultText(), "text");
    EXPECT_FALSE(label.requireLayout());
    label.loadJsonString(R"({"m_defaultText":"other"})", nullptr);
    EXPECT_TRUE(label.requireLayout());
}
