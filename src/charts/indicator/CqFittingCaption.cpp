/*
 * Joins a caption and a figure into one line and, where that is too wide, searches for the longest
 * beginning of the caption that leaves the figure its room.
 */
#include "charts/indicator/CqFittingCaption.h"

#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"

#include <algorithm>
#include <ranges>

namespace
{

/// The text's first bytes, without a letter that they would cut.
std::string shorten(const std::string& text, std::size_t length)
{
    // In UTF-8, bytes of the form 10xxxxxx continue a letter: a cut at 2 in "aé" would split the
    // é, so it moves back to 1.
    const auto isWithinLetter = [&](std::size_t i) { return (text[i] & 0xC0) == 0x80; };
    while (length > 0 && isWithinLetter(length))
        --length;
    return length > 0 ? text.substr(0, length) + "..." : std::string();
}

} // namespace

std::string cqFitCaption(const std::string& caption, const std::string& figure,
                         const CqTextProperty& property, int room)
{
    const auto fits = [&](const std::string& text) {
        return cqCeilToInt(cqSharedLayoutHelper().getTextSize(text, property).width) <= room;
    };
    if (fits(caption + figure))
        return caption + figure;
    if (!fits(figure))
        return {};
    const auto shortenTo = [&](std::size_t length) {
        const std::string start = shorten(caption, length);
        return start.empty() || figure.empty() ? start + figure : start + " " + figure;
    };
    const auto lengths = std::views::iota(std::size_t{0}, caption.size());
    const auto tooLong =
        std::ranges::partition_point(lengths, [&](std::size_t length) { return fits(shortenTo(length)); });
    // Can't wrap below 0: the caption isn't empty here, and length 0 gives the bare figure, which
    // fits.
    return shortenTo(static_cast<std::size_t>(tooLong - lengths.begin()) - 1);
}
