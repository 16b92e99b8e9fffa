// Uses the library at random, as long as asked, and as badly as a host may: it draws
// actions from the tables in random/*Actions.cpp, also within whatever the library calls back.
//
//     cq_random_run [SECONDS] [SEED]
//
// The run is made of rounds, each with a world and a seed of its own. When one ends in
// a crash, a hang, a leak or undefined behaviour, the last actions are printed and the
// command that repeats its round. Build it with `-D CQ_SANITIZE=ON`. Each round ends in
// a showroom (random/Showroom.h), where windows must show what their pages look like.

#include "random/Showroom.h"
#include "random/Steps.h"

#include "api/general.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <iterator>
#include <numeric>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

/// fontconfig keeps its caches until the process ends.
extern "C" CQ_API const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\n";
}

extern "C" CQ_API const char* __lsan_default_options()
{
    return "print_suppressions=0";
}

/// Aborting is what the diary hears of.
extern "C" CQ_API const char* __ubsan_default_options()
{
    return "abort_on_error=1";
}

namespace
{

std::vector<Action> allActions()
{
    std::vector<Action> all;
    for (const auto subject :
         {userActions, hostActions, sceneActions, chartActions, textActions, outputActions})
        std::ranges::copy(subject(), std::back_inserter(all));
    return all;
}

const Action& anyAction(Dice& dice)
{
    static const std::vector<Action> actions = allActions();
    static const int sum =
        std::accumulate(actions.begin(), actions.end(), 0,
                        [](int weight, const Action& action) { return weight + action.weight; });
    int left = dice.below(sum);
    auto action = actions.begin();
    for (; left >= action->weight; ++action)
        left -= action->weight;
    return *action;
}

// Rounds.

constexpr int actionsInRound = 1500;

void playRound(unsigned long long seed)
{
    Diary::startRound(seed);
    World world(seed);
    cq_registerCallback(answerByName);
    openFirstWindow(world);
    for (int i = 0; i < actionsInRound; ++i)
        world.act();
}

/// Ends the process when a window shows something else than it should.
void visitShowroom(unsigned long long seed)
{
    Diary::startRound(seed);
    World world(seed);
    if (!Showroom(world).play()) {
        Diary::print();
        std::_Exit(1);
    }
}

/// Ends the process when the round has left something behind.
void checkLeaks()
{
#ifdef __SANITIZE_ADDRESS__
    if (__lsan_do_recoverable_leak_check() != 0) {
        Diary::print();
        std::_Exit(1);
    }
#endif
}

} // namespace

void World::act(const char* place)
{
    const Action& action = anyAction(dice);
    if (isBusy && action.allowed == NotBusy)
        return;
    const CqRestored deeper(m_depth, m_depth + 1);
    Diary::note(m_depth - 1, place, action.name);
    action.run(*this);
}

int main(int argc, char** argv)
{
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    const auto end = start + std::chrono::seconds(argc > 1 ? std::atoi(argv[1]) : 10);
    unsigned long long seed =
        argc > 2 ? std::strtoull(argv[2], nullptr, 10) : start.time_since_epoch().count() % 1'000'000'000;
    std::printf("Seeds from %llu on\n", seed);
    std::fflush(stdout);

    setenv("FONTCONFIG_FILE", CQ_SOURCE_DIR "/src/platform/fonts.conf", 0);
    Diary::printOnDeath();
    int rounds = 0;
    do {
        playRound(seed);
        visitShowroom(seed++);
        checkLeaks();
        ++rounds;
    } while (Clock::now() < end);
    std::printf("%d rounds of %d actions, and nothing has gone wrong\n", rounds, actionsInRound);
}
