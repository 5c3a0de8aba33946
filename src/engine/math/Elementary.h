#pragma once

// The elementary functions in plain double arithmetic, right to the last one or two bits. The system's library won't
// do: it picks variants by processor, and one bit of difference makes another match.
namespace engine::Elementary {

double sin(double radians);
double cos(double radians);
double tan(double radians);

// From -pi to pi. One of the two must differ from 0.
double atan2(double y, double x);
double acos(double x);

double exp(double x);
double ln(double x);
double log10(double x);
double pow(double base, double exponent);

}  // namespace engine::Elementary
