/*
 * Stores an item's status flags and keeps the parent's count of them right. The changing functions
 * of the class, and ApplyDto as well, go through Set, which is the one place that tells the
 * parent.
 */
#include "items/model/StatusesComponent.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/Item.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static constexpr std::string_view kOwnerId = "StatusesComponent";

void StatusesComponent::Set(ItemStatusId selfStatuses, ItemStatusId compositeStatuses) {
  const Item* owner = OwnerOrNull();
  // The old values are taken out of the parent's count while the fields still hold them, and the
  // new ones are added afterwards. A component without an owner only changes its fields.
  if (owner) owner->CountInParent(-1);
  _selfStatuses = selfStatuses;
  _compositeStatuses = compositeStatuses;
  if (owner) owner->CountInParent(1);
}

std::unique_ptr<AbstractItemComponent> StatusesComponent::Clone() const {
  return std::make_unique<StatusesComponent>(*this);
}

void StatusesComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  // None isn't written, so ApplyDto has to cope with either key being absent.
  if (_selfStatuses != ItemStatusId::None) data.TryAdd(kOwnerId, "s_ss", _selfStatuses);
  if (_compositeStatuses != ItemStatusId::None) data.TryAdd(kOwnerId, "c_ss", _compositeStatuses);
}

void StatusesComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  Set(static_cast<ItemStatusId>(data.RetrieveInt(kOwnerId, "s_ss")),
      static_cast<ItemStatusId>(data.RetrieveInt(kOwnerId, "c_ss")));
}

void StatusesComponent::Describe(engine::TypeBuilder<StatusesComponent>& t) {
  t.TypeId("StatusesComponent").Base<AbstractItemComponent>();
  t.Field("SelfStatuses", &StatusesComponent::_selfStatuses);
  t.Field("CompositeStatuses", &StatusesComponent::_compositeStatuses);
}

}  // namespace items
