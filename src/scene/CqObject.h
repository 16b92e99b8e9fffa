#pragma once

#include "foundation/CqAlive.h"
#include "foundation/CqInsets.h"
#include "foundation/CqRect.h"
#include "scene/CqEvent.h"
#include "serialization/CqJsonObject.h"

#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

class CqChildWalk;
class CqPainter;
class CqParts;
class CqSpace;
struct CqPaintConfig;

/// A node of the scene: a rectangle with children. Charts, labels, menus and
/// diagrams are all nodes.
///
/// A node owns its children and deletes them; the last child is in front. The
/// rectangle is in the parent's coordinates, everything else that a node gets or
/// gives is in its own, with (0, 0) at its top left corner. A node that dies
/// leaves its parent's list by itself.
///
/// Its code stands in one file for each subject: CqObject.cpp (properties),
/// CqObjectTree.cpp, CqObjectLayout.cpp, CqObjectPainting.cpp, and for events
/// CqObjectEvents.cpp (their way through a node), CqObjectChildEvents.cpp (what
/// the children get), CqObjectPresses.cpp (presses and drags), CqObjectLooks.cpp
/// (a pointer that rests) and CqObjectResponders.cpp (responders, default hooks).
class CQ_API CqObject : public CqJsonObject
{
public:
    using EventHandler = std::function<void()>;
    /// False keeps the event from the responders that come after this one.
    using EventResponder = std::function<bool(CqEvent)>;

    CqObject();
    CqObject(const CqObject&) = delete;
    CqObject& operator=(const CqObject&) = delete;
    ~CqObject() override;

    void customSerialize() override;
    /// "CqObject", which no text can create. Nodes that shall come back with a page need
    /// a class with an id of its own, and a `CqJsonObjectFactory` that creates it.
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    // Hooks for derived classes.

    /// Something marked this node for layout.
    virtual void requireLayoutMarked() {}
    /// Places what the node consists of. Runs only while the node is visible.
    virtual void customLayout() {}
    /// What has to be painted again after `invalidate()`.
    virtual CqRect customDirtyRect();
    virtual void highlightChanged() {}
    virtual void selectionChanged() {}

    // Filters: may this node have the event? They are asked before the event is
    // delivered, the first one after it: false keeps the event from the nodes
    // behind this one.

    virtual bool shouldForwardEventToNeighbors(CqEvent event);
    virtual bool shouldTriggerMouseDown(CqEvent event);
    virtual bool shouldTriggerMouseMove(CqEvent event);
    virtual bool shouldTriggerMouseUp(CqEvent event);
    virtual bool shouldTriggerMouseEnter(CqEvent event);
    virtual bool shouldTriggerMouseLeave(CqEvent event);
    virtual bool shouldTriggerMouseWheel(CqEvent event);
    virtual bool shouldTriggerMouseDoubleClick(CqEvent event);
    virtual bool shouldTriggerMouseDragging(CqEvent event);
    virtual bool shouldTriggerMouseDrop(CqEvent event);
    virtual bool shouldTriggerMouseDragEnter(CqEvent event);
    virtual bool shouldTriggerMouseDragOver(CqEvent event);
    virtual bool shouldTriggerMouseDragLeave(CqEvent event);
    virtual bool shouldTriggerKeyDown(CqEvent event);
    virtual bool shouldTriggerKeyUp(CqEvent event);

    // Hooks that see an event before the children. Clearing `route` keeps it from
    // them; the result asks for a repaint and consumes nothing.

    virtual bool customMouseDown(CqEvent event, bool& route);
    virtual bool customMouseMove(CqEvent event, bool& route);
    virtual bool customMouseUp(CqEvent event, bool& route);
    virtual bool customMouseEnter(CqEvent event, bool& route);
    virtual bool customMouseLeave(CqEvent event, bool& route);
    virtual bool customMouseWheel(CqEvent event, bool& route);
    virtual bool customMouseDoubleClick(CqEvent event, bool& route);
    virtual bool customMouseDragging(CqEvent event, bool& route);
    virtual bool customMouseDrop(CqEvent event, bool& route);
    virtual bool customMouseDragEnter(CqEvent event, bool& route);
    virtual bool customMouseDragOver(CqEvent event, bool& route);
    virtual bool customMouseDragLeave(CqEvent event, bool& route);
    virtual bool customKeyDown(CqEvent event, bool& route);
    virtual bool customKeyUp(CqEvent event, bool& route);

