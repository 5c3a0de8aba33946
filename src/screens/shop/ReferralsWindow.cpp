#include "app/Game.h"
#include "app/InternalSettings.h"
#include "app/ReinitHandler.h"
#include "app/assets/AssetsManager.h"
#include "app/connection/ServerEventSystem.h"
#include "app/text/Localization.h"
#include "model/GameState.h"
#include "model/Settings.h"
#include "model/shop/ReferralsManager.h"
#include "platform/system/Desktop.h"
#include "platform/ui/InputField.h"
#include "platform/ui/Slider.h"
#include "tables/Parameters.h"
#include "ui/hints/Tooltips.h"
#include "ui/rewards/RewardLight.h"
#include "ui/rewards/RewardQueue.h"
#include "ui/rewards/ScoreStageItem.h"
#include "ui/text/TovikUIText.h"
#include "ui/widgets/TovikUIButton.h"
#include "ui/widgets/TweenAnimators.h"
#include "ui/windows/WindowsManager.h"
#include "ui/windows/WindowsQueue.h"

namespace client {
namespace {

// The player's code for friends with the ladder of rewards, and while he is new the field for a friend's code.
class ReferralsWindow : public Window {
public:
    void Describe(Description& d) override {
        Window::Describe(d);
        d.FIELDS(_leftPanel, _invitedRewardValue, _infoText, _codeText, _score, _codeInput, _sharing, _rewardedObj,
                 _rewardsContent, _progress, _claimButton, _sendButtonAnimator, &ReferralsWindow::OnClaimClick,
                 &ReferralsWindow::OnSendCodeClick, &ReferralsWindow::OnInviteClick, &ReferralsWindow::CopyToClipboard);
    }

    void OnActivateWindow() override {
        if (!Game::Inited()) return;
        constexpr auto DEFAULT = ServerEventPriority::Default;
        ServerEventSystem& server = Game::ServerEventSystem();
        server.Add(ServerCmd::ReferralProgressChanged, this, &ReferralsWindow::UpdateRewards);
        server.Add(ServerCmd::ReferralCollectReward, this, &ReferralsWindow::OnCollectReward);
        server.Add(ServerCmd::ReferralActivate, this, &ReferralsWindow::OnSendReferralCode, DEFAULT,
                   &ReferralsWindow::OnSendReferralCodeError);

        const auto& rules = Game::Parameters().GlobalParams.Referral;
        _leftPanel->SetActive(Game::ClubInfo().manager_level() < rules.Level && !Referrals().CodeUsed());
        _invitedRewardValue->SetText(ToText(rules.FriendReward));
        _sendButtonAnimator->Play(true);
        _codeText->SetText(Literal(Referrals().ReferralCode()));
        UpdateRewards();
        Game::Settings().SetShownReferrals(true);
    }

    void Close(bool removeFromStack) override {
        Game::ServerEventSystem().Remove(this);
        Window::Close(removeFromStack);
    }

private:
    static ReferralsManager& Referrals() { return Game::State().ReferralsManager(); }

    void UpdateRewards() {
        const auto& ladder = Game::Parameters().GlobalParams.Referral.Rewards;
        const bool done = !Referrals().NextReward();
        const auto end = static_cast<float>(ladder.empty() ? 1 : ladder.back().Step);
        _infoText->SetAlias(done ? "referrals_congrat_descr" : "invite_friend_desc");
        _score->Format(Referrals().ReferralCount());
        _score->SetColor(NamedColor(done ? "accent" : "text"));
        _sharing->SetActive(!done);
        _rewardedObj->SetActive(done);
        _claimButton->GetObject().SetActive(!done);
        _claimButton->SetButtonEnabled(Referrals().HasReward());
        _progress->SetValue(static_cast<float>(Referrals().ReferralCount()) / end);
        for (size_t i = 0; i < ladder.size(); ++i) {
            if (i == _stageItems.size())
                _stageItems.emplace_back(
                    Game::AssetsManager().AddObject<ScoreStageItem>(PrefabNames::ScoreStageItem, *_rewardsContent));
            const vec2 place(static_cast<float>(ladder[i].Step) / end, .5f);
            _stageItems[i]->Transform().SetAnchors(place, place);
            _stageItems[i]->Init(ladder[i]);
        }
    }

    void OnClaimClick() { Referrals().CollectReward(); }

    void OnCollectReward(const vamra::ScoreStepRewards& rewards) {
        UpdateRewards();
        ShowRewardsCollectionQueue(rewards);
    }

    void OnSendCodeClick() { Referrals().SendCode(_codeInput->GetText()); }

    void OnSendReferralCode(const vamra::ResourceUpdate& reward) {
        _leftPanel->SetActive(false);
        Game::WindowsQueue().AddWindow(PrefabNames::ResourcePackRewardWindow, true, reward);
    }

    void OnSendReferralCodeError(const SFSProtocolResponse& response) {
        if (response.Code == vamra::REFERRER_NOT_FOUND)
            WindowsManager::OpenPopup("referral_code_error");
        else
            Game::Reinit->ShowError("something_goes_wrong");
    }

    // A desktop has no sheet for sharing: the invitation goes to the clipboard.
    void OnInviteClick() {
        const std::string text = Localization::Format("share_invite_code_text", Referrals().ReferralCode(),
                                                      Game::InternalSettings().Paths.LinkToStore);
        SetClipboardText(Localization::Get("share_invite_code_title").String + " " + std::string(Trim(text)));
        ShowTooltip("invite_copied");
    }

    void CopyToClipboard() {
        SetClipboardText(Referrals().ReferralCode());
        ShowTooltip("clipboard_info");
    }

    Weak<Object> _leftPanel, _sharing, _rewardedObj, _rewardsContent;
    Weak<TovikUIText> _invitedRewardValue, _infoText, _codeText, _score;
    Weak<InputField> _codeInput;
    Weak<ButtonGlowAnimator> _sendButtonAnimator;
    Weak<Slider> _progress;
    Weak<TovikUIButton> _claimButton;
    std::vector<Weak<ScoreStageItem>> _stageItems;
};
const Registered<ReferralsWindow> registeredReferrals("ReferralsWindow");

}  // namespace
}  // namespace client
