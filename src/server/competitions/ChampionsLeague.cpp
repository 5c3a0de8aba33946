/*
 * Runs a knock-out season on top of Division, which keeps the clock and the states, while the
 * bracket itself comes from Brackets. A ChampionsLeague object is built for one request; what
 * lasts is in the club's stored season. Qualify opens the way to Enter, Division then draws and
 * plays through the overrides, and Reward pays and opens the next registration. Two flags carry
 * the right to enter: `qualified` for the coming or running season, `qualified_again` for a place
 * earned while a season is still going on.
 */
#include "server/Features.h"
#include "server/competitions/Brackets.h"
#include "server/competitions/Division.h"
#include "server/economy/Quests.h"
#include "tables/Rows.h"

// The champions league: a knock-out for those who qualified in the championship. Its winners go on to the next
// division; all others must qualify anew.
namespace server {

namespace {
class ChampionsLeague : public Division {
public:
    explicit ChampionsLeague(Request& request)
        : Division(request, *request.club.mutable_competitions()->mutable_champions_league(),
                   {vamra::CHAMPIONS_LEAGUE, request.tables.ChampionsLeagueParameters.Options,
                    request.tables.ServerRules.Divisions.ChampionsLeague}) {}

    void BackToStart() {
        const auto* first = tables::FindRow(Table().Divisions, &tables::CLDivisionParams::StartDivision, 1);
        OpenRegistration(first ? first->DivisionID : 0);
        // A place earned during the old season counts from now on. For a new club both flags are
        // unset, so it starts unqualified.
        _season.set_qualified(_season.qualified_again());
    }

    void Qualify() {
        _season.set_qualified(true);
        // While a season is under way, `qualified` alone would be lost when BackToStart ends it.
        _season.set_qualified_again(State() != vamra::DIVISION_NONE);
        Announce();
    }

    vamra::ChampionsLeagueInfo Enter(const vamra::Formation& lineup) {
        if (_request.info.manager_level() < _request.tables.ManagerProgress.ChampionsLeagueUnlock)
            throw Refusal(vamra::NOT_ENOUGH_MANAGER_LEVEL, "the champions league is not open yet");
        // A division without rounds is refused here, before the season changes, because
        // DrawBracket throws on 0 rounds.
        if (!_season.qualified() || Params().Rounds.empty()) throw Refusal(vamra::WRONG_STAGE, "not qualified");
        const tables::DivisionRules& rules = _request.tables.ServerRules.Divisions;
        Register(lineup, rules.ChampionsLeagueFrom, rules.ChampionsLeagueBefore);
        return Info();
    }

    vamra::ChampionsLeagueInfo Info() const {
        vamra::ChampionsLeagueInfo info;
        FillPhase(info);
        info.set_champions_league_unlocked(_season.qualified());
        if (State() != vamra::DIVISION_NONE) info.set_finish_time(Closes(RoundsCount() - 1));
        return info;
    }

    vamra::ChampionsLeague Record() const {
        vamra::ChampionsLeague record;
        *record.mutable_general_info() = Info();
        if (_season.has_draw())
            *record.mutable_schedule() =
                ScheduleOf(_request, _season.draw(), RoundsCount(), [this](int round) { return Opens(round); });
        return record;
    }

    vamra::ChampionsLeagueReward Reward() {
        RequireState(vamra::DIVISION_REWARD);
        // Stages count down to 0, the final. Of 3 rounds with 1 won, lastStage is 1 and only stage
        // 2 is paid; with all 3 won it is -1 and stages 2, 1 and 0 are paid. This must come before
        // OpenRegistration, which clears the draw and changes the division that Params() reads.
        const int lastStage = RoundsCount() - 1 - RoundsWon(_request, _season.draw());
        Rewards given;
        for (int stage = RoundsCount() - 1; stage > lastStage; --stage)
            if (const auto* prize = Params().PrizeByRound(stage)) Give(_request, prize->Rewards, given);

        // If RoundWinners is 0, both finalists go up: the winner has -1 and the loser 0.
        // `qualified` stays set on this way, and a club with no higher division stays where it is.
        if (lastStage <= Table().Options.RoundWinners) {
            const auto* higher =
                tables::FindRow(Table().Divisions, &tables::CLDivisionParams::DivisionNum, Params().DivisionNum - 1);
            OpenRegistration(higher ? higher->DivisionID : _season.division_id());
        } else {
            BackToStart();
        }
        // Only after BackToStart, which has to read the flag.
        _season.set_qualified_again(false);
        vamra::ChampionsLeagueReward reward;
        *reward.mutable_resource_updates() = given.resources;
        *reward.mutable_packs() = given.packs;
        *reward.mutable_champions_league() = Info();
        return reward;
    }

private:
    const tables::ChampionsLeagueParameters& Table() const { return _request.tables.ChampionsLeagueParameters; }
    const tables::CLDivisionParams& Params() const {
        const auto* row = Table().GetDivision(_season.division_id());
        if (!row) throw Refusal(vamra::NOT_EXISTED_TOURNAMENT, "no such division");
        return *row;
    }

    // Division::Begin evaluates this before it touches mutable_draw(), so RoundsCount() still
    // finds no draw and takes the number from the table.
    Draw MakeDraw(uint64_t seed, double least, double most) const override {
        return DrawBracket(_request, seed, RoundsCount(), least, most);
    }
    int RoundsCount() const override {
        return _season.has_draw() ? Rounds(_season.draw()) : static_cast<int>(Params().Rounds.size());
    }
    int64_t Opponent() const override { return NextOpponent(_request, _season.draw()); }
    void Play(const OwnMatch& own) override {
        PlayNextRound(_request, *_season.mutable_draw(), own);
        if (own.played && own.played->Won()) Count(_request, tables::Action::ChampionsLeagueMatchWon);
    }
    void Announce() override { _request.Push("champions_league_updated_event", Record()); }
};

vamra::ChampionsLeagueInfo Register(Request& request, const vamra::ChampionsLeagueRegister& wish) {
    return ChampionsLeague(request).Enter(wish.formation());
}
}  // namespace

void QualifyForChampionsLeague(Request& request) { ChampionsLeague(request).Qualify(); }

void AddChampionsLeague(Commands& commands) {
    AddDivision<ChampionsLeague>(commands, vamra::CHAMPIONS_LEAGUE, "champions_league");
    commands.On("champions_league_register", Register);
    commands.ForNewClub([](Request& request) { ChampionsLeague(request).BackToStart(); });
    commands.AtLogin(
        [](Request& request) { *request.details.mutable_championsleague() = ChampionsLeague(request).Info(); });
}

}  // namespace server
