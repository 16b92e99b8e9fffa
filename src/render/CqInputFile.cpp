#include "render/CqInputFile.h"

long long cqGetRemainingLength(std::FILE* file)
{
    const long position = std::ftell(file);
    // A directory opens like a file here and claims an enormous length, but no
    // byte comes out of it.
    if (position < 0 || std::fgetc(file) == EOF || std::fseek(file, 0, SEEK_END) != 0)
        return 0;
    const long end = std::ftell(file);
    return std::fseek(file, position, SEEK_SET) == 0 && end > position ? end - position : 0;
}
