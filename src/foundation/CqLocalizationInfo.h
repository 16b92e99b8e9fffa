#pragma once

/// Asks the host to localize a text. Hosts read and fill it in place, so its
/// layout is fixed.
struct CqLocalizationInfo
{
    const char* text = nullptr; ///< UTF-8, owned by the caller
    char localizedText[1024];   ///< the host's answer, zero-terminated

    /// Leaves the rest of the buffer as it is: this runs for every text shown.
    CqLocalizationInfo() { localizedText[0] = '\0'; }
};
