/*
 * Turns places on a track into values and back, and keeps three thumbs, their bounds and the
 * painted lines in step. The three thumbs are made at construction, and the type decides which
 * ones show. A drag or press becomes a value in `obtainValue`, is clamped in `moveThumb` and takes
 * effect in `place`, where `move` and the layout also come in. A thumb reports back through
 * `valueUpdated` and `positionUpdated`, which pass it on to the user's callbacks. Those may delete
 * the slider, so code that goes on using it checks a `CqAlive` first.
 */
#include "widgets/CqChartSlider.h"

#include "chart/CqChartDataPath.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"

#include <algorithm>
#include <cmath>

namespace
{

using enum CqChartSliderThumbType;

// In the order of the enum's numbers, which are also the indices into `m_thumbs`. The loops below
// visit and report the thumbs in this order.
constexpr CqChartSliderThumbType thumbTypes[] = {ValThumb, MinThumb, MaxThumb};
constexpr CqColor selectionColor{0, 162, 232, 1.0};
constexpr double lineWidth = 3.0; // pixels

// Collects the lines in one path and strokes it once. The list may be empty, as the selection is
// for a slider of type `Val`.
void strokeLines(CqPainter& painter, const std::vector<CqLine>& lines, CqColor color)
{
    painter.setColor(color);
    for (const CqLine& line : lines)
        painter.addLinePath(line.start.x, line.start.y, line.end.x, line.end.y);
    painter.stroke();
}

} // namespace

CqChartSlider::CqChartSlider() : CqChartDataAction(static_cast<CqObject*>(this))
{
    for (const Type type : thumbTypes) {
        // `thumb` returns a reference to the array's slot, so this fills it. The array has no
        // initial values, hence the loop must come before `setRange` and `setType`, which use the
        // thumbs.
        thumb(type) = new CqChartSliderThumb;
        thumb(type)->registerMoveCallback([this](CqChartSliderThumb* pressed, int x) { drag(*pressed, x); });
        addChild(thumb(type));
        parts().fixed(thumb(type));
    }
    // With `reset`, the Val and Min thumbs start at 0 and the Max thumb at 8. The qualified names
    // say that no override runs during construction.
    CqChartSlider::setRange(m_min, m_max, true);
    CqChartSlider::setType(m_type);
    registerEventResponder(CqEventResponderType::MouseDown,
                           [this](const CqEvent& event) { return customMouseDownResponder(event); });
}

// Text.

void CqChartSlider::customSerialize()
{
    // Texts name no thumbs: a reader tells them apart by their order, which dragging changes.
    const std::vector<CqObject*> shownOrder = m_children;
    // Puts the thumbs by type into the slots that thumbs occupy, and leaves other children where
    // they are. Shown as Max, Val, Min, they are written as Val, Min, Max.
    auto next = m_thumbs.begin();
    for (CqObject*& child : m_children)
        if (std::ranges::count(m_thumbs, child))
            child = *next++;
    CqObject::customSerialize();
    // Or writing the text would change which thumb is in front.
    m_children = shownOrder;

    serializeEnum("m_type", m_type);
    serializeDouble("m_min", m_min);
    serializeDouble("m_max", m_max);
}

std::string CqChartSlider::customSerializeTypeID()
{
    return "CqChartSlider";
}

bool CqChartSlider::customDeserialize()
{
    // A thumb reads its value through `setVal`, which can call out and so delete the slider.
    bool isComplete = CqObject::customDeserialize();
    if (hasDiedInRead())
        return false;
    isComplete &= deserializeEnum("m_type", m_type);
    setType(m_type); // which says what thumbs there are, whatever their own texts say
    if (hasDiedInRead())
        return false;

    // Read into locals first, so that the members change only through `setRange`, which refuses
    // limits in the wrong order and moves the thumbs that no longer fit.
    double min = m_min;
    double max = m_max;
    const bool hasMin = deserializeDouble("m_min", min);
    const bool hasMax = deserializeDouble("m_max", max);
    if ((hasMin || hasMax) && std::isfinite(min) && std::isfinite(max))
        setRange(min, max, false);
    // Uses locals only, as `setRange` may have called out.
    return isComplete && hasMin && hasMax;
}

// The left click action.

void CqChartSlider::setupLeftClickAction(CqChartDataUser* user, DataPathCreator creator)
{
    m_dataPathCreator = std::move(creator);
    registerLeftClickAction(user, {});
    // It comes in place of the second release, and the second press has moved a thumb again.
    registerEventResponder(CqEventResponderType::MouseDoubleClick, {CqEventKey::LeftButton},
                           [this, user](const CqEvent& event) {
                               // The slider may be gone by the time the posted action runs.
                               event.postAction([self = CqAlive<CqChartSlider>(this), user] {
                                   if (self)
                                       self->triggerLeftClickAction(user);
                               });
                               return true;
                           });
}

