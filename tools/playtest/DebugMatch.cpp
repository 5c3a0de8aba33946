/*
 * Builds a replay from the teams of the match being lined up, or reads one from a file, and puts
 * it in place of the current match. Both ways end in PlayInstead, which clears the match before
 * loading. Names of perks and times are checked before that, so a wrong one throws while the old
 * match still stands.
 */
#include "playtest/DebugMatch.h"

#include "app/Game.h"
#include "base/Files.h"
#include "base/Text.h"
#include "match/Match.h"
#include "match/OpponentTeam.h"
#include "match/replays/MatchForReplay.h"
#include "model/GameState.h"
#include "model/squad/PlayerTeam.h"

namespace client::playtest {
namespace {

std::vector<engine::TimeNumber> TimesNamed(std::string_view name) {
    using enum engine::TimeNumber;
    if (name == "halves") return {FIRST_TIME, SECOND_TIME};
    if (name == "extra-time") return {EXTRA_TIME};
    if (name == "shoot-out") return {PENALTY_SHOOTOUT};
    throw std::invalid_argument("halves, extra-time or shoot-out expected");
}

void GiveDebugPerks(vamra::Team& team, const std::vector<vamra::PerkType>& types) {
    constexpr int BEST_LEVEL = 3;
    for (vamra::Kicker& kicker : *team.mutable_kickers()) {
        kicker.clear_perks();
        for (const vamra::PerkType type : types) {
            vamra::Perk& perk = *kicker.add_perks();
            perk.set_type(type);
            perk.set_level(BEST_LEVEL);
        }
    }
}

void PlayInstead(MatchForReplay replay) {
    Match& match = Game::Match();
    match.ClearAll();
    // The old match is already gone here, so a refusal leaves nothing to play.
    if (!match.LoadReplay(std::make_shared<MatchForReplay>(std::move(replay))))
        throw std::runtime_error("the replay holds no time");
}

}  // namespace

void StartDebugMatch(std::string_view times, int seed, const std::string& perks) {
    std::vector<vamra::PerkType> types;
    for (const auto& name : Split(perks, ','))
        if (!vamra::PerkType_Parse(std::string(name), &types.emplace_back()))
            throw std::invalid_argument("there is no perk " + std::string(name));
    const Match& match = Game::Match();
    MatchForReplay replay;
    replay.MatchType = MatchType::PvEWorldTour;
    // Each time gets its own seed: "halves" with seed 7 plays the first with 7 and the second with
    // 8.
    for (const engine::TimeNumber time : TimesNamed(times)) {
        // Only a first time is recorded with its squads.
        replay.AddTime(engine::TimeNumber::FIRST_TIME, match.PlayerTeam(), *match.OpponentTeam(), seed++, {});
        // AddTime was told FIRST_TIME to have the squads written, so the real time is put in
        // afterwards.
        replay.AllTimes.back().TimeNumber = time;
    }
    GiveDebugPerks(replay.AllTimes.front().PlayerTeam, types);
    GiveDebugPerks(replay.AllTimes.front().OpponentTeam, types);
    PlayInstead(std::move(replay));
}

void StartDebugMatchFromReplay(const std::filesystem::path& file) {
    PlayInstead(MatchForReplay::Deserialize(ReadFile(file)));
}

}  // namespace client::playtest
