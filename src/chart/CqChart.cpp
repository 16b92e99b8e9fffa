/*
 * Keeps what charts have in common around their plot: title, legend, toolbox, tooltips, words in
 * the host's language and the settings that are saved. One table of fields serves writing, reading
 * and the takeover of settings from another chart, so a key behaves alike in these three. Setters
 * change a member or a child and mark the layout where needed; the work follows at the next
 * layout. Calls into the host may delete the chart, so methods that make them hold a `CqAlive` on
 * it and test that before they touch a member again.
 */
#include "chart/CqChart.h"

#include "chart/CqCalendarWords.h"
#include "chart/CqChartDataUser.h"
#include "chart/CqChartLabel.h"
#include "chart/CqProviderUse.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqSide.h"
#include "foundation/CqText.h"
#include "foundation/CqTolerance.h"
#include "host/CqControl.h"
#include "host/CqDiagram.h"
#include "host/CqGlobalContextMenuEventDiagram.h"
#include "host/CqGlobalControlSpaceEventDiagram.h"
#include "host/CqRestingPointer.h"
#include "host/CqSpaceConversions.h"
#include "render/CqImageResourceProvider.h"
#include "scene/CqParts.h"
#include "serialization/CqTextLooks.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqGlobalHint.h"
#include "widgets/CqLegend.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>
#include <utility>

namespace
{

constexpr int titleFontSize = 18; // pixels
constexpr const char* placeOfOtherKindsKey = "m_hasLegendPlaceOfOtherKinds";

/// In how many charts each image provider stands.
std::unordered_map<CqImageResourceProvider*, int>& imageProviderUses()
{
    // Allocated once and never destroyed, so that a chart which dies while the program exits still
    // finds the map.
    static auto& uses = *new std::unordered_map<CqImageResourceProvider*, int>;
    return uses;
}

/// True when no chart has it any more.
bool endImageProviderUse(CqImageResourceProvider* provider)
{
    // A provider that was never counted gives false, too, so the caller deletes nothing. With two
    // charts, the first call takes 2 to 1 and gives false; the second takes 1 to 0, drops the
    // entry and gives true.
    const auto use = imageProviderUses().find(provider);
    if (use == imageProviderUses().end() || --use->second > 0)
        return false;
    imageProviderUses().erase(use);
    return true;
}

} // namespace

// The data user is stored and not called here, since it may be a part of this same object whose
// constructor hasn't run yet.
CqChart::CqChart(CqChartDataUser* dataUser)
    : m_title(new CqChartLabel),
      m_defaultColorSeries(std::begin(cqSeriesColors), std::end(cqSeriesColors)),
      m_chartLegend(new CqLegend),
      m_toolbox(new CqChartToolbox),
      m_dataUser(dataUser)
{
    // With an alpha of 0, a new chart doesn't hide charts behind it from the pointer: `isOpaqueAt`
    // asks for an alpha of about 1.
    setBackgroundColor({255, 255, 255, 0.0});
    setAlign(CqAlign::Custom);
    setPadding({1, 1, 1, 1});

    addChild(m_title);
    CqTextProperty property = m_title->getTextProperty();
    property.font.fontSize = titleFontSize;
    property.textOption = CqTextOption::SingleLineEllipsis;
    property.color = cqTitleColor;
    m_title->setTextProperty(property);
    m_title->setGround({}, cqTitleColor);

    addChild(m_chartLegend);
    m_chartLegend->setArrangement(CqArrangement::Horizontal);
    m_chartLegend->setShowHint(true);

    addChild(m_toolbox);
    // Hidden until `pointerMoved` has asked the data user and prepared it.
    m_toolbox->setVisible(false);

    parts()
        .fixed(m_title, "m_title")
        .fixed(m_chartLegend, "m_chartLegend")
        .fixed(m_toolbox, "m_toolbox")
        .wired([this] { wireParts(); });
    // `parts()` gets the same function as a callback; this call wires the children that the
    // constructor has just made.
    wireParts();
}

// Must bear being called repeatedly, and for children other than those of the constructor: it sets
// everything anew from the present members and adds nothing up.
void CqChart::wireParts()
{
    m_chartLegend->setDelegate(this);
    // A text brings also those that the host has replaced.
    parts().dropOthersOf<CqChartToolbox>(*this);
    setFrontChild(m_toolbox); // chart kinds add their children later
    m_toolbox->setAfterCloseMenuEvent([this](CqPoint point) { toolboxMenuClosed(point); });
    if (!isPointedAt())
        m_toolbox->close(); // it was shown where the text comes from
}

