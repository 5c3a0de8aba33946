#include "Manager.h"

#include "base/Date.h"
#include "engine/core/Autobalance.h"
#include "protocol/Values.h"
#include "server/economy/Resources.h"
#include "server/matches/MatchSettlement.h"
#include "server/squad/Footballers.h"
#include "server/squad/Lineups.h"

#include <ranges>

namespace server {

using protocol::Int32;

namespace {
constexpr int64_t MINUTE_MS = 60'000;
constexpr int MATCH_MINUTES = 8;
constexpr size_t ELEVEN = 11, SQUAD = 18;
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
    earned.clear();
}

Manager::Manager(const tables::Parameters& tables, Habit habit, Club club, int64_t now)
    : _tables(tables), _habit(std::move(habit)), _club(std::move(club)), _day(now - now % DAY_MS), _now(now) {}

int64_t Manager::NextVisit() const { return _day + _habit.hours.front() * 60 * MINUTE_MS; }

// He tries everything; what the server refuses has not happened.
void Manager::Do(const std::function<void(Request&)>& deed) {
    Club next = _club;
    Request before(_club, _tables, _now), request(next, _tables, _now);
    try {
        deed(request);
    } catch (const Refusal&) { return; }
    Run(request.commands.afterEach, request);
    for (const vamra::ResourceType type : COUNTED)
        earned[type] += std::max<int64_t>(Amount(request, type) - Amount(before, type), 0);
    next.set_dice(request.dice.Next());
    _club = std::move(next);
}

void Manager::Ask(std::string_view command, const Record& question) {
    Do([&](Request& request) { request.commands.Find(command)->handle(request, question.SerializeAsString()); });
}

void Manager::Wait(int64_t until) {
    _now = std::max(_now, until);
    Do([](Request& request) { Run(request.commands.asTimePasses, request); });
}

void Manager::PlayDay() {
    for (const int hour : _habit.hours) {
        Wait(_day + hour * 60 * MINUTE_MS);
        Collect();
        Chores();
        for (int match = 0; match < _habit.matches; ++match) {
            PlayMatch();
            Wait(_now + MATCH_MINUTES * MINUTE_MS);
            Chores();
        }
        Collect();
    }
    _day += DAY_MS;
}

void Manager::Chores() {
    Sign();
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
    Ask("collect_season_reward");

    const vamra::Quests book = Details().quests();
    for (const vamra::Quest& quest : book.quests())
        if (quest.complete()) Ask("reward_quest", Int32(quest.id()));
    Ask("collect_manager_pack");
    Ask("get_free_shop_pack", Int32(book.next_shop_pack_reward_index()));
    for (const char* command : {"s_pack_collect", "s_pack_open"})
        for (int slot = 0; slot < _tables.ServerRules.Match.SponsorPackSlots; ++slot) Ask(command, Int32(slot));
}

// What he is now, and a quarter of what training can still make of him.
double Manager::Worth(const vamra::Kicker& kicker) const {
    const tables::PlayersProgress& progress = _tables.PlayersProgress;
    const int room = progress.GetMaxLevel(kicker, Details().club_info().manager_level()) - kicker.level();
    return progress.GetStrength(kicker) + std::max(room, 0) / 4.0;
}

std::vector<vamra::Kicker> Manager::Ranked() const {
    std::vector<vamra::Kicker> squad(Details().kickers().begin(), Details().kickers().end());
    std::ranges::stable_sort(squad, std::greater(), [this](const vamra::Kicker& kicker) { return Worth(kicker); });
    const auto keepers = std::ranges::stable_partition(squad, std::not_fn(IsKeeper));
    std::rotate(squad.begin(), keepers.begin(), keepers.begin() + 1);
    return squad;
}

int Manager::Best11() const { return server::Best11(_tables, Details().kickers()); }

void Manager::Sign() {
    for (const tables::RarePlayer& rarity : _tables.PlayersProgress.Progress.RarePlayers)
        if (rarity.Id > 0) Ask("get_contracted_kicker", protocol::Number(rarity.ResourceType()));
    Ask("purchase_shop_pack", Int32(2));  // Boosters are saved up for the pack in the middle of the range.

    const vamra::Transfer market = Details().transfer();
    for (const vamra::TransferKicker& offer : market.kickers()) {
        const vamra::Kicker rival = Ranked()[IsKeeper(offer.kicker()) ? 0 : ELEVEN - 1];
        if (offer.price_type() == vamra::MONEY && Worth(offer.kicker()) >= Worth(rival) + 3)
            Ask("purchase_transfer", Int32(offer.id()));
    }
}

void Manager::SellSurplus() {
    const std::vector<vamra::Kicker> squad = Ranked();
    for (size_t place = SQUAD; place < squad.size(); ++place) {
        vamra::SellKickerRequest sale;
        sale.set_kicker_id(squad[place].id());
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

// More talent for those who have reached their limit.
void Manager::Teach() {
    for (const vamra::Kicker& kicker : Ranked() | std::views::take(ELEVEN)) {
        if (kicker.has_master_class()) {
            vamra::MasterClassComplete end;
            end.set_kicker_id(kicker.id());
            Ask("mc_complete", end);
        } else if (kicker.level() >=
                   _tables.PlayersProgress.GetMaxLevel(kicker, Details().club_info().manager_level())) {
            vamra::MasterClassStartRequest start;
            start.set_type(vamra::TALENT_TRAINING);
            start.set_kicker_id(kicker.id());
            Ask("mc_start", start);
        }
    }
}

// The lowest levels first: they are the cheapest.
void Manager::Train() {
    std::vector<vamra::Kicker> eleven = Ranked();
    eleven.resize(ELEVEN);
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

// Against the strongest of the offered clubs that is no stronger than his own, or else the weakest.
void Manager::PlayMatch() {
    const int own = Best11();
    Do([&](Request& request) {
        const auto offer =
            protocol::Decode<vamra::PvpBotsResponse>(request.commands.Find("pvp_league_find_bot")->handle(request, {}));
        const vamra::OpponentShortInfo* opponent = &offer->bots(0);
        for (const vamra::OpponentShortInfo& bot : offer->bots())
            if (bot.best11() <= own) opponent = &bot;

        Outcome outcome{.type = vamra::PVP_LEAGUE, .opponentId = opponent->id()};
        for (const auto half : {engine::TimeNumber::FIRST_TIME, engine::TimeNumber::SECOND_TIME}) {
            const auto chances = engine::Autobalance::getOutcomeProbabilities(own, opponent->best11(), half);
            const double luck = request.dice.Unit();
            outcome.goals += luck < chances.winProbability;
            outcome.goalsAgainst += luck >= 1 - chances.loseProbability;
        }
        vamra::MatchFinish finish;
        CompetitionOf(request, outcome.type).finish(request, outcome, finish);
        ++played;
        won += outcome.Won();
    });
}

}  // namespace server
