#include "Gallery.h"

int main()
{
    showFormats();
    showShapes();
    showScrolling();
    showTexts();
    showImages();
    showMarks();
    showAxes();
    showLegends();
    showToolboxes();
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
