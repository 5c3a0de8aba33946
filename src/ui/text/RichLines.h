#pragma once

#include "platform/ui/MeshEffects.h"
#include "ui/text/RichLayout.h"
#include "ui/text/TovikUIText.h"

namespace client {

// The children of a label that holds images, objects or paragraphs. As a layout group it breaks the lines anew whenever
// the label's size changes. Pieces of text and images are reused from one text to the next.
class RichLines : public LayoutGroup {
public:
    // Begin, one Insert for each INLINE_MARK (false: there is nothing to insert), End.
    void Begin();
    bool Insert(const LocaleString::SectionItemInfo& item, const TextValue& value, TovikUIText::ObjectData& data);
    void End(std::string text);

    void Paint();  // Takes the label's colours and effects over.
    void Fade(float seconds);
    void DropClonedChildren();

    float Preferred(Axis axis) const;
    vec2 LinePosition(int index) const;
    const std::string& WholeText() const { return _text; }
    void Arrange(Axis axis) override;

protected:
    LayoutSizes Sum(Axis) const override { return {}; }

private:
    struct Thing {
        Weak<Object> object;
        vec3 scale{1};
        vec2 leftMiddle{0};  // From its pivot, scaled.
    };
    struct Adopted {
        Weak<Object> object;
        vec3 initialScale;
        bool isUsed;
    };
    TovikUIText& Label() const { return *Get<TovikUIText>(); }
    Object& AddChild(const char* name);
    Object& InsertImage(const TextValue& value, TovikUIText::ObjectData& data);
    Object& InsertObject(Object& value, TovikUIText::ObjectData& data);
    const RichLayout& LaidOut(vec2 box) const;
    void ShowPiece(size_t index, const RichLayout::Unit& unit, float scale);
    void PaintPiece(Text& piece);

    std::string _text;
    std::vector<Thing> _things;
    std::vector<InlineThing> _measures;  // Of `_things`.
    std::vector<Weak<Text>> _pieces;
    std::vector<Weak<Image>> _images;
    size_t _usedImages = 0;
    std::vector<Weak<Object>> _instances;
    std::vector<Adopted> _adopted;
    mutable std::vector<std::pair<TextSettings, RichLayout>> _known;  // One layout pass asks for up to three boxes.
};

// Gives the object a Shadow or Outline if it has none, and sets it.
void SetEffect(Object& object, const ComponentType& type, vec2 distance, const Color& color, bool useGraphicAlpha);

}  // namespace client
