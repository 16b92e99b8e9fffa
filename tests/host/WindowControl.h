/*
 * Gives tests a control that is its own host window and keeps a written record of what reaches it.
 * Input events pass through the private note, which stores the event in last and then appends its
 * name and point; paint requests and messages that the base leaves unanswered go into the same
 * log. A test calls takeLog before a step to drop older entries, and again after it to compare.
 * onNote runs behind an entry and may even delete the object.
 */
#pragma once

#include "foundation/showValues.h"
#include "host/CqControl.h"
#include "host/CqHostWindow.h"
#include "platform/CqDesktop.h"

#include <functional>
#include <string>
#include <utility>

/// A control, and its host in one. It writes down its input and what the host is told.
class WindowControl : public CqControl, public CqHostWindow
{
public:
    // CqControl is the first base, so it is complete when CqHostWindow receives `this`; log and
    // last do not exist yet at that moment.
    explicit WindowControl(int width = 800, int height = 600, POINT place = {0, 0})
        : CqHostWindow(this, width, height, place)
    {
    }

    void screenDidResize() override {}
    bool setZoomRatio(double zoomRatio, bool) override
    {
        // True just for a change: from 1 to 2 it is true, a second 2 gives false. The limits below
        // are not applied.
        return std::exchange(m_zoomRatio, zoomRatio) != zoomRatio;
    }
    bool setZoomRatioWithScalingFactor(double, bool) override { return false; }
    double getMaxZoomRatio() override { return 5; }
    double getMaxZoomRatioWithScalingFactor() override { return 5; }
    double getMinZoomRatio() override { return 0.1; }
    double getMinZoomRatioWithScalingFactor() override { return 0.1; }
    double getZoomRatio() override { return m_zoomRatio; }

    void paintWin32(HWND, HDC) override { note("paint on"); }
    // On Win32, a window whose paint message is answered without BeginPaint gets the message again
    // and again. EndPaint comes before the note, since onNote may delete this control.
    void paintWin32(HWND which) override
    {
        PAINTSTRUCT paint;
        BeginPaint(which, &paint);
        EndPaint(which, &paint);
        note("paint");
    }
    void paint(CqPaintConfig* config, CqControlRect rect) override { CqControl::paint(config, rect); }

    void mouseDown(CqEvent event) override { note("down", event); }
    void mouseMove(CqEvent event) override { note("move", event); }
    void mouseUp(CqEvent event) override { note("up", event); }
    void mouseEnter(CqEvent event) override { note("enter", event); }
    void mouseLeave(CqEvent event) override { note("leave", event); }
    void mouseWheel(CqEvent event) override { note("wheel", event); }
    void mouseDoubleClick(CqEvent event) override { note("double", event); }
    void mouseDragging(CqEvent event) override { note("dragging", event); }
    void mouseDrop(CqEvent event) override { note("drop", event); }
    void keyDown(CqEvent event) override { note("key down", event); }
    void keyUp(CqEvent event) override { note("key up", event); }
    void controlSize(CqEvent event) override { note("size", event); }
    void gainedFocus(CqEvent event) override { note("focus", event); }
    void lostFocus(CqEvent event) override { note("no focus", event); }

    /// What happened since the last call: "down 3 4; up 3 4; ".
    std::string takeLog() { return std::exchange(log, {}); }

    // Filled in after the bases are built, when the handle exists.
    const HWND window = getHandle();
    CqEvent last;
    std::string log;
    /// Runs with each entry of the log.
    std::function<void()> onNote;

protected:
    // The base goes first, and what it answers leaves no entry. DisplaySize comes back doubled: a
    // base answer of 200 x 100 is seen as 400 x 200.
    bool answer(CqMessage message, std::uint64_t wParam, std::uint64_t lParam) override
    {
        if (CqHostWindow::answer(message, wParam, lParam)) {
            if (message == CqMessage::DisplaySize) { // to tell them apart
                auto& size = *reinterpret_cast<CqControlSize*>(wParam);
                size = {size.width * 2, size.height * 2};
            }
            return true;
        }
        // The second number is printed signed, so an lParam with all bits set reads -1.
        note("message " + std::to_string(static_cast<int>(message)) + ' '
             + std::to_string(static_cast<std::int64_t>(lParam)));
        return false;
    }

    void note(const std::string& entry)
    {
        log += entry + "; ";
        // Called through a copy, because the callback may delete this control and its onNote with
        // it. Nothing of the object may be touched afterwards.
        if (const auto react = onNote)
            react();
    }

private:
    void note(const std::string& name, const CqEvent& event)
    {
        // Stored before the entry is written, so that onNote already finds the event in last.
        last = event;
        note(name + ' ' + show(event.point));
    }
};
