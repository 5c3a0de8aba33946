/*
 * Gathers the mistakes in a folder of triggers and scripts instead of stopping at the first.
 * Checker lists the script files, walks triggers.xml, reads each script line by line, and at last
 * lets the engine load the folder for what is left. The order matters: triggers are checked
 * against the names of the scripts, and scripts against what the triggers start. Checks throw, and
 * Attempt turns that into a message with its place, so the next step still runs.
 */
#include "Check.h"

#include "Arguments.h"
#include "base/Files.h"
#include "base/Text.h"
#include "base/Xml.h"
#include "engine/config/Configuration.h"
#include "engine/config/EngineTexts.h"
#include "engine/config/TextParsing.h"
#include "engine/units/Footballer.h"

#include <algorithm>
#include <map>
#include <set>

namespace lab {
namespace {

using namespace engine;
using Known = std::set<std::string, std::less<>>;

// What the engine would find out only when it comes to this formula in a match.
void CheckFunctions(std::string_view formula) {
    static const std::map<std::string_view, size_t> ARGUMENTS{{"IsFootballerIn", 2}, {"CompareFootballers", 2},
                                                              {"PerkLevel", 2},      {"HasFootballerPerk", 2},
                                                              {"IsTimeNumber", 1},   {"MagicProbabilityFormula", 5}};
    for (size_t mark; (mark = formula.find('?')) != formula.npos;) {
        // Cuts the formula behind the mark, so that it starts with the name of the function:
        // "?PerkLevel[a,b]" gives the name "PerkLevel" and the arguments "a" and "b".
        formula.remove_prefix(mark + 1);
        const size_t open = formula.find('['), close = formula.find(']', open);
        if (close == formula.npos) return;
        const std::string name(formula.substr(0, open));
        const auto arguments = base::Split(formula.substr(open + 1, close - open - 1), ',');
        const auto found = ARGUMENTS.find(name);
        const size_t expected = found == ARGUMENTS.end() ? 1 : found->second;
        // The count is compared first, so arguments[0] is touched only when it exists.
        if (arguments.size() != expected || arguments[0].empty())
            throw std::runtime_error("?" + name + " takes " + base::ToText(expected) + " arguments");
        const std::string_view last = base::Trim(arguments.back());
        if (name.ends_with("Perk") || name == "PerkLevel") {
            if (!readName<Perk>(last)) throw std::runtime_error("no perk is called " + std::string(last));
        } else if (name == "IsTimeNumber" && !last.starts_with("EXTRA_") && !readName<TimeNumber>(last)) {
            throw std::runtime_error(std::string(last) + " is no time of a match");
        }
    }
}

class Checker {
public:
    std::vector<std::string> Check(const std::filesystem::path& folder) {
        std::set<std::filesystem::path> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "scripts"))
            if (entry.path().extension() == ".txt") files.insert(entry.path());
        // Scripts are known by file name without folder or ending, and all are needed before the
        // triggers are read. The sorted set keeps the messages in the same order on each run,
        // which a directory iterator doesn't promise.
        for (const auto& file : files) _scripts.insert(file.stem().string());

        Attempt("", [&] { CheckTriggers({"triggers.xml", base::ReadFile(folder / "triggers.xml")}); });
        for (const auto& file : files) CheckScript(file.lexically_relative(folder), base::ReadFile(file));
        // The engine stops at its first fault, which may be one of those above.
        const bool wasSound = _mistakes.empty();
        // Only the exceptions matter here; the configuration is thrown away. After earlier
        // mistakes the engine's message may repeat one of them and is dropped, unless it is about
        // config.xml, which no step above reads.
        try {
            const EngineTexts texts = readEngineTexts(folder);
            Configuration(texts.config, texts.triggers, texts.mults);
        } catch (const std::exception& error) {
            if (wasSound || std::string_view(error.what()).starts_with("config.xml")) _mistakes.push_back(error.what());
        }
        return _mistakes;
    }

private:
    // What an inner attempt catches doesn't reach the outer one, so a mistake carries the closest
    // place only. After a throw the rest of that step is skipped.
    void Attempt(const std::string& place, const std::function<void()>& step) {
        try {
            step();
        } catch (const std::exception& error) { _mistakes.push_back(place + error.what()); }
    }

    void CheckTriggers(const base::XmlFile& xml) {
        // All names at the top come first, because a NextTrigger may point to one further down.
        for (const pugi::xml_node trigger : xml.Root().children("Trigger"))
            _triggers.insert(trigger.attribute("Name").value());
        CheckElements(xml, xml.Root());
        for (const pugi::xml_node trigger : xml.Root().children("Trigger"))
            if (LeadsTo(trigger, trigger, {}))
                _mistakes.push_back(base::Format("{0}:{1}: {2} starts itself without a script in between", xml.Name(),
                                                 xml.Line(trigger), trigger.attribute("Name").value()));
    }

