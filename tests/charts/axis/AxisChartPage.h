/*
 * Puts together small data tables and a page with one chart for tests. value, table and onScale
 * build a SampleAxisTable; AxisChartPage takes it, places the chart in a diagram and loads the
 * data, after it has applied the settings passed as a function. Tests that change something later
 * call layout or load themselves.
 */
#pragma once

#include "SampleAxisProvider.h"
#include "host/CqContext.h"
#include "host/CqDiagram.h"
#include "host/CqView.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

/// A value with one datum for each category.
inline SampleAxisTable::Value value(const std::string& label, const std::vector<double>& numbers,
                                    CqAxisChartType type = CqAxisChartType::Bar)
{
    SampleAxisTable::Value value;
    value.label = label;
    value.type = type;
    for (const double number : numbers)
        value.data.push_back({number});
    return value;
}

/// Over the categories "c0", "c1" and so on.
inline SampleAxisTable table(const std::vector<SampleAxisTable::Value>& values)
{
    // The first value decides how many categories there are, so the list must not be empty, and
    // the other values should have as many data.
    SampleAxisTable table;
    for (std::size_t i = 0; i < values.front().data.size(); ++i)
        table.categories.push_back("c" + std::to_string(i));
    table.values = values;
    return table;
}

/// Each category becomes a range of 10.
inline SampleAxisTable onScale(SampleAxisTable data)
{
    // Category i begins at i * 10. Three categories give the numbers 0, 10 and 20 and a maximum of
    // 30.
    data.type = CqChartDataType::Number;
    for (std::size_t i = 0; i < data.categories.size(); ++i)
        data.numbers.push_back(static_cast<double>(i) * 10.0);
    data.rangeWidth = 10;
    data.setting.m_hasFixedRange = true;
    data.setting.m_maximum = static_cast<double>(data.categories.size()) * 10.0;
    return data;
}

inline CqEvent at(CqPoint point)
{
    CqEvent event;
    event.setMousePoint(point);
    return event;
}

/// A chart of 400 x 300 pixels in a page.
template<class Chart>
class AxisChartPage
{
public:
    explicit AxisChartPage(SampleAxisTable data, const std::function<void(Chart&)>& set = {})
        : provider(std::move(data)), chart(*new Chart), m_diagram(new CqDiagram(&m_context))
    {
        m_context.addDiagram(m_diagram);
        m_diagram->setRect({0, 0, 400, 300});
        m_diagram->addChild(&chart);
        chart.setRect({0, 0, 400, 300});
        if (set)
            set(chart);
        chart.setDataProvider(&provider);
        load();
    }
    void load()
    {
        chart.prepareData();
        chart.reloadData();
        layout();
    }
    void layout() { m_diagram->layout(); }

    CqDiagram& diagram() { return *m_diagram; }
    /// Shows the page, too.
    void addView(CqView& view)
    {
        m_context.addControl(&view);
        m_context.setActiveDiagram(&view, m_diagram);
    }

    /// What the host is told of right clicks, from now on: the last one.
    std::string& noteMenus()
    {
        // Notes other than right clicks leave the last one as it is. The listener holds this, so
        // the page must stay where it is, and the returned reference is valid only as long as the
        // page lives.
        provider.m_listener = [this](const std::string& what) {
            if (what.starts_with("right click"))
                m_menu = what;
        };
        return m_menu;
    }

    // Declared before m_context and therefore destroyed after it, so the data are still there
    // while the context is taken down.
    SampleAxisProvider provider;
    Chart& chart;

private:
    CqContext m_context;
    CqDiagram* m_diagram;
    std::string m_menu;
};
