#include "widgets/CqHint.h"

#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqLayoutHelper.h"
#include "widgets/CqHintDetailsRow.h"
#include "widgets/CqHintFrame.h"
#include "widgets/CqLabel.h"
#include "widgets/CqSymbol.h"

#include <algorithm>
#include <optional>

// How large a hint is, on which side of its spot it stands, and where its parts go.

namespace
{

// Pixels.
constexpr int marginX = 7;
constexpr int marginY = 6;
constexpr int smallestSize = 20;
constexpr int symbolSize = CqHintDetailsRow::symbolSize;
constexpr int symbolIndent = CqHintDetailsRow::symbolIndent;
constexpr int symbolRoom = symbolIndent + 1; // that a text with a symbol needs; the last one is spare
constexpr int footerGap = 3;
constexpr int dotsMargin = 3;
constexpr int dotsHeight = 20;
constexpr int smallestNarrowed = 150; // no hint is narrowed below this
constexpr int smallestCategory = 80;  // nor its first column below this,
constexpr int leastCategory = 50;     // but in a view that has no room for the values else
constexpr int largestRest = 200;      // a large view keeps no more than this free of the hint
constexpr CqSize cursorSize(12, 20);  // of an arrow that points at the spot

using enum CqPosition;

/// Where a hint stands.
struct Side
{
    bool isHorizontal;
    bool isBefore;       ///< above the spot, or to the left of it
    bool isBesideCursor; ///< moved to the right of the pointer, where the others are centred
};

std::optional<Side> sideOf(CqPosition direction)
{
    switch (direction) {
    case Top:
        return Side{false, true, false};
    case Bottom:
        return Side{false, false, false};
    case Left:
        return Side{true, true, false};
    case Right:
        return Side{true, false, false};
    case TopRight:
        return Side{false, true, true};
    case BottomRight:
        return Side{false, false, true};
    case Center:
        break;
    }
    return std::nullopt;
}

/// Until the next layout, which sets the info's property again.
void endInEllipsis(CqLabel& label)
{
    CqTextProperty property = label.getTextProperty();
    property.textOption = CqTextOption::SingleLineEllipsis;
    label.setTextProperty(property);
}

/// Whether a mark for left-out rows takes the place of this row.
bool startsGap(const std::vector<CqHintDetailsRow*>& rows, std::size_t index)
{
    return !rows[index]->getVisible() && (index == 0 || rows[index - 1]->getVisible());
}

/// How much of a view's length a hint may take: its share, and more in a large view.
int limitOf(double length, double share)
{
    return cqFloorToInt(std::max(share, length - largestRest));
}

} // namespace

/// What the content needs.
struct CqHint::Measures
{
    int categoryWidth = 0;
    int valueWidth = 0;
    bool hasTextRows = false; ///< rows as high as their texts, which others only keep apart
    int titleHeight = 0;
    int width = 0;
    int height = 0;
};

/// A hint above its spot or below it. To the left and to the right all is the same,
/// with the axes swapped.
struct CqHint::Placement
{
    CqPoint spot;
    CqSize cursor;
    CqRect view;
    CqSize size; ///< of the bubble without its tail
    int tail;
    int offset;

    Placement swapped() const
    {
        return {{spot.y, spot.x},
                {cursor.height, cursor.width},
                {view.y, view.x, view.height, view.width},
                {size.height, size.width},
                tail,
                offset};
    }

    int top(Side side) const
    {
        return side.isBefore ? spot.y - offset - tail - size.height : spot.y + offset + cursor.height;
    }
    int left() const { return spot.x - size.width / 2; }

    bool fits(Side side) const
    {
        const bool fitsHeight =
            side.isBefore ? view.y <= top(side) : top(side) + tail + size.height <= view.y + view.height;
        const bool fitsWidth =
            side.isBesideCursor || (view.x <= left() && spot.x + size.width / 2 <= view.x + view.width);
        return fitsHeight && fitsWidth;
    }

    long long visibleArea(Side side) const
    {
        if (side.isBesideCursor)
            return 0;
        const long long width = findIntersection(left(), size.width, view.x, view.width);
        return width * findIntersection(top(side), tail + size.height, view.y, view.height);
    }

    /// Beside the cursor, `width` has to stay inside the view.
    CqPoint corner(Side side, int width) const
    {
        const int besideCursor = std::min(spot.x + cursor.width, view.x + view.width - width);
        return {side.isBesideCursor ? besideCursor : left(), top(side)};
    }

