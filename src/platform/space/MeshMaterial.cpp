#include "platform/space/MeshMaterial.h"

#include "base/Describe.h"
#include "base/Log.h"
#include "platform/render/Sprite.h"

#include <algorithm>
#include <sstream>

namespace platform {

namespace {
std::string WithoutSpaces(const std::string& text) {
    const size_t first = text.find_first_not_of(" \n");
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(" \n") - first + 1);
}

bool ReadUniform(const std::string& name, const std::string& text, MeshMaterial& material) {
    std::vector<float> numbers;
    std::istringstream words(text);
    for (float number = 0; words >> number;) numbers.push_back(number);
    if (words.eof() && !numbers.empty()) return material.Set(name, numbers), true;
    if (Color color; FromText(text, color)) return material.Set(name, color), true;

    constexpr std::string_view TILE = "tile ";
    const auto texture =
        text.starts_with(TILE) ? FindTexture(text.substr(TILE.size()), Texture::Edge::REPEAT) : FindTexture(text);
    material.Set(name, texture);
    return texture != nullptr;
}
}  // namespace

uint64_t MeshMaterial::NewStamp() {
    static uint64_t stamps = 0;
    return ++stamps;
}

const MeshMaterial::Value* MeshMaterial::Find(std::string_view name) const {
    const auto found = std::ranges::find(_values, name, &Value::name);
    return found == _values.end() ? nullptr : &*found;
}

MeshMaterial::Value& MeshMaterial::Entry(std::string_view name) {
    const auto found = std::ranges::find(_values, name, &Value::name);
    return found != _values.end() ? *found : _values.emplace_back(Value{std::string(name), {}, nullptr});
}

MeshMaterial& MeshMaterial::Set(std::string_view name, std::span<const float> values) {
    std::vector<float>& numbers = Entry(name).numbers;
    if (std::ranges::equal(numbers, values)) return *this;
    numbers.assign(values.begin(), values.end());
    _stamp = NewStamp();
    return *this;
}

MeshMaterial& MeshMaterial::Set(std::string_view name, std::shared_ptr<const Texture> texture) {
    if (std::exchange(Entry(name).texture, texture) != texture) _stamp = NewStamp();
    return *this;
}

MeshMaterial& MeshMaterial::Define(std::string_view name, int value) {
    const std::string start = "#define " + std::string(name) + " ", line = start + std::to_string(value) + "\n";
    const size_t at = _defines.find(start);
    if (at == _defines.npos)
        _defines += line;
    else if (_defines.compare(at, line.size(), line) != 0)
        _defines.replace(at, _defines.find('\n', at) + 1 - at, line);
    else
        return *this;
    _stamp = NewStamp();
    return *this;
}

MeshMaterial& MeshMaterial::SetOrder(int added) {
    if (std::exchange(_order, added) != added) _stamp = NewStamp();
    return *this;
}

std::span<const float> MeshMaterial::Values(std::string_view name) const {
    const Value* value = Find(name);
    return value ? value->numbers : std::span<const float>();
}

const Texture* MeshMaterial::GetTexture(std::string_view name) const {
    const Value* value = Find(name);
    return value ? value->texture.get() : nullptr;
}

uint64_t MeshMaterial::Stamp() const {
    uint64_t stamp = _stamp;
    for (const Value& value : _values)
        if (value.texture) stamp += uint64_t{value.texture->Version()} << 40;
    return stamp;
}

bool FromText(std::string_view text, MeshMaterial& material) {
    std::istringstream entries{std::string(text)};
    std::string entry;
    std::getline(entries, entry, ';');
    try {
        material = MeshMaterial(WithoutSpaces(entry));
    } catch (const std::runtime_error& error) {
        Log(LogLevel::Error, error.what());
        return false;
    }
    while (std::getline(entries, entry, ';')) {
        const size_t equals = entry.find('=');
        if (equals == entry.npos ||
            !ReadUniform(WithoutSpaces(entry.substr(0, equals)), WithoutSpaces(entry.substr(equals + 1)), material))
            return false;
    }
    return true;
}

std::shared_ptr<const Texture> FindTexture(const std::string& sprite, Texture::Edge edge, float sharpness) {
    static std::map<std::tuple<std::string, Texture::Edge, float>, std::weak_ptr<const Texture>> inUse;
    auto& known = inUse[{sprite, edge, sharpness}];
    if (auto texture = known.lock()) return texture;
    const SpriteRef found = Sprite::Find(sprite);
    if (!found) return nullptr;
    const auto texture = std::make_shared<Texture>(found->Pixels(glm::max(ivec2(found->Size() * sharpness), 1)), edge);
    texture->UseMipmaps();
    known = texture;
    return texture;
}

}  // namespace platform
