#include "base/Event.h"

#include <gtest/gtest.h>
#include <atomic>
#include <memory>
#include <thread>

namespace base {
namespace {

struct Listener : Target {
    Event<int>* event = nullptr;
    Listener* removes = nullptr;
    int heard = 0;
    void Hear(int) {
        ++heard;
        if (removes) event->Remove(std::exchange(removes, nullptr), &Listener::Hear);
    }
    void Throw(int) { throw std::runtime_error("listener failed"); }
};

class EventTest : public testing::Test {
protected:
    EventTest() {
        _former = SetLogSink([this](LogLevel level, std::string_view text) {
            log += std::string(Name(level)) + " " + std::string(text) + "\n";
        });
    }
    ~EventTest() override { SetLogSink(_former); }
    Event<int> event;
    Listener a, c;
    std::string log;

private:
    LogSink _former;
};

TEST_F(EventTest, ListenersMayGoOrFailWhileItIsRaised) {
    auto b = std::make_unique<Listener>();
    EXPECT_TRUE(event.Add(&a, &Listener::Hear));
    EXPECT_FALSE(event.Add(&a, &Listener::Hear));
    event.Add(&a, &Listener::Throw);
    event.Add(b.get(), &Listener::Hear);
    event.Add(&c, &Listener::Hear);
    a.event = &event;
    a.removes = b.get();
    event.Raise(1);
    EXPECT_EQ(a.heard, 1);
    EXPECT_EQ(b->heard, 0);
    EXPECT_EQ(c.heard, 1);
    EXPECT_EQ(log, "Exception event listener: listener failed\n");

    event.Add(b.get(), &Listener::Hear);
    b.reset();
    event.Raise(1);
    EXPECT_EQ(c.heard, 2);
}

TEST_F(EventTest, MayBeDestroyedOrEmptiedByItsListener) {
    auto dying = std::make_unique<Event<int>>();
    dying->Do(&a, [&](int) { dying.reset(); });
    dying->Add(&c, &Listener::Hear);
    dying->Raise(1);
    EXPECT_EQ(c.heard, 1);

    event.Do(&a, [this](int) { event.Add(&c, &Listener::Hear); });  // Asks for the next time.
    std::exchange(event, {}).Raise(1);
    EXPECT_EQ(c.heard, 1);
    std::exchange(event, {}).Raise(1);
    EXPECT_EQ(c.heard, 2);
}

TEST_F(EventTest, WhatATemplateBoundStays) {
    event.Bind(&a, CallOf<Listener>(&Listener::Hear));
    event.Add(&a, &Listener::Hear);
    event.RemoveAll(&a);
    event.Clear();
    event.Raise(1);
    EXPECT_EQ(a.heard, 1);
}

TEST(Weak, ReadsAsNothingOnceItsTargetIsGone) {
    auto target = std::make_unique<Listener>();
    const Weak<Listener> weak(target.get()), copy = weak;
    const Listener other = *target;  // A copy is somebody else.
    target.reset();
    EXPECT_FALSE(weak || copy);
    EXPECT_THROW(weak->heard, std::runtime_error);
}

TEST(Log, TakesLinesFromAnyThread) {
    std::atomic<int> lines = 0;
    const auto former = SetLogSink([&](LogLevel, std::string_view) { ++lines; });
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < 4; ++i)
            threads.emplace_back([] {
                for (int n = 0; n < 100; ++n) Log(LogLevel::Info, "line");
            });
    }
    SetLogSink(former);
    EXPECT_EQ(lines, 400);
}

}  // namespace
}  // namespace base
