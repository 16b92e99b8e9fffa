#pragma once

#include "chart/CqProviderUse.h"
#include "charts/axis/CqAxisChartDataProvider.h"
#include "charts/axis/CqAxisChartDataUser.h"

/// The data user of a chart with axes and its provider, for as long as this lives. False unless
/// both are there and of the right kind.
class CqAxisChartDataSource
{
public:
    explicit CqAxisChartDataSource(CqChartDataUser* user)
        : m_user(dynamic_cast<CqAxisChartDataUser*>(user)),
          m_use(m_user),
          m_provider(m_use.as<CqAxisChartDataProvider>())
    {
    }

    CqAxisChartDataUser* user() const { return m_user; }
    CqAxisChartDataProvider* provider() const { return m_provider; }
    CqAxisChartDataProvider* operator->() const { return m_provider; }
    explicit operator bool() const { return m_provider != nullptr; }

private:
    CqAxisChartDataUser* m_user;
    CqProviderUse m_use;
    CqAxisChartDataProvider* m_provider;
};
