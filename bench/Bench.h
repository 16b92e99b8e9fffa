#pragma once

#include <functional>
#include <string>

/// Two ways to the same end, measured in one run: times differ between machines,
/// their ratio hardly does.
struct Pair
{
    std::string name;
    std::function<void()> ours;
    std::function<void()> byHand;
    double aim; ///< the ratio that we'd like to stay below
};

/// Runs both in turns, prints the best time of each and their ratio.
void measure(const Pair& pair);

/// The groups, each in a file of its own.
void benchPainting();
void benchTexts();
void benchTextLayout();
void benchLabels();
void benchProperties();
void benchScene();
void benchWidgets();
void benchBars();
void benchLines();
void benchTables();
void benchMaps();
void benchPages();
void benchWindow();
void benchScrolling();
void benchIndicators();
void benchBubbles();
void benchFilters();

/// What this program does when it is started with an argument: one of the two sides of a pair.
int benchProcess(const std::string& what);
