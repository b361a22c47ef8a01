/*
 * Registers the two shop notifications under their type ids, and compares notifications by the
 * shop they are about.
 */
#include "meta/shops/ShopNotifications.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void UnlockShopNotification::Describe(engine::TypeBuilder<UnlockShopNotification>& t) {
  t.TypeId("UnlockShopNotification").Implements<core::INotificationData, AbstractShopNotification>();
  t.Field("ShopId", &UnlockShopNotification::ShopId);
}

void UnlockItemsInShopNotification::Describe(engine::TypeBuilder<UnlockItemsInShopNotification>& t) {
  t.TypeId("UnlockItemsInShopNotification").Implements<core::INotificationData, AbstractShopNotification>();
  t.Field("ShopId", &UnlockItemsInShopNotification::ShopId);
}

bool AbstractShopNotification::Equals(const core::INotificationData& other) const {
  // The type of `other` decides, not that of this object: an UnlockItemsInShopNotification equals
  // an UnlockShopNotification of its shop, but not another UnlockItemsInShopNotification.
  const auto* unlock = engine::As<UnlockShopNotification>(&other);
  return unlock && unlock->ShopId == ShopId;
}

}  // namespace meta
