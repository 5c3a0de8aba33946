#include "screens/base/BakedModel.h"

#include "base/Log.h"
#include "platform/assets/Assets.h"

namespace client {

namespace {
std::optional<LightMap> ReadLightMap(const std::string& model, const char* extension) {
    try {
        return LightMap::Decode(ReadAsset("made-models/" + model + extension).value_or(""));
    } catch (const std::runtime_error&) {
        Log(LogLevel::Error, "Light data for building " + model + " not found");
        return std::nullopt;
    }
}

std::shared_ptr<const Texture> TextureOf(LightMap light) {
    Picture picture;
    picture.size = light.size;
    picture.pixels = std::move(light.pixels);
    return std::make_shared<Texture>(std::move(picture));
}
}  // namespace

std::optional<LightMap> ReadGroundLight(const std::string& model) { return ReadLightMap(model, ".ground"); }

MeshMaterial GroundMaterial(LightMap light) {
    const vec2 size(light.size);
    MeshMaterial material("Baked");
    material.Set("groundPart", vec4(float{LightMap::GROUND_PIXELS} / size, -vec2(light.corner) / size));
    // After all that stands on it: what that hides is then never painted.
    return material.Define("GROUND", 1).Set("light", TextureOf(std::move(light))).SetOrder(1);
}

void ShowBakedModel(MeshRenderer& renderer, const std::string& model, const MeshMaterial& ground) {
    MeshMaterial standing("Baked");
    if (auto light = ReadLightMap(model, ".light"))
        standing.Set("light", TextureOf(std::move(*light)));
    else
        standing.Define("UNBAKED", 1);
    renderer.SetMesh(Mesh::Find(model));
    renderer.materials = {standing, ground};
}

}  // namespace client
