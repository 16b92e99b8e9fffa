#pragma once

#include "charts/axis/CqXYAxisChart.h"
#include "charts/scatter/CqScatterChartDataUser.h"
#include "foundation/CqAlive.h"

class CqScatterChartDataView;
class CqScatterChartProperty;

/// A bubble for each record of the provider, placed by two of its values. A third one may give its
/// size, and a group its colour. Where hundreds would cover each other, the smallest ones shrink.
///
/// Along X stand numbers or categories, as the provider's first dimension says. The Y axis is always
/// upright. Over numbers, it shows the first 9,000 records, and more with
/// `CqScatterChartProperty::setDataVolume`.
class CQ_API CqScatterChart : public CqXYAxisChart, public CqScatterChartDataUser
{
public:
    CqScatterChart();
    ~CqScatterChart() override;

    std::string customSerializeTypeID() override;
    /// Then figures of the axes that lie on bubbles get a colour that can be read there.
    void layout() override;
    /// On a new page, they get another one first.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // Each group as {0, group}.

    bool obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>& paths) override;
    bool obtainFormattedDataWithSortedIndexPath(CqIndexPath path, std::string& text) override;

    CqScatterChartProperty* getScatterChartProperty() const { return m_scatterChartProperty.get(); }
    /// Of the sizes.
    CqChartDataFormat* getSecondaryYAxisDataFormat() const { return m_secondaryYAxisDataFormat; }

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;
    CqAxisChartStructure* createStructure() override;
    void reloadChartCacheData() override;
    bool canStack(const CqAxisProperty*) override { return false; }
    CqAxisChartBaseLayer* createDataViewLayer(std::size_t row, std::size_t column) override;
    void setUpAxisDataFormatUpdatedEvents() override;
    void customSerializeChartProperties() override;
    bool customDeserializeChartProperties() override;
    std::vector<CqAxisChartLegendSection> obtainLegendSections() override;

    virtual void setUpSecondaryYAxisDataFormatUpdatedEvent();
    /// For derived kinds that have listened to the settings themselves: the chart does again.
    void setUpScatterChartPropertyEvent();

private:
    static const CqFields<CqScatterChart>& scatterFields();

    void colorTickLabels();

    CqAlive<CqScatterChartDataView> m_dataView; ///< of the parts that were made last
    std::unique_ptr<CqScatterChartProperty> m_scatterChartProperty;
    CqChartFormatMember m_secondaryYAxisDataFormat{this,
                                                   [this] { dataFormatUpdated(m_secondaryYAxisDataFormat); }};
    CqColor m_page; ///< what showed behind the chart when the figures of its axes got their colours
};
