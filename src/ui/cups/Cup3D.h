#pragma once

#include "platform/scene/Object.h"

#include <string>

namespace platform {
class MeshRenderer;
}

namespace client {

std::string ChampionshipCupName(int divisionID);
std::string ChampionsLeagueCupName(int divisionID);

// Shows a trophy of content/models/cups.model in a window, whole, in a rectangle of any size. Asking again for the one
// that it shows does nothing. Until it is asked for one it shows `cup`, if the template names one.
class Cup3D : public Component {
public:
    void Describe(Description& d) override;
    void Awake() override;

    void SetCup(const std::string& cupName);
    void SetPvPLeagueCup(int lvl);                           // From 0 on.
    void SetWorldTourMedal(const std::string& countryCode);  // With that country's flag: "de".

private:
    void Mount();

    Weak<MeshRenderer> _cup;
    std::string _cupName, _flag;
};

// The one large cup of a window: a drag turns it, and it comes back. Its template is LiveCup.
class Cup3DWithCamera : public Cup3D {
public:
    void SetPvPTourCup(const std::string& cupName) { SetCup(cupName); }  // A tier's `Cup`.
    void SetChampionshipCup(int divisionID);
    void SetChampionsLeagueCup(int divisionID);
};

// A cup on a card or in a list: drawn once, and then only a picture. Its template is Cup.
class Cup3DRender : public Cup3D {
public:
    void RenderPvPTourCup(const std::string& cupName) { SetCup(cupName); }
    void RenderChampionshipCup(int divisionID);
    void RenderChampionsLeagueCup(int divisionID);
};

}  // namespace client
