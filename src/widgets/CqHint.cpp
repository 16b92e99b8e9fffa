/*
 * Keeps the content of a tooltip as child objects, reads and writes them as text, and measures
 * them for the layout. A new info is only copied and marks the layout; applyHintInfo later fills
 * the children from that copy, and calculateLabelSize has to come after it because it measures the
 * filled labels. The flag m_hintInfoChanged ties these together: setHintInfo and the reader set
 * it, and measuring clears it. Rows and dot marks are children that two lists point to as well,
 * and they are reused from one info to the next.
 */
#include "widgets/CqHint.h"

#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqHintDetailsRow.h"
#include "widgets/CqHintFrame.h"
#include "widgets/CqLabel.h"
#include "widgets/CqSymbol.h"

#include <algorithm>
#include <array>

namespace
{

/// A host may change the background alone: words that have the colour they all begin with follow it.
void setGround(CqLabel& label, CqColor background)
{
    // Taken from default infos, so the list follows when those defaults change. It is made once,
    // at the first call.
    static const std::array usualColors{CqHintInfo(false).titleProperty.color,
                                        CqHintInfo(true).titleProperty.color,
                                        CqHintRowInfo().categoryProperty.color};
    const CqColor color = label.getTextProperty().color;
    // A label with another colour is left as it is. The colour comes from the label, so its text
    // property has to be set before this is called.
    if (std::ranges::count(usualColors, color) > 0)
        label.setGround(background, color);
}

/// Of two that are equal: that says nothing of this.
bool skipsSameRows(const CqHintInfo& a, const CqHintInfo& b)
{
    // Lists of different lengths count as different.
    return std::ranges::equal(a.rowInfos, b.rowInfos, {}, &CqHintRowInfo::isSkippable,
                              &CqHintRowInfo::isSkippable);
}

void fillRow(CqHintDetailsRow& row, const CqHintRowInfo& info, bool isHighlighted, CqColor background)
{
    // A copy, so that the bold of a highlighted row stays out of the info. A font that is bold
    // already stays bold without the highlight.
    CqTextProperty categoryProperty = info.categoryProperty;
    categoryProperty.font.isBold |= isHighlighted;
    // Rows are reused, so one that was hidden for an earlier info has to show again.
    row.setVisible(true);
    row.updateCategoryLabel(info.category, categoryProperty);
    row.updateValueLabel(info.value, info.valueProperty);
    setGround(*row.getCategoryLabel(), background);
    setGround(*row.getValueLabel(), background);
    row.updateSymbol(info.symbolColor, info.symbolBorderColor, info.symbolStyle, info.showSymbol,
                     info.showSymbolBorder);
    row.setCustomHeight(info.customHeight);
    row.setIsSkippable(info.isSkippable);
}

} // namespace

CqHint::CqHint()
    : m_frame(new CqHintFrame), m_titleSymbol(new CqSymbol), m_title(new CqLabel), m_footer(new CqLabel)
{
    addChild(m_frame);
    addChild(m_titleSymbol);
    for (CqLabel* label : {m_title, m_footer}) {
        CqTextProperty property = label->getTextProperty();
        // Holds until applyHintInfo gives both labels the properties of an info.
        property.color = CqColor(225, 225, 225);
        label->setTextProperty(property);
        addChild(label);
    }
    // Rows and dot marks vary in number, so they are no fixed parts; findRows collects them from
    // the children.
    parts()
        .fixed(m_frame, "m_frame")
        .fixed(m_titleSymbol, "m_titleSymbol")
        .fixed(m_title, "m_title")
        .fixed(m_footer, "m_footer")
        .wired([this] { findRows(); });
}

// Text.

