/*
 * Checks state shared by the whole process: the default font, the global lock and the debug flag,
 * along with the texts handed to the host. Tests that change the font or the flag put it back at
 * the end, because others in the same process may rely on it.
 */
#include "foundation/CqGlobals.h"

#include "api/general.h"
#include "foundation/CqGlobalState.h"
#include "foundation/CqText.h"
#include "foundation/CqTextProperty.h"

#include <gtest/gtest.h>

#include <future>
#include <mutex>

TEST(Globals, theDefaultFontReachesNewTextProperties)
{
    const CqTextProperty first;
    EXPECT_EQ(first.font, CqFont("Arial", 12));
    cq_setDefaultFont(nullptr, 10);
    EXPECT_EQ(CqTextProperty().font, CqFont("Arial", 10));
    // An empty name is stored as it is, while the null name above yields Arial.
    cq_setDefaultFont("", 11);
    EXPECT_EQ(CqTextProperty().font, CqFont("", 11));
    EXPECT_EQ(first.font, CqFont("Arial", 12));
    cq_setDefaultFont("Arial", 12);
}

TEST(Globals, theLockKeepsOtherThreadsOut)
{
    // The attempt must come from another thread, since a thread may not try a standard mutex that
    // it already holds. The async policy forces a new thread; a deferred call would run on this
    // one.
    const auto isFree = [] {
        return std::async(std::launch::async,
                          [] {
                              const std::unique_lock lock(cqGlobalMutex, std::try_to_lock);
                              return lock.owns_lock();
                          })
            .get();
    };
    cqLock();
    EXPECT_FALSE(isFree());
    cqUnlock();
    EXPECT_TRUE(isFree());
}

TEST(Globals, theDebugFlagStaysOn)
{
    EXPECT_FALSE(cqDebugExIsActivated());
    cqDebugExActivate();
    // The second call would switch the flag off again if activating were a toggle.
    cqDebugExActivate();
    EXPECT_TRUE(cqDebugExIsActivated());
    cqDebugExActivated = false;
}

TEST(Globals, theHostOwnsItsTexts)
{
    const std::string text("a\0b", 3);
    char* first = cqCopyToHost(text);
    char* second = cqCopyToHost(text);
    // The copy keeps the zero inside the text and adds one at the end, hence 4 bytes for a text of
    // 3.
    EXPECT_EQ(std::string(first, 4), std::string("a\0b\0", 4));
    EXPECT_NE(first, second);
    cq_freeString(first);
    cq_freeString(second);
    cq_freeString(nullptr);
}
