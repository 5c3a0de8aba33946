#pragma once

#include "base/Namespaces.h"

#include <memory>
#include <string>

namespace platform {

// How triangles are painted: content/shaders/NAME.glsl, in the language of OpenGL ES 3.
//
//   #pragma blend Over          Opaque (usual), Over, Add, Darkest, ByTargetAlpha: see Blend
//   #pragma cull None           Back (usual), Front, None
//   #pragma depth Off           Write (usual if opaque), Test (usual otherwise), Off
//   #pragma order 20            low ones first; 0 if opaque, else 100. Equals: opaque near ones first, others last
//   #include "Light"            content/shaders/Light.glsl, anywhere
//   uniform vec3 tint;          what stands before the first "---" is part of both stages
//   VARYING float haze;         "out" in one and "in" in the other
//   --- vertex                  may be left out: vPosition (in the world), vNormal, vColor and vUv are then handed on
//   void main() { haze = 0.0; gl_Position = toClip * toWorld * vec4(position, 1.0); }
//   --- pixel
//   void main() { result = vec4(tint, 1.0); }
//
// Given to the vertex stage: position, normal, color and uv, as in Vertex; and the macro VERTEX. To both: mat4 toWorld,
// toClip and fromClip; vec3 eye, viewRight and viewUp; vec2 pictureSize; float time, the world's clock. Whatever reads
// `time` is drawn anew in every frame. All other uniforms are a material's: float, vec2, vec3, vec4, mat4, arrays of
// those, and sampler2D. Pictures are drawn top row first: y runs downwards in clip space and in gl_FragCoord.
// Colours are multiplied by their alpha. What is solid writes SOLID as its alpha: 1, or its depth for a camera whose
// edges are smoothed over time.
struct Shader {
    enum class Blend {
        Opaque,
        Over,
        Add,
        Darkest,        // The smaller of each channel: gathers shadows in alpha, where overlaps then don't add up.
        ByTargetAlpha,  // Multiplies the picture's colour by its own alpha, and replaces that: applies those shadows.
    };
    enum class Cull { Back, Front, None };
    enum class Depth { Write, Test, Off };

    // Read once. Throws std::runtime_error "file:line: what was expected"; the driver's own words are logged when it is
    // first drawn.
    static std::shared_ptr<const Shader> Find(const std::string& name);

    std::string name;
    std::string vertexSource, pixelSource;
    Blend blend = Blend::Opaque;
    Cull cull = Cull::Back;
    Depth depth = Depth::Write;
    int order = 0;
};

}  // namespace platform
