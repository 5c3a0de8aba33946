/*
 * Walks the loaded tables and collects a message for each reference or rule that does not hold.
 * CheckReferences builds a Checker over the Parameters and runs its public passes in turn. The
 * passes share the read-only tables, the league numbers gathered in the constructor and the
 * problems vector, to which Need appends. None uses the result of another, so their order decides
 * only the order of the messages. Helpers such as Reward, Prize and LeagueRewards are handed a
 * place string, so that a message can say which table it is about.
 */
#include "tables/References.h"

#include "tables/Parameters.h"
#include "tables/Rows.h"

#include <algorithm>
#include <set>

namespace tables {

namespace {

// At("pvp.json: Leagues", 2) gives "pvp.json: Leagues[2]", with the index counted from 0. Calls
// can be nested to build a path through a list within a list.
std::string At(const std::string& place, size_t index) { return place + "[" + std::to_string(index) + "]"; }

// Keeps a reference to the tables and not a copy, so the Parameters must outlive the Checker.
class Checker {
public:
    // The numbers are taken as the rows have them, without sorting or removing duplicates. A wrong
    // LeagueNumber therefore also shows up in the later checks that ask for a row per league.
    explicit Checker(const Parameters& all) : _all(all) {
        for (const League& league : all.LeaguesParameters.Leagues) _leagues.push_back(league.LeagueNumber);
    }

    // Of two rows with one id only the first is ever found.
    void Ids() {
        Once("buildings.json: Buildings", _all.BuildingsParameters.Buildings, &BuildingParams::Id);
        Once("countries.json: Countries", _all.CountriesParams.Countries, &Country::id);
        Once("marathons.json: Marathons", _all.MarathonParams.Marathons, &MarathonParam::Id);
        Once("packs.json: ShopPacks", _all.PacksParameters.ShopPacks, &tables::ShopPack::Id);
        Once("packs.json: SponsorPacks", _all.PacksParameters.SponsorPacks, &SponsorPack::Id);
        Once("playersGeneration.json: PlayersTemplates", _all.PlayersGenerationParams.PlayersTemplates,
             &PlayersTemplate::Id);
        Once("pvp_tournaments.json: Tournaments", _all.PvPTournamentParameters.Tournaments,
             &PvPTournamentParameter::Id);
        Once("quests.json: Quests", _all.QuestsParams.Quests, &QuestParam::Id);
        Once("tournamentsEvents.json: PvpTournamentsEvents", _all.TouramentEventsParam.PvpTournamentsEvents,
             &TournamentEventParam::EventId);
        const PlayersKits& kits = _all.PlayerKitsParams.PlayersKits;
        // Base and extra kits are joined in a copy because their ids must differ across both
        // lists: an id 5 in each of them is reported, though either list alone would pass.
        std::vector<Kit> all = kits.BaseKits;
        all.insert(all.end(), kits.ExtraKits.begin(), kits.ExtraKits.end());
        Once("playersKits.json", all, &Kit::Id);
    }

