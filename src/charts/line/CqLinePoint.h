#pragma once

#include "chart/CqChartDataAction.h"
#include "scene/CqChartSelectableObject.h"

#include <string>

class CqChartLabel;
class CqLabel;
class CqSymbol;

/// One datum of a line: its marker, its label, and what a tooltip says about it.
///
/// The owner gives it a centre, which stays in the coordinates of the line: x along the
/// categories, y along the values. The orientation `Horizontal` exchanges the two where the
/// point is placed. A point without a datum is invalid: it breaks the line, and is never seen.
class CQ_API CqLinePoint : public CqChartSelectableObject, public CqChartDataAction
{
public:
    CqLinePoint();
    ~CqLinePoint() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    void highlightChanged() override { invalidate(); }
    void selectionChanged() override { invalidate(); }

    // Only the marker answers the mouse, by responders.

    bool customMouseDown(CqEvent, bool&) override { return false; }
    bool customMouseUp(CqEvent, bool&) override { return false; }
    bool pointerCame(CqEvent) override { return false; }
    void pointerLost() override {}
    bool customMouseLeave(CqEvent, bool&) override { return false; }
    bool customMouseDoubleClick(CqEvent, bool&) override { return false; }

    /// Of the marker, and the colour of the point itself.
    void setBorderColor(CqColor color) override;
    /// Shows the label for as long as it lasts.
    void setHighlighted(bool highlighted) override;
    void setSelected(bool selected) override;

    // These count the label, too.

    bool inRect(CqRect rect) override;
    bool ptInRect(CqPoint point) override;
    void invalidate() override;
    /// In a line, without the label: markers that come later would cover it.
    void paint(CqPaintConfig* config, CqRect dirty) override;
    void paintLabel(CqPaintConfig* config, CqRect dirty);

    /// Gives marker and label the colours of the present state.
    virtual void switchColor();
    /// Moves the point alone; its centre stays what it was.
    virtual void setRectWithCenter(CqPoint center, int width, int height);
    /// Whether the marker covers the point, in this node's coordinates.
    virtual bool ptInShape(CqPoint point);

    CqChartDataPath* createDataPath() override;

    /// Sizes the point at once; the next layout moves it there.
    void setPointWithCenter(CqPoint center, int width, int height);
    CqPoint getCenter() const { return m_center; }
    /// The middle of the rectangle, in the parent's coordinates.
    CqPoint getRectCenter();
    double distance(CqPoint point) const;

    /// Marker and label stay the point's. The label is made when it is first needed.
    CqSymbol* getSymbol() const { return m_symbol; }
    CqLabel* getLabel();
    /// Where `label` stands on one side of `marker`, within what is `seen` of the line. Empty: it finds no room, or the
    /// point isn't in view.
    /// All are in the same coordinates, whichever.
    CqRect obtainLabelPlace(CqRect label, CqPosition side, CqRect marker, CqRect seen) const;
    /// "12", "25.00%" or "12 (25.00%)". Alone, the percentage of a loss has a minus.
    std::string getLabelValue(bool showValue, bool showPercentage) const;
    CqColor obtainHighlightColor();
    CqColor obtainSelectionColor() { return obtainHighlightColor(); }

    // Looks.

    bool getShowLabel() const { return m_showLabel; }
    void setShowLabel(bool show);
    CqSymbolStyle getMarkerSymbolStyle() const;
    void setMarkerSymbolStyle(CqSymbolStyle style);
    /// On, the marker shows only while the point is highlighted or selected.
    bool getAutoHideMarker() const { return m_autoHideMarker; }
    void setAutoHideMarker(bool autoHide);

    // These count from the next layout on.

    CqColor getLabelColor() const { return m_labelColor; }
    void setLabelColor(CqColor color) { m_labelColor = color; }
    /// On which side of the marker the label stands.
    CqPosition getLabelPosition() const { return m_labelPosition; }
    void setLabelPosition(CqPosition position) { m_labelPosition = position; }
    CqLineOrientation getOrientation() const { return m_orientation; }
    void setOrientation(CqLineOrientation orientation) { m_orientation = orientation; }
    /// What is seen of the line, in the parent's coordinates. The label stays inside.
    CqRect getScrollRect() const { return m_scrollRect; }
    void setScrollRect(CqRect rect) { m_scrollRect = rect; }
    bool getShowValueLabel() const { return m_showValueLabel; }
    void setShowValueLabel(bool show) { m_showValueLabel = show; }
    bool getShowPercentageLabel() const { return m_showPercentageLabel; }
    void setShowPercentageLabel(bool show) { m_showPercentageLabel = show; }

