#pragma once

#include "app/assets/GObjectPoolManager.h"

namespace platform {
class Animator;
}

namespace client {

class UIColorStyle;

// On which side of its target a hint stands. Horizontal: right if there is room, else left; Vertical: above, else
// below.
enum class HintLayout { Top, Bottom, Left, Right, Horizontal, Vertical };
enum class ArrowLayout { Top, CenterVertical, Bottom, Left, CenterHorizontal, Right };
enum class HintBgColorStyle { Dark, Default };

// What a hint is to show, and where. Each kind of hint has a kind of its own.
struct HintData {
    virtual ~HintData() = default;
    virtual PrefabNames PrefabName() const = 0;
    virtual void Describe(Description& d);

    client::HintLayout HintLayout = client::HintLayout::Vertical;
    vec2 PositionOffset{0};  // In the target's units, for a hint below or right of it; mirrored for the other sides.
    bool ShowGlareAnimation = false;
    HintBgColorStyle ColorStyle = HintBgColorStyle::Default;
};
template <PrefabNames PREFAB>
struct HintDataOf : HintData {
    static constexpr PrefabNames GROUP = PREFAB;
    PrefabNames PrefabName() const override { return PREFAB; }
};

// A small sheet with an arrow that explains something and closes by itself. The HintsController shows it.
class BaseHint : public Component, public IPoolObject {
public:
    void Describe(Description& d) override;
    void Awake() override { _authoredCloseTime = _autoCloseTime; }
    void Create() override { _autoCloseTime = _authoredCloseTime; }

    void Initialize(const HintData& data);  // Afterwards its size is final.
    // `shift` moves the arrow along its side, at most into a corner.
    void SetLayout(client::HintLayout hintLayout, ArrowLayout arrowLayout, vec2 shift);
    void ShowGlareAnimation();
    virtual void Close();

    // 0: it stays. Counts for this showing, and only before the hint has faded in.
    void SetAutoCloseTime(float seconds) { _autoCloseTime = seconds; }

    client::HintLayout HintLayout() const { return _hintLayout; }  // One of the four sides.
    RectTransform& HintBgRect() const { return *_hintBgRect; }
    float HintOffset() const { return _hintOffset; }    // From the target to the hint.
    float ArrowOffset() const { return _arrowOffset; }  // From the hint's corner to an arrow that is off centre.

protected:
    virtual void OnInitialize(const HintData& data) = 0;
    void StayEmpty(const std::string& error);  // What it showed last time must not pass for the answer.

private:
    void OnShowAnimationEnd();
    void OnCloseAnimationEnd();

    Weak<Animator> _animator;
    Weak<RectTransform> _hintBgRect, _arrowRect;
    Weak<Object> _content;
    Weak<UIColorStyle> _colorStyle, _colorStyleTriangle;
    float _hintOffset = 26, _arrowOffset = 40, _arrowHintPadding = 1;
    float _autoCloseTime = 3, _authoredCloseTime = 3;
    client::HintLayout _hintLayout = client::HintLayout::Top;
};

// The hint for one kind of data.
template <class Data>
class HintOf : public BaseHint {
public:
    PrefabNames Group() const override { return Data::GROUP; }

protected:
    virtual void Fill(const Data& data) = 0;

private:
    void OnInitialize(const HintData& data) override {
        if (const auto* own = dynamic_cast<const Data*>(&data)) return Fill(*own);
        StayEmpty(Format("Wrong hint data. Expected: [{0}], Current: [{1}]", typeid(Data).name(), typeid(data).name()));
    }
};

}  // namespace client
