#pragma once

#include "scene/CqObject.h"

/// A disc, which moves the mouse only where it is round.
///
/// It lies in the middle of the node's content rectangle, or on a canvas: a
/// rectangle of somebody else, in the coordinates of the circle's parent. There
/// it keeps its place by two ratios, and painting moves the node to the disc.
///
/// Texts hold what every node has, and none of this.
class CQ_API CqCircle : public CqObject
{
public:
    CqCircle() = default;
    /// Copies have the settings, and lie on the same canvas.
    CqCircle(const CqCircle& other);
    CqCircle& operator=(const CqCircle& other);

    std::string customSerializeTypeID() override;
    bool shouldTriggerMouseMove(CqEvent event) override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// In the canvas's coordinates for a circle that lies on one, else in its own.
    virtual CqDoublePoint getCenter();

    // None of these lays out or repaints.

    double getRadius() const { return m_radius; }
    void setRadius(double radius) { m_radius = radius; }
    /// The data that the owner shows with this circle.
    double getXValue() const { return m_xValue; }
    void setXValue(double value) { m_xValue = value; }
    double getYValue() const { return m_yValue; }
    void setYValue(double value) { m_yValue = value; }
    /// Not owned: it has to live as long as the circle lies on it.
    void setCanvasRectRef(CqRect* canvas) { m_canvasRectRef = canvas; }
    CqRect*& getCanvasRectRef() { return m_canvasRectRef; }
    /// Of the canvas's width, from its left edge.
    double getTransformRatioX() const { return m_transformRatioX; }
    void setTransformRatioX(double ratio) { m_transformRatioX = ratio; }
    /// Of the canvas's height, from its bottom edge.
    double getTransformRatioY() const { return m_transformRatioY; }
    void setTransformRatioY(double ratio) { m_transformRatioY = ratio; }
    /// Whether the circle lies on its canvas. Without one it doesn't.
    bool getDrawOnRectRef() const { return m_drawOnRectRef; }
    void setDrawOnRectRef(bool drawOnRectRef) { m_drawOnRectRef = drawOnRectRef; }

protected:
    void copySettings(const CqCircle& other);

    double m_radius = 4.5;
    double m_xValue = 0.0;
    double m_yValue = 0.0;
    CqRect* m_canvasRectRef = nullptr;
    double m_transformRatioX = 1.0;
    double m_transformRatioY = 1.0;
    bool m_drawOnRectRef = false;

private:
    bool isOnCanvas() const { return m_drawOnRectRef && m_canvasRectRef; }
    CqDoublePoint ownCenter();
    void moveToDisc();
};
