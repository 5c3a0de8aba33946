// Prints what objects, components and templates cost.
#include "platform/scene/Template.h"

#include <malloc.h>
#include <chrono>
#include <cstdio>

using namespace platform;

namespace {
using Time = std::chrono::steady_clock;
double Milliseconds(Time::time_point from) {
    return std::chrono::duration<double, std::milli>(Time::now() - from).count();
}

// It has no Update of its own, so a world full of these shows what a frame costs when there is
// nothing to do. The described fields give the template reader something to fill.
class Idle : public Component {
public:
    void Describe(Description& d) override { d("key", _key)("amount", _amount)("OnClick", _onClick); }

private:
    std::string _key;
    float _amount = 1;
    Event<> _onClick;
};
// The counter gives each update a small piece of real work.
class Busy : public Component {
public:
    void Update() override { ++frames; }
    int frames = 0;
};
const Registered<Idle> idle("Idle");
const Registered<Busy> busy("Busy");

constexpr int OBJECTS = 10000, COMPONENTS = 5, FRAMES = 100;

template <class T>
Object& Fill(World& world) {
    Object& panel = world.Root().AddChild("panel");
    for (int i = 0; i < OBJECTS; ++i) {
        Object& row = panel.AddChild("row");
        for (int k = 0; k < COMPONENTS; ++k) row.Add<T>();
    }
    return panel;
}
double FrameTime(World& world) {
    // One frame goes by unmeasured, so that whatever new objects do in their first frame is not
    // spread over the hundred that count.
    world.Frame(0);
    const auto start = Time::now();
    for (int i = 0; i < FRAMES; ++i) world.Frame(0.016);
    return Milliseconds(start) / FRAMES;
}

void MeasureObjects() {
    // Read before the world exists, so the world's own memory is counted too, shared out over the
    // 10000 objects.
    const auto before = mallinfo2().uordblks;
    World world;
    auto start = Time::now();
    Object& panel = Fill<Idle>(world);
    const double made = Milliseconds(start);
    // Must be read before the cloning, which adds as many objects again.
    const double bytes = static_cast<double>(mallinfo2().uordblks - before) / OBJECTS;
    start = Time::now();
    panel.CloneInto(world.Root());
    const double cloned = Milliseconds(start);
    // The panel and its clone are both alive here, so this frame goes over 20000 rows.
    const double frame = FrameTime(world);
    start = Time::now();
    panel.Destroy();
    // Belongs to the time measured, so that work which Destroy leaves to the next frame counts as
    // well.
    world.Frame(0);
    std::printf(
        "%d objects with %d components each: made %.1f ms, cloned %.1f ms, destroyed %.1f ms, %.0f bytes each; "
        "an idle frame %.4f ms\n",
        OBJECTS, COMPONENTS, made, cloned, Milliseconds(start), bytes, frame);
    World moving;
    Fill<Busy>(moving);
    std::printf("a frame that updates all %d components: %.2f ms\n", OBJECTS * COMPONENTS, FrameTime(moving));
}

void MeasureTemplates() {
    // The reader ignores the name and gives the same text for any template.
    Templates templates([](const std::string&) {
        return R"xml(<object name="dialog"><Idle key="a"/><Idle/>
            <object name="text"><Idle key="b"/></object><object name="ok"><Idle OnClick="text.SetActive(true)"/><Busy/>
            <object name="label"><Idle amount="2"/><Busy/></object></object></object>)xml";
    });
    World world;
    auto start = Time::now();
    // Timed on its own, so that the loop below measures making from a template that has already
    // been read.
    templates.Get("dialog");
    const double read = Milliseconds(start);
    start = Time::now();
    for (int i = 0; i < OBJECTS; ++i) templates.Make("dialog", world.Root());
    // Milliseconds for all become microseconds for one: 50 ms for 10000 dialogs are 5 us each.
    std::printf("a template of 4 objects and 6 components: read %.3f ms, made from it %.2f us\n", read,
                Milliseconds(start) * 1000 / OBJECTS);
}
}  // namespace

int main() {
    // The first round starts on a fresh heap and the later ones on a heap that has grown, so their
    // figures can differ.
    for (int round = 0; round < 3; ++round) MeasureObjects();
    MeasureTemplates();
}
