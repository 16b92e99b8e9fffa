/*
 * Builds the tree of scroll view, background panel and nine regions, and keeps formats and data
 * bars by field across loads. Preparing data brings back the settings of returning fields, so that
 * hosts can change them; the reload then makes what is missing and moves settings without a field
 * to the absent lists. The first row and column dimensions have two fixed format objects, whose
 * settings are saved to and loaded from the map as other fields take these places. Changes made
 * through the objects call back to ask for a layout.
 */
#include "charts/table/CqTableChart.h"

#include "chart/CqChartDataPath.h"
#include "charts/table/CqTableBackgroundPanel.h"
#include "charts/table/CqTableColumnHeaderPanel.h"
#include "charts/table/CqTableWidths.h"
#include "foundation/CqText.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>

namespace
{

const std::string databarPrefix = "m_databars.";
constexpr int lineMargin = 8;
// Limit for each absent list. With 205 entries, the 5 that were set aside first are dropped.
constexpr std::size_t mostAbsent = 200;

/// Whether anything in it isn't as in a new one.
bool hasSettings(CqChartDataFormat& format)
{
    // Made once and never destroyed, so that a call during exit still finds it.
    static const auto& fresh = *new std::string(CqChartDataFormat().obtainJsonStringProperties());
    return format.obtainJsonStringProperties() != fresh;
}

bool hasSettings(CqTableDatabarInfo& info)
{
    CqTableDatabarInfo fresh;
    fresh.setMinValue(info.getMinValue()); // the range comes from the data
    fresh.setMaxValue(info.getMaxValue());
    return info.obtainJsonStringProperties() != fresh.obtainJsonStringProperties();
}

/// To the others, where their fields are there again.
template<class T>
void bringBack(CqTableAbsent<T>& absent, CqTableSettings<T>& settings, const std::set<std::string>& keys)
{
    // Where the settings already have the key, they win: `insert` then hands the node back in its
    // result, and it is destroyed with that. Either way the entry is empty afterwards.
    for (auto& entry : absent)
        if (keys.contains(entry.key()))
            settings.insert(std::move(entry));
    // Empty handles must not stay, as the next pass calls `key()` on every entry, which an empty
    // one doesn't allow.
    std::erase_if(absent, [](const auto& entry) { return entry.empty(); });
}

/// Those that belong to none of these.
template<class T>
void setAside(CqTableSettings<T>& settings, CqTableAbsent<T>& absent, const std::set<std::string>& keys)
{
    // Steps on before the entry is extracted, because extracting invalidates the iterator to it.
    for (auto next = settings.begin(); next != settings.end();) {
        const auto entry = next++;
        if (keys.contains(entry->first))
            continue;
        // An older entry of the same key goes even if the present settings turn out to be as new,
        // or it would later bring back what has been undone.
        std::erase_if(absent, [&](const auto& former) { return former.key() == entry->first; });
        // The node moves without a copy, so an object with settings keeps its address while it is
        // away. One without any is destroyed here.
        auto node = settings.extract(entry);
        if (hasSettings(*node.mapped()))
            absent.push_back(std::move(node));
    }
    // Some hosts name their fields anew at each load.
    if (absent.size() > mostAbsent)
        absent.erase(absent.begin(), absent.end() - mostAbsent);
}

} // namespace

