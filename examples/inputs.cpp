/*
 * Lays out one page of small controls in three blocks from left to right: check boxes, sliders and
 * a row of vertical bars. Each block keeps its own running position and fixed left edge, so a
 * block that grows can run into its neighbour or off the page. The controls are set directly, and
 * only the bars take their values from sales records.
 */
#include "Gallery.h"

#include "SalesRecords.h"

#include <algorithm>

namespace
{

void addCheckBoxes(Page& page)
{
    const struct
    {
        const char* caption;
        int size;
        bool isChecked;
        bool isHighlighted;
    } boxes[] = {{"unchecked", 14, false, false},
                 {"checked", 14, true, false},
                 {"under the pointer", 14, true, true},
                 {"large", 30, true, false}};
    int y = 20;
    for (const auto& row : boxes) {
        CqCheckBox& box = page.add(new CqCheckBox, {15, y, row.size, row.size});
        box.setChecked(row.isChecked);
        // No pointer is involved: the look is imitated by using the highlight colour as the normal
        // one.
        if (row.isHighlighted)
            box.setColor(box.getHighlightColor());
        // Centres the caption on its box: it starts 2 above the top of a box of 14 and 6 below
        // that of a box of 30.
        page.caption(row.caption, 55, y + row.size / 2 - 9, 130);
        y += row.size + 16;
    }
}

void addSliders(Page& page)
{
    using enum CqChartSliderThumbType;
    int y = 20;
    for (const auto type :
         {CqChartSliderType::Val, CqChartSliderType::Min, CqChartSliderType::Max, CqChartSliderType::Range}) {
        CqChartSlider& slider = page.add(new CqChartSlider, {260, y, 240, 16});
        slider.setColor({211, 211, 211});
        // The range is set before the thumbs are moved to values within it. All three get a value
        // whatever the type, so the sliders differ in type alone.
        slider.setRange(0.0, 100.0, true);
        slider.setType(type);
        slider.move(ValThumb, 40.0, false);
        slider.move(MinThumb, 25.0, false);
        slider.move(MaxThumb, 70.0, false);
        page.caption(CqEnum::toString(type), 200, y - 1, 50);
        y += 34;
    }
}

/// The profit of each month, on one scale for all.
void addBars(Page& page)
{
    const auto months = groupSales(salesRecords(150), {SalesColumn::Month});
    const auto profit = [](const SalesGroup& month) { return month.total(SalesMeasure::Profit); };
    // The result is dereferenced at once, so there must be at least one month.
    const double lowest = profit(*std::ranges::min_element(months, {}, profit));
    const double highest = profit(*std::ranges::max_element(months, {}, profit));
    int x = 540;
    for (const SalesGroup& month : months) {
        CqVerticalBar& bar = page.add(new CqVerticalBar, {x, 15, 12, 125});
        // Keeps zero on the scale: a lowest profit of 30 gives a minimum of 0, while -20 stays
        // -20.
        bar.setMinValue(std::min(lowest, 0.0));
        bar.setMaxValue(highest);
        bar.setValue(profit(month));
        bar.setColor(profit(month) < 0.0 ? CqColor(252, 99, 96) : CqColor(90, 195, 242));
        bar.setBackgroundColor({246, 246, 246});
        x += 16;
    }
    page.caption("profit of " + months.front().values[0].text + " to " + months.back().values[0].text, 540,
                 145, 300);
}

} // namespace

void showInputs()
{
    Page page("inputs", {940, 175});
    addCheckBoxes(page);
    addSliders(page);
    addBars(page);
    page.save();
}
