#pragma once

#include <string_view>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/events/GameEventArgs.h"
#include "core/values/LeveledWrapper.h"
#include "items/data/LetterDescription.h"
#include "items/data/PriceDto.h"
#include "items/model/IItemsFilter.h"
#include "meta/experience/PlayerExperienceEarned.h"

namespace meta {

// An event after which a player may have no equipment left. Design data contains the same classes as patterns.
class AbstractGiftEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AbstractGiftEventArgs)
  ~AbstractGiftEventArgs() override = 0;

  // Only in patterns: the account must not own a matching item. May be null.
  items::ItemsFilterPtr AbsentShelterItemsFilter;

  // Whether this pattern matches the event. Doesn't check AbsentShelterItemsFilter.
  virtual bool IsCompatible(const AbstractGiftEventArgs& eventArgs) const { return &eventArgs.GetType() == &GetType(); }
};

class PlayerFinishedMatchGiftEventArgs final : public AbstractGiftEventArgs {
 public:
  ENGINE_TYPE(PlayerFinishedMatchGiftEventArgs)
  explicit PlayerFinishedMatchGiftEventArgs(
      meta::BattleResultType battleResultType = meta::BattleResultType::EscapedSuccessfully)
      : BattleResultType(battleResultType) {}

  meta::BattleResultType BattleResultType;

  bool IsCompatible(const AbstractGiftEventArgs& eventArgs) const override;
};

// The player has sold items to a shop.
class SoldItemsGiftEventArgs final : public AbstractGiftEventArgs {
 public:
  ENGINE_TYPE(SoldItemsGiftEventArgs)
};

class DroppedItemGiftEventArgs final : public AbstractGiftEventArgs {
 public:
  ENGINE_TYPE(DroppedItemGiftEventArgs)
};

// Sends one of the gifts if one of the patterns matches an event.
struct DeathGiftData {
  ENGINE_RECORD(DeathGiftData)

  struct Gift {
    ENGINE_RECORD(Gift)
    items::LetterDescription LetterDescription;
    std::vector<items::ItemAsResource> Items;
  };

  core::UniqueId Id;
  std::string EditorName;
  std::vector<Gift> GiftPool;
  std::vector<core::LeveledWrapper<std::shared_ptr<const AbstractGiftEventArgs>>> EventFilters;

  const core::UniqueId& GetId() const { return Id; }
};

using IDeathGiftDataRepository = core::IMultiObjectDataRepository<DeathGiftData, core::UniqueId>;

class DeathGiftDataRepository final : public core::MultiObjectDataRepository<DeathGiftData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "death_gifts.json"; }
};

}  // namespace meta
