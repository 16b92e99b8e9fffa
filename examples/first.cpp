#include <cq.h>

// A program of its own, with nothing but libcq: twelve numbers as a bar chart in a picture.

class Sales : public CqAxisChartDataProvider
{
    const char* const months[12] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                    "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    const double sales[12] = {310, 280, 345, 390, 420, 460, 505, 490, 430, 415, 520, 640};

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 1; }
    std::size_t obtainDimensionDataCount(CqChartDataUser*, std::size_t) override { return 12; }
    std::string obtainDimensionData(CqChartDataUser*, CqIndexPath path) override
    {
        return months[path.back()];
    }
    std::size_t obtainValueCount(CqChartDataUser*) override { return 1; }
    double obtainValueData(CqChartDataUser*, CqIndexPath path) override { return sales[path.back()]; }
    CqAxisChartType obtainChartTypeForValue(CqChartDataUser*, std::size_t) override
    {
        return CqAxisChartType::Bar;
    }
};

int main()
{
    Sales sales; // outlives the chart
    CqContext context;
    auto* const page = new CqDiagram(&context);
    context.addDiagram(page); // from here on the context deletes it
    page->setRect({0, 0, 480, 300});
    page->setBackgroundColor({255, 255, 255});

    auto* const chart = new CqBarChart;
    page->addChild(chart); // and the page its children
    chart->setRect({10, 10, 460, 280});
    chart->getTitle()->setText("Sales in 2025");
    chart->setDataProvider(&sales);
    chart->prepareData(); // reads the numbers; again whenever they have changed
    chart->reloadData();

    return context.printPNG(page, "first.png") ? 0 : 1;
}
