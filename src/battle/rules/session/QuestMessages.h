#pragma once

#include <cstdint>
#include <vector>

#include "core/values/DataRecords.h"
#include "core/wire/AbstractOperation.h"
#include "meta/state/AccountQuests.h"

namespace battle {

// Sends a player the new progress of the player's quests.
class QuestProgressUpdatedMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(QuestProgressUpdatedMessage)
  std::vector<meta::QuestStateCompressed> ChangedQuests;
};

// From the client: the player has completed an objective that only the client can judge.
class ClientObjectiveProgressConfirmationMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(ClientObjectiveProgressConfirmationMessage)
};

// From the client: the player has chosen the items for a quest's objective. The player has to use the object next.
class PlaceItemRequest final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(PlaceItemRequest)
  int32_t DestinationObjectId = 0;
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
  std::vector<core::CountedUniqueId> DesiredItemsToPlace;
};

class PlaceItemResponse final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(PlaceItemResponse)
  bool Confirmed = false;
};

}  // namespace battle
