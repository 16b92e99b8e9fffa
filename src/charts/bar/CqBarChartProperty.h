#pragma once

#include "charts/axis/CqAxisChartProperty.h"
#include "foundation/CqTextProperty.h"

#include <vector>

/// The settings of bars: how wide they are, in which colours, and the looks of their labels.
///
/// On a scale of numbers or dates (data style `Continuous`) other widths hold than for
/// categories.
///
/// The text of a chart lacks these other widths, all spacings, alignment and background of the bars and, but for
/// waterfalls, the colour of negative values: the host sets them again in a page that is opened.
class CQ_API CqBarChartProperty : public CqAxisChartProperty
{
public:
    /// Of the value labels that lie on their bars, until the host sets another one.
    static constexpr CqColor defaultLabelColor{255, 255, 255};

    CqBarChartProperty();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customResetProperties(CqChartResetType type, CqAxisChartProperty* other) override;

    // Widths and spacings are in pixels, before density and grouping change them. A bar's width is
    // the least that it needs: while all bars fit, they share the room, and a small width changes
    // nothing. Where the chart scrolls, bars of medium density have two thirds of it.

    int getBarWidth() const { return m_barWidth; }
    void setBarWidth(int width);
    int getBarWidthForContinuous() const { return m_barWidthForContinuous; }
    void setBarWidthForContinuous(int width);
    /// Counts only between categories, with the density `Loose`.
    double getBarSpacing() const { return m_barSpacing; }
    void setBarSpacing(double spacing);
    /// Is only stored.
    double getBarSpacingForContinuous() const { return m_barSpacingForContinuous; }
    void setBarSpacingForContinuous(double spacing);
    /// Bars start at their tick instead of standing in its middle.
    bool getBarAlignToRight() const { return m_barAlignToRight; }
    void setBarAlignToRight(bool alignToRight);

    // Bar charts take their colours from the provider, or else from `CqChart::getDefaultColorSeries`.
    // They only keep this colour, and the series below.

    /// Of the increases of a waterfall.
    CqColor getBarColor() const { return m_barColor; }
    void setBarColor(CqColor color);
    /// Of a negative value that stands alone in its category, and of the decreases of a waterfall.
    /// All zero: none of its own.
    CqColor getBarColorForNegativeValue() const { return m_barColorForNegativeValue; }
    void setBarColorForNegativeValue(CqColor color);
    /// Behind each bar, over the whole length of the value axis.
    CqColor getBarBackgroundColor() const { return m_barBackgroundColor; }
    void setBarBackgroundColor(CqColor color);
    std::vector<CqColor> getBarColorSeries() const { return m_barColorSeries; }
    void setBarColorSeries(std::vector<CqColor> colors);
    /// Of the value labels. The text of a chart has only its colour: an undo leaves the font as it is, and a page that
    /// is opened has the usual one.
    CqTextProperty getLabelTextProperty() const { return m_labelTextProperty; }
    void setLabelTextProperty(CqTextProperty property);

    /// What charts write into their own text, flat and some under names of their own. Each picks
    /// its keys.
    static const CqFields<CqBarChartProperty>& chartFields();

private:
    static const CqFields<CqBarChartProperty>& fields();

    int m_barWidth = 20;
    int m_barWidthForContinuous = 6;
    double m_barSpacing = 30.0;
    double m_barSpacingForContinuous = 2.0;
    bool m_barAlignToRight = false;
    CqColor m_barColor{26, 171, 64, 1.0};
    CqColor m_barColorForNegativeValue{214, 69, 84, 1.0};
    CqColor m_barBackgroundColor{0, 0, 0, 0.0};
    std::vector<CqColor> m_barColorSeries;
    CqTextProperty m_labelTextProperty;
};
