/*
 * Keeps the state of the keys and the focus, tells windows about changes to them, and answers the
 * keyboard functions of win32.h from the same state. A press or release first lets waiting
 * messages finish, then updates the key, and only then sends its message, so a window that calls
 * `GetKeyboardState` and `ToAscii` while handling it sees the new state. Messages posted meanwhile
 * are handled before the call returns.
 */
#include "platform/CqDesktopState.h"

#include <algorithm>
#include <string_view>
#include <utility>

namespace
{

constexpr BYTE heldBit = 0x80;
// Changes with each new press, which makes it the lock state of a key such as `VK_CAPITAL`.
constexpr BYTE toggledBit = 0x01;

/// Keys in a row, and what they type on an American keyboard.
constexpr struct
{
    int firstKey;
    std::string_view plain;
    // Has to be as long as `plain`, whose length alone limits the index.
    std::string_view shifted;
} layout[] = {
    {VK_SPACE, " ", " "},
    {'0', "0123456789", ")!@#$%^&*("},
    {'A', "abcdefghijklmnopqrstuvwxyz", "ABCDEFGHIJKLMNOPQRSTUVWXYZ"},
    {VK_NUMPAD0, "0123456789*+", "0123456789*+"},
    {VK_SUBTRACT, "-./", "-./"},
    {0xBA, ";=,-./`", ":+<_>?~"}, // around VK_OEM_PLUS and VK_OEM_MINUS
    {0xDB, "[\\]'", "{|}\""},
};

/// 0 for keys that type nothing.
char characterOf(int key, const BYTE* state)
{
    const bool isLetter = 'A' <= key && key <= 'Z';
    // Caps Lock reverses Shift, but for letters only: with both on, the A key gives "a", while
    // Caps Lock alone leaves the 1 key at "1".
    const bool isShifted = bool(state[VK_SHIFT] & heldBit) != (isLetter && (state[VK_CAPITAL] & toggledBit));
    for (const auto& row : layout) {
        const std::size_t index = key - row.firstKey;
        if (key >= row.firstKey && index < row.plain.size())
            return isShifted ? row.shifted[index] : row.plain[index];
    }
    return 0;
}

bool isKey(int virtualKey)
{
    return 0 <= virtualKey && virtualKey < 256;
}

void sendKeyMessage(UINT message, int virtualKey)
{
    cqSendMessage(CqDesktopState::get().focus, message, virtualKey, 0);
    cqHandlePostedMessages();
}

} // namespace

// The key must be from 0 to 255, as nothing is checked here. Starting from 0, a press gives 0x81,
// a repeat leaves that, and the release gives 0x01; the next press gives 0x80 and its release 0.
void cqHoldKey(int virtualKey, bool isHeld)
{
    BYTE& key = CqDesktopState::get().keys[virtualKey];
    if (isHeld && !(key & heldBit)) // a key that repeats was pressed only once
        key ^= toggledBit;
    key = (key & toggledBit) | (isHeld ? heldBit : 0);
}

void CqDesktop::setFocus(HWND window)
{
    cqHandlePostedMessages();
    CqDesktopState& state = CqDesktopState::get();
    // A handle that no window has counts as null, and so takes the focus away.
    const HWND next = state.find(window) ? window : nullptr;
    if (next == state.focus)
        return;
    // The new focus is stored before either message goes out, so that a change made by a window
    // while it handles `WM_KILLFOCUS` is kept and can be noticed below.
    const HWND last = std::exchange(state.focus, next);
    cqSendMessage(last, WM_KILLFOCUS, reinterpret_cast<WPARAM>(next), 0);
    if (state.focus == next) // the one that lost it may have given it elsewhere
        cqSendMessage(next, WM_SETFOCUS, reinterpret_cast<WPARAM>(last), 0);
    cqHandlePostedMessages();
}

void CqDesktop::pressKey(int virtualKey, char character)
{
    if (!isKey(virtualKey))
        return;
    cqHandlePostedMessages();
    cqHoldKey(virtualKey, true);
    // Stored at every press, so a press without a character returns the key to the American
    // layout.
    CqDesktopState::get().characters[virtualKey] = character;
    sendKeyMessage(WM_KEYDOWN, virtualKey);
}

void CqDesktop::releaseKey(int virtualKey)
{
    if (!isKey(virtualKey))
        return;
    cqHandlePostedMessages();
    cqHoldKey(virtualKey, false);
    sendKeyMessage(WM_KEYUP, virtualKey);
}

SHORT GetAsyncKeyState(int virtualKey)
{
    const bool isHeld = isKey(virtualKey) && CqDesktopState::get().keys[virtualKey] & heldBit;
    // Only the top bit is ever set, which makes the result negative while the key is held.
    return isHeld ? -0x8000 : 0;
}

BOOL GetKeyboardState(BYTE* state)
{
    if (cqIsFailing(GetKeyboardState))
        return false;
    std::ranges::copy(CqDesktopState::get().keys, state);
    return true;
}

UINT MapVirtualKeyW(UINT virtualKey, UINT mapping)
{
    // Nothing but `ToAscii` reads it, so a scan code may be what it likes.
    return mapping == MAPVK_VK_TO_VSC ? virtualKey : 0;
}

int ToAscii(UINT virtualKey, UINT, const BYTE* state, WORD* result, UINT)
{
    const int key = static_cast<int>(virtualKey);
    if (cqIsFailing(ToAscii) || !isKey(key))
        return 0;
    // A character from the host wins over the layout and ignores `state`, so it must already allow
    // for Shift and Caps Lock.
    const char own = CqDesktopState::get().characters[key];
    const char character = own ? own : characterOf(key, state);
    if (!character)
        return 0;
    *result = static_cast<BYTE>(character);
    return 1;
}
