/*
 * Checks the plain functions that read and write properties by accessor and key, using the two
 * target types of PropertyTarget.h. A test builds a target on the stack, changes it through these
 * functions and compares its members, or reads members back through the functions. The expected
 * values rest on the initial member values of PropertyTarget, so changing those breaks tests here.
 * A text that a function gives out belongs to the caller and goes through take() just once, which
 * copies and frees it.
 */
#include "PropertyTarget.h"
#include "api/general.h"
#include "api/properties.h"

#include <gtest/gtest.h>

#include <utility>

namespace
{

/// Takes the text over from the library.
std::string take(char* text)
{
    // A std::string can't be built from a null pointer, so a missing text turns into a visible
    // word and fails the comparison instead of ending the process. The copy has to be made before
    // the text is freed.
    const std::string copy = text ? text : "(null)";
    cq_freeString(text);
    return copy;
}

} // namespace

TEST(PropertyFunctions, findTheAccessorOfAnObject)
{
    PropertyTarget target;
    CqPropertyCell<int> plain;
    // The accessor is the second base of PropertyTarget, so its address can differ from that of
    // the whole object. The cast yields the address to expect.
    EXPECT_EQ(cq_getPropertyAccessor(&target), static_cast<CqPropertyAccessor*>(&target));
    EXPECT_EQ(cq_getPropertyAccessor(&plain), nullptr);
    EXPECT_EQ(cq_getPropertyAccessor(nullptr), nullptr);
}

TEST(PropertyFunctions, carryStructuresFieldByField)
{
    int a = 0, b = 0, c = 0, d = 0;
    double alpha = 0.0;

    TypedTarget<CqPoint> point;
    cq_propertyAccessorUpdateCqPoint(&point, "m_value", 1, 2);
    // The vector is still empty, so index 0 lies just behind its end: such a write has to add an
    // element, which the read below finds.
    cq_propertyAccessorUpdateVectorCqPoint(&point, "m_values", 3, 4, 0);
    EXPECT_EQ(point.value, CqPoint(1, 2));
    EXPECT_TRUE(cq_propertyAccessorObtainVectorCqPoint(&point, "m_values", &a, &b, 0));
    EXPECT_EQ(CqPoint(a, b), CqPoint(3, 4));

    TypedTarget<CqSize> size;
    cq_propertyAccessorUpdateCqSize(&size, "m_value", 1, 2);
    EXPECT_EQ(size.value, CqSize(1, 2));
    EXPECT_TRUE(cq_propertyAccessorObtainCqSize(&size, "m_value", &a, &b));
    EXPECT_EQ(CqSize(a, b), CqSize(1, 2));

    TypedTarget<CqRect> rect;
    cq_propertyAccessorUpdateCqRect(&rect, "m_value", 1, 2, 3, 4);
    EXPECT_EQ(rect.value, CqRect(1, 2, 3, 4));
    EXPECT_TRUE(cq_propertyAccessorObtainCqRect(&rect, "m_value", &a, &b, &c, &d));
    EXPECT_EQ(CqRect(a, b, c, d), CqRect(1, 2, 3, 4));

    TypedTarget<CqColor> color;
    cq_propertyAccessorUpdateCqColor(&color, "m_value", 1, 2, 3, 0.5);
    EXPECT_EQ(color.value, CqColor(1, 2, 3, 0.5));
    EXPECT_TRUE(cq_propertyAccessorObtainCqColor(&color, "m_value", &a, &b, &c, &alpha));
    EXPECT_EQ(CqColor(a, b, c, alpha), CqColor(1, 2, 3, 0.5));
    // A single missing output is enough for the whole read to fail, even with the other three
    // given.
    EXPECT_FALSE(cq_propertyAccessorObtainCqColor(&color, "m_value", &a, &b, &c, nullptr));
}

