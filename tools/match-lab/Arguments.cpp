/*
 * Checks the arguments of one parsed script line against a table that spells out, letter by
 * letter, what each command takes. CheckArguments cuts off the command and hands the line to a
 * Line, which picks the fitting alternative of the signature and walks letters and arguments side
 * by side, throwing at the first mismatch. Names that a line gives go into the caller's set, and
 * later arguments may refer to them. So the lines of a script have to come in order, with the same
 * set throughout.
 */
#include "Arguments.h"

#include "base/Text.h"
#include "engine/config/TextParsing.h"
#include "engine/units/Footballer.h"

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>
#include <vector>

namespace lab {
namespace {

using namespace engine;
using Argument = MultFunctionParameters;
using Word = MultFunctionsEnum;

// What each command reads, one letter for an argument; behind "?" they may be left out, behind "*" they may repeat.
//   n number     u somebody    N a name that the line gives       t somebody or a figure    f figure
//   w frames to wait    z frames, or none    m metres    l a length    i a rank    y a speed    + yes or no
//   v what a figure is put beside          O one of the two lists of others      G what a shot is aimed at
//   g, q, p, r places, as PutUnitsTo and its like know them       a angle        e event with what belongs to it
//   b part of the body      h how the ball is held      s, d, o, c, k a word of that command      x anything
const std::map<std::string_view, std::string_view> SIGNATURES = {
    {"Sleep", "w"},
    {"SleepUntilAllStop", ""},
    {"SleepUntilBallScripted", ""},
    {"SleepUntilUnitStop", "u"},
    {"SleepBeforeJump", "u"},
    {"DEBUG_FUNCTION", "u"},
    {"UsesRoles", "*u"},
    {"ExcludeRoles", "*u"},
    {"SetRole", "Nu"},
    {"GetRandomAttackPlayerIn", "fN?u"},
    {"GetRandomAttackPlayerWithoutBallIn", "fN"},
    {"GetRandomDefendPlayerIn", "fN"},
    {"GetRandomDefendPlayerExcludeGoalkeeperIn", "fN"},
    {"GetRandomDefendCanSave", "N"},
    {"GetNearestToUnit", "uOiN"},
    {"GetCrossBestComrade", "uN"},
    {"UnscriptAll", ""},
    {"CreateCircle", "Nmml|Nvmml"},
    {"CreateLine", "Nmmmm|Nvmmmm"},
    {"CreateRectangle", "Nmmmm|Nvmmmm"},
    {"CreateLine3d", "Nmmmmmm"},
    {"CreateVerticalRectangle", "Nmmmmmm"},
    {"CreateShotRect", "NG"},
    {"BuildWall", "NNN?N"},
    {"PutUnitsTo", "qu*u"},
    {"PutUnitsToNearestPoint", "fu*u"},
    {"PutUnitsToWall", "fu"},
    {"PutAllUnitsToCurrentWaypoint", ""},
    {"PushOut", "fu*u"},
    {"PushOutAndInvolveTo", "ffu*u"},
    {"InvolveUnitsTo", "gyu*u"},
    {"InvolveUnitsToNearestPoint", "fyu*u"},
    {"InvolveUnitsToMeetingPoint", "uyuyl"},
    {"InvolveUnitsToWall", "fyu"},
    {"UnitGoToBall", "uy"},
    {"GoToPositions", "pyu*u"},
    {"GoByRoute", "urw*rw"},
    {"ContinueRunning", "uyw"},
    {"JumpToBall", "u"},
    {"JumpInWall", ""},
    {"SetInstantState", "us"},
    {"SetSight", "ud"},
    {"SetOnStop", "uox*ox"},
    {"SetFootballerShock", "uz"},
    {"SetFootballerShockRatio", "uz"},
    {"SetFollowingPlayer", "uyul"},
    {"SetFootballerFidgety", "fyu"},
    {"SetSkillsMods", "uz*n"},
    {"BallTo", "g|mm?l"},
    {"BallToNearestPoint", "f"},
    {"StoreBallCoords", ""},
    {"GiveBallTo", "uh"},
    {"ReleaseBall", ""},
    {"SetAttackTeam", "u"},
    {"Dribble", "u"},
    {"ParryBall", "ufy|uaay"},
    {"ChangeBallDirection", "aay"},
    {"PassTo", "uu"},
    {"ThrowInTo", "ut?b"},
    {"MakeReliablePass", "u"},
    {"ShotTo", "ut?b"},
    {"TerribleShotTo", "ut?b"},
    {"TerribleCrossTo", "ut"},
    {"ForwardingShotTo", "ut?b"},
    {"DirectCrossTo", "ut?b"},
    {"CrossTo", "ut?by"},
    {"ChipShotTo", "ut?b"},
    {"CreateEvent", "e"},
    {"SetCameraMode", "c"},
    {"SetCornerSide", "k"},
    {"RemovePlayer", "u"},
    {"AddHalfTimeSubstitutions", ""},
    {"CreateWinnerSupports", ""},
};

// Fixed words that a letter takes. Fits tries this table first, then TEXTS, NUMBERS and its own
// switch, so 'v' also takes somebody or a named figure, while 'k', found only here, takes nothing
// else.
const std::map<char, std::vector<Word>> WORDS = {
    {'v', {Word::BALL, Word::StoredBallCoords}},
    {'O', {Word::OthersAttack, Word::OthersDefend}},
    {'g', {Word::StoredBallCoords, Word::UnderTribune}},
    {'q', {Word::StoredBallCoords, Word::UnderTribune}},
    {'p', {Word::ATTACK, Word::DEFEND, Word::START, Word::UnderTribune}},
    {'r', {Word::StoredBallCoords, Word::UnderTribune, Word::SHOCK}},
    {'b', {Word::FOOT, Word::HAND, Word::HEAD, Word::UP_HAND, Word::RANDOM}},
    {'h', {Word::FOOT, Word::FOOT_OWN, Word::HAND}},
    {'d',
     {Word::DIRECT, Word::BALL, Word::Referee, Word::UnderTribune, Word::UPPER_TRIBUNE, Word::LEFT_TRIBUNE,
      Word::RIGHT_TRIBUNE, Word::TEAM_TRIBUNE, Word::ENEMY_TRIBUNE}},
    {'o', {Word::SHOCK, Word::SIGHT, Word::INSTANT_STATE}},
    {'c', {Word::BALL, Word::Referee, Word::ScoredPlayer, Word::StartGame, Word::EndGeneration, Word::Penalty}},
    {'k', {Word::BALL, Word::UP, Word::DOWN, Word::RANDOM, Word::Penalty}},
};

// Beyond these a match stands still or turns into nonsense.
struct Range {
    // Both ends belong to the range: 'w' refuses 0 and takes 1, while 'z' takes 0 as well.
    double from, to;
};
constexpr double A_MINUTE = 600, PITCH = 100;
const std::map<char, Range> NUMBERS = {
    {'n', {-1e9, 1e9}}, {'w', {1, A_MINUTE}}, {'z', {0, A_MINUTE}}, {'m', {-PITCH, PITCH}},
    {'l', {0, PITCH}},  {'i', {0, 21}},       {'y', {0.01, 10}},    {'+', {0, 1}},
};

// Words that are compared as text and not as an enum value, and that no script has to name first.
const std::map<char, std::vector<std::string_view>> TEXTS = {
    {'G', {"Gate", "AboveGate", "Poster"}},
    {'q', {"StartPosition", "AttackPosition", "DefendPosition"}},
};

bool IsBetween(Word word, Word first, Word last) { return word >= first && word <= last; }

// Relies on the order of MultFunctionsEnum: a word added between the two ends is accepted for 'u',
// 't' and 'v' at once.
bool IsSomebody(Word word) {
    return IsBetween(word, Word::GoalkeeperAttack, Word::NextOtherDefendForward) || word == Word::OpponentWithBall ||
           word == Word::OpponentTackling;
}

bool IsState(Word word) {
    const bool hasNoPicture = word == Word::GIVE_RED_CARD || word == Word::GIVE_YELLOW_RED_CARD;
    return (IsBetween(word, Word::GIVE_YELLOW_CARD, Word::REFEREE_SHOW_DEFEND_TEAM) && !hasNoPicture) ||
           IsBetween(word, Word::GET_BALL, Word::PUT_BALL);
}

// What follows the word of an event. Nothing: it is no event.
std::optional<std::string_view> SignatureOfEvent(Word event) {
    using enum MultFunctionsEnum;
    // The two places are turned down before the range in the default case is asked. An empty
    // signature is not the same as nullopt: the event is valid, and Read only makes sure that
    // nothing follows it.
    switch (event) {
        case StoredBallCoords:
        case UnderTribune:
            return std::nullopt;
        case PlaySound:
            return "x";
        case Perk:
            return "uP";
        case Struggle:
        case Tackling:
            return "+";
        case SeriousInjury:
        case MinorInjury:
        case YellowCard:
        case SecondYellowCard:
        case RedCard:
        case AutoSubstitution:
            return "u";
        default:
            return IsBetween(event, StartGame, Tackling) ? std::optional("") : std::nullopt;
    }
}

class Line {
public:
    Line(const MultFunction& line, ScriptNames& names) : _arguments(line.parameters), _names(names) {
        // "Name()" has one argument without text, which looks like the number 0.
        if (line.text.ends_with("()")) _arguments = {};
    }

