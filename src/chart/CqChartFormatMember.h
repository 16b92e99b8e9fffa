#pragma once

#include "chart/CqChartDataFormat.h"
#include "foundation/CqExport.h"

#include <cstdint>
#include <functional>
#include <memory>

class CqLiving;

/// A data format as a member of a chart: always there, and the chart's own.
///
/// ```cpp
/// CqChartFormatMember m_valueFormat{this, [this] { reloadData(); }};     // the class
/// {"m_valueFormat", &CqPieChart::m_valueFormat},                         // its rows
/// void setValueFormat(CqChartDataFormat* format) { m_valueFormat.set(format); }
/// ```
///
/// `updated` runs after each change of a setting. While a text is read it waits until the
/// chart has read everything, and then runs once. Of the formats that a host assigns while it
/// answers the chart, only the first one after a preparation calls it: the others hold for
/// what the chart writes from then on.
class CQ_API CqChartFormatMember
{
public:
    CqChartFormatMember(CqLiving* owner, std::function<void()> updated);
    CqChartFormatMember(const CqChartFormatMember&) = delete;
    CqChartFormatMember& operator=(const CqChartFormatMember&) = delete;

    CqChartDataFormat* get() const { return m_format.get(); }
    operator CqChartDataFormat*() const { return m_format.get(); }
    CqChartDataFormat* operator->() const { return m_format.get(); }

    /// Takes ownership. The former format is the caller's from then on. False, and no
    /// change, for null and for the present one. Whoever keeps the pointer has to be told.
    bool set(CqChartDataFormat* format);

    /// Takes over the settings and tells nobody.
    void copyFrom(const CqChartFormatMember& other);

    /// Around a read of the format, for `CqFields`. Changes are announced at the end, once.
    void beginRead() { m_isReading = true; }
    void endRead();

private:
    void connect();
    bool isOneOfManyAnswers();

    CqLiving* m_owner; ///< this is a part of it
    std::function<void()> m_updated;
    std::unique_ptr<CqChartDataFormat> m_format;
    bool m_isReading = false;
    bool m_isChanged = false;     ///< by the read under way
    bool m_isLaterAnswer = false; ///< than the first one after the preparation that was told
    std::uint64_t m_toldLoad = 0;
};
