/*
 * Rewrites those parts of a randomly filled request that have to agree with the club's state. Fit
 * first goes by the request's type and calls the FitRecord made for it; then it sets lone numbers
 * and texts, whose meaning depends on the command's name. The functions read the club, its running
 * match and the tables through the Situation and change nothing but the request. Lineup, opponent
 * and season follow the same wantedMatch, so that they suit each other. Where several values would
 * fit, Roll chooses.
 */
#include "Fitting.h"

#include "server/matches/Matches.h"
#include "server/squad/Lineups.h"

namespace fuzz {

using namespace server;

namespace {
// An empty record when there is none.
template <class T>
const T& AnyOf(const google::protobuf::RepeatedPtrField<T>& records) {
    // The default instance lives as long as the program, so the reference is good in both cases;
    // otherwise it is good as long as the list is unchanged.
    return records.empty() ? T::default_instance() : records[static_cast<int>(Roll(records.size()))];
}

// The first who meets the condition, or else anybody, so that the command is still tried and can
// be refused. A number serves as a condition too: skill_points holds when it is not 0.
template <class Holds>
const vamra::Kicker& Footballer(const Request& state, Holds holds) {
    const auto found = std::ranges::find_if(state.details.kickers(), holds);
    return found == state.details.kickers().end() ? AnyOf(state.details.kickers()) : *found;
}
int Pupil(const Request& state) { return Footballer(state, &vamra::Kicker::has_master_class).id(); }

// Only those who may play the wanted match at this moment are offered to BestLineup, as a lineup
// chosen from the whole squad could hold somebody who may not.
vamra::Formation FitLineup(const Situation& at) {
    Kickers fit;
    for (const vamra::Kicker& kicker : at.state.details.kickers())
        if (MayPlay(kicker, at.state.now, at.wantedMatch)) *fit.Add() = kicker;
    return BestLineup(at.state.tables, fit);
}

// All match types but CHAMPIONSHIP get the champions league, so the answer means something for
// these two competitions only.
const DivisionSeason& SeasonOf(const Situation& at) {
    const Competitions& all = at.state.club.competitions();
    return at.wantedMatch == vamra::CHAMPIONSHIP ? all.championship() : all.champions_league();
}

// League opponents come from the bots on offer, the others from the draw of their competition.
// Without a draw it is 0, since Roll(0) would divide by zero.
int64_t SomeOpponent(const Situation& at) {
    const Club& club = at.state.club;
    if (at.wantedMatch == vamra::PVP_LEAGUE) return AnyOf(club.bot_matches().offers()).bot();
    const Draw& draw = at.wantedMatch == vamra::WORLD_TOUR       ? club.competitions().world_tour().draw()
                       : at.wantedMatch == vamra::PVP_TOURNAMENT ? club.competitions().tournament().draw()
                                                                 : SeasonOf(at).draw();
    return draw.clubs().empty() ? 0 : draw.clubs(static_cast<int>(Roll(draw.clubs_size())));
}

// One wish at a time, as the console has them: or else every other would reset the club.
void FitRecord(vamra::DebugResources& wish, const Situation&) {
    const auto& fields = *wish.GetDescriptor();
    const int kept = static_cast<int>(Roll(fields.field_count()));
    // Keeps the chosen field and the one after it: 3 leaves 3 and 4, and the last field stays
    // alone.
    for (int field = 0; field < fields.field_count(); ++field)
        if (field != kept && field != kept + 1) wish.GetReflection()->ClearField(&wish, fields.field(field));
}

void FitRecord(vamra::StartMatchRequest& order, const Situation& at) {
    order.set_match_type(at.wantedMatch);
    order.mutable_opponent_id()->set_value(SomeOpponent(at));
}

void FitRecord(vamra::PvPTimeInfo& lineups, const Situation& at) {
    const RunningMatch& match = at.state.club.matches().running();
    // Before the match is under way its id is 0, and the season's match is meant.
    lineups.set_match_id(match.id() ? match.id() : SeasonOf(at).match_id());
    // Names the time to be played next: after two times it is 3.
    lineups.set_state(static_cast<vamra::PvPState>(match.times_size() + 1));
    *lineups.mutable_formation() = FitLineup(at);
    if (Roll(4)) lineups.clear_bot_formation();
}

// The club wins more often than not, so that brackets are seen to their end.
void FitRecord(vamra::PvPTimeView& view, const Situation& at) {
    const RunningMatch& match = at.state.club.matches().running();
    const int time = match.times_size();
    view.set_match_id(match.id());
    view.set_state(static_cast<vamra::PvPState>(time));
    vamra::PvPTimeResult& result = *view.mutable_last_time_result();
    // Goes on from the score of the time before. The last time has the index time - 1, so its
    // forerunner is time - 2: in time 2 that is times(0). The first time starts from an empty
    // result.
    result = time > 1 ? match.times(time - 2).report().last_time_result() : vamra::PvPTimeResult();
    const auto play = [&](vamra::TeamScore& side, int64_t id, size_t chances) {
        side.set_profile_id(id);
        // Penalties leave the score alone. The club adds 0 to 2 goals in a time and the opponent 0
        // or 1.
        if (time != vamra::PENALTY) side.set_score(side.score() + static_cast<int>(Roll(chances)));
        side.set_penalty(static_cast<int>(Roll(6)));
        return side.score();
    };
    const int own = play(*result.mutable_first_team_score(), at.state.details.profile_id(), 3);
    const bool level = own == play(*result.mutable_second_team_score(), match.opponent().profile_id(), 2);
    // The first time is not final, and penalties are. In between, a draw goes on only in a
    // knock-out: 1:1 after the second time ends a league match but not one of a cup.
    view.set_final_time(time == vamra::PENALTY || (time > vamra::FIRST_TIME && !(level && IsKnockOut(match.type()))));
}

void FitRecord(vamra::PvpTournamentJoinRequest& join, const Situation& at) {
    // When several events are active the last one stays, as each overwrites the one before.
    for (const auto& event : at.state.tables.TouramentEventsParam.PvpTournamentsEvents) {
        if (!event.IsActive(at.state.now)) continue;
        join.set_event_id(event.EventId);
        join.set_tier(1 + static_cast<int>(Roll(3)));
        const auto* tier =
            at.state.tables.PvPTournamentParameters.GetTournamentParameters(event.TournamentId, join.tier());
        // The price has to agree with the event and the tier drawn above. If the tables lack that
        // tier, the random price remains.
        if (tier) join.set_expected_price(static_cast<int>(tier->EntryPrice()));
    }
}

void FitRecord(vamra::ChampionshipRegister& wish, const Situation& at) {
    wish.set_division_id(at.state.club.competitions().championship().division_id());
    *wish.mutable_formation() = FitLineup(at);
}
void FitRecord(vamra::ChampionsLeagueRegister& wish, const Situation& at) { *wish.mutable_formation() = FitLineup(at); }
void FitRecord(vamra::GenerateTeamRequest& wish, const Situation& at) {
    wish.set_country_id(at.state.info.country_id());
}
void FitRecord(vamra::MasterClassStartRequest& start, const Situation& at) {
    start.set_kicker_id(AnyOf(at.state.details.kickers()).id());
}
void FitRecord(vamra::MasterClassComplete& choice, const Situation& at) { choice.set_kicker_id(Pupil(at.state)); }

void FitRecord(vamra::UpdateKickerSkill& wish, const Situation& at) {
    // Somebody with points to spend, if there is one. His present skill replaces the random one as
    // a whole.
    const vamra::Kicker& kicker = Footballer(at.state, &vamra::Kicker::skill_points);
    wish.set_kicker_id(kicker.id());
    *wish.mutable_skill() = kicker.skill();
}

void FitRecord(vamra::UpdateCommonInfo& wish, const Situation&) {
    // The country is taken out each time, shirt and name half of the time, so they come together,
    // singly or not at all.
    wish.clear_country_id();
    if (Roll(2)) wish.clear_t_shirt();
    if (Roll(2)) wish.clear_display_name();
}

// Tries the types in turn; the cast gives null for those that the question is not. A new FitRecord
// has no effect until its type is listed in Fit.
template <class... Types>
void FitByType(Record& question, const Situation& at) {
    const auto fit = [&](auto* record) {
        if (record) FitRecord(*record, at);
    };
    (fit(dynamic_cast<Types*>(&question)), ...);
}

// Nothing for other commands, whose number then stays as chance made it.
std::optional<int> NumberFor(const std::string& command, const Request& state) {
    if (command.starts_with("mc_")) return Pupil(state);
    if (command == "reward_quest") return AnyOf(state.details.quests().quests()).id();
    if (command == "marathon_reward") return AnyOf(state.details.marathons_info().marathons()).event_id();
    if (command == "get_free_shop_pack") return state.details.quests().next_shop_pack_reward_index();
    return std::nullopt;
}
}  // namespace

void Fit(const std::string& command, Record& question, const Situation& at) {
    using namespace vamra;
    FitByType<StartMatchRequest, PvPTimeInfo, PvPTimeView, PvpTournamentJoinRequest, ChampionshipRegister,
              ChampionsLeagueRegister, GenerateTeamRequest, MasterClassStartRequest, MasterClassComplete,
              UpdateKickerSkill, UpdateCommonInfo, DebugResources>(question, at);
    if (auto* number = dynamic_cast<Int32Value*>(&question))
        number->set_value(NumberFor(command, at.state).value_or(number->value()));
    // The type says only that it is a number, so the ending of the command tells whether the
    // running match or the season's is meant.
    if (auto* id = dynamic_cast<Int64Value*>(&question); id && command.ends_with("_match"))
        id->set_value(at.state.club.matches().running().id());
    if (auto* id = dynamic_cast<Int64Value*>(&question); id && command.ends_with("_watch"))
        id->set_value(SeasonOf(at).match_id());
    if (auto* code = dynamic_cast<StringValue*>(&question); code && command == "referral_activate")
        code->set_value(at.friendsCode);
}

}  // namespace fuzz
