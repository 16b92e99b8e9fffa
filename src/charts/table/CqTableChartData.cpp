/*
 * Grows and reads the trees of table headers. The host goes from the root down: a search-and-add
 * call finds or makes the child for a value, files the record in both nodes and returns the child
 * for the next call. Lists of children and records are walked while short and looked up in an
 * index once long. visitLeaves hands out the path to each childless node, which is a column;
 * visitNodes hands out the nodes from a given depth on, which are rows. Leaf counts are cached,
 * and growing or copying a tree resets them.
 */
#include "charts/table/CqTableChartData.h"

#include "charts/table/CqTableNodeIndex.h"

#include <algorithm>
#include <utility>

namespace
{

constexpr char totalText[] = "Total"; // in texts and keys, so never localized
/// A subtotal row is a leaf: no dimension follows it.
constexpr long long noLevels = -1;
/// Up to here a walk through a list beats a search in an index.
constexpr std::size_t longestWalk = 12;

// A metricIndex of -1, as in a value header, would become a huge number in the cast; here it
// counts as 0.
std::uint64_t positiveMetric(const CqTableChartData& node)
{
    return static_cast<std::uint64_t>(std::max(node.metricIndex, 0LL));
}

bool isSubTotalPath(const std::vector<const CqTableChartData*>& path)
{
    return std::ranges::any_of(path, &CqTableChartData::isSubTotal);
}

// The subtotal nearest the root decides, since those below only continue it: with Totals of
// metricIndex 1 and 2 on the path the result is 1. Without a subtotal it is the leaf's
// metricIndex.
std::uint64_t totalFromMetric(const std::vector<const CqTableChartData*>& path)
{
    const auto subTotal = std::ranges::find_if(path, &CqTableChartData::isSubTotal);
    return positiveMetric(subTotal == path.end() ? *path.back() : **subTotal);
}

// `level` is a position in the path, so 1 leaves out the node where the path starts. A negative
// one counts as 0, and one past the end gives an empty list.
std::vector<std::string> textsFrom(const std::vector<const CqTableChartData*>& path, long long level)
{
    std::vector<std::string> texts;
    for (std::size_t i = static_cast<std::size_t>(std::max(level, 0LL)); i < path.size(); ++i)
        texts.push_back(path[i]->valueStr);
    return texts;
}

} // namespace

CqTableChartData::CqTableChartData() : CqTableChartData(0, {}, cqTableNoNumber, 0, false, false) {}

CqTableChartData::CqTableChartData(long long metricIndex, std::string text, double value,
                                   std::uint64_t databaseIndex, bool isNull, bool isEmpty)
    : metricIndex(metricIndex),
      valueStr(std::move(text)),
      valueNum(value),
      isNull(isNull),
      isEmpty(isEmpty),
      databaseIndex{databaseIndex}
{
}

CqTableChartData::CqTableChartData(bool isSubTotal, long long levelCount, long long metricIndex,
                                   std::uint64_t databaseIndex, std::vector<CqTableValueHeader> valueHeaders)
    : CqTableChartData(metricIndex, totalText, cqTableNoNumber, databaseIndex, false, false)
{
    this->isSubTotal = isSubTotal;
    // The chain ends at metricIndex levelCount - 2. With levelCount 4 and metricIndex 1, a child
    // with 2 is made, and that one takes the value headers. With `noLevels` the limit is -3, so a
    // subtotal row gets no child.
    if (metricIndex >= levelCount - 2)
        childAddValueHeader(std::move(valueHeaders));
    else
        childDatas.push_back(
            new CqTableChartData(true, levelCount, metricIndex + 1, databaseIndex, std::move(valueHeaders)));
}

CqTableChartData::CqTableChartData(const CqTableChartData& other)
{
    copyFrom(&other);
}

CqTableChartData& CqTableChartData::operator=(const CqTableChartData& other)
{
    copyFrom(&other);
    return *this;
}

CqTableChartData::~CqTableChartData()
{
    deleteChildren();
}

void CqTableChartData::deleteChildren()
{
    for (const CqTableChartData* child : childDatas)
        delete child;
    childDatas.clear();
}