    void Leagues() {
        const auto& leagues = _all.LeaguesParameters.Leagues;
        for (size_t i = 0; i < leagues.size(); ++i) {
            const std::string place = At("pvp.json: Leagues", i);
            // The number has to equal the index. With leagues 0, 1, 3 the row at index 2 is
            // reported.
            Need(leagues[i].LeagueNumber == static_cast<int>(i), place + ".LeagueNumber", "leagues go 0, 1, 2, ...");
            // The first row has nothing to be compared with. After it the points must rise
            // strictly, so 100 followed by 100 fails just as 100 followed by 90 does.
            Need(i == 0 || leagues[i - 1].MinPoints < leagues[i].MinPoints, place + ".MinPoints", "must rise");
            Rewards(place + ".Rewards", leagues[i].Rewards);
        }
        Rewards("seasons.json: Prize.Resources", _all.SeasonsParams.Prize.Resources);
        for (const int league : _leagues) {
            // The list must be longer than the league number, as for a list indexed by it: league
            // 4 needs at least five entries.
            Need(league < std::ssize(_all.GlobalParams.NeedTrainingDelta), "globalParameters.json: NeedTrainingDelta",
                 NoLeague(league));
            // League 0 needs no match rules and no sponsor packs from matches; the checks below
            // begin with league 1.
            if (league == 0) continue;
            // Rules that are not found give one message here, and the loop below then ends at once
            // because its condition tests the pointer first. With rules, each sponsor pack's index
            // must have an entry above 0 in the league's SponsorPacks.
            const LeagueMatchRules* rules = _all.ServerRules.Match.GetLeague(league);
            Need(rules, "server.json: Match.Leagues", NoLeague(league));
            // The league's window promises them all.
            for (size_t i = 0; rules && i < _all.PacksParameters.SponsorPacks.size(); ++i)
                Need(Entry(rules->SponsorPacks, static_cast<int>(i)) > 0,
                     "server.json: Match.Leagues, " + std::to_string(league), At("never gives SponsorPacks", i));
        }
        // Each threshold of each marathon must have a reward row for every league, which
        // LeagueRewards checks besides the rewards themselves.
        const auto& marathons = _all.MarathonParams.Marathons;
        for (size_t i = 0; i < marathons.size(); ++i)
            for (size_t k = 0; k < marathons[i].Thresholds.size(); ++k)
                LeagueRewards(At(At("marathons.json: Marathons", i) + ".Thresholds", k) + ".Rewards",
                              marathons[i].Thresholds[k].Rewards);
    }

    void Footballers() {
        const auto& progress = _all.PlayersProgress;
        const auto& generation = _all.PlayersGenerationParams;
        // RarePlayers is the list of rarities to start from: each of its ids needs a selling price
        // and a place in both lists below.
        for (const auto& row : progress.Progress.RarePlayers) {
            const std::string rarity = "no row for rarity " + std::to_string(row.Id);
            Need(progress.GetPlayerRarityForTransferById(row.Id), "playersProgress.json: SellPrice.Contracts", rarity);
            // Here too the id acts as an index, so rarity 4 needs lists of at least five entries.
            for (const auto& [list, name] : {std::pair(&progress.MaxLevelForRarity, "MaxLevelForRarity"),
                                             {&progress.BonusForRarity, "BonusForRarity"}})
                Need(row.Id < static_cast<int>(list->size()), std::string("playersProgress.json: ") + name, rarity);
        }
        // The opposite direction to the loop above: a contract must not name a rarity that does
        // not exist.
        for (const auto& sale : progress.SellPrice.Contracts)
            Rarity("playersProgress.json: SellPrice.Contracts", sale.RarityGet);
        for (const auto& row : _all.MasterClassParameters.Trainings.RarityTraining.Training) {
            Rarity("masterClass.json: Trainings.RarityTraining", row.ContractRarity);
            Rarity("masterClass.json: Trainings.RarityTraining", row.NewRarity);
        }
        // Each level brings points for five skills: a training must never end with points that fit nowhere.
        const auto most = [](const std::vector<int>& values) { return values.empty() ? 0 : std::ranges::max(values); };
        // The highest level adds the best talent row, the best rarity entry and the best manager
        // level entry, an empty list counting as 0. It is an upper bound, whether or not one
        // footballer can have all three at once. With 50 + 10 + 5 = 65 levels and 10 points a
        // level there are 650 points to place, so MaxSkill must be at least 130, since 5 * 130 =
        // 650.
        int highest = 0;
        for (const auto& row : progress.Progress.MaxLevelForTalent) highest = std::max(highest, row.MaxLevel);
        highest += most(progress.MaxLevelForRarity) + most(progress.LevelsForManagerLvl);
        Need(5 * progress.MaxSkill >= highest * _all.ServerRules.Footballers.SkillPoints,
             "playersProgress.json: MaxSkill", "no room for the points of level " + std::to_string(highest));

        // Both ends count: ages 18 to 35 make 35 - 18 + 1 = 18 entries. Longer lists pass.
        const size_t ages = static_cast<size_t>(generation.Options.OldestAge() - generation.Options.YoungestAge() + 1);
        Need(progress.Progress.AgeCoeff.size() >= ages, "playersProgress.json: Progress.AgeCoeff", "an age is missing");
        Need(_all.MasterClassParameters.AgeCoeff.size() >= ages, "masterClass.json: AgeCoeff", "an age is missing");

        // A talent that generation may hand out needs a row with its highest level.
        for (const int talent : generation.Options.LeagueMaxTalents)
            Need(FindRow(progress.Progress.MaxLevelForTalent, &TalentLevelPair::Talent, talent),
                 "playersProgress.json: Progress.MaxLevelForTalent", "no talent " + std::to_string(talent));
        for (const auto& row : generation.PlayersTemplates)
            Rarity("playersGeneration.json: PlayersTemplates", row.Rarity);
        // One weight row can name several templates, and each of them is looked up.
        for (const auto& row : generation.ContractsTemplatesWeights)
            for (const int id : row.TemplateIds()) Template("playersGeneration.json: ContractsTemplatesWeights", id);

        for (const auto& offer : _all.ServerRules.Transfers.Offers)
            Template("server.json: Transfers.Offers", offer.Template);
        const auto& countries = _all.CountriesParams.Countries;
        for (size_t i = 0; i < countries.size(); ++i)
            for (const std::string& id : countries[i].names) {
                // A name list is of use only with both first and last names in it. The pointer is
                // tested first, so a list that is not found is reported and not read.
                const NameList* names = _all.NamesParams.GetList(id);
                Need(names && !names->First.empty() && !names->Last.empty(), At("countries.json: Countries", i) + ".names",
                     "no names \"" + id + "\"");
            }
    }

