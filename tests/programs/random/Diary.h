#pragma once

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <initializer_list>

#include <unistd.h>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#endif

/// The last actions of a run. They are printed when something ends the process, with
/// the command that repeats them.
class Diary
{
public:
    static void startRound(unsigned long long seed)
    {
        s_seed = seed;
        s_count = 0;
    }

    /// `place`: what the library was doing when it called the host; null outside of it.
    static void note(int depth, const char* place, const char* action)
    {
        s_entries[s_count++ % size] = {depth, place, action};
        alarm(secondsUntilItHangs);
    }

    static void printOnDeath()
    {
#ifdef __SANITIZE_ADDRESS__
        __sanitizer_set_death_callback(print); // which catches the other signals
        constexpr int signals[] = {SIGABRT, SIGALRM};
#else
        constexpr int signals[] = {SIGABRT, SIGALRM, SIGFPE, SIGSEGV, SIGBUS, SIGILL};
#endif
        // A stack of its own, for when the usual one has overflowed.
        static char memory[64 * 1024];
        const stack_t stack{.ss_sp = memory, .ss_flags = 0, .ss_size = sizeof memory};
        sigaltstack(&stack, nullptr);
        struct sigaction reaction
        {
        };
        reaction.sa_handler = die;
        reaction.sa_flags = SA_ONSTACK;
        for (const int signal : signals)
            sigaction(signal, &reaction, nullptr);
    }

    static void print()
    {
        std::fprintf(stderr, "\nThe last actions:\n");
        for (long i = std::max(0L, s_count - size); i < s_count; ++i) {
            const Entry& entry = s_entries[i % size];
            std::fprintf(stderr, "%6ld %*s%s%s%s\n", i, 2 * entry.depth, "", entry.place ? entry.place : "",
                         entry.place ? ": " : "", entry.action);
        }
        std::fprintf(stderr, "Repeat them with: cq_random_run 0 %llu\n", s_seed);
    }

private:
    struct Entry
    {
        int depth;
        const char* place;
        const char* action;
    };

    static void die(int signal)
    {
        std::signal(signal, SIG_DFL);
        std::fprintf(stderr, signal == SIGALRM ? "It hangs.\n" : "Signal %d.\n", signal);
#ifdef __SANITIZE_ADDRESS__
        __sanitizer_print_stack_trace();
#endif
        print();
        std::raise(signal);
    }

    static constexpr long size = 40;
    static constexpr unsigned secondsUntilItHangs = 60;
    static inline Entry s_entries[size];
    static inline long s_count = 0;
    static inline unsigned long long s_seed = 0;
};