    // Properties. Colours and borders invalidate, everything that changes the
    // geometry marks layout.

    virtual std::string getName() { return m_name; }
    virtual void setName(const std::string& name) { m_name = name; }
    virtual CqColor getColor() { return m_color; }
    virtual void setColor(CqColor color);
    virtual CqColor getBorderColor() { return m_borderColor; }
    virtual void setBorderColor(CqColor color);
    virtual CqColor getBackgroundColor() { return m_backgroundColor; }
    virtual void setBackgroundColor(CqColor color);
    virtual bool getShowBorder() { return m_showBorder; }
    virtual void setShowBorder(bool show);
    virtual bool getRequireToVerifyLayout() { return m_requireToVerifyLayout; }
    /// Also on all descendants when `recursive`.
    virtual void setRequireToVerifyLayout(bool require, bool recursive);
    virtual void setRequireToVerifyLayout(bool require);
    /// The space of `getRect`, which stays the caller's. Descendants that shared
    /// the former one follow.
    virtual void setSpace(CqSpace* space);
    virtual CqObject* getParent() { return m_parent; }
    virtual void setParent(CqObject* parent) { m_parent = parent; }
    virtual void setPadding(CqPadding padding);
    /// `Client` switches automatic resizing off.
    virtual void setAlign(CqAlign align);
    virtual bool getAutoResize() { return m_autoResize; }
    /// On, it turns the alignment `Client` into `Custom`.
    virtual void setAutoResize(bool autoResize);
    virtual bool getVisible() { return m_visible; }
    virtual void setVisible(bool visible);
    virtual bool getHighlightable() { return m_highlightable; }
    virtual void setHighlightable(bool highlightable);
    virtual bool getHighlighted() { return m_highlighted; }
    /// Ignored unless highlightable; else runs the hook also without a change.
    virtual void setHighlighted(bool highlighted);
    virtual bool getSelectable() { return m_selectable; }
    virtual void setSelectable(bool selectable);
    virtual bool getSelected() { return m_selected; }
    /// Ignored unless selectable; else runs the hook also without a change.
    virtual void setSelected(bool selected);

    // Rectangles.

    virtual CqRect getRect() { return m_rect; }
    /// A pure move marks no layout. Neither place is invalidated: do so before and after.
    virtual void setRect(CqRect rect);
    /// In the parent's coordinates, like `getRect`.
    virtual CqRect getRectExcludePadding();
    /// The node in its own coordinates.
    virtual CqRect getBoundingRect();
    /// Empty for an invisible node.
    virtual CqRect getBoundingRectIncludeChildren();
    virtual CqRect getContentRect();

    // Update brackets and layout.

    /// Until the outermost `endUpdate`, the node paints only once in windows.
    virtual void beginUpdate();
    /// Repaints when no bracket is open any more, also when none was.
    virtual void endUpdate();
    virtual bool isUpdating() { return m_updateCount > 0; }
    virtual bool requireLayout() { return m_requireToVerifyLayout; }
    /// Lays out this node where it is marked, then all marked nodes below it. An
    /// invisible node only loses its mark. What is marked meanwhile, in a branch that is
    /// done already, waits for the next pass.
    virtual void layout();
    /// Where that is switched on, sizes a node with content of its own (a text) to
    /// it; any other passes the call on to its children.
    virtual void autoResize();
    /// Between the two, layout runs at most once every 33 ms.
    virtual void beginLayoutWithFPSControl();
    virtual void endLayoutWithFPSControl();
    virtual bool isLayoutingWithFPSControl() { return m_layoutWithFPSControlCount > 0; }

    // The tree. Changes mark layout and repaint nothing.

    /// Whether `parent` is somewhere above this node.
    virtual bool hasParent(CqObject* parent);
    virtual std::size_t getChildrenCount() { return m_children.size(); }
    /// Null when there is no such child.
    virtual CqObject* getChild(std::size_t index);
    /// Takes ownership of `child` and places it before position `index`; a
    /// negative or too large index puts it in front of all. A child of another
    /// node leaves that one. Null and a child that is here already change nothing.
    /// False, and no change, for the node itself and for its ancestors.
    virtual bool addChild(CqObject* child, int index);
    virtual bool addChild(CqObject* child);
    /// Hands the child back undeleted.
    virtual void removeChild(std::size_t index);
    virtual void removeChild(CqObject* child);
    virtual void removeChildren();
    /// Deletes the children; while an event is on its way, once that has ended.
    virtual void clearChildren();

