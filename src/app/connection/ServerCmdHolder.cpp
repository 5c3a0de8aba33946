#include "app/connection/ServerCmdHolder.h"

#include <algorithm>
#include <cctype>
#include <vector>

namespace client {

namespace {

struct Records {
    ServerCmd command;
    std::string_view request, answer;
};

// Commands that this client neither sends nor reads are left out. An answer that nobody reads has a record all the same
// where it moves resources: the game's state takes them from it.
constexpr Records RECORDS[] = {
    {ServerCmd::AcceptTermsOfUse, "google.protobuf.BoolValue", ""},
    {ServerCmd::AppsFlyerAds, "google.protobuf.StringValue", ""},
    {ServerCmd::AssignUserRole, "vamra.AssignRoleRequest", ""},
    {ServerCmd::BoostBuilding, "google.protobuf.Int32Value", "vamra.ResourceUpdateList"},
    {ServerCmd::BoostComplex, "vamra.ComplexUpgradeRequest", "vamra.ResourceUpdateList"},
    {ServerCmd::BoostTraining, "google.protobuf.Int32Value", "vamra.ResourceUpdateList"},
    {ServerCmd::BuildBuilding, "google.protobuf.Int64Value", "vamra.UpgradeBuildingResponse"},
    {ServerCmd::BuildComplex, "vamra.ComplexUpgradeRequest", "vamra.ComplexUpgradeResponse"},
    {ServerCmd::BuyResourcePack, "google.protobuf.Int32Value", "vamra.ResourceUpdateList"},
    {ServerCmd::ChampionsLeagueGet, "google.protobuf.Empty", "vamra.ChampionsLeague"},
    {ServerCmd::ChampionsLeagueGetOpponent, "google.protobuf.Empty", "vamra.ChampionshipOpponentInfo"},
    {ServerCmd::ChampionsLeagueRegister, "vamra.ChampionsLeagueRegister", "vamra.ChampionsLeagueInfo"},
    {ServerCmd::ChampionsLeagueReward, "google.protobuf.Empty", "vamra.ChampionsLeagueReward"},
    {ServerCmd::ChampionsLeagueUpdateFormation, "vamra.Formation", ""},
    {ServerCmd::ChampionsLeagueWatch, "google.protobuf.Int64Value", "google.protobuf.BoolValue"},
    {ServerCmd::ChampionshipGet, "google.protobuf.Empty", "vamra.Championship"},
    {ServerCmd::ChampionshipGetOpponent, "google.protobuf.Empty", "vamra.ChampionshipOpponentInfo"},
    {ServerCmd::ChampionshipRegister, "vamra.ChampionshipRegister", "vamra.Championship"},
    {ServerCmd::ChampionshipReward, "google.protobuf.Empty", "vamra.ChampionshipReward"},
    {ServerCmd::ChampionshipUpdateFormation, "vamra.Formation", ""},
    {ServerCmd::ChampionshipWatch, "google.protobuf.Int64Value", "google.protobuf.BoolValue"},
    {ServerCmd::ChangeKickerNumber, "vamra.ChangeKickerNumber", "vamra.ChangeKickerNumberResponse"},
    {ServerCmd::CollectManagerPack, "google.protobuf.Empty", "vamra.ResourceUpdateList"},
    {ServerCmd::CollectSeasonReward, "google.protobuf.Empty", "vamra.PvpSeasonReward"},
    {ServerCmd::ConfirmDelivery, "google.protobuf.Int64Value", ""},
    {ServerCmd::CreateProfile, "vamra.AccountRequest", "vamra.Profile"},
    {ServerCmd::Debug, "vamra.DebugResources", "vamra.DebugResourcesResponse"},
    {ServerCmd::DebugAgeKickers, "google.protobuf.Empty", ""},
    {ServerCmd::DebugDailyWins, "vamra.DebugDailyWinsRequest", ""},
    {ServerCmd::DebugKickers, "vamra.DebugKickers", "vamra.UpdatedKickers"},
    {ServerCmd::DebugMarathons, "vamra.DebugMarathons", "vamra.MarathonsInfo"},
    {ServerCmd::DebugPvp, "vamra.DebugPvpRequest", ""},
    {ServerCmd::EndViewPvpTime, "vamra.PvPTimeView", ""},
    {ServerCmd::ExchangeBoosters, "vamra.ExchangeBoosters", "vamra.ResourceUpdateList"},
    {ServerCmd::FacebookLogin, "google.protobuf.Empty", ""},
    {ServerCmd::FillTutorialBuildingResources, "google.protobuf.Empty", ""},
    {ServerCmd::FinishPvpMatch, "google.protobuf.Int64Value", "vamra.MatchFinish"},
    {ServerCmd::GenerateTeam, "vamra.GenerateTeamRequest", "vamra.InitialTeam"},
    {ServerCmd::GetContractedKicker, "google.protobuf.EnumValue", "vamra.ContractedKicker"},
    {ServerCmd::GetFreeShopPack, "google.protobuf.Int32Value", "vamra.ShopPack"},
    {ServerCmd::GetManagerProfile, "google.protobuf.Int64Value", "vamra.ManagerProfileInfo"},
    {ServerCmd::GetProfile, "google.protobuf.Empty", "vamra.Profile"},
    {ServerCmd::GetTypeBuildingResources, "google.protobuf.EnumValue", "vamra.ResourceUpdate"},
    {ServerCmd::HealKickerInjury, "google.protobuf.Int32Value", "vamra.HealInjuryResponse"},
    {ServerCmd::LinkAccount, "vamra.AccountRequest", "vamra.Profile"},
    {ServerCmd::LogCityHelper, "google.protobuf.Empty", ""},
    {ServerCmd::LogTutorial, "google.protobuf.StringValue", ""},
    {ServerCmd::MarathonReward, "google.protobuf.Int32Value", "vamra.ScoreStepRewards"},
    {ServerCmd::McBoost, "google.protobuf.Int32Value", "vamra.ResourceUpdateList"},
    {ServerCmd::McComplete, "vamra.MasterClassComplete", "vamra.Kicker"},
    {ServerCmd::McResult, "google.protobuf.Int32Value", "vamra.MasterClassResult"},
    {ServerCmd::McStart, "vamra.MasterClassStartRequest", "vamra.MasterClassStartResponse"},
    {ServerCmd::Ping, "common.Timestamp", "common.PingResponse"},
    {ServerCmd::PlayerLeaderboard, "google.protobuf.Empty", "vamra.PlayerLeaderboards"},
    {ServerCmd::PurchaseNickname, "vamra.UpdateCommonInfo", "vamra.ResourceUpdateList"},
    {ServerCmd::PurchaseShopPack, "google.protobuf.Int32Value", "vamra.ShopPack"},
    {ServerCmd::PurchaseTransfer, "google.protobuf.Int32Value", "vamra.PurchaseKicker"},
    {ServerCmd::PvpLeagueFindBot, "google.protobuf.Empty", "vamra.PvpBotsResponse"},
    {ServerCmd::PvpLeagueLeaveBotMatch, "google.protobuf.Empty", ""},
    {ServerCmd::PvpLeagueStartTutorialMatch, "google.protobuf.Empty", "vamra.PvPTimeOrder"},
    {ServerCmd::PvpMessage, "vamra.PvpMessage", ""},
    {ServerCmd::PvpTournamentFillBots, "google.protobuf.Empty", ""},
    {ServerCmd::PvpTournamentSchedule, "google.protobuf.Empty", "vamra.PvPTournament"},
    {ServerCmd::PvpTournamentsDebugTierUpdate, "vamra.TournamentTierDebugUpdate", "vamra.PvPTournaments"},
    {ServerCmd::PvpTournamentsJoin, "vamra.PvpTournamentJoinRequest", "vamra.TournamentJoinResponse"},
    {ServerCmd::ReadNotification, "google.protobuf.Int64Value", ""},
    {ServerCmd::ReadyToViewPvpTime, "vamra.PvPTimeView", ""},
    {ServerCmd::ReferralActivate, "google.protobuf.StringValue", "vamra.ResourceUpdate"},
    {ServerCmd::ReferralCollectReward, "google.protobuf.Empty", "vamra.ScoreStepRewards"},
    {ServerCmd::RestorePvpMatch, "google.protobuf.Int64Value", "vamra.MatchRestore"},
    {ServerCmd::RewardDailyLogin, "vamra.DailyRewardRequest", "vamra.DailyRewardResponse"},
    {ServerCmd::RewardQuest, "google.protobuf.Int32Value", "vamra.QuestUpdateReward"},
    {ServerCmd::SPackBoost, "google.protobuf.Int32Value", "vamra.SponsorPackCollectResult"},
    {ServerCmd::SPackCollect, "google.protobuf.Int32Value", "vamra.SponsorPackCollectResult"},
    {ServerCmd::SPackOpen, "google.protobuf.Int32Value", "vamra.SponsorPacksUpdate"},
    {ServerCmd::SellKicker, "vamra.SellKickerRequest", "vamra.SellKickerResponse"},
    {ServerCmd::SendPvpFormation, "vamra.PvPTimeInfo", ""},
    {ServerCmd::SkipTutorial, "google.protobuf.BoolValue", ""},
    {ServerCmd::StartMatch, "vamra.StartMatchRequest", "vamra.PvPTimeOrder"},
    {ServerCmd::StartPvpTime, "vamra.PvPTimeInfo", ""},
    {ServerCmd::TakeAncientGift, "google.protobuf.Empty", "vamra.AncientGift"},
    {ServerCmd::Training, "google.protobuf.Int32Value", "vamra.TrainKickerResult"},
    {ServerCmd::UpdateCommonInfo, "vamra.UpdateCommonInfo", ""},
    {ServerCmd::UpdateKicker, "vamra.UpdateKickerSkill", "vamra.Kicker"},
    {ServerCmd::UpdateSubscriptions, "google.protobuf.Empty", "vamra.SubscriptionsCollection"},
    {ServerCmd::UpdateTeamFormation, "vamra.UpdateFormationRequest", ""},
    {ServerCmd::UpdateTutorialProgress, "google.protobuf.StringValue", ""},
    {ServerCmd::WorldTournamentJoin, "google.protobuf.BoolValue", "vamra.WorldTournament"},
    {ServerCmd::WorldTournamentSchedule, "google.protobuf.Empty", "vamra.WorldTournament"},

    // What the server sends unasked.
    {ServerCmd::AncientMemberUpdateEvent, "", "vamra.AncientMember"},
    {ServerCmd::BuildingLevelChangeEvent, "", "vamra.BuildingLevelChange"},
    {ServerCmd::ChampionsLeagueUpdatedEvent, "", "vamra.ChampionsLeague"},
    {ServerCmd::ChampionshipUpdatedEvent, "", "vamra.Championship"},
    {ServerCmd::ComplexLevelChangeEvent, "", "vamra.ComplexUpgradeLevelChange"},
    {ServerCmd::FeedNotification, "", "vamra.FeedNotification"},
    {ServerCmd::InjuryUpdateEvent, "", "vamra.InjuryKicker"},
    {ServerCmd::JoinZoneEvent, "", "vamra.SocialAccounts"},
    {ServerCmd::Kick, "", "common.KickEvent"},
    {ServerCmd::KickerLvlChangeEvent, "", "vamra.TrainingCompleteResult"},
    {ServerCmd::KickersAged, "", "vamra.UpdatedKickers"},
    {ServerCmd::MarathonsProgressUpdateEvent, "", "vamra.MarathonUpdatesList"},
    {ServerCmd::McFinishedEvent, "", "vamra.MasterClassTimeEndResult"},
    {ServerCmd::MedkitRefillEvent, "", "vamra.MedkitRefill"},
    {ServerCmd::PromoChangeEvent, "", "vamra.PromoNotification"},
    {ServerCmd::PvpLeagueReadyEvent, "", "vamra.PvPTimeInfo"},
    {ServerCmd::PvpMessageEvent, "", "google.protobuf.Int32Value"},
    {ServerCmd::PvpPrepareTeamEvent, "", "common.Timestamp"},
    {ServerCmd::PvpSeasonFinishEvent, "", "vamra.PvpSeason"},
    {ServerCmd::PvpStartViewEvent, "", ""},
    {ServerCmd::PvpTechLossEvent, "", ""},
    {ServerCmd::PvpTechWinEvent, "", "vamra.MatchFinish"},
    {ServerCmd::PvpTechWinWithNoMatchEvent, "", "vamra.MatchFinish"},
    {ServerCmd::PvpTournamentChangeEvent, "", "vamra.PvPTournament"},
    {ServerCmd::PvpTournamentReadyEvent, "", "vamra.PvPTimeInfo"},
    {ServerCmd::PvpTournamentStartEvent, "", "vamra.PvPTournament"},
    {ServerCmd::QuestChangeEvent, "", "vamra.Quests"},
    {ServerCmd::QuestHideEvent, "", "vamra.Int32List"},
    {ServerCmd::ReceivePvpFormationEvent, "", "vamra.PvPTimeInfo"},
    {ServerCmd::ReferralProgressChanged, "", "google.protobuf.Int32Value"},
    {ServerCmd::TransferChangeEvent, "", "vamra.Transfer"},
    {ServerCmd::UpdateCardsEvent, "", "vamra.CardsUpdated"},
    {ServerCmd::UpdateResourceEvent, "", "vamra.ResourceUpdateList"},
    {ServerCmd::WorldTourChangeEvent, "", "vamra.WorldTournament"},
};

std::string WireName(std::string_view name) {
    std::string words;
    for (const char letter : name) {
        if (std::isupper(letter) && !words.empty()) words += '_';
        words += static_cast<char>(std::tolower(letter));
    }
    return words;
}

std::vector<CMDHolder> AllRows() {
    std::vector<CMDHolder> rows;
    for (const auto& [name, command] : Names(ServerCmd())) {
        CMDHolder& row = rows.emplace_back(CMDHolder{command, WireName(name), {}, {}});
        const auto records = std::ranges::find(RECORDS, command, &Records::command);
        if (records == std::end(RECORDS)) continue;
        row.RequestDataType = records->request;
        row.ResponseDataType = records->answer;
    }
    return rows;
}

template <class Value, class Field>
const CMDHolder* Find(const Value& value, Field field) {
    const auto rows = ServerCmdHolder::Commands();
    const auto row = std::ranges::find(rows, value, field);
    return row == rows.end() ? nullptr : &*row;
}

}  // namespace

std::span<const CMDHolder> ServerCmdHolder::Commands() {
    static const std::vector<CMDHolder> rows = AllRows();
    return rows;
}

const CMDHolder* ServerCmdHolder::GetCmdData(ServerCmd command) { return Find(command, &CMDHolder::CmdEnum); }
const CMDHolder* ServerCmdHolder::GetCmdData(std::string_view wireName) { return Find(wireName, &CMDHolder::Cmd); }

}  // namespace client
