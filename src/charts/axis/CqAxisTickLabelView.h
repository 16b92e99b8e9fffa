#pragma once

#include "charts/axis/CqAxisChartBaseLayer.h"
#include "foundation/CqSide.h"
#include "foundation/CqTextProperty.h"

#include <array>
#include <limits>
#include <memory>
#include <string>
#include <vector>

class CqAxis;
class CqAxisTickLabelViewDelegate;
class CqAxisTickTexts;
class CqChart;
class CqChartLabel;
struct CqVirtualAxisLabelInfo;

/// The tick labels beside an axis.
///
/// The delegate gives ticks and texts. The view decides which labels stand there, and
/// whether they lie level, upright or at 45 degrees; it tells how thick its band has to
/// be (`obtainLabelLength`) and asks the delegate for room where the last label sticks
/// out. Set axis, delegate and position first, then call `reloadData` whenever ticks or
/// texts have changed.
///
/// Its code stands in CqAxisTickLabelView.cpp (settings, ticks, measures) and
/// CqAxisTickLabelViewLayout.cpp (placing and painting).
class CQ_API CqAxisTickLabelView : public CqAxisChartBaseLayer
{
public:
    CqAxisTickLabelView();
    ~CqAxisTickLabelView() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    /// All that labels cover, also outside of the view.
    CqRect customDirtyRect() override;
    /// Counts labels outside of the view, too.
    bool inRect(CqRect rect) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Axis and delegate stay the caller's.
    CqAxis* getAxis() const { return m_axis; }
    void setAxis(CqAxis* axis) { m_axis = axis; }
    CqAxisTickLabelViewDelegate* getDelegate() const { return m_delegate; }
    void setDelegate(CqAxisTickLabelViewDelegate* delegate) { m_delegate = delegate; }
    /// On which side of the data the view stands: `Top` and `Bottom` for a level axis, the
    /// others for an upright one.
    CqPosition getPosition() const { return m_position; }
    void setPosition(CqPosition position) { m_position = position; }

    bool getShowTickLabels() const { return m_showTickLabels; }
    void setShowTickLabels(bool show);
    /// Moves labels that stick out back inside.
    bool getShowLabelInBound() const { return m_showLabelInBound; }
    void setShowLabelInBound(bool inBound);
    /// Only stored: the rotation type decides.
    bool getAutoRotateLabels() const { return m_autoRotateLabels; }
    void setAutoRotateLabels(bool autoRotate);
    /// Labels of an upright axis are always level.
    CqAxisTickLabelRotationType getTickLabelRotationType() const { return m_tickLabelRotationType; }
    void setTickLabelRotationType(CqAxisTickLabelRotationType type);
    CqAxisTickLabelIntervalMode getTickLabelIntervalMode() const { return m_tickLabelIntervalMode; }
    void setTickLabelIntervalMode(CqAxisTickLabelIntervalMode mode);
    /// Every how many ticks a label stands in the mode `Custom`; below 1.0: every ten. Where
    /// they would lie on each other, or have no room to turn, a multiple of it holds; of `All`, of 1.
    double getTickLabelInterval() const { return m_tickLabelInterval; }
    void setTickLabelInterval(double interval);
    /// The mode `Auto` leaves out labels at equal distances. Off, it leaves out those that
    /// would touch the one before.
    bool getUseFixedTickLabelIntervalForAutoIntervalMode() const
    {
        return m_useFixedTickLabelIntervalForAutoIntervalMode;
    }
    void setUseFixedTickLabelIntervalForAutoIntervalMode(bool useFixed);
    /// How thick the labels' band is; 0 and less: as the labels need it.
    int getCustomLabelLength() const { return m_customLabelLength; }
    void setCustomLabelLength(int length);
    CqTextProperty& getLabelTextProperty() { return m_labelTextProperty; }
    void setLabelTextProperty(CqTextProperty property);
    CqColor getLabelColor() const { return m_labelTextProperty.color; }
    void setLabelColor(CqColor color);

