#include "ui/figures/FootballerForm.h"

#include "platform/scene/Search.h"
#include "platform/ui/Toggle.h"

namespace client {

static const Registered<FootballerForm> registeredFootballerForm("FootballerForm");

void FootballerForm::Describe(Description& d) { d("Shirt", Shirt)("Decor", Decor).Optional("VIPDecor", VIPDecor); }

void FootballerForm::SetColors(std::span<const Color> colors) {
    if (colors.size() < 2) throw std::runtime_error("Insufficient colors count!!!!");
    Shirt->SetColor(colors[0]);
    Decor->SetColor(colors[1]);
    if (isVIPForm() && colors.size() == 3) VIPDecor->SetColor(colors[2]);
}

void FootballerForm::SetColors(std::span<Toggle* const> toggles) {
    if (toggles.size() < 2) throw std::runtime_error("Insufficient toggles!!!!");
    std::vector<Color> colors;
    for (const Toggle* toggle : toggles) {
        const auto images = GetAllInChildren<Image>(toggle->GetObject());
        colors.push_back(images.empty() ? Color() : images[0]->GetColor());
    }
    SetColors(colors);
}

}  // namespace client
