/*
 * Turns an SVG file into a white picture whose alpha is the area that its shapes cover. DrawIcon
 * finds the shapes and has Coverage render each into a grey map of its own, which it then merges
 * into one. For that, ContoursOf reduces any shape to polygons: PathReader interprets a path's
 * commands, and RoundedBox makes the other kinds. Since curves are already split into lines by
 * then, FreeType gets nothing but straight edges, after the shape's transform, the icon's scale
 * and a flip of the y axis.
 */
#include "platform/render/Icon.h"

#include "base/Xml.h"
#include "platform/ui/Geometry.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <glm/mat3x2.hpp>

#include <charconv>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace platform {

namespace {
using Contour = std::vector<vec2>;
// Lines for a Bézier curve or a quarter of a rounded corner; an elliptical arc gets four times as
// many, whatever its angle.
constexpr int CURVE_STEPS = 16;
constexpr float TURN = 2 * std::numbers::pi_v<float>;

// Turns the commands of a path into polygons.
class PathReader {
public:
    explicit PathReader(std::string_view text) : _text(text) {}

    // Can be called once, since it moves the contours out. The command outlives each round, so
    // numbers that follow without a letter repeat it: "L 1 2 3 4" draws two lines. Text that
    // starts with a number reaches Follow with command 0 and is refused there.
    std::vector<Contour> Read() {
        for (char command = 0; Skip();) {
            if (std::isalpha(static_cast<unsigned char>(_text[0])))
                command = Take();
            else if (command == 'M' || command == 'm')
                --command;  // Further points are lines.
            else if (command == 'Z' || command == 'z')
                throw std::runtime_error("a path goes on after its end");
            // Set before any argument is read and kept until the command is done, so that all
            // points of a relative curve count from its start and not from each other.
            _origin = std::islower(command) ? _at : vec2(0);
            Follow(static_cast<char>(std::toupper(command)));
        }
        return std::move(_contours);
    }

private:
    void Follow(char command) {
        // A smooth curve continues the previous one only if that was of its own family, cubic or
        // quadratic. After anything else its first control point is the current point.
        const bool followsItsKind = command == 'S' ? _last == 'C' || _last == 'S' : _last == 'Q' || _last == 'T';
        // The control point is mirrored at the current point: with _at (10, 0) and _control (8, 3)
        // this gives (12, -3).
        const vec2 mirrored = followsItsKind ? 2.f * _at - _control : _at;
        _last = command;
        switch (command) {
            case 'M':
                return _contours.push_back({_at = Point()});
            case 'L':
                return LineTo(Point());
            case 'H':
                return LineTo({_origin.x + Number(), _at.y});
            case 'V':
                return LineTo({_at.x, _origin.y + Number()});
            case 'C':
                return Cubic(Point());
            case 'S':
                return Cubic(mirrored);
            case 'Q':
                return Quadratic(Point());
            case 'T':
                return Quadratic(mirrored);
            case 'A':
                return Arc();
            case 'Z':
                // The filling closes a contour by itself, so nothing is added to the old one. A
                // new one begins at the same start, because a command after the close goes on from
                // there; if none follows, its single point covers no area.
                return _contours.push_back({_at = _contours.back().front()});
            default:
                throw std::runtime_error("unknown command in a path");
        }
    }
    void LineTo(vec2 point) { _contours.back().push_back(_at = point); }
    void Cubic(vec2 first) {
        // The arguments must be read in the order of the text. Follow has read the first point or
        // mirrored it, this takes the second, and the end comes last.
        _control = Point();
        Curve(first, _control, Point());
    }
    void Quadratic(vec2 control) {
        _control = control;
        const vec2 end = Point();
        // The same curve as a cubic one: its control points lie two thirds of the way from either
        // end to the quadratic one. With 0, 3 and 6 they are 2 and 4.
        Curve(glm::mix(_at, control, 2.f / 3), glm::mix(end, control, 2.f / 3), end);
    }
    void Curve(vec2 first, vec2 second, vec2 end) {
        // A copy, because LineTo moves _at with every step.
        const vec2 start = _at;
        for (int i = 1; i <= CURVE_STEPS; ++i) {
            const float t = static_cast<float>(i) / CURVE_STEPS, u = 1 - t;
            LineTo(u * u * u * start + 3 * u * u * t * first + 3 * u * t * t * second + t * t * t * end);
        }
    }
    // Worked out in the space where the ellipse is the unit circle.
    void Arc() {
        // Braces evaluate their elements from left to right. As arguments in parentheses the two
        // numbers could be read in either order; the same holds in Point.
        const vec2 radii = glm::abs(vec2{Number(), Number()});
        const float tilt = glm::radians(Number());
        const bool large = Flag(), clockwise = Flag();
        const vec2 end = Point();
        // Without this the matrix below could not be inverted, or `half` would be zero and divided
        // by.
        if (radii.x == 0 || radii.y == 0 || end == _at) return LineTo(end);
        const glm::mat2 fromUnit(vec2(std::cos(tilt), std::sin(tilt)) * radii.x,
                                 vec2(-std::sin(tilt), std::cos(tilt)) * radii.y);
        const vec2 from = glm::inverse(fromUnit) * _at, to = glm::inverse(fromUnit) * end, half = (to - from) * .5f;
        // When the ends are further apart than the ellipse is wide, it grows just enough to reach
        // both, and `away` becomes 0.
        const float radius = std::max(1.f, glm::length(half));
        // How far the centre lies from the middle between the ends, in lengths of `half`. For ends
        // 1 apart on the unit circle, `half` is .5 long and this is the root of 3: a distance of
        // .87.
        const float away = std::sqrt(std::max(0.f, radius * radius / glm::dot(half, half) - 1));
        const vec2 center = from + half + vec2(-half.y, half.x) * (large != clockwise ? away : -away);
        const float first = std::atan2(from.y - center.y, from.x - center.x);
        float sweep = std::atan2(to.y - center.y, to.x - center.x) - first;
        // The difference of two angles can have either sign, but the flag decides the direction.
        // From 0 to 90 degrees with the flag off, the sweep becomes -270.
        if (clockwise != (sweep > 0)) sweep += clockwise ? TURN : -TURN;
        for (int i = 1; i < 4 * CURVE_STEPS; ++i) {
            const float angle = first + sweep * static_cast<float>(i) / (4 * CURVE_STEPS);
            LineTo(fromUnit * (center + radius * vec2(std::cos(angle), std::sin(angle))));
        }
        // The exact end instead of a computed one, so that rounding does not shift what follows.
        LineTo(end);
    }

