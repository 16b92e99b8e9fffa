#pragma once

/// Which axis of a pair.
enum class CqAxisType : int
{
    XAxis = 0,
    YAxis = 1,
};
