#pragma once

#include "charts/axis/CqXYAxisChart.h"

#include <memory>
#include <string>
#include <vector>

class CqLineChartProperty;

/// A chart whose values may have a second axis, on the right: the base of line, area and line-bar
/// charts.
///
/// A chart kind lists its data views with the chart type and the value axis of each
/// (`obtainBindings`). After each reload, they get their records and axes from that; those
/// without values are hidden.
class CQ_API CqTwoAxisChart : public CqXYAxisChart
{
public:
    explicit CqTwoAxisChart(CqChartDataUser* dataUser);
    ~CqTwoAxisChart() override;

    void beforeReloadData() override;
    /// Value labels of lines show where they find room, once all the others have their places.
    void layout() override;
    /// Only windows show the marks of the pointer. On a new page, the labels of lines get new colours first.
    void paint(CqPaintConfig* config, CqRect dirty) override;
    /// Beside the highlighted category of a line, not right at the pointer.
    void showHint(CqEvent event) override;

    CqAxisProperty* getSecondaryYAxisProperty() const { return m_secondaryYAxisProperty.get(); }
    CqChartDataFormat* getSecondaryYAxisDataFormat() const { return m_secondaryYAxisDataFormat; }

protected:
    struct Binding
    {
        CqAxisChartDataView* view; ///< null: not there
        CqAxisChartType type;
        CqAxisProperty* valueAxis;
    };
    virtual std::vector<Binding> obtainBindings() = 0;

    /// Whether there are values of this type.
    bool hasValues(CqAxisChartType type) const;

    AxisFormats obtainAxisPropertiesWithLinkedDataFormats() override;
    CqAxisChartBaseLayer* createGridLayer(std::size_t row, std::size_t column) override;
    void _customResetProperties(CqChartResetType type, CqChart* other) override;
    void reloadChartCacheData() override;

    /// Only those of the second axis. Chart kinds add their own before or after them.
    void customSerializeChartProperties() override;
    bool customDeserializeChartProperties() override;
    // The settings of lines in the chart's text, with the same `keys` and `name` both times: the keys
    // of the property (`lineKeys`, `areaKeys`), and "line" or "area". The two label settings are added.
    void serializeLineProperty(const CqLineChartProperty& property, const CqFields<CqLineChartProperty>& keys,
                               const std::string& name);
    bool deserializeLineProperty(CqLineChartProperty& property, const CqFields<CqLineChartProperty>& keys,
                                 const std::string& name);

private:
    bool showLineHighlights(bool show);

    std::unique_ptr<CqAxisProperty> m_secondaryYAxisProperty;
    CqChartFormatMember m_secondaryYAxisDataFormat{this,
                                                   [this] { dataFormatUpdated(m_secondaryYAxisDataFormat); }};
    CqColor m_page; ///< what showed behind the chart when its labels got their colours

    static const CqFields<CqTwoAxisChart>& fields();
};
