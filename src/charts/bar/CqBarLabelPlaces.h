#pragma once

#include "charts/axis/CqCells.h"
#include "foundation/CqColor.h"
#include "foundation/CqEnums.h"

#include <deque>
#include <functional>
#include <optional>
#include <span>
#include <vector>

/// Where a value label stands, and how. Places are tried as values; the label is written when it has one.
struct CqBarLabelPlace
{
    enum class Standing
    {
        Beside, ///< its bar
        Inside,
        AcrossEnd
    };

    CqRect rect; ///< in the view's coordinates
    CqAxisChartLabelDisplayOption contents;
    CqTextAlign align = CqTextAlign::Center;
    Standing standing = Standing::Beside;
    bool hasGround = false;
};

/// Which places in a view of bars are free for their value labels.
///
/// A line of text is nearly twice as high as its digits: only these are compared. A line may reach over the edge of
/// the view, as long as its digits don't. All rectangles are in the coordinates of the view.
class CqBarLabelPlaces
{
public:
    struct View
    {
        CqRect bounds;
        CqRect clip;     ///< labels are moved into it
        bool isScrolled; ///< cuts off what reaches beyond it
        bool areLying;
    };
    /// `listBars` hands the rectangle of each segment to the function that it gets. It is called when first needed.
    using ListBars = std::function<void(const std::function<void(CqRect)>&)>;

    CqBarLabelPlaces(const View& view, ListBars listBars);

    /// At the right, for the labels that are placed from now on.
    void widen(int pixels) { m_view.clip.width += pixels; }
    /// Moves the label into the chart, and never cuts it for that. False where it has no room there, or meets another
    /// one. Beside one of about its height, it keeps some pixels free: 12 and 34 would read 1234.
    bool find(CqRect& label, std::optional<CqColor> color) const;
    /// Whether it stands on some bar.
    bool isOnBars(CqRect label);
    /// Where along the values a bar ends behind it.
    std::optional<int> findEndBehind(CqRect ground) { return obtainSkyline().findEndBehind(ground); }
    void take(CqRect label, std::optional<CqColor> color);
    /// Its place is free again.
    void release(CqRect label);

private:
    /// How far the bars reach in each column of pixels (row, where they lie): from that, a label knows whether it
    /// stands on some of them, however many there are.
    class Skyline
    {
    public:
        Skyline(CqRect view, bool areLying);

        void add(CqRect segment);
        bool isUnder(CqRect label);
        std::optional<int> findEndBehind(CqRect ground);

    private:
        struct Reach
        {
            int start = 0;
            int end = 0;
        };

        Reach alongOf(CqRect rect) const;
        std::span<Reach> columnsOf(CqRect rect);

        int m_pixels; ///< in each column
        std::vector<Reach> m_reaches;
        bool m_areLying;
    };
    struct Taken
    {
        CqRect rect;
        std::optional<CqColor> color;
        bool isReleased = false;
    };

    Skyline& obtainSkyline();
    bool doMeet(CqRect label, std::optional<CqColor> color, const Taken& other) const;

    View m_view;
    const ListBars m_listBars;
    std::deque<Taken> m_labels;
    CqCells<Taken*, 64, 16> m_taken;
    std::optional<Skyline> m_skyline;
};
