/*
 * Measures texts without drawing them and checks how option, width, margin and font decide their
 * size. Most tests ask the shared helper for sizes and compare them with each other, as absolute
 * ones depend on the fonts. Where sizes don't tell enough, the tests look into the Pango layout
 * itself, for its glyphs and attributes or for whether it is used again. The last ones hold the
 * table ruler to the answers of a layout.
 */
#include "render/CqLayoutHelper.h"

#include "foundation/showValues.h"
#include "render/CqFontMetrics.h"
#include "render/CqLayoutHelper_CAIRO.h"
#include "render/CqShownText.h"
#include "render/CqTableTextRuler.h"

#include <gtest/gtest.h>
#include <pango/pango.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace
{

using enum CqTextOption;

const CqFont font("Arial", 12);

// A width of 0 means no limit. The helper is shared, so a call may meet a layout that an earlier
// one has set up differently.
CqDoubleSize measure(const std::string& text, CqTextOption option, double width = 0.0, int lineMargin = 0)
{
    return cqSharedLayoutHelper().getTextSize(text, font, option, lineMargin, width);
}

// Divides the height by that of a single "x" with the same option. No line margin is passed, so
// the quotient is nearly whole and rounding gives the number of lines.
int lines(const std::string& text, CqTextOption option, double width = 0.0)
{
    return static_cast<int>(std::lround(measure(text, option, width).height / measure("x", option).height));
}

struct Drawn
{
    int letters = 0;
    int attributeStart = -1; ///< of the first one
};

// Counts the glyphs of the first line over all its runs. Letters joined into one glyph lower the
// count, which is how the tests notice ligatures.
Drawn draw(const std::string& text, const std::string& fontName = "Segoe UI")
{
    CqLayoutHelper_CAIRO helper;
    PangoLayout* const layout =
        helper.createPangoLayout(helper.scratchContext(), {fontName, 12}, SingleLine, 0, true);
    helper.layOutText(layout, text, SingleLine, 0, 0.0);
    Drawn drawn;
    for (const GSList* run = pango_layout_get_line_readonly(layout, 0)->runs; run; run = run->next)
        drawn.letters += static_cast<const PangoLayoutRun*>(run->data)->glyphs->num_glyphs;
    if (PangoAttrList* const attributes = pango_layout_get_attributes(layout)) {
        // Pango returns a new list with copies of the attributes, so both the list and its
        // elements have to be freed here.
        GSList* const all = pango_attr_list_get_attributes(attributes);
        drawn.attributeStart = static_cast<int>(static_cast<PangoAttribute*>(all->data)->start_index);
        g_slist_free_full(
            all, [](void* attribute) { pango_attribute_destroy(static_cast<PangoAttribute*>(attribute)); });
    }
    return drawn;
}

} // namespace

TEST(TextLayout, optionAndWidthDecideTheLines)
{
    // At 60 percent of its full width the text no longer fits on one line, but each of its words
    // does, so wrapping gives exactly two lines.
    const double narrow = measure("several words", SingleLine).width * 0.6;
    const double nan = std::numeric_limits<double>::quiet_NaN();
    const double infinite = std::numeric_limits<double>::infinity();
    const struct
    {
        const char* text;
        CqTextOption option;
        double width;
        int lines;
    } cases[] = {
        {"several words", SingleLine, narrow, 1},
        {"several words", SingleLineWordWrap, narrow, 2},
        {"several words", SingleLineEllipsis, narrow, 1},
        {"several words", MultiLine, narrow, 1},
        {"several words", MultiLineWordWrap, narrow, 2},
        {"several words", MultiLineWordWrap, 0.0, 1}, // after a width: the layout is used again
        {"several words", MultiLineWordWrap, nan, 1},
        {"several words", MultiLineWordWrap, infinite, 1},
        {"a\nb", SingleLine, 0.0, 1},
        {"a\nb", SingleLineWordWrap, 100.0, 1},
        {"a\nb", SingleLineEllipsis, 100.0, 1},
        {"a\nb", MultiLine, 0.0, 2},
        {"a\n\nb", MultiLine, 0.0, 3},
        {"a\r\n\r\nb", MultiLineWordWrap, 100.0, 3},
        {"\na", MultiLine, 0.0, 2},
        {"a\n", MultiLine, 0.0, 2},
    };
    // The order matters: the unlimited widths come after a narrow one with the same option, so a
    // limit left in a reused layout would give two lines. A break at the end opens an empty line,
    // and "\r\n" is one break, not two.
    for (const auto& c : cases)
        EXPECT_EQ(lines(c.text, c.option, c.width), c.lines)
            << c.text << ", option " << static_cast<int>(c.option) << ", width " << c.width;
}

