#pragma once

#include <string>
#include <vector>

/// Receives values that the host has asked the user for.
class CqInputDelegate
{
public:
    virtual ~CqInputDelegate() = default;
    virtual void receivedInputValue(std::vector<std::string> values, void* userData) = 0;
};
