/*
 * Builds the list, combo box, range and message labels of a filter in the constructor, and
 * afterwards only shows those that the current style calls for. Each layout finds the least height
 * of the style, lets the title give way to it and ends in `showOnly`, which hides whatever isn't
 * named. Settings are kept in members and also passed on to the parts that exist, as the list of
 * the combo box may be made anew later. Texts are written and read in one order: base, style, own
 * fields, pop-up colours, range, data format.
 */
#include "charts/filter/CqControlChart.h"

#include "chart/CqChartLabel.h"
#include "charts/filter/CqControlChartComboBox.h"
#include "charts/filter/CqControlChartComboBoxScrollView.h"
#include "charts/filter/CqControlChartGlobalEventDiagram.h"
#include "charts/filter/CqControlChartRange.h"
#include "charts/filter/CqControlChartRow.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "foundation/CqText.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int margin = 5; // around the content
constexpr int comboBoxHeight = 25;

/// In one line where that has room, else as `otherwise` says.
CqSize fitText(CqLabel& label, int room, CqTextOption otherwise)
{
    CqTextProperty property = label.getTextProperty();
    // Takes `property` by reference, so each call measures with the text option that is set at
    // that moment. Sizes are rounded up, as a label narrower than its text by a fraction of a
    // pixel would no longer hold it.
    const auto measure = [&](int width) {
        const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(label.getText(), property, width);
        return CqSize(cqCeilToInt(size.width), cqCeilToInt(size.height));
    };
    property.textOption = CqTextOption::SingleLine;
    property.textAlign = CqTextAlign::Center;
    CqSize size = measure(0);
    if (size.width > room) {
        property.textOption = otherwise;
        // The width is the whole room, not that of the text: the label needs it to wrap or
        // shorten. A text of 130 pixels in a room of 100 gets a width of 100 and the height
        // measured for that.
        size = {room, measure(room).height};
    }
    label.setTextProperty(property);
    return size;
}

CqChartLabel* newMessage(const std::string& text, int fontSize, CqColor color)
{
    // Belongs to nobody yet: the caller has to add it as a child.
    auto* const label = new CqChartLabel;
    CqTextProperty& property = label->getTextProperty();
    property.font.fontSize = fontSize;
    property.textOption = CqTextOption::SingleLine;
    property.color = color;
    label->setGround({}, color);
    label->setText(text);
    return label;
}

} // namespace

CqControlChart::CqControlChart()
    : CqControlChartDataUser(this),
      CqPropertyAccessor(this),
      CqChartDataAction(static_cast<CqObject*>(this)),
      CqHintDelegate(this),
      m_popUpDiagram(std::make_unique<CqControlChartGlobalEventDiagram>()),
      m_comboBox(new CqControlChartComboBox),
      m_scrollView(new CqVirtualScrollView),
      m_dataFormat(this, [this] { dataFormatUpdated(); })
{
    setDataUser(this);
    addWord(m_allText, "All");
    addWord(m_multipleText, "Multiple");
    addWord(m_titleText, "Control");
    addWord(m_messageText, "Range Style supports Number and Date Time only");
    setPadding({margin, margin, margin, margin});

    m_comboBox->registerEventResponder(CqEventResponderType::MouseDown,
                                       [this](CqEvent event) { return comboBoxClick(event); });
    addChild(m_comboBox);
    m_popUpDiagram->registerEventResponder(CqEventResponderType::MouseDown,
                                           [this](CqEvent event) { return popUpDiagramClick(event); });

    m_scrollView->setAlign(CqAlign::Client);
    m_scrollView->setDelegate(this);
    m_scrollView->setAutoJumpOut(true); // at its end, the wheel is the page's again
    addChild(m_scrollView);
    // Comes after the words, because the labels are made with `m_titleText` and `m_messageText`.
    addMessages();
    // Texts don't name them: they are told apart by their order.
    parts().fixed(m_comboBox).fixed(m_scrollView).fixed(m_titleLabel).fixed(m_messageLabel);
    m_range = std::make_unique<CqControlChartRange>(*this, parts());
    updateComboBoxText();
    // Sets the default again for what the setter does besides: it colours the box and the rows and
    // reloads the labels of the range. That takes `m_range`, so it can't stand further up.
    setTextColor(m_textColor);

    parts()
        .derived([this] {
            // Asked for anew each time, since the rows come and go with the data. A vector of rows
            // doesn't convert to one of objects, hence the copy.
            const std::vector<CqControlChartRow*> rows = obtainRows(m_scrollView);
            return std::vector<CqObject*>(rows.begin(), rows.end());
        })
        .wired([this] {
            for (CqControlChartRow* row : obtainRows(m_scrollView))
                wireRow(*row);
            if (m_isPrepared)
                updateComboBoxText(); // the text has brought that of another choice
        });
}

