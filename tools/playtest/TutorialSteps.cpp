/*
 * Plays the tutorial by itself: it looks at the lesson state on show, does the one thing that
 * state asks for, and looks again until the tutorial ends or a given state is reached. Follow is
 * the loop. At a new place Arrive takes a picture and tests it in the chosen manner; in the rounds
 * after that Obey or GetPastPopup acts. A place is known by the Id of its state or, when no state
 * is shown, by the windows that are open.
 */
#include "app/Game.h"
#include "model/GameState.h"
#include "platform/scene/Search.h"
#include "platform/ui/InputField.h"
#include "playtest/Sight.h"
#include "playtest/Walk.h"
#include "screens/main/tutorial/TutorialPlayer.h"
#include "ui/widgets/TutorialElement.h"
#include "ui/windows/WindowsManager.h"

#include <set>

// A newcomer who does what the tutorial shows him, and nothing else.
namespace client::playtest {
namespace {

class Newcomer {
public:
    // At a place seen for the first time OBEDIENT inspects the screen, STRAYING clicks beside the
    // target, and CUT restarts the client. Afterwards all three go on in the same way.
    enum class Manner { OBEDIENT, STRAYING, CUT };
    Newcomer(Stage& stage, Manner manner, std::string last) : _stage(stage), _manner(manner), _last(std::move(last)) {}

    void Follow() {
        if (!_stage.RunUntil(IsInTutorial, 8)) throw std::runtime_error("no lesson begins");
        for (int same = 0; IsInTutorial();) {
            const TutorStateInfo* state = Lessons().ShownState();
            const std::string place = state ? state->Id : Join(OpenWindows());
            // Counts the rounds spent at one place. Round 0 just waits and arrives; rounds 1 to 60
            // act, and the next one gives up.
            same = std::exchange(_place, place) == place ? same + 1 : 0;
            if (same > MOST_TRIES) throw std::runtime_error("the tutorial does not go on from " + place);
            if (same == 0) {
                _stage.Run(.7);
                // If the state has changed during the wait, the next round deals with the new one
                // instead.
                if (state == Lessons().ShownState() && !Arrive(state)) return;
            } else {
                state ? Obey(*state) : GetPastPopup();
                // Goes on as soon as the state changes, or tries again after .6 seconds.
                _stage.RunUntil([state] { return state != Lessons().ShownState(); }, .6);
            }
        }
    }

private:
    static constexpr int MOST_TRIES = 60;

    static TutorialPlayer& Lessons() { return dynamic_cast<TutorialPlayer&>(Tutor()); }
    static vec2 MiddleOf(const char* tag) { return RectOnScreen(*Weak(FindByTag(Game::World(), tag))).Center(); }
    static std::string Join(const std::vector<std::string>& names) {
        // The dash keeps a place without windows apart from the empty _place of the beginning,
        // which would otherwise pass for a place already reached.
        std::string all = "-";
        for (const std::string& name : names) all += name;
        return all;
    }

    bool Arrive(const TutorStateInfo* state) {
        if (state && state->Id == _last) return false;
        // Between two states, with no popup open, there is nothing to picture or test.
        if (!state && !Game::WindowsManager().GetCurrentPopup()) return true;
        // After a cut the same place comes up again. Without this check it would be cut again and
        // again.
        if (!_seen.insert(_place).second) return true;
        _stage.SavePicture(Format("{0}-{1:00} {2}", _stage.Size().x, ++_pictures, _place));
        if (_manner == Manner::CUT) {
            _stage.Restart();
            // The new client's first place then counts as new and is waited for, even if it is the
            // same one.
            _place.clear();
        } else if (_manner == Manner::STRAYING && state && Lessons().TargetObject() && !state->ClickInAnyPlace) {
            Stray(*state);
        } else {
            _stage.Inspect();
        }
        return true;
    }

    void Stray(const TutorStateInfo& state) {
        const std::vector<std::string> windows = OpenWindows();
        const Rect target = RectOfTarget();
        _stage.PressKey(Key::ESCAPE);
        // Fifteen points spread over the screen, without those inside the target. At 1280x720 the
        // first lies near (38, 43).
        for (const float x : {.03f, .3f, .5f, .7f, .96f})
            for (const float y : {.06f, .5f, .95f})
                if (const vec2 point = _stage.Size() * vec2(x, y); !target.Contains(point)) _stage.Click(point);
        _stage.Run(.1);
        if (Lessons().ShownState() != &state || OpenWindows() != windows)
            _stage.Complain("a click elsewhere leads away from " + state.Id);
    }

    // There must be a target; both callers check that first.
    static Rect RectOfTarget() {
        const auto* element = Lessons().TargetObject()->Get<TutorialElement>();
        return element ? element->PlaceOnScreen() : RectOnScreen(*Lessons().TargetObject());
    }

    void Obey(const TutorStateInfo& state) {
        using Tags = TutorialController;
        // The order decides: any click will do, then the two states that want a drag, then a click
        // on the target, and last the skip button.
        if (state.ClickInAnyPlace) return _stage.Click(_stage.Size() * vec2(.6f, .6f));
        if (state.CallMethodWhenStart == "SetupSubstitutionUI")
            return Drag(MiddleOf(Tags::BUILDER_PLAYER_CELL_TAG), MiddleOf(Tags::BUILDER_PLAYER_AVATAR_CELL_TAG));
        if (state.CallMethodWhenStart == "SetupTacticUI")
            return Drag(MiddleOf(Tags::HAND_START_TAG), MiddleOf(Tags::HAND_END_TAG));
        if (Lessons().TargetObject()) return _stage.Click(RectOfTarget().Center());
        Try("skipButton");
    }

    void GetPastPopup() {
        // Cutting a pack is enough for one round.
        if (!Game::WindowsManager().GetCurrentPopup() || CutPack(_stage)) return;
        // An empty field alone is filled, so another round doesn't add the name a second time.
        for (const Object* field : FindNamed("newNameInput"))
            if (field->Get<InputField>()->GetText().empty()) _stage.Type("Rovers");
        // The first button that can be reached is pressed and the rest are left alone; if there is
        // none, a click goes to the screen itself.
        if (!Try("GenerateTeamWindow/save") && !Try("rightButton") && !Try("done"))
            _stage.Click(_stage.Size() * vec2(.5f, .4f));
    }

    bool Try(const std::string& name) {
        for (const Object* object : FindNamed(name))
            if (const auto point = ReachablePoint(*object)) {
                _stage.Click(*point);
                return true;
            }
        return false;
    }

    void Drag(vec2 from, vec2 to) {
        // SlideTo starts from where the pointer is, so it has to be put there first.
        _stage.MoveTo(from);
        _stage.SetButton(true);
        _stage.SlideTo(to);
        _stage.SetButton(false);
    }

    Stage& _stage;
    Manner _manner;
    std::string _last, _place;
    std::set<std::string> _seen;
    static inline int _pictures = 0;
};

const Verb followTutorialVerb("follow-tutorial", [](Stage& stage, const Line& line) {
    using enum Newcomer::Manner;
    const std::string how = line.Count() > 0 ? line.Word(1) : "";
    // Without if-any, a tutorial that doesn't begin within 8 seconds is an error.
    if (how == "if-any" && !stage.RunUntil(IsInTutorial, 1)) return;
    const Newcomer::Manner manner = how == "cut" ? CUT : how == "straying" ? STRAYING : OBEDIENT;
    Newcomer(stage, manner, how == "until" ? line.Text(2) : "").Follow();
});

}  // namespace
}  // namespace client::playtest
