#include "Manager.h"

#include "base/Date.h"
#include "engine/core/Autobalance.h"
#include "protocol/OrderedMap.h"
#include "protocol/Values.h"
#include "server/competitions/Brackets.h"
#include "server/economy/Resources.h"
#include "server/matches/MatchSettlement.h"
#include "server/squad/Footballers.h"
#include "server/squad/Lineups.h"

#include <ranges>

namespace server {

using protocol::Int32;

namespace {
constexpr int64_t MINUTE_MS = 60'000, MATCH_MS = 15 * MINUTE_MS / 2;
constexpr size_t ELEVEN = 11, SQUAD = 18;
constexpr int GETS_OLD = 31;
constexpr int LAST_TIER = 3, EVENING = 4;  // Of a cup; the championship's matches from eight o'clock on.
constexpr vamra::ResourceType COUNTED[] = {vamra::MONEY, vamra::XP, vamra::PRO_POINTS, vamra::BOOSTERS};

void Run(const std::vector<Commands::Step>& steps, Request& request) {
    for (const Commands::Step step : steps) step(request);
}

bool IsKeeper(const vamra::Kicker& kicker) { return kicker.position() == vamra::GK; }
}  // namespace

Manager::Manager(const tables::Parameters& tables, Habit habit, uint64_t seed)
    : Manager(tables, std::move(habit), Club(), FromUtc({2026, 3, 2})) {
    _now = NextVisit();
    _club.set_create_date(_now);
    _club.set_dice(seed);
    _club.mutable_profile()->mutable_detailed_profile()->set_profile_id(1);
    Do([](Request& request) { Run(request.commands.newClub, request); });
    diary = {};
}

Manager::Manager(const tables::Parameters& tables, Habit habit, Club club, int64_t now)
    : _tables(tables), _habit(std::move(habit)), _club(std::move(club)), _day(now - now % DAY_MS), _now(now) {}

int64_t Manager::NextVisit() const { return _day + _habit.visits.front().hour * 60 * MINUTE_MS; }

// He tries everything; what the server refuses has not happened.
bool Manager::Do(const std::function<void(Request&)>& deed) {
    Club next = _club;
    Request before(_club, _tables, _now), request(next, _tables, _now);
    try {
        deed(request);
    } catch (const Refusal&) { return false; }
    Run(request.commands.afterEach, request);
    for (const vamra::ResourceType type : COUNTED)
        diary.earned[type] += std::max<int64_t>(Amount(request, type) - Amount(before, type), 0);
    next.set_dice(request.dice.Next());
    _club = std::move(next);
    return true;
}

bool Manager::Ask(std::string_view command, const Record& question) {
    return Do([&](Request& request) { request.commands.Find(command)->handle(request, question.SerializeAsString()); });
}

void Manager::Wait(int64_t until) {
    _now = std::max(_now, until);
    Do([](Request& request) { Run(request.commands.asTimePasses, request); });
}

void Manager::PlayDay() {
    for (const auto [hour, minutes] : _habit.visits) {
        const int64_t begin = _day + hour * 60 * MINUTE_MS, end = begin + minutes * MINUTE_MS;
        Wait(begin);
        Chores();
        while (_now + MATCH_MS <= end) {
            PlayMatch(end);
            Chores();
        }
    }
    _day += DAY_MS;
}

void Manager::Chores() {
    Collect();
    Register();
    Sign();
    Buy();
    SellSurplus();
    Teach();
    Train();
    Build();
    PickEleven();
}

void Manager::Collect() {
    for (const vamra::ResourceType type : {vamra::MONEY, vamra::XP, vamra::PRO_POINTS})
        Ask("get_type_building_resources", protocol::Number(type));
    vamra::DailyRewardRequest daily;
    daily.set_type(vamra::DAILY_LOGIN);
    Ask("reward_daily_login", daily);
    for (const char* reward : {"collect_season_reward", "championship_reward", "champions_league_reward"}) Ask(reward);

    const vamra::Quests book = Details().quests();
    for (const vamra::Quest& quest : book.quests())
        if (quest.complete()) Ask("reward_quest", Int32(quest.id()));
    Ask("collect_manager_pack");
    Ask("get_free_shop_pack", Int32(book.next_shop_pack_reward_index()));
    for (const char* command : {"s_pack_collect", "s_pack_open"})
        for (int slot = 0; slot < _tables.ServerRules.Match.SponsorPackSlots; ++slot) Ask(command, Int32(slot));
    const vamra::MarathonsInfo marathons = Details().marathons_info();
    for (const vamra::MarathonData& marathon : marathons.marathons())
        while (Ask("marathon_reward", Int32(marathon.event_id()))) continue;
}

void Manager::Register() {
    vamra::ChampionshipRegister championship;
    championship.set_division_id(_club.competitions().championship().division_id());
    championship.set_time_interval_id(EVENING);
    *championship.mutable_formation() = BestLineup(_tables, Details().kickers());
    Ask("championship_register", championship);
    vamra::ChampionsLeagueRegister championsLeague;
    *championsLeague.mutable_formation() = championship.formation();
    Ask("champions_league_register", championsLeague);
}

int Manager::RoomToGrow(const vamra::Kicker& kicker) const {
    return _tables.PlayersProgress.GetMaxLevel(kicker, Info().manager_level()) - kicker.level();
}

// What he is now, a part of what training can still make of him, and how soon he gets weaker. With experience to spare
// the future counts for more.
double Manager::Worth(const vamra::Kicker& kicker) const {
    const double future = std::min(.25 + static_cast<double>(Info().xp()) / 400'000, .9);
    return _tables.PlayersProgress.GetStrength(kicker) + std::max(RoomToGrow(kicker), 0) * future -
           std::max(kicker.age() - GETS_OLD, 0) * 2.;
}

std::vector<vamra::Kicker> Manager::Ranked() const {
    std::vector<vamra::Kicker> squad(Details().kickers().begin(), Details().kickers().end());
    std::ranges::stable_sort(squad, std::greater(), [this](const vamra::Kicker& kicker) { return Worth(kicker); });
    const auto keepers = std::ranges::stable_partition(squad, std::not_fn(IsKeeper));
    std::rotate(squad.begin(), keepers.begin(), keepers.begin() + 1);
    return squad;
}

std::vector<vamra::Kicker> Manager::Eleven() const {
    std::vector<vamra::Kicker> eleven = Ranked();
    eleven.resize(ELEVEN);
    return eleven;
}

int Manager::Best11() const { return server::Best11(_tables, Details().kickers()); }

// Contracts raise the rarity of his own men first. Boosters are saved up for the pack in the middle of the range.
void Manager::Sign() {
    for (const tables::RarePlayer& rarity : _tables.PlayersProgress.Progress.RarePlayers)
        if (rarity.Id > 0 && std::ranges::none_of(Eleven(), [&](const vamra::Kicker& kicker) {
                return kicker.rarity() == rarity.Id - 1 && kicker.age() < GETS_OLD &&
                       StartClass(kicker, vamra::RARITY_TRAINING);
            }))
            Ask("get_contracted_kicker", protocol::Number(rarity.ResourceType()));
    if (!_habit.buysTickets) Ask("purchase_shop_pack", Int32(2));
}

// While there is something to build, it comes before small improvements. Later he also buys rare men for the contracts
// that they bring when they are sold.
void Manager::Buy() {
    const vamra::Transfer market = Details().transfer();
    for (const vamra::TransferKicker& offer : market.kickers()) {
        const double gain = Worth(offer.kicker()) - Worth(Ranked()[IsKeeper(offer.kicker()) ? 0 : ELEVEN - 1]);
        const bool isBargain = gain >= 10 || (gain >= 3 && offer.price() <= Info().money() / 2);
        if (offer.price_type() == vamra::MONEY &&
            (isBargain || (HasBuiltAll() && (gain >= 3 || offer.kicker().rarity()))))
            Ask("purchase_transfer", Int32(offer.id()));
    }
}

void Manager::SellSurplus() {
    for (const vamra::Kicker& kicker : Ranked() | std::views::drop(SQUAD)) {
        vamra::SellKickerRequest sale;
        sale.set_kicker_id(kicker.id());
        Ask("sell_kicker", sale);
    }
}

void Manager::PickEleven() {
    Do([](Request& request) {
        for (vamra::Formation& lineup : *request.info.mutable_formations()) {
            vamra::Formation best = BestLineup(request.tables, request.details.kickers());
            *best.mutable_key() = lineup.key();
            lineup = std::move(best);
        }
    });
}

bool Manager::StartClass(const vamra::Kicker& kicker, vamra::MasterClassType type) {
    vamra::MasterClassStartRequest start;
    start.set_kicker_id(kicker.id());
    start.set_type(type);
    return Ask("mc_start", start);
}

// Of the perks on offer he takes the first that the base opens.
void Manager::EndClass(const vamra::Kicker& kicker) {
    vamra::MasterClassComplete end;
    end.set_kicker_id(kicker.id());
    if (kicker.master_class().masterclasstype() != vamra::PERK_TRAINING) {
        Ask("mc_complete", end);
        return;
    }
    std::shared_ptr<vamra::MasterClassResult> result;
    Do([&](Request& request) {
        const std::string id = Int32(kicker.id()).SerializeAsString();
        result = protocol::Decode<vamra::MasterClassResult>(request.commands.Find("mc_result")->handle(request, id));
    });
    if (result)
        std::ranges::any_of(result->perks(), [&](const vamra::Perk& perk) {
            *end.mutable_perk() = perk;
            return Ask("mc_complete", end);
        });
}

// More talent for those who are about to reach their limit, and perks while a good part of the points is left.
void Manager::Teach() {
    for (const vamra::Kicker& kicker : Eleven()) {
        if (kicker.has_master_class())
            EndClass(kicker);
        else if (RoomToGrow(kicker) > 1 || !StartClass(kicker, vamra::TALENT_TRAINING))
            if (4 * _tables.MasterClassParameters.GetTrainPrice(vamra::PERK_TRAINING, kicker) <= Info().pro_points())
                StartClass(kicker, vamra::PERK_TRAINING);
    }
}

// The lowest levels first: they are the cheapest.
void Manager::Train() {
    std::vector<vamra::Kicker> eleven = Eleven();
    std::ranges::stable_sort(eleven, {}, &vamra::Kicker::level);
    for (const vamra::Kicker& kicker : eleven) {
        if (kicker.skill_points() > 0) {
            Skills skills = SkillsOf(kicker.skill(), kicker.position());
            for (int point = 0; point < kicker.skill_points(); ++point) ++*std::ranges::min_element(skills);
            vamra::UpdateKickerSkill wish;
            wish.set_kicker_id(kicker.id());
            SetSkills(*wish.mutable_skill(), kicker.position(), skills);
            Ask("update_kicker", wish);
        }
        Ask("training", Int32(kicker.id()));
    }
}

void Manager::Build() {
    const auto hasBuilder = [this] { return Details().free_building_slots() > 0; };
    for (const tables::ComplexPartsParams& complex : _tables.ComplexesUpgradesParameters.ComplexesUpgrades)
        for (const tables::ComplexPartParams& part : complex.UpgradesList) {
            vamra::ComplexUpgradeRequest site;
            site.set_building_id(complex.BuildingId);
            site.set_id(part.Id);
            if (hasBuilder()) Ask("build_complex", site);
        }
    // The stadium comes first in the table and lets all others grow: he turns to it last.
    for (const tables::BuildingParams& building : _tables.BuildingsParameters.Buildings | std::views::reverse)
        if (hasBuilder()) Ask("build_building", protocol::Int64(building.Id));
}

// Who looks in for a single match plays in the league or the world tour.
void Manager::PlayMatch(int64_t end) {
    const bool hasTime = _now + 2 * MATCH_MS <= end;
    if (hasTime && (PlayRound(vamra::CHAMPIONSHIP, _club.competitions().championship(), "championship") ||
                    PlayRound(vamra::CHAMPIONS_LEAGUE, _club.competitions().champions_league(), "champions_league") ||
                    PlayCup(end)))
        return;
    _touredLast = !_touredLast && PlayTour();
    if (!_touredLast && !PlayLeague()) Wait(end);
}

// The outcome comes at the end, from which a cup counts the time to its next match.
bool Manager::Play(vamra::MatchType type, int64_t opponent) {
    if (opponent == 0 || !Do([&](Request& request) { CompetitionOf(request, type).offer(request, opponent); }))
        return false;
    Outcome outcome{.type = type, .opponentId = opponent};
    const auto chances = [own = Best11(), his = BotOf(opponent)->best11](engine::TimeNumber time) {
        return engine::Autobalance::getOutcomeProbabilities(own, his, time);
    };
    _now += MATCH_MS;
    Do([&](Request& request) {
        for (const auto half : {engine::TimeNumber::FIRST_TIME, engine::TimeNumber::SECOND_TIME}) {
            const double luck = request.dice.Unit();
            outcome.goals += luck < chances(half).winProbability;
            outcome.goalsAgainst += luck >= 1 - chances(half).loseProbability;
        }
        if (IsKnockOut(type) && outcome.goals == outcome.goalsAgainst) {
            const bool wins = request.dice.Chance(chances(engine::TimeNumber::PENALTY_SHOOTOUT).winProbability);
            outcome.penalties = wins ? 4 : 3;
            outcome.penaltiesAgainst = wins ? 3 : 4;
        }
        vamra::MatchFinish finish;
        EnterOutcome(request, outcome, finish);
    });
    Wait(_now);
    ++diary.matches;
    diary.leagueMatches += type == vamra::PVP_LEAGUE;
    diary.leagueWins += type == vamra::PVP_LEAGUE && outcome.Won();
    return true;
}

// The match has an id while it can be played.
bool Manager::PlayRound(vamra::MatchType type, const DivisionSeason& season, const std::string& name) {
    if (season.match_id() == 0) return false;
    Request request(_club, _tables, _now);
    const std::string answer = request.commands.Find(name + "_get_opponent")->handle(request, {});
    return Play(type, protocol::Decode<vamra::ChampionshipOpponentInfo>(answer)->opponent_info().id());
}

int64_t Manager::NextIn(const Draw& bracket) { return NextOpponent(Request(_club, _tables, _now), bracket); }

bool Manager::PlayTour() {
    Ask("world_tournament_join", protocol::Bool(false));
    const int64_t opponent = NextIn(_club.competitions().world_tour().draw());
    return opponent != 0 && BotOf(opponent)->best11 <= Best11() && Play(vamra::WORLD_TOUR, opponent);
}

// In one sitting, and of the highest tier that he may win.
bool Manager::PlayCup(int64_t end) {
    for (const auto& event : _tables.TouramentEventsParam.PvpTournamentsEvents)
        for (int tier = LAST_TIER; tier > 0 && event.IsActive(_now); --tier) {
            const auto* row = _tables.PvPTournamentParameters.GetTournamentParameters(event.TournamentId, tier);
            if (row->GetCurrentDifficulty(Details().pvp_league().league_level()) > Best11() ||
                _now + std::ssize(row->Stage->Rounds) * MATCH_MS > end + MATCH_MS / 2)
                continue;
            vamra::ExchangeBoosters tickets;
            tickets.set_type(vamra::TICKET);
            tickets.set_currency(row->EntryPrice() - Info().tickets());
            vamra::PvpTournamentJoinRequest wish;
            wish.set_event_id(event.EventId);
            wish.set_tier(tier);
            wish.set_expected_price(row->EntryPrice());
            if (_habit.buysTickets) Ask("exchange_boosters", tickets);
            if (!Ask("pvp_tournaments_join", wish)) continue;
            Wait(_now + 1000 * _tables.ServerRules.Tournaments.SearchSeconds);
            while (Details().pvp_tournaments().tournament_id() > 0) {
                Wait(*_club.competitions().tournament().kick_offs().rbegin());
                Play(vamra::PVP_TOURNAMENT, NextIn(_club.competitions().tournament().draw()));
            }
            return true;
        }
    return false;
}

// Against the strongest of the offered clubs that is no stronger than his own, or else the weakest.
bool Manager::PlayLeague() {
    int64_t opponent = 0;
    Do([&](Request& request) {
        const std::string answer = request.commands.Find("pvp_league_find_bot")->handle(request, {});
        const auto offer = protocol::Decode<vamra::PvpBotsResponse>(answer);
        for (const vamra::OpponentShortInfo& bot : offer->bots())
            if (opponent == 0 || bot.best11() <= Best11()) opponent = bot.id();
    });
    return Play(vamra::PVP_LEAGUE, opponent);
}

}  // namespace server
