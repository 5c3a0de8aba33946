#include "platform/scene/Object.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

std::string told;  // What happened, in order.

class Teller : public Component {
public:
    void Describe(Description& d) override { d("sign", sign)("friend", other)("others", others); }
    void Awake() override { Tell("wake"); }
    void OnEnable() override { Tell("on"); }
    void Start() override { Tell("start"); }
    void Update() override { Tell("update"); }
    void LateUpdate() override { Tell("late"); }
    void OnDisable() override { Tell("off"); }
    void OnDestroy() override { Tell("end"); }

    std::string sign;
    Weak<Teller> other;
    std::vector<Weak<Teller>> others;
    std::function<void(const std::string& what)> does;

private:
    void Tell(const std::string& what) {
        told += GetObject().name + "." + what + " ";
        if (does) does(what);
    }
};
const Registered<Teller> registeredObjectTestTeller("ObjectTestTeller");

class ObjectTest : public testing::Test {
protected:
    ObjectTest() { told.clear(); }
    std::string Told() { return std::exchange(told, {}); }
    World world;
};

TEST_F(ObjectTest, LivesInTheOrderOfTheFrame) {
    Object& a = world.Root().AddChild("a");
    a.SetActive(false);
    a.Add<Teller>();
    a.AddChild("b").Add<Teller>();
    world.Frame(0);
    EXPECT_EQ(Told(), "");
    a.SetActive(true);
    EXPECT_EQ(Told(), "a.wake a.on b.wake b.on ");
    world.Frame(0);
    EXPECT_EQ(Told(), "a.start b.start a.update b.update a.late b.late ");
    a.SetActive(false);
    a.SetActive(true);
    world.Frame(0);
    EXPECT_EQ(Told(), "a.off b.off a.on b.on a.update b.update a.late b.late ");

    const Weak<Object> weak(&a);
    a.Destroy();
    EXPECT_EQ(Told(), "a.off b.off ");
    EXPECT_TRUE(weak && world.Root().Children().empty());
    a.SetActive(true);  // Too late.
    world.Frame(0);
    EXPECT_EQ(Told(), "a.end b.end ");
    EXPECT_FALSE(weak);
}

// Objects go at any moment: their own awakening, while others are destroyed, at the end of the world.
TEST_F(ObjectTest, MayDestroyItselfAndOthersAtAnyMoment) {
    Object& holder = world.Root().AddChild("holder");
    holder.SetActive(false);
    Teller& first = holder.AddChild("1").Add<Teller>();
    holder.AddChild("2").Add<Teller>();
    first.does = [&](const std::string& what) {
        if (what == "wake") first.GetObject().Destroy();
    };
    holder.SetActive(true);
    EXPECT_EQ(Told(), "1.wake 2.wake 2.on ");
    world.Frame(0);
    EXPECT_EQ(Told(), "2.start 2.update 2.late 1.end ");

    Teller& third = holder.AddChild("3").Add<Teller>();
    Object& other = world.Root().AddChild("other");
    other.Add<Teller>();
    third.does = [&](const std::string& what) {
        if (what != "end") return;
        holder.Find("2")->Destroy();  // Ends with the same tree.
        holder.AddChild("4").Add<Teller>();
        other.Destroy();
    };
    Told();
    holder.Destroy();
    world.Frame(0);
    EXPECT_EQ(Told(), "2.off 3.off other.start other.update other.late 2.end 3.end other.off other.end ");
    world.Frame(0);

    {
        World ending;
        Object& object = ending.Root().AddChild("x");
        ending.Root().AddChild("y").Add<Teller>().does = [&object](const std::string&) { object.Destroy(); };
        Told();
    }
    EXPECT_EQ(Told(), "y.off y.end ");
}

TEST_F(ObjectTest, AFailingComponentStopsNobodyElse) {
    std::string log;
    const auto former = SetLogSink([&](LogLevel level, std::string_view text) {
        log += std::string(Name(level)) + " " + std::string(text) + "\n";
    });
    world.Root().AddChild("bad").Add<Teller>().does = [](const std::string& what) {
        if (what == "update") throw std::runtime_error("broken");
    };
    world.Root().AddChild("good").Add<Teller>();
    Told();
    world.Frame(0);
    SetLogSink(former);
    EXPECT_EQ(Told(), "bad.start good.start bad.update good.update bad.late good.late ");
    EXPECT_EQ(log, "Exception frame: broken\n");
}

TEST_F(ObjectTest, ACloneRefersToItsOwnParts) {
    Object& a = world.Root().AddChild("a");
    Object& outside = world.Root().AddChild("outside");
    Teller& teller = a.Add<Teller>();
    teller.sign = "x";
    teller.other = &a.AddChild("b").Add<Teller>();
    teller.others = {teller.other, &outside.Add<Teller>(), nullptr};
    const Teller& clone = *a.CloneInto(outside).Get<Teller>();
    EXPECT_EQ(clone.sign, "x");
    EXPECT_EQ(&clone.other->GetObject(), outside.Find("a/b"));
    EXPECT_EQ(clone.others[0], clone.other);
    EXPECT_EQ(&clone.others[1]->GetObject(), &outside);
    EXPECT_FALSE(clone.others[2]);
}

}  // namespace
}  // namespace platform