CqChartDataPath* CqChartSlider::createDataPath()
{
    return m_dataPathCreator ? m_dataPathCreator() : new CqChartDataPath;
}

// Callbacks.

void CqChartSlider::registerOnValueUpdatedCallback(ValueUpdatedCallback callback)
{
    m_onValueUpdatedCallback = std::move(callback);
    // Stays set from here on. The callbacks registered next also keep the range coupled, through
    // `valueUpdated`.
    m_hearsValues = true;
    for (const Type type : thumbTypes)
        thumb(type)->registerOnValueUpdateCallback([this, type] { valueUpdated(type); });
}

void CqChartSlider::registerOnPositionUpdatedCallback(PositionUpdatedCallback callback)
{
    m_onPositionUpdatedCallback = std::move(callback);
    for (const Type type : thumbTypes)
        thumb(type)->registerOnPositionUpdateCallback([this, type] { positionUpdated(type); });
}

void CqChartSlider::registerAdjustValueHandler(std::function<double(double)> handler)
{
    m_adjustValueHandler = std::move(handler);
}

void CqChartSlider::valueUpdated(Type type)
{
    // Before the callback, which may itself move the other thumb and needs the new bounds for
    // that.
    coupleRange();
    // Called through a copy, since the callback may register another one or delete the slider.
    if (const auto callback = m_onValueUpdatedCallback)
        callback(type, thumb(type)->getVal());
}

void CqChartSlider::positionUpdated(Type type)
{
    if (const auto callback = m_onPositionUpdatedCallback)
        callback(type, thumb(type)->getRect());
}

// Settings.

void CqChartSlider::setType(CqChartSliderType type)
{
    m_type = type;
    // A range in the wrong order is spread to its ends: in 0 to 8, a Min of 6 and a Max of 2
    // become 0 and 8. Both calls may report, hence the checks between them.
    if (type == CqChartSliderType::Range && thumb(MaxThumb)->getVal() < thumb(MinThumb)->getVal()) {
        const CqAlive<CqObject> self(this);
        thumb(MinThumb)->setVal(m_min);
        if (self)
            thumb(MaxThumb)->setVal(m_max);
        if (!self)
            return;
    }
    const bool isRange = type == CqChartSliderType::Range;
    thumb(ValThumb)->setVisible(type == CqChartSliderType::Val);
    thumb(MinThumb)->setVisible(type == CqChartSliderType::Min || isRange);
    thumb(MaxThumb)->setVisible(type == CqChartSliderType::Max || isRange);
    // Lifts the coupling that a former range left in the bounds, and couples anew if this is one.
    resetBounds();
    setRequireToVerifyLayout(true);
}

void CqChartSlider::setRange(double min, double max, bool reset)
{
    // Equal limits are let in. `obtainPositionByValue` handles them apart, to avoid a division by
    // zero.
    if (!(min <= max)) // also without a number
        return;
    m_min = min;
    m_max = max;
    resetBounds(); // the callbacks may move thumbs
    const CqAlive<CqObject> self(this);
    for (const Type type : thumbTypes) {
        const double value = thumb(type)->getVal();
        // The end depends on the thumb, not on the side where it fell out: in 0 to 8, a Val of 9
        // goes to 0 and a Max of -1 goes to 8. The negated test also catches a value that isn't a
        // number.
        if (reset || !(min <= value && value <= max))
            thumb(type)->setVal(type == MaxThumb ? max : min);
        if (!self)
            return;
    }
    // Again, because the bounds of a coupled range follow the values, which the loop may have
    // changed.
    resetBounds();
    setRequireToVerifyLayout(true);
}

void CqChartSlider::resetBounds()
{
    for (CqChartSliderThumb* const each : m_thumbs) {
        each->setMinVal(m_min);
        each->setMaxVal(m_max);
    }
    coupleRange();
}

void CqChartSlider::coupleRange()
{
    if (!m_hearsValues || m_type != CqChartSliderType::Range)
        return;
    // The inner bound of each is the other's value, so they can meet but not pass. In 0 to 8 with
    // thumbs at 2 and 5, Min reaches from 0 to 5 and Max from 2 to 8.
    thumb(MinThumb)->setMaxVal(thumb(MaxThumb)->getVal());
    thumb(MaxThumb)->setMinVal(thumb(MinThumb)->getVal());
}