    /// Under this key the axis holds the room that this view has asked for.
    std::string getExtraLengthKey() const { return "AXIS_TICK_LABEL"; }

    /// What the ticks are in the host's data, and whether they are places on a scale rather than categories, or
    /// categories of which each has both of its ends as its text. By default, they are names.
    void setMeaning(CqChartDataType type, bool isScale, bool areRanges = false);
    /// Every `length` ticks, one stands for those before it, as a year for its months: the first one has the index
    /// `firstEnd`. Where not all labels have room, these come first. By default, all ticks are alike.
    void setGroups(std::size_t firstEnd, std::size_t length);
    bool hasLabels();
    /// What each label needs across the axis to tell something, with the view's padding: a figure all of its digits,
    /// a name its first letter. Only where there are labels.
    int obtainLeastLength();
    /// The most that the view can get across the axis, with its padding. Where another axis shares the room
    /// (`isShared`), short labels take no more than half of that without need.
    void setRoomAcross(int length, bool isShared);
    /// Another axis has the same room at its end, and is to have the same labels. So what this view has asked for
    /// stays, also for a label that it then leaves out.
    void setSharesRoomAtEnd(bool shares) { m_sharesRoomAtEnd = shares; }
    /// The room that the view takes across the axis, with its padding. 1: it has no labels to show there.
    int obtainLabelLength();
    /// How far labels below a level axis reach beyond its left end, where they would be cut.
    int obtainLengthBeforeAxis();
    /// Where labels below a level axis begin in the columns of `rect`, which end before that axis. Without any, at the
    /// lower end of `rect`.
    int obtainTopOfLabels(CqRect rect);
    /// Those between the ends of what is on show, and one more beyond each end.
    std::vector<double> obtainVisibleTicks();
    std::string obtainTickLabel(double value);
    /// The ticks whose label can be seen, ascending. The view lays them out for that, where it has yet to.
    std::vector<double> obtainLabeledTicks();

    /// Asks for a layout. With `force`, everything is worked out anew when next asked for.
    void update(bool force);
    /// Asks the delegate for its ticks, and for texts once they are needed.
    void reloadData();

private:
    struct Placement
    {
        CqRect rect;
        CqTextAlign align = CqTextAlign::Left;
    };

    static const CqFields<CqAxisTickLabelView>& fields();

    template<class T>
    void changeMeasure(T& field, T value);
    void requireUpdate();

    // Ticks and measures.
    void reloadTicks();
    void updateTickLabelInfos();
    void updateVisibleTicksCache();
    void updateCache();
    void recalculate();
    void settleRoomAtEnd(bool mayShrink = false);
    void requestRoomAtEnd(double length);
    void updateLabelLength();
    int measureShownLabels();
    int measureLabelLength();
    int measureLabelLength(double tick);
    int obtainPaddingAcross() const;
    int obtainLeastLength(double tick);
    bool hasRoomFor(double tick);
    bool hasRoomForAll();
    bool hasRoomForSome();
    void turnLabels();
    bool doesTurningHideLabels();
    bool isTurningTooDear();
    bool isAnyLeftOut();
    bool doLabelsTouch(double valueSpacing);
    bool doLabelsOverlap(double valueSpacing);
    double rotationDegree() const;
    double steepness() const;
    bool isLevelBand() const { return cqIsAboveOrBelow(m_position); }

    // Which labels there are.
    static double atLeastOne(double interval);
    bool showsAll() const;
    bool isAutoWithoutInterval() const;
    double obtainOwnInterval() const;
    double obtainLabelDistance(double interval, double valueSpacing) const;
    double calcTickLabelInterval(double valueSpacing);
    double calcFittingInterval(double valueSpacing);
    double keepRoundTimes(double count);
    int countInView(double interval);
    double keepGroups(double interval) const;
    bool hasLevelTexts() const;
    double obtainLineDistance();
    void updateFirstTickLabelToShow();
    bool isOnlyLabel(std::size_t index);
    std::size_t outermostLabel(bool atEnd) const;
    double calcExtraLengthRequired();
    std::vector<CqRect> listLabelsFromLeft(CqRect content);
    CqPadding obtainExtraPaddingForDrawing();
    CqRect obtainDrawingRect();

