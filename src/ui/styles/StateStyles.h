#pragma once

#include "app/assets/Styles.h"
#include "platform/ui/Selectable.h"

namespace client {

// Stands beside a button or toggle and shows its state: it tints `background` and `inner`, which it makes white first.
class UISelectableStyle : public Component {
public:
    using State = Selectable::State;

    void Describe(Description& d) override;
    virtual const ButtonStyle* GetStyle() const = 0;
    void UpdateStyle();  // The present state, at once.
    void UpdateColor(State state, bool instant);

    Weak<Graphic> backgroundGraphic, innerGraphic;  // The first is its own object's, unless another is named.

protected:
    struct Colors {
        Color background, inner;
    };
    virtual Colors GetStateColors(State state) const;
};

class UIButtonStyle : public UISelectableStyle {
public:
    void Describe(Description& d) override;
    const ButtonStyle* GetStyle() const override;
    using UISelectableStyle::UpdateStyle;
    void UpdateStyle(const ButtonStyle* newStyle);

    const ButtonStyle* Style = nullptr;
    const ButtonStyle* DisabledStyle = nullptr;  // If there is one: while ButtonEnabled is off.
};

class UIToggleStyle : public UISelectableStyle {
public:
    void Describe(Description& d) override;
    const ButtonStyle* GetStyle() const override { return style; }
    using UISelectableStyle::UpdateStyle;
    void UpdateStyle(const ToggleStyle* newStyle);

    const ToggleStyle* style = nullptr;

protected:
    Colors GetStateColors(State state) const override;
};

}  // namespace client
