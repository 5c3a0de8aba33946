/*
 * Draws knock-out brackets, plays them round by round and turns them into the tree that the client
 * shows. A Draw holds the clubs in bracket order and one flat list of scores, round after round;
 * who is still in, who meets whom and who has won is worked out from these two by KnownRounds.
 * DrawBracket has to come first, then PlayNextRound or PlayOut add to the scores. The code counts
 * on whole rounds of scores, in the order of the pairings.
 */
#include "server/competitions/Brackets.h"

#include <algorithm>
#include <bit>

namespace server {

namespace {
constexpr int MOST_ROUNDS = 5;  // That the client can draw.

// Goals and penalties are added up, as the shoot-out only has to part a level score: 1-1 with 4-3
// on penalties is 5 against 4. The result is a place in the draw, not a profile id; equal sums go
// to the second club.
int WinnerOf(const Pairing& pairing, const Score& score) {
    const bool first = score.first() + score.first_penalties() > score.second() + score.second_penalties();
    return first ? pairing.first : pairing.second;
}

// Who meets whom: in each round that is played, and in the next one.
std::vector<std::vector<Pairing>> KnownRounds(const Draw& bracket) {
    std::vector<int> left;
    for (int place = 0; place < bracket.clubs_size(); ++place) left.push_back(place);
    std::vector<std::vector<Pairing>> rounds;
    // A round without scores leaves nobody in `left`, which ends the loop. Four clubs without
    // scores give (0,1) and (2,3); once 0 and 3 have won, (0,3) follows as the second round.
    for (int played = 0; left.size() > 1;) {
        auto& round = rounds.emplace_back();
        for (size_t i = 0; i + 1 < left.size(); i += 2) round.push_back({left[i], left[i + 1]});
        left.clear();
        for (const Pairing& pairing : round)
            if (played < bracket.scores_size()) left.push_back(WinnerOf(pairing, bracket.scores(played++)));
    }
    return rounds;
}

// A knock-out of n clubs takes n - 1 matches. An empty draw counts as over too, which keeps
// NextOpponent and PlayNextRound from asking for a last round that isn't there.
bool IsOver(const Draw& bracket) { return bracket.scores_size() + 1 >= bracket.clubs_size(); }

// Where a round begins among the scores.
int FirstScoreOf(const Draw& bracket, int round) { return bracket.clubs_size() - (bracket.clubs_size() >> round); }

void SetSide(vamra::TeamScore& side, int64_t id, int goals = -1, int penalties = -1) {
    side.set_profile_id(id);
    side.set_score(goals);
    side.set_penalty(penalties);
}

struct Tree {
    const Draw& bracket;
    int rounds;
    const std::function<int64_t(int)>& kickOff;
    std::vector<std::vector<Pairing>> known = KnownRounds(bracket);

    void Fill(vamra::TournamentMatch& match, int round, int index) const {
        match.set_stage(rounds - 1 - round);
        if (kickOff) match.set_start_time(kickOff(round));
        FillSides(match, round, index);
        if (round == 0) return;
        // Winners keep their order, so match 1 of a round is fed by matches 2 and 3 of the round
        // before.
        Fill(*match.mutable_first_prev(), round - 1, 2 * index);
        Fill(*match.mutable_second_prev(), round - 1, 2 * index + 1);
    }

