#pragma once

#include "foundation/showValues.h"
#include "scene/CqObject.h"

#include <memory>
#include <string>

/// Nodes with one letter each as their names, and how their lists look.
inline CqObject* newNamed(const std::string& name)
{
    auto node = std::make_unique<CqObject>();
    node->setName(name);
    return node.release();
}

inline void addNamed(CqObject& parent, const std::string& letters)
{
    for (const char letter : letters)
        parent.addChild(newNamed({letter}));
}

inline std::string childNames(const CqObject& parent)
{
    std::string names;
    for (CqObject* child : parent.getChildren())
        names += child->getName();
    return names;
}

/// A node that collects what reaches it as a root.
class RootNode : public CqObject
{
public:
    void addDirtyRect(CqRect rect) override { log += show(rect) + "; "; }
    void flushDirtyRect() override { log += "flush; "; }
    std::string log;
};
