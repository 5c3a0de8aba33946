#include "devtools/overlays/DebugStatsGUI.h"

#include "base/Text.h"
#include "platform/scene/Profiler.h"

#include <malloc.h>

namespace client {

namespace {
constexpr int AVERAGE_FRAME_COUNT = 60;

const Registered<DebugStatsGUI> registeredDebugStatsGUI("DebugStatsGUI");
}  // namespace

void DebugStatsGUI::Describe(Description& d) { d.FIELDS(_customSamplerNames, _report); }

void DebugStatsGUI::Awake() {
    for (const char* name :
         {"Input", "Start", "Update", "Tasks", "Tweens", "Animators", "LateUpdate", "Layout", "Draw"})
        _staticRecordersList.push_back({name, name});
    for (const auto& [name, displayName] : _customSamplerNames)
        _staticRecordersList.push_back({name, displayName.empty() ? name : displayName});
}

void DebugStatsGUI::OnEnable() { GetWorld().Shared<Profiler>().isOn = true; }
void DebugStatsGUI::OnDisable() { GetWorld().Shared<Profiler>().isOn = false; }

void DebugStatsGUI::Update() {
    Measure();
    _report->SetText(Report());
}

void DebugStatsGUI::Measure() {
    for (SamplerData& sampler : _staticRecordersList) {
        const Profiler::Recorder recorder = GetWorld().Shared<Profiler>().LastFrame(sampler.Name);
        sampler.AccTime += sampler.Time = recorder.milliseconds;
        sampler.AccCount += sampler.Count = recorder.count;
    }
    _accDeltaTime += GetWorld().clock.RealDelta();
    if (++_frameCount < AVERAGE_FRAME_COUNT) return;
    for (SamplerData& sampler : _staticRecordersList) {
        sampler.AvgTime = std::exchange(sampler.AccTime, 0) / AVERAGE_FRAME_COUNT;
        sampler.AvgCount = static_cast<double>(std::exchange(sampler.AccCount, 0)) / AVERAGE_FRAME_COUNT;
    }
    _avgDeltaTime = std::exchange(_accDeltaTime, 0) / std::exchange(_frameCount, 0);
}

std::string DebugStatsGUI::Report() const {
    const auto megabytes = [](size_t bytes) { return static_cast<double>(bytes) / (1 << 20); };
    const struct mallinfo2 heap = mallinfo2();
    std::string text = Format("<b>{0:F2} FPS ({1:F2}ms)</b>\n", _avgDeltaTime > 0 ? 1 / _avgDeltaTime : 0,
                              GetWorld().clock.RealDelta() * 1000);
    text += Format("Total Reserved memory by Tovik: {0:F1} MB\nAllocated memory by Tovik: {1:F1} MB\n",
                   megabytes(heap.arena + heap.hblkhd), megabytes(heap.uordblks + heap.hblkhd));
    text += Format("Reserved but not allocated: {0:F1} MB", megabytes(heap.fordblks));
    for (const SamplerData& sampler : _staticRecordersList)
        text += Format("\n{0:F2}ms (*{1:F2})\t({2:F2}ms *{3:F2})\t<b>{4}</b>", sampler.AvgTime, sampler.AvgCount,
                       sampler.Time, sampler.Count, sampler.DisplayName);
    return text;
}

}  // namespace client
