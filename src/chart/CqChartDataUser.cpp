#include "chart/CqChartDataUser.h"

#include "chart/CqChart.h"
#include "chart/CqChartDataProvider.h"
#include "foundation/CqAlive.h"
#include "foundation/CqFinally.h"
#include "foundation/CqRestored.h"
#include "widgets/CqChartToolbox.h"
#include "widgets/CqLegend.h"

#include <utility>

CqChartDataUser::~CqChartDataUser() = default;

void CqChartDataUser::customReloadColors() {}

void CqChartDataUser::setDataProvider(CqChartDataProvider* provider)
{
    const CqChartDataProvider* const former = std::exchange(m_dataProvider, provider);
    // What shows there is the former one's, which may go now.
    if (m_chart && former && former != provider)
        m_chart->getToolbox()->close();
}

CqChartDataProvider* CqChartDataUser::beginUseDataProvider()
{
    return m_dataProvider;
}

void CqChartDataUser::endUseDataProvider() {}

void CqChartDataUser::prepareData()
{
    if (m_chart && !(m_chart->reloadWords() && m_chart->withdrawHints()))
        return; // mostly, the chart was this object
    ++m_load;
    allOrNothing(&CqChartDataUser::readProvider);
}

void CqChartDataUser::readProvider()
{
    if (m_chart)
        m_chart->beforePrepareData();
    if (m_dataProvider)
        m_dataProvider->beforePrepareData(this);
    resetData();
    if (!m_dataProvider)
        return;
    customPrepareData(m_dataProvider);
    m_dataProvider->afterPrepareData(this);
}

void CqChartDataUser::reloadData()
{
    // First: what follows has no tooltip left to hide, and so doesn't call the host.
    if (m_chart && !m_chart->withdrawHints())
        return;
    allOrNothing(&CqChartDataUser::showData);
}

void CqChartDataUser::showData()
{
    if (m_chart)
        m_chart->beforeReloadData();
    customReloadData();
    if (m_chart)
        m_chart->afterReloadData();
    CqChartDataUser::reloadColors();
    if (!m_chart)
        return;
    m_chart->getChartLegend()->setDataUpdated(true); // the entries may be others
    m_chart->getToolbox()->setOutdated();
    m_chart->setRequireToVerifyLayout(true, true);
}

/// Providers ask databases, and throw. Half the data are none: then the chart is as without a provider.
void CqChartDataUser::allOrNothing(void (CqChartDataUser::*step)())
{
    const CqAlive<CqChartDataUser> self = this;
    ++m_questions;
    const CqFinally answered([&self] {
        if (self)
            --self->m_questions;
    });
    try {
        (this->*step)();
    } catch (...) {
        if (self) { // the host may have closed the page instead
            const CqRestored withoutProvider(m_dataProvider, nullptr);
            resetData();
            showData();
        }
        throw;
    }
}

void CqChartDataUser::reloadColors()
{
    customReloadColors();
    if (!m_chart)
        return;
    m_chart->reloadChartColors();
    m_chart->getChartLegend()->setRequireToVerifyLayout(true); // its symbols take theirs there
}

bool CqChartDataUser::obtainSortedIndexPathsByColorOrder(std::vector<CqIndexPath>&)
{
    return false;
}

bool CqChartDataUser::obtainFormattedDataWithSortedIndexPath(CqIndexPath, std::string&)
{
    return false;
}
