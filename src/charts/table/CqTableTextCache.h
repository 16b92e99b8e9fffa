#pragma once

#include "foundation/CqColor.h"
#include "foundation/CqDrawTextResult.h"
#include "foundation/CqEnums.h"
#include "foundation/CqFont.h"
#include "foundation/CqRect.h"
#include "foundation/CqSize.h"
#include "render/CqTableTextRuler.h"

#include <string>
#include <unordered_map>
#include <vector>

class CqPainter;
struct CqTextProperty;

/// Keeps the texts that a table has drawn: after a scroll step or under another colour,
/// nearly all of them are there again, and laying them out costs most of a picture.
class CqTableTextCache
{
public:
    CqTableTextCache() = default;
    CqTableTextCache(const CqTableTextCache&) = delete;
    CqTableTextCache& operator=(const CqTableTextCache&) = delete;
    ~CqTableTextCache();

    /// Forgets what has not been seen for long.
    void beginPicture();
    /// Draws the text in the middle between top and bottom of the cell. `align` and `color` replace those
    /// of the property. What is wider than the cell ends in "...".
    void draw(CqPainter& painter, const std::string& text, CqDoubleRect cell, const CqTextProperty& property,
              CqTextAlign align, CqColor color);

private:
    struct Entry
    {
        CqDrawTextResult drawn;
        CqDoubleSize size;
        unsigned picture = 0; ///< the last one that showed it
    };

    void forgetAll();
    std::string keyOf(const std::string& text, const CqFont& font);

    std::unordered_map<std::string, Entry> m_entries;
    std::vector<CqFont> m_fonts;
    CqTableTextRuler m_ruler;
    unsigned m_picture = 0;
};
