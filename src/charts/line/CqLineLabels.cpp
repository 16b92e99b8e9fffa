#include "charts/line/CqLineLabels.h"

#include "chart/CqChartLabel.h"
#include "charts/bar/CqBarChartDataView.h"
#include "charts/line/CqLineChartDataView.h"
#include "charts/line/CqLinePoint.h"
#include "charts/line/CqLineSegment.h"
#include "charts/line/CqLines.h"
#include "foundation/CqGeometry.h"

#include <algorithm>

namespace
{

constexpr int toleratedOverlap = 2; // pixels: digits are lower than their line

struct Label
{
    CqLabel* node;
    CqRect rect;          ///< in the chart's coordinates
    int category = 0;     ///< where that lies
    bool isWanted = true; ///< also without a highlight
    bool isHighlighted = false;
    bool isShown = true;
};

void addLabelsOfBars(CqObject& chart, CqBarChartDataView& view, std::vector<Label>& labels)
{
    for (CqChartLabel* const label : view.getLabels())
        labels.push_back({label, view.translateRectToParent(label->getRect(), &chart)});
}

void addLabelsOfLines(CqObject& chart, const CqLines& lines, std::vector<Label>& labels)
{
    for (std::size_t i = 0; i < lines.getNumberOfLineSegments(); ++i)
        for (CqLinePoint* const point : lines.getLineSegmentAtIndex(i)->getPoints()) {
            const bool isHighlighted = point->getHighlighted();
            if (!(point->getShowLabel() || isHighlighted) || !point->getVisible() || !point->getIsValid())
                continue;
            CqLabel* const label = point->getLabel();
            labels.push_back({label, point->translateRectToParent(label->getRect(), &chart),
                              point->getCenter().x, point->getShowLabel(), isHighlighted});
        }
}

/// Those that found a place.
class Places
{
public:
    bool take(CqRect rect)
    {
        if (cqIsEmptyRect(rect) || isTaken(rect))
            return false;
        m_taken.push_back(cqInsetRect(rect, toleratedOverlap, toleratedOverlap));
        return true;
    }
    /// Mostly one of the last ones is in the way.
    bool isTaken(CqRect rect) const
    {
        return std::any_of(m_taken.rbegin(), m_taken.rend(),
                           [rect](CqRect other) { return cqIntersectsRect(rect, other); });
    }

private:
    std::vector<CqRect> m_taken;
};

} // namespace

bool cqPlaceLineLabels(CqObject& chart, const std::vector<CqAxisChartDataView*>& views)
{
    std::vector<Label> labels;
    for (CqAxisChartDataView* const view : views)
        if (auto* const bars = dynamic_cast<CqBarChartDataView*>(view); bars && bars->getVisible())
            addLabelsOfBars(chart, *bars, labels);
    const auto ofBars = static_cast<std::ptrdiff_t>(labels.size());
    for (CqAxisChartDataView* const view : views)
        if (auto* const lines = dynamic_cast<CqLineChartDataView*>(view); lines && lines->getVisible())
            addLabelsOfLines(chart, *lines->getLines(), labels);
    std::stable_sort(labels.begin() + ofBars, labels.end(),
                     [](const Label& a, const Label& b) { return a.category < b.category; });

    Places places;
    for (std::ptrdiff_t i = 0; i < std::ssize(labels); ++i) {
        const bool hasPlace = labels[i].isWanted && places.take(labels[i].rect);
        labels[i].isShown = hasPlace || i < ofBars;
    }
    Places highlights;
    for (const bool isShown : {true, false}) // where highlighted ones meet, the one that shows anyway stays
        for (Label& label : labels)
            if (label.isHighlighted && label.isShown == isShown)
                label.isShown = highlights.take(label.rect);

    bool isChanged = false;
    for (const Label& label : labels) {
        const bool isShown = label.isShown && (label.isHighlighted || !highlights.isTaken(label.rect));
        if (label.node->getVisible() == isShown)
            continue;
        label.node->setVisible(isShown);
        label.node->invalidate();
        isChanged = true;
    }
    return isChanged;
}
