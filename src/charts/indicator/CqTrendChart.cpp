/*
 * Lays out and paints a chart that shows a current value, the previous one, their difference and
 * an arrow. A layout pass derives the percentage first, then the texts and colours that depend on
 * it, and then tries fonts and drops parts until the rest has room. The measured sizes travel in a
 * `Sizes` from fitting to placing, and placing leaves the arrow's rectangle for painting to use
 * later. Fitting changes the labels' visibility, font and text, so a pass has to set these afresh
 * before it fits.
 */
#include "charts/indicator/CqTrendChart.h"

#include "chart/CqChartLabel.h"
#include "chart/CqChartValueText.h"
#include "charts/indicator/CqFittingCaption.h"
#include "charts/indicator/CqFittingFont.h"
#include "charts/indicator/CqIndicatorNumber.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqDecimals.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqText.h"
#include "render/CqLayoutHelper.h"
#include "render/CqScopedPainter.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <algorithm>
#include <cmath>

namespace
{

// Pixels.
constexpr int columnGap = 18;
// `fitMainLabel` reserves this gap and `placeParts` spends it, so the two must go on using the
// same constant.
constexpr int rowGap = 9;

/// Where something starts that stands in the middle of `room`.
int centered(double room, double length)
{
    // Rounds up to a whole pixel: a length of 41 in a room of 100 starts at 30, not 29.5. A length
    // greater than the room gives a negative start.
    return cqCeilToInt((room - length) * 0.5);
}

} // namespace

// The callback handed to `m_dataFormat` asks for a new layout, which the plain setters leave to
// their caller. The font name starts as that of a default text property.
CqTrendChart::CqTrendChart()
    : CqTrendChartDataUser(this),
      CqPropertyAccessor(this),
      CqHintDelegate(this),
      CqChartDataAction(this),
      m_mainLabel(new CqChartLabel),
      m_previousLabel(new CqChartLabel),
      m_diffLabel(new CqChartLabel),
      m_fontName(CqTextProperty().font.fontName),
      m_dataFormat(this, [this] { setRequireToVerifyLayout(true); })
{
    setDataUser(this);
    m_title->getTextProperty().color = cqCaptionColor;
    m_title->setGround({}, cqCaptionColor);
    for (CqChartLabel* label : {m_mainLabel, m_previousLabel, m_diffLabel})
        addChild(label);
    parts()
        .fixed(m_mainLabel, "m_mainLabel")
        .fixed(m_previousLabel, "m_previousLabel")
        .fixed(m_diffLabel, "m_diffLabel");
}

// Text.

const CqFields<CqTrendChart>& CqTrendChart::fields()
{
    // Built once, on the first call. `_customResetProperties` leaves some rows out by these names,
    // so a row that is renamed here must be renamed there too.
    static const CqFields<CqTrendChart> rows{
        {"m_mainLabel", &CqTrendChart::m_mainLabel},
        {"m_previousLabel", &CqTrendChart::m_previousLabel},
        {"m_diffLabel", &CqTrendChart::m_diffLabel},
        {"m_percentageChange", &CqTrendChart::m_percentageChange},
        {"m_indicatorRect", &CqTrendChart::m_indicatorRect},
        {"m_fontName", &CqTrendChart::m_fontName},
        {"m_fontSize", &CqTrendChart::m_fontSize},
        {"m_fontColor", &CqTrendChart::m_fontColor},
        {"m_previousFontSize", &CqTrendChart::m_previousFontSize},
        {"m_previousFontColor", &CqTrendChart::m_previousFontColor},
        {"m_previousCaption", &CqTrendChart::m_previousCaption},
        {"m_diffFontSize", &CqTrendChart::m_diffFontSize},
        {"m_dataFormat", &CqTrendChart::m_dataFormat},
        {"m_noChangeColor", &CqTrendChart::m_noChangeColor},
        {"m_increaseColor", &CqTrendChart::m_increaseColor},
        {"m_decreaseColor", &CqTrendChart::m_decreaseColor},
        {"m_diffDisplay", &CqTrendChart::m_diffDisplay},
        {"m_showPreviousValue", &CqTrendChart::m_showPreviousValue},
        {"m_showDifference", &CqTrendChart::m_showDifference},
        {"m_showIndicator", &CqTrendChart::m_showIndicator},
    };
    return rows;
}

