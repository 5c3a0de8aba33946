/*
 * Loads the tables from a source of texts and makes them ready for lookups. The constructor reads
 * them in four groups, turns league-dependent rewards into amounts, joins tables that need each
 * other and finally checks references. Errors from reading and checking gather in `problems` and
 * are logged together at the end, so one faulty table does not stop the rest.
 */
#include "tables/Parameters.h"

#include "base/Files.h"
#include "base/Log.h"
#include "tables/References.h"
#include "tables/reading/TableLoader.h"

namespace tables {

bool TableLoader::Read(void* table, const ValueType& type, const std::string& key) const {
    const std::string text = source(key);
    try {
        // Thrown only to be caught below, so a missing table is recorded the same way as a faulty
        // one.
        if (text.empty()) throw std::runtime_error(key + ".json: no such table");
        ReadJson(table, type, text, key + ".json");
        return true;
    } catch (const std::exception& error) {
        problems.push_back(error.what());
        return false;
    }
}

TableSource TablesIn(std::filesystem::path folder, std::string group) {
    // The group becomes part of a path, so a name that is not plain is dropped and only the common
    // folder is used.
    if (!IsPlainFileName(group)) group.clear();
    // Captures copies, since the returned source outlives this call. For group B and key Packs it
    // tries B/Packs.json, then Packs.json. A group file that exists but is empty still wins over
    // the common one.
    return [=](const std::string& key) {
        if (!group.empty())
            if (auto text = ReadFileIfThere(folder / group / (key + ".json"))) return *text;
        return ReadFileIfThere(folder / (key + ".json")).value_or("");
    };
}

Parameters::Parameters(const TableSource& source) {
    const TableLoader load{source, problems};
    ReadClubTables(*this, load);
    ReadSquadTables(*this, load);
    ReadCompetitionTables(*this, load);
    ReadEconomyTables(*this, load);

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
    // The order matters: a table is joined before it is handed to another one. PlayersProgress
    // comes before master classes and packs, and packs come before promos.
    PlayersProgress.Join(generation);
    MasterClassParameters.Join(PlayersProgress, generation);
    PacksParameters.Join(PlayersGenerationParams, PlayersProgress);
    SeasonsParams.Prize.Join(PlayersGenerationParams);
    PromoParams.Join(PacksParameters);
    // Comes after the loop that fills the stage templates, so it starts from amounts and not from
    // wins.
    PvPTournamentParameters.UpdateStagesFromTemplates();

    for (auto& problem : CheckReferences(*this)) problems.push_back(std::move(problem));
    for (const auto& problem : problems) Log(LogLevel::Error, problem);
}

}  // namespace tables