    /// Where it fits on no side, it covers the spot rather than leave the view. One that is larger
    /// than the view shows its upper left corner.
    CqPoint moveIntoView(CqPoint corner) const
    {
        return {cqMoveInto(corner.x, size.width, view.x, cqMaxX(view)),
                cqMoveInto(corner.y, tail + size.height, view.y, cqMaxY(view))};
    }
};

// Measuring.

double CqHint::obtainMaxCategoryWidth(bool includeSkippable)
{
    double widest = 0.0;
    for (const CqHintDetailsRow* row : m_rows)
        if (row->getCustomHeight() < 0 && (includeSkippable || !row->getIsSkippable()))
            widest = std::max(widest,
                              row->getCategoryLabelSize().width
                                  + (row->getSymbol()->getVisible() ? symbolRoom : 0));
    return widest;
}

double CqHint::obtainMaxValueLabelWidth(bool includeSkippable)
{
    double widest = 0.0;
    for (const CqHintDetailsRow* row : m_rows)
        if (includeSkippable || !row->getIsSkippable())
            widest = std::max(widest, row->getValueLabelSize().width);
    return widest;
}

int CqHint::obtainRowContentWidth(int categoryWidth, int valueWidth)
{
    const int gap = categoryWidth > 0 && valueWidth > 0 ? CqHintDetailsRow::columnGap : 0;
    return std::max(categoryWidth, 0) + gap + std::max(valueWidth, 0);
}

int CqHint::obtainTitleWidth() const
{
    const bool hasSymbol = m_titleSymbol->getVisible();
    if (m_title->getVisible())
        return cqFloorToInt(m_titleSize.width) + 2 * marginX + (hasSymbol ? symbolRoom : 0);
    return hasSymbol ? symbolSize + 2 * marginX : 0;
}

int CqHint::obtainFooterWidth() const
{
    return m_footer->getVisible() ? cqFloorToInt(m_footerSize.width) + 2 * marginX : 0;
}

/// Of the rows that are visible now, with marks for those that are not.
CqHint::Measures CqHint::measure(bool includeSkippable)
{
    Measures measures;
    measures.categoryWidth = cqCeilToInt(obtainMaxCategoryWidth(includeSkippable));
    measures.valueWidth = cqCeilToInt(obtainMaxValueLabelWidth(includeSkippable));
    measures.height = 2 * marginY;
    for (std::size_t i = 0; i < m_rows.size(); ++i) {
        if (startsGap(m_rows, i))
            measures.height += dotsHeight + 2 * dotsMargin;
        if (!m_rows[i]->getVisible())
            continue;
        measures.height += m_rows[i]->obtainRowHeight();
        measures.hasTextRows |= m_rows[i]->getCustomHeight() < 0;
    }
    const bool hasFooter = m_footer->getVisible();
    measures.titleHeight = cqFloorToInt(m_titleSize.height);
    if (m_title->getVisible() || m_titleSymbol->getVisible())
        measures.height += measures.titleHeight + (measures.hasTextRows || hasFooter ? m_titleSpacing : 0);
    if (hasFooter)
        measures.height += cqFloorToInt(m_footerSize.height) + (measures.hasTextRows ? footerGap : 0);

    const int rowWidth = obtainRowContentWidth(measures.categoryWidth, measures.valueWidth) + 2 * marginX;
    measures.width = std::max({rowWidth, obtainTitleWidth(), obtainFooterWidth(), smallestSize});
    measures.height = std::max(measures.height, smallestSize);
    return measures;
}

/// False when there is none.
bool CqHint::hideSkippableRows()
{
    bool isAnyHidden = false;
    for (CqHintDetailsRow* row : m_rows)
        if (row->getIsSkippable()) {
            row->setVisible(false);
            isAnyHidden = true;
        }
    return isAnyHidden;
}

