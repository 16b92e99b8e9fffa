#pragma once

#include "chart/CqChartAggregateType.h"
#include "chart/CqChartDataAction.h"
#include "charts/pie/CqPieSegmentInfo.h"
#include "foundation/CqChartColors.h"
#include "foundation/CqTextProperty.h"
#include "scene/CqChartSelectableObject.h"
#include "widgets/CqHintDelegate.h"

#include <cstddef>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

class CqChartDataFormat;
class CqChartLabel;
class CqPainter;
class CqPieSliceRoom;

/// Draws one pie or donut, with labels in the slices or beside them.
///
/// Its owner gives it a label and a value for each datum, together; layout turns them
/// into slices. Only values above 0 get one. Angles are in degrees, clockwise from 12
/// o'clock.
///
/// Its code stands in one file for each subject: CqPie.cpp (settings, text),
/// CqPieLayout.cpp, CqPieInsideLabels.cpp, CqPieOutsideLabels.cpp, CqPiePainting.cpp and
/// CqPiePointer.cpp. Who stands where beside the pie is `CqPieLabelPlacer`'s work.
class CQ_API CqPie : public CqChartSelectableObject, public CqHintDelegate, public CqChartDataAction
{
public:
    CqPie();
    ~CqPie() override;

    void customSerialize() override;
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    void customLayout() override;
    /// Only the slices take the pointer, neither corners nor the hole.
    bool shouldTriggerMouseMove(CqEvent event) override;
    bool shouldTriggerMouseEnter(CqEvent event) override;
    bool customMouseDown(CqEvent event, bool& route) override;
    bool pointerMoved(CqEvent event) override;
    bool customMouseLeave(CqEvent event, bool& route) override;
    void pointerLost() override;
    void paint(CqPaintConfig* config, CqRect dirty) override;

    /// Names the slice that was pressed last, the first one before any press. Without
    /// indexes for "Others" and for a press beside the slices. The caller deletes it.
    CqChartDataPath* createDataPath() override;

    // Data. Each of these marks layout.

    /// `groupIndex` is what data paths name the slice by.
    void addLabel(const std::string& label, long long groupIndex, bool isNull, bool isEmpty);
    void addValue(double value);
    void clearLabelAndValue();
    std::vector<std::string> getLabels() const { return obtainList(&Datum::label, m_labelCount); }
    std::vector<double> getValues() const { return obtainList(&Datum::value, m_valueCount); }
    /// The label as it reads in the pie. Empty when there is no such datum.
    std::string obtainCategoryText(std::size_t index) const;

    // How labels and values read. None of these marks layout. The formats stay the
    // caller's; null ones leave labels as they are and write values with six decimals.

    CqChartDataType getLabelDataType() const { return m_labelDataType; }
    void setLabelDataType(CqChartDataType type) { m_labelDataType = type; }
    CqChartAggregateType getLabelAggregateType() const { return m_labelAggregateType; }
    void setLabelAggregateType(CqChartAggregateType type) { m_labelAggregateType = type; }
    CqChartDataFormat* getLabelDataFormat() const { return m_labelDataFormat; }
    void setLabelDataFormat(CqChartDataFormat* format) { m_labelDataFormat = format; }
    CqChartDataFormat* getValueDataFormat() const { return m_valueDataFormat; }
    void setValueDataFormat(CqChartDataFormat* format) { m_valueDataFormat = format; }
    /// Whether the next layout writes the labels anew.
    bool getLabelDataFormatUpdated() const { return m_labelDataFormatUpdated; }
    void setLabelDataFormatUpdated(bool updated) { m_labelDataFormatUpdated = updated; }
    bool getValueDataFormatUpdated() const { return m_valueDataFormatUpdated; }
    void setValueDataFormatUpdated(bool updated) { m_valueDataFormatUpdated = updated; }

    // What is shown. Each of these marks layout.

