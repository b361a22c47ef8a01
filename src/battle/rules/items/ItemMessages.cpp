/*
 * Registers the item messages with the type system: each Describe gives its class a type id,
 * AbstractOperation as its base and a key for every field. Questions and answers are types of
 * their own, so a handler can be bound to just one of them. Within a message the keys start at 0
 * and have no gap or repeat, so a new field takes the next free number.
 */
#include "battle/rules/items/ItemMessages.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

using core::AbstractOperation;

void ItemUpdateRequest::Describe(engine::TypeBuilder<ItemUpdateRequest>& t) {
  t.TypeId("ItemUpdateRequest").Base<AbstractOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &ItemUpdateRequest::ItemId).Key(0);
}

void ItemUpdatedMessage::Describe(engine::TypeBuilder<ItemUpdatedMessage>& t) {
  // Has no kSentByClients mark, as the server sends this one, both as an answer and unasked.
  t.TypeId("ItemUpdatedMessage").Base<AbstractOperation>();
  t.Field("Item", &ItemUpdatedMessage::Item).Key(0);
  t.Field("ContainerDto", &ItemUpdatedMessage::ContainerDto).Key(1);
}

void RefreshItemsContainerRequest::Describe(engine::TypeBuilder<RefreshItemsContainerRequest>& t) {
  t.TypeId("RefreshItemsContainerRequest").Base<AbstractOperation>().Mark(core::kSentByClients);
  t.Field("ContainerId", &RefreshItemsContainerRequest::ContainerId).Key(0);
}

void RefreshItemsContainerResponse::Describe(engine::TypeBuilder<RefreshItemsContainerResponse>& t) {
  t.TypeId("RefreshItemsContainerResponse").Base<AbstractOperation>();
  // Both fields are optional, so a response can carry containers, an equipment, both or neither.
  t.Field("ItemsContainerData", &RefreshItemsContainerResponse::ItemsContainerData).Key(0);
  t.Field("EquipmentData", &RefreshItemsContainerResponse::EquipmentData).Key(1);
}

void EquipmentUpdatedMessage::Describe(engine::TypeBuilder<EquipmentUpdatedMessage>& t) {
  t.TypeId("EquipmentUpdatedMessage").Base<AbstractOperation>();
  t.Field("OwnerId", &EquipmentUpdatedMessage::OwnerId).Key(0);
  t.Field("OwnerItemId", &EquipmentUpdatedMessage::OwnerItemId).Key(1);
  t.Field("EquipmentDto", &EquipmentUpdatedMessage::EquipmentDto).Key(2);
  t.Field("OwnerIsDead", &EquipmentUpdatedMessage::OwnerIsDead).Key(3);
}

void RequestSpawnItemMessage::Describe(engine::TypeBuilder<RequestSpawnItemMessage>& t) {
  t.TypeId("RequestSpawnItemMessage").Base<AbstractOperation>();
  t.Field("Item", &RequestSpawnItemMessage::Item).Key(0);
  t.Field("SpawnSourceId", &RequestSpawnItemMessage::SpawnSourceId).Key(1);
  t.Field("SpawnOptions", &RequestSpawnItemMessage::SpawnOptions).Key(2);
  // A sender that leaves keys 3 to 6 alone asks for player id 0, no dynamic body, mass 0 and no
  // delay.
  t.Field("PersonalForPlayerId", &RequestSpawnItemMessage::PersonalForPlayerId).Key(3);
  t.Field("IsDynamicBody", &RequestSpawnItemMessage::IsDynamicBody).Key(4);
  t.Field("Mass", &RequestSpawnItemMessage::Mass).Key(5);
  t.Field("Delay", &RequestSpawnItemMessage::Delay).Key(6);
}

}  // namespace battle
