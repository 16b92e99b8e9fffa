#pragma once

#include "foundation/CqHintInfo.h"
#include "foundation/CqSize.h"
#include "scene/CqObject.h"

#include <vector>

class CqHintDetailsRow;
class CqHintFrame;
class CqLabel;
class CqSymbol;

/// A tooltip: a title, rows of texts and a footer in a bubble that points at a spot.
///
/// It sizes itself to its content, finds the side of the spot where it fits into the
/// view rectangle, or where most of it does, and places itself there; all of that at
/// layout. It is no part of a diagram: a `CqGlobalHint` owns, shows and paints it.
class CQ_API CqHint : public CqObject
{
public:
    CqHint();

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    /// Texts don't hold the info: the next layout applies the one that is set.
    bool customDeserialize() override;

    void customLayout() override;
    /// The children only.
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Copies the info. Null changes nothing.
    void setHintInfo(CqHintInfo* info);
    /// The spot that the hint points at.
    void setShowAt(CqPoint point);
    CqPoint getShowAt() const { return m_showAt; }
    /// Where the corner of a hint belongs that is drawn at the scaling factor.
    CqPoint getScaledShowAt() const { return m_scaledShowAt; }

    // These mark no layout.

    double getScalingFactor() const { return m_scalingFactor; }
    void setScalingFactor(double factor) { m_scalingFactor = factor; }
    /// What the hint should not leave, in the coordinates of the spot.
    CqRect getViewRect() const { return m_viewRect; }
    void setViewRect(CqRect rect) { m_viewRect = rect; }
    /// Whether the hint keeps clear of the pointer's arrow below the spot.
    bool getConsiderCursorSize() const { return m_considerCursorSize; }
    void setConsiderCursorSize(bool consider) { m_considerCursorSize = consider; }

protected:
    void applyHintInfo();
    /// Measures the texts, unless they are those measured last.
    void calculateLabelSize();

    // Widths of the widest texts in the rows.

    double obtainMaxCategoryWidth(bool includeSkippable);
    double obtainMaxValueLabelWidth(bool includeSkippable);
    /// Of both columns with the gap between them.
    int obtainRowContentWidth(int categoryWidth, int valueWidth);

    /// A hidden mark for left-out rows; a new one when all are in use.
    CqSymbol* obtainAvailableDotRow();

    /// The sides to try, the preferred one first.
    std::vector<CqPosition> obtainAvailableDirections(CqPosition direction);
    /// The length that two spans share.
    static int findIntersection(int start1, int length1, int start2, int length2);
    /// The side of the hint that faces the spot.
    CqPosition _flipPosition(CqPosition position);
    /// Puts the tail on the side that faces the spot.
    void setDirection(CqPosition direction);

    /// Picks the first of the directions where the hint fits, else the one that shows
    /// most of it. Adds the tail to the size, and moves the content past it.
    void computeDirectionAndShowAtPoint(int tailHeight, const std::vector<CqPosition>& directions,
                                        CqPoint spot, int cursorHeight, int cursorWidth, int& height,
                                        int& width, int& contentX, CqPosition& direction, CqPoint& point);

    double m_scalingFactor = 1.0;
    CqRect m_viewRect;
    CqHintFrame* m_frame;
    CqSymbol* m_titleSymbol;
    CqLabel* m_title;
    int m_titleSpacing = 0;
    std::vector<CqHintDetailsRow*> m_rows; ///< children, as all parts are
    std::vector<CqSymbol*> m_dotRows;
    CqLabel* m_footer;
    CqPosition m_defaultDirection = CqPosition::BottomRight;
    int m_offset = 0; ///< between the spot and the hint
    bool m_considerCursorSize = true;
    CqPoint m_showAt;
    CqPoint m_scaledShowAt;
    CqHintInfo m_hintInfo;
    bool m_hintInfoChanged = true; ///< since the texts were measured
    CqDoubleSize m_titleSize;
    CqDoubleSize m_footerSize;

private:
    struct Measures;
    struct Placement;

    static const CqFields<CqHint>& fields();

    void setRowCount(std::size_t count);
    void makeRowsOfText();
    void findRows();

    Measures measure(bool includeSkippable);
    int obtainTitleWidth() const;
    int obtainFooterWidth() const;
    bool hideSkippableRows();
    void narrow(Measures& measures, int limit, CqSize largest, int tailHeight);
    void wrapTitle(Measures& measures, CqSize largest);
    CqPosition chooseDirection(const std::vector<CqPosition>& directions, CqPosition fallback,
                               const Placement& placement);

    void placeTitle(CqPoint& at, int width, const Measures& measures);
    void placeRows(CqPoint& at, int width, const Measures& measures);
};
