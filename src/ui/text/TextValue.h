#pragma once

#include "base/Text.h"
#include "platform/render/Sprite.h"
#include "platform/scene/Object.h"

#include <optional>

namespace client {

// What fills a placeholder of a label: a text or number, a sprite or its name, an object, a template or its name.
struct TextValue {
    TextValue() = default;
    template <class T>
    requires(std::is_convertible_v<const T&, FormatValue> && !std::is_convertible_v<T, const Object*>)
        TextValue(const T& value)
        : text(FormatValue(value).Text()) {}
    TextValue(SpriteRef picture) : sprite(std::move(picture)), isMissing(!sprite) {}
    TextValue(const Object* thing) : object(const_cast<Object*>(thing)), isMissing(!thing) {}

    std::string text;
    SpriteRef sprite;
    std::optional<Weak<Object>> object;
    bool isMissing = false;

    friend bool FromText(std::string_view written, TextValue& value) {
        value = written;
        return true;
    }
};

}  // namespace client