    // In the same moment, since no script on the way takes any time.
    static bool LeadsTo(pugi::xml_node from, pugi::xml_node target, std::set<std::string> passed) {
        // A Mult ends the search, and so does a name already passed, which keeps a loop that
        // misses the target from running for ever. With A leading to B and B to A, neither with a
        // Mult, the search from A reaches B, whose NextTrigger is the target: true. Each call has
        // its own copy of passed, so branches don't block each other.
        if (from.attribute("Mult") || !passed.insert(from.attribute("Name").value()).second) return false;
        const auto leadsOn = [&](pugi::xml_node next) { return next == target || LeadsTo(next, target, passed); };
        if (from.child("Trigger")) return std::ranges::any_of(from.children("Trigger"), leadsOn);
        const pugi::xml_attribute name = from.attribute("NextTrigger");
        // An unknown name gives an empty node, which leads nowhere; CheckAttribute has reported it
        // by then.
        return name && leadsOn(target.parent().find_child_by_attribute("Trigger", "Name", name.value()));
    }

    void CheckElements(const base::XmlFile& xml, pugi::xml_node parent) {
        for (const pugi::xml_node element : parent.children()) {
            if (element.type() != pugi::node_element) continue;
            const std::string place = base::Format("{0}:{1}: ", xml.Name(), xml.Line(element));
            Attempt(place, [&] { CheckElement(element.name()); });
            for (const pugi::xml_attribute attribute : element.attributes())
                Attempt(place, [&] { CheckAttribute(attribute.name(), attribute.value()); });
            CheckElements(xml, element);
        }
    }

    static void CheckElement(const std::string& name) {
        static const Known ELEMENTS{"Trigger", "Conditions", "Operator"};
        if (!ELEMENTS.contains(name) && !readName<ConditionType>(name))
            throw std::runtime_error("unknown element <" + name + ">");
    }

    void CheckAttribute(const std::string& name, const std::string& value) {
        if (name == "Mult") {
            if (!_scripts.contains(value)) throw std::runtime_error("no script is called " + value);
            _started.insert(value);
        } else if (name == "NextTrigger") {
            if (!_triggers.contains(value)) throw std::runtime_error("no trigger at the top is called " + value);
        } else if (name == "Weight" || name == "Value1" || name == "Value2") {
            Formula(value, scriptLanguage().formulas);
            CheckFunctions(value);
            // Only a weight that is a plain number can be judged here, not what a formula will
            // come to.
            const auto number = base::ReadNumber(value);
            if (name == "Weight" && number && !(*number >= 0)) throw std::runtime_error("a weight can't be negative");
        } else if (name != "Name" && name != "Priority" && name != "Type") {
            throw std::runtime_error("unknown attribute " + name);
        }
    }

    void CheckScript(const std::filesystem::path& file, const std::string& text) {
        const std::string name = file.stem().string();
        // With no started script at all, as when triggers.xml couldn't be read, each script would
        // be blamed, so nothing is said then.
        if (!_started.empty() && !_started.contains(name))
            _mistakes.push_back(file.string() + ":1: no trigger starts it");

        // Any word passes as a command here, so that an unknown one doesn't hide what follows it.
        MultFunctionsDict anyWord;
        for (std::string_view line : base::Split(text, '\n')) {
            line = base::Trim(line);
            // Takes the line up to its first comma, bracket or comment, whichever comes first:
            // "Sleep(10) // wait" enters "Sleep".
            anyWord.emplace(line.substr(0, std::min(line.find_first_of(",()"), line.find("//"))), nullptr);
        }
        Attempt(file.string() + ": ", [&] {
            // One set for the script, filled line by line, so a name counts only from the line
            // that gives it.
            ScriptNames named;
            for (const MultFunction& line : parseMult(name, text, anyWord).functions)
                Attempt(base::Format("{0}:{1}: ", file.string(), line.line), [&] { CheckLine(line, named); });
        });
    }

    static void CheckLine(const MultFunction& line, ScriptNames& named) {
        const std::string command = line.text.substr(0, line.text.find('('));
        if (!scriptLanguage().commands.contains(command))
            throw std::runtime_error("unknown command \"" + command + '"');
        // If the two differ there was an opening bracket, so a closing one is due.
        if (command != line.text && !line.text.ends_with(')')) throw std::runtime_error("\")\" expected at the end");

        CheckArguments(line, named);
    }

    std::vector<std::string> _mistakes;
    Known _scripts;
    Known _started;
    Known _triggers;
};

}  // namespace

std::vector<std::string> FindMistakes(const std::filesystem::path& folder) { return Checker().Check(folder); }

}  // namespace lab
