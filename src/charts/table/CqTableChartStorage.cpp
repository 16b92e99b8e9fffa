/*
 * Writes the table's settings as JSON and reads them back. customSerialize and customDeserialize
 * go through the same blocks in the same order: plain settings, formats of values, border colors,
 * databars, then widths. Formats and databars are stored as a list of labels beside a list of
 * objects, matched by position, and include those whose fields are away at present. Before the
 * settings are read, readFirstFields moves the formats of the first dimensions to the fields that
 * the text names, since reading then overwrites them in place.
 */
#include "charts/table/CqTableBackgroundPanel.h"
#include "charts/table/CqTableChart.h"
#include "charts/table/CqTableColumnHeaderPanel.h"
#include "charts/table/CqTableWidths.h"
#include "foundation/CqText.h"
#include "scene/CqRetirement.h"
#include "serialization/CqEntryLists.h"
#include "serialization/CqFields.h"
#include "serialization/CqJsonParserEngine.h"
#include "widgets/CqVirtualScrollView.h"

#include <algorithm>

namespace
{

// readWidths takes a text with a lower version as one with a single width for row totals and with
// labels without quotes.
constexpr char currentVersion[] = "1.1";

// Whose the formats of the first dimensions are.
constexpr char rowFormatFieldKey[] = "m_rowDataFormatField";
constexpr char columnFormatFieldKey[] = "m_columnDataFormatField";

/// Whether a table without any formats has a member of this name.
bool isOwnKey(const std::string& name)
{
    // Built once, from what a new table writes, so a new setting needs no entry here. That table
    // must have no formats: writeFormats would ask isOwnKey again while this set is still being
    // made. The set is not destroyed at exit, so late callers still find it.
    static const auto& keys = *new std::set<std::string>([] {
        std::set<std::string> keys;
        std::string text = CqTableChart().obtainJsonString();
        rapidjson::Document document;
        if (cqParseJson(text, document))
            for (const auto& member : document.GetObject())
                keys.emplace(cqJsonText(member.name));
        return keys;
    }());
    return keys.contains(name);
}

const CqEntryLists<CqTableWidths::Dragged>& draggedLists()
{
    using Dragged = CqTableWidths::Dragged;
    // Position i in the four lists describes one dragged column. Mind the first key: it holds the
    // names, while the widths in pixels stand under "m_draggedPixels".
    static const CqEntryLists<Dragged> lists{{"m_draggedWidths", &Dragged::name},
                                             {"m_draggedPlaces", &Dragged::place},
                                             {"m_draggedPixels", &Dragged::width},
                                             {"m_draggedFigures", &Dragged::figures}};
    return lists;
}

/// Also those of fields that are away: the next load after a read tells which these are.
template<class T>
std::map<std::string, T*> allOf(const CqTableSettings<T>& settings, const CqTableAbsent<T>& absent)
{
    // Sorted by key, which gives keysOf and objectsOf the same order. The pointers own nothing and
    // hold only as long as the two containers keep their objects.
    std::map<std::string, T*> all;
    for (const auto& [key, object] : settings)
        all[key] = object.get();
    for (const auto& entry : absent)
        all[entry.key()] = entry.mapped().get();
    return all;
}

template<class Pointer>
std::vector<std::string> keysOf(const std::map<std::string, Pointer>& objects)
{
    // Goes through the map in the same order as objectsOf, so label i belongs to object i.
    // readNamedObjects relies on that.
    std::vector<std::string> keys;
    for (const auto& entry : objects)
        keys.push_back(entry.first);
    return keys;
}

template<class Pointer>
std::vector<CqJsonObject*> objectsOf(const std::map<std::string, Pointer>& objects)
{
    std::vector<CqJsonObject*> list;
    // Dereferencing and taking the address again gives a plain pointer for raw and owning pointers
    // alike.
    for (const auto& entry : objects)
        list.push_back(&*entry.second);
    return list;
}

} // namespace

