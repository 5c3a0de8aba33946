#pragma once

#include "ui/cards/PlayerCell.h"
#include "ui/windows/Window.h"

namespace platform {
class InputField;
class Toggle;
}  // namespace platform

namespace client {

class InjuryInfo;
class MasterClassUI;
class PlayerProfileTrainingPanel;
class PlayerProfileTransferBottom;
class PlayerRenderer;
class TovikUIButton;

// The widgets that the three profiles share.
class PlayerProfileWindowData : public Component {
public:
    void Describe(Description& d) override;
    PlayerRenderer& Renderer();

    Weak<client::InjuryInfo> InjuryInfo;
    Weak<client::FlagItem> FlagItem;
    Weak<TovikUIText> NameText, PageText, ShirtNumber;
    Weak<Image> Stage;
    Weak<client::PlayerHead> PlayerHead;
    Weak<BaseShirtItem> PlayerShirt;
    Weak<Image> AvatarBg;
    Weak<Object> PlayerHolder, PlayerNumber, Tabs;
    Weak<InputField> PlayerNumberInput;
    Weak<TovikUIButton> PrevButton, NextButton, SetNumberButton;
    Weak<Toggle> TrainingButton, MasterClassButton;
    Weak<PlayerProfileTrainingPanel> TrainingPanel;
    Weak<MasterClassUI> MasterClassPanel;
    Weak<PlayerProfileTransferBottom> TransferPanel;
    Weak<WindowButton> SellButton;

private:
    Weak<PlayerRenderer> _renderer;
};

// One footballer in full, with arrows to the others of his list. Its three variants lie on one template: see
// PlayerProfileWindowBuilder. Arguments: the PlayerPtr, and perhaps a vamra::Tshirt for him to wear.
class PlayerProfileWindow : public Window {
public:
    using Window::Open;
    void Open(const WindowArgs& args) override;
    void ReOpen(const WindowArgs& args) override;
    void Close(bool removeFromStack) override;
    void Update() override;
    std::optional<WindowArgs> GetOpenParams() override { return WindowArgs::Of(_player); }

protected:
    virtual PlayerCellType ProfileType() const = 0;
    virtual void SetPlayersList();
    virtual void SetupVisualComponents();
    virtual void SubscribeEvents();
    virtual void UnsubscribeEvents();
    virtual void Init(const PlayerPtr& player);

    // What the server says about the one who is shown.
    virtual void KickerLevelChangeAction();
    virtual void McCompleteAction();
    virtual void UpdateKickerAction();
    bool Shows(int id) const { return _player && _player->PlayerId() == id; }

    PlayerProfileWindowData& Data() const { return *Weak(Get<PlayerProfileWindowData>()); }
    void UpdateSellPrice();
    void ShowNumber();

    PlayerList _playersList;
    PlayerPtr _player;

private:
    void Init(const WindowArgs& args);
    void InitByPlayerIndex();
    void DisablePanels();
    void ShowLooks();
    void Turn(int pages);
    void OnPrevClick() { Turn(-1); }
    void OnNextClick() { Turn(1); }
    void OnSellClick();
    void OnKickerLevelChange(const vamra::TrainingCompleteResult& result);
    void OnMcComplete(const vamra::Kicker& kicker);
    void OnUpdateKicker(const vamra::Kicker& kicker);
    void OnSellKicker(const vamra::SellKickerResponse& sale);
    void OnKickersAged();

    int _playerIndex = 0;
};

}  // namespace client
