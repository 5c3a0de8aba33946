/*
 * Turns short test scripts into a full engine configuration, generates one time with it and
 * gathers what happened from the record. textsWith() joins the real config.xml with a trigger tree
 * made for the test, playFrom() builds the configuration and the generator from it, and play()
 * wraps a script in a fixed opening and an end. triggersRun() and events() read the generator's
 * record, so they need a scene that has been played.
 */
#include "Scene.h"

#include "base/Content.h"
#include "base/Files.h"
#include "tools/match-lab/Squads.h"

namespace engine {

EngineTexts textsWith(const Scripts& scripts, const std::string& triggers) {
    EngineTexts texts{base::ReadFile(base::ContentPath("engine/config.xml")), "<Triggers>" + triggers, {}};
    const auto addTrigger = [&](const std::string& name, const std::string& more) {
        // The closing quote is part of the search, so Shot is not taken for present because
        // ShotTerrible is. Name has to be the first attribute for a trigger to be found.
        const std::string begin = "<Trigger Name=\"" + name + "\"";
        if (texts.triggers.find(begin) == std::string::npos) texts.triggers += begin + more + "/>";
    };
    // The scripts go before the stubs below; otherwise a stub such as Out would take the name and
    // the script would stay without a trigger.
    for (auto [name, script] : scripts) {
        std::ranges::replace(script, '|', '\n');
        texts.mults.emplace_back(name, script);
        addTrigger(name, " Mult=\"" + name + "\"");
    }
    for (const char* name :
         {"Out", "Corner", "GoalKick", "Shot", "ShotTerrible", "Cross", "Tackling", "TacklingFromBehind", "Intercept",
          "GoalkeeperThrowIn", "OneOnOne", "Start", "EndTime", "Celebration", "Struggle", "PenaltyShootoutStart",
          "PenaltyShootout", "PenaltyShootoutEnd"})
        addTrigger(name, "");
    texts.triggers += "</Triggers>";
    return texts;
}

MatchOrder makeMatchOrder(int seed) {
    lab::TeamPlan plan;
    plan.scheme = "4-4-2";
    MatchOrder order(lab::MakeOrder(plan, TeamType::HOME, 1), lab::MakeOrder(plan, TeamType::GUEST, 1), seed, false,
                     MatchType::PLAYOFF);
    for (const Order* team : {&order.OrderHome(), &order.OrderGuest()})
        for (const FootballerPtr& footballer : team->FirstTeam) footballer->SetPerks({});
    // The squads above are built with a fixed 1, so seed changes the course of the match but not
    // the men.
    order.TeamBeginsMatch = TeamType::HOME;
    return order;
}

Scene& Scene::play(const std::string& script) {
    return playFrom(
        std::string("CreateEvent(FadeOut)|SetCornerSide(") + (cornerSideUp ? "UP" : "DOWN") +
        ")|CreateRectangle(Aside, -40, -28, -30, -20)|PutUnitsTo(Aside, OthersAttack, OthersDefend, Referee)|" +
        "BallTo(0, 0)|" + script + "|CreateEvent(EndGeneration)");
}

Scene& Scene::playFrom(const std::string& startScript) {
    Scripts scripts = _others;
    for (auto& [name, script] : scripts) script += "|CreateEvent(EndGeneration)";
    // Start is set after the loop and so gets no EndGeneration: a script given to playFrom() runs
    // on into further triggers. It also replaces a Start among the others.
    scripts["Start"] = startScript;
    const EngineTexts texts = textsWith(scripts, _triggers);
    _config = std::make_unique<Configuration>(texts.config, texts.triggers, texts.mults);
    _generator = std::make_unique<TimeGenerator>(*_config, order);
    _generator->generate({MatchType::PLAYOFF, time, true}, nullptr);
    return *this;
}

std::string put(const std::string& role, const std::string& who, const std::string& place) {
    // A circle of radius 0 puts him exactly on the point. Spot can be used again by the next call
    // because the man is placed at once, and the closing separator lets calls be joined.
    return "SetRole(" + role + ", " + who + ")|CreateCircle(Spot, " + place + ", 0)|PutUnitsTo(Spot, " + role + ")|";
}

std::string kicker(const std::string& place, const std::string& who) {
    return put("Kicker", who, place) + "BallTo(" + place + ")|";
}

std::string Scene::triggersRun() const {
    std::string names;
    for (const auto& frame : record().Frames)
        for (const std::string& name : dynamic_cast<const DebugFrame&>(*frame).triggersRun)
            names += (names.empty() ? "" : " ") + name;
    return names;
}

// The pointers lead into the record, so they must not outlive the scene or its next play.
std::vector<const GameEvent*> Scene::events(GameEventType type) const {
    std::vector<const GameEvent*> found;
    for (const GameEventPtr& event : record().GameEvents)
        if (event->EventType == type) found.push_back(dynamic_cast<const GameEvent*>(event.get()));
    return found;
}

}  // namespace engine