void CqTrendChart::customSerialize()
{
    CqChart::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqTrendChart::customSerializeTypeID()
{
    return "CqTrendChart";
}

std::string CqTrendChart::customSerializeVersion()
{
    return "1.0";
}

bool CqTrendChart::customDeserialize()
{
    bool isComplete = CqChart::customDeserialize();
    // `&=` doesn't short-circuit, so the fields here are read even when the base reports an
    // incomplete read. The check for a death during the read has to come before anything else
    // touches the object.
    isComplete &= fields().deserialize(*this, *this);
    if (hasDiedInRead())
        return false;
    setRequireToVerifyLayout(true, true);
    return isComplete;
}

void CqTrendChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    // The cast also gives null for a null `other`, and for a chart of another type nothing is
    // copied.
    const auto* const source = dynamic_cast<const CqTrendChart*>(other);
    if (!source)
        return;
    // What is left after this list is the look: fonts, colours and the show flags. The labels stay
    // with their own chart, and the percentage and the arrow's rectangle are results that layout
    // works out again. The caption and the format belong to the content, so they follow below for
    // a full reset only.
    static const CqFields<CqTrendChart> looks =
        fields().without({"m_mainLabel", "m_previousLabel", "m_diffLabel", "m_percentageChange",
                          "m_indicatorRect", "m_previousCaption", "m_dataFormat"});
    looks.copy(*this, *source);
    if (type == CqChartResetType::All) {
        m_previousCaption = source->m_previousCaption;
        m_dataFormat.copyFrom(source->m_dataFormat);
    }
}

// Data.

void CqTrendChart::customReloadData()
{
    // Layout derives the texts, the percentage and the colours from the values, so new data needs
    // a new layout and not just a repaint.
    setRequireToVerifyLayout(true, true);
}

std::string CqTrendChart::formatValue(double value) const
{
    return cqIsNumber(value) ? m_dataFormat->formatNumber(value) : "--";
}

/// Only a value has one.
std::string CqTrendChart::obtainPreviousCaption() const
{
    return cqIsNumber(m_previousValue) ? m_previousCaption : "";
}

/// None between sums that are equal but for the order of their amounts.
double CqTrendChart::obtainDifference() const
{
    // The percentage, the text of the change and the direction of the arrow all start from this
    // result, so they agree on when there is no change.
    const double difference = m_currentValue - m_previousValue;
    const double trace = std::max(cqSumTrace, cqTraceOf(m_currentValue, m_previousValue));
    return m_dataFormat->readsAsZero(difference, trace) ? 0.0 : difference;
}

/// Needs the percentage of this change.
std::string CqTrendChart::obtainChangeText() const
{
    if (!cqIsNumber(m_currentValue) || !cqIsNumber(m_previousValue))
        return "--";
    const double difference = obtainDifference();
    // Only the plus is added here, and a difference of exactly 0 gets one too. The percentage is
    // left to the branch below, since it has no meaning when the previous value reads as 0.
    if (m_diffDisplay != CqTrendChartDiffDisplay::Percentage)
        return (difference >= 0.0 ? "+" : "") + formatValue(difference);
    if (m_dataFormat->readsAsZero(m_previousValue))
        return "--";
    return (m_percentageChange >= 0.0 ? "+" : "") + cqPercentageText(m_percentageChange, 1, m_dataFormat);
}

CqColor CqTrendChart::chooseByChange(CqColor increase, CqColor decrease, CqColor none) const
{
    // Goes by the percentage, which is 0 when a value is missing or the previous one reads as 0.
    // The text then has the colour for no change, even if it shows a difference.
    return m_percentageChange > 0.0 ? increase : m_percentageChange < 0.0 ? decrease : none;
}

// Layout: two columns that start at the top left.

/// Of the texts, and of the arrow. All zero for what isn't shown.
struct CqTrendChart::Sizes
{
    // `fitMainLabel` fills the sizes anew for each font it tries. `fitPreviousLabel` then replaces
    // `previous`, because it may shorten that text or shrink it further.
    CqDoubleSize main;
    CqDoubleSize previous;
    CqDoubleSize diff;
    CqDoubleSize arrow;
    bool hasOnlyMain = false;

    /// Of arrow and change, with the gap before them.
    int obtainRightWidth() const { return columnGap + cqCeilToInt(std::max(diff.width, arrow.width)); }
};

