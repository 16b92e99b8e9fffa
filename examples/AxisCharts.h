/*
 * Adds charts of one type to a page, each set up and loaded, and keeps their providers alive until
 * the AxisCharts itself goes.
 */
#pragma once

#include "Gallery.h"

#include "SampleAxisProvider.h"

#include <functional>
#include <memory>
#include <vector>

/// Charts of one kind with axes in a page, and the providers that serve them.
template<class Chart>
class AxisCharts
{
public:
    using Set = std::function<void(Chart&)>;

    /// `setAll` prepares each of them.
    explicit AxisCharts(Page& page, Set setAll = {}) : m_page(page), m_setAll(std::move(setAll)) {}

    Chart& add(const std::string& title, CqRect rect, SampleAxisProvider* provider, const Set& set = {})
    {
        // Ownership passes here, so the caller hands over a fresh provider and must not delete it.
        m_providers.emplace_back(provider);
        Chart& chart = m_page.add(new Chart, rect);
        chart.getTitle()->setText(title);
        // Amounts read in thousands: 12000 becomes 12K.
        chart.getYAxisDataFormat()->setDivider(1000.0);
        chart.getYAxisDataFormat()->setSuffix("K");
        chart.getYAxisDataFormat()->setDecimals(0);
        // The shared setup runs first, so that of a single chart can override it. An empty one is
        // skipped, as calling an empty std::function throws.
        for (const Set& action : {m_setAll, set}) {
            if (action)
                action(chart);
        }
        chart.setDataProvider(provider);
        chart.prepareData();
        chart.reloadData();
        return chart;
    }

private:
    Page& m_page;
    Set m_setAll;
    std::vector<std::unique_ptr<SampleAxisProvider>> m_providers;
};
