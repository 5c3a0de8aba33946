/*
 * Works out two factors for running speed, one from athleticism and one from stamina, and the
 * stamina that a footballer loses against a given enemy average.
 */
#include "engine/units/SpeedMods.h"

#include "engine/math/GMath.h"
#include "engine/pitch/CurrentStateOnField.h"

namespace engine {

// The tenth root flattens differences: athleticism 0 gives about 2.11 and 1 about 2.32.
double SpeedMods::getSpeedModByCurrentSkill(double athleticism) { return GMath::Pow(athleticism * 50 + 30, 0.1) * 1.5; }

double SpeedMods::getSpeedModByStamina(double stamina) const {
    // Full stamina gives 1; with SpeedCoef 0.3 half of it still gives about 0.9.
    return GMath::Pow(GMath::Sin(GMath::PI * stamina * 0.5), SpeedCoef);
}

double SpeedMods::getStaminaLossPerSecond(double skill, double enemyAvgSkill) const {
    const double advantage = CurrentStateOnField::calcMagicProbabilityFormula(
        0.5, 0.5 + AthleticismDelta, 0.5 - AthleticismDelta, skill, enemyAvgSkill);
    // An advantage of 0.5 costs exactly StaminaCoef, one of 0.8 only 0.7 of it.
    return (1.5 - advantage) * StaminaCoef;
}

}  // namespace engine