TEST(TextLayout, textsKeepToTheirWidth)
{
    const std::string text = "several words that need more than one line";
    EXPECT_LE(measure(text, SingleLineEllipsis, 60.0).width, 60.0);
    EXPECT_LE(measure(text, SingleLineWordWrap, 60.0).width, 60.0);
    // Justified lines are stretched to the limit, hence exactly 100, while a text with an ellipsis
    // or a wrapped one without justification may stay below its limit.
    EXPECT_EQ(measure(text, MultiLineWordWrap, 100.0).width, 100.0) << "lines that wrap are justified";
    EXPECT_GT(measure(text, SingleLine, 60.0).width, 200.0);
}

TEST(TextLayout, lineMarginLiesBetweenTheLines)
{
    // Three lines have two gaps: 2 * 5 = 10. A single line has none and stays as high as without a
    // margin.
    EXPECT_EQ(measure("a\nb\nc", MultiLine, 0.0, 5).height, measure("a\nb\nc", MultiLine).height + 10.0);
    EXPECT_EQ(measure("a", MultiLine, 0.0, 5).height, measure("a", MultiLine).height);
}

TEST(TextLayout, fontDecidesTheSize)
{
    CqLayoutHelper& helper = cqSharedLayoutHelper();
    const auto size = [&](const CqFont& font) { return helper.getTextSize("Width", font, SingleLine, 0); };
    const CqDoubleSize level = size({"Arial", 20});

    EXPECT_GT(size({"Arial", 20, true, false, 0.0}).width, level.width);
    // A size of 0 is measured like 1.
    EXPECT_EQ(show(size({"Arial", 0})), show(size({"Arial", 1})));
    EXPECT_EQ(show(size({"Arial", 20, false, false, 90.0})), show(CqDoubleSize(level.height, level.width)));
    // The box around a turned rectangle is width * cos + height * sin wide. At 45 degrees both
    // factors are the root of one half, so it becomes a square, whichever way the text is turned.
    const double diagonal = (level.width + level.height) * std::sqrt(0.5);
    EXPECT_EQ(show(size({"Arial", 20, false, false, -45.0})), show(CqDoubleSize(diagonal, diagonal)));
    EXPECT_EQ(show(helper.getTextSize("", font, SingleLine, 0)), "0 0");
}

// Or columns of figures wouldn't line up.
TEST(TextLayout, figuresAreEquallyWide)
{
    // Kerning may draw two 1s together, so pairs are compared and not single figures.
    EXPECT_EQ(measure("11", SingleLine).width, measure("77", SingleLine).width);
    EXPECT_EQ(measure("1,111.11\n1", MultiLine).width, measure("7,777.77", SingleLine).width);
}

// Not every reader finds "office" in a document where "ffi" is one letter. Arabic can't be read without.
TEST(TextLayout, joinsNoLatinLetters)
{
    for (const char* fontName : {"Arial", "Segoe UI"})
        for (const std::string text : {"office", "Traffic 11, profit 111 office", "11fi", "1fi1", "fé fl"})
            EXPECT_EQ(draw(text, fontName).letters,
                      std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }))
                << text;
    EXPECT_EQ(measure("office 11\n11 ff", MultiLine).width, measure("office 77", SingleLine).width);

    const std::string arabic = "الإسلام";
    // Arabic alone gets no attribute, as its letters have to join. In a mixed text the attribute
    // begins with the Latin part: behind the Arabic bytes and the space, counted in bytes and not
    // in characters.
    EXPECT_EQ(draw(arabic).attributeStart, -1);
    EXPECT_EQ(draw(arabic + " office").attributeStart, static_cast<int>(arabic.size()) + 1);
    // "office" and "fi" add 6 + 2 = 8 glyphs, and the Arabic between them still has as many as it
    // has alone.
    EXPECT_EQ(draw("office" + arabic + "fi").letters, draw(arabic).letters + 8);
}

TEST(TextLayout, onlySmallLettersKeepTheirTrueHeight)
{
    // A hundred lines make a fraction of the line height visible: 11.5 would give 1150, which is
    // no multiple of 100, whereas a whole height always gives one.
    std::string lines = "x";
    for (int i = 1; i < 100; ++i)
        lines += "\nx";
    const auto isWhole = [&](int fontSize) {
        const CqDoubleSize size =
            cqSharedLayoutHelper().getTextSize(lines, {"Arial", fontSize}, MultiLine, 0);
        return static_cast<int>(size.height) % 100 == 0;
    };
    EXPECT_FALSE(isWhole(10));
    EXPECT_TRUE(isWhole(11));
}

