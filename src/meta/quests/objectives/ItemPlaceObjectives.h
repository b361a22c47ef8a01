#pragma once

#include <vector>

#include "engine/base/OrderedMap.h"
#include "items/events/ItemEvents.h"
#include "items/filters/IItemsFilter.h"
#include "meta/quests/objectives/EventObjective.h"

namespace items {
class MagazineComponent;
}

// Objectives for having items in the right place, between raids and in them. Filters that are absent accept everything.
namespace meta {

// The player has moved an item, and now a slot of the loadout is as it should be.
class EquipmentSlotItemObjective final
    : public EventObjective<EquipmentSlotItemObjective, items::HackConfirmedItemMoveEventArgs> {
 public:
  ENGINE_TYPE(EquipmentSlotItemObjective)
  enum class ObjectiveType : int32_t {
    EmptySlot = 0,
    ItemInSlot = 1,
    ContainsItem = 2,  // in the container that is in the slot
    MissingItem = 3    // there is something in the slot that doesn't contain it
  };
  items::EquipmentSlotType SlotType = items::EquipmentSlotType::None;
  ObjectiveType GoalType = ObjectiveType::EmptySlot;
  items::ItemsFilterPtr ItemsFilter;

 private:
  int64_t Count(const items::HackConfirmedItemMoveEventArgs& move,
                const ChangeQuestProgressContext& context) const override;
  bool IsGoalReached(const items::Item* item) const;
};
void Describe(engine::TypeBuilder<EquipmentSlotItemObjective::ObjectiveType>& t);

// The content of some container has changed, and now the filter accepts all that is in there, at any depth.
class ItemsInContainerObjective final
    : public EventObjective<ItemsInContainerObjective, items::ContainerChangedEventArgs> {
 public:
  ENGINE_TYPE(ItemsInContainerObjective)
  items::ItemsFilterPtr TargetContainer;
  items::ItemsFilterPtr RequiredItems;
  bool CheckCartridgesInMagazine = false;  // those that are loaded count like loose ones

 private:
  int64_t Count(const items::ContainerChangedEventArgs& change,
                const ChangeQuestProgressContext& context) const override;
  void AddCartridges(const items::MagazineComponent& magazine, items::IItemsManager& itemsManager) const;

  // Stacks that stand for loaded cartridges, by template. Between two checks one of each is kept, empty.
  mutable engine::OrderedMap<core::UniqueId, std::vector<items::ItemPtr>> _fakeCartridgeItemsCache;
};

}  // namespace meta
