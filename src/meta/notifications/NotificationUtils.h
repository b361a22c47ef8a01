#pragma once

#include <optional>

#include "core/events/NotificationData.h"
#include "meta/shelter/ShelterBlockData.h"

// Where in the shelter a player finds what he is told about.
namespace meta::NotificationUtils {

// Nothing for notifications that lead nowhere.
std::optional<TabData> GetTabData(const core::INotificationData& notificationData,
                                  const IShelterBlockDataRepository& shelterBlockDataRepository);
// The tab with a module; nothing when it belongs to no block.
std::optional<TabData> GetTabDataForBlockData(const core::UniqueId& foundationId,
                                              const IShelterBlockDataRepository& shelterBlockDataRepository);

}  // namespace meta::NotificationUtils
