#pragma once

#include <cstdint>

#include "core/values/LocalizedReference.h"
#include "items/model/AbstractItemComponent.h"
#include "items/model/IItemsFilter.h"

namespace items {

struct LockComponentData {
  ENGINE_RECORD(LockComponentData)
  core::LocalizedReference LocalizedLockedMessage;
  // Items that open or close the lock. Null: no item does.
  ItemsFilterPtr OpenItemFilter;
  ItemsFilterPtr CloseItemFilter;
  bool IsOpenByDefault = false;
};

// A lock that can be opened and closed with certain items, until it is broken.
class LockComponent final : public DataComponent<LockComponent, LockComponentData> {
 public:
  ENGINE_TYPE(LockComponent)
  using DataComponent::DataComponent;

  enum class LockState : int32_t { Break = -1, Close = 0, Open = 1 };

  const core::LocalizedReference& LocalizedLockedMessage() const { return _data->LocalizedLockedMessage; }
  const ItemsFilterPtr& OpenItemFilter() const { return _data->OpenItemFilter; }
  const ItemsFilterPtr& CloseItemFilter() const { return _data->CloseItemFilter; }
  LockState GetDefaultLockState() const { return _data->IsOpenByDefault ? LockState::Open : LockState::Close; }

  LockState State() const { return _state; }
  bool IsOpen() const { return _state == LockState::Open; }
  bool IsClose() const { return _state == LockState::Close; }
  bool IsBroken() const { return _state == LockState::Break; }

  // False for an item without a lock.
  static bool IsClosedOn(const Item& item);

  bool CanBeOpen(const Item& item) const;
  bool CanBeClose(const Item& item) const;
  bool TryOpen(const Item& item);
  bool TryClose(const Item& item);
  void Break() { _state = LockState::Break; }
  // Sets the state back after a change that is undone.
  void RevertState(LockState previousState) { _state = previousState; }

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 protected:
  void OnInitialize() override;

 private:
  LockState _state = LockState::Close;
};
void Describe(engine::TypeBuilder<LockComponent::LockState>& t);

}  // namespace items
