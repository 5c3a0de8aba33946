/*
 * Builds the user's championship table and matchdays from the server's record. Members are merged
 * by profile id and games by tour and sides, so a repeated update refreshes what is there. Each
 * match of the schedule goes to its matchday and to the counters of both participants. The next
 * match, its tour and the opponent are not stored: they are derived on demand from the first
 * matchday where the user's own game has no score.
 */
#include "model/competitions/ChampionshipDivision.h"

#include "app/Game.h"
#include "model/MatchResults.h"
#include "model/competitions/Flows.h"
#include "protocol/Records.h"
#include "tables/Parameters.h"

#include <champ.pb.h>
#include <algorithm>

namespace client {

void ChampionshipParticipant::Update(std::shared_ptr<const vamra::DivisionMember> member) {
    *this = {};
    // The object was reset first because ChampionshipDivision::Update then feeds the schedule in
    // again; counters kept from the last time would count the same match twice.
    _divisionMember = std::move(member);
}

void ChampionshipParticipant::AddScore(const vamra::ScheduledMatch& match) {
    const vamra::ChampTeamScore* own = &match.match_result().team_1_score();
    const vamra::ChampTeamScore* other = &match.match_result().team_2_score();
    // Turns the match to this participant's view. If he is team 2 and the result is 2:1, own is 1
    // and other is 2, so he gets one goal scored, two missed and a defeat.
    if (own->profile_id() != ProfileId()) std::swap(own, other);
    // If own is still somebody else after the swap, he is on neither side and nothing is counted.
    // Reading the scores before this test is possible because protobuf gives a default message for
    // an absent one.
    if (!match.has_match_result() || own->profile_id() != ProfileId() || own->score() < 0) return;
    const PlayerMatchResult result = GetMatchResults(match.match_result(), ProfileId());
    VictoryMatch += result == PlayerMatchResult::Victory;
    DrawMatch += result == PlayerMatchResult::Draw;
    LoseMatch += result == PlayerMatchResult::Defeat;
    GoalScored += own->score();
    GoalMissed += other->score();
    ++TotalMatch;
}

int64_t ChampionshipParticipant::ProfileId() const { return _divisionMember->player_id(); }
int ChampionshipParticipant::Place() const { return _divisionMember->place(); }
int ChampionshipParticipant::CountryId() const { return _divisionMember->country_id(); }
const vamra::Tshirt& ChampionshipParticipant::PlayerTShirt() const { return _divisionMember->tshirt(); }
const std::string& ChampionshipParticipant::Name() const { return _divisionMember->name(); }
int ChampionshipParticipant::Best11() const { return _divisionMember->best11(); }
int ChampionshipParticipant::Score() const { return _divisionMember->score(); }
bool ChampionshipParticipant::IsPlayer() const { return ProfileId() == UserProfileId(); }

void DailyGameMatchResult::UpdateScores(const vamra::MatchResult& result) {
    // If Team1 is profile 5 and Team2 is 9, but the result lists 9 first with 3:1, the scores are
    // set to 3 and 1 and then swapped to 1 and 3.
    Team1.Score = result.team_1_score().score();
    Team2.Score = result.team_2_score().score();
    // The result may name the sides the other way round than the schedule does.
    if (result.team_1_score().profile_id() == Team2.ProfileId) std::swap(Team1.Score, Team2.Score);
}

bool DailyGameMatchResult::IsPlayer() const {
    return Team1.ProfileId == UserProfileId() || Team2.ProfileId == UserProfileId();
}

const DailyGameMatchResult* ChampionshipDailyGame::GetPlayerDailyGameMatchResult() const {
    const auto found = std::ranges::find_if(Games, &DailyGameMatchResult::IsPlayer);
    return found == Games.end() ? nullptr : &*found;
}

void ChampionshipDivision::Update(const std::shared_ptr<const vamra::Championship>& record) {
    TakePhase(*record);
    // Members go before the schedule, since both the games and the counters look participants up
    // by id.
    for (const vamra::DivisionMember& member : record->members()) {
        auto participant = FindParticipant(member.player_id());
        if (!participant) participant = _participants.emplace_back(std::make_shared<ChampionshipParticipant>());
        // Must follow the insertion directly: until then a new participant has no member, and
        // FindParticipant reads the profile id of those in the list.
        participant->Update(protocol::Part(record, &member));
    }
    for (const vamra::ScheduledMatch& match : record->schedule()) {
        UpdateGame(match);
        for (const int64_t id : {match.player_1_id(), match.player_2_id()})
            if (const auto participant = FindParticipant(id)) participant->AddScore(match);
    }
    // New tours are appended as the schedule names them, for example 2, 0, 1. NextTour relies on
    // rising numbers.
    std::ranges::stable_sort(_dailyGames, {}, &ChampionshipDailyGame::TourNumber);
}

void ChampionshipDivision::UpdateGame(const vamra::ScheduledMatch& match) {
    auto tour = std::ranges::find(_dailyGames, match.tour_number(), &ChampionshipDailyGame::TourNumber);
    if (tour == _dailyGames.end()) tour = _dailyGames.insert(tour, ChampionshipDailyGame{{}, match.tour_number()});
    // The matches of a tour share one date, that of the last one read.
    tour->Date = match.start_time();

    const int64_t first = match.player_1_id(), second = match.player_2_id();
    // The order of the sides is part of the key: 5 against 9 and 9 against 5 are two games, even
    // within one tour.
    auto game = std::ranges::find_if(tour->Games, [&](const DailyGameMatchResult& known) {
        return known.Team1.ProfileId == first && known.Team2.ProfileId == second;
    });
    // The participants linked here are shared with the table and updated in place, so a known game
    // sees their new data without a new lookup.
    if (game == tour->Games.end())
        game = tour->Games.insert(
            game, DailyGameMatchResult{{first, -1, FindParticipant(first)}, {second, -1, FindParticipant(second)}});
    // Without a result a new game keeps -1 on both sides and a known one keeps its scores.
    if (match.has_match_result()) game->UpdateScores(match.match_result());
}

// Update doesn't call this, so new members stand in the order of arrival until it is called. Equal
// places keep their order.
void ChampionshipDivision::SortParticipantsByPlace() {
    std::ranges::stable_sort(_participants, {}, &ChampionshipParticipant::Place);
}

void ChampionshipDivision::Clear() {
    _participants.clear();
    _dailyGames.clear();
}

const tables::DivisionsParams* ChampionshipDivision::Params() const {
    return Game::Parameters().ChampionshipParameters.GetDivision(DivisionId());
}
const tables::BaseDivisionsParams* ChampionshipDivision::BaseParams() const { return Params(); }

std::shared_ptr<ChampionshipParticipant> ChampionshipDivision::FindParticipant(int64_t profileId) const {
    const auto found = std::ranges::find(_participants, profileId, &ChampionshipParticipant::ProfileId);
    return found == _participants.end() ? nullptr : *found;
}

// Tours without a game of the user are skipped. If he has played tour 0, has no game in 1 and an
// open one in 2, the result is tour 2.
const ChampionshipDailyGame* ChampionshipDivision::NextTour() const {
    for (const ChampionshipDailyGame& tour : _dailyGames)
        if (const auto* game = tour.GetPlayerDailyGameMatchResult(); game && !game->IsMatchPlayed()) return &tour;
    return nullptr;
}

int ChampionshipDivision::DailyGameIndex() const {
    const ChampionshipDailyGame* tour = NextTour();
    // The number from the schedule, not an index into _dailyGames.
    return tour ? tour->TourNumber : -1;
}

const ChampionshipParticipant* ChampionshipDivision::Opponent() const {
    const ChampionshipDailyGame* tour = NextTour();
    if (!tour) return nullptr;
    // NextTour gives only tours that hold a game of the user, so the pointer is not null here.
    const DailyGameMatchResult& game = *tour->GetPlayerDailyGameMatchResult();
    // Null when the other club is not in the table; OpponentProfileId then gives no id, although a
    // match is due.
    return (game.Team1.ProfileId == UserProfileId() ? game.Team2 : game.Team1).Participant.get();
}

std::optional<int64_t> ChampionshipDivision::OpponentProfileId() const {
    const ChampionshipParticipant* opponent = Opponent();
    return opponent ? std::optional(opponent->ProfileId()) : std::nullopt;
}

}  // namespace client
