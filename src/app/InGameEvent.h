#pragma once

#include "base/Namespaces.h"

#include <span>
#include <string_view>
#include <utility>

namespace client {

// What happened in the game, for the windows that show it. Beside a value: what comes along with the event.
enum class InGameEvent {
    None,
    MoneyCountChange,
    XpCountChange,
    BoostCountChange,  // Boosters.
    ManagerXpCountChange,
    UnionPointsCountChange,  // Pro points.
    PvpRatingCountChange,
    EloChange,
    MedKitChange,
    ManagerLevelChange,
    QuestsUpdate,
    ManagerRankPointsChange,
    ManagerRankLevelChange,
    VipRankChange,
    VipLevelChange,
    NewOrCompletedQuestsCountUpdate,
    ComplexShowBubbleStateChanged,  // The complex.
    ComplexResourceCountChanged,    // The complex.
    MainScreenShown,
    MainScreenHide,
    ContractsCountChange,  // The vamra::ResourceType.
    ColorSelected,         // Its index.
    FormStyleSelected,     // Its number.
    UpdateNotificationIcon,
    PromoFinished,
    TopProChange,
    GiftTimeEnd,
    ChampionshipTimeEnd,
    ChampionsLeagueTimeEnd,
    CurrentMarathonChange,
    ActiveMarathonsChange,
    DailyRewardAvailable,  // The vamra::DailyRewardType.
    PlayerPlacedByDoubleClick,
    PlayerRemovedByDoubleClick,
    PlayerFailedToBePlacedOnFieldByDrag,
    PlayerFailedToBePlacedOnFieldByDoubleClick,
    PlayerMovedBackToPlayerCell,
    PlayerPlacedOrSwappedOnField,
    PlayerPlacedOrSwappedOnRoles,
    PlayerAvatarDragBegin,   // The footballer.
    PlayerAvatarDragEnd,     // The footballer.
    PlayerAvatarDragCancel,  // The footballer.
    ShopPackOpened,          // The std::shared_ptr<vamra::ShopPack>.
    VisibleKitsChanged,
    TicketCountChange,
    QuestBadgeHintShown,
    ReferralsShown,
    OnConnection,
    OnConnectionLost,
    OnConnectionError,
    OnLogin,
    OnLoginError,  // The error code.
    GetProfileError,
};
std::span<const std::pair<std::string_view, InGameEvent>> Names(InGameEvent);

}  // namespace client