const CqFields<CqHint>& CqHint::fields()
{
    static const CqFields<CqHint> rows{
        {"m_frame", &CqHint::m_frame},
        {"m_titleSymbol", &CqHint::m_titleSymbol},
        {"m_title", &CqHint::m_title},
        {"m_footer", &CqHint::m_footer},
        {"m_viewRect", &CqHint::m_viewRect},
        {"m_titleSpacing", &CqHint::m_titleSpacing},
        {"m_defaultDirection", &CqHint::m_defaultDirection},
        {"m_offset", &CqHint::m_offset},
        {"m_considerCursorSize", &CqHint::m_considerCursorSize},
        {"m_showAt", &CqHint::m_showAt},
    };
    return rows;
}

// The two lists are no entries of fields(), so they are written by hand, between the title and the
// footer. A field that is added to fields() lands in the second group unless it is named in both
// calls here.
void CqHint::customSerialize()
{
    static const CqFields<CqHint> head = fields().only({"m_frame", "m_titleSymbol", "m_title"});
    static const CqFields<CqHint> rest = fields().without({"m_frame", "m_titleSymbol", "m_title"});
    CqObject::customSerialize();
    head.serialize(*this, *this);
    serializeObjectList("m_rows", m_rows);
    serializeObjectList("m_dotRows", m_dotRows);
    rest.serialize(*this, *this);
}

std::string CqHint::customSerializeTypeID()
{
    return "CqHint";
}

bool CqHint::customDeserialize()
{
    // Has to come first: the base class reads the children, and by then each row in the text needs
    // an object.
    makeRowsOfText();
    bool isComplete = CqObject::customDeserialize();
    // Reading can end the life of this object, and after that no member may be touched.
    if (hasDiedInRead())
        return false;
    // Both lists repeat children. A second read would make second owners.
    const auto isListed = [this](const char* key) {
        unsigned long long count = 0;
        std::vector<long long> ids;
        std::vector<std::string> typeIds;
        return deserializePeekObjectList(key, count, ids, typeIds);
    };
    // Only asks whether the list is there. The &= runs each check even when an earlier one has
    // failed.
    isComplete &= isListed("m_rows");
    isComplete &= isListed("m_dotRows");
    isComplete &= fields().deserialize(*this, *this);
    // The labels now hold what the text said, so the next setHintInfo must be taken even if it
    // equals the last info, and the sizes must be measured again.
    m_hintInfoChanged = true;
    return isComplete;
}

/// The reader fills rows but never creates any.
void CqHint::makeRowsOfText()
{
    unsigned long long count = 0;
    std::vector<long long> ids;
    std::vector<std::string> typeIds;
    // The name has to equal the type ID that the rows write. If the text has three of them, a hint
    // with five rows loses its last two, and one with a single row gets two more. Without a
    // readable list the rows stay as they are.
    if (readsObjects() && deserializePeekObjectList("m_children", count, ids, typeIds))
        setRowCount(std::count(typeIds.begin(), typeIds.end(), "CqHintDetailsRow"));
}

/// After a text has changed the children.
void CqHint::findRows()
{
    m_rows.clear();
    m_dotRows.clear();
    // The order of the children becomes the order of the rows. The symbol inside a row is a child
    // of that row and is not met here, so a symbol other than the title's counts as a dot mark.
    for (CqObject* child : getChildren()) {
        auto* const symbol = dynamic_cast<CqSymbol*>(child);
        if (auto* const row = dynamic_cast<CqHintDetailsRow*>(child))
            m_rows.push_back(row);
        else if (symbol && symbol != m_titleSymbol)
            m_dotRows.push_back(symbol);
    }
}

// Content.

void CqHint::setHintInfo(CqHintInfo* info)
{
    // Once an info has been measured, an equal one costs no layout. Until then it is taken again.
    if (!info || (!m_hintInfoChanged && *info == m_hintInfo && skipsSameRows(*info, m_hintInfo)))
        return;
    m_hintInfo = *info;
    m_hintInfoChanged = true;
    setRequireToVerifyLayout(true);
}

void CqHint::setShowAt(CqPoint point)
{
    if (m_showAt == point)
        return;
    m_showAt = point;
    setRequireToVerifyLayout(true);
}

