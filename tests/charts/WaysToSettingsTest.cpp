/*
 * Checks that a chart looks the same however its settings have come to it. In each round, Host
 * makes the same random settings at two Pages: at the plain one by setters before its data, at the
 * other one by setter, key path or JSON text, with loads, layouts, undos and reopenings in
 * between. Both are loaded at the end and their visible trees compared as text. All rounds share
 * one random generator with its default seed, so each run takes the same course, and the story
 * tells it when a round fails.
 */
#include "charts/axis/AxisChartPage.h"
#include "cq.h"
#include "scene/CqTreePrinter.h"

#include <gtest/gtest.h>

#include <functional>
#include <iterator>
#include <random>
#include <sstream>
#include <string>
#include <vector>

namespace
{

/// What a host sets at a value axis, and its key in the chart's text.
struct Setting
{
    const char* key;
    // A double serves for all setters, as std::function converts it to what each one takes: 0 and
    // 1 become false and true for a flag. Only key path and text need isFlag to choose the right
    // type.
    std::function<void(CqAxisProperty&, double)> set;
    std::vector<double> choices;
    bool isFlag = false;
};

const std::vector<Setting>& settings()
{
    using P = CqAxisProperty;
    // The first two must stay the ends of the range, because the test picks one of them by an
    // index below 2. A choice that stands twice is twice as likely: the automatic range is
    // switched off in two of three picks.
    static const std::vector<Setting> all{
        {"m_customMinAxisValue", &P::setCustomMinAxisValue, {-20, 5, 10}},
        {"m_customMaxAxisValue", &P::setCustomMaxAxisValue, {50, 100, 200.5}},
        {"m_autoAxisRange", &P::setAutoAxisRange, {0, 0, 1}, true},
        {"m_autoAxisTicks", &P::setAutoAxisTicks, {0, 1}, true},
        {"m_customAxisTickInterval", &P::setCustomAxisTickInterval, {7, 25}},
        {"m_axisPossibleTickCount", &P::setAxisPossibleTickCount, {3, 9}},
        {"m_isStacked", &P::setIsStacked, {0, 1}, true},
        {"m_is100PercentStacked", &P::setIs100PercentStacked, {0, 1}, true},
    };
    return all;
}

// Gives null for a chart with a single value axis. Host::set dereferences the result, so it may be
// asked for the second axis only where there is one.
CqAxisProperty* secondAxis(CqXYAxisChart& chart)
{
    if (auto* const tornado = dynamic_cast<CqTornadoChart*>(&chart))
        return tornado->getSecondaryYAxisProperty();
    auto* const lines = dynamic_cast<CqTwoAxisChart*>(&chart);
    return lines ? lines->getSecondaryYAxisProperty() : nullptr;
}

/// A chart whose data may come before its settings, between them or after them.
class Page
{
public:
    using Create = CqXYAxisChart* (*)();

    Page(Create create, const SampleAxisTable& data) : m_create(create), m_provider(data)
    {
        m_context.addDiagram(m_diagram);
        addChart();
    }

    CqXYAxisChart& chart() { return *m_chart; }
    void load()
    {
        // Lets reopen give data to the new chart only if the old one had them.
        m_isLoaded = true;
        CqChartDataUser& user = *m_chart->getDataUser();
        user.setDataProvider(&m_provider);
        user.prepareData();
        user.reloadData();
        m_diagram->layout();
    }
    /// As the next session does.
    void reopen(const std::string& text)
    {
        // The chart leaves the diagram before it's deleted, so that no pointer to it stays there.
        // References from chart() are invalid afterwards, and the text must have been taken from
        // the old chart before.
        m_diagram->removeChild(m_chart);
        delete m_chart;
        addChart();
        read(text);
        if (m_isLoaded)
            load();
    }
    void read(const std::string& text)
    {
        CqJsonObjectFactory factory;
        m_chart->loadJsonString(text, &factory);
    }
    /// All that is visible.
    std::string look()
    {
        // Settings may have changed since the last layout.
        m_diagram->layout();
        std::istringstream tree(CqTreePrinter::print(*m_chart));
        std::string visible;
        std::size_t hidden = std::string::npos; // how deep the hidden node stands
        for (std::string line; std::getline(tree, line);) {
            const std::size_t depth = line.find_first_not_of(' ');
            // While nothing is hidden, the variable is npos and each line gets here. After a
            // hidden node at depth 4, lines at depth 6 are left out, and the next one at 4 or less
            // is looked at anew, since it may be hidden itself.
            if (depth <= hidden)
                hidden = line.ends_with(" hidden") ? depth : std::string::npos;
            if (hidden == std::string::npos)
                visible += line + '\n';
        }
        return visible;
    }

private:
    // Each new chart gets the same size, so that reopening alone doesn't change the look.
    void addChart()
    {
        m_chart = m_create();
        m_diagram->addChild(m_chart);
        m_chart->setRect({0, 0, 400, 300});
    }

    Create m_create;
    SampleAxisProvider m_provider;
    // Has to stand before m_diagram, whose initializer uses its address: members are initialized
    // in the order of their declaration.
    CqContext m_context;
    CqDiagram* m_diagram = new CqDiagram(&m_context);
    CqXYAxisChart* m_chart = nullptr;
    bool m_isLoaded = false;
};

/// Sets the same at two charts: at one before its data and by setters alone, at the other one in any way.
class Host
{
public:
    Host(Page& plain, Page& other, std::minstd_rand& random)
        : m_plain(plain), m_other(other), m_random(random)
    {
    }

