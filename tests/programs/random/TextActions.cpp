/*
 * Random actions on the text side of the library: they save and load JSON, read and write
 * properties by key, use number formats and copy labels. saveText fills world.texts and loadText
 * takes from it, so a text may end up in an object other than its source. Property writes draw a
 * key with anyKey and a value with writeValue, then go through a temporary accessor. The table at
 * the end gives each action its weight and bars three of them while something is painted or read.
 */
#include "Steps.h"

#include "api/general.h"
#include "api/properties.h"
#include "chart/CqChartDataFormat.h"
#include "properties/CqPropertyAccessor.h"
#include "serialization/CqJsonParserEngine.h"
#include "widgets/CqLabel.h"

namespace
{

CqJsonObject* anyWithText(World& world)
{
    // A context comes in a quarter of the calls, the other two calls in three eighths each. The
    // result is null when the world has none of the kind that was drawn, so callers check it.
    if (world.dice.oneIn(4))
        return world.any<CqContext>();
    return world.dice.oneIn(2) ? world.anyDiagram() : world.anyNode();
}

void saveText(World& world)
{
    CqJsonObject* const object = anyWithText(world);
    if (!object)
        return;
    // Dropping a random text first keeps the list at 11 or fewer, and old texts still have a
    // chance to be loaded much later.
    if (world.texts.size() > 10)
        world.texts.erase(world.texts.begin() + world.dice.below(world.texts.size()));
    constexpr std::string (CqJsonObject::*writes[])() = {
        &CqJsonObject::obtainJsonString, &CqJsonObject::obtainJsonStringProperties,
        &CqJsonObject::obtainJsonStringNoDefaults, &CqJsonObject::obtainJsonStringNoObjectIDs};
    world.texts.push_back((object->*world.dice.pick(writes))());
}

/// Another value in place of one, or just a piece of the text.
std::string damaged(std::string text, Dice& dice)
{
    constexpr const char* values[] = {"0",     "-1",   "2147483647", "-9223372036854775808",
                                      "1e300", "null", "\"\"",       "\"Imp\"",
                                      "[]",    "{}",   "true",       "}"};
    // The search starts anywhere, so each colon has a chance, even one within a string. With
    // {"a":1,"b":2} and a start of 3, the colon is at 4 and the comma at 6, and just the 1 is
    // replaced.
    const std::size_t begin = text.find(':', dice.below(text.size()));
    if (begin == std::string::npos)
        return text.substr(0, dice.below(text.size()));
    // Nesting is ignored: in {"a":[1,2]} the value ends at the inner comma, which leaves ,2]}
    // behind and thus malformed text. If no end is found, replace() stops at the end of the text.
    const std::size_t end = text.find_first_of(",}]", begin);
    return text.replace(begin + 1, end - begin - 1, dice.pick(values));
}

void loadText(World& world)
{
    CqJsonObject* const object = anyWithText(world);
    if (!object || world.texts.empty())
        return;
    std::string text = world.dice.pick(world.texts);
    // Half of the time the object gets its own current text, which fits it; otherwise the text may
    // stem from an object of another type.
    if (world.dice.oneIn(2))
        text = object->obtainJsonString();
    if (world.dice.oneIn(3))
        text = damaged(std::move(text), world.dice);
    ImpFactory factory;
    if (world.dice.oneIn(4))
        object->loadJsonStringProperties(text, &factory);
    else
        object->loadJsonString(text, &factory);
}

constexpr const char* propertyKeys[] = {"m_visible",
                                        "m_text",
                                        "m_name",
                                        "m_align",
                                        "m_color",
                                        "m_color.A",
                                        "m_padding",
                                        "m_rect",
                                        "m_rect.width",
                                        "m_autoResize",
                                        "m_highlighted",
                                        "m_selected",
                                        "m_textProperty.font.fontSize",
                                        "m_showBorder",
                                        "m_showTail",
                                        "m_children",
                                        "."};

/// One that the object writes itself, at any depth; now and then one that it may lack.
std::string anyKey(CqJsonObject& object, Dice& dice)
{
    // The fixed keys also reach members that this object may not have.
    if (dice.oneIn(4))
        return dice.pick(propertyKeys);
    std::string text = object.obtainJsonStringProperties();
    rapidjson::Document document;
    cqParseJson(text, document);
    std::string key;
    // Walks down from the root, adding one random member name per level: {"m_rect":{"width":3}}
    // gives "m_rect" in a quarter of the cases, else "m_rect.width". Lists are not entered. If the
    // root is no object or an empty one, the key stays empty.
    for (const rapidjson::Value* value = &document; value->IsObject() && !value->ObjectEmpty();) {
        const auto member = value->MemberBegin() + dice.below(value->MemberCount());
        key += (key.empty() ? "" : ".") + std::string(member->name.GetString());
        value = &member->value;
        if (dice.oneIn(4))
            break;
    }
    return key;
}

/// Any value may come to any key.
void writeValue(CqPropertyAccessor& accessor, const char* key, Dice& dice)
{
    // Drawn for every type though only the list write uses it. It may lie outside the list.
    const int index = dice.between(-1, 3);
    switch (dice.below(7)) {
    case 0:
        return cq_propertyAccessorUpdateBool(&accessor, key, dice.oneIn(2));
    case 1:
        return cq_propertyAccessorUpdateInt(&accessor, key, dice.length());
    case 2:
        return cq_propertyAccessorUpdateDouble(&accessor, key, dice.ratio());
    case 3:
        return cq_propertyAccessorUpdateString(&accessor, key, someText(dice).c_str());
    case 4:
        return cq_propertyAccessorUpdateCqAlign(&accessor, key, dice.below(20));
    case 5:
        return cq_propertyAccessorUpdateVectorInt(&accessor, key, dice.length(), index);
    default:
        const CqRect rect = dice.rect();
        return cq_propertyAccessorUpdateCqRect(&accessor, key, rect.x, rect.y, rect.width, rect.height);
    }
}

/// Each key as each type.
void readProperties(World& world)
{
    CqJsonObject* const object = anyWithText(world);
    if (!object)
        return;
    CqPropertyAccessor accessor(object);
    for (const char* key : propertyKeys) {
        const int index = world.dice.between(-1, 3);
        bool isOn = false;
        int number = 0;
        double real = 0.0;
        // A successful read hands over a string that the caller must release with cq_freeString;
        // after a failed one there is nothing to release.
        char* text = nullptr;
        char* element = nullptr;
        cq_propertyAccessorObtainBool(&accessor, key, &isOn);
        cq_propertyAccessorObtainVectorInt(&accessor, key, &number, index);
        cq_propertyAccessorObtainDouble(&accessor, key, &real);
        if (cq_propertyAccessorObtainString(&accessor, key, &text))
            cq_freeString(text);
        if (cq_propertyAccessorObtainVectorString(&accessor, key, &element, index))
            cq_freeString(element);
    }
}

void useFormat(World& world)
{
    Dice& dice = world.dice;
    CqChartDataFormat format;
    format.setPrefix(someText(dice));
    format.setDivider(dice.ratio());
    format.setDecimals(dice.length());
    format.setNegative(static_cast<CqChartDataFormatNegative>(dice.below(4)));
    format.formatNumber(dice.length() * dice.ratio());
    format.formatDateTime(someText(dice), static_cast<CqChartDataType>(dice.below(6)),
                          static_cast<CqChartAggregateType>(dice.below(6)));
    CqChartDataFormat copy;
    copy.copyFrom(&format);
    // The copy already has the settings of the first format, so whatever the damaged text fails to
    // set stays as copied. The formatted results are dropped.
    copy.loadJsonString(damaged(format.obtainJsonString(), dice), nullptr);
    copy.formatNumber(dice.length() * dice.ratio());
}

void copyLabel(World& world)
{
    // The copy is complete before addToPage looks for a place, so the label itself is no longer
    // needed by then.
    if (const auto* const label = dynamic_cast<CqLabel*>(world.anyNode()))
        addToPage(world, std::make_unique<CqLabel>(*label));
}

void writeProperties(World& world)
{
    CqJsonObject* const object = anyWithText(world);
    if (!object)
        return;
    CqPropertyAccessor accessor(object);
    // The handler may run another action, and that may delete the object. It captures nothing and
    // finds the world through World::get().
    accessor.registerPropertyChangedHandler([](auto...) { World::get().interrupt("told of properties", 3); });
    cq_markOldProperty(&accessor);
    {
        // Every anyKey call reads the object again, so it has to live through the whole loop,
        // which makes one to four writes. The flag returns to its former value at the end of the
        // block, before the handler is called.
        const CqRestored busy(world.isBusy, true);
        for (int i = world.dice.below(4); i >= 0; --i)
            writeValue(accessor, anyKey(*object, world.dice).c_str(), world.dice);
    }
    // Comes last because the object may be gone afterwards.
    cq_propertyChanged(&accessor);
}

constexpr Action actions[] = {
    {"save a text", 4, saveText},
    {"load a text", 4, loadText, NotBusy},
    {"write properties", 8, writeProperties, NotBusy},
    {"read properties", 4, readProperties, NotBusy},
    {"use a format", 4, useFormat},
    {"copy a label", 4, copyLabel},
};

} // namespace

// The table has static storage, so the span stays valid after the call.
std::span<const Action> textActions()
{
    return actions;
}
