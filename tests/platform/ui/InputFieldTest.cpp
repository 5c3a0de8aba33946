#include "platform/ui/InputField.h"

#include "platform/system/Desktop.h"
#include "tests/platform/ui/Screen.h"

#include <gmock/gmock.h>

namespace platform {
namespace {

struct Form : PointerScreen {
    Form() {
        field.OnEndEdit.Do(&listener, [this](const std::string& text) { ended.push_back(text); });
        Click({400, 300});
    }
    void Type(std::string text) {
        Signal(Input::Typed{std::move(text)});
        Frame();
    }
    void Hit(Key key, bool shift = false, bool control = false) {
        Signal(Input::Press{key, false, shift, control});
        Frame();
    }
    Object& object = Make(R"(<object size='200 50'><Image/><InputField/>
        <object name='label' at='stretch'><Text/></object><object name='placeholder'><Text text='Name'/></object></object>)");
    InputField& field = *object.Get<InputField>();
    Text& label = *object.Find("label")->Get<Text>();
    std::vector<std::string> ended;
    Target listener;
};

TEST(InputField, EditsByCharactersWithinItsLimit) {
    Form form;
    form.field.SetCharacterLimit(5);
    form.Type("Жé\n你ab-too much");
    EXPECT_EQ(form.field.GetText(), "Жé你ab");
    EXPECT_FALSE(form.field.Placeholder()->IsEnabled());
    form.Hit(Key::LEFT);
    form.Hit(Key::LEFT);
    form.Hit(Key::BACKSPACE);
    form.Hit(Key::DELETE_FORWARD);
    form.Hit(Key::HOME, true);
    form.Hit(Key('x'), false, true);
    EXPECT_EQ(ClipboardText(), "Жé");
    form.Hit(Key::END);
    for (int i = 0; i < 3; ++i) form.Hit(Key('v'), false, true);
    EXPECT_EQ(form.field.GetText(), "bЖéЖé");
    form.Hit(Key('a'), false, true);
    form.Hit(Key::BACKSPACE);
    EXPECT_TRUE(form.field.Placeholder()->IsEnabled());
}

TEST(InputField, EndsEachEditOnce) {
    Form form;
    form.Type("a");
    form.Hit(Key::RETURN);
    form.Type("unheard");
    form.field.Focus();
    form.Type("undone");
    form.Hit(Key::ESCAPE);
    form.field.Focus();
    form.Type("b");
    form.Click({5, 5});
    form.field.Focus();
    EXPECT_TRUE(form.world.Shared<Input>().wantsText);
    form.object.SetActive(false);
    EXPECT_THAT(form.ended, testing::ElementsAre("a", "a", "b", "b"));
    EXPECT_FALSE(form.world.Shared<Input>().wantsText);
}

TEST(InputField, ShowsThePartAroundTheCaretAndNoMarkup) {
    Form form;
    form.Type("The longest name of a <b>club</b>");
    EXPECT_THAT(form.label.GetText(), testing::EndsWith("</b>"));
    EXPECT_LE(form.label.PreferredWidth(), 201);
    EXPECT_FALSE(form.label.Settings().richText);
    form.Hit(Key::HOME);
    EXPECT_THAT(form.label.GetText(), testing::StartsWith("The long"));
    form.Press({301, 300});
    form.Move({353, 300});
    form.Release();
    form.Type("A");
    EXPECT_THAT(form.field.GetText(), testing::StartsWith("A longest"));
}

TEST(Desktop, OpensNoAddressThatCouldStartAProgram) {
    int refused = 0;
    const LogSink former = SetLogSink([&](LogLevel, std::string_view) { ++refused; });
    for (const char* address : {"file:///bin/sh", "--help", "https://example.org"}) OpenAddress(address);
    SetLogSink(former);
    EXPECT_EQ(refused, 2);
}

}  // namespace
}  // namespace platform
