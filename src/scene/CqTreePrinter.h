#pragma once

#include "foundation/CqExport.h"

#include <string>

class CqObject;

/// A scene as text, to look at and to compare: one line for each node, indented
/// below its parent, the last one of a parent in front.
///
///     CqPanel 0 0 200 100
///         CqLabel 10 10 80 20 "Sales"
///         CqObject 10 40 80 20 hidden
///
/// The name is that of the class in texts, the rectangle is `getRect`.
class CQ_API CqTreePrinter
{
public:
    static std::string print(CqObject& root);
};
