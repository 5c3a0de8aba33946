#include "ui/cards/PlayerCell.h"

#include "app/Game.h"
#include "app/Routiner.h"
#include "app/connection/ServerEventSystem.h"
#include "model/GameState.h"
#include "model/TutorialController.h"
#include "model/squad/PlayerTeam.h"
#include "platform/animation/Animator.h"
#include "ui/cards/FootballerBadges.h"
#include "ui/cards/NewPlayerIndicator.h"
#include "ui/cards/PlayerHead.h"
#include "ui/cards/ShirtItem.h"
#include "ui/sound/SoundManager.h"
#include "ui/styles/StyleAppliers.h"
#include "ui/text/Durations.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/FlagItem.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
const Components<PlayerCellData, PlayerCell, PlayerCellShort> registeredShortCell;

constexpr auto NEED_START_ANIMATION = "NeedStartAnimation", HEAVY_INJURY = "HeavyInjury";
constexpr auto UPDATE_INJURY = "UpdateInjury", INJURY_END = "InjuryEnd", NO_INJURY_STATE = "NoInjuryIdle";

void ShowMark(const Weak<Object>& mark, bool shown) {
    if (mark) mark->SetActive(shown);
}
}  // namespace

void PlayerCellData::Describe(Description& d) {
    d("LevelItem", LevelItem).Optional("HintAnimator", HintAnimator).Optional("FlagItem", FlagItem);
    d.Optional("NameText", NameText).Optional("AgeText", AgeText).Optional("TalentItem", TalentItem);
    d.Optional("PositionItem", PositionItem).Optional("CombinationItem", CombinationItem);
    d.Optional("PerksGroup", PerksGroup).Optional("RarityBg", RarityBg).Optional("RarityItem", RarityItem);
    d.Optional("PlayerShirt", PlayerShirt).Optional("PlayerHead", PlayerHead);
    d.Optional("StatusColor", StatusColor).Optional("Shade", Shade);
    d.Optional("Button", Button).Optional("ButtonTimerBg", ButtonTimerBg).Optional("ButtonTimerText", ButtonTimerText);
    d.Optional("YellowCardObj", YellowCardObj).Optional("RedCardObj", RedCardObj);
    d.Optional("RedYellowCardObj", RedYellowCardObj);
    d.Optional("SubstInObj", SubstInObj).Optional("SubstOutObj", SubstOutObj).Optional("InjuryObj", InjuryObj);
    d.Optional("LightInjuryObj", LightInjuryObj).Optional("HeavyInjuryObj", HeavyInjuryObj);
    d.Optional("InjuryTypeText", InjuryTypeText).Optional("TimerText", TimerText);
    d.Optional("FirstBonus", FirstBonus).Optional("FirstBonusValue", FirstBonusValue);
    d.Optional("CurrentTrainingBg", CurrentTrainingBg).Optional("CurrentTrainingBgStyle", CurrentTrainingBgStyle);
    d.Optional("CurrentTrainingLabel", CurrentTrainingLabel);
    d.Optional("CurrentTrainingLabelStyle", CurrentTrainingLabelStyle);
    d.Optional("NewPlayerIndicatorObject", NewPlayerIndicatorObject);
    d.FIELDS(ClickSound, TrainSound, BoostSound, BuySound, SellSound);
}

void PlayerCell::OnEnable() {
    if (Data().Button) Data().Button->OnClick.Add(this, &PlayerCell::OnButtonClick);
    if (_player) ShowShirt(Game::State().Team().GetTshirt(_player.get()));
    SubscribeInjuryUpdate();
}

void PlayerCell::OnDisable() {
    if (Data().Button) Data().Button->OnClick.RemoveAll(this);
    StopTicking();
    UnsubscribeInjuryUpdate();
}

void PlayerCell::OnPointerClick(PointerEventData&) {
    if (!_player) return;
    PlaySound(Data().ClickSound, &GetObject());
    ShowPlayerProfileWindow(false);
}

void PlayerCell::ShowPlayerProfileWindow(bool forceFinishMc) {
    // A copy: the list gives this card back while the profile opens.
    PlayerProfileWindowBuilder::Open(CellType(), PlayerPtr(_player), forceFinishMc);
}

void PlayerCell::ShowMiniProfile() {
    Data().MiniProfileHintData.PlayerCell = this;
    if (Game::HintsController) Game::HintsController->ShowHint(Transform(), Data().MiniProfileHintData);
}

