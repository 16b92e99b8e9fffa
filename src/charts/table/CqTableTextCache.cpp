#include "charts/table/CqTableTextCache.h"

#include "foundation/CqTextProperty.h"
#include "render/CqPainter.h"
#include "render/CqShownText.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr std::size_t mostEntries = 4000; // several screens full
constexpr std::size_t mostFonts = 100;    // a picture has a few, and the number of each fits into a char
constexpr double margin = 8.0;            // beside a text

} // namespace

CqTableTextCache::~CqTableTextCache()
{
    forgetAll();
}

void CqTableTextCache::forgetAll()
{
    for (auto& entry : m_entries)
        entry.second.drawn.reset();
    m_entries.clear();
    m_fonts.clear();
}

void CqTableTextCache::beginPicture()
{
    if (m_fonts.size() > mostFonts)
        forgetAll();
    if (m_entries.size() > mostEntries) {
        for (auto entry = m_entries.begin(); entry != m_entries.end();) {
            const bool isOld = entry->second.picture != m_picture;
            if (isOld)
                entry->second.drawn.reset();
            entry = isOld ? m_entries.erase(entry) : std::next(entry);
        }
    }
    ++m_picture;
}

std::string CqTableTextCache::keyOf(const std::string& text, const CqFont& font)
{
    const auto known = std::ranges::find(m_fonts, font);
    const auto number = static_cast<char>(known - m_fonts.begin());
    if (known == m_fonts.end())
        m_fonts.push_back(font);
    return number + text;
}

void CqTableTextCache::draw(CqPainter& painter, const std::string& cellText, CqDoubleRect cell,
                            const CqTextProperty& property, CqTextAlign align, CqColor color)
{
    if (cellText.empty())
        return;
    std::string buffer;
    const std::string& text = cqTextInOneLine(cellText, buffer);
    const auto drawCut = [&] {
        draw(painter, m_ruler.cut(text, property, cell.width - 2 * margin), cell, property, CqTextAlign::Left,
             color);
    };
    constexpr std::size_t longText = 500; // bytes: laying out much more than shows takes long
    if (text.size() > longText && m_ruler.isWider(text, property, static_cast<long long>(cell.width)))
        return drawCut();
    const auto [found, isNew] = m_entries.try_emplace(keyOf(text, property.font));
    Entry& entry = found->second;
    if (isNew)
        entry.size = painter.getTextSize(text, property);
    entry.picture = m_picture;

    const double rest = cell.width - entry.size.width - (align == CqTextAlign::Center ? 0.0 : margin);
    if (rest < 0.0) // of a figure, too: its last digits would look like another one
        return drawCut();

    // Placed here, since the size is known: the painter would ask for it each time.
    if (align == CqTextAlign::Left)
        cell.x += margin;
    else
        cell.x += std::floor(align == CqTextAlign::Center ? rest / 2.0 : rest);
    cell.y += (cell.height - entry.size.height) / 2.0;
    painter.setColor(color);
    entry.drawn = painter.drawText(text, {cell.x, cell.y, entry.size.width, entry.size.height}, property.font,
                                   CqTextAlign::Left, property.textOption, property.lineMargin, entry.drawn);
}
