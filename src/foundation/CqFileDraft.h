#pragma once

#include <cstdio>
#include <string>

/// A file that is being written. It takes its place only when it is whole: until then, and when
/// that fails, what was there stays.
///
/// It is written beside its place. What is no plain file, such as a pipe, and what stands in a
/// folder that takes no new files is written directly.
class CqFileDraft
{
public:
    /// For the whole draft; null when it can't be written. The path is UTF-8.
    std::FILE* open(const std::string& path);
    /// Closes the file, and drops the draft unless it `isWhole`. False when the place has not got
    /// the whole file.
    bool close(bool isWhole);

private:
    std::FILE* openBeside(const std::wstring& place);

    std::FILE* m_file = nullptr;
    std::wstring m_place;
    std::wstring m_draft; ///< empty when the place itself is written
};
