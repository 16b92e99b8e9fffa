#pragma once

#include <string>

/// How many decimals a number has, at most `most`: a double is sure to hold 15 digits. What is no
/// larger than `trace` counts as none.
int cqCountDecimals(double value, double trace, int most = 15);

/// What sums of fractions may leave behind, such as 0.30000000000000004, in numbers between these two.
double cqTraceOf(double min, double max);

/// Halves away from zero. The result is the number that a text with so many decimals stands for.
double cqRoundToDecimals(double value, int decimals);

// Figures for people. They read an exact half as the number that lies farther from 0: 2.5 is "3". 2.675 is "2.67",
// as a double holds a little less.

/// With exactly so many decimals; there is no negative number of them.
std::string cqFigureText(double value, int decimals);
/// With as many as it takes, up to `most`.
std::string cqShortFigureText(double value, int most);