    // Order: the last child is in front. None of these repaints but in a `CqLayout`, which places by order.

    virtual void bringToFront();
    virtual void bringToBack();
    virtual void bringUpper();
    virtual void bringLower();
    virtual void bringChildToFront(CqObject* child);
    virtual void bringChildToBack(CqObject* child);
    virtual void bringChildOverChild(CqObject* child, CqObject* reference);
    virtual void bringChildUnderChild(CqObject* child, CqObject* reference);
    virtual void bringChildUpper(CqObject* child);
    virtual void bringChildLower(CqObject* child);

    // Hit tests, in the node's own coordinates. An invisible node is never hit.

    /// Touching counts.
    virtual bool inRect(CqRect rect);
    /// The right and bottom edges lie outside.
    virtual bool ptInRect(CqPoint point);

    // From one node's coordinates to another's, across spaces. Null stands for the
    // outermost coordinates. Rectangles and sizes are scaled on every way, points only
    // on that to an ancestor. A length becomes -1.0 unless one of the two spaces
    // encloses the other.

    virtual CqPoint translatePointToParent(CqPoint point, CqObject* ancestor);
    virtual CqSize translateSizeToParent(CqSize size, CqObject* ancestor);
    virtual CqRect translateRectToParent(CqRect rect, CqObject* ancestor);
    virtual double translateDimensionToParent(double length, CqObject* ancestor);
    virtual CqPoint translatePointToChild(CqPoint point, CqObject* child);
    virtual CqSize translateSizeToChild(CqSize size, CqObject* child);
    virtual CqRect translateRectToChild(CqRect rect, CqObject* child);
    virtual double translateDimensionToChild(double length, CqObject* child);
    virtual CqPoint translatePoint(CqPoint point, CqObject* source, CqObject* target);
    virtual CqPoint translatePoint(CqPoint point, CqObject* target);
    virtual CqSize translateSize(CqSize size, CqObject* source, CqObject* target);
    virtual CqRect translateRect(CqRect rect, CqObject* source, CqObject* target);
    virtual double translateDimension(double length, CqObject* source, CqObject* target);

    // Events. Each goes to the node's own hook, to its children from the front to
    // the back, then to its handler and responders. Any of them may change the
    // tree and delete nodes, this one too.
    //
    // The first move over a child reaches it as `mouseEnter`, the next ones as
    // `mouseMove`. One move of a drag may reach a nested node several times.

    virtual void mouseDown(CqEvent event);
    virtual void mouseMove(CqEvent event);
    virtual void mouseUp(CqEvent event);
    virtual void mouseEnter(CqEvent event);
    virtual void mouseLeave(CqEvent event);
    virtual void mouseWheel(CqEvent event);
    virtual void mouseDoubleClick(CqEvent event);
    virtual void mouseDragging(CqEvent event);
    virtual void mouseDragEnter(CqEvent event);
    virtual void mouseDragOver(CqEvent event);
    virtual void mouseDragLeave(CqEvent event);
    virtual void mouseDrop(CqEvent event);
    virtual void keyDown(CqEvent event);
    virtual void keyUp(CqEvent event);
    virtual void controlSize(CqEvent event);
    virtual void externalDragging(CqEvent event);
    virtual void externalDrop(CqEvent event);

    // Repainting. Dirty rectangles travel up to the root, which collects them; a
    // root that is no diagram drops them. After each event a diagram has its windows
    // paint them. What changes at other times, such as in a timer or a posted action,
    // shows after `repaint`.

    virtual void addDirtyRect(CqRect rect);
    virtual void clearDirtyRect();
    virtual void flushDirtyRect();
    virtual void invalidateChildren();
    virtual void invalidate();
    virtual void repaintDirtyRect();
    virtual void repaint();
    /// Paints the node and the visible children that `dirty` touches.
    virtual void paint(CqPaintConfig* config, CqRect dirty);

    // Handlers and responders. One of each stands under a type (responders: under
    // a type and the keys that must be held); a later one replaces it. A handler for
    // `MouseMove` also runs when the pointer enters and leaves.

    virtual void registerEventHandler(CqEventType type, EventHandler handler);
    virtual void triggerEventHandler(CqEvent event);
    virtual void registerEventResponder(CqEventResponderType type, const std::vector<CqEventKey>& keys,
                                        EventResponder responder);
    virtual void registerEventResponder(CqEventResponderType type, EventResponder responder);
    virtual void triggerEventResponder(CqEventResponderType type, CqEvent event);

