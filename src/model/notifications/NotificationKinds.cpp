#include "app/Game.h"
#include "app/GlobalTimer.h"
#include "model/GameRules.h"
#include "model/GameState.h"
#include "model/base/BuildingsManager.h"
#include "model/base/Complex.h"
#include "model/competitions/DivisionManagers.h"
#include "model/competitions/LeagueManager.h"
#include "model/competitions/MarathonsManager.h"
#include "model/competitions/PvPTournamentManager.h"
#include "model/notifications/LocalNotification.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TransferManager.h"
#include "tables/Parameters.h"

namespace client {

namespace {
using Timing = std::optional<LocalNotification>;
constexpr int64_t DAY_SECONDS = 24 * 60 * 60;

GameState& State() { return Game::State(); }

Timing When(bool holds, Moment time, std::optional<Moment> death = {}) {
    return holds ? Timing({nullptr, time, death}) : std::nullopt;
}
Timing InSeconds(double seconds, Moment now) { return When(seconds > 0, now + std::llround(seconds * 1000)); }

Moment Evening(Moment now, int daysAhead) {
    const Date today = LocalDate(now);
    return FromLocal({today.year, today.month, today.day + daysAhead, 20});
}

// Of the server's next day: what today brought he may have seen since midnight.
Timing NextServerMorning(Moment) {
    const Date today = UtcDate(Game::Timer().UnixTimeMs());
    return When(true, FromUtc({today.year, today.month, today.day + 1, 5}));
}

// A complex counts through its parts alone.
void ForEachSite(const auto& visit) {
    for (const auto& building : State().BuildingsManager().Buildings()) {
        const auto* complex = dynamic_cast<const Complex*>(building.get());
        if (!complex) visit(*building, State().CheckUpgradeBuilding(*building));
        for (size_t part = 0; complex && part < complex->ComplexParts().size(); ++part)
            visit(*complex->ComplexParts()[part], State().CheckUpgradeComplexPart(*complex->ComplexParts()[part]));
    }
}

Timing BuildingComplete(Moment now) {
    int64_t longest = 0;
    ForEachSite([&](const IBuildableItem& site, ShopProblems) { longest = std::max(longest, site.BuildTimeLeft()); });
    return InSeconds(static_cast<double>(longest), now);
}

Timing CanStartBuild(Moment now) {
    bool any = false;
    ForEachSite([&any](const IBuildableItem&, ShopProblems problems) { any |= problems == ShopProblems::None; });
    return When(any, now);
}

Timing FillComplex(Moment now) {
    double hours = 0;
    for (const auto& building : State().BuildingsManager().Buildings())
        if (const auto* complex = dynamic_cast<const Complex*>(building.get()); complex && complex->TotalGrowth() > 0)
            hours = std::max<double>(hours, complex->TimeUntilFull());
    return InSeconds(hours * 3600, now);
}

Timing CanOpenSponsorPack(Moment now) {
    const auto& packs = State().SponsorPacksManager().SponsorPacks();
    const auto waits = [](const auto& pack) { return GetPackState(*pack) == PackState::OpeningNotStarted; };
    return When(!packs.empty() && std::ranges::all_of(packs, waits), now);
}

Timing SponsorPackOpen(Moment now) {
    int64_t longest = 0;
    for (const auto& pack : State().SponsorPacksManager().SponsorPacks())
        if (GetPackState(*pack) == PackState::OpeningInProgress) longest = std::max(longest, GetOpenTimeLeft(*pack));
    return InSeconds(static_cast<double>(longest), now);
}

Timing GoodTransfer(Moment now) {
    const auto raisesTeam = [](const PlayerPtr& player) { return State().Team().GetSkillWithPlayer(player) >= 1; };
    return When(std::ranges::any_of(State().Transfer().Players(), raisesTeam), now,
                now + State().Transfer().TimeLeft() * 1000);
}

Timing CompleteTask(Moment now) {
    const QuestsManager& quests = State().Quests();
    const auto lasts = [](const auto& quest) { return quest->Completed() && quest->Type() != vamra::DAILY; };
    std::optional<Moment> death;
    if (std::ranges::none_of(quests.ActiveQuests(), lasts)) death = now + quests.DailyQuestsTimeLeft() * 1000;
    return When(quests.TotalCompletedQuests() >= 1, now, death);
}

Timing NotCompletedDailyTasks(Moment now) {
    const QuestsManager& quests = State().Quests();
    return When(quests.DailyQuestsRewardedCount() < quests.DailyQuestsTotalCount(), Evening(now, 0),
                now + quests.DailyQuestsTimeLeft() * 1000);
}

template <bool hasPlayed>
Timing SeasonEnd(Moment) {
    const LeagueManager& league = State().LeagueManager();
    return When(league.IsInActiveSeason() == hasPlayed, league.SeasonEndDate(), league.SeasonEndDate());
}

const ChampionshipDivision& Championship() { return State().ChampionshipManager().Division(); }
const ChampionsLeagueDivision& ChampionsLeague() { return State().ChampionsLeagueManager().Division(); }

Timing ChampionshipDay(int64_t index) {
    const auto& days = Championship().DailyGames();
    if (!IsChampionshipUnlock() || index < 0 || index >= std::ssize(days)) return std::nullopt;
    return When(true, days[static_cast<size_t>(index)].Date);
}

Timing ChampionshipEndRegistration(Moment) {
    const bool mayRegister = Championship().DailyGames().empty() && Championship().State() == vamra::DIVISION_NONE;
    return When(IsChampionshipUnlock() && mayRegister, Championship().Time());
}

Timing ChampionsLeagueCollectReward(Moment) {
    const ChampionsLeagueDivision& league = ChampionsLeague();
    const bool hasPrize = league.Params() && league.PlayerLastStage() < std::ssize(league.Params()->Rounds) - 1;
    return When(IsChampionsLeagueUnlock() && hasPrize, league.CLFinishTime());
}

Timing ChampionsLeagueEndRegistration(Moment) {
    const ChampionsLeagueDivision& league = ChampionsLeague();
    return When(IsChampionsLeagueUnlock() && league.ChampionsLeagueUnlocked() && league.State() == vamra::DIVISION_NONE,
                league.Time());
}

// The next match's deadline, which is at the same time each day. Until that match opens, `Time` tells when it will.
Timing ChampionsLeagueStartMatch(Moment) {
    const ChampionsLeagueDivision& league = ChampionsLeague();
    return When(IsChampionsLeagueUnlock() && league.State() == vamra::DIVISION_PLAY,
                league.Time() + (league.CLFinishTime() - league.Time()) % (DAY_SECONDS * 1000));
}

template <int fewestClaimed, int mostClaimed, bool isEnding>
Timing MarathonGoesOn(Moment now) {
    const auto fits = [](const std::shared_ptr<Marathon>& marathon) {
        const int claimed = marathon->ClaimedRewardCount();
        const int64_t left = marathon->FinishTimeLeft();
        return !marathon->Rewarded() && claimed >= fewestClaimed && claimed <= mostClaimed &&
               (isEnding ? left < DAY_SECONDS : left > DAY_SECONDS);
    };
    const auto& marathons = State().MarathonsManager().CurrentActiveMarathons();
    const auto found = std::ranges::find_if(marathons, fits);
    if (found == marathons.end()) return std::nullopt;
    return When(true, now, now + (*found)->FinishTimeLeft() * 1000);
}

// Of bronze and silver he is reminded after an event's first day, of gold on its last.
template <int tierWon, int tickets>
Timing NoCup(Moment now) {
    const auto fits = [now](const tables::TournamentEventParam* event) {
        return TierWon(event->EventId) == tierWon &&
               (tierWon == 2 ? event->TimeToEnd(now) < DAY_SECONDS : -event->TimeToActivate(now) > DAY_SECONDS);
    };
    const auto events = Game::Parameters().TouramentEventsParam.VisibleEvents(Game::Timer().UnixTimeMs());
    const auto found = std::ranges::find_if(events, fits);
    if (found == events.end()) return std::nullopt;
    return When(IsPvPTournamentUnlock() && State().GetResourceCount(vamra::TICKET) >= tickets, now,
                (*found)->StopDateTime.ms);
}

Timing HappyTimeStartsSoon(Moment now) {
    const Moment start = now + PvPTournamentManager::GetNextHappyTimeStart().value_or(0) * 1000;
    const auto isOn = [start](const tables::TournamentEventParam& event) { return event.IsActive(start); };
    const auto& events = Game::Parameters().TouramentEventsParam.PvpTournamentsEvents;
    return When(IsPvPTournamentUnlock() && std::ranges::any_of(events, isOn), start);
}
}  // namespace

NotificationRule FindNotificationRule(std::string_view notificationClass) {
    static const std::map<std::string_view, NotificationRule> RULES = {
        {"BuildingComplete", BuildingComplete},
        {"CanOpenSponsorPack", CanOpenSponsorPack},
        {"CanStartBuild", CanStartBuild},
        {"CanTakeSeasonReward", [](Moment now) { return When(State().LeagueManager().SeasonRewardWaiting(), now); }},
        {"ChampionsLeagueCollectReward", ChampionsLeagueCollectReward},
        {"ChampionsLeagueEndRegistration", ChampionsLeagueEndRegistration},
        {"ChampionsLeagueStartMatch", ChampionsLeagueStartMatch},
        {"ChampionshipCollectReward",
         [](Moment) { return ChampionshipDay(std::ssize(Championship().DailyGames()) - 1); }},
        {"ChampionshipEndRegistration", ChampionshipEndRegistration},
        {"ChampionshipStartMatch", [](Moment) { return ChampionshipDay(Championship().DailyGameIndex()); }},
        {"CompleteTask", CompleteTask},
        {"DebugNotification", [](Moment now) { return When(true, now); }},
        {"FillComplex", FillComplex},
        {"GoodTransfer", GoodTransfer},
        {"HappyTimeStartsSoon", HappyTimeStartsSoon},
        {"ManagerLvlLessThenThree", [](Moment now) { return When(Game::ClubInfo().manager_level() < 3, now); }},
        {"ManagerLvlLessThenTwo", [](Moment now) { return When(Game::ClubInfo().manager_level() < 2, now); }},
        {"MarathonHaveFourRewardEnding", MarathonGoesOn<4, INT32_MAX, true>},
        {"MarathonHaveFourRewardNotEnding", MarathonGoesOn<4, INT32_MAX, false>},
        {"MarathonHaveOneRewardEnding", MarathonGoesOn<1, 3, true>},
        {"MarathonHaveOneRewardNotEnding", MarathonGoesOn<1, 3, false>},
        {"NewRewards", NextServerMorning},
        {"NewTasks", NextServerMorning},
        {"NewTransfer", NextServerMorning},
        {"NoBronzeCup", NoCup<0, 2>},
        {"NoSilverCup", NoCup<1, 4>},
        {"NoGoldCup", NoCup<2, 7>},
        {"NotCompletedDailyTasks", NotCompletedDailyTasks},
        {"NotPlayedInCurrentSeason", SeasonEnd<false>},
        {"SeasonIsEnding", SeasonEnd<true>},
        {"SevenDaysLeft", [](Moment now) { return When(true, Evening(now, 7)); }},
        {"SponsorPackOpen", SponsorPackOpen},
        {"ThreeDaysLeft", [](Moment now) { return When(true, Evening(now, 3)); }},
    };
    const auto found = RULES.find(notificationClass);
    return found == RULES.end() ? nullptr : found->second;
}

}  // namespace client
