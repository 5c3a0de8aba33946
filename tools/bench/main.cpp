// Prints what the game costs beside its budgets, with whatever renderer there is. Run it on a quiet machine.
//   bench [--json] [match] [main] [windows] [engine] [program]     all unless some are named
#include "base/Files.h"
#include "base/Json.h"
#include "bench/Bench.h"

#include <algorithm>
#include <chrono>
#include <fstream>
#include <iostream>
#include <ranges>
#include <set>

namespace client::bench {

void Figure::Describe(Description& d) { d.FIELDS(name, value, budget, unit); }

void AddFrames(Figures& figures, const std::string& name, const std::vector<double>& frames, double budget) {
    figures.push_back({name + ": median frame", Quantile(frames, .5), budget, "ms"});
    figures.push_back({name + ": 99 of 100 frames", Quantile(frames, .99), 2 * budget, "ms"});
}

double Quantile(std::vector<double> values, double share) {
    if (values.empty()) throw std::runtime_error("nothing was measured");
    std::ranges::sort(values);
    return values[static_cast<size_t>(share * static_cast<double>(values.size() - 1))];
}

double Milliseconds() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double OwnMegabytes(const std::string& process) {
    std::ifstream status("/proc/" + process + "/status");
    double kilobytes = 0;
    for (std::string word; status >> word;)
        if (word == "RssAnon:" && status >> kilobytes) return kilobytes * 1024 / 1e6;
    throw std::runtime_error("no process " + process);
}

}  // namespace client::bench

int main(int count, char** arguments) try {
    using namespace client;
    using namespace client::bench;
    const std::vector<std::pair<std::string, void (*)(Figures&)>> parts = {{"match", MeasureMatch},
                                                                           {"main", MeasureMainScreen},
                                                                           {"windows", MeasureWindows},
                                                                           {"engine", MeasureEngine},
                                                                           {"program", MeasureProgram}};
    std::set<std::string> wanted(arguments + 1, arguments + count);
    const bool asJson = wanted.erase("--json");
    for (const std::string& name : wanted)
        if (!std::ranges::count(parts | std::views::keys, name)) throw std::invalid_argument("what is " + name + "?");

    Figures all;
    for (const auto& [part, measure] : parts) {
        if (!wanted.empty() && !wanted.contains(part)) continue;
        Figures figures;
        measure(figures);
        all.insert(all.end(), figures.begin(), figures.end());
        for (const auto& [name, value, budget, unit] : asJson ? Figures() : figures)
            std::cout << Format("{0,-56} {1,8:F1} of {2,5} {3,-3}{4}", name, value, budget, unit,
                                value > budget ? " over" : "")
                      << std::endl;
    }
    if (asJson) std::cout << ToJson(all, 2) << '\n';
} catch (const std::exception& error) {
    std::cerr << "bench: " << error.what() << '\n';
    return 1;
}
