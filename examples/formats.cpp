/*
 * Makes one picture of rows, each with a description on the left and, on the right, the text that
 * a CqChartDataFormat made of a number or a moment. One format is filled through the flat cq_
 * functions, written out as JSON and loaded into a second one, so the row for saved settings
 * depends on that round trip. The other formats are set by their own methods or left as they are.
 */
#include "Gallery.h"

#include <cstdio>

namespace
{

/// What a host does that knows only the flat functions: it sets a format by name,
/// hears what has changed, and keeps the settings as text.
std::string settingsFromAHost()
{
    CqChartDataFormat format;
    CqPropertyAccessor* const accessor = cq_getPropertyAccessor(&format);
    format.registerPropertyChangedHandler([](const auto& keys, const std::string&, const auto& jsons) {
        for (std::size_t i = 0; i < keys.size(); ++i)
            std::printf("changed %s: %s\n", keys[i].c_str(), jsons[i].c_str());
    });
    // The handler is registered before this mark, and the four updates stand between it and
    // cq_propertyChanged, so that they are reported together.
    cq_markOldProperty(accessor);
    cq_propertyAccessorUpdateString(accessor, "m_prefix", "$");
    cq_propertyAccessorUpdateDouble(accessor, "m_divider", 1000.0);
    cq_propertyAccessorUpdateString(accessor, "m_suffix", "K");
    cq_propertyAccessorUpdateInt(accessor, "m_decimals", 1);
    cq_propertyChanged(accessor);
    return format.obtainJsonString();
}

} // namespace

void showFormats()
{
    CqChartDataFormat plain;
    CqChartDataFormat saved;
    saved.loadJsonString(settingsFromAHost(), nullptr);
    CqChartDataFormat european;
    european.setThousandsSeparator(CqChartDataFormatThousandsSeparator::Dot);
    european.setDecimalSeparator(CqChartDataFormatDecimalSeparator::Comma);
    european.setNegative(CqChartDataFormatNegative::RoundBrackets);
    CqChartDataFormat custom;
    custom.setDateTimeMode(CqChartDataFormatDateTimeMode::Custom);
    custom.setCustomDateTimeFormat("Wd, D MMM YYYY h:mm p");

    const std::string moment = "2026-12-24 17:06:07.250";
    const auto formatMoment = [&](const CqChartDataFormat& format) {
        return format.formatDateTime(moment, CqChartDataType::DateTime, CqChartAggregateType::None);
    };
    // The texts are made right here, so a format changed further down would not alter its row.
    const struct
    {
        const char* name;
        std::string text;
    } rows[] = {
        {"1234567 as it comes", plain.formatNumber(1234567)},
        {"in thousands of dollars, from saved settings", saved.formatNumber(1234567)},
        {"-9876543.21 with other separators and brackets", european.formatNumber(-9876543.21)},
        {"a moment, by the preset patterns", formatMoment(plain)},
        {"the same, by a pattern of its own", formatMoment(custom)},
    };
    // Five rows need 20 + 30 * 5 = 170 pixels; a row added above makes the page taller by itself.
    Page page("formats", {560, 20 + 30 * static_cast<int>(std::size(rows))});
    int y = 15;
    for (const auto& row : rows) {
        page.caption(row.name, 20, y, 280);
        page.caption(row.text, 320, y, 220);
        y += 30;
    }
    page.save();
}