void CqTrendChart::_customLayout(CqRect rect)
{
    // `fitParts` hides labels that have no room, so visibility is set from the flags again in each
    // pass. Otherwise a label once hidden would stay hidden after the chart has grown.
    m_mainLabel->setVisible(hasSeries());
    m_previousLabel->setVisible(hasSeries() && m_showPreviousValue);
    m_diffLabel->setVisible(hasSeries() && m_showDifference);
    if (!hasSeries())
        return;

    const bool hasBoth = cqIsNumber(m_currentValue) && cqIsNumber(m_previousValue);
    // No number where the previous value reads as 0.
    const double base = m_dataFormat->readsAsZero(m_previousValue) ? 0.0 : std::fabs(m_previousValue);
    // Dividing by the absolute value keeps the sign of the difference: from -50 to -40 the
    // difference is 10 and the change +20 %, not -20 %. With a base of 0 the result is no finite
    // number, and the next line turns it into 0.
    const double change = obtainDifference() * 100.0 / base;
    m_percentageChange = hasBoth && cqIsNumber(change) ? change : 0.0;
    m_mainLabel->setText(formatValue(m_currentValue));
    // Sets the whole caption again, as `fitPreviousLabel` may have shortened it in the pass
    // before. `obtainChangeText` below needs `m_percentageChange` to be up to date.
    m_previousLabel->setText(obtainPreviousCaption() + formatValue(m_previousValue));
    m_diffLabel->setText(obtainChangeText());

    m_previousFontSize = m_diffFontSize;
    styleLabel(*m_mainLabel, m_fontSize, m_fontColor);
    styleLabel(*m_previousLabel, m_previousFontSize, m_previousFontColor);
    styleLabel(*m_diffLabel, m_diffFontSize,
               chooseByChange(m_increaseColor, m_decreaseColor, m_noChangeColor));
    m_mainLabel->setGround({}, cqFigureColor);
    m_previousLabel->setGround({}, cqCaptionColor);
    m_diffLabel->setGround({}, chooseByChange(cqIncreaseColor, cqDecreaseColor, cqNoChangeColor));
    rect = takeRoomOfTitle(rect, cqLeastValueHeight(m_fontName, m_fontSize));
    placeParts(rect, fitParts(rect));
    registerRightClickMenu(this, {});
}

void CqTrendChart::styleLabel(CqLabel& label, int fontSize, CqColor color) const
{
    // Starts from the label's own property, so whatever isn't set here is kept. Setting the size
    // again undoes the shrinking of an earlier pass.
    CqTextProperty property = label.getTextProperty();
    property.textAlign = CqTextAlign::Center;
    property.font.fontName = m_fontName;
    property.font.fontSize = fontSize;
    property.color = color;
    label.setTextProperty(property);
}

/// Where there is no room for all, or the current value would get too small, the change goes first, then the
/// previous value, the arrow and at last the current value.
CqTrendChart::Sizes CqTrendChart::fitParts(CqRect rect)
{
    Sizes sizes;
    bool hasRoom = fitMainLabel(rect, sizes);
    // Fits again from the full font size after a label is hidden, so the current value can grow
    // into the room that this frees.
    const auto leaveOut = [&](CqLabel& label) {
        label.setVisible(false);
        hasRoom = fitMainLabel(rect, sizes);
    };
    if (!hasRoom)
        leaveOut(*m_diffLabel);
    // `fitPreviousLabel` relies on the right column that a successful `fitMainLabel` has measured,
    // so it is only asked when there is room.
    if (!hasRoom || !fitPreviousLabel(rect, sizes))
        leaveOut(*m_previousLabel);
    // Must be set before the next line: it makes `fitMainLabel` test the current value by itself,
    // without the arrow and the gap between the columns. If even that fails, the label is hidden
    // and no part shows.
    sizes.hasOnlyMain = !hasRoom;
    m_mainLabel->setVisible(hasRoom || fitMainLabel(rect, sizes));
    return sizes;
}

