#pragma once

#include "chart/CqChartDataProvider.h"
#include "chart/CqChartDataUser.h"
#include "foundation/CqAlive.h"

/// The provider of a data user for as long as this lives. Without a user there is none.
class CqProviderUse
{
public:
    /// While the host answers a click, it may do what its user wants: that is none of the answers about its data.
    enum class For
    {
        Data,
        Click
    };

    explicit CqProviderUse(CqChartDataUser* user, For use = For::Data)
        : m_user(user),
          m_provider(user ? user->beginUseDataProvider() : nullptr),
          m_questions(use == For::Data)
    {
        if (m_user)
            m_user->m_questions += m_questions;
    }
    ~CqProviderUse()
    {
        if (!m_user) // the host may have deleted the chart before it answered
            return;
        m_user->m_questions -= m_questions;
        m_user->endUseDataProvider();
    }
    CqProviderUse(const CqProviderUse&) = delete;
    CqProviderUse& operator=(const CqProviderUse&) = delete;

    CqChartDataProvider* get() const { return m_provider; }
    /// As the interface of a chart kind; null when the provider is of another kind.
    template<class Provider>
    Provider* as() const
    {
        return dynamic_cast<Provider*>(m_provider);
    }
    CqChartDataProvider* operator->() const { return m_provider; }
    explicit operator bool() const { return m_provider != nullptr; }

private:
    CqAlive<CqChartDataUser> m_user;
    CqChartDataProvider* m_provider;
    int m_questions;
};
