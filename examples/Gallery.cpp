/*
 * Builds a page as a diagram in a context of its own, fills it with nodes, and writes it to out/
 * in one or more formats.
 */
#include "Gallery.h"

#include <cstdio>

Drawing::Drawing(CqRect rect, std::function<void(CqPainter&)> draw) : m_draw(std::move(draw))
{
    setRect(rect);
}

// The base class paints first, so the drawing lies over whatever that paints.
void Drawing::paint(CqPaintConfig* config, CqRect dirty)
{
    CqObject::paint(config, dirty);
    const CqScopedPainter painter(config, this);
    // What a drawing sets must not last for those that come after it.
    painter->saveState();
    m_draw(*painter);
    painter->restoreState();
}

// m_context is declared before m_diagram, so it is ready when the diagram takes its address.
Page::Page(std::string name, CqSize size) : m_name(std::move(name)), m_diagram(new CqDiagram(&m_context))
{
    m_context.addDiagram(m_diagram);
    m_diagram->setRect({0, 0, size.width, size.height});
    m_diagram->setBackgroundColor({255, 255, 255});
}

void Page::draw(CqRect rect, std::function<void(CqPainter&)> draw)
{
    m_diagram->addChild(new Drawing(rect, std::move(draw)));
}

// The label is one line in a fixed height of 16, so a longer text needs a larger `width`, not more
// lines.
void Page::caption(const std::string& text, int x, int y, int width)
{
    CqTextProperty property;
    property.font = CqFont("Segoe UI", 11);
    property.textOption = CqTextOption::SingleLine;
    property.color = {90, 90, 90};
    CqLabel& label = add(new CqLabel, {x, y, width, 16});
    label.setText(text);
    label.setTextProperty(property);
}

void Page::save()
{
    report(".png", m_context.printPNG(m_diagram, path(".png")));
}

// A format that fails is reported, and the others still get their turn.
void Page::saveInAllFormats()
{
    save();
    report(".jpg", m_context.printJPG(m_diagram, path(".jpg")));
    report(".svg", m_context.printSVG(m_diagram, path(".svg")));
    report(".pdf", m_context.printPDF(m_diagram, CqPaper("A4", CqPaperOrientation::Landscape), path(".pdf")));
}

void Page::report(const std::string& ending, bool isWritten) const
{
    std::printf("%s %s\n", isWritten ? "wrote" : "FAILED to write", path(ending).c_str());
}
