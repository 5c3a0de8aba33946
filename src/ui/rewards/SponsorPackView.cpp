#include "ui/rewards/SponsorPackView.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "model/SponsorPacks.h"
#include "tables/Parameters.h"
#include "ui/styles/StyleAppliers.h"

#include <pack.pb.h>

namespace client {
namespace {
const Components<SponsorPackView, PackRarity> registeredPackRarity;

constexpr int HIGHEST_SPONSOR_RARITY = 3;

int KnownRarity(const vamra::SponsorPack& pack) { return std::clamp(GetRarity(pack), 0, HIGHEST_SPONSOR_RARITY); }
}  // namespace

std::string SponsorAlias(const vamra::SponsorPack& pack) {
    const tables::SponsorPack* row = Game::Parameters().PacksParameters.GetSponsorPack(pack.pack_id());
    const auto type = static_cast<size_t>(pack.type());
    return row && type < row->Type.size() ? row->Type[type] : std::string();
}

std::string SponsorRankAlias(const vamra::SponsorPack& pack) { return "sponsor_pack_" + ToText(pack.pack_id()); }

Color SponsorColor(const vamra::SponsorPack& pack) {
    return Styles::All().Colors("RarityText")->GetColorByIndex(KnownRarity(pack));
}

void SponsorPackView::Init(const vamra::SponsorPack& pack) {
    _picture->SetSprite(Game::AssetsManager().GetSprite(ResourceNames::SponsorsPacks, SponsorAlias(pack) + ".png"));
    _picture->SetEnabled(_picture->GetSprite() != nullptr);
}

void PackRarity::Describe(Description& d) { d.FIELDS(_rarityImages); }

void PackRarity::SetRarity(int rarity) {
    const int shown = rarity == HIGHEST_SPONSOR_RARITY ? 1 : rarity + 1;
    for (int i = 0; const auto& mark : _rarityImages) {
        mark->GetObject().SetActive(i++ < shown);
        mark->UpdateStyle(rarity);
    }
}

}  // namespace client
