/*
 * Puts the client's knowledge of the club into words and checks it against the local server. Each
 * check goes through Expect, which throws, so the first wrong outcome ends the story. Everything
 * builds on Inventory, and RestartAndCompare calls it once before and once after a restart to see
 * what got lost.
 */
#include "story/Story.h"

#include "model/base/BuildingsManager.h"
#include "model/quests/DailyLoginManager.h"
#include "model/quests/QuestsManager.h"
#include "model/shop/SponsorPacksManager.h"
#include "model/squad/TransferManager.h"
#include "rig/LocalGame.h"
#include "server/economy/Resources.h"

namespace client::story {

namespace {
// The lists are joined in the order the managers hold them, so a changed order after a restart
// counts as a difference too.
std::string Everything() {
    const QuestsManager& quests = State().Quests();
    std::string all = Inventory() + Team().Name + protocol::Text(Team().BeforeMatchFormation()->FormationData()) +
                      protocol::Text(Team().TeamBuilderFormation()->FormationData());
    for (const PlayerPtr& player : Team().OwnList()) all += protocol::Text(player->Kicker());
    for (const auto& slot : State().Transfer().Players()) all += slot->FullName();
    for (const auto& building : State().BuildingsManager().Buildings()) all += building->ToString();
    for (const auto& quest : quests.ActiveQuests()) all += quest->ToString();
    for (const auto& pack : State().SponsorPacksManager().SponsorPacks()) all += protocol::Text(*pack);
    return all + Format("{0} {1} {2} {3}", State().BuildingsManager().BuildingSlots(), quests.DailyPackWithdraw(),
                        quests.ShopPackRewardIndex(), State().DailyLoginManager().CurrentIndex(vamra::DAILY_LOGIN));
}
}  // namespace

std::string Inventory() {
    std::string text = Format("manager level {0}, {1} footballers, best eleven {2}", Game::ClubInfo().manager_level(),
                              Team().PlayersCount(), Team().Skill());
    for (const vamra::ResourceType type : OWNED) text += Format(", {0} {1}", Has(type), tables::NameOf(type));
    return text;
}

void Expect(bool holds, const std::string& what) {
    if (!holds) throw std::runtime_error("Expected: " + what);
}

void ExpectAllIsWell(LocalGame& game) {
    // The message needs front(), which an empty list doesn't have, so it is put together only when
    // there is a problem.
    if (!game.problems.empty()) Expect(false, "no errors, not " + game.problems.front());
    game.Change([](server::Request& request) {
        for (const vamra::ResourceType type : OWNED)
            Expect(Has(type) == Amount(request, type), "the same " + tables::NameOf(type) + " on both sides");
        Expect(Team().PlayersCount() == request.details.kickers_size(), "the same squad on both sides");
    });
}

void RestartAndCompare(LocalGame& game, Restarted who) {
    const std::string before = Everything();
    if (who == Restarted::ClientAndServer) game.RestartServer();
    game.Restart();
    const std::string after = Everything();
    const size_t same = static_cast<size_t>(std::ranges::mismatch(before, after).in1 - before.begin());
    // Shows 80 characters before the first difference and 80 from it on. A difference at 200
    // prints 120 to 279, one at 30 prints from 0. The minimum keeps the unsigned subtraction from
    // wrapping, and the start never lies beyond the shorter text, where substr would throw.
    const size_t from = same - std::min<size_t>(same, 80);
    Expect(before == after, before.substr(from, 160) + "\nafter the restart, not\n" + after.substr(from, 160));
}

}  // namespace client::story
