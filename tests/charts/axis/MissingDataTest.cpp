/*
 * Goes over the sample charts with some data marked as null and others as generated, and expects
 * that a chart does not ask its provider for the figures or the colour of those. StrictProvider
 * collects such questions while the chart is loaded, painted and hovered over, and the test
 * compares its set with an empty one.
 */
#include "charts/ShownChart.h"

#include <gtest/gtest.h>

#include <set>

namespace
{

/// Notes who is asked for in spite of it. Other hosts fail there.
class StrictProvider : public SampleAxisProvider
{
public:
    using SampleAxisProvider::SampleAxisProvider;

    double obtainValueData(CqChartDataUser* user, CqIndexPath path) override
    {
        return note(path), SampleAxisProvider::obtainValueData(user, path);
    }
    double obtainValueDataOpen(CqChartDataUser* user, CqIndexPath path) override
    {
        return note(path), SampleAxisProvider::obtainValueDataOpen(user, path);
    }
    bool obtainValueDataColor(CqChartDataUser* user, CqIndexPath path, CqColor& color) override
    {
        return note(path), SampleAxisProvider::obtainValueDataColor(user, path, color);
    }

    std::set<CqIndexPath> m_asked;

private:
    void note(const CqIndexPath& path)
    {
        const bool isDatum = path.size() > 1; // else the group of a bubble
        if (isDatum && (obtainValueDataIsNull(nullptr, path) || obtainValueDataIsGenerated(nullptr, path)))
            m_asked.insert(path);
    }
};

} // namespace

TEST(MissingData, areNotAskedFor)
{
    for (const Kind& kind : kinds()) {
        const std::unique_ptr<CqChartDataProvider> sample = kind.provide();
        // Kinds whose provider is of another class are skipped.
        const auto* const known = dynamic_cast<SampleAxisProvider*>(sample.get());
        if (!known)
            continue;
        SampleAxisTable table = known->m_table;
        for (std::size_t value = 0; value < table.values.size(); ++value) {
            // Each datum goes in with and without a group index, since it may be asked for as
            // {value, category} or, in a split chart, as {value, category, group}.
            table.nulls.insert({{value, 0}, {value, 0, 0}});
            table.gaps.insert({{value, 1}, {value, 1, 0}});
        }
        StrictProvider provider(table);
        ShownChart chart(kind);
        chart.load(provider);
        chart.paint();
        for (int x = 40; x < 350; x += 20)
            chart.hover(x, 150);
        EXPECT_EQ(provider.m_asked, std::set<CqIndexPath>()) << kind.name;
    }
}
