/*
 * Writes a file under a temporary name in the same folder and swaps it in on `close`. `open`
 * chooses between such a draft and the place itself, and an empty `m_draft` tells `close` which it
 * was. Each `open` needs its `close`, which also resets the object for another file.
 */
#include "foundation/CqFileDraft.h"

#include "foundation/CqFile.h"
#include "foundation/CqText.h"
#include "platform/win32Files.h"

#include <cerrno>
#include <utility>

namespace
{

bool isReplaceable(const std::wstring& path)
{
    const DWORD attributes = GetFileAttributesW(path.c_str());
    constexpr DWORD keeping = FILE_ATTRIBUTE_READONLY | FILE_ATTRIBUTE_DIRECTORY | FILE_ATTRIBUTE_DEVICE;
    return attributes == INVALID_FILE_ATTRIBUTES
        || (attributes & keeping) == 0; // the first: nothing is there
}

} // namespace

std::FILE* CqFileDraft::open(const std::string& path)
{
    if (path.empty())
        return nullptr;
    const std::wstring place = cqGetFullPathName(cqStringToWideString(path));
    m_place = cqToLongPath(place);
    m_draft.clear();
    // Takes the path without a prefix, because the draft's own length decides whether it needs
    // one.
    m_file = isReplaceable(m_place) ? openBeside(place) : nullptr;
    if (!m_file)
        m_file = _wfopen(m_place.c_str(), L"wb");
    return m_file;
}

std::FILE* CqFileDraft::openBeside(const std::wstring& place)
{
    constexpr int mostDrafts = 100; // of other programs, or left by some that were ended
    const std::wstring folder = place.substr(0, place.find_last_of(L"/\\") + 1);
    for (int i = 0; i < mostDrafts; ++i) {
        const std::wstring draft = cqToLongPath(folder + L"~cq" + std::to_wstring(i) + L".tmp");
        // Cleared so that an older EEXIST can't pass for the reason of this failure.
        errno = 0;
        // The "x" makes opening fail when the file exists, so a draft of somebody else is never
        // overwritten.
        if (std::FILE* const file = _wfopen(draft.c_str(), L"wbx")) {
            m_draft = draft;
            return file;
        }
        // Any other error, such as a folder that refuses new files, would meet the next name too.
        if (errno != EEXIST)
            break;
    }
    return nullptr;
}

bool CqFileDraft::close(bool isWhole)
{
    std::FILE* const file = std::exchange(m_file, nullptr);
    // `fclose` stands first so that it runs for a broken file as well; it also reports when the
    // last buffered bytes could not be written.
    isWhole = (!file || std::fclose(file) == 0) && isWhole;
    const std::wstring draft = std::exchange(m_draft, {});
    if (draft.empty())
        return isWhole;
    // The first fails where there is nothing yet.
    if (isWhole
        && (ReplaceFileW(m_place.c_str(), draft.c_str(), nullptr, 0, nullptr, nullptr)
            || MoveFileExW(draft.c_str(), m_place.c_str(), MOVEFILE_COPY_ALLOWED)))
        return true;
    DeleteFileW(draft.c_str());
    return false;
}
