#include "app/Game.h"
#include "app/assets/SceneLoader.h"
#include "app/text/Localization.h"
#include "base/Text.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/competitions/LeagueManager.h"
#include "model/squad/PlayerTeam.h"
#include "platform/space/Camera.h"
#include "platform/space/Collider.h"
#include "platform/time/Changes.h"
#include "tables/Parameters.h"
#include "ui/cups/Cup3D.h"
#include "ui/hints/TextHint.h"
#include "ui/rewards/RewardLight.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/windows/WindowsManager.h"

#include <vamra.pb.h>

// The scene "HallOfFame": the cups of the tournaments won, each in a niche of its own.
namespace client {
namespace {

// One niche: empty, or with its cup.
class HallCup3d : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_cup, _light, _nameText, _tierText); }

    void Init(const tables::PvPTournamentTiersParameter& tier, const tables::PvPTournamentParameter& tournament) {
        _cup->SetCup(tier.Cup);
        _tierParam = &tier;
        _tourParams = &tournament;
    }
    void Show() {
        _cup->GetObject().SetActive(true);
        _light->SetActive(true);
        _nameText->SetAlias(_tourParams->Name);
        _tierText->SetAlias("tier_number");
        _tierText->Format(_tierParam->Tier);
    }
    // It grows out of its stand and turns twice.
    Tween AnimateNewCup() {
        Show();
        RectTransform& cup = _cup->Transform();
        cup.SetLocalScale(vec3(.01f));
        const auto spin = [&cup](float turn) { cup.SetLocalEulerAngles({0, turn, 0}); };
        Tween show;
        show.Append(ScaleTo(cup, vec3(1), .7).By(Ease::OUT_BACK));
        show.Join(Change(-720.f, 0.f, 1.6, spin).By(Ease::OUT_CUBIC));
        return show;
    }
    std::string HintText() const {
        return Localization::Format("tier_number", _tierParam->Tier) + "\n" +
               Localization::Get(_tourParams->Name).String;
    }

private:
    Weak<Cup3D> _cup;
    Weak<Object> _light;
    Weak<TovikUIText> _nameText, _tierText;
    const tables::PvPTournamentTiersParameter* _tierParam = nullptr;
    const tables::PvPTournamentParameter* _tourParams = nullptr;
};

// Covers the screen: a drag moves the camera along the niches, a click on a cup tells about it.
class HallofFameCameraShifter : public Component,
                                public PointerClickHandler,
                                public BeginDragHandler,
                                public DragHandler,
                                public EndDragHandler {
public:
    void Describe(Description& d) override {
        d("_camera3dWorld", _camera)("_hintTarget", _hintTarget)("_moveXdiv", _moveXdiv)("_posOffset", _posOffset);
        d.FIELDS(_scrollToNewCupTime, _cameraInertiaDamping);
    }

    float MinPosition = 0, MaxPosition = 0;  // Of the outermost cups.
    bool HintLock = false;                   // While new cups are shown; it cannot be dragged then either.

    Tween MoveToPosition(float x) const {
        vec3 place = _camera->Transform().LocalPosition();
        place.x = std::clamp(x, std::min(Lowest(), 0.f), std::max(Highest(), 0.f));
        return MoveLocalTo(_camera->Transform(), place, _scrollToNewCupTime).By(Ease::IN_OUT_CUBIC);
    }

    void OnBeginDrag(PointerEventData&) override { _isDragging = true; }
    void OnEndDrag(PointerEventData&) override { _isDragging = false; }
    void OnDrag(PointerEventData& data) override {
        if (ScrollLock()) return;
        const float step = -data.delta.x / static_cast<float>(_camera->GetView().size.y) * _moveXdiv;
        _cameraInertia = step / std::max(GetWorld().clock.RealDelta(), .001f);
        MoveBy(step);
    }
    void Update() override {
        constexpr float FRAMES_PER_SECOND = 60, AT_REST = .2f;
        const float seconds = GetWorld().clock.RealDelta();
        _cameraInertia *= std::pow(_cameraInertiaDamping, seconds * FRAMES_PER_SECOND);
        if (!ScrollLock() && !_isDragging && std::abs(_cameraInertia) > AT_REST) MoveBy(_cameraInertia * seconds);
    }

    void OnPointerClick(PointerEventData& data) override {
        constexpr float FARTHEST = 10000;
        if (HintLock || data.dragging) return;
        const auto hit = Collider::Raycast(GetWorld(), _camera->ScreenPointToRay(data.position), FARTHEST);
        const HallCup3d* cup = hit ? hit->object->Parent()->Get<HallCup3d>() : nullptr;
        if (!cup || !Game::HintsController) return;
        _hintTarget->SetPosition(vec3(data.position, 0));
        TextHintData hint;
        hint.Text = cup->HintText();
        Game::HintsController->ShowHint(*_hintTarget, hint);
    }

private:
    float Lowest() const { return MinPosition + _posOffset; }
    float Highest() const { return MaxPosition - _posOffset; }
    bool ScrollLock() const { return HintLock || Highest() <= 0 || Lowest() >= 0; }
    void MoveBy(float step) {
        vec3 place = _camera->Transform().LocalPosition();
        const float wanted = place.x + step;
        place.x = std::clamp(wanted, Lowest(), Highest());
        if (place.x != wanted) _cameraInertia = 0;
        _camera->Transform().SetLocalPosition(place);
    }

    Weak<Camera> _camera;
    Weak<RectTransform> _hintTarget;
    float _moveXdiv = 1;  // How far a drag as long as the screen is high moves the camera.
    float _scrollToNewCupTime = 1;
    float _cameraInertiaDamping = .85f;  // What is left of it after a sixtieth of a second.
    float _posOffset = 0, _cameraInertia = 0;
    bool _isDragging = false;
};