/// The arrow grows with the current value, and no other text is larger: it would be taken for that. False when the
/// smallest font is still too large, which is a readable one beside other texts.
bool CqTrendChart::fitMainLabel(CqRect rect, Sizes& sizes)
{
    CqTextProperty property = m_mainLabel->getTextProperty();
    property.font.fontSize = m_fontSize;
    // Captures `property` by reference, so each call measures with the font size that
    // `cqShrinkFont` is trying at that moment.
    const auto fits = [&] {
        sizes.main = m_mainLabel->obtainTextSize(property);
        sizes.previous = measureBeside(*m_previousLabel, property.font.fontSize);
        sizes.diff = measureBeside(*m_diffLabel, property.font.fontSize);
        if (sizes.hasOnlyMain)
            return cqCeilToInt(sizes.main.width) <= rect.width
                && cqCeilToInt(sizes.main.height) <= rect.height;
        if (m_showIndicator) {
            // A current value 48 pixels high gets an arrow 36 wide and 21 high.
            sizes.arrow.width = sizes.main.height * 3 * 0.25;
            sizes.arrow.height = sizes.arrow.width * 21 / 36;
        }
        // The higher column counts. With 48 for the current value, 24 each for the other texts and
        // 21 for the arrow, the columns are 72 and 45, so the rectangle must be higher than 81.
        // The width of the previous value isn't tested here, because `fitPreviousLabel` can still
        // shorten its caption.
        const double height =
            std::max(sizes.main.height + sizes.previous.height, sizes.arrow.height + sizes.diff.height);
        return cqCeilToInt(sizes.main.width) + sizes.obtainRightWidth() <= rect.width
            && height + rowGap < rect.height;
    };
    const bool isBesideTexts = m_previousLabel->getVisible() || m_diffLabel->getVisible();
    cqShrinkFont(property.font, rect.height, fits, isBesideTexts ? cqReadableFontSize : cqSmallestFontSize);
    m_mainLabel->setTextProperty(property);
    for (CqChartLabel* label : {m_previousLabel, m_diffLabel})
        label->setTextProperty(obtainPropertyBeside(*label, property.font.fontSize));
    // Measures once more, so that `sizes` belongs to the font finally chosen and not to an earlier
    // trial.
    return fits();
}

/// Of a text beside the current value. Only the host makes it the larger one.
CqTextProperty CqTrendChart::obtainPropertyBeside(const CqLabel& label, int mainFontSize) const
{
    CqTextProperty property = label.getTextProperty();
    // With a full size of 36 and 18 for the change, a current value shrunk to 20 leaves this at
    // 18, and one shrunk to 14 brings it down to 14. At full size there is no cap.
    property.font.fontSize =
        mainFontSize < m_fontSize ? std::min(m_diffFontSize, mainFontSize) : m_diffFontSize;
    return property;
}

CqDoubleSize CqTrendChart::measureBeside(CqLabel& label, int mainFontSize) const
{
    return label.getVisible() ? label.obtainTextSize(obtainPropertyBeside(label, mainFontSize))
                              : CqDoubleSize();
}

/// Shortens its caption, and then shrinks it. False when the value alone has no room.
bool CqTrendChart::fitPreviousLabel(CqRect rect, Sizes& sizes)
{
    if (!m_previousLabel->getVisible())
        return true;
    // With neither change nor arrow there is no right column to keep clear, so the text may take
    // the whole width.
    const bool isAlone = !m_diffLabel->getVisible() && !m_showIndicator;
    const int room = isAlone ? rect.width : rect.width - sizes.obtainRightWidth();
    const std::string value = formatValue(m_previousValue);
    CqTextProperty property = m_previousLabel->getTextProperty();
    // Tests the value without its caption: the font shrinks only for the number, and the caption
    // gets what room is left.
    const auto fits = [&] { return cqSharedLayoutHelper().getTextSize(value, property).width <= room; };
    cqShrinkFont(property.font, rect.height, fits, cqReadableFontSize);
    m_previousLabel->setTextProperty(property);
    m_previousLabel->setText(cqFitCaption(obtainPreviousCaption(), value, property, room));
    sizes.previous = m_previousLabel->obtainTextSize();
    return !m_previousLabel->getText().empty();
}