    void Check(std::string_view command) {
        std::string_view signatures = SIGNATURES.at(command);
        // Alternatives stand from short to long, and the position of the bar is the count of
        // letters before it. For "Nmml|Nvmml" it is 4, so four arguments are read as "Nmml" and
        // five go on to "Nvmml". An alternative before a bar can't hold '?' or '*', as those would
        // count as letters.
        for (size_t bar; (bar = signatures.find('|')) != signatures.npos; signatures.remove_prefix(bar + 1))
            if (_arguments.size() <= bar) return Read(signatures.substr(0, bar));
        Read(signatures);
    }

private:
    void Read(std::string_view signature) {
        const size_t optional = signature.find('?'), repeated = signature.find('*');
        for (size_t i = 0; i < signature.size(); ++i) {
            if (i == optional || i == repeated) continue;
            if (_next == _arguments.size()) {
                // Arguments may end anywhere behind '?', but behind '*' only where a round begins:
                // "urw*rw" takes three or five, and a fourth without its fifth is an error. The
                // test for i > 0 matters, because i - 1 would otherwise wrap round to npos, equal
                // a missing '*' and let "u" pass with no argument.
                if (i > optional || (i > 0 && i - 1 == repeated)) return;
                throw std::runtime_error("argument " + base::ToText(_next + 1) + " is missing");
            }
            const Argument& argument = _arguments[_next++];
            // An event reads the remaining arguments by its own signature, so 'e' has to be the
            // last letter.
            if (signature[i] == 'e') return ReadEvent(argument);
            ReadArgument(signature[i], argument);
            // Back to the '*', from where the loop steps on to the first letter of the group, as
            // long as arguments are left.
            if (repeated != signature.npos && i + 1 == signature.size() && _next < _arguments.size()) i = repeated;
        }
        if (_next < _arguments.size())
            throw std::runtime_error("nothing reads argument " + base::ToText(_next + 1) + ", " +
                                     nameOf(_arguments[_next]));
    }

