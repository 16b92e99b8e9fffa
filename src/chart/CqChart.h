#pragma once

#include "chart/CqChartLinkedAction.h"
#include "chart/CqChartResetType.h"
#include "foundation/CqAlive.h"
#include "scene/CqObject.h"
#include "widgets/CqLegendDelegate.h"

#include <memory>
#include <string>
#include <vector>

class CqChartDataUser;
class CqChartLabel;
class CqChartToolbox;
class CqGlobalControlSpaceEventDiagram;
class CqImageResourceProvider;
class CqLabel;
class CqLegend;
struct CqCalendarWords;
struct CqHintInfo;

/// Base of every chart: a title, a legend and a toolbox around the plot, which the chart
/// kind lays out in `_customLayout` and paints through its children.
///
/// A chart kind is mostly its own data user, passes itself to the constructor, and builds
/// its children in `customReloadData`. Its entries for the legend come from the functions
/// of `CqLegendDelegate`. What it builds anew with each reload is a pool of `parts()`: else a
/// page that is opened would leave the elements of its text under those of today's data.
///
/// A chart of the host's own needs no more than `_customLayout` and, of the data user, `resetData`,
/// `customPrepareData` and `customReloadData`: plain columns take some 30 lines. To come back with a saved page,
/// it also needs a name in `customSerializeTypeID`, and a factory that knows it (`CqJsonObjectFactory::customCreate`).
///
/// The settings of a chart of another kind come through `customResetProperties`. `loadJsonString` with its text brings
/// that kind's colours along, too, and with a factory its plot, unless both charts have axes.
class CQ_API CqChart : public CqObject, public CqLegendDelegate, public CqChartLinkedAction
{
public:
    CqChart() : CqChart(nullptr) {}
    /// The user may be a part of the same object that is yet to be constructed.
    explicit CqChart(CqChartDataUser* dataUser);
    ~CqChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    /// Also lays out the chart itself when its title needs another room than before.
    void layout() override;
    void customLayout() override;
    void pointerLost() override;
    bool pointerMoved(CqEvent event) override;

    // Not where another chart hides this one: a visible one in front of it, with an opaque background or a button
    // of its toolbox. Nodes that are no charts hear of these events there, too.

    bool shouldTriggerMouseDown(CqEvent event) override;
    bool shouldTriggerMouseMove(CqEvent event) override;
    bool shouldTriggerMouseEnter(CqEvent event) override;
    bool shouldTriggerMouseWheel(CqEvent event) override;
    bool shouldTriggerMouseDoubleClick(CqEvent event) override;

    std::size_t obtainLegendCellSize() override;
    std::string obtainLegendLabel(std::size_t index) override;
    CqSymbolStyle obtainLegendSymbolStyle(std::size_t index) override;
    bool obtainLegendSymbolColor(std::size_t index, CqColor& color) override;

    CqChartDataUser* obtainDataUser() override { return m_dataUser; }

    // Tooltips of linked highlights: each chart shows its own, all at once. `point` is
    // in the coordinates of `object`, which stands in this chart's page. The address of
    // `hintInfo` names the tooltip.

    virtual void showLinkedHighlightHint(CqHintInfo* hintInfo, CqObject* object, CqPoint point,
                                         CqControl* control);
    virtual void hideLinkedHighlightHint(CqHintInfo* hintInfo, CqControl* control);

    /// Hides the tooltips of the chart and of all that stands in it. The windows paint later. False: the
    /// host, which is asked for its window, has deleted the chart meanwhile.
    bool hideHints();
    /// The same before new data: that under the pointer comes back, if there is still one to show.
    bool withdrawHints();

    // Layout.

    /// The first step of each layout.
    virtual void beforeCustomLayout() {}
    /// Lays out the plot in what title and legend leave.
    virtual void _customLayout(CqRect rect) = 0;

    /// The chart kind's part of `customResetProperties`.
    virtual void _customResetProperties(CqChartResetType, CqChart*) {}

    // Settings.

