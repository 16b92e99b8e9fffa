#pragma once

#include "host/CqTimer.h"
#include "scene/CqObject.h"
#include "scene/CqParts.h"

class CqDiagram;

/// Milliseconds between layouts while they are limited.
inline constexpr int cqLayoutInterval = 33;

/// What few nodes have, made when it is first needed: a page has many thousand nodes,
/// and walks over them are as fast as the nodes are small.
struct CqObject::Extras
{
    long long lastLayoutTime = 0;        ///< milliseconds of `cqGetCurrentTime`
    std::unique_ptr<CqTimer> flushTimer; ///< of a page: makes up for layouts that came too early
    void flushLater(CqDiagram& page);
    CqEvent mouseDownEvent;
    std::vector<CqObject*> pressedChildren; ///< in the order in which they were pressed
    bool hasLostPress = false; ///< a child that would have answered the release has gone since the press
    std::vector<CqObject*> enteredChildren; ///< those under the pointer after the last move

    // At the root: what the drag under way has marked, since not every node hears of its end.
    struct DragMark
    {
        CqAlive<CqObject> node;
        CqAlive<CqObject> holder; ///< whoever was moved to another one since has left the drag
    };
    std::map<const CqObject*, DragMark> dragMarks; ///< many in deep trees, and each move asks for all
    void noteDragged(CqObject& node);
    void forgetDragged(CqObject& node);
    bool holdsDragged(CqObject& node) const;
    void endDrag();

    std::map<CqEventType, EventHandler> eventHandlers;
    std::map<CqEventResponderType, EventResponder> eventResponders;
    std::map<std::pair<CqEventResponderType, int>, EventResponder> keyedEventResponders;
    std::unique_ptr<CqParts> parts;
    CqAlive<CqObject> frontChild;
};