    void Packs() {
        const auto& packs = _all.PacksParameters;
        for (size_t i = 0; i < packs.ShopPacks.size(); ++i)
            Prize(At("packs.json: ShopPacks", i) + ".Prize", packs.ShopPacks[i].Prize);
        for (size_t i = 0; i < packs.SponsorPacks.size(); ++i) {
            const std::string place = At("packs.json: SponsorPacks", i) + ".Prize";
            Prize(place, packs.SponsorPacks[i].Prize);
            // Prize checks only the rewards that are there. This loop adds that no league is left
            // without any.
            for (const int league : _leagues)
                Need(packs.SponsorPacks[i].Prize.GetRewardsForLeague(league), place + ".Resources", NoLeague(league));
        }
        Prize("packs.json: ManagerPack.Prize", packs.ManagerPack.Prize);
        // Manager levels count from 1 up to and including the number of level rows.
        for (int level = 1; level <= _all.ManagerProgress.ManagerLevelParmCount(); ++level)
            Need(packs.ManagerPack.Prize.GetRewardsForManagerLevel(level), "packs.json: ManagerPack.Prize.Resources",
                 "no manager level " + std::to_string(level));
        // Only quests of the Achievement type are counted. A queue row may ask for as many as
        // there are but not more: with 12 achievements a Count of 12 passes and 13 is reported.
        const auto achievements =
            std::ranges::count(_all.QuestsParams.Quests, QuestPanelType::Achievement, &QuestParam::QuestType);
        for (const auto& row : packs.AchievPackQueue) {
            ShopPack("packs.json: AchievPackQueue", row.Id);
            Need(row.Count <= achievements, "packs.json: AchievPackQueue",
                 "there are only " + std::to_string(achievements) + " achievements");
        }
        // Pack is tested as a link that is already set, not looked up here, so whatever fills it
        // has to run before this check. PackId serves only the message.
        for (const auto& row : _all.PromoParams.Promo.StarterPack.Items) {
            const char* place = "promo.json: Promo.StarterPack.Items";
            Need(row.Pack, place, "no shop pack " + std::to_string(row.PackId));
            // An Event of 0 means that the item belongs to no event, so there is nothing to look
            // up.
            if (row.Event)
                Need(_all.PromoParams.GetEventSettings(row.Event), place, "no event " + std::to_string(row.Event));
        }

        for (const auto& item : _all.DailyLoginParams.Items)
            for (const auto& tier : item.Tiers) {
                BaseRewards("dailyLogin.json: BaseRewards", tier.BaseRewards);
                // The day rows pass through Reward one by one, because a day can give a shop pack
                // whose id stands in Amount.
                for (const auto& day : tier.DaysRewardsCoefs)
                    Reward("dailyLogin.json: DaysRewardsCoefs", day, static_cast<int>(day.Amount));
            }
        Rewards("globalParameters.json: Referral.Rewards", _all.GlobalParams.Referral.Rewards);
    }

