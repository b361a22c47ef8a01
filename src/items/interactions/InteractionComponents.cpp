/*
 * Registers three item components and their data records with the engine's type system, and
 * carries the use count of an interactable item to and from its DTO. The records behind `_data`
 * are shared and constant, so the count is kept in the component itself. CreateDto writes it,
 * ApplyDto restores it, and IsInteractionPossible compares it with the limit in the record.
 */
#include "items/interactions/InteractionComponents.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

// CreateDto and ApplyDto have to use the same pair of keys; data written under an old pair would
// not be found after a change.
static constexpr std::string_view kOwnerId = "InteractableComponent";
static constexpr std::string_view kCount = "c";

void InteractableComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (_interactionsCount >= 1) data.TryAdd(kOwnerId, kCount, int64_t{_interactionsCount});
}

void InteractableComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  // CreateDto leaves out a count of 0, so a missing key stands for an unused item and the old
  // count must not survive.
  _interactionsCount = data.RetrieveInt(kOwnerId, kCount);
}

void InteractableComponentData::RequiredItemCondition::Describe(engine::TypeBuilder<RequiredItemCondition>& t) {
  t.Field("ItemFilter", &RequiredItemCondition::ItemFilter);
  t.Field("IgnoreCarryingItems", &RequiredItemCondition::IgnoreCarryingItems);
}

void InteractableComponentData::Describe(engine::TypeBuilder<InteractableComponentData>& t) {
  // With a limit of 3 the item can be used at counts 0, 1 and 2, but no longer at 3.
  t.Field("InteractionsMaxCount", &InteractableComponentData::InteractionsMaxCount);
  t.Field("RequiredItems", &InteractableComponentData::RequiredItems);
  t.Field("ContinuousInteraction", &InteractableComponentData::ContinuousInteraction);
  t.Field("InteractionDuration", &InteractableComponentData::InteractionDuration);
}

void InteractableComponent::Describe(engine::TypeBuilder<InteractableComponent>& t) {
  t.TypeId("InteractableComponent").Base<AbstractItemComponent>();
  t.Field("_data", &InteractableComponent::_data);
}

void InteractionResultComponentData::Describe(engine::TypeBuilder<InteractionResultComponentData>& t) {
  t.Field("ProcessResult", &InteractionResultComponentData::ProcessResult);
  t.Field("UseWithProcess", &InteractionResultComponentData::UseWithProcess);
}

void InteractionResultComponent::Describe(engine::TypeBuilder<InteractionResultComponent>& t) {
  t.TypeId("InteractionResultComponent").Base<AbstractItemComponent>();
  t.Field("_data", &InteractionResultComponent::_data);
}

void PlaceItemInteractionComponentData::Describe(engine::TypeBuilder<PlaceItemInteractionComponentData>& t) {
  t.Field("RequiredItem", &PlaceItemInteractionComponentData::RequiredItem);
  t.Field("IgnoreCarryingItems", &PlaceItemInteractionComponentData::IgnoreCarryingItems);
  t.Field("AllowEquippedItems", &PlaceItemInteractionComponentData::AllowEquippedItems);
  // While this flag is false, ItemForIcon() returns null even if the data names an item.
  t.Field("OverrideItemIcon", &PlaceItemInteractionComponentData::OverrideItemIcon);
  t.Field("ItemForIcon", &PlaceItemInteractionComponentData::ItemForIcon);
  // The message is a plain value that can't be null, so this flag alone tells whether it applies.
  t.Field("OverrideInteractionMessage", &PlaceItemInteractionComponentData::OverrideInteractionMessage);
  t.Field("InteractionMessage", &PlaceItemInteractionComponentData::InteractionMessage);
}

void PlaceItemInteractionComponent::Describe(engine::TypeBuilder<PlaceItemInteractionComponent>& t) {
  t.TypeId("PlaceItemInteractionComponent").Base<AbstractItemComponent>();
  t.Field("_data", &PlaceItemInteractionComponent::_data);
}

}  // namespace items
