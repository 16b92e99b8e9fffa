#pragma once

#include "Diary.h"
#include "Dice.h"

#include "foundation/CqAlive.h"
#include "foundation/CqHintInfo.h"
#include "foundation/CqSpace.h"
#include "host/CqContext.h"
#include "host/CqGlobalEventDiagram.h"
#include "host/CqHostWindow.h"
#include "host/CqTimer.h"
#include "platform/CqDesktop.h"
#include "scene/CqObject.h"
#include "widgets/CqChartToolboxMenuContext.h"

#include <memory>
#include <string>
#include <vector>

/// A question that the library has asked the host and that waits for its answer.
struct InputRequest
{
    CqAlive<CqControl> control;
    CqInputDelegate* delegate;
    void* userData;
};

/// All that one round has made, and what of it still lives.
class World
{
public:
    /// The world of this round.
    static World& get() { return *s_world; }

    explicit World(unsigned long long seed) : dice(seed)
    {
        s_world = this;
        CqDesktop::setTime(1'700'000'000'000); // a clock that stands repeats with the seed
    }

    /// In any order: whoever dies has to leave those that live on.
    ~World()
    {
        m_depth = deepest; // the host is done
        while (!timers.empty())
            timers.erase(timers.begin() + dice.below(timers.size()));
        while (CqLiving* object = any<CqLiving>())
            delete object;
        CqHostWindow::reset();
        s_world = nullptr;
    }

    Dice dice;

    /// The round deletes it at its end unless somebody else has done so.
    template<class T>
    T* keep(T* object)
    {
        if (object)
            m_kept.emplace_back(object);
        return object;
    }

    /// One of those that are kept and alive; null when there is none.
    template<class T>
    T* any()
    {
        std::erase_if(m_kept, [](const auto& object) { return !object; });
        std::vector<T*> found;
        for (const CqAlive<CqLiving>& object : m_kept)
            if (auto* const wanted = dynamic_cast<T*>(object.get()))
                found.push_back(wanted);
        return found.empty() ? nullptr : dice.pick(found);
    }

    /// No overlay. Also one that a context has made or read; those are kept from here on.
    CqDiagram* anyDiagram()
    {
        CqContext* const context = any<CqContext>();
        if (context && context->numberOfDiagrams() > 0 && dice.oneIn(2))
            return keep(context->diagramAtIndex(dice.below(context->numberOfDiagrams())));
        CqDiagram* const diagram = any<CqDiagram>();
        return dynamic_cast<CqGlobalEventDiagram*>(diagram) ? nullptr : diagram;
    }

    /// At any depth of a scene, its diagram among them.
    CqObject* anyNode()
    {
        CqObject* node = dice.oneIn(10) ? any<CqObject>() : anyDiagram();
        while (node && node->getChildrenCount() > 0 && !dice.oneIn(3))
            node = node->getChild(dice.below(node->getChildrenCount()));
        return node;
    }

    /// The library has called the host, which now and then does something else there.
    /// Nothing may be touched afterwards that could have been deleted.
    void interrupt(const char* place, int oneIn)
    {
        if (m_depth > 0 && m_depth < deepest && dice.oneIn(oneIn))
            act(place);
    }

    /// Does one of the actions.
    void act(const char* place = nullptr);

    /// While something is painted or read, the host may change it, but deletes nothing.
    bool isBusy = false;

    std::vector<std::unique_ptr<CqTimer>> timers;
    std::vector<InputRequest> inputRequests;
    std::vector<std::string> texts;
    /// They have to outlive the menus that are made of them.
    std::vector<std::unique_ptr<CqChartToolboxMenuContext>> menuEntries;
    /// Those of single nodes, which don't own them.
    std::vector<std::unique_ptr<CqSpace>> spaces;
    CqHintInfo hints[3] = {CqHintInfo(true), CqHintInfo(false), CqHintInfo(true)};

private:
    static constexpr int deepest = 4;
    static inline World* s_world = nullptr;

    std::vector<CqAlive<CqLiving>> m_kept;
    int m_depth = 0; ///< actions within actions
};
