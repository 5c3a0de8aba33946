#include "ui/SharedFlows.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "app/assets/Preloader.h"
#include "app/connection/ServerEventSystem.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/TeamBuilderLink.h"
#include "model/Tutorial.h"
#include "model/shop/ShopManager.h"
#include "model/squad/PlayerTeam.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"
#include "tables/Rows.h"
#include "ui/cards/PlayerUtils.h"
#include "ui/hints/Tooltips.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
template <class Place>
void ShowShop(Place place, void (IShopWindow::*select)(Place)) {
    if (const auto shop = Game::WindowsManager().GetActiveWindow<IShopWindow>(PrefabNames::Shop))
        (shop.Get()->*select)(place);
    else
        Game::WindowsManager().OpenWindow(PrefabNames::Shop, place);
}

// Waits for a manager's profile. The answer to an earlier press may still come, after a match has ended that wait.
class ProfileRequest : public Target {
public:
    void Send(int64_t id, bool inMatch) {
        ServerEventSystem& server = Game::ServerEventSystem();
        if (!server.Request(ServerCmd::GetManagerProfile, protocol::Int64(std::abs(id)))) return;
        _id = std::abs(id);
        _inMatch = inMatch;
        if (Game::Preloader) Game::Preloader->Show(Preloader::PreloaderType::Blur);
        server.Remove(this);
        server.Add(ServerCmd::GetManagerProfile, this, &ProfileRequest::OnProfile);
        server.Add(ServerCmd::StartPvpTime, this, &ProfileRequest::End);
    }

private:
    void End() {
        if (Game::Preloader) Game::Preloader->Hide();
        Game::ServerEventSystem().Remove(this);
    }
    void OnProfile(const std::shared_ptr<vamra::ManagerProfileInfo>& profile) {
        End();
        if (std::abs(profile->profile_id()) == _id)
            Game::WindowsManager().OpenWindow(PrefabNames::ManagerInfo, profile, _inMatch);
    }

    int64_t _id = 0;
    bool _inMatch = false;
};
}  // namespace

bool CheckBuyShopPack(const tables::ShopPack& pack) {
    if (!IsTutorialComplete()) return true;
    const ShopProblems problems = Game::State().CheckBuyShopPack(pack);
    if (HasFlag(problems, ShopProblems::NotEnoughResourcesBoosters))
        Game::WindowsManager().OpenWindow(PrefabNames::NotEnoughBoosters);
    if (HasFlag(problems, ShopProblems::NotEnoughSpaceForPlayer)) ShowPlayersLimitTooltip();
    return problems == ShopProblems::None;
}

bool TryBuyShopPack(const tables::ShopPack& pack) {
    return CheckBuyShopPack(pack) && Game::State().ShopManager().PurchaseShopPack(pack.Id);
}

bool IsTeamFull() {
    return Game::State().Team().PlayersCount() >=
           Game::Parameters().PlayersGenerationParams.Options.PlayersTransferLimit;
}

void ShowPlayersLimitTooltip() {
    const int limit = Game::Parameters().PlayersGenerationParams.Options.PlayersTransferLimit;
    ShowTooltip("limit_text", {Game::State().Team().PlayersCount(), limit});
}

void TryToSpendBoostersWithConfirmation(int64_t boosters, Confirmation confirmation,
                                        std::function<void(bool)> callback) {
    if (Game::ClubInfo().boosters() < boosters) {
        Game::WindowsManager().OpenWindow(PrefabNames::NotEnoughBoosters);
        return callback(false);
    }
    if (confirmation == Confirmation::Skip || !IsTutorialComplete()) return callback(true);
    const auto answer = [waiting = std::make_shared<std::function<void(bool)>>(callback)](bool spends) {
        if (const auto once = std::exchange(*waiting, nullptr)) once(spends);
    };
    const auto popup =
        WindowsManager::OpenPopup<PopupDialogWindow>("spend_boosters_confirm", [answer] { answer(true); });
    if (!popup) return callback(false);
    popup->UiText().Format(GetResourceIconBig(vamra::BOOSTERS), boosters);
    popup->RightButtonText().SetAlias("finish_now");
    popup->OnLeftClick.Do(popup.Get(), [answer](PopupDialogWindow&) { answer(false); });
    popup->OnClose.Do(popup.Get(), [answer](Window&, bool) { answer(false); });  // Another popup took its place.
}

void ShowShopWindow(ShopTabType tab) { ShowShop(tab, &IShopWindow::SelectTab); }
void ShowShopWindow(vamra::ResourceType type) { ShowShop(type, &IShopWindow::SelectResourceGroup); }

Weak<PopupInfoWindow> ShowCLUnavailableWindow(std::function<void()> onClose) {
    const tables::Parameters& all = Game::Parameters();
    const auto* top = tables::FindRow(all.ChampionshipParameters.Divisions, &tables::DivisionsParams::DivisionNum, 1);
    const auto* entry =
        tables::FindRow(all.ChampionsLeagueParameters.Divisions, &tables::CLDivisionParams::StartDivision, 1);
    const auto popup = WindowsManager::OpenPopup("champions_league_unavailable");
    if (!popup) return popup;
    popup->UiText().Format(top ? top->PlayersWinCount : 0, entry ? entry->DivisionNumberString() : "");
    if (onClose) popup->OnClose.Do(popup.Get(), [onClose](Window&, bool) { onClose(); });
    return popup;
}

void ShowManagerProfile(bool inMatch) { ShowManagerProfile(Game::State().Team().ProfileID, inMatch); }

void ShowManagerProfile(int64_t id, bool inMatch) {
    static ProfileRequest request;
    request.Send(id, inMatch);
}

void ShowCanBeOnFieldProblem(CanBeOnFieldProblem problem, const PlayerPtr& player) {
    using enum CanBeOnFieldProblem;
    if (problem == Injury && IsTeamBuilderOpen(BuilderType::Team)) return PlayerUtils::ShowInjuryPopup(player);
    if (problem == Injury) WindowsManager::OpenPopup("footballer_injured");
    if (problem == Disqualification) WindowsManager::OpenPopup("footballer_disqualified");
    if (problem == RedCard) WindowsManager::OpenPopup("footballer_red_card");
    if (problem == Substitution) WindowsManager::OpenPopup("footballer_substitution_was_in_substitutions");
}

Weak<PopupDialogWindow> ShowBuildingSkipPopup(const SkipPopupTexts& texts) {
    const auto popup = Game::WindowsManager().OpenWindow<PopupDialogWindow>(PrefabNames::SkipPopup);
    if (!popup) return popup;
    popup->SetHeaderImg(Game::AssetsManager().GetSprite(ResourceNames::QuestImages, "build.png"));
    popup->PopupHeader->SetAlias(texts.header);
    popup->UiText().SetAlias(texts.text);
    popup->LeftButtonText().SetAlias(texts.leftButton);
    popup->RightButtonText().SetAlias(texts.rightButton);
    dynamic_cast<ISkipPopup&>(*popup).TimerLbl().SetAlias(texts.timer);
    return popup;
}

}  // namespace client