CqChart::~CqChart()
{
    resetMouseOvering();
    // Out of the page first: hiding a tooltip paints it, and this is no whole chart any more.
    if (CqObject* const parent = getParent())
        parent->removeChild(this);
    // The list is emptied before the first call, so whatever comes back to this chart from
    // `hideHint` finds no entry to hide twice. A diagram that has died meanwhile is skipped.
    for (const ShownHint& hint : std::exchange(m_shownHints, {}))
        if (hint.diagram)
            hint.diagram->hideHint(hint.info, nullptr);
    // Each provider set was counted in `setImageResourceProvider`, so true here means that no
    // other chart holds it.
    if (m_imageResourceProvider && endImageProviderUse(m_imageResourceProvider))
        delete m_imageResourceProvider;
}

// Words.

void CqChart::addWord(std::string& text, const std::string& word, const std::string& ending)
{
    // The address of `text` is kept for `reloadWords`, so the string must stay where it is for as
    // long as the chart lives. The answer is stored as a copy to tell later whether somebody else
    // has changed the text.
    text = cqLocalizeString(word) + ending;
    m_words.push_back({&text, word, ending, text});
}

bool CqChart::reloadWords()
{
    const CqAlive<CqChart> self(this);
    // Goes by index and fetches the entry again after the host has answered: a reference taken
    // before would dangle if the list grew during the call.
    for (std::size_t i = 0; self && i < m_words.size(); ++i) {
        const std::string question = m_words[i].word; // a copy: it outlives the chart
        const std::string answer = cqLocalizeString(question);
        if (!self)
            break;
        Word& word = m_words[i];
        // If "Sum" with the ending ":" was answered by "Total", the text is "Total:". While it
        // still reads so, a new answer "Summe" makes it "Summe:". Had the host written "Sales"
        // there, the comparison fails and "Sales" stays.
        if (*word.text == word.answer)
            *word.text = word.answer = answer + word.ending;
    }
    return static_cast<bool>(self);
}

std::shared_ptr<const CqCalendarWords> CqChart::obtainCalendarWords()
{
    if (m_calendarWords)
        return m_calendarWords;
    // The registered addresses point into this shared object, which the chart keeps and never
    // exchanges. `reloadWords` therefore changes the names in place, and whoever holds the pointer
    // sees the new ones.
    m_calendarWords = std::make_shared<CqCalendarWords>();
    const auto add = [this](auto& names) {
        for (std::string& name : names)
            addWord(name, std::string(name)); // a copy: it is what the host is asked for
    };
    add(m_calendarWords->months);
    add(m_calendarWords->shortMonths);
    add(m_calendarWords->weekdays);
    add(m_calendarWords->shortWeekdays);
    return m_calendarWords;
}

// Text.

