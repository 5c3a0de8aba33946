#pragma once

#include "tables/Buildings.h"
#include "tables/Championship.h"
#include "tables/Countries.h"
#include "tables/DailyLogin.h"
#include "tables/GlobalParams.h"
#include "tables/Kits.h"
#include "tables/Leagues.h"
#include "tables/ManagerProgress.h"
#include "tables/MasterClass.h"
#include "tables/Notifications.h"
#include "tables/Packs.h"
#include "tables/PlayersGeneration.h"
#include "tables/PlayersProgress.h"
#include "tables/Promo.h"
#include "tables/PvPTournaments.h"
#include "tables/QualityParams.h"
#include "tables/Quests.h"
#include "tables/ResourcePrices.h"
#include "tables/ServerRules.h"
#include "tables/Tactics.h"
#include "tables/TutorData.h"
#include "tables/WorldTour.h"

#include <filesystem>
#include <functional>

namespace tables {

// Gives the text of a table's file by its key, the file's name without ".json"; empty when there is none.
using TableSource = std::function<std::string(const std::string& key)>;

// The files of a folder; those of an A/B group's folder in it go first. A group that is no plain name is ignored.
TableSource TablesIn(std::filesystem::path folder, std::string group = {});

// All tables of the game's balance and content. Read once, never changed: client and game server look up the same rows.
// The rows describe their fields to `auto&`: as templates they cost seconds only where they are read.
// A file that is missing or faulty leaves its table empty, a row that refers to nothing leads to nothing; either is a
// logged error that names file and key.
struct Parameters {
    explicit Parameters(const TableSource& source);
    Parameters(const Parameters&) = delete;  // The tables point into each other.
    Parameters& operator=(const Parameters&) = delete;

    tables::BuildingsParameters BuildingsParameters;
    tables::ComplexesUpgradesParameters ComplexesUpgradesParameters;
    tables::MasterClassParameters MasterClassParameters;
    tables::PlayersProgress PlayersProgress;
    tables::ManagerProgress ManagerProgress;
    tables::QuestsParams QuestsParams;
    tables::VipRankParams VipRankParams;
    tables::GlobalParams GlobalParams;
    tables::ResourcePrice ResourcePrices;
    tables::ManagerRankParams ManagerRankParams;
    tables::LeaguesParameters LeaguesParameters;
    tables::CountriesParams CountriesParams;
    tables::PacksParameters PacksParameters;
    tables::ResourcePacksParameters ResourcePacksParameters;
    tables::AutoSchemeParams AutoSchemeParams;
    tables::PlayersGenerationParameters PlayersGenerationParams;
    tables::MedKitParams MedKitParams;
    tables::TutorData TutorData;
    tables::AdsParams AdsParams;
    tables::PvPTournamentParameters PvPTournamentParameters;
    tables::PromoParameters PromoParams;
    tables::WorldTourParameters WorldTourParameters;
    tables::TournamentsEventsParams TouramentEventsParam;
    tables::OldPlayersGiftParams OldPlayersGiftParams;
    tables::ChampionshipParameters ChampionshipParameters;
    tables::ChampionsLeagueParameters ChampionsLeagueParameters;
    tables::PlayerKitsParams PlayerKitsParams;
    tables::MarathonParams MarathonParams;
    tables::DailyLoginParams DailyLoginParams;
    tables::SubscriptionParams SubscriptionParams;
    tables::NotificationsParams NotificationsParams;
    tables::SeasonsParams SeasonsParams;
    tables::QualityParams QualityParams;
    tables::PowerForTactics PowerForTactics;

    // Beyond what the client needs: names for those whom the game server makes up, and the rules it plays by.
    tables::NamesParams NamesParams;
    tables::ServerRules ServerRules;

    std::vector<std::string> problems;  // What was logged while reading.
};

}  // namespace tables
