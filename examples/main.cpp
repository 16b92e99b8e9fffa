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
    showPies();
    showTables();
    showIndicators();
    showWindow();
}