const CqFields<CqChart>& CqChart::fields()
{
    const CqTextLooks<CqChart> title{
        [](CqChart& chart) { return chart.m_title->getTextProperty(); },
        [](CqChart& chart, const CqTextProperty& looks) { chart.m_title->setTextProperty(looks); }};
    /// A setter of the chart that leaves the layout to the text's reaction.
    constexpr auto andLayout = [](auto setter) {
        // The plain setters behind these keys mark no layout themselves, so a text that moves the
        // title would otherwise show no change.
        return [setter](CqChart& chart, auto value) {
            std::invoke(setter, chart, value);
            chart.setRequireToVerifyLayout(true);
        };
    };
    // Built once and shared by all charts. The keys are the format of saved pages: with another
    // name, a value from an older text is no longer found.
    static const CqFields<CqChart> rows{
        {"m_title", &CqChart::m_title},
        {"m_showTitle", [](CqChart& chart) { return chart.m_title->getVisible(); },
         [](CqChart& chart, bool show) { chart.m_title->setVisible(show); }},
        {"m_titleValue", [](CqChart& chart) { return chart.m_title->getText(); },
         [](CqChart& chart, const std::string& text) { chart.m_title->setText(text); }},
        {"m_titleDefaultValue", [](CqChart& chart) { return chart.m_title->getDefaultText(); },
         [](CqChart& chart, const std::string& text) { chart.m_title->setDefaultText(text); }},
        title.fontSize("m_titleFontSize"),
        title.fontName("m_titleFontName"),
        title.color("m_titleFontColor"),
        {"m_titlePosition", &CqChart::m_titlePosition, andLayout(&CqChart::setTitlePosition)},
        {"m_titleHorizontalAlign", &CqChart::m_titleHorizontalAlign,
         andLayout(&CqChart::setTitleHorizontalAlign)},
        {"m_titleVerticalAlign", &CqChart::m_titleVerticalAlign, andLayout(&CqChart::setTitleVerticalAlign)},
        {"m_remarks", &CqChart::m_remarks},
        {"m_defaultColor", &CqChart::m_defaultColor, &CqChart::setDefaultColor},
        {"m_defaultColorSeries", &CqChart::m_defaultColorSeries, &CqChart::setDefaultColorSeries},
        {"m_chartLegend", &CqChart::m_chartLegend},
        {"m_showChartLegend", &CqChart::getShowChartLegend, &CqChart::setShowChartLegend},
        {"m_chartLegendPosition", &CqChart::m_chartLegendPosition, &CqChart::setChartLegendPosition},
        {"m_chartLegendHorizontalAlign",
         [](CqChart& chart) { return chart.m_chartLegend->getHorizontalAlign(); },
         &CqChart::setChartLegendHorizontalAlign},
        {"m_chartLegendVerticalAlign", [](CqChart& chart) { return chart.m_chartLegend->getVerticalAlign(); },
         &CqChart::setChartLegendVerticalAlign},
        {"m_chartLegendLabelColor", &CqChart::getChartLegendLabelColor, &CqChart::setChartLegendLabelColor},
        {"m_toolbox", &CqChart::m_toolbox},
        {"m_showOnlyTopX", &CqChart::m_showOnlyTopX},
        {"m_topXItemsToShow", &CqChart::m_topXItemsToShow},
    };
    return rows;
}

void CqChart::customSerialize()
{
    CqObject::customSerialize();
    fields().serialize(*this, *this);
    // Written only when true; `customDeserialize` relies on that and takes a missing key for
    // false.
    if (m_hasPlaceOfOtherKinds)
        serializeValue(placeOfOtherKindsKey, true);
}

std::string CqChart::customSerializeTypeID()
{
    return "CqChart";
}

bool CqChart::customDeserialize()
{
    bool isComplete = CqObject::customDeserialize();
    // `&=` doesn't cut short: the fields are read even where the base class has reported something
    // incomplete.
    isComplete &= fields().deserialize(*this, *this);
    // Reading may have deleted the chart, so nothing below may run then.
    if (hasDiedInRead())
        return false;
    // A text without the key means false. Without this step, a chart that had the flag before
    // would keep it.
    if (readsObjects())
        m_hasPlaceOfOtherKinds = false;
    deserializeValue(placeOfOtherKindsKey, m_hasPlaceOfOtherKinds);
    // Not for each write by key path: a menu of the toolbox may have made it.
    CqJsonObject* toolbox = nullptr;
    if (deserializeObjectWeakRef("m_toolbox", toolbox) && m_toolbox->getVisible() && shouldShowToolbox()) {
        m_toolbox->setDataUser(m_dataUser);
        m_toolbox->prepare(); // last: the host may delete the chart in it
    }
    return isComplete;
}

