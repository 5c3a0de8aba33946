#include "server/Tutorial.h"

#include "protocol/Values.h"
#include "server/Features.h"
#include "server/economy/Buildings.h"
#include "tables/Rows.h"

// Which lessons the player has had, and what they give him.
namespace server {

namespace {
bool IsDone(const Request& request, const tables::TutorChain& chain) {
    return std::ranges::count(request.details.tutorials(), chain.Name) > 0;
}

void Complete(Request& request, const tables::TutorChain& chain) {
    if (!IsDone(request, chain)) request.details.add_tutorials(chain.Name);
}

void UpdateProgress(Request& request, const StringValue& name) {
    const tables::TutorData& table = request.tables.TutorData;
    const auto* chain = tables::FindRow(table._tutorialChains, &tables::TutorChain::Name, name.value());
    if (!chain) chain = tables::FindRow(table._helpsChains, &tables::TutorChain::Name, name.value());
    if (!chain) throw Refusal(common::INVALID_REQUEST, "no such lesson");
    Complete(request, *chain);
}

// Once. A lesson that is played again after a restart is not refused, or it would never end.
void FillStoresForLesson(Request& request, const Empty&) {
    if (!InTutorial(request) || request.club.tutorial_stores_filled()) return;
    request.club.set_tutorial_stores_filled(true);
    FillStores(request, 1);
}

// "s_pack_open" on the wire is "SPackOpen" in the table.
bool IsSameCommand(std::string wireName, std::string_view tableName) {
    std::erase(wireName, '_');
    return std::ranges::equal(wireName, tableName, {}, {}, [](unsigned char c) { return std::tolower(c); });
}

void OfferTutorial(Request& request) { request.club.set_tutorial_offered(true); }

void SpareOldClub(Request& request) {
    if (!request.club.tutorial_offered()) SkipTutorial(request, protocol::Bool(false));
    OfferTutorial(request);
}

// Reports for statistics, of which this server keeps none.
template <class Report>
void Acknowledge(Request&, const Report&) {}
}  // namespace

bool InTutorial(const Request& request) {
    return !std::ranges::all_of(request.tables.TutorData._tutorialChains,
                                [&](const tables::TutorChain& chain) { return IsDone(request, chain); });
}

void SkipTutorial(Request& request, const BoolValue& helpsToo) {
    for (const tables::TutorChain& chain : request.tables.TutorData._tutorialChains) Complete(request, chain);
    if (helpsToo.value())
        for (const tables::TutorChain& chain : request.tables.TutorData._helpsChains) Complete(request, chain);
}

void StoreLessonEndedBy(Request& request, const std::string& command) {
    for (const tables::TutorChain& chain : request.tables.TutorData._tutorialChains) {
        if (IsDone(request, chain)) continue;
        for (const tables::TutorStateInfo& state : chain._states)
            if (state.CompleteThisChain && IsSameCommand(command, state.StateCompleteServerEvent))
                Complete(request, chain);
        return;
    }
}

bool TakeFreeSkip(Request& request) {
    // Enough for lessons that are played again; a client that never ends its tutorial gets no more.
    constexpr int FREE_SKIPS = 12;
    if (!InTutorial(request) || request.club.tutorial_free_skips() >= FREE_SKIPS) return false;
    request.club.set_tutorial_free_skips(request.club.tutorial_free_skips() + 1);
    return true;
}

void AddTutorial(Commands& commands) {
    commands.ForNewClub(OfferTutorial);
    commands.AtLogin(SpareOldClub);
    commands.On("update_tutorial_progress", UpdateProgress);
    commands.On("skip_tutorial", SkipTutorial);
    commands.On("fill_tutorial_building_resources", FillStoresForLesson);
    commands.On("log_tutorial", Acknowledge<StringValue>);
    commands.On("log_city_helper", Acknowledge<Empty>);
}

}  // namespace server
