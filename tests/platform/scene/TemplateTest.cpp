#include "platform/scene/Template.h"

#include <gtest/gtest.h>
#include <array>
#include <map>

namespace platform {
namespace {

enum class Fill { Simple, Sliced };
std::array<std::pair<std::string_view, Fill>, 2> Names(Fill) {
    return {{{"Simple", Fill::Simple}, {"Sliced", Fill::Sliced}}};
}

class Picture : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(sprite, fill); }
    std::string sprite;
    Fill fill = Fill::Simple;
};
class Caption : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(key, size, &Caption::SetKey); }
    void SetKey(std::string text) { key = std::move(text); }
    std::string key;
    int size = 24;
};
class Knob : public Component {
public:
    void Describe(Description& d) override { d("OnClick", OnClick).Optional("graphic", graphic); }
    void Click() {
        const auto click = OnClick;  // A listener that clears the list must not silence the rest.
        click.Raise();
    }
    Event<> OnClick;
    Weak<Picture> graphic;
};
class Noise : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(&Noise::Play); }
    void Play(int volume) { played += volume; }
    int played = 0;
};
class Box : public Component {
public:
    struct Row {
        std::string Title;
        int Amount = 0;
        void Describe(Description& d) { d.FIELDS(Title, Amount); }
    };
    void Describe(Description& d) override { d.FIELDS(_text, _rightButton, rows, labels, &Box::RightButtonClick); }
    void RightButtonClick() { _rightButton->OnClick.Clear(); }
    Knob& RightButton() const { return *_rightButton; }
    Caption& Text() const { return *_text; }
    std::vector<Row> rows;
    std::vector<Weak<Caption>> labels;

private:
    Weak<Caption> _text;
    Weak<Knob> _rightButton;
};
const Registered<Picture> picture("TestPicture");
const Registered<Caption> caption("TestCaption");
const Registered<Knob> knob("TestKnob");
const Registered<Noise> noise("TestNoise");
const Registered<Box> box("TestBox");

const std::map<std::string, std::string> FILES = {
    {"Knob", R"xml(<object name="Knob" size="200 80">
<TestPicture sprite="button" fill="Sliced"/>
<TestKnob graphic="Knob"/>
<TestNoise/>
<object name="label"><TestCaption key="ok"/></object>
</object>)xml"},
    {"Dialog", R"xml(<object name="dialog" size="800 432">
  <TestBox _rightButton="ok" labels="text; ok/label">
    <rows><row Title="a" Amount="3"/><row Title="b"/></rows>
  </TestBox>
  <object name="text"><TestCaption key="hello"/></object>
  <use name="ok" template="Knob">
    <TestKnob OnClick="dialog.RightButtonClick; ok.Play(3); text.SetKey(clicked)"/>
    <at path="label"><TestCaption key="fine" size="30"/></at>
  </use>
</object>)xml"},
};

struct Listener : Target {
    void Hear() { ++heard; }
    int heard = 0;
};

TEST(Template, MakesObjectsWhoseBindingsAreTheirOwn) {
    Templates templates([](const std::string& name) { return FILES.at(name); });
    World world;
    Object& first = templates.Make("Dialog", world.Root());
    Object& second = first.CloneInto(world.Root());
    Box& dialog = *second.Get<Box>();
    EXPECT_EQ(&dialog.RightButton().GetObject(), second.Find("ok"));
    EXPECT_EQ(&dialog.Text().GetObject(), second.Find("text"));  // Found by the slot's own name.
    EXPECT_EQ(dialog.rows.at(0).Amount, 3);
    EXPECT_EQ(dialog.labels.at(1)->key, "fine");
    EXPECT_EQ(second.Find("ok")->Get<Picture>()->fill, Fill::Sliced);
    EXPECT_EQ(second.Find("ok")->transform.Size().x, 200);

    Listener listener;
    dialog.RightButton().OnClick.Add(&listener, &Listener::Hear);
    dialog.RightButton().Click();  // The bound handler clears the listeners; this one must hear it all the same.
    dialog.RightButton().Click();
    EXPECT_EQ(listener.heard, 1);
    EXPECT_EQ(second.Find("ok")->Get<Noise>()->played, 6);
    EXPECT_EQ(first.Find("ok")->Get<Noise>()->played, 0);
    EXPECT_EQ(dialog.Text().key, "clicked");
    EXPECT_EQ(first.Get<Box>()->Text().key, "hello");
}

TEST(Template, MistakesNameFileLineAndWhatWasExpected) {
    const struct {
        const char *text, *error;
    } cases[] = {
        {"<object name='a'>\n<Lable/>\n</object>", "Bad.xml:2: unknown component \"Lable\""},
        {"<object name='a'>\n<TestCaption\n key='x' size='big'/>\n</object>",
         "Bad.xml:2: TestCaption.size: \"big\" does not fit"},
        {"<object name='a'>\n\n<TestCaption colour='x'/></object>", "Bad.xml:3: TestCaption has no \"colour\""},
        {"<object name='a'>\n\n<TestKnob graphic='nobody'/></object>", "Bad.xml:3: graphic: no object \"nobody\""},
        {"<object name='a'><TestCaption/>\n<TestKnob graphic='a'/></object>",
         "Bad.xml:2: graphic: \"a\" has no component that fits"},
        {"<object name='a'><TestNoise/>\n<TestKnob OnClick='a.Play'/></object>",
         "Bad.xml:2: OnClick: a.Play takes other arguments than the event gives"},
        {"<object name='a'><TestNoise/>\n<TestKnob OnClick='a.Play(loud)'/></object>",
         "Bad.xml:2: OnClick: a.Play takes no \"loud\""},
        {"<object name='a'>\n<TestBox/></object>", "Bad.xml:2: TestBox._text: name an object, or name one \"text\""},
        {"<object name='a'>\n<use template='Nobody'/></object>", "Bad.xml:2: no template \"Nobody\""},
        {"<object name='a'>\n<use template='Bad'/></object>", "Bad.xml:2: template \"Bad\" uses itself"},
        {"<object name='a'>\n<b></object>", "Bad.xml:2: Start-end tags mismatch"},
        {"", "Bad.xml:1: No document element found"},
    };
    for (const auto& [text, error] : cases) try {
            Templates templates([text = text](const std::string& name) {
                if (name != "Bad") throw std::runtime_error("no such file");
                return std::string(text);
            });
            templates.Get("Bad");
            ADD_FAILURE() << "read: " << text;
        } catch (const std::runtime_error& e) { EXPECT_STREQ(e.what(), error); }
}

}  // namespace
}  // namespace platform