    // Layout.
    Placement placeLabel(double value, const CqVirtualAxisLabelInfo& info, int labelLength, CqRect rect,
                         long long offset);
    Placement placeOnLevelAxis(const CqVirtualAxisLabelInfo& info, CqRect rect, CqPoint tick) const;
    Placement placeOnUprightAxis(const CqVirtualAxisLabelInfo& info, int labelLength, CqRect rect,
                                 CqPoint tick) const;
    CqRect obtainLabelBounds();
    struct WantedLabel
    {
        double tick;
        bool isShown;
    };
    void layoutLabels();
    std::vector<WantedLabel> listLabels();
    bool shouldShowTick(std::size_t index);
    std::size_t findNearestShown(std::size_t index);
    std::size_t findLabel(std::size_t tick) const;
    void showBeforeNext(std::size_t index);
    bool mayTellBeginning() const;
    void tellBeginning();
    bool hasRoomBefore(double next, double tick);
    bool showLabel(CqChartLabel& label, double tick, CqRect previous);
    bool isLineCovered(CqRect rect, CqRect previous);
    bool keepInScrolledView(double tick, CqRect& rect);
    CqRect clipLabel(CqRect bound, CqRect rect, CqRect previous);
    double obtainLineRoom(CqRect rect, int lineHeight) const;
    CqRect intersectLabelRect(CqRect limit, CqRect rect, int room) const;
    void requestLabels(std::size_t count);
    void findLabels();

    CqAxis* m_axis = nullptr;
    CqAxisTickLabelViewDelegate* m_delegate = nullptr;
    CqChart* m_chart = nullptr; ///< around this view; none clips the labels otherwise
    CqPosition m_position = CqPosition::Bottom;
    double m_tickInterval = 0.0;           ///< only stored
    std::vector<CqChartLabel*> m_cqLabels; ///< the children
    bool m_showTickLabels = true;
    bool m_showLabelInBound = false;
    int m_customLabelLength = -1;
    int m_maxLabelLength = -1;
    bool m_autoRotateLabels = true;
    CqAxisTickLabelRotationType m_tickLabelRotationType = CqAxisTickLabelRotationType::Auto;
    CqAxisTickLabelIntervalMode m_tickLabelIntervalMode = CqAxisTickLabelIntervalMode::All;
    double m_tickLabelInterval = 10.0;
    bool m_useFixedTickLabelIntervalForAutoIntervalMode = true;
    CqTextProperty m_labelTextProperty;

    std::unique_ptr<CqAxisTickTexts> m_texts;
    int m_roomAcross = std::numeric_limits<int>::max();
    bool m_isRoomShared = false;
    std::size_t m_groupLength = 1;
    std::size_t m_firstGroupEnd = 0;

    // Worked out for the axis as it is.
    bool m_needsUpdate = true;
    bool m_updating = false;
    int m_labelLength = 0; ///< how thick the band is, without padding
    CqAxisTickLabelRotationType m_currentRotationType = CqAxisTickLabelRotationType::Auto;
    long long m_firstTickLabelToShow = 0; ///< the others are counted from it; -1: none
    double m_currentTickLabelInterval = 0.0;
    bool m_isThinned = false; ///< fewer labels than the host wants, so that they can be read
    std::size_t m_visibleTicksBegin = 0;
    std::size_t m_visibleTicksEnd = 0;

    // As of the last layout.
    std::vector<WantedLabel> m_wantedLabels; ///< what the labels are for
    CqRect m_labelsRect;                     ///< content and labels
    CqRect m_chartRect;                      ///< in the view's coordinates
    /// For each tick from the anchor on, upward and downward, the last one up to it that has a label. Only
    /// for labels that are thinned out one by one.
    std::array<std::vector<std::size_t>, 2> m_nearestShown;

    bool m_sharesRoomAtEnd = false;
};
