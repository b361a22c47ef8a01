/*
 * Maps a notification to the shelter tab it belongs to. Notifications about a module carry a
 * foundation id, and GetTabDataForBlockData looks up the block that holds it; the other known
 * types lead to a fixed tab, and the rest to none.
 */
#include "meta/lobby/NotificationUtils.h"

#include "meta/lobby/SkillHubManager.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/shelter/ShelterNotifications.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/state/CraftBench.h"

namespace meta::NotificationUtils {

std::optional<TabData> GetTabData(const core::INotificationData& notificationData,
                                  const IShelterBlockDataRepository& shelterBlockDataRepository) {
  // A module that belongs to no block ends the search here with no tab, without trying the types
  // below.
  if (const auto* build = engine::As<BuildShelterModuleNotification>(&notificationData))
    return GetTabDataForBlockData(build->ShelterModuleFoundationId, shelterBlockDataRepository);
  if (const auto* craft = engine::As<CraftNotification>(&notificationData))
    return GetTabDataForBlockData(craft->ModuleFoundationId, shelterBlockDataRepository);
  const engine::TypeInfo& type = notificationData.GetType();
  // Fixed tabs set only the name; header and module ids keep their defaults.
  if (type.IsA<UnlockShopNotification>() || type.IsA<UnlockItemsInShopNotification>())
    return TabData{.TabName = ShelterTabId::Shop};
  if (type.IsA<MailboxNotification>()) return TabData{.TabName = ShelterTabId::Mailbox};
  if (type.IsA<SkillNotification>()) return TabData{.TabName = ShelterTabId::System};
  if (type.IsA<QuestNotification>()) return TabData{.TabName = ShelterTabId::Orders};
  return std::nullopt;
}

std::optional<TabData> GetTabDataForBlockData(const core::UniqueId& foundationId,
                                              const IShelterBlockDataRepository& shelterBlockDataRepository) {
  const ShelterBlockData* block = shelterBlockDataRepository.TryGetDataByFoundationId(foundationId);
  if (!block) return std::nullopt;
  // The values go by position: header, tab, module ids. They are the block's normal ones, whether
  // or not its modules are built.
  return TabData{block->PanelHeader, block->LinkedTab, block->GetModuleUniqueIds()};
}

}  // namespace meta::NotificationUtils
