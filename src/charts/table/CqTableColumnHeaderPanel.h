#pragma once

#include "charts/table/CqTablePanel.h"

#include <vector>

/// The headers of a table's columns. A header may span several columns, and that of a
/// subtotal several rows, so they are no grid: each cell says where it stands.
class CQ_API CqTableColumnHeaderPanel : public CqTablePanel
{
public:
    void customSerialize() override;
    /// No text can create one.
    std::string customSerializeTypeID() override;
    bool customDeserialize() override;

    bool pointerMoved(CqEvent event) override;

    /// Empties the panel for `level` header rows above these columns. With a value
    /// header, the bottom row holds the captions of the values.
    void init(std::uint64_t level, std::uint64_t xStart, std::uint64_t xEnd, bool hasValueHeader);
    void addTableColumnInfo(CqTableColumnHeaderInfo info);
    std::vector<CqTableColumnHeaderInfo> getTableColumnInfo() const { return m_tableColumnInfo; }
    std::uint64_t getLevel() const { return m_level; }
    bool getHasValueHeader() const { return m_hasValueHeader; }

    /// Where a cell stands in a panel of this height.
    struct Span
    {
        int top;
        int height;
    };
    Span obtainSpan(const CqTableColumnHeaderInfo& info, int panelHeight) const;

private:
    std::uint64_t m_level = 0;
    bool m_hasValueHeader = false;
    std::vector<CqTableColumnHeaderInfo> m_tableColumnInfo;
};
