#include "items/operations/dissect/AngleGrinderState.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "items/attributes/AttributeId.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/DissectableComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("AngleGrinderState");
static constexpr float kEmpty = std::numeric_limits<float>::denorm_min();

// --- Planning the cut

int32_t AngleGrinderState::SegmentsData::WithdrawSegments(float durability) {
  const int32_t count = static_cast<float>(LeftSegmentsToDissect) < durability
                            ? LeftSegmentsToDissect
                            : engine::TruncToInt32(engine::RoundHalfEven(durability));
  const int32_t withdrawn = std::min(LeftSegmentsToDissect, count);
  LeftSegmentsToDissect -= withdrawn;
  ActualSegmentsToDissectCount += withdrawn;
  return withdrawn;
}

bool AngleGrinderState::IsDisk(const Item& item) {
  return item.HasComponent<AngleGrinderDiskComponent>() && item.HasComponent<DurabilityComponent>();
}

std::vector<ItemPtr> AngleGrinderState::GetDisks(const Equipment& equipment) {
  std::vector<ItemPtr> disks;
  const auto tryAdd = [&disks](Item& item) {
    const bool isDisk = IsDisk(item);
    if (isDisk && item.GetComponent<DurabilityComponent>()->Durability() >= kEmpty)
      disks.push_back(item.shared_from_this());
    return isDisk;
  };
  Item* grinder = equipment.GetItemFromSlot(EquipmentSlotType::AngleGrinder);
  if (!grinder || !grinder->IsContainer()) return disks;
  for (Item& item : grinder->Container()->GetItems(false))
    if (tryAdd(item)) break;
  for (const int32_t index : equipment.GetSlotsOrderForWeaponReload()) {
    const Item* bag = index == -1 ? nullptr : equipment.GetItemFromSlot(index);
    if (!bag || !bag->IsContainer() || !bag->HasComponent<SupportWeaponReloadComponent>()) continue;
    for (Item& item : bag->Container()->GetItems(false)) tryAdd(item);
  }
  tryAdd(*grinder);  // its disk may be built in
  return disks;
}

int32_t AngleGrinderState::FindGrinderDisks(SegmentsData& segmentsData, bool logError) {
  segmentsData.ActualSegmentsToDissectCount = 0;
  segmentsData.TotalDurationWithModifiers = 0;
  Item* grinder = _equipment.GetItemFromSlot(EquipmentSlotType::AngleGrinder);
  if (!grinder || !grinder->IsContainer()) {
    if (logError)
      kLog.Error("Can't find tool in equipment for player (SlotType={SlotType})", EquipmentSlotType::AngleGrinder);
    return 0;
  }
  _grinderItem = grinder->shared_from_this();
  _loadDiskToGrinder =
      _equipment.IsSlotVisible(_equipment.GetSlotTypeIndex(EquipmentSlotType::AngleGrinder), ItemSlotAccess::ForOwner);
  for (const ItemPtr& disk : GetDisks(_equipment)) {
    if (segmentsData.LeftSegmentsToDissect < 1) break;
    _disks.push_back(disk);
    const int32_t count = segmentsData.WithdrawSegments(disk->GetComponent<DurabilityComponent>()->Durability());
    segmentsData.TotalDurationWithModifiers +=
        segmentsData.OneSegmentDissectDuration * static_cast<float>(count) *
        (segmentsData.ConstantDissectDuration ? 1 : GetDurationMultiplier(*disk));
  }
  return static_cast<int32_t>(_disks.size());
}

float AngleGrinderState::GetDurationMultiplier(const Item& disk) const {
  const float player = _attributeHost.TryGetFloatValue(AttributeId::DissectSpeedMultiplier).value_or(1);
  const auto* component = disk.GetComponent<AngleGrinderDiskComponent>();
  return 1 / (component ? player + (component->DissectSpeedMultiplier() - 1) : player);
}

bool AngleGrinderState::PeekNextDisk() {
  if (_disks.empty()) return false;
  _diskInGrinder = _disks.front();
  return true;
}

std::optional<float> AngleGrinderState::TryGetActionDuration(const Item& targetItem) const {
  const auto* dissectable = targetItem.GetComponent<DissectableComponent>();
  if (!dissectable || !_diskInGrinder) return {};
  return dissectable->OneSegmentDissectDuration() *
         (dissectable->ConstantDissectDuration() ? 1 : GetDurationMultiplier(*_diskInGrinder));
}

// --- Cutting

void AngleGrinderState::DecreaseCurrentDiskDurability(ItemsOperationContext& context, float quantity) {
  auto* durability = _diskInGrinder ? _diskInGrinder->GetComponent<DurabilityComponent>() : nullptr;
  if (!durability) return kLog.Error("Disk is missing");
  const float before = durability->Durability();
  if (before < kEmpty) return kLog.Error("Durability is depleted");
  durability->Decrease(quantity);
  AddWayBack([disk = _diskInGrinder, before] {
    disk->GetComponent<DurabilityComponent>()->SetDurability(before);
    return true;
  });
  OnItemChanged(context, *_diskInGrinder);
}

