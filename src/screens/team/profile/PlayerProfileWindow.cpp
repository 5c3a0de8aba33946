#include "screens/team/profile/PlayerProfileWindow.h"

#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/squad/PlayerTeam.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"
#include "platform/ui/Toggle.h"
#include "screens/team/classes/MasterClassUI.h"
#include "screens/team/profile/InjuryInfo.h"
#include "screens/team/profile/PlayerProfileTrainingPanel.h"
#include "screens/team/profile/PlayerProfileTransferBottom.h"
#include "ui/cards/PlayerHead.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/cards/ShirtItem.h"
#include "ui/figures/PlayerRenderer.h"
#include "ui/sound/SoundPlayers.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/Controls.h"
#include "ui/widgets/FlagItem.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
class SellPlayerProfileWindow : public PlayerProfileWindow {
    PlayerCellType ProfileType() const override { return PlayerCellType::SellPlayer; }
};

class BuyPlayerProfileWindow : public PlayerProfileWindow {
    PlayerCellType ProfileType() const override { return PlayerCellType::BuyPlayer; }
    void SetPlayersList() override { _playersList = Game::State().Transfer().ToPlayerList(); }

    // The ids of offers are not the squad's: no news of the squad is about him.
    void SubscribeEvents() override {
        Game::ServerEventSystem().Add(ServerCmd::PurchaseTransfer, this, &BuyPlayerProfileWindow::OnPurchaseKicker);
        Game::ServerEventSystem().Add(ServerCmd::TransferChangeEvent, this, &BuyPlayerProfileWindow::OnTransferChange);
    }

    void Init(const PlayerPtr& player) override {
        PlayerProfileWindow::Init(player);
        Data().TransferPanel->Init(std::dynamic_pointer_cast<TransferSlot>(player));
    }

    void OnPurchaseKicker(const vamra::PurchaseKicker& purchase) {
        PlayerUtils::ShowArrival(purchase.kicker().id());
        if (Shows(purchase.id())) Close(true);
    }

    void OnTransferChange() { Close(true); }
};

const Components<PlayerProfileWindowData, SellPlayerProfileWindow, BuyPlayerProfileWindow> registeredBuyProfile;
}  // namespace

void PlayerProfileWindowData::Describe(Description& d) {
    d.FIELDS(InjuryInfo, FlagItem, NameText, PageText, Stage, PlayerHead, PlayerShirt, AvatarBg, PlayerHolder,
             ShirtNumber, PlayerNumber, PlayerNumberInput, PrevButton, NextButton, SetNumberButton, Tabs,
             TrainingButton, MasterClassButton, TrainingPanel, MasterClassPanel, TransferPanel, SellButton);
}

PlayerRenderer& PlayerProfileWindowData::Renderer() {
    if (!_renderer) _renderer = &PlayerRenderer::CreateIn(*PlayerHolder);
    return *_renderer;
}

void PlayerProfileWindow::Open(const WindowArgs& args) {
    Window::Open(args);
    Init(args);
}

void PlayerProfileWindow::ReOpen(const WindowArgs& args) {
    Window::ReOpen(args);
    Init(args);
}

void PlayerProfileWindow::Init(const WindowArgs& args) {
    PlayerProfileWindowData& data = Data();
    if (auto* sound = Get<DialogSoundPlayer>()) sound->SetWindow(this);
    SubscribeEvents();
    SetPlayersList();
    const PlayerPtr& wanted = args.Get<PlayerPtr>(0);
    const auto found = std::ranges::find(_playersList, wanted->PlayerId(), &Player::PlayerId);
    _playerIndex = found == _playersList.end() ? 0 : static_cast<int>(found - _playersList.begin());
    if (found == _playersList.end()) _playersList = {wanted};
    SetupVisualComponents();
    InitByPlayerIndex();
    if (const auto* kit = args.Find<vamra::Tshirt>(1)) data.Renderer().UpdateTshirt(*kit);
    data.PrevButton->OnClick.Add(this, &PlayerProfileWindow::OnPrevClick);
    data.NextButton->OnClick.Add(this, &PlayerProfileWindow::OnNextClick);
    data.SellButton->OnClick.Add(this, &PlayerProfileWindow::OnSellClick);
}

void PlayerProfileWindow::Close(bool removeFromStack) {
    if (!IsActive()) return;
    DisablePanels();
    UnsubscribeEvents();
    for (Button* button : std::initializer_list<Button*>{&*Data().PrevButton, &*Data().NextButton, &*Data().SellButton})
        button->OnClick.RemoveAll(this);
    Window::Close(removeFromStack);
}

void PlayerProfileWindow::Update() {
    if (!IsActive() || Game::WindowsManager().WindowWithKeys() != this || Data().PlayerNumberInput->IsFocused()) return;
    const Input& input = GetWorld().Shared<Input>();
    if (input.WentDown(Key::LEFT)) Turn(-1);
    if (input.WentDown(Key::RIGHT)) Turn(1);
}

void PlayerProfileWindow::SetPlayersList() { _playersList = Game::State().Team().SortedByPosition(); }

