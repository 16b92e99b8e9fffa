/*
 * Checks the path helpers and the opening of files on a system where paths use slashes, though
 * Windows prefixes are still handled. The first two tests only compare path texts; the last one
 * writes real files in a temporary folder and removes it at the end.
 */
#include "foundation/CqFile.h"

#include "foundation/CqText.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <unistd.h>

namespace
{

std::wstring padded(std::wstring path, std::size_t length)
{
    // The length must not be below that of the path, or resizing would cut the path instead of
    // filling it up.
    path.resize(length, L'x');
    return path;
}

} // namespace

TEST(File, longPathsGetAPrefixOnce)
{
    // The prefix starts at 248 characters. For a server path it replaces the two leading
    // backslashes, which is why 298 of the 300 characters remain behind it.
    const struct
    {
        std::wstring path;
        std::wstring result;
    } cases[] = {
        {padded(L"/a", 247), padded(L"/a", 247)},
        {padded(L"/a", 248), L"\\\\?\\" + padded(L"/a", 248)},
        {padded(L"C:\\a", 248), L"\\\\?\\" + padded(L"C:\\a", 248)},
        {padded(L"\\\\server\\a", 300), L"\\\\?\\UNC\\" + padded(L"server\\a", 298)},
        {padded(L"\\\\?\\/a", 300), padded(L"\\\\?\\/a", 300)},
        {padded(L"\\\\?\\UNC\\server\\a", 300), padded(L"\\\\?\\UNC\\server\\a", 300)},
    };
    for (const auto& c : cases)
        EXPECT_EQ(cqToLongPath(c.path), c.result);
}

TEST(File, fullPathsStartAtTheCurrentFolder)
{
    const std::wstring folder = cqStringToWideString(std::filesystem::current_path().string());
    EXPECT_EQ(cqGetFullPathName(L"a.png"), folder + L"/a.png");
    EXPECT_EQ(cqGetFullPathName(L""), L"");
    // A name this long comes back as it is, without the folder in front.
    const std::wstring tooLong = padded(L"a", 4095);
    EXPECT_EQ(cqGetFullPathName(tooLong), tooLong);
}

TEST(File, opensFilesWithAnyNameAndLength)
{
    namespace fs = std::filesystem;
    // The process id keeps test runs that overlap in time from sharing a folder.
    const fs::path root = fs::path(testing::TempDir()) / ("cq_file_test_" + std::to_string(getpid()));
    // Two names of 150 characters push the path past 248, while each stays within the usual limit
    // of 255 for a single name.
    const fs::path folder = root / std::string(150, 'a') / std::string(150, 'b');
    fs::create_directories(folder);
    for (const fs::path& path : {root / "\u20AC \U0001F600.txt", folder / "long.txt"}) {
        std::FILE* file = cqOpenFile(path.string(), "wb");
        ASSERT_TRUE(file) << path;
        std::fputs("text", file);
        std::fclose(file);
        // Reading through the standard library proves that the file really has the requested name.
        std::ifstream stream(path);
        EXPECT_EQ(std::string(std::istreambuf_iterator(stream), {}), "text") << path;
    }
    EXPECT_FALSE(cqOpenFile((root / "missing.txt").string(), "rb"));
    EXPECT_FALSE(cqOpenFile("", "wb"));
    EXPECT_FALSE(cqOpenFile((root / "a.txt").string(), ""));
    EXPECT_FALSE(cqOpenFile("\\\\server\\share\\a.txt", "wb")) << "there are no network shares";
    fs::remove_all(root);
}
