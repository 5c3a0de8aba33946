#include "screens/competitions/marathons/MarathonViews.h"

#include "app/Game.h"
#include "app/assets/AssetsManager.h"
#include "model/Settings.h"
#include "tables/Leagues.h"
#include "ui/widgets/NotificationIcon.h"

namespace client {

bool IsUnseen(const Marathon& marathon) {
    return HasStarted(marathon) && !IsOver(marathon) && !Game::Settings().ShownMarathons().contains(marathon.EventID());
}

float PlaceOfStage(const Marathon& marathon, size_t stage) {
    return static_cast<float>(stage + 1) / static_cast<float>(marathon.Params().Thresholds.size());
}

float ProgressOf(const Marathon& marathon) {
    const auto& stages = marathon.Params().Thresholds;
    int from = 0;
    for (size_t i = 0; i < stages.size(); from = stages[i++].Score) {
        if (marathon.Score() >= stages[i].Score) continue;
        const float part = static_cast<float>(marathon.Score() - from) / static_cast<float>(stages[i].Score - from);
        return (static_cast<float>(i) + part) / static_cast<float>(stages.size());
    }
    return 1;
}

SpriteRef MarathonPicture(const std::string& name) {
    return Game::AssetsManager().GetSprite(ResourceNames::MarathonImages, name + ".png");
}

void ShowMarathonBadge(NotificationIcon& badge, const MarathonsManager::List& marathons) {
    badge.ManualUpdate = true;
    const bool reward = std::ranges::any_of(marathons, &Marathon::HasReward);
    const bool isNew = std::ranges::any_of(marathons, [](const MarathonPtr& one) { return IsUnseen(*one); });
    badge.SetValue(reward, isNew, reward || isNew ? NotificationIcon::EXCLAMATION_MARK : "");
}

}  // namespace client
