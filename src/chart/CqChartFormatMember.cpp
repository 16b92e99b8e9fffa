#include "chart/CqChartFormatMember.h"

#include "chart/CqChart.h"
#include "chart/CqChartDataUser.h"
#include "foundation/CqAlive.h"

#include <utility>

CqChartFormatMember::CqChartFormatMember(CqLiving* owner, std::function<void()> updated)
    : m_owner(owner), m_updated(std::move(updated)), m_format(std::make_unique<CqChartDataFormat>())
{
    connect();
}

/// A format that was replaced lives on at the caller's, maybe longer than the chart.
void CqChartFormatMember::connect()
{
    if (auto* const chart = dynamic_cast<CqChart*>(m_owner))
        m_format->setCalendarWords(chart->obtainCalendarWords());
    m_format->setUpdatedEvent([this, owner = CqAlive<CqLiving>(m_owner)] {
        if (!owner || isOneOfManyAnswers())
            return;
        m_isChanged = true;
        if (!m_isReading)
            endRead();
    });
}

/// A host may assign another format with each answer, such as the unit of each column of a tree map. The first one after a
/// preparation holds for all that shows by then, the others only for what follows, and so does what the host sets in them.
bool CqChartFormatMember::isOneOfManyAnswers()
{
    auto* const chart = dynamic_cast<CqChart*>(m_owner);
    const CqChartDataUser* const user = chart ? chart->getDataUser() : nullptr;
    const std::uint64_t load = user ? user->getLoadInQuestion() : 0;
    if (load > 0 && m_format->isBeingAssigned())
        m_isLaterAnswer = std::exchange(m_toldLoad, load) == load;
    return load > 0 && m_toldLoad == load && m_isLaterAnswer;
}

void CqChartFormatMember::endRead()
{
    m_isReading = false;
    const std::function<void()> updated = m_updated; // the host may delete the chart in it
    if (std::exchange(m_isChanged, false) && updated)
        updated();
}

bool CqChartFormatMember::set(CqChartDataFormat* format)
{
    if (!format || format == m_format.get())
        return false;
    (void)m_format.release();
    m_format.reset(format);
    connect();
    return true;
}

void CqChartFormatMember::copyFrom(const CqChartFormatMember& other)
{
    m_format->copyFrom(other.get());
}
