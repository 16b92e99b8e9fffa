#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/indicator/CqGaugeChartDataUser.h"
#include "charts/indicator/CqIndicatorColors.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqTextProperty.h"
#include "properties/CqPropertyAccessor.h"
#include "widgets/CqHintDelegate.h"

#include <string>
#include <vector>

class CqLabel;

/// A value on a half ring that runs from a minimum at the left to a maximum at the right,
/// with a needle or filled up to the value. The ring has up to eight partitions, each in
/// its colour, with labels at their ends. A tooltip lists the numbers.
///
/// It takes a `CqGaugeChartDataProvider`. The setters only store: call
/// `setRequireToVerifyLayout(true)` afterwards, or not even a new colour shows.
///
/// In a small chart the value shrinks; the other fonts keep their sizes, and a number that has no
/// room isn't shown. Those of the ends give way to the value, and so does its percentage. Where the value is
/// missing, "--" stands in its place, and the ring has no needle. Nor has it one where the ends make no scale, unless
/// the value is the minimum.
///
/// Above a live value, the ring keeps its place as long as no text is longer than those of the ends would be. With
/// decimals that come and go, it may jump: set their number.
///
/// Its code stands in CqGaugeChart.cpp (settings and data), CqGaugeChartPartitions.cpp,
/// CqGaugeChartLayout.cpp and CqGaugeChartPainting.cpp (with the tooltip).
class CQ_API CqGaugeChart : public CqChart,
                            public CqGaugeChartDataUser,
                            public CqPropertyAccessor,
                            public CqHintDelegate,
                            public CqChartDataAction
{
public:
    CqGaugeChart();
    ~CqGaugeChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;
    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    void _customLayout(CqRect rect) override;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

public:
    void customReloadData() override;

    // The value. As a percentage, it is its place on the scale: 0 % at the minimum, 100 % at the maximum,
    // and less or more beyond them, where needle and filling stop.

    CqGaugeChartLabelDisplay getMainDisplay() const { return m_mainDisplay; }
    void setMainDisplay(CqGaugeChartLabelDisplay display) { m_mainDisplay = display; }
    CqColor getFontColor() const { return m_fontColor; }
    void setFontColor(CqColor color) { m_fontColor = color; }
    std::string getFontName() const { return m_fontName; }
    void setFontName(std::string name) { m_fontName = std::move(name); }
    /// Below a needle, a large value takes the ring's room.
    int getFontSize() const { return m_fontSize; }
    void setFontSize(int size) { m_fontSize = size; }
    /// Of all numbers.
    CqChartDataFormat* getDataFormat() const { return m_dataFormat; }
    /// Takes ownership; the former format is the caller's. Null changes nothing.
    void setDataFormat(CqChartDataFormat* format) { m_dataFormat.set(format); }

    // The target.

    CqGaugeChartLabelDisplay getTargetDisplay() const { return m_targetDisplay; }
    void setTargetDisplay(CqGaugeChartLabelDisplay display) { m_targetDisplay = display; }
    /// Stands before the target. Ends in an ellipsis where it is too long.
    std::string getTargetCaption() const { return m_targetCaption; }
    void setTargetCaption(std::string caption) { m_targetCaption = std::move(caption); }
    std::string getTargetFontName() const { return m_targetFontName; }
    void setTargetFontName(std::string name) { m_targetFontName = std::move(name); }
    CqColor getTargetFontColor() const { return m_targetFontColor; }
    void setTargetFontColor(CqColor color) { m_targetFontColor = color; }
    int getTargetFontSize() const { return m_targetFontSize; }
    void setTargetFontSize(int size) { m_targetFontSize = size; }

    // The ends of the scale.

    CqGaugeChartLabelDisplay getMaxMinDisplay() const { return m_maxMinDisplay; }
    void setMaxMinDisplay(CqGaugeChartLabelDisplay display) { m_maxMinDisplay = display; }
    std::string getMaxMinFontName() const { return m_maxMinFontName; }
    void setMaxMinFontName(std::string name) { m_maxMinFontName = std::move(name); }
    CqColor getMaxMinFontColor() const { return m_maxMinFontColor; }
    void setMaxMinFontColor(CqColor color) { m_maxMinFontColor = color; }
    int getMaxMinFontSize() const { return m_maxMinFontSize; }
    void setMaxMinFontSize(int size) { m_maxMinFontSize = size; }

    // Numbers in place of the provider's, as far as they are switched on.

    bool getCustomTargetValue() const { return m_customTargetValue; }
    void setCustomTargetValue(bool custom) { m_customTargetValue = custom; }
    double getTargetValueCache() const { return m_targetValueCache; }
    void setTargetValueCache(double value) { m_targetValueCache = value; }
    bool getCustomMaxValue() const { return m_customMaxValue; }
    void setCustomMaxValue(bool custom) { m_customMaxValue = custom; }
    double getMaxValueCache() const { return m_maxValueCache; }
    void setMaxValueCache(double value) { m_maxValueCache = value; }
    bool getCustomMinValue() const { return m_customMinValue; }
    void setCustomMinValue(bool custom) { m_customMinValue = custom; }
    double getMinValueCache() const { return m_minValueCache; }
    void setMinValueCache(double value) { m_minValueCache = value; }

    // The ring.

    /// Without the pointer, the ring is filled up to the value.
    bool getShowPointer() const { return m_showPointer; }
    void setShowPointer(bool show) { m_showPointer = show; }
    CqColor getPointerColor() const { return m_pointerColor; }
    void setPointerColor(CqColor color) { m_pointerColor = color; }
    CqColor getPipeBackgroundColor() const { return m_pipeBackgroundColor; }
    void setPipeBackgroundColor(CqColor color) { m_pipeBackgroundColor = color; }
    /// Of the target's mark.
    CqColor getPipeTargetColor() const { return m_pipeTargetColor; }
    void setPipeTargetColor(CqColor color) { m_pipeTargetColor = color; }
    /// The ring's thickness, as a part of its outer radius.
    double getPipeWithPercentage() const { return m_pipeWithPercentage; }
    void setPipeWithPercentage(double percentage) { m_pipeWithPercentage = percentage; }

    // Partitions. There are from 1 to 8, whatever number is set.

    long long getPipePartition() const { return m_pipePartition; }
    void setPipePartition(long long count) { m_pipePartition = count; }
    CqGaugeChartPartitionStyle getPartitionStyle() const { return m_partitionStyle; }
    void setPartitionStyle(CqGaugeChartPartitionStyle style) { m_partitionStyle = style; }

    // Those that are evenly distributed take their colours from these three.

    CqColor getPipeValueMaxColor() const { return m_pipeValueMaxColor; }
    void setPipeValueMaxColor(CqColor color) { m_pipeValueMaxColor = color; }
    CqColor getPipeValueMiddleColor() const { return m_pipeValueMiddleColor; }
    void setPipeValueMiddleColor(CqColor color) { m_pipeValueMiddleColor = color; }
    CqColor getPipeValueMinColor() const { return m_pipeValueMinColor; }
    void setPipeValueMinColor(CqColor color) { m_pipeValueMinColor = color; }

    // Custom ones each have a start, in percent of the scale, and a colour. There are always
    // eight of both. Where none of them was ever set, the evenly distributed ones show.

    std::vector<double> getCustomPartititonSegment() const { return m_customParititonSegment; }
    std::vector<CqColor> getCustomPartititonColor() const { return m_customPartitionColor; }
    /// Changes the first ones, as many as both lists have.
    void setCustomPartitionColor(std::vector<double> starts, std::vector<CqColor> colors);
    /// Whether they have started from the evenly distributed ones. A text that brings the
    /// custom style sees to it.
    bool getInitPartition() const { return m_initPartition; }
    void setInitPartition(bool init) { m_initPartition = init; }

    // Labels at the ends of the partitions. In a small chart they say less, or nothing.

    CqGaugeChartLabelDisplay getPartitionLabelDisplay() const { return m_partitionLabelDisplay; }
    void setPartitionLabelDisplay(CqGaugeChartLabelDisplay display) { m_partitionLabelDisplay = display; }
    CqColor getPartitionLabelFontColor() const { return m_partitionLabelFontColor; }
    void setPartitionLabelFontColor(CqColor color) { m_partitionLabelFontColor = color; }
    std::string getPartitionLabelFontName() const { return m_partitionLabelFontName; }
    void setPartitionLabelFontName(std::string name) { m_partitionLabelFontName = std::move(name); }
    int getPartitionLabelFontSize() const { return m_partitionLabelFontSize; }
    void setPartitionLabelFontSize(int size) { m_partitionLabelFontSize = size; }

private:
    struct Sizes;
    static constexpr std::size_t mostPartitions = 8;
    static constexpr double defaultPartitionStart = 0.0;
    static constexpr CqColor defaultPartitionColor{24, 200, 140, 1.0};

    static const CqFields<CqGaugeChart>& fields();
    bool hasMatchingPartitions();

    // Data.

    double obtainTargetValueData() const;
    double obtainMaxValueData() const;
    double obtainMinValueData() const;
    void initParam();

    // Partitions. Number i starts at boundary i.

    int obtainPipePartition() const;
    double obtainPartitionLabelPercentage(int boundary) const;
    double obtainEvenPercentage(int boundary) const;
    /// Where partition i ends: from 0 at the left end of the ring to 180 at the right one.
    double obtainPartitionAngle(int partition) const;
    CqColor _obtainPipePartitionColor(int partition) const;
    CqColor _obtainPipePartitionColor_EventDistributed(int count, int partition) const;
    // Whether somebody has set any.
    bool hasCustomStarts() const;
    bool hasCustomColors() const;
    void _initCustomPartition();

    // Layout.

    void styleLabels();
    void fillLabels(int room);
    void fillHint();
    std::string obtainLabelDisplayString(double value, double ratio, CqGaugeChartLabelDisplay display) const;
    Sizes measureLabels() const;
    CqDoubleSize measurePartitionLabels(CqGaugeChartLabelDisplay display) const;
    std::string obtainMainText(CqGaugeChartLabelDisplay display) const;
    std::vector<std::string> obtainEndTexts(CqGaugeChartLabelDisplay display) const;
    Sizes fitMainLabel(CqRect rect);
    bool fitMainLabel(CqRect rect, Sizes& sizes);
    bool hasRoomForMainLabel(CqRect rect, const Sizes& sizes) const;
    void placeRing(CqRect rect, const Sizes& sizes);
    CqRect obtainPipeRect(CqRect rect, const Sizes& sizes, int radius) const;
    int obtainRoomBelowPipe(const Sizes& sizes, int length, int hubGap) const;
    int obtainPipeRadius(CqGaugeChartLabelDisplay display, CqRect rect, const Sizes& sizes) const;
    void placeLabels(CqRect rect, const Sizes& sizes);
    CqRect obtainMainLabelRect(CqRect rect, const Sizes& sizes) const;
    std::vector<CqRect> obtainMaxMinTextRects(const Sizes& sizes) const;
    void placeMaxMinLabels(const Sizes& sizes);
    CqRect obtainTargetLabelRect(CqPoint center, CqRect rect, CqDoubleSize text, int radius) const;
    void fillPartitionLabels();
    void placePartitionLabels();
    CqRect obtainPartitionLabelRect(const CqLabel& label, double angle) const;
    std::string obtainPartitionLabelString(int boundary) const;
    int leaveRoomForTarget(int radius, CqRect rect, const Sizes& sizes) const;
    int obtainPartitionLabelReach(int radius) const;
    CqPoint obtainPipeCenter() const;

    // Painting.

    void paintPartitions(CqPainter& painter) const;
    void paintTarget(CqPainter& painter) const;
    void paintPointer(CqPainter& painter) const;
    int obtainInnerRadius() const;
    double obtainValueAngle() const;

    bool isOverPipe(CqPoint point) const;

    /// The value's place on the scale, below 0 or above 1 beyond its ends; `-cqMissingNumber`: none.
    double m_valueRatio = 0.0;
    double m_targetRatio = 0.0; ///< the same of the target, but never beyond
    bool m_isEmpty = true;      ///< there is neither a value nor a scale that waits for one
    CqRect m_pipeRect;          ///< around the half ring
    CqTextProperty m_partitionLabelTextProperty;
    CqChartLabel* m_mainLabel; ///< a child, like the others
    CqChartLabel* m_maxLabel;
    CqChartLabel* m_minLabel;
    CqChartLabel* m_targetLabel;
    std::vector<CqChartLabel*> m_partitionLabelsPool; ///< one for each boundary that ever had one
    CqHintInfo m_hintInfo{true};
    bool m_showPointer = true;
    CqGaugeChartLabelDisplay m_mainDisplay = CqGaugeChartLabelDisplay::Actual;
    CqColor m_fontColor = cqFigureColor;
    std::string m_fontName;
    int m_fontSize = 50;
    CqGaugeChartLabelDisplay m_targetDisplay = CqGaugeChartLabelDisplay::Actual;
    std::string m_targetFontName;
    CqColor m_targetFontColor = cqCaptionColor;
    int m_targetFontSize = 21;
    std::string m_targetCaption;
    CqGaugeChartLabelDisplay m_maxMinDisplay = CqGaugeChartLabelDisplay::Actual;
    CqColor m_maxMinFontColor = cqCaptionColor;
    std::string m_maxMinFontName;
    int m_maxMinFontSize = 18;
    bool m_customTargetValue = false;
    double m_targetValueCache = 50.0;
    bool m_customMaxValue = false;
    double m_maxValueCache = 100.0;
    bool m_customMinValue = false;
    double m_minValueCache = 0.0;
    CqChartFormatMember m_dataFormat;
    long long m_pipePartition = 1;
    CqColor m_pipeBackgroundColor = cqTrackColor;
    CqColor m_pipeTargetColor{135, 135, 135, 1.0};
    CqColor m_pointerColor{131, 131, 131, 1.0};
    CqGaugeChartPartitionStyle m_partitionStyle = CqGaugeChartPartitionStyle::EvenlyDistributed;
    CqColor m_pipeValueMaxColor{255, 110, 110, 1.0};
    CqColor m_pipeValueMiddleColor{252, 209, 84, 1.0};
    CqColor m_pipeValueMinColor{24, 200, 140, 1.0};
    bool m_initPartition = false;
    std::vector<double> m_customParititonSegment = std::vector(mostPartitions, defaultPartitionStart);
    std::vector<CqColor> m_customPartitionColor = std::vector(mostPartitions, defaultPartitionColor);
    CqGaugeChartLabelDisplay m_partitionLabelDisplay = CqGaugeChartLabelDisplay::None;
    CqGaugeChartLabelDisplay m_effectivePartitionLabelDisplay = CqGaugeChartLabelDisplay::None;
    CqColor m_partitionLabelFontColor = cqCaptionColor;
    std::string m_partitionLabelFontName;
    int m_partitionLabelFontSize = 18;
    double m_pipeWithPercentage = 0.28;

    // In the tooltip, in the host's language.
    std::string m_valueWord;
    std::string m_targetWord;
    std::string m_minimumWord;
    std::string m_maximumWord;
};
