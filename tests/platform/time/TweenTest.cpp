#include "platform/time/Tween.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

class Mover : public Component {
public:
    float x = 0, y = 0;
    std::string told;
    Tween X(float to, double seconds) {
        return ChangeTo(
                   to, seconds, [this] { return x; }, [this](float value) { x = value; })
            .By(Ease::LINEAR);
    }
    Tween Y(float to, double seconds) {
        return ChangeTo(
                   to, seconds, [this] { return y; }, [this](float value) { y = value; })
            .By(Ease::LINEAR);
    }
    std::function<void()> Tell(std::string word) {
        return [this, word] { told += word + " "; };
    }
    Task WaitsFor(TweenId tween) {
        co_await Over(tween);
        told += "awaited ";
    }
};
const Registered<Mover> registeredTweenTestMover("TweenTestMover");

class TweenTest : public testing::Test {
protected:
    World world;
    Mover& mover = world.Root().AddChild("mover").Add<Mover>();
};

TEST_F(TweenTest, MovesAValueAndTellsHowItEnded) {
    TweenId move = StartTween(mover, mover.X(10, 1).Delay(1).OnEnd(mover.Tell("end")));
    mover.StartTask(mover.WaitsFor(move));
    world.Frame(0.9);
    mover.x = 2;  // The value is taken when the change begins.
    world.Frame(0.6);
    EXPECT_FLOAT_EQ(mover.x, 6);
    EXPECT_EQ(mover.told, "");
    world.Frame(1);
    EXPECT_EQ(mover.x, 10);
    EXPECT_FALSE(move);
    world.Frame(0);
    EXPECT_EQ(mover.told, "end awaited ");

    move = StartTween(mover, mover.X(0, 1).OnComplete(mover.Tell("complete")).OnStop(mover.Tell("stop")));
    world.Frame(0.5);
    move->Stop();
    world.Frame(1);
    EXPECT_EQ(mover.x, 5);
    move = StartTween(mover, mover.X(0, 1).OnComplete(mover.Tell("complete")).OnStop(mover.Tell("stop")));
    move->Complete();
    EXPECT_EQ(mover.x, 0);
    EXPECT_EQ(mover.told, "end awaited stop complete ");

    StartTween(mover, mover.X(3, 0));
    StartTween(mover, mover.Y(4, 1).InRealTime());
    world.clock.SetScale(0);
    world.Frame(0.5);
    EXPECT_EQ(mover.x, 3);
    EXPECT_EQ(mover.y, 2);
}

TEST_F(TweenTest, ASequencePlaysItsPartsInOrderWhateverTheFrameRate) {
    for (const double frame : {0.01, 0.25, 10.0}) {
        mover.x = mover.y = 0;
        mover.told.clear();
        const TweenId show = StartTween(mover, Tween().OnComplete(mover.Tell("over")));
        show->Append(mover.X(10, 1)).Join(mover.Y(5, 0.5)).Call(mover.Tell("there")).Pause(0.5);
        show->Append(mover.X(-4, 1).OnComplete(mover.Tell("back")))
            .Insert(0.2, Tween().OnComplete(mover.Tell("early")));
        int frames = 0;
        for (; show; ++frames) world.Frame(frame);
        EXPECT_EQ(frames, std::max(1, static_cast<int>(std::lround(2.5 / frame)))) << frame;
        EXPECT_EQ(mover.x, -4);
        EXPECT_EQ(mover.y, 5);
        EXPECT_EQ(mover.told, "early there back over ") << frame;
    }
}

TEST_F(TweenTest, ALoopBeginsAgainFromItsFirstValues) {
    mover.x = 1;
    Tween swing;
    swing.Append(mover.X(3, 1)).Append(mover.X(7, 1)).Call(mover.Tell("turn"));
    const TweenId id = StartTween(mover, std::move(swing).Loop());
    world.Frame(1.5);
    EXPECT_FLOAT_EQ(mover.x, 5);
    world.Frame(1);
    EXPECT_FLOAT_EQ(mover.x, 2);
    id->SetSpeed(3);
    world.Frame(0.5);
    EXPECT_FLOAT_EQ(mover.x, 1);
    EXPECT_EQ(mover.told, "turn turn ");
    id->Complete();  // There is no end to jump to.
    world.Frame(1);
    EXPECT_FALSE(id);
    EXPECT_FLOAT_EQ(mover.x, 1);
}

TEST_F(TweenTest, EndsSilentlyWithItsOwnerAndBeginsWithItsFrame) {
    float seen = -1;
    auto& other = world.Root().AddChild("other").Add<Mover>();
    StartTween(other, Change(0.f, 1.f, 1, [&seen](float v) { seen = v; }).OnEnd([] { ADD_FAILURE(); }));
    other.GetObject().Destroy();
    world.Frame(0.1);
    world.Frame(0.1);
    EXPECT_LT(seen, 0.5f);

    // One that is started within a slow frame has not yet used that time.
    world.At(World::Step::INPUT, [&, started = false]() mutable {
        if (!std::exchange(started, true)) StartTween(mover, mover.X(1, 1));
    });
    world.Frame(5);
    EXPECT_EQ(mover.x, 0);
    world.Frame(0.5);
    EXPECT_FLOAT_EQ(mover.x, 0.5f);
}

TEST(Ease, StartsAtZeroEndsAtOneAndReadsItsName) {
    for (const char* name : {"Linear", "InQuad", "OutQuart", "InOutCubic", "OutSine", "InBack", "OutElastic",
                             "InOutBounce", "OutBounce", "0 0; 0.5 1.4; 1 1"}) {
        Ease ease;
        ASSERT_TRUE(FromText(name, ease)) << name;
        EXPECT_NEAR(ease.At(0), 0, 1e-3) << name;
        EXPECT_NEAR(ease.At(1), 1, 1e-3) << name;
        for (float t = 0; t < 1; t += 0.001f) ASSERT_NEAR(ease.At(t), ease.At(t + 0.001f), 0.05f) << name << t;
    }
    Ease ease;
    for (const char* bad : {"", "OutQuint", "0 0; 0 1", "1", "a b"}) EXPECT_FALSE(FromText(bad, ease)) << bad;
    EXPECT_FLOAT_EQ(Ease(Ease::OUT_QUAD).At(0.5f), 0.75f);
    EXPECT_GT(Ease(Ease::OUT_BACK).At(0.7f), 1);
}

}  // namespace
}  // namespace platform
