/*
 * Builds the leaderboards and works out places without storing any bot's rating: the seat gives
 * the usual rating, seat and day give the swing around it. Leaderboards walks down the seats and
 * collects the first hundred and those of the player's country; Fill adds the player's club and
 * ranks both lists. PlaceOf goes back from a rating to a place and LadderElo from a bot to its
 * rating, so a change to the formulas for seats must keep all of them in step.
 */
#include "server/competitions/Ladder.h"

#include "server/Features.h"
#include "server/matches/Bots.h"
#include "server/squad/Lineups.h"

#include <algorithm>
#include <cmath>

namespace server {

namespace {
using Row = vamra::LeaderboardPlayerRow;

constexpr int BOARD_SIZE = 100;
constexpr int LOCAL_MEMBERS = 200;  // From which the client estimates a place within the country.
constexpr int MOST_SEATS = 100'000, CANDIDATES = 8;
constexpr int BEST11_SPREAD = 30;  // Between bots of one rating.

// How many places lie between the hundredth rating and half of it.
double Depth(const tables::Parameters& tables) {
    // At least 1, because UsualElo divides by it.
    return std::max(1.0,
                    double{tables.GlobalParams.Top100.LocalCoef} * (tables.ServerRules.Ladder.Members - BOARD_SIZE));
}

int UsualElo(const tables::Parameters& tables, int seat) {
    const tables::LadderRules& rules = tables.ServerRules.Ladder;
    // Below the board the rating falls as a hyperbola: at seat 100 + Depth it is half of
    // HundredthElo.
    if (seat > BOARD_SIZE) return static_cast<int>(rules.HundredthElo / (1 + (seat - BOARD_SIZE) / Depth(tables)));
    // Seat 1 has FirstElo, seat 10 lies midway since log 10 is half of log 100, and seat 100 has
    // HundredthElo. Seats count from 1, as 0 has no logarithm.
    return static_cast<int>(std::lerp(rules.FirstElo, rules.HundredthElo, std::log(seat) / std::log(BOARD_SIZE)));
}

int EloOf(const tables::Parameters& tables, int seat, int64_t day) {
    const int swing = tables.ServerRules.Ladder.DailySwing;
    // The dice are fixed by seat and day, so every request of a day sees the same rating.
    // Neighbours may swap order through it.
    return UsualElo(tables, seat) + FixedDice(seat, day).Between(-swing, swing);
}

// Each seat has a few candidates, so that one can be taken whose name is free.
int64_t BotIdOn(const tables::Parameters& tables, int seat, int candidate) {
    // The spread depends on the seat alone, so all candidates for a seat are equally strong.
    const int best11 = BotBest11(tables, UsualElo(tables, seat)) + FixedDice(seat).Between(0, BEST11_SPREAD);
    // Candidate 3 for seat 42 has the seed 300,042, which LadderElo takes apart again. Seats must
    // therefore stay below MOST_SEATS.
    return BotId(static_cast<uint32_t>(seat + candidate * MOST_SEATS), best11);
}

vamra::OpponentShortInfo BotOn(const tables::Parameters& tables, int seat, const std::set<std::string>& takenNames) {
    for (int candidate = 0;; ++candidate) {
        vamra::OpponentShortInfo club = BotInfo(tables, *BotOf(BotIdOn(tables, seat, candidate)));
        // The last candidate is taken even under a name that is in use, which ends the loop.
        if (!takenNames.contains(club.team_name()) || candidate == CANDIDATES - 1) return club;
    }
}

struct Member {
    Row row;
    int eloYesterday;
};

Member MemberOn(const Request& request, int seat, const vamra::OpponentShortInfo& club) {
    const int64_t day = request.now / DAY_MS;
    Row row;
    row.set_player_id(club.id());
    row.set_display_name(club.team_name());
    row.set_country(club.country_id());
    row.set_best11(club.best11());
    row.set_manager_level(BotManagerLevel(request.tables, club.best11()));
    row.set_elo(EloOf(request.tables, seat, day));
    return {row, EloOf(request.tables, seat, day - 1)};
}

Member Own(const Request& request) {
    Row row;
    row.set_player_id(request.details.profile_id());
    row.set_display_name(request.details.display_name());
    row.set_country(request.info.country_id());
    row.set_best11(Best11(request.tables, request.details.kickers()));
    row.set_manager_level(request.info.manager_level());
    row.set_elo(request.details.pvp_league().elo());
    // No earlier rating of the club is at hand, so today's also stands for yesterday's.
    return {row, row.elo()};
}

// Numbers the members by yesterday's value first, then sorts them by today's and copies the first
// hundred. Being stable, the second sort leaves equals in yesterday's order. The list is taken by
// value because each board sorts its own copy.
template <class Score, class Before>
void Rank(std::vector<Member> members, Score score, Before yesterday, google::protobuf::RepeatedPtrField<Row>& rows) {
    std::ranges::stable_sort(members, std::greater(), yesterday);
    for (int place = 0; Member & member : members) member.row.set_prev_place(++place);
    std::ranges::stable_sort(members, std::greater(), score);
    for (const Member& member : members) {
        if (rows.size() == BOARD_SIZE) break;
        Row& row = *rows.Add() = member.row;
        row.set_place(rows.size());
    }
}

void Fill(const Request& request, std::vector<Member> members, int64_t all, vamra::PlayerLeaderboard& board) {
    // The club goes in last, so the stable sort puts it behind bots with an equal value, just as
    // PlaceOf counts equals as ahead.
    members.push_back(Own(request));
    const auto elo = [](const Member& member) { return member.row.elo(); };
    const auto best11 = [](const Member& member) { return member.row.best11(); };
    Rank(members, elo, &Member::eloYesterday, *board.mutable_rows_by_elo());
    // Strength has no past here: the same value serves for both days, so the previous place equals
    // the present one.
    Rank(members, best11, best11, *board.mutable_rows_by_top());
    board.set_all_members_count(std::max<int64_t>(all, std::ssize(members)));
    board.set_timestamp(request.now);
}

vamra::PlayerLeaderboards Leaderboards(Request& request, const Empty&) {
    const tables::Parameters& tables = request.tables;
    std::vector<Member> global, local;
    std::set<std::string> names;
    for (int seat = 1; seat < MOST_SEATS && std::ssize(local) < BOARD_SIZE; ++seat) {
        // Usual ratings only fall from seat to seat, so none further down reaches the least rating
        // either.
        if (UsualElo(tables, seat) < tables.SeasonsParams.MinElo) break;
        const vamra::OpponentShortInfo club = BotOn(tables, seat, names);
        // Only clubs that get onto a board use up a name. Which candidate holds a seat can thus
        // differ between countries, but its rating can't, since EloOf knows nothing of candidates.
        if (seat <= BOARD_SIZE || club.country_id() == request.info.country_id()) names.insert(club.team_name());
        if (seat <= BOARD_SIZE) global.push_back(MemberOn(request, seat, club));
        if (club.country_id() == request.info.country_id()) local.push_back(MemberOn(request, seat, club));
    }
    vamra::PlayerLeaderboards boards;
    Fill(request, std::move(global), tables.ServerRules.Ladder.Members, *boards.mutable_global());
    Fill(request, std::move(local), LOCAL_MEMBERS, *boards.mutable_local());
    return boards;
}
}  // namespace

int PlaceOf(const tables::Parameters& tables, int elo, int64_t moment) {
    int ahead = 0, last = tables.ServerRules.Ladder.FirstElo;
    for (int seat = 1; seat <= BOARD_SIZE; ++seat) {
        const int other = EloOf(tables, seat, moment / DAY_MS);
        ahead += other >= elo;
        last = std::min(last, other);
    }
    if (ahead < BOARD_SIZE) return ahead + 1;
    // UsualElo solved for the seat, with the day's lowest rating of the board in place of
    // HundredthElo. With 2,000 as the lowest, a rating of 1,000 and a depth of 500 this is (2 - 1)
    // * 500 + 101 = 601.
    return static_cast<int>((static_cast<double>(last) / std::max(elo, 1) - 1) * Depth(tables)) + BOARD_SIZE + 1;
}

std::optional<int> LadderElo(const tables::Parameters& tables, int64_t botId, int64_t moment) {
    if (!BotOf(botId)) return std::nullopt;
    const auto seat = static_cast<int>(BotSeed(botId) % MOST_SEATS),
               candidate = static_cast<int>(BotSeed(botId) / MOST_SEATS);
    // Building the id anew also checks the strength in it: a bot with a fitting seed but another
    // best11 has no seat.
    if (seat == 0 || candidate >= CANDIDATES || BotIdOn(tables, seat, candidate) != -std::abs(botId))
        return std::nullopt;
    return EloOf(tables, seat, moment / DAY_MS);
}

void AddLadder(Commands& commands) { commands.On("player_leaderboard", Leaderboards); }

}  // namespace server