    virtual void setShowChartLegend(bool show);
    /// A legend at the side shows where padding and title leave 300 pixels of width, one above or below where they
    /// leave 100 of height. At the side, long names take up to 200 pixels, half of a tile; above or below, the plot
    /// keeps its width. Entries that have no room are scrolled to. On paper, they are missing: a row has room for few.
    virtual void setChartLegendPosition(CqPosition position);
    virtual void setChartLegendVerticalAlign(CqPosition align);
    virtual void setChartLegendHorizontalAlign(CqPosition align);
    virtual CqColor getChartLegendLabelColor();
    virtual void setChartLegendLabelColor(CqColor color);
    /// Takes over what the user can set. Data, remarks and providers stay. Null changes nothing. The direction of bars
    /// (`CqXYAxisChart::setIsYAxisVertical`) doesn't go along. Where this chart has two value axes and the other one
    /// had one, the host sets the right one again. In charts with axes, `All` switches chosen figures off, also between
    /// two of one kind: the host writes "m_valueShownList" again. Density and data style of bars, lines and their like
    /// go along only within a kind, and between bars and tornados.
    virtual void customResetProperties(CqChartResetType type, CqChart* other);

    // Hooks around the data. The data user calls them.

    virtual void init() {}
    virtual void beforePrepareData() {}
    virtual void beforeReloadData() {}
    virtual void afterReloadData() {}
    virtual void reloadChartColors() {}

    /// What the chart writes under "m_showChartLegend": its kind may have a legend of its own.
    virtual bool getShowChartLegend() const;
    /// Whether a chart of another kind that takes over from this one gets a legend.
    virtual bool getShowLegendOfOtherKinds() const { return getShowChartLegend(); }
    /// Whether the default colour is the ground of cells: of others, it is that of a series.
    virtual bool isDefaultColorGround() const { return false; }

    /// Asks the host for all words of `addWord` again. Each preparation begins with it. False: the
    /// host has deleted the chart meanwhile.
    bool reloadWords();
    /// The names of months and weekdays, which are among these words. The formats of this chart keep them.
    std::shared_ptr<const CqCalendarWords> obtainCalendarWords();

    // Colours for what the host gives none. Others show at the next layout, which these ask for.

    CqColor getDefaultColor() const { return m_defaultColor; }
    void setDefaultColor(CqColor color);
    /// For series and slices, in this order. Lines and areas have a series of their own:
    /// `getLineChartProperty()->setLineColorSeries` and `getAreaChartProperty()->setLineColorSeries`.
    std::vector<CqColor> getDefaultColorSeries() const { return m_defaultColorSeries; }
    void setDefaultColorSeries(std::vector<CqColor> colors);

    // Plain settings: these mark neither layout nor repaint. Texts that bring them do.

    CqChartLabel* getTitle() const { return m_title; }
    CqPosition getTitlePosition() const { return m_titlePosition; }
    void setTitlePosition(CqPosition position) { m_titlePosition = position; }
    /// Of a title at the top or at the bottom.
    CqPosition getTitleHorizontalAlign() const { return m_titleHorizontalAlign; }
    void setTitleHorizontalAlign(CqPosition align) { m_titleHorizontalAlign = align; }
    /// Of a title at the left or at the right.
    CqPosition getTitleVerticalAlign() const { return m_titleVerticalAlign; }
    void setTitleVerticalAlign(CqPosition align) { m_titleVerticalAlign = align; }
    /// For the host's own use.
    std::string getRemarks() const { return m_remarks; }
    void setRemarks(std::string remarks) { m_remarks = std::move(remarks); }
    CqLegend* getChartLegend() const { return m_chartLegend; }
    CqPosition getChartLegendPosition() const { return m_chartLegendPosition; }
    CqChartToolbox* getToolbox() const { return m_toolbox; }
    /// A child of this chart, as the former one is until a text is read into the chart. It
    /// stands before all others. Null changes nothing. Set it again after a page was opened: that has the
    /// library's own.
    void setToolbox(CqChartToolbox* toolbox);
    CqChartDataUser* getDataUser() const { return m_dataUser; }
    void setDataUser(CqChartDataUser* dataUser) { m_dataUser = dataUser; }
    CqImageResourceProvider* getImageResourceProvider() const { return m_imageResourceProvider; }
    /// Several charts may have the same one. The last of them to die deletes it; one that
    /// another one has replaced is the caller's. The icons of the toolbox come from the toolbox's own provider.
    void setImageResourceProvider(CqImageResourceProvider* provider);
    /// The use cases in which the chart is presented, or can only be read; -1: none.
    int getPresentationUseCaseType() const { return m_presentationUseCaseType; }
    void setPresentationUseCaseType(int type) { m_presentationUseCaseType = type; }
    int getReadOnlyUseCaseType() const { return m_readOnlyUseCaseType; }
    void setReadOnlyUseCaseType(int type) { m_readOnlyUseCaseType = type; }

protected:
    /// Keeps a member of this chart in the host's language: it gets the host's word for `word`, with
    /// `ending` behind it. What has come there from elsewhere, such as a caption of the host's own,
    /// stays. For constructors: the host may delete any other chart while it answers.
    void addWord(std::string& text, const std::string& word, const std::string& ending = {});

