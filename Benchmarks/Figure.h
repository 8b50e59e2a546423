// What ./bench prints: figures taken from Google Benchmark runs, with the limits that keep them good.
//
//   void IdleFrame(benchmark::State& state) { ... }
//   BENCHMARK(IdleFrame)->Arg(50)->Arg(5000);
//   const Figure kIdle = Figure::Ratio("idle-frame-5000-nodes-vs-50", "IdleFrame/5000", "IdleFrame/50", 1.2);
//
// Machines differ and are busy, so a limit is a ratio of two times taken in one run, or a count.
#pragma once

#include <benchmark/benchmark.h>

#include <limits>
#include <string>

namespace quenrel {

inline constexpr double kNoLimit = std::numeric_limits<double>::infinity();

struct Figure {
    // The processor time of one run of a benchmark, divided by that of another one.
    static Figure Ratio(std::string name, std::string of, std::string to, double atMost = kNoLimit);
    // One of a benchmark's own counters.
    static Figure Counter(std::string name, std::string of, std::string counter, double atMost = kNoLimit);
    static Figure Microseconds(std::string name, std::string of);

    std::string name, of, to, counter;
    double atMost;
};

// How often the whole program has asked for memory so far.
int64_t AllocationCount();

// Our side of a comparison with other programs: Benchmarks/anchors KIND runs what was added for that kind. It is
// measured as they are, and says its times as "figure/ours: 31 us".
struct Anchors {
    Anchors(std::string kind, void (*run)());
    static void Say(const std::string& figure, double value, const std::string& unit, const char* who = "ours");

    template <class Work>
    static void SayTime(const std::string& figure, Work work) {
        Say(figure, MedianMicroseconds(work), "us");
    }
    template <class Work>
    static void SayMilliseconds(const std::string& figure, Work work) {
        Say(figure, MedianMicroseconds(work) / 1000, "ms");
    }
    template <class Work>
    static void SayRate(const std::string& figure, size_t bytes, Work work) {
        Say(figure, static_cast<double>(bytes) / MedianMicroseconds(work), "MB/s");
    }

private:
    template <class Work>
    static double MedianMicroseconds(Work& work) {
        return MedianMicroseconds([](void* w) { (*static_cast<Work*>(w))(); }, &work);
    }
    static double MedianMicroseconds(void (*call)(void* work), void* work);
};

}  // namespace quenrel