void CqHint::setRowCount(std::size_t count)
{
    // Rows come and go at the end only, so those in front keep their objects and are just
    // refilled.
    while (m_rows.size() < count) {
        m_rows.push_back(new CqHintDetailsRow);
        addChild(m_rows.back());
    }
    while (m_rows.size() > count) {
        delete m_rows.back(); // leaves the children by itself
        m_rows.pop_back();
    }
}

void CqHint::applyHintInfo()
{
    const CqHintInfo& info = m_hintInfo;
    cqFillHintSymbol(*m_titleSymbol, info.titleSymbolColor, info.titleSymbolBorderColor,
                     info.titleSymbolStyle, info.showTitleSymbol, info.showTitleSymbolBorder);
    cqFillHintLabel(*m_title, info.title, info.titleProperty);
    cqFillHintLabel(*m_footer, info.footer, info.footerProperty);
    setGround(*m_title, info.backgroundColor);
    setGround(*m_footer, info.backgroundColor);
    m_titleSpacing = info.titleSpacing;
    m_defaultDirection = info.defaultDirection;
    m_offset = info.offset;

    // Gives one row for each row info, which the shared index below relies on. A highlightedRow
    // that is negative or past the end highlights none.
    setRowCount(info.rowInfos.size());
    for (std::size_t i = 0; i < m_rows.size(); ++i)
        fillRow(*m_rows[i], info.rowInfos[i], static_cast<int>(i) == info.highlightedRow,
                info.backgroundColor);
    // Returns the marks to the pool, since obtainAvailableDotRow hands out hidden ones.
    for (CqSymbol* dots : m_dotRows)
        dots->setVisible(false);

    m_frame->setBackgroundColor(info.backgroundColor);
    m_frame->setShowBorder(info.showBorder);
    m_frame->setBorderColor(info.borderColor);
    m_frame->setShowTail(info.showTail);
    m_frame->setRoundCorner(info.roundCorner);
}

// A mark that is reused comes back still hidden. The caller has to show it, or the next call
// returns the same one.
CqSymbol* CqHint::obtainAvailableDotRow()
{
    const auto hidden =
        std::find_if(m_dotRows.begin(), m_dotRows.end(), [](CqSymbol* dots) { return !dots->getVisible(); });
    if (hidden != m_dotRows.end())
        return *hidden;
    auto* const dots = new CqSymbol;
    dots->setSymbolStyle(CqSymbolStyle::ThreeVerticalDots);
    addChild(dots);
    m_dotRows.push_back(dots);
    return dots;
}

// Measuring.

void CqHint::calculateLabelSize()
{
    if (!m_hintInfoChanged)
        return;
    CqLayoutHelper& measurer = cqSharedLayoutHelper();
    m_titleSize = {};
    // A symbol without a title still needs the height of a line, which cqMeasureHintLabel gives
    // for an empty text.
    if (m_title->getVisible() || m_titleSymbol->getVisible())
        m_titleSize = cqMeasureHintLabel(measurer, *m_title);
    m_footerSize = {};
    if (m_footer->getVisible())
        m_footerSize = measurer.getTextSize(m_footer->getText(), m_footer->getTextProperty());
    // A negative height leaves it to the texts. With a fixed one, zero included, the row counts as
    // having no text sizes.
    for (CqHintDetailsRow* row : m_rows)
        if (row->getCustomHeight() < 0)
            row->updateLabelSize(&measurer);
        else
            row->resetLabelSize(); // it may have been a row with texts before
    // From here on setHintInfo compares again, and a further layout reuses these sizes.
    m_hintInfoChanged = false;
}

// Painting.

void CqHint::paint(CqPaintConfig* config, CqRect dirty)
{
    // Has a name so that it lasts until the children are painted; a temporary would end on this
    // line.
    const CqScopedPainter painter(config, this);
    paintChildren(config, dirty);
}
