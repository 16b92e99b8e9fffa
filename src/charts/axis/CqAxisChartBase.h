#pragma once

#include "chart/CqChart.h"
#include "charts/axis/CqAxisChartStructure.h"
#include "charts/axis/CqAxisDelegate.h"
#include "charts/axis/CqAxisTickLabelViewDelegate.h"
#include "foundation/CqAlive.h"
#include "widgets/CqVirtualScrollViewDelegate.h"

#include <map>
#include <memory>
#include <utility>
#include <vector>

class CqAxis;
class CqAxisChartBaseLayer;
class CqAxisChartDataView;
class CqAxisChartLayer;
class CqVirtualScrollView;

/// The skeleton of all charts with axes: a grid whose lines the axes run along, and whose
/// cells hold tick labels, scroll views and the views of the data.
///
/// A chart kind says what stands where (`createStructure`) and makes the layer of each cell
/// with data (`createDataViewLayerForGridCell`); the skeleton makes all the rest, sizes rows
/// and columns by the room that tick labels ask for, and moves the data along when an axis
/// scrolls.
///
/// The parts are made when they are first needed, and made anew after
/// `requestUpdateStructure`: pointers to axes, views and titles then end. The four layers stay:
/// one for all, and in it from the back to the front titles, data views and axes.
///
/// Its code stands in CqAxisChartBase.cpp (parts, events, texts) and
/// CqAxisChartBaseLayout.cpp (layout and scrolling).
class CQ_API CqAxisChartBase : public CqChart,
                               public CqAxisTickLabelViewDelegate,
                               public CqAxisDelegate,
                               public CqVirtualScrollViewDelegate
{
public:
    explicit CqAxisChartBase(CqChartDataUser* dataUser);
    ~CqAxisChartBase() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    std::string customSerializeVersion() override;
    bool customDeserialize() override;

    // Pointer moves and drags always reach the layers, keys never do.

    bool customMouseMove(CqEvent event, bool& route) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    bool customMouseDragging(CqEvent event, bool& route) override;
    bool customMouseDrop(CqEvent event, bool& route) override;
    bool customMouseDragEnter(CqEvent event, bool& route) override;
    bool customMouseDragOver(CqEvent event, bool& route) override;
    bool customMouseDragLeave(CqEvent event, bool& route) override;
    bool customKeyDown(CqEvent event, bool& route) override;
    bool customKeyUp(CqEvent event, bool& route) override;

    // Each of these makes the parts, where that is due.

    void init() override;
    void beforeCustomLayout() override;
    void beforeReloadData() override;
    void _customLayout(CqRect rect) override;

    /// The parts are made anew before the next layout or reload. Until then the queries
    /// below know no axes.
    virtual void requestUpdateStructure();

protected:
    // Steps of making the parts, in this order.

    virtual void beforeUpdateStructure();
    /// What the chart owns from then on. Never null.
    virtual CqAxisChartStructure* createStructure() = 0;
    virtual void beforeCreateAxisComponents();
    virtual void afterCreateAxisComponents();
    virtual void beforeCreateDataViewLayers();
    /// The layer of a cell with data, with its data views somewhere below. Null: none.
    virtual CqAxisChartLayer* createDataViewLayerForGridCell(std::size_t row, std::size_t column) = 0;
    virtual void afterCreateDataViewLayers();
    /// What was prepared is shown right after this.
    virtual void afterUpdateStructure();

    /// An axis has followed its scroll view.
    virtual void afterScroll(CqVirtualScrollView* scrollView, CqEvent event);
    /// Places a title beside its axis, within `layer`, whose child it is.
    virtual void customLayoutTitle(CqAxisProperty* property, CqAxis* axis, CqAxisChartBaseLayer* layer,
                                   CqChartLabel* label, CqPosition position, bool rotated);

public:
    /// What an axis is called for as long as the host has set no title.
    virtual std::string obtainDefaultTitle(CqAxisProperty* property);
    void axisAxisLengthChanged(CqAxis* axis, double length) override;
    void axisVisibleValuesChanged(CqAxis* axis) override;
    /// Gives all axes with the same settings the same room.
    void axisTickLabelViewRequestExtraLengthAtTheEnd(CqAxisTickLabelView* view, double length) override;
    using CqVirtualScrollViewDelegate::virtualScrollViewContentOffsetChanged;
    void virtualScrollViewContentOffsetChanged(CqVirtualScrollView* view, std::int64_t offsetX,
                                               std::int64_t offsetY, CqEvent event) override;

protected:
    // Queries. What there isn't gives null or an empty list.

    CqAxisChartStructure* getStructure() const { return m_structure.get(); }
    CqAxisChartBaseLayer* getContentLayer() const { return m_contentLayer; }
    CqAxisChartBaseLayer* getTitleLayer() const { return m_titleLayer; }
    CqAxisChartBaseLayer* getAxisLayer() const { return m_axisLayer; }
    CqAxisChartBaseLayer* getDataViewLayer() const { return m_dataViewLayer; }
    /// In the order in which the structure names them, like all that follow.
    std::vector<CqAxis*> obtainAxesByAxisProperty(CqAxisProperty* property) const;
    CqAxisTickLabelView* obtainAxisTickLabelViewByAxis(CqAxis* axis) const;
    /// Axes without tick labels come with null.
    std::vector<std::pair<CqAxis*, CqAxisTickLabelView*>> obtainAxesAndAxisTickLabelViews() const;
    CqVirtualScrollView* obtainScrollView(CqAxis* axis) const;
    std::vector<CqVirtualScrollView*> obtainScrollViews() const;
    /// Those in the layers of the cells, and in up to five layers one in the other.
    std::vector<CqAxisChartDataView*> getAxisChartDataViews() const;

    /// Makes the parts if that is due.
    void _updateStructure();

private:
    struct AxisParts
    {
        CqAxis* axis;
        CqPoint start; ///< grid points
        CqPoint end;
        CqAxisTickLabelView* tickLabelView; ///< null: none. Axes may share one.
        CqVirtualScrollView* scrollView;    ///< null: the axis doesn't scroll
        CqRect scrollViewCell;
    };
    struct TickLabelCell
    {
        CqRect cell;
        CqAxisTickLabelView* view;
    };
    struct Title
    {
        CqAxisProperty* property;
        CqChartLabel* label;
    };
    /// Where the title of an axis stands.
    struct TitlePlace
    {
        CqPosition position = CqPosition::Left;
        bool isRotated = false;
        bool isShown = false;
    };
    class GridLines;
    /// The room that tick labels ask for, by the number of the row or column.
    using Requests = std::map<int, int>;

    static const CqFields<CqAxisChartBase>& fields();

    void forgetParts();
    void createAxis(const CqAxisChartGridAxisInfo& info);
    CqAxisTickLabelView* findTickLabelView(CqRect cell) const;
    void createTickLabelView(const CqAxisChartGridAxisInfo& info, CqAxis& axis);
    void createDataViewLayers();
    void _updateAxisTitles();
    const AxisParts* findAxis(const CqAxis* axis) const;

    // Layout.
    void makeRoomForFigures(CqRect rect);
    int placeLayers(CqRect rect, bool hasTitlesBeside);
    TitlePlace obtainTitlePlace(CqAxisProperty* property) const;
    int obtainTitleLength(CqRect rect, const TitlePlace& place);
    CqRect _predictTitleArea(CqRect rect, const Title& title, const TitlePlace& place);
    CqRect layoutTitleAreas(CqRect rect, bool hasTitlesBeside);
    GridLines _obtainGridOrigins(CqRect grid, int margin, const Requests& rows,
                                 const Requests& columns) const;
    CqRect obtainGridRect() const;
    int tellTickLabelsTheirRoom(CqRect grid);
    int obtainMargin(CqRect grid, int margin) const;
    GridLines settleGrid(CqRect grid);
    void _customLayoutAxesAndTickLabelViews(const GridLines& lines, Requests& rows, Requests& columns);
    void placeScrollView(const AxisParts& parts, const GridLines& lines);
    void scrollToFormerOffset();
    void showAxes(bool hasPlot);
    void showWithRoom(CqObject& part, bool hasRoom);
    void _customLayoutAxisChartDataViewLayers(const GridLines& lines);
    void _customLayoutTitle(const Title& title);
    void separateTitles();
    void keepClearOfNames(const Title& title);
    void shortenToAxis(const Title& title);

    bool m_requireUpdateStructure = true;
    std::unique_ptr<CqAxisChartStructure> m_structure;

    CqAxisChartBaseLayer* m_contentLayer; ///< holds the other three
    CqAxisChartBaseLayer* m_titleLayer;
    CqAxisChartBaseLayer* m_axisLayer;
    CqAxisChartBaseLayer* m_dataViewLayer;

    // The parts, which stand in the layers.
    std::vector<Title> m_axisTitleLabels;
    std::vector<AxisParts> m_axes;
    std::vector<TickLabelCell> m_tickLabelViewCells;
    std::vector<std::pair<CqObject*, CqRect>> m_dataViewLayerCells;
    std::vector<CqAlive<CqObject>> m_partsWithoutRoom; ///< hidden until they have some
    long long m_formerOffset = 0;                      ///< of the parts before these, until the next layout
};