/// Cuts texts, and wraps the title, so that the hint keeps to the limit. The categories give way first, but not
/// below a width at which they can still be told; then the hint grows until the values are whole, up to
/// `largest`; then the categories give way again. Where a value is cut all the same, they keep their width, up
/// to half of the room. One without values is there for its names, and grows for these.
void CqHint::narrow(Measures& measures, int limit, CqSize largest, int tailHeight)
{
    const auto widthWith = [&](int categoryWidth) {
        return obtainRowContentWidth(categoryWidth, measures.valueWidth) + 2 * marginX;
    };
    const int wanted = measures.valueWidth > 0 ? widthWith(std::min(measures.categoryWidth, smallestCategory))
                                               : measures.width;
    const int available =
        std::max(std::max(limit, smallestNarrowed) - tailHeight, std::min(wanted, largest.width));
    const int excess = widthWith(measures.categoryWidth) - available;
    if (excess > 0) {
        const bool keepsValues = widthWith(std::min(measures.categoryWidth, leastCategory)) <= available;
        const int largestCategory = std::max((available - 2 * marginX) / 2, smallestCategory);
        const int fromCategory = keepsValues ? excess : std::max(measures.categoryWidth - largestCategory, 0);
        measures.categoryWidth -= fromCategory;
        measures.valueWidth -= excess - fromCategory;
        for (CqHintDetailsRow* row : m_rows)
            for (CqLabel* label : {row->getCategoryLabel(), row->getValueLabel()})
                if (label->getVisible())
                    endInEllipsis(*label);
    }
    measures.width = available;
    if (obtainTitleWidth() > available)
        wrapTitle(measures, largest);
    if (obtainFooterWidth() > available)
        endInEllipsis(*m_footer);
}

/// Until the next layout, too. Where the lines would make the hint too high, it gets as wide as it may; where
/// that isn't enough, the title is cut.
void CqHint::wrapTitle(Measures& measures, CqSize largest)
{
    CqTextProperty property = m_title->getTextProperty();
    property.textOption = CqTextOption::MultiLineWordWrap;
    const int indent = m_titleSymbol->getVisible() ? symbolIndent : 0;
    for (const int width : {measures.width, std::max(measures.width, largest.width)}) {
        const double room = width - 2 * marginX - indent;
        const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(m_title->getText(), property, room);
        const int growth = cqCeilToInt(size.height) - measures.titleHeight;
        if (measures.height + growth > largest.height)
            continue;
        m_title->setTextProperty(property);
        measures.titleHeight += growth;
        measures.width = width;
        measures.height += growth;
        return;
    }
    endInEllipsis(*m_title);
}

// Choosing a side.

std::vector<CqPosition> CqHint::obtainAvailableDirections(CqPosition direction)
{
    switch (direction) {
    case Top:
        return {Top, Bottom, Left, Right};
    case Bottom:
        return {Bottom, Top, Left, Right};
    case Left:
        return {Left, Right, Top, Bottom};
    case Right:
        return {Right, Left, Top, Bottom};
    case BottomRight:
        return {BottomRight, TopRight};
    case TopRight:
        return {TopRight, BottomRight};
    case Center:
        break;
    }
    return {};
}

int CqHint::findIntersection(int start1, int length1, int start2, int length2)
{
    return std::max(std::min(start1 + length1, start2 + length2) - std::max(start1, start2), 0);
}

CqPosition CqHint::_flipPosition(CqPosition position)
{
    switch (position) {
    case Bottom:
    case BottomRight:
        return Top;
    case Left:
        return Right;
    case Right:
        return Left;
    case Top:
    case TopRight:
    case Center:
        break;
    }
    return Bottom;
}

void CqHint::setDirection(CqPosition direction)
{
    m_frame->setTailPosition(_flipPosition(direction));
}

CqPosition CqHint::chooseDirection(const std::vector<CqPosition>& directions, CqPosition fallback,
                                   const Placement& placement)
{
    CqPosition best = fallback;
    long long largestArea = 0;
    for (const CqPosition direction : directions) {
        const std::optional<Side> side = sideOf(direction);
        if (!side)
            continue;
        const Placement place = side->isHorizontal ? placement.swapped() : placement;
        if (place.fits(*side))
            return direction;
        const long long area = place.visibleArea(*side);
        if (area > largestArea) {
            largestArea = area;
            best = direction;
        }
    }
    return best;
}

void CqHint::computeDirectionAndShowAtPoint(int tailHeight, const std::vector<CqPosition>& directions,
                                            CqPoint spot, int cursorHeight, int cursorWidth, int& height,
                                            int& width, int& contentX, CqPosition& direction, CqPoint& point)
{
    const auto scaled = [this](int length) { return cqCeilToInt(length * m_scalingFactor); };
    const Placement plain{spot,    {cursorWidth, cursorHeight}, m_viewRect, {width, height}, tailHeight,
                          m_offset};
    Placement drawn = plain;
    drawn.size = {scaled(width), scaled(height)};
    drawn.tail = scaled(tailHeight);
    // The offset grows only afterwards: it decides where the hint stands, not on which side.
    direction = chooseDirection(directions, direction, drawn);
    drawn.offset = scaled(m_offset);

    const std::optional<Side> side = sideOf(direction);
    if (!side)
        return;
    const auto cornerOf = [&side](const Placement& place, int reach) {
        if (!side->isHorizontal)
            return place.moveIntoView(place.corner(*side, reach));
        const Placement turned = place.swapped();
        const CqPoint swapped = turned.moveIntoView(turned.corner(*side, reach));
        return CqPoint(swapped.y, swapped.x);
    };
    point = cornerOf(plain, width);
    m_scaledShowAt = cornerOf(drawn, drawn.size.width + drawn.tail);
    (side->isHorizontal ? width : height) += tailHeight;
    if (direction == Right)
        contentX += tailHeight;
}