const CqFields<CqTableChart>& CqTableChart::fields()
{
    // Writing and reading share these rows, so a key can't differ between them. A member that is
    // added here is both saved and restored.
    static const CqFields<CqTableChart> rows{
        {"m_fontName", &CqTableChart::m_fontName},
        {"m_fontSize", &CqTableChart::m_fontSize},
        {"m_fontColor", &CqTableChart::m_fontColor},
        {"m_showAlternateRowColors", &CqTableChart::m_showAlternateRowColors},
        {"m_showVerticalGridLine", &CqTableChart::m_showVerticalGridLine},
        {"m_showHorizontalGridLine", &CqTableChart::m_showHorizontalGridLine},
        {"m_showRowTotal", &CqTableChart::m_showRowTotal},
        {"m_totalRowLabel", &CqTableChart::m_totalRowLabel},
        {"m_totalRowColor", &CqTableChart::m_totalRowColor},
        {"m_rowTotalBackgroundColor", &CqTableChart::m_rowTotalBackgroundColor},
        {"m_showColumnTotal", &CqTableChart::m_showColumnTotal},
        {"m_totalColumnLabel", &CqTableChart::m_totalColumnLabel},
        {"m_totalColumnColor", &CqTableChart::m_totalColumnColor},
        {"m_columnTotalBackgroundColor", &CqTableChart::m_columnTotalBackgroundColor},
        {"m_showRowSubTotal", &CqTableChart::m_showRowSubTotal},
        {"m_rowSubtotalLabel", &CqTableChart::m_rowSubtotalLabel},
        {"m_rowSubtotalColor", &CqTableChart::m_rowSubtotalColor},
        {"m_rowSubtotalBackgroundColor", &CqTableChart::m_rowSubtotalBackgroundColor},
        {"m_showColumnSubTotal", &CqTableChart::m_showColumnSubTotal},
        {"m_columnSubtotalLabel", &CqTableChart::m_columnSubtotalLabel},
        {"m_columnSubtotalColor", &CqTableChart::m_columnSubtotalColor},
        {"m_columnSubtotalBackgroundColor", &CqTableChart::m_columnSubtotalBackgroundColor},
        {"m_rowDataFormat", &CqTableChart::m_rowDataFormat},
        {"m_columnDataFormat", &CqTableChart::m_columnDataFormat},
    };
    return rows;
}

const CqFields<CqTableChart>& CqTableChart::borderFields()
{
    // Apart from fields() because these stand behind the formats in the text, both when it is
    // written and when it is read.
    static const CqFields<CqTableChart> rows{
        {"m_cellBorderColor", &CqTableChart::m_cellBorderColor},
        {"m_groupBorderColor", &CqTableChart::m_groupBorderColor},
    };
    return rows;
}

std::string CqTableChart::customSerializeTypeID()
{
    return "CqTableChart";
}

std::string CqTableChart::customSerializeVersion()
{
    return currentVersion;
}

// Writing

void CqTableChart::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
    writeFormats();
    borderFields().serialize(*this, *this);
    writeDatabars();
    serializeInt64("m_topPanelHeight", m_topPanelHeight);
    serializeInt64("m_leftPanelWidth", m_widths->rowHeaders());
    // These are ends, not single widths: totals of 100 and 150 pixels are written as 100 and 250.
    serializeVector("m_rightPanelWidths", m_widths->rowTotalEnds());
    serializeInt64("m_bottomPanelHeight", m_bottomPanelHeight);
    // Labels and widths belong together by position. readWidths drops the labels when the counts
    // differ.
    serializeVector("m_columnLabels", m_widths->columnLabels());
    serializeVector("m_columnWidths", m_widths->columns());
    draggedLists().serialize(*this, m_widths->dragged());
}

/// Each stands under its field's UUID too, for those who look for it by name: they get the one that
/// `getDataFormat` gives. A UUID that is a key of the table would take that one's place.
void CqTableChart::writeFormats()
{
    const std::map<std::string, CqChartDataFormat*> formats = allOf(m_valueDataFormats, m_absentFormats);
    for (const auto& [uuid, format] : formats)
        if (!uuid.empty() && !isOwnKey(uuid)) {
            // The stored format goes out under the UUID only if getDataFormat has none for that
            // field. The lists below hold the stored ones in either case, and readFormats reads
            // from the lists.
            CqChartDataFormat* const used = getDataFormat(uuid);
            serializeObject(uuid, used ? used : format);
        }
    serializeVector("m_valueDataFormatsLabels", keysOf(formats));
    serializeObjectList("m_valueDataFormats", objectsOf(formats));
    writeFirstFields();
}

