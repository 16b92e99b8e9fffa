#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/indicator/CqIndicatorColors.h"
#include "charts/indicator/CqKpiChartDataUser.h"
#include "foundation/CqChartColors.h"
#include "properties/CqPropertyAccessor.h"
#include "widgets/CqEqualRows.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

#include <string>
#include <vector>

class CqKpiPanel;
class CqScrollContentView;

/// Values beside their targets: with groups a scrolling list with a tile for each, without
/// them one tile that fills the chart. Rows of a list get lower together where all show by
/// that. Only those in view have tiles. Where not all texts have room, the value itself comes first.
/// A target below 0 is reached by values below it: -100 by -120.
///
/// It takes a `CqKpiChartDataProvider`. The setters only store: call
/// `setRequireToVerifyLayout(true)` afterwards, or not even a new colour shows.
class CQ_API CqKpiChart : public CqChart,
                          public CqKpiChartDataUser,
                          public CqPropertyAccessor,
                          public CqChartDataAction,
                          public CqVirtualScrollViewDelegate
{
public:
    CqKpiChart();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;
    /// Lets the children have it.
    bool customMouseDragging(CqEvent event, bool& route) override;

    void _customLayout(CqRect rect) override;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

public:
    void resetData() override;
    void customReloadData() override;

    using CqVirtualScrollViewDelegate::virtualScrollViewContentOffsetChanged;
    /// Gives the tiles the rows that are in view now.
    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view) override;

    // Texts.

    /// What the main text says, or in a list the one in the bar. The percentage is that of
    /// the target: without targets, all say the value alone.
    CqKpiChartMainDisplay getMainDisplay() const { return m_mainDisplay; }
    void setMainDisplay(CqKpiChartMainDisplay display) { m_mainDisplay = display; }
    /// Of all texts.
    std::string getFontName() const { return m_fontName; }
    void setFontName(std::string name) { m_fontName = std::move(name); }
    /// The largest size of the main texts.
    int getFontSize() const { return m_fontSize; }
    void setFontSize(int size) { m_fontSize = size; }
    CqColor getFontColor() const { return m_fontColor; }
    void setFontColor(CqColor color) { m_fontColor = color; }
    /// Of the texts in the bars. The default, white, is painted darker where it can't be read.
    static constexpr CqColor defaultSubFontColor{255, 255, 255, 1.0};
    CqColor getSubFontColor() const { return m_subFontColor; }
    void setSubFontColor(CqColor color) { m_subFontColor = color; }
    /// The font size of the text in the bar, which grows with it. With a smaller one, the rows of a list get
    /// lower, too.
    int getIndicatorThickness() const { return m_indicatorThickness; }
    void setIndicatorThickness(int thickness) { m_indicatorThickness = thickness; }
    CqColor getTargetFontColor() const { return m_targetFontColor; }
    void setTargetFontColor(CqColor color) { m_targetFontColor = color; }
    std::string getTargetCaption() const { return m_targetCaption; }
    void setTargetCaption(std::string caption) { m_targetCaption = std::move(caption); }
    /// Of values and targets.
    CqChartDataFormat* getDataFormat() const { return m_dataFormat; }
    /// Takes ownership; the former format is the caller's. Null changes nothing.
    void setDataFormat(CqChartDataFormat* format) { m_dataFormat.set(format); }

    // One target for all rows, in place of the provider's.

    bool getCustomTargetValue() const { return m_customTargetValue; }
    void setCustomTargetValue(bool custom) { m_customTargetValue = custom; }
    double getTargetValueCache() const { return m_targetValueCache; }
    void setTargetValueCache(double value) { m_targetValueCache = value; }

    // Colours.

    /// Of a value that reaches its target.
    CqColor getIncreaseColor() const { return m_increaseColor; }
    void setIncreaseColor(CqColor color) { m_increaseColor = color; }
    CqColor getDecreaseColor() const { return m_decreaseColor; }
    void setDecreaseColor(CqColor color) { m_decreaseColor = color; }
    CqColor getBulletBackgroundColor() const { return m_bulletBackgroundColor; }
    void setBulletBackgroundColor(CqColor color) { m_bulletBackgroundColor = color; }
    CqColor getBulletTargetColor() const { return m_bulletTargetColor; }
    void setBulletTargetColor(CqColor color) { m_bulletTargetColor = color; }
    CqColor getBulletZeroColor() const { return m_bulletZeroColor; }
    void setBulletZeroColor(CqColor color) { m_bulletZeroColor = color; }
    // These repaint.
    void setScrollBarColor(CqColor color);
    void setScrollBarSliderColor(CqColor color);

