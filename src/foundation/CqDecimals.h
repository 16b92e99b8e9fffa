#pragma once

#include <string>

/// How many decimals a number has, at most `most`: a double is sure to hold 15 digits. What is no
/// larger than `trace` counts as none.
int cqCountDecimals(double value, double trace, int most = 15);

/// What sums of fractions may leave behind, such as 0.30000000000000004, in numbers between these two.
double cqTraceOf(double min, double max);

/// What sums of amounts may be off by. It is far more than a double's last digit: there may be thousands of them.
inline constexpr double cqSumTrace = 0.5e-6;

/// Whether a figure needs no decimals: 0.07 / 0.01 is 7.000000000000001. Small ones are no 0 for that.
bool cqIsWhole(double value);

/// Halves away from zero. The result is the number that a text with so many decimals stands for.
double cqRoundToDecimals(double value, int decimals);

// Figures for people. They read an exact half as the number that lies farther from 0: 2.5 is "3". 2.675 is "2.67",
// as a double holds a little less.

/// With exactly so many decimals; there is no negative number of them.
std::string cqFigureText(double value, int decimals);
/// With as many as it takes, up to `most`.
std::string cqShortFigureText(double value, int most);