CqTableNodeIndex& CqTableChartData::index()
{
    if (!m_index)
        m_index = std::make_unique<CqTableNodeIndex>();
    return *m_index;
}

/// The position of the first such child, or the count of children.
std::size_t CqTableChartData::findChild(const CqTableChildKey& key)
{
    // The cap makes the index report a miss as the walk below does, with the count of children,
    // which is what the callers compare with.
    if (childDatas.size() > longestWalk)
        return std::min(index().findChild(childDatas, key), childDatas.size());
    const auto found = std::ranges::find_if(childDatas, [&](const auto* child) { return key.fits(*child); });
    return static_cast<std::size_t>(found - childDatas.begin());
}

CqTableChartData* CqTableChartData::insertChild(std::size_t position, std::unique_ptr<CqTableChartData> child)
{
    childDatas.insert(childDatas.begin() + static_cast<std::ptrdiff_t>(position), child.get());
    if (m_index)
        m_index->childAdded(childDatas, position);
    return child.release();
}

void CqTableChartData::setValueStr(std::string text)
{
    // The index hears of the change while `valueStr` still holds the old text. The lock fails when
    // there is no such index or it is gone, and then only the text changes.
    if (const auto renames = m_renames.lock())
        renames->add(*this);
    valueStr = std::move(text);
}

// Growing a tree

CqTableChartData* CqTableChartData::rowHeaderSearchAndAddChild(long long metricIndex, std::string text,
                                                               double value, std::uint64_t databaseIndex,
                                                               bool isNull, bool isEmpty, bool withSubtotal)
{
    // This drops the leaf count of this node only; the nodes above dropped theirs when the host
    // came down through them.
    columnCount = -1;
    addDatabaseIndex(databaseIndex);
    const std::size_t position = findChild({text, isNull, isEmpty, false});
    if (position == childDatas.size()) {
        insertChild(position,
                    std::make_unique<CqTableChartData>(metricIndex, std::move(text), value, databaseIndex,
                                                       isNull, isEmpty));
        if (withSubtotal)
            insertChild(position + 1,
                        std::make_unique<CqTableChartData>(true, noLevels, metricIndex, databaseIndex,
                                                           std::vector<CqTableValueHeader>()));
    }
    CqTableChartData* const child = childDatas[position];
    child->addDatabaseIndex(databaseIndex);
    // The subtotal of a value stands directly behind it, as in A, Total, B, Total. One made just
    // now has the record already, and the duplicate is ignored.
    if (position + 1 < childDatas.size() && childDatas[position + 1]->isSubTotal)
        childDatas[position + 1]->addDatabaseIndex(databaseIndex);
    return child;
}

CqTableChartData* CqTableChartData::columnHeaderSearchAndAddChild(long long metricIndex, std::string text,
                                                                  double value, std::uint64_t databaseIndex,
                                                                  bool isNull, bool isEmpty,
                                                                  std::uint64_t levelCount, std::uint64_t,
                                                                  std::uint64_t level)
{
    columnCount = -1;
    addDatabaseIndex(databaseIndex);
    std::size_t position = findChild({text, isNull, isEmpty, false}); // a value "Total" is no subtotal
    if (position == childDatas.size()) {
        auto child = std::make_unique<CqTableChartData>(metricIndex, std::move(text), value, databaseIndex,
                                                        isNull, isEmpty);
        // A new group gets its subtotal at once, before any value: with levelCount 3 this happens
        // at levels 0 and 1, not at 2. The test for more than one level also keeps levelCount - 1
        // from wrapping at 0.
        if (levelCount > 1 && level < levelCount - 1)
            child->childDatas.push_back(new CqTableChartData(true, static_cast<long long>(levelCount),
                                                             static_cast<long long>(level) + 1, databaseIndex,
                                                             {}));
        // Below level 0 the group was made with a subtotal: for A, B, Total the position 3 becomes
        // 2, which gives A, B, C, Total. The list at level 0 has no subtotal, so a new value is
        // appended there.
        if (levelCount > 1 && level != 0 && !childDatas.empty())
            --position; // the subtotal stays last
        insertChild(position, std::move(child));
    }
    CqTableChartData* const child = childDatas[position];
    child->addDatabaseIndex(databaseIndex);
    // A Total can have a chain of further Totals below it, and the record has to reach each of
    // them.
    if (childDatas.back()->isSubTotal)
        childDatas.back()->addTotalDatabaseIndex(databaseIndex);
    return child;
}

