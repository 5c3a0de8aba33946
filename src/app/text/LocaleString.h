#pragma once

#include "base/Namespaces.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// A text with its placeholders found once: {0} for a value, {image1} and {object2} for things that stand in the line,
// those also as {image1:50} (per cent of their size) and {image1:row} (as high as the letters).
class LocaleString {
public:
    enum class SectionTypes { Text, Image, Object };
    struct Section {
        int ID = -1;
        SectionTypes SectionType = SectionTypes::Text;
        std::string Content;  // With its braces.
    };
    struct SectionItemInfo : Section {
        int Scale = 100;
        bool ScaleToRow = false;
        int PositionIndex = -1;  // The piece of text after which it stands; -1: before all.
        size_t Start = 0;        // In String.
    };

    explicit LocaleString(std::string text = {});
    operator const std::string&() const { return String; }

    bool ContainsObjectOrImage() const { return ContainsImageRef || ContainsObjectRef; }
    bool ContainsSection(int id) const { return GetSectionByID(id); }
    const Section* GetSectionByID(int id) const;

    // The pieces of text between images and objects, as PositionIndex counts them, with the values put in.
    // A value is never searched for placeholders itself.
    std::vector<std::string> CompileWith(std::span<const std::string> replacement) const;

    std::string String;
    bool Simple = true;  // No placeholder at all.
    bool ContainsImageRef = false, ContainsObjectRef = false;
    std::vector<SectionItemInfo> SectionItems;  // Images and objects in the order of the text.
    std::vector<Section> Sections;              // The first placeholder of each number, by number.

private:
    std::string Filled(std::string_view piece, std::span<const std::string> replacement) const;
};

// For what another user typed: it shows as it is in any text, whatever markup or placeholders it seems to hold.
std::string Literal(std::string_view text);

}  // namespace client
