/*
 * Draws a page of axes that differ in direction, number of values, label rotation and scroll
 * offset. Each AxisSample joins an axis, its labels and its grid, and acts as delegate for the
 * first two: it supplies ticks and texts, and passes changes of length from one to the other. The
 * texts come from a function of the tick's number, so months, days and amounts share one class.
 */
#include "Gallery.h"

namespace
{

using Texts = std::function<std::string(int)>;

/// An axis with its grid lines and tick labels, the way a chart puts them together.
class AxisSample : public CqObject, CqAxisDelegate, CqAxisTickLabelViewDelegate
{
public:
    // `direction` has one part that is not 0: x for a level axis, y for an upright one, with the
    // sign giving the way it runs. The axis and the labels are given the addresses of `property`
    // and of this object, so a sample must stay where it was made.
    AxisSample(CqPoint direction, int count, Texts texts)
        : axis(*new CqAxis),
          labels(*new CqAxisTickLabelView),
          m_grid(*new CqXYAxisGridLayer),
          m_count(count),
          m_texts(std::move(texts))
    {
        property.setShowGridLine(true);
        axis.setDelegate(this);
        axis.setAxisProperty(&property);
        axis.setVectorNotation(direction.x, direction.y);
        axis.setColor({150, 150, 150});
        axis.setMaxValue(count);
        labels.setAxis(&axis);
        labels.setDelegate(this);
        labels.setPosition(direction.x != 0 ? CqPosition::Top : CqPosition::Right);
        labels.setTickLabelIntervalMode(CqAxisTickLabelIntervalMode::Auto);
        m_grid.setXAxis(&axis);
        m_grid.setXAxisTickLabelView(&labels);
        // The casts give the list a single element type, without which it can't be deduced.
        for (CqObject* part : {static_cast<CqObject*>(&axis), static_cast<CqObject*>(&labels),
                               static_cast<CqObject*>(&m_grid)})
            addChild(part);
        labels.reloadData();
    }

    // The grid gets a strip of 30 on one side of the axis, and the labels take the other side. In
    // a level sample 90 high, the grid runs from 0 to 30, the axis lies at 30 and the labels fill
    // 30 to 90.
    void customLayout() override
    {
        const CqRect all = getBoundingRect();
        const int lines = 30;
        if (axis.getVectorNotationX() != 0) {
            m_grid.setRect({0, 0, all.width, lines});
            axis.setRect({0, lines, all.width, 0});
            labels.setPadding({4, 4, 0, 0});
            labels.setRect({0, lines, all.width, all.height - lines});
        } else {
            // Here the labels decide where the axis stands. If they need 45, they fill 0 to 45 and
            // the grid goes from 45 to 75.
            const int x = labels.obtainLabelLength();
            m_grid.setRect({x, 0, lines, all.height});
            axis.setRect({x, 0, 0, all.height});
            labels.setPadding({0, 0, 4, 4});
            labels.setRect({0, 0, x, all.height});
        }
    }

    CqAxisProperty property;
    CqAxis& axis;
    CqAxisTickLabelView& labels;

private:
    int axisTickLabelViewObtainTickLabelCount(CqAxisTickLabelView*) override { return m_count; }
    // Ticks run from 1 to m_count, the same number that the axis has as its maximum.
    double axisTickLabelViewObtainTick(CqAxisTickLabelView*, int index) override { return index + 1; }
    void axisTickLabelViewObtainTickLabel(CqAxisTickLabelView*, double value, std::string& text) override
    {
        text = m_texts(static_cast<int>(value));
    }
    void axisTickLabelViewRequestExtraLengthAtTheEnd(CqAxisTickLabelView* view, double length) override
    {
        // The labels can need room past the end of the axis, which notes it under this view's key.
        axis.setExtraLength(view->getExtraLengthKey(), length);
    }
    // Another length changes the room between the ticks, so the labels are worked out again.
    void axisAxisLengthChanged(CqAxis*, double) override { labels.update(true); }

    CqXYAxisGridLayer& m_grid;
    int m_count;
    Texts m_texts;
};

// Starts over after December: 14 gives (14 - 1) % 12 = 1, February. `number` must be at least 1,
// since 0 would give the index -1. The ticks keep to that.
std::string month(int number)
{
    static const char* const months[] = {"January",   "February", "March",    "April",
                                         "May",       "June",     "July",     "August",
                                         "September", "October",  "November", "December"};
    return months[(number - 1) % 12];
}
std::string day(int number)
{
    return std::to_string(number);
}
std::string amount(int number)
{
    return std::to_string(number * 250);
}

} // namespace

void showAxes()
{
    Page page("axes", {1000, 640});
    // Keeps its own y from call to call, hence `mutable`. A level takes 104, so the sixth starts
    // at 530 and its sample ends at 638, just inside the page's 640.
    auto addLevel = [&page, y = 10](const char* caption, int count, const Texts& texts,
                                    int direction = 1) mutable -> AxisSample& {
        page.caption(caption, 20, y, 300);
        AxisSample& sample = page.add(new AxisSample({direction, 0}, count, texts), {30, y + 18, 560, 90});
        y += 104;
        return sample;
    };
    addLevel("level", 8, month);
    addLevel("at 45 degrees, as they don't fit", 14, month);
    addLevel("upright", 14, month).labels.setTickLabelRotationType(CqAxisTickLabelRotationType::Vertical);
    addLevel("thinned out", 90, day).labels.setTickLabelRotationType(CqAxisTickLabelRotationType::Horizontal);
    CqAxis& scrolled = addLevel("scrolled", 40, month).axis;
    // Forty values at 75 or more need about 3000, against a width of 560, so there is something to
    // scroll.
    scrolled.setMinValueSpacing(75.0);
    scrolled.setShiftHalfValueSpacing(true);
    scrolled.setOffset(330);
    addLevel("reversed", 8, month, -1);

    page.caption("upward", 660, 10);
    page.add(new AxisSample({0, 1}, 8, amount), {650, 34, 120, 260});
    page.caption("downward", 820, 10);
    page.add(new AxisSample({0, -1}, 8, month), {810, 34, 120, 260});
    page.caption("upward, thinned out", 660, 320);
    page.add(new AxisSample({0, 1}, 60, amount), {650, 344, 120, 260});
    page.caption("downward, scrolled", 820, 320);
    AxisSample& last = page.add(new AxisSample({0, -1}, 60, month), {810, 344, 120, 260});
    // Sixty values at 30 or more need about 1800 in a height of 260.
    last.axis.setMinValueSpacing(30.0);
    last.axis.setShiftHalfValueSpacing(true);
    last.axis.setOffset(100);
    page.save();
}
