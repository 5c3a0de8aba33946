#include "viewer/playback/FootballerPuppet.h"

#include "app/Game.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"
#include "platform/assets/Assets.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/TovikUIText.h"
#include "viewer/playback/CameraManager.h"

#include <ranges>

namespace client {

// A perk at work. Its coming and going follows the playback, not the clock.
class PerkInMatch : public Component {
public:
    void Describe(Description& d) override { d.FIELDS(_item, _ring); }

    void UpdateAnimation(vec2 position, const GameFrameEvent& event, float progress) {
        const auto perk = event.GetSrcEvent<engine::PerkEvent>()->Perk;
        if (std::exchange(_shown, event.SrcEvent) != event.SrcEvent) _item->SetPerk(perk);
        const float come = glm::smoothstep(0.f, .1f, progress), gone = glm::smoothstep(.85f, 1.f, progress);
        const float wave = std::fmod(progress * 2.5f, 1.f);
        Transform().SetAnchoredPosition(position + vec2(0, 20 * (come - 1) + 14 * gone));
        Get<CanvasGroup>()->SetAlpha(come * (1 - gone));
        _ring->Transform().SetLocalScale(vec3(1 + .7f * wave));
        _ring->SetTint(Color().WithAlpha(1 - wave));
    }

private:
    Weak<PerkItem> _item;
    Weak<Image> _ring;
    engine::GameEventPtr _shown;
};

namespace {
const Registered<PerkInMatch> registeredPerkInMatch("PerkInMatch");
constexpr int REFEREE_COLOR = 19;
constexpr std::array SPARE_COLORS{28, 7, 8, 2, 1, 9, 0};

vamra::Tshirt PlainShirt(int color) {
    vamra::Tshirt shirt;
    shirt.set_type(1);
    shirt.set_primary_color(color);
    shirt.set_secondary_color(color);
    return shirt;
}

// The usual shirt if it is clearly none of the others, or else the spare one that is least like any of them.
// The first two are the teams', whose second colours are avoided as well.
vamra::Tshirt Distinct(const vamra::Tshirt& usual, const std::vector<vamra::Tshirt>& others) {
    constexpr float ONLY_THEIR_TRIM = .25f;
    const auto leastContrast = [&others](const vamra::Tshirt& shirt) {
        float least = std::numeric_limits<float>::max();
        for (const vamra::Tshirt& other : others) least = std::min(least, Contrast(shirt, other));
        for (const vamra::Tshirt& team : others | std::views::take(2))
            least = std::min(least, Contrast(shirt, PlainShirt(team.secondary_color())) + ONLY_THEIR_TRIM);
        return least;
    };
    if (leastContrast(usual) >= CLEAR_CONTRAST) return usual;
    std::vector<vamra::Tshirt> choices{usual};
    for (const int spare : SPARE_COLORS) {
        choices.push_back(usual);
        choices.back().set_primary_color(spare);
        choices.back().set_secondary_color(spare);
    }
    return std::ranges::max(choices, {}, leastContrast);
}
}  // namespace

void FootballerPuppet::Describe(Description& d) {
    d.FIELDS(_footballerInfo, _number, _name, _holder, _perks, _lightInjury, _heavyInjury, _staminaSlider, _yellowCard,
             _redCard, _redYellowCard, _infoFadingTime, _perkWidth, _perkDrop);
}

bool FootballerPuppet::IsReferee() const { return !_player || _player == RefereePlayer(); }
void FootballerPuppet::SetCameraManager(CameraManager& camera) { _cameraManager = &camera; }

void FootballerPuppet::SetPlayer(const Player* player) {
    _player = player;
    _holder->GetObject().SetActive(false);
    _number->GetObject().SetActive(!IsReferee());
    if (IsReferee()) return;
    _number->SetText(std::to_string(player->Number()));
    _name->SetText(Literal(player->LastName()));
    _name->Get<UIColorStyle>()->UpdateStyle(player->RarityId());
}

// Referee and keepers wear their usual colours, unless somebody before them in this order looks too much like that.
vamra::Tshirt FootballerPuppet::GetTShirt(const Player* player) {
    const Match& match = Game::Match();
    if (!match.OpponentTeam()) return PlainShirt(REFEREE_COLOR);
    std::vector<vamra::Tshirt> worn{match.PlayerTeam().GetTshirt(), match.OpponentTeam()->GetTshirt()};
    for (const vamra::Tshirt& usual :
         {PlainShirt(REFEREE_COLOR), GetGKTShirt(KitOf::Own), GetGKTShirt(KitOf::Opponent)})
        worn.push_back(Distinct(usual, worn));
    if (!player || player == RefereePlayer()) return worn[2];
    const bool isOpponent = IsOpponentEvent(player->TeamType(), match.OpponentTeam()->IsGuest());
    const BaseTeam& team = isOpponent ? static_cast<const BaseTeam&>(*match.OpponentTeam()) : match.PlayerTeam();
    const bool isKeeper = &team.GetTshirt(player) != &team.GetTshirt();
    return worn[(isKeeper ? 3 : 0) + isOpponent];
}

void FootballerPuppet::SetShowInfo(bool show) {
    _showsInfo = show;
    _footballerInfo->GetObject().Get<Canvas>()->SetSortingOrder(show);  // Over his neighbours.
    if (!show) return;
    _holder->GetObject().SetActive(true);
    _holder->SetAlpha(1);
}

void FootballerPuppet::UpdateStamina(float stamina) {
    constexpr float STEPS = 50;  // Finer ones would redraw the bar in every frame.
    _staminaSlider->SetFillAmount(std::round(stamina * STEPS) / STEPS);
    UIColorStyle& style = *_staminaSlider->Get<UIColorStyle>();
    if (const int index = GetStaminaStyleIndex(stamina); index != style.CurStyleIdx()) style.UpdateStyle(index);
}

void FootballerPuppet::UpdateStatuses(const std::vector<const engine::GameEvent*>& events, int currentFrame) {
    using enum engine::GameEventType;
    std::optional<engine::GameEventType> card, injury;
    for (const engine::GameEvent* event : events) {
        if (event->FrameNumber > currentFrame) continue;
        const engine::GameEventType type = event->EventType;
        if (type == YELLOW_CARD || type == SECOND_YELLOW_CARD || type == RED_CARD) card = type;
        if (type == MINOR_INJURY || type == SERIUOS_INJURY) injury = type;
    }
    _yellowCard->SetActive(card == YELLOW_CARD);
    _redYellowCard->SetActive(card == SECOND_YELLOW_CARD);
    _redCard->SetActive(card == RED_CARD);
    _lightInjury->SetActive(injury == MINOR_INJURY);
    _heavyInjury->SetActive(injury == SERIUOS_INJURY);
}

void FootballerPuppet::UpdatePerks(const GameFrameEvents* from, const GameFrameEvents* to, float bias) {
    std::vector<std::pair<const GameFrameEvent*, float>> running;
    if (from && to)
        for (const GameFrameEvent& event : *from)
            if (const auto next = std::ranges::find(*to, event.ID, &GameFrameEvent::ID); next != to->end())
                running.emplace_back(&event, std::lerp(event.Progress, next->Progress, bias));

    const float drop = _perkDrop * (_holder->GetObject().IsActive() ? 1 - _holder->Alpha() : 1);
    for (size_t i = 0; i < running.size(); ++i) {
        const float x = _perkWidth * (static_cast<float>(i) - static_cast<float>(running.size() - 1) / 2);
        PerkIcon(i).UpdateAnimation({x, -drop}, *running[i].first, running[i].second);
    }
    for (size_t i = 0; i < _perkIcons.size(); ++i) _perkIcons[i]->GetObject().SetActive(i < running.size());
}

PerkInMatch& FootballerPuppet::PerkIcon(size_t index) {
    if (index == _perkIcons.size())
        _perkIcons.emplace_back(ContentTemplates().Make("Perk2d", *_perks).Get<PerkInMatch>());
    return *_perkIcons[index];
}

void FootballerPuppet::LateUpdate() {
    if (!_showsInfo && _holder->GetObject().IsActive()) {
        _holder->SetAlpha(std::max(_holder->Alpha() - GetWorld().clock.Delta() / _infoFadingTime, 0.f));
        if (_holder->Alpha() == 0) _holder->GetObject().SetActive(false);
    }
    if (_cameraManager) OnLateUpdate();
}

void FootballerPuppet::OnLateUpdate() {
    using enum CameraManager::Shot;
    const CameraManager::Shot shot = _cameraManager->GetShot();
    const bool isInTheWay = shot == TEAM || (shot == CLOSE_UP && _cameraManager->Target.Get() != &Transform());
    _footballerInfo->GetObject().SetActive(!isInTheWay || !_cameraManager->CutsAndTurns());
    _footballerInfo->SetLocalScale(vec3(_cameraManager->PlateScale(_footballerInfo->Position())));
}

}  // namespace client