CqControlChart::~CqControlChart()
{
    // An open list is a child of the page, so it has to be closed before it is deleted. If it has
    // died with a page, the pointer is null and the deletion does nothing.
    closePopUp(nullptr);
    delete m_popUpScrollView.get();
}

void CqControlChart::addMessages()
{
    m_titleLabel = newMessage(m_titleText, 18, {149, 149, 149, 1.0});
    m_titleLabel->getTextProperty().font.isBold = true;
    addChild(m_titleLabel);
    m_messageLabel = newMessage(m_messageText, 14, {102, 102, 102, 1.0});
    addChild(m_messageLabel);
}

// Text.

const CqFields<CqControlChart>& CqControlChart::fields()
{
    static const CqFields<CqControlChart> rows{
        // They are children, and there already when a text is read.
        {"m_rowsInScrollView", [](const CqControlChart& chart) { return obtainRows(chart.m_scrollView); },
         [](CqControlChart&, const auto&) {}},
        {"m_textColor", &CqControlChart::m_textColor, &CqControlChart::setTextColor},
    };
    return rows;
}

const CqFields<CqControlChart>& CqControlChart::formatFields()
{
    // A table apart from `fields()`, so that the format comes after the pop-up colours and the
    // range in both directions.
    static const CqFields<CqControlChart> rows{
        {"m_dataFormat", &CqControlChart::m_dataFormat},
    };
    return rows;
}

void CqControlChart::customSerialize()
{
    CqChart::customSerialize();
    // Whoever edits properties chooses among the real styles.
    const bool isForProperties = getSerializeUseCase() == CqJsonObjectUseCase::Properties;
    // In other texts `Default` stays `Default`. If `List` were written there, a chart whose style
    // was never chosen would come back with a chosen one.
    serializeEnum("m_style", isForProperties ? getStyleForPaint() : m_style);
    fields().serialize(*this, *this);
    serializePopUpColors();
    m_range->serialize(*this);
    formatFields().serialize(*this, *this);
}

std::string CqControlChart::customSerializeTypeID()
{
    return "CqControlChart";
}

std::string CqControlChart::customSerializeVersion()
{
    return "1.1";
}

bool CqControlChart::customDeserialize()
{
    bool isComplete = CqChart::customDeserialize();
    // Once this is true, no member may be touched any more, so reading ends at once. It is asked
    // again after `fields()`.
    if (hasDiedInRead())
        return false;
    // Starts from the present style, and the setter runs only if the text has one. A text without
    // a style leaves it alone but counts as incomplete.
    CqControlChartStyle style = m_style;
    const bool hasStyle = deserializeEnum("m_style", style);
    if (hasStyle)
        setStyle(style);
    // `&=` calls its right side in any case, unlike `&&`: a gap in one section doesn't keep the
    // next ones from being read.
    isComplete &= fields().deserialize(*this, *this);
    if (hasDiedInRead())
        return false;
    deserializePopUpColors();
    isComplete &= m_range->deserialize(*this);
    isComplete &= formatFields().deserialize(*this, *this);
    return isComplete && hasStyle;
}

// The mouse.

bool CqControlChart::isMouseWelcome(const CqEvent& event)
{
    // The styles other than the range pass here without a condition. A range needs both: a control
    // with the presentation use case, and something to choose.
    return m_style != CqControlChartStyle::Range
        || (event.containUseCase(getPresentationUseCaseType()) && !m_range->isEmpty());
}

bool CqControlChart::shouldTriggerMouseDown(CqEvent event)
{
    return isMouseWelcome(event) && CqChart::shouldTriggerMouseDown(event);
}

bool CqControlChart::shouldTriggerMouseUp(CqEvent event)
{
    // Up and leave depend on this condition alone, while down, enter and dragging also ask the
    // base class.
    return isMouseWelcome(event);
}

