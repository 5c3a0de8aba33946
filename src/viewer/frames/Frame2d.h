#pragma once

#include "base/Namespaces.h"
#include "engine/core/Frame.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// The frames that the viewer plays: one for each frame of the engine, with all that is shown already worked in.
// Places are the engine's: x along the pitch, y across it, z the height.
namespace client {

// The referee is one more unit of every frame. He is a Player with the id 0, and lives as long as the program.
const engine::Footballer* RefereePlayer();

// Something for each unit, in the order in which they were added.
template <class Value>
class UnitMap {
public:
    using Entry = std::pair<const engine::Footballer*, Value>;

    void Reserve(size_t count) { _entries.reserve(count); }
    Value& Add(const engine::Footballer* unit, Value value = {}) {
        return _entries.emplace_back(unit, std::move(value)).second;
    }
    // nullptr: he has none.
    Value* Find(const engine::Footballer* unit) {
        for (Entry *entry = _entries.data(), *last = entry + _entries.size(); entry != last; ++entry)
            if (entry->first == unit) return &entry->second;
        return nullptr;
    }
    const Value* Find(const engine::Footballer* unit) const { return const_cast<UnitMap*>(this)->Find(unit); }
    Value& operator[](const engine::Footballer* unit) {
        Value* found = Find(unit);
        return found ? *found : Add(unit);
    }
    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }
    size_t size() const { return _entries.size(); }

private:
    std::vector<Entry> _entries;
};

struct UnitInfo2d {
    UnitInfo2d() = default;
    explicit UnitInfo2d(const engine::UnitInfo& source);

    glm::vec2 Coords{0};
    engine::InstantUnitState State = engine::InstantUnitState::STAND;
    float Stamina = 1;
    glm::vec2 Sight{0};  // The point he looks at.
};

enum class GameFrameEventType { TIME_INFO, GOAL, PERK };

// One frame's share of something that is shown over several.
struct GameFrameEvent {
    GameFrameEventType Type = GameFrameEventType::TIME_INFO;
    int ID = 0;                                            // The same in all its frames; counted anew in each time.
    std::variant<std::monostate, std::string, bool> Data;  // TIME_INFO: a text's key. GOAL: the user's side scored.
    float Progress = 0;                                    // 0 in its first frame, 1 in its last.
    engine::GameEventPtr SrcEvent;

    // nullptr: it is of another kind.
    template <class T>
    const T* GetSrcEvent() const {
        return dynamic_cast<const T*>(SrcEvent.get());
    }
};
using GameFrameEvents = std::vector<GameFrameEvent>;

struct Frame2d {
    Frame2d() = default;
    explicit Frame2d(std::shared_ptr<const engine::Frame> source);

    std::shared_ptr<const engine::Frame> FrameSource;
    int CurrentTime = 0;                  // Seconds on the match clock, which stops at the end of regular time.
    int AdditionalTime = 0;               // The added seconds as announced, once they run.
    bool IsPlayableFrame = true;          // Not before the kick-off of a half, or after its last whistle.
    UnitMap<UnitInfo2d> FootballersInfo;  // The referee is the last.
    glm::vec3 BallCoords2d{0}, BallSpin{0};
    glm::vec3 Focus{0};  // What is worth looking at: the ball, or the place of a foul from which it has rolled away.
    GameFrameEvents Events;
    UnitMap<GameFrameEvents> PerksEvents;
    bool IsFadeIn = false;       // The last frame before the engine puts everybody elsewhere,
    bool IsFadeOut = false;      // and the first one after.
    bool IsTeamPicture = false;  // The winners have lined up behind the ball.
    float AmbientVolume = 1, FadeAlpha = 0, WatchersSpeed = 1;
};

// Nothing glides across a cut: it stays as in `from`.
inline bool IsCut(const Frame2d& from, const Frame2d& to) { return &from != &to && to.IsFadeOut; }

inline glm::vec2 ToVector(const engine::Coords& c) { return {static_cast<float>(c.X), static_cast<float>(c.Y)}; }
inline glm::vec3 ToVector(const engine::Coords3d& c) {
    return {static_cast<float>(c.X), static_cast<float>(c.Y), static_cast<float>(c.Z)};
}

}  // namespace client
