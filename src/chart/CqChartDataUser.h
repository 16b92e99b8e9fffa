#pragma once

#include "chart/CqChartDataPath.h"
#include "foundation/CqExport.h"

#include <cstdint>
#include <string>
#include <vector>

class CqChart;
class CqChartDataProvider;

/// The chart's side of the data exchange: it reads the host's provider and keeps what
/// the chart shows. Each chart kind has its own, and mostly a chart is its own user.
///
/// The host sets a provider, then calls `prepareData` and `reloadData` whenever the
/// data have changed. What the provider throws in them reaches the host, and the chart then shows
/// no data until the next time. Windows show the new data with the next `repaint()` of the page: a timer or a
/// click action that only reloads changes nothing on the screen. A chart stays empty when its provider is of
/// another interface than its class names.
class CQ_API CqChartDataUser
{
public:
    explicit CqChartDataUser(CqChart* chart) : m_chart(chart) {}

    // Hooks for chart kinds.

    /// Drops all that was prepared.
    virtual void resetData() = 0;
    /// Reads the provider, which may be of another kind: then there is nothing to read.
    virtual void customPrepareData(CqChartDataProvider* provider) = 0;
    /// Builds what the chart shows from what was prepared.
    virtual void customReloadData() = 0;
    virtual void customReloadColors();

    virtual ~CqChartDataUser();

    /// The provider stays the host's and outlives this user, or is replaced before it
    /// dies. Prepares nothing: call `prepareData` in the same go, or the chart mixes the data of both, old names
    /// with new figures. In place of another one, it empties the chart's toolbox, whose buttons are that one's: the
    /// chart must still live.
    virtual void setDataProvider(CqChartDataProvider* provider);
    /// Outside a preparation, the provider is asked between these two. Null: there is
    /// none.
    virtual CqChartDataProvider* beginUseDataProvider();
    virtual void endUseDataProvider();

    /// Reads the data anew: the chart's words and its `beforePrepareData`, then the provider
    /// between its own two hooks. Without a provider the prepared data are empty afterwards.
    virtual void prepareData();
    /// Shows what was prepared, colours included, and marks the chart for layout with all
    /// that it consists of.
    virtual void reloadData();
    virtual void reloadColors();

    // For charts that list their data in the order of a colour scale. False: this one
    // doesn't.

    virtual bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths);
    virtual bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text);

    CqChart* getChart() const { return m_chart; }
    /// While the host is asked: the number of the last preparation. Else 0.
    std::uint64_t getLoadInQuestion() const { return m_questions > 0 ? m_load : 0; }

protected:
    CqChart* m_chart;
    CqChartDataProvider* m_dataProvider = nullptr;

private:
    void readProvider();
    void showData();
    void allOrNothing(void (CqChartDataUser::*step)());

    friend class CqProviderUse;
    std::uint64_t m_load = 0;
    int m_questions = 0; ///< that the host has still to answer
};
