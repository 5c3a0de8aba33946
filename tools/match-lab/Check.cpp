#include "Check.h"

#include "base/Files.h"
#include "base/Text.h"
#include "base/Xml.h"
#include "engine/config/Configuration.h"
#include "engine/config/EngineTexts.h"
#include "engine/config/TextParsing.h"
#include "engine/units/Footballer.h"

#include <algorithm>
#include <set>

namespace lab {
namespace {

using namespace engine;
using Known = std::set<std::string, std::less<>>;

// Which arguments of a command give a name to a figure or a role.
bool GivesName(std::string_view command, size_t index) {
    if (command == "BuildWall") return true;
    if (command == "GetNearestToUnit") return index == 3;
    if (command == "SetRole" || command == "GetRandomDefendCanSave") return index == 0;
    if (command.starts_with("Get")) return index == 1;
    return command.starts_with("Create") && command != "CreateEvent" && command != "CreateWinnerSupports" && index == 0;
}

// Texts that commands read by themselves.
bool NeedsNoName(const MultFunction& line, const std::string& text) {
    static const Known WORDS{"Gate", "AboveGate", "Poster", "StartPosition", "AttackPosition", "DefendPosition"};
    return WORDS.contains(text) || text.starts_with("Random[") || readName<Perk>(text) ||
           line.parameters[0].enumParameter == MultFunctionsEnum::PlaySound;
}

class Checker {
public:
    std::vector<std::string> Check(const std::filesystem::path& folder) {
        std::set<std::filesystem::path> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "scripts"))
            if (entry.path().extension() == ".txt") files.insert(entry.path());
        for (const auto& file : files) _scripts.insert(file.stem().string());

        Attempt("", [&] { CheckTriggers({"triggers.xml", base::ReadFile(folder / "triggers.xml")}); });
        for (const auto& file : files) CheckScript(file.lexically_relative(folder), base::ReadFile(file));
        // The engine stops at its first fault, which may be one of those above.
        const bool wasSound = _mistakes.empty();
        try {
            const EngineTexts texts = readEngineTexts(folder);
            Configuration(texts.config, texts.triggers, texts.mults);
        } catch (const std::exception& error) {
            if (wasSound || std::string_view(error.what()).starts_with("config.xml")) _mistakes.push_back(error.what());
        }
        return _mistakes;
    }

private:
    void Attempt(const std::string& place, const std::function<void()>& step) {
        try {
            step();
        } catch (const std::exception& error) { _mistakes.push_back(place + error.what()); }
    }

    void CheckTriggers(const base::XmlFile& xml) {
        for (const pugi::xml_node trigger : xml.Root().children("Trigger"))
            _triggers.insert(trigger.attribute("Name").value());
        CheckElements(xml, xml.Root());
    }

    void CheckElements(const base::XmlFile& xml, pugi::xml_node parent) {
        for (const pugi::xml_node element : parent.children()) {
            const std::string place = base::Format("{0}:{1}: ", xml.Name(), xml.Line(element));
            for (const pugi::xml_attribute attribute : element.attributes())
                Attempt(place, [&] { CheckAttribute(attribute.name(), attribute.value()); });
            CheckElements(xml, element);
        }
    }

    void CheckAttribute(const std::string& name, const std::string& value) {
        if (name == "Mult") {
            if (!_scripts.contains(value)) throw std::runtime_error("no script is called " + value);
            _started.insert(value);
        } else if (name == "NextTrigger") {
            if (!_triggers.contains(value)) throw std::runtime_error("no trigger at the top is called " + value);
        } else if (name == "Weight" || name == "Value1" || name == "Value2") {
            Formula(value, scriptLanguage().formulas);
        } else if (name != "Name" && name != "Priority" && name != "Type") {
            throw std::runtime_error("unknown attribute " + name);
        }
    }

    void CheckScript(const std::filesystem::path& file, const std::string& text) {
        const std::string name = file.stem().string();
        if (!_started.empty() && !_started.contains(name))
            _mistakes.push_back(file.string() + ":1: no trigger starts it");

        // Any word passes as a command here, so that an unknown one doesn't hide what follows it.
        MultFunctionsDict anyWord;
        for (std::string_view line : base::Split(text, '\n')) {
            line = base::Trim(line);
            anyWord.emplace(line.substr(0, std::min(line.find_first_of(",()"), line.find("//"))), nullptr);
        }
        Attempt(file.string() + ": ", [&] {
            Known named;
            for (const MultFunction& line : parseMult(name, text, anyWord).functions)
                Attempt(base::Format("{0}:{1}: ", file.string(), line.line), [&] { CheckLine(line, named); });
        });
    }

    static void CheckLine(const MultFunction& line, Known& named) {
        const std::string command = line.text.substr(0, line.text.find('('));
        if (!scriptLanguage().commands.contains(command))
            throw std::runtime_error("unknown command \"" + command + '"');
        if (command != line.text && !line.text.ends_with(')')) throw std::runtime_error("\")\" expected at the end");

        for (size_t i = 0; i < line.parameters.size(); ++i) {
            const std::string& text = line.parameters[i].stringParameter;
            if (GivesName(command, i)) {
                if (text.empty())
                    throw std::runtime_error(nameOf(line.parameters[i]) + " is a fixed word and can't be a name");
                named.insert(text);
            } else if (!text.empty() && !named.contains(text) && !NeedsNoName(line, text)) {
                throw std::runtime_error(text + " is neither a fixed word nor a role or figure of this script");
            }
        }
    }

    std::vector<std::string> _mistakes;
    Known _scripts;
    Known _started;
    Known _triggers;
};

}  // namespace

std::vector<std::string> FindMistakes(const std::filesystem::path& folder) { return Checker().Check(folder); }

}  // namespace lab
