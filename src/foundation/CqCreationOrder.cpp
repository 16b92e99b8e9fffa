/*
 * Numbers objects from 1 up; the atomic counter gives no number twice, even across threads.
 */
#include "foundation/CqCreationOrder.h"

#include <atomic>

CqCreationOrder::CqCreationOrder()
{
    static std::atomic<long long> last{0};
    m_number = ++last;
}