    bool getIsDonut() const { return m_isDonut; }
    void setIsDonut(bool isDonut) { change(m_isDonut, isDonut); }
    bool getShowDataCategoryLabel() const { return m_showDataCategoryLabel; }
    void setShowDataCategoryLabel(bool show) { change(m_showDataCategoryLabel, show); }
    bool getShowDataValueLabel() const { return m_showDataValueLabel; }
    void setShowDataValueLabel(bool show) { change(m_showDataValueLabel, show); }
    bool getShowDataPercentageLabel() const { return m_showDataPercentageLabel; }
    void setShowDataPercentageLabel(bool show) { change(m_showDataPercentageLabel, show); }
    /// False puts them beside the pie, as long as that leaves the pie a quarter of its room. Where there is less,
    /// the figures go, and then names stand in the slices all the same.
    bool getShowLabelInsideSlice() const { return m_showLabelInsideSlice; }
    void setShowLabelInsideSlice(bool show) { change(m_showLabelInsideSlice, show); }
    /// Kept for texts; the legend is the owner's.
    void setShowLegend(bool show) { change(m_showLegend, show); }
    bool getShowSliceSeparator() const { return m_showSliceSeparator; }
    void setShowSliceSeparator(bool show) { change(m_showSliceSeparator, show); }

    // Colours and distances. None of these marks layout.

    /// Colours the slices in turn, those that are there at once. An empty series leaves
    /// them as they are.
    void setColorSeries(const std::vector<CqColor>& series);
    std::vector<CqColor> getColorSeries() const { return m_colorSeries; }
    /// Whether the last value is what was left over. Its slice has a colour of its own.
    bool getContainOthers() const { return m_containOthers; }
    void setContainOthers(bool containOthers) { m_containOthers = containOthers; }
    CqColor getOthersColor() const { return m_othersColor; }
    void setOthersColor(CqColor color) { m_othersColor = color; }
    /// Colours all labels. Beside the pie, colours that can't be read there are replaced,
    /// and values are lighter or darker than the label above them. The default ones are
    /// painted darker on slices where they couldn't be read.
    void setDataLabelColor(CqColor color);
    /// As it was set, whatever the labels show.
    CqColor getDataLabelColor() const { return m_categoryLabelTextProperty.color; }
    /// Those that can't be read beside the pie.
    std::vector<CqColor> getAbnormalLabelColors() const { return m_abnormalLabelColors; }
    void setAbnormalLabelColors(const std::vector<CqColor>& colors) { m_abnormalLabelColors = colors; }
    CqColor getDefaultInnerLabelColor() const { return m_defaultInnerLabelColor; }
    void setDefaultInnerLabelColor(CqColor color) { m_defaultInnerLabelColor = color; }
    CqColor getDefaultOuterCatalogLabelColor() const { return m_defaultOuterCatalogLabelColor; }
    void setDefaultOuterCatalogLabelColor(CqColor color) { m_defaultOuterCatalogLabelColor = color; }
    CqColor getDefaultOuterValueLabelColor() const { return m_defaultOuterValueLabelColor; }
    void setDefaultOuterValueLabelColor(CqColor color) { m_defaultOuterValueLabelColor = color; }
    /// From the pie to the circle where lines turn to their labels.
    double getLabelPathLength() const { return m_labelPathLength; }
    void setLabelPathLength(double length) { m_labelPathLength = length; }
    /// From there to the labels.
    double getLabelPathLength2() const { return m_labelPathLength2; }
    void setLabelPathLength2(double length) { m_labelPathLength2 = length; }

protected:
    /// Only over the slice that was pressed; beside all slices, where the press was, too.
    bool isClick(const CqEvent& release) override;

    // Where points and rows lie in the pie, in its own coordinates.