// Thumbs.

CqRect CqChartSlider::getThumbRect(CqChartSliderThumbType type)
{
    return thumb(type)->getRect();
}

std::uint64_t CqChartSlider::getThumbZOrder(CqChartSliderThumbType type)
{
    return std::ranges::find(m_children, thumb(type)) - m_children.begin();
}

void CqChartSlider::move(CqChartSliderThumbType type, double value, bool bringToFront)
{
    CqChartSliderThumb& moved = *thumb(type);
    if (moved.getVal() == value)
        return;
    // Returns only if the slider died in `place`. A value outside the bounds skips `place`, and
    // the lines below run with the thumb's value unchanged.
    if (moved.getMinVal() <= value && value <= moved.getMaxVal() && !place(moved, value))
        return;
    if (bringToFront)
        moved.bringToFront();
    setRequireToVerifyLayout(true);
}

/// How far a thumb can go.
int CqChartSlider::travel()
{
    // With content 200 wide and 20 high, a thumb is 20 wide and its left edge can go from 0 to
    // 180.
    const CqRect content = getContentRect();
    return content.width - content.height;
}

double CqChartSlider::obtainValue(int x)
{
    const double end = travel();
    // The ends are returned exactly, without rounding errors or adjustment.
    if (x == 0)
        return m_min;
    if (x == end)
        return m_max;
    // The mean of the limits, weighted by distance: with a travel of 180 and 0 to 8, an x of 45
    // gives 45 * 8 / 180 = 2. An x beyond the track gives a value beyond the limits, which
    // `moveThumb` clamps.
    const double value = ((end - x) * m_min + x * m_max) / end;
    const auto adjust = m_adjustValueHandler;
    return adjust ? adjust(value) : value;
}

int CqChartSlider::obtainPositionByValue(CqChartSliderThumb& thumb)
{
    // No share can be computed here: the Max thumb goes to the right end, the others to the left.
    if (m_min == m_max)
        return &thumb == m_thumbs.back() ? travel() : 0;
    // The share of the last value may be a trace above 1.
    return std::min(cqCeilToInt((thumb.getVal() - m_min) * travel() / (m_max - m_min)), travel());
}

bool CqChartSlider::place(CqChartSliderThumb& thumb, double value)
{
    const CqAlive<CqObject> self(this);
    // Reports the value while the thumb still stands at its old place.
    thumb.setVal(value);
    if (!self)
        return false;
    thumb.invalidate(); // where it was
    // Computed from the value the thumb has now, as the callback may have set another.
    thumb.setPosition(obtainPositionByValue(thumb));
    if (!self)
        return false;
    thumb.invalidate();
    return true;
}

/// To the place of the value that is allowed there, which may be another one.
void CqChartSlider::moveThumb(CqChartSliderThumb& thumb, int x)
{
    const CqAlive<CqObject> self(this);
    const double value = obtainValue(x);
    if (!self)
        return;
    // Read after `obtainValue`, whose handler may have changed the bounds.
    const double least = thumb.getMinVal();
    const double most = thumb.getMaxVal();
    // Clamped after the adjustment: with a bound of 5.5, a value adjusted from 5.4 to 6 ends at
    // 5.5. A value that isn't a number fails both comparisons and becomes `least`.
    if (place(thumb, value > most ? most : value >= least ? value : least))
        setRequireToVerifyLayout(true);
}

// The mouse.

CqChartSliderThumb* CqChartSlider::pressedThumb(int x)
{
    switch (m_type) {
    case CqChartSliderType::Val:
        return thumb(ValThumb);
    case CqChartSliderType::Min:
        return thumb(MinThumb);
    case CqChartSliderType::Max:
        return thumb(MaxThumb);
    case CqChartSliderType::Range: {
        // Beside the two thumbs, one of the distances is negative. Both are between thumbs that have
        // passed each other, as they may while nobody hears their values.
        const int fromMin = x - getThumbRect(MinThumb).x;
        const int toMax = getThumbRect(MaxThumb).x - x;
        // With Min at 40 and Max at 100, an x of 60 gives 20 and 40, so Min; 80 gives 40 and 20,
        // so Max. The tie at 70 goes to Max. At 20, `fromMin` is negative and Min is taken.
        return thumb(fromMin < 0 || fromMin < toMax ? MinThumb : MaxThumb);
    }
    }
    // For a type without a case above. The caller then moves nothing.
    return nullptr;
}

