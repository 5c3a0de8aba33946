/*
 * Holds the tournament tables and the calendar of events that open them. A tournament has tiers,
 * and a tier names a stage template and a difficulty by id; both lists are stored once in the
 * options. After linking, a query goes from tournament to tier, then by pointer to the stage and
 * its rounds. Events form a table of their own, refer to a tournament by id and add the dates.
 */
#pragma once

#include "tables/Rewards.h"
#include "tables/Times.h"

namespace tables {

struct PvPTournamentStagePrizeParameter {
    int Round = 0;
    std::vector<LeagueResourceParameter> Rewards;

    std::vector<LeagueResourceParameter> RewardsWithMultiplier(float multiplier) const;

    void Describe(auto& d) { d("Round", Round)("Rewards", Rewards); }
};

// A template for tiers: whatever is changed here applies to each tier that names its Id.
struct PvPTournamentStageParameter {
    int Id = 0;
    std::string Type;
    int64_t EntryPrice = 0;  // Tickets.
    int Participants = 0;
    std::vector<LeagueResourceParameter> OneTimeReward;
    std::vector<PvPTournamentStagePrizeParameter> Rounds;

    const LeagueResourceParameter* CurrentOneTimeReward(int league) const;
    // Returns nullptr for a round without a row.
    const PvPTournamentStagePrizeParameter* PrizeByRound(int round) const;

    void Describe(auto& d) {
        d("Id", Id)("Type", Type)("EntryPrice", EntryPrice)("Participants", Participants);
        d("OneTimeReward", OneTimeReward)("Rounds", Rounds);
    }
};

struct MatchingDifficulty {
    struct LeaguePower {
        int League = 0;
        int MinPRO = 0;  // Strength of a best eleven.

        void Describe(auto& d) { d("League", League)("MinPRO", MinPRO); }
    };
    int Id = 0;
    // Searched by league, so the order of the rows does not matter as long as each league occurs
    // once.
    std::vector<LeaguePower> Parameters;

    void Describe(auto& d) { d("Id", Id)("Parameters", Parameters); }
};

struct HappyTimeData {
    TimeSpan HappyTimeStart, HappyTimeEnd;

    std::chrono::seconds Start() const { return HappyTimeStart.value; }
    std::chrono::seconds End() const { return HappyTimeEnd.value; }
    // Both ends are excluded: a span from 18:00 to 20:00 starts to count at 18:00:01 and no longer
    // counts at 20:00:00. A span whose start is later than its end contains no time at all.
    bool Contains(std::chrono::seconds timeOfDay) const { return Start() < timeOfDay && timeOfDay < End(); }

    void Describe(auto& d) { d("HappyTimeStart", HappyTimeStart)("HappyTimeEnd", HappyTimeEnd); }
};

struct PvPTournamentOptionsParameter {
    int64_t TimeInBuilder = 0, TimeoutBeforeNextTime = 0, TimeInStatsScreen = 0;  // Seconds.
    int64_t TimeInRewardsScreen = 0, TimeInRewardsScreenTechWin = 0;
    // Tiers point into this list and the next one. Adding or removing rows after linking calls for
    // another UpdateStagesFromTemplates.
    std::vector<PvPTournamentStageParameter> StagesTemplates;
    // The type needs its namespace here because the member has the same name.
    std::vector<tables::MatchingDifficulty> MatchingDifficulty;
    float HappyTimeCoef = 0;
    std::vector<HappyTimeData> HappyTime;

    void Describe(auto& d) {
        d("TimeInBuilder", TimeInBuilder)("TimeoutBeforeNextTime", TimeoutBeforeNextTime);
        d("TimeInStatsScreen", TimeInStatsScreen)("TimeInRewardsScreen", TimeInRewardsScreen);
        d("TimeInRewardsScreenTechWin", TimeInRewardsScreenTechWin)("StagesTemplates", StagesTemplates);
        d("MatchingDifficulty", MatchingDifficulty)("HappyTimeCoef", HappyTimeCoef)("HappyTime", HappyTime);
    }
};

struct PvPTournamentTiersParameter {
    int Tier = 0;
    std::string Cup;
    // Ids of rows in MatchingDifficulty and StagesTemplates of the options, not positions in those
    // lists.
    int Difficulty = 0, StageTemplate = 0;

