/*
 * Builds header trees record by record and checks their shape, the records kept in their nodes and
 * the lookups over them. addRow and addColumns insert values as a provider would, and show() turns
 * the result into a short bracket text. The tree finds a child again by its value, so a repeated
 * value yields the former node and adds its record there. Later tests change the list of children
 * or their names from outside and search again.
 */
#include "charts/table/CqTableChartData.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace
{

using Records = std::vector<std::uint64_t>;

CqTableChartData* addRow(CqTableChartData* node, long long metric, const std::string& text,
                         std::uint64_t record, bool withSubTotal = false)
{
    return node->rowHeaderSearchAndAddChild(metric, text, 0.0, record, false, false, withSubTotal);
}

/// One record's values, from the outermost dimension on.
void addColumns(CqTableChartData& root, const std::vector<std::string>& texts, std::uint64_t record)
{
    // Goes down into the node just found or made, so the record is entered along the whole path.
    // The tree places the subtotals itself, from the number of levels and the present one.
    CqTableChartData* node = &root;
    for (std::size_t level = 0; level < texts.size(); ++level)
        node = node->columnHeaderSearchAndAddChild(static_cast<long long>(level), texts[level], 0.0, record,
                                                   false, false, texts.size(), 0, level);
}

/// "2021[Q1 Q2 Total]" with the metric index of each "Total".
std::string show(const CqTableChartData& node)
{
    std::string text = node.valueStr;
    // The number tells a subtotal from a value that is merely called "Total".
    if (node.isSubTotal)
        text += std::to_string(node.metricIndex);
    if (node.childDatas.empty())
        return text;
    text += '[';
    for (const CqTableChartData* child : node.childDatas)
        text += (child == node.childDatas.front() ? "" : " ") + show(*child);
    return text + ']';
}

} // namespace

TEST(TableHeaderTree, findsTheRowOfAValueAndItsSubtotal)
{
    CqTableChartData root;
    CqTableChartData* const a = addRow(&root, 0, "A", 3, true);
    EXPECT_EQ(show(root), "[A Total0]");
    EXPECT_EQ(addRow(&root, 0, "A", 4, true), a);
    EXPECT_EQ(addRow(&root, 0, "A", 4, true), a);
    // A new node starts with 0. Record 4 was added twice but is entered once, and the subtotal
    // beside the row collects the same records as the row.
    EXPECT_EQ(root.databaseIndex, (Records{0, 3, 4}));
    EXPECT_EQ(a->databaseIndex, (Records{3, 4}));
    EXPECT_EQ(root.childDatas[1]->databaseIndex, (Records{3, 4}));

    EXPECT_NE(root.rowHeaderSearchAndAddChild(0, "A", 0.0, 5, true, false, false), a) << "null is no \"A\"";
    EXPECT_FALSE(addRow(&root, 0, "Total", 6)->isSubTotal);
    EXPECT_EQ(show(root), "[A Total0 A Total]");
}

TEST(TableHeaderTree, endsEachGroupOfColumnsWithItsSubtotals)
{
    CqTableChartData root;
    addColumns(root, {"2021", "Q2", "April"}, 1);
    addColumns(root, {"2021", "Q3", "July"}, 2);
    addColumns(root, {"2022", "Q2", "May"}, 3);
    // Q3 was added when Total1 already closed the group, so new values go in front of the
    // subtotal. The years have no Total0 beside them.
    EXPECT_EQ(show(root), "[2021[Q2[April Total2] Q3[July Total2] Total1] 2022[Q2[May Total2] Total1]]");
    EXPECT_EQ(root.childDatas[0]->childDatas.back()->databaseIndex, (Records{1, 2}));
    EXPECT_EQ(root.childDatas[0]->childDatas[0]->childDatas.back()->databaseIndex, Records{1});

    const CqTableChartData total(true, 5, 1, 0, {{"a", "b", {}, {}}, {"c", "d", {}, {}}});
    EXPECT_EQ(show(total), "Total1[Total2[Total3[b d]]]");
    CqTableChartData orphan;
    // Q1 gets its Total2 at once, before it has a child of its own, but no Total1 appears beside
    // it under this root.
    orphan.columnHeaderSearchAndAddChild(1, "Q1", 0.0, 0, false, false, 3, 0, 1);
    EXPECT_EQ(show(orphan), "[Q1[Total2]]");
}

