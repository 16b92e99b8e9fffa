/*
 * Translates the platform's virtual keys to key codes, and to the character that a key gives under
 * the current keyboard state. Most keys are found in a table of ranges by their distance from the
 * start of a range. The plus and minus keys are decided before that, by their character, since one
 * key stands for two codes.
 */
#include "host/CqKeyCode.h"

#include "platform/win32.h"

#include <array>

namespace
{

/// Keys that follow each other on the platform and here.
struct KeyRange
{
    // Both ends belong to the range; a single key has the same value in both.
    unsigned first;
    unsigned last;
    CqKeyCode code; ///< of the first
};

constexpr KeyRange keyRange(int first, int last, CqKeyCode code)
{
    return {static_cast<unsigned>(first), static_cast<unsigned>(last), code};
}

constexpr KeyRange key(int virtualKey, CqKeyCode code)
{
    return keyRange(virtualKey, virtualKey, code);
}

// A range holds only while `CqKeyCode` numbers its keys in the platform's order without gaps, here
// for F1 to F12, the keypad digits, the letters and the digits.
constexpr KeyRange keyRanges[] = {
    key(VK_BACK, CqKeyCode::Backspace),
    key(VK_RETURN, CqKeyCode::Enter),
    key(VK_ESCAPE, CqKeyCode::Escape),
    key(VK_TAB, CqKeyCode::Tab),
    key(VK_SPACE, CqKeyCode::Space),
    key(VK_PRIOR, CqKeyCode::PageUp),
    key(VK_NEXT, CqKeyCode::PageDown),
    key(VK_END, CqKeyCode::End),
    key(VK_HOME, CqKeyCode::Home),
    key(VK_LEFT, CqKeyCode::Left),
    key(VK_RIGHT, CqKeyCode::Right),
    key(VK_UP, CqKeyCode::Up),
    key(VK_DOWN, CqKeyCode::Down),
    key(VK_INSERT, CqKeyCode::Insert),
    key(VK_DELETE, CqKeyCode::Delete),
    keyRange(VK_F1, VK_F12, CqKeyCode::F1),
    key(VK_APPS, CqKeyCode::Menu),
    key(VK_CAPITAL, CqKeyCode::CapsLock),
    key(VK_SCROLL, CqKeyCode::ScrollLock),
    key(VK_PAUSE, CqKeyCode::Pause),
    keyRange(VK_NUMPAD0, VK_NUMPAD9, CqKeyCode::Keypad0),
    key(VK_MULTIPLY, CqKeyCode::KeypadMultiply),
    key(VK_ADD, CqKeyCode::KeypadAdd),
    key(VK_SUBTRACT, CqKeyCode::KeypadSubtract),
    key(VK_DECIMAL, CqKeyCode::KeypadDecimal),
    key(VK_DIVIDE, CqKeyCode::KeypadDivide),
    key(VK_NUMLOCK, CqKeyCode::NumLock),
    keyRange('A', 'Z', CqKeyCode::A),
    keyRange('0', '9', CqKeyCode::Digit0),
};

} // namespace

CqKeyCode cqVirtualKeyToKeyCode(unsigned virtualKey)
{
    // Anything but '+' gives `Equal`, also when the keyboard state can't be read and the character
    // is 0.
    if (virtualKey == VK_OEM_PLUS)
        return cqVirtualKeyToAscii(virtualKey) == '+' ? CqKeyCode::Plus : CqKeyCode::Equal;
    if (virtualKey == VK_OEM_MINUS)
        return cqVirtualKeyToAscii(virtualKey) == '_' ? CqKeyCode::Underscore : CqKeyCode::Minus;
    // 'C' lies 2 after 'A', so it gives the code of `A` plus 2. The ranges don't overlap, so their
    // order doesn't matter.
    for (const KeyRange& range : keyRanges)
        if (virtualKey >= range.first && virtualKey <= range.last)
            return static_cast<CqKeyCode>(static_cast<int>(range.code)
                                          + static_cast<int>(virtualKey - range.first));
    return CqKeyCode::None;
}

char cqVirtualKeyToAscii(unsigned virtualKey)
{
    std::array<BYTE, 256> state{};
    if (!GetKeyboardState(state.data()))
        return 0;
    WORD characters = 0;
    const UINT scanCode = MapVirtualKeyW(virtualKey, MAPVK_VK_TO_VSC);
    // Only a result of exactly one character counts. No character, or two, as after a dead key
    // that doesn't combine, gives 0.
    const bool isOne = ToAscii(virtualKey, scanCode, state.data(), &characters, 0) == 1;
    return isOne ? static_cast<char>(characters & 0xFF) : 0;
}
