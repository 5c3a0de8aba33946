/*
 * Keeps the user's squad, his two stored lineups and the registered competition squads in step.
 * AddPlayer and RemovePlayer go through the base class first, then the competitions, and end in
 * SquadChanged, which drops the cached schemes and raises TopProChange. TeamList reads the own
 * list or, during a competition's match, that competition's. At the first time of a match
 * PrepareForTime makes the half-time lineup from the one in use, and UpdatePlayersAfterMatch later
 * takes over injuries and cards.
 */
#include "model/squad/PlayerTeam.h"

#include "app/EventManager.h"
#include "app/Game.h"
#include "model/Formats.h"
#include "model/GameState.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/NewPlayerIndicator.h"

namespace client {

namespace {
// Writes the key into the formation it is given, not into a copy, so whoever else holds the
// pointer sees the new source too.
FormationPtr WithKey(FormationPtr formation, vamra::FormationSource source) {
    formation->FormationData().mutable_key()->set_source(source);
    formation->FormationData().mutable_key()->set_type(vamra::BEST11);
    return formation;
}
}  // namespace

// Both lineups begin as fresh ones, so neither is null when the profile has none saved. Saved ones
// then replace them by source; of two with the same source the last wins, and other sources are
// passed over.
PlayerTeam::PlayerTeam(const std::shared_ptr<vamra::DetailedProfile>& profile)
    : BaseTeam(KitOf::Own), _teamBuilderFormation(std::make_shared<Formation>(vamra::TEAM_BUILDER)),
      _beforeMatchFormation(std::make_shared<Formation>(vamra::COMMON_MATCH_BUILDER)) {
    Listen();
    _teamList = PlayerList(profile, profile->mutable_kickers());
    _tshirt = std::make_shared<vamra::Tshirt>(profile->tshirt());
    ProfileID = profile->profile_id();
    Name = profile->display_name().empty() ? "NoNameFound" : profile->display_name();
    CountryID = profile->club_info().country_id();
    for (const auto& saved : protocol::Parts(profile, profile->mutable_club_info()->mutable_formations())) {
        const vamra::FormationSource source = saved->key().source();
        if (source == vamra::TEAM_BUILDER) SetTeamBuilderFormation(std::make_shared<Formation>(saved));
        if (source == vamra::COMMON_MATCH_BUILDER) SetBeforeMatchFormation(std::make_shared<Formation>(saved));
    }
}

// Both lineup pointers share the one half-time object here, so a change through any of the three
// shows in the others.
PlayerTeam::PlayerTeam(const std::shared_ptr<vamra::Team>& recorded) : BaseTeam(recorded, KitOf::Own) {
    if (!HalfTimeFormation) HalfTimeFormation = std::make_shared<Formation>(vamra::COMMON_MATCH_BUILDER);
    _teamBuilderFormation = _beforeMatchFormation = HalfTimeFormation;
}

// The two lineups become objects of their own. Competitions and training fees are not taken over,
// so TeamList of a copy gives its own list.
PlayerTeam::PlayerTeam(const PlayerTeam& source)
    : BaseTeam(source), _teamBuilderFormation(std::make_shared<Formation>(*source._teamBuilderFormation)),
      _beforeMatchFormation(std::make_shared<Formation>(*source._beforeMatchFormation)) {}

CompetitionSquad* PlayerTeam::CurrentCompetition() const {
    if (_competitions.empty()) return nullptr;
    const MatchStatus& match = Game::State().MatchStatus();
    const auto found = _competitions.find(match.Type);
    // Null for a replay, for a match type that has no squad registered, and when the weak pointer
    // has lost its squad; callers then fall back on the own team.
    return match.IsReplay || found == _competitions.end() ? nullptr : found->second.Get();
}

const PlayerList& PlayerTeam::TeamList() const {
    CompetitionSquad* competition = CurrentCompetition();
    return competition ? competition->Players() : _teamList;
}

int PlayerTeam::GKCount() const { return static_cast<int>(std::ranges::count_if(_teamList, &Player::IsGoalkeeper)); }

int PlayerTeam::GetAvailableTrainingPlayersCount() const {
    return static_cast<int>(std::ranges::count_if(_teamList, [](const PlayerPtr& player) {
        return player->IsMasterClassComplete() || player->IsTrainingComplete();
    }));
}

int64_t PlayerTeam::MedkitsUpdateTimeLeft() const {
    return GetTimeToServerEndTime(Game::ClubInfo().medkit().next_update_time());
}

int PlayerTeam::GetSkillWithPlayer(const PlayerPtr& player) const {
    // The trial runs on a copy of the list, so the real squad stays as it is. If CalcTop gives 800
    // now and 815 with him, the result is 15.
    PlayerList with = _teamList;
    with.push_back(player);
    return CalcTop(with) - CalcTop(_teamList);
}

void PlayerTeam::AddPlayer(PlayerPtr player) {
    BaseTeam::AddPlayer(player);
    // Only competitions that are being played take him in, while RemovePlayer clears him out of
    // the idle ones as well.
    for (const auto& [type, competition] : _competitions)
        if (competition && competition->IsPlaying()) competition->Players().push_back(player);
    SquadChanged();
}

void PlayerTeam::AddNewPlayer(PlayerPtr player) {
    // Marked before he is added, because AddPlayer raises the event and its listeners may already
    // look at the badge.
    NewPlayerIndicatorController::MarkAsNew(*player);
    AddPlayer(std::move(player));
}

void PlayerTeam::AddFootballersOf(const vamra::ShopPack& pack) {
    for (const vamra::Kicker& kicker : pack.kickers())
        if (!OwnList().GetById(kicker.id()))
            AddNewPlayer(std::make_shared<Player>(std::make_shared<vamra::Kicker>(kicker)));
}

void PlayerTeam::RemovePlayer(PlayerPtr player) {
    const int id = player->PlayerId();
    BaseTeam::RemovePlayer(player);
    _beforeMatchFormation->RemovePlayer(id);
    _teamBuilderFormation->RemovePlayer(id);
    for (const auto& [type, competition] : _competitions) {
        if (!competition) continue;
        competition->Players().RemoveById(id);
        if (const FormationPtr lineup = competition->Lineup()) lineup->RemovePlayer(id);
    }
    SquadChanged();
}

void PlayerTeam::UpdateTeam(KickerPtr kicker) {
    if (const PlayerPtr player = _teamList.GetById(kicker->id()))
        player->UpdateFromKicker(std::move(kicker));
    else
        _teamList.push_back(std::make_shared<Player>(std::move(kicker)));
}

void PlayerTeam::SquadChanged() {
    // Cleared before the event, so that a listener that asks for schemes doesn't get those of the
    // former squad.
    Game::State().SchemesCombination().ClearSchemes();
    EventManager::CallEvent(InGameEvent::TopProChange);
}

void PlayerTeam::SetTeamBuilderFormation(FormationPtr formation) {
    _teamBuilderFormation = WithKey(std::move(formation), vamra::TEAM_BUILDER);
}

void PlayerTeam::SetBeforeMatchFormation(FormationPtr formation) {
    _beforeMatchFormation = WithKey(std::move(formation), vamra::COMMON_MATCH_BUILDER);
}

FormationPtr PlayerTeam::GetFormation(vamra::FormationSource source) const {
    if (source == vamra::COMMON_MATCH_BUILDER) return _beforeMatchFormation;
    return source == vamra::TEAM_BUILDER ? _teamBuilderFormation : nullptr;
}

void PlayerTeam::PrepareForTime(engine::TimeNumber time) {
    // A restored match keeps the half-time lineup it came with; only if it has none is one made,
    // as for a fresh match. This precedes the base call, which thus finds the lineup in place.
    if (time == engine::TimeNumber::FIRST_TIME &&
        (!Game::State().MatchStatus().IsBeingRestored || !HalfTimeFormation)) {
        CompetitionSquad* competition = CurrentCompetition();
        const FormationPtr special = competition ? competition->Lineup() : nullptr;
        UpdateHalfTimeFormation(special ? *special : *_beforeMatchFormation);
    }
    BaseTeam::PrepareForTime(time);
}

void PlayerTeam::UpdatePlayersAfterMatch(const google::protobuf::RepeatedPtrField<vamra::InjuryKicker>& injuries,
                                         const google::protobuf::RepeatedPtrField<vamra::KickerCards>& cards) {
    Log(LogLevel::Info,
        Format("PlayerTeam OnMatchResult, number of injured kickers: {0}, number of carded kickers: {1}",
               injuries.size(), cards.size()));
    for (const vamra::InjuryKicker& injury : injuries)
        if (const PlayerPtr player = GetPlayer(injury.kicker_id())) player->ValidateInjury(injury);
    UpdateKickerCards(cards);
    if (!Game::State().MatchStatus().HasOwnSquad()) Game::State().SchemesCombination().ClearSchemes();
}

void PlayerTeam::UpdateKickerCards(const google::protobuf::RepeatedPtrField<vamra::KickerCards>& cards) {
    for (const vamra::KickerCards& card : cards)
        if (const PlayerPtr player = GetPlayer(card.kicker_id())) player->SetDisqualificationFlag(card.disqual());
}

}  // namespace client
