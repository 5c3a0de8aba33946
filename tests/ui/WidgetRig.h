#pragma once

#include "app/Game.h"
#include "base/Content.h"
#include "base/Files.h"
#include "platform/assets/Assets.h"
#include "platform/input/Input.h"
#include "platform/scene/Search.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "rig/LocalGame.h"
#include "tests/app/TestWindows.h"
#include "ui/windows/CanvasHolder.h"

#include <gmock/gmock.h>

namespace client {

// A club that is logged in, in front of an empty scene of 1920 x 1080 pixels, one unit for each.
class WidgetRig : public testing::Test, public Target {
protected:
    WidgetRig() {
        Game::World().Shared<Canvases>().SetScreenSize({1920, 1080});
        _root = &ContentTemplates().Make("SceneCanvas", Game::World().Root()).Get<CanvasHolder>()->RootPanel();
        Run(.02);
    }
    ~WidgetRig() override {
        EXPECT_THAT(game.problems, testing::IsEmpty());
        _root->Parent()->Destroy();
    }

    // The text may use the game's templates.
    Object& Make(const std::string& text) {
        Templates templates([&](const std::string& name) {
            for (const auto& file : ContentFiles("templates", ".xml"))
                if (file.stem() == name) return ReadFile(file);
            return text;
        });
        return templates.Make("test", *_root);
    }
    void Run(double seconds) { game.Run(seconds, .02); }
    void Signal(Input::Signal signal) {
        Game::World().Shared<Input>().Add(std::move(signal));
        Run(.02);
    }
    void Press(vec2 at, PointerButton button = PointerButton::LEFT) {
        Signal(Input::MoveTo{at});
        Signal(Input::Button{button, true});
    }
    void Release(PointerButton button = PointerButton::LEFT) { Signal(Input::Button{button, false}); }
    void Click(const Object& object) {
        Press(PlaceOf(object.transform).Center());
        Release();
    }
    static Rect PlaceOf(const RectTransform& rectangle) {
        return {vec2(rectangle.WorldCorners()[0]), vec2(rectangle.WorldCorners()[2])};
    }
    static std::vector<std::string> TextsOf(const Object& object) {
        std::vector<std::string> texts;
        for (const TovikUIText* label : GetAllInChildren<TovikUIText>(object)) texts.push_back(label->ShownText());
        return texts;
    }
    std::vector<std::string> TakeProblems() { return std::exchange(game.problems, {}); }

    LocalGame game;
    TestWindows windows;

private:
    Weak<Object> _root;
};

}  // namespace client
