/*
 * Keeps the footballers of a club: gives them ids and shirt numbers, hurts and heals them, ages
 * them, and packs them into a Team for a match. The kickers live in the request's details and the
 * id counter in its club, so the functions change the request in place. The two Require functions
 * change nothing and throw; callers run them before they take payment or touch the squad.
 */
#include "server/squad/Squad.h"

#include "server/matches/Matches.h"
#include "server/squad/Footballers.h"
#include "server/squad/Lineups.h"

#include <set>

namespace server {

using namespace vamra;

namespace {
// Number 1 is kept for a goalkeeper.
int FreeNumber(const Kickers& squad, Position position) {
    std::set<int> worn;
    for (const Kicker& kicker : squad) worn.insert(kicker.number());
    // With 2, 3 and 5 worn, a field player gets 4. A second goalkeeper finds 1 taken and gets 4
    // too.
    int number = position == GK ? 1 : 2;
    while (worn.contains(number)) ++number;
    return number;
}
}  // namespace

// The counter only goes up, so the id of a man who was sold is not given again. Market offers draw
// from it too.
int NewId(Request& request) {
    SquadState& squad = *request.club.mutable_squad();
    squad.set_last_id(squad.last_id() + 1);
    return squad.last_id();
}

Kicker& AddToSquad(Request& request, Kicker kicker) {
    kicker.set_id(NewId(request));
    // Must run before he is added, or his own old number would count as worn.
    kicker.set_number(FreeNumber(request.details.kickers(), kicker.position()));
    return *request.details.add_kickers() = std::move(kicker);
}

void RequireRoomInSquad(Request& request) {
    if (request.details.kickers_size() >= request.tables.PlayersGenerationParams.Options.PlayersTransferLimit)
        throw Refusal(TRANSFER_LIMIT_REACHECD, "the squad is full");
}

void RequireNoMatch(const Request& request) {
    if (MatchUnderWay(request)) throw Refusal(HAS_ACTIVE_CHAMP_MATCH, "a match is under way");
}

InjuryKicker Injure(Request& request, Kicker& kicker, InjuryType injury) {
    const tables::InjuryRules& rules = request.tables.ServerRules.Injuries;
    kicker.set_injury(injury);
    // Rules are in seconds, times in milliseconds: 60 seconds from 1000000 end at 1060000. Healing
    // sets the time to 0.
    kicker.set_injury_update_time(
        injury == NONE ? 0 : request.now + 1000 * (injury == HEAVY ? rules.HeavySeconds : rules.LightSeconds));
    InjuryKicker news;
    news.set_kicker_id(kicker.id());
    news.set_injury(injury);
    news.set_injury_update_time(kicker.injury_update_time());
    return news;
}

UpdatedKickers AgeSquad(Request& request) {
    const int oldest = request.tables.PlayersGenerationParams.Options.OldestAge();
    UpdatedKickers aged;
    for (Kicker& kicker : *request.details.mutable_kickers()) {
        // His age before this birthday decides, so he first loses skill in the season after he
        // reaches the oldest age.
        if (kicker.age() >= oldest) {
            Skills skills = SkillsOf(kicker.skill(), kicker.position());
            // With a loss of 3, a skill of 40 becomes 37 and one of 2 stops at 1.
            for (int& skill : skills) skill = std::max(skill - request.tables.ServerRules.Footballers.VeteranLoss, 1);
            Kicker weaker = kicker;
            SetSkills(*weaker.mutable_skill(), kicker.position(), skills);
            // Every lost point counts against his strength, which must stay a positive number.
            if (request.tables.PlayersProgress.GetStrength(weaker) >= 1) kicker = weaker;
        }
        kicker.set_age(kicker.age() + 1);
        *aged.add_updated_kickers() = kicker;
    }
    return aged;
}

// Not const, because SavedLineup adds an empty lineup when the club has none of this source.
Team OwnTeam(Request& request, FormationSource lineup) {
    Team team;
    team.set_profile_id(request.details.profile_id());
    team.set_country_id(request.info.country_id());
    team.set_name(request.details.display_name());
    *team.mutable_tshirt() = request.details.tshirt();
    *team.mutable_kickers() = request.details.kickers();
    team.set_manager_level(request.info.manager_level());
    team.set_vip_level(request.info.vip_level());
    *team.mutable_formation() = SavedLineup(request, lineup);
    return team;
}

}  // namespace server
