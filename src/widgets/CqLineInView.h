#pragma once

class CqLabel;

/// Whether the text of a label is seen in its whole height: the scroll view around it may end within. On paper, which
/// doesn't scroll, such a text is left out.
bool cqIsLineInView(CqLabel& label);
