/*
 * Keeps the cartridges of a magazine in a fixed column of slots, where _count marks the border
 * between loaded and unloaded ones. Loading goes through Push, which writes the slot at that
 * border and raises it; unloading just lowers it. After either, UpdateOwnerStatuses recalculates
 * the statuses of the magazine's item and passes the change on to its parent. For storing and
 * copying, the column is packed into runs of equal templates and unpacked again within the
 * capacity of the receiver.
 */
#include "items/components/MagazineComponent.h"

#include <algorithm>
#include <bit>
#include <functional>
#include <limits>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/StackableComponent.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"
#include "items/model/ItemUtils.h"
#include "items/model/StatusesComponent.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("MagazineComponent");
static constexpr std::string_view kOwnerId = "MagazineComponent";
static constexpr std::string_view kCartridges = "cartridges";
static constexpr int32_t kAll = std::numeric_limits<int32_t>::max();

// The number of slots is the capacity from here on, and IsFull compares against it. A negative
// capacity counts as 0; such a magazine is empty and full at once, so CanLoad refuses everything.
void MagazineComponent::OnInitialize() {
  _cartridges.assign(std::max(Capacity(), 0), {});
  _count = 0;
}

core::UniqueId MagazineComponent::GetCartridgeTemplateIdAt(int32_t cartridgeIndex) const {
  return cartridgeIndex >= 0 && cartridgeIndex < _count ? _cartridges[cartridgeIndex].TemplateId
                                                        : core::UniqueId::Empty;
}

// Walks down from the top until the template changes. With A A B B B from bottom to top, the
// result is B with a count of 3. Statuses shrink to those that the whole run shares, while the
// mass is that of the top cartridge.
MagazineComponent::Cartridge MagazineComponent::GetTopCartridgeDataIdAndCount() const {
  if (IsEmpty()) return {};
  const LoadedCartridge& top = _cartridges[_count - 1];
  Cartridge run{top.TemplateId, top.Statuses, 0, top.Mass};
  for (int32_t i = _count - 1; i >= 0 && _cartridges[i].TemplateId == run.Id; --i, ++run.Count)
    run.Statuses = run.Statuses & _cartridges[i].Statuses;
  return run;
}

float MagazineComponent::CalculateCartridgesMass() const {
  float mass = 0;
  for (int32_t i = 0; i < _count; ++i) mass += _cartridges[i].Mass;
  return mass;
}

bool MagazineComponent::IsInstalledIntoWeapon() const {
  return ItemUtils::GetComponentInParent<FirearmComponent>(Owner()) != nullptr;
}

// --- Loading and unloading

bool MagazineComponent::CanLoad(const Item* cartridge) const {
  if (!cartridge || !IsAmmoChangeSupported() || IsFull()) return false;
  const auto* ammunition = cartridge->GetComponent<CartridgeComponent>();
  const auto* stack = cartridge->GetComponent<StackableComponent>();
  return ammunition && stack && stack->Quantity > 0 && ammunition->CaliberType() == CaliberType();
}

// True means that the stack was accepted, not that all `count` cartridges were moved.
bool MagazineComponent::Load(Item& cartridge, int32_t count) {
  if (!CanLoad(&cartridge)) return false;
  LoadFrom(cartridge, count);
  return true;
}

bool MagazineComponent::Load(Item& cartridge) {
  return Load(cartridge, kAll);
}

// Skips CanLoad, so neither the caliber nor the place of the magazine matters. The item still
// needs a stack with cartridges in it.
void MagazineComponent::ForceLoadCartridge(Item& cartridge) {
  LoadFrom(cartridge, kAll);
}

void MagazineComponent::LoadFrom(Item& cartridge, int32_t count) {
  auto* stack = cartridge.GetComponent<StackableComponent>();
  if (!stack) return;
  const LoadedCartridge loaded{cartridge.TemplateId(), ItemUtils::GetSelfStatuses(cartridge),
                               cartridge.GetComponent<BaseComponent>()->Mass()};
  // Whichever limit is reached first ends the loop: with a count of 10, a stack of 7 and 4 free
  // slots, 4 cartridges move and 3 stay in the stack.
  for (; count > 0 && stack->Quantity > 0 && !IsFull(); --count) {
    Push(loaded);
    stack->SetQuantity(stack->Quantity - 1);
  }
  UpdateOwnerStatuses();
}

// The stack must hold at least one cartridge, because CanLoad checks its quantity, but that one is
// enough to fill every slot.
bool MagazineComponent::FullLoadWithoutReducingCartridgeQuantity(const Item& cartridge) {
  if (!CanLoad(&cartridge)) return false;
  while (!IsFull())
    Push({cartridge.TemplateId(), ItemUtils::GetSelfStatuses(cartridge),
          cartridge.GetComponent<BaseComponent>()->Mass()});
  UpdateOwnerStatuses();
  return true;
}

// The caller must have checked IsFull, since the slot is written without a check of the range.
void MagazineComponent::Push(const LoadedCartridge& cartridge) {
  _cartridges[_count++] = cartridge;
  const auto value = static_cast<uint32_t>(std::hash<core::UniqueId>()(cartridge.TemplateId)) ^
                     static_cast<uint32_t>(cartridge.Statuses) ^ std::bit_cast<uint32_t>(cartridge.Mass);
  // _count is already raised here, so the position of a cartridge influences the hash as well as
  // its template, statuses and mass. The arithmetic is unsigned because it is meant to wrap
  // around, which is undefined for signed numbers.
  _hash = static_cast<int32_t>((static_cast<uint32_t>(_hash) * static_cast<uint32_t>(_count)) ^ (value * 46807U));
}

