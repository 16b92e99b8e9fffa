#pragma once

#include "foundation/CqChartColors.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqTextProperty.h"
#include "scene/CqPanel.h"
#include "widgets/CqHintDelegate.h"

#include <optional>
#include <string>

class CqChartLabel;
class CqKpiBarLabel;
class CqLabel;
enum class CqLineDashStyle;

/// One tile of a KPI chart: a value as a horizontal bar with a mark at its target, and
/// three texts: the main one above or left of the bar, one within it and one below, at the
/// target. A tooltip shows over the bar.
///
/// The setters only store: call `setRequireToVerifyLayout(true)` afterwards.
class CQ_API CqKpiPanel : public CqPanel, public CqHintDelegate
{
public:
    CqKpiPanel();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;
    void customLayout() override;
    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

protected:
    /// The labels count from the corner of the tile, as the bar does.
    void giveSpace(CqObject* child) override;

public:
    /// The height that a tile in a list needs, from the font sizes of the text in the bar and
    /// of that below. 0 and less for sizes that leave no tile.
    static int obtainHeight(int thickness, int targetFontSize);
    /// The height to which the tiles of a list may get lower so that all show. The text in the bar stays as large as that
    /// of the target then.
    static int obtainLeastHeight(int thickness, int targetFontSize);

    /// What a list needs beside its names so that a figure of this width stands before or behind a mark on its bar.
    static int obtainFigureRoom(int width);

    /// `Left` puts the text beside the bar, in that much room but no more than a third of
    /// the tile; `Top` above it, where it shrinks until it fits.
    void setMainLabelText(const std::string& text, const CqTextProperty& property, CqPosition position,
                          long long width);
    /// Its font size is also the measure of the bar. In a list whose tiles are lower, both give way.
    void setSubLabelText(const std::string& text, const CqTextProperty& property);
    void setTargetLabelText(const std::string& text, const CqTextProperty& property);
    // What has room, once the tile has its place, its numbers and the other texts.

    /// How long the target's text may be.
    int obtainTargetRoom();
    /// Whether the main text, or in a list that in the bar, can be read in its whole length, with nothing running
    /// through it.
    bool hasRoomForFigure();
    /// False in a low tile that is alone: it shows either the main text or that in the bar.
    bool hasRoomForTwoFigures();

    // `cqMissingNumber` stands for none.

    void setValueData(double value) { m_valueData = value; }
    void setTargetValueData(double value) { m_targetValueData = value; }
    /// The scale includes 0. In a list, all tiles have the same one.
    void setIndicatorMinValue(double value) { m_indicatorMinValue = value; }
    void setIndicatorMaxValue(double value) { m_indicatorMaxValue = value; }

    /// For a value that reaches its target.
    void setIncreaseColor(CqColor color) { m_increaseColor = color; }
    void setDecreaseColor(CqColor color) { m_decreaseColor = color; }
    void setBulletBackgroundColor(CqColor color) { m_bulletBackgroundColor = color; }
    void setBulletTargetColor(CqColor color) { m_bulletTargetColor = color; }
    void setBulletZeroColor(CqColor color) { m_bulletZeroColor = color; }

    /// The tooltip, to fill in. It stays the tile's.
    CqHintInfo* getHintInfo() { return &m_hintInfo; }

private:
    /// The size in which layout shows a label, and that from which it starts.
    struct FittedFont
    {
        int set = 0;
        int shown = 0;

        void restore(CqLabel& label);
    };
    /// Where these stand on the bar.
    struct Places
    {
        int value = 0;
        int target = 0;
        int zero = 0;
    };

    static const CqFields<CqKpiPanel>& fields();

    void placeBar();
    void placeBarInList(int thickness);
    void placeBarAlone(int thickness);
    void setBar(int thickness, int textHeight);
    int obtainRoomAboveBar();
    int obtainMainTextRoom(int fontSize) const;
    int obtainLeftWidth();
    void placeMainLabelBeside();
    void placeMainLabelAbove(CqRect content);
    void placeSubLabel(CqRect content);
    std::optional<int> findFreePlace(int width) const;
    void placeTargetLabel(CqRect content, CqSize size);
    void giveGrounds();

    double obtainRange() const;
    Places obtainPlaces() const;
    Places obtainPlacesAcrossZero() const;
    Places obtainPlacesByTarget() const;
    Places obtainPlacesInList() const;
    CqColor obtainValueColor() const;
    void paintIndicator(CqPainter& painter);
    void paintMark(CqPainter& painter, int x, CqLineDashStyle dash, CqColor color);

    CqHintInfo m_hintInfo{true};
    double m_valueData = 0.0;
    double m_targetValueData = 0.0;
    CqChartLabel* m_mainLabel; ///< a child, like the next two
    CqKpiBarLabel* m_subLabel;
    CqChartLabel* m_targetLabel;
    double m_indicatorMaxValue;
    double m_indicatorMinValue;
    CqColor m_increaseColor = cqIncreaseColor;
    CqColor m_decreaseColor = cqDecreaseColor;
    CqColor m_bulletBackgroundColor = cqTrackColor;
    CqColor m_bulletTargetColor = cqCaptionColor;
    CqColor m_bulletZeroColor{0, 0, 0, 1.0};
    CqPosition m_mainLabelPosition = CqPosition::Top;
    long long m_leftMainLabelWidth = 0;
    CqRect m_indicatorRect; ///< the bar
    FittedFont m_mainFont;
    FittedFont m_subFont;
};