// The widths refer to the ruler, which is declared before them and so exists first. Both format
// members are built earlier than the widths that their callback uses, so the callback mustn't run
// before the initialisers are through.
CqTableChart::CqTableChart()
    : CqChart(this),
      CqTableChartDataUser(this),
      CqPropertyAccessor(this),
      CqChartDataAction(this),
      m_fontName(CqTextProperty().font.fontName),
      m_rowDataFormat(this, [this] { formatHasChanged(); }),
      m_columnDataFormat(this, [this] { formatHasChanged(); }),
      m_scrollView(new CqVirtualScrollView),
      m_backgroundPanel(new CqTableBackgroundPanel),
      m_leftTopPanel(new CqTablePanel),
      m_leftBottomPanel(new CqTablePanel),
      m_rightTopPanel(new CqTableColumnHeaderPanel),
      m_rightBottomPanel(new CqTablePanel),
      m_topPanel(new CqTableColumnHeaderPanel),
      m_leftPanel(new CqTablePanel(this)),
      m_bottomPanel(new CqTablePanel),
      m_rightPanel(new CqTablePanel(this)),
      m_contentPanel(new CqTablePanel(this)),
      m_widths(std::make_unique<CqTableWidths>(*this, m_ruler))
{
    for (std::string* label : {&m_totalRowLabel, &m_totalColumnLabel})
        addWord(*label, "Total");
    for (std::string* label : {&m_rowSubtotalLabel, &m_columnSubtotalLabel})
        addWord(*label, "Subtotal");
    m_defaultColor = {255, 255, 255};
    m_scrollView->setAlign(CqAlign::Client);
    m_scrollView->setAlwaysShowScrollBar(true);
    m_scrollView->setAutoJumpOut(true);
    addChild(m_scrollView);
    m_scrollView->getContentView()->addChild(m_backgroundPanel);
    for (CqTablePanel* region : regions())
        m_backgroundPanel->addChild(region);

    // In the order of the tree: no text has names for them.
    parts().fixed(m_scrollView).fixed(m_backgroundPanel);
    // The same order as in `regions()`, by which the loop above adds the children. Change both
    // together.
    parts().fixed(m_leftTopPanel).fixed(m_topPanel).fixed(m_rightTopPanel);
    parts().fixed(m_leftPanel).fixed(m_contentPanel).fixed(m_rightPanel);
    parts().fixed(m_leftBottomPanel).fixed(m_bottomPanel).fixed(m_rightBottomPanel);
    parts().wired([this] { dropForeignPanels(); });
    m_scrollView->setDelegate(this);

    // The operations are virtual, and calling them through a member pointer still reaches an
    // override. What they write to `handled` is discarded here; the returned bool alone goes back
    // to the responder.
    const auto respond = [this](CqEventResponderType type, auto operation) {
        cqRegisterOwnResponder(*this, type, [this, operation](CqEvent event) {
            bool handled = false;
            return (this->*operation)(event, handled);
        });
    };
    respond(CqEventResponderType::MouseDragging, &CqTableChart::reponderMouseDragging);
    respond(CqEventResponderType::MouseMove, &CqTableChart::reponderMouseMove);
    respond(CqEventResponderType::MouseDoubleClick, &CqTableChart::reponderMouseDoubleClick);
}

CqTableChart::~CqTableChart() = default;

/// In the order of their types, which is that of the tree.
std::vector<CqTablePanel*> CqTableChart::regions() const
{
    return {m_leftTopPanel, m_topPanel,        m_rightTopPanel, m_leftPanel,       m_contentPanel,
            m_rightPanel,   m_leftBottomPanel, m_bottomPanel,   m_rightBottomPanel};
}

CqTextProperty CqTableChart::getTextProperty() const
{
    CqTextProperty property;
    property.font.fontName = m_fontName;
    property.font.fontSize = m_fontSize;
    property.color = m_fontColor;
    property.lineMargin = lineMargin;
    return property;
}

// Formats and data bars

void CqTableChart::formatHasChanged()
{
    m_widths->formatHasChanged();
    setRequireToVerifyLayout(true);
}

std::unique_ptr<CqChartDataFormat> CqTableChart::makeFormat()
{
    auto format = std::make_unique<CqChartDataFormat>();
    format->setCalendarWords(obtainCalendarWords());
    // Set last, so that nothing in the setup above can call it. It holds the chart, so the format
    // mustn't outlive the chart.
    format->setUpdatedEvent([this] { formatHasChanged(); });
    return format;
}

std::unique_ptr<CqTableDatabarInfo> CqTableChart::makeDatabarInfo()
{
    // Unlike a format, a bar leaves the widths alone and asks just for a layout.
    auto info = std::make_unique<CqTableDatabarInfo>();
    info->setUpdatedEvent([this] { setRequireToVerifyLayout(true); });
    return info;
}

/// Bars span the values that there are, until the user wants otherwise.
void CqTableChart::initDatabarRange(const std::string& key, CqTableDatabarInfo& info)
{
    // A reset may come here without data; the range then waits for the next load.
    if (!hasValueData())
        return;
    // The key "m_databars.ab" gives the UUID "ab"; a key without the prefix is taken as the UUID
    // itself.
    const std::string uuid = key.starts_with(databarPrefix) ? key.substr(databarPrefix.size()) : key;
    const std::uint64_t value = obtainValueMetricIndexFromFieldUUID(uuid);
    info.initMaxValue(obtainValueMetricMaxValue(value));
    info.initMinValue(obtainValueMetricMinValue(value));
}

/// Hosts may set formats from now on.
void CqTableChart::customPrepareData(CqChartDataProvider* provider)
{
    CqTableChartDataUser::customPrepareData(provider);
    if (!hasValueData())
        return;
    bringBackFormats(obtainFields());
    // Bars for new values are made later, in `reloadDatabars`, which also sets aside those without
    // a value.
    bringBack(m_absentDatabars, m_databarInfos, obtainDatabarKeys());
}

