/*
 * Gathers the commands of all three groups, sorts them for the help and registers them with the
 * console. It also holds the helpers the groups share: reading whole numbers from typed words and
 * wrapping a plain action as a command.
 */
#include "devtools/console/Commands.h"

#include "base/Text.h"

#include <algorithm>
#include <stdexcept>

namespace client {

namespace {
// Names are separated by single blanks, so each piece of the literal but the last must end with
// one, or two names would merge. Spelling and capitals must match the registered names.
constexpr std::string_view ORDER_OF_HELP =
    "? stats st ui preloader clearBundle getmanagerinfo money xp boost proPoints pvpPoints elo vip manager speed reset "
    "delete finishWT dailyQuests cooldownChampionship pvpMulct resetCups spleague resources zeroresources all load "
    "useless tapjoy helpshift langWnd id setfs completedaily completeachievements openrename proto sppacks "
    "updatetransfer bu cu gc reinit collect contracts gcp locale gcrare gcunique gcleg gcsup anim tester injury "
    "settings logout redcard heal unlock blevel fopen error sound newquests dqupdate medkit medkitupdate addbots cname "
    "resetopp wu bubble clrr prp psp clrn oldusergift newcups showpq token cqp sqp rqp showpackopen place100 showlog "
    "shower showex replayjson cleanreplays chpget chpbuilder chpgetreward chpshowopponent chpmatch clearlogs marathon "
    "tickets mclrshwd off offer lreplay crash settier wincount logs sharetext shareimage refinfo age fps workout";
}  // namespace

void RegisterAllCommands(TovikConsole& console) {
    commands::List all;
    commands::AddResourceCommands(all);
    commands::AddServerCommands(all);
    commands::AddClientCommands(all);
    const std::vector<std::string_view> order = Split(ORDER_OF_HELP, ' ');
    // Sorts by each name's position in the help order. A name that is not listed is found at
    // end(), so it goes last, and the stable sort keeps such names in the order they were added.
    std::ranges::stable_sort(all, {}, [&order](const auto& command) { return std::ranges::find(order, command.Name); });
    for (auto& command : all) console.RegisterCommand(command.Name, command.CommandFunc, command.Description);
}

std::optional<int> commands::TryNumber(Arguments arguments, size_t place) {
    // Missing, unreadable and too large all give nullopt: 3000000000 is refused rather than
    // wrapped.
    const auto number = place < arguments.size() ? ReadInteger(arguments[place]) : std::nullopt;
    if (!number || *number < INT32_MIN || *number > INT32_MAX) return std::nullopt;
    return static_cast<int>(*number);
}

int commands::Number(Arguments arguments, size_t place) {
    const auto number = TryNumber(arguments, place);
    // Places count from 0 in code but from 1 in the message.
    if (!number) throw std::invalid_argument(Format("argument {0} must be a whole number", place + 1));
    return *number;
}

TovikConsole::Command commands::Plain(std::string name, std::string description, std::function<void()> action,
                                      std::string reply) {
    // The reply is returned only if the action does not throw.
    return {std::move(name), std::move(description), [action, reply](Arguments) { return action(), reply; }};
}

}  // namespace client