/// Before the thumbs get it.
bool CqChartSlider::customMouseDown(CqEvent event, bool& route)
{
    // Or a new press would go on moving the thumb that the last drag chose.
    m_dragged = nullptr;
    return CqObject::customMouseDown(event, route);
}

/// Of thumbs that have met, the first move that one can follow chooses it: none leaves the track, or goes less than a
/// step.
void CqChartSlider::drag(CqChartSliderThumb& pressed, int x)
{
    // The events still come from the pressed thumb, even if the other one was chosen. Its x is
    // reckoned from its own place, so it keeps following the pointer.
    if (m_dragged)
        return moveThumb(*m_dragged, x);
    const int start = pressed.getRect().x;
    if (x == start)
        return;
    const bool haveMet =
        m_type == CqChartSliderType::Range && getThumbRect(MinThumb).x == getThumbRect(MaxThumb).x;
    CqChartSliderThumb& chosen = haveMet ? *thumb(x < start ? MinThumb : MaxThumb) : pressed;
    chosen.bringToFront();
    const CqAlive<CqObject> self(this);
    moveThumb(chosen, x);
    // Settled only once the thumb has really moved. With both at the left end, a pull to the left
    // picks Min, which can't go; a later pull to the right can then still pick Max.
    if (self && chosen.getRect().x != start)
        m_dragged = &chosen;
}

bool CqChartSlider::customMouseDownResponder(const CqEvent& event)
{
    if (!event.containsEventKey(CqEventKey::LeftButton))
        return true;
    // The thumb's left edge goes to the pressed point. With a travel of 180, a press at 190 is
    // clamped to the thumb's upper bound.
    const int x = event.getMousePoint().x;
    if (CqChartSliderThumb* const pressed = pressedThumb(x))
        moveThumb(*pressed, x);
    return false;
}

// Layout and looks.

void CqChartSlider::customLayout()
{
    for (const Type type : thumbTypes)
        if (!layoutThumb(type))
            return;
    // After the thumbs, since the lines start and end at their rectangles.
    layoutLines();
    invalidate();
}

bool CqChartSlider::layoutThumb(Type type)
{
    CqChartSliderThumb& placed = *thumb(type);
    CqRect rect = placed.getRect();
    const int formerWidth = rect.width;
    rect.width = rect.height = getContentRect().height;
    placed.setRect(rect);

    const double value = placed.getVal();
    // The value stays, but its place depends on the travel, which may have changed. This is also
    // how a newly registered callback first hears of a value that nobody has been told.
    if (placed.getMinVal() <= value && value <= placed.getMaxVal() && !place(placed, value))
        return false;
    const CqAlive<CqObject> self(this);
    // `setPosition` reports a changed x only, so a new size is reported here.
    if (formerWidth != rect.width)
        positionUpdated(type);
    return static_cast<bool>(self);
}

void CqChartSlider::layoutLines()
{
    const CqRect content = getContentRect();
    const int y = (content.y + content.height) / 2;
    const int left = content.x;
    const int right = cqMaxX(content);
    const int min = getThumbRect(MinThumb).x;
    const int max = cqMaxX(getThumbRect(MaxThumb));

    m_trackLines = {{{left, y}, {right, y}}};
    m_selectedLines.clear();
    // The selection includes the thumbs themselves: thumbs 20 wide at 45 and 90 give a line from
    // 45 to 110. For `Val`, it stays empty.
    if (m_type == CqChartSliderType::Min)
        m_selectedLines = {{{min, y}, {right, y}}};
    else if (m_type == CqChartSliderType::Max)
        m_selectedLines = {{{left, y}, {max, y}}};
    else if (m_type == CqChartSliderType::Range && m_min != m_max)
        m_selectedLines = {{{min, y}, {max, y}}};
}

void CqChartSlider::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    painter->saveState();
    // Its clip stays in force for the lines and the children, until `restoreState`.
    paintBackground(*painter);
    // Set after the background, so that this width doesn't apply to the border.
    painter->setLineWidth(lineWidth);
    strokeLines(*painter, m_trackLines, getColor());
    strokeLines(*painter, m_selectedLines, selectionColor);
    paintChildren(config, dirty);
    painter->restoreState();
}

void CqChartSlider::paintBackground(CqPainter& painter)
{
    const CqRect bounds = getBoundingRect();
    painter.addRectanglePath(bounds);
    painter.clip();
    if (getBackgroundColor().A > 0.0) {
        painter.setColor(getBackgroundColor());
        painter.addRectanglePath(bounds);
        painter.fill();
    }
    if (getShowBorder()) {
        painter.setColor(getBorderColor());
        painter.addRectanglePath(bounds);
        painter.stroke();
    }
}