    // Calls Read again on the same _next, so reading goes on behind the event and messages still
    // number arguments from the start of the line.
    void ReadEvent(const Argument& event) {
        const auto signature = SignatureOfEvent(event.enumParameter);
        if (!signature) throw std::runtime_error(nameOf(event) + " is no event");
        Read(*signature);
    }

    // A name is entered at once, even if a later argument of the line fails, so one mistake
    // doesn't turn later uses of the name into mistakes too.
    void ReadArgument(char letter, const Argument& argument) {
        const std::string& text = argument.stringParameter;
        if (letter == 'N') {
            if (text.empty()) throw std::runtime_error(nameOf(argument) + " is a fixed word and can't be a name");
            _names.insert(text);
        } else if (!Fits(letter, argument)) {
            throw std::runtime_error(text.empty()
                                         ? nameOf(argument) + " can't stand here"
                                         : text + " is neither a fixed word nor a role or figure of this script");
        } else if (const auto range = NUMBERS.find(letter); range != NUMBERS.end()) {
            const auto [from, to] = range->second;
            // Written as a negation so that NaN, for which both comparisons are false, is refused
            // too.
            if (!(argument.floatParameter >= from && argument.floatParameter <= to))
                throw std::runtime_error(base::Format("{0}: a number from {1} to {2} expected", nameOf(argument),
                                                      base::ToText(from), base::ToText(to)));
        }
    }

    bool Fits(char letter, const Argument& argument) const {
        const std::string& text = argument.stringParameter;
        const Word word = argument.enumParameter;
        if (const auto words = WORDS.find(letter); words != WORDS.end() && std::ranges::count(words->second, word) > 0)
            return true;
        if (const auto texts = TEXTS.find(letter); texts != TEXTS.end() && std::ranges::count(texts->second, text) > 0)
            return true;
        if (NUMBERS.contains(letter)) return word == Word::NONE && text.empty();
        // ReadArgument never enters an empty name, so an argument without text can't pass for a
        // name below.
        switch (letter) {
            case 'u':
            case 't':
            case 'v':
                return IsSomebody(word) || _names.contains(text);
            case 'f':
            case 'g':
            case 'q':
            case 'r':
                return _names.contains(text);
            case 's':
                return IsState(word);
            case 'a':
                // Only the outer form is looked at: "Random[10;20]" passes, and what stands around
                // the semicolon isn't read.
                return text.starts_with("Random[") && text.ends_with(']') && text.find(';') != text.npos;
            case 'P':
                return readName<Perk>(text).has_value();
            default:
                return letter == 'x';
        }
    }

    std::vector<Argument> _arguments;
    size_t _next = 0;
    ScriptNames& _names;
};

}  // namespace

// The command must be in SIGNATURES, or at() throws out_of_range, which says nothing about the
// script; CheckLine asks the engine's list of commands first. A command new to that list needs a
// row in the table too.
void CheckArguments(const MultFunction& line, ScriptNames& names) {
    const std::string command = line.text.substr(0, line.text.find('('));
    Line(line, names).Check(command);
}

}  // namespace lab
