#include <algorithm>
#include <chrono>
#include <cstdio>
#include <map>
#include <set>
#include <string_view>
#include <vector>

#include "Benchmarks/Figure.h"
#include "Engine/Data/Sandbox.h"

namespace quenrel {

namespace {

std::vector<Figure>& AllFigures() {
    static std::vector<Figure> figures;
    return figures;
}

std::multimap<std::string, void (*)()>& AllAnchors() {
    static std::multimap<std::string, void (*)()> anchors;
    return anchors;
}

Figure Add(Figure figure) {
    AllFigures().push_back(figure);
    return figure;
}

// Google Benchmark 1.8 has another name for why a run was skipped, and wants times with their unit.
template <class Run>
constexpr bool kIsSince18 = requires(Run run) { run.skip_message; };

template <class Run>
std::string WhySkipped(const Run& run) {
    if constexpr (kIsSince18<Run>) {
        return run.skip_message;
    } else {
        return run.error_message;
    }
}

// Keeps the best of each benchmark's repetitions: whatever else the machine does only makes them slower.
class Results : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (run.run_type == Run::RT_Aggregate) continue;
            const std::string name = run.run_name.str();
            if (const std::string why = WhySkipped(run); !why.empty())
                std::printf("%s: %s\n", name.c_str(), why.c_str());
            const double seconds = run.cpu_accumulated_time / static_cast<double>(run.iterations);
            const auto [known, isNew] = _seconds.emplace(name, seconds);
            if (!isNew) known->second = std::min(known->second, seconds);
            for (const auto& [counter, value] : run.counters) _counters[name + ' ' + counter] = value;
        }
    }

    double Of(const Figure& figure) const {
        if (!figure.counter.empty()) return Find(_counters, figure.of + ' ' + figure.counter);
        return figure.to.empty() ? Find(_seconds, figure.of) * 1e6
                                 : Find(_seconds, figure.of) / Find(_seconds, figure.to);
    }

private:
    static double Find(const std::map<std::string, double>& values, const std::string& name) {
        const auto found = values.find(name);
        return found == values.end() ? std::numeric_limits<double>::quiet_NaN() : found->second;
    }
    std::map<std::string, double> _seconds, _counters;
};

Results Measure(const std::vector<Figure>& figures) {
    std::set<std::string> benchmarks;
    for (const Figure& figure : figures) benchmarks.insert({figure.of, figure.to.empty() ? figure.of : figure.to});
    std::string filter;
    for (const std::string& name : benchmarks) filter += (filter.empty() ? "^(" : "|") + name;
    Results results;
    benchmark::RunSpecifiedBenchmarks(&results, filter + ")$");
    return results;
}

int PrintFigures(std::string_view name) {
    std::vector<Figure> figures;
    for (const Figure& figure : AllFigures()) {
        if (figure.name.find(name) != std::string::npos) figures.push_back(figure);
    }
    if (figures.empty()) {
        std::printf("There is no figure called '%s'.\n", std::string(name).c_str());
        return 1;
    }
    bool isBroken = false;
    const Results results = Measure(figures);
    for (const Figure& figure : figures) {
        double value = results.Of(figure);
        for (int again = 0; again < 2 && !(value <= figure.atMost); ++again) value = Measure({figure}).Of(figure);
        const char* unit = !figure.counter.empty() ? figure.counter.c_str() : figure.to.empty() ? "us" : "x";
        const bool isKept = value <= figure.atMost;
        std::printf("%-44s %10.4g %s", figure.name.c_str(), value, unit);
        if (figure.atMost != kNoLimit) std::printf(", at most %g%s", figure.atMost, isKept ? "" : ": BROKEN");
        std::printf("\n");
        isBroken |= !isKept;
    }
    return isBroken;
}

int RunAnchors(const std::string& kind) {
    const auto [first, end] = AllAnchors().equal_range(kind);
    for (auto anchor = first; anchor != end; ++anchor) anchor->second();
    return first == end;
}

}  // namespace

Figure Figure::Ratio(std::string name, std::string of, std::string to, double atMost) {
    return Add({std::move(name), std::move(of), std::move(to), "", atMost});
}
Figure Figure::Counter(std::string name, std::string of, std::string counter, double atMost) {
    return Add({std::move(name), std::move(of), "", std::move(counter), atMost});
}
Figure Figure::Microseconds(std::string name, std::string of) {
    return Add({std::move(name), std::move(of), "", "", kNoLimit});
}

Anchors::Anchors(std::string kind, void (*run)()) { AllAnchors().emplace(std::move(kind), run); }

void Anchors::Say(const std::string& figure, double value, const std::string& unit, const char* who) {
    std::printf("%s/%s: %.6g %s\n", figure.c_str(), who, value, unit.c_str());
    std::fflush(stdout);
}

// The median over 150 ms, of samples long enough for the clock.
double Anchors::MedianMicroseconds(void (*call)(void* work), void* work) {
    auto measure = [&](int times) {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < times; ++i) call(work);
        const std::chrono::duration<double, std::micro> span = std::chrono::steady_clock::now() - start;
        return span.count() / times;
    };
    const int perSample = std::max(1, static_cast<int>(50 / std::max(measure(2), 0.01)));
    std::vector<double> samples;
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(150);
    while (samples.size() < 5 || std::chrono::steady_clock::now() < end) samples.push_back(measure(perSample));
    std::nth_element(samples.begin(), samples.begin() + samples.size() / 2, samples.end());
    return samples[samples.size() / 2];
}

}  // namespace quenrel

// quenrel-bench [NAME], or quenrel-bench --anchors KIND
int main(int argc, char** argv) {
    const quenrel::Sandbox sandbox;
    const std::string first = argc > 1 ? argv[1] : "";
    if (first == "--anchors") return quenrel::RunAnchors(argc > 2 ? argv[2] : "");
    const bool hasUnits = quenrel::kIsSince18<benchmark::BenchmarkReporter::Run>;
    const char* options[] = {argv[0], "--benchmark_repetitions=7",
                             hasUnits ? "--benchmark_min_time=0.03s" : "--benchmark_min_time=0.03",
                             "--benchmark_enable_random_interleaving=true"};
    int count = std::size(options);
    benchmark::Initialize(&count, const_cast<char**>(options));
    return quenrel::PrintFigures(first);
}
