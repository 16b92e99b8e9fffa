/*
 * Compares files of the source tree as plain text. Headers below src that contain the export mark
 * must be named, in quotes, in cq.h, and README.md must contain the first example word for word.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

namespace
{

std::string read(const std::filesystem::path& path)
{
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

} // namespace

TEST(PublicHeaders, allStandInTheOneForHosts)
{
    const std::filesystem::path src = std::filesystem::path(CQ_SOURCE_DIR) / "src";
    const std::string all = read(src / "cq.h");
    for (const auto& entry : std::filesystem::recursive_directory_iterator(src)) {
        const std::string name = std::filesystem::relative(entry.path(), src).string();
        const bool isExporting = entry.path().extension() == ".h" && name != "foundation/CqExport.h"
            && read(entry.path()).find(" CQ_API ") != std::string::npos;
        if (isExporting) {
            EXPECT_NE(all.find('"' + name + '"'), std::string::npos) << name;
        }
    }
}

TEST(ReadMe, showsTheFirstProgramAsItIs)
{
    const std::filesystem::path top = CQ_SOURCE_DIR;
    // The closing fence follows the last character of first.cpp, so a change to the example, even
    // to its final line break, needs the same change in the README.
    EXPECT_NE(read(top / "README.md").find("```cpp\n" + read(top / "examples/first.cpp") + "```"),
              std::string::npos);
}