// Works in layers: looks first, then content for `All`, then title colour and legend, which need
// more than a copy, and at last the chart kind's own part, which can thus override what was set
// before.
void CqChart::customResetProperties(CqChartResetType type, CqChart* other)
{
    if (!other)
        return;
    // What belongs to the content rather than to the looks: copied for `All` alone.
    static const std::initializer_list<std::string_view> contentKeys{"m_titleValue", "m_showOnlyTopX",
                                                                     "m_topXItemsToShow"};
    static const CqFields<CqChart> contents = fields().only(contentKeys);
    static const CqFields<CqChart> rest = fields().without(contentKeys);
    // Left out are texts that stay with this chart, and the legend's visibility and position,
    // which are decided further below.
    static const CqFields<CqChart> looks =
        rest.without({"m_titleDefaultValue", "m_remarks", "m_showChartLegend", "m_chartLegendPosition"});
    // For a pair where one chart uses the default colour as the ground of cells and the other for
    // a series: there, the colour would land in the wrong role.
    static const CqFields<CqChart> looksOfOtherKind = looks.without({"m_defaultColor"});
    setBackgroundColor(other->getBackgroundColor());
    setShowBorder(other->getShowBorder());
    setBorderColor(other->getBorderColor());
    setPadding(other->getPadding());
    (isDefaultColorGround() == other->isDefaultColorGround() ? looks : looksOfOtherKind)
        .assign(*this, *other);
    if (type == CqChartResetType::All)
        contents.assign(*this, *other);
    // Comes after the fields were assigned, as these have already copied the title's colour. If
    // that was merely the other chart's default, this chart's default replaces it; a colour that
    // differs from the default goes along unchanged.
    CqTextProperty title = other->m_title->getTextProperty();
    // It gives way on dark pages, but each kind knows only its own.
    if (title.color == other->m_title->getDefaultColor())
        title.color = m_title->getDefaultColor();
    m_title->setTextProperty(title);
    // Sets the legend directly and not through the virtual `setShowChartLegend`; the layout is
    // marked at the end for everything together.
    m_chartLegend->setVisible(other->getShowLegendOfOtherKinds());
    takeOverLegendPosition(*other);
    _customResetProperties(type, other);
    setRequireToVerifyLayout(true);
}

// Settings.

bool CqChart::getShowChartLegend() const
{
    return m_chartLegend->getVisible();
}

void CqChart::setShowChartLegend(bool show)
{
    m_chartLegend->setVisible(show);
    setRequireToVerifyLayout(true);
}

void CqChart::setChartLegendPosition(CqPosition position)
{
    // A position that is neither above or below nor beside leaves the arrangement of the entries
    // as it was.
    m_chartLegendPosition = position;
    if (cqIsAboveOrBelow(position))
        m_chartLegend->setArrangement(CqArrangement::Horizontal);
    else if (cqIsBeside(position))
        m_chartLegend->setArrangement(CqArrangement::Vertical);
    setRequireToVerifyLayout(true);
}

void CqChart::setUsualLegendPosition(CqPosition position)
{
    // Both positions become equal, so the legend doesn't count as placed by this, unless the flag
    // says so.
    m_usualLegendPosition = position;
    setChartLegendPosition(position);
}

bool CqChart::isLegendPlaced() const
{
    return m_hasPlaceOfOtherKinds || m_chartLegendPosition != m_usualLegendPosition;
}

// Say this kind usually has its legend at the right, the other one at the top. An unplaced one at
// the top is ignored. One placed at the bottom is taken over, and differs from the usual place by
// itself. One placed at the right looks like this kind's usual place, so the flag must remember
// that somebody chose it.
void CqChart::takeOverLegendPosition(const CqChart& other)
{
    if (!other.isLegendPlaced() && other.m_usualLegendPosition != m_usualLegendPosition)
        return;
    // Elsewhere, the position itself tells.
    m_hasPlaceOfOtherKinds = other.isLegendPlaced() && other.m_chartLegendPosition == m_usualLegendPosition;
    setChartLegendPosition(other.m_chartLegendPosition);
}

void CqChart::setChartLegendVerticalAlign(CqPosition align)
{
    m_chartLegend->setVerticalAlign(align);
}

void CqChart::setChartLegendHorizontalAlign(CqPosition align)
{
    m_chartLegend->setHorizontalAlign(align);
}

CqColor CqChart::getChartLegendLabelColor()
{
    return m_chartLegend->getLabelColor();
}

void CqChart::setChartLegendLabelColor(CqColor color)
{
    m_chartLegend->setLabelColor(color);
    m_chartLegend->setRequireToVerifyLayout(true);
}

void CqChart::setDefaultColor(CqColor color)
{
    // `std::exchange` gives the former colour, so setting the same one again asks for no reload of
    // colours.
    if (std::exchange(m_defaultColor, color) != color)
        requireColors();
}

void CqChart::setDefaultColorSeries(std::vector<CqColor> colors)
{
    if (m_defaultColorSeries == colors)
        return;
    m_defaultColorSeries = std::move(colors);
    requireColors();
}

void CqChart::requireColors()
{
    m_requireColors = true;
    setRequireToVerifyLayout(true);
}

