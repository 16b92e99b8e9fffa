#pragma once

#include "scene/CqObject.h"

#include <limits>
#include <string>
#include <vector>

class CqRectangle;

/// One bar of coloured segments, whose lengths are the shares of their values.
///
/// With a range and a single value, it shows that value within the range instead: from 0,
/// or from the end nearest to 0, in the node's colour. White counts as none: the first of the
/// default colours takes its place.
///
/// The data come from the host alone: a text neither holds nor changes them.
class CQ_API CqHorizontalBar : public CqObject
{
public:
    CqHorizontalBar();

    std::string customSerializeTypeID() override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // These reach the segments, too.

    void setHighlightable(bool highlightable) override;
    void setHighlighted(bool highlighted) override;
    void setSelectable(bool selectable) override;
    void setSelected(bool selected) override;

    // Data.

    /// Only kept, for whoever explains the segments.
    void addLabel(const std::string& label) { m_labels.push_back(label); }
    const std::vector<std::string>& getLabels() const { return m_labels; }
    /// The new segment, a `CqRectangle` that stays the bar's. Values of 0 and less have no length.
    CqObject* addValue(double value);
    const std::vector<double>& getValues() const { return m_values; }

    /// For the segments in turn, over and over. Without any they keep their own.
    std::vector<CqColor>& getColorSeries() { return m_colorSeries; }
    void setColorSeries(std::vector<CqColor> colors) { m_colorSeries = std::move(colors); }
    /// The same for segments that have no colour: those that are white. Charts hand over theirs.
    void setDefaultColorSeries(std::vector<CqColor> colors) { m_defaultColorSeries = std::move(colors); }
    /// Without highlight and selection.
    CqColor obtainSegmentColor(std::size_t index) const;

    /// Children. While there are not as many as values, the bar shows nothing.
    std::vector<CqRectangle*>& getSegmentedRects() { return m_segmentedRects; }
    void setSegmentedRects(std::vector<CqRectangle*> segments) { m_segmentedRects = std::move(segments); }

    // The range. Layout widens it to hold the value. There is none while one end is no number.

    double getMinValue() const { return m_minValue; }
    void setMinValue(double value) { m_minValue = value; }
    double getMaxValue() const { return m_maxValue; }
    void setMaxValue(double value) { m_maxValue = value; }

    void resetSelection();
    /// Leaves the other segments as they are. An index beyond them changes nothing.
    void setSelection(unsigned int index);

private:
    bool isShown() const { return m_values.size() == m_segmentedRects.size(); }
    bool isInRange() const;
    bool hasOwnColor(std::size_t index) const;
    void colorSegments();
    void layoutSegments();
    void layoutInRange();

    std::vector<std::string> m_labels;
    std::vector<double> m_values;
    std::vector<CqColor> m_colorSeries;
    std::vector<CqRectangle*> m_segmentedRects; ///< one for each value
    double m_minValue = std::numeric_limits<double>::quiet_NaN();
    double m_maxValue = std::numeric_limits<double>::quiet_NaN();
    std::vector<CqColor> m_defaultColorSeries;
    std::vector<CqColor> m_givenColors; ///< what layout has coloured: another colour is the host's
};