void PlayerCell::Init(PlayerPtr player) {
    GetObject().SetActive(true);
    PlayerCellData& data = Data();
    if (const auto animator = data.HintAnimator; animator && animator->HasState(NO_INJURY_STATE)) {
        animator->Rebind();
        animator->SetBool(NEED_START_ANIMATION, !_player);
    }
    data.MiniProfileHintData.PlayerCell = this;
    _player = std::move(player);
    SetupComponents();
    ShowPerson();
    SetupPerks();
    UpdateLevelItem();
    SetupInjuries();
}

void PlayerCell::SetupComponents() {
    const PlayerCellData& data = Data();
    for (const auto* mark : {&data.YellowCardObj, &data.RedCardObj, &data.RedYellowCardObj, &data.SubstInObj,
                             &data.SubstOutObj, &data.FirstBonus, &data.CurrentTrainingBg, &data.ButtonTimerBg})
        ShowMark(*mark, false);
    if (data.NewPlayerIndicatorObject) data.NewPlayerIndicatorObject->KeepOnlyFor(_player);
    if (data.RarityItem) data.RarityItem->GetObject().SetActive(false);
    if (data.Button) data.Button->GetObject().SetActive(true);
}

void PlayerCell::ShowPerson() {
    const PlayerCellData& data = Data();
    if (data.FlagItem) data.FlagItem->SetFlagID(_player->CountryId());
    if (data.NameText) data.NameText->SetText(Literal(_player->FullName()));
    if (data.PositionItem) data.PositionItem->SetPosition(_player->Position());
    if (data.CombinationItem) data.CombinationItem->SetPosition(_player->CombinationPosition());
    if (data.TalentItem) data.TalentItem->SetTalent(_player->Talent());
    if (data.RarityBg) data.RarityBg->SetSprite(RarityBackground(_player->RarityId(), RarityGround::Card));
    if (data.PlayerHead) data.PlayerHead->Setup(_player->Kicker());
    ShowShirt(Game::State().Team().GetTshirt(_player.get()));
}

void PlayerCell::ShowShirt(const vamra::Tshirt& shirt) {
    if (Data().PlayerShirt) Data().PlayerShirt->UpdateShirt(shirt);
}

void PlayerCell::SetupPerks() {
    if (Data().PerksGroup) Data().PerksGroup->UpdatePerks(*_player, false);
}

void PlayerCell::UpdateLevelItem() {
    Data().LevelItem->SetPlayer(*_player);
    if (const auto age = Data().AgeText) {
        age->SetAlias(_player->IsRetired() ? "veteran" : "player_age_info");
        if (!_player->IsRetired()) age->Format(_player->Age());
    }
}

void PlayerCell::SetupLevelItem(const PlayerList& best11) {
    UpdateLevelItem();
    Data().LevelItem->SetBest11Mark(best11.GetById(_player->PlayerId()) != nullptr);
}

void PlayerCell::SetupNewPlayerIndicator() {
    const auto badge = Data().NewPlayerIndicatorObject;
    if (badge) badge->SetPlayer(_player);
}

void PlayerCell::SetStyle(PlayerStatusGlowColor status) {
    using enum PlayerStatusGlowColor;
    if (status == Drag && Tutor().SubstitutionState()) return;
    _glowStatus = status;
    PlayerStatusGlowColor glow = status;
    if (status == Selected && _player && _player->IsInjured())
        glow = _player->Injury() == vamra::HEAVY ? BigProblem : SmallProblem;
    const auto show = [](const Weak<UIColorStyle>& style, PlayerStatusGlowColor color) {
        if (!style) return;
        style->UpdateStyle(static_cast<int>(color));
        style->GetObject().SetActive(color != Off);
    };
    show(Data().StatusColor, status);
    show(Data().Shade, glow);
}

void PlayerCell::SetupCards() {
    const PlayerCellData& data = Data();
    const auto builder = Game::State().TeamBuilder;
    const MatchType match = Game::State().MatchStatus().Type;
    const bool shown = builder && builder->IsShowCards(), twice = shown && _player->YellowCards >= 2;
    const bool red = shown && !twice && (_player->IsDisqualified(match) || _player->RedCards >= 1);
    ShowMark(data.RedYellowCardObj, twice);
    ShowMark(data.RedCardObj, red);
    ShowMark(data.YellowCardObj, shown && !twice && !red && _player->YellowCards >= 1);
    if (twice || red) SetStyle(PlayerStatusGlowColor::BigProblem);
}

void PlayerCell::StartTicking() {
    StopTicking();
    Game::Routiner().AddOnTimerTick(this, &PlayerCell::OnTimerTick);
}

void PlayerCell::StopTicking() { Game::Routiner().RemoveOnTimerTick(this); }