// Layout.

void CqHint::customLayout()
{
    applyHintInfo();
    calculateLabelSize();

    const double viewWidth = m_viewRect.width / m_scalingFactor,
                 viewHeight = m_viewRect.height / m_scalingFactor;
    Measures measures = measure(true);
    if (measures.height > limitOf(viewHeight, viewHeight * 0.5) && hideSkippableRows())
        measures = measure(false);

    const int tailHeight = m_frame->getShowTail() ? m_frame->getTailSize().height : 0;
    const bool isBeside = m_defaultDirection == Left || m_defaultDirection == Right;
    const int widthLimit =
        isBeside ? cqFloorToInt(viewWidth * 0.5) : limitOf(viewWidth, viewWidth * 2.0 / 3.0);
    if (measures.width + tailHeight > widthLimit)
        narrow(measures, widthLimit,
               {cqFloorToInt(viewWidth) - tailHeight, cqFloorToInt(viewHeight) - tailHeight}, tailHeight);

    const CqSize cursor = m_considerCursorSize ? cursorSize : CqSize();
    CqPosition direction = m_defaultDirection;
    CqPoint corner;
    CqPoint at(marginX, marginY);
    computeDirectionAndShowAtPoint(tailHeight, obtainAvailableDirections(direction), m_showAt, cursor.height,
                                   cursor.width, measures.height, measures.width, at.x, direction, corner);

    const bool isTailAbove = direction == Bottom || direction == BottomRight;
    at.y += isTailAbove ? tailHeight : 0;
    const int width = measures.width - at.x - marginX - (direction == Left ? tailHeight : 0);
    placeTitle(at, width, measures);
    placeRows(at, width, measures);
    if (m_footer->getVisible())
        m_footer->setRect({at.x, at.y, width, cqFloorToInt(m_footerSize.height)});
    m_frame->setRect({0, 0, measures.width, measures.height});
    setDirection(direction);
    setRect({corner.x, corner.y, measures.width, measures.height});
}

void CqHint::placeTitle(CqPoint& at, int width, const Measures& measures)
{
    const bool hasSymbol = m_titleSymbol->getVisible();
    if (!hasSymbol && !m_title->getVisible())
        return;
    const int line = cqFloorToInt(m_titleSize.height);
    if (hasSymbol)
        m_titleSymbol->setRect(
            {at.x, at.y + std::max(symbolSize, line) / 2 - symbolSize / 2, symbolSize, symbolSize});
    const int indent = hasSymbol ? symbolIndent : 0;
    if (m_title->getVisible())
        m_title->setRect({at.x + indent, at.y, width - indent, measures.titleHeight});
    at.y +=
        measures.titleHeight + (measures.hasTextRows || m_footer->getVisible() ? m_titleSpacing : marginY);
}

void CqHint::placeRows(CqPoint& at, int width, const Measures& measures)
{
    const int contentWidth = obtainRowContentWidth(measures.categoryWidth, measures.valueWidth);
    const int rowWidth = contentWidth > 0 ? contentWidth : width;
    for (std::size_t i = 0; i < m_rows.size(); ++i) {
        CqHintDetailsRow& row = *m_rows[i];
        if (row.getVisible()) {
            row.setRect({at.x, at.y, rowWidth, row.obtainRowHeight()});
            row.setCategoryWidth(measures.categoryWidth);
            row.setValueWidth(measures.valueWidth);
            row.setRequireToVerifyLayout(true);
            at.y += row.obtainRowHeight();
        } else if (startsGap(m_rows, i)) {
            CqSymbol* const dots = obtainAvailableDotRow();
            dots->setColor(CqColor(194, 194, 194));
            dots->setRect({at.x, at.y + dotsMargin, rowWidth, dotsHeight});
            dots->setVisible(true);
            at.y += dotsHeight + 2 * dotsMargin;
        }
    }
}