class HallofFame3dController : public Component {
public:
    void Describe(Description& d) override {
        d.FIELDS(_layoutLocked, _teamName, _best11, _leagueName, _elo, _flags, _leagueCups, _cameraShifter,
                 _cupsPlaceHolder, _startNewCupAnimationDelay, _confetti, &HallofFame3dController::BackClick);
    }

    void Start() override {
        if (!Game::Inited()) return;
        const LeagueManager& league = Game::State().LeagueManager();
        _teamName->SetText(Literal(Game::State().Team().Name));
        _best11->SetText(std::to_string(Game::State().Team().Skill()));
        _leagueName->SetAlias("upper_league_" + std::to_string(league.CurrentLeague()));
        _elo->SetText(std::to_string(league.CurrentElo()));
        for (const auto& flag : _flags) flag->UpdateStyle(league.CurrentLeague());
        for (const auto& cup : _leagueCups) cup->SetPvPLeagueCup(league.CurrentLeague());
        PlaceCups();
        if (_newCups.empty()) return;
        Game::Settings().SaveShownCups();
        StartTask(ShowNewCupWithDelay());
    }
    void Update() override {
        if (GetWorld().Shared<Input>().WentDown(Key::ESCAPE) && !Game::WindowsManager().HasOpenedWindow(false))
            BackClick();
    }

private:
    void PlaceCups() {
        const auto& won = Game::DetailedProfile()->pvp_tournaments().won_tournaments();
        _layoutLocked->SetActive(won.empty());
        size_t shelf = 0;
        for (const auto& entry : won) {
            if (shelf == _cupsPlaceHolder.size())
                return Log(LogLevel::Error,
                           Format("Not enough containers for cups. Containers count = {0}, Cups count = {1}", shelf,
                                  won.size()));
            shelf += PlaceCup(*_cupsPlaceHolder[shelf], entry.key(), entry.value());
        }
    }

    bool PlaceCup(HallCup3d& niche, int id, int tierNumber) {
        const auto* tournament = Game::Parameters().PvPTournamentParameters.GetTournamentParameters(id);
        const auto* tier = tournament ? tournament->GetTierParameter(tierNumber) : nullptr;
        if (!tier) {
            Log(LogLevel::Error,
                Format(tournament
                           ? "Tier number = {1} for tournament with ID = {0} not found. The cup will not be shown."
                           : "Tournament with ID = {0} not found. The cup will not be shown.",
                       id, tierNumber));
            return false;
        }
        niche.Init(*tier, *tournament);
        if (std::exchange(Game::Settings().ShownCups()[id], tierNumber) == tierNumber)
            niche.Show();
        else
            _newCups.emplace_back(&niche);
        const float x = niche.Transform().Position().x;
        _cameraShifter->MinPosition = std::min(_cameraShifter->MinPosition, x);
        _cameraShifter->MaxPosition = std::max(_cameraShifter->MaxPosition, x);
        return true;
    }

    Task ShowNewCupWithDelay() {
        _cameraShifter->HintLock = true;
        co_await Seconds(_startNewCupAnimationDelay);
        for (const auto& cup : _newCups) {
            const TweenId glide = StartTween(*this, _cameraShifter->MoveToPosition(cup->Transform().Position().x));
            co_await Over(glide);
            PlaySound(ResourceNames::RewardSound, &GetObject());
            _confetti->Burst();
            const TweenId show = StartTween(*this, cup->AnimateNewCup());
            co_await Over(show);
        }
        _cameraShifter->HintLock = false;
    }

    void BackClick() {
        if (std::exchange(_isLeaving, true)) return;
        Game::WindowsManager().ClearStack();
        Game::WindowsManager().AddToStack("Main", PrefabNames::MatchCentre, true);
        Game::SceneLoader().LoadScene("Main", false);
    }

    Weak<Object> _layoutLocked;
    Weak<TovikUIText> _teamName, _best11, _leagueName, _elo;
    std::vector<Weak<UIColorStyle>> _flags;
    std::vector<Weak<Cup3D>> _leagueCups;
    Weak<HallofFameCameraShifter> _cameraShifter;
    std::vector<Weak<HallCup3d>> _cupsPlaceHolder, _newCups;
    Weak<Sparks> _confetti;
    float _startNewCupAnimationDelay = .8f;
    bool _isLeaving = false;
};

const Components<HallCup3d, HallofFameCameraShifter, HallofFame3dController> registeredHallController;

}  // namespace
}  // namespace client
