/*
 * Keeps the state of a lock and decides which items may change it. OnInitialize starts from the
 * state in the design data, TryOpen and TryClose move between open and closed, and a broken lock
 * refuses both. Only a state that differs from the default is stored, so reading and writing have
 * to agree on that default.
 */
#include "items/components/LockComponent.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

static constexpr std::string_view kOwnerId = "LockComponent";
static constexpr std::string_view kState = "state";

// The member's initial value is Close whatever the data says, so a lock that is open by default
// needs this step.
void LockComponent::OnInitialize() {
  _state = GetDefaultLockState();
}

// Here the item is the one that carries the lock; in the methods below it is the one used on the
// lock.
bool LockComponent::IsClosedOn(const Item& item) {
  const auto* lock = item.GetComponent<LockComponent>();
  return lock && lock->IsClose();
}

bool LockComponent::CanBeOpen(const Item& item) const {
  return IsClose() && OpenItemFilter() && OpenItemFilter()->IsCompatible(item);
}

bool LockComponent::CanBeClose(const Item& item) const {
  return IsOpen() && CloseItemFilter() && CloseItemFilter()->IsCompatible(item);
}

// The state stays untouched on failure, which includes a lock that is already open.
bool LockComponent::TryOpen(const Item& item) {
  const bool canBeOpen = CanBeOpen(item);
  if (canBeOpen) _state = LockState::Open;
  return canBeOpen;
}

bool LockComponent::TryClose(const Item& item) {
  const bool canBeClose = CanBeClose(item);
  if (canBeClose) _state = LockState::Close;
  return canBeClose;
}

void LockComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (_state != GetDefaultLockState()) data.TryAdd(kOwnerId, kState, _state);
}

// A missing entry means the default, so the previous state is replaced even when nothing was
// stored.
void LockComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  _state = static_cast<LockState>(data.RetrieveInt(kOwnerId, kState, static_cast<int32_t>(GetDefaultLockState())));
}

void Describe(engine::TypeBuilder<LockComponent::LockState>& t) {
  using enum LockComponent::LockState;
  t.Value("Break", Break);
  t.Value("Close", Close);
  t.Value("Open", Open);
}

void LockComponentData::Describe(engine::TypeBuilder<LockComponentData>& t) {
  t.Field("LocalizedLockedMessage", &LockComponentData::LocalizedLockedMessage);
  t.Field("OpenItemFilter", &LockComponentData::OpenItemFilter);
  t.Field("CloseItemFilter", &LockComponentData::CloseItemFilter);
  t.Field("IsOpenByDefault", &LockComponentData::IsOpenByDefault);
}

void LockComponent::Describe(engine::TypeBuilder<LockComponent>& t) {
  t.TypeId("LockComponent").Base<AbstractItemComponent>();
  t.Field("_data", &LockComponent::_data);
}

}  // namespace items
