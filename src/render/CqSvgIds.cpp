/*
 * Renames the ids of an SVG text and the references to them, in two passes over the same list of
 * mentions. The first pass makes a checksum of the text with each id replaced by its number, the
 * second writes the text with that checksum as a prefix of the numbers. The old names never enter
 * the sum, so drawings that differ only in them give the same result, and the same input always
 * gives the same ids.
 */
#include "render/CqSvgIds.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdio>
#include <unordered_map>
#include <vector>

namespace
{

/// An id or a reference to one, without what stands around it.
struct Mention
{
    std::size_t start;
    std::size_t end;
    std::string name; ///< new: a number, in the order in which the ids are first mentioned
};

std::vector<Mention> findMentions(std::string_view svg)
{
    // The space keeps attributes out whose names merely end in "id".
    constexpr std::array<std::string_view, 3> openings{" id=\"", "href=\"#", "url(#"};
    std::array<std::size_t, openings.size()> next;
    std::ranges::transform(openings, next.begin(), [svg](auto opening) { return svg.find(opening); });

    std::vector<Mention> mentions;
    std::unordered_map<std::string_view, std::string> names;
    for (;;) {
        // `next` holds the coming place of each opening, so taking the smallest gives the mentions
        // in the order of the text, as `forParts` needs them.
        const std::size_t first = std::ranges::min_element(next) - next.begin();
        if (next[first] == svg.npos)
            return mentions;
        const std::size_t start = next[first] + openings[first].size();
        const std::size_t end = std::min(svg.find_first_of("\")", start), svg.size());
        const auto [name, isNew] = names.try_emplace(svg.substr(start, end - start));
        // The new entry is counted already, so the first id becomes "1". A later mention of it
        // finds the same number, which keeps references intact.
        if (isNew)
            name->second = std::to_string(names.size());
        mentions.push_back({start, end, name->second});
        next[first] = svg.find(openings[first], end);
    }
}

/// FNV-1a.
class Checksum
{
public:
    void add(std::string_view text)
    {
        for (const unsigned char byte : text)
            m_sum = (m_sum ^ byte) * 16777619u;
    }
    /// Begins with a letter, as ids do.
    std::string toPrefix() const
    {
        char text[sizeof "c01234567-"];
        std::snprintf(text, sizeof text, "c%08x-", static_cast<unsigned int>(m_sum));
        return text;
    }

private:
    std::uint32_t m_sum = 2166136261u;
};

/// Calls `take` with all that stands between the mentions, each time with the one that follows.
template<class Take>
void forParts(std::string_view svg, const std::vector<Mention>& mentions, Take take)
{
    std::size_t position = 0;
    for (const Mention& mention : mentions) {
        take(svg.substr(position, mention.start - position), mention.name);
        position = mention.end;
    }
    // The rest has no mention behind it. An empty name tells that, as a number is never empty.
    take(svg.substr(position), std::string());
}

} // namespace

std::string cqGiveSvgItsOwnIds(std::string_view svg)
{
    const std::vector<Mention> mentions = findMentions(svg);
    Checksum sum;
    forParts(svg, mentions, [&sum](std::string_view text, const std::string& name) {
        sum.add(text);
        sum.add(name);
    });
    const std::string prefix = sum.toPrefix();
    std::string result;
    result.reserve(svg.size() + mentions.size() * prefix.size());
    forParts(svg, mentions, [&](std::string_view text, const std::string& name) {
        result += text;
        if (!name.empty())
            result.append(prefix).append(name);
    });
    return result;
}
