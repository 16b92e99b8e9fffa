#pragma once

#include "foundation/CqCoordinateMap.h"
#include "host/CqControl.h"
#include "host/CqDiagram.h"
#include "output/CqPaper.h"
#include "serialization/CqJsonObject.h"

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

class CqPrinter;
class CqTextImageDiagram;
class CqUseCaseDiagram;

/// The document that ties windows to the diagrams they show. A text that is loaded into a
/// context in use, or into a part of it, reaches the screen with the next `repaintDirtyRect`
/// of its diagrams.
///
/// It owns its diagrams, knows its controls, and remembers which diagram each of
/// them shows and where it was scrolled and zoomed to. What a diagram has to tell
/// goes through here to every control that shows it: at once to those that show it
/// directly, later through a posted action to those that show it through a use-case
/// diagram.
class CQ_API CqContext : public CqJsonObject
{
public:
    using Action = std::function<void()>;

    CqContext();
    CqContext(const CqContext&) = delete;
    CqContext& operator=(const CqContext&) = delete;
    /// Deletes its diagrams. Controls stay the host's.
    ~CqContext() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// Null for a pair that is not known.
    virtual CqCoordinateMap* getCoordinateMap(CqControl* control, CqDiagram* diagram);

    // Controls and diagrams.

    /// Takes the control from its former context.
    virtual void addControl(CqControl* control);
    virtual void removeControl(CqControl* control);
    /// Those that show the diagram, and those that show it through a use-case
    /// diagram and have the use case.
    virtual std::vector<CqControl*> getControlsWithDiagram(CqDiagram* diagram, int useCase);
    virtual std::vector<CqControl*> getControlsWithDiagramWithOnlyUseCases(CqDiagram* diagram,
                                                                           std::vector<int> useCases);
    virtual std::vector<CqControl*> getControlsWithDiagramWithAnyUseCases(CqDiagram* diagram);
    /// Takes ownership, silently from a former context too. An index that is
    /// negative or too large appends.
    virtual void addDiagram(CqDiagram* diagram, int index);
    virtual void addDiagram(CqDiagram* diagram);
    /// Hands the diagram back undeleted.
    virtual void removeDiagram(CqDiagram* diagram);
    virtual void setActiveDiagram(CqControl* control, CqDiagram* diagram);

    // What has to be painted again, one rectangle for each diagram.

    virtual void setDirtyRect(CqDiagram* diagram, CqRect rect);
    virtual CqRect getDirtyRect(CqDiagram* diagram);
    virtual void clearDirtyRect(CqDiagram* diagram);
    virtual void notifyDirtyRect(CqDiagram* diagram);
    virtual void notifyDirtyRect(CqControl* control);
    virtual void notifyDirtyRect();
    virtual void notifyFullScreenDirtyRect(CqDiagram* diagram);
    virtual void notifyFullScreenDirtyRect(CqControl* control);
    virtual void notifyFullScreenDirtyRect();
    virtual void repaintDirtyRect(CqDiagram* diagram);
    virtual void repaint();
    /// Paints what is laid out; after changes, call the diagram's own `repaint`.
    virtual void repaint(CqDiagram* diagram);

    // News from a diagram to its controls.

    virtual void notifyDiagramAlignChanged(CqDiagram* diagram);
    virtual void notifyDiagramMove(CqDiagram* diagram, CqControl* control, CqPoint delta);
    virtual void notifyDiagramSizeChanged(CqDiagram* diagram);
    virtual void notifyCursorChange(int cursor);
    virtual void notifyCursorChange(CqControl* control, int cursor);
    virtual void notifyCursorChange(CqDiagram* diagram, int cursor);
    virtual void notifyRightClickMenu(CqMessageRightClickParam* param, CqPoint point);
    virtual void notifyInputValue(CqControl* control, CqInputDelegate* delegate, std::string title,
                                  std::string message, std::vector<std::string> labels,
                                  std::vector<std::string> values, int option, void* userData);
    virtual void notifyInputValue(CqDiagram* diagram, CqInputDelegate* delegate, std::string title,
                                  std::string message, std::vector<std::string> labels,
                                  std::vector<std::string> values, int option, void* userData);
    /// One event runs all actions that wait, and what they replace lives until it ends: in a long batch, let the
    /// action for each page post that for the next.
    virtual void postAction(CqControl* control, Action action);
    virtual void postAction(CqDiagram* diagram, Action action);

    /// Do nothing and give 0. Hosts save a page with its `obtainJsonString`, and open it in a new diagram with
    /// `loadJsonString` and a factory; then each chart gets its provider, `prepareData` and `reloadData`. Lists and
    /// tables open where they were scrolled when the text was written: scroll them back before you write a template.
    virtual int save(std::string path);
    virtual int load(std::string path);

    // Reading.

