#include "platform/scene/Object.h"

#include <gtest/gtest.h>
#include <array>
#include <stdexcept>

namespace platform {
namespace {

struct Counted {  // Tells of anything freed twice or never.
    static inline int alive = 0;
    std::string text = "a text long enough to lie on the heap, surely";
    Counted() { ++alive; }
    Counted(const Counted& other) : text(other.text) { ++alive; }
    Counted(Counted&& other) noexcept : text(std::move(other.text)) { ++alive; }
    ~Counted() { --alive; }
};

class Worker : public Component {
public:
    int steps = 0;

    Task Inner(std::string text, Counted life) {
        co_await NextFrame();
        steps += int(text.size() > 30) + int(life.text.size() > 30);
    }
    Task Everything() {
        Counted here;
        const auto ready = [life = Counted(), this] { return life.text.size() > 10 && steps >= 0; };
        co_await Until(ready);
        co_await Inner(std::string("a text of more than thirty characters, made in place"), Counted());
        for (int i : std::array{1, 2, 3})
            co_await Inner("another text of more than thirty characters" + std::to_string(i), Counted());
        try {
            co_await Fails(Counted());
        } catch (const std::runtime_error&) { ++steps; }
        co_await Seconds(0);
        steps = 100;
    }
    Task Fails(Counted) {
        co_await NextFrame();
        throw std::runtime_error("broken");
    }
    Task EndsItself() {
        Counted life;
        co_await NextFrame();
        StopAllTasks();
        ++steps;
        co_await NextFrame();
        steps = -1;
    }
    Task SwitchesOff() {
        Counted life;
        co_await NextFrame();
        GetObject().SetActive(false);
        steps = 7;
        co_await NextFrame();
        steps = -1;
    }
    Task DestroysItself(int* reached) {
        Counted life;
        co_await Inner("a text of more than thirty characters, made in place", Counted());
        GetObject().Destroy();
        *reached = 1;
        co_await NextFrame();
        *reached = 2;
    }
    Task StartsOthers() {
        for (int i = 0; i < 3; ++i) {
            StartTask(Inner("a text of more than thirty characters, made in place", Counted()));
            co_await NextFrame();
        }
    }
    Task Deep(int depth) {
        if (depth)
            co_await Deep(depth - 1);
        else
            co_await NextFrame();
        ++steps;
    }
    Task Waits(Wait wait) {
        co_await wait;
        ++steps;
    }
};
const Registered<Worker> registeredTaskTestWorker("TaskTestWorker");

class StartsInUpdate : public Component {
public:
    void Update() override {
        if (steps == 0) StartTask(Count());
    }
    Task Count() {
        ++steps;
        co_await EndOfFrame();
        ++steps;
        co_await NextFrame();
        ++steps;
    }
    int steps = 0;
};
const Registered<StartsInUpdate> startsInUpdate("TaskTestStartsInUpdate");

class TaskTest : public testing::Test {
protected:
    ~TaskTest() override { EXPECT_EQ(Counted::alive, 0); }
    void Frames(int count) {
        while (count--) world->Frame(0.1);
    }
    std::unique_ptr<World> world = std::make_unique<World>();
    Worker& worker = world->Root().AddChild("worker").Add<Worker>();
};

TEST_F(TaskTest, RunsOnOverFramesAndFreesEverythingOnce) {
    worker.StartTask(worker.Everything());
    Frames(20);
    EXPECT_EQ(worker.steps, 100);
    EXPECT_EQ(Counted::alive, 0);

    worker.steps = 0;
    worker.StartTask(worker.StartsOthers());
    Frames(5);
    EXPECT_EQ(worker.steps, 6);

    worker.steps = 0;
    worker.StartTask(worker.Deep(1000));
    Frames(1);
    EXPECT_EQ(worker.steps, 1001);

    worker.StartTask(worker.Everything());  // Not over when the world ends.
    Frames(1);
    world.reset();
}

TEST_F(TaskTest, EndsWithItsOwnerOrWhenStopped) {
    worker.StartTask(worker.EndsItself());
    Frames(3);
    EXPECT_EQ(worker.steps, 1);
    const auto id = worker.StartTask(worker.EndsItself());
    worker.StopTask(id);
    Frames(3);
    EXPECT_FALSE(id);
    EXPECT_EQ(worker.steps, 1);
    worker.StartTask(worker.SwitchesOff());
    Frames(3);
    EXPECT_EQ(worker.steps, 7);
    worker.GetObject().SetActive(true);
    int reached = 0;
    worker.StartTask(worker.DestroysItself(&reached));
    Frames(4);
    EXPECT_EQ(reached, 1);
}

TEST_F(TaskTest, WaitsForScaledAndRealTime) {
    world->clock.SetScale(0.5);
    worker.StartTask(worker.Waits(Seconds(0.36)));
    worker.StartTask(worker.Waits(RealSeconds(0.35)));
    worker.StartTask(worker.Waits(RealSeconds(0)));
    EXPECT_EQ(worker.steps, 0);
    Frames(1);
    EXPECT_EQ(worker.steps, 1);
    Frames(3);
    EXPECT_EQ(worker.steps, 2);
    Frames(3);
    EXPECT_EQ(worker.steps, 2);
    Frames(1);
    EXPECT_EQ(worker.steps, 3);
}

TEST_F(TaskTest, TheNextFrameIsNeverThisOne) {
    const auto& starter = worker.GetObject().Add<StartsInUpdate>();
    Frames(1);
    EXPECT_EQ(starter.steps, 2);  // Begun, and gone on at the frame's end.
    Frames(1);
    EXPECT_EQ(starter.steps, 3);
}

}  // namespace
}  // namespace platform
