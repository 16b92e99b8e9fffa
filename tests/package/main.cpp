#include <cq.h>

int main()
{
}