void CqTableChartData::childAddValueHeader(std::vector<CqTableValueHeader> valueHeaders)
{
    columnCount = -1;
    for (auto& header : valueHeaders)
        childDatas.push_back(
            new CqTableChartData(-1, std::move(std::get<1>(header)), cqTableNoNumber, 0, false, false));
}

void CqTableChartData::addDatabaseIndex(std::uint64_t index)
{
    // The 13th record is still added by a walk; the index is first asked for the 14th. The order
    // of arrival is kept, as CqTableChartDataUser::buildRows reads the front record.
    if (databaseIndex.size() <= longestWalk) {
        if (std::ranges::find(databaseIndex, index) == databaseIndex.end())
            databaseIndex.push_back(index);
        return;
    }
    // The same record often comes twice in a row: the parent files it in the child, then the
    // host's next call on that child files it again. `this->` is needed as the parameter hides the
    // method.
    if (databaseIndex.back() == index || this->index().containsRecord(databaseIndex, index))
        return;
    databaseIndex.push_back(index);
    this->index().recordAdded(databaseIndex);
}

void CqTableChartData::addTotalDatabaseIndex(std::uint64_t index)
{
    addDatabaseIndex(index);
    for (CqTableChartData* child : childDatas)
        child->addTotalDatabaseIndex(index);
}

void CqTableChartData::copyFrom(const CqTableChartData* source)
{
    if (!source || source == this)
        return;
    // Copied first: the source may stand below this node.
    std::vector<CqTableChartData*> children;
    for (const CqTableChartData* child : source->childDatas)
        children.push_back(new CqTableChartData(*child));
    setValueStr(source->valueStr); // first: it may be a child that its parent searches for
    metricIndex = source->metricIndex;
    valueNum = source->valueNum;
    isNull = source->isNull;
    isEmpty = source->isEmpty;
    databaseIndex = source->databaseIndex;
    isSubTotal = source->isSubTotal;
    // From here on `source` must not be read: if it stands below this node, it is deleted now.
    deleteChildren();
    childDatas = std::move(children);
    columnCount = -1;
    // The index describes children and records that were just replaced, so it goes and is made
    // anew on demand. `m_renames` stays, as this node keeps its place under its parent.
    m_index.reset();
}

// Reading the leaves

std::uint64_t CqTableChartData::getColumnCount()
{
    if (columnCount < 0) {
        columnCount = 0;
        Path path;
        visitLeaves(path, [this](const Path&) { ++columnCount; });
    }
    return static_cast<std::uint64_t>(columnCount);
}

// One path serves the whole walk, and each node takes itself off again at the end, so a visitor
// must copy what it wants to keep.
void CqTableChartData::visitLeaves(Path& path, const std::function<void(const Path&)>& visit) const
{
    path.push_back(this);
    for (const CqTableChartData* child : childDatas)
        child->visitLeaves(path, visit);
    if (childDatas.empty())
        visit(path);
    path.pop_back();
}

/// Ends early, at this node, when there is no such leaf.
CqTableChartData::Path CqTableChartData::pathTo(std::uint64_t leaf)
{
    Path path{this};
    CqTableChartData* node = this;
    while (node) {
        CqTableChartData* next = nullptr;
        // Whole subtrees are skipped by their leaf counts. With children of 2 and 3 leaves, leaf 3
        // passes the first, becomes 1 and falls into the second.
        for (CqTableChartData* child : node->childDatas) {
            const std::uint64_t count = child->getColumnCount();
            if (leaf < count) {
                next = child;
                path.push_back(child);
                break;
            }
            leaf -= count;
        }
        node = next;
    }
    return path;
}

std::vector<std::vector<std::uint64_t>> CqTableChartData::getColumnDatabaseIndex() const
{
    std::vector<std::vector<std::uint64_t>> records;
    Path path;
    visitLeaves(path, [&](const Path& leaf) { records.push_back(leaf.back()->databaseIndex); });
    return records;
}

