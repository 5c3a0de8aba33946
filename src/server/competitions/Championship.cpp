/*
 * Plays a league season in which each club meets each other once, then pays by place and moves the
 * club up or down. Division keeps the clock and calls MakeDraw, Play and Opponent. The fixtures
 * and standings aren't stored: PairingsOf derives the fixtures from the round number, and Table()
 * adds up the scores anew on each call. A score belongs to its match only by position, so whatever
 * walks the matches must go round by round in the order of PairingsOf.
 */
#include "server/Features.h"
#include "server/competitions/Division.h"
#include "server/economy/Quests.h"
#include "server/economy/Rewards.h"
#include "tables/Rows.h"

#include <algorithm>
#include <tuple>

// The championship: a division in which everybody meets everybody once. The best rise, the last fall.
namespace server {

namespace {
constexpr int POINTS_FOR_A_WIN = 3;

// The last club stays where it is while all others move round it.
std::vector<Pairing> PairingsOf(int clubs, int round) {
    const int ring = clubs - 1;
    // With 4 clubs, 3 is the one that stays: round 0 gives 3-0 and 1-2, round 1 gives 1-3 and 2-0,
    // round 2 gives 3-2 and 0-1. The first pair changes sides in odd rounds, so that the fixed
    // club isn't named first each time. The number of clubs has to be even.
    std::vector<Pairing> pairings{round % 2 ? Pairing{round, ring} : Pairing{ring, round}};
    for (int i = 1; i < clubs / 2; ++i) pairings.push_back({(round + i) % ring, (round + ring - i) % ring});
    return pairings;
}

struct Standing {
    int64_t club;
    int points = 0, difference = 0, goals = 0;

    void Add(int scored, int conceded) {
        // The comparison itself adds 1 point for a draw and 0 for a defeat.
        points += scored > conceded ? POINTS_FOR_A_WIN : scored == conceded;
        difference += scored - conceded;
        goals += scored;
    }
};

class Championship : public Division {
public:
    explicit Championship(Request& request)
        : Division(request, *request.club.mutable_competitions()->mutable_championship(),
                   {vamra::CHAMPIONSHIP, request.tables.ChampionshipParameters.Options,
                    request.tables.ServerRules.Divisions.Championship}) {}

    void Found() {
        // Division 1 is the top, so the highest number is the lowest division, where a new club
        // begins.
        const auto lowest = std::ranges::max_element(Divisions(), {}, &tables::DivisionsParams::DivisionNum);
        OpenRegistration(lowest == Divisions().end() ? 0 : lowest->DivisionID);
    }

    // A registration that names the season which has just begun counts for the next one.
    vamra::Championship Enter(const vamra::ChampionshipRegister& wish) {
        if (_request.info.manager_level() < _request.tables.ManagerProgress.ChampLevelUnlock)
            throw Refusal(vamra::NOT_ENOUGH_MANAGER_LEVEL, "the championship is not open yet");
        const auto* slot = tables::FindRow(Params().TimeChoice, &tables::TimeChoiceParam::id, wish.time_interval_id());
        if (!slot || wish.division_id() != _season.division_id())
            throw Refusal(vamra::BAD_REQUEST, "no such time in this division");
        Register(wish.formation(), slot->From, slot->Before);
        return Record();
    }

    vamra::Championship Record() const {
        vamra::Championship record;
        FillPhase(record);
        // Members go in by standing and matches by round, since AddMember and AddMatch number them
        // by how many are there already. Without a draw RoundsCount() is -1, and both loops do
        // nothing.
        for (const Standing& standing : Table()) AddMember(record, standing);
        for (int round = 0; round < RoundsCount(); ++round)
            for (const Pairing& pairing : Pairings(round)) AddMatch(record, round, pairing);
        return record;
    }

    vamra::ChampionshipReward Reward() {
        RequireState(vamra::DIVISION_REWARD);
        // Taken before OpenRegistration, which clears the draw; afterwards Table() would be empty.
        const auto table = Table();
        const auto own = std::ranges::find(table, _request.details.profile_id(), &Standing::club);
        const int place = static_cast<int>(own - table.begin()) + 1;

        vamra::ChampionshipReward reward;
        *reward.mutable_resource_updates() = Give(_request, PrizeFor(place)).resources;
        Count(_request, tables::Action::ChampionshipPlayed);
        const bool rises = place <= Params().PlayersWinCount;
        // Of 10 clubs with a PlayersLoseCount of 3, places 8 to 10 fall. In a small table a place
        // can meet both conditions; then it rises.
        const bool falls = !rises && place > std::ssize(table) - Params().PlayersLoseCount;
        if (rises && Params().DivisionNum == 1) QualifyForChampionsLeague(_request);
        // The flags count as 0 or 1: from division 3 he rises to 2 or falls to 4. Where the table
        // has no such number, as below the lowest division, he stays.
        const auto* next =
            tables::FindRow(Divisions(), &tables::DivisionsParams::DivisionNum, Params().DivisionNum - rises + falls);
        OpenRegistration(next ? next->DivisionID : _season.division_id());
        *reward.mutable_championship() = Record();
        return reward;
    }

private:
    const std::vector<tables::DivisionsParams>& Divisions() const {
        return _request.tables.ChampionshipParameters.Divisions;
    }
    const tables::DivisionsParams& Params() const {
        const auto* row = _request.tables.ChampionshipParameters.GetDivision(_season.division_id());
        if (!row) throw Refusal(vamra::NOT_EXISTED_TOURNAMENT, "no such division");
        return *row;
    }

