#include "Gallery.h"

#include "SampleProvider.h"

namespace
{

/// Serves all kinds of indicators.
class SampleIndicatorProvider : public CqValueChartDataProvider, public SampleProvider
{
public:
    using SampleProvider::SampleProvider;
};

template<class Chart>
Chart& addIndicator(Page& page, CqRect rect, CqChartDataProvider& provider, const std::string& title = {})
{
    Chart& chart = page.add(new Chart, rect);
    chart.getTitle()->setText(title);
    chart.setShowBorder(true);
    chart.setDataProvider(&provider);
    chart.prepareData();
    chart.reloadData();
    return chart;
}

/// The same numbers in frames of all shapes, and what has no number.
void showValues()
{
    Page page("values", {1000, 360});
    SampleIndicatorProvider sales({}, {SalesMeasure::Sales}), loss, regions({SalesColumn::Region});
    loss.show({}, {SalesMeasure::Profit}, {{.order = 1, .sales = 1200.0, .cost = 1950.5}});
    const CqRect frames[] = {
        {20, 20, 400, 200}, {440, 20, 200, 100}, {660, 20, 100, 100}, {780, 20, 200, 40}, {780, 80, 60, 40}};
    for (const CqRect frame : frames) {
        CqValueChart& chart = addIndicator<CqValueChart>(page, frame, sales);
        chart.setFontSize(200);
        chart.getDataFormat()->setPrefix("EUR ");
        chart.getDataFormat()->setDecimals(0);
    }
    int x = 20;
    for (const CqTextAlign align : {CqTextAlign::Left, CqTextAlign::Center, CqTextAlign::Right}) {
        addIndicator<CqValueChart>(page, {x, 240, 230, 100}, loss, "Loss").setMainLabelAlign(align);
        x += 240;
    }
    addIndicator<CqValueChart>(page, {x, 240, 240, 100}, regions, "Without a value");
    page.save();
}

} // namespace

void showIndicators()
{
    showValues();
}
