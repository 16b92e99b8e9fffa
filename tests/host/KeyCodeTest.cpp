/*
 * Compares the key numbers that virtual keys are translated to with a list written out here, and
 * checks which character a key gives with Shift, without it, and when the keyboard's state can't
 * be read.
 */
#include "host/CqKeyCode.h"

#include "platform/CqDesktop.h"

#include <gtest/gtest.h>

#include <map>

TEST(CqKeyCode, hasOneNumberForEachKeyThatItKnows)
{
    // The platform's keys in the order of their codes, from 1 on. The last four stand for two keys.
    const unsigned char keys[] = "\x08\x0D\x1B\x09\x20\x21\x22\x23\x24\x25\x27\x26\x28\x2D\x2E"
                                 "\x70\x71\x72\x73\x74\x75\x76\x77\x78\x79\x7A\x7B\x5D\x14\x91\x13"
                                 "\x60\x61\x62\x63\x64\x65\x66\x67\x68\x69\x6A\x6B\x6D\x6E\x6F\x90"
                                 "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::map<unsigned, int> codes{{0xBB, 85}, {0xBD, 86}};
    // A key's number is its place in the string, counted from one.
    for (int i = 0; keys[i]; ++i)
        codes[keys[i]] = i + 1;
    // The string has 83 keys and two were set beforehand; a key listed twice would make it fewer.
    ASSERT_EQ(codes.size(), 85u);
    // Goes beyond one byte, as larger values must give 0, too.
    for (unsigned key = 0; key < 0x200; ++key) {
        const auto code = codes.find(key);
        EXPECT_EQ(static_cast<int>(cqVirtualKeyToKeyCode(key)), code == codes.end() ? 0 : code->second)
            << key;
    }
}

TEST(CqKeyCode, tellsTheTwoCharactersOfAKeyApart)
{
    CqDesktop::pressKey(VK_SHIFT);
    EXPECT_EQ(cqVirtualKeyToAscii('Q'), 'Q');
    EXPECT_EQ(cqVirtualKeyToKeyCode(VK_OEM_PLUS), CqKeyCode::Plus);
    EXPECT_EQ(cqVirtualKeyToKeyCode(VK_OEM_MINUS), CqKeyCode::Underscore);
    CqDesktop::releaseKey(VK_SHIFT);
    EXPECT_EQ(cqVirtualKeyToAscii('Q'), 'q');
    EXPECT_EQ(cqVirtualKeyToAscii(VK_LEFT), 0);
    CqDesktop::setFailing(GetKeyboardState, true);
    EXPECT_EQ(cqVirtualKeyToAscii('Q'), 0);
    // Lifts the failure for later tests.
    CqDesktop::reset();
}
