/*
 * Judges whether items lie where a quest wants them, in a slot of the loadout or inside a
 * container. An event only triggers the check: Count finds the equipment or container concerned,
 * and IsGoalReached looks at its present state, not at what moved. A reached goal converts to a
 * progress of 1, and 0 makes the event not count. The container check can also turn loaded
 * cartridges into temporary stacks, which AddCartridges fills and IsGoalReached empties again
 * before it returns.
 */
#include "meta/quests/objectives/ItemPlaceObjectives.h"

#include "core/utils/ObjectPool.h"
#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"

namespace meta {

// --- A slot of the loadout

int64_t EquipmentSlotItemObjective::Count(const items::HackConfirmedItemMoveEventArgs& move,
                                          const ChangeQuestProgressContext& context) const {
  // The account is compared first, so moves of other accounts don't cause a look at the equipment.
  return move.AccountId == context.AccountId && IsGoalReached(context.ItemsProvider.Equipment());
}

bool EquipmentSlotItemObjective::IsGoalReached(const items::Equipment* equipment) const {
  if (!equipment) return false;
  const items::Item* item = equipment->GetItemFromSlot(SlotType);
  // Stays null for an empty slot as well as for an item that is no container, so `contains` is
  // false in both cases.
  const items::IItemsContainer* container = item ? item->Container() : nullptr;
  const bool contains =
      container && items::ItemUtils::GetCompatibleItemFromContainer(*container, ItemsFilter.get()) != nullptr;
  switch (GoalType) {
    case ObjectiveType::EmptySlot:
      return !item;
    case ObjectiveType::ItemInSlot:
      return item && IsNullOrCompatible(ItemsFilter, *item);
    case ObjectiveType::ContainsItem:
      return contains;
    // An empty slot fulfils neither ContainsItem nor MissingItem. An item that can't hold anything
    // does fulfil MissingItem.
    case ObjectiveType::MissingItem:
      return item && !contains;
  }
  // Reached only with a value outside the enum. A new goal needs a case above and a name in
  // Describe below.
  throw engine::OutOfRange("GoalType");
}

// --- The content of a container

int64_t ItemsInContainerObjective::Count(const items::ContainerChangedEventArgs& change,
                                         const ChangeQuestProgressContext& context) const {
  // The event carries only an id. A container that can't be found gives 0, so the event doesn't
  // count.
  const items::Item* container = context.ItemsManager.Find(change.ContainerItemId);
  return container && IsGoalReached(*container, context.ItemsManager);
}

bool ItemsInContainerObjective::IsGoalReached(const items::Item& container, items::IItemsManager& itemsManager) const {
  if (!container.IsContainer() || !IsNullOrCompatible(TargetContainer, container)) return false;
  // Without required items the right container is enough, even an empty one.
  if (!RequiredItems) return true;

  const auto content = core::ObjectPool<std::vector<items::Item*>>::Get();
  container.Container()->GetItems(true).AppendToList(*content);
  if (!CheckCartridgesInMagazine) return RequiredItems->IsCompatible(*content, items::FilterPolicy::WithAll);

  // AddCartridges only fills the cache. The stacks join `content` after this loop, since growing
  // the vector while iterating over it would invalidate the iterators.
  for (const items::Item* item : *content)
    if (const auto* magazine = item->GetComponent<items::MagazineComponent>()) AddCartridges(*magazine, itemsManager);
  for (const auto& [templateId, stacks] : _fakeCartridgeItemsCache)
    for (const items::ItemPtr& stack : stacks)
      if (items::ItemUtils::GetQuantity(*stack) > 0) content->push_back(stack.get());
  const bool isAchieved = RequiredItems->IsCompatible(*content, items::FilterPolicy::WithAll);

  // Must come after the filter's check, because `content` points to these stacks. Three stacks of
  // one template shrink to a single one with quantity 0, which the next check fills again and the
  // quantity test above skips while it stays empty.
  for (auto& [templateId, stacks] : _fakeCartridgeItemsCache) {
    stacks.resize(1);
    stacks[0]->GetComponent<items::StackableComponent>()->Quantity = 0;
  }
  return isAchieved;
}

void ItemsInContainerObjective::AddCartridges(const items::MagazineComponent& magazine,
                                              items::IItemsManager& itemsManager) const {
  for (int32_t i = 0; i < magazine.CartridgesLeft(); ++i) {
    const core::UniqueId templateId = magazine.GetCartridgeTemplateIdAt(i);
    if (auto* stacks = _fakeCartridgeItemsCache.Find(templateId)) {
      // Only the last stack can have room, as a new one is added only when it is full. The vector
      // is never empty here: it is created together with its first stack, and the reset keeps one.
      auto* last = stacks->back()->GetComponent<items::StackableComponent>();
      if (last->Quantity < last->StackCapacity()) {
        ++last->Quantity;
        continue;
      }
    }
    items::ItemPtr stack = itemsManager.CreateWithoutRegistration(templateId);
    // Cartridges without an item or a stack component are left out. Testing this before the map is
    // accessed keeps empty vectors and stacks without quantity out of the cache, which the reset
    // relies on.
    if (stack && stack->HasComponent<items::StackableComponent>())
      _fakeCartridgeItemsCache[templateId].push_back(std::move(stack));
  }
}

// --- Descriptions

void EquipmentSlotItemObjective::Describe(engine::TypeBuilder<EquipmentSlotItemObjective>& t) {
  t.TypeId("EquipmentSlotItemObjective").Base<QuestObjective>();
  t.Field("SlotType", &EquipmentSlotItemObjective::SlotType);
  t.Field("GoalType", &EquipmentSlotItemObjective::GoalType);
  t.Field("ItemsFilter", &EquipmentSlotItemObjective::ItemsFilter);
}

void Describe(engine::TypeBuilder<EquipmentSlotItemObjective::ObjectiveType>& t) {
  using enum EquipmentSlotItemObjective::ObjectiveType;
  t.Value("EmptySlot", EmptySlot).Value("ItemInSlot", ItemInSlot);
  t.Value("ContainsItem", ContainsItem).Value("MissingItem", MissingItem);
}

void ItemsInContainerObjective::Describe(engine::TypeBuilder<ItemsInContainerObjective>& t) {
  // Names QuestObjective as the base and skips the templates in between. The cartridge cache isn't
  // registered, since it only holds working data.
  t.TypeId("ItemsInContainerObjective").Base<QuestObjective>();
  t.Field("TargetContainer", &ItemsInContainerObjective::TargetContainer);
  t.Field("RequiredItems", &ItemsInContainerObjective::RequiredItems);
  t.Field("CheckCartridgesInMagazine", &ItemsInContainerObjective::CheckCartridgesInMagazine);
}

}  // namespace meta