void CqChart::setToolbox(CqChartToolbox* toolbox)
{
    if (!toolbox)
        return;
    m_toolbox = toolbox;
    setFrontChild(toolbox);
}

void CqChart::setImageResourceProvider(CqImageResourceProvider* provider)
{
    // Counts the new one before letting go of the old one. If the same provider is set again, its
    // count goes from 1 to 2 and back to 1; the other way round, it would drop to 0 and lose its
    // entry in between. The result for the old one is ignored, since a replaced provider belongs
    // to the caller.
    if (provider)
        ++imageProviderUses()[provider];
    if (m_imageResourceProvider)
        endImageProviderUse(m_imageResourceProvider);
    m_imageResourceProvider = provider;
}

// Entries for the legend: none.

std::size_t CqChart::obtainLegendCellSize()
{
    // With no entries, the following functions give mere placeholders. A kind that has entries
    // overrides them together with this one.
    return 0;
}

std::string CqChart::obtainLegendLabel(std::size_t)
{
    return {};
}

CqSymbolStyle CqChart::obtainLegendSymbolStyle(std::size_t)
{
    return CqSymbolStyle::Rectangle;
}

bool CqChart::obtainLegendSymbolColor(std::size_t, CqColor&)
{
    return false;
}

// Charts in front.

namespace
{

/// Whether a chart hides what lies behind the node there.
bool isOpaqueAt(CqObject& node, CqPoint point)
{
    // A chart decides for itself, by its ground or a toolbox item under the point. Other nodes
    // count as see-through, and their children are asked in turn, each in its own coordinates;
    // what sticks out of its parent's rectangle isn't found.
    if (!node.ptInRect(point))
        return false;
    if (auto* const chart = dynamic_cast<CqChart*>(&node)) {
        CqChartToolbox& toolbox = *chart->getToolbox();
        return chart->getBackgroundColor().A > 1.0 - cqTolerance
            || (toolbox.getVisible() && toolbox.isOverItem(chart->translatePointToChild(point, &toolbox)));
    }
    return std::ranges::any_of(node.getChildren(), [&](CqObject* child) {
        return isOpaqueAt(*child, node.translatePointToChild(point, child));
    });
}

} // namespace

// Climbs from the chart to the root. On each level, the siblings after the present node stand in
// front of it. With the children chart A, panel, chart C, a point on A is tested against the panel
// and C; an opaque chart within the panel is enough to give false.
bool CqChart::isHitAt(CqPoint point)
{
    if (!ptInRect(point))
        return false;
    CqObject* behind = this;
    while (CqObject* const above = behind->getParent()) {
        // Must come before the siblings are asked, as these translate from the parent's
        // coordinates.
        point = behind->translatePointToParent(point, above);
        const std::vector<CqObject*>& siblings = above->getChildren();
        const auto place = std::ranges::find(siblings, behind);
        const auto hides = [&](CqObject* front) {
            return isOpaqueAt(*front, above->translatePointToChild(point, front));
        };
        if (place != siblings.end() && std::any_of(std::next(place), siblings.end(), hides))
            return false;
        behind = above;
    }
    return true;
}

// clang-format off
bool CqChart::shouldTriggerMouseDown(CqEvent event)        { return isHitAt(event.getMousePoint()); }
bool CqChart::shouldTriggerMouseMove(CqEvent event)        { return isHitAt(event.getMousePoint()); }
bool CqChart::shouldTriggerMouseEnter(CqEvent event)       { return isHitAt(event.getMousePoint()); }
bool CqChart::shouldTriggerMouseWheel(CqEvent event)       { return isHitAt(event.getMousePoint()); }
bool CqChart::shouldTriggerMouseDoubleClick(CqEvent event) { return isHitAt(event.getMousePoint()); }
// clang-format on

// The toolbox.

/// Not when the host has deleted the chart instead.
bool CqChart::shouldShowToolbox()
{
    const CqAlive<CqChart> self = this;
    const CqProviderUse provider(m_dataUser);
    // `self` is tested last, after the host's answer: a yes from a host that has deleted the chart
    // still gives false.
    return provider && provider->obtainDataShouldShowToolbox(m_dataUser, nullptr) && self;
}