    // What the point stands for.

    bool getIsValid() const { return m_isValid; }
    void setIsValid(bool isValid) { m_isValid = isValid; }
    /// Whether the mouse highlights this point alone.
    bool getIsHighlightEnabled() const { return m_isHighlightEnabled; }
    void setIsHighlightEnabled(bool enabled) { m_isHighlightEnabled = enabled; }
    double getValue() const { return m_value; }
    void setValue(double value) { m_value = value; }
    /// The share in its category, in percent.
    double getWeight() const { return m_weight; }
    void setWeight(double weight) { m_weight = weight; }
    /// Of that share. The value has its text from elsewhere.
    void setDecimalSeparator(CqChartDataFormatDecimalSeparator separator) { m_decimalSeparator = separator; }
    /// The name of the line.
    std::string getDataLabel() const { return m_dataLabel; }
    void setDataLabel(std::string label) { m_dataLabel = std::move(label); }
    std::string getDataValueLabel() const { return m_dataValueLabel; }
    void setDataValueLabel(std::string label) { m_dataValueLabel = std::move(label); }
    /// The category as the user sees it, and as the provider gives it.
    std::string getColumnLabel() const { return m_columnLabel; }
    void setColumnLabel(std::string label) { m_columnLabel = std::move(label); }
    std::string getColumnRawValue() const { return m_columnRawValue; }
    const char* getColumnRawValuePtr() const { return m_columnRawValue.c_str(); }
    void setColumnRawValue(std::string value) { m_columnRawValue = std::move(value); }
    /// Which value it is, counted over all chart types.
    unsigned long long getValueIndex() const { return m_valueIndex; }
    void setValueIndex(unsigned long long index) { m_valueIndex = index; }
    /// The points of one category share it.
    long long getUUID() const { return m_uuid; }
    void setUUID(long long uuid) { m_uuid = uuid; }
    /// The neighbours in the line, or null.
    CqLinePoint* getPreviousPoint() const { return m_previousPoint; }
    void setPreviousPoint(CqLinePoint* point) { m_previousPoint = point; }
    CqLinePoint* getNextPoint() const { return m_nextPoint; }
    void setNextPoint(CqLinePoint* point) { m_nextPoint = point; }

private:
    static const CqFields<CqLinePoint>& fields();

    CqPoint obtainPlace(CqPoint center) const;
    CqRect obtainRectWithLabel();
    bool isMarked() { return getHighlighted() || getSelected(); }
    void _updateLabelRect();

    CqPoint m_center;
    CqColor m_markerBorderColor = m_borderColor;
    CqSymbol* m_symbol;
    CqChartLabel* m_label = nullptr; ///< null: not needed yet
    CqPosition m_labelPosition = CqPosition::Top;
    CqColor m_selectionColor{0, 0, 0, 1.0}; ///< only stored
    CqColor m_labelColor;
    CqLineOrientation m_orientation = CqLineOrientation::Vertical;
    CqLinePoint* m_previousPoint = nullptr;
    CqLinePoint* m_nextPoint = nullptr;
    CqRect m_scrollRect;
    std::string m_dataLabel;
    std::string m_dataValueLabel;
    std::string m_columnLabel;
    std::string m_columnRawValue;
    bool m_showLabel = false;
    bool m_autoHideMarker = true;
    bool m_isValid = true;
    bool m_isHighlightEnabled = false;
    bool m_showValueLabel = true;
    bool m_showPercentageLabel = true;
    double m_value = 0.0;
    double m_weight = 0.0;
    unsigned long long m_valueIndex = 0;
    long long m_uuid = 0;
    CqChartDataFormatDecimalSeparator m_decimalSeparator = CqChartDataFormatDecimalSeparator::Dot;
};
