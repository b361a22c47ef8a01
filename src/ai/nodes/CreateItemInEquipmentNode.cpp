/*
 * Creates the configured item, fills it up and puts it into the first slot of the bot's equipment
 * that accepts it. Creation registers the item with the battle's item manager, so an item that
 * finds no slot is removed there again. Changes are announced through the event manager if there
 * is one; the rest works without it.
 */
#include "ai/nodes/CreateItemInEquipmentNode.h"

#include <algorithm>

#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/RemovedItem.h"

namespace ai {

using core::NodeState;
using items::Item;

void CreateItemInEquipmentNodeData::Describe(engine::TypeBuilder<CreateItemInEquipmentNodeData>& t) {
  t.Field("Item", &CreateItemInEquipmentNodeData::Item);
  t.Field("TargetSlotTypeByOrder", &CreateItemInEquipmentNodeData::TargetSlotTypeByOrder);
}

void CreateItemInEquipmentNode::Describe(engine::TypeBuilder<CreateItemInEquipmentNode>& t) {
  DescribeNode(t);
}

bool CreateItemInEquipmentNode::OnInitialize() {
  // The result is ignored on purpose: the event manager is optional and is tested for null before
  // each use. The session and the item template are required.
  Resolve(_eventManager);
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_battleSession) && Data().Item;
}

NodeState CreateItemInEquipmentNode::OnUpdate() {
  items::IItemsManager& itemsManager = _battleSession->ItemsManager();
  const items::ItemPtr item =
      items::ItemWithOptionalContainerUtils::CreateItemWithRegistration(itemsManager, *Data().Item);
  if (!item) return NodeState::Failure;
  Fill(*item);
  items::Equipment& equipment = Agent().Equipment;
  for (const int32_t slotIndex : GetSlotsOrder(*item)) {
    // Read before the attempt, since adding the item can change what the slot holds. If the slot
    // was empty, the event names the equipment itself as the changed container.
    const Item* container = equipment.GetItemFromSlot(slotIndex);
    if (!equipment.TryAddItem(*item, slotIndex, true)) continue;
    if (_eventManager)
      _eventManager->Publish(items::ContainerChangedEventArgs(container ? container->Id() : equipment.Id()));
    return NodeState::Success;
  }
  // No slot took the item, so its registration is undone.
  itemsManager.Remove(item->Id());
  return NodeState::Failure;
}

void CreateItemInEquipmentNode::Fill(Item& item) const {
  if (auto* stackable = item.GetComponent<items::StackableComponent>()) {
    stackable->SetQuantity(stackable->StackCapacity());
    PublishChange(item);
  }
  const auto* firearm = item.GetComponent<items::FirearmComponent>();
  // Cartridges come from what the bot already carries, and are looked for only if the new item is
  // a firearm.
  Item* cartridge =
      firearm ? battle::CharacterUtils::FindCompatibleCartridgeFor(Agent().Equipment, *firearm, nullptr) : nullptr;
  Item* magazineItem = firearm ? firearm->GetItemInSlot(items::WeaponSlotType::Magazine) : nullptr;
  auto* magazine = magazineItem ? magazineItem->GetComponent<items::MagazineComponent>() : nullptr;
  // Covers items that aren't firearms, weapons without a magazine and bots without matching
  // cartridges.
  if (!cartridge || !magazine) return;
  magazine->Load(*cartridge);
  PublishChange(*magazineItem);
  // Removes the empty stack, so that players who search the bot don't find it.
  if (items::ItemUtils::GetQuantity(*cartridge) == 0)
    items::Utils::RemoveItemFromStorageAndPublishEvent(*cartridge, _battleSession->ItemsOperationContext());
}

void CreateItemInEquipmentNode::PublishChange(const Item& item) const {
  if (!_eventManager) return;
  items::ItemChangedEventArgs event;
  event.ItemId = item.Id();
  _eventManager->Publish(std::move(event));
}

std::vector<int32_t> CreateItemInEquipmentNode::GetSlotsOrder(const Item& item) const {
  const items::Equipment& equipment = Agent().Equipment;
  std::vector<int32_t> order;
  if (Data().TargetSlotTypeByOrder.empty()) {
    const items::SlotsOrder usual = equipment.GetSlotsOrderForItem(item);
    order.assign(usual.begin(), usual.end());
    return order;
  }
  // Skips -1, which isn't a usable slot index, and slots already listed, so that no slot is tried
  // twice.
  const auto add = [&order](int32_t index) {
    if (index != -1 && std::ranges::find(order, index) == order.end()) order.push_back(index);
  };
  for (const items::EquipmentSlotType slotType : Data().TargetSlotTypeByOrder)
    add(equipment.GetSlotTypeIndex(slotType));
  // Appends the remaining slots as a fallback. If the configured types give slots 2 and 5 out of
  // six, the order is 2, 5, 0, 1, 3, 4.
  for (int32_t i = 0; i < equipment.SlotsCount(); ++i) add(i);
  return order;
}

}  // namespace ai
