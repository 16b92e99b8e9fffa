/*
 * Fills the scroll views of the list and the combo box with rows for just the entries in view, and
 * turns clicks on them into a selection. On each scroll the existing rows are reused: they get a
 * new place, index, caption, colour and check mark. The selection itself is the set
 * m_selectedIndices, so entries without a row keep their state, and rows only mirror it. A change
 * of a check box updates that set first, then the text of the combo box.
 */
#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartComboBox.h"
#include "charts/filter/CqControlChartComboBoxScrollView.h"
#include "charts/filter/CqControlChartRange.h"
#include "charts/filter/CqControlChartRow.h"
#include "widgets/CqCheckBox.h"
#include "widgets/CqEqualRows.h"
#include "widgets/CqScrollContentView.h"

// The list and the combo box show their entries alike, with a row for each one in view.

std::vector<CqVirtualScrollView*> CqControlChart::obtainScrollViews() const
{
    // The pop-up counts only once it exists; asking for the views does not create it.
    std::vector<CqVirtualScrollView*> views{m_scrollView};
    if (m_popUpScrollView)
        views.push_back(m_popUpScrollView.get());
    return views;
}

CqVirtualScrollView* CqControlChart::getCurrentScrollView()
{
    // Null for the range style, which has no rows; obtainRows() answers that with an empty list.
    switch (m_style) {
    case CqControlChartStyle::Default:
    case CqControlChartStyle::List:
        return m_scrollView;
    case CqControlChartStyle::Combo:
        return &obtainPopUpScrollView();
    case CqControlChartStyle::Range:
        break;
    }
    return nullptr;
}

std::vector<CqControlChartRow*> CqControlChart::obtainRows(const CqVirtualScrollView* view)
{
    std::vector<CqControlChartRow*> rows;
    if (view)
        for (CqObject* child : view->getContentView()->getChildren())
            if (auto* const row = dynamic_cast<CqControlChartRow*>(child))
                rows.push_back(row);
    return rows;
}

CqControlChartRow* CqControlChart::createRow()
{
    // The caller has to take the row over; here that is the pooling in
    // virtualScrollViewContentOffsetChanged().
    auto* const row = new CqControlChartRow;
    wireRow(*row);
    row->setPresentationUseCaseType(getPresentationUseCaseType());
    row->setReadOnlyUseCaseType(getReadOnlyUseCaseType());
    return row;
}

void CqControlChart::wireRow(CqControlChartRow& row)
{
    // Both callbacks hold a bare pointer to the chart, so a row must not outlive it.
    row.setCheckStatusChangeCallback(
        [this](CqCheckBox* box, CqEvent& event) { checkStatusChangeCallback(box, event); });
    row.setupLeftClickAction(this, [this] { return createDataPath(); });
}

void CqControlChart::virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, CqEvent)
{
    // All entries are equally high, so the ones in view follow from the offset alone. Scrolled
    // down by 30 in a view 100 high, rows of 25 show entries 1 to 5, the first and last of them
    // cut.
    const CqEqualRows entries{.count = static_cast<std::int64_t>(m_dataCount),
                              .height = CqControlChartRow::height};
    const CqRect content = view->getContentRect();
    const std::int64_t offset = view->getContentOffsetY();
    const CqEqualRows::Range inView = entries.obtainInView(offset, content.height);

    std::vector<CqControlChartRow*> rows = obtainRows(view);
    for (CqControlChartRow* row : rows)
        row->setOwnHintHidden(); // another entry comes under the pointer
    // Brings rows up to the number needed, which the indexing below relies on. A reused row still
    // carries its former entry, so whatever depends on the entry must be set again in the loop.
    cqShowPooledNodes(rows, inView.size(), *view->getContentView(), [this] { return createRow(); });
    for (std::size_t i = 0; i < inView.size(); ++i) {
        const std::int64_t entry = inView.first + static_cast<std::int64_t>(i);
        CqControlChartRow& row = *rows[i];
        row.setRect({0, entries.obtainTop(entry, offset), content.width, CqControlChartRow::height});
        row.setHighlightable(view == m_popUpScrollView.get());
        row.setIndex(entry);
        row.setCaption(obtainFormattedString(entry));
        colorRow(row, view);
        // Does not run the callback, so scrolling leaves the selection as it is.
        row.setChecked(m_selectedIndices.contains(entry));
    }
}

void CqControlChart::colorRow(CqControlChartRow& row, const CqVirtualScrollView* view)
{
    // First the plain colour, as adaptTextColor() works on the one that is set.
    row.setTextColor(m_textColor);
    if (view == m_popUpScrollView.get())
        row.adaptTextColor();
}

/// A click chooses one entry, with Ctrl one more.
void CqControlChart::checkStatusChangeCallback(CqCheckBox* box, CqEvent& event)
{
    if (!box)
        return;
    const std::int64_t entry = box->getIndex();
    // The box has already changed when this runs. With 2 and 5 chosen, a click on 5 leaves 2, a
    // click on 7 leaves only 7, and Ctrl with 7 gives 2, 5 and 7.
    if (!box->getChecked()) {
        m_selectedIndices.erase(entry);
    } else {
        if (!event.containsEventKey(CqEventKey::Ctrl)) {
            m_selectedIndices.clear();
            // Only existing rows need their marks changed; others get theirs from the set when
            // they scroll into view.
            for (CqControlChartRow* row : obtainRows(getCurrentScrollView()))
                row->setChecked(row->getIndex() == entry);
        }
        m_selectedIndices.insert(entry);
    }
    updateComboBoxText();
    // A single click runs the action of the check box, after the event as this one does.
    if (event.type == CqEventType::MouseDoubleClick)
        event.postAction([self = CqAlive<CqControlChart>(this)] {
            // The action runs later, and the chart may be gone by then.
            if (self)
                self->triggerLeftClickAction(self.get());
        });
}

void CqControlChart::updateComboBoxText()
{
    // An empty selection reads as all entries, not as none.
    if (m_selectedIndices.empty())
        m_comboBox->setText(m_allText);
    else if (m_selectedIndices.size() == 1)
        m_comboBox->setText(obtainFormattedString(*m_selectedIndices.begin()));
    else
        m_comboBox->setText(m_multipleText);
    m_comboBox->invalidate();
}

void CqControlChart::dataFormatUpdated()
{
    for (const CqVirtualScrollView* view : obtainScrollViews())
        for (CqControlChartRow* row : obtainRows(view))
            if (static_cast<std::uint64_t>(row->getIndex()) < m_dataCount) // a text may have brought more
                row->setCaption(obtainFormattedString(row->getIndex()));
    // Without data there is no entry to format, so the combo box keeps its text.
    if (m_dataCount > 0)
        updateComboBoxText();
    m_range->reloadLabels();
}
