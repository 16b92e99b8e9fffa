/*
 * Calls the library once, with null, to show that it links.
 */
#include <cq.h>

int main()
{
    cq_freeString(nullptr);
}
