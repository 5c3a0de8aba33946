#include "Options.h"

#include "base/Content.h"
#include "base/Text.h"
#include "engine/config/TextParsing.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

namespace lab {

const char* const USAGE = R"(match-lab play  [--matches N] [--seed S] [--threads T] [--json]
    plays N matches with the seeds S, S+1, ... and prints the means for a match
match-lab watch [--seed S] [--minute M | --frame F] [--moments N] [--step FRAMES] [--picture FILE.svg]
    prints one match as a timeline; with a minute or a frame it also draws that moment and those after it
match-lab check
    reports every mistake in the data

  --data FOLDER        other data than the game's
  --triggers           tells which triggers ran
  --order FILE         the match of a tester up to this time, from MatchOrderSaves in the player's folder
  --mode M             league, cup, tutorial-win or tutorial-draw
  --home-strength N    the sum of the levels of the eleven (330); like the following also with --guest-
  --home-scheme S      4-4-2, 4-3-3, 4-2-3-1, 4-1-2-1-2, 3-5-2 or 5-4-1 (drawn)
  --home-tactic WORDS  with commas: 0 (defence) to 100, short, mid or long, tech, combo or shoot, pressing
  --home-perk NAME     everybody has this perk
  --home-skill NAME    everybody is ten points better at this skill
)";

namespace {

using namespace engine;

[[noreturn]] void Refuse(std::string_view word) {
    throw std::runtime_error("\"" + std::string(word) + "\" is not understood here");
}

template <class Value>
Value Required(const std::optional<Value>& value, std::string_view word) {
    if (!value) Refuse(word);
    return *value;
}

int Integer(std::string_view word, int from, int to = 1'000'000) {
    const int64_t value = Required(base::ReadInteger(word), word);
    if (value < from || value > to) Refuse(word);
    return int(value);
}

Mode ReadMode(std::string_view word) {
    if (word == "league") return Mode::LEAGUE;
    if (word == "cup") return Mode::CUP;
    if (word == "tutorial-win") return Mode::TUTORIAL_WIN;
    if (word == "tutorial-draw") return Mode::TUTORIAL_DRAW;
    Refuse(word);
}

Tactic ReadTactic(std::string_view words) {
    Tactic tactic;
    for (const std::string_view word : base::Split(words, ',')) {
        if (word == "short" || word == "mid" || word == "long")
            tactic.PassStyle = word == "short" ? PassStyle::SHORT : word == "mid" ? PassStyle::MID : PassStyle::LONG;
        else if (word == "tech" || word == "combo" || word == "shoot")
            tactic.GameStyle = word == "tech" ? GameStyle::TECH : word == "combo" ? GameStyle::COMBO : GameStyle::SHOOT;
        else if (word == "pressing")
            tactic.Pressing = true;
        else
            tactic.GeneralTactic = Integer(word, 0, 100);
    }
    return tactic;
}

void ReadTeam(TeamPlan& team, std::string_view option, std::string_view value) {
    const std::string_view what = option.substr(option.find('-', 2) + 1);
    if (what == "strength")
        team.strength = Integer(value, 11, 2000);
    else if (what == "scheme")
        team.scheme = value;
    else if (what == "tactic")
        team.tactic = ReadTactic(value);
    else if (what == "perk")
        team.perk = Required(readName<Perk>(value), value);
    else if (what == "skill")
        team.skill = Required(readName<Skill>(value), value);
    else
        Refuse(option);
}

}  // namespace

Options::Options(std::span<char*> words)
    : data(base::ContentPath("engine")), threads(std::max(int(std::thread::hardware_concurrency()), 1)) {
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string_view option = words[i];
        if (option == "--json")
            json = true;
        else if (option == "--triggers")
            plan.withTriggers = true;
        else if (++i < words.size())
            Read(option, words[i]);
        else
            Refuse(option);
    }
}

void Options::Read(std::string_view option, std::string_view value) {
    if (option.starts_with("--home-"))
        ReadTeam(plan.home, option, value);
    else if (option.starts_with("--guest-"))
        ReadTeam(plan.guest, option, value);
    else if (option == "--data")
        data = value;
    else if (option == "--order")
        plan.order = value;
    else if (option == "--mode")
        plan.mode = ReadMode(value);
    else if (option == "--seed")
        seed = Integer(value, -2'000'000'000, 2'000'000'000);
    else if (option == "--matches")
        matches = Integer(value, 1);
    else if (option == "--threads")
        threads = Integer(value, 1, 256);
    else if (option == "--minute")
        minute = Required(base::ReadNumber(value), value);
    else if (option == "--frame")
        frame = Integer(value, 0);
    else if (option == "--moments")
        moments = Integer(value, 1, 100);
    else if (option == "--step")
        step = Integer(value, 1);
    else if (option == "--picture")
        picture = value;
    else
        Refuse(option);
}

}  // namespace lab