/// Null: a format that belongs to no field.
void CqTableChart::writeFirstFields()
{
    // With nothing known, neither key is written, and readFirstFields returns false for such a
    // text. That differs from null, which is an answer.
    if (!m_firstFields)
        return;
    const auto write = [this](const char* key, const std::optional<std::string>& field) {
        field ? serializeString(key, *field) : serializeNull(key);
    };
    write(rowFormatFieldKey, m_firstFields->row);
    write(columnFormatFieldKey, m_firstFields->column);
}

void CqTableChart::writeDatabars()
{
    // Databars whose fields are away are written too; without them, saving in the meantime would
    // lose their settings.
    const std::map<std::string, CqTableDatabarInfo*> infos = allOf(m_databarInfos, m_absentDatabars);
    for (const auto& [key, info] : infos)
        serializeObject(key, info);
    serializeVector("m_databarLabels", keysOf(infos));
    serializeObjectList("m_databarInfos", objectsOf(infos));
}

// Reading

bool CqTableChart::customDeserialize()
{
    CqChart::customDeserialize();
    // Reading the base part may have ended this table, so no member is touched after that.
    if (hasDiedInRead())
        return false;
    // Must come before fields(), which reads the two formats of the first dimensions in place: by
    // then they have to belong to the fields that the text means.
    const bool namesFirstFields = readFirstFields();
    // Gathered with &= rather than &&, so a block that can't be read doesn't keep the later ones
    // from being read.
    bool isComplete = fields().deserialize(*this, *this);
    isComplete &= readFormats();
    if (namesFirstFields && hasValueData())
        bringBackFormats(obtainFields()); // others may come first now
    isComplete &= borderFields().deserialize(*this, *this);
    isComplete &= readDatabars();
    isComplete &= readWidths();
    std::vector<CqTableWidths::Dragged> dragged;
    std::vector<std::string> names;
    // The full lists bring back names, places, widths and figures. If they can't be read, the
    // names alone are tried under the same key.
    if (draggedLists().deserialize(*this, dragged))
        m_widths->restoreDragged(dragged);
    else if (deserializeVector("m_draggedWidths", names)) // older texts have the names alone, or nothing
        m_widths->restoreDragged(names);
    setRequireToVerifyLayout(true);
    return isComplete;
}

/// What the table has already is read in place: hosts keep pointers to it.
template<class T, class Make>
bool CqTableChart::readNamedObjects(const std::string& labelsKey, const std::string& listKey,
                                    CqTableSettings<T>& objects, CqTableAbsent<T>& absent, Make make)
{
    std::vector<std::string> labels;
    const bool hasLabels = deserializeVector(labelsKey, labels);
    unsigned long long count = 0;
    std::vector<long long> ids;
    std::vector<std::string> typeIds;
    // A passing object of the type tells its ID, with which the entries of the list are compared.
    const std::string typeId = T().customSerializeTypeID();
    // The list is used only if it has one object for each label and all are of the expected type.
    // With 3 labels and 2 objects there is no telling which label lacks its own, so none is read.
    const bool hasObjects = deserializePeekObjectList(listKey, count, ids, typeIds) && hasLabels
        && count == labels.size() && std::ranges::count(typeIds, typeId) == std::ssize(typeIds);
    if (hasObjects)
        absent.clear(); // the text has them, too

    // Runs without a usable list too: a label that is neither here nor away gets a new object with
    // its defaults. One that is away keeps its settings and gets no second object.
    for (const std::string& label : labels) {
        const bool isAway =
            std::ranges::any_of(absent, [&label](const auto& entry) { return entry.key() == label; });
        if (!isAway && !objects.contains(label))
            objects[label] = make(label);
    }
    if (!hasObjects)
        return false;
    std::vector<CqJsonObject*> targets;
    // The lookup can't fail: absent was emptied above, so the loop has made an object for each
    // label that had none.
    for (const std::string& label : labels)
        targets.push_back(objects.at(label).get());
    return deserializeExistingObjectList(listKey, targets);
}

