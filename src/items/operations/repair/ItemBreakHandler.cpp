/*
 * Reacts to condition changes: a broken item that belongs to a player is announced with
 * ItemBrokenEventArgs. Depending on the item's data, it is first removed from the equipment, then
 * spawned, and its contents follow one after another. Nothing happens until Start has subscribed,
 * and the destructor ends the subscription. Without authority the spawn events are left out, but
 * equipment and containers are still changed.
 */
#include "items/operations/repair/ItemBreakHandler.h"

#include <ranges>

#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "items/components/ConditionComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemBreakHandler");

ItemBreakHandler::~ItemBreakHandler() {
  // The subscribed callback holds this pointer, so without this call a later event would run on a
  // destroyed handler. The key has to be the one that Start passes to Subscribe.
  _eventManager.UnsubscribeByKey(this);
}

void ItemBreakHandler::Start() {
  _eventManager.Subscribe<ItemConditionChangedEventArgs>(
      [this](const ItemConditionChangedEventArgs& eventArgs) {
        Item* item = _context.FindItem(eventArgs.ItemId);
        const auto* repairable = item ? item->GetComponent<IRepairableComponent>() : nullptr;
        if (repairable && repairable->IsBroken()) HandleBroken(*item);
      },
      this);
}

void ItemBreakHandler::HandleBroken(Item& item) {
  const std::optional<int32_t> ownerId = _context.FindOwnerPlayerId(item.Id());
  // A broken item that no player owns causes no event.
  if (!ownerId) return;
  const auto* condition = item.GetComponent<ConditionComponent>();
  using Action = ConditionComponentData::OnItemBreakActionType;
  if (condition && condition->GetData().OnItemBreakAction != Action::None) return TakeOff(item, *ownerId);
  ItemBrokenEventArgs broken;
  broken.ItemId = item.Id();
  broken.OwnerPlayerId = ownerId;
  _eventManager.Publish(broken);
}

void ItemBreakHandler::TakeOff(Item& item, int32_t ownerId) {
  ItemBrokenEventArgs broken;
  broken.ItemId = item.Id();
  broken.OwnerPlayerId = ownerId;
  broken.EquippedSlotIndex = -1;
  if (Equipment* equipment = _context.FindEquipmentByPlayerId(ownerId)) {
    // The slot has to be read before RemoveItem takes the item out of it. The -1 remains when no
    // equipment is found.
    broken.EquippedSlotIndex = equipment->GetSlotIndexForItem(item.Id());
    equipment->RemoveItem(item);
    _eventManager.Publish(ContainerChangedEventArgs(equipment->Id()));
  }
  _eventManager.Publish(broken);
  Spawn(item, _context.GetCharacterItemId(ownerId), 0);
  if (item.IsContainer()) TakeOutContents(item);
}

void ItemBreakHandler::TakeOutContents(Item& item) {
  float delay = 0.7f;
  float delayBetween = 0.15f;
  if (const auto* constants =
          _context.GetLoadableRepositoryManager().GetRepository<IGameplayConstantsDataRepository>()) {
    delay = constants->GetData().ItemSettings.SpawnItemFromBrokenContainerStartDelay;
    delayBetween = constants->GetData().ItemSettings.SpawnDynamicItemDelay;
  } else {
    kLog.Error("Can't find GameplayConstantsDataRepository");
  }
  std::vector<Item*> contents;
  // RemoveItem changes the container, so the items are collected first instead of being removed
  // while iterating over it.
  for (Item& inside : item.Container()->GetItems(false)) contents.push_back(&inside);
  // With the fallback values, three items spawn from last to first, with delays of 0.7, 0.85 and
  // 1.0.
  for (Item* inside : contents | std::views::reverse) {
    // Holding the removed item keeps it alive while Spawn reads its id and weight.
    const ItemPtr taken = item.Container()->RemoveItem(*inside);
    Spawn(*inside, item.Id(), delay);
    delay += delayBetween;
  }
}

void ItemBreakHandler::Spawn(const Item& item, const core::UniqueId& sourceId, float delay) {
  if (!_authoritative) return;
  SpawnItemEventArgs spawn;
  spawn.ItemId = item.Id();
  spawn.SpawnSourceId = sourceId;
  spawn.IsDynamic = true;
  spawn.Mass = ItemUtils::CalculateWeight(item);
  _eventManager.PublishWithDelay(spawn, delay);
}

}  // namespace items
