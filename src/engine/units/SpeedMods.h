#pragma once

namespace engine {

// The coefficients of the footballers' pace and fatigue, from the configuration.
struct SpeedMods {
    double SpeedCoef = 0.3;
    double StaminaCoef = 0.00011;  // Lost per second by a footballer as athletic as the enemy's average.
    double AthleticismDelta = 0.3;

    // By both every running speed of a footballer is multiplied: together 2.1 to 3.5 when he is fresh.
    static double getSpeedModByCurrentSkill(double athleticism);
    double getSpeedModByStamina(double stamina) const;
    double getStaminaLossPerSecond(double skill, double enemyAvgSkill) const;
};

}  // namespace engine