/// With all parts, the arrow stands level with the current value and the change level with
/// the previous one. Else the lower column is centred beside the other one.
void CqTrendChart::placeParts(CqRect rect, const Sizes& sizes)
{
    const auto place = [](CqLabel& label, int x, int y, CqDoubleSize size) {
        label.setRect({x, y, cqCeilToInt(size.width), cqCeilToInt(size.height)});
    };
    // The empty rectangle keeps `paint` from drawing an arrow left over from an earlier layout.
    if (sizes.hasOnlyMain) {
        place(*m_mainLabel, rect.x, rect.y, sizes.main);
        m_indicatorRect = {};
        return;
    }
    const bool hasPrevious = m_previousLabel->getVisible(), hasDiff = m_diffLabel->getVisible();
    const bool hasAll = hasPrevious && hasDiff && m_showIndicator;
    const int mainHeight = cqCeilToInt(sizes.main.height);
    const int arrowHeight = cqCeilToInt(sizes.arrow.height);
    const double leftWidth = std::max(sizes.previous.width, sizes.main.width);
    const double leftHeight = sizes.main.height + (hasPrevious ? sizes.previous.height + rowGap : 0.0);
    const double rightWidth = std::max(sizes.diff.width, sizes.arrow.width);
    // A gap counts only between two parts that both show. Hidden labels have a size of zero and so
    // add nothing to either column.
    const double rightHeight = arrowHeight + sizes.diff.height + (m_showIndicator && hasDiff ? rowGap : 0);
    const bool isLeftHigher = leftHeight >= rightHeight;
    const int right = rect.x + cqCeilToInt(leftWidth) + columnGap;
    // Without the previous value, a current value of 48 stands beside an arrow of 21, a gap of 9
    // and a change of 24, which makes 54. The left column is the lower one and starts 3 further
    // down, while the arrow starts at the top and the change at 30.
    const int mainY = hasAll || isLeftHigher ? rect.y : rect.y + centered(rightHeight, leftHeight);
    const int previousY = mainY + mainHeight + rowGap;
    place(*m_mainLabel, rect.x + centered(leftWidth, sizes.main.width), mainY, sizes.main);
    place(*m_previousLabel, rect.x + centered(leftWidth, sizes.previous.width), previousY, sizes.previous);

    int arrowY = rect.y;
    // With all parts, or without the change, the arrow is centred on the current value: 21 beside
    // 48 starts 14 below its top.
    if (hasAll || !hasDiff)
        arrowY = mainY + centered(mainHeight, sizes.arrow.height);
    else if (isLeftHigher)
        arrowY += centered(leftHeight, rightHeight);
    m_indicatorRect = {right + centered(rightWidth, sizes.arrow.width), arrowY,
                       cqCeilToInt(sizes.arrow.width), arrowHeight};

    // Without an arrow, the change takes its place level with the current value.
    const int diffY = hasAll ? previousY
        : m_showIndicator    ? arrowY + rowGap + arrowHeight
                             : mainY + centered(mainHeight, sizes.diff.height);
    place(*m_diffLabel, right + centered(rightWidth, sizes.diff.width), diffY, sizes.diff);
}

// Painting.

/// The arrow lies under the children, so that it never covers the toolbox.
void CqTrendChart::paint(CqPaintConfig* config, CqRect dirty)
{
    CqScopedPainter painter(config, this);
    paintBackground(*painter);
    if (hasSeries() && m_showIndicator && !cqIsEmptyRect(m_indicatorRect)) {
        // Keeps the colour and the line cap set for the arrow from reaching the children, which
        // are painted next.
        painter->saveState();
        paintIndicator(*painter);
        painter->restoreState();
    }
    paintChildren(config, dirty);
}

void CqTrendChart::paintIndicator(CqPainter& painter) const
{
    const auto [x, y, width, height] = m_indicatorRect;
    const bool hasBoth = cqIsNumber(m_currentValue) && cqIsNumber(m_previousValue);
    // Goes by the difference and not by the percentage, so the arrow still points up or down where
    // the previous value reads as 0. A missing value gives the dash.
    const double difference = hasBoth ? obtainDifference() : 0.0;
    if (difference == 0.0) {
        // A dash that is broken in the middle.
        const double middle = y + height / 2 + 0.5;
        painter.setColor(m_increaseColor);
        painter.setLineCap(CqLineCapStyle::Square);
        // At a width of 36 the strokes run from 0 to 14.4 and from 21.6 to 36, and the square caps
        // lengthen each end a little.
        painter.addLinePath(x, middle, x + 0.4 * width, middle);
        painter.addLinePath(x + 0.6 * width, middle, x + width, middle);
        painter.stroke();
        return;
    }
    const bool isRise = difference > 0.0;
    // The flat side lies at the bottom for a rise and at the top for a fall, with the tip on the
    // opposite edge.
    const int base = isRise ? y + height : y;
    painter.setColor(isRise ? m_increaseColor : m_decreaseColor);
    painter.setStartPoint(x, base);
    painter.addLinePath(x + width / 2 + 0.5, isRise ? y : y + height);
    painter.addLinePath(x + width, base);
    painter.fill();
}
