#pragma once

#include "protocol/Values.h"
#include "server/competitions/Draws.h"

namespace server {

// A season of the championship or of the champions league, for the time of one request.
//
// Registration closes each midnight; from then on there is one round a day. The club's match can be started within its
// daily slot and joined for a little longer. After that, the saved lineup's strength and the seed decide it: so a
// season runs to its reward also while the player is away, and waits there for him.
class Division {
public:
    struct Kind {
        vamra::MatchType type;
        const tables::BaseOptionsParameter& options;
        const std::vector<tables::DivisionStrength>& strengths;
    };
    Division(Request& request, DivisionSeason& season, Kind kind) : _request(request), _season(season), _kind(kind) {}
    virtual ~Division() = default;

    void PassTime();
    void UpdateFormation(const vamra::Formation& lineup);
    vamra::ChampionshipOpponentInfo OpponentInfo() const;
    bool Watch(int64_t matchId);

    Fixture Offer(int64_t opponentId) const;
    std::optional<Fixture> Scheduled(int64_t matchId) const;
    void Finish(const Outcome& outcome);

protected:
    virtual Draw MakeDraw(uint64_t seed, double leastBest11, double mostBest11) const = 0;
    virtual int RoundsCount() const = 0;
    virtual int64_t Opponent() const = 0;  // In the next round; 0 when the club has no match in it.
    virtual void Play(const OwnMatch& own) = 0;
    virtual void Announce() = 0;  // Tells the client what has changed.

    void OpenRegistration(int divisionId);
    void Register(const vamra::Formation& lineup, tables::TimeSpan from, tables::TimeSpan before);
    void RequireState(vamra::DivisionState state) const;
    int64_t Opens(int round) const { return _season.start() + round * DAY_MS + _season.from(); }
    int64_t Closes(int round) const { return _season.start() + round * DAY_MS + _season.before(); }

    // The records of both competitions name these alike.
    template <class Record>
    void FillPhase(Record& record) const {
        record.set_division_id(_season.division_id());
        record.set_state(State());
        record.set_state_update_time(Deadline());
        record.set_match_id(_season.match_id());
        if (_season.has_lineup()) *record.mutable_self_formation() = _season.lineup();
    }
    vamra::DivisionState State() const { return static_cast<vamra::DivisionState>(_season.state()); }

    Request& _request;
    DivisionSeason& _season;

private:
    bool Step();
    void Begin();
    void EndRound(const Outcome* played);
    int64_t Deadline() const;
    Fixture NextFixture() const;
    vamra::Formation LineupToKickOff() const;
    int StrengthWithoutPlayer() const;

    Kind _kind;
};

// All that the two are asked alike, under wire names that begin with `prefix`.
template <class D>
void AddDivision(Commands& commands, vamra::MatchType type, const std::string& prefix) {
    commands.On(
        prefix + "_get", +[](Request& request, const Empty&) { return D(request).Record(); });
    commands.On(
        prefix + "_get_opponent", +[](Request& request, const Empty&) { return D(request).OpponentInfo(); });
    commands.On(
        prefix + "_reward", +[](Request& request, const Empty&) { return D(request).Reward(); });
    commands.On(
        prefix + "_update_formation",
        +[](Request& request, const vamra::Formation& lineup) { D(request).UpdateFormation(lineup); });
    commands.On(
        prefix + "_watch",
        +[](Request& request, const Int64Value& matchId) { return protocol::Bool(D(request).Watch(matchId.value())); });
    commands.AsTimePasses([](Request& request) { D(request).PassTime(); });
    commands.AddCompetition({
        type,
        [](Request& request, int64_t opponentId) { return D(request).Offer(opponentId); },
        [](Request& request, const Outcome& outcome, vamra::MatchFinish&) { D(request).Finish(outcome); },
        [](Request& request, int64_t matchId) { return D(request).Scheduled(matchId); },
        [](Request& request, const vamra::Formation& lineup) { D(request).UpdateFormation(lineup); },
    });
}

// For the best of the championship's first division.
void QualifyForChampionsLeague(Request& request);

}  // namespace server
