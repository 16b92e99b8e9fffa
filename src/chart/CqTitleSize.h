#pragma once

class CqChartLabel;

/// Breaks the lines of a title that wraps and that `autoResize` has made longer than `length`: it gets the size that its
/// text takes then. False: it stays as it is. The length is that of the lines, with the padding at their ends.
bool cqWrapTitle(CqChartLabel& title, int length);

/// The same, but in one line where its lines would be higher than `height`.
void cqFitTitle(CqChartLabel& title, int length, int height);
