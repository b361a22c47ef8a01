#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/model/Item.h"

namespace items {

class Equipment;
class IReadOnlyAttributeHost;
class ItemsOperationContext;

// The angle grinder during one dissect. Each segment costs a point of durability of a disk. The disks come from the
// grinder itself and from containers within reach: worn out disks are thrown away, and the next ones are put into the
// grinder.
//
// Knows the way back for every change, so that client and server can undo a dissect.
class AngleGrinderState {
 public:
  struct SegmentsData {
    float OneSegmentDissectDuration = 0;   // seconds
    bool ConstantDissectDuration = false;  // the same with every disk
    int32_t LeftSegmentsToDissect = 0;     // the segments that no disk pays for yet
    int32_t ActualSegmentsToDissectCount = 0;
    float TotalDurationWithModifiers = 0;  // seconds

    // Takes off the segments for which a disk of that durability pays, and returns their number.
    int32_t WithdrawSegments(float durability);
  };

  // Both have to outlive this object.
  AngleGrinderState(const Equipment& equipment, const IReadOnlyAttributeHost& attributeHost)
      : _equipment(equipment), _attributeHost(attributeHost) {}

  static bool IsDisk(const Item& item);
  // All disks that the player can use, in the order of their use. Empty without a grinder.
  static std::vector<ItemPtr> GetDisks(const Equipment& equipment);

  // Plans which disks pay for the segments, and returns the number of disks. They may be too few for all segments.
  int32_t FindGrinderDisks(SegmentsData& segmentsData, bool logError);
  // Takes the next planned disk; false when there is none.
  bool PeekNextDisk();

  const ItemPtr& GrinderItem() const { return _grinderItem; }
  const ItemPtr& DiskInGrinder() const { return _diskInGrinder; }  // null when all disks are worn out
  const core::UniqueId& LastUsedDiskItemTemplateId() const { return _lastUsedDiskItemTemplateId; }
  // The duration of the next segment. Nothing without a disk.
  std::optional<float> TryGetActionDuration(const Item& targetItem) const;

  // A nearly worn out disk pays with what is left.
  void DecreaseCurrentDiskDurability(ItemsOperationContext& context, float quantity);
  // Cuts one segment, and returns the number of those that are left. Nothing when the item has no segment.
  std::optional<int32_t> DecreaseCurrentDissectableSegments(ItemsOperationContext& context, Item& targetItem);
  // Puts the current disk into the grinder.
  bool TryLoadDiskToGrinder(ItemsOperationContext& context);
  // Throws a worn out disk away and loads the next one. Does nothing as long as the disk cuts.
  bool TryReloadDisk(ItemsOperationContext& context);

  // Also for changes by others: remembers the item as changed.
  void OnItemChanged(ItemsOperationContext& context, Item& item);
  void AddWayBack(std::function<bool()> wayBack) { _waysBack.push_back(std::move(wayBack)); }
  // Undoes all changes, the last one first. False, with the older changes left, when one can't be undone.
  bool Revert();

  const std::vector<core::UniqueId>& RemovedItemIds() const { return _removedItemIds; }
  const engine::OrderedMap<core::UniqueId, ItemPtr>& ChangedItems() const { return _changedItems; }

 private:
  float GetDurationMultiplier(const Item& disk) const;
  bool DiscardDisk(ItemsOperationContext& context);

  const Equipment& _equipment;
  const IReadOnlyAttributeHost& _attributeHost;
  std::deque<ItemPtr> _disks;  // the first one is in use
  ItemPtr _grinderItem;
  ItemPtr _diskInGrinder;
  bool _loadDiskToGrinder = false;
  core::UniqueId _lastUsedDiskItemTemplateId;

  std::vector<core::UniqueId> _removedItemIds;
  engine::OrderedMap<core::UniqueId, ItemPtr> _changedItems;
  std::vector<std::function<bool()>> _waysBack;
};

}  // namespace items
