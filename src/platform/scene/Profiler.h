#pragma once

#include <chrono>
#include <map>
#include <string>
#include <string_view>

namespace platform {

class World;

// What the steps of a frame cost: `world.Shared<Profiler>()`. It measures only while it is switched on.
class Profiler {
public:
    explicit Profiler(World&) {}

    struct Recorder {
        double milliseconds = 0;
        int count = 0;
    };
    Recorder LastFrame(std::string_view sampler) const {
        const auto found = _last.find(sampler);
        return found == _last.end() ? Recorder() : found->second;
    }

    void BeginFrame() {
        _last.swap(_present);
        _present.clear();
    }
    // `sampler` is a literal.
    template <class Work>
    void Sample(std::string_view sampler, const Work& work) {
        if (!isOn) return work();
        const auto start = std::chrono::steady_clock::now();
        work();
        Recorder& recorder = _present[sampler];
        recorder.milliseconds +=
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        ++recorder.count;
    }

    bool isOn = false;

private:
    std::map<std::string_view, Recorder> _present, _last;
};

}  // namespace platform
