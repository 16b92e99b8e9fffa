/*
 * Builds one list entry from a check box that spans the whole row and a caption beside the box's
 * square. Index and checked state live in the check box, and the row passes the calls for them on.
 * A new caption asks for a new layout, and the layout decides whether the text is cut off and the
 * tooltip may show. Presses, releases and drags are taken only when the event carries the
 * presentation use case, and the box's highlight follows the same condition while the pointer is
 * over the row.
 */
#include "charts/filter/CqControlChartRow.h"

#include "chart/CqChartDataPath.h"
#include "chart/CqChartLabel.h"
#include "foundation/CqHintInfo.h"
#include "render/CqPaintConfig.h"
#include "render/CqScopedPainter.h"
#include "scene/CqOwnResponder.h"
#include "scene/CqParts.h"
#include "serialization/CqFields.h"
#include "widgets/CqLineInView.h"

namespace
{

constexpr int margin = 5;         // pixels around the content
constexpr int captionMargin = 10; // pixels between the square and the caption

} // namespace

CqControlChartRow::CqControlChartRow()
    : CqHintDelegate(this),
      CqChartDataAction(static_cast<CqObject*>(this)),
      m_checkBox(new CqCheckBox),
      m_captionLabel(new CqChartLabel)
{
    setPadding({margin, margin, margin, margin});
    setColor({0, 0, 0, 0.0});
    setHighlightColor({0, 162, 232, 0.3});

    // The box later gets the full bounds of the row, so equal padding keeps its content in line
    // with the row's own.
    m_checkBox->setPadding(getPadding());
    addChild(m_checkBox);
    m_captionLabel->getTextProperty().textOption = CqTextOption::SingleLineEllipsis;
    m_captionLabel->setGround({}, CqTextProperty().color);
    cqRegisterOwnResponder(*m_captionLabel, CqEventResponderType::MouseMove, [this](CqEvent event) {
        showCaptionHint(event);
        return false;
    });
    // The list around hears of a leave, too, and hides its bars.
    cqRegisterOwnResponder(*m_captionLabel, CqEventResponderType::MouseLeave, [this](CqEvent) {
        hideHint();
        return true;
    });
    addChild(m_captionLabel);
    parts().fixed(m_checkBox).fixed(m_captionLabel);
    // Off until customLayout() has measured the caption against its place.
    setShowOwnHint(false);
}

// Text.

const CqFields<CqControlChartRow>& CqControlChartRow::fields()
{
    static const CqFields<CqControlChartRow> rows{
        {"m_presentationUseCaseType", &CqControlChartRow::m_presentationUseCaseType},
        {"m_readOnlyUseCaseType", &CqControlChartRow::m_readOnlyUseCaseType},
    };
    return rows;
}

void CqControlChartRow::customSerialize()
{
    CqChartSelectableObject::customSerialize();
    fields().serialize(*this, *this);
}

std::string CqControlChartRow::customSerializeTypeID()
{
    return "CqControlChartRow";
}

bool CqControlChartRow::customDeserialize()
{
    const bool isComplete = CqChartSelectableObject::customDeserialize();
    // The fields are read first: with isComplete on the left, an incomplete base would skip them.
    return fields().deserialize(*this, *this) && isComplete;
}

// The entry.

std::int64_t CqControlChartRow::getIndex() const
{
    // Kept in the box alone, so a callback that is handed only the box can still tell which entry
    // it stands for.
    return m_checkBox->getIndex();
}

void CqControlChartRow::setIndex(const std::int64_t& index)
{
    m_checkBox->setIndex(index);
}

void CqControlChartRow::setCaption(const std::string& text)
{
    m_captionLabel->setText(text);
    // The new text may be cut off where the old one was not, or the reverse, and customLayout()
    // decides that.
    setRequireToVerifyLayout(true);
}

void CqControlChartRow::setTextColor(const CqColor& color)
{
    // Changes a copy and sets it back whole, so the other text properties, such as the ellipsis,
    // stay.
    CqTextProperty property = m_captionLabel->getTextProperty();
    property.color = color;
    m_captionLabel->setTextProperty(property);
}

void CqControlChartRow::adaptTextColor()
{
    // Takes the colour the caption has at this moment, so it must run after setTextColor().
    m_captionLabel->setGround({}, m_captionLabel->getTextProperty().color);
}

