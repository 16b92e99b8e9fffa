#pragma once

#include "chart/CqChartDataPath.h"
#include "charts/axis/CqAxisChartDataView.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqRect.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

class CqAxisChartDataProvider;
class CqAxisChartDataSource;
class CqAxisChartDataUser;
class CqBarChartProperty;
class CqChartLabel;
class CqPixelCache;
class CqStackedBar;
class CqStackedBarSegment;
class CqThinBars;
struct CqBarLabelPlace;

/// The bars of a chart, with their value labels.
///
/// A bar stands for a category, or on a continuous axis for a range of numbers. Only those on
/// show have one: each layout takes over the bars of the last one, fills those that come into
/// view, and refreshes the colours of the rest.
///
/// Its code stands in one file for each subject: CqBarChartDataView.cpp (state and text),
/// CqBarChartDataViewBuilding.cpp (from data to bars), CqBarChartDataViewLayout.cpp,
/// CqBarChartDataViewLabels.cpp (where labels belong; CqBarLabels has the rest), CqBarChartDataViewHighlight.cpp
/// (the pointer) and CqBarChartDataViewPainting.cpp.
class CqBarChartDataView : public CqAxisChartDataView
{
public:
    CqBarChartDataView();
    ~CqBarChartDataView() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;
    void customLayout() override;
    /// Labels reach a little beyond the view.
    CqRect customDirtyRect() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;
    void addDirtyRect(CqRect rect) override;

    void reset() override;
    void reloadData() override;
    void reloadColors() override;
    void dataFormatChanged() override;
    void axisScaleChanged() override;
    double obtainMinXAxisValueSpacing() override;

    std::optional<CqCategoryAtPoint> findCategory(CqPoint point) override;
    CqHighlightResult highlight(CqEvent event) override;
    CqHighlightResult linkedHighLight(CqChartDataPath* path) override;
    CqHighlightResult clearHighlights() override;
    CqDoubleRect obtainHighlightRect() override { return m_highlightRect; }
    void styleHint(CqHintInfo& hint) override;
    CqObject* obtainHighlightedNode() override;
    std::optional<std::size_t> findLinkedCategory(const std::string& rawValue,
                                                  std::optional<std::size_t> place) override;
    bool beginsAtPlaces() override;

    // What views of other bars do in their own way.

    /// The X ticks whose categories get a bar.
    virtual std::vector<double> obtainVisibleXTicks();
    virtual CqStackedBar* createStackedBar();
    /// Empties the bar and gives it its settings.
    virtual void prepareStackedBar(CqStackedBar* bar);
    /// Fills the bar, or with `alreadyBuilt` only refreshes its colours. `labelFromTickLabel`: the
    /// category is named as on the axis.
    virtual void buildStackedBar(CqAxisChartDataProvider* provider, CqAxisChartDataUser* user,
                                 CqStackedBar* bar, std::size_t category, bool alreadyBuilt,
                                 bool labelFromTickLabel);
    /// Whether the labels of stacked values stay inside of their segments.
    virtual bool getEnableLabelStackedStyle() { return true; }
    virtual bool shouldIncludeGroupValue(CqAxisChartDataUser* user, CqAxisChartDataProvider* provider,
                                         int valueIndex);
    /// Of the value whose groups the bars show.
    virtual int obtainDataIndex(CqAxisChartDataUser* user, CqAxisChartDataProvider* provider);
    /// What a datum's segment is as long as.
    virtual double obtainSegmentValue(double datum) { return datum; }
    /// The place of a value or a group among the names of all, by which it has its colour, and shows figures.
    virtual std::size_t obtainSeries(std::size_t valueIndex) { return valueIndex; }
    virtual bool shouldIncludeValue(int valueIndex);
    virtual std::string obtainBarLabel(std::string label) { return label; }
    /// Both move a label along its bar to where it belongs. Where it has no room, they answer false and leave the place
    /// as it was. Lying ones may be higher than their bar: they get a ground then, or hide.
    virtual bool layoutLabelForVerticalBar(bool outsideAllowed, CqStackedBar& bar,
                                           CqStackedBarSegment& segment, int margin, CqBarLabelPlace& place);
    virtual bool layoutLabelForHorizontalBar(bool outsideAllowed, CqStackedBar& bar,
                                             CqStackedBarSegment& segment, int margin,
                                             CqBarLabelPlace& place);
    virtual bool isSegmentValueVisible(CqStackedBar* bar, CqStackedBarSegment* segment);
    virtual bool isStacked() const;
    bool isStackedTo100() const;
    /// Whether several values stand side by side.
    virtual bool isGroupedLayout();
    /// Of one bar, or of one value in a group of bars. A spacing of 0.0 asks for the width that the
    /// settings want.
    virtual double obtainBarWidth(double valueSpacing);
    /// Whether bars are placed by numbers instead of categories.
    virtual bool isContinuousLayout();

