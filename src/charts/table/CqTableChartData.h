#pragma once

#include "chart/CqChartAggregateType.h"
#include "foundation/CqEnums.h"
#include "foundation/CqExport.h"

#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

class CqTableNodeIndex;
class CqTableRenames;
struct CqTableChildKey;

/// What a table takes for a number that is missing.
constexpr double cqTableNoNumber = std::numeric_limits<double>::lowest();

/// A `std::int64_t` where that is a `long`, for functions that change a `long long`.
class CqLongAsLongLong
{
public:
    explicit CqLongAsLongLong(long& number) : m_number(number), m_copy(number) {}
    CqLongAsLongLong(const CqLongAsLongLong&) = delete;
    CqLongAsLongLong& operator=(const CqLongAsLongLong&) = delete;
    ~CqLongAsLongLong() { m_number = static_cast<long>(m_copy); }
    operator long long&() { return m_copy; }

private:
    long& m_number;
    long long m_copy;
};

/// The caption of a value column: name, display name, and what it holds.
using CqTableValueHeader = std::tuple<std::string, std::string, CqChartDataType, CqChartAggregateType>;

/// A node of the trees in which the host delivers a table's headers, or one cell of
/// its values.
///
/// The host grows a tree from the root down, one call for each dimension of each
/// record, each on the node that the call before has returned. A leaf is a node
/// without children; leaves count from 0 in display order, a node without children
/// being its own leaf 0. A node owns its children.
///
/// The host may add, remove and sort children between those calls, and rename them with
/// `setValueStr`. It doesn't write their text or flags otherwise: the search for a value
/// would miss them.
struct CQ_API CqTableChartData
{
    /// No text, no number, record 0.
    CqTableChartData();
    CqTableChartData(long long metricIndex, std::string text, double value, std::uint64_t databaseIndex,
                     bool isNull, bool isEmpty);
    /// A "Total" and below it one more for each dimension that follows, down to the one
    /// before the last; the value headers hang below the last of them.
    CqTableChartData(bool isSubTotal, long long levelCount, long long metricIndex,
                     std::uint64_t databaseIndex, std::vector<CqTableValueHeader> valueHeaders);
    /// Copies are deep.
    CqTableChartData(const CqTableChartData& other);
    CqTableChartData& operator=(const CqTableChartData& other);
    ~CqTableChartData();

    long long getMetricIndex() const { return metricIndex; }
    std::string getValueStr() const { return valueStr; }
    void setValueStr(std::string text);
    double getValueNum() const { return valueNum; }
    bool getIsEmpty() const { return isEmpty; }
    bool getIsSubTotal() const { return isSubTotal; }
    std::vector<std::uint64_t>* getDatabaseIndex() { return &databaseIndex; }
    std::vector<CqTableChartData*>* getChildDatas() { return &childDatas; }

    // Growing a tree. The record joins this node and the child.

    /// The child for a value of a row dimension; a new one comes last, with a subtotal
    /// row behind it where that is wanted.
    CqTableChartData* rowHeaderSearchAndAddChild(long long metricIndex, std::string text, double value,
                                                 std::uint64_t databaseIndex, bool isNull, bool isEmpty,
                                                 bool withSubtotal);
    /// The same for a column dimension. `level` counts the dimensions from 0, of which
    /// there are `levelCount`; each group but those of the last one ends with a subtotal.
    CqTableChartData* columnHeaderSearchAndAddChild(long long metricIndex, std::string text, double value,
                                                    std::uint64_t databaseIndex, bool isNull, bool isEmpty,
                                                    std::uint64_t levelCount, std::uint64_t reserved,
                                                    std::uint64_t level);
    /// A leaf for each, with its display name.
    void childAddValueHeader(std::vector<CqTableValueHeader> valueHeaders);
    /// Adds a record that isn't there yet.
    void addDatabaseIndex(std::uint64_t index);
    /// Here and in all nodes below.
    void addTotalDatabaseIndex(std::uint64_t index);
    /// Becomes a deep copy of `source`.
    void copyFrom(const CqTableChartData* source);

    // Reading the leaves, which are the columns. An `_ALL` gives one entry for each.

    std::uint64_t getColumnCount();
    /// The records of each. A tree without columns is a leaf itself: `{{0}}` is one column with record 0, not none.
    std::vector<std::vector<std::uint64_t>> getColumnDatabaseIndex() const;
    std::vector<bool> getIsSubTotal_ALL() const;
    /// The dimension that the column is a subtotal of, or its own.
    std::vector<std::uint64_t> getTotalFromMetric_ALL() const;
    /// The text `level` steps above the leaf, or the leaf's own when that leads out of
    /// this tree. `level` comes back less by one for each node on the way.
    std::string getValueStr(std::uint64_t leaf, long long& level);
    std::string getValueStr(std::uint64_t leaf, long& level)
    {
        return getValueStr(leaf, CqLongAsLongLong(level));
    }
    /// The texts from the node `level` steps below this one down to the leaf.
    std::vector<std::string> getColumnHeaderValueString(std::uint64_t leaf, long long level);
    std::vector<std::vector<std::string>> getColumnHeaderValueString_ALL(long long level) const;
    std::vector<std::vector<std::string>> getColumnUUIDVector_ALL(long long level) const
    {
        return getColumnHeaderValueString_ALL(level);
    }
    /// Appends to all four lists; `texts` and `keys` get the same.
    void getColumnInfo_ALL(std::vector<std::vector<std::string>>& texts,
                           std::vector<std::vector<std::string>>& keys, std::vector<bool>& isSubTotal,
                           std::vector<std::uint64_t>& fromMetric, long long level) const;

    // Reading all nodes that stand `level` or more steps below this one, parents before
    // their children: the rows.

    std::vector<std::uint64_t> getRowMetric_ALL(long long level) const;
    std::uint64_t getRowCount(long long level) const;
    std::vector<std::vector<std::uint64_t>> getRowDatabaseIndex(long long level) const;
    std::vector<CqTableChartData*> getRowHeader_ALL(long long level);
    std::vector<bool> getRowHeaderIsSubTotal_ALL(long long level) const;

    long long metricIndex = 0; ///< the dimension, from the outermost; -1 in a value header
    std::string valueStr;
    double valueNum = cqTableNoNumber;
    bool isNull = false;
    bool isEmpty = false;
    std::vector<std::uint64_t> databaseIndex;  ///< the host's records below this node
    std::vector<CqTableChartData*> childDatas; ///< owned
    bool isSubTotal = false;
    long long columnCount = -1; ///< leaves below, once counted

private:
    friend CqTableNodeIndex;

    /// From this node down to a leaf.
    using Path = std::vector<const CqTableChartData*>;

    Path pathTo(std::uint64_t leaf);
    void visitLeaves(Path& path, const std::function<void(const Path&)>& visit) const;
    void visitNodes(long long level, const std::function<void(const CqTableChartData&)>& visit) const;
    void deleteChildren();
    CqTableNodeIndex& index();
    std::size_t findChild(const CqTableChildKey& key);
    CqTableChartData* insertChild(std::size_t position, std::unique_ptr<CqTableChartData> child);

    std::unique_ptr<CqTableNodeIndex> m_index; ///< only for long lists
    std::weak_ptr<CqTableRenames> m_renames;   ///< of the index that this node stands in
};
