// With all inline functions and all declarations in its object file, for names.sh.
#include <cq.h>
