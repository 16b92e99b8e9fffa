/*
 * Shows a bar chart in a window, right-clicks on it and saves a picture with the menu open. For
 * the click the library asks Results for a context and gets a pointer to a text that names the
 * figure. That pointer arrives as user data in MenuWindow::answer(), which makes the text the
 * first entry of the menu.
 */
#include "Gallery.h"
#include "SampleAxisProvider.h"

#include <cstdio>

namespace
{

/// Tells in words which figure of the chart was clicked.
class Results : public SampleAxisProvider
{
public:
    // The table is made before the base class exists, which works because resultTable() is static
    // and touches no member.
    Results() : SampleAxisProvider(resultTable()) {}

    void* obtainDataRightClickContext(CqChartDataUser*, CqChartDataPath* path) override
    {
        // Set anew for each click, so a click beside the bars says "Results" and not the last
        // figure. The checks below come before any [0], and the cast gives null for a path of
        // another kind.
        m_clicked = "Results";
        const auto* const chart = dynamic_cast<CqAxisChartDataPath*>(path);
        if (chart && !chart->m_subPaths.empty() && !chart->m_subPaths[0]->m_secondaryIndexPath.empty()) {
            const CqIndexPath& datum = chart->m_subPaths[0]->m_secondaryIndexPath; // {value, category}
            // For example, {1, 2} is the value "2025" and the category "Spices", which gives
            // "Spices 2025: 150".
            const SampleAxisTable::Value& value = m_table.values[datum[0]];
            m_clicked = m_table.categories[datum[1]] + " " + value.label + ": "
                + cqDoubleToString(value.data[datum[1]][0], 0);
        }
        // Points to a member, so it stays valid after the return, until the next click changes the
        // text.
        return &m_clicked;
    }

private:
    static SampleAxisTable resultTable()
    {
        SampleAxisTable table;
        table.categories = {"Coffee", "Tea", "Spices", "Honey"};
        table.values.resize(2);
        table.values[0].label = "2024";
        table.values[0].data = {{310}, {240}, {120}, {95}};
        table.values[1].label = "2025";
        table.values[1].data = {{345}, {210}, {150}, {110}};
        return table;
    }

    std::string m_clicked;
};

/// Opens a menu where the library reports a right click.
class MenuWindow : public CqHostWindow
{
public:
    MenuWindow(CqView* view, CqDiagram& diagram)
        : CqHostWindow(view, 480, 300), m_view(view), m_diagram(diagram)
    {
    }

private:
    bool answer(CqMessage message, std::uint64_t wParam, std::uint64_t lParam) override
    {
        if (message != CqMessage::RightClickMenu)
            return CqHostWindow::answer(message, wParam, lParam);
        const auto& click = *reinterpret_cast<const CqMessageRightClickParam*>(wParam);
        // The cast undoes the one to void* in Results, so both sides have to agree on std::string.
        // Another provider in this window would have to return the same type.
        const auto& datum = *static_cast<const std::string*>(click.userData);
        // Starts with no entries; otherwise each click would add three more to those of the last.
        m_entries = {};
        for (const std::string& label : {datum, std::string("Show the orders"), std::string("Copy")}) {
            auto* const entry = new CqChartToolboxMenuContextAction;
            entry->setLabel(label);
            entry->setShowLabel(true);
            m_entries.addAction(entry);
        }
        auto actions = m_entries.getActions();
        m_menu.prepareMenu(actions);
        CqPoint point;
        // The click is reported in the space of the control, but the menu is placed in that of the
        // diagram.
        cq_controlSpaceToDiagramSpacePoint(m_view, {click.point.x, click.point.y}, &point);
        m_diagram.getGlobalContextMenuEventDiagram()->show(point, m_view, &m_menu, true, {});
        return true;
    }

    CqView* m_view;
    CqDiagram& m_diagram;
    // The entries and the menu are members because the menu stays open after answer() has
    // returned.
    CqChartToolboxMenuContext m_entries;
    CqMenu m_menu;
};

} // namespace

/// A right click on a bar, and a menu that names its figure.
void showMenus()
{
    Results results;
    Page page("menus", {480, 300});
    CqBarChart& chart = page.add(new CqBarChart, {10, 10, 460, 280});
    chart.getTitle()->setText("Results");
    chart.setDataProvider(&results);
    chart.prepareData();
    chart.reloadData();
    // answer() asks the diagram for this object, so it has to be registered before the first
    // click.
    page.diagram().registerGlobalContextMenuEventDiagram();

    CqView* const view = cq_viewCreate();
    {
        // The inner block ends the window's life before the view that it uses is freed below.
        MenuWindow window(view, page.diagram());
        cq_contextAddControl(&page.context(), view);
        cq_contextSetActiveDiagram(&page.context(), view, &page.diagram());
        CqDesktop::run();
        CqDesktop::movePointer(220, 225);
        CqDesktop::click(VK_RBUTTON);
        // Lets the messages of the click run, so that the menu is there when the picture is
        // written.
        CqDesktop::run(500);
        const bool isWritten = CqDesktop::writePng(window.getHandle(), "out/window-menu-datum.png");
        std::printf("%s out/window-menu-datum.png\n", isWritten ? "wrote" : "FAILED to write");
        page.diagram().unregisterGlobalContextMenuEventDiagram();
    }
    // The view leaves the context before it is freed, so that the context doesn't keep a dangling
    // pointer.
    cq_contextRemoveControl(&page.context(), view);
    cq_viewFree(view);
}
