#include "ui/cards/PlayerUtils.h"

#include "app/Game.h"
#include "app/text/Localization.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/ResourceTexts.h"
#include "model/Tutorial.h"
#include "model/base/BuildingsManager.h"
#include "model/competitions/DivisionManagers.h"
#include "model/shop/ShopManager.h"
#include "model/squad/PlayerTeam.h"
#include "tables/Parameters.h"
#include "ui/SharedFlows.h"
#include "ui/hints/Tooltips.h"
#include "ui/sound/SoundManager.h"
#include "ui/text/TovikUIText.h"
#include "ui/windows/WindowsManager.h"

namespace client {

namespace {
void OfferExchange(vamra::ResourceType type, int64_t needed, std::function<void()> retry) {
    Game::WindowsManager().OpenWindow(PrefabNames::ExchangeCurrency, type,
                                      needed - Game::State().GetResourceCount(type), std::move(retry));
}

Weak<PopupInfoWindow> ShowRefusal(const std::string& text, const std::string& header) {
    const auto popup = WindowsManager::OpenPopup(text);
    if (popup) popup->SetHeader(header);
    return popup;
}

bool IsInLineupOf(DivisionManager& competition, const Player& player) {
    const FormationPtr lineup = competition.Lineup();
    return competition.IsPlaying() && lineup && lineup->ContainsPlayer(player);
}

// False when he plays in none.
bool ExplainDivisionLineups(const Player& player) {
    const bool inChampionship = IsInLineupOf(Game::State().ChampionshipManager(), player);
    const bool inChampionsLeague = IsInLineupOf(Game::State().ChampionsLeagueManager(), player);
    if (!inChampionship && !inChampionsLeague) return false;
    const char* text = !inChampionship     ? "cl_sell_player_descr"
                       : inChampionsLeague ? "cl_and_champ_sell_player_descr"
                                           : "champ_sell_player_descr";
    const auto popup = WindowsManager::OpenPopup<PopupDialogWindow>(text, [inChampionship] {
        inChampionship ? Game::State().ChampionshipManager().OpenPreSeasonBuilder()
                       : Game::State().ChampionsLeagueManager().OpenPreSeasonBuilder();
    });
    if (!popup) return true;
    popup->UiText().Format(Literal(player.FullName()));
    popup->SetHeader("champ_sell_player_title");
    popup->RightButtonText().SetAlias("change_lineup");
    popup->LeftButtonText().SetAlias("cancel");
    return true;
}

// The wait may end by itself while he is asked.
void FinishForBoosters(const PlayerPtr& player, int64_t cost, bool (Player::*isWaiting)() const,
                       bool (PlayerTeam::*boost)(const Player&), std::function<void(bool)> callback) {
    TryToSpendBoostersWithConfirmation(cost, Confirmation::Ask, [=](bool confirmed) {
        callback(confirmed && (*player.*isWaiting)() && (Game::State().Team().*boost)(*player));
    });
}

void AskForHospital(const Building& hospital) {
    const auto popup =
        ShowBuildingSkipPopup({"no_hospital", "need_hospital_description", "later", "go_over", "building_lvl"});
    if (!popup) return;
    dynamic_cast<ISkipPopup&>(*popup).TimerLbl().Format(Localization::Get(hospital.Name()).String, 1);
    popup->OnRightClick.Do(popup.Get(), [](PopupInfoWindow&) { PlayerUtils::GoToBuilding(Building::MED_CENTRE_ID); });
}
}  // namespace

bool PlayerUtils::TryBuyPlayer(const std::shared_ptr<TransferSlot>& player) {
    const ShopProblems problems = Game::State().CheckBuyPlayer(*player);
    if (problems == ShopProblems::None) return Game::State().Transfer().BuyPlayer(*player);
    if (HasFlag(problems, ShopProblems::NotEnoughSpaceForPlayer))
        ShowPlayersLimitTooltip();
    else if (HasFlag(problems, ShopProblems::NotEnoughResourcesBoosters))
        Game::WindowsManager().OpenWindow(PrefabNames::NotEnoughBoosters);
    else
        OfferExchange(vamra::MONEY, player->Price, [player] {
            // The market may have been renewed meanwhile.
            if (std::ranges::count(Game::State().Transfer().Players(), player)) TryBuyPlayer(player);
        });
    return false;
}

bool PlayerUtils::TrySellPlayer(const PlayerPtr& player) {
    if (ExplainDivisionLineups(*player)) return false;
    const PlayerTeam& team = Game::State().Team();
    if (player->IsGoalkeeper() && team.GKCount() < 2) {
        if (const auto popup = ShowRefusal("gk_count_low", "cant_sell")) popup->RightButtonText().SetAlias("ok_button");
        return false;
    }
    if (team.PlayersCount() <= Game::Parameters().GlobalParams.MinCountKickers) {
        WindowsManager::OpenPopup("players_count_low", {}, {.openSound = ResourceNames::Click2Sound});
        return false;
    }
    ShowSellDialog(player);
    return true;
}

void PlayerUtils::ShowSellDialog(const PlayerPtr& player) {
    Game::WindowsManager().OpenWindow(PrefabNames::SellPlayerPopup, player);
}

PlayerUtils::Proceeds PlayerUtils::SellPrice(const Player& player) {
    const tables::PlayersProgress& progress = Game::Parameters().PlayersProgress;
    const tables::Contracts* contracts = progress.GetPlayerRarityForTransferById(player.RarityId());
    if (contracts && contracts->Amount > 0) return {contracts->RarityToResRarity, contracts->Amount};
    return {vamra::PRO_POINTS, progress.SellPrice.ProPoints.GetPrice(player.Kicker())};
}

bool PlayerUtils::TryTrainPlayer(const PlayerPtr& player) {
    const ShopProblems problems = Game::State().CheckTrainPlayer(*player);
    if (problems == ShopProblems::None) return Game::State().Team().TrainPlayer(*player);
    ShowTrainProblemDialog(player, problems);
    return false;
}

void PlayerUtils::ShowTrainProblemDialog(const PlayerPtr& player, ShopProblems problems) {
    if (HasFlag(problems, ShopProblems::MaxLevelAlreadyReached))
        ShowRefusal("popup_max_player_lvl", "max_lvl_player_title");
    else
        OfferExchange(vamra::XP, player->GetTrainCost() + Game::State().Team().TrainingFeesDue(),
                      [player] { TryTrainPlayer(player); });
}

bool PlayerUtils::TryStartMasterClassPlayer(const PlayerPtr& player, vamra::MasterClassType mcType) {
    const tables::MasterClassParameters& classes = Game::Parameters().MasterClassParameters;
    const ShopProblems problems = Game::State().CheckMasterClassPlayer(*player, mcType);
    if (problems == ShopProblems::None) return Game::State().Team().StartMasterClassPlayer(*player, mcType);
    if (HasFlag(problems, ShopProblems::NotEnoughContracts))
        ShowContractsTooltip(classes.GetRarityParams(player->RarityId())->NewRarity);
    else
        OfferExchange(vamra::PRO_POINTS, classes.GetTrainPrice(mcType, player->Kicker()),
                      [player, mcType] { TryStartMasterClassPlayer(player, mcType); });
    return false;
}

void PlayerUtils::ShowSkipPrice(TovikUIText& label, const char* key, vamra::ResourceType type, int64_t price) {
    label.SetAlias(IsTutorialComplete() ? key : "free");
    if (IsTutorialComplete()) label.Format(GetResourceIconNormal(type), ToStringNumber(price));
}

void PlayerUtils::ShowContractsTooltip(int rarity) {
    ShowTooltip(rarity == Game::Parameters().PlayersProgress.Limits.BestRarity ? "hint_contracts_2" : "hint_contracts");
}

void PlayerUtils::TryFinishTraining(const PlayerPtr& player, std::function<void(bool)> callback) {
    FinishForBoosters(player, player->FinishTrainingCost(), &Player::IsOnTraining, &PlayerTeam::BoostTrainPlayer,
                      std::move(callback));
}

void PlayerUtils::TryFinishMasterClass(const PlayerPtr& player, std::function<void(bool)> callback) {
    FinishForBoosters(player, player->FinishMasterClassTrainCost(), &Player::IsOnMasterClass,
                      &PlayerTeam::BoostMasterClassPlayer, std::move(callback));
}

bool PlayerUtils::TryHealPlayer(const PlayerPtr& player, bool showHealWindow) {
    const auto heal = [player] { return Game::State().Team().HealPlayer(*player); };
    if (!player->IsMedkitsHealAvailable()) {
        if (Game::State().GetResourceCount(vamra::BOOSTERS) < player->BoostersForHeal()) {
            Game::WindowsManager().OpenWindow(PrefabNames::NotEnoughBoosters);
            return false;
        }
        if (showHealWindow) {
            const Building* hospital = Game::State().BuildingsManager().GetBuildingByID(Building::MED_CENTRE_ID);
            hospital && hospital->Level() < 1 ? AskForHospital(*hospital)
                                              : OfferExchange(vamra::MEDKIT, player->MedkitsForHeal(), heal);
            return false;
        }
    }
    return heal();
}

void PlayerUtils::ShowInjuryPopup(const PlayerPtr& player) {
    Game::WindowsManager().OpenWindow(PrefabNames::SkipPopup, player);
}

void PlayerUtils::ShowArrival(int playerId) {
    const PlayerPtr player = Game::State().Team().GetPlayer(playerId);
    if (!player) return;
    PlaySound(ResourceNames::RewardSound);
    ShowTooltip("player_joined", {Literal(player->FullName())});
}

void PlayerUtils::GoToBuilding(int id) {
    WindowsManager& windows = Game::WindowsManager();
    windows.CloseWindows(true);
    if (windows.BaseCamera) windows.BaseCamera->FocusBuilding(id);
}

bool PlayerUtils::TryGetContractedPlayer(vamra::ResourceType contractType) {
    const ShopProblems problems = Game::State().CheckRequestContractedPlayer(contractType);
    if (HasFlag(problems, ShopProblems::NotEnoughContracts)) WindowsManager::OpenPopup("not_enough_contracts");
    if (HasFlag(problems, ShopProblems::NotEnoughSpaceForPlayer)) ShowPlayersLimitTooltip();
    return problems == ShopProblems::None && Game::State().ShopManager().RequestContractedPlayer(contractType);
}

bool PlayerUtils::CompleteTrainingCheck(const Player& player) {
    const auto refuses = [&player](DivisionManager& competition, const char* text, const char* header) {
        if (!competition.Division().IsMatchFinishState()) return false;  // Until then he can still start it.
        if (const auto popup = ShowRefusal(text, header)) popup->UiText().Format(Literal(player.FullName()));
        return true;
    };
    return !refuses(Game::State().ChampionshipManager(), "champ_train_player_descr", "champ_train_player_title") &&
           !refuses(Game::State().ChampionsLeagueManager(), "cl_train_player_descr", "cl_train_player_title");
}

}  // namespace client