    /// Gives a caption the size of its text, for a layout that makes room for it. The chart lays out
    /// anew when that text needs another one. The caption lives as long as the chart.
    CqRect fitCaption(CqLabel* caption, CqPoint corner);

    /// For `_customLayout`: the title goes where it leaves the plot less than `least` pixels of height, if that helps.
    /// Gives the plot's new place.
    CqRect takeRoomOfTitle(CqRect plot, int least);

    /// For constructors: where the legend of this kind stands as long as nobody has placed it. Charts of other
    /// kinds don't take that over.
    void setUsualLegendPosition(CqPosition position);

    /// The next layout reloads the colours of a chart that has data.
    void requireColors();

    CqChartLabel* m_title; ///< a child, like the next two
    CqPosition m_titlePosition = CqPosition::Top;
    CqPosition m_titleHorizontalAlign = CqPosition::Left;
    CqPosition m_titleVerticalAlign = CqPosition::Top;
    std::string m_remarks;
    CqColor m_defaultColor{51, 212, 217, 1.0};
    std::vector<CqColor> m_defaultColorSeries;
    CqLegend* m_chartLegend;
    CqPosition m_chartLegendPosition = CqPosition::Top;
    CqChartToolbox* m_toolbox;
    CqChartDataUser* m_dataUser; ///< not owned
    CqImageResourceProvider* m_imageResourceProvider = nullptr;
    int m_presentationUseCaseType = -1;
    int m_readOnlyUseCaseType = -1;
    bool m_showOnlyTopX = false;
    long long m_topXItemsToShow = 10;

private:
    struct ShownHint
    {
        CqHintInfo* info;
        CqAlive<CqGlobalControlSpaceEventDiagram> diagram;
    };
    struct Room;
    struct Caption
    {
        CqLabel* label;
        CqRect place; ///< that its text needed at the last layout
    };
    struct Word
    {
        std::string* text;
        std::string word;
        std::string ending;
        std::string answer; ///< the last one, as it was put there
    };

    static const CqFields<CqChart>& fields();

    bool isLegendPlaced() const;
    void takeOverLegendPosition(const CqChart& other);
    void wireParts();
    bool isHitAt(CqPoint point);
    bool shouldShowToolbox();
    void toolboxMenuClosed(CqPoint point);

    bool hasOutgrownCaption();
    bool hasRoomForLegend(const Room& room, CqSize title) const;
    void placeTitle(Room& room);
    void placeTitleBeside(Room& room);
    void placeLegend(Room& room);

    CqGlobalControlSpaceEventDiagram* findHintDiagram();

    std::vector<ShownHint> m_shownHints; ///< of linked highlights
    std::vector<Word> m_words;
    std::shared_ptr<CqCalendarWords> m_calendarWords;
    bool m_requireColors = false;
    std::vector<Caption> m_captions;
    CqPosition m_usualLegendPosition = CqPosition::Top;
    bool m_hasPlaceOfOtherKinds = false; ///< somebody has placed the legend in a chart before this one
};
