#pragma once

#include <optional>

#include "core/events/NotificationData.h"
#include "meta/shelter/ShelterBlockData.h"

// Find the tab of the shelter that belongs to a notification.
namespace meta::NotificationUtils {

// Nothing for notifications without a tab.
std::optional<TabData> GetTabData(const core::INotificationData& notificationData,
                                  const IShelterBlockDataRepository& shelterBlockDataRepository);
// The tab with the module; nothing when the module belongs to no block.
std::optional<TabData> GetTabDataForBlockData(const core::UniqueId& foundationId,
                                              const IShelterBlockDataRepository& shelterBlockDataRepository);

}  // namespace meta::NotificationUtils