    // Both are found after reading; tiers that name the same template share it.
    const PvPTournamentStageParameter* Stage = nullptr;
    const MatchingDifficulty* Matching = nullptr;

    // A price of 0 can also mean that the tier is not linked or its template was not found.
    int64_t EntryPrice() const { return Stage ? Stage->EntryPrice : 0; }
    int GetCurrentDifficulty(int league) const;

    // Stage and Matching are left out because they are derived from the two ids.
    void Describe(auto& d) { d("Tier", Tier)("Cup", Cup)("Difficulty", Difficulty)("StageTemplate", StageTemplate); }
};

struct PvPTournamentParameter {
    int64_t Id = 0;
    std::string Name;
    std::vector<PvPTournamentTiersParameter> Tiers;

    const PvPTournamentTiersParameter* GetTierParameter(int tierNum) const;
    int GetMaxTierNumber() const;  // -1 without tiers.

    void Describe(auto& d) { d("Id", Id)("Name", Name)("Tiers", Tiers); }
};

// Copying this struct copies the tiers' pointers as they are, so the copy still refers to the
// templates of the source until it is linked itself.
struct PvPTournamentParameters {
    PvPTournamentOptionsParameter Options;
    std::vector<PvPTournamentParameter> Tournaments;

    const PvPTournamentParameter* GetTournamentParameters(int64_t id) const;
    // Returns nullptr when either the tournament or the tier is unknown.
    const PvPTournamentTiersParameter* GetTournamentParameters(int64_t id, int tier) const;

    // Once the table has its final place: the tiers point into it.
    void UpdateStagesFromTemplates();

    void Describe(auto& d) { d("Options", Options)("Tournaments", Tournaments); }
};

struct TournamentEventParam {
    int EventId = 0, TournamentId = 0;
    std::string PreviewShowDate, StartDate, StopDate;
    Moment PreviewShowDateTime, StartDateTime, StopDateTime;  // From the first faulty text on they stay 0.
    int RepeatDays = 0, Repeats = 0;  // The event comes again so many days later, so many times, under the next ids.

    // Seconds to a date, less than 0 once it is past. `now` is the server's time in ms.
    int64_t TimeToActivate(int64_t now) const { return (StartDateTime.ms - now) / 1000; }
    // Division drops the fraction toward zero, so 0 covers the last 999 ms before the date as well
    // as the first 999 ms after it. Use IsActive, which compares milliseconds, to decide whether
    // the event is open.
    int64_t TimeToEnd(int64_t now) const { return (StopDateTime.ms - now) / 1000; }
    // Spans the preview and the event itself, with both ends included.
    bool IsVisible(int64_t now) const { return PreviewShowDateTime.ms <= now && now <= StopDateTime.ms; }
    bool IsActive(int64_t now) const { return StartDateTime.ms <= now && now <= StopDateTime.ms; }
    void AfterReading();

    // Only the texts are described; the times come from them in AfterReading. A repetition keeps
    // the texts of its original, so its real dates are found only in the shifted times.
    void Describe(auto& d) {
        d("EventId", EventId)("TournamentId", TournamentId)("PreviewShowDate", PreviewShowDate);
        d("StartDate", StartDate)("StopDate", StopDate)("RepeatDays", RepeatDays)("Repeats", Repeats);
    }
};

struct TournamentsEventsParams {
    // Repetitions occupy ids too: event 7 with two repeats also takes 107 and 207, which no
    // written event may use.
    static constexpr int ID_STEP = 100;  // Between an event and its next repetition.

    // After reading, the repetitions stand behind all written events, so the list is not in order
    // of date.
    std::vector<TournamentEventParam> PvpTournamentsEvents;

    std::vector<const TournamentEventParam*> VisibleEvents(int64_t now) const;
    const TournamentEventParam* GetTournamentsEventsByEventId(int eventId) const;

    // Needs the times of its events already parsed, because it shifts those and not the texts.
    void AfterReading();
    void Describe(auto& d) { d("PvpTournamentsEvents", PvpTournamentsEvents); }
};

}  // namespace tables
