/*
 * Answers questions about a character's health, and repairs it, by working directly on the
 * equipped items. The state of each body part lives in the BodyPartComponent of its item, so
 * nothing is cached here and each call looks the items up again. ApplyRepair turns a strategy into
 * tasks through the scheduler and hands them one repetition at a time to ApplyRepairTask, which
 * pays from the kit and then heals.
 */
#include "items/account/AccountHealthDataProvider.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/log/Log.h"
#include "items/components/BodyComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/RepairComponents.h"
#include "items/damage/RepairScheduler.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/ItemUtils.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("AccountHealthDataProvider");

// Null when there is no equipment or no matching item. Callers use the BodyPartComponent of the
// result without a check, so an item found here must have one.
Item* AccountHealthDataProvider::FindItem(int32_t bodyPartId) const {
  const Equipment* equipment = _itemsProvider.Equipment();
  return equipment ? EquipmentUtils::FindEquippedItemByBodyPartId(*equipment, bodyPartId) : nullptr;
}

engine::OrderedMap<int32_t, core::UniqueId> AccountHealthDataProvider::GetBodyPartsItemsIds() const {
  engine::OrderedMap<int32_t, core::UniqueId> itemIds;
  const Equipment* equipment = _itemsProvider.Equipment();
  if (!equipment) return itemIds;
  for (const EquipmentSlotType slotType : equipment->Settings().BodyPartSlots) {
    const Item* item = equipment->GetItemFromSlot(slotType);
    const auto* bodyPart = item ? item->GetComponent<BodyPartComponent>() : nullptr;
    // Empty slots and items that aren't body parts are left out, so the map can have fewer entries
    // than there are slots.
    if (bodyPart) itemIds.Add(bodyPart->BodyPartId(), item->Id());
  }
  return itemIds;
}

float AccountHealthDataProvider::GetHealth() const {
  float health = 0;
  // Reading through the optional relies on FindItem finding each id that GetBodyPartsItemsIds has
  // just listed. Without equipment the loop doesn't run and the sum is 0.
  for (const auto& [bodyPartId, itemId] : GetBodyPartsItemsIds()) health += TryGetBodyPartState(bodyPartId)->Health;
  return health;
}

float AccountHealthDataProvider::GetMaxHealth() const {
  float health = 0;
  for (const auto& [bodyPartId, itemId] : GetBodyPartsItemsIds()) health += TryGetBodyPartState(bodyPartId)->MaxHealth;
  return health;
}

bool AccountHealthDataProvider::IsFullHealth() const {
  // Rounding up hides fractions of a point: 99.2 of 100 counts as full, 98.9 doesn't. Without body
  // parts it compares 0 with 0 and gives true.
  return std::ceil(GetHealth()) >= std::ceil(GetMaxHealth());
}

void AccountHealthDataProvider::SetBodyPartState(int32_t bodyPartId, const BodyPartState& state) {
  if (Item* item = FindItem(bodyPartId)) {
    item->GetComponent<BodyPartComponent>()->Set(state);
  } else {
    kLog.Error("Can't update BodyPartComponent state (bodyPartId={BodyPartId})", bodyPartId);
  }
}

std::optional<BodyPartState> AccountHealthDataProvider::TryGetBodyPartState(int32_t bodyPartId) const {
  if (const Item* item = FindItem(bodyPartId)) return item->GetComponent<BodyPartComponent>()->BodyPartState();
  kLog.Error("Can't find BodyPart state (bodyPartId={BodyPartId})", bodyPartId);
  return std::nullopt;
}

std::optional<BodyPartState> AccountHealthDataProvider::CanRepairBodyPart(int32_t bodyPartId) const {
  const Item* item = FindItem(bodyPartId);
  // A missing or worn out part gives no state and, unlike in TryGetBodyPartState, no error in the
  // log. Full health isn't checked here.
  if (!item || ItemUtils::IsWornOut(*item)) return std::nullopt;
  return item->GetComponent<BodyPartComponent>()->BodyPartState();
}

bool AccountHealthDataProvider::ApplyRepair(const RepairScheduler& repairScheduler, const RepairStrategy& strategy) {
  const std::vector<RepairTask> tasks = repairScheduler.BuildRepairStrategy(strategy);
  for (RepairTask task : tasks) {
    const Item* bodyPart = FindItem(task.BodyPartId);
    const Item* kit = _itemsProvider.FindItem(task.ItemId, false, true);
    const auto* charges = kit ? kit->GetComponent<DurabilityComponent>() : nullptr;
    // Setting RepeatCount to 1 makes each call pay for and heal a single repetition. With 25
    // charges and a cost of 10, three repetitions take 10, 10 and 5.
    for (int32_t left = std::exchange(task.RepeatCount, 1); left > 0; --left) {
      // The last repetition takes what is left in the kit, as in raids.
      if (charges) task.ChargesCost = std::min(task.ChargesCost, charges->Durability());
      // Stops at the first failure; repetitions already applied stay applied.
      if (!bodyPart || !ApplyRepairTask(task, bodyPart->Id())) return false;
    }
  }
  // A strategy that yields no tasks counts as a failure, since nothing was repaired.
  return !tasks.empty();
}

bool AccountHealthDataProvider::ApplyRepairTask(const RepairTask& task, const core::UniqueId& bodyPartItemId) {
  Item* item = _itemsProvider.FindItemInEquipment(bodyPartItemId);
  auto* bodyPart = item ? item->GetComponent<BodyPartComponent>() : nullptr;
  if (!bodyPart) {
    kLog.Error("Can't find BodyPart item for bodyPartId {BodyPartId}", task.BodyPartId);
    return false;
  }
  const auto repeatCount = static_cast<float>(task.RepeatCount);
  // A task without an item id heals without using a kit.
  if (!task.ItemId.IsEmpty()) {
    Item* kit = _itemsProvider.FindItem(task.ItemId, false, true);
    if (!kit || !kit->HasComponent<RepairKitComponent>()) {
      kLog.Error("Can't find RepairKit item {ItemId}", task.ItemId);
      return false;
    }
    // A kit without durability has no charges to pay and can be used as it is.
    if (auto* charges = kit->GetComponent<DurabilityComponent>()) {
      const float cost = task.ChargesCost * repeatCount;
      // Checked before anything changes, so a false result leaves both the kit and the body part
      // untouched.
      if (charges->Durability() < cost) {
        kLog.Error("RepairKit durability is not enough {ItemId} Required {RequiredDurabiliy} Left {Durability}",
                   task.ItemId, cost, charges->Durability());
        return false;
      }
      charges->Decrease(cost);
      kit->TryRemoveComponent<CommodityComponent>();  // the old price
    }
  }
  // Works on a copy and writes it back in one step. Health grows with the repeat count, while the
  // status is removed once.
  BodyPartState state = bodyPart->BodyPartState();
  state.ApplyRepair(task.Health * repeatCount);
  state.RemoveStatus(task.Status);
  bodyPart->Set(state);
  return true;
}

}  // namespace items
