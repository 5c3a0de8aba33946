#pragma once

#include "platform/ui/Text.h"

namespace client {

// The "Mini Profiler": frame rate, memory, and what each step of a frame costs, last and averaged over 60 frames.
class DebugStatsGUI : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    bool StatsEnable() const { return GetObject().IsActive(); }
    void SetStatsEnable(bool enable) { GetObject().SetActive(enable); }

private:
    struct CustomSamplerName {
        std::string Name, DisplayName;
        void Describe(Description& d) { d.FIELDS(Name, DisplayName); }
    };
    struct SamplerData {
        std::string Name, DisplayName;
        double Time = 0, AccTime = 0, AvgTime = 0, AvgCount = 0;
        int Count = 0, AccCount = 0;
    };
    void Measure();
    std::string Report() const;

    std::vector<CustomSamplerName> _customSamplerNames;
    Weak<Text> _report;
    std::vector<SamplerData> _staticRecordersList;
    int _frameCount = 0;
    double _accDeltaTime = 0, _avgDeltaTime = 0;
};

}  // namespace client
