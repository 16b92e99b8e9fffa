#pragma once

#include "chart/CqChartDataPath.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqRect.h"
#include "scene/CqObject.h"
#include "widgets/CqHintDelegate.h"

#include <functional>
#include <string>
#include <vector>

class CqStackedBarSegment;

/// The bar of one category: a segment for each of its values, side by side or one on the other.
///
/// Segments grow from the open value, between the smallest and the largest value of the value
/// axis, or share the whole length among them (100 % stacked). The data view that owns the bar
/// fills and places it; the bar places its segments.
class CQ_API CqStackedBar : public CqObject, public CqHintDelegate
{
public:
    CqStackedBar();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    /// Wherever something of the bar shows. Its rectangle may end before the last pixel.
    bool ptInRect(CqPoint point) override;
    /// Segments included, as the next one.
    void setHighlightable(bool highlightable) override;
    void setHighlighted(bool highlighted) override;

    /// The bar owns the segment.
    CqStackedBarSegment* addValue(double value);
    CqStackedBarSegment* addValue(double value, CqIndexPath dimensionPath, CqIndexPath valuePath,
                                  CqColor color, std::size_t valueIndex);
    /// Where segments stand side by side, the place of the next one stays free.
    void addGap() { m_gaps.push_back(m_segments.size()); }
    /// Deletes the segments.
    void clear();
    const std::vector<CqStackedBarSegment*>& getSegments() const { return m_segments; }
    /// Of segments and gaps.
    std::size_t obtainPlaceCount() const { return m_segments.size() + m_gaps.size(); }
    std::size_t obtainPlace(std::size_t segmentIndex) const;
    /// Where one of its segments stands, in the coordinates of the bar's parent.
    CqRect obtainRectInParent(CqStackedBarSegment& segment);
    /// Whether its values can be told as shares of it: one alone says nothing so.
    bool hasShares() const;
    /// The index of the one that fills most of the pixel; -1 for none.
    int findSegment(CqPoint point) const;
    /// The one under the pointer, or -1.
    int getHighlightedSegmentIndex() const { return m_highlightedSegmentIndex; }

    // What the segments are measured by. These mark layout.

    double getMaxValue() const { return m_maxValue; }
    void setMaxValue(double value);
    double getMinValue() const { return m_minValue; }
    void setMinValue(double value);
    bool getIsStacked() const { return m_isStacked; }
    void setIsStacked(bool isStacked);
    bool getIs100PercentStacked() const { return m_is100PercentStacked; }
    void setIs100PercentStacked(bool is100PercentStacked);
    /// The side from which the bar grows.
    CqPosition getPosition() const { return m_position; }
    void setPosition(CqPosition position);

    // These don't.

    double getOpenValue() const { return m_openValue; }
    void setOpenValue(double value) { m_openValue = value; }
    /// Segments as wide as this stand in the middle of the bar, where that is switched on.
    double getCustomSegmentWidth() const { return m_customSegmentWidth; }
    void setCustomSegmentWidth(double width) { m_customSegmentWidth = width; }
    bool getUseCustomSegmentWidth() const { return m_useCustomSegmentWidth; }
    void setUseCustomSegmentWidth(bool use) { m_useCustomSegmentWidth = use; }
    /// In the parent's coordinates, not rounded.
    CqDoubleRect getActualRect() const { return m_actualRect; }
    void setActualRect(CqDoubleRect rect) { m_actualRect = rect; }

    // What the bar stands for.

    double getTotalValue() const { return m_totalValue; }
    void setTotalValue(double value) { m_totalValue = value; }
    std::size_t getBarIndex() const { return m_barIndex; }
    void setBarIndex(std::size_t index) { m_barIndex = index; }
    CqIndexPath getDimensionPath() const { return m_dimensionPath; }
    void setDimensionPath(CqIndexPath path) { m_dimensionPath = std::move(path); }
    /// The category's text as the provider gives it.
    const char* getDimensionValuePtr() const { return m_dimensionValue.c_str(); }
    void setDimensionValue(std::string value) { m_dimensionValue = std::move(value); }

    // The tooltip. Most bars are never hovered, so its rows are made when first asked for.

    CqHintInfo& getHintInfo();
    std::vector<double>& getHintRowValues();
    /// Forgets the present tooltip. `fill` gets the bar with an empty one.
    void setHintSource(std::function<void(CqStackedBar&)> fill);

protected:
    /// The exact rectangle in the bar's own coordinates, within the padding.
    CqDoubleRect obtainActualContentRect();
    /// Both rectangles are in the bar's coordinates. Of the segment's, what leaves the content is cut
    /// off.
    virtual void placeSegment(CqStackedBarSegment& segment, CqDoubleRect rect, CqDoubleRect content);

    std::vector<CqStackedBarSegment*> m_segments; ///< children
    std::size_t m_barIndex = 0;
    CqIndexPath m_dimensionPath;
    double m_totalValue = 0.0;
    double m_maxValue = 100.0;
    double m_minValue = 0.0;
    double m_openValue = 0.0;
    double m_customSegmentWidth = 1.0;
    bool m_isStacked = false;
    bool m_is100PercentStacked = false;
    bool m_useCustomSegmentWidth = false;
    CqPosition m_position = CqPosition::Bottom;
    CqHintInfo m_hintInfo{true};
    std::vector<double> m_hintRowValues;
    int m_highlightedSegmentIndex = -1;
    CqDoubleRect m_actualRect;
    std::string m_dimensionValue;

private:
    static const CqFields<CqStackedBar>& fields();

    template<class T>
    void changeMeasure(T& measure, T value);
    void fillHint();

    std::function<void(CqStackedBar&)> m_hintSource;
    std::vector<std::size_t> m_gaps; ///< each before the segment with this index
};
