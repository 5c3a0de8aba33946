#pragma once

#include "server/Commands.h"

#include <map>

namespace server {

// How somebody plays: when he looks in, and how many league matches he plays each time.
struct Habit {
    const char* name;
    std::vector<int> hours;
    int matches;
};
inline const Habit CASUAL{"Casual", {8, 20}, 2}, EAGER{"Eager", {7, 10, 13, 18, 22}, 3};

// A sensible player at the game server's own rules, without client and without files. He collects whatever waits,
// builds and trains whenever he can, and signs those who improve his eleven. He plays the league only, and its halves
// end by the engine's win chances.
class Manager {
public:
    Manager(const tables::Parameters& tables, Habit habit, uint64_t seed);  // Of a new club.
    Manager(const tables::Parameters& tables, Habit habit, Club club, int64_t now);

    void PlayDay();
    int64_t NextVisit() const;

    const Club& GetClub() const { return _club; }
    const vamra::DetailedProfile& Details() const { return _club.profile().detailed_profile(); }
    int Best11() const;

    int played = 0, won = 0;
    std::map<vamra::ResourceType, int64_t> earned;

private:
    void Do(const std::function<void(Request&)>& deed);
    void Ask(std::string_view command, const Record& question = Empty());
    void Wait(int64_t until);

    void Chores();
    void Collect();
    void Sign();
    void SellSurplus();
    void PickEleven();
    void Teach();
    void Train();
    void Build();
    void PlayMatch();

    double Worth(const vamra::Kicker& kicker) const;
    std::vector<vamra::Kicker> Ranked() const;  // The eleven first.

    const tables::Parameters& _tables;
    Habit _habit;
    Club _club;
    int64_t _day, _now;
};

}  // namespace server
