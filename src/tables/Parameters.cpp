#include "tables/Parameters.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "tables/References.h"

namespace tables {

namespace {
template <class T>
void Load(T& table, const std::string& key, const TableSource& source, std::vector<std::string>& problems) {
    const std::string text = source(key);
    if (text.empty()) {
        problems.push_back(key + ".json: no such table");
        return;
    }
    try {
        ReadJson(table, text, key + ".json");
    } catch (const std::exception& error) {
        table = {};
        problems.push_back(error.what());
    }
}
}  // namespace

TableSource TablesIn(std::filesystem::path folder, std::string group) {
    if (!IsPlainFileName(group)) group.clear();
    return [=](const std::string& key) {
        if (!group.empty())
            if (auto text = ReadFileIfThere(folder / group / (key + ".json"))) return *text;
        return ReadFileIfThere(folder / (key + ".json")).value_or("");
    };
}

Parameters::Parameters(const TableSource& source) {
    const auto load = [&](auto& table, const char* key) { Load(table, key, source, problems); };
    load(BuildingsParameters, "buildings");
    load(ComplexesUpgradesParameters, "complexUpgrades");
    load(MasterClassParameters, "masterClass");
    load(PlayersProgress, "playersProgress");
    load(ManagerProgress, "managerProgress");
    load(QuestsParams, "quests");
    load(VipRankParams, "vipranks");
    load(GlobalParams, "globalParameters");
    load(ResourcePrices, "resourcePrices");
    load(ManagerRankParams, "managerRanks");
    load(LeaguesParameters, "pvp");
    load(CountriesParams, "countries");
    load(PacksParameters, "packs");
    load(ResourcePacksParameters, "resourcePacks");
    load(AutoSchemeParams, "standartSchemes");
    if (std::erase_if(AutoSchemeParams.Schemes, [](const Scheme& scheme) { return scheme.Positions.empty(); }))
        problems.push_back("standartSchemes.json: Schemes: one without positions is left out");
    load(PlayersGenerationParams, "playersGeneration");
    load(MedKitParams, "medkit");
    load(TutorData, "TutorialSteps");
    load(AdsParams, "ads");
    load(PvPTournamentParameters, "pvp_tournaments");
    load(PromoParams, "promo");
    WorldTourTeamsNameParameters teamNames;
    WorldTourTeamsParameters worldTour;
    load(teamNames, "Teams");
    load(worldTour, "WorldTour");
    for (auto& country : worldTour.Countries) LeaguesParameters.Fill(country.Rounds);
    WorldTourParameters = {teamNames, std::move(worldTour)};
    load(TouramentEventsParam, "tournamentsEvents");
    load(OldPlayersGiftParams, "OldPlayersGift");
    load(ChampionshipParameters, "championship");
    load(ChampionsLeagueParameters, "championsLeague");
    load(PlayerKitsParams, "playersKits");
    load(MarathonParams, "marathons");
    load(DailyLoginParams, "dailyLogin");
    load(SubscriptionParams, "subscriptions");
    load(NotificationsParams, "push");
    load(SeasonsParams, "seasons");
    load(QualityParams, "quality_presets");
    load(PowerForTactics, "powerForTactics");
    load(NamesParams, "names");
    load(ServerRules, "server");

    // Rewards that grow with the league are written as wins; from here on they are amounts.
    const auto& leagues = LeaguesParameters;
    for (auto& pack : PacksParameters.ShopPacks) leagues.Fill(pack.Prize.Resources);
    for (auto& pack : PacksParameters.SponsorPacks) leagues.Fill(pack.Prize.Resources);
    for (auto& item : DailyLoginParams.Items)
        for (auto& tier : item.Tiers) leagues.Fill(tier.BaseRewards);
    for (auto& division : ChampionshipParameters.Divisions) leagues.Fill(division.BaseRewards);
    for (auto& marathon : MarathonParams.Marathons)
        for (auto& threshold : marathon.Thresholds) leagues.Fill(threshold.Rewards);
    for (auto& stage : PvPTournamentParameters.Options.StagesTemplates) {
        leagues.Fill(stage.OneTimeReward);
        for (auto& round : stage.Rounds) leagues.Fill(round.Rewards);
    }

    const GenerationOptions& generation = PlayersGenerationParams.Options;
    PlayersProgress.Join(generation);
    MasterClassParameters.Join(PlayersProgress, generation);
    PacksParameters.Join(PlayersGenerationParams, PlayersProgress);
    SeasonsParams.Prize.Join(PlayersGenerationParams);
    PromoParams.Join(PacksParameters);
    PvPTournamentParameters.UpdateStagesFromTemplates();

    for (auto& problem : CheckReferences(*this)) problems.push_back(std::move(problem));
    for (const auto& problem : problems) Log(LogLevel::Error, problem);
}

}  // namespace tables
