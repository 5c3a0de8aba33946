#pragma once

#include "app/assets/Styles.h"

// Each stands beside a graphic and gives it one style of a list, by name or by index:
//   <UIColorStyle list="Rarity" name="Rare"/>         _rarity->UpdateStyle(footballer.Rarity());
// A name or index that the list does not have is logged, and another style is taken.
namespace client {

class UIColorStyle : public Component {
public:
    void Describe(Description& d) override { d("list", colorStyle)("name", _curStyleName); }
    void Awake() override { UpdateStyle(); }

    const std::string& CurStyleName();  // Without one: that of the graphic's present colour.
    void SetCurStyleName(std::string name);
    int CurStyleIdx() const;
    Graphic* TargetGraphic() const { return Get<Graphic>(); }
    void UpdateStyle();
    void UpdateStyle(int newStyleIndex);

    const ColorStyle* colorStyle = nullptr;

private:
    bool HasStyles() const { return colorStyle && !colorStyle->stylesList.empty(); }
    std::string _curStyleName;
};

class UITextStyle : public Component {
public:
    void Describe(Description& d) override { d("list", style)("name", _curStyleName); }
    void Awake() override { UpdateStyle(); }

    const std::string& CurStyleName() const { return _curStyleName; }
    void SetCurStyleName(std::string name);
    void UpdateStyle();
    void UpdateStyle(int newStyleIndex);

    const TextStyles* style = nullptr;

private:
    std::string _curStyleName;
};

class UIGradientStyle : public Component {
public:
    void Describe(Description& d) override { d("list", GradientStyle)("name", _curStyleName); }
    void Awake() override { UpdateStyle(); }

    const std::string& CurStyleName() const { return _curStyleName; }
    void SetCurStyleName(std::string name);
    void UpdateStyle();
    void UpdateStyle(int newStyleIndex);

    const client::GradientStyle* GradientStyle = nullptr;

private:
    std::string _curStyleName;
};

}  // namespace client
