#pragma once

#include "platform/render/Texture.h"
#include "platform/space/Shader.h"
#include "platform/ui/Geometry.h"

#include <span>
#include <vector>

namespace platform {

using glm::vec4;

// A shader and the values of its uniforms. It is a plain value: a copy can be changed by itself. Setting what is
// already set changes nothing and costs no new picture. A uniform that it doesn't name is taken from Space::globals, or
// is 0.
//
// In templates: material="Metal; tint=#ffc93c; gloss=0.3; shift=1 0; picture=stadium/boards; grain=tile noise"
// A texture is a sprite's name; after "tile" it repeats.
class MeshMaterial {
public:
    MeshMaterial() = default;  // Without a shader nothing is drawn.
    explicit MeshMaterial(const std::string& shader) : _shader(Shader::Find(shader)) {}

    MeshMaterial& Set(std::string_view name, std::span<const float> values);
    MeshMaterial& Set(std::string_view name, float value) { return Set(name, std::span(&value, 1)); }
    MeshMaterial& Set(std::string_view name, const vec2& value) { return Set(name, std::span(&value.x, 2)); }
    MeshMaterial& Set(std::string_view name, const vec3& value) { return Set(name, std::span(&value.x, 3)); }
    MeshMaterial& Set(std::string_view name, const vec4& value) { return Set(name, std::span(&value.x, 4)); }
    MeshMaterial& Set(std::string_view name, const mat4& value) { return Set(name, std::span(&value[0].x, 16)); }
    MeshMaterial& Set(std::string_view name, const Color& c) {
        return Set(name, vec4(c.r, c.g, c.b, c.a));
    }  // Or vec3.
    MeshMaterial& Set(std::string_view name, std::span<const vec3> all) {
        return Set(name, std::span(&all[0].x, all.size() * 3));
    }
    MeshMaterial& Set(std::string_view name, std::span<const vec4> all) {
        return Set(name, std::span(&all[0].x, all.size() * 4));
    }
    MeshMaterial& Set(std::string_view name, std::shared_ptr<const Texture> texture);

    // "#define NAME VALUE" for both stages. Each set of those is a program of its own, which takes a while to make.
    MeshMaterial& Define(std::string_view name, int value);
    MeshMaterial& SetOrder(int added);  // To the shader's.

    const Shader* GetShader() const { return _shader.get(); }
    std::span<const float> Values(std::string_view name) const;  // Empty: not set.
    const Texture* GetTexture(std::string_view name) const;
    const std::string& Defines() const { return _defines; }
    int Order() const { return _shader->order + _order; }
    uint64_t Stamp() const;  // Another one after every change, to its textures' pixels too.

private:
    struct Value {
        std::string name;
        std::vector<float> numbers;
        std::shared_ptr<const Texture> texture;
    };
    const Value* Find(std::string_view name) const;
    Value& Entry(std::string_view name);
    static uint64_t NewStamp();

    std::shared_ptr<const Shader> _shader;
    std::vector<Value> _values;
    std::string _defines;
    int _order = 0;
    uint64_t _stamp = NewStamp();
};

bool FromText(std::string_view text, MeshMaterial& material);

// A sprite's picture with mipmaps, `sharpness` pixels for each of its units; shared by all who ask at one time.
// nullptr: there is no such sprite.
std::shared_ptr<const Texture> FindTexture(const std::string& sprite, Texture::Edge edge = Texture::Edge::CLAMP,
                                           float sharpness = 1);

}  // namespace platform
