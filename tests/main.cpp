#include "foundation/CqExport.h"

#include <gtest/gtest.h>

#include <cstdlib>

/// fontconfig keeps its caches until the process ends; the leak check asks for this list.
extern "C" CQ_API const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\n";
}

int main(int argc, char** argv)
{
    // The project's own fonts, however the tests are started: texts have the same size on every machine.
    setenv("FONTCONFIG_FILE", CQ_SOURCE_DIR "/src/platform/fonts.conf", 0);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