TEST(PropertyFunctions, carryEnumerationsAsNumbersAndNames)
{
    PropertyTarget target;
    int value = 0;
    char* name = nullptr;
    EXPECT_TRUE(cq_propertyAccessorObtainCqAlign(&target, "m_align", &value));
    // The target starts with CqAlign::Custom, whose number is 2.
    EXPECT_EQ(value, 2);
    EXPECT_TRUE(cq_propertyAccessorObtainCqAlignString(&target, "m_align", &name));
    EXPECT_EQ(take(name), "Custom");

    cq_propertyAccessorUpdateCqAlign(&target, "m_align", 1);
    EXPECT_EQ(target.m_align, CqAlign::Center);
    // Neither 77 nor "Middle" stands for an alignment. Both writes must be ignored, which leaves
    // the Center written before.
    cq_propertyAccessorUpdateCqAlign(&target, "m_align", 77);
    cq_propertyAccessorUpdateCqAlignString(&target, "m_align", "Middle");
    EXPECT_EQ(target.m_align, CqAlign::Center);

    // m_aligns starts with one element, so index 1 appends and the count below becomes 2.
    cq_propertyAccessorUpdateVectorCqAlignString(&target, "m_aligns", "Center", 1);
    EXPECT_TRUE(cq_propertyAccessorObtainVectorCqAlignString(&target, "m_aligns", &name, 1));
    EXPECT_EQ(take(name), "Center");
    EXPECT_EQ(cq_propertyAccessorObtainCqAlignVectorCount(&target, "m_aligns"), 2);
}

TEST(PropertyFunctions, giveTextsThatTheHostOwns)
{
    PropertyTarget target;
    cq_propertyAccessorUpdateString(&target, "m_text", "");
    char* first = nullptr;
    char* second = nullptr;
    EXPECT_TRUE(cq_propertyAccessorObtainString(&target, "m_text", &first));
    EXPECT_TRUE(cq_propertyAccessorObtainString(&target, "m_text", &second));
    // Even two empty texts need memory of their own, because each is freed by itself.
    EXPECT_NE(first, second);
    EXPECT_EQ(take(first), "");
    EXPECT_EQ(take(second), "");

    // The address of the target only serves as a recognisable value. It is never read through or
    // freed; a failed read of a number as text must leave it in place.
    char* const untouched = first = reinterpret_cast<char*>(&target);
    EXPECT_FALSE(cq_propertyAccessorObtainString(&target, "m_number", &first));
    EXPECT_EQ(first, untouched);
}

TEST(PropertyFunctions, tellTheHandlerWhatABatchHasWritten)
{
    PropertyTarget target;
    const std::string before = target.obtainJsonStringProperties();
    std::string told;
    target.registerPropertyChangedHandler([&](const auto& keys, const auto& oldProperty, const auto&) {
        told = keys.front() + " of " + oldProperty;
    });
    // The order matters: the old state is marked first, then come the writes, and the last call
    // compares and tells the handler. The JSON in before was taken ahead of all this, so it must
    // equal the old state.
    cq_markOldProperty(&target);
    cq_propertyAccessorUpdateInt(&target, "m_number", 8);
    cq_propertyChanged(&target);
    EXPECT_EQ(told, "m_number of " + before);
}

TEST(PropertyFunctions, treatNullAsAPropertyThatIsNotThere)
{
    PropertyTarget target;
    const std::string before = target.obtainJsonStringProperties();
    int value = 5;
    // First a missing accessor with a real key, then a real accessor with a missing key.
    for (const auto& [accessor, key] : {std::pair<CqPropertyAccessor*, const char*>{nullptr, "m_numbers"},
                                        std::pair<CqPropertyAccessor*, const char*>{&target, nullptr}}) {
        EXPECT_FALSE(cq_propertyAccessorObtainInt(accessor, key, &value));
        EXPECT_FALSE(cq_propertyAccessorObtainVectorInt(accessor, key, &value, 0));
        EXPECT_EQ(cq_propertyAccessorObtainIntVectorCount(accessor, key), 0);
        cq_propertyAccessorUpdateInt(accessor, key, 6);
        cq_propertyAccessorUpdateVectorInt(accessor, key, 6, 0);
        cq_propertyAccessorClearVectorInt(accessor, key);
    }
    // Failed reads have left the variable alone.
    EXPECT_EQ(value, 5);
    cq_markOldProperty(nullptr);
    cq_propertyChanged(nullptr);

    EXPECT_FALSE(cq_propertyAccessorObtainInt(&target, "m_number", nullptr));
    EXPECT_FALSE(cq_propertyAccessorObtainString(&target, "m_text", nullptr));
    cq_propertyAccessorUpdateString(&target, "m_text", nullptr);
    cq_propertyAccessorUpdateCqAlignString(&target, "m_align", nullptr);
    // The JSON covers the members in the field table, so it shows that neither the null text nor
    // the null name has changed "seven" or Custom.
    EXPECT_EQ(target.obtainJsonStringProperties(), before);
}
