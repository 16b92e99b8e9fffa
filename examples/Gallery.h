#pragma once

#include <cq.h>

#include <functional>
#include <string>

/// A node that draws what it is told, in its own coordinates.
class Drawing : public CqObject
{
public:
    Drawing(CqRect rect, std::function<void(CqPainter&)> draw);
    void paint(CqPaintConfig* config, CqRect dirty) override;

private:
    std::function<void(CqPainter&)> m_draw;
};

/// A page of the gallery: a diagram that fills up with drawings and captions.
class Page
{
public:
    /// `name` is also the name of its files in out/.
    Page(std::string name, CqSize size);

    /// The page owns the node, which the caller may go on setting up.
    template<class Node>
    Node& add(Node* node, CqRect rect)
    {
        node->setRect(rect);
        m_diagram->addChild(node);
        return *node;
    }
    void draw(CqRect rect, std::function<void(CqPainter&)> draw);
    void caption(const std::string& text, int x, int y, int width = 200);

    /// As PNG, or in one of the other formats too.
    void save();
    void saveInAllFormats();

    CqContext& context() { return m_context; }
    CqDiagram& diagram() { return *m_diagram; }

private:
    std::string path(const std::string& ending) const { return "out/" + m_name + ending; }
    void report(const std::string& ending, bool isWritten) const;

    std::string m_name;
    CqContext m_context;
    CqDiagram* m_diagram; ///< the context's
};

// The pages, a file for each subject.

void showFormats();
void showShapes();
void showScrolling();
void showTexts();
void showImages();
void showMarks();
void showAxes();
void showLegends();
void showToolboxes();
void showMenus();
void showInputs();
void showLines();
void showFilters();
void showMaps();
void showWaterfalls();
void showStrips();
void showTornados();
void showPies();
void showLineBars();
void showBubbles();
void showTables();
void showIndicators();
void showCharts();
void showBars();
void showWindow();
