#pragma once

#include "Hosts.h"

#include <span>

enum class While
{
    Always,
    NotBusy, ///< it may delete what is being painted or read
};
using enum While;

/// Something that users, hosts or the system do.
struct Action
{
    const char* name;
    int weight; ///< its share of all actions
    void (*run)(World&);
    While allowed = Always;
};

// All actions, by subject.

std::span<const Action> userActions();
std::span<const Action> hostActions();
std::span<const Action> sceneActions();
std::span<const Action> chartActions();
std::span<const Action> textActions();
std::span<const Action> outputActions();

/// With a page, in a world that is still empty.
void openFirstWindow(World& world);

// Steps that several of them share.

std::string someText(Dice& dice);
CqEvent someEvent(World& world);
/// They live as long as the round.
std::vector<CqChartToolboxMenuContextAction*> someEntries(World& world);

void turnWheel(World& world);
void movePointerSlowly(World& world);
void pointAt(CqObject& node, Window& window, Dice& dice);

/// The host may fill these and take them apart; others need what they consist of, or
/// give their children back. That goes for scroll views within others, too.
bool isContainer(CqObject* node);
CqObject* anyContainer(World& world);
/// A node that the host has put where it is.
CqObject* anyOwnNode(World& world);
/// Looks for a place only now: making a chart asks the host for words, who may have deleted
/// any by then.
void addToPage(World& world, std::unique_ptr<CqObject> chart);

template<class View>
void collectViews(CqObject& node, std::vector<View*>& views)
{
    if (auto* const view = dynamic_cast<View*>(&node))
        views.push_back(view);
    for (CqObject* child : node.getChildren())
        collectViews(*child, views);
}

template<class View>
View* anyViewIn(CqObject* root, Dice& dice)
{
    std::vector<View*> views;
    if (root)
        collectViews(*root, views);
    return views.empty() ? nullptr : dice.pick(views);
}