    bool Skip() {  // false: nothing is left.
        // A plus sign counts as a separator because from_chars does not accept one. If nothing but
        // separators is left, the search returns npos and the minimum removes the rest.
        _text.remove_prefix(std::min(_text.size(), _text.find_first_not_of(" ,+\t\r\n")));
        return !_text.empty();
    }
    char Take() {
        const char first = _text[0];
        _text.remove_prefix(1);
        return first;
    }
    // Takes a single character, since flags may be written without a gap: "0110" is the flags 0
    // and 1 and then the number 10.
    bool Flag() { return Skip() && Take() == '1'; }
    float Number() {
        Skip();
        float number = 0;
        // Stops at the first character that can't belong to the number, so "10-5" and "1.5.5" are
        // read as two numbers each.
        const auto [end, error] = std::from_chars(_text.data(), _text.data() + _text.size(), number);
        if (error != std::errc{}) throw std::runtime_error("a number is missing in a path");
        _text.remove_prefix(static_cast<size_t>(end - _text.data()));
        return number;
    }
    vec2 Point() { return _origin + vec2{Number(), Number()}; }

    std::string_view _text;
    // Starts with a contour at the origin, so that back() and front() exist even for a path that
    // does not begin with a move.
    std::vector<Contour> _contours{{vec2(0)}};
    vec2 _at{0}, _origin{0}, _control{0};
    char _last = 0;
};

// Joins four quarter ellipses, one for each corner. Radii as large as `half` leave no straight
// sides and give an ellipse, which is how circles are made; radii of 0 put all points of a quarter
// on the corner.
Contour RoundedBox(vec2 center, vec2 half, vec2 radii) {
    Contour contour;
    for (int corner = 0; corner < 4; ++corner) {
        const vec2 side(corner == 0 || corner == 3 ? 1 : -1, corner < 2 ? 1 : -1);
        for (int i = 0; i <= CURVE_STEPS; ++i) {
            const float angle = TURN / 4 * (static_cast<float>(corner) + static_cast<float>(i) / CURVE_STEPS);
            contour.push_back(center + side * (half - radii) + radii * vec2(std::cos(angle), std::sin(angle)));
        }
    }
    return contour;
}

std::vector<Contour> ContoursOf(pugi::xml_node shape) {
    const std::string_view kind = shape.name();
    const auto pair = [&](const char* x, const char* y) {
        return vec2(shape.attribute(x).as_float(), shape.attribute(y).as_float());
    };
    if (kind == "path") return PathReader(shape.attribute("d").value()).Read();
    if (kind == "rect") {
        const vec2 half = pair("width", "height") * .5f;
        // A radius beyond half the side would push the corners' centres past each other: a width
        // of 10 with rx 8 is rounded by 5.
        return {RoundedBox(pair("x", "y") + half, half, glm::min(half, pair("rx", "rx")))};
    }
    const vec2 radii = kind == "circle" ? pair("r", "r") : pair("rx", "ry");
    return {RoundedBox(pair("cx", "cy"), radii, radii)};
}

// Of the ways to write a transform only "matrix(a b c d e f)" is known.
glm::mat3x2 TransformOf(pugi::xml_node shape) {
    glm::mat3x2 matrix(1);
    float m[6];
    const std::string_view text = shape.attribute("transform").value();
    // Cuts off the 7 characters before the numbers and the bracket after them. Without a match the
    // matrix stays the identity.
    if (text.starts_with("matrix(") && ReadNumbers(text.substr(7, text.size() - 8), m, 6))
        matrix = {m[0], m[1], m[2], m[3], m[4], m[5]};
    return matrix;
}

// FreeType does the filling, as it does for glyphs.
std::vector<uint8_t> Coverage(pugi::xml_node shape, vec2 scale, ivec2 pixels) {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    const glm::mat3x2 transform = TransformOf(shape);
    std::vector<FT_Vector> points;
    // The element type is taken from the library's own struct, as it is for the tags below, so the
    // pointers fit however it is declared.
    std::vector<std::remove_pointer_t<decltype(FT_Outline::contours)>> ends;
    for (const Contour& contour : ContoursOf(shape)) {
        for (const vec2 point : contour) {
            const vec2 at = transform * vec3(point, 1) * scale * 64.f;  // It counts in 64ths, y up.
            // In a picture 16 pixels high, y = 2 at scale 1 becomes 1024 - 128 = 896.
            points.push_back({std::lround(at.x), pixels.y * 64 - std::lround(at.y)});
        }
        ends.push_back(static_cast<short>(points.size() - 1));
    }
    std::vector<std::remove_pointer_t<decltype(FT_Outline::tags)>> tags(points.size(), FT_CURVE_TAG_ON);
    const bool evenOdd = std::string_view(shape.attribute("fill-rule").value()) == "evenodd";
    FT_Outline outline{};
    outline.n_contours = static_cast<short>(ends.size());
    outline.n_points = static_cast<short>(points.size());
    outline.points = points.data();
    outline.tags = tags.data();
    outline.contours = ends.data();
    outline.flags = evenOdd ? FT_OUTLINE_EVEN_ODD_FILL : 0;

    // Must start at zero: the library draws into the buffer and does not clear it.
    std::vector<uint8_t> coverage(static_cast<size_t>(pixels.x * pixels.y));
    FT_Bitmap bitmap{};
    bitmap.rows = static_cast<unsigned>(pixels.y);
    bitmap.width = static_cast<unsigned>(pixels.x);
    bitmap.pitch = pixels.x;
    bitmap.buffer = coverage.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    if (FT_Outline_Get_Bitmap(library, &outline, &bitmap)) throw std::runtime_error("a shape can't be filled");
    return coverage;
}
}  // namespace

Picture DrawIcon(const std::string& svg, ivec2 pixels) {
    const XmlFile file("icon", svg);
    float box[4] = {0, 0, 16, 16};
    ReadNumbers(file.Root().attribute("viewBox").value(), box, 4);
    std::vector<uint8_t> all(static_cast<size_t>(pixels.x * pixels.y));
    for (const auto& found : file.Root().select_nodes("//path | //circle | //ellipse | //rect")) {
        const std::vector<uint8_t> shape = Coverage(found.node(), vec2(pixels) / vec2(box[2], box[3]), pixels);
        // Each shape covers its share of what is still open, so the sum can't pass 255: 128 over
        // 128 gives 128 + 63 = 191.
        for (size_t i = 0; i < all.size(); ++i) all[i] = static_cast<uint8_t>(all[i] + shape[i] * (255 - all[i]) / 255);
    }
    return Picture::WhiteWithAlpha(pixels, all.data());
}

}  // namespace platform
