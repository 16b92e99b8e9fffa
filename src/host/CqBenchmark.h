#pragma once

#include "foundation/CqExport.h"

#include <string>
#include <vector>

class CqDiagram;

enum class CqBenchmarkMode : int
{
    None = 0,
};

/// Takes part in the interface for hosts that measure their diagrams by
/// themselves: it never runs, and no diagram has one.
class CQ_API CqBenchmark
{
public:
    explicit CqBenchmark(CqDiagram*) {}

    bool getIsRunningBenchmark() const { return m_isRunning; }
    CqBenchmarkMode getBenchmarkMode() const { return m_mode; }

    // These do nothing, or return false.

    void beforePaintAction() {}
    void afterPaintAction() {}
    void triggerNextCycle() {}
    bool runCommonTest() { return false; }
    bool runCustomReapintTest() { return false; }
    bool startBenchmarkTest() { return false; }

private:
    CqBenchmarkMode m_mode = CqBenchmarkMode::None;
    bool m_isRunning = false;
    std::vector<std::string> m_entries;
    std::string m_name;
};
