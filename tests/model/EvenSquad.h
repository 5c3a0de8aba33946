#pragma once

#include "rig/LocalGame.h"
#include "server/squad/Footballers.h"

namespace client {

// Makes all of a new squad equals, of the table's level and talent, so that a test sees only what it changes itself.
inline void EvenOutSquad(LocalGame& game) {
    game.Change([](server::Request& request) {
        const tables::NewClubRules& rules = request.tables.ServerRules.NewClub;
        for (vamra::Kicker& kicker : *request.details.mutable_kickers()) {
            vamra::Kicker plain =
                server::MakeFootballer(request.tables, request.dice, {kicker.position(), rules.Level, rules.Talent});
            plain.set_id(kicker.id());
            plain.set_number(kicker.number());
            kicker = plain;
        }
        vamra::Formation lineup = server::BestLineup(request.tables, request.details.kickers());
        for (const auto source : {vamra::TEAM_BUILDER, vamra::COMMON_MATCH_BUILDER}) {
            lineup.mutable_key()->set_source(source);
            SavedLineup(request, source) = lineup;
        }
    });
    game.Restart();
}

}  // namespace client
