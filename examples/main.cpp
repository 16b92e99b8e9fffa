#include "Gallery.h"

int main()
{
    showFormats();
    showShapes();
    showTexts();
    showImages();
    showMarks();
    showAxes();
    showLegends();
    showWindow();
}
