#pragma once

#include "foundation/CqDrawTextResult.h"
#include "foundation/CqTextProperty.h"
#include "scene/CqObject.h"

#include <optional>

class CqPainter;

/// A text, with a background and a border where they are wanted.
///
/// The text fills the content rectangle. A label takes the size of its text when
/// its owner calls `autoResize`, never by itself. It paints no children.
class CQ_API CqLabel : public CqObject
{
public:
    CqLabel();
    /// Copies have the settings, and lay out their text themselves.
    CqLabel(const CqLabel& other);
    CqLabel& operator=(const CqLabel& other);
    ~CqLabel() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    /// To the text and the padding; to nothing while the label is hidden or empty.
    void autoResize() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    // A text may run out of the label. Both answer for all that is painted, as of the last
    // layout.

    CqRect customDirtyRect() override;
    bool inRect(CqRect rect) override;

protected:
    /// What the label shows.
    virtual std::string obtainText() { return m_text; }

public:
    virtual void setText(const std::string& text);
    virtual void setTextProperty(CqTextProperty property);
    /// A font with a rotation turns the text about its top left corner. True leaves
    /// that corner in the corner of the content rectangle, also where the text then
    /// leaves the label; false moves it so that the turned text stays inside.
    virtual void setRotateByTopLeft(bool rotateByTopLeft);
    /// Background and border get round ends, like a pill.
    virtual void setDrawRoundRect(bool drawRoundRect);

    /// Has the text painted darker or lighter where it could hardly be read on what it lies on. Whoever places the
    /// label calls this at each layout: `ground` is the colour of the slice, bar or tile behind it, transparent
    /// where there is none but the backgrounds of its parents. A text that has another colour than `defaultColor`
    /// keeps it, since the host has chosen it. Without this call, each text keeps its colour.
    void setGround(CqColor ground, CqColor defaultColor);
    /// For a text in the colour of the bar or line that it is about: then a grey one is changed as soon as others.
    void setHasColorOfSeries(bool hasColorOfSeries);
    /// What `setGround` was told; without it, the text's colour.
    CqColor getDefaultColor() const { return m_ground ? m_ground->defaultTextColor : m_textProperty.color; }

    /// What `getText` takes, without the padding. Lines that wrap count as whole ones.
    CqDoubleSize obtainTextSize() const { return obtainTextSize(m_textProperty); }
    /// The same in other looks, such as a smaller font.
    CqDoubleSize obtainTextSize(const CqTextProperty& property) const;

    std::string getText() const { return m_text; }
    const CqTextProperty& getTextProperty() const { return m_textProperty; }
    /// Whoever changes it in place calls `setRequireToVerifyLayout` afterwards.
    CqTextProperty& getTextProperty() { return m_textProperty; }
    bool getRotateByTopLeft() const { return m_rotateByTopLeft; }
    bool getDrawRoundRect() const { return m_drawRoundRect; }
    /// Where the text is drawn when it does not turn about the top left corner. As
    /// of the last layout; all zero without a text.
    CqDoubleRect getRotateRect() const { return m_rotateRect; }
    /// The colour that the text is painted in; see `setGround`.
    CqColor obtainPaintedColor();

protected:
    /// Places the text anew.
    void updateRotateRect();
    /// What `obtainText` gives, or its looks, are no longer what was drawn.
    void textChanged();

    void copySettings(const CqLabel& other);

    std::string m_text;
    CqTextProperty m_textProperty;
    CqTextAlign m_drawTextAlign = CqTextAlign::Left; ///< as the last layout has decided
    bool m_rotateByTopLeft = true;
    bool m_drawRoundRect = false;
    CqDrawTextResult m_drawTextResult; ///< holds the text as it was laid out for the last drawing
    CqDoubleRect m_rotateRect;

private:
    static const CqFields<CqLabel>& fields();

    CqDoubleSize measureLine(const std::string& text, double width) const;
    bool isTurned() const;
    CqRect obtainLevelPlace(const std::string& text, CqTextAlign align);
    void addOutline(CqPainter& painter);
    void paintBox(CqPainter& painter);
    void paintText(CqPainter& painter);

    /// Where the text is painted when it runs out of the label; empty when it doesn't. Level ones may take less
    /// until they have been drawn.
    CqRect m_textPlace;
    bool m_wasDrawn = false;
    bool m_hasColorOfSeries = false;
    /// Only for painting: texts, copies and getters know nothing of it.
    struct Ground
    {
        CqColor color, defaultTextColor;
        bool operator==(const Ground&) const = default;
    };
    std::optional<Ground> m_ground;
};