// Gives false on every path. The order matters: the host is asked first, an outdated toolbox is
// closed even when none is offered, and a visible one isn't prepared again with each move.
bool CqChart::pointerMoved(CqEvent)
{
    const CqAlive<CqChart> self = this;
    const bool isOffered = shouldShowToolbox();
    if (self && m_toolbox->isOutdated())
        m_toolbox->close();
    if (!self || !isOffered)
        return false;
    m_toolbox->setDataUser(m_dataUser);
    if (m_toolbox->getVisible())
        return false;
    m_toolbox->prepare();
    // Preparing may also have ended in the deletion of the chart, and the next lines use its
    // members.
    if (!self)
        return false;
    m_toolbox->setVisible(true);
    m_toolbox->layout();     // the event goes on to its buttons
    m_toolbox->invalidate(); // only now: each move would repaint all of the chart's width
    return false;
}

void CqChart::pointerLost()
{
    // A pinned toolbox stays, and so does that of a chart without a data user.
    if (m_dataUser && !m_toolbox->getPinToolbox())
        m_toolbox->close();
}

// The point comes in the toolbox's coordinates and is compared with the chart's rectangle, so it
// is translated first.
void CqChart::toolboxMenuClosed(CqPoint point)
{
    // Over the menu, the pointer may have come back from elsewhere: then no leave follows.
    if (!isPointedAt() || !ptInRect(m_toolbox->translatePointToParent(point, this)))
        m_toolbox->close();
}

// Tooltips.

bool CqChart::hideHints()
{
    // The tooltip under the pointer is shared by the whole program, so it is touched only if it
    // stands within this chart. Ending the search here is what sets this apart from
    // `withdrawHints`, after which it may come back.
    if (cqGlobalHint.isShownWithin(this))
        cqRestingPointer.stopLooking();
    return withdrawHints();
}

bool CqChart::withdrawHints()
{
    const CqAlive<CqChart> self = this;
    // The loop runs over the list taken out of the chart, so it can go on even if one of the calls
    // deletes the chart.
    for (const ShownHint& hint : std::exchange(m_shownHints, {}))
        if (hint.diagram)
            hint.diagram->setHintHidden(hint.info);
    if (self && cqGlobalHint.isShownWithin(this))
        cqGlobalHint.withdraw(true);
    return static_cast<bool>(self);
}

// Those of linked highlights.

CqGlobalControlSpaceEventDiagram* CqChart::findHintDiagram()
{
    // Null while the chart stands in no diagram; then linked tooltips aren't shown.
    const CqDiagram* const diagram = cqDiagramAround(getParent());
    return diagram ? diagram->getGlobalControlSpaceEventDiagram() : nullptr;
}

void CqChart::showLinkedHighlightHint(CqHintInfo* hintInfo, CqObject* object, CqPoint point,
                                      CqControl* control)
{
    CqGlobalControlSpaceEventDiagram* const diagram = findHintDiagram();
    if (!diagram || !object || CqGlobalContextMenuEventDiagram::isShowingAbove(this, control))
        return;
    // A tooltip that has lost its words is taken away, along with its entry, instead of being
    // shown empty.
    if (hintInfo && !hintInfo->hasWords())
        return hideLinkedHighlightHint(hintInfo, control);
    // Found by address: showing the same tooltip again updates its diagram and adds no second
    // entry, so that hiding it once is enough.
    const auto shown = std::ranges::find(m_shownHints, hintInfo, &ShownHint::info);
    if (shown == m_shownHints.end())
        m_shownHints.push_back({hintInfo, diagram});
    else
        shown->diagram = diagram;
    // The chart's rectangle goes into the coordinates of `object`, in which the point is given,
    // too.
    diagram->showHint(hintInfo, object, point, translateRect(getBoundingRect(), this, object), control);
}

void CqChart::hideLinkedHighlightHint(CqHintInfo* hintInfo, CqControl* control)
{
    // Where it shows: the chart may have left the page since.
    const auto shown = std::ranges::find(m_shownHints, hintInfo, &ShownHint::info);
    CqGlobalControlSpaceEventDiagram* diagram = nullptr;
    if (shown == m_shownHints.end()) {
        // Without an entry, the diagram around the chart is asked instead.
        diagram = findHintDiagram();
    } else {
        // Taken before the entry is erased, as `shown` is invalid afterwards. It is null if the
        // diagram has died since.
        diagram = shown->diagram.get();
        m_shownHints.erase(shown);
    }
    if (diagram)
        diagram->hideHint(hintInfo, control);
}
