#pragma once

#include "viewer/post/UnitMoment.h"

// Takes a man off the engine's track to where a clip needs him, and back, at a pace that he can run. Wherever he plays
// the ball he is on his track again.
namespace client {

inline constexpr float SLIDING_DECAY = .65f;  // From one step to the next.

// He sets off early enough to be there in that frame. If he has had the ball until just now, he only gets nearer.
void ArriveAt(const UnitMoment& at, glm::vec2 place);

// From there he makes this step, and ever shorter ones, for so many frames; then he goes back to his track.
void SlideOn(const UnitMoment& at, glm::vec2 step, int frames, float decay = SLIDING_DECAY);
inline void StayFor(const UnitMoment& at, int frames) { SlideOn(at, {0, 0}, frames); }
// For whoever still has a way back to his track when play has stopped: he would slide, or run through the others.
inline void StayUntilCut(const UnitMoment& at) { StayFor(at, at.stretch.EndFrame - at.frame); }

// He stays for so many frames, and then does all that he would have done before; later he makes up for it.
void HoldBack(const UnitMoment& at, int frames);

// Whom the engine moves faster than anybody runs catches up on foot.
void LimitSteps(const UnitMoment& way);

glm::vec2 StepTowards(glm::vec2 from, glm::vec2 to, float most);

}  // namespace client
