/*
 * Builds the tree of triggers from XML and links it up. It works in two passes: the first creates
 * each top-level trigger with its children and moves it into the map, the second sets the
 * NextTrigger pointers, which need final addresses. Errors in the content stop the loading with a
 * message tied to the element. findCommonTriggers then picks out of the finished map the triggers
 * that the engine starts by itself.
 */
#include "engine/scripts/TriggerParser.h"

#include "engine/config/XmlText.h"

#include <stdexcept>

namespace engine {
namespace {

// Keeps references to the mults and the vocabulary, so both must outlive the parser.
class TriggerParser {
public:
    TriggerParser(const std::string& text, const MultsDict& mults, const FormulaVocabulary& vocabulary)
        : _xml("triggers.xml", text), _mults(mults), _vocabulary(vocabulary) {}

    TriggersDict parse() {
        TriggersDict triggers;
        const auto elements = _xml.elements(_xml.child(_xml.Document(), "Triggers"));
        for (const pugi::xml_node element : elements) {
            Trigger trigger = parseTrigger(element);
            // Copied because the trigger is moved from in the next statement, while the message
            // about a second one still needs the name.
            const std::string name = trigger.name;
            if (!triggers.emplace(name, std::move(trigger)).second) _xml.Fail(element, "a second trigger " + name);
        }
        // Only now does everybody stand where he stays.
        for (const pugi::xml_node element : elements)
            linkNextTriggers(element, triggers.find(element.attribute("Name").value())->second, triggers);
        // Returning a local map does not relocate its nodes, so the pointers set above remain
        // valid for the caller.
        return triggers;
    }

private:
    // Calls itself for nested triggers. Without attributes the weight is 1, the priority 1 and the
    // mult null. nextTrigger stays null until linkNextTriggers runs.
    Trigger parseTrigger(pugi::xml_node element) const {
        if (std::string_view(element.name()) != "Trigger") failElement(element);
        Trigger trigger{
            .name = _xml.attribute(element, "Name"),
            .mult = element.attribute("Mult") ? &findMult(element) : nullptr,
            .weight = element.attribute("Weight") ? parseFormula(element, "Weight") : Formula("1", _vocabulary),
            .priority = element.attribute("Priority") ? _xml.integer(element, "Priority") : 1,
            .conditions = {},
            .childTriggers = {},
        };
        if (const pugi::xml_node conditions = element.child("Conditions"))
            trigger.conditions = parseTriggerConditions(conditions);
        // Comments and text between elements are skipped. Any element not named Conditions goes to
        // parseTrigger, which refuses it unless it is a Trigger.
        for (const pugi::xml_node child : element.children())
            if (child.type() == pugi::node_element && std::string_view(child.name()) != "Conditions")
                trigger.childTriggers.push_back(parseTrigger(child));
        // getNextTrigger collects its candidates in a list with room for exactly this many.
        if (trigger.childTriggers.size() > Trigger::MAX_CHILDREN)
            _xml.Fail(element, "more than " + std::to_string(Trigger::MAX_CHILDREN) + " triggers in " + trigger.name);
        // A missing attribute reads as an empty string in pugixml, so an absent and an empty
        // NextTrigger are both accepted here.
        if (!trigger.childTriggers.empty() && *element.attribute("NextTrigger").value())
            _xml.Fail(element, "Parent trigger " + trigger.name + " must not have NextTrigger attribute!");
        return trigger;
    }

    // One that is passed over in silence takes its share of what happens with it.
    [[noreturn]] void failElement(pugi::xml_node element) const {
        _xml.Fail(element, "<" + std::string(element.name()) + ">: Trigger or Conditions expected");
    }

    // The result refers into the mults dictionary, and the trigger keeps its address.
    const Mult& findMult(pugi::xml_node element) const {
        const std::string name = _xml.attribute(element, "Mult");
        const auto mult = _mults.find(name);
        if (mult == _mults.end()) _xml.Fail(element, "Mult " + name + " is not exist!");
        return mult->second;
    }