// A built-in magazine follows only the second check, in battle or not. In battle, others can be
// unloaded inside a weapon only if their slot requires a magazine.
bool MagazineComponent::CanUnload(bool isBattleSession) const {
  if (IsEmpty() || !Owner().HasParent()) return false;
  if (InsideWeaponOnlyMode()) return IsInstalledIntoWeapon();
  return !isBattleSession || !IsInstalledIntoWeapon() || WeaponModuleSlot::IsRequiredWhereItIs(Owner());
}

// Slots above the new count keep their data until a later Push overwrites them.
void MagazineComponent::SetCartridgesCountLeft(int32_t count) {
  _count = std::clamp(count, 0, static_cast<int32_t>(_cartridges.size()));
  UpdateOwnerStatuses();
}

void MagazineComponent::UpdateOwnerStatuses() {
  auto* statuses = Owner().GetComponent<StatusesComponent>();
  if (!statuses) return;
  // Starts from the item's own statuses and keeps those that each loaded cartridge shares. Own
  // bits 3 with cartridges of 1 and 3 give 1; an empty magazine keeps 3.
  ItemStatusId composite = statuses->SelfStatuses();
  for (int32_t i = 0; i < _count; ++i) composite = composite & _cartridges[i].Statuses;
  statuses->SetCompositeStatuses(composite);
  ItemUtils::UpdateCompositeStatuses(Owner().Parent());
}

void MagazineComponent::ChangeContentStatuses(ItemStatusId statuses, StatusMode mode) {
  for (int32_t i = 0; i < _count; ++i)
    _cartridges[i].Statuses = ChangeStatuses(_cartridges[i].Statuses, statuses, mode);
}

// --- Storing the cartridges

std::vector<MagazineComponent::Cartridge> MagazineComponent::GetCartridgesData() const {
  if (_cartridges.empty()) return {};
  const LoadedCartridge& bottom = _cartridges.front();
  std::vector<Cartridge> runs{{bottom.TemplateId, bottom.Statuses, 0, bottom.Mass}};
  for (int32_t i = 0; i < _count; ++i) {
    const LoadedCartridge& cartridge = _cartridges[i];
    if (cartridge.TemplateId != runs.back().Id)
      runs.push_back({cartridge.TemplateId, cartridge.Statuses, 0, cartridge.Mass});
    runs.back().Statuses = runs.back().Statuses & cartridge.Statuses;
    ++runs.back().Count;
  }
  return runs;
}

void MagazineComponent::UpdateCartridgesDataWith(const std::vector<Cartridge>& cartridges) {
  const auto capacity = static_cast<int32_t>(_cartridges.size());
  if (capacity == 0) return;
  _count = 0;
  for (const Cartridge& run : cartridges) {
    // With a capacity of 30, runs of 20 and 15 fill 20 and then 10 slots; the warning follows and
    // later runs are dropped. A negative count is taken as 0.
    const int32_t fitting = std::clamp(run.Count, 0, capacity - _count);
    std::fill_n(_cartridges.begin() + _count, fitting, LoadedCartridge{run.Id, run.Statuses, run.Mass});
    _count += fitting;
    if (run.Count <= fitting) continue;
    kLog.Warn(
        "Can't apply entire cartridge because it's count ({CartridgeCount}) greater then current container capacity "
        "({DataLength}). May be it was rebalanced",
        run.Count, capacity);
    return;
  }
}

// The source must be a magazine too, as the cast isn't checked. Its capacity may differ: what
// doesn't fit here is cut off.
void MagazineComponent::CopyContentFrom(const AbstractItemComponent& source) {
  UpdateCartridgesDataWith(static_cast<const MagazineComponent&>(source).GetCartridgesData());
}

void MagazineComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  if (!_cartridges.empty()) data.TryAddRecord(kOwnerId, kCartridges, CartridgesCompressedDataDto{GetCartridgesData()});
}

// Without a stored record the present content stays.
void MagazineComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  if (const auto* stored = data.TryGetRecord<CartridgesCompressedDataDto>(kOwnerId, kCartridges))
    UpdateCartridgesDataWith(stored->Cartridges);
}

void MagazineComponentData::Describe(engine::TypeBuilder<MagazineComponentData>& t) {
  t.Field("CaliberType", &MagazineComponentData::CaliberType);
  t.Field("Capacity", &MagazineComponentData::Capacity);
  t.Field("InsideWeaponOnlyMode", &MagazineComponentData::InsideWeaponOnlyMode);
}

void MagazineComponent::Cartridge::Describe(engine::TypeBuilder<Cartridge>& t) {
  t.Field("Id", &Cartridge::Id).Key(0);
  t.Field("Statuses", &Cartridge::Statuses).Key(1);
  t.Field("Count", &Cartridge::Count).Key(2);
  t.Field("Mass", &Cartridge::Mass).Key(3);
}

void MagazineComponent::CartridgesCompressedDataDto::Describe(engine::TypeBuilder<CartridgesCompressedDataDto>& t) {
  t.TypeId("CartridgesCompressedDataDto").Mark(ItemDtoAdditionalDataContainer::kRecordMark);
  t.Field("Cartridges", &CartridgesCompressedDataDto::Cartridges).Key(0);
}

// Only the design data is registered; the cartridges travel through CreateDto and ApplyDto.
void MagazineComponent::Describe(engine::TypeBuilder<MagazineComponent>& t) {
  t.TypeId("MagazineComponent").Base<AbstractItemComponent>();
  t.Field("_data", &MagazineComponent::_data);
}

}  // namespace items