/// The fields that come first in the text do so while it is read: each setting finds the format that it was written
/// from. False for texts that don't name them, such as older ones.
bool CqTableChart::readFirstFields()
{
    // Opens and closes the object only to learn whether it is there; its content is read later by
    // fields().
    const auto hasObject = [this](const char* key) {
        const bool isThere = deserializeObjectBegin(key);
        deserializeObjectEnd();
        return isThere;
    };
    // A text without either format says nothing about the first fields, so what is known of them
    // stays.
    if (!hasObject("m_rowDataFormat") && !hasObject("m_columnDataFormat"))
        return false;
    const auto read = [this](const char* key, std::optional<std::string>& field) {
        std::string name;
        if (deserializeString(key, name))
            field = name;
        // Null is an answer as well: the format belongs to no field, and the member stays empty.
        // Only a missing key makes the whole read fail.
        return field || deserializeIsNull(key);
    };
    FirstFields fields;
    if (read(rowFormatFieldKey, fields.row) && read(columnFormatFieldKey, fields.column)) {
        passOnFirstFormats(fields);
        return true;
    }
    // A write by key path is about the fields that are there.
    if (getDeserializeUseCase() != CqJsonObjectUseCase::Properties)
        m_firstFields.reset();
    return false;
}

bool CqTableChart::readFormats()
{
    return readNamedObjects("m_valueDataFormatsLabels", "m_valueDataFormats", m_valueDataFormats,
                            m_absentFormats, [this](const std::string&) { return makeFormat(); });
}

bool CqTableChart::readDatabars()
{
    return readNamedObjects("m_databarLabels", "m_databarInfos", m_databarInfos, m_absentDatabars,
                            [this](const std::string& key) {
                                // The range comes first, so that whatever the text says is read
                                // over it. Without a usable list, the databar keeps this range.
                                auto info = makeDatabarInfo();
                                initDatabarRange(key, *info);
                                return info;
                            });
}

bool CqTableChart::readWidths()
{
    std::string version = currentVersion; // texts without one are of today
    deserializeObjectVersion(version);
    const bool isOld = cqIsVersionLT(version, "1", "1");
    int rowHeaders = 0;
    const bool hasRowHeaders = deserializeInt64("m_leftPanelWidth", rowHeaders);
    if (hasRowHeaders)
        m_widths->restoreRowHeaders(rowHeaders);
    // One element for an old text, whose single number is read straight into front(); empty
    // otherwise, for the list to fill.
    std::vector<int> rowTotals(isOld);
    const bool hasRowTotals = isOld ? deserializeInt64("m_rightPanelWidth", rowTotals.front())
                                    : deserializeVector("m_rightPanelWidths", rowTotals);
    if (hasRowTotals)
        m_widths->restoreRowTotals(rowTotals);

    std::vector<std::string> labels;
    std::vector<int> columns;
    const bool hasLabels = deserializeVector("m_columnLabels", labels);
    // Without both lists the columns keep the widths they have. The row headers and totals above
    // have been restored by then.
    if (!deserializeVector("m_columnWidths", columns) || !hasLabels)
        return false;
    // With 3 labels and 2 widths the pairs are unknown, so the widths are handed on without names.
    if (labels.size() != columns.size())
        labels.clear();
    // Labels of today carry quotes, so an old Sales becomes "Sales" with its quotes and can match
    // again.
    if (isOld)
        for (std::string& label : labels)
            label = '"' + label + '"';
    m_widths->restoreColumns(std::move(labels), columns);
    return hasRowHeaders && hasRowTotals;
}

/// After a read: the background panel would draw any panel that a text has brought there.
void CqTableChart::dropForeignPanels()
{
    // The text may have brought another state of the scroll view. The table has to be its delegate
    // to hear of scrolling in virtualScrollViewContentOffsetChanged.
    m_scrollView->setDelegate(this);
    const std::vector<CqTablePanel*> known = regions();
    // A copy, since retiring a child may change the panel's own list while the loop runs.
    const std::vector<CqObject*> children = m_backgroundPanel->getChildren();
    for (CqObject* child : children)
        if (std::ranges::find(known, child) == known.end())
            CqRetirement::retire(child);
}