std::optional<int32_t> AngleGrinderState::DecreaseCurrentDissectableSegments(ItemsOperationContext& context,
                                                                             Item& targetItem) {
  auto* dissectable = targetItem.GetComponent<DissectableComponent>();
  if (!dissectable) {
    kLog.Error("DissectableComponent not found in item (itemId={ItemId};itemTemplateId={TemplateId})", targetItem.Id(),
               targetItem.TemplateId());
    return {};
  }
  if (dissectable->CurrentSegmentsCount() < 1) {
    kLog.Error("Dissecting item is already dissected (itemId={ItemId};itemTemplateId={TemplateId})", targetItem.Id(),
               targetItem.TemplateId());
    return {};
  }
  const int32_t dissectNumber = dissectable->CurrentDissectNumber();
  dissectable->Decrease();
  AddWayBack([target = targetItem.shared_from_this(), dissectNumber] {
    auto& component = *target->GetComponent<DissectableComponent>();
    component.Increase();
    component.SetDissectNumber(dissectNumber);  // cutting the last segment has raised this number
    return true;
  });
  OnItemChanged(context, targetItem);
  return dissectable->CurrentSegmentsCount();
}

void AngleGrinderState::OnItemChanged(ItemsOperationContext& context, Item& item) {
  item.IsContainer() ? Utils::PublishContainerChanged(context, item.Id())
                     : Utils::PublishItemChanged(context, item.Id());
  ItemPtr& known = _changedItems[item.Id()];
  if (known && known.get() != &item)
    kLog.Error("Changed items already contains another instance of the item (itemId={ItemId})", item.Id());
  known = item.shared_from_this();
}

// --- Disks

bool AngleGrinderState::TryLoadDiskToGrinder(ItemsOperationContext& context) {
  const bool isMissing = !_grinderItem || !_diskInGrinder;
  if (_loadDiskToGrinder && isMissing) return false;
  if (_loadDiskToGrinder && _diskInGrinder != _grinderItem && _diskInGrinder->Parent() != _grinderItem.get()) {
    const ParentCache place(*_diskInGrinder, context, ItemSlotAccess::ForEveryone);
    ErrorCodes errorCode = ErrorCodes::None;
    if (!place.RemoveFromParent(context, errorCode)) {
      kLog.Error("Can't remove new-disk from parent");
      return false;
    }
    AddWayBack([&context, place] {
      if (place.RestoreParent(context)) return true;
      kLog.Error("Can't restore new-disk parent");
      return false;
    });
    if (!_grinderItem->Container()->AddItem(*_diskInGrinder)) {
      kLog.Error("Can't added new-disk into grinder (change)");
      return false;
    }
    AddWayBack([grinder = _grinderItem, disk = _diskInGrinder] {
      if (grinder->Container()->RemoveItem(*disk)) return true;
      kLog.Error("Can't remove disk from grinder");
      return false;
    });
    OnItemChanged(context, *_grinderItem);
  }
  _lastUsedDiskItemTemplateId = _diskInGrinder ? _diskInGrinder->TemplateId() : core::UniqueId::Empty;
  return true;
}

bool AngleGrinderState::TryReloadDisk(ItemsOperationContext& context) {
  if (!_diskInGrinder) return true;
  const auto* durability = _diskInGrinder->GetComponent<DurabilityComponent>();
  if (durability && durability->Durability() > kEmpty) return true;
  if (_diskInGrinder != _grinderItem && !DiscardDisk(context)) return false;
  _disks.pop_front();
  _diskInGrinder = nullptr;
  if (!PeekNextDisk()) {
    Utils::PublishContainerChanged(context, _grinderItem->Id());
    return true;
  }
  OnItemChanged(context, *_diskInGrinder);
  return TryLoadDiskToGrinder(context);
}

bool AngleGrinderState::DiscardDisk(ItemsOperationContext& context) {
  const ParentCache place(*_diskInGrinder, context, ItemSlotAccess::ForEveryone);
  ErrorCodes errorCode = ErrorCodes::None;
  if (!place.RemoveFromParent(context, errorCode)) {
    kLog.Error("Can't remove old-disk from grinder");
    return false;
  }
  context.ItemsManager().Remove(_diskInGrinder->Id());
  AddWayBack([&context, place, disk = _diskInGrinder] {
    if (!context.ItemsManager().AddPreviouslyRemovedItem(*disk)) {
      kLog.Error("Can't add old-disk to items manager");
      return false;
    }
    if (place.RestoreParent(context)) return true;
    kLog.Error("Can't restore old-disk in grinder");
    return false;
  });
  _removedItemIds.push_back(_diskInGrinder->Id());
  return true;
}

bool AngleGrinderState::Revert() {
  while (!_waysBack.empty()) {
    const std::function<bool()> wayBack = std::move(_waysBack.back());
    _waysBack.pop_back();
    if (!wayBack()) return false;
  }
  return true;
}

}  // namespace items