TEST(TableHeaderTree, answersForEachColumn)
{
    CqTableChartData root;
    addColumns(root, {"2021", "Q2"}, 1);
    addColumns(root, {"2022", "Q1"}, 2);
    using Texts = std::vector<std::string>;
    std::vector<Texts> texts, keys;
    std::vector<bool> isSubTotal;
    Records fromMetric;
    root.getColumnInfo_ALL(texts, keys, isSubTotal, fromMetric, 1);
    const std::vector<Texts> expected{{"2021", "Q2"}, {"2021", "Total"}, {"2022", "Q1"}, {"2022", "Total"}};
    EXPECT_EQ(texts, expected);
    EXPECT_EQ(keys, expected);
    EXPECT_EQ(isSubTotal, (std::vector<bool>{false, true, false, true}));
    EXPECT_EQ(fromMetric, (Records{1, 1, 1, 1}));
    EXPECT_EQ(root.getColumnCount(), 4);
    EXPECT_EQ(root.getColumnDatabaseIndex()[2], Records{2});

    const struct
    {
        std::uint64_t leaf;
        long long level;
        const char* text;
        long long levelAfter;
    } cases[] = {{0, 0, "Q2", -3}, {2, 1, "2022", -2}, {3, 2, "", -1}, {1, 9, "Total", 6}, {4, 1, "", 1}};
    // Level 0 is the leaf, 1 its year, 2 the root with its empty text. The call takes the 3 nodes
    // of that path off the level passed in: 0 becomes -3, 9 becomes 6. Beyond the root the leaf's
    // own text is returned, and for the missing leaf 4 the level stays as it was.
    for (const auto& c : cases) {
        long long level = c.level;
        std::int64_t sameLevel = c.level; // another type here and there
        EXPECT_EQ(root.getValueStr(c.leaf, level), c.text) << c.leaf;
        EXPECT_EQ(root.getValueStr(c.leaf, sameLevel), c.text) << c.leaf;
        EXPECT_EQ(level, c.levelAfter) << c.leaf;
        EXPECT_EQ(sameLevel, c.levelAfter) << c.leaf;
    }
    EXPECT_EQ(root.getColumnHeaderValueString(4, 0), Texts{""});
    EXPECT_EQ(root.getRowMetric_ALL(1), (Records{0, 1, 1, 0, 1, 1}));
    EXPECT_EQ(CqTableChartData().getRowCount(1), 0);
    EXPECT_EQ(CqTableChartData().getColumnCount(), 1);
}

/// Long lists are searched through an index, which the host's own changes must not fool.
TEST(TableHeaderTree, findsValuesInLongListsThatTheHostSortsMeanwhile)
{
    CqTableChartData root;
    constexpr int count = 200;
    const auto add = [&](std::uint64_t record) {
        // 37 and 200 have no common factor, so records 0 to 199 give 200 different values in mixed
        // order, and record + 200 gives the same value again.
        return addRow(&root, 0, "value " + std::to_string(record * 37 % count), record, true);
    };
    for (std::uint64_t record = 0; record < count; ++record) {
        add(record);
        if (record == 100)
            std::ranges::reverse(*root.getChildDatas()); // subtotals in front of their rows
    }
    for (std::uint64_t record = 2 * count; record-- > 0;)
        add(record);
    EXPECT_EQ(root.childDatas.size(), 2 * count);
    // Records 0 to 399, where the 0 that a new root starts with coincides with record 0.
    EXPECT_EQ(root.databaseIndex.size(), 2 * count);
    Records sorted = root.databaseIndex;
    std::ranges::sort(sorted);
    EXPECT_EQ(std::ranges::unique(sorted).size(), 0);

    delete root.childDatas.back();
    root.childDatas.pop_back();
    add(0);
    EXPECT_EQ(std::ranges::count(root.childDatas, "value 0", &CqTableChartData::valueStr), 1);
}

/// Short lists have no index, and the one from before must not count for the next long one.
TEST(TableHeaderTree, findsValuesInAListThatWasShortMeanwhile)
{
    CqTableChartData root;
    for (std::uint64_t record = 0; record < 13; ++record)
        addRow(&root, 0, "value " + std::to_string(record), record);
    addRow(&root, 0, "value 0", 0);
    delete root.childDatas.back();
    root.childDatas.pop_back();
    // There were 13 children at the last search, 12 after the removal, and there are 13 again with
    // "new". The length alone can't tell that an index is out of date.
    CqTableChartData* const child = addRow(&root, 0, "new", 0);
    EXPECT_EQ(addRow(&root, 0, "new", 1), child);
}

TEST(TableHeaderTree, findsValuesInLongListsUnderTheirNewNames)
{
    CqTableChartData root;
    constexpr std::uint64_t count = 30'000; // too many for a walk through the list at each search
    for (std::uint64_t record = 0; record < count; ++record) {
        const std::string number = std::to_string(record);
        CqTableChartData* const child = addRow(&root, 0, "raw " + number, record);
        child->setValueStr("once " + number);
        child->setValueStr("value " + number);
        ASSERT_EQ(addRow(&root, 0, "value " + number, record), child);
    }
    EXPECT_EQ(root.childDatas.size(), count);
    // Children 7 and 9 now share a name, and the one in front must be found. The name "value 7" is
    // free again, so searching for it appends a child.
    root.childDatas[7]->setValueStr("value 9");
    EXPECT_EQ(addRow(&root, 0, "value 9", 0), root.childDatas[7]) << "the first of two";
    EXPECT_EQ(addRow(&root, 0, "value 7", 0), root.childDatas[count]) << "a new one";

    // Taken over and removed from the list before the root is overwritten, which would delete it
    // otherwise. Renaming it afterwards must work without the list it once stood in.
    const std::unique_ptr<CqTableChartData> removed(root.childDatas.back());
    root.childDatas.pop_back();
    root = CqTableChartData();
    removed->setValueStr("alone");
}

TEST(TableHeaderTree, copiesAreDeep)
{
    auto source = std::make_unique<CqTableChartData>();
    addColumns(*source, {"a", "b", "c"}, 1);
    CqTableChartData copy(*source);
    CqTableChartData assigned;
    addRow(&assigned, 0, "old", 0);
    assigned = *source;
    const std::string expected = show(*source);
    // With the source gone, a node that was shared instead of copied would be read after its
    // deletion.
    source.reset();
    EXPECT_EQ(show(copy), expected);
    EXPECT_EQ(show(assigned), expected);
    // The source is part of the target here, so its nodes must be copied before the target's old
    // ones are deleted.
    copy = *copy.childDatas[0];
    EXPECT_EQ(show(copy), "a[b[c Total2] Total1]");
}
