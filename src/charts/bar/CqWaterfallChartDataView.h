#pragma once

#include "charts/bar/CqBarChartDataView.h"
#include "charts/bar/CqWaterfallSlots.h"

class CqWaterfallChart;
class CqWaterfallChartProperty;

/// The steps of a waterfall. What bars call a category is a slot here.
///
/// Each bar floats from where its step begins. Dashed lines carry the end of each over to the
/// next one, also to those just out of view.
class CqWaterfallChartDataView : public CqBarChartDataView
{
public:
    CqWaterfallChartDataView();
    ~CqWaterfallChartDataView() override;

    std::string customSerializeTypeID() override;
    void customLayout() override;

    std::vector<double> obtainVisibleXTicks() override;
    void buildStackedBar(CqAxisChartDataProvider* provider, CqAxisChartDataUser* user, CqStackedBar* bar,
                         std::size_t slot, bool alreadyBuilt, bool labelFromTickLabel) override;
    bool isSegmentValueVisible(CqStackedBar*, CqStackedBarSegment*) override { return true; }
    bool isGroupedLayout() override { return false; }
    bool isContinuousLayout() override { return false; }

    /// Also takes over its settings. Both stay the chart's.
    void setWaterfallChart(CqWaterfallChart* chart);

    /// Along the X axis, and where it lies on the other one; in the view's coordinates.
    struct ConnectLine
    {
        double start;
        double end;
        double level;
    };
    const std::vector<ConnectLine>& getConnectLines() const { return m_connectLines; }

protected:
    void fillHint(CqStackedBar& bar, bool labelFromTickLabel) override;
    void paintBars(CqPaintConfig* config, CqRect dirty) override;

private:
    using Place = CqWaterfallSlots::Place;
    struct StepEnd;

    // Steps.
    bool hasStep(const CqAxisChartDataSource& data, const Place& place);
    bool isSubtotal(const Place& place) const;
    void addSteps(const CqAxisChartDataSource& data, CqStackedBar& bar, const Place& place);
    void addStep(const CqAxisChartDataSource& data, CqStackedBar& bar, const Place& place,
                 const CqIndexPath& path, std::size_t valueIndex);
    CqColor obtainStepColor(const CqAxisChartDataSource& data, const Place& place, const CqIndexPath& path,
                            double value);

    // The tooltip.
    std::string obtainCategoryText(std::size_t category);
    CqHintRowInfo& addHintRow(CqStackedBar& bar, const std::string& name, double value,
                              const std::string& sign);
    void addRawValueHintRows(const CqAxisChartDataSource& data, CqStackedBar& bar, const CqIndexPath& path,
                             const std::string& name);

    void layoutConnectLines();
    void connect(const StepEnd& former, StepEnd& next);
    void paintConnectLines(CqPaintConfig* config);

    CqWaterfallChart* m_waterfallChart = nullptr;
    CqWaterfallChartProperty* m_waterfallChartProperty = nullptr;
    std::vector<ConnectLine> m_connectLines;
};
