#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace base {
class Description;
}

namespace client::bench {

struct Figure {
    std::string name;
    double value, budget;
    std::string unit;

    void Describe(base::Description& d);
};
using Figures = std::vector<Figure>;

void AddFrames(Figures& figures, const std::string& name, const std::vector<double>& frames, double budget);
double Quantile(std::vector<double> values, double share);
double Milliseconds();                                     // Of a steady clock.
double OwnMegabytes(const std::string& process = "self");  // Resident, without the code of libraries and drivers.

// These play the client in this process, beside its server, and draw every frame at 1280 x 720.
void MeasureMatch(Figures& figures);  // First, since it reads this process's memory.
void MeasureMainScreen(Figures& figures);
void MeasureWindows(Figures& figures);

void MeasureEngine(Figures& figures);
void MeasureProgram(Figures& figures);  // The player's program as ./run starts it.

}  // namespace client::bench
