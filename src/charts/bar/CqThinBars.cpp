/*
 * Draws thin bars, several of which may share a pixel column, with less than all of their
 * segments. add collects segments as pieces and addGround the backgrounds; keepLongest and merge
 * reduce the pieces of a column, and draw paints the grounds first and the pieces over them.
 * keepLongest needs the bar numbers from add, which merge drops, so it can't come after merge.
 * Place and thickness are measured across the bar, start and end along it.
 */
#include "charts/bar/CqThinBars.h"

#include "charts/bar/CqStackedBar.h"
#include "charts/bar/CqStackedBarSegment.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqTolerance.h"
#include "render/CqPainter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <tuple>
#include <utility>

namespace
{

/// Thinner bars stand less than a pixel apart: all values of one show in the same column.
constexpr double wideBar = 0.9;

} // namespace

void CqThinBars::add(CqStackedBar& bar)
{
    const CqPoint origin{bar.getRect().x, bar.getRect().y};
    const CqDoubleRect barRect = bar.getActualRect();
    const bool isWide = (m_areLying ? barRect.height : barRect.width) >= wideBar;
    for (CqStackedBarSegment* segment : bar.getSegments()) {
        const CqDoubleRect rect = cqOffsetDoubleRect(segment->getActualRect(), origin.x, origin.y);
        const CqDoubleRect column = isWide ? rect : barRect;
        const double start = m_areLying ? rect.x : rect.y;
        const double length = m_areLying ? rect.width : rect.height;
        // Also drops a length that is not a number. merge relies on this: there a length of zero
        // means that no piece has come yet.
        if (!(length > 0.0))
            continue;
        m_pieces.push_back({.bar = m_barCount,
                            // Totals belong to no value, and stand behind all.
                            .layer = segment->getValuePath().empty() ? 0 : segment->getValueIndex() + 1,
                            .isNegative = segment->getValue() < 0.0,
                            .column = std::floor(m_areLying ? column.y : column.x),
                            .place = m_areLying ? rect.y : rect.x,
                            .thickness = m_areLying ? rect.height : rect.width,
                            .start = start,
                            .end = start + length,
                            .way = length,
                            .color = segment->getColor()});
    }
    ++m_barCount;
}

void CqThinBars::addGround(CqDoubleRect rect, CqColor color)
{
    if (cqIsEmptyDoubleRect(rect) || !(color.A > 0.0))
        return;
    Piece ground{.place = m_areLying ? rect.y : rect.x,
                 .thickness = m_areLying ? rect.height : rect.width,
                 .start = m_areLying ? rect.x : rect.y,
                 .end = m_areLying ? cqMaxDoubleX(rect) : cqMaxDoubleY(rect),
                 .color = color};
    // Grounds of one colour at 10.2 and 10.7, each 0.5 thick, both move to 10, and the second only
    // extends the first.
    if (ground.thickness < 1.0) {
        ground.place = std::floor(ground.place);
        ground.thickness = 1.0;
    }
    Piece* const last = m_grounds.empty() ? nullptr : &m_grounds.back();
    if (last && last->place == ground.place && last->color == color) { // one does for all in the column
        last->start = std::min(last->start, ground.start);
        last->end = std::max(last->end, ground.end);
    } else {
        m_grounds.push_back(ground);
    }
}

// Leaves one bar for each column and sign, the one whose pieces there are longest in sum. Of two
// bars with 30 and 45 above zero, only the second keeps its rising pieces; the falling ones are
// decided separately. All sums must be complete before the comparison, and of equal bars the first
// stays.
void CqThinBars::keepLongest()
{
    std::vector<std::array<double, 2>> lengths(m_barCount); // above and below zero
    for (const Piece& piece : m_pieces)
        lengths[piece.bar][piece.isNegative] += piece.length();

    std::map<std::pair<double, bool>, std::size_t> longest;
    for (Piece& piece : m_pieces) {
        piece.place = piece.column;
        piece.thickness = 1.0;
        std::size_t& bar = longest.try_emplace({piece.column, piece.isNegative}, piece.bar).first->second;
        if (lengths[piece.bar][piece.isNegative] > lengths[bar][piece.isNegative])
            bar = piece.bar;
    }
    std::erase_if(m_pieces, [&longest](const Piece& piece) {
        return longest.at({piece.column, piece.isNegative}) != piece.bar;
    });
}

