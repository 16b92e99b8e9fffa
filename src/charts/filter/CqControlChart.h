#pragma once

#include "chart/CqChart.h"
#include "chart/CqChartDataAction.h"
#include "chart/CqChartFormatMember.h"
#include "charts/filter/CqControlChartDataUser.h"
#include "host/CqInputDelegate.h"
#include "properties/CqPropertyAccessor.h"
#include "widgets/CqHintDelegate.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

class CqCheckBox;
class CqControlChartComboBox;
class CqControlChartComboBoxScrollView;
class CqControlChartGlobalEventDiagram;
class CqControlChartRange;
class CqControlChartRow;
class CqDiagram;

/// A filter: the user chooses entries of one dimension from a list of check boxes or from
/// a combo box, or a range of numbers or dates with a slider.
///
/// It takes a `CqControlChartDataProvider`. Each choice runs the host's left click action,
/// with a data path that the host's own handler makes of what is chosen. Without a choice
/// the filter lets everything pass. A click on a check box chooses that entry alone, with Ctrl one more.
///
/// New data empty the choice of a list or combo box, and pages are saved without it. A range is saved, but new
/// data set it back to their ends, unless it has ends of its own. No action runs then: the host drops or
/// restores its filtering by itself. Until the first data, it reads the range that was saved.
///
/// The list and the slider take the mouse only on controls that have the chart's
/// presentation use case: call `setPresentationUseCaseType(0)`, before data are loaded,
/// for those without any. Call it again after each text that is read: texts don't carry it, and nothing could be
/// chosen in a page that has just been opened.
///
/// One with a toolbox needs a title, beside which the buttons have their place. Without it they lie over the
/// arrow of the combo box. In a strip that is too low for both, the title gives way to what there is to choose. A range
/// needs some 55 pixels of height, or it doesn't show.
///
/// Its code stands in one file for each subject: CqControlChart.cpp (settings, text,
/// layout), CqControlChartData.cpp, CqControlChartRows.cpp (list and choice) and
/// CqControlChartPopUp.cpp. The slider has a class of its own, `CqControlChartRange`.
class CQ_API CqControlChart : public CqChart,
                              public CqControlChartDataUser,
                              public CqPropertyAccessor,
                              public CqChartDataAction,
                              public CqVirtualScrollViewDelegate,
                              public CqInputDelegate,
                              public CqHintDelegate
{
public:
    /// Gets the chosen entries, or the chosen range; the other set is empty. The caller
    /// deletes the path. A range holds the entries that its labels name: up to "3.8", it ends at
    /// 3.8000000000000003 where one of them is 38 * 0.1.
    using CreateDataPathHandler = std::function<CqChartDataPath*(std::set<std::int64_t> entries,
                                                                 std::set<std::pair<double, double>> ranges)>;

    CqControlChart();
    ~CqControlChart() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    // A range takes the mouse where the chart is presented, and where there is something
    // to choose.

    bool shouldTriggerMouseDown(CqEvent event) override;
    bool shouldTriggerMouseUp(CqEvent event) override;
    bool shouldTriggerMouseEnter(CqEvent event) override;
    bool shouldTriggerMouseLeave(CqEvent event) override;
    bool shouldTriggerMouseDragging(CqEvent event) override;

    void _customLayout(CqRect rect) override;

protected:
    void _customResetProperties(CqChartResetType type, CqChart* other) override;

public:
    /// Has the next reload of the data choose the style again: a range where the data have
    /// one, else a list.
    virtual void resetGuessStatus();

    // The list of the combo box. With the event that asks for it, it changes after that
    // event. Opened without one, it stands below the box whether there is room or not. It
    // closes by itself when the box leaves its place or is hidden; without a box to be seen,
    // it doesn't open. It lies over all charts of the page, also over new ones, and below whatever else the host
    // shows over them.

    virtual void openPopup(CqEvent* event);
    virtual void closePopUp(CqEvent* event);

    // Data.

    /// Drops the choice.
    void customReloadData() override;
    /// Of what is chosen now.
    CqChartDataPath* createDataPath() override;
    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, CqEvent event) override;
    /// The two ends of a range as the user has typed them. Anything else is ignored.
    void receivedInputValue(std::vector<std::string> values, void* userData) override;
    /// An entry as the chart shows it.
    std::string obtainFormattedString(const std::int64_t& index);

    CreateDataPathHandler getCreateDataPathHandler() const { return m_createDataPathHandler; }
    void setCreateDataPathHandler(CreateDataPathHandler handler)
    {
        m_createDataPathHandler = std::move(handler);
    }

    // Settings.

    CqControlChartStyle getStyle() const { return m_style; }
    void setStyle(CqControlChartStyle style);
    /// A list, as long as no style is chosen.
    CqControlChartStyle getStyleForPaint() const;
    CqColor getTextColor() const { return m_textColor; }
    void setTextColor(CqColor color);
    CqColor getSliderLineColor() const;
    void setSliderLineColor(CqColor color);
    /// Whether the slider has ends of its own (`m_sliderMin` and `m_sliderMax` in texts) in
    /// place of those of the data. Both thumbs go to the ends. One that is written alone takes the other
    /// along when it passes it.
    bool getCustomSliderRange() const;
    void setCustomSliderRange(bool isCustom);
    CqColor getPopUpBackgroundColor() const { return m_popUpColors.background; }
    void setPopUpBackgroundColor(CqColor color);
    // Of both lists.
    void setScrollBarColor(CqColor color);
    void setScrollBarSliderColor(CqColor color);
    CqChartDataFormat* getDataFormat() const { return m_dataFormat; }
    /// The chart's from then on; the former one is the caller's.
    void setDataFormat(CqChartDataFormat* format);

    /// The page that the chart stands in; null: none.
    CqDiagram* obtainRootDiagram();
    /// What shows the entries: null for a range.
    CqVirtualScrollView* getCurrentScrollView();

