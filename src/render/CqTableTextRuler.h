#pragma once

#include "foundation/CqExport.h"
#include "render/CqLetterWidths.h"

#include <string>
#include <vector>

struct CqTextProperty;

/// Measures the texts of a table or a list, of which there may be millions. Laying out each
/// one is dear, so the widths of its letters say first whether it can matter.
///
/// A cell has one line, whatever the text option: a line break counts as a space.
class CQ_API CqTableTextRuler
{
public:
    /// In whole pixels.
    int width(const std::string& text, const CqTextProperty& property) const;
    int height(const std::string& text, const CqTextProperty& property) const;
    /// The same as `width`, mostly without a layout.
    int measure(const std::string& text, const CqTextProperty& property);
    /// The same answer as `width(text, property) > limit`, mostly without a layout.
    bool isWider(const std::string& text, const CqTextProperty& property, long long limit);

    /// What fits of the beginning, and "..." behind it; nothing where there is no room for that.
    std::string cut(const std::string& text, const CqTextProperty& property, double room);

private:
    CqLetterWidths& lettersOf(const CqFont& font);

    std::vector<CqLetterWidths> m_letters;
};