std::vector<bool> CqTableChartData::getIsSubTotal_ALL() const
{
    std::vector<bool> flags;
    Path path;
    visitLeaves(path, [&](const Path& leaf) { flags.push_back(isSubTotalPath(leaf)); });
    return flags;
}

std::vector<std::uint64_t> CqTableChartData::getTotalFromMetric_ALL() const
{
    std::vector<std::uint64_t> metrics;
    Path path;
    visitLeaves(path, [&](const Path& leaf) { metrics.push_back(totalFromMetric(leaf)); });
    return metrics;
}

std::string CqTableChartData::getValueStr(std::uint64_t leaf, long long& level)
{
    const Path path = pathTo(leaf);
    // A last node that has children means there is no such leaf; `level` is left as it was.
    if (!path.back()->childDatas.empty())
        return {};
    const auto length = static_cast<long long>(path.size());
    // With three nodes on the path and level 1, the text comes from position 3 - 1 - 1 = 1 and
    // `level` comes back as -2. The steps must be taken before `level` changes.
    const long long steps = level >= 0 && level < length ? level : 0;
    level -= length;
    return path[static_cast<std::size_t>(length - 1 - steps)]->valueStr;
}

std::vector<std::string> CqTableChartData::getColumnHeaderValueString(std::uint64_t leaf, long long level)
{
    return textsFrom(pathTo(leaf), level);
}

std::vector<std::vector<std::string>> CqTableChartData::getColumnHeaderValueString_ALL(long long level) const
{
    std::vector<std::vector<std::string>> texts;
    Path path;
    visitLeaves(path, [&](const Path& leaf) { texts.push_back(textsFrom(leaf, level)); });
    return texts;
}

void CqTableChartData::getColumnInfo_ALL(std::vector<std::vector<std::string>>& texts,
                                         std::vector<std::vector<std::string>>& keys,
                                         std::vector<bool>& isSubTotal,
                                         std::vector<std::uint64_t>& fromMetric, long long level) const
{
    Path path;
    // A single walk fills the four lists, so entries added together belong to the same leaf.
    visitLeaves(path, [&](const Path& leaf) {
        texts.push_back(textsFrom(leaf, level));
        keys.push_back(texts.back());
        isSubTotal.push_back(isSubTotalPath(leaf));
        fromMetric.push_back(totalFromMetric(leaf));
    });
}

// Reading the rows

void CqTableChartData::visitNodes(long long level,
                                  const std::function<void(const CqTableChartData&)>& visit) const
{
    // The level keeps falling below 0 on the way down, so all deeper nodes are visited too. Level
    // 1 leaves out only the starting node, level 0 includes it.
    if (level < 1)
        visit(*this);
    for (const CqTableChartData* child : childDatas)
        child->visitNodes(level - 1, visit);
}

std::vector<std::uint64_t> CqTableChartData::getRowMetric_ALL(long long level) const
{
    std::vector<std::uint64_t> metrics;
    visitNodes(level, [&](const CqTableChartData& node) {
        metrics.push_back(static_cast<std::uint64_t>(node.metricIndex));
    });
    return metrics;
}

std::uint64_t CqTableChartData::getRowCount(long long level) const
{
    std::uint64_t count = 0;
    visitNodes(level, [&](const CqTableChartData&) { ++count; });
    return count;
}

std::vector<std::vector<std::uint64_t>> CqTableChartData::getRowDatabaseIndex(long long level) const
{
    std::vector<std::vector<std::uint64_t>> records;
    visitNodes(level, [&](const CqTableChartData& node) { records.push_back(node.databaseIndex); });
    return records;
}

std::vector<CqTableChartData*> CqTableChartData::getRowHeader_ALL(long long level)
{
    // The tree still owns these nodes. Parents come before their children, which buildRows needs
    // to find the group around a row.
    std::vector<CqTableChartData*> nodes;
    visitNodes(level, [&](const CqTableChartData& node) {
        nodes.push_back(const_cast<CqTableChartData*>(&node)); // all below a node that isn't const
    });
    return nodes;
}

std::vector<bool> CqTableChartData::getRowHeaderIsSubTotal_ALL(long long level) const
{
    std::vector<bool> flags;
    visitNodes(level, [&](const CqTableChartData& node) { flags.push_back(node.isSubTotal); });
    return flags;
}