private:
    friend class CqControlChartGlobalEventDiagram;
    friend class CqControlChartRange;

    /// The list of the combo box may die with a page; the next one looks the same.
    struct PopUpColors
    {
        CqColor background{255, 255, 255, 1.0};
        std::optional<CqColor> scrollBar;
        std::optional<CqColor> scrollBarSlider;
    };

    static const CqFields<CqControlChart>& fields();
    static const CqFields<CqControlChart>& formatFields();

    void addMessages();

    // Layout.

    void showOnly(std::initializer_list<const CqObject*> parts);
    int obtainLeastHeight();
    CqRect takeGapOfTitle(CqRect rect, int least);
    void layoutMessages(CqRect rect);
    bool isMouseWelcome(const CqEvent& event);

    // Rows and choice.

    /// In the order in which they show the entries.
    static std::vector<CqControlChartRow*> obtainRows(const CqVirtualScrollView* view);
    std::vector<CqVirtualScrollView*> obtainScrollViews() const;
    CqControlChartRow* createRow();
    void wireRow(CqControlChartRow& row);
    void checkStatusChangeCallback(CqCheckBox* box, CqEvent& event);
    void colorRow(CqControlChartRow& row, const CqVirtualScrollView* view);
    void updateComboBoxText();
    void dataFormatUpdated();

    // The list of the combo box.

    CqControlChartComboBoxScrollView& obtainPopUpScrollView();
    void colorPopUp();
    void serializePopUpColors();
    void deserializePopUpColors();
    bool comboBoxClick(CqEvent event);
    bool popUpDiagramClick(CqEvent event);
    std::vector<CqRect> obtainPopUpAnchor();
    CqRect obtainPopUpPlace(const CqEvent* event);
    void closeStrayPopUp();
    void bringPopUpForward();
    void updatePopUp(const CqEvent* event);
    CqDiagram* attachPopUp();
    CqDiagram* detachPopUp();

    // In the host's language, as the last two are.
    std::string m_allText;
    std::string m_multipleText;

    CqControlChartStyle m_style = CqControlChartStyle::Default;
    std::unique_ptr<CqControlChartGlobalEventDiagram> m_popUpDiagram;
    CqControlChartComboBox* m_comboBox; ///< a child
    /// Owned, but a child of the page while it is open.
    CqAlive<CqControlChartComboBoxScrollView> m_popUpScrollView;
    PopUpColors m_popUpColors;
    CqVirtualScrollView* m_scrollView; ///< a child, like all that follow
    CqChartLabel* m_titleLabel;        ///< shows with the message where data have no range
    CqChartLabel* m_messageLabel;
    CqColor m_textColor{0, 0, 0, 1.0};
    CqChartFormatMember m_dataFormat;
    std::set<std::int64_t> m_selectedIndices;
    std::unique_ptr<CqControlChartRange> m_range;
    CreateDataPathHandler m_createDataPathHandler;
    std::vector<CqRect> m_popUpAnchor; ///< as the list was opened
    std::string m_titleText;
    std::string m_messageText;
    bool m_hasOwnPopUpBackground = false; ///< the host has set it, or a text has brought it
};
