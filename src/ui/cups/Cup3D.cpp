#include "ui/cups/Cup3D.h"

#include "base/Log.h"
#include "platform/space/Visual.h"
#include "ui/widgets/SmallWidgets.h"

namespace client {

namespace {
const Components<Cup3D, Cup3DWithCamera, Cup3DRender> registeredCup3DRender;

// Where the flag lies on the medal's model.
constexpr vec2 FLAG_MIDDLE{0, 4.4f}, FLAG_SPAN{8.4f, 6.3f};
constexpr float FLAG_SHARPNESS = 5;
}  // namespace

std::string ChampionshipCupName(int divisionID) { return "ChampionshipCup" + std::to_string(divisionID); }
std::string ChampionsLeagueCupName(int divisionID) { return "CLCup" + std::to_string(divisionID); }

void Cup3D::Describe(Description& d) { d("_cup", _cup)("cup", _cupName)("flag", _flag); }

void Cup3D::Awake() {
    if (!_cupName.empty()) Mount();
}

void Cup3D::SetCup(const std::string& cupName) {
    if (std::exchange(_cupName, cupName) != cupName) Mount();
}

void Cup3D::SetPvPLeagueCup(int lvl) { SetCup((lvl < 10 ? "pvp_cup_0" : "pvp_cup_") + std::to_string(lvl)); }

void Cup3D::SetWorldTourMedal(const std::string& countryCode) {
    std::string flag = countryCode;
    for (char& letter : flag) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    if (std::exchange(_flag, flag) != flag) _cupName.clear();
    SetCup("medal");
}

void Cup3D::Mount() {
    _cup->SetMesh(Mesh::Find("cups/" + _cupName));
    _cup->materials.assign(1, MeshMaterial("Trophy"));
    if (!_flag.empty()) {
        const auto flag = FindTexture("flags/" + _flag, Texture::Edge::CLAMP, FLAG_SHARPNESS);
        if (!flag) Log(LogLevel::Error, "there is no flag \"" + _flag + "\"");
        MeshMaterial& enamel = _cup->materials.emplace_back("Trophy");
        enamel.Define("SCREEN", 1).Set("picture", flag).Set("pictureMiddle", FLAG_MIDDLE).Set("pictureSpan", FLAG_SPAN);
    }
    if (auto* rotation = Get<ObjectRotation>(); rotation && rotation->IsEnabled()) rotation->ResetRotation();
}

void Cup3DWithCamera::SetChampionshipCup(int divisionID) { SetCup(ChampionshipCupName(divisionID)); }
void Cup3DWithCamera::SetChampionsLeagueCup(int divisionID) { SetCup(ChampionsLeagueCupName(divisionID)); }
void Cup3DRender::RenderChampionshipCup(int divisionID) { SetCup(ChampionshipCupName(divisionID)); }
void Cup3DRender::RenderChampionsLeagueCup(int divisionID) { SetCup(ChampionsLeagueCupName(divisionID)); }

}  // namespace client
