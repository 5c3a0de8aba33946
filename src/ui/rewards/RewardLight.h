#pragma once

#include "platform/time/Tween.h"
#include "platform/ui/Image.h"

#include <enum.pb.h>

// The light in which prizes stand, and the colours and pictures that go with them.
namespace client {

Color NamedColor(std::string_view name);  // Of the palette; white for a name that it lacks.
Color ResourceColor(vamra::ResourceType type);
Color PackColor(std::string_view style);              // By a pack's UIStyle or PackIcon.
SpriteRef ResourcePicture(vamra::ResourceType type);  // A heap of it, to be shown large.

// Beams from the middle to the edge of its rectangle that turn slowly, by `turn` degrees a second.
//   <LightRays count="14" turn="8"/>
class LightRays : public Graphic {
public:
    void Describe(Description& d) override;
    void Update() override;
    void Draw(UiMesh& mesh) override;

private:
    int _count = 14;
    float _turn = 8, _angle = 0;
};

// Twinkles in its colour, or scraps of coloured paper, that start all over its rectangle; all in one mesh.
//   <Sparks rate="12" burst="40" speed="600" lifeTime="1.2" gravity="-300" grain="18" confetti="false"/>
class Sparks : public Graphic {
public:
    void Describe(Description& d) override;
    void Update() override;
    void OnDisable() override;
    void Draw(UiMesh& mesh) override;

    void Burst();
    void Emit(vec2 from);  // One, from a place in its own space.

private:
    struct Spark {
        vec2 place, velocity;
        float age, life, size, spin;
        Color color;
    };
    vec2 AnyPlace() const;
    void DrawScrap(UiMesh& mesh, const Spark& spark) const;
    void DrawTwinkle(UiMesh& mesh, const Spark& spark) const;

    float _rate = 0, _speed = 400, _lifeTime = 1.2f, _gravity = 0, _grain = 18;
    int _burst = 24;
    bool _confetti = false;
    float _due = 0;
    std::vector<Spark> _sparks;
};

// The template of its name: a glow with beams and drifting sparks behind a prize.
class RewardLight : public Component {
public:
    void Describe(Description& d) override;

    void SetColor(const Color& color);
    void Burst();  // The moment in which the prize arrives: a ring and a shower of sparks.
    void Confetti() { _confetti->Burst(); }

private:
    std::vector<Weak<Graphic>> _tinted;
    Weak<Sparks> _shower, _confetti;
    Weak<Graphic> _ring;
    TweenId _wave;
};

}  // namespace client