void CqTableChart::beforeReloadData()
{
    for (CqTablePanel* region : regions())
        region->forgetPointer();
}

void CqTableChart::customReloadData()
{
    // Without values the settings stay where they are. An empty set of keys would make `setAside`
    // take them all out.
    if (!hasValueData())
        return;
    m_widths->formatHasChanged(); // fields may get their first formats
    reloadFormats(obtainFields());
    reloadDatabars();
}

void CqTableChart::reloadDatabars()
{
    const std::set<std::string> keys = obtainDatabarKeys();
    bringBack(m_absentDatabars, m_databarInfos, keys); // a text may have been read since the preparation
    for (const std::string& key : keys) {
        // A new key gets a null pointer first, which must be filled at once: `setAside` and the
        // getters rely on objects being there.
        auto& info = m_databarInfos[key];
        if (!info)
            info = makeDatabarInfo();
        // Also for bars that were there before, as the new data may have another range.
        initDatabarRange(key, *info);
    }
    setAside(m_databarInfos, m_absentDatabars, keys);
}

std::set<std::string> CqTableChart::obtainDatabarKeys() const
{
    // A set: a value field that is used twice has one data bar.
    std::set<std::string> keys;
    for (std::uint64_t i = 0; i < obtainValueMetricSize(); ++i)
        keys.insert(databarPrefix + obtainValueMetricChartFieldUUIDAtIndex(i));
    return keys;
}

std::set<std::string> CqTableChart::obtainFields() const
{
    // A field that stands in several places, say in rows and values, is in the set once and has
    // one format in the map.
    std::set<std::string> fields;
    for (std::uint64_t i = 0; i < obtainRowMetricSize(); ++i)
        fields.insert(obtainRowMetricChartFieldUUIDAtIndex(i));
    for (std::uint64_t i = 0; i < obtainColumnMetricSize(); ++i)
        fields.insert(obtainColumnMetricChartFieldUUIDAtIndex(i));
    for (std::uint64_t i = 0; i < obtainValueMetricSize(); ++i)
        fields.insert(obtainValueMetricChartFieldUUIDAtIndex(i));
    return fields;
}

void CqTableChart::bringBackFormats(const std::set<std::string>& fields)
{
    // Has to come before the first formats are passed on. `formatOf` would otherwise make a new
    // format for a returning field, and its kept settings would lose against that.
    bringBack(m_absentFormats, m_valueDataFormats, fields);
    passOnFirstFormats(obtainFirstFields(fields));
}

/// Each field keeps its format, wherever it stands and while it is away.
void CqTableChart::reloadFormats(const std::set<std::string>& fields)
{
    bringBackFormats(fields); // a text may have been read since the preparation
    for (const std::string& field : fields)
        formatOf(field);
    // Also moves away what `passOnFirstFormats` has just saved for a first field that has left the
    // data.
    setAside(m_valueDataFormats, m_absentFormats, fields);
}

/// Of the field wherever it doesn't come first.
CqChartDataFormat& CqTableChart::formatOf(const std::string& field)
{
    auto& format = m_valueDataFormats[field];
    if (!format)
        format = makeFormat();
    return *format;
}

CqTableChart::FirstFields CqTableChart::obtainFirstFields(const std::set<std::string>& fields) const
{
    using Field = std::optional<std::string>;
    // Suppose "a" came first in the rows and now there is no row dimension. If "a" is gone from
    // the data, it keeps the place, and the row format its settings. If "a" is now a column or a
    // value, the place becomes empty and the settings stay with "a" in the map.
    const auto comesFirst = [&fields](bool isThere, const std::string& field, const Field& former) {
        // One that is away altogether may come back to its place.
        return isThere ? field : former && !fields.contains(*former) ? former : Field();
    };
    const FirstFields former = m_firstFields.value_or(FirstFields());
    return {comesFirst(hasDimensionLeft(), obtainRowMetricChartFieldUUIDAtIndex(0), former.row),
            comesFirst(hasDimensionTop(), obtainColumnMetricChartFieldUUIDAtIndex(0), former.column)};
}

/// Hosts keep the two formats of the fields that come first in rows and columns: whichever fields these are, the
/// objects stay, and take over their settings.
void CqTableChart::passOnFirstFormats(const FirstFields& present)
{
    const std::optional<FirstFields> former = std::exchange(m_firstFields, present);
    // No former pair, as at the first load: what the two formats hold already belongs to the
    // fields that come first now, so nothing is copied.
    if (!former)
        return;
    // The rows come last: their format counts where a field comes first in both.
    if (former->column)
        formatOf(*former->column).copyFrom(m_columnDataFormat);
    if (former->row)
        formatOf(*former->row).copyFrom(m_rowDataFormat);
    // Both formats are saved before either is loaded. When row "a" and column "b" change places,
    // the column format must read what the row format has just saved under "a".
    if (present.column)
        m_columnDataFormat->copyFrom(&formatOf(*present.column));
    if (present.row)
        m_rowDataFormat->copyFrom(&formatOf(*present.row));
}

