#pragma once

#include "base/Describe.h"

#include <glm/vec3.hpp>

namespace client {

// One seat that is taken.
struct ViewerWatcherObject {
    glm::vec3 Position{0};
    float Scale = 1;
    float Light = 1;      // Rows under a roof are darker.
    bool IsNear = false;  // On the side of the main camera.
};

// One kind of spectator: some neighbouring persons of the picture stadium/crowd, and their share of the seats.
struct ViewerWatcherTypeSettings {
    int FirstPerson = 0, Persons = 1;
    float Height = 1.4f;  // Metres that he needs while nobody scores.
    float SpawnWeight = 1;
    void Describe(Description& d) { d.FIELDS(FirstPerson, Persons, Height, SpawnWeight); }
};

// Who watches a match, from content/settings/watchers.json; the seats follow from the measures of the stands.
struct ViewerWatchersHolder {
    static ViewerWatchersHolder Load();  // Throws std::runtime_error if no type has a weight.
    void Describe(Description& d);

    // Each spectator goes through his frames CycleCount times in a span of his own between these seconds.
    int StartLifeTimeMin = 3600, StartLifeTimeMax = 5000;
    int CycleCount = 1200;
    std::vector<ViewerWatcherTypeSettings> Settings;
    ViewerWatcherTypeSettings Substitutes, Stewards;
    std::vector<ViewerWatcherObject> Watchers;  // In each sector the back rows first.
};

}  // namespace client
