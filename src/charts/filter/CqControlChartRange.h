#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqRect.h"
#include "widgets/CqChartSliderThumb.h"

#include <string>
#include <utility>
#include <vector>

class CqChartLabel;
class CqChartSlider;
class CqControlChart;
class CqEvent;
class CqJsonObject;
class CqObject;
class CqParts;
template<class T>
class CqFields;

/// The range that a filter lets through: a slider with two thumbs, and above each of them a label
/// with its value.
///
/// It is no node. Slider and labels are children of the chart, whose data and settings it uses.
class CqControlChartRange
{
public:
    /// Adds the labels and the slider to the chart.
    CqControlChartRange(CqControlChart& chart, CqParts& parts);

    CqObject* getSlider() const;

    // Text.

    void serialize(CqJsonObject& writer) const;
    bool deserialize(CqJsonObject& reader);

    // Settings.

    CqColor getLineColor() const { return m_lineColor; }
    void setLineColor(CqColor color);
    bool getHasOwnEnds() const { return m_hasOwnEnds; }
    /// Whether the slider has ends of its own in place of those of the data. Both thumbs go to the ends.
    void setHasOwnEnds(bool hasOwnEnds);

    // What is chosen.

    /// With the entries that the labels name, also where these are a trace beyond the thumbs.
    std::pair<double, double> obtainChosen() const;
    /// Whether there is nothing to choose from.
    bool isEmpty() const;
    /// The data are others.
    void reload();
    /// As a user has typed them. False, and no change, where they are no range.
    bool takeInput(const std::vector<std::string>& values);

    // Looks.

    /// Of the slider and the labels above it.
    int obtainHeight() const;
    void place(CqRect rect);
    void reloadLabels();
    void layoutLabels();

private:
    using Thumb = CqChartSliderThumbType;
    struct Numbers;

    static const CqFields<CqControlChartRange>& fields();

    CqChartLabel* createLabel(int focusIndex);
    void setOwnEnds(double min, double max);
    void choose(double min, double max);

    void applyEnds();
    bool hasEnds() const;
    void takeOverThumbs();
    bool moveThumbs(double min, double max, bool bringToFront);
    void thumbMoved(Thumb thumb, double value);
    double adjust(double value);
    int countDecimals() const;

    std::string formatNumber(double value) const;
    double obtainLabelStep() const;
    std::string obtainText(double value);
    static void setText(CqChartLabel& label, const std::string& text);
    static bool fitLabels(const std::vector<CqChartLabel*>& labels, int room);
    CqRect obtainLabelPlace(Thumb type);

    std::string obtainInputText(double value);
    void requestInput(const CqEvent& event, int focusIndex);
    bool readInput(const std::string& text, Thumb thumb, double& value);

    CqControlChart& m_chart; ///< which owns this
    CqChartLabel* m_minLabel;
    CqChartLabel* m_maxLabel;
    CqChartSlider* m_slider;
    CqColor m_lineColor{211, 211, 211, 1.0};
    bool m_hasOwnEnds = false;
    double m_ownMin = 0.0;
    double m_ownMax = 100.0;
    double m_min = 0.0; ///< the chosen range
    double m_max = 0.0;
};
