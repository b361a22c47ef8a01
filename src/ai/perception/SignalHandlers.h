#pragma once

#include "ai/agents/Squads.h"

// What bots ask others for. The owner is the one who asks.
namespace ai {

// A bot without a target learns all that one with a target knows of enemies.
class RequestEnemyTargetSignalHandler final : public ISignalHandler {
 public:
  bool Handle(AIAgent& owner, AIAgent& receiver) const override;
};

// A bot takes others into its squad. When that is full, one who is nearer replaces the farthest member.
class RequestForSquadMemberHandler final : public ISignalHandler {
 public:
  bool Handle(AIAgent& owner, AIAgent& receiver) const override;
  static bool IsAbleForSquadMembership(const AIAgent& agent);
};

}  // namespace ai
