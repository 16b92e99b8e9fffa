/*
 * Joins an axis with a view of its tick labels and plays the chart for both, as the delegate of
 * each. The view asks it for the number of ticks, their values and their texts; the room the view
 * requests goes to the axis, and changes of the axis go back to the view. Tests read the outcome
 * through shown().
 */
#pragma once

#include "chart/CqChartLabel.h"
#include "charts/axis/CqAxis.h"
#include "charts/axis/CqAxisDelegate.h"
#include "charts/axis/CqAxisTickLabelView.h"
#include "charts/axis/CqAxisTickLabelViewDelegate.h"

#include <functional>
#include <string>

/// An axis with tick labels below it or to its left, as a chart would have them: its ticks
/// are 1 to `count`, or begin at another number.
class LabelledAxis : public CqObject, public CqAxisTickLabelViewDelegate, public CqAxisDelegate
{
public:
    using Text = std::function<std::string(double)>;

    // Both parts become children before they are set up. The axis has no thickness and lies on the
    // edge where the labels begin: the upper one if horizontal, the right one if vertical.
    // reloadData() comes last, as it needs the axis, the delegate and the rect.
    LabelledAxis(CqRect labels, int count, Text text, int x = 1, int y = 0)
        : axis(*new CqAxis), view(*new CqAxisTickLabelView), m_count(count), m_text(std::move(text))
    {
        addChild(&axis);
        addChild(&view);
        axis.setDelegate(this);
        axis.setVectorNotation(x, y);
        axis.setMaxValue(count);
        axis.setRect(x != 0 ? CqRect(labels.x, labels.y, labels.width, 0)
                            : CqRect(labels.x + labels.width, labels.y, 0, labels.height));
        view.setAxis(&axis);
        view.setDelegate(this);
        view.setPosition(x != 0 ? CqPosition::Top : CqPosition::Right);
        view.setTickLabelIntervalMode(CqAxisTickLabelIntervalMode::Auto);
        view.setRect(labels);
        view.reloadData();
    }

    /// The texts that show, with a space between.
    std::string shown()
    {
        layout();
        std::string texts;
        // Hidden labels remain children of the view and are skipped here. The cast relies on the
        // view having no children but labels.
        for (CqObject* child : view.getChildren())
            if (child->getVisible())
                texts += (texts.empty() ? "" : " ") + static_cast<CqChartLabel*>(child)->getText();
        return texts;
    }

    int axisTickLabelViewObtainTickLabelCount(CqAxisTickLabelView*) override { return m_count; }
    // Index 0 is tick 1 by default; with `first` at 0 the ticks would be 0 to count - 1.
    double axisTickLabelViewObtainTick(CqAxisTickLabelView*, int index) override { return index + first; }
    void axisTickLabelViewObtainTickLabel(CqAxisTickLabelView*, double value, std::string& text) override
    {
        ++askedTexts;
        text = m_text(value);
    }
    void axisTickLabelViewRequestExtraLengthAtTheEnd(CqAxisTickLabelView*, double length) override
    {
        // Kept under the view's own key, apart from extra lengths that others may have set.
        axis.setExtraLength(view.getExtraLengthKey(), length);
    }
    void axisAxisLengthChanged(CqAxis*, double) override { view.update(true); }
    void axisVisibleValuesChanged(CqAxis*) override { view.setRequireToVerifyLayout(true); }

    CqAxis& axis;
    CqAxisTickLabelView& view;
    // Counts the requests for texts, so a test can tell how many labels a layout has asked for.
    int askedTexts = 0;
    int first = 1;

private:
    int m_count;
    Text m_text;
};
