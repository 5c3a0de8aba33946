/*
 * Turns the XML of a clip file into a ClipSet and keeps the sets it has read by name. Read goes
 * through the file twice: first for the clips, then for the transitions, which hold pointers into
 * the finished list of clips. Malformed input ends in file.Fail, so a caller gets a complete set,
 * null from Find for a missing file, or an exception.
 */
#include "platform/animation/ClipSet.h"

#include "base/XmlValues.h"
#include "platform/assets/Assets.h"

#include <algorithm>
#include <map>

namespace platform {

namespace {
bool ReadValue(std::string_view text, Clip::Property property, glm::vec4& value) {
    using enum Clip::Property;
    if (Color c; property == color) return FromText(text, c) && (value = {c.r, c.g, c.b, c.a}, true);
    // A single number turns about z: 90 becomes (0, 0, 90).
    if (property == rotation) return ReadNumbers(text, &value.z, 1) || ReadNumbers(text, &value.x, 3);
    // z is set after the reading of three numbers has failed, so a scale of two numbers leaves the
    // depth at 1.
    if (property == scale) return ReadNumbers(text, &value.x, 3) || (value.z = 1, ReadNumbers(text, &value.x, 2));
    return ReadNumbers(text, &value.x, property == position || property == size ? 2 : 1);
}

Clip::Curve ReadCurve(const XmlFile& file, pugi::xml_node node) {
    Clip::Curve curve;
    curve.path = node.attribute("path").value();
    ReadAttribute(file, node, "of", curve.property, Presence::REQUIRED);
    ReadAttribute(file, node, "ease", curve.ease);
    for (const std::string_view text : Split(node.attribute("keys").value(), ';')) {
        const auto parts = Split(text, ':');
        Clip::Curve::Key key{0, glm::vec4(0)};
        if (parts.size() != 2 || !ReadNumbers(Trim(parts[0]), &key.time, 1) ||
            !ReadValue(Trim(parts[1]), curve.property, key.value))
            file.Fail(node, "keys: \"time: value\" expected, not \"" + std::string(text) + "\"");
        // Equal times pass and make a jump: with 0: 0; 1: 5; 1: 8 the value nears 5 and is 8 from
        // time 1 on.
        if (!curve.keys.empty() && key.time < curve.keys.back().time) file.Fail(node, "keys: their times must rise");
        curve.keys.push_back(key);
    }
    // Curve::At reads the first key without asking whether there is one.
    if (curve.keys.empty()) file.Fail(node, "keys expected");
    return curve;
}

Clip ReadClip(const XmlFile& file, pugi::xml_node node) {
    Clip clip;
    ReadAttribute(file, node, "name", clip.name, Presence::REQUIRED);
    ReadAttribute(file, node, "loop", clip.loops);
    ReadAttribute(file, node, "speed", clip.speed);
    for (const pugi::xml_node child : node.children()) {
        if (std::string_view(child.name()) == "curve") {
            clip.length = std::max(clip.length, clip.curves.emplace_back(ReadCurve(file, child)).keys.back().time);
            continue;
        }
        if (std::string_view(child.name()) != "event") file.Fail(child, "<curve> or <event> expected");
        Clip::Call& event = clip.events.emplace_back();
        ReadAttribute(file, child, "time", event.time, Presence::REQUIRED);
        ReadAttribute(file, child, "call", event.handler, Presence::REQUIRED);
        if (const auto with = child.attribute("with")) event.argument = with.value();
        clip.length = std::max(clip.length, event.time);
    }
    // Replaces the length gathered so far. Keys up to 0.2 and an event at 0.5 give 0.5; a length
    // of 1 makes it 1, and the last values hold until then. A shorter one may cut off keys, but no
    // events.
    ReadAttribute(file, node, "length", clip.length);
    // CallEvents goes through the list in order, and the check below takes the last entry for the
    // latest. The sort is stable so that events of one moment keep the file's order.
    std::stable_sort(clip.events.begin(), clip.events.end(), [](auto& a, auto& b) { return a.time < b.time; });
    if (clip.length < 0 || (!clip.events.empty() && clip.events.back().time > clip.length))
        file.Fail(node, "length: it ends before its last event");
    return clip;
}

// "lit" gives SET, "!busy" gives NOT_SET, and "level>2" gives ABOVE with a limit of 2.
ClipSet::Condition ReadCondition(const XmlFile& file, pugi::xml_node node, std::string_view text) {
    using Condition = ClipSet::Condition;
    if (text.starts_with('!')) return {Condition::NOT_SET, std::string(text.substr(1))};
    const size_t sign = text.find_first_of("<>");
    if (sign == text.npos) return {Condition::SET, std::string(text)};
    Condition condition{text[sign] == '>' ? Condition::ABOVE : Condition::BELOW,
                        std::string(Trim(text.substr(0, sign)))};
    if (!ReadNumbers(text.substr(sign + 1), &condition.limit, 1)) file.Fail(node, "when: a number expected");
    return condition;
}

ClipSet::Transition ReadTransition(const XmlFile& file, pugi::xml_node node, const ClipSet& set) {
    const auto named = [&](const char* attribute) {
        const std::string name = node.attribute(attribute).value();
        if (const Clip* clip = set.FindClip(name)) return clip;
        file.Fail(node, std::string(attribute) + ": no clip \"" + name + "\"");
    };
    ClipSet::Transition transition{node.attribute("from") ? named("from") : nullptr, named("to"), {}, false, 0};
    for (const std::string_view text : Split(node.attribute("when").value(), ';'))
        if (!Trim(text).empty()) transition.conditions.push_back(ReadCondition(file, node, Trim(text)));
    // No condition means waiting for the clip's end, unless the attribute says otherwise.
    transition.atEnd = transition.conditions.empty();
    ReadAttribute(file, node, "atEnd", transition.atEnd);
    ReadAttribute(file, node, "fade", transition.fadeSeconds);
    return transition;
}
}  // namespace

ClipSetRef ClipSet::Read(const std::string& name, std::string text) {
    const XmlFile file(name + ".xml", std::move(text));
    auto set = std::make_shared<ClipSet>();
    for (const pugi::xml_node node : file.Root().children()) {
        const std::string_view kind = node.name();
        if (kind == "clip")
            set->clips.push_back(ReadClip(file, node));
        else if (kind != "transition")
            file.Fail(node, "<clip> or <transition> expected");
    }
    if (set->clips.empty()) file.Fail(file.Root(), "<clip> expected");
    // A second pass, since a transition may name a clip written after it, and a clip added later
    // could move those already pointed to.
    for (const pugi::xml_node node : file.Root().children("transition"))
        set->transitions.push_back(ReadTransition(file, node, *set));
    return set;
}

ClipSetRef ClipSet::Find(const std::string& name) {
    static std::map<std::string, ClipSetRef> known;
    static unsigned version = AssetsVersion();
    // exchange returns the version seen by the last call; if the assets have changed since, the
    // sets are read anew. Those still in use live on through their references.
    if (std::exchange(version, AssetsVersion()) != AssetsVersion()) known.clear();
    ClipSetRef& set = known[name];
    // A missing file leaves a null entry, so the next call looks for it again.
    if (!set)
        if (auto text = ReadAsset("clips/" + name + ".xml")) set = Read(name, std::move(*text));
    return set;
}

const Clip* ClipSet::FindClip(std::string_view name) const {
    const auto found = std::find_if(clips.begin(), clips.end(), [name](const Clip& clip) { return clip.name == name; });
    return found == clips.end() ? nullptr : &*found;
}

bool FromText(std::string_view name, ClipSetRef& set) { return (set = ClipSet::Find(std::string(name))) != nullptr; }

}  // namespace platform
