#pragma once

#include "engine/units/FootballerOnField.h"

namespace engine {

class Rectangle;

// The player in goal: guards it while his team defends, catches the ball in his zone and tires slowly.
class Goalkeeper : public FootballerOnField {
public:
    using FootballerOnField::FootballerOnField;

    bool isGoalkeeper() const override { return true; }

    // His penalty area on the pitch, where he may use his hands. Follows the side that his team defends now.
    Rectangle activeZone() const;
    bool canInterceptBall(const Coords& interceptCoords, const Ball& ball) const;

    void setState(const AnyState& newState) override;
    void move() override;
    void captureBall(Ball& ball) override;
    void UpdateStamina(int deciseconds) override;
};

}  // namespace engine