    void FillSides(vamra::TournamentMatch& match, int round, int index) const {
        int64_t first = 0, second = 0;
        if (round < std::ssize(known)) {
            first = bracket.clubs(known[round][index].first);
            second = bracket.clubs(known[round][index].second);
        }
        SetSide(*match.mutable_team1(), first);
        SetSide(*match.mutable_team2(), second);
        // With 8 clubs the rounds begin at scores 0, 4 and 6. Until a round is played, its matches
        // keep the -1 goals set above and get no state.
        if (FirstScoreOf(bracket, round) >= bracket.scores_size()) return;
        const Score& score = bracket.scores(FirstScoreOf(bracket, round) + index);
        SetSide(*match.mutable_team1(), first, score.first(), score.first_penalties());
        SetSide(*match.mutable_team2(), second, score.second(), score.second_penalties());
        match.set_state(vamra::FINISHED);
    }
};

void AddParticipant(vamra::TournamentSchedule& schedule, const vamra::OpponentShortInfo& club) {
    vamra::TournamentParticipant& participant = *schedule.add_participants();
    participant.set_profile_id(club.id());
    participant.set_display_name(club.team_name());
    *participant.mutable_tshirt() = club.tshirt();
    participant.set_power_points(club.best11());
}
}  // namespace

Draw DrawBracket(const Request& request, uint64_t seed, int rounds, double least, double most,
                 const std::string& hostName) {
    if (rounds < 1 || rounds > MOST_ROUNDS)
        throw std::runtime_error("no bracket has " + std::to_string(rounds) + " rounds");
    const int size = 1 << rounds;
    // The player must be first and the bots keep their order, since the index decides the round:
    // number 1 can meet him at once, 2 and 3 in the second round, the last half only in the final.
    std::vector<int64_t> clubs = DrawBots(request, seed, size - 1, least, most);
    clubs.insert(clubs.begin(), request.details.profile_id());

    Draw bracket;
    bracket.set_seed(seed);
    bracket.set_host(hostName.empty() ? 0 : clubs.back());
    bracket.set_host_name(hostName);
    // Swapping halves at any depth moves the player to any place, and keeps who can meet whom in which round.
    const int ownPlace = FixedDice(seed, size).Between(0, size - 1);
    // With 8 clubs and ownPlace 5, place 5 gets club 0, the player, place 4 gets club 1, and
    // places 6 and 7 get clubs 3 and 2.
    for (int place = 0; place < size; ++place) bracket.add_clubs(clubs[place ^ ownPlace]);
    return bracket;
}

int Rounds(const Draw& bracket) {
    // The size is a power of two, so its trailing zero bits are the rounds: 8 clubs give 3. An
    // empty draw is caught first, as every bit of a 0 would count.
    return bracket.clubs().empty() ? 0 : std::countr_zero(static_cast<unsigned>(bracket.clubs_size()));
}

int RoundsWon(const Request& request, const Draw& bracket) {
    int won = 0, played = 0;
    for (const auto& round : KnownRounds(bracket))
        for (const Pairing& pairing : round)
            if (played < bracket.scores_size())
                won += bracket.clubs(WinnerOf(pairing, bracket.scores(played++))) == request.details.profile_id();
    return won;
}

int64_t NextOpponent(const Request& request, const Draw& bracket) {
    return IsOver(bracket) ? 0 : OpponentIn(request, bracket, KnownRounds(bracket).back());
}

void PlayNextRound(const Request& request, Draw& bracket, const OwnMatch& own) {
    if (!IsOver(bracket)) PlayRound(request, bracket, KnownRounds(bracket).back(), Ties::ShootOut, own);
}

void PlayOut(const Request& request, Draw& bracket) {
    while (!IsOver(bracket)) PlayNextRound(request, bracket, {});
}

vamra::TournamentSchedule ScheduleOf(const Request& request, const Draw& bracket, int rounds,
                                     const std::function<int64_t(int round)>& kickOff) {
    vamra::TournamentSchedule schedule;
    for (const int64_t id : bracket.clubs()) AddParticipant(schedule, ClubIn(request, bracket, id));
    if (bracket.clubs().empty())
        AddParticipant(schedule, ClubIn(request, bracket, request.details.profile_id()));
    else
        rounds = Rounds(bracket);  // The tables may have changed since the draw.
    if (rounds > 0) Tree{bracket, rounds, kickOff}.Fill(*schedule.mutable_playoff(), rounds - 1, 0);
    return schedule;
}

void PayRound(Request& request, std::vector<tables::ResourcesParameter> rows, vamra::MatchFinish& finish) {
    // The pack comes first: so the client applies it, and each update tells the total that it leads to.
    const auto pack = std::ranges::find_if_not(rows, &tables::RewardRow::IsResourceType);
    if (pack != rows.end()) *finish.mutable_shop_pack_reward() = OpenPack(request, static_cast<int>(pack->Amount));
    std::erase_if(rows, [](const auto& row) { return !row.IsResourceType(); });
    finish.mutable_resource_updates()->MergeFrom(Give(request, rows).resources);
}

}  // namespace server