void CqThinBars::merge()
{
    using Value = std::array<Piece, 2>; // all that rises, and all that falls
    std::map<std::pair<double, std::size_t>, Value> columns;
    for (const Piece& piece : m_pieces) {
        Piece& merged = columns[{piece.column, piece.layer}][piece.isNegative];
        // A fresh entry starts at 0, which must not enter the minimum below.
        const bool isFirst = merged.length() == 0.0;
        // Pieces from 10 to 20 and from 15 to 40 give one from 10 to 40 with a way of 35. The
        // second brings its colour, as its 25 exceeds the 10 merged so far.
        merged = {.column = piece.column,
                  .place = piece.column,
                  .thickness = 1.0,
                  .start = isFirst ? piece.start : std::min(merged.start, piece.start),
                  .end = isFirst ? piece.end : std::max(merged.end, piece.end),
                  .way = merged.way + piece.way,
                  .color = piece.length() > merged.length() ? piece.color : merged.color};
    }

    std::vector<Value> values;
    for (auto& [place, value] : columns) {
        // Steps of a waterfall rise and fall at the same height: the longer way tells where they lead.
        std::ranges::sort(value, {}, &Piece::way);
        values.push_back(value);
    }
    const auto reach = [](const Value& value) { return std::max(value[0].length(), value[1].length()); };
    // The longest get the lowest layers, so shorter ones are painted over them and stay in sight.
    std::ranges::stable_sort(values, std::greater(), reach);
    m_pieces.clear();
    std::map<double, std::size_t> layerCounts;
    for (auto& [shorter, longer] : values) {
        // Neighbours in one layer have no seam between them, however the drawing is scaled.
        std::size_t& layer = layerCounts[longer.column];
        const double overlap = std::min(shorter.end, longer.end) - std::max(shorter.start, longer.start);
        shorter.layer = layer;
        longer.layer = overlap > cqTolerance ? layer + 1 : layer;
        // Each value takes two numbers even if it needs one, so the second value of a column
        // starts at layer 2 whatever the first looks like.
        layer += 2;
        if (shorter.length() > 0.0)
            m_pieces.push_back(shorter);
        m_pieces.push_back(longer);
    }
}

void CqThinBars::draw(CqPainter& painter)
{
    fill(painter, m_grounds);
    const auto order = [](const Piece& piece) { return std::tuple(piece.layer, piece.color); };
    // fill paints run by run, so pieces of equal layer and colour must be neighbours.
    std::ranges::stable_sort(m_pieces, {}, order);
    fill(painter, m_pieces);
}

void CqThinBars::fill(CqPainter& painter, const std::vector<Piece>& pieces) const
{
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const Piece& piece = pieces[i];
        double start = std::round(piece.start);
        double length = std::round(piece.end) - start;
        // A piece from 10.6 to 11.3 rounds to no length at all; it gets pixel 10, where its middle
        // lies, and so stays visible.
        if (length == 0.0) {
            start = std::floor((piece.start + piece.end) * 0.5);
            length = 1.0;
        }
        painter.addRectanglePath(m_areLying ? CqDoubleRect(start, piece.place, length, piece.thickness)
                                            : CqDoubleRect(piece.place, start, piece.thickness, length));
        // Rectangles gather in one path until layer or colour changes. The last piece ends its run
        // too, so none is left unpainted.
        const bool goesOn =
            i + 1 < pieces.size() && pieces[i + 1].layer == piece.layer && pieces[i + 1].color == piece.color;
        if (!goesOn) {
            painter.setColor(piece.color);
            painter.fill();
        }
    }
}