    CqBarChartProperty* getBarChartProperty() const { return m_barChartProperty; }
    /// Not owned.
    void setBarChartProperty(CqBarChartProperty* property) { m_barChartProperty = property; }
    /// Off, `paint` leaves out the labels: whoever has something in front of the bars paints them after that.
    void setPaintsLabels(bool paints) { m_paintsLabels = paints; }
    void paintLabels(CqPaintConfig* config, CqRect dirty);
    /// Whether lines in front of the bars have figures. It is asked at layout.
    void setHasFiguresOfLines(std::function<bool()> ask) { m_hasFiguresOfLines = std::move(ask); }
    /// Nothing stands at the right of upright bars: their labels may reach beyond the view there.
    void setIsLastInChart(bool isLast) { m_isLastInChart = isLast; }
    /// Each under the number of its category.
    const std::map<std::size_t, CqStackedBar*>& getStackedBars() const { return m_stackedBars; }
    const std::vector<CqChartLabel*>& getLabels() const { return m_cqLabels; }
    /// Whether one of them stands beside its bar, so that something else may show behind it.
    bool isBesideBar(const CqChartLabel& label) const { return m_labelsBesideBars.contains(&label); }
    /// Places and colours them anew if the page has got another colour: it may without a layout.
    void followPage();

protected:
    using Bars = std::map<std::size_t, CqStackedBar*>;

    /// Values run from left to right or back, and bars lie.
    bool isYAxisHorizontal() const { return m_isYAxisHorizontal; }
    bool hasGroupData() const { return m_groupedValue.has_value(); }
    bool hasAxes() const;
    /// The next layout builds every bar anew.
    void forgetLayout();
    void removeAllStackedBars();
    void removeAllLabels();

    // Texts, each made once.

    std::string obtainValueText(double value);
    std::string obtainGroupLabelText(CqAxisChartDataProvider& provider, CqAxisChartDataUser& user,
                                     const std::string& rawText);

    // Building.

    /// Whether the host says that the value whose groups bars show has some.
    bool isSplit(const CqAxisChartDataSource& data);
    /// A bar without a path stands for no category.
    void nameBar(CqStackedBar& bar, std::size_t index, CqIndexPath dimensionPath, bool labelFromTickLabel);
    /// The tooltip is made when somebody asks for it.
    void renewHint(CqStackedBar& bar, bool labelFromTickLabel);
    virtual void fillHint(CqStackedBar& bar, bool labelFromTickLabel);
    std::string obtainSegmentName(const CqAxisChartDataSource& data, const CqStackedBarSegment& segment);
    bool needsTotalRow(const CqStackedBar& bar) const;
    /// `displayValue` alone in its category may have a colour for being negative.
    CqColor obtainSegmentColor(CqAxisChartDataUser& user, CqAxisChartDataProvider& provider,
                               std::size_t category, const CqIndexPath& valuePath, std::size_t valueIndex,
                               double displayValue);

    // Layout.

    /// A stretch along the value axis, in the view's coordinates.
    struct Span
    {
        double start;
        double length;
    };
    void layoutDiscreteBars();
    void layoutContinuousBars();
    /// From the smallest to the largest value of the axis, as far as it lies in the view.
    Span obtainValueSpan(bool isRounded);
    /// Where a value lies along the X axis.
    double obtainXPosition(double value, CqPoint axisOffset);
    double obtainBarOffset(double thickness);
    void placeBar(CqStackedBar& bar, double across, double thickness, Span values);
    void layoutLabels();

    // Highlight.

    /// What is lit of a bar: itself, and on a category axis all of the category's room. Thin ones have the column of
    /// pixels in which they show, maybe with others.
    CqDoubleRect obtainBand(const CqStackedBar& bar);
    /// The tooltip of a bar. With a point in the view's coordinates, its segment stands out.
    CqHintInfo obtainHint(CqStackedBar& bar, const CqPoint* point);

    // Painting.

    virtual void paintBars(CqPaintConfig* config, CqRect dirty);
    /// What lies behind them, where they are thin.
    virtual void addGrounds(CqThinBars& bars);
    /// All are drawn at once then, each as a line.
    bool areBarsThin() const { return m_barWidth <= thinBarWidth; }

    bool m_highlightHoveredHintRow = true;
    bool m_hasShares = true; ///< of its bars, which labels can tell

private:
    static const CqFields<CqBarChartDataView>& fields();

