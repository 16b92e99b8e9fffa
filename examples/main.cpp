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
    showBubbles();
    showTables();
    showIndicators();
    showWindow();
}
