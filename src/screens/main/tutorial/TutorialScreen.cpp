/*
 * Runs the tutorial's showing frame by frame: finds the objects that a state marks by tag, decides
 * whether the state can be shown now, and turns that into a lit scene, pointers and the guide.
 * LateUpdate drives it; FindMarked refreshes the weak references in _staging and _currentElement
 * at intervals, and the rest reads them in between. ShownState is the gate: while it is null
 * nothing is asked of the player. A state ends here through CompleteCurState, after a tap on the
 * target, a click anywhere or too many failed drags.
 */
#include "app/Game.h"
#include "app/assets/Preloader.h"
#include "platform/input/Input.h"
#include "platform/scene/Search.h"
#include "platform/scene/World.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Selectable.h"
#include "screens/main/tutorial/TutorialGuide.h"
#include "screens/main/tutorial/TutorialPlayer.h"
#include "screens/main/tutorial/TutorialPointers.h"
#include "ui/widgets/TutorialElement.h"
#include "ui/windows/WindowsManager.h"

// What a state shows, and what it lets the player press.
namespace client {

namespace {
constexpr double SEARCH_SECONDS = .2;     // Lists hand their cards on, and windows come and go.
constexpr double LEAST_TO_BE_READ = .35;  // A double click must not pass over a sentence.

bool IsThere(const Weak<Object>& object) { return object && object->IsActiveInHierarchy(); }

// A tap may come to nothing, so a state that can tell waits for what it leads to.
bool EndsByTap(const TutorStateInfo& state) {
    return !state.ClickInAnyPlace && state.StateCompleteServerEvent.empty() &&
           state.Id.find("Await") == std::string::npos;
}

}  // namespace

// Null while no state waits, while a popup or the preloader is in front, or while the target is
// not active. A state with an empty targetTag has nothing to find and needs no target to be shown.
const TutorStateInfo* TutorialPlayer::ShownState() const {
    if (!IsWaiting() || PopupInTheWay() || (Game::Preloader && Game::Preloader->IsSeen())) return nullptr;
    return _staging.targetTag.empty() || IsThere(_currentElement) ? _curreStateInfo : nullptr;
}

// Rewards, a new level, a question: whatever a state does not point into is dealt with first.
Object* TutorialPlayer::PopupInTheWay() const {
    const auto popup = Game::WindowsManager().GetCurrentPopup();
    if (!popup) return nullptr;
    // Climbs from the target to the root: a popup that holds the target is where the state points,
    // so it is not in the way. Without an active target the loop does not run and any popup
    // counts.
    for (const Object* part = IsThere(_currentElement) ? _currentElement.Get() : nullptr; part; part = part->Parent())
        if (part == &popup->GetObject()) return nullptr;
    return &popup->GetObject();
}

void TutorialPlayer::ResetObjectsState() {
    _keepsScene = false;
    // An empty scene gives the borrowed layers back. It must come before the screen is switched
    // off, for LateUpdate then returns early and calls Show no more.
    _spotlight->Show({});
    _guide->Reset();
    _screen->SetActive(false);
}

// What is said ends with any click, but the button that it is about takes its press all the same.
bool TutorialPlayer::IsAboutButton() const {
    return _curreStateInfo->ClickInAnyPlace && _currentElement && _currentElement->Get<Button>() && !_staging.hole;
}

// A list is held only once it has come to the target: it hands its rows on while it scrolls.
void TutorialPlayer::KeepInView(const Object& target) {
    ScrollRect* list = GetInParents<ScrollRect>(target);
    if (!list || !list->Content()) return;
    const Rect view = RectOnScreen(list->GetObject()), place = RectOnScreen(target);
    // Zero on an axis where the target lies within the view. With a view from 100 to 500 and a
    // target from 60 to 160, the first term is 40 and the second 0, so the content moves by 40.
    const vec2 shift = glm::max(view.min - place.min, 0.f) + glm::min(view.max - place.max, 0.f);
    const bool isInView = glm::length(shift) <= 1;
    if (!isInView) list->Content()->SetPosition(list->Content()->Position() + vec3(shift, 0));
    if (!_staging.holdsList) return;
    _staging.heldList = list;
    // The list is switched off only by a search that finds the target within a pixel of the view;
    // one that has just moved the content leaves it on, so that it can hand its rows on first.
    list->SetEnabled(!isInView);
}

void TutorialPlayer::FindMarked() {
    const auto find = [this](const std::string& tag) { return tag.empty() ? nullptr : FindByTag(GetWorld(), tag); };
    _staging.untilSearch = SEARCH_SECONDS;
    _staging.dragFrom = find(_staging.dragFromTag);
    _staging.dragTo = find(_staging.dragToTag);
    _staging.found.clear();
    for (const Mark& mark : _staging.marks)
        for (Object* object : FindAllByTag(GetWorld(), mark.tag)) _staging.found.push_back({object, mark.look});

    Object* target = find(_staging.targetTag);
    if (target) KeepInView(*target);
    // Past this line the target has changed: the handler is taken off the former one and added to
    // the new, so a later search that finds the same object cannot add it twice.
    if (target == _currentElement.Get()) return;
    if (auto* former = _currentElement ? _currentElement->Get<TutorialElement>() : nullptr)
        former->OnClick.RemoveAll(this);
    _currentElement = target;
    if (!target || (!EndsByTap(*_curreStateInfo) && !IsAboutButton())) return;
    if (!target->Get<TutorialElement>()) target->Add<TutorialUIElement>();
    target->Get<TutorialElement>()->OnClick.Add(this, &TutorialPlayer::CompleteCurState);
}

void TutorialPlayer::OnBackgroundClick() {
    const TutorStateInfo* state = ShownState();
    if (state && state->ClickInAnyPlace && _staging.shownFor >= LEAST_TO_BE_READ) CompleteCurState();
}

void TutorialPlayer::LateUpdate() {
    if (!_screen->IsActive()) return;
    // A long frame counts as .2 seconds at most, so even after a hitch it takes two frames, .2 +
    // .2, to pass LEAST_TO_BE_READ.
    const double seconds = std::min<double>(GetWorld().clock.RealDelta(), SEARCH_SECONDS);
    if (IsWaiting() && (_staging.untilSearch -= seconds) <= 0) FindMarked();

    if (!_staging.dragFromTag.empty() && ShownState()) HelpWithDrag();
    // Asked again, because HelpWithDrag may just have completed the state.
    const TutorStateInfo* shown = ShownState();
    Object* popup = IsWaiting() ? PopupInTheWay() : nullptr;
    const bool misses = IsWaiting() && !shown && !popup && !(Game::Preloader && Game::Preloader->IsSeen());
    _staging.missedFor = misses ? _staging.missedFor + seconds : 0;
    const double shownBefore = std::exchange(_staging.shownFor, shown ? _staging.shownFor + seconds : 0);
    // True only in the frame in which shownFor crosses the limit, so one showing is logged once.
    // Hiding the state sets the time back to 0, and a new showing logs again.
    if (shownBefore < LEAST_TO_BE_READ && _staging.shownFor >= LEAST_TO_BE_READ) LogWhatIsAsked();

    _inputLocker->SetActive(!shown && !popup);
    _keepsScene = _keepsScene && !IsWaiting();
    // While _keepsScene is set and no state waits, the last scene, pointers and guide stay as they
    // are; the first frame that waits clears it.
    if (_keepsScene) return;
    _spotlight->Show(shown ? SceneOfState() : TutorialSpotlight::Scene{.freeWindow = popup});
    ShowPointers(shown);
    _guide->Show(shown, shown && _currentElement ? _spotlight->PlaceOf(*_currentElement) : Rect());
}

// Whoever keeps pressing what he should drag sees his own pointer do it. If that fails too, he goes on without.
void TutorialPlayer::HelpWithDrag() {
    constexpr int ENOUGH_TRIES = 6;
    const Input& input = GetWorld().Shared<Input>();
    const auto isPressed = [&input](const Weak<Object>& part) {
        return IsThere(part) && RectOnScreen(*part).Contains(input.Position());
    };
    if (input.WentDown(PointerButton::LEFT) &&
        (isPressed(_currentElement) || isPressed(_staging.dragFrom) || isPressed(_staging.dragTo)))
        ++_staging.dragTries;
    // Tries count presses on the three parts, but help comes with a release: after the sixth try
    // it starts Drag. Drag feeds the same Input, so its own press can count as the seventh, and a
    // release after that completes the state if the drop has not.
    if (!input.WentUp(PointerButton::LEFT) || _staging.dragTries < ENOUGH_TRIES) return;
    if (_staging.dragTries > ENOUGH_TRIES) return CompleteCurState();
    if (IsThere(_staging.dragFrom) && IsThere(_staging.dragTo))
        StartTask(Drag(RectOnScreen(*_staging.dragFrom).Center(), RectOnScreen(*_staging.dragTo).Center()));
}

Task TutorialPlayer::Drag(vec2 from, vec2 to) {
    constexpr float SECONDS = .6f;
    Input& input = GetWorld().Shared<Input>();
    input.Add(Input::MoveTo{from});
    input.Add(Input::Button{PointerButton::LEFT, true});
    for (float passed = 0; passed < SECONDS; passed += GetWorld().clock.RealDelta()) {
        co_await NextFrame();
        input.Add(Input::MoveTo{glm::mix(from, to, std::min(passed / SECONDS, 1.f))});
    }
    // The loop ends before the mix reaches 1, so its last step falls short; this puts the pointer
    // on the goal one frame before the button is let go.
    input.Add(Input::MoveTo{to});
    co_await NextFrame();
    input.Add(Input::Button{PointerButton::LEFT, false});
}

// In pixels from the upper left. tools/first-match plays by these lines.
void TutorialPlayer::LogWhatIsAsked() const {
    const auto middle = [height = GetWorld().Shared<Canvases>().ScreenSize().y](const Object& object) {
        const auto* element = object.Get<TutorialElement>();
        const vec2 point = (element ? element->PlaceOnScreen() : RectOnScreen(object)).Center();
        return Format(" {0:0} {1:0}", point.x, height - point.y);
    };
    const std::string deed = _curreStateInfo->ClickInAnyPlace ? "read"
                             : IsThere(_staging.dragFrom) && IsThere(_staging.dragTo)
                                 ? "drag" + middle(*_staging.dragFrom) + middle(*_staging.dragTo)
                             : TargetObject() ? "click" + middle(*TargetObject())
                                              : "wait";
    Log(LogLevel::Info, "[TutorialController] asks: " + deed);
}

TutorialSpotlight::Scene TutorialPlayer::SceneOfState() const {
    const TutorStateInfo& state = *_curreStateInfo;
    TutorialSpotlight::Scene scene{
        .dims = state.IsBgVisible, .freeWindow = _staging.freeWindow, .catchesTaps = state.ClickInAnyPlace};
    if (_currentElement) {
        const Touch touch = state.ClickInAnyPlace && !IsAboutButton() ? Touch::NONE
                            : _currentElement->Get<TutorialElement>() ? Touch::ITSELF
                                                                      : Touch::WITH_CHILDREN;
        scene.spots.push_back({_currentElement, {touch, state.HighLightElementType, state.HighLightStyle}});
    }
    // The list is as old as the last search, and Show dereferences the spots that it gets, so
    // whatever has gone since is left out.
    for (const TutorialSpotlight::Spot& spot : _staging.found)
        if (IsThere(spot.object)) scene.spots.push_back(spot);
    if (IsThere(_staging.hole)) scene.spots.push_back({_staging.hole, {}});
    return scene;
}

void TutorialPlayer::ShowPointers(bool shows) {
    const bool points = shows && _currentElement,
               drags = shows && IsThere(_staging.dragFrom) && IsThere(_staging.dragTo);
    const bool hasArrow = points && _curreStateInfo->ShowArrow, taps = points && _curreStateInfo->ShowHand;
    _arrow->GetObject().SetActive(hasArrow);
    _handController->GetObject().SetActive(drags || taps);
    _uiLine->GetObject().SetActive(drags && _substitutionState);
    if (hasArrow)
        _arrow->PointAt(_spotlight->PlaceOf(*_currentElement), _curreStateInfo->ArrowRotationAngle,
                        _curreStateInfo->ArrowOffset);
    if (drags) {
        const vec2 from = _spotlight->PlaceOf(*_staging.dragFrom).Center();
        const vec2 to = _spotlight->PlaceOf(*_staging.dragTo).Center();
        _handController->Animate(from, to);
        _uiLine->SetPoints(from, to);
    } else if (taps) {
        _handController->ShowHandOnElement(_spotlight->PlaceOf(*_currentElement).Center());
    }
}

}  // namespace client
