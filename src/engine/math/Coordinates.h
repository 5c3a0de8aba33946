#pragma once

#include "engine/math/GMath.h"

namespace engine {

// A point or vector on the pitch plane, in metres: X along the pitch from -45 to 45, Y across it from -30 to 30.
// Two points are equal within the engine's tolerance, so that equality is not transitive: no key for a container.
struct Coords {
    double X = 0;
    double Y = 0;

    // 0 for vectors below about 2 mm.
    double Length() const { return GMath::Sqrt(X * X + Y * Y); }

    void RoundToDigits() {
        X = GMath::RoundToDigits(X);
        Y = GMath::RoundToDigits(Y);
    }
};

inline Coords operator+(Coords a, Coords b) { return {a.X + b.X, a.Y + b.Y}; }
inline Coords operator-(Coords a, Coords b) { return {a.X - b.X, a.Y - b.Y}; }
inline Coords operator*(Coords a, Coords b) { return {a.X * b.X, a.Y * b.Y}; }
inline Coords operator*(Coords a, double factor) { return {a.X * factor, a.Y * factor}; }

// (0, 0) for a divisor of nearly 0.
inline Coords operator/(Coords a, double divisor) {
    return GMath::Compare(divisor, 0) ? Coords{} : Coords{a.X / divisor, a.Y / divisor};
}

inline bool operator==(Coords a, Coords b) { return GMath::Compare(a.X, b.X) && GMath::Compare(a.Y, b.Y); }

// The same in space, Z being the height above the ground.
struct Coords3d {
    double X = 0;
    double Y = 0;
    double Z = 0;

    Coords3d() = default;
    Coords3d(double x, double y, double z) : X(x), Y(y), Z(z) {}
    explicit Coords3d(Coords ground) : X(ground.X), Y(ground.Y) {}

    Coords Coords2d() const { return {X, Y}; }
    void SetCoords2d(Coords ground) {
        X = ground.X;
        Y = ground.Y;
    }

    double Length() const { return GMath::Sqrt(X * X + Y * Y + Z * Z); }

    void RoundToDigits() {
        X = GMath::RoundToDigits(X);
        Y = GMath::RoundToDigits(Y);
        Z = GMath::RoundToDigits(Z);
    }
};

inline Coords3d operator+(const Coords3d& a, const Coords3d& b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
inline Coords3d operator-(const Coords3d& a, const Coords3d& b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
inline Coords3d operator*(const Coords3d& a, double factor) { return {a.X * factor, a.Y * factor, a.Z * factor}; }
inline Coords3d operator/(const Coords3d& a, double divisor) {
    return GMath::Compare(divisor, 0) ? Coords3d{} : Coords3d{a.X / divisor, a.Y / divisor, a.Z / divisor};
}
inline bool operator==(const Coords3d& a, const Coords3d& b) {
    return GMath::Compare(a.X, b.X) && GMath::Compare(a.Y, b.Y) && GMath::Compare(a.Z, b.Z);
}

template <class T, class U>
struct Pair {
    T First{};
    U Second{};
};

}  // namespace engine
