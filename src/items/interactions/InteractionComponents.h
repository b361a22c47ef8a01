#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "items/components/IProcessResult.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/IItemsFilter.h"
#include "items/spawn/ItemPresets.h"

// Components of items that players use while these stand in the world, such as machines and levers.
namespace items {

struct InteractableComponentData {
  ENGINE_RECORD(InteractableComponentData)

  struct RequiredItemCondition {
    ENGINE_RECORD(RequiredItemCondition)
    ItemsFilterPtr ItemFilter;
    bool IgnoreCarryingItems = false;  // the player has to wear the item
  };

  int32_t InteractionsMaxCount = 0;                  // below 1: no limit
  std::vector<RequiredItemCondition> RequiredItems;  // the player needs all of them, and keeps them
  bool ContinuousInteraction = false;                // has to be held
  float InteractionDuration = 0;                     // seconds of holding
};

// An item that can be used, perhaps only a few times.
class InteractableComponent final : public DataComponent<InteractableComponent, InteractableComponentData> {
 public:
  ENGINE_TYPE(InteractableComponent)
  using DataComponent::DataComponent;

  int32_t InteractionsMaxCount() const { return _data->InteractionsMaxCount; }
  const std::vector<InteractableComponentData::RequiredItemCondition>& RequiredItems() const {
    return _data->RequiredItems;
  }
  bool ContinuousInteraction() const { return _data->ContinuousInteraction; }
  float InteractionDuration() const { return _data->InteractionDuration; }

  int32_t InteractionsCount() const { return _interactionsCount; }
  bool IsInteractionPossible() const {
    return InteractionsMaxCount() < 1 || _interactionsCount < InteractionsMaxCount();
  }
  void IncreaseInteractionsCount() { ++_interactionsCount; }

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 private:
  int32_t _interactionsCount = 0;
};

struct InteractionResultComponentData {
  ENGINE_RECORD(InteractionResultComponentData)
  std::shared_ptr<const IProcessResult> ProcessResult;
  bool UseWithProcess = false;  // the result comes after the item's first process
};

// The result of using the item.
class InteractionResultComponent final
    : public DataComponent<InteractionResultComponent, InteractionResultComponentData> {
 public:
  ENGINE_TYPE(InteractionResultComponent)
  using DataComponent::DataComponent;

  const IProcessResult* ProcessResult() const { return _data->ProcessResult.get(); }
  bool UseWithProcess() const { return _data->UseWithProcess; }
};

struct PlaceItemInteractionComponentData {
  ENGINE_RECORD(PlaceItemInteractionComponentData)
  ItemsFilterPtr RequiredItem;
  bool IgnoreCarryingItems = false;
  bool AllowEquippedItems = false;
  bool OverrideItemIcon = false;
  std::shared_ptr<const IItemAtSpawnPoint> ItemForIcon;
  bool OverrideInteractionMessage = false;
  core::LocalizedReference InteractionMessage;
};

// Using the item takes another item from the player.
class PlaceItemInteractionComponent final
    : public DataComponent<PlaceItemInteractionComponent, PlaceItemInteractionComponentData> {
 public:
  ENGINE_TYPE(PlaceItemInteractionComponent)
  using DataComponent::DataComponent;

  const IItemsFilter* RequiredItem() const { return _data->RequiredItem.get(); }
  bool IgnoreCarryingItems() const { return _data->IgnoreCarryingItems; }
  bool AllowEquippedItems() const { return _data->AllowEquippedItems; }
  // These are for the player's screen: the item in the picture, and the question. Null without an own one.
  const IItemAtSpawnPoint* ItemForIcon() const { return _data->OverrideItemIcon ? _data->ItemForIcon.get() : nullptr; }
  const core::LocalizedReference* InteractionMessage() const {
    return _data->OverrideInteractionMessage ? &_data->InteractionMessage : nullptr;
  }
};

}  // namespace items