    // For hosts that trace their events; the library keeps no log and does nothing.

    void pushEventLog(const std::string&) {}
    void putEventLog(const std::string&) {}
    void popEventLog() {}

    // Plain reads.

    CqSpace* getSpace() const { return m_space; }
    CqPadding getPadding() const { return m_padding; }
    CqAlign getAlign() const { return m_align; }
    const std::vector<CqObject*>& getChildren() const { return m_children; }
    bool getMousePressing() const { return m_mousePressing; }
    /// What events have told: the pointer has entered the node, and hasn't left it.
    bool getMouseOvering() const { return m_mouseOvering; }
    bool getMouseDragging() const { return m_mouseDragging; }
    bool getMouseDraggingOver() const { return m_mouseDraggingOver; }
    void resetRequireToVerifyLayout() { m_requireToVerifyLayout = false; }

    /// Whether responders of this type may still answer the event under way.
    bool getShouldResponse(CqEventResponderType type);

    // What a class shows for the pointer. `customMouseEnter`, `customMouseMove` and `customMouseLeave` call these,
    // but they also run without an event: when something else has come under a resting pointer, or has gone from
    // there. So they may ask providers, but load nothing, or the new layout would bring them again for ever.

    /// What the node shows goes. No host may be called.
    virtual void pointerLost() {}
    /// Both answer whether the node has to be painted. `pointerMoved` comes after `pointerCame`, with an event
    /// at the next move.
    virtual bool pointerCame(CqEvent event);
    virtual bool pointerMoved(CqEvent event);

    /// What a press needs before the children get it, such as a menu that they have only then. The hook
    /// `customMouseDown` of this class calls it. It also runs without an event, at the release and with its point,
    /// when new data have replaced what was pressed. It may ask providers.
    virtual void preparePress(CqEvent) {}

    /// Whether the node shows something for the pointer. Events may have told otherwise: see `getMouseOvering`.
    bool isPointedAt() const { return m_isPointedAt; }

protected:
    /// For destructors: who takes the node out of its parent tells it nothing of the pointer.
    void resetMouseOvering() { m_mouseOvering = m_isPointedAt = false; }

    /// Ends an event: every responder type is open again.
    void finalizeResponses();
    /// The event's point in the child's coordinates.
    CqPoint getTranslatedPointFromEvent(const CqEvent& event, CqObject* child);

    /// Marks layout and tells the hook.
    void markLayout();

    /// Gives a child that a text has brought the space of this node's children.
    virtual void giveSpace(CqObject* child);
    /// Takes back what a leaving child has of this node's spaces: they may die
    /// before the child.
    virtual void takeSpace(CqObject* child);

    /// For destructors of nodes that own spaces: those must outlive the children.
    void deleteChildren();

    /// Keeps a child before all others, wherever it stands in the list and also when it
    /// leaves and comes back: it is offered events first and painted last. Null ends that.
    void setFrontChild(CqObject* child);

    /// Whether this node's list holds it. A parent link alone doesn't say that.
    bool isChild(const CqObject* child) const { return child && child->m_holder == this; }

    // What `paint` consists of, for those that override it.

    /// Background, border and children.
    void paintNode(CqPaintConfig* config, CqRect dirty);
    /// The first two of these. Needs a painter of this node.
    void paintBackground(CqPainter& painter);
    /// The visible children that `dirty` touches. Needs an open painter of this node.
    void paintChildren(CqPaintConfig* config, CqRect dirty);

    /// Takes over the settings of another node (its own and its looks), but no
    /// children, parent, space, handlers or pointer state. For the copies that
    /// some widgets offer.
    void copySettings(const CqObject& other);

    /// What this node consists of; made when first asked for. See CqParts.
    CqParts& parts();

    std::string m_name;
    CqRect m_rect;
    CqPadding m_padding;
    CqAlign m_align = CqAlign::Custom;
    bool m_visible = true;
    bool m_highlightable = false;
    bool m_highlighted = false;
    bool m_selectable = false;
    bool m_selected = false;
    bool m_autoResize = false;
    bool m_showBorder = false;
    CqColor m_color{255, 255, 255, 1.0};
    CqColor m_borderColor{211, 211, 211, 1.0};
    CqColor m_backgroundColor{0, 0, 0, 0.0};
    std::vector<CqObject*> m_children; ///< owned; the last one is in front

private:
    friend class CqChildWalk;
    friend class CqParts;
    friend class CqRestingPointer;
    friend class CqRetirement;

