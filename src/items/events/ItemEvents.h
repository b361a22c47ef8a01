#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "items/events/ItemSpawnOptions.h"
#include "items/model/EquipmentSlotType.h"
#include "items/model/Item.h"

// Events about items. The code that changes an item publishes them: operations, shops, the market. The events identify
// items by their ids.
namespace items {

class Equipment;

// --- Containers and equipments

class ContainerChangedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ContainerChangedEventArgs)
  ContainerChangedEventArgs() = default;
  explicit ContainerChangedEventArgs(const core::UniqueId& containerItemId) : ContainerItemId(containerItemId) {}
  core::UniqueId ContainerItemId;  // the id of the container's item, or of the equipment
};

class ItemAddedEventArgs : public ContainerChangedEventArgs {
 public:
  ENGINE_TYPE(ItemAddedEventArgs)
  core::UniqueId ItemId;
};

// A part of a stack, or cartridges out of a magazine, are an item of their own now.
class ItemSplitOffEventArgs : public ItemAddedEventArgs {
 public:
  ENGINE_TYPE(ItemSplitOffEventArgs)
  core::UniqueId SourceItemId;
};

// Units of one stack were put onto another. Published by the authority only.
class ItemStackedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemStackedEventArgs)
  core::UniqueId SourceItemId;
  core::UniqueId DestinationItemId;
};

class ItemRemovedEventArgs : public ContainerChangedEventArgs {
 public:
  ENGINE_TYPE(ItemRemovedEventArgs)
  core::UniqueId ItemId;
};

// An item has changed its place within the container.
class ItemMovedEventArgs : public ContainerChangedEventArgs {
 public:
  ENGINE_TYPE(ItemMovedEventArgs)
  core::UniqueId ItemId;
};

// Published on the meta side when a player has installed a body part.
class EquippedBodyPartsChangedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(EquippedBodyPartsChangedEventArgs)
  const items::Equipment* Equipment = nullptr;
};

// --- The item's own state

// An item's quantity, condition, magazine or the like has changed.
class ItemChangedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemChangedEventArgs)
  core::UniqueId ItemId;
};

class ItemConditionChangedEventArgs : public ItemChangedEventArgs {
 public:
  ENGINE_TYPE(ItemConditionChangedEventArgs)
  float ChangeAmount = 0;
};

// Cartridges were loaded into a weapon's magazine, or unloaded.
class WeaponMagazineChangedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(WeaponMagazineChangedEventArgs)
  core::UniqueId MagazineId;
  int32_t CartridgesLeft = 0;
};

class ItemBrokenEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemBrokenEventArgs)
  core::UniqueId ItemId;
  std::optional<int32_t> OwnerPlayerId;
  std::optional<int32_t> EquippedSlotIndex;
};

// A player has searched a container or an equipment.
class ItemInspectedEventArgs : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(ItemInspectedEventArgs)
  std::optional<int32_t> PlayerId;
  core::UniqueId ItemId;

  int32_t GetPlayerId() const override { return PlayerId.value_or(-1); }
};

// --- Items in the world

class ItemVisualChangedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemVisualChangedEventArgs)
  explicit ItemVisualChangedEventArgs(const core::UniqueId& itemId) : ItemId(itemId) {}
  core::UniqueId ItemId;
};

class DropItemEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(DropItemEventArgs)
  core::UniqueId ItemParentId;
  core::UniqueId ItemId;
  bool Auto = false;  // dropped because there was no room for the item
};

// Asks for the item to appear in the world.
class SpawnItemEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(SpawnItemEventArgs)
  core::UniqueId ItemId;
  core::UniqueId SpawnSourceId;  // the item that it comes out of
  ItemSpawnOptions SpawnOptions = ItemSpawnOptions::None;
  int32_t PersonalForPlayerId = 0;
  bool IsDynamic = false;
  float Mass = 0;
};

// Asks the battle server to send the item's state to the clients.
class SendItemUpdateMessageEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(SendItemUpdateMessageEventArgs)
  SendItemUpdateMessageEventArgs(const core::UniqueId& itemId, std::optional<int32_t> ownerId, bool sendToOwnerOnly)
      : ItemId(itemId), OwnerId(ownerId), SendToOwnerOnly(sendToOwnerOnly) {}
  core::UniqueId ItemId;
  std::optional<int32_t> OwnerId;
  bool SendToOwnerOnly;
};

// --- What players do with items

