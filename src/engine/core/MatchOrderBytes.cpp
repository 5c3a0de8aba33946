/*
 * Turns a MatchOrder into bytes and back. The format carries no field names, so each Write
 * function and its Read counterpart must handle the same values in the same order, and a change to
 * one needs the same change in the other. Home comes first, then guest, then the values of the
 * match. Each order keeps its own table of footballers, so one who stands in several lists is
 * written in full once and is a single shared object again after reading.
 */
#include "engine/core/MatchOrderBytes.h"

#include "base/Bytes.h"

#include <algorithm>

namespace engine {

using base::ByteReader;
using base::ByteWriter;

namespace {
// A footballer is written where he is named first, and by his place among those written afterwards.
using Known = std::vector<FootballerPtr>;

// The place doubles as the marker of a new footballer: it equals the table's size just when he is
// not in it yet. With two known, a third gets 2 and his data; named again, he gets 2 alone.
// Pointers are compared, not ids.
void WriteFootballer(ByteWriter& out, const FootballerPtr& footballer, Known& known) {
    const auto found = std::ranges::find(known, footballer);
    out.Int(found - known.begin());
    if (found != known.end()) return;
    known.push_back(footballer);
    out.Int(footballer->FootballerId());
    out.Int(footballer->Number());
    out.Int(footballer->Position());
    out.Int(footballer->CombinationPosition());
    out.Int(footballer->CurrentPositionOnField());
    out.Write(footballer->Stamina());
    out.Int(footballer->Skills().size());
    for (const auto& skill : footballer->Skills()) out.Int(skill.First), out.Int(skill.Second);
    out.Int(footballer->Perks().size());
    for (const auto& perk : footballer->Perks()) out.Int(perk.First), out.Int(perk.Second);
}
FootballerPtr ReadFootballer(ByteReader& in, Known& known) {
    // A place equal to the table's size announces a new footballer, and at() throws for one beyond
    // it.
    if (const size_t place = in.Count(); place != known.size()) return known.at(place);
    Footballer& footballer = *known.emplace_back(std::make_shared<Footballer>());
    footballer.SetFootballerId(in.Int());
    footballer.SetNumber(in.Int());
    footballer.SetPosition(in.Int<Positions>());
    footballer.SetCombinationPosition(in.Int<Positions>());
    footballer.SetCurrentPositionOnField(in.Int<Positions>());
    footballer.SetStamina(in.Read<double>());
    for (int left = in.Count(); left > 0; --left) {
        // Read into a variable first, because C++ leaves the order in which function arguments are
        // evaluated open.
        const auto skill = in.Int<Skill>();
        footballer.setSkill(skill, in.Int());
    }
    std::vector<Pair<Perk, int>> perks;
    for (int left = in.Count(); left > 0; --left) perks.push_back({in.Int<Perk>(), in.Int()});
    footballer.SetPerks(std::move(perks));
    return known.back();
}

void WriteOrder(ByteWriter& out, const Order& order) {
    for (const int value : {order.BestEleven, order.TacticBonus, order.FormationMod, order.Tactic.GeneralTactic})
        out.Int(value);
    out.Int(order.Tactic.PassStyle);
    out.Int(order.Tactic.GameStyle);
    out.Write(order.Tactic.Pressing);
    out.Write(order.InjuryCoef);
    Known known;
    for (const auto list : Order::LISTS) {
        out.Int((order.*list).size());
        for (const FootballerPtr& footballer : order.*list) WriteFootballer(out, footballer, known);
    }
    out.Int(order.SubstitutionsInHalfTime.size());
    for (const auto& change : order.SubstitutionsInHalfTime)
        WriteFootballer(out, change.First, known), WriteFootballer(out, change.Second, known);
}
Order ReadOrder(ByteReader& in, TeamType side) {
    Order order(side);
    for (int* value : {&order.BestEleven, &order.TacticBonus, &order.FormationMod}) *value = in.Int();
    // Braces evaluate from left to right, so these reads follow the written order; parentheses
    // would not promise that. GeneralTactic is the fourth number of the writer's first loop.
    order.Tactic = {in.Int(), in.Int<PassStyle>(), in.Int<GameStyle>(), in.Flag()};
    order.InjuryCoef = in.Read<double>();
    Known known;
    for (const auto list : Order::LISTS)
        for (int left = in.Count(); left > 0; --left) (order.*list).push_back(ReadFootballer(in, known));
    for (int left = in.Count(); left > 0; --left)
        order.SubstitutionsInHalfTime.push_back({ReadFootballer(in, known), ReadFootballer(in, known)});
    return order;
}
}  // namespace

std::string writeMatchOrder(const MatchOrder& order) {
    ByteWriter out;
    WriteOrder(out, order.OrderHome());
    WriteOrder(out, order.OrderGuest());
    // The seed stands for the stream's start, not for how far it has run. The constructor draws
    // TeamBeginsMatch from it again, so that is not written.
    out.Int(order.Seed());
    out.Write(order.ImportantMatch());
    out.Int(order.MatchType());
    return std::move(out.bytes);
}

MatchOrder readMatchOrder(std::string_view bytes) {
    ByteReader in(bytes);
    Order home = ReadOrder(in, TeamType::HOME);
    Order guest = ReadOrder(in, TeamType::GUEST);
    const int32_t seed = in.Int();
    const bool important = in.Flag();
    return {std::move(home), std::move(guest), seed, important, in.Int<MatchType>()};
}

}  // namespace engine
