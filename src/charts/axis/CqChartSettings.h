#pragma once

#include "serialization/CqJsonObject.h"

#include <functional>
#include <string>
#include <utility>

/// Settings that the host changes as it likes: those of an axis, and those of a chart kind.
///
/// Each setter tells the chart the key of what has changed; the key is the member's name
/// in texts too. A value that equals the present one tells nothing.
class CQ_API CqChartSettings : public CqJsonObject
{
public:
    using UpdatedEvent = std::function<void(const std::string& key)>;

    /// Empty: nobody hears of changes.
    void setUpdatedEvent(UpdatedEvent event) { m_updatedEvent = std::move(event); }

protected:
    CqChartSettings() = default;
    /// Copies tell nobody of changes.
    CqChartSettings(const CqChartSettings& other) : CqJsonObject(other) {}
    /// Keeps telling whom it told.
    CqChartSettings& operator=(const CqChartSettings& other);
    ~CqChartSettings() override;

    /// What every setter does.
    template<class T>
    void change(T& field, const T& value, const char* key)
    {
        if (field == value && !m_forceTriggerEvents)
            return;
        field = value;
        tell(key);
    }
    /// For resets: in `assign`, setters tell also what is no change.
    void forceEvents(const std::function<void()>& assign);
    void tell(const std::string& key);

private:
    UpdatedEvent m_updatedEvent;
    bool m_forceTriggerEvents = false;
};
