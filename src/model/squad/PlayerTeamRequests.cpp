/*
 * Sends the team's requests and applies the answers and news that come back. A request method
 * returns once the message is handed over; the matching handler, registered in Listen, later finds
 * the footballer by id in the own list and changes him. Values that the answer doesn't carry wait
 * in members: the new name and country, and the training fees. Handlers that may alter the squad's
 * strength end in SquadChanged, others at most clear the cached schemes. Kit and lineups go the
 * other way round: they change here first and are sent afterwards.
 */
#include "app/Game.h"
#include "app/connection/ServerEventSystem.h"
#include "base/Text.h"
#include "model/GameState.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/PlayerTeam.h"
#include "model/squad/TeamNameHelper.h"
#include "protocol/Values.h"
#include "tables/Parameters.h"

// What the player's team asks of the server, each request with what it does about the answer.
namespace client {

namespace {
// The result tells only whether the request went out; what the server makes of it reaches the
// handlers from Listen.
bool Ask(ServerCmd command, const protocol::Record& data) { return Game::ServerEventSystem().Request(command, data); }
bool AskAbout(ServerCmd command, const Player& player) { return Ask(command, protocol::Int32(player.PlayerId())); }
}  // namespace

void PlayerTeam::Listen() {
    // Handlers differ in their parameter, hence the auto. High priority has the team changed
    // before listeners of a lower one look at it.
    const auto on = [this](ServerCmd command, auto method) {
        Game::ServerEventSystem().Add(command, this, method, ServerEventPriority::High);
    };
    on(ServerCmd::GenerateTeam, &PlayerTeam::OnTeamGenerated);
    on(ServerCmd::PurchaseNickname, &PlayerTeam::OnRenamed);
    on(ServerCmd::SellKicker, &PlayerTeam::OnSold);
    on(ServerCmd::Training, &PlayerTeam::OnTraining);
    on(ServerCmd::KickerLvlChangeEvent, &PlayerTeam::OnLevelChanged);
    on(ServerCmd::UpdateKicker, &PlayerTeam::OnKickerUpdated);
    on(ServerCmd::McStart, &PlayerTeam::OnStartMC);
    on(ServerCmd::McFinishedEvent, &PlayerTeam::OnMcFinished);
    on(ServerCmd::McResult, &PlayerTeam::OnMcResult);
    on(ServerCmd::McComplete, &PlayerTeam::OnMcComplete);
    on(ServerCmd::InjuryUpdateEvent, &PlayerTeam::OnInjuryStatusUpdate);
    on(ServerCmd::HealKickerInjury, &PlayerTeam::OnHealInjury);
    on(ServerCmd::MedkitRefillEvent, &PlayerTeam::OnMedkitRefill);
    on(ServerCmd::UpdateCardsEvent, &PlayerTeam::OnCardsUpdated);
    on(ServerCmd::ChangeKickerNumber, &PlayerTeam::OnNumbersChanged);
}

// Of the own list even while a competition plays with its copies: those are thrown away, and the news with them.
PlayerPtr PlayerTeam::Named(int id, const char* listener) const {
    PlayerPtr player = _teamList.GetById(id);
    // An unknown id is logged and comes back as null, so a listener must check before it uses the
    // result.
    if (!player) Log(LogLevel::Error, Format("{0} Error - no player with player Id {1} found", listener, id));
    return player;
}

// The club's name.

bool PlayerTeam::GenerateTeam(std::string_view name, int countryId) {
    vamra::GenerateTeamRequest request;
    request.set_display_name(TeamNameHelper::CorrectedName(name));
    request.set_country_id(countryId);
    if (!Ask(ServerCmd::GenerateTeam, request)) return false;
    // Kept only once the request is out, and in the corrected form, so that SetTeamData later
    // shows the very name that was sent.
    _newTeamName = request.display_name();
    _newCountryId = countryId;
    return true;
}

void PlayerTeam::OnTeamGenerated(const std::shared_ptr<vamra::InitialTeam>& team) {
    SetTeamData();
    _teamList = PlayerList(team, team->mutable_kickers());
    Game::State().SchemesCombination().ClearSchemes();
}

bool PlayerTeam::PurchaseNickname(std::string_view name, int countryId) {
    const std::string corrected = TeamNameHelper::CorrectedName(name);
    vamra::UpdateCommonInfo request;
    // A field left unset means no change. With an empty name and country 0 only the country is
    // sent, since 0 counts as a country and -1 does not. SetTeamData repeats both tests, so what
    // wasn't sent doesn't change here either.
    if (!corrected.empty()) request.mutable_display_name()->set_value(corrected);
    if (countryId >= 0) request.mutable_country_id()->set_value(countryId);
    if (!Ask(ServerCmd::PurchaseNickname, request)) return false;
    _newTeamName = corrected;
    _newCountryId = countryId;
    return true;
}

void PlayerTeam::OnRenamed() {
    // The answer brings no data to this handler, so the count is raised here by hand.
    Game::ClubInfo().set_nicknamecount(Game::ClubInfo().nicknamecount() + 1);
    SetTeamData();
}

void PlayerTeam::SetTeamData() {
    if (!_newTeamName.empty()) Game::DetailedProfile()->set_display_name(Name = _newTeamName);
    if (_newCountryId >= 0) Game::ClubInfo().set_country_id(CountryID = _newCountryId);
}

// Selling.

bool PlayerTeam::SellPlayer(const Player& player) {
    const tables::PlayersProgress& progress = Game::Parameters().PlayersProgress;
    vamra::SellKickerRequest request;
    request.set_kicker_id(player.PlayerId());
    // Adds one line to what the sale is expected to bring. With a price of 300 and a rarity worth
    // 2 contracts, the request lists PRO_POINTS 300 and 2 of that rarity's resource; a rarity
    // without a table entry leaves only the first.
    const auto expect = [&](vamra::ResourceType type, int64_t amount) {
        vamra::ResourceUpdate& update = *request.mutable_expected_resource_updates()->add_resource_updates();
        update.set_type(type);
        update.set_delta(amount);
    };
    expect(vamra::PRO_POINTS, progress.SellPrice.ProPoints.GetPrice(player.Kicker()));
    if (const auto* contracts = progress.GetPlayerRarityForTransferById(player.RarityId()))
        expect(contracts->RarityToResRarity, contracts->Amount);
    return Ask(ServerCmd::SellKicker, request);
}

void PlayerTeam::OnSold(const vamra::SellKickerResponse& sale) {
    if (const PlayerPtr player = Named(sale.kicker_id(), "OnSold")) RemovePlayer(player);
}

// Training.

bool PlayerTeam::TrainPlayer(const Player& player) {
    // The test comes first, so a second tap sends nothing while the first is unanswered. The fee
    // is noted only if the request went out.
    if (IsTrainingAsked(player) || !AskAbout(ServerCmd::Training, player)) return false;
    _trainingFees[player.PlayerId()] = player.GetTrainCost();
    return true;
}

int64_t PlayerTeam::TrainingFeesDue() const {
    int64_t sum = 0;
    // Two footballers asked for at 100 and 150 make 250 due; after the first answer, 150.
    for (const auto& [id, fee] : _trainingFees) sum += fee;
    return sum;
}

bool PlayerTeam::BoostTrainPlayer(const Player& player) { return AskAbout(ServerCmd::BoostTraining, player); }

void PlayerTeam::OnTraining(const vamra::TrainKickerResult& result) {
    // Erased before the search and whatever it finds: a fee left behind would stay in
    // TrainingFeesDue and make IsTrainingAsked refuse him from then on.
    _trainingFees.erase(result.id());
    if (const PlayerPtr player = Named(result.id(), "OnTraining")) player->StartTraining(result);
}

void PlayerTeam::OnLevelChanged(const std::shared_ptr<vamra::TrainingCompleteResult>& result) {
    OnKickerUpdated(protocol::Part(result, result->mutable_kicker()));
}

bool PlayerTeam::UpdatePlayerSkills(const Player& player) {
    // Sends the skills that the footballer holds now, so the new points must be in his record
    // before the call.
    vamra::UpdateKickerSkill request;
    request.set_kicker_id(player.PlayerId());
    *request.mutable_skill() = player.Kicker().skill();
    return Ask(ServerCmd::UpdateKicker, request);
}

void PlayerTeam::OnKickerUpdated(const KickerPtr& kicker) {
    if (const PlayerPtr player = Named(kicker->id(), "OnKickerUpdated")) player->UpdateFromKicker(kicker);
    // Level-ups arrive here too, through OnLevelChanged, so both kinds of update refresh the
    // schemes and raise the event.
    SquadChanged();
}

// Master classes.

bool PlayerTeam::StartMasterClassPlayer(const Player& player, vamra::MasterClassType type) {
    // A master class takes three requests: start it, ask for its result once its time is over,
    // then complete it with the choice made. OnMcFinished marks the end of the time, and the
    // record that replaces the old one comes with OnMcComplete.
    vamra::MasterClassStartRequest request;
    request.set_type(type);
    request.set_kicker_id(player.PlayerId());
    return Ask(ServerCmd::McStart, request);
}

void PlayerTeam::OnStartMC(const vamra::MasterClassStartResponse& start) {
    if (const PlayerPtr player = Named(start.kicker_id(), "OnStartMC"))
        player->StartMasterClassTraining(start.type(), start.end_time());
}

bool PlayerTeam::BoostMasterClassPlayer(const Player& player) { return AskAbout(ServerCmd::McBoost, player); }

void PlayerTeam::OnMcFinished(const vamra::MasterClassTimeEndResult& end) {
    if (const PlayerPtr player = Named(end.kicker_id(), "OnMcBoost")) player->FinishMasterClassTraining();
}

bool PlayerTeam::RequestMasterClassResult(const Player& player) { return AskAbout(ServerCmd::McResult, player); }

void PlayerTeam::OnMcResult(const vamra::MasterClassResult& result) {
    if (const PlayerPtr player = Named(result.kicker_id(), "OnMcResult")) player->SetMasterClassResult(result);
}

bool PlayerTeam::CompleteMasterClassPlayer(const Player& player, PerkLevel perk, vamra::Position combination) {
    vamra::MasterClassComplete request;
    request.set_kicker_id(player.PlayerId());
    // Only the choice that fits the footballer's current class is sent, so an argument for the
    // other kind is ignored; for further types the id goes alone.
    if (player.MasterClassType() == vamra::POSITION_TRAINING) request.set_combination(combination);
    if (player.MasterClassType() == vamra::PERK_TRAINING) {
        // The cast carries the number over, so both enumerations must number their perks alike.
        request.mutable_perk()->set_type(static_cast<vamra::PerkType>(perk.First));
        request.mutable_perk()->set_level(perk.Second);
    }
    return Ask(ServerCmd::McComplete, request);
}

void PlayerTeam::OnMcComplete(const KickerPtr& kicker) {
    const PlayerPtr player = Named(kicker->id(), "OnMcComplete");
    if (!player) return;
    player->EndMasterClassTraining(kicker);
    SquadChanged();
}

// Injuries and cards.

bool PlayerTeam::HealPlayer(const Player& player) { return AskAbout(ServerCmd::HealKickerInjury, player); }

void PlayerTeam::OnHealInjury(const vamra::HealInjuryResponse& heal) {
    const PlayerPtr player = Named(heal.kicker_id(), "OnHealInjury");
    if (!player) return;
    // The server's answer is the confirmation itself, so this change needs no validation.
    player->SetInjury(vamra::NONE, Player::Validation::NotNeeded);
    Game::State().SchemesCombination().ClearSchemes();
}

void PlayerTeam::OnInjuryStatusUpdate(const vamra::InjuryKicker& news) {
    // News that is turned away below is not stored; UpdatePlayersAfterMatch settles the injury
    // with the match result.
    const PlayerPtr player = Named(news.kicker_id(), "OnInjuryStatusUpdate");
    // Hurt in the running match: he may finish it, so the server's word waits for its end.
    if (!player || !player->IsInjuryValidated()) return;
    player->UpdateInjury(news);
    Game::State().SchemesCombination().ClearSchemes();
}

void PlayerTeam::OnMedkitRefill(const vamra::MedkitRefill& refill) {
    Game::ClubInfo().mutable_medkit()->set_next_update_time(refill.next_update_time());
}

void PlayerTeam::OnCardsUpdated(const vamra::CardsUpdated& cards) {
    UpdateKickerCards(cards.kickers_cards());
    Game::State().SchemesCombination().ClearSchemes();
}

// Shirts.

bool PlayerTeam::ChangePlayerNumber(int id, int number) {
    vamra::ChangeKickerNumber request;
    request.set_kicker_id(id);
    request.set_new_kicker_number(number);
    return Ask(ServerCmd::ChangeKickerNumber, request);
}

void PlayerTeam::OnNumbersChanged(const vamra::ChangeKickerNumberResponse& numbers) {
    // The answer is a list of footballer ids and numbers, so it can renumber others besides the
    // one asked about.
    for (const auto& entry : numbers.updated_kicker_numbers())
        if (const PlayerPtr player = Named(entry.key(), "OnNumbersChanged")) player->SetNumber(entry.value());
}

void PlayerTeam::SetTshirt(const vamra::Tshirt& kit) {
    // A record of its own: a recorded team that shares the former one keeps the kit that it played in.
    _tshirt = std::make_shared<vamra::Tshirt>(kit);
    *Game::DetailedProfile()->mutable_tshirt() = *_tshirt;
}

bool PlayerTeam::UpdateTshirt(const vamra::Tshirt& kit) {
    // The new kit is worn at once and stays on even if the request below can't be sent.
    SetTshirt(kit);
    vamra::UpdateCommonInfo request;
    *request.mutable_t_shirt() = *_tshirt;
    return Ask(ServerCmd::UpdateCommonInfo, request);
}

// Lineups.

bool PlayerTeam::SaveFormations(const Formation* beforeMatch, const Formation* teamBuilder) {
    if (Game::State().MatchStatus().HasOwnSquad()) return false;
    if (!beforeMatch && !teamBuilder) {
        Log(LogLevel::Error, "SaveFormations(null,null) all formation is null!");
        return false;
    }
    // Both are copied first: either may be the very lineup that the other is about to replace.
    const FormationPtr match = beforeMatch ? std::make_shared<Formation>(*beforeMatch) : nullptr;
    const FormationPtr builder = teamBuilder ? std::make_shared<Formation>(*teamBuilder) : nullptr;
    std::vector<FormationPtr> saved;
    // The setters write the key into the same object that the list holds, so the lineup is sent
    // with its right source. The team keeps the new lineups even when sending fails.
    if (match) SetBeforeMatchFormation(saved.emplace_back(match));
    if (builder) SetTeamBuilderFormation(saved.emplace_back(builder));
    return UpdateFormation(saved);
}

bool PlayerTeam::UpdateFormation(std::span<const FormationPtr> formations) {
    vamra::UpdateFormationRequest request;
    // The pointers must not be null. The records go out as they are, with the key that tells one
    // lineup from another.
    for (const FormationPtr& formation : formations) *request.add_formations() = formation->FormationData();
    return Ask(ServerCmd::UpdateTeamFormation, request);
}

}  // namespace client
