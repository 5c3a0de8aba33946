#include "app/connection/ServerCmdHolder.h"

#include <algorithm>
#include <cctype>
#include <vector>

namespace client {

namespace {

constexpr int CHANGES_CLUB = 1, QUEUES = 2, KEEPS_ORDER = 4, EXPIRES = 8;

struct Records {
    ServerCmd command;
    std::string_view request, answer;
    int traits = 0;
};

// Commands that this client neither sends nor reads are left out. An answer that nobody reads has a record all the same
// where it moves resources: the game's state takes them from it.
constexpr Records RECORDS[] = {
    {ServerCmd::AcceptTermsOfUse, "google.protobuf.BoolValue", ""},
    {ServerCmd::AppsFlyerAds, "google.protobuf.StringValue", ""},
    {ServerCmd::AssignUserRole, "vamra.AssignRoleRequest", ""},
    {ServerCmd::BoostBuilding, "google.protobuf.Int32Value", "vamra.ResourceUpdateList", CHANGES_CLUB},
    {ServerCmd::BoostComplex, "vamra.ComplexUpgradeRequest", "vamra.ResourceUpdateList", CHANGES_CLUB},
    {ServerCmd::BoostTraining, "google.protobuf.Int32Value", "vamra.ResourceUpdateList", CHANGES_CLUB},
    {ServerCmd::BuildBuilding, "google.protobuf.Int64Value", "vamra.UpgradeBuildingResponse", CHANGES_CLUB},
    {ServerCmd::BuildComplex, "vamra.ComplexUpgradeRequest", "vamra.ComplexUpgradeResponse", CHANGES_CLUB},
    {ServerCmd::BuyResourcePack, "google.protobuf.Int32Value", "vamra.ResourceUpdateList", CHANGES_CLUB},
    {ServerCmd::ChampionsLeagueGet, "google.protobuf.Empty", "vamra.ChampionsLeague"},
    {ServerCmd::ChampionsLeagueGetOpponent, "google.protobuf.Empty", "vamra.ChampionshipOpponentInfo"},
    {ServerCmd::ChampionsLeagueRegister, "vamra.ChampionsLeagueRegister", "vamra.ChampionsLeagueInfo", CHANGES_CLUB},
    {ServerCmd::ChampionsLeagueReward, "google.protobuf.Empty", "vamra.ChampionsLeagueReward", CHANGES_CLUB},
    {ServerCmd::ChampionsLeagueUpdateFormation, "vamra.Formation", "", QUEUES | KEEPS_ORDER},
    {ServerCmd::ChampionsLeagueWatch, "google.protobuf.Int64Value", "google.protobuf.BoolValue"},
    {ServerCmd::ChampionshipGet, "google.protobuf.Empty", "vamra.Championship"},
    {ServerCmd::ChampionshipGetOpponent, "google.protobuf.Empty", "vamra.ChampionshipOpponentInfo"},
    {ServerCmd::ChampionshipRegister, "vamra.ChampionshipRegister", "vamra.Championship", CHANGES_CLUB},
    {ServerCmd::ChampionshipReward, "google.protobuf.Empty", "vamra.ChampionshipReward", CHANGES_CLUB},
    {ServerCmd::ChampionshipUpdateFormation, "vamra.Formation", "", QUEUES | KEEPS_ORDER},
    {ServerCmd::ChampionshipWatch, "google.protobuf.Int64Value", "google.protobuf.BoolValue"},
    {ServerCmd::ChangeKickerNumber, "vamra.ChangeKickerNumber", "vamra.ChangeKickerNumberResponse",
     QUEUES | KEEPS_ORDER},
    {ServerCmd::CollectManagerPack, "google.protobuf.Empty", "vamra.ResourceUpdateList", CHANGES_CLUB | EXPIRES},
    {ServerCmd::CollectSeasonReward, "google.protobuf.Empty", "vamra.PvpSeasonReward", CHANGES_CLUB},
    {ServerCmd::ConfirmDelivery, "google.protobuf.Int64Value", ""},
    {ServerCmd::CreateProfile, "vamra.AccountRequest", "vamra.Profile"},
    {ServerCmd::Debug, "vamra.DebugResources", "vamra.DebugResourcesResponse"},
    {ServerCmd::DebugAgeKickers, "google.protobuf.Empty", ""},
    {ServerCmd::DebugDailyWins, "vamra.DebugDailyWinsRequest", ""},
    {ServerCmd::DebugKickers, "vamra.DebugKickers", "vamra.UpdatedKickers"},
    {ServerCmd::DebugMarathons, "vamra.DebugMarathons", "vamra.MarathonsInfo"},
    {ServerCmd::DebugPvp, "vamra.DebugPvpRequest", ""},
    {ServerCmd::EndViewPvpTime, "vamra.PvPTimeView", ""},
    {ServerCmd::ExchangeBoosters, "vamra.ExchangeBoosters", "vamra.ResourceUpdateList", CHANGES_CLUB},
    {ServerCmd::FacebookLogin, "google.protobuf.Empty", ""},
    {ServerCmd::FillTutorialBuildingResources, "google.protobuf.Empty", ""},
    {ServerCmd::FinishPvpMatch, "google.protobuf.Int64Value", "vamra.MatchFinish"},
    {ServerCmd::GenerateTeam, "vamra.GenerateTeamRequest", "vamra.InitialTeam", CHANGES_CLUB},
    {ServerCmd::GetContractedKicker, "google.protobuf.EnumValue", "vamra.ContractedKicker", CHANGES_CLUB},
    {ServerCmd::GetFreeShopPack, "google.protobuf.Int32Value", "vamra.ShopPack", CHANGES_CLUB},
    {ServerCmd::GetManagerProfile, "google.protobuf.Int64Value", "vamra.ManagerProfileInfo", QUEUES},
    {ServerCmd::GetProfile, "google.protobuf.Empty", "vamra.Profile"},
    {ServerCmd::GetTypeBuildingResources, "google.protobuf.EnumValue", "vamra.ResourceUpdate", QUEUES},
    {ServerCmd::HealKickerInjury, "google.protobuf.Int32Value", "vamra.HealInjuryResponse", CHANGES_CLUB},
    {ServerCmd::LinkAccount, "vamra.AccountRequest", "vamra.Profile"},
    {ServerCmd::LogCityHelper, "google.protobuf.Empty", "", QUEUES},
    {ServerCmd::LogTutorial, "google.protobuf.StringValue", "", QUEUES},
    {ServerCmd::MarathonReward, "google.protobuf.Int32Value", "vamra.ScoreStepRewards", CHANGES_CLUB | EXPIRES},
    {ServerCmd::McBoost, "google.protobuf.Int32Value", "vamra.ResourceUpdateList", CHANGES_CLUB},
    {ServerCmd::McComplete, "vamra.MasterClassComplete", "vamra.Kicker", CHANGES_CLUB},
    {ServerCmd::McResult, "google.protobuf.Int32Value", "vamra.MasterClassResult", CHANGES_CLUB},
    {ServerCmd::McStart, "vamra.MasterClassStartRequest", "vamra.MasterClassStartResponse", CHANGES_CLUB},
    {ServerCmd::Ping, "common.Timestamp", "common.PingResponse"},
    {ServerCmd::PlayerLeaderboard, "google.protobuf.Empty", "vamra.PlayerLeaderboards"},
    {ServerCmd::PurchaseNickname, "vamra.UpdateCommonInfo", "vamra.ResourceUpdateList", CHANGES_CLUB},
    {ServerCmd::PurchaseShopPack, "google.protobuf.Int32Value", "vamra.ShopPack", CHANGES_CLUB | EXPIRES},
    {ServerCmd::PurchaseTransfer, "google.protobuf.Int32Value", "vamra.PurchaseKicker", CHANGES_CLUB | EXPIRES},
    {ServerCmd::PvpLeagueFindBot, "google.protobuf.Empty", "vamra.PvpBotsResponse"},
    {ServerCmd::PvpLeagueLeaveBotMatch, "google.protobuf.Empty", ""},
    {ServerCmd::PvpLeagueStartTutorialMatch, "google.protobuf.Empty", "vamra.PvPTimeOrder"},
    {ServerCmd::PvpMessage, "vamra.PvpMessage", "", QUEUES},
    {ServerCmd::PvpTournamentFillBots, "google.protobuf.Empty", ""},
    {ServerCmd::PvpTournamentSchedule, "google.protobuf.Empty", "vamra.PvPTournament"},
    {ServerCmd::PvpTournamentsDebugTierUpdate, "vamra.TournamentTierDebugUpdate", "vamra.PvPTournaments"},
    {ServerCmd::PvpTournamentsJoin, "vamra.PvpTournamentJoinRequest", "vamra.TournamentJoinResponse", CHANGES_CLUB},
    {ServerCmd::ReadNotification, "google.protobuf.Int64Value", "", QUEUES},
    {ServerCmd::ReadyToViewPvpTime, "vamra.PvPTimeView", ""},
    {ServerCmd::ReferralActivate, "google.protobuf.StringValue", "vamra.ResourceUpdate", CHANGES_CLUB},
    {ServerCmd::ReferralCollectReward, "google.protobuf.Empty", "vamra.ScoreStepRewards", CHANGES_CLUB},
    {ServerCmd::RestorePvpMatch, "google.protobuf.Int64Value", "vamra.MatchRestore", EXPIRES},
    {ServerCmd::RewardDailyLogin, "vamra.DailyRewardRequest", "vamra.DailyRewardResponse", CHANGES_CLUB},
    {ServerCmd::RewardQuest, "google.protobuf.Int32Value", "vamra.QuestUpdateReward", CHANGES_CLUB | EXPIRES},
    {ServerCmd::SPackBoost, "google.protobuf.Int32Value", "vamra.SponsorPackCollectResult", CHANGES_CLUB},
    {ServerCmd::SPackCollect, "google.protobuf.Int32Value", "vamra.SponsorPackCollectResult", CHANGES_CLUB},
    {ServerCmd::SPackOpen, "google.protobuf.Int32Value", "vamra.SponsorPacksUpdate", CHANGES_CLUB},
    {ServerCmd::SellKicker, "vamra.SellKickerRequest", "vamra.SellKickerResponse", CHANGES_CLUB},
    {ServerCmd::SendPvpFormation, "vamra.PvPTimeInfo", ""},
    {ServerCmd::SkipTutorial, "google.protobuf.BoolValue", ""},
    {ServerCmd::StartMatch, "vamra.StartMatchRequest", "vamra.PvPTimeOrder", CHANGES_CLUB},
    {ServerCmd::StartPvpTime, "vamra.PvPTimeInfo", ""},
    {ServerCmd::TakeAncientGift, "google.protobuf.Empty", "vamra.AncientGift", CHANGES_CLUB | EXPIRES},
    {ServerCmd::Training, "google.protobuf.Int32Value", "vamra.TrainKickerResult", CHANGES_CLUB | QUEUES},
    {ServerCmd::UpdateCommonInfo, "vamra.UpdateCommonInfo", "", QUEUES},
    {ServerCmd::UpdateKicker, "vamra.UpdateKickerSkill", "vamra.Kicker", QUEUES | KEEPS_ORDER},
    {ServerCmd::UpdateSubscriptions, "google.protobuf.Empty", "vamra.SubscriptionsCollection"},
    {ServerCmd::UpdateTeamFormation, "vamra.UpdateFormationRequest", "", QUEUES | KEEPS_ORDER},
    {ServerCmd::UpdateTutorialProgress, "google.protobuf.StringValue", "", QUEUES},
    {ServerCmd::WorldTournamentJoin, "google.protobuf.BoolValue", "vamra.WorldTournament", CHANGES_CLUB},
    {ServerCmd::WorldTournamentSchedule, "google.protobuf.Empty", "vamra.WorldTournament"},

    // What the server sends unasked.
    {ServerCmd::AncientMemberUpdateEvent, "", "vamra.AncientMember"},
    {ServerCmd::BuildingLevelChangeEvent, "", "vamra.BuildingLevelChange"},
    {ServerCmd::ChampionsLeagueUpdatedEvent, "", "vamra.ChampionsLeague"},
    {ServerCmd::ChampionshipUpdatedEvent, "", "vamra.Championship"},
    {ServerCmd::ComplexLevelChangeEvent, "", "vamra.ComplexUpgradeLevelChange"},
    {ServerCmd::FeedNotification, "", "vamra.FeedNotification"},
    {ServerCmd::IncomeEvent, "", "vamra.Income"},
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
    {ServerCmd::WorldTourChangeEvent, "google.protobuf.Empty", "vamra.WorldTournament"},  // The console asks for it.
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
        row.ChangesClub = records->traits & CHANGES_CLUB;
        row.Queues = records->traits & QUEUES;
        row.KeepsOrder = records->traits & KEEPS_ORDER;
        row.Expires = records->traits & EXPIRES;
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
