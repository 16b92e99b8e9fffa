#include "charts/table/CqTableTextCache.h"

#include "render/CqPainter.h"

#include <algorithm>

namespace
{

constexpr std::size_t mostEntries = 4000; // several screens full

} // namespace

CqTableTextCache::~CqTableTextCache()
{
    for (auto& entry : m_entries)
        entry.second.drawn.reset();
}

void CqTableTextCache::beginPicture()
{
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

void CqTableTextCache::draw(CqPainter& painter, const std::string& text, CqDoubleRect cell,
                            const CqTextProperty& property)
{
    if (text.empty())
        return;
    const auto [found, isNew] = m_entries.try_emplace(keyOf(text, property.font));
    Entry& entry = found->second;
    if (isNew)
        entry.height = painter.getTextSize(text, property).height;
    entry.picture = m_picture;
    const CqDoubleRect rect(cell.x, cell.y + (cell.height - entry.height) / 2.0, cell.width, entry.height);
    entry.drawn = painter.drawText(text, rect, property, entry.drawn);
}
