#pragma once

#include <vector>

#include "core/wire/AbstractOperation.h"
#include "meta/quests/AccountQuests.h"

namespace battle {

// To one player: how far these quests are now.
class QuestProgressUpdatedMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(QuestProgressUpdatedMessage)
  std::vector<meta::QuestStateCompressed> ChangedQuests;
};

// From the client: the player has done what his quests leave to it to judge.
class ClientObjectiveProgressConfirmationMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(ClientObjectiveProgressConfirmationMessage)
};

}  // namespace battle
