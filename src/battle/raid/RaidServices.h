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

// The services that the systems of a raid use for its players. All of them have to outlive these systems.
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
  bool VerifiesTokens = true;  // false for meta services in this process, whose tokens have no signature
};

}  // namespace battle
