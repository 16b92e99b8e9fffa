#include "charts/filter/CqControlChart.h"

#include "chart/CqChartLabel.h"
#include "charts/filter/CqControlChartComboBox.h"
#include "charts/filter/CqControlChartComboBoxScrollView.h"
#include "charts/filter/CqControlChartGlobalEventDiagram.h"
#include "charts/filter/CqControlChartRow.h"
#include "foundation/CqGeometry.h"
#include "foundation/CqRounding.h"
#include "foundation/CqText.h"
#include "host/CqControl.h"
#include "render/CqLayoutHelper.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqChartSlider.h"

#include <algorithm>

namespace
{

// Pixels.
constexpr int margin = 5; // around the content
constexpr int comboBoxHeight = 25;
constexpr int sliderHeight = 20;
constexpr int labelGap = 5; // between the labels of a range and the slider

/// In one line where that has room, else as `otherwise` says.
CqSize fitText(CqLabel& label, int room, CqTextOption otherwise)
{
    CqTextProperty property = label.getTextProperty();
    const auto measure = [&](int width) {
        const CqDoubleSize size = cqSharedLayoutHelper().getTextSize(label.getText(), property, width);
        return CqSize(cqCeilToInt(size.width), cqCeilToInt(size.height));
    };
    property.textOption = CqTextOption::SingleLine;
    property.textAlign = CqTextAlign::Center;
    CqSize size = measure(0);
    if (size.width > room) {
        property.textOption = otherwise;
        size = {room, measure(room).height};
    }
    label.setTextProperty(property);
    return size;
}

CqChartLabel* newMessage(const std::string& text, int fontSize, CqColor color)
{
    auto* const label = new CqChartLabel;
    CqTextProperty& property = label->getTextProperty();
    property.font.fontSize = fontSize;
    property.textOption = CqTextOption::SingleLine;
    property.color = color;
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
      m_slider(new CqChartSlider),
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
    addMessages();
    addRangeLabel(m_minLabel, 0);
    addRangeLabel(m_maxLabel, 1);

    m_slider->registerOnPositionUpdatedCallback([this](Thumb, CqRect) { layoutRangeLabels(); });
    m_slider->setType(CqChartSliderType::Range);
    m_slider->setColor(m_sliderLineColor);
    addChild(m_slider);
    updateComboBoxText();
    setTextColor(m_textColor);

    // Texts don't name them: they are told apart by their order.
    parts()
        .fixed(m_comboBox)
        .fixed(m_scrollView)
        .fixed(m_titleLabel)
        .fixed(m_messageLabel)
        .fixed(m_minLabel)
        .fixed(m_maxLabel)
        .fixed(m_slider)
        .derived([this] {
            const std::vector<CqControlChartRow*> rows = obtainRows(m_scrollView);
            return std::vector<CqObject*>(rows.begin(), rows.end());
        })
        .wired([this] {
            for (CqControlChartRow* row : obtainRows(m_scrollView))
                wireRow(*row);
            if (m_dataCount > 0)
                updateComboBoxText(); // the text has brought that of another choice
        });
}

CqControlChart::~CqControlChart()
{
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

void CqControlChart::addRangeLabel(CqChartLabel*& label, int focusIndex)
{
    constexpr int handCursor = 3, defaultCursor = 0;
    label = newMessage({}, 14, CqTextProperty().color);
    label->getTextProperty().textAlign = CqTextAlign::Center;
    label->registerEventResponder(CqEventResponderType::MouseDown, [this, focusIndex](CqEvent event) {
        requestInput(event, focusIndex);
        return false;
    });
    const auto showCursor = [&](CqEventResponderType type, int cursor) {
        label->registerEventResponder(type, [this, cursor](CqEvent event) {
            if (!event.control || !event.containUseCase(getPresentationUseCaseType()))
                return true;
            event.control->notifyCursorChange(cursor);
            return false;
        });
    };
    showCursor(CqEventResponderType::MouseEnter, handCursor);
    showCursor(CqEventResponderType::MouseMove, handCursor);
    showCursor(CqEventResponderType::MouseLeave, defaultCursor);
    addChild(label);
}

// Text.

const CqFields<CqControlChart>& CqControlChart::fields()
{
    static const CqFields<CqControlChart> rows{
        // They are children, and there already when a text is read.
        {"m_rowsInScrollView", [](const CqControlChart& chart) { return obtainRows(chart.m_scrollView); },
         [](CqControlChart&, const auto&) {}},
        {"m_textColor", &CqControlChart::m_textColor, &CqControlChart::setTextColor},
        {"m_sliderLineColor", &CqControlChart::m_sliderLineColor, &CqControlChart::setSliderLineColor},
        {"m_customSliderRange", &CqControlChart::m_customSliderRange, &CqControlChart::setCustomSliderRange},
        {"m_sliderMin", &CqControlChart::m_sliderMin},
        {"m_sliderMax", &CqControlChart::m_sliderMax},
        {"m_min", &CqControlChart::m_min},
        {"m_max", &CqControlChart::m_max},
        {"m_dataFormat", &CqControlChart::m_dataFormat},
    };
    return rows;
}

void CqControlChart::customSerialize()
{
    CqChart::customSerialize();
    // Whoever edits properties chooses among the real styles.
    const bool isForProperties = getSerializeUseCase() == CqJsonObjectUseCase::Properties;
    serializeEnum("m_style", isForProperties ? getStyleForPaint() : m_style);
    fields().serialize(*this, *this);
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
    static const CqFields<CqControlChart> single =
        fields().without({"m_sliderMin", "m_sliderMax", "m_min", "m_max"});
    bool isComplete = CqChart::customDeserialize();
    if (hasDiedInRead())
        return false;
    CqControlChartStyle style = m_style;
    const bool hasStyle = deserializeEnum("m_style", style);
    if (hasStyle)
        setStyle(style);
    isComplete &= single.deserialize(*this, *this);
    isComplete &= readSliderBounds();
    isComplete &= readRange();
    return isComplete && hasStyle;
}

/// Only as a pair in order: one alone may pass the other.
bool CqControlChart::readSliderBounds()
{
    double min = m_sliderMin, max = m_sliderMax;
    const bool hasMin = deserializeDouble("m_sliderMin", min);
    const bool hasMax = deserializeDouble("m_sliderMax", max);
    if ((hasMin || hasMax) && min <= max && std::isfinite(min) && std::isfinite(max)) {
        m_sliderMin = min;
        m_sliderMax = max;
        if (m_customSliderRange)
            applySliderRange();
    }
    return hasMin && hasMax;
}

/// The slider refuses what lies outside.
bool CqControlChart::readRange()
{
    double min = m_min, max = m_max;
    const bool hasMin = deserializeDouble("m_min", min);
    const bool hasMax = deserializeDouble("m_max", max);
    if (hasMin || hasMax) {
        moveThumbs(min, max, false);
        takeOverThumbs();
        reloadRangeLabelText();
    }
    return hasMin && hasMax;
}

// The mouse.

bool CqControlChart::isMouseWelcome(const CqEvent& event)
{
    return m_style != CqControlChartStyle::Range
        || (event.containUseCase(getPresentationUseCaseType()) && m_slider->getMin() != m_slider->getMax());
}

bool CqControlChart::shouldTriggerMouseDown(CqEvent event)
{
    return isMouseWelcome(event) && CqChart::shouldTriggerMouseDown(event);
}

bool CqControlChart::shouldTriggerMouseUp(CqEvent event)
{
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
    switch (m_style) {
    case CqControlChartStyle::Default:
    case CqControlChartStyle::List:
        m_scrollView->setContentWidth(rect.width);
        m_scrollView->setRect(rect);
        return showOnly({m_scrollView});
    case CqControlChartStyle::Range:
        return supportRange() ? layoutRange(rect) : layoutMessages(rect);
    case CqControlChartStyle::Combo:
        m_comboBox->setRect({rect.x, rect.y, rect.width, std::min(rect.height, comboBoxHeight)});
        return rect.height >= m_comboBox->obtainLeastHeight() ? showOnly({m_comboBox}) : showOnly({});
    }
}

/// Of what the styles consist of. The labels of a range follow its slider.
void CqControlChart::showOnly(std::initializer_list<const CqObject*> parts)
{
    for (CqObject* part :
         std::initializer_list<CqObject*>{m_comboBox, m_scrollView, m_slider, m_titleLabel, m_messageLabel})
        part->setVisible(std::ranges::find(parts, part) != parts.end());
    layoutRangeLabels();
}

void CqControlChart::layoutRange(CqRect rect)
{
    int labelHeight = 0;
    for (CqChartLabel* label : {m_minLabel, m_maxLabel}) {
        const CqRect place = label->getRect();
        label->setRect({place.x, rect.y, place.width, place.height});
        labelHeight = std::max(labelHeight, place.height);
    }
    m_slider->setRect({rect.x, rect.y + labelHeight + labelGap, rect.width, sliderHeight});
    if (rect.height - labelHeight >= labelGap + sliderHeight)
        showOnly({m_slider});
    else
        showOnly({});
}

/// The title above the middle, the message below it, as far as there is room for them.
void CqControlChart::layoutMessages(CqRect rect)
{
    CqSize message = fitText(*m_messageLabel, rect.width, CqTextOption::MultiLineWordWrap);
    if (message.height > rect.height)
        message = fitText(*m_messageLabel, rect.width, CqTextOption::SingleLineEllipsis);
    if (message.height > rect.height)
        return showOnly({});
    CqSize title = fitText(*m_titleLabel, rect.width, CqTextOption::SingleLineEllipsis);
    const bool hasTitle = title.height + message.height <= rect.height;
    if (!hasTitle)
        title = {};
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
    for (const CqVirtualScrollView* view : obtainScrollViews())
        for (CqControlChartRow* row : obtainRows(view))
            row->setTextColor(color);
    reloadRangeLabelText();
}

void CqControlChart::setSliderLineColor(CqColor color)
{
    m_sliderLineColor = color;
    m_slider->setColor(color); // repaints
}

void CqControlChart::setCustomSliderRange(bool isCustom)
{
    m_customSliderRange = isCustom;
    applySliderRange();
}

void CqControlChart::setScrollBarColor(CqColor color)
{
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
    const auto* const source = dynamic_cast<const CqControlChart*>(other);
    if (!source)
        return;
    setTextColor(source->m_textColor);
    setStyle(source->m_style);
    if (type == CqChartResetType::All) {
        m_dataFormat.copyFrom(source->m_dataFormat);
        dataFormatUpdated();
    }
}