bool CqControlChartRow::getChecked() const
{
    return m_checkBox->getChecked();
}

void CqControlChartRow::setChecked(const bool& checked)
{
    m_checkBox->setChecked(checked);
}

void CqControlChartRow::setCheckStatusChangeCallback(CqCheckBox::CheckStatusChangeCallback callback)
{
    m_checkBox->setCheckStatusChangeCallback(std::move(callback));
}

void CqControlChartRow::setupLeftClickAction(CqChartDataUser* user, CqCheckBox::DataPathCreator creator)
{
    m_checkBox->setupLeftClickAction(user, std::move(creator));
}

// Looks.

void CqControlChartRow::customLayout()
{
    // The whole row rather than the square, since the box takes the clicks for the caption's area
    // as well.
    m_checkBox->setRect(getBoundingRect());
    const CqRect content = getContentRect();
    // The square is as wide as the content is high. In a row 25 high with 5 of padding the content
    // is 15 high, and the caption starts at 5 + 15 + 10 = 30.
    const int left = content.x + content.height + captionMargin;
    m_captionLabel->setRect({left, content.y, content.width - left, content.height});

    // Compares the full text with the room left for it, so a caption that fits gets no tooltip.
    setShowOwnHint(m_captionLabel->obtainTextSize().width > m_captionLabel->getContentRect().width);
}

void CqControlChartRow::paint(CqPaintConfig* config, CqRect dirty)
{
    // When painting for anything but the window, a row whose caption is not in view is left out
    // whole, ground and border included.
    if (!config->isForWindow() && !cqIsLineInView(*m_captionLabel))
        return;
    CqScopedPainter painter(config, this);
    const CqDoubleRect bounds = getBoundingRect();
    // The constructor sets a colour with alpha 0, for which there is nothing to fill.
    if (const CqColor color = obtainPaintColor(*config); color.A > 0.0) {
        painter->setColor(color);
        painter->addRectanglePath(bounds);
        painter->fill();
    }
    if (obtainPaintBorder(*config)) {
        painter->setColor(getBorderColor());
        painter->addRectanglePath(bounds);
        painter->stroke();
    }
    paintChildren(config, dirty);
}

void CqControlChartRow::showCaptionHint(CqEvent event)
{
    CqHintInfo info(true);
    info.defaultDirection = CqPosition::BottomRight;
    info.addRow(m_captionLabel->getText(), "");
    // Last: it paints, and the host may delete the row in that.
    showHint(m_captionLabel->translatePointToParent(event.getMousePoint(), this), &event, &info);
}

// The mouse.

bool CqControlChartRow::shouldTriggerMouseDown(CqEvent event)
{
    // Without the use case the base class is not even asked, and the row leaves the press alone.
    return event.containUseCase(m_presentationUseCaseType)
        && CqChartSelectableObject::shouldTriggerMouseDown(event);
}

bool CqControlChartRow::shouldTriggerMouseDoubleClick(CqEvent event)
{
    return event.containUseCase(m_presentationUseCaseType)
        && CqChartSelectableObject::shouldTriggerMouseDoubleClick(event);
}

bool CqControlChartRow::shouldTriggerMouseUp(CqEvent event)
{
    // Asks no base class, unlike the three others: the use case alone decides.
    return event.containUseCase(m_presentationUseCaseType);
}

bool CqControlChartRow::shouldTriggerMouseDragging(CqEvent event)
{
    return event.containUseCase(m_presentationUseCaseType)
        && CqChartSelectableObject::shouldTriggerMouseDragging(event);
}

/// The check box shows whether a click would do something.
bool CqControlChartRow::pointerCame(CqEvent event)
{
    m_checkBox->setHighlightable(event.containUseCase(m_presentationUseCaseType));
    return CqChartSelectableObject::pointerCame(event);
}

// Else the text of a page would tell where the pointer has been.

bool CqControlChartRow::customMouseLeave(CqEvent event, bool& route)
{
    m_checkBox->setHighlightable(true);
    return CqChartSelectableObject::customMouseLeave(event, route);
}

void CqControlChartRow::pointerLost()
{
    // The same reset as on a leave: a box that was made unhighlightable by one event must not stay
    // so once the pointer is gone.
    m_checkBox->setHighlightable(true);
    CqChartSelectableObject::pointerLost();
}
