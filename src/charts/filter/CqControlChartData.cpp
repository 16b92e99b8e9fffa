/*
 * Fills the chart from data that are already prepared and hands the user's choice to the host. A
 * reload empties the lists, drops the chosen entries and picks a style; obtainFormattedString()
 * makes the text of one entry at a time, and createDataPath() describes the current choice as
 * indices or as a range.
 */
#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "chart/CqProviderUse.h"
#include "charts/filter/CqControlChart.h"
#include "charts/filter/CqControlChartDataProvider.h"
#include "charts/filter/CqControlChartRange.h"
#include "charts/filter/CqControlChartRow.h"
#include "widgets/CqScrollContentView.h"
#include "widgets/CqVirtualScrollView.h"

#include <cmath>
#include <optional>

/// The rows come with the next layout, when the lists ask for them.
void CqControlChart::customReloadData()
{
    for (CqVirtualScrollView* view : obtainScrollViews()) {
        view->getContentView()->clearChildren();
        view->setContentHeight(static_cast<std::int64_t>(m_dataCount) * CqControlChartRow::height);
        view->setRequireToVerifyLayout(true);
    }
    // Indices count entries of the former data, so they go before the box gets its text.
    m_selectedIndices.clear();
    if (m_isPrepared) // until then, the box keeps what a text has brought
        updateComboBoxText();
    m_titleLabel->setText(m_titleText);
    m_messageLabel->setText(m_messageText);

    m_range->reload();
    // Only a style still at Default is replaced: numbers, dates and times get a range, other types
    // a list.
    if (m_style == CqControlChartStyle::Default && CqProviderUse(this))
        setStyle(supportRange() ? CqControlChartStyle::Range : CqControlChartStyle::List);
}

std::string CqControlChart::obtainFormattedString(const std::int64_t& index)
{
    const CqProviderUse provider(this);
    if (!provider)
        return {};
    const CqIndexPath path{static_cast<CqIndexPath::value_type>(index)};
    const std::string text = provider->obtainDimensionData(this, path);
    if (provider->obtainDimensionDataIsNull(this, path) || provider->obtainDimensionDataIsEmpty(this, path))
        return text;
    std::optional<double> number;
    if (m_dataType == CqChartDataType::Number)
        number = provider->obtainDimensionDataAsNumber(this, path);
    // NaN or infinity goes on as no number, so the format has just the text.
    if (number && !std::isfinite(*number))
        number.reset();
    return cqChartNameText(*m_dataFormat.get(), text, m_dataType, m_aggregateType, number);
}

void CqControlChart::receivedInputValue(std::vector<std::string> values, void*)
{
    // Bounds such as 5 and 3 are refused as a whole: no thumb moves and no action follows.
    if (!m_range->takeInput(values))
        return;
    // No event is under way that would paint. In both calls the host may delete the chart.
    const CqAlive<CqControlChart> self(this);
    repaint();
    if (self)
        triggerLeftClickAction(this);
}

CqChartDataPath* CqControlChart::createDataPath()
{
    // A copy, which outlives the call even if the member is replaced during it.
    const CreateDataPathHandler handler = m_createDataPathHandler;
    if (!handler)
        return new CqChartDataPath;
    if (m_style == CqControlChartStyle::Range)
        return handler({}, {m_range->obtainChosen()});
    return handler(m_selectedIndices, {});
}