    void Competitions() {
        for (const auto& division : _all.ChampionshipParameters.Divisions) {
            BaseRewards("championship.json: BaseRewards", division.BaseRewards);
            // A coefficient is of use only with a base amount of the same type. Each type named in
            // RewardsCoefs is therefore sought in the BaseRewards of every league of the division.
            // With base rows for five leagues, a type absent from two of them gives two messages
            // for each coefficient row that names it.
            for (const auto& place : division.RewardsCoefs)
                for (const auto& row : place.Rewards)
                    for (const auto& base : division.BaseRewards)
                        Need(base.GetResourcesByType(row.ResourceType()), "championship.json: BaseRewards",
                             "no " + row.Type + " in league " + std::to_string(base.League));
        }
        // Rounds are grouped rewards, so this call and the one for countries below take the
        // overload of Rewards that goes one list deeper.
        for (const auto& division : _all.ChampionsLeagueParameters.Divisions)
            Rewards("championsLeague.json: Rounds", division.Rounds);
        for (const auto& country : _all.WorldTourParameters.Countries()) {
            Country("WorldTour.json: Countries", country.CountryID);
            Rewards("WorldTour.json: Rounds", country.Rounds);
        }
        // Stages are checked once as templates, however many tournaments use them. Both the
        // one-time reward and each round need a row for every league.
        for (const auto& stage : _all.PvPTournamentParameters.Options.StagesTemplates) {
            const std::string place = "pvp_tournaments.json: stage " + std::to_string(stage.Id);
            LeagueRewards(place, stage.OneTimeReward);
            for (const auto& round : stage.Rounds)
                LeagueRewards(place + ", round " + std::to_string(round.Round), round.Rewards);
        }
        // Stage and Matching are links like Pack of the starter items: they must be set before
        // this pass, and a tier lacking either one is reported.
        for (const auto& tournament : _all.PvPTournamentParameters.Tournaments)
            for (const auto& tier : tournament.Tiers)
                Need(tier.Stage && tier.Matching, "pvp_tournaments.json: tournament " + std::to_string(tournament.Id),
                     "tier " + std::to_string(tier.Tier) + " has no stage or no difficulty");
        // Tournaments and events are checked both ways: each tournament needs at least one event,
        // and each event must name a tournament that exists.
        const auto& events = _all.TouramentEventsParam.PvpTournamentsEvents;
        for (const auto& tournament : _all.PvPTournamentParameters.Tournaments)
            Need(FindRow(events, &TournamentEventParam::TournamentId, tournament.Id), "tournamentsEvents.json",
                 "no date for tournament " + std::to_string(tournament.Id));
        for (const auto& event : events) {
            const std::string place = "tournamentsEvents.json: event " + std::to_string(event.EventId);
            Need(_all.PvPTournamentParameters.GetTournamentParameters(event.TournamentId), place, "no such tournament");
            // A time of 0 counts as no date. The end must lie after the start, so an event with
            // equal times is reported.
            Need(event.PreviewShowDateTime.ms > 0 && event.StartDateTime.ms > 0 &&
                     event.StopDateTime.ms > event.StartDateTime.ms,
                 place, "Not valid date in " + std::to_string(event.EventId));
        }
    }

