#include "match/replays/MatchForReplay.h"

#include "base/Bytes.h"
#include "match/OpponentTeam.h"

// Each block is written and read by a pair of functions that must name the fields in the same order.
namespace client {

using engine::TimeNumber;

namespace {
void SerializeIds(ByteWriter& out, const google::protobuf::RepeatedField<int>& ids) {
    out.Int(ids.size());
    for (const int id : ids) out.Int(id);
}
void DeserializeIds(ByteReader& in, google::protobuf::RepeatedField<int>* ids) {
    for (int left = in.Count(); left > 0; --left) ids->Add(in.Int());
}

void SerializeTShirt(ByteWriter& out, const vamra::Tshirt& kit) {
    for (const int value : {kit.primary_color(), kit.secondary_color(), kit.ternary_color(), kit.type()})
        out.Int(value);
}
void DeserializeTShirt(ByteReader& in, vamra::Tshirt& kit) {
    kit.set_primary_color(in.Int());
    kit.set_secondary_color(in.Int());
    kit.set_ternary_color(in.Int());
    kit.set_type(in.Int());
}

void SerializeSkill(ByteWriter& out, const vamra::Skill& skill) {
    for (const int value :
         {skill.dribbling(), skill.passing(), skill.shooting(), skill.positioning(), skill.gk_technical(),
          skill.reaction(), skill.one_on_one(), skill.athleticism(), skill.tackling()})
        out.Int(value);
}
void DeserializeSkill(ByteReader& in, vamra::Skill& skill) {
    using S = vamra::Skill;
    for (const auto set :
         {&S::set_dribbling, &S::set_passing, &S::set_shooting, &S::set_positioning, &S::set_gk_technical,
          &S::set_reaction, &S::set_one_on_one, &S::set_athleticism, &S::set_tackling})
        (skill.*set)(in.Int());
}

void SerializeKicker(ByteWriter& out, const vamra::Kicker& kicker) {
    if (!kicker.has_skill() || !kicker.has_base_skill()) throw std::runtime_error("a footballer without skills");
    for (const int value : {kicker.id(), kicker.country_id(), kicker.number(), kicker.level(), kicker.age()})
        out.Int(value);
    for (const std::string& name :
         {kicker.first_name_en(), kicker.last_name_en(), kicker.first_name_ru(), kicker.last_name_ru()})
        out.Text(name);
    for (const int value : {kicker.disqual(), kicker.talent(), kicker.rarity(), kicker.skill_points()}) out.Int(value);
    SerializeSkill(out, kicker.skill());
    SerializeSkill(out, kicker.base_skill());
    out.Int(kicker.position());
    out.Int(kicker.combination());
    out.Int(kicker.race());
    out.Int(kicker.injury());
    out.Write<int64_t>(kicker.injury_update_time());
    out.Int(kicker.perks_size());
    for (const vamra::Perk& perk : kicker.perks()) out.Int(perk.type()), out.Int(perk.level());
    SerializeIds(out, kicker.head_parts());
}
void DeserializeKicker(ByteReader& in, vamra::Kicker& kicker) {
    using K = vamra::Kicker;
    for (const auto set : {&K::set_id, &K::set_country_id, &K::set_number, &K::set_level, &K::set_age})
        (kicker.*set)(in.Int());
    for (std::string* name : {kicker.mutable_first_name_en(), kicker.mutable_last_name_en(),
                              kicker.mutable_first_name_ru(), kicker.mutable_last_name_ru()})
        *name = in.Text();
    for (const auto set : {&K::set_disqual, &K::set_talent, &K::set_rarity, &K::set_skill_points})
        (kicker.*set)(in.Int());
    DeserializeSkill(in, *kicker.mutable_skill());
    DeserializeSkill(in, *kicker.mutable_base_skill());
    kicker.set_position(in.Int<vamra::Position>());
    kicker.set_combination(in.Int<vamra::Position>());
    kicker.set_race(in.Int<vamra::RaceType>());
    kicker.set_injury(in.Int<vamra::InjuryType>());
    kicker.set_injury_update_time(in.Read<int64_t>());
    for (int left = in.Count(); left > 0; --left) {
        vamra::Perk& perk = *kicker.add_perks();
        perk.set_type(in.Int<vamra::PerkType>());
        perk.set_level(in.Int());
    }
    DeserializeIds(in, kicker.mutable_head_parts());
}

void SerializeFormation(ByteWriter& out, const vamra::Formation& lineup) {
    out.Int(lineup.players_on_field_size());
    for (const auto& place : lineup.players_on_field()) out.Int(place.key()), out.Int(place.value());
    SerializeIds(out, lineup.players_in_reserve());
    out.Int(lineup.substitutions_size());
    for (const vamra::Substitution& change : lineup.substitutions())
        out.Int(change.who_id()), out.Int(change.by_whom_id());
    const vamra::TeamRoles& roles = lineup.roles();
    for (const auto* takers : {&roles.free_kick_left(), &roles.free_kick_right(), &roles.corner_left(),
                               &roles.corner_right(), &roles.penalty_shooters()})
        SerializeIds(out, *takers);
    out.Int(lineup.strategy().pass_style());
    out.Int(lineup.strategy().general_tactic());
    out.Write(lineup.strategy().pressing());
    out.Int(lineup.strategy().play_style());
}
void DeserializeFormation(ByteReader& in, vamra::Formation& lineup) {
    for (int left = in.Count(); left > 0; --left) {
        auto& place = *lineup.add_players_on_field();
        place.set_key(in.Int());
        place.set_value(in.Int<vamra::Position>());
    }
    DeserializeIds(in, lineup.mutable_players_in_reserve());
    for (int left = in.Count(); left > 0; --left) {
        vamra::Substitution& change = *lineup.add_substitutions();
        change.set_who_id(in.Int());
        change.set_by_whom_id(in.Int());
    }
    vamra::TeamRoles& roles = *lineup.mutable_roles();
    for (auto* takers : {roles.mutable_free_kick_left(), roles.mutable_free_kick_right(), roles.mutable_corner_left(),
                         roles.mutable_corner_right(), roles.mutable_penalty_shooters()})
        DeserializeIds(in, takers);
    vamra::Strategy& strategy = *lineup.mutable_strategy();
    strategy.set_pass_style(in.Int());
    strategy.set_general_tactic(in.Int());
    strategy.set_pressing(in.Flag());
    strategy.set_play_style(in.Int());
}

void SerializeTeam(ByteWriter& out, const vamra::Team& team, TimeNumber time) {
    if (time == TimeNumber::FIRST_TIME) {
        out.Write<int64_t>(team.profile_id());
        out.Text(team.name());
        out.Int(team.country_id());
        out.Int(team.kickers_size());
        for (const vamra::Kicker& kicker : team.kickers()) SerializeKicker(out, kicker);
    }
    SerializeTShirt(out, team.tshirt());
    SerializeFormation(out, team.formation());
}
void DeserializeTeam(ByteReader& in, vamra::Team& team, TimeNumber time) {
    if (time == TimeNumber::FIRST_TIME) {
        team.set_profile_id(in.Read<int64_t>());
        team.set_name(in.Text());
        team.set_country_id(in.Int());
        for (int left = in.Count(); left > 0; --left) DeserializeKicker(in, *team.add_kickers());
    }
    DeserializeTShirt(in, *team.mutable_tshirt());
    DeserializeFormation(in, *team.mutable_formation());
}

void SerializeTime(ByteWriter& out, const TimeForReplay& time) {
    out.Int(time.TimeNumber);
    out.Write(time.Seed);
    const Bonuses& bonus = time.Bonus;
    for (const int value :
         {bonus.HomeFormationMod, bonus.GuestFormationMod, bonus.HomeTacticBonus, bonus.GuestTacticBonus})
        out.Int(value);
    out.Write(time.IsGuest);
    SerializeTeam(out, time.PlayerTeam, time.TimeNumber);
    SerializeTeam(out, time.OpponentTeam, time.TimeNumber);
}
void DeserializeTime(ByteReader& in, TimeForReplay& time) {
    time.TimeNumber = in.Int<TimeNumber>();
    time.Seed = in.Read<int64_t>();
    time.Bonus = {in.Int(), in.Int(), in.Int(), in.Int()};
    time.IsGuest = in.Flag();
    DeserializeTeam(in, time.PlayerTeam, time.TimeNumber);
    DeserializeTeam(in, time.OpponentTeam, time.TimeNumber);
}

vamra::Team RecordOf(const BaseTeam& team, TimeNumber time) {
    vamra::Team record;
    if (time == TimeNumber::FIRST_TIME) {
        record.set_profile_id(team.ProfileID);
        record.set_name(team.Name);
        record.set_country_id(team.CountryID);
        for (const PlayerPtr& player : team.TeamList()) *record.add_kickers() = player->Kicker();
    }
    *record.mutable_tshirt() = team.GetTshirt();
    *record.mutable_formation() = team.HalfTimeFormation->FormationData();
    return record;
}
}  // namespace

void MatchForReplay::AddTime(TimeNumber time, const BaseTeam& user, const OpponentTeam& opponent, int64_t seed,
                             const Bonuses& bonus) {
    AllTimes.push_back({time, seed, bonus, opponent.IsGuest(), RecordOf(user, time), RecordOf(opponent, time)});
}

std::string MatchForReplay::Serialize() const {
    ByteWriter out;
    for (const int value :
         {GeneratorVersion, static_cast<int>(MatchType), MatchStateID, MatchStateStage, MatchStateTier})
        out.Int(value);
    out.Int(AllTimes.size());
    for (const TimeForReplay& time : AllTimes) SerializeTime(out, time);
    out.Write(InjuryCoef);
    return std::move(out.bytes);
}

MatchForReplay MatchForReplay::Deserialize(std::string_view bytes) {
    ByteReader in(bytes);
    MatchForReplay replay;
    replay.GeneratorVersion = in.Int();
    replay.MatchType = in.Int<client::MatchType>();
    for (int* value : {&replay.MatchStateID, &replay.MatchStateStage, &replay.MatchStateTier}) *value = in.Int();
    for (int i = 0, count = in.Count(); i < count; ++i) {
        DeserializeTime(in, replay.AllTimes.emplace_back());
        const TimeNumber time = replay.AllTimes.back().TimeNumber;
        if (time != static_cast<TimeNumber>(i) || time > TimeNumber::PENALTY_SHOOTOUT)
            throw std::runtime_error("times out of order");
    }
    replay.InjuryCoef = in.Read<float>();
    return replay;
}

}  // namespace client
