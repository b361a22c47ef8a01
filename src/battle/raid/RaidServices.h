#pragma once

#include <cstdint>

#include "battle/rules/modes/GameModeAccessPoint.h"

namespace core {
class EventManager;
}

namespace battle {

class IItemsConditionManager;
class IServerExperienceManager;
class RaidSession;
class ServerSessionNotificationManager;
class ServerSessionQuestManager;

// What follows the players of a raid from their first word to their result. All of it outlives the systems of the raid.
struct RaidServices {
  RaidSession& Session;
  core::OperationProcessor& OperationProcessor;
  core::EventManager& EventManager;
  IServerGameMode& GameMode;
  IServerExperienceManager& ExperienceManager;
  ServerSessionQuestManager& QuestManager;
  ServerSessionNotificationManager& NotificationManager;
  IItemsConditionManager& ItemsConditionManager;
  int32_t MapId = 0;
  bool VerifiesTokens = true;  // false where the meta services are in this process: their tokens have no signature
};

}  // namespace battle
