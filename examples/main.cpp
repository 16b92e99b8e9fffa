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
    showBars();
    showLines();
    showPies();
    showTables();
    showIndicators();
    showWindow();
}
