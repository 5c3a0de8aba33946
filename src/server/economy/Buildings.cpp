/*
 * Keeps the levels of buildings and of the parts inside complexes, and works out from them what
 * has been produced. Begin takes the money and a builder and sets an end time; Complete later
 * raises the level and frees the builder, either because the player paid to skip or because
 * FinishDueConstructions found the time past. Stores aren't filled by a timer: ProduceUntil adds
 * the hours since produced_until, one stamp shared by all producers. Therefore Complete brings
 * production up to date before it changes a level.
 */
#include "server/economy/Buildings.h"

#include "server/Features.h"
#include "server/economy/Quests.h"
#include "server/economy/Resources.h"
#include "tables/Rows.h"

#include <google/protobuf/type.pb.h>

// The club base: constructions, and what the complexes produce.
namespace server {

namespace {
using tables::Action;

// The result is a pointer to const when the records are const, so one search serves readers and
// writers. Null means that there is no such record yet, which callers mostly read as level 0.
template <class Records>
auto ById(Records& records, int64_t id) -> decltype(&*records.begin()) {
    for (auto& record : records)
        if (record.id() == id) return &record;
    return nullptr;
}

// A record is made when somebody first asks for it.
vamra::Building& BuildingOf(Request& request, int64_t id) {
    if (vamra::Building* building = ById(*request.details.mutable_buildings(), id)) return *building;
    // An id without a row is refused before anything is added, so the club's file holds no
    // buildings that the tables don't know.
    if (!tables::FindRow(request.tables.BuildingsParameters.Buildings, &tables::BuildingParams::Id, id))
        throw Refusal(common::INVALID_REQUEST, "no such building");
    vamra::Building& building = *request.details.add_buildings();
    building.set_id(static_cast<int>(id));
    return building;
}

// Makes a missing part at level 0. It doesn't look at the tables, so the caller must have taken
// the id from there or checked it.
vamra::ComplexUpgrade& PartOf(vamra::Building& complex, int id) {
    if (vamra::ComplexUpgrade* part = ById(*complex.mutable_upgrades(), id)) return *part;
    vamra::ComplexUpgrade& part = *complex.add_upgrades();
    part.set_id(id);
    part.set_buildingid(complex.id());
    return part;
}

// Null stands for an unknown building as well as for a level that the table lacks. Build relies on
// the latter to recognize the highest level.
const tables::BuildingUpgradeParams* LevelRow(const Request& request, int buildingId, int level) {
    const tables::BuildingParams* row = request.tables.BuildingsParameters.GetById(buildingId);
    return row ? row->GetLevel(level) : nullptr;
}

// Production.

struct Output {
    // Growth is per hour; capacity is where the store stops filling.
    int growth = 0, capacity = 0;
};

Output OutputOf(const tables::ComplexPartsParams& row, const vamra::Building& complex) {
    Output output;
    // FoundBase gives the first part level 1 even in complexes that aren't built. Without this
    // test those would produce.
    if (complex.level() == 0) return output;
    for (const tables::ComplexPartParams& partRow : row.UpgradesList) {
        const vamra::ComplexUpgrade* part = ById(complex.upgrades(), partRow.Id);
        // A part without a record counts as level 0, which adds something only if the table has a
        // row for it. Bonuses add up: parts with a growth of 10 and 5 give 15 an hour.
        if (const tables::ComplexPartUpgrade* level = partRow.GetLevel(part ? part->level() : 0)) {
            output.growth += level->GrowthBonus;
            output.capacity += level->CapacityBonus;
        }
    }
    return output;
}

const tables::ComplexPartsParams* ComplexFor(const Request& request, int resource) {
    return tables::FindRow(request.tables.ComplexesUpgradesParameters.ComplexesUpgrades,
                           &tables::ComplexPartsParams::Resource, resource);
}

// The medical centre is no producer: its kits go straight to the club.
template <class Use>
void ForEachProducer(Request& request, Use use) {
    for (vamra::Building& building : *request.details.mutable_buildings())
        if (const auto* row = request.tables.ComplexesUpgradesParameters.GetByBuildingId(building.id()))
            if (row->Resource != vamra::MEDKIT) use(building, OutputOf(*row, building));
}

// Only when somebody looks or the rate changes, so that the club's file rests meanwhile.
void ProduceUntil(Request& request, int64_t time) {
    // Half an hour is 1,800,000 / 3,600,000 = 0.5, so a growth of 40 adds 20. The stamp is moved
    // even if every store is full: time spent at capacity yields nothing later.
    const double hours = static_cast<double>(time - request.club.produced_until()) / 3'600'000;
    // A time before the stamp has been credited already. Going on would take goods away and move
    // the stamp back, so that the same hours count twice.
    if (hours <= 0) return;
    ForEachProducer(request, [&](vamra::Building& complex, Output output) {
        // Fractions stay in the store, so that frequent looks don't round small growth down to
        // nothing.
        const double amount = complex.available_resource() + output.growth * hours;
        complex.set_available_resource(static_cast<float>(std::min<double>(amount, output.capacity)));
    });
    request.club.set_produced_until(time);
}

void Produce(Request& request) { ProduceUntil(request, request.now); }

vamra::ResourceUpdate Collect(Request& request, const google::protobuf::EnumValue& resource) {
    const tables::ComplexPartsParams* row = ComplexFor(request, resource.number());
    if (!row || row->Resource == vamra::MEDKIT) throw Refusal(common::INVALID_REQUEST, "nothing produces that");
    // The store shows the state at the last stamp, so the hours since then must be added before it
    // is emptied.
    Produce(request);
    vamra::Building& complex = BuildingOf(request, row->BuildingId);
    // Only whole units are paid: 12.7 gives 12, and the store starts again from zero.
    const auto amount = static_cast<int64_t>(complex.available_resource());
    complex.set_available_resource(0);
    // Emptying a store with less than one unit in it is no error, but it doesn't count for quests.
    if (amount > 0 && row->Resource == vamra::MONEY) Count(request, Action::MoneyCollected);
    if (amount > 0 && row->Resource == vamra::XP) Count(request, Action::XpCollected);
    if (amount > 0 && row->Resource == vamra::PRO_POINTS) Count(request, Action::ProPointsCollected);
    return Change(request, row->Resource, amount);
}

// Construction.

void Require(const Request& request, const std::vector<tables::IdLevelPair>& buildings) {
    // A building that was never built has level 0 and so fails any need of level 1 or more.
    for (const tables::IdLevelPair& needed : buildings)
        if (BuildingLevel(request, needed.Id) < needed.Level)
            throw Refusal(vamra::NOT_ENOUGH_BUILDING_LEVEL, "another building comes first");
}

// The part that a complex has to build next, with the level that it will reach.
const tables::IdLevelPair* NextPart(const Request& request, const vamra::Building& complex) {
    // The order of the list is the order of work. With the entries part 1 to level 1, part 2 to
    // level 1, part 1 to level 2, a complex that has only part 1 at level 1 gets the second entry.
    // Null means that nothing is left at this level of the complex, which is what lets Build raise
    // it.
    if (const auto* level = LevelRow(request, complex.id(), complex.level()))
        for (const tables::IdLevelPair& allowed : level->AllowedUpgrades.Upgrades) {
            const vamra::ComplexUpgrade* part = ById(complex.upgrades(), allowed.Id);
            if ((part ? part->level() : 0) < allowed.Level) return &allowed;
        }
    return nullptr;
}

// Site is a building or a part; both have an id and an end time. The refusals come before the
// payment and before the first change to the site.
template <class Answer, class Site>
Answer Begin(Request& request, Site& site, const tables::UpgradeParams& level) {
    if (site.build_finish_time() != 0) throw Refusal(common::INVALID_REQUEST, "already under construction");
    if (request.details.free_building_slots() < 1) throw Refusal(common::INVALID_REQUEST, "all builders are busy");
    Answer answer;
    Change(request, vamra::MONEY, -level.Price, *answer.mutable_resource_update());
    // Any end time other than 0 marks the site as under construction. Table times are in seconds,
    // and a negative one counts as none.
    site.set_build_finish_time(request.now + std::max<int64_t>(level.ConstructionTime, 0) * 1000);
    request.details.set_free_building_slots(request.details.free_building_slots() - 1);
    Count(request, Action::Construction);
    answer.set_id(site.id());
    answer.set_build_finish_time(site.build_finish_time());
    answer.set_free_building_slots(request.details.free_building_slots());
    return answer;
}

// Declared ahead because Build finishes a construction that takes no time.
void Finish(Request& request, vamra::Building& building);

vamra::UpgradeBuildingResponse Build(Request& request, const Int64Value& id) {
    vamra::Building& building = BuildingOf(request, id.value());
    const tables::BuildingUpgradeParams* next = LevelRow(request, building.id(), building.level() + 1);
    if (!next) throw Refusal(vamra::MAX_LEVEL, "no further level");
    Require(request, next->NecessaryBuildings);
    // Every part must have reached what the present level allows before the complex itself may
    // grow.
    if (NextPart(request, building)) throw Refusal(vamra::NOT_ENOUGH_BUILDING_LEVEL, "its parts come first");
    auto answer = Begin<vamra::UpgradeBuildingResponse>(request, building, *next);
    // The answer was filled before this, so it shows the builder as taken; the level event that
    // follows shows the builder free again.
    if (next->ConstructionTime <= 0) Finish(request, building);  // Nobody should see it under construction.
    return answer;
}

vamra::ComplexUpgradeResponse BuildPart(Request& request, const vamra::ComplexUpgradeRequest& asked) {
    vamra::Building& complex = BuildingOf(request, asked.building_id());
    const auto* row = request.tables.ComplexesUpgradesParameters.GetByBuildingId(complex.id());
    const tables::ComplexPartParams* partRow = row ? row->GetPart(asked.id()) : nullptr;
    const tables::IdLevelPair* next = NextPart(request, complex);
    // The client names the part, but the level comes from NextPart. The level's row is tested here
    // because it is dereferenced for Begin below.
    if (!partRow || !next || next->Id != asked.id() || !partRow->GetLevel(next->Level))
        throw Refusal(vamra::NOT_ENOUGH_BUILDING_LEVEL, "it is not this part's turn");
    // LevelRow can't be null here, since NextPart found its entry in that same row.
    Require(request, LevelRow(request, complex.id(), complex.level())->AllowedUpgrades.NecessaryBuildings);
    auto answer =
        Begin<vamra::ComplexUpgradeResponse>(request, PartOf(complex, asked.id()), *partRow->GetLevel(next->Level));
    answer.set_building_id(complex.id());
    return answer;
}

template <class Event, class Site>
Event Complete(Request& request, Site& site, int level) {
    // Must come before the new level and before the end time is cleared. If growth went from 10 to
    // 20 an hour ago and the stamp is three hours old, this adds two hours at 10, and the last
    // hour is later added at 20. When a boost ends the work early, the end lies ahead, so
    // production stops at now.
    ProduceUntil(request, std::min(site.build_finish_time(), request.now));
    site.set_build_finish_time(0);
    site.set_level(level);
    request.details.set_free_building_slots(request.details.free_building_slots() + 1);
    Event event;
    event.set_id(site.id());
    event.set_level(level);
    event.set_free_building_slots(request.details.free_building_slots());
    return event;
}

void Finish(Request& request, vamra::Building& building) {
    // Read before the level rises, to be compared with the new value below.
    const int offers = BuildingBonus(request, vamra::COUNT_ON_TRANSFER);
    request.Push("building_level_change_event",
                 Complete<vamra::BuildingLevelChange>(request, building, building.level() + 1));
    // A larger office brings its new market at once.
    if (BuildingBonus(request, vamra::COUNT_ON_TRANSFER) > offers)
        request.details.mutable_transfer()->set_update_time(0);
}

void Finish(Request& request, vamra::Building& complex, vamra::ComplexUpgrade& part) {
    // The target has to be read before Complete changes the part. It is the level in the list, not
    // always one more: a part at level 1 whose next entry says 3 goes to 3. One more is only the
    // fallback when it is not this part's turn.
    const tables::IdLevelPair* next = NextPart(request, complex);
    const int level = next && next->Id == part.id() ? next->Level : part.level() + 1;
    auto event = Complete<vamra::ComplexUpgradeLevelChange>(request, part, level);
    event.set_building_id(complex.id());
    request.Push("complex_level_change_event", event);
}

// A construction that ended while the request was on its way costs nothing and is no error.
vamra::ResourceUpdateList Boost(Request& request, const Int32Value& id) {
    vamra::ResourceUpdateList price;
    vamra::Building& building = BuildingOf(request, id.value());
    if (building.build_finish_time() == 0) return price;
    *price.add_resource_updates() = PayToSkip(request, building.build_finish_time());
    // PayToSkip needs the end time, which this clears, so the payment comes first.
    Finish(request, building);
    return price;
}

vamra::ResourceUpdateList BoostPart(Request& request, const vamra::ComplexUpgradeRequest& asked) {
    vamra::ResourceUpdateList price;
    vamra::Building& complex = BuildingOf(request, asked.building_id());
    // Looked up without making it: a part that was never begun gets the empty answer and leaves no
    // record behind.
    vamra::ComplexUpgrade* part = ById(*complex.mutable_upgrades(), asked.id());
    if (!part || part->build_finish_time() == 0) return price;
    *price.add_resource_updates() = PayToSkip(request, part->build_finish_time());
    Finish(request, complex, *part);
    return price;
}

// In the order of their ends, since each changes what is produced from then on.
void FinishDueConstructions(Request& request) {
    // A null part means that the building itself is due.
    struct Due {
        int64_t end;
        vamra::Building* building;
        vamra::ComplexUpgrade* part;
    };
    std::vector<Due> due;
    const auto add = [&](Due site) {
        if (site.end != 0 && site.end <= request.now) due.push_back(site);
    };
    // Collected first and finished afterwards. The pointers stay good because finishing changes
    // records but adds none.
    for (vamra::Building& building : *request.details.mutable_buildings()) {
        add({building.build_finish_time(), &building, nullptr});
        for (vamra::ComplexUpgrade& part : *building.mutable_upgrades())
            add({part.build_finish_time(), &building, &part});
    }
    // Stable, so that with equal ends a building comes before its own parts.
    std::ranges::stable_sort(due, {}, &Due::end);
    for (const Due& site : due)
        site.part ? Finish(request, *site.building, *site.part) : Finish(request, *site.building);
}

// The medical centre brings a kit each period while the club has fewer than it holds.
void RefillMedkits(Request& request) {
    const int64_t period = request.tables.ServerRules.Injuries.MedkitRefillSeconds * 1000;
    vamra::Medkit& kits = *request.info.mutable_medkit();
    // A period of 0 or less turns the refill off and would otherwise divide by zero below.
    if (period <= 0 || request.now < kits.next_update_time()) return;
    // The one that is due now counts too. With a period of 60 s and 150 s past the due time, 150 /
    // 60 + 1 = 3 periods have come, and the next is due in 30 s.
    const int64_t periods = (request.now - kits.next_update_time()) / period + 1;
    // Negative when the club holds more kits than the centre does; the clamp below then gives none
    // and takes none.
    const int64_t room = Capacity(request, vamra::MEDKIT) - kits.count();
    // The clock moves on by all these periods even if the centre is full, so that they can't be
    // claimed once a kit is used.
    kits.set_next_update_time(kits.next_update_time() + periods * period);
    vamra::MedkitRefill event;
    event.set_next_update_time(kits.next_update_time());
    *event.mutable_resource_update() = Change(request, vamra::MEDKIT, std::clamp<int64_t>(room, 0, periods));
    request.Push("medkit_refill_event", event);
}

void FoundBase(Request& request) {
    const tables::NewClubRules& rules = request.tables.ServerRules.NewClub;
    // Levels come before FillStores, which needs the capacities that follow from them.
    for (const tables::IdLevelPair& building : rules.Buildings) SetBuildingLevel(request, building.Id, building.Level);
    for (const auto& complex : request.tables.ComplexesUpgradesParameters.ComplexesUpgrades)
        if (!complex.UpgradesList.empty())
            PartOf(BuildingOf(request, complex.BuildingId), complex.UpgradesList.front().Id).set_level(1);
    request.details.set_free_building_slots(rules.BuildingSlots);
    // FillStores produces first, and with the stamp still at 0 it would add hours since the
    // beginning of the epoch.
    request.club.set_produced_until(request.now);
    FillStores(request, rules.StoresFilled);
    // Due at once, so the first refill brings a kit if there is room.
    request.info.mutable_medkit()->set_next_update_time(request.now);
}
}  // namespace

// Goes through BuildingOf, so an unknown id is refused and a missing record is made.
void SetBuildingLevel(Request& request, int buildingId, int level) { BuildingOf(request, buildingId).set_level(level); }

int BuildingLevel(const Request& request, int buildingId) {
    const vamra::Building* building = ById(request.details.buildings(), buildingId);
    return building ? building->level() : 0;
}

// Asks for a record of every building in the tables, so one that was never touched makes this
// false. Work in progress isn't complete either, since the level rises only at its end.
bool IsBaseComplete(const Request& request) {
    return std::ranges::all_of(request.tables.BuildingsParameters.Buildings, [&](const tables::BuildingParams& row) {
        const vamra::Building* building = ById(request.details.buildings(), row.Id);
        return building && !row.GetLevel(building->level() + 1) && !NextPart(request, *building);
    });
}

int BuildingBonus(const Request& request, vamra::BuildingBonusType type) {
    // The first building in table order that has the bonus decides; bonuses of several buildings
    // aren't added. NO_BONUS is what sets a missing bonus apart from one whose value is 0.
    for (const tables::BuildingParams& building : request.tables.BuildingsParameters.Buildings)
        if (const auto* level = building.GetLevel(BuildingLevel(request, building.Id)))
            if (const int value = level->GetBuildingBonusValue(type); value != level->NO_BONUS) return value;
    return 0;
}

int Capacity(const Request& request, vamra::ResourceType type) {
    const tables::ComplexPartsParams* row = ComplexFor(request, type);
    const vamra::Building* complex = row ? ById(request.details.buildings(), row->BuildingId) : nullptr;
    return complex ? OutputOf(*row, *complex).capacity : 0;
}

void FillStores(Request& request, float part) {
    // Moves the stamp to now, or the next production would add the earlier hours on top of the new
    // fill. What was in the stores is replaced: 0.5 of a capacity of 300 leaves 150.
    Produce(request);
    ForEachProducer(request, [&](vamra::Building& complex, Output output) {
        complex.set_available_resource(part * static_cast<float>(output.capacity));
    });
}

// Of these, only the login brings the stores up to date for its own sake; otherwise it happens
// when something is collected or finished.
void AddBuildings(Commands& commands) {
    commands.On("build_building", Build);
    commands.On("build_complex", BuildPart);
    commands.On("boost_building", Boost);
    commands.On("boost_complex", BoostPart);
    commands.On("get_type_building_resources", Collect);
    commands.ForNewClub(FoundBase);
    commands.AtLogin(Produce);
    commands.AsTimePasses(FinishDueConstructions);
    commands.AsTimePasses(RefillMedkits);
}

}  // namespace server