void PlayerProfileWindow::SetupVisualComponents() {
    const PlayerProfileWindowData& data = Data();
    const bool isOffer = ProfileType() == PlayerCellType::BuyPlayer, isTeam = ProfileType() == PlayerCellType::Team;
    data.PrevButton->GetObject().SetActive(_playersList.size() > 1);
    data.NextButton->GetObject().SetActive(_playersList.size() > 1);
    data.PlayerNumber->SetActive(!isOffer);
    data.PlayerNumberInput->SetInteractable(isTeam);
    data.SetNumberButton->GetObject().SetActive(isTeam);
    data.SellButton->GetObject().SetActive(!isOffer);
    data.TransferPanel->GetObject().SetActive(isOffer);
    data.Tabs->SetActive(isTeam);
    data.TrainingPanel->GetObject().SetActive(true);
    data.MasterClassPanel->GetObject().SetActive(false);
}

void PlayerProfileWindow::SubscribeEvents() {
    ServerEventSystem& server = Game::ServerEventSystem();
    server.Add(ServerCmd::KickerLvlChangeEvent, this, &PlayerProfileWindow::OnKickerLevelChange);
    server.Add(ServerCmd::McComplete, this, &PlayerProfileWindow::OnMcComplete);
    server.Add(ServerCmd::UpdateKicker, this, &PlayerProfileWindow::OnUpdateKicker);
    server.Add(ServerCmd::SellKicker, this, &PlayerProfileWindow::OnSellKicker);
    server.Add(ServerCmd::KickersAged, this, &PlayerProfileWindow::OnKickersAged);
}

void PlayerProfileWindow::UnsubscribeEvents() { Game::ServerEventSystem().Remove(this); }

void PlayerProfileWindow::DisablePanels() {
    Data().TrainingPanel->DisablePanel();
    Data().InjuryInfo->DisablePanel();
    Data().MasterClassPanel->DisablePanel();
}

void PlayerProfileWindow::Turn(int pages) {
    const int count = static_cast<int>(_playersList.size());
    _playerIndex = (_playerIndex + pages + count) % count;
    InitByPlayerIndex();
}

void PlayerProfileWindow::InitByPlayerIndex() {
    DisablePanels();
    Init(_playersList.at(static_cast<size_t>(_playerIndex)));
    Data().PageText->Format(_playerIndex + 1, _playersList.size());
}

void PlayerProfileWindow::Init(const PlayerPtr& player) {
    PlayerProfileWindowData& data = Data();
    _player = player;
    data.FlagItem->SetFlagID(player->CountryId());
    data.NameText->SetText(Literal(player->FullName()));
    data.InjuryInfo->Init(player);
    data.TrainingPanel->Init(ProfileType(), player);
    ShowLooks();
    ShowNumber();
    UpdateSellPrice();
}

void PlayerProfileWindow::ShowLooks() {
    PlayerProfileWindowData& data = Data();
    const vamra::Tshirt& kit = Game::State().Team().GetTshirt(_player.get());
    data.Stage->SetSprite(Sprite::Find(Format("profile/stage{0}", _player->RarityId())));
    data.AvatarBg->SetSprite(RarityBackground(_player->RarityId(), RarityGround::Avatar));
    data.PlayerHead->Setup(_player->Kicker());
    data.PlayerShirt->UpdateShirt(kit);
    data.Renderer().UpdateTshirt(kit);
    data.Renderer().UpdateAppearance(_player->Kicker());
}

void PlayerProfileWindow::ShowNumber() {
    Data().PlayerNumberInput->SetText(ToText(_player->Number()));
    Data().ShirtNumber->SetText(_player->Number() > 0 ? ToText(_player->Number()) : "");
}

void PlayerProfileWindow::UpdateSellPrice() {
    const auto [type, amount] = PlayerUtils::SellPrice(*_player);
    Data().SellButton->Label()->Format(GetResourceIconBig(type), ToStringNumber(amount));
}

void PlayerProfileWindow::OnSellClick() { PlayerUtils::TrySellPlayer(PlayerPtr(_player)); }

void PlayerProfileWindow::OnKickerLevelChange(const vamra::TrainingCompleteResult& result) {
    if (Shows(result.kicker().id())) return KickerLevelChangeAction();
    Data().TrainingPanel->UpdateLevelInfo();  // He may have lost his place among the best eleven, or won it.
}

void PlayerProfileWindow::OnMcComplete(const vamra::Kicker& kicker) {
    if (Shows(kicker.id())) McCompleteAction();
}

void PlayerProfileWindow::OnUpdateKicker(const vamra::Kicker& kicker) {
    if (Shows(kicker.id())) UpdateKickerAction();
}

void PlayerProfileWindow::OnSellKicker(const vamra::SellKickerResponse& sale) {
    if (Shows(sale.kicker_id())) Close(true);
}

void PlayerProfileWindow::OnKickersAged() {
    Data().TrainingPanel->OnAged();
    UpdateSellPrice();
}

void PlayerProfileWindow::KickerLevelChangeAction() {
    Data().TrainingPanel->OnEndTraining();
    UpdateSellPrice();
}

void PlayerProfileWindow::McCompleteAction() {
    Data().TrainingPanel->OnMcComplete();
    ShowLooks();
    UpdateSellPrice();
}

void PlayerProfileWindow::UpdateKickerAction() {
    Data().TrainingPanel->UpdateSkills();
    UpdateSellPrice();
}

}  // namespace client