    double obtainDegreeAtPt(CqPoint point) const;
    /// False, and both results stay, in the hole, outside and on the line between two
    /// slices. `index` counts all values and may be null.
    bool obtainSegmentAtPt(CqPoint point, CqPieSegmentInfo** segment, int* index);
    /// Whether a piece of a column, from `y1` to `y2`, crosses that angle.
    bool reachAngel(double y1, double y2, double angle, CqPoint column) const;
    /// Appends the ends of what a row has in a slice, on the side of the pie where the
    /// column `x` meets it.
    void updateLeftAndRightX(int x, int y, std::vector<int>& lefts, std::vector<int>& rights,
                             double startDegree, double endDegree) const;

private:
    /// A value with its label, as the owner gave them.
    struct Datum
    {
        std::string label;
        long long groupIndex = 0;
        bool isNull = false;
        bool isEmpty = true;
        double value = 0.0;
        std::string readText; ///< how the label reads in the text that brought it
    };
    /// What the last layout has made of a datum.
    struct Slice : CqPieSegmentInfo
    {
        double categoryWidth = 0.0; ///< of its texts
        double valueWidth = 0.0;
        double percentageWidth = 0.0;
        CqChartLabel* categoryLabel = nullptr; ///< null while it doesn't show
        CqChartLabel* valueLabel = nullptr;
        std::vector<CqPoint> line; ///< to labels beside the pie

        bool isShown() const { return getDegree() > 0.0; }
        bool isLeft() const { return getMidDegree() > 180.0; }
    };
    /// The two labels of a slice while they look for a place.
    struct SliceLabels
    {
        bool showCategory;
        bool showValue;
        double categoryWidth;
        double valueWidth;
        int categoryHeight = 0;
        int valueHeight = 0;
        CqRect categoryRect{};
        CqRect valueRect{};

        int height() const { return categoryHeight + valueHeight; }
        void hideValue();
        void hideAll();
        void stack(CqRect place);
    };
    /// What labels beside the pie take from its room.
    struct Border
    {
        int horizontal = 0;
        int vertical = 0;
        int left = 0;
        int right = 0;
        int leftFigures = 0; ///< of that, what can't be shortened
        int rightFigures = 0;
    };

    /// Of labels, until the host sets others. Names beside the pie have `cqCaptionColor`.
    static constexpr CqColor innerColor{255, 255, 255};
    static constexpr CqColor outerFigureColor{194, 194, 194}; ///< also for all labels of "Others"

    static const CqFields<CqPie>& fields();
    template<class T>
    void change(T& member, T value)
    {
        member = value;
        setRequireToVerifyLayout(true);
    }
    void markDataChanged() { change(m_dataChanged, true); }
    bool readSlices();
    Datum& obtainNext(std::size_t& count);
    template<class T>
    std::vector<T> obtainList(T Datum::*member, std::size_t count) const
    {
        std::vector<T> list;
        for (std::size_t i = 0; i < count; ++i)
            list.push_back(m_data[i].*member);
        return list;
    }
    void forgetHover();
    bool isOthers(std::size_t index) const { return m_containOthers && index + 1 == m_data.size(); }
    void colorSlice(std::size_t index);
    CqColor obtainOuterValueLabelColor(CqColor categoryColor) const;
    void colorLabels(const std::vector<CqChartLabel*>& labels, CqColor color) const;
    void updateGrounds();

    // Layout.

    bool areLabelsInside() const { return m_showLabelInsideSlice || !m_hasRoomBeside; }
    bool areLabelsOutside() const;
    bool showsValueLabel() const
    {
        return m_hasRoomForFigures && (m_showDataValueLabel || m_showDataPercentageLabel);
    }
    void forgetData();
    void measureFixedTexts();
    void updateSlices();
    void updateTexts(Slice& slice, double value);
    std::string obtainValueText(double value) const;
    std::string obtainPercentageText(double value) const;
    double obtainValueLabelWidth(const Slice& slice) const;
    double obtainShortestFigures(const Slice& slice) const;
    std::string obtainFigures(const Slice& slice, int room) const;
    void updateSideWidths();
    double obtainLabelHeight() const;
    int obtainFigureWidth(bool isLeft) const;
    Border obtainBorder(CqRect content) const;
    void updateCircle(CqRect content);
    void chooseLabels(CqRect content);
    void createLabels();
    void updateLabels();
    static void showLabel(CqChartLabel& label, const std::string& text, CqRect rect, bool show);
    void registerMenu();
    CqPoint obtainPointOutward(double radius, double degree) const;

