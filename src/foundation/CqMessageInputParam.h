#pragma once

#include <string>

class CqInputDelegate;

/// Asks the host for up to four values. Hosts read it in place, so its layout
/// is fixed. All texts belong to the caller and must outlive the message.
struct CqMessageInputParam
{
    CqInputDelegate* delegate; ///< receives the answer
    void* userData;            ///< handed back with the answer
    const char* title;
    const char* message;
    int count = 0; ///< of values, also when it exceeds the four below
    const char* labels[4] = {};
    const char* values[4] = {};
    int option = 0; ///< for the host, passed through

    CqMessageInputParam(CqInputDelegate* delegate, const std::string& title, const std::string& message,
                        void* userData)
        : delegate(delegate), userData(userData), title(title.c_str()), message(message.c_str())
    {
    }
};