    Formula parseFormula(pugi::xml_node element, const char* attributeName) const {
        const std::string text = _xml.attribute(element, attributeName);
        // The lambda lets the formula be built inside a try and still be a constant, and a faulty
        // one is reported with its attribute and text.
        const auto formula = [&] {
            try {
                return Formula(text, _vocabulary);
            } catch (const std::exception& error) {
                _xml.Fail(element, std::string(attributeName) + "=\"" + text + "\": " + error.what());
            }
        }();
        // Weights and both sides of a comparison have to be numbers, so a formula that gives text
        // is refused at loading and not in the middle of a match.
        if (formula.isText()) _xml.failAttribute(element, attributeName, "a formula that gives a number");
        return formula;
    }

    Conditions parseTriggerConditions(pugi::xml_node parent) const {
        Conditions result;
        for (const pugi::xml_node element : _xml.elements(parent))
            result.conditions.push_back(parseComputableCondition(element));
        return result;
    }

    std::unique_ptr<ComputableCondition> parseComputableCondition(pugi::xml_node element) const {
        if (std::string_view(element.name()) == "Operator") {
            auto result = std::make_unique<ConditionsOperator>(_xml.name<OperatorType>(element, "Type", "AND or OR"));
            // An operator holds a condition list of its own, read by the same method, so AND and
            // OR can be nested.
            result->conditions = parseTriggerConditions(element);
            return result;
        }
        // The element's own name is the comparison: a Greater element compares its Value1 with its
        // Value2.
        const auto type = readName<ConditionType>(element.name());
        if (!type)
            _xml.Fail(element, "<" + std::string(element.name()) +
                                   ">: Operator, Greater, Less, Equal, GreaterEqual or LessEqual expected");
        return std::make_unique<Condition>(*type, parseFormula(element, "Value1"), parseFormula(element, "Value2"));
    }

    // A name without trigger is no fault: the sequence ends there, and open play resumes.
    static void linkNextTriggers(pugi::xml_node element, Trigger& trigger, const TriggersDict& triggers) {
        // Only top-level triggers are in the map, so a nested one cannot be the target of
        // NextTrigger.
        const auto next = triggers.find(element.attribute("NextTrigger").value());
        if (next != triggers.end()) trigger.nextTrigger = &next->second;

        // Elements and parsed children are paired purely by position. This works because
        // parseTrigger has added one child for each Trigger element, in document order; adding any
        // other kind of child there would shift the pairs.
        auto child = trigger.childTriggers.begin();
        for (const pugi::xml_node childElement : element.children("Trigger"))
            linkNextTriggers(childElement, *child++, triggers);
    }

    XmlText _xml;
    const MultsDict& _mults;
    const FormulaVocabulary& _vocabulary;
};

}  // namespace

// The triggers point into mults, so that dictionary must stay alive and in place as long as they
// are used.
TriggersDict parseTriggers(const std::string& triggersText, const MultsDict& mults,
                           const FormulaVocabulary& vocabulary) {
    return TriggerParser(triggersText, mults, vocabulary).parse();
}

// The pointers lead into the given map, which must outlive the result. The first name that is
// missing throws, so a returned set is complete.
CommonTriggers findCommonTriggers(const TriggersDict& triggers) {
    const auto find = [&](const char* name) {
        const auto trigger = triggers.find(name);
        if (trigger == triggers.end())
            throw std::runtime_error("triggers.xml: top-level trigger " + std::string(name) + " expected");
        return &trigger->second;
    };
    // A trigger that exists only as a child does not count, since the search covers the top level
    // alone.
    return {
        .shotTrigger = find("Shot"),
        .shotTerribleTrigger = find("ShotTerrible"),
        .crossTrigger = find("Cross"),
        .celebrationTrigger = find("Celebration"),
        .goalkeeperThrowInTrigger = find("GoalkeeperThrowIn"),
        .outTrigger = find("Out"),
        .tacklingTrigger = find("Tackling"),
        .tacklingFromBehindTrigger = find("TacklingFromBehind"),
        .interceptTrigger = find("Intercept"),
        .goalKickTrigger = find("GoalKick"),
        .cornerTrigger = find("Corner"),
        .startTrigger = find("Start"),
        .endTimeTrigger = find("EndTime"),
        .oneOnOneTrigger = find("OneOnOne"),
        .struggleTrigger = find("Struggle"),
        .penaltyShootoutStartTrigger = find("PenaltyShootoutStart"),
        .penaltyShootoutTrigger = find("PenaltyShootout"),
        .penaltyShootoutEndTrigger = find("PenaltyShootoutEnd"),
    };
}

}  // namespace engine
