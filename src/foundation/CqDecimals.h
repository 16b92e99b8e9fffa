#pragma once

/// How many decimals a number has, at most `most`: a double is sure to hold 15 digits. What is no
/// larger than `trace` counts as none.
int cqCountDecimals(double value, double trace, int most = 15);

/// What sums of fractions may leave behind, such as 0.30000000000000004, in numbers between these two.
double cqTraceOf(double min, double max);

/// Halves away from zero. The result is the number that a text with so many decimals stands for.
double cqRoundToDecimals(double value, int decimals);