    /// Which label it is: its content, segment and bar.
    using LabelKey = std::tuple<std::size_t, std::size_t, CqAxisChartLabelDisplayOption>;
    struct BarWidth
    {
        double width;
        double gapRatio; ///< of the width, left free between bars
        double maxGap;   ///< 0.0: any
    };
    class BarPool;
    friend class CqBarLabels;

    /// Up to this width bars are drawn as lines, and leave another share free.
    static constexpr double thinBarWidth = 5.0;
    /// Thinner ones show together with others in the same column of pixels.
    static constexpr double mergedBarWidth = 0.5;
    /// Of bars that are placed by numbers, unless they are as thin as that.
    static constexpr double anyWidth = 1e9;
    /// What they leave free behind them: a share of their room, up to a width.
    static constexpr double gapShare = 0.05;
    static constexpr double widestGap = 0.5;

    /// Pixels that labels of upright bars may use behind the plot: a little less than the chart keeps there for the
    /// scroll bar of lying ones.
    static constexpr int roomBehind = 12;
    /// Before a legend, where the chart goes on, those that have no other place.
    static constexpr int roomBeforeLegend = 25;

    std::vector<CqObject*> takeBars();
    void forgetTexts();
    std::optional<std::size_t> findGroupedValue();
    bool hasDatum(CqAxisChartDataUser& user, CqStackedBar& bar, const CqIndexPath& path);
    std::optional<double> obtainNumber(CqAxisChartDataUser& user, CqAxisChartDataProvider& provider,
                                       CqStackedBar& bar, const CqIndexPath& path);
    void buildFromValues(CqAxisChartDataUser& user, CqAxisChartDataProvider& provider, CqStackedBar& bar,
                         std::size_t category);
    void buildFromGroups(CqAxisChartDataUser& user, CqAxisChartDataProvider& provider, CqStackedBar& bar,
                         std::size_t category);
    bool addDataPathForRightClick(CqStackedBar& bar, const CqEvent& event);

    BarWidth obtainDiscreteBarWidth();
    double obtainDefaultBarWidth(std::size_t maxValueCount);

    static int centerLine(CqStackedBar& bar, const CqStackedBarSegment& segment, int height);
    bool hasFiguresOfLines() const { return m_hasFiguresOfLines && m_hasFiguresOfLines(); }
    /// In a scrolled plot, lines have figures of their own there, and the one at the highest point comes first.
    bool leavesTopToLines() const;
    std::optional<int> obtainLabelDistance(int room, int height, int margin) const;

    bool isOnScale() const;
    /// Where the pointer means the bar.
    CqDoubleRect obtainRoom(const CqStackedBar& bar);
    /// Beside what has scrolled into the view stands one more bar at each edge.
    bool isInView(const CqStackedBar& bar);
    CqStackedBar* findHighlightedBar();
    /// False: it was highlighted already.
    bool highlightBar(const CqStackedBar& bar);
    /// Empty: none.
    void moveHighlight(CqDoubleRect rect);
    void clipScrolled(CqPainter& painter);
    void paintHighlightBand(CqPaintConfig* config);
    void paintThinBars(CqPaintConfig* config);

    bool m_isYAxisHorizontal = false;
    bool m_isLastInChart = false;
    bool m_paintsLabels = true;
    std::function<bool()> m_hasFiguresOfLines;
    CqBarChartProperty* m_barChartProperty = nullptr;

    std::optional<std::size_t> m_groupedValue; ///< whose groups the bars show, by its place among the bars
    Bars m_stackedBars;                        ///< children, like the labels
    std::vector<CqStackedBar*> m_readBars;     ///< what a text has brought, until their categories are read
    std::vector<CqChartLabel*> m_cqLabels;
    std::set<const CqChartLabel*> m_labelsBesideBars;
    CqColor m_page;               ///< what showed behind the labels when they got their places
    CqDoubleRect m_highlightRect; ///< in the view's coordinates; all zero: none
    std::size_t m_highlightedCategory = 0;

    // Of the last layout.
    std::vector<double> m_lastVisibleTicks;
    std::size_t m_lastFirstIndex = 0; ///< with the next one: 0 and 0 for none
    std::size_t m_lastLastIndex = 0;
    double m_barWidth = anyWidth; ///< of one value
    std::unique_ptr<CqPixelCache> m_thinBars;

    std::map<LabelKey, CqSize> m_labelSizeCache;
    std::map<double, std::string> m_valueTextCache;
    std::map<std::string, std::string> m_groupLabelCache;
};