private:
    /// What all tiles have in common.
    struct Looks;
    /// What depends on all rows, and on what else.
    struct Measured
    {
        // Of the bars. 0 lies within.
        double maximum = 0.0;
        double minimum = 0.0;
        double fraction = 0.0;       ///< the largest value that has decimals
        double share = 0.0;          ///< the largest percentage of a target
        int groupWidth = 0;          ///< of the widest name
        std::size_t widestGroup = 0; ///< its row

        bool customTargetValue = false;
        double targetValueCache = 0.0;
        CqFont font;
    };

    static const CqFields<CqKpiChart>& fields();

    // Rows.

    bool useGroup() const { return !m_groups.empty(); }
    std::string getGroupData(std::size_t row) const;
    double getValueData(std::size_t row) const;
    bool hasTargets() const;
    double getTargetValueData(std::size_t row) const;
    std::string formatValue(double value) const;

    int obtainLeastHeight() const;
    int obtainUsualRowHeight() const;
    CqEqualRows obtainRows() const;
    int obtainTileWidth() const;
    void measureRows();
    void measureGroups(Measured& measured) const;
    int obtainLargestGroupSize() const;
    void fitGroupFont();
    int obtainFigureRoom() const;

    CqTextProperty makeTextProperty(int size, CqColor color, CqTextAlign align) const;
    void fillPanels();
    void fillPanel(CqKpiPanel& panel, std::size_t row, const Looks& looks) const;
    void fillTexts(CqKpiPanel& panel, std::size_t row, const Looks& looks) const;
    void fillHint(CqKpiPanel& panel, std::size_t row) const;

    CqVirtualScrollView* m_scrollView;  ///< a child
    CqScrollContentView* m_contentView; ///< within the scroll view; it holds the tiles
    std::vector<CqKpiPanel*> m_panels;  ///< a pool; those that aren't needed are hidden
    bool m_isMeasured = false;          ///< since the data have changed
    Measured m_measured;
    CqColor m_fontColor = cqFigureColor;
    std::string m_fontName;
    int m_fontSize = 36;
    CqColor m_subFontColor = defaultSubFontColor;
    int m_indicatorThickness = 18;
    CqColor m_targetFontColor = cqCaptionColor;
    int m_targetFontSize = 13;
    std::string m_targetCaption;
    bool m_customTargetValue = false;
    double m_targetValueCache = 0.0;
    CqChartFormatMember m_dataFormat;
    CqColor m_increaseColor = cqIncreaseColor;
    CqColor m_decreaseColor = cqDecreaseColor;
    CqColor m_bulletBackgroundColor = cqTrackColor;
    CqColor m_bulletTargetColor = cqCaptionColor;
    CqColor m_bulletZeroColor{0, 0, 0, 1.0};
    CqKpiChartMainDisplay m_mainDisplay = CqKpiChartMainDisplay::Actual;
    long long m_offsetY = 0; ///< how far the list is scrolled

    // Of the names, as the last layout has found them.
    int m_groupFontSize = 0;
    int m_groupWidth = 0;

    // In the tooltip, in the host's language.
    std::string m_valueWord;
    std::string m_valueTargetWord;
    std::string m_groupWord;
};