    void Base() {
        const auto& buildings = _all.BuildingsParameters;
        // A required pair needs both the building and that level of it. Testing the building first
        // keeps a missing one from being asked for its level.
        const auto needBuildings = [&](const std::string& place, const std::vector<IdLevelPair>& pairs) {
            for (const auto& pair : pairs) {
                const BuildingParams* building = buildings.GetById(pair.Id);
                Need(building && building->GetLevel(pair.Level), place, NoLevel("building", pair));
            }
        };
        for (const auto& building : buildings.Buildings) {
            const std::string place = "buildings.json: building " + std::to_string(building.Id);
            const auto* complex = _all.ComplexesUpgradesParameters.GetByBuildingId(building.Id);
            // Comparing the two truth values catches both mistakes: a building of type Complex
            // without parts, and a building of another type that has them.
            Need((building.Type == BuildingType::Complex) == (complex != nullptr), place, "complexes have parts");
            for (size_t i = 0; i < building.Upgrades.size(); ++i) {
                const auto& level = building.Upgrades[i];
                // A level must equal its index, so levels 0, 1, 3 fail at index 2. MostOf builds
                // on this when it takes the size less one as a building's top level.
                Need(level.Level == static_cast<int>(i), At(place + ", Upgrades", i), "levels go 0, 1, 2, ...");
                needBuildings(At(place + ", Upgrades", i), level.NecessaryBuildings);
                needBuildings(At(place + ", Upgrades", i), level.AllowedUpgrades.NecessaryBuildings);
                for (const auto& pair : level.AllowedUpgrades.Upgrades) {
                    // Parts are sought only in the building's own complex. A building without one
                    // has no parts, so each part upgrade it lists is reported.
                    const auto* part = complex ? complex->GetPart(pair.Id) : nullptr;
                    Need(part && part->GetLevel(pair.Level), At(place + ", Upgrades", i), NoLevel("part", pair));
                }
            }
        }
        // The insert fails for a resource that is already in the set, so the second complex that
        // produces it gets the message, and the first does not.
        std::set<vamra::ResourceType> resources;
        for (const auto& complex : _all.ComplexesUpgradesParameters.ComplexesUpgrades)
            Need(resources.insert(complex.Resource).second, "complexUpgrades.json: ComplexesUpgrades",
                 "two complexes produce " + NameOf(complex.Resource));
    }

    void Others() {
        const auto& quests = _all.QuestsParams;
        for (const auto& row : quests.QuestTutorialOrder)
            for (const int id : row.ID) Quest("quests.json: QuestTutorialOrder", id);
        for (const auto& quest : quests.Quests) {
            // An After of 0 means that no quest has to come first.
            if (quest.After) Quest("quests.json: quest " + std::to_string(quest.Id), quest.After);
            Rewards("quests.json: quest " + std::to_string(quest.Id), quest.Rewards);
            Need(quest.Action != Action::None, "quests.json: quest " + std::to_string(quest.Id), "no Action counts");
            // A count equal to the limit passes, as it can just be reached.
            Need(quest.Count <= MostOf(quest), "quests.json: quest " + std::to_string(quest.Id),
                 "its count cannot be reached");
        }
        const auto& quality = _all.QualityParams;
        // Shared by selectors and devices, as either can name a preset that Quality lacks.
        const auto preset = [&](const std::string& name) {
            Need(quality.GetPreset(name), "quality_presets.json: Quality", "no preset \"" + name + "\"");
        };
        for (const auto& selector : quality.Selectors) preset(selector.PresetName);
        for (const auto& device : quality.Devices) preset(device.second.PresetName);
        // The opposite direction: each preset must be named by at least one selector or one
        // device, otherwise no machine would be given it.
        for (const auto& [name, row] : quality.Quality)
            Need(FindRow(quality.Selectors, &PresetSelector::PresetName, name) ||
                     std::ranges::any_of(quality.Devices, [&](const auto& d) { return d.second.PresetName == name; }),
                 "quality_presets.json: Selectors", "no machine gets \"" + name + "\"");
        // FindBestPreset takes the last row that fits, so neither cores nor memory may fall from
        // one row to the next. Cores and memory of 2, 2000 then 4, 2000 pass; 4, 2000 then 8, 1000
        // are reported. The loop starts at 1 because each row is compared with the one before it.
        for (size_t i = 1; i < quality.Selectors.size(); ++i)
            Need(quality.Selectors[i - 1].Cores <= quality.Selectors[i].Cores &&
                     quality.Selectors[i - 1].Memory <= quality.Selectors[i].Memory,
                 At("quality_presets.json: Selectors", i), "the weakest hardware goes first");
        Kits();
        Tactics();
    }

private:
    // Of what a club reaches, in contrast to what it does time and again.
    int64_t MostOf(const QuestParam& quest) const {
        // The limits of the listed actions come from the tables, so they move when rows are added.
        // League numbers start at 0, so five leagues allow a count of 4 at most; a building with
        // levels 0 to 10 allows 10.
        switch (quest.Action) {
            case Action::League:
                return std::ssize(_leagues) - 1;
            case Action::ManagerLevel:
                return _all.ManagerProgress.ManagerLevelParmCount();
            case Action::Rarity:
                return _all.PlayersProgress.Limits.BestRarity;
            case Action::Talent:
                return std::ssize(_all.PlayersProgress.Progress.MaxLevelForTalent);
            case Action::WorldTourCountries:
                return _all.WorldTourParameters.CountriesCount();
            case Action::BuildingLevel: {
                // For a building that does not exist the limit is 0, so a quest with the usual
                // count of 1 is reported.
                const BuildingParams* building = _all.BuildingsParameters.GetById(quest.Building);
                return building ? std::ssize(building->Upgrades) - 1 : 0;
            }
            default:
                // Things done repeatedly have no ceiling, and with this value the check of Count
                // cannot fail. An action with a highest value needs its own case above.
                return INT64_MAX;
        }
    }

