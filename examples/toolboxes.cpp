/*
 * Shows a toolbox with its drop-down menu, without a real chart behind it. Entries supplies the
 * buttons, the menus and an icon that is drawn and read back at the start. NoChart connects it to
 * the toolbox, which asks for its entries through that data user. Both are made before the page,
 * so they are still there when the toolbox goes. The toolbox is prepared after both have been set,
 * and then a window clicks into it and takes the picture.
 */
#include "Gallery.h"
#include "HostWindow.h"

#include <fstream>
#include <iterator>
#include <map>

namespace
{

/// A pie with a missing slice.
std::string drawIcon()
{
    CqContext context;
    auto* const diagram = new CqDiagram(&context);
    context.addDiagram(diagram);
    diagram->setRect({0, 0, 32, 32});
    diagram->addChild(new Drawing({0, 0, 32, 32}, [](CqPainter& painter) {
        painter.setColor({90, 160, 215});
        // Three quarters of a circle, then a line to its centre. The fill closes the shape, which
        // leaves out the last quarter.
        painter.addCircleArcPath(16, 16, 14, 0, 270);
        painter.addLinePath(16, 16);
        painter.fill();
    }));
    context.printPNG(diagram, "out/icon.png");
    // Read as binary, so that Windows leaves the bytes of the picture alone. If the file can't be
    // opened, the result is an empty string.
    std::ifstream file("out/icon.png", std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// Says what stands in a toolbox and in its menus.
class Entries : public CqChartDataProvider, public CqImageResourceProvider
{
public:
    Entries()
    {
        add(m_buttons, "Sort", "icon");
        add(m_buttons, "Show", "");
        // A button with an icon and an empty label. No menu is filed under the empty name, so it
        // has nothing to drop down.
        add(m_buttons, "", "icon");
        // The key is the label of the button above. A menu belongs to a button by this name alone,
        // so the two have to match.
        for (const char* label : {"By name", "By value", "As the data come"})
            add(m_menus["Sort"], label, "");
        for (const char* label : {"Values", "Shares"})
            add(m_menus["Show"], label, "");
    }

    void beforePrepareData(CqChartDataUser*) override {}
    void afterPrepareData(CqChartDataUser*) override {}
    std::size_t obtainDimensionCount(CqChartDataUser*) override { return 0; }
    CqChartToolboxMenuContext* obtainDataToolboxContext(CqChartDataUser*, CqChartDataPath*) override
    {
        return &m_buttons;
    }
    bool obtainDataShouldDropDownMenu(CqChartDataUser*, CqChartDataPath* path) override
    {
        return m_menus.contains(path->m_identifier);
    }
    CqChartToolboxMenuContext* obtainDataDropDownMenuContext(CqChartDataUser*, CqChartDataPath* path) override
    {
        // Meant for identifiers that have a menu: for another one the map would add an empty menu,
        // which the check above would then find.
        return &m_menus[path->m_identifier];
    }
    // Gives the same icon for whatever name is asked. The data is not copied: the pointer leads
    // into m_icon, which stays unchanged as long as this object lives.
    std::uint64_t obtainResource(const std::string&, const unsigned char** data) override
    {
        *data = reinterpret_cast<const unsigned char*>(m_icon.data());
        return m_icon.size();
    }

private:
    // The label is also the identifier, so entries with the same label would share one path. An
    // empty icon name switches the icon off.
    void add(CqChartToolboxMenuContext& context, const std::string& label, const std::string& icon)
    {
        auto* const entry = new CqChartToolboxMenuContextAction;
        entry->setLabel(label);
        entry->setShowLabel(true);
        entry->setResourceID(icon);
        entry->setShowIcon(!icon.empty());
        m_paths[label].m_identifier = label;
        // Elements of a std::map keep their address when others are added, so the entry's pointer
        // stays valid.
        entry->setDataPath(&m_paths[label]);
        context.addAction(entry);
    }

    std::string m_icon = drawIcon();
    // Declared before the menus and buttons and so destroyed after them, as their entries point in
    // here.
    std::map<std::string, CqChartDataPath> m_paths;
    std::map<std::string, CqChartToolboxMenuContext> m_menus;
    CqChartToolboxMenuContext m_buttons;
};

/// Stands between a toolbox and its provider, as a chart would.
class NoChart : public CqChartDataUser
{
public:
    // Has no chart to name, and the methods below are empty, as there is no data to prepare or
    // load.
    NoChart() : CqChartDataUser(nullptr) {}
    void resetData() override {}
    void customPrepareData(CqChartDataProvider*) override {}
    void customReloadData() override {}
};

} // namespace

void showToolboxes()
{
    Entries entries;
    NoChart user;
    // The way from toolbox to entries: the toolbox knows the user, and the user knows the
    // provider.
    user.setDataProvider(&entries);
    Page page("toolbox", {400, 160});
    page.diagram().registerGlobalContextMenuEventDiagram();
    CqChartToolbox& toolbox = page.add(new CqChartToolbox, {10, 10, 380, 25});
    toolbox.setDataUser(&user);
    toolbox.setImageResourceProvider(&entries);
    toolbox.prepare();

    HostWindow window(&page.context(), &page.diagram(), 400, 160);
    CqDesktop::movePointer(260, 20);
    // Clicks inside the toolbox, which ends at y 35. The pointer then moves to y 70, below it,
    // where an open menu has its entries.
    CqDesktop::click();
    CqDesktop::movePointer(270, 70);
    window.save("toolbox"); // the only place that shows them
}