    const CqControlSet& getControls() const { return m_controls; }
    std::vector<CqDiagram*>* getDiagrams() { return &m_diagrams; }
    CqDiagram* diagramAtIndex(std::size_t index) const;
    int indexOfDiagram(CqDiagram* diagram) const;
    std::size_t numberOfDiagrams() const { return m_diagrams.size(); }
    std::vector<CqUseCaseDiagram*> getUseCaseDiagrams(CqDiagram* source) const;
    /// Of the oldest control; 1.0 without any.
    double getScalingFactor() const;
    void setActiveDiagram(CqControl* control, int index);
    CqDiagram* getActiveDiagram(CqControl* control) const;

    // Actions of the host; each registration replaces the former one.

    void registerActiveDiagramAction(CqDiagram* diagram, std::function<void(CqControl*)> action);
    void
    registerCreateUseCaseDiagramAction(std::function<CqUseCaseDiagram*(CqDiagram*, std::vector<int>)> action);
    void registerActiveUseCaseDiagramAction(
        std::function<void(CqDiagram*, CqUseCaseDiagram*, std::vector<int>)> action);
    void registerDiagramRemovedAction(std::function<void(CqDiagram*)> action);

    void registerCallback(void* userData, CqHostCallback callback);
    void doCallback(CqMessage message, std::uint64_t wParam, std::uint64_t lParam);

    // Diagram modes, on the diagram itself.

    void activateDiagramMode(CqDiagram* diagram, int mode);
    void deactivateDiagramMode(CqDiagram* diagram, int mode);
    void resetDiagramModes(CqDiagram* diagram);
    bool isDefaultDiagramMode(CqDiagram* diagram);
    bool containDiagramMode(CqDiagram* diagram, int mode);
    bool containOnlyDiagramModes(CqDiagram* diagram, const std::vector<int>& modes);

    /// From an object's own coordinates to a window's pixels.
    CqControlPoint translatePointToControlSpace(CqPoint point, CqObject* object, CqControl* control);
    CqControlRect translateRectToControlSpace(CqRect rect, CqObject* object, CqControl* control);

    // Update brackets: while one is open its window does not paint. Null stands for
    // a bracket around the whole context, which only holds back news to all.

    void beginUpdate(CqControl* control);
    void endUpdate(CqControl* control);
    bool isUpdating(CqControl* control) const;
    void beginUpdate(CqDiagram* diagram);
    void endUpdate(CqDiagram* diagram);
    bool isUpdating(CqDiagram* diagram) const;

    // Output. False when it failed.

    /// Through the context's printer; asks the host for one when there is none.
    bool print(CqDiagram* diagram, CqPaper paper);
    bool print(std::vector<CqDiagram*> diagrams, CqPaper paper);
    /// What is wider or higher than the paper is cut; a `CqPaper` of the page's size (`setSize`) holds all.
    bool printPDF(CqDiagram* diagram, CqPaper paper, const std::string& path);
    bool printPDF(std::vector<CqDiagram*> diagrams, CqPaper paper, const std::string& path);
    bool printPNG(CqDiagram* diagram, const std::string& path);
    bool printJPG(CqDiagram* diagram, const std::string& path);
    bool printSVG(CqDiagram* diagram, const std::string& path);
    bool printSnapshot(CqDiagram* diagram, int width, int height, const std::string& path);

    /// The caller owns the diagram and frees it below.
    CqTextImageDiagram* createTextImageDiagram();
    void freeTextImageDiagram(CqTextImageDiagram* diagram);
    /// The image is the caller's, who frees it below.
    bool printTextImagePNG(CqTextImageDiagram* diagram, const std::string& text, CqTextProperty textProperty,
                           CqColor backgroundColor, CqSize size, unsigned char** buffer,
                           std::int64_t* length);
    bool printTextImageJPG(CqTextImageDiagram* diagram, const std::string& text, CqTextProperty textProperty,
                           CqColor backgroundColor, CqSize size, unsigned char** buffer,
                           std::int64_t* length);
    bool printTextImageSVG(CqTextImageDiagram* diagram, const std::string& text, CqTextProperty textProperty,
                           CqColor backgroundColor, CqSize size, unsigned char** buffer,
                           std::int64_t* length);
    void freeTextImageBuffer(unsigned char* buffer);

    // Several controls may show one diagram with the alignment `Client`: it has the size of
    // the last one of them that asked for that.

    void letDecideDiagramSize(CqControl* control);
    bool decidesDiagramSize(CqControl* control) const;

    // For controls and diagrams that die; the first two call nobody back.

    /// Returns the diagrams whose changes an update bracket of the control held back from
    /// others, and the one whose size it decided on, for `tellHeldBack`.
    std::vector<CqAlive<CqDiagram>> forgetControl(CqControl* control);
    void forgetDiagram(CqDiagram* diagram);
    /// When a window has gone, they also get the size of the one that decides on it now.
    void tellHeldBack(const std::vector<CqAlive<CqDiagram>>& diagrams, bool hasWindowGone);

private:
    using News = std::function<void(CqControl&)>;