bool CqControlChart::shouldTriggerMouseEnter(CqEvent event)
{
    return isMouseWelcome(event) && CqChart::shouldTriggerMouseEnter(event);
}

bool CqControlChart::shouldTriggerMouseLeave(CqEvent event)
{
    return isMouseWelcome(event);
}

bool CqControlChart::shouldTriggerMouseDragging(CqEvent event)
{
    return isMouseWelcome(event) && CqChart::shouldTriggerMouseDragging(event);
}

// Layout.

void CqControlChart::_customLayout(CqRect rect)
{
    const int least = obtainLeastHeight();
    // Only a range widens into the gap first. If that is enough, `takeRoomOfTitle` finds a
    // rectangle that is high enough already.
    if (m_style == CqControlChartStyle::Range && supportRange() && rect.height < least)
        rect = takeGapOfTitle(rect, least);
    rect = takeRoomOfTitle(rect, least); // what there is to choose comes first
    switch (m_style) {
    case CqControlChartStyle::Default:
    case CqControlChartStyle::List:
        m_scrollView->setContentWidth(rect.width);
        m_scrollView->setRect(rect);
        // The list shows at any height, as it can scroll. Range and box are hidden when less than
        // their least height is left even after the title has given way.
        return showOnly({m_scrollView});
    case CqControlChartStyle::Range:
        if (!supportRange())
            return m_isPrepared ? layoutMessages(rect) : showOnly({});
        m_range->place(rect);
        return rect.height >= least ? showOnly({m_range->getSlider()}) : showOnly({});
    case CqControlChartStyle::Combo:
        // A rectangle 40 high gives a box of 25 at its top; one of 18 gives a box of 18, if that
        // is still enough for the box.
        m_comboBox->setRect({rect.x, rect.y, rect.width, std::min(rect.height, comboBoxHeight)});
        return rect.height >= least ? showOnly({m_comboBox}) : showOnly({});
    }
}

/// The gap between title and range gives way first, as far as that is enough.
CqRect CqControlChart::takeGapOfTitle(CqRect rect, int least)
{
    const CqRect content = getContentRect();
    const CqRect title = m_title->getRect();
    const bool isBelow = m_titlePosition == CqPosition::Bottom;
    const int top = isBelow ? content.y : cqMaxY(title);
    const int bottom = isBelow ? title.y : cqMaxY(content);
    // Without a title there is no gap to take. Where even the whole space beside the title is too
    // low, the rectangle stays as it is, and the title itself has to give way.
    if (cqIsEmptyRect(title) || bottom - top < least)
        return rect;
    // Grows towards the title only as far as needed. With content from 0 to 100, a title down to
    // 30, a rectangle from 50 to 100 and a least height of 55, the result runs from 45 to 100.
    return {rect.x, isBelow ? top : bottom - least, rect.width, least};
}

/// For one line of what the style shows; 0: it has nothing to show yet.
int CqControlChart::obtainLeastHeight()
{
    switch (m_style) {
    case CqControlChartStyle::Default:
    case CqControlChartStyle::List:
        // With 0 for an empty list, the title keeps its room until there are rows.
        return m_scrollView->getContentHeight() > 0 ? CqControlChartRow::height : 0;
    case CqControlChartStyle::Range:
        if (supportRange())
            return m_range->obtainHeight();
        return m_isPrepared ? cqCeilToInt(cqLineHeight(m_messageLabel->getTextProperty())) : 0;
    case CqControlChartStyle::Combo:
        return m_comboBox->obtainLeastHeight();
    }
    return 0;
}

/// Of what the styles consist of. The labels of a range follow its slider.
void CqControlChart::showOnly(std::initializer_list<const CqObject*> parts)
{
    // Each part is set on every call, so nothing of a former style stays visible; an empty list
    // hides them all. The labels of the range are laid out afterwards, when the visibility of the
    // slider is settled.
    for (CqObject* part : std::initializer_list<CqObject*>{m_comboBox, m_scrollView, m_range->getSlider(),
                                                           m_titleLabel, m_messageLabel})
        part->setVisible(std::ranges::find(parts, part) != parts.end());
    m_range->layoutLabels();
}