    std::string story; ///< of the other chart

    void set(const Setting& setting, bool isSecond)
    {
        // Drawn once, so that both charts get the same value.
        const double value = setting.choices[below(setting.choices.size())];
        const std::string key = setting.key + std::string(isSecond ? "_YAXIS_SECONDARY" : "_YAXIS");
        // For a maximum of 200.5 at the second axis, this becomes
        // "m_customMaxAxisValue_YAXIS_SECONDARY":200.5. Flags are written as true or false, as
        // JSON has them.
        std::ostringstream text;
        text << std::boolalpha << '"' << key << "\":";
        setting.isFlag ? text << (value != 0.0) : text << value;

        const auto setAt = [&](CqXYAxisChart& chart) {
            setting.set(isSecond ? *secondAxis(chart) : *chart.getYAxisProperty(), value);
        };
        setAt(m_plain.chart());
        // Asked for at each call, since a pause may have replaced the chart.
        CqXYAxisChart& chart = m_other.chart();
        const std::pair<const char*, std::function<void()>> ways[] = {
            {"setter ", [&] { setAt(chart); }},
            {"key path ",
             [&] { setting.isFlag ? chart.updateValue(key, value != 0.0) : chart.updateValue(key, value); }},
            {"text ", [&] { chart.loadJsonStringProperties('{' + text.str() + '}', nullptr); }},
        };
        // The list holds functions, so nothing has happened to the other chart until the chosen
        // one is applied.
        const auto& [name, apply] = ways[below(std::size(ways))];
        story += name + text.str() + ", ";
        apply();
    }
    /// What shouldn't matter.
    void pause()
    {
        const std::pair<const char*, std::function<void()>> events[] = {
            {"load", [&] { m_other.load(); }},
            {"layout", [&] { m_other.look(); }},
            {"undo", [&] { m_other.read(m_other.chart().obtainJsonString()); }},
            {"reopen", [&] { m_other.reopen(m_other.chart().obtainJsonString()); }},
            {"reopen without defaults",
             [&] { m_other.reopen(m_other.chart().obtainJsonStringNoDefaults()); }},
        };
        // Draws from twice as many numbers as there are events, so about half of the pauses do
        // nothing.
        if (const std::size_t event = below(2 * std::size(events)); event < std::size(events)) {
            story += events[event].first + std::string(", ");
            events[event].second();
        }
    }
    // From 0 to count - 1. The count must not be 0, as it's the divisor.
    std::size_t below(std::size_t count) { return m_random() % count; }

private:
    Page& m_plain;
    Page& m_other;
    std::minstd_rand& m_random;
};

template<class Chart>
CqXYAxisChart* make()
{
    return new Chart;
}

SampleAxisTable piles()
{
    // The zeros only make table create two categories, c0 and c1. Two numbers for each category
    // then replace them: value "a" has 20 and 30 in c0, one for each group.
    SampleAxisTable data = table({value("a", {0, 0}), value("b", {0, 0})});
    data.values[0].data = {{20, 30}, {15, 64}};
    data.values[1].data = {{12, 31}, {41, 8}};
    data.groups = {"x", "y"};
    data.groupsOfCategories = {{0, 1}, {0, 1}};
    return data;
}

} // namespace

// Setter, key path and text, before the data, between two loads and after them.
TEST(WaysToSettings, leadToTheSameChart)
{
    using enum CqAxisChartType;
    const std::vector<double> first{32, 79, 55}, second{81, 12, 140};
    const struct
    {
        const char* name;
        Page::Create create;
        SampleAxisTable data;
    } kinds[] = {
        {"bars", make<CqBarChart>, table({value("a", first), value("b", second)})},
        {"tornado", make<CqTornadoChart>, table({value("a", first), value("b", second)})},
        {"tornado with piles", make<CqTornadoChart>, piles()},
        {"lines", make<CqLineChart>, table({value("a", first, Line), value("b", second, Line)})},
        {"bars and lines", make<CqLineBarChart>, table({value("a", first), value("b", second, Line)})},
    };
    std::minstd_rand random;
    for (const auto& kind : kinds) {
        for (int round = 0; round < 40; ++round) {
            Page plain(kind.create, kind.data), other(kind.create, kind.data);
            Host host(plain, other, random);
            const bool isTornado = dynamic_cast<CqTornadoChart*>(&plain.chart());
            const bool hasTwo = secondAxis(plain.chart());
            // A range without an end of the host stays as it is when it's switched off: then, time matters.
            for (const bool isSecond : {false, true})
                if (!isSecond || (hasTwo && !isTornado))
                    host.set(settings()[host.below(2)], isSecond);
            for (std::size_t steps = 1 + host.below(6); steps > 0; --steps) {
                host.pause();
                // Where there is a second axis, about one step in three goes to it. Otherwise, no
                // number is drawn for that question.
                host.set(settings()[host.below(settings().size())], hasTwo && host.below(3) == 0);
            }
            host.pause();
            // The first data for the plain chart, after all of its settings. The other one may
            // have been loaded several times by now.
            plain.load();
            other.load();
            EXPECT_EQ(other.look(), plain.look()) << kind.name << ": " << host.story;
        }
    }
}