// On the battle server: a player has moved units of an item to a stack that the player owns.
class ItemTakenServerOnlyEventArgs : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(ItemTakenServerOnlyEventArgs)
  int32_t PlayerId = 0;
  core::UniqueId ItemId;
  core::UniqueId FromEquipmentId;
  core::UniqueId FromParentId;
  int32_t Quantity = 0;

  int32_t GetPlayerId() const override { return PlayerId; }
};

// An account has moved an item, and the server has confirmed it. For quests, on client and server.
class HackConfirmedItemMoveEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(HackConfirmedItemMoveEventArgs)
  explicit HackConfirmedItemMoveEventArgs(const core::UniqueId& accountId) : AccountId(accountId) {}
  core::UniqueId AccountId;
};

class ItemsSwapEvent : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(ItemsSwapEvent)
  ItemsSwapEvent(int32_t playerId, const core::UniqueId& firstItemId, const core::UniqueId& secondItemId)
      : PlayerId(playerId), FirstItemId(firstItemId), SecondItemId(secondItemId) {}
  int32_t PlayerId;
  core::UniqueId FirstItemId;
  core::UniqueId SecondItemId;

  int32_t GetPlayerId() const override { return PlayerId; }
};

// A player has put items at the place that a quest names.
class ItemsPlacedEventArgs : public core::GameEventArgs, public core::IPlayerIdProvider {
 public:
  ENGINE_TYPE(ItemsPlacedEventArgs)
  ItemsPlacedEventArgs(int32_t placedItemsCount, int32_t destinationObjectId, int32_t playerId,
                       const core::UniqueId& questId, int32_t stageIndex, int32_t objectiveIndex)
      : PlacedItemsCount(placedItemsCount),
        DestinationObjectId(destinationObjectId),
        PlayerId(playerId),
        QuestId(questId),
        StageIndex(stageIndex),
        ObjectiveIndex(objectiveIndex) {}
  int32_t PlacedItemsCount;
  int32_t DestinationObjectId;
  int32_t PlayerId;
  core::UniqueId QuestId;
  int32_t StageIndex;
  int32_t ObjectiveIndex;

  int32_t GetPlayerId() const override { return PlayerId; }
};

// Quests can wait for DissectBodyEventArgs and DissectItemEventArgs, which their data describes.
class DissectBodyEventArgs : public core::GameEventArgs,
                             public core::IPlayerIdProvider,
                             public core::IEquitableGameEventArgs {
 public:
  ENGINE_TYPE(DissectBodyEventArgs)
  std::vector<core::UniqueId> DissectedItemIds;
  int32_t ActorPlayerId = 0;
  int32_t TargetPlayerId = 0;
  EquipmentSlotType TargetSlotType = EquipmentSlotType::None;

  int32_t GetPlayerId() const override { return ActorPlayerId; }
  bool IsMatched(const core::GameEventArgs& other) const override;
};

class DissectItemEventArgs : public core::GameEventArgs,
                             public core::IPlayerIdProvider,
                             public core::IEquitableGameEventArgs {
 public:
  ENGINE_TYPE(DissectItemEventArgs)
  int32_t ActorPlayerId = 0;
  ItemPtr TargetItem;
  core::UniqueId ItemTemplateId;

  int32_t GetPlayerId() const override { return ActorPlayerId; }
  // Matches events for an item of the same template.
  bool IsMatched(const core::GameEventArgs& other) const override;
};

// The player has taken items out of a letter.
class LetterItemsListChangedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(LetterItemsListChangedEventArgs)
  core::UniqueId LetterId;
};

// The player has taken the last item out of a letter with the reward of a quest or a mission.
class TakeAllQuestCompleteRewardEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(TakeAllQuestCompleteRewardEventArgs)
  TakeAllQuestCompleteRewardEventArgs(const core::UniqueId& accountId, const core::UniqueId& questDataId)
      : AccountId(accountId), QuestDataId(questDataId) {}
  core::UniqueId AccountId;
  core::UniqueId QuestDataId;
};

class TakeAllGlobalMapMissionRewardEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(TakeAllGlobalMapMissionRewardEventArgs)
  TakeAllGlobalMapMissionRewardEventArgs(const core::UniqueId& accountId, const core::UniqueId& missionDataId)
      : AccountId(accountId), MissionDataId(missionDataId) {}
  core::UniqueId AccountId;
  core::UniqueId MissionDataId;
};

}  // namespace items