    Draw MakeDraw(uint64_t seed, double least, double most) const override {
        // An odd number is rounded up, 9 to 10, as PairingsOf needs an even one.
        const int clubs = std::max(2, (Params().Members + 1) / 2 * 2);  // Nobody has a day off.
        std::vector<int64_t> all = DrawBots(_request, seed, clubs - 1, least, most);
        all.push_back(_request.details.profile_id());
        FixedDice dice(seed, clubs);
        // A Fisher-Yates shuffle. Without it the player, added last, would be the club that
        // PairingsOf keeps in place.
        for (int i = clubs - 1; i > 0; --i) std::swap(all[i], all[dice.Between(0, i)]);
        Draw draw;
        draw.set_seed(seed);
        draw.mutable_clubs()->Assign(all.begin(), all.end());
        return draw;
    }
    int RoundsCount() const override { return _season.draw().clubs_size() - 1; }
    std::vector<Pairing> Pairings(int round) const { return PairingsOf(_season.draw().clubs_size(), round); }
    int64_t Opponent() const override { return OpponentIn(_request, _season.draw(), Pairings(_season.round())); }
    void Play(const OwnMatch& own) override {
        PlayRound(_request, *_season.mutable_draw(), Pairings(_season.round()), Ties::Stand, own);
    }
    void Announce() override { _request.Push("championship_updated_event", Record()); }

    std::vector<Standing> Table() const {
        std::vector<Standing> table;
        for (const int64_t club : _season.draw().clubs()) table.push_back({club});
        for (int round = 0, played = 0; round < _season.round(); ++round)
            for (const auto [first, second] : Pairings(round)) {
                // `played` runs in step with the pairings. The rows must stay in draw order until
                // all scores are added, as pairings hold places in the draw.
                const Score& score = _season.draw().scores(played++);
                table[first].Add(score.first(), score.second());
                table[second].Add(score.second(), score.first());
            }
        // Best first by points, then goal difference, then goals. Clubs level in all three stay in
        // draw order, so the same scores give the same places on each call.
        std::ranges::stable_sort(table, std::greater(),
                                 [](const Standing& row) { return std::tie(row.points, row.difference, row.goals); });
        return table;
    }

    void AddMember(vamra::Championship& record, const Standing& standing) const {
        const vamra::OpponentShortInfo club = ClubIn(_request, _season.draw(), standing.club);
        vamra::DivisionMember& member = *record.add_members();
        member.set_player_id(club.id());
        member.set_name(club.team_name());
        member.set_place(record.members_size());
        *member.mutable_tshirt() = club.tshirt();
        member.set_country_id(club.country_id());
        member.set_best11(club.best11());
        member.set_score(standing.points);
    }

    void AddMatch(vamra::Championship& record, int round, const Pairing& pairing) const {
        const Draw& draw = _season.draw();
        // Taken before add_schedule(), so it is the index of this match among the scores: with 4
        // clubs the first match of round 1 is number 2.
        const int number = record.schedule_size();
        vamra::ScheduledMatch& match = *record.add_schedule();
        match.set_player_1_id(draw.clubs(pairing.first));
        match.set_player_2_id(draw.clubs(pairing.second));
        match.set_tour_number(round);
        match.set_start_time(Opens(round));
        if (number >= draw.scores_size()) return;
        vamra::MatchResult& result = *match.mutable_match_result();
        result.mutable_team_1_score()->set_profile_id(match.player_1_id());
        result.mutable_team_1_score()->set_score(draw.scores(number).first());
        result.mutable_team_2_score()->set_profile_id(match.player_2_id());
        result.mutable_team_2_score()->set_score(draw.scores(number).second());
    }

    std::vector<tables::ResourcesParameter> PrizeFor(int place) const {
        const auto prizes = Params().GetSortedRewards(_request.League());
        // The first row whose Place reaches his wins, which needs the rows in ascending order:
        // with 1, 3 and 10, second place gets the second row. Below the last row there is no
        // prize.
        for (size_t row = 0; row < prizes.size(); ++row)
            if (place <= Params().RewardsCoefs[row].Place) return prizes[row];
        return {};
    }
};

vamra::Championship RegisterForSeason(Request& request, const vamra::ChampionshipRegister& wish) {
    return Championship(request).Enter(wish);
}
}  // namespace

void AddChampionship(Commands& commands) {
    AddDivision<Championship>(commands, vamra::CHAMPIONSHIP, "championship");
    commands.On("championship_register", RegisterForSeason);
    commands.ForNewClub([](Request& request) { Championship(request).Found(); });
    commands.AtLogin(
        [](Request& request) { *request.details.mutable_championship() = Championship(request).Record(); });
}

}  // namespace server
