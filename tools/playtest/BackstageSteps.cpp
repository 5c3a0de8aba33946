/*
 * Adds verbs to the walks that change the club, the clock or the server directly, or print and
 * check their state. Each Verb ties a word of the script to a function that gets the stage and the
 * line, and a step fails by throwing. Steps that touch the server's records go through OnServer,
 * while RecordAt and MergeText give them one way to name a record and to write its fields.
 */
#include "economy/Manager.h"
#include "model/GameState.h"
#include "playtest/Walk.h"
#include "rig/AutoMatch.h"
#include "server/ClubStore.h"
#include "server/economy/Resources.h"
#include "server/squad/Footballers.h"
#include "server/squad/Squad.h"
#include "tables/Rewards.h"
#include "ui/windows/WindowsManager.h"

#include <google/protobuf/text_format.h>
#include <iostream>

// The steps of a walk that no player could take: they set the scene, and look behind it.
namespace client::playtest {

namespace {
vamra::ResourceType ResourceNamed(const std::string& name) {
    for (int type = vamra::MONEY; type <= vamra::ResourceType_MAX; ++type)
        if (tables::NameOf(vamra::ResourceType(type)) == name) return vamra::ResourceType(type);
    throw std::runtime_error("no resource " + name);
}

// Fields and places in lists, parted by dots: "kickers.3.skill". From the profile's details, or from "club".
protocol::Record& RecordAt(server::Request& request, const std::string& path) {
    // The details are where a path starts unless its first step says "club". That word and
    // "details" count only in first place; further on they are ordinary fields.
    protocol::Record* record = &request.details;
    const std::vector<std::string_view> steps = Split(path, '.');
    for (size_t step = 0; step < steps.size(); ++step) {
        if (step == 0 && steps[0] == "club") record = &request.club;
        if (step == 0 && (steps[0] == "club" || steps[0] == "details")) continue;
        const auto* field = record->GetDescriptor()->FindFieldByName(std::string(steps[step]));
        // Only records can be walked into, so a path ends at a record and not at a plain number or
        // text.
        if (!field || !field->message_type()) throw std::runtime_error("no record " + std::string(steps[step]));
        const auto& fields = *record->GetReflection();
        if (!field->is_repeated()) {
            // Creates the record if it was not set, so even printing one leaves it present.
            record = fields.MutableMessage(record, field);
            continue;
        }
        // A list uses up two steps, its name and a place counted from 0: in "kickers.3.skill" the
        // 3 is read here and the loop goes on with "skill". A path that ends at the list itself is
        // an error.
        const auto place = ++step < steps.size() ? ReadInteger(steps[step]) : std::nullopt;
        if (!place || *place >= fields.FieldSize(*record, field)) throw std::runtime_error(path + ": no such entry");
        record = fields.MutableRepeatedMessage(record, field, static_cast<int>(*place));
    }
    return *record;
}

// "NOW+60" is the time in a minute.
void MergeText(std::string text, Moment now, protocol::Record& record) {
    // Each NOW gives way to digits, so the loop comes to an end.
    for (size_t at; (at = text.find("NOW")) != text.npos;) {
        char* end = nullptr;
        // The offset is in seconds and the time in milliseconds: if now is 1000000, "NOW+60"
        // becomes 1060000. `end` stays null without a sign, and then just the three letters are
        // replaced.
        const int64_t seconds = text[at + 3] == '+' || text[at + 3] == '-' ? std::strtoll(&text[at + 3], &end, 10) : 0;
        text.replace(at, end ? static_cast<size_t>(end - &text[at]) : 3, ToText(now + seconds * 1000));
    }
    // Merging keeps the fields that the text does not name, and adds to lists instead of replacing
    // them.
    if (!google::protobuf::TextFormat::MergeFromString(text, &record))
        throw std::runtime_error("that is no " + record.GetTypeName());
}

// Its errors would not leave the server.
void OnServer(Stage& stage, const std::function<void(server::Request&)>& change) {
    // Kept here and thrown again once Change has returned, so that the step fails and not the
    // server. This needs the change to have run by then.
    std::exception_ptr failure;
    stage.game.Change([&](server::Request& request) {
        try {
            change(request);
        } catch (const std::exception&) { failure = std::current_exception(); }
    });
    if (failure) std::rethrow_exception(failure);
}

const Verb ownVerb("own", [](Stage& stage, const Line& line) {
    const vamra::ResourceType type = ResourceNamed(line.Word(1));
    // Changes still under way have to arrive first, since the gift is the difference to what the
    // club has now: with 300 owned and 500 wanted it is 200, with 100 wanted it is -200.
    stage.game.Settle();
    stage.game.Give(type, static_cast<int64_t>(line.Number(2)) - Game::State().GetResourceCount(type));
    stage.Run(.5);
});
const Verb ownsVerb("owns", [](Stage&, const Line& line) {
    const auto owned = static_cast<double>(Game::State().GetResourceCount(ResourceNamed(line.Word(1))));
    // The amount is the last word, because the sign before it may be left out; then the two must
    // be equal.
    const double amount = line.Number(line.Count());
    if (!(line.Word(2) == "<" ? owned < amount : line.Word(2) == ">" ? owned > amount : owned == amount))
        throw std::runtime_error(Format("the club owns {0} {1}", owned, line.Word(1)));
});
const Verb tookVerb("took-at-most", [](Stage& stage, const Line& line) {
    const double minutes = stage.Seconds() / LocalGame::MINUTE;
    std::cout << Format("{0:0.0} minutes so far\n", minutes);
    if (minutes > line.Number(1)) throw std::runtime_error("that took too long");
});
const Verb editVerb("edit", [](Stage& stage, const Line& line) {
    OnServer(stage,
             [&](server::Request& request) { MergeText(line.Text(2), request.now, RecordAt(request, line.Word(1))); });
});
const Verb footballersVerb("footballers", [](Stage& stage, const Line& line) {
    OnServer(stage, [&](server::Request& request) {
        // Fills the squad up to the number and counts those already there, so a large enough squad
        // stays as it is.
        for (int kind = 0; request.details.kickers_size() < line.Number(1); ++kind) {
            // The three cycles have different lengths, which mixes the kinds: number 0 has level
            // 1, talent 1 and rarity 0, number 14 has level 1 again but talent 6 and rarity 4.
            const server::FootballerOrder order{.level = 1 + kind % 14, .talent = 1 + kind % 9, .rarity = kind % 5};
            server::AddToSquad(request, server::MakeFootballer(request.tables, request.dice, order));
        }
    });
});
const Verb printVerb("print", [](Stage& stage, const Line& line) {
    OnServer(stage,
             [&](server::Request& request) { std::cout << protocol::Text(RecordAt(request, line.Word(1))) << '\n'; });
});
const Verb pushVerb("push", [](Stage& stage, const Line& line) {
    // Finds the type by its full name among the generated ones, so any message linked into the
    // program can be pushed.
    const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(line.Word(2));
    if (!type) throw std::runtime_error("no record " + line.Word(2));
    // New hands over ownership, hence the pointer that deletes it.
    const std::unique_ptr<protocol::Record> news(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
    // Done before the server is involved, so a text that does not fit is reported without anything
    // being pushed.
    MergeText(line.Text(3), stage.game.Now(), *news);
    OnServer(stage, [&](server::Request& request) { request.Push(line.Word(1), *news); });
    stage.Run(.5);
});
const Verb faultVerb("fault", [](Stage& stage, const Line& line) { stage.game.Faults().Set(line.Word(1)); });
const Verb lateVerb("late", [](Stage& stage, const Line& line) { stage.game.DelayAnswers(line.Number(1)); });
const Verb allowVerb("allow", [](Stage& stage, const Line& line) { stage.Allow(line.Text(1)); });
const Verb playedVerb("played", [](Stage& stage, const Line& line) {
    stage.Backstage([&] {
        for (int match = 0; match < line.Number(1); ++match) PlayBotMatch(stage.game, 0);
    });
});
// Lets a manager play the given number of days from the club as it is now, and puts the outcome in
// place of the stored club. The order matters: log out, rewrite the file, move the clock, and only
// then restart the server, so that it starts from the new club at the new time.
const Verb livedVerb("lived", [](Stage& stage, const Line& line) {
    LocalGame& game = stage.game;
    stage.Backstage([&] {
        server::Manager manager(game.Tables(), server::CASUAL, game.Club(), game.Now());
        for (int day = 0; day < line.Number(1); ++day) manager.PlayDay();
        game.LogOut();
        server::ClubStore files(game.Folder() / "server", Outlives::PROCESS);
        // Only the club in the stored entry is replaced; whatever else is kept with it stays.
        server::StoredClub& stored = *files.Find(manager.GetClub().profile().account().login());
        stored.club = manager.GetClub();
        files.Save(stored, game.Now());
        // Moves on to the manager's next visit, from milliseconds to the seconds that the clock
        // takes.
        game.ShiftClock(static_cast<double>(manager.NextVisit() - game.Now()) / 1000);
        game.RestartServer();
    });
});
const Verb openVerb("open", [](Stage& stage, const Line& line) {
    PrefabNames name{};
    if (!FromText(line.Word(1), name)) throw std::runtime_error("no window " + line.Word(1));
    Game::WindowsManager().OpenWindow(name);
    stage.Run(.5);
    stage.Inspect();
});
const Verb logVerb("log", [](Stage& stage, const Line& line) {
    const std::vector<std::string>& log = stage.game.log;
    // Starts so that the last lines are shown, 20 unless told otherwise. The smaller of the two
    // keeps the start from falling below zero: a log of 12 lines is printed whole.
    for (size_t at = log.size() - std::min(log.size(), static_cast<size_t>(line.Number(1, 20))); at < log.size(); ++at)
        std::cout << log[at].substr(0, 300) << '\n';
});
}  // namespace

}  // namespace client::playtest