    void Kits() {
        const PlayersKits& kits = _all.PlayerKitsParams.PlayersKits;
        // The braces copy both lists into a temporary that lives as long as the loop. The number
        // of default colours must match Colors exactly, so one too many fails as well.
        for (const auto& list : {kits.BaseKits, kits.ExtraKits})
            for (const Kit& kit : list)
                Need(std::ssize(kit.DefaultColor) == kit.Colors, "playersKits.json: kit " + std::to_string(kit.Id),
                     "a colour for each layer");
        // An extra kit that no shop pack carries could not be bought. Prize checks the other way
        // round, that a pack's kit exists.
        for (const Kit& kit : kits.ExtraKits)
            Need(std::ranges::any_of(_all.PacksParameters.ShopPacks,
                                     [&](const auto& pack) { return pack.Prize.AdditionalKit == kit.Id; }),
                 "packs.json: ShopPacks", "no AdditionalKit " + std::to_string(kit.Id));
    }

    // A match asks for every pair of a standard formation and a tactic.
    void Tactics() {
        const auto& power = _all.PowerForTactics;
        // The tables are searched by composed names, so the spelling, the order of the parts and
        // the underscores here have to stay in step with the keys in the data.
        const auto key = [&](const std::string& place, const auto& values, const std::string& name) {
            Need(values.contains(name), "powerForTactics.json: " + place, "no \"" + name + "\"");
        };
        for (const auto& scheme : _all.AutoSchemeParams.Schemes) {
            key("EnemyFormation", power.EnemyFormation, scheme.Name);
            for (const auto& tactic : power.Tactics) {
                key("EnemyTactic", power.EnemyTactic, tactic.Name);
                // Under each enemy tactic there must be an entry for the formation and the tactic
                // together, in the form "scheme_tactic".
                for (const auto& enemy : power.EnemyTactic)
                    key("EnemyTactic." + enemy.first, enemy.second, scheme.Name + "_" + tactic.Name);
                // Three games, three passes and two values of pressing make 18 keys in Deltas for
                // each pair of formation and tactic, such as "scheme_tactic_TECH_SHORT_0".
                for (const char* game : {"TECH", "COMBO", "SHOOT"})
                    for (const char* pass : {"SHORT", "MID", "LONG"}) {
                        const std::string styles = tactic.Name + "_" + game + "_" + pass;
                        for (const char* pressing : {"_0", "_1"})
                            key("Deltas", power.Deltas, scheme.Name + "_" + styles + pressing);
                        // These keys hold neither the formation nor the pressing. They are tested
                        // again for each scheme, so one missing entry gives as many messages as
                        // there are schemes.
                        for (const auto& enemy : power.EnemyFormation)
                            key("EnemyFormation." + enemy.first, enemy.second, styles);
                    }
            }
        }
    }