/// The title above the middle, the message below it, as far as there is room for them.
void CqControlChart::layoutMessages(CqRect rect)
{
    // Tries to wrap first, then one shortened line, and gives up if even that is too high. The
    // title is fitted only into what the message leaves.
    CqSize message = fitText(*m_messageLabel, rect.width, CqTextOption::MultiLineWordWrap);
    if (message.height > rect.height)
        message = fitText(*m_messageLabel, rect.width, CqTextOption::SingleLineEllipsis);
    if (message.height > rect.height)
        return showOnly({});
    CqSize title = fitText(*m_titleLabel, rect.width, CqTextOption::SingleLineEllipsis);
    const bool hasTitle = title.height + message.height <= rect.height;
    // The empty size matters below: it keeps a title that doesn't show from pushing the message
    // down.
    if (!hasTitle)
        title = {};
    // The bounds keep both labels inside the rectangle, and are in order because the two heights
    // together fit into it. From 0 to 60, with a title of 10 and a message of 45, the bounds are
    // 10 and 15, so 30 becomes 15: the title takes 5 to 15, the message 15 to 60.
    const int middle =
        std::clamp((rect.height + rect.y) / 2, rect.y + title.height, cqMaxY(rect) - message.height);
    const auto place = [rect](CqLabel& label, int y, CqSize size) {
        const int x = std::max((rect.width - size.width + rect.x) / 2, rect.x);
        label.setRect({x, y, size.width, size.height});
    };
    place(*m_titleLabel, middle - title.height, title);
    place(*m_messageLabel, middle, message);
    if (hasTitle)
        showOnly({m_titleLabel, m_messageLabel});
    else
        showOnly({m_messageLabel});
}

// Settings.

void CqControlChart::resetGuessStatus()
{
    setStyle(CqControlChartStyle::Default);
}

void CqControlChart::setStyle(CqControlChartStyle style)
{
    m_style = style;
    // Another style has other parts to show, and only a layout switches their visibility.
    setRequireToVerifyLayout(true);
}

CqControlChartStyle CqControlChart::getStyleForPaint() const
{
    return m_style == CqControlChartStyle::Default ? CqControlChartStyle::List : m_style;
}

void CqControlChart::setTextColor(CqColor color)
{
    m_textColor = color;
    m_comboBox->setTextColor(color);
    // The view is passed along because the colouring of a row depends on the list in which it
    // stands.
    for (const CqVirtualScrollView* view : obtainScrollViews())
        for (CqControlChartRow* row : obtainRows(view))
            colorRow(*row, view);
    m_range->reloadLabels();
}

CqColor CqControlChart::getSliderLineColor() const
{
    return m_range->getLineColor();
}

void CqControlChart::setSliderLineColor(CqColor color)
{
    m_range->setLineColor(color);
}

bool CqControlChart::getCustomSliderRange() const
{
    return m_range->getHasOwnEnds();
}

void CqControlChart::setCustomSliderRange(bool isCustom)
{
    m_range->setHasOwnEnds(isCustom);
}

void CqControlChart::setScrollBarColor(CqColor color)
{
    // Remembered besides being applied, so that a list made later for the combo box can get it
    // too. While it is unset, no colour has been asked for.
    m_popUpColors.scrollBar = color;
    for (CqVirtualScrollView* view : obtainScrollViews())
        view->setScrollBarColor(color);
}

void CqControlChart::setScrollBarSliderColor(CqColor color)
{
    m_popUpColors.scrollBarSlider = color;
    for (CqVirtualScrollView* view : obtainScrollViews())
        view->setScrollBarSliderColor(color);
}

void CqControlChart::setDataFormat(CqChartDataFormat* format)
{
    if (m_dataFormat.set(format))
        dataFormatUpdated();
}

void CqControlChart::_customResetProperties(CqChartResetType type, CqChart* other)
{
    // Null without another chart or with one of another kind: nothing is taken over then.
    const auto* const source = dynamic_cast<const CqControlChart*>(other);
    if (!source)
        return;
    // Goes through the setters, so that rows, labels and layout follow. The choice, the range and
    // the pop-up colours aren't copied here.
    setTextColor(source->m_textColor);
    setStyle(source->m_style);
    if (type == CqChartResetType::All) {
        m_dataFormat.copyFrom(source->m_dataFormat);
        dataFormatUpdated();
    }
}
