/*
 * Checks a paper's size in its units, its comparison, its JSON text and the lists of names for the
 * host. Pixels count 150 to the inch, so 300 pixels are 2 inches or 5.08 cm. Sizes set in
 * centimetres or inches are turned with the orientation, a size set in pixels is not. The lists
 * are built once in a process, so the order of calls matters in the last test.
 */
#include "api/general.h"
#include "api/papers.h"
#include "foundation/CqLocalizationInfo.h"
#include "output/CqPaper.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

namespace
{

constexpr auto Portrait = CqPaperOrientation::Portrait;
constexpr auto Landscape = CqPaperOrientation::Landscape;

} // namespace

TEST(Paper, hasTheSizeOfItsName)
{
    CqPaper a4("A4");
    // 21.0 / 2.54 * 150 is 1240.2 and 29.7 / 2.54 * 150 is 1753.9; the fraction is cut off, not
    // rounded.
    EXPECT_EQ(a4.getSize(), CqSize(1240, 1753));
    a4.setPaperOrientation(Landscape);
    EXPECT_EQ(a4.getDrawableSize(), CqSize(1753, 1240));
    EXPECT_EQ(a4.getSizeInCM(), CqDoubleSize(29.7, 21.0));
    EXPECT_EQ(CqPaper("Letter", Landscape).getSizeInInch(), CqDoubleSize(27.9 / 2.54, 21.6 / 2.54));

    // Names are matched by case. An unknown one is kept, but has no valid size.
    const CqPaper unknown("a4");
    EXPECT_EQ(unknown.getName(), "a4");
    EXPECT_FALSE(unknown.isValid());
}

TEST(Paper, eachSheetOfASeriesIsHalfOfTheOneBefore)
{
    for (const std::string series : {"A", "B"})
        for (int i = 2; i <= 5; ++i) {
            const CqDoubleSize larger = CqPaper(series + std::to_string(i - 1)).getSizeInCM();
            const CqDoubleSize size = CqPaper(series + std::to_string(i)).getSizeInCM();
            // Height * 5 is half the height in millimetres. A1 is 84.1 high: 420.5 is cut to 420,
            // and A2 is 42.0 wide. The 1e-6 keeps a product just below a whole number from losing
            // a millimetre.
            const double half = std::floor(larger.height * 5 + 1e-6) / 10; // in whole millimetres
            EXPECT_EQ(size, CqDoubleSize(half, larger.width)) << series << i;
        }
}

TEST(Paper, keepsASizeInPixelsInEitherOrientation)
{
    CqPaper paper("A4", Landscape);
    paper.setSize({300, 450});
    EXPECT_EQ(paper.getSize(), CqSize(300, 450));
    EXPECT_EQ(paper.getSizeInCM(), CqDoubleSize(5.08, 7.62));

    // A size of another kind replaces it.
    paper.setSizeInInch({4, 3});
    EXPECT_EQ(paper.getSizeInCM(), CqDoubleSize(7.62, 10.16));
    EXPECT_EQ(paper.getSize(), CqSize(450, 600));
}

TEST(Paper, comparesCentimetresWithinTheTolerance)
{
    const CqPaper paper("x", {10, 20}, Portrait);
    EXPECT_EQ(paper, CqPaper("x", {10 + 1e-9, 20}, Portrait));
    EXPECT_NE(paper, CqPaper("x", {10 + 1e-7, 20}, Portrait));
    EXPECT_NE(paper, CqPaper("x", {10, 20}, {1, 0}, Portrait));
    EXPECT_NE(paper, CqPaper("x", {10, 20}, Landscape));
    EXPECT_NE(paper, CqPaper("y", {10, 20}, Portrait));
}

TEST(Paper, comesBackFromItsText)
{
    const CqPaper a5("A5", Landscape);
    CqPaper copy;
    EXPECT_TRUE(copy.loadJsonString(CqPaper(a5).obtainJsonString(), nullptr));
    EXPECT_EQ(copy, a5);

    // A size in pixels wins over the centimetres.
    copy.setSize({150, 300});
    const CqPaper inPixels = copy;
    std::string text = copy.obtainJsonString();
    // 300 pixels are 5.08 cm. The text now contradicts its own pixels, and the pixels must win.
    text.replace(text.find("5.08"), 4, "10.0");
    EXPECT_TRUE(copy.loadJsonString(text, nullptr));
    EXPECT_EQ(copy, inPixels);

    for (const std::string key : {"m_name", "m_sizeInCMAndPortrait.width", "m_sizeInCMAndPortrait.height",
                                  "m_size", "m_paperOrientation"}) {
        text = CqPaper(a5).obtainJsonString();
        // Renaming a key makes it missing; none of the five may be.
        text.insert(text.find('"' + key + '"') + 1, "not_");
        EXPECT_FALSE(copy.loadJsonString(text, nullptr)) << key;
    }
}

// The list is made once in a process, so the host is asked here only.
TEST(Paper, listsItsNamesLocalizedByTheHost)
{
    // Static, because the callback is a plain function pointer and can't capture.
    static int questions = 0;
    cq_registerCallback([](const char* name, std::uint64_t info, std::uint64_t) {
        // The host may take the lock: a printer dialog of its own would.
        cqLock();
        cqUnlock();
        if (std::strcmp(name, "cqLocalizeString") == 0)
            std::strcpy(reinterpret_cast<CqLocalizationInfo*>(info)->localizedText, "Brief");
        ++questions;
    });
    const auto* localized = cq_getSupportedPapersNamesLocalized();
    EXPECT_EQ(cq_getSupportedPapersNamesLocalized(), localized);
    cq_registerCallback(nullptr);
    // Counts callbacks of whatever name. One means that "Letter" alone is put to the host, and
    // that the second call reused the list.
    EXPECT_EQ(questions, 1);

    const auto* names = cq_getSupportedPapersNames();
    EXPECT_EQ(cq_getSupportedPapersNames(), names);
    using Names = std::vector<std::string>;
    EXPECT_EQ(*names, (Names{"Letter", "A1", "A2", "A3", "A4", "A5", "B1", "B2", "B3", "B4", "B5"}));
    EXPECT_EQ(*localized, (Names{"Brief", "A1", "A2", "A3", "A4", "A5", "B1", "B2", "B3", "B4", "B5"}));
}
