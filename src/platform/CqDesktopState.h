#pragma once

#include "platform/CqDesktop.h"

#include <array>
#include <deque>
#include <memory>
#include <optional>
#include <set>
#include <vector>

// What the desktop remembers, for the files of this folder only.

struct CqSurfaceRelease
{
    void operator()(cairo_surface_t* surface) const;
};
using CqSurfaceOwner = std::unique_ptr<cairo_surface_t, CqSurfaceRelease>;

struct CqWindowScrollBar
{
    static constexpr int thickness = 17; // pixels

    bool isShown = false;
    SCROLLINFO info{.cbSize = sizeof(SCROLLINFO),
                    .fMask = 0,
                    .nMin = 0,
                    .nMax = 100,
                    .nPage = 0,
                    .nPos = 0,
                    .nTrackPos = 0};
};

struct CqWindow
{
    HWND handle;
    /// Shared with the calls that it is in: it may destroy its window.
    std::shared_ptr<const CqDesktop::Procedure> procedure;
    POINT place;
    SIZE size; ///< with the scroll bars
    std::array<CqWindowScrollBar, 2> bars{};
    CqSurfaceOwner pixels{};
    RECT invalid{}; ///< around all that has to be repainted; may be empty

    RECT getRect() const; ///< on the screen
    RECT getClientRect() const;
    bool isInvalid() const;
};

struct CqPostedMessage
{
    HWND window;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
};

struct CqWindowTimer
{
    HWND window;
    UINT_PTR id;
    long long period;
    long long due; ///< by the desktop's clock
};

struct CqDesktopState
{
    static CqDesktopState& get();

    /// Null when there is none or no longer. A pointer is good until the next
    /// message is sent: whoever gets that may destroy windows.
    CqWindow* find(HWND window);

    std::uintptr_t lastHandle = 0;
    std::vector<std::unique_ptr<CqWindow>> windows; ///< the upper ones come last
    std::deque<CqPostedMessage> messages;
    std::vector<CqWindowTimer> timers;
    std::optional<long long> standingTime; ///< empty while the clock follows the machine's

    POINT pointer{};
    HWND capture = nullptr;
    HWND tracked = nullptr; ///< waits for the pointer to leave it
    HWND focus = nullptr;
    std::array<BYTE, 256> keys{};       ///< as `GetKeyboardState` gives them
    std::array<char, 256> characters{}; ///< what keys type, where the host has said so

    std::set<void (*)()> failing;
};

/// Whether a test wants this function of win32.h to fail.
template<class Result, class... Arguments>
bool cqIsFailing(Result (*function)(Arguments...))
{
    const auto& failing = CqDesktopState::get().failing;
    return !failing.empty() && failing.contains(reinterpret_cast<void (*)()>(function));
}

/// The window that this function of win32.h is asked for; null when it has to fail.
template<class Result, class... Arguments>
CqWindow* cqWindowFor(Result (*function)(Arguments...), HWND window)
{
    return cqIsFailing(function) ? nullptr : CqDesktopState::get().find(window);
}

/// Calls the window's procedure. A window that is gone gets nothing.
void cqSendMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
/// Until no posted one is left.
void cqHandlePostedMessages();
/// After the size or a scroll bar has changed: new pixels and `WM_SIZE`, unless the
/// client area is as it was before.
void cqRenewClientArea(CqWindow& window, const RECT& before);
/// The window that gets the mouse's messages now, or null.
HWND cqMouseWindow();
/// A key or a button of the mouse.
void cqHoldKey(int virtualKey, bool isHeld);
/// Two numbers of 16 bits in one, as messages carry them.
LPARAM cqPack(int low, int high);
