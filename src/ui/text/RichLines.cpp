#include "ui/text/RichLines.h"

#include "platform/assets/Assets.h"
#include "platform/scene/Layers.h"
#include "platform/ui/Image.h"

#include <algorithm>

namespace client {

static const Registered<RichLines> registeredRichLines("RichLines");

namespace {
constexpr const char *SUB_TEXT_NAME = "_subText", *SUB_IMAGE_NAME = "_subImage";
constexpr float ENDLESS = 1e5f;
constexpr size_t KNOWN_LAYOUTS = 4;

Shadow* FindEffect(const Object& object, const ComponentType& type) {
    for (const auto& component : object.Components())
        if (component->Type() == &type) return static_cast<Shadow*>(component.get());
    return nullptr;
}

// A text names a template, as it names a sprite for an image.
Object* ObjectOf(const TextValue& value) try {
    return value.object ? value.object->Get() : const_cast<Object*>(&ContentTemplates().Get(value.text));
} catch (const std::exception& error) {
    Log(LogLevel::Error, error.what());
    return nullptr;
}
}  // namespace

void SetEffect(Object& object, const ComponentType& type, vec2 distance, const Color& color, bool useGraphicAlpha) {
    Shadow* effect = FindEffect(object, type);
    if (!effect) effect = &static_cast<Shadow&>(object.Add(type));
    effect->SetEffectDistance(distance);
    effect->SetEffectColor(color);
    effect->SetUsesGraphicAlpha(useGraphicAlpha);
    effect->SetEnabled(true);
}

void RichLines::DropClonedChildren() {
    for (size_t i = GetObject().Children().size(); i-- > 0;)
        if (Object& child = *GetObject().Children()[i]; child.name == SUB_TEXT_NAME || child.name == SUB_IMAGE_NAME)
            child.Destroy();
}

Object& RichLines::AddChild(const char* name) {
    Object& child = GetObject().AddChild(name);
    child.layer = GetObject().layer;
    child.transform.SetAnchors({0, 1}, {0, 1});
    child.transform.SetPivot({0, .5f});
    return child;
}

void RichLines::Begin() {
    for (const auto& instance : std::exchange(_instances, {}))
        if (instance) instance->Destroy();
    for (Adopted& adopted : _adopted) adopted.isUsed = false;
    for (auto& data : Label()._objectsInfo) {
        data.Images.clear();
        data.Objects.clear();
    }
    _things.clear();
    _measures.clear();
    _usedImages = 0;
}

Object& RichLines::InsertImage(const TextValue& value, TovikUIText::ObjectData& data) {
    if (_usedImages == _images.size()) _images.emplace_back(&AddChild(SUB_IMAGE_NAME).Add<Image>());
    Image& image = *_images[_usedImages++];
    image.SetTakesHits(false);
    image.SetSprite(value.sprite ? value.sprite : Sprite::Find(value.text));
    image.Transform().SetSizeDelta(image.GetSprite() ? image.GetSprite()->Size()
                                                     : vec2(UsedFontSize(Label().Settings())));
    data.Images.emplace_back(&image);
    return image.GetObject();
}

Object& RichLines::InsertObject(Object& value, TovikUIText::ObjectData& data) {
    auto adopted = std::ranges::find(_adopted, Weak(&value), &Adopted::object);
    Object* object = &value;
    if (!value.GetWorld() || (adopted != _adopted.end() && adopted->isUsed)) {
        object = &value.CloneInto(GetObject());
        _instances.emplace_back(object);
    } else {
        if (adopted == _adopted.end()) adopted = _adopted.insert(adopted, {&value, value.transform.LocalScale(), true});
        adopted->isUsed = true;
        value.SetParent(GetObject(), Object::Keep::STORED_VALUES);
    }
    if (adopted != _adopted.end()) object->transform.SetLocalScale(adopted->initialScale);
    object->SetActive(true);
    SetLayerWithChildren(*object, GetObject().layer);
    object->transform.SetAnchors({0, 1}, {0, 1});
    data.Objects.emplace_back(object);
    if (Label().InitObject) Label().InitObject(data, static_cast<int>(data.Objects.size()) - 1);
    return *object;
}

bool RichLines::Insert(const LocaleString::SectionItemInfo& item, const TextValue& value,
                       TovikUIText::ObjectData& data) {
    const bool isImage = item.SectionType == LocaleString::SectionTypes::Image;
    Object* const given = isImage ? nullptr : ObjectOf(value);
    if (!isImage && !given) return false;
    Object& object = isImage ? InsertImage(value, data) : InsertObject(*given, data);

    RectTransform& transform = object.transform;
    vec3 scale = isImage ? vec3(1) : transform.LocalScale();
    const float height = transform.Bounds().Size().y * scale.y;
    const float factor = item.ScaleToRow && height > 0
                             ? UsedFontSize(Label().Settings()) / height
                             : static_cast<float>(data.CustomScale ? data.CustomScale : item.Scale) / 100;
    if (isImage)
        transform.SetSizeDelta(transform.SizeDelta() * factor);
    else
        scale *= factor;

    const Rect bounds = transform.Bounds();
    _things.push_back({&object, scale, vec2(bounds.min.x, bounds.Center().y) * vec2(scale)});
    const int offsetY = data.UseDefaultObjectOffset ? Label()._defaultObjectOffsetY : data.CustomOffsetY;
    _measures.push_back({bounds.Size() * vec2(scale), static_cast<float>(offsetY)});
    return true;
}

void RichLines::End(std::string text) {
    for (const Adopted& adopted : _adopted)
        if (!adopted.isUsed && adopted.object && adopted.object->Parent() == &GetObject()) adopted.object->Destroy();
    std::erase_if(_adopted, [](const Adopted& adopted) { return !adopted.isUsed; });
    for (size_t i = _usedImages; i < _images.size(); ++i) _images[i]->GetObject().SetActive(false);
    _text = std::move(text);
    _known.clear();
    Arrange(Axis::VERTICAL);
    Paint();
    if (GetObject().GetWorld()) Fade(0);
    SetDirty();
}

const RichLayout& RichLines::LaidOut(vec2 box) const {
    TextSettings settings = Label().Settings();
    settings.box = box;
    for (const auto& [asked, layout] : _known)
        if (asked == settings) return layout;
    if (_known.size() == KNOWN_LAYOUTS) _known.erase(_known.begin());
    return _known.emplace_back(settings, LayOutRichText(_text, _measures, settings, Label().Margin())).second;
}

float RichLines::Preferred(Axis axis) const {
    return axis == Axis::HORIZONTAL ? LaidOut(vec2(ENDLESS)).size.x : LaidOut({Transform().Size().x, ENDLESS}).size.y;
}

vec2 RichLines::LinePosition(int index) const {
    const auto& positions = LaidOut(Transform().Size()).linePositions;
    const Rect rect = Transform().LocalRect();
    return static_cast<size_t>(index) < positions.size() ? vec2(rect.min.x, rect.max.y) + positions[index] : vec2(0);
}

void RichLines::Arrange(Axis axis) {
    if (axis != Axis::VERTICAL) return;  // Only now are both sizes final.
    const RichLayout layout = LaidOut(Transform().Size());
    std::vector<bool> shown(_things.size());
    size_t pieces = 0;
    for (const RichLayout::Unit& unit : layout.units) {
        if (unit.thing < 0) {
            ShowPiece(pieces++, unit, layout.scale);
        } else if (const Thing& thing = _things[unit.thing]; thing.object) {
            shown[unit.thing] = true;
            thing.object->transform.SetLocalScale(thing.scale * layout.scale);
            thing.object->transform.SetAnchoredPosition(unit.position - thing.leftMiddle * layout.scale);
        }
    }
    for (size_t i = 0; i < _things.size(); ++i)
        if (_things[i].object) _things[i].object->SetActive(shown[i]);
    for (size_t i = pieces; i < _pieces.size(); ++i) _pieces[i]->GetObject().SetActive(false);
}

void RichLines::ShowPiece(size_t index, const RichLayout::Unit& unit, float scale) {
    if (index == _pieces.size()) {
        Text& made = *_pieces.emplace_back(&AddChild(SUB_TEXT_NAME).Add<Text>());
        made.SetTakesHits(false);
        made.SetTint(Label()._tintToCome);
        PaintPiece(made);
    }
    Text& piece = *_pieces[index];
    piece.SetSettings(PieceSettings(Label().Settings()));
    piece.SetText(unit.markup);
    piece.Transform().SetSizeDelta(unit.size);
    piece.Transform().SetLocalScale(vec3(scale));
    piece.Transform().SetAnchoredPosition(unit.position);
    piece.GetObject().SetActive(true);
}

void RichLines::PaintPiece(Text& piece) {
    piece.SetColor(Label().GetColor());
    for (const ComponentType* type : {Registered<Shadow>::type, Registered<Outline>::type}) {
        const Shadow* effect = FindEffect(GetObject(), *type);
        if (effect && (effect->IsEnabled() || !IsEnabled()))  // While the label is off, so are all its effects.
            SetEffect(piece.GetObject(), *type, effect->EffectDistance(), effect->EffectColor(),
                      effect->UsesGraphicAlpha());
        else if (Shadow* former = FindEffect(piece.GetObject(), *type))
            former->SetEnabled(false);
    }
}

void RichLines::Paint() {
    const TovikUIText& label = Label();
    for (const auto& piece : _pieces) PaintPiece(*piece);
    for (const auto& image : _images)
        image->SetColor(label.ImagesTakeTextColor() ? label.GetColor() : label._customImagesColor);
}

void RichLines::Fade(float seconds) {
    const TovikUIText& label = Label();
    for (const auto& piece : _pieces) piece->CrossFade(label._tintToCome, seconds);
    for (const auto& image : _images)
        image->CrossFade(label.ImagesTakeTextColor() ? label._tintToCome : Color(), seconds);
}

}  // namespace client