void CqTableChart::customReloadColors()
{
    setRequireToVerifyLayout(true);
}

CqChartDataFormat* CqTableChart::getDataFormat(const std::string& uuid)
{
    // Rows are asked first, so the row format answers for a field that comes first in both, as in
    // `passOnFirstFormats`.
    if (hasDimensionLeft() && uuid == obtainRowMetricChartFieldUUIDAtIndex(0))
        return m_rowDataFormat;
    if (hasDimensionTop() && uuid == obtainColumnMetricChartFieldUUIDAtIndex(0))
        return m_columnDataFormat;
    // Looked up with `find`, as `[]` would leave a null entry for an unknown UUID. Fields that are
    // set aside give null too.
    const auto found = m_valueDataFormats.find(uuid);
    return found == m_valueDataFormats.end() ? nullptr : found->second.get();
}

void CqTableChart::getDataFormat(std::map<std::string, CqJsonObject*>& formats)
{
    for (const auto& entry : m_valueDataFormats)
        formats[entry.first] = entry.second.get();
    // These two stand in place of what the list has for their fields.
    if (hasDimensionTop())
        formats[obtainColumnMetricChartFieldUUIDAtIndex(0)] = m_columnDataFormat;
    // Written after the column's, so that it wins where both have the same field.
    if (hasDimensionLeft())
        formats[obtainRowMetricChartFieldUUIDAtIndex(0)] = m_rowDataFormat;
}

CqTableDatabarInfo* CqTableChart::getDatabarInfo(const std::string& valueUUID)
{
    const auto found = m_databarInfos.find(databarPrefix + valueUUID);
    return found == m_databarInfos.end() ? nullptr : found->second.get();
}

void CqTableChart::getDatabarInfo(std::map<std::string, CqJsonObject*>& infos)
{
    for (const auto& entry : m_databarInfos)
        infos[entry.first] = entry.second.get();
}

// Settings from another table

void CqTableChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    // A chart of another kind, or null, changes nothing.
    const auto* const table = dynamic_cast<CqTableChart*>(other);
    if (!table)
        return;
    static const CqFields<CqTableChart> looks = fields().only(
        {"m_fontName", "m_fontSize", "m_fontColor", "m_showAlternateRowColors", "m_showVerticalGridLine",
         "m_showHorizontalGridLine", "m_showRowTotal", "m_totalRowColor", "m_rowTotalBackgroundColor",
         "m_showColumnTotal", "m_totalColumnColor", "m_columnTotalBackgroundColor", "m_showRowSubTotal",
         "m_rowSubtotalColor", "m_rowSubtotalBackgroundColor", "m_showColumnSubTotal",
         "m_columnSubtotalColor", "m_columnSubtotalBackgroundColor"});
    looks.copy(*this, *table);
    borderFields().copy(*this, *table);
    // Data bars aren't taken from the other table but go back to new settings. Formats do the
    // same, though just for `All`, as do the captions, which are copied.
    resetDatabars();
    if (type != CqChartResetType::All)
        return;
    static const CqFields<CqTableChart> captions = fields().only(
        {"m_totalRowLabel", "m_totalColumnLabel", "m_rowSubtotalLabel", "m_columnSubtotalLabel"});
    captions.copy(*this, *table);
    resetFormats();
}

void CqTableChart::resetDatabars()
{
    const CqTableDatabarInfo fresh;
    for (const auto& [key, info] : m_databarInfos) {
        info->copyFrom(&fresh);
        // After the copy, so that the range is taken from the present data again.
        initDatabarRange(key, *info);
    }
    // Otherwise a returning field would bring its old settings back after the reset.
    m_absentDatabars.clear();
}

// The present format objects stay and lose just their settings, so pointers that hosts have to
// them remain good. `m_firstFields` stays as well: the next load saves the two first formats, now
// reset, under the right fields.
void CqTableChart::resetFormats()
{
    m_widths->formatHasChanged();
    const CqChartDataFormat fresh;
    m_rowDataFormat->copyFrom(&fresh);
    m_columnDataFormat->copyFrom(&fresh);
    for (const auto& entry : m_valueDataFormats)
        entry.second->copyFrom(&fresh);
    m_absentFormats.clear();
}
