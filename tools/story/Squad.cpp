// A day with a squad, client against local game server, told step by step. Fails when anything turns out otherwise.
#include "server/squad/Squad.h"
#include "model/squad/AutoSchemesCombination.h"
#include "model/squad/TransferManager.h"
#include "rig/LocalGame.h"
#include "server/squad/Footballers.h"
#include "story/Story.h"

#include <chrono>
#include <iostream>

namespace client::story {
namespace {

// Checks before it prints, so a step that left a problem behind is not told. The inventory below
// it shows what the step has cost or brought.
void Tell(LocalGame& game, const std::string& step) {
    ExpectAllIsWell(game);
    std::cout << step << "\n    " << Inventory() << "\n";
}

// The squad must have a man in that position, since the result of the search is used as it is. The
// shared pointer that is returned keeps him usable even after he has left the squad.
PlayerPtr FirstOn(engine::Positions position) {
    return *std::ranges::find(Team().OwnList(), position, &Player::Position);
}

void Found(LocalGame& game) {
    // The name goes in with a small letter and must come back with a capital one.
    Team().GenerateTeam("harbour Town", 48);
    game.Settle();
    Expect(Team().Name == "Harbour Town" && Team().OwnList().front()->CountryId() == 48, "the club is founded");
    Tell(game, "Harbour Town is founded.");
}

void Train(LocalGame& game) {
    const PlayerPtr striker = FirstOn(engine::Positions::CF);
    const int level = striker->Level(), shooting = striker->GetSkill(engine::Skill::SHOOTING);
    // Worked out beforehand, because the price shown may change once he trains.
    const int64_t left = Has(vamra::XP) - striker->GetTrainCost();
    Team().TrainPlayer(*striker);
    game.Settle();
    Expect(striker->IsOnTraining() && Has(vamra::XP) == left, "he trains for the price shown");
    game.Advance(striker->TrainingTime());
    Expect(striker->IsTrainingComplete() && striker->Level() == level + 1, "he is a level better");

    // The skill is raised and the points are cleared on the client first, and UpdatePlayerSkills
    // then sends the result. With a shooting of 12 and 3 points, the base skill must be 15 once
    // the server has answered.
    const int points = striker->SkillPoints();
    striker->SetSkill(engine::Skill::SHOOTING, shooting + points);
    striker->ResetSkillPoints();
    Team().UpdatePlayerSkills(*striker);
    game.Settle();
    Expect(striker->GetBaseSkill(engine::Skill::SHOOTING) == shooting + points, "his points are spent");
    Tell(game, Format("{0} trains to level {1}; his shooting goes from {2} to {3}.", striker->FullName(), level + 1,
                      shooting, shooting + points));
}

void Heal(LocalGame& game) {
    const PlayerPtr defender = FirstOn(engine::Positions::CD);
    // The injury happens on the server and is pushed as an event, so the client hears of it
    // without having asked.
    game.Change([&](server::Request& request) {
        request.Push("injury_update_event", Injure(request, request.Footballer(defender->PlayerId()), vamra::HEAVY));
    });
    Expect(!Team().BeforeMatchFormation()->IsValidPlayersOnField(), "a lineup with an injured man is no good");
    // The price must be read while he is still hurt.
    const int64_t kits = defender->MedkitsForHeal(), left = Has(vamra::MEDKIT) - kits;
    Team().HealPlayer(*defender);
    game.Settle();
    Expect(defender->CanBeOnField() && Has(vamra::MEDKIT) == left, "he is healed for the price shown");
    Tell(game, Format("{0} is badly hurt, and healed with {1} medical kits.", defender->FullName(), kits));
}

void Sell(LocalGame& game) {
    const PlayerPtr midfielder = FirstOn(engine::Positions::CM);
    const int64_t points = Has(vamra::PRO_POINTS);
    Team().SellPlayer(*midfielder);
    game.Settle();
    // The sale is looked for in three places: the squad, the balance and, below, the lineup, which
    // must not keep a man who is gone.
    Expect(!Team().GetPlayer(midfielder->PlayerId()) && Has(vamra::PRO_POINTS) > points, "he is sold");
    Expect(!Team().BeforeMatchFormation()->ContainsPlayer(*midfielder), "he has left the lineup");
    Tell(game, Format("{0} is sold.", midfielder->FullName()));
}

void Sign(LocalGame& game) {
    // A list of its own rather than a reference, so the number of offers told at the end is the
    // one from before the purchase.
    const auto offers = State().Transfer().Players();
    // Takes the first offer that passes the shop's own check, not the best one.
    const auto affordable = std::ranges::find_if(
        offers, [](const auto& slot) { return State().CheckBuyPlayer(*slot) == ShopProblems::None; });
    Expect(affordable != offers.end(), "the club can afford somebody");
    const TransferSlot& slot = **affordable;
    const int64_t left = Has(slot.PriceType) - slot.Price;
    State().Transfer().BuyPlayer(slot);
    game.Settle();
    // A new man is expected at the end of the squad's list.
    Expect(Team().OwnList().back()->FullName() == slot.FullName() && Has(slot.PriceType) == left, "he is signed");
    Tell(game, Format("{0} ({1}, talent {2}) is signed from {3} offers.", slot.FullName(),
                      vamra::Position_Name(slot.Kicker().position()), slot.Talent(), offers.size()));
}

void LineUp(LocalGame& game) {
    // Works on a copy; the team's own lineup changes through SaveFormations alone.
    Formation lineup(*Team().BeforeMatchFormation());
    State().SchemesCombination().AutoSetupTeamScheme(lineup);
    // The reserve and the roles are emptied after the automatic setup, and the check below covers
    // what is then saved.
    lineup.PlayersInReserve().Clear();
    lineup.ClearRoles();
    Expect(lineup.IsValidPlayersOnField(), "the best lineup may play");
    // One lineup is given for both formations.
    Team().SaveFormations(&lineup, &lineup);
    game.Settle();
    Tell(game, Format("The best lineup is a {0} of strength {1}.", lineup.FormationCode(), Team().GetTop(lineup)));
}

void ComeBack(LocalGame& game) {
    RestartAndCompare(game, Restarted::ClientAndServer);
    Tell(game, "Server and client start anew: everything is as it was.");
}

void MeasureLogIn(LocalGame& game) {
    constexpr int FOOTBALLERS = 1000, TRIES = 5;
    // The squad is filled up on the server, to exactly 1000 if it was smaller; the log-ins below
    // then have to carry all of them to the client.
    game.Change([](server::Request& request) {
        while (request.details.kickers_size() < FOOTBALLERS) AddToSquad(request, MakeFootballer(request, 1));
    });
    std::vector<double> times;
    for (int i = 0; i < TRIES; ++i) {
        game.LogOut();
        // The log-out stays outside the time measured.
        const auto start = std::chrono::steady_clock::now();
        game.LogIn();
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    // Sorted for the median, which one slow try does not move: 40, 41, 42, 43 and 90 ms give 42.
    std::ranges::sort(times);
    Expect(Team().PlayersCount() == FOOTBALLERS, "all have come");
    std::cout << Format("\nA log-in with {0} footballers, both sides: {1:F1} ms (median of {2}).\n", FOOTBALLERS,
                        times[TRIES / 2], TRIES);
}

}  // namespace

void TellSquad(bool) {
    client::LocalGame game({.named = false});
    // Found comes first, as the game starts without a named club, and MeasureLogIn last, as it
    // swells the squad to a size that no other step should meet.
    for (const auto step : {Found, Train, Heal, Sell, Sign, LineUp, ComeBack, MeasureLogIn}) step(game);
}

}  // namespace client::story
