#pragma once

#include "items/model/AbstractItemComponent.h"
#include "items/model/ItemStatusId.h"

namespace items {

// The status flags of an item: its own, and a composite of them and the statuses of its content.
class StatusesComponent final : public AbstractItemComponent {
 public:
  ENGINE_TYPE(StatusesComponent)
  ItemStatusId SelfStatuses() const { return _selfStatuses; }
  ItemStatusId CompositeStatuses() const { return _compositeStatuses; }

  // These functions change the own and the composite statuses.
  void AddStatuses(ItemStatusId statuses) { Set(_selfStatuses | statuses, _compositeStatuses | statuses); }
  void RemoveStatuses(ItemStatusId statuses) { AndStatuses(~statuses); }
  void ReplaceStatuses(ItemStatusId statuses) { Set(statuses, statuses); }
  void AndStatuses(ItemStatusId statuses) { Set(_selfStatuses & statuses, _compositeStatuses & statuses); }
  void SetCompositeStatuses(ItemStatusId statuses) { Set(_selfStatuses, statuses); }
  void Set(ItemStatusId selfStatuses, ItemStatusId compositeStatuses);

  std::unique_ptr<AbstractItemComponent> Clone() const override;
  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 private:
  ItemStatusId _selfStatuses = ItemStatusId::None;
  ItemStatusId _compositeStatuses = ItemStatusId::None;
};

}  // namespace items