    // Pointers from lookups can be passed as the condition, null counting as false. Both strings
    // are built before the call even when the check holds, so their expressions must not read
    // through a pointer that may be null.
    void Need(bool there, const std::string& place, const std::string& what) {
        if (!there) problems.push_back(place + ": " + what);
    }
    // The field is a pointer to the member that holds the id, which lets one function serve rows
    // of different types. Of ids 7, 7, 7 the second and the third are each reported.
    template <class Row, class Field>
    void Once(const std::string& place, const std::vector<Row>& rows, Field id) {
        std::set<int64_t> ids;
        for (const Row& row : rows)
            Need(ids.insert(row.*id).second, place, "two have the id " + std::to_string(row.*id));
    }
    static std::string NoLeague(int league) { return "no league " + std::to_string(league); }
    static std::string NoLevel(const char* what, const IdLevelPair& pair) {
        return std::string("no ") + what + " " + std::to_string(pair.Id) + " of level " + std::to_string(pair.Level);
    }
    // This and the four helpers after it look up an id and report it if nothing is found; the
    // caller supplies the place.
    void Rarity(const std::string& place, int id) {
        Need(_all.PlayersProgress.GetPlayerRarityById(id), place, "no rarity " + std::to_string(id));
    }
    void Template(const std::string& place, int id) {
        Need(_all.PlayersGenerationParams.GetTemplate(id), place, "no footballer template " + std::to_string(id));
    }
    void ShopPack(const std::string& place, int id) {
        Need(_all.PacksParameters.GetShopPack(id), place, "no shop pack " + std::to_string(id));
    }
    void Country(const std::string& place, int id) {
        Need(_all.CountriesParams.GetCountryById(id), place, "no country " + std::to_string(id));
    }
    void Quest(const std::string& place, int id) {
        Need(_all.QuestsParams.GetParamById(id), place, "no quest " + std::to_string(id));
    }
    // For a pack reward the amount is not a quantity but the id of a shop pack: 12 means pack 12.
    // For other types the amount is ignored and only the type is checked.
    void Reward(const std::string& place, const RewardRow& row, int amount) {
        if (row.Type == PACK_REWARD)
            ShopPack(place, amount);
        else
            Need(row.IsResourceType(), place, "no resource \"" + row.Type + "\"");
    }
    // Works for any row type that can be passed as a RewardRow and has an Amount.
    template <class Row>
    void Rewards(const std::string& place, const std::vector<Row>& rows) {
        for (const Row& row : rows) Reward(place, row, static_cast<int>(row.Amount));
    }
    // Being no template, this overload wins for lists of ConditionResourcesParam. It adds the
    // index to the place and hands each inner list on.
    void Rewards(const std::string& place, const std::vector<ConditionResourcesParam>& rows) {
        for (size_t i = 0; i < rows.size(); ++i) Rewards(At(place, i) + ".Rewards", rows[i].Rewards);
    }
    // Checks the rows themselves and then that each league has one, so an empty list gives a
    // message for every league.
    void LeagueRewards(const std::string& place, const std::vector<LeagueResourceParameter>& rows) {
        Rewards(place, rows);
        for (const int league : _leagues)
            Need(FindRow(rows, &LeagueResourceParameter::League, league), place, NoLeague(league));
    }
    // Unlike in LeagueRewards, a row here holds a list of rewards for its league, so the rewards
    // are checked row by row.
    void BaseRewards(const std::string& place, const std::vector<BaseRewardsParams>& rows) {
        for (const int league : _leagues)
            Need(FindRow(rows, &BaseRewardsParams::League, league), place, NoLeague(league));
        for (const auto& row : rows) Rewards(place, row.Rewards);
    }
    void Prize(const std::string& place, const PrizeParams& prize) {
        for (const int id : prize.TemplateIds()) Template(place + ".SetTemplates", id);
        Rewards(place + ".Resources", prize.Resources);
        // An AdditionalKit of 0 means a prize without a kit.
        if (prize.AdditionalKit)
            Need(_all.PlayerKitsParams.GetKit(prize.AdditionalKit), place + ".AdditionalKit", "no such kit");
    }

    const Parameters& _all;
    std::vector<int> _leagues;

public:
    // Public so that CheckReferences can move the messages out once the passes are done.
    std::vector<std::string> problems;
};

}  // namespace

// An empty result means that each check held. A failed check does not stop the others, so one run
// shows all the problems it can find.
std::vector<std::string> CheckReferences(const Parameters& all) {
    Checker checker(all);
    checker.Ids();
    checker.Leagues();
    checker.Footballers();
    checker.Packs();
    checker.Competitions();
    checker.Base();
    checker.Others();
    // Without the move the vector would be copied, since a member of a local object is not moved
    // from by itself on return.
    return std::move(checker.problems);
}

}  // namespace tables
