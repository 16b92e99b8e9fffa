/*
 * Puts a chart of any kind into a window and reads back what was painted. kinds() gives for each
 * kind a function that makes the chart and one that makes a provider of sample data; Asking wraps
 * that provider so that a test can let a question fail through questionsLeft. After loading or
 * resizing a ShownChart, paint has to run before its window is read.
 */
#pragma once

#include "SampleAxisProvider.h"
#include "SampleControlProvider.h"
#include "SampleHeatMapProvider.h"
#include "SampleIndicatorProvider.h"
#include "SampleTableProvider.h"
#include "SampleTreeMapProvider.h"
#include "cq.h"
#include "host/ViewWindow.h"

#include <cstdlib>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <ostream>
#include <string>
#include <vector>

/// A chart kind, and data for it.
struct Kind
{
    // Also the name of the test case and the word that tests look a kind up by, so it has letters
    // and digits only and occurs once.
    const char* name;
    CqChart* (*create)();
    // Each call gives a new provider, so tests that change its table don't disturb each other.
    std::function<std::unique_ptr<CqChartDataProvider>()> provide;

    /// The name of a test case; the default would print bytes.
    friend void PrintTo(const Kind& kind, std::ostream* stream) { *stream << kind.name; }
};

// An instance of it has the plain type that Kind::create needs. The caller owns the chart until a
// diagram takes it.
template<class Chart>
CqChart* make()
{
    return new Chart;
}

/// After so many questions, providers lose their database. None: never.
inline std::optional<int> questionsLeft;

class Lost : public std::exception
{
};

/// Asks a database, which may be lost.
template<class Provider>
class Asking : public Provider
{
public:
    using Provider::Provider;

    void beforePrepareData(CqChartDataUser* user) override
    {
        // The comma puts the question first: if ask throws, the real provider isn't reached. It
        // also works with void, so all answers have the same form.
        return ask(), Provider::beforePrepareData(user);
    }
    void afterPrepareData(CqChartDataUser* user) override { return ask(), Provider::afterPrepareData(user); }
    std::size_t obtainDimensionCount(CqChartDataUser* user) override
    {
        return ask(), Provider::obtainDimensionCount(user);
    }
    std::string obtainDimensionData(CqChartDataUser* user, CqIndexPath path) override
    {
        return ask(), Provider::obtainDimensionData(user, path);
    }
    std::size_t obtainValueCount(CqChartDataUser* user) override
    {
        return ask(), Provider::obtainValueCount(user);
    }
    double obtainValueData(CqChartDataUser* user, CqIndexPath path) override
    {
        return ask(), Provider::obtainValueData(user, path);
    }
    bool obtainValueDataColor(CqChartDataUser* user, CqIndexPath path, CqColor& color) override
    {
        return ask(), Provider::obtainValueDataColor(user, path, color);
    }

private:
    static void ask()
    {
        // With 2, two questions are answered and the third throws. The count is then at -1, so
        // later ones are answered again until a test sets it anew. There is one count for all
        // providers together.
        if (questionsLeft && (*questionsLeft)-- == 0)
            throw Lost();
    }
};

template<class Provider, class... Arguments>
auto provide(const Arguments&... arguments)
{
    // Captured by value, so the function can be called at any time after kinds() has returned, and
    // each provider starts from the same arguments.
    return [=] { return std::make_unique<Asking<Provider>>(arguments...); };
}

/// For kinds whose interface asks nothing but what all ask.
template<class Interface>
class PlainProvider : public Interface, public SampleProvider
{
public:
    using SampleProvider::SampleProvider;
};

inline SampleAxisTable steps()
{
    SampleAxisTable table = SampleAxisProvider(SalesColumn::Region, {SalesMeasure::Profit}).m_table;
    table.makeSteps();
    return table;
}

/// Sales and profit; a kind shows only values of its types.
inline SampleAxisTable twoValues(CqAxisChartType sales, CqAxisChartType profit)
{
    SampleAxisTable table =
        SampleAxisProvider(SalesColumn::Region, {SalesMeasure::Sales, SalesMeasure::Profit}).m_table;
    table.values[0].type = sales;
    table.values[1].type = profit;
    return table;
}

// Tests take the first one as a bar chart with a SampleAxisProvider and look for "Line" by name,
// so these two must stay.
inline std::vector<Kind> kinds()
{
    using enum SalesColumn;
    using enum SalesMeasure;
    using Type = CqAxisChartType;
    using Columns = std::vector<SalesColumn>;
    using Measures = std::vector<SalesMeasure>;
    const Measures two{Sales, Profit};
    return {
        {"Bar", make<CqBarChart>, provide<SampleAxisProvider>(Region, two)},
        {"GroupedBar", make<CqBarChart>,
         provide<SampleAxisProvider>(Region, Measures{Sales}, std::optional(Product))},
        {"Tornado", make<CqTornadoChart>, provide<SampleAxisProvider>(Region, Measures{Sales, Cost})},
        {"Waterfall", make<CqWaterfallChart>, provide<SampleAxisProvider>(steps())},
        {"Line", make<CqLineChart>, provide<SampleAxisProvider>(twoValues(Type::Line, Type::Line))},
        {"Area", make<CqAreaChart>, provide<SampleAxisProvider>(twoValues(Type::Area, Type::Area))},
        {"LineBar", make<CqLineBarChart>, provide<SampleAxisProvider>(twoValues(Type::Bar, Type::Line))},
        {"Scatter", make<CqScatterChart>, provide<SampleAxisProvider>(bubblesOfOrders(20))},
        {"Pie", make<CqPieChart>, provide<PlainProvider<CqPieChartDataProvider>>()},
        {"TreeMap", make<CqTreeMapChart>, provide<SampleTreeMapProvider>(Columns{Region}, Columns{Country})},
        {"HeatMap", make<CqHeatMapChart>, provide<SampleHeatMapProvider>()},
        {"Table", make<CqTableChart>, provide<SampleTableProvider>(Columns{Region}, Columns{Year}, two)},
        {"Gauge", make<CqGaugeChart>, provide<SampleIndicatorProvider>(Columns{})},
        {"Kpi", make<CqKpiChart>, provide<SampleIndicatorProvider>(Columns{Region}, Measures{Sales, Target})},
        {"Trend", make<CqTrendChart>, provide<SampleIndicatorProvider>(Columns{Month})},
        {"Value", make<CqValueChart>, provide<SampleIndicatorProvider>(Columns{})},
        {"Filter", make<CqControlChart>, provide<SampleControlProvider>()},
        {"Timestamp", make<CqTimestampChart>,
         provide<PlainProvider<CqTimestampChartDataProvider>>(Columns{Order}, Measures{Sales}, 50)},
    };
}

