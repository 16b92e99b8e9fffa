#pragma once

#include "chart/CqChartDataAction.h"
#include "foundation/CqEnums.h"
#include "foundation/CqLine.h"
#include "scene/CqObject.h"
#include "widgets/CqChartSliderThumb.h"

#include <array>
#include <functional>
#include <vector>

class CqChartDataUser;
class CqPainter;

/// A horizontal track on which the user picks a value, or a range of values, with
/// thumbs: by dragging one, or by a press on the track, which brings the nearer one
/// there. Where both thumbs of a range stand at one place, the first move chooses the one that can go there.
///
/// Thumbs are as wide as the content is high. The left edge of one runs from 0 to
/// the content's width less that, and stands for the value: at 0 it is the minimum.
///
/// The track has the colour of the node (`setColor`), but for the part that is selected.
///
/// Each callback may change the slider, and delete it.
class CQ_API CqChartSlider : public CqObject, public CqChartDataAction
{
public:
    using DataPathCreator = std::function<CqChartDataPath*()>;
    using ValueUpdatedCallback = std::function<void(CqChartSliderThumbType, double)>;
    using PositionUpdatedCallback = std::function<void(CqChartSliderThumbType, CqRect)>;

    /// From 0 to 8, with one thumb.
    CqChartSlider();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool customMouseDown(CqEvent event, bool& route) override;
    void customLayout() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// From the creator, or an empty path.
    CqChartDataPath* createDataPath() override;
    /// Wherever a drag ends, or the host would miss the new range.
    bool isClick(const CqEvent&) override { return true; }
    /// The end of its own press, wherever that is.
    bool shouldTriggerMouseDoubleClick(CqEvent) override { return getMousePressing(); }

    /// Offers the host's left click action for the path that the creator makes: it runs
    /// when the button is released, wherever that is.
    virtual void setupLeftClickAction(CqChartDataUser* user, DataPathCreator creator);

    // Both also hear of the thumbs that the type doesn't show.

    /// Hears of each thumb's new value, from the next layout on. The two thumbs of a range
    /// then also stop at each other.
    virtual void registerOnValueUpdatedCallback(ValueUpdatedCallback callback);
    /// Hears of each thumb's new rectangle, in the slider's coordinates.
    virtual void registerOnPositionUpdatedCallback(PositionUpdatedCallback callback);

    /// Adjusts what the user picks, for instance to whole numbers; not the two ends.
    virtual void registerAdjustValueHandler(std::function<double(double)> handler);

    /// Shows the thumbs of that type. Those of a range that stand in the wrong order go to
    /// the ends.
    virtual void setType(CqChartSliderType type);
    /// Ignored unless `min` <= `max`. Thumbs outside the range go to their ends, with
    /// `reset` all of them.
    virtual void setRange(double min, double max, bool reset);

    /// In the slider's coordinates.
    virtual CqRect getThumbRect(CqChartSliderThumbType type);
    /// The place among the children; the last one is in front.
    virtual std::uint64_t getThumbZOrder(CqChartSliderThumbType type);
    /// Ignored for a value out of the thumb's reach, and for the one it has.
    virtual void move(CqChartSliderThumbType type, double value, bool bringToFront);

    double getThumbVal(CqChartSliderThumbType type) const
    {
        return m_thumbs[static_cast<std::size_t>(type)]->getVal();
    }
    double getMin() const { return m_min; }
    double getMax() const { return m_max; }

private:
    using Type = CqChartSliderThumbType;

    CqChartSliderThumb*& thumb(Type type) { return m_thumbs[static_cast<std::size_t>(type)]; }
    void resetBounds();
    void coupleRange();
    void valueUpdated(Type type);
    void positionUpdated(Type type);

    int travel();
    double obtainValue(int x);
    int obtainPositionByValue(CqChartSliderThumb& thumb);
    // These call out. False: the slider has died of it.
    bool place(CqChartSliderThumb& thumb, double value);
    void moveThumb(CqChartSliderThumb& thumb, int x);
    void drag(CqChartSliderThumb& pressed, int x);
    bool layoutThumb(Type type);
    void layoutLines();
    void paintBackground(CqPainter& painter);

    CqChartSliderThumb* pressedThumb(int x);
    bool customMouseDownResponder(const CqEvent& event);

    double m_min = 0.0;
    double m_max = 8.0;
    CqChartSliderType m_type = CqChartSliderType::Val;
    std::array<CqChartSliderThumb*, 3> m_thumbs; ///< by type
    CqChartSliderThumb* m_dragged = nullptr;     ///< since the present press
    bool m_hearsValues = false;                  ///< from then on, the thumbs of a range are coupled
    std::vector<CqLine> m_trackLines;
    std::vector<CqLine> m_selectedLines;
    DataPathCreator m_dataPathCreator;
    ValueUpdatedCallback m_onValueUpdatedCallback;
    PositionUpdatedCallback m_onPositionUpdatedCallback;
    std::function<double(double)> m_adjustValueHandler;
};
