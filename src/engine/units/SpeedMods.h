#pragma once

namespace engine {

// The coefficients of the footballers' pace and fatigue, from the configuration.
struct SpeedMods {
    double SpeedCoef = 0.3;
    double StaminaCoef = 0.00011;  // Lost per second by a footballer as athletic as the enemy's average.
    double AthleticismDelta = 0.3;

    // By this every running speed of a footballer is multiplied: 2.1 to 3.5 when he is fresh.
    double getSpeedMod(double stamina, double athleticism) const;
    double getStaminaLossPerSecond(double skill, double enemyAvgSkill) const;
    // The share of athleticism alone.
    static double getSpeedModByCurrentSkill(double skill);
};

}  // namespace engine
