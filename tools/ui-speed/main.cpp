// Prints what a frame of a busy window and of a long list costs at 1280 x 720, with whatever driver there is.
#include "platform/scene/Template.h"
#include "platform/system/Display.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Text.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>

using namespace platform;

namespace {
constexpr int FRAMES = 120;

// The layouts under test, looked up by name. Changing the number of images or texts in a card
// makes the captions in main wrong.
const std::map<std::string, std::string> TEMPLATES = {
    {"screen", R"(
      <object name="screen"><Canvas reference="1920 1080"/>
        <object name="backdrop" at="stretch"><Image sprite="ui/backdrop"/></object>
        <object name="cards" at="stretch" margins="20"><GridLayout cell="120 46" spacing="5"/></object>
        <object name="list" size="1400 1000"><Mask/><ScrollRect content="rows"/>
          <object name="rows" at="top stretch"><ColumnLayout spacing="8" expand="Width"/><SizeFitter height="Preferred"/></object>
        </object>
      </object>)"},
    {"card", R"(
      <object name="card"><Image sprite="ui/round" color="#203252" borderScale="0.5"/>
        <object name="flag" at="left" size="24 18" position="4 8"><Image sprite="flags/br"/></object>
        <object name="star" at="bottom left" size="14" position="4 4"><Image sprite="icons/star-fill"/></object>
        <object name="star" at="bottom left" size="14" position="20 4"><Image sprite="icons/star-half"/></object>
        <object name="bar" at="bottom" size="70 6" position="18 8"><Image color="black"/></object>
        <object name="fill" at="bottom" size="70 6" position="18 8"><Image color="lime" fill="0.6"/></object>
        <object name="mark" at="top right" size="10"><Image sprite="ui/circle" color="red"/></object>
        <object name="label" at="stretch" margins="32 2 2 18"><Text size="15"/></object>
      </object>)"},
    {"row", R"(
      <object name="row"><Image sprite="ui/round" color="#203252"/><RowLayout padding="16" spacing="24" alignment="MiddleLeft"/>
        <object name="flag"><Image sprite="flags/br"/></object>
        <object name="label"><Text size="32"/><LayoutElement flexibleWidth="1"/></object>
        <object name="points"><Text size="32" text="1,250" style="Bold"/></object>
      </object>)"},
};

struct Times {
    std::vector<double> all;
    template <class Work>
    void Take(Work work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        all.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        // Kept in order, so the middle entry is the median and the last one the worst. With 120
        // times, the median is entry 60. Neither exists before the first Take.
        std::sort(all.begin(), all.end());
    }
    double Median() const { return all[all.size() / 2]; }
};

// Runs the change before each of the 120 frames and prints one line of the table. "Ours" covers
// the change, the world's frame and the renderer's refresh; median and worst also cover drawing
// and the driver's work.
template <class Change>
void Measure(const char* what, World& world, Change change) {
    Renderer& renderer = *Renderer::Of(world);
    Times own, whole;
    // Counts processor time, not time on the wall, and adds up all threads, so it can exceed the
    // median. 0.6 seconds over 120 frames are printed as 5 milliseconds.
    const std::clock_t processorStart = std::clock();
    for (int frame = 0; frame < FRAMES; ++frame)
        whole.Take([&] {
            own.Take([&] {
                change(frame);
                // The world gets the same step however long the frame really takes, so slow and
                // fast machines do the same work.
                world.Frame(1. / 60);
                renderer.Refresh();
            });
            renderer.DrawFrame();
            // Waits until the driver has carried out all commands. Without it, only handing them
            // over would be measured.
            glFinish();
        });
    const double processor = 1e3 * static_cast<double>(std::clock() - processorStart) / CLOCKS_PER_SEC / FRAMES;
    // Quads and draw calls are those of the last frame alone, not an average.
    std::printf("%-34s %7.2f %7.2f %7.2f %9.2f %6zu %5zu\n", what, whole.Median(), whole.all.back(), own.Median(),
                processor, renderer.LastFrame().quads, renderer.LastFrame().drawCalls);
}

void Fill(Object& parent, const Object& original, int count) {
    // Each original needs a child "label" with a Text, as the result of the search is used without
    // a check.
    for (int i = 0; i < count; ++i)
        original.CloneInto(parent).Find("label")->Get<Text>()->SetText("Player " + std::to_string(i));
    // Lays out and draws the new objects once, so that this first cost doesn't fall into the first
    // frame measured.
    parent.GetWorld()->Frame(0);
    Renderer::Of(*parent.GetWorld())->DrawFrame();
    glFinish();
}
}  // namespace

int main() try {
    World world;
    Display display(world, {.mode = Display::Mode::OFFSCREEN});
    Templates templates([](const std::string& name) { return TEMPLATES.at(name); });
    Object& screen = templates.Make("screen", world.Root());
    // Has to follow the display, because asking for the renderer's name needs an OpenGL context.
    std::printf("%s; milliseconds a frame\n%-34s %7s %7s %7s %9s %6s %5s\n", glGetString(GL_RENDERER), "", "median",
                "worst", "ours", "all cores", "quads", "calls");

    Object& cards = *screen.Find("cards");
    // A card has seven images and one text, which makes 2,100 and 300 for 300 cards.
    Fill(cards, templates.Get("card"), 300);
    Measure("2,100 images, 300 texts: at rest", world, [](int) {});
    // Nothing in the scene changes here; only the renderer is told to draw anew. The difference
    // from the line before is the price of drawing itself.
    Measure("  drawn again", world, [&](int) { display.GetRenderer().Invalidate(); });
    // Shifts the parent by 0 to 8 units in turn, so the position differs from one frame to the
    // next and all cards move with it.
    Measure("  all moving", world, [&](int frame) { cards.transform.SetAnchoredPosition(vec2(frame % 9, 0)); });
    Text& label = *cards.Find("card/label")->Get<Text>();
    Measure("  one text changing", world, [&](int frame) { label.SetText(std::to_string(frame)); });
    // The cards have to go first, or they would be counted in with the rows.
    cards.Destroy();

    Fill(*screen.Find("list/rows"), templates.Get("row"), 1000);
    ScrollRect& list = *screen.Find("list")->Get<ScrollRect>();
    // Scrolls from the top, at 1, down by a thousandth each frame, and ends at 0.881 after 120
    // frames.
    Measure("1,000 rows, scrolling", world,
            [&](int frame) { list.SetNormalizedPosition(Axis::VERTICAL, 1 - static_cast<float>(frame) * .001f); });
} catch (const std::exception& e) {
    std::fprintf(stderr, "ui-speed: %s\n", e.what());
    return 1;
}