    // Labels in the slices.

    void placeInside(const Slice& slice, SliceLabels& labels) const;
    bool isLargest(const Slice& slice) const;
    bool placeFigures(const CqPieSliceRoom& room, std::initializer_list<double> widths, int name,
                      int keptName, SliceLabels& labels) const;
    bool isInSlice(CqPoint point, const CqPieSegmentInfo& slice) const;

    // Labels beside the pie.

    void placeOutside(const CqPieSegmentInfo& slice, SliceLabels& labels);
    void resolveOverlaps();
    void fillPlace(const Slice& slice, CqRect place, bool isVisible);

    // Painting.

    void paintSlices(CqPainter& painter, const CqPaintConfig& config) const;
    void addSlice(CqPainter& painter, const CqPieSegmentInfo& slice) const;
    void addSliceBetweenGaps(CqPainter& painter, const CqPieSegmentInfo& slice) const;
    void paintLeaderLines(CqPainter& painter) const;

    std::vector<Datum> m_data;
    std::size_t m_labelCount = 0; ///< of the data that have their label
    std::size_t m_valueCount = 0;
    std::vector<Slice> m_slices;                 ///< one for each datum of the last layout
    std::vector<CqChartLabel*> m_categoryLabels; ///< children; of the slices that show
    std::vector<CqChartLabel*> m_valueLabels;
    double m_categoryLabelHeight = 0.0;
    double m_valueLabelHeight = 0.0;
    double m_maxLeftSideCategoryLabelWidth = 0.0;
    double m_maxRightSideCategoryLabelWidth = 0.0;
    double m_maxLeftSideValueLabelWidth = 0.0;
    double m_maxRightSideValueLabelWidth = 0.0;
    double m_minLabelWidth = 0.0;        ///< slices with less room than this show no label
    double m_valueLabelExtraWidth = 0.0; ///< what stands between a value and its percentage
    CqTextProperty m_categoryLabelTextProperty;
    CqTextProperty m_valueLabelTextProperty;
    bool m_dataChanged = true;
    int m_currentMouseOverSegmentIndex = -1; ///< among all values, like the next one
    int m_currentMouseDownSegmentIndex = 0;
    double m_radiusOuter = -1.0;
    double m_radiusInner = -1.0;
    double m_centerX = -1.0;
    double m_centerY = -1.0;
    double m_separatorDegree = 0.0;
    double m_totalValue = 0.0;
    double m_labelPathLength = 20.0;
    double m_labelPathLength2 = 20.0;
    int m_spaceWidth = 0;
    int m_labelGap = 1;
    CqChartDataType m_labelDataType = CqChartDataType::String;
    CqChartAggregateType m_labelAggregateType{};
    CqChartDataFormat* m_labelDataFormat = nullptr;
    CqChartDataFormat* m_valueDataFormat = nullptr;
    bool m_labelDataFormatUpdated = true;
    bool m_valueDataFormatUpdated = true;
    bool m_isDonut = true;
    std::vector<CqColor> m_colorSeries;
    bool m_showDataCategoryLabel = true;
    bool m_showDataValueLabel = true;
    bool m_showDataPercentageLabel = true;
    bool m_showLabelInsideSlice = true;
    bool m_showLegend = false;
    bool m_containOthers = false;
    CqColor m_othersColor{0, 0, 0, 1.0};
    CqColor m_otherLabelColor{112, 112, 112, 1.0}; ///< for texts only
    bool m_showSliceSeparator = false;
    CqColor m_defaultInnerLabelColor = innerColor;
    CqColor m_defaultOuterCatalogLabelColor = cqCaptionColor;
    CqColor m_defaultOuterValueLabelColor = outerFigureColor;
    std::vector<CqColor> m_abnormalLabelColors{innerColor};
    bool m_wasRead = false; ///< since the last layout
    bool m_hasRoomBeside =
        true; ///< for names, or for figures that stand there alone; as the last layout found
    bool m_hasRoomForFigures = true;
};