    /// What a control shows. Either may have died since.
    struct Showing
    {
        CqAlive<CqControl> control;
        CqAlive<CqDiagram> diagram;
        long long sizeTurn = 0; ///< when it last decided on the diagram's size; 0: never
    };
    /// A control that shows a certain diagram.
    struct Viewer
    {
        CqAlive<CqControl> control;
        bool isDirect; ///< not through a use-case diagram
    };
    /// Under the handle of a control or a diagram, 0 for null: a new object at an old
    /// address must not inherit what was kept for the former one.
    template<class T>
    using ByHandle = std::map<long long, T>;
    static long long handleOf(const CqLiving* object) { return object ? object->obtainObjectHandle() : 0; }

    // CqContext.cpp
    std::vector<CqDiagram*> writtenDiagrams() const;
    void addCoordinateMap(CqControl* control, CqDiagram* diagram);
    void adoptDiagram(CqDiagram* diagram);
    std::vector<CqAlive<CqControl>> takeOut(CqDiagram* diagram);
    std::vector<CqAlive<CqControl>> clearControls(const CqDiagram* diagram);
    std::vector<CqAlive<CqDiagram>> takeOut(CqControl* control);
    static void tellDiagramHasLeft(const std::vector<CqAlive<CqControl>>& controls);
    void dropDeadEntries();

    // CqContextActiveDiagrams.cpp
    CqUseCaseDiagram* chooseUseCaseDiagram(CqControl* control, CqDiagram* diagram);
    void endFormerActions(CqControl* control, CqDiagram* diagram);
    void _setActiveDiagram(CqControl* control, CqDiagram* diagram, CqUseCaseDiagram* useCaseDiagram);
    void show(CqControl* control, CqDiagram* diagram);
    CqDiagram* diagramSizedBy(CqControl* control) const;
    void fitToNextWindow(const CqDiagram* diagram);
    void saveView(CqControl* control);
    void restoreView(CqControl* control, CqDiagram* diagram);
    bool isOwnPreview(const CqDiagram* diagram) const;
    void deleteUnusedPreview(CqDiagram* diagram);
    void deletePreview(CqUseCaseDiagram* preview);

    // CqContextNews.cpp
    std::vector<CqAlive<CqControl>> showingControls() const;
    std::vector<Viewer> viewersOf(const CqDiagram* diagram) const;
    std::vector<CqAlive<CqControl>> directViewersOf(const CqDiagram* diagram) const;
    std::vector<CqAlive<CqDiagram>> obtainParentUseCaseDiagram(const CqDiagram* diagram) const;
    bool isUpdatingWhole() const { return isUpdating(static_cast<CqControl*>(nullptr)); }
    void tellViewers(CqDiagram* diagram, const News& news);
    void tell(const Viewer& viewer, CqLiving* subject, const News& news);
    void tellEveryControl(const News& news);

    // CqContextUpdates.cpp
    std::vector<CqAlive<CqDiagram>> seenDiagrams(CqControl* control) const;
    std::vector<CqAlive<CqDiagram>> dirtyDiagrams() const;
    void keepHeldBack(CqControl* control);
    std::vector<CqAlive<CqDiagram>> takeHeldBack(CqControl* control);
    std::vector<CqAlive<CqControl>> endBrackets(const CqDiagram* diagram);

    // CqContextOutput.cpp
    CqPrinter* obtainPrinter(const CqPaper& paper);

    void* m_userData = nullptr;
    CqHostCallback m_callback = nullptr;
    CqControlSet m_controls;
    std::vector<CqDiagram*> m_diagrams; ///< owned
    std::vector<CqDiagram*> m_previews; ///< those of the diagrams that the context made itself
    std::map<std::pair<CqControl*, CqDiagram*>, CqCoordinateMap> m_coordinateMaps;
    ByHandle<Showing> m_showings; ///< by control
    ByHandle<CqRect> m_dirtyRects;
    ByHandle<int> m_updateCounts; ///< by control; may be negative
    /// By diagram, for each open bracket of it: the controls whose brackets it opened.
    ByHandle<std::vector<std::vector<Viewer>>> m_diagramBrackets;
    /// By control: the diagrams that it has left while it was updating.
    ByHandle<std::vector<CqAlive<CqDiagram>>> m_heldBackDiagrams;
    long long m_lastSizeTurn = 0;
    ByHandle<std::function<void(CqControl*)>> m_activeDiagramActions;
    std::function<CqUseCaseDiagram*(CqDiagram*, std::vector<int>)> m_createUseCaseDiagramAction;
    std::function<void(CqDiagram*, CqUseCaseDiagram*, std::vector<int>)> m_activeUseCaseDiagramAction;
    std::function<void(CqDiagram*)> m_diagramRemovedAction;
};

/// Asks the host for a printer control of the context. Null when it gives none.
CqPrinter* cqCreatePrinterControl(CqContext* context);