/// A chart in a window, without data at first.
class ShownChart
{
public:
    explicit ShownChart(const Kind& kind) : m_chart(kind.create())
    {
        // The page and the view are both in the context before the page becomes the active one of
        // the view. The chart of 350 x 250 then leaves a border of 5 on each side.
        m_diagram->setRect({0, 0, width, height});
        m_context.addDiagram(m_diagram);
        m_context.addControl(m_view.get());
        m_context.setActiveDiagram(m_view.get(), m_diagram);
        m_diagram->addChild(m_chart);
        m_chart->setRect({5, 5, width - 10, height - 10});
        m_chart->getTitle()->setText("Title");
    }
    // The context forgets the view while both still exist.
    ~ShownChart() { m_context.removeControl(m_view.get()); }

    CqChart& chart() { return *m_chart; }
    CqDiagram& page() { return *m_diagram; }
    CqView& view() { return *m_view; }
    CqContext& context() { return m_context; }

    /// The chart, or the object that it has under this key.
    CqJsonObject& part(const std::string& key)
    {
        CqJsonObject* part = m_chart;
        if (!key.empty())
            CqPropertyAccessor(m_chart).obtainObject(key, &part);
        return *part;
    }
    void load(CqChartDataProvider& provider) { load(*m_chart, provider); }
    static void load(CqChart& chart, CqChartDataProvider& provider)
    {
        // The provider comes first because the calls after it need its data. A Lost that it throws
        // isn't caught here and leaves the remaining calls undone.
        chart.getDataUser()->setDataProvider(&provider);
        chart.getDataUser()->prepareData();
        chart.getDataUser()->reloadData();
    }
    void resize(CqSize size)
    {
        m_chart->setRect({5, 5, size.width, size.height});
        m_diagram->invalidate(); // whoever moves a node repaints both places
    }
    /// Only what has changed.
    void paint()
    {
        m_diagram->flushDirtyRect();
        CqDesktop::run();
    }
    void hover(int x, int y)
    {
        CqDesktop::movePointer(x, y);
        paint();
    }
    std::string obtainPng()
    {
        unsigned char* bytes = nullptr;
        std::int64_t size = 0;
        CqPrinterPNG printer(&bytes, &size);
        printer.setContext(&m_context);
        printer.print(m_diagram);
        // Copied before the buffer is freed.
        const std::string png(reinterpret_cast<char*>(bytes), static_cast<std::size_t>(size));
        std::free(bytes);
        return png;
    }
    /// What the window shows when all of it is painted again.
    std::string obtainPixels()
    {
        m_diagram->invalidate();
        paint();
        return copyPixels();
    }
    /// What it shows now.
    std::string copyPixels()
    {
        cairo_surface_t* const pixels = CqDesktop::getPixels(m_window.window);
        // cairo asks for this before the memory of a surface is read directly.
        cairo_surface_flush(pixels);
        // The stride counts bytes and may be more than the row needs. With 4 bytes for a pixel,
        // 360 x 260 give at least 1440 * 260 = 374400.
        return {reinterpret_cast<const char*>(cairo_image_surface_get_data(pixels)),
                static_cast<std::size_t>(cairo_image_surface_get_stride(pixels) * height)};
    }
    /// The first place outside of the rectangle where the window shows anything.
    std::string findBeside(CqRect rect) const
    {
        // Row by row from the top, so the result is the topmost place. Anything but pure white
        // counts, and an empty string means that there is none.
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                if (!cqPointInRect({x, y}, rect) && m_window.pixelAt(x, y) != "ffffff")
                    return std::to_string(x) + ", " + std::to_string(y);
        return {};
    }
    // Paints nothing, so both charts must have been painted before.
    int differenceTo(const ShownChart& other) const
    {
        return largestDifference(CqDesktop::getPixels(m_window.window),
                                 CqDesktop::getPixels(other.m_window.window));
    }

private:
    static constexpr int width = 360;
    static constexpr int height = 260;

    CqChart* m_chart; ///< the diagram's
    // Members end in reverse order: the context first, then the window, then the view that the
    // window was given.
    std::unique_ptr<CqView> m_view = std::make_unique<CqView>();
    ViewWindow m_window{m_view.get(), width, height};
    CqContext m_context;
    CqDiagram* m_diagram = new CqDiagram; ///< the context's
};
