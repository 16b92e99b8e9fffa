#pragma once

#include "foundation/CqEnums.h"
#include "foundation/CqSize.h"
#include "foundation/CqTextProperty.h"
#include "scene/CqObject.h"

#include <limits>
#include <string>
#include <vector>

class CqLabel;

/// An axis with a label at each of its values. It stands on one side of the plot, around
/// which it is laid out: the labels take a band of the node, and the rest is the plot.
///
/// Level labels that would overlap turn by 45 degrees, all of them. The setters store, and
/// mark no layout.
class CQ_API CqTimestampChartAxis : public CqObject
{
public:
    CqTimestampChartAxis();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    // Both answer for the plot and all labels, as of the last layout.
    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Labels and values belong together by their places in both lists.

    /// The axis owns the label.
    CqLabel* addLabel(const std::string& text);
    void addValue(double value) { m_values.push_back(value); }
    void clearValuesAndLabels();
    std::size_t getLabelsSize() const { return m_labels.size(); }
    std::size_t getValuesSize() const { return m_values.size(); }
    /// Empty, or 0.0, when there is none.
    std::string getLabel(std::size_t index) const;
    double getValue(std::size_t index) const;

    // Room for the labels, across the axis.

    /// What they need now, or the custom length.
    int obtainLabelLength();
    /// The same as of the last layout or update.
    int getLabelLength() const { return m_labelLength; }
    /// What they need on an axis of that length; -1: on this one.
    int calcMaxLabelLengthWithAxisLength(int axisLength);
    /// The same with so many pixels for a value of 1; -1: as of the last layout or update.
    int calcMaxLabelLengthWithValueSpacing(double spacing);
    /// 0 or more: the labels get just that.
    int getCustomLabelLength() const { return m_customLabelLength; }
    void setCustomLabelLength(int length) { m_customLabelLength = length; }
    /// 0 or more: they get no more than that. Longer ones end in an ellipsis, and hide where
    /// nothing would be left to read. For whoever lays out the axis: texts don't keep it.
    void setMaxLabelLength(int length) { m_maxLabelLength = length; }
    /// Between the axis and its labels.
    int getLabelOffsetFromAxis() const { return m_labelOffsetFromAxis; }
    void setLabelOffsetFromAxis(int offset) { m_labelOffsetFromAxis = offset; }

    // The scale.

    /// Where a value stands, as of the last layout or update; -1 without a scale.
    int obtainValueCoordinate(double value);
    /// Measures labels, range and scale anew.
    void update();
    /// The ends. Not-a-number, as at first: those of the values.
    double getMaxValue() const { return m_maxValue; }
    void setMaxValue(double value) { change(m_maxValue, value); }
    double getMinValue() const { return m_minValue; }
    void setMinValue(double value) { change(m_minValue, value); }
    /// Above 0: so many pixels for a value of 1, however long the axis is.
    double getValueSpacing() const { return m_valueSpacing; }
    void setValueSpacing(double spacing) { change(m_valueSpacing, spacing); }
    /// Stretches the places of labels, but not those of grid lines.
    double getValueScale() const { return m_valueScale; }
    void setValueScale(double scale) { change(m_valueScale, scale); }
    /// Pixels by which all stands further along the axis.
    int getOffset() const { return m_offset; }
    void setOffset(int offset) { m_offset = offset; }

    // Place and looks.

    CqPosition getPosition() const { return m_position; }
    void setPosition(CqPosition position) { m_position = position; }
    bool getShowAxis() const { return m_showAxis; }
    void setShowAxis(bool show) { m_showAxis = show; }
    /// Shows axis and labels there, in this node's coordinates, in place of the plot's edge.
    void setCoordinateToShowAxis(int coordinate);
    void resetCoordinateToShowAxis() { m_showAxisAtCoordinate = false; }
    bool getShowGridLine() const { return m_showGridLine; }
    void setShowGridLine(bool show) { m_showGridLine = show; }
    /// Keeps labels between the ends of the axis; longer ones end in an ellipsis.
    bool getDrawLabelInBound() const { return m_showLabelInBound; }
    void setDrawLabelInBound(bool inBound) { m_showLabelInBound = inBound; }
    /// Each layout sets the font's rotation and the alignment.
    CqTextProperty& getTextProperty() { return m_labelTextProperty; }
    void setTextProperty(const CqTextProperty& property) { m_labelTextProperty = property; }
    /// Of the labels, until the host sets another one. Where it could hardly be read, it is painted darker or
    /// lighter.
    void setDefaultLabelColor(CqColor color) { m_labelTextProperty.color = m_defaultLabelColor = color; }
    /// What the labels lie on; transparent where there is nothing but the page. For whoever lays out the axis.
    void setLabelGround(CqColor ground) { m_labelGround = ground; }

protected:
    /// The plot.
    CqRect getContentRectWithoutLabel();

private:
    static const CqFields<CqTimestampChartAxis>& fields();
    static void change(double& member, double value);

    bool isHorizontal() const;
    bool isVertical() const;
    int obtainLength();

    void updateRange();
    double obtainSpacing(double length) const;
    int obtainDistance(double value, double scale) const;

    int limitLabelLength(int length) const;
    double obtainLineHeight() const;
    CqSize fitLabel(CqSize size, CqRect plot) const;
    std::vector<CqDoubleSize> measureLabels(double degree) const;
    int keepInBound(int start, int width, int length) const;
    bool doLabelsOverlap(const std::vector<CqDoubleSize>& sizes, double spacing, int length) const;
    int calcLabelLength(double spacing, int length) const;
    void placeLabel(std::size_t index, CqDoubleSize size, CqRect plot);
    void hideCoveredLabels();
    CqRect obtainLabelPlace(double value, CqSize size, CqRect plot) const;
    void paintLabelGrounds(CqPainter& painter);
    void paintAxis(CqPainter& painter, CqDoubleRect plot) const;
    void paintGridLines(CqPainter& painter, CqDoubleRect plot) const;

    CqPosition m_position = CqPosition::Left;
    std::vector<std::string> m_labels;
    std::vector<double> m_values;
    double m_maxValue = std::numeric_limits<double>::quiet_NaN();
    double m_minValue = std::numeric_limits<double>::quiet_NaN();
    double m_valueSpacing = -1.0;
    double m_valueScale = 1.0;
    int m_offset = 0;
    bool m_showAxis = true;
    int m_coordinate = 0;
    bool m_showAxisAtCoordinate = false;
    bool m_showGridLine = false;
    int m_labelOffsetFromAxis = 8;
    bool m_showLabelInBound = false;
    int m_customLabelLength = -1;
    CqTextProperty m_labelTextProperty;
    // As of the last layout or update.
    double m_highest = 0.0;
    double m_lowest = 0.0;
    double m_spacing = -1.0; ///< pixels for a value of 1
    CqRect m_labelBounds;
    int m_labelLength = -1;
    int m_maxLabelLength = -1;
    CqColor m_defaultLabelColor = m_labelTextProperty.color;
    CqColor m_labelGround{0, 0, 0, 0.0};
};
