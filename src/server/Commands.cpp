/*
 * Gives the handlers what they share: a request bound to its club, weighted dice, numbered events
 * for the client and the table of commands. Each feature enters its handlers and steps into that
 * table in turn, and Find looks them up by their wire name. Requests share one table, which is
 * built when the first of them is made.
 */
#include "server/Commands.h"

#include "server/ClubStore.h"
#include "server/Features.h"

#include <algorithm>

namespace server {

namespace {
const Commands& TheCommands() {
    static const Commands all = AllCommands();
    return all;
}
}  // namespace

// Returns an index, or -1 where no weight is positive; negative weights count as 0. With weights
// 2, 0, 3 and a Unit() of 0.5, left starts at 2, stays at 0 after the first two and falls to -3 at
// index 2.
int Dice::Pick(std::span<const int> weights) {
    int64_t sum = 0;
    for (const int weight : weights) sum += std::max(weight, 0);
    if (sum <= 0) return -1;
    auto left = static_cast<int64_t>(Unit() * static_cast<double>(sum));
    for (size_t i = 0; i < weights.size(); ++i) {
        left -= std::max(weights[i], 0);
        if (left < 0) return static_cast<int>(i);
    }
    return -1;
}

Request::Request(Club& club, const tables::Parameters& tables, int64_t now, const ClubStore* clubs)
    : club(club), details(*club.mutable_profile()->mutable_detailed_profile()), info(*details.mutable_club_info()),
      tables(tables), commands(TheCommands()), now(now), dice(_dice), _dice(club.dice()), _clubs(clubs) {}

std::vector<const Club*> Request::AllClubs() const { return _clubs ? _clubs->All() : std::vector<const Club*>{&club}; }

vamra::Kicker& Request::Footballer(int id) {
    for (vamra::Kicker& kicker : *details.mutable_kickers())
        if (kicker.id() == id) return kicker;
    throw Refusal(vamra::UNKNOWN_KICKER, "no such footballer");
}

// The count is kept in the club, so numbers go on from one request to the next: after 41 comes 42.
void Request::Push(std::string_view command, const Record& event) {
    club.set_last_push(club.last_push() + 1);
    pushes.push_back({std::string(command), event.SerializeAsString(), club.last_push()});
}

const Commands::Handler* Commands::Find(std::string_view name) const {
    const auto found = _handlers.find(name);
    return found == _handlers.end() ? nullptr : &found->second;
}

// A name taken twice is a mistake in the program and throws, instead of one handler quietly hiding
// the other.
void Commands::Add(std::string_view name, Handler handler) {
    if (!_handlers.emplace(name, std::move(handler)).second)
        throw std::logic_error("two handlers for " + std::string(name));
}

// The order matters: steps are kept in the order in which they are added, and a step finds what
// the earlier ones left in the club.
Commands AllCommands() {
    Commands commands;
    AddAccounts(commands);
    AddNewClub(commands);
    AddMatches(commands);
    AddBotMatches(commands);
    AddBotMessages(commands);
    AddLeague(commands);
    AddLadder(commands);
    AddChampionship(commands);
    AddChampionsLeague(commands);
    AddWorldTour(commands);
    AddTournaments(commands);
    AddMarathons(commands);
    AddBuildings(commands);
    AddSponsorPacks(commands);
    AddSquad(commands);
    AddTraining(commands);
    AddClubProfile(commands);
    AddShop(commands);
    AddGifts(commands);
    AddTutorial(commands);
    AddQuests(commands);
    AddDebug(commands);
    return commands;
}

}  // namespace server