// Compares the pointers: the same font, option and margin lead to the same layout, and a change in
// any of the three leads to another.
TEST(TextLayout, aStyleIsLaidOutOnce)
{
    CqLayoutHelper_CAIRO helper;
    const auto layout = [&](const CqFont& font, CqTextOption option, int lineMargin) {
        return helper.createPangoLayout(helper.scratchContext(), font, option, lineMargin, true);
    };
    EXPECT_EQ(layout(font, MultiLine, 0), layout(font, MultiLine, 0));
    EXPECT_NE(layout(font, MultiLine, 0), layout(font, MultiLine, 2));
    EXPECT_NE(layout(font, MultiLine, 0), layout(font, SingleLine, 0));
    EXPECT_NE(layout(font, MultiLine, 0), layout({"Arial", 13}, MultiLine, 0));
}

// Name and size written one after the other are "Arial12" in both cases. A key that simply joined
// them would return the metrics of one font for the other.
TEST(TextLayout, fontMetricsTellNameFromSize)
{
    EXPECT_GT(cqFontMetrics({"Arial", 12}).lineHeight, cqFontMetrics({"Arial1", 2}).lineHeight);
}

TEST(TextLayout, showsWhatIsNoCharacterAsOne)
{
    // The UTF-8 bytes of U+FFFD, the replacement character. Each byte of a malformed sequence is
    // replaced by one of its own, but U+FFFF is well-formed and so gets a single one for its three
    // bytes.
    const std::string odd = "\xEF\xBF\xBD";
    const struct
    {
        std::string text;
        std::string shown;
    } cases[] = {
        {"Köln, 東京 🍵", "Köln, 東京 🍵"},
        {"caf\xe9", "caf" + odd},
        {"a\xef\xbf\xbfz", "a" + odd + "z"}, // U+FFFF
        {"\xed\xa0\x80", odd + odd + odd},   // half of a pair
        {"\xc0\x80", odd + odd},             // a zero in disguise
        {"\xe6\x9d", odd + odd},             // cut off
    };
    for (const auto& c : cases) {
        std::string buffer;
        EXPECT_EQ(cqShownText(c.text, buffer), c.shown);
    }
}

TEST(TextLayout, countsALineBreakAsASpaceWhereThereIsOneLine)
{
    const std::string name = "North and East", breaks = "North\r\nand\nEast";
    for (const CqTextOption option : {SingleLine, SingleLineWordWrap, SingleLineEllipsis})
        EXPECT_EQ(show(measure(breaks, option)), show(measure(name, option)));

    CqTextProperty property; // of several lines, which a cell hasn't
    CqTableTextRuler ruler;
    // Unlike the helper above, the ruler treats the text as one line even though the option in the
    // property allows several.
    EXPECT_EQ(ruler.width(breaks, property), ruler.width(name, property));
    EXPECT_EQ(ruler.height(breaks, property), ruler.height(name, property));
    EXPECT_TRUE(ruler.isWider(breaks, property, ruler.width(name, property) - 1));
    EXPECT_EQ(ruler.cut(breaks, property, 60.0), ruler.cut(name, property, 60.0));
}

TEST(TableTextRuler, answersLikeALayout)
{
    CqTextProperty property;
    property.font.fontSize = 36;
    CqTableTextRuler ruler;
    // Samples where adding up single letters could go wrong: pairs that are kerned in Latin, Greek
    // and Cyrillic, letters from another font, and Arabic, whose letters change their form when
    // joined.
    for (const char* text :
         {"", "Year 2011", "Team 12", "AVAVA", "Größe", "ΑΥΤΟ Τάξη", "ГУТА, Тула", "東京 1", "سلام"}) {
        const int width = ruler.width(text, property);
        EXPECT_EQ(ruler.measure(text, property), width) << text;
        // Tries the limits closely around the width, where an estimate would fail. A text exactly
        // as wide as the limit isn't wider: for a width of 100, the limits 97 to 99 give true and
        // 100 to 102 false. The empty text starts at 0, as limits below that are left out.
        for (int limit = std::max(0, width - 3); limit < width + 3; ++limit)
            EXPECT_EQ(ruler.isWider(text, property, limit), width > limit) << text << limit - width;
    }
}
