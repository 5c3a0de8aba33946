#include "screens/main/tutorial/TutorialGuide.h"

#include "app/Game.h"
#include "app/assets/PrefabNames.h"
#include "model/QualityManager.h"
#include "platform/assets/Assets.h"
#include "platform/scene/TemplateReader.h"
#include "platform/scene/World.h"
#include "screens/main/tutorial/GuideFigure.h"
#include "ui/sound/SoundManager.h"

namespace client {

namespace {
const Registered<TutorialGuide> registeredTutorialGuide("TutorialGuide");

constexpr float ENTRANCE_SECONDS = .28f;
constexpr vec2 MESSAGE_MARGIN(56, 24);
constexpr float BOTTOM_ROW = 160;     // Of menus, buttons and plates: a message in the middle stays above them.
constexpr vec2 AIR(0, 32);            // Between a message and what it points out.
constexpr float READING_SECONDS = 9;  // Then a message that asks for nothing leaves the view free.

float Arriving(float share) { return 1 - (1 - share) * (1 - share) * (1 - share); }
}  // namespace

void TutorialGuide::Describe(Description& d) {
    d.FIELDS(_girlObj, _girlHolder, _bubble, _girlLbl, _infoMessage, _dialogLbl, _dialogArrow);
}

void TutorialGuide::Reset() {
    _state = nullptr;
    _girlShown = _messageShown = 0;
    _girlObj->GetObject().SetActive(false);
    _infoMessage->GetObject().SetActive(false);
    UnloadGirlIfExist();
}

void TutorialGuide::Show(const tables::TutorStateInfo* state, const Rect& keepFree) {
    if (std::exchange(_state, state) != state && state) Begin(*state);
    const float seconds = GetWorld().clock.RealDelta();
    _spoken += seconds;
    const auto fade = [seconds](CanvasGroup& group, float& shown, bool shows) {
        shown = std::clamp(shown + (shows ? seconds : -seconds) / ENTRANCE_SECONDS, 0.f, 1.f);
        group.GetObject().SetActive(shows || shown > 0);
        group.SetAlpha(shown);
    };
    const int speaker = state ? state->BgType : tables::TutorBgUnknown;
    const bool isRead = state && !state->IsBgVisible && !state->ClickInAnyPlace && _spoken > READING_SECONDS;
    fade(*_girlObj, _girlShown, speaker == tables::TutorBgGirl);
    fade(*_infoMessage, _messageShown, speaker == tables::TutorBgInfoMessage && !isRead);
    if (_messageShown > 0) PlaceMessage(keepFree);
    if (_girlShown == 0) return;
    _girlHolder->SetAnchoredPosition({-160 * (1 - Arriving(_girlShown)), 0});
    if (speaker == tables::TutorBgGirl)
        _bubble->SetLocalScale(vec3(.9f + .1f * Arriving(std::min(_spoken / ENTRANCE_SECONDS, 1.f))));
    AnimatePortrait();
}

void TutorialGuide::Begin(const tables::TutorStateInfo& state) {
    if (state.BgType == tables::TutorBgUnknown) return;
    _spoken = 0;
    PlaySound(ResourceNames::Click2Sound, &GetObject());
    if (state.BgType == tables::TutorBgInfoMessage) {
        _messageShown = 0;
        _corner = {0, state.MessagePosition == tables::TutorMessageTop ? 1 : -1};
        _dialogLbl->SetAlias(state.Alias);
        _dialogArrow->SetActive(state.ClickInAnyPlace && !state.HideMessageArrow);
        return;
    }
    _girlObj->GetObject().SetActive(true);
    _girlLbl->SetAlias(state.Alias);
    LoadGirlIfNeeded();
    if (const Object* model = _girlMount->Find("model")) model->Get<GuideFigure>()->Perform(state.GirlAnimationTrigger);
}

void TutorialGuide::LoadGirlIfNeeded() {
    if (_girlMount) return;
    const tables::Quality* preset = Game::QualityManager().CurrentPreset();
    const PrefabNames name = preset && preset->Show3DGirl ? PrefabNames::GirlImage3D : PrefabNames::GirlImage2D;
    _girlMount = &ContentTemplates().Make(ToText(name), _girlHolder->GetObject());
}

void TutorialGuide::UnloadGirlIfExist() {
    if (const auto mount = std::exchange(_girlMount, nullptr)) mount->Destroy();
}

// In the middle if it can, else to one side, else at the other edge.
void TutorialGuide::PlaceMessage(const Rect& keepFree) {
    RectTransform& panel = _infoMessage->Transform();
    const vec2 half = panel.Size() / 2.f, room = Transform().LocalRect().max - MESSAGE_MARGIN - half;
    const auto middleOf = [room](vec2 corner) {
        return room * corner + vec2(0, corner == vec2(0, -1) ? BOTTOM_ROW : 0);
    };
    const auto covers = [&](vec2 corner) {
        return !Intersection({middleOf(corner) - half - AIR, middleOf(corner) + half + AIR}, keepFree).IsEmpty();
    };
    if (covers(_corner))
        for (const vec2 other : {vec2(-1, _corner.y), vec2(1, _corner.y), vec2(0, -_corner.y)})
            if (!covers(other)) {
                _corner = other;
                break;
            }
    panel.SetAnchoredPosition(middleOf(_corner) + _corner * vec2(0, 50 * (1 - Arriving(_messageShown))));
}

// She says a few words, and blinks now and then.
void TutorialGuide::AnimatePortrait() {
    Object* mouth = _girlMount ? _girlMount->Find("mouth") : nullptr;
    if (!mouth) return;
    mouth->SetActive(_spoken < 1.5f && std::fmod(_spoken, .25f) < .14f);
    _girlMount->Find("lids")->SetActive(std::fmod(GetWorld().clock.RealNow(), 3.7) < .12);
}

}  // namespace client
