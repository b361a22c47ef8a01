#pragma once

#include "core/events/NotificationData.h"
#include "core/values/UniqueId.h"

namespace meta {

class AbstractShopNotification : public core::INotificationData, public core::ICompareNotificationData<core::UniqueId> {
 public:
  ENGINE_INTERFACE(AbstractShopNotification)
  core::UniqueId ShopId;

  // Equal to an UnlockShopNotification for the same shop, and to nothing else.
  bool Equals(const core::INotificationData& other) const final;
  bool CompareData(const core::UniqueId& shopId) const final { return ShopId == shopId; }
};

class UnlockShopNotification final : public AbstractShopNotification {
 public:
  ENGINE_TYPE(UnlockShopNotification)
  explicit UnlockShopNotification(const core::UniqueId& shopId = {}) { ShopId = shopId; }
};

// The shop has new commodities.
class UnlockItemsInShopNotification final : public AbstractShopNotification {
 public:
  ENGINE_TYPE(UnlockItemsInShopNotification)
};

}  // namespace meta
