/*
 * Finds the progress that an objective already has from the present state of the account, without
 * waiting for an event. Between raids the checker goes through the types of objectives and asks
 * the matching source, such as the shelter, other quests, the mailbox or the equipment. In a raid
 * only objectives to obtain items are checked, against the items provider set last. Both share one
 * routine that counts items, and an empty result means that there is no progress to report.
 */
#include "meta/quests/objectives/StageProgressCheckers.h"

#include <algorithm>

#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "meta/account/Account.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/CarriedItemsObjectives.h"
#include "meta/quests/objectives/ItemPlaceObjectives.h"

namespace meta {

// Only ObtainItemObjective can be partly done. Any other objective gets its whole TargetProgress
// or nothing.
std::optional<int64_t> StageProgressDefaultChecker::GetProgress(const QuestObjective& objective) {
  if (const auto* obtain = engine::As<ObtainItemObjective>(&objective))
    return ProgressCheckingUtils::GetProgress(*obtain, _account.GetItemsProvider());
  return IsDone(objective) ? std::optional(objective.TargetProgress()) : std::nullopt;
}

// Tries one type after another. A type that isn't listed gives false, and so no progress.
bool StageProgressDefaultChecker::IsDone(const QuestObjective& objective) const {
  if (const auto* login = engine::As<ConnectExternalLoginProviderObjective>(&objective))
    return _account.ExternalLoginProvider == login->ExternalLoginProvider;
  if (const auto* module = engine::As<UpgradeShelterModuleObjective>(&objective))
    return _shelterModuleChecker.IsShelterModuleBuilt({module->ShelterModuleFoundationId, module->Level},
                                                      module->Status);
  if (const auto* slot = engine::As<EquipmentSlotItemObjective>(&objective))
    return slot->IsGoalReached(_account.GetItemsProvider().Equipment());
  if (const auto* content = engine::As<ItemsInContainerObjective>(&objective)) {
    std::vector<items::Item*> owned;
    _account.GetItemsProvider().GatherItems(owned, true);
    // One container that reaches the goal is enough; the contents of several are not added up.
    return std::ranges::any_of(owned,
                               [&](const items::Item* item) { return content->IsGoalReached(*item, _itemsManager); });
  }
  if (const auto* quest = engine::As<QuestAccomplishmentObjective>(&objective)) {
    switch (quest->State) {
      case QuestState::ReadyToGiveReward:
        return _questChecker.IsReadyToGiveReward(quest->QuestId);
      case QuestState::Completed:
        return _questChecker.IsCompleted(quest->QuestId);
      // Every state other than the two above asks about a single stage, and only then does
      // StageIndex matter.
      default:
        return _questChecker.IsStageCompleted(quest->QuestId, quest->StageIndex);
    }
  }
  if (const auto* reward = engine::As<TakeAllQuestCompleteRewardObjective>(&objective))
    return _questChecker.IsCompleted(reward->QuestId) && _mailboxChecker.IsRewardTakenOrRemoved(reward->QuestId);
  return false;
}

// Gives nothing until SetItemsProvider has been called. Only a pointer is kept, so the provider
// has to be alive at each call and has to be that of the player being checked.
std::optional<int64_t> StageProgressSessionServerChecker::GetProgress(const QuestObjective& objective) {
  const auto* obtain = engine::As<ObtainItemObjective>(&objective);
  return obtain && _itemsProvider ? ProgressCheckingUtils::GetProgress(*obtain, *_itemsProvider) : std::nullopt;
}

std::optional<int64_t> ProgressCheckingUtils::GetProgress(const ObtainItemObjective& obtainItemObjective,
                                                          const items::IAccountItemsProvider& itemsProvider) {
  const items::Equipment* equipment = itemsProvider.Equipment();
  // When only new items count, those that the player already owns must not give progress.
  if (!equipment || obtainItemObjective.NeedNewItemsToComplete) return std::nullopt;
  std::vector<items::Item*> found;
  equipment->GatherItems(found, false);
  // A missing inventory is no error: the equipment alone is counted then.
  if (items::IItemsContainer* inventory = itemsProvider.Inventory()) inventory->GetItems(false).AppendToList(found);
  int64_t count = 0;
  for (const items::Item* item : found)
    count += obtainItemObjective.CheckItems(*item, itemsProvider.ItemStatusProvider());
  // A count of 0 is turned into an empty result, so callers never get 0 from here.
  return count > 0 ? std::optional(count) : std::nullopt;
}

}  // namespace meta
