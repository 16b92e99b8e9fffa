#include "charts/pie/CqPieLabelPlacer.h"

#include <algorithm>
#include <numeric>
#include <ranges>

// Stacking hides labels by their order, which says nothing of what they name.

namespace
{

/// For smaller ones, the search for room isn't worth its time: in a pie of hundreds, it takes several times as long.
constexpr double largeSlice = 0.02 * 360.0; // degrees

} // namespace

/// What comes of it when only these labels take part.
struct CqPieLabelPlacer::Attempt
{
    Labels labels; ///< in their order
    Placement placement;
};

void CqPieLabelPlacer::arrange(Placement& placement) const
{
    const Placement initial = placement;
    Labels all(initial.labels.size());
    std::iota(all.begin(), all.end(), 0);
    Attempt best = arrangeOnly(std::move(all), initial);
    for (const bool isRight : {true, false})
        nameLargeSlices(obtainSide(isRight).clockwise(), initial, best);
    placement = std::move(best.placement);
}

CqPieLabelPlacer::Attempt CqPieLabelPlacer::arrangeOnly(Labels labels, const Placement& initial) const
{
    Setting setting = m_setting;
    setting.midDegrees.clear();
    setting.labelWidths.clear();
    Placement part;
    for (const std::size_t label : labels) {
        setting.midDegrees.push_back(m_setting.midDegrees[label]);
        setting.labelWidths.push_back(m_setting.labelWidths[label]);
        part.labels.push_back(initial.labels[label]);
        part.lines.push_back(initial.lines[label]);
    }
    CqPieLabelPlacer(std::move(setting)).arrangeSides(part);

    Placement whole = initial;
    for (LabelRect& label : whole.labels)
        label.visible = false;
    for (std::size_t i = 0; i < labels.size(); ++i) {
        whole.labels[labels[i]] = part.labels[i];
        whole.lines[labels[i]] = std::move(part.lines[i]);
    }
    return {std::move(labels), std::move(whole)};
}

/// While a large slice of the side has no label, the smallest one that has gives it up. Nothing changes where
/// that doesn't help.
void CqPieLabelPlacer::nameLargeSlices(const Labels& side, const Placement& initial, Attempt& best) const
{
    Labels hidden;
    Attempt last = best;
    while (const auto label = findSmallestInTheWay(side, last.placement)) {
        hidden.push_back(*label);
        for (const std::size_t other : side) // nor may one that is no larger take the place
            if (other == *label
                || (!last.placement.labels[other].visible
                    && m_setting.degrees[other] <= m_setting.degrees[*label]))
                std::erase(last.labels, other);
        last = arrangeOnly(std::move(last.labels), initial);
        const auto [gained, lost] = compare(last.placement, best.placement);
        if (gained >= largeSlice && gained > lost)
            best = last;
    }
    bringBack(hidden, initial, best);
}

/// Those that were in nobody's way.
void CqPieLabelPlacer::bringBack(const Labels& hidden, const Placement& initial, Attempt& best) const
{
    for (const std::size_t label : hidden | std::views::reverse) { // the largest first
        if (std::ranges::binary_search(best.labels, label))
            continue;
        Labels more = best.labels;
        more.insert(std::ranges::lower_bound(more, label), label);
        Attempt next = arrangeOnly(std::move(more), initial);
        const auto [gained, lost] = compare(next.placement, best.placement);
        if (gained > 0.0 && lost == 0.0)
            best = std::move(next);
    }
}

std::optional<std::size_t> CqPieLabelPlacer::findSmallestInTheWay(const Labels& side,
                                                                  const Placement& placement) const
{
    std::optional<std::size_t> smallest;
    double missing = 0.0;
    for (const std::size_t label : side) {
        const double degrees = m_setting.degrees[label];
        if (!placement.labels[label].visible)
            missing = std::max(missing, degrees);
        else if (!smallest || degrees < m_setting.degrees[*smallest])
            smallest = label;
    }
    const bool isInTheWay = smallest && missing >= largeSlice && m_setting.degrees[*smallest] < missing;
    return isInTheWay ? smallest : std::nullopt;
}

/// The sizes of the largest slices that have gained and lost their labels; 0: none has. On both sides: where
/// these meet, a label of one may hide that of the other.
std::pair<double, double> CqPieLabelPlacer::compare(const Placement& now, const Placement& before) const
{
    double gained = 0.0, lost = 0.0;
    for (std::size_t label = 0; label < now.labels.size(); ++label) {
        if (now.labels[label].visible == before.labels[label].visible)
            continue;
        double& largest = now.labels[label].visible ? gained : lost;
        largest = std::max(largest, m_setting.degrees[label]);
    }
    return {gained, lost};
}
