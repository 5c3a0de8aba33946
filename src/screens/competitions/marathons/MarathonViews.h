#pragma once

#include "model/competitions/MarathonsManager.h"
#include "platform/ui/Image.h"

// What the marathons' window, its list and their banner say alike.
namespace client {

class NotificationIcon;

using MarathonPtr = std::shared_ptr<Marathon>;

inline bool HasStarted(const Marathon& marathon) { return marathon.StartTimeLeft() <= 0; }
inline bool IsOver(const Marathon& marathon) { return marathon.FinishTimeLeft() <= 0; }
bool IsUnseen(const Marathon& marathon);  // It runs, and the player has not opened its page.

// Along the bar, from 0 to 1. The stages stand at equal distances, or the early ones would lie over each other.
float PlaceOfStage(const Marathon& marathon, size_t stage);
float ProgressOf(const Marathon& marathon);

SpriteRef MarathonPicture(const std::string& name);
void ShowMarathonBadge(NotificationIcon& badge, const MarathonsManager::List& marathons);

}  // namespace client
