// What a window promises is what is paid, in whatever league the club is by then.
#include "model/CurrentRows.h"
#include "model/competitions/CompetitionRows.h"
#include "model/competitions/MarathonsManager.h"
#include "server/competitions/WorldTour.h"
#include "tests/model/Competitions.h"

#include <map>

namespace client {
namespace {

using Amounts = std::map<vamra::ResourceType, int64_t>;

// As a reward box adds them up; a pack brings what its own window says.
template <class Rows>
Amounts Shown(const Rows& rows) {
    Amounts shown;
    for (const tables::ResourcesParameter& row : rows) {
        if (row.IsResourceType()) {
            shown[row.ResourceType()] += row.Amount;
            continue;
        }
        const auto& pack = *Game::Parameters().PacksParameters.GetShopPack(static_cast<int>(row.Amount));
        for (const auto& [type, amount] : Shown(GetReward(pack).guaranteed)) shown[type] += amount;
    }
    return shown;
}

Amounts Paid(const vamra::ResourceUpdateList& list) {
    Amounts paid;
    for (const vamra::ResourceUpdate& update : list.resource_updates())
        if (update.type() != vamra::ELO) paid[update.type()] += update.delta();
    return paid;
}
Amounts Paid(const vamra::MatchFinish& finish) {
    Amounts paid = Paid(finish.resource_updates());
    for (const auto& [type, amount] : Paid(finish.shop_pack_reward().resource_updates())) paid[type] += amount;
    return paid;
}

class Prizes : public Competitions, public testing::WithParamInterface<int> {
protected:
    Prizes() {
        game.Change([](server::Request& request) {
            // Won in the first league, to be opened in another.
            for (const tables::SponsorPack& row : request.tables.PacksParameters.SponsorPacks) {
                vamra::SponsorPack& pack = *request.details.add_sponsor_packs();
                pack.set_index_in_player_packs_list(request.details.sponsor_packs_size() - 1);
                pack.set_pack_id(row.Id);
                pack.set_league_id(request.League());
                pack.set_open_time(request.now);
            }
            vamra::ProfilePvPLeague& standing = *request.details.mutable_pvp_league();
            standing.set_league_level(GetParam());
            standing.set_elo(request.tables.LeaguesParameters.GetLeagueParam(GetParam())->MinPoints);
            for (int country = 0; country < 3; ++country) server::WinCountry(request);  // The next one gives a pack.
            for (vamra::MarathonData& run : *request.details.mutable_marathons_info()->mutable_marathons()) {
                run.set_start_time(request.now);
                run.set_stop_time(request.now + server::DAY_MS);
                run.set_score(1'000'000);
            }
        });
        game.LogIn();
    }
};

TEST_P(Prizes, OfMatchesAndCompetitions) {
    const int64_t bot = game.Ask<vamra::PvpBotsResponse>(ServerCmd::PvpLeagueFindBot)->bots(1).id();
    const Amounts win = Shown(game.Tables().LeaguesParameters.GetLeagueParam(GetParam())->Rewards);
    EXPECT_EQ(Paid(*Play(vamra::PVP_LEAGUE, bot, 1, 0)), win);

    game.Ask(ServerCmd::WorldTournamentSchedule);
    for (int stage = 2; stage >= 0; --stage) {
        const Amounts shown =
            Shown(State().WorldTournamentManager().CurrentTournamentParam()->GetRound(stage)->Rewards);
        EXPECT_EQ(Paid(*PlayOnTour(1, 0)), shown) << "world tour, stage " << stage;
    }

    PlayChampionshipSeason(2, 0);
    const Amounts first = Shown(GetSortedRewards(*Championship().Params()).at(0));
    EXPECT_EQ(Paid(game.Ask<vamra::ChampionshipReward>(ServerCmd::ChampionshipReward)->resource_updates()), first);
}

TEST_P(Prizes, OfSponsorsMarathonsAndTheCalendar) {
    for (int slot = 0; const tables::SponsorPack& row : game.Tables().PacksParameters.SponsorPacks) {
        const auto answer = game.Ask<vamra::SponsorPackCollectResult>(ServerCmd::SPackCollect, protocol::Int32(slot++));
        const tables::PackReward reward = GetReward(row);
        Amounts paid = Paid(answer->resource_updates());
        for (const auto& [type, amount] : Shown(reward.possible)) {
            const auto luck = paid.extract(type);
            EXPECT_TRUE(!luck || luck.mapped() == amount) << type;
        }
        EXPECT_EQ(paid, Shown(reward.guaranteed)) << "sponsor pack " << row.Id;
    }
    for (const auto& marathon : State().MarathonsManager().Marathons())
        for (const auto& threshold : marathon->Params().Thresholds) {
            const Amounts shown = Shown(std::array{*GetCurrentLeagueReward(threshold)});
            const auto given =
                game.Ask<vamra::ScoreStepRewards>(ServerCmd::MarathonReward, protocol::Int32(marathon->EventID()));
            EXPECT_EQ(Paid(given->resources()), shown) << marathon->ID() << ", " << threshold.Score;
        }
    vamra::DailyRewardRequest claim;
    claim.set_type(vamra::DAILY_LOGIN);
    for (int day = 1; day <= 7; ++day, game.Advance(LocalGame::DAY)) {
        const auto& calendar = game.Tables().DailyLoginParams.GetItemParams(vamra::DAILY_LOGIN)->Tiers.at(0);
        const Amounts shown = Shown(std::array{GetRewardByDay(calendar, day)});
        EXPECT_EQ(Paid(game.Ask<vamra::DailyRewardResponse>(ServerCmd::RewardDailyLogin, claim)->resources()), shown);
    }
}

INSTANTIATE_TEST_SUITE_P(InLeague, Prizes, testing::Values(1, 4, 10), testing::PrintToStringParamName());

TEST_F(Competitions, ATournamentKeepsThePrizesOfHappyTime) {
    game.Advance(5.975 * LocalGame::HOUR);  // Happy time ends in a minute and a half.
    JoinTournament(1);
    for (int stage = 2; stage > 0; --stage) {
        game.Restart();
        PvPTournamentManager& cup = State().PvPTournamentManager();
        cup.Restore(game.Ask<vamra::PvPTournament>(ServerCmd::PvpTournamentSchedule));
        EXPECT_EQ(PvPTournamentManager::IsHappyTime(), stage == 2);
        EXPECT_EQ(cup.PrizeMultiplier(), 1.5f);
        const auto& prize = *cup.CurrentTournamentTierParam()->Stage->PrizeByRound(stage);
        const Amounts shown = Shown(RewardsWithMultiplier(prize, cup.PrizeMultiplier()));
        EXPECT_EQ(Paid(*Play(vamra::PVP_TOURNAMENT, cup.PlayerOpponent()->ProfileID(), 1, 0)), shown);
        SetOpponentCame(true);
        while (PvPTournamentManager::IsHappyTime()) game.Advance(30);
    }
}

}  // namespace
}  // namespace client
