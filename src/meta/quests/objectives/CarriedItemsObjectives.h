#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>

#include "items/model/IItemsFilter.h"
#include "meta/quests/objectives/QuestObjective.h"

namespace items {
class Equipment;
class IItemStatusProvider;
}  // namespace items

namespace meta {

// The base of objectives that count the items that a player collects in a raid. After each change of the player's
// equipment they count its items again, so lost items don't count. For players who are dead or never got out, only
// items that can't be lost count. Items in containers count once the container was searched.
class CarriedItemsObjective : public QuestObjective {
 public:
  items::ItemsFilterPtr ItemsFilter;   // absent: any item
  bool NeedNewItemsToComplete = true;  // items that were brought into the raid don't count
  bool CanCompleteInSession = false;   // false: the items count when the raid is over

  bool IsCompleted() const override { return !IsCountedApart() && QuestObjective::IsCompleted(); }
  // For screens: in a raid, includes items that don't count as progress yet.
  int64_t CurrentProgress() const { return IsCountedApart() ? _internalProgressInSessionMode : Progress(); }
  // Also ends the count of this raid, since progress is only dropped by the player's death or at the raid's end.
  void DropProgress() override {
    _isInSession = false;
    QuestObjective::DropProgress();
  }
  // Also ends the count of this raid, which would keep the objective open until the raid's end.
  void Complete() override {
    _isInSession = false;
    QuestObjective::Complete();
  }

 protected:
  bool IsInSession() const { return _isInSession; }
  // True when the event was the start of the player's raid.
  bool TryStartSession(const ChangeQuestProgressContext& context);
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override;

  // The value of the item and its contents. Without `statuses`, the containers tell whether they were searched.
  virtual int64_t Measure(const items::Item& item, const items::IItemStatusProvider* statuses) const = 0;
  // How much of the item counts: of a stack that was brought into the raid, only what was added to it.
  int32_t CountAccepted(const items::Item& item) const;

 private:
  bool IsCountedApart() const { return _isInSession && !CanCompleteInSession; }
  void ExcludeWithContents(const items::Item& item, const items::IItemStatusProvider& statuses);
  void Recount(const ChangeQuestProgressContext& context);
  int64_t MeasureEquipment(const items::Equipment& equipment, const items::IItemStatusProvider& statuses) const;

  bool _isInSession = false;
  bool _hasLostEquipment = false;
  std::optional<uint32_t> _lastHandledTick;
  int64_t _initialProgressInSessionMode = 0;
  int64_t _internalProgressInSessionMode = 0;
  std::unordered_map<core::UniqueId, int32_t> _excludedItems;  // with their quantities
};

// Collect matching items. Between raids, counts items that are bought or crafted.
class ObtainItemObjective final : public QuestObjectiveKind<ObtainItemObjective, CarriedItemsObjective> {
 public:
  ENGINE_TYPE(ObtainItemObjective)
  bool CountStackableQuantity = false;  // false: a stack counts as one item

  void UpdateWithoutProgress(const ChangeQuestProgressContext& context) override {
    if (!IsCompleted()) TryStartSession(context);  // else the raid would open the objective again
  }
  // The number of matching items in an item that the player owns.
  int64_t CheckItems(const items::Item& item, const items::IItemStatusProvider& statuses) const {
    return Measure(item, IsInSession() ? &statuses : nullptr);
  }

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override;
  int64_t Measure(const items::Item& item, const items::IItemStatusProvider* statuses) const override;
};

// Collect items with that total weight, in thousandths of the unit of weight.
class CollectWeightInSessionObjective final
    : public QuestObjectiveKind<CollectWeightInSessionObjective, CarriedItemsObjective> {
 public:
  ENGINE_TYPE(CollectWeightInSessionObjective)

 private:
  int64_t Measure(const items::Item& item, const items::IItemStatusProvider* statuses) const override;
};

}  // namespace meta
