#include "Gallery.h"

#include <platform/CqDesktop.h>

int main()
{
    // A standing clock: nobody waits for animations, and each run draws the same.
    CqDesktop::setTime(1767225600000); // 2026-01-01

    showFormats();
    showShapes();
    showScrolling();
    showTexts();
    showImages();
    showMarks();
    showAxes();
    showLegends();
    showToolboxes();
    showMenus();
    showInputs();
    showCharts();
    showBars();
    showLines();
    showFilters();
    showMaps();
    showWaterfalls();
    showStrips();
    showTornados();
    showPies();
    showLineBars();
    showBubbles();
    showTables();
    showIndicators();
    showWindow();
}