void PlayerCell::SetupInjuries() {
    StopTicking();
    SetupInjuryVisuals();
    if (!_player->IsInjured()) return;
    StartTicking();
    if (const auto animator = Data().HintAnimator) {
        animator->SetBool(HEAVY_INJURY, _player->Injury() == vamra::HEAVY);
        animator->SetTrigger(UPDATE_INJURY);
    }
}

void PlayerCell::SetupInjuryVisuals() {
    const bool heavy = _player->Injury() == vamra::HEAVY;
    if (!heavy && _player->Injury() != vamra::LIGHT) return HideInjury();
    const PlayerCellData& data = Data();
    SetStyle(heavy ? PlayerStatusGlowColor::BigProblem : PlayerStatusGlowColor::SmallProblem);
    ShowMark(data.InjuryObj, true);
    ShowMark(data.HeavyInjuryObj, heavy);
    ShowMark(data.LightInjuryObj, !heavy);
    if (data.InjuryTypeText) data.InjuryTypeText->SetAlias(heavy ? "hard_injury_text" : "light_injury_text");
    if (data.TimerText) data.TimerText->GetObject().SetActive(true);
    PlayerCell::OnTimerTick();
}

void PlayerCell::HideInjury() {
    const PlayerCellData& data = Data();
    SetStyle(PlayerStatusGlowColor::Off);
    for (const auto* mark : {&data.InjuryObj, &data.HeavyInjuryObj, &data.LightInjuryObj}) ShowMark(*mark, false);
    if (data.TimerText) data.TimerText->GetObject().SetActive(false);
}

void PlayerCell::OnTimerTick() {
    if (!_player || _player->InjuryTime() < 0) return StopTicking();  // The last text stays until the server speaks.
    if (Data().TimerText) ShowTime(*Data().TimerText, static_cast<int64_t>(_player->InjuryTime()));
}

void PlayerCell::SubscribeInjuryUpdate() {
    UnsubscribeInjuryUpdate();
    Game::ServerEventSystem().Add(ServerCmd::InjuryUpdateEvent, this, &PlayerCell::OnInjuryUpdate);
    Game::ServerEventSystem().Add(ServerCmd::HealKickerInjury, this, &PlayerCell::OnHealInjury);
}

void PlayerCell::UnsubscribeInjuryUpdate() {
    Game::ServerEventSystem().Remove(ServerCmd::InjuryUpdateEvent, this, &PlayerCell::OnInjuryUpdate);
    Game::ServerEventSystem().Remove(ServerCmd::HealKickerInjury, this, &PlayerCell::OnHealInjury);
}

void PlayerCell::OnInjuryUpdate(const vamra::InjuryKicker& news) {
    if (_player && news.kicker_id() == _player->PlayerId()) UpdateInjury();
}

void PlayerCell::OnHealInjury(const vamra::HealInjuryResponse& heal) {
    if (_player && heal.kicker_id() == _player->PlayerId()) UpdateInjury();
}

void PlayerCell::UpdateInjury() {
    SetupInjuries();  // Also the countdown, which may have run out before this news came.
    if (!_player->IsInjured() && Data().HintAnimator) Data().HintAnimator->SetTrigger(INJURY_END);
    SetupButton();
}

void PlayerCell::SetButtonToFullSize() {
    ShowMark(Data().ButtonTimerBg, false);
    Data().Button->SetButtonEnabled(true);
}

void PlayerCell::SetButtonBesideTimer() {
    ShowMark(Data().ButtonTimerBg, true);
    Data().Button->SetButtonEnabled(true);
}

Weak<Window> PlayerProfileWindowBuilder::Open(PlayerCellType type, const PlayerPtr& player, bool forceFinishMc) {
    using enum PlayerCellType;
    if (type == Undefined || type == Opponent) return nullptr;
    const char* window = type == BuyPlayer    ? "BuyPlayerProfileWindow"
                         : type == SellPlayer ? "SellPlayerProfileWindow"
                                              : "TeamPlayerProfileWindow";
    return Game::WindowsManager().OpenWindowAs(window, PrefabNames::PlayerProfileWindow, player, forceFinishMc);
}

void PlayerCellShort::Describe(Description& d) { d.FIELDS(_lvl, _lastName, _shirt, _head, _bg); }

void PlayerCellShort::Setup(const client::Player& player, const vamra::Tshirt& shirt, const PlayerList& list) {
    _lvl->SetPlayer(player);
    _lvl->SetBest11Mark(ContainInBest11(player.PlayerId(), list));
    _lastName->SetText(Literal(player.LastName()));
    _shirt->UpdateShirt(shirt);
    _head->Setup(player.Kicker());
    _bg->SetSprite(RarityBackground(player.RarityId(), RarityGround::Avatar));
}

}  // namespace client
