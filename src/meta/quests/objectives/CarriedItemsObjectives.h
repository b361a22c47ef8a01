#pragma once

#include <cstdint>
#include <optional>
#include <unordered_set>

#include "items/filters/IItemsFilter.h"
#include "meta/quests/objectives/QuestObjective.h"

namespace items {
class Equipment;
class IItemStatusProvider;
}  // namespace items

namespace meta {

// The base of objectives that count what a player gets together in a raid. From its start on they look at the player's
// loadout after each change of it, so that what is lost again doesn't count; of the dead only counts what they can't
// lose. Containers have to be searched before their contents count.
class CarriedItemsObjective : public QuestObjective {
 public:
  items::ItemsFilterPtr ItemsFilter;   // absent for any item
  bool NeedNewItemsToComplete = true;  // those brought into the raid don't count
  bool CanCompleteInSession = false;   // or it becomes progress when the raid is over

  bool IsCompleted() const override { return !IsCountedApart() && QuestObjective::IsCompleted(); }
  // To be shown: in a raid also what isn't progress yet.
  int64_t CurrentProgress() const { return IsCountedApart() ? _internalProgressInSessionMode : Progress(); }
  // Nothing that is carried afterwards counts: what drops progress in a raid is the player's death, or the raid's end.
  void DropProgress() override {
    _isInSession = false;
    QuestObjective::DropProgress();
  }

 protected:
  bool IsInSession() const { return _isInSession; }
  // Whether that was the start of the player's raid.
  bool TryStartSession(const ChangeQuestProgressContext& context);
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override;

  // What the item is worth with all that is inside. Without a provider the containers tell whether they were searched.
  virtual int64_t Measure(const items::Item& item, const items::IItemStatusProvider* statuses) const = 0;
  bool IsAccepted(const items::Item& item) const;

 private:
  bool IsCountedApart() const { return _isInSession && !CanCompleteInSession; }
  void ExcludeWithContents(const items::Item& item, const items::IItemStatusProvider& statuses);
  int64_t MeasureEquipment(const items::Equipment& equipment, const items::IItemStatusProvider& statuses) const;

  bool _isInSession = false;
  bool _isDead = false;
  std::optional<uint32_t> _lastHandledTick;
  int64_t _initialProgressInSessionMode = 0;
  int64_t _internalProgressInSessionMode = 0;
  std::unordered_set<core::UniqueId> _excludedItemsIds;
};

// Get such items. Between raids it counts what is bought and made.
class ObtainItemObjective final : public QuestObjectiveKind<ObtainItemObjective, CarriedItemsObjective> {
 public:
  ENGINE_TYPE(ObtainItemObjective)
  bool CountStackableQuantity = false;  // or each stack is one

  void UpdateWithoutProgress(const ChangeQuestProgressContext& context) override { TryStartSession(context); }
  // How many there are in something that the player has already.
  int64_t CheckItems(const items::Item& item, const items::IItemStatusProvider& statuses) const {
    return Measure(item, IsInSession() ? &statuses : nullptr);
  }

 private:
  std::optional<int64_t> GetProgressChange(const ChangeQuestProgressContext& context) override;
  int64_t Measure(const items::Item& item, const items::IItemStatusProvider* statuses) const override;
};

// Get so much together, in thousandths of the unit of weight.
class CollectWeightInSessionObjective final
    : public QuestObjectiveKind<CollectWeightInSessionObjective, CarriedItemsObjective> {
 public:
  ENGINE_TYPE(CollectWeightInSessionObjective)

 private:
  int64_t Measure(const items::Item& item, const items::IItemStatusProvider* statuses) const override;
};

}  // namespace meta
