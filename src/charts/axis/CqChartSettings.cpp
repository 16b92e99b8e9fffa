/*
 * Passes the key of a changed setting to a single listener. Assignment leaves that to the target.
 */
#include "charts/axis/CqChartSettings.h"

#include "foundation/CqRestored.h"

CqChartSettings::~CqChartSettings() = default;

CqChartSettings& CqChartSettings::operator=(const CqChartSettings& other)
{
    // Only the base is assigned, so listener and force flag stay.
    CqJsonObject::operator=(other);
    return *this;
}

void CqChartSettings::forceEvents(const std::function<void()>& assign)
{
    const CqRestored forcing(m_forceTriggerEvents, true);
    assign();
}

void CqChartSettings::tell(const std::string& key)
{
    const UpdatedEvent event = m_updatedEvent; // may replace itself while it runs
    if (event)
        event(key);
}
