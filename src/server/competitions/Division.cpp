/*
 * Drives one season of a competition through its phases by the clock. DIVISION_NONE takes
 * registrations, DIVISION_REGISTERED waits for the start, DIVISION_PLAY goes round by round,
 * DIVISION_WAIT_FINISH waits out the rounds without the player, and DIVISION_REWARD lasts until
 * the derived class pays and calls OpenRegistration. The phases move on when PassTime or Finish is
 * called, and these catch up on whatever has fallen due. Derived classes supply the draw, the
 * opponent, the play and the news.
 */
#include "server/competitions/Division.h"

#include "server/squad/Lineups.h"
#include "tables/Rows.h"

namespace server {

namespace {
constexpr int ELEVEN = 11;
constexpr int OUT_OF_POSITION = 2;  // The match engine takes as much from each of his skills: two levels' worth.

int64_t Milliseconds(tables::TimeSpan span) { return span.value.count() * 1000; }
}  // namespace

void Division::OpenRegistration(int divisionId) {
    _season.set_division_id(divisionId);
    _season.set_state(vamra::DIVISION_NONE);
    _season.set_start(NextMidnight(_request.now));
    _season.clear_draw();
    _season.set_round(0);
}

void Division::RequireState(vamra::DivisionState state) const {
    if (State() != state) throw Refusal(vamra::WRONG_STAGE, "the season is in another phase");
}

// UpdateFormation comes before the state is set, so a lineup that is refused leaves the club
// unregistered.
void Division::Register(const vamra::Formation& lineup, tables::TimeSpan from, tables::TimeSpan before) {
    RequireState(vamra::DIVISION_NONE);
    UpdateFormation(lineup);
    _season.set_state(vamra::DIVISION_REGISTERED);
    _season.set_from(Milliseconds(from));
    // A window that ends no later than it begins runs past midnight: from 22:00 to 2:00 is stored
    // as 22 to 26 hours.
    _season.set_before(Milliseconds(before) + (before <= from ? DAY_MS : 0));
}

// In any phase: the lineup may have crossed the news of the next one on the line.
void Division::UpdateFormation(const vamra::Formation& lineup) {
    CheckLineup(lineup, _request.details.kickers());
    *_season.mutable_lineup() = lineup;
}

void Division::PassTime() {
    bool changed = false;
    while (Step()) changed = true;
    if (changed) Announce();
}

// Does the next thing that is due.
bool Division::Step() {
    // DIVISION_REWARD waits for the player, not for the clock. Each path that returns true has to
    // change the state or move the deadline, or PassTime would never come to an end.
    if (State() == vamra::DIVISION_REWARD || _request.now < Deadline()) return false;
    if (State() == vamra::DIVISION_NONE) {
        _season.set_start(NextMidnight(_request.now));
    } else if (State() == vamra::DIVISION_REGISTERED) {
        Begin();
    } else if (State() == vamra::DIVISION_WAIT_FINISH) {
        while (State() == vamra::DIVISION_WAIT_FINISH) EndRound(nullptr);
    } else if (_season.match_id() == 0) {
        _season.set_match_id(NewMatchId(_request));
    } else {
        const int64_t lastCall = Deadline() + 1000 * _request.tables.ServerRules.Divisions.WatchSeconds;
        // Deadline() is the close of the round here. A match still being played is left alone; its
        // result arrives through Finish.
        if (_request.now < lastCall || MatchUnderWay(_request, _season.match_id())) return false;
        EndRound(nullptr);
    }
    return true;
}

int64_t Division::Deadline() const {
    if (State() == vamra::DIVISION_NONE || State() == vamra::DIVISION_REGISTERED) return _season.start();
    // Once the player is out, the rest waits for the close of the last round and is then played in
    // one go.
    if (State() != vamra::DIVISION_PLAY) return Closes(RoundsCount() - 1);
    // An id means that the round has opened, so what comes next is its close.
    return _season.match_id() ? Closes(_season.round()) : Opens(_season.round());
}

void Division::Begin() {
    const auto* row = tables::FindRow(_kind.strengths, &tables::DivisionStrength::Division, _season.division_id());
    const tables::DivisionStrength share = row ? *row : tables::DivisionStrength();
    const double best11 = Best11(_request.tables, _request.details.kickers());
    // The type goes in so that two competitions starting at the same midnight don't share their
    // dice.
    const uint64_t seed = FixedDice(_request.club.create_date(), _season.start(), _kind.type).Next();
    *_season.mutable_draw() = MakeDraw(seed, best11 * share.Least, best11 * share.Most);
    _season.set_state(vamra::DIVISION_PLAY);
}

void Division::EndRound(const Outcome* played) {
    Play({played, played ? 1 : StrengthWithoutPlayer()});
    _season.set_match_id(0);
    // Only after Play, which may need the old number to find its pairings. The test for the last
    // round comes before Opponent(), since there are no pairings beyond it; an opponent of 0 means
    // that the player is out.
    _season.set_round(_season.round() + 1);
    if (_season.round() >= RoundsCount())
        _season.set_state(vamra::DIVISION_REWARD);
    else if (Opponent() == 0)
        _season.set_state(vamra::DIVISION_WAIT_FINISH);
}

// Empty while the club has no match ahead, which the client may not have heard yet.
vamra::ChampionshipOpponentInfo Division::OpponentInfo() const {
    vamra::ChampionshipOpponentInfo info;
    info.set_division_id(_season.division_id());
    if (State() != vamra::DIVISION_PLAY) return info;
    info.set_tour_number(_season.round());
    info.set_match_start_time(Closes(_season.round()));
    *info.mutable_opponent_info() = ClubIn(_request, _season.draw(), Opponent());
    return info;
}

Fixture Division::NextFixture() const {
    return {.opponent = BotTeam(_request.tables, BotIn(_season.draw(), Opponent())),
            .matchId = _season.match_id(),
            .lineupDeadline = Closes(_season.round()),
            .breakSeconds = _kind.options.TimeoutBeforeNextTime,
            .patienceSeconds = _request.tables.ServerRules.Divisions.PatienceSeconds};
}

Fixture Division::Offer(int64_t opponentId) const {
    RequireState(vamra::DIVISION_PLAY);
    if (opponentId != Opponent()) throw Refusal(vamra::WRONG_TOUR_NUMBER, "not the next opponent");
    return NextFixture();
}

std::optional<Fixture> Division::Scheduled(int64_t matchId) const {
    // Between rounds the season's id is 0, so a request for 0 would match without the first test.
    if (matchId == 0 || matchId != _season.match_id()) return std::nullopt;
    return NextFixture();
}

bool Division::Watch(int64_t matchId) {
    const auto fixture = Scheduled(matchId);
    return fixture && (MatchUnderWay(_request, matchId) || KickOff(_request, _kind.type, *fixture, LineupToKickOff()));
}

// Footballers may have left since the lineup was saved.
vamra::Formation Division::LineupToKickOff() const {
    vamra::Formation lineup = _season.lineup();
    const Kickers& squad = _request.details.kickers();
    const auto gone = [&](int id) { return std::ranges::count(squad, id, &vamra::Kicker::id) == 0; };
    const auto& field = lineup.players_on_field();
    // The saved field is kept only if all eleven are still in the squad. Otherwise the best lineup
    // takes over, with the saved key and any saved strategy.
    if (field.size() == ELEVEN && std::ranges::none_of(field, gone, &vamra::Formation::PlayersOnFieldEntry::key)) {
        // The builder edits only the field: bench and takers follow from it.
        const auto rests = [&](int id) { return !protocol::Find(field, id); };
        lineup.clear_players_in_reserve();
        for (const vamra::Kicker& kicker : squad)
            if (rests(kicker.id())) lineup.add_players_in_reserve(kicker.id());
        for (auto* takers : protocol::RoleLists(*lineup.mutable_roles()))
            takers->erase(std::ranges::remove_if(*takers, rests).begin(), takers->end());
        return lineup;
    }
    vamra::Formation best = BestLineup(_request.tables, squad);
    *best.mutable_key() = lineup.key();
    if (lineup.has_strategy()) *best.mutable_strategy() = lineup.strategy();
    return best;
}

// Injuries don't count: the club enters with everybody fit.
int Division::StrengthWithoutPlayer() const {
    const vamra::Formation lineup = LineupToKickOff();
    int strength = 0;
    for (const auto& entry : lineup.players_on_field()) {
        const vamra::Kicker& kicker = _request.Footballer(entry.key());
        const vamra::Position position = protocol::Primary(entry.value());
        strength += _request.tables.PlayersProgress.GetStrength(kicker);
        // The combination position costs nothing; in any other one a footballer of strength 70
        // counts as 68.
        if (position != kicker.position() && position != kicker.combination()) strength -= OUT_OF_POSITION;
    }
    return std::max(strength, 1);
}

void Division::Finish(const Outcome& outcome) {
    // Step is called here rather than PassTime, as the news goes out in any case and should go out
    // once.
    EndRound(&outcome);
    while (Step()) continue;
    Announce();
}

}  // namespace server
