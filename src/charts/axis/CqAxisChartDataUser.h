#pragma once

#include "chart/CqChartDataUser.h"
#include "charts/axis/CqAxisChartDataUserAxisData.h"
#include "charts/axis/CqAxisChartValueNameInfo.h"
#include "foundation/CqColor.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class CqAxisChartDataProvider;

/// Reads the data of a chart with axes: once for each preparation it walks all values, and
/// keeps their ranges, sums and names. Everybody else reads those.
///
/// A value is named by its chart type and its position among the values of that type, which
/// the accessors turn into the provider's number. They give 0, false or an empty text for
/// what there isn't, and while nothing is prepared.
class CQ_API CqAxisChartDataUser : public CqChartDataUser
{
public:
    using ValueNames = std::map<CqAxisChartType, std::vector<CqAxisChartValueNameInfo>>;

    explicit CqAxisChartDataUser(CqChart* chart);
    /// A copy has the same chart and provider, and prepared data of its own.
    CqAxisChartDataUser(const CqAxisChartDataUser& other);
    CqAxisChartDataUser& operator=(const CqAxisChartDataUser& other);

    void resetData() override;
    /// Prepares nothing unless there are dimensions, values and categories.
    void customPrepareData(CqChartDataProvider* provider) override;
    void customReloadData() override;
    void customReloadColors() override;
    ~CqAxisChartDataUser() override;

    // The two steps of a preparation.

    virtual void customPrepareDataForXAxis(CqChartDataProvider* provider);
    /// What a datum counts for in ranges and sums.
    virtual double obtainValueDataForMinMaxValues(CqAxisChartDataProvider* provider, CqIndexPath path);
    virtual void customPrepareDataForYAxis(CqChartDataProvider* provider);

    /// Whether the user can hide single values of this type.
    virtual bool supportValueVisibilitySetting(CqAxisChartType type);
    virtual std::size_t obtainValueCount(CqAxisChartType type);
    /// The position among the names of all types, or -1.
    virtual int obtainRealValueIndex(CqAxisChartType type, std::size_t index);
    virtual double obtainValueData(CqAxisChartType type, CqIndexPath path);
    /// Of a value, or of its datum in a category.
    virtual bool obtainValueColor(CqAxisChartType type, CqIndexPath path, CqColor& color);
    virtual bool obtainValueIsNull(CqAxisChartType type, CqIndexPath path);
    /// Also true for data that are no finite numbers.
    virtual bool obtainValueIsGenerated(CqAxisChartType type, CqIndexPath path);
    virtual std::string obtainValueLabel(CqAxisChartType type, std::size_t index);
    virtual std::string obtainValueID(CqAxisChartType type, std::size_t index);

    /// As the provider counts, whose columns may be of several types. A path stays as it is where the type has no such
    /// value: the host's table may have changed since the preparation.
    CqIndexPath obtainProviderPath(CqAxisChartType type, CqIndexPath path) const;
    /// The first column that shows, or else the first one: what holds for all values, hosts tell of that.
    std::size_t findFirstShownValue(CqAxisChartDataProvider& provider);
    /// Whether groups split this column of the host, which may go on saying so after its last group has gone.
    bool isValueSplit(CqAxisChartDataProvider& provider, std::size_t value);
    /// The first bar that groups split, by its position among the bars.
    std::optional<std::size_t> findSplitBar(CqAxisChartDataProvider& provider);
    /// The one whose groups bars show. Where the host says so of none, it is the first one: that question may not be
    /// answered. Where it says so only of others, such as a line, bars have no groups.
    std::optional<std::size_t> findGroupedBar(CqAxisChartDataProvider& provider);

    /// Whether groups split the lines, of which the host then tells by the groups' numbers. Where it says so only of a
    /// column that doesn't show, they are values. A host of lines may answer only `obtainUniqueGroupDataCount`.
    bool areLinesSplit(CqAxisChartDataProvider& provider);
    /// Of any column, shown or not. False also where the host may not answer that question.
    bool isAnyValueSplit(CqAxisChartDataProvider& provider);

    /// Null, or no finite number.
    bool obtainValueIsMissing(CqAxisChartType type, CqIndexPath path);
    /// Of a value as a whole, since the host may mark single data: what more than half of them have. Empty: the host
    /// gives them none, or others, or it would be that of all lines and bars.
    std::optional<CqColor> obtainCommonColor(CqAxisChartType type, std::size_t index);

    /// These stay this user's.
    CqAxisChartDataUserAxisData* getXAxisUserData() const { return m_xAxisUserData.get(); }
    CqAxisChartDataUserAxisData* getYAxisUserData() const { return m_yAxisUserData.get(); }
    /// The same of the categories alone that the host restricts a continuous X axis to; null: of all.
    CqAxisChartDataUserAxisData* getChosenYAxisUserData() const { return m_chosenYAxisUserData.get(); }
    bool getPreparedData() const { return m_preparedData; }
    /// After a preparation without data, still those of the one before.
    const ValueNames& getValueNames() const { return m_valueNames; }

protected:
    /// Fills the Y axis's data and the names of values.
    void prepareValues(CqAxisChartDataProvider& provider, std::size_t valueCount, bool areLines);

    double m_minZ = 0.0; ///< the range of bubbles
    double m_maxZ = 0.0;

private:
    /// What `ask` says of a value, whose own number then stands in the path. `none` for what
    /// there isn't.
    template<class T, class Ask>
    T askProvider(CqAxisChartType type, CqIndexPath path, T none, Ask ask);

    using CommonColors = CqAxisChartDataUserAxisData::PerType<std::vector<std::optional<CqColor>>>;
    CommonColors readCommonColors();
    std::optional<CqColor> readCommonColor(CqAxisChartType type, std::size_t index);

    ValueNames m_valueNames;
    std::unique_ptr<CqAxisChartDataUserAxisData> m_yAxisUserData;
    std::unique_ptr<CqAxisChartDataUserAxisData> m_xAxisUserData;
    bool m_preparedData = false;
    std::unique_ptr<CqAxisChartDataUserAxisData> m_chosenYAxisUserData;
    CommonColors m_commonColors; ///< empty until somebody asks
};
