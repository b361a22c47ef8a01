#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsFilter.h"
#include "meta/quests/objectives/EventObjective.h"

namespace items {
class Equipment;
class MagazineComponent;
}  // namespace items

// Objectives for items in the right places, in raids and between them. Missing filters accept everything.
namespace meta {

// Complete when a slot of the equipment has the required content. Looks there when the stage begins, and after each
// move of an item.
class EquipmentSlotItemObjective final
    : public EventObjective<EquipmentSlotItemObjective, items::HackConfirmedItemMoveEventArgs> {
 public:
  ENGINE_TYPE(EquipmentSlotItemObjective)
  enum class ObjectiveType : int32_t {
    EmptySlot = 0,
    ItemInSlot = 1,
    ContainsItem = 2,  // the item in the slot contains it
    MissingItem = 3    // the item in the slot doesn't contain it
  };
  items::EquipmentSlotType SlotType = items::EquipmentSlotType::None;
  ObjectiveType GoalType = ObjectiveType::EmptySlot;
  items::ItemsFilterPtr ItemsFilter;

  // False without equipment.
  bool IsGoalReached(const items::Equipment* equipment) const;

 private:
  int64_t Count(const items::HackConfirmedItemMoveEventArgs& move,
                const ChangeQuestProgressContext& context) const override;
};
void Describe(engine::TypeBuilder<EquipmentSlotItemObjective::ObjectiveType>& t);

// Complete when the filter accepts the content of one container: all items inside, at any depth. Looks into every
// container when the stage begins, and after that into those that change.
class ItemsInContainerObjective final
    : public EventObjective<ItemsInContainerObjective, items::ContainerChangedEventArgs> {
 public:
  ENGINE_TYPE(ItemsInContainerObjective)
  items::ItemsFilterPtr TargetContainer;
  items::ItemsFilterPtr RequiredItems;
  bool CheckCartridgesInMagazine = false;  // loaded cartridges count like loose ones

  bool IsGoalReached(const items::Item& container, items::IItemsManager& itemsManager) const;

 private:
  int64_t Count(const items::ContainerChangedEventArgs& change,
                const ChangeQuestProgressContext& context) const override;
  void AddCartridges(const items::MagazineComponent& magazine, items::IItemsManager& itemsManager) const;

  // Items that represent loaded cartridges, by template. One empty stack of each is kept between two checks.
  mutable engine::OrderedMap<core::UniqueId, std::vector<items::ItemPtr>> _fakeCartridgeItemsCache;
};

}  // namespace meta
