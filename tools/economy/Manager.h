#pragma once

#include "server/economy/Buildings.h"

#include <map>

namespace server {

// How somebody plays: when he looks in, and for how long.
struct Habit {
    struct Visit {
        int hour, minutes;
    };

    const char* name;
    std::vector<Visit> visits;
    bool buysTickets = false;  // With his boosters, instead of packs.
};
inline const Habit CASUAL{"Casual", {{8, 8}, {20, 8}}};

// A sensible player at the game server's own rules, without client and without files. He collects whatever waits,
// builds, teaches and trains whenever he can, signs those who improve his eleven, and plays in every competition that
// he has time for. The halves of his matches end by the engine's win chances, and nobody gets hurt.
class Manager {
public:
    Manager(const tables::Parameters& tables, Habit habit, uint64_t seed);  // Of a new club.
    Manager(const tables::Parameters& tables, Habit habit, Club club, int64_t now);

    void PlayDay();
    int64_t NextVisit() const;

    const Club& GetClub() const { return _club; }
    const vamra::DetailedProfile& Details() const { return _club.profile().detailed_profile(); }
    const vamra::ClubInfo& Info() const { return Details().club_info(); }
    int Best11() const;
    bool HasBuiltAll() { return IsBaseComplete(Request(_club, _tables, _now)); }

    struct Diary {
        int matches = 0, leagueMatches = 0, leagueWins = 0;
        std::map<vamra::ResourceType, int64_t> earned;
    } diary;

private:
    bool Do(const std::function<void(Request&)>& deed);
    bool Ask(std::string_view command, const Record& question = Empty());
    void Wait(int64_t until);

    void Collect();
    void Register();
    void Chores();
    void Sign();
    void Buy();
    void SellSurplus();
    void PickEleven();
    void Teach();
    void Train();
    void Build();

    void PlayMatch(int64_t end);
    bool Play(vamra::MatchType type, int64_t opponent);
    bool PlayRound(vamra::MatchType type, const DivisionSeason& season, const std::string& name);
    int64_t NextIn(const Draw& bracket);
    bool PlayTour();
    bool PlayCup(int64_t end);
    bool PlayLeague();

    bool StartClass(const vamra::Kicker& kicker, vamra::MasterClassType type);
    void EndClass(const vamra::Kicker& kicker);
    int RoomToGrow(const vamra::Kicker& kicker) const;  // In levels.
    double Worth(const vamra::Kicker& kicker) const;
    std::vector<vamra::Kicker> Ranked() const;  // The eleven first.
    std::vector<vamra::Kicker> Eleven() const;

    const tables::Parameters& _tables;
    Habit _habit;
    Club _club;
    int64_t _day, _now;
    bool _touredLast = false;
};

}  // namespace server