    static const CqFields<CqObject>& fields();

    // CqObjectLayout.cpp
    void raiseLayoutMark();
    bool needsLayout();

    // CqObjectTree.cpp
    bool standsBelow(const CqObject* node) const;
    std::vector<CqObject*> takeChildren();
    bool takeFromHolder(CqObject* child);
    void eraseChild(CqObject* child);
    void forgetChild(CqObject* child);
    void releaseChild(CqObject* child);
    void detachChild(CqObject* child);
    void moveChild(CqObject* child, CqObject* reference, int offset);
    bool readChildren();
    void adoptReadChildren();
    bool isPageOrPanelOfIt() const;

    // CqObjectEvents.cpp
    struct EventKind;
    class ChildOffer;
    class OwnResponses;
    bool dispatch(CqEventResponderType type, const CqEvent& event);

    // CqObjectChildEvents.cpp
    void childrenReceive(ChildOffer& offer);
    void childrenMouseDown(ChildOffer& offer);
    void childrenMouseMove(ChildOffer& offer);
    void childrenMouseUp(ChildOffer& offer);
    void childrenMouseLeave(ChildOffer& offer);
    void childrenMouseDoubleClick(ChildOffer& offer);
    void childrenMouseDragging(ChildOffer& offer);
    void childrenMouseDragLeave(ChildOffer& offer);
    void childrenMouseDrop(ChildOffer& offer);
    void pressedChildrenMouseMove(const ChildOffer& offer);
    void pressedChildrenMouseDragging(const ChildOffer& offer);
    void noteEntered(CqObject* child);
    void forgetEntered(CqObject* child);
    std::vector<CqObject*> takeEnteredChildren();

    // CqObjectLooks.cpp
    struct Look;
    void meetPointer(CqEvent event);
    void look(const CqEvent& event, Look look);
    void endLook();
    void losePointer();
    void forgetPointer();
    bool letPointerLeave(CqObject* child);

    // CqObjectPresses.cpp
    bool isHolding(const CqObject* child) const;
    void notePressed(CqObject* child);
    std::vector<CqObject*> takePressedChildren();
    void forgetPointed(CqObject* child);
    bool answersRelease() const;
    bool restorePress(const CqEvent& release);
    bool pressAnew(CqEvent press, CqEvent release);

    // CqObjectResponders.cpp
    void triggerOwnResponder(CqEventResponderType type, const CqEvent& event);
    void initShouldResponse(CqEventResponderType type, bool isOpen);
    void resetShouldResponse(CqEventResponderType type, bool isOpen);
    void updateShouldResponse(CqEventResponderType type, bool isOpen);

    /// Made when first asked for. See CqObjectExtras.h.
    struct Extras;
    Extras& extras();

    CqObject* m_parent = nullptr;
    /// The node whose list holds this one. Not always the parent: a node may name
    /// a parent without being its child.
    CqObject* m_holder = nullptr;
    CqSpace* m_space = nullptr;
    bool m_requireToVerifyLayout = true;
    /// Whether the next pass has to enter this node's children. See `raiseLayoutMark`.
    bool m_isLayoutMarkedBelow = false;
    bool m_paintedInUpdate = false;
    bool m_mousePressing = false;
    bool m_mouseOvering = false;
    bool m_isPointedAt = false;
    bool m_isArriving = false; ///< at the next move, the class shows that the pointer has come
    /// What became of the last enter and move here. Until the next one, looks go the same way.
    struct PointerWay
    {
        bool hasShownArrival = true; ///< no hook of the host's has kept it from the class
        bool hasShownMove = true;
        bool isCovered = false; ///< responders were closed already when the event came
        bool isBlocked = false; ///< a hook kept it from the children
    };
    PointerWay m_pointerWay;
    bool m_mouseDragging = false;
    bool m_mouseDraggingOver = false;
    // Whether this node stands in its holder's lists: many may, and none is searched.
    bool m_isPressed = false;
    bool m_isEntered = false;
    bool m_hasLeftList = false; ///< a read has already taken it out of the children
    bool m_isRetired = false;   ///< dead to everybody, and waiting for its deletion
    int m_updateCount = 0;
    int m_layoutWithFPSControlCount = 0;
    unsigned m_closedResponses = 0; ///< at the root: a bit for each closed responder type
    CqChildWalk* m_walks = nullptr; ///< walks over the children that are under way
    std::unique_ptr<Extras> m_extras;
};
