#pragma once

#include "ai/agents/Squads.h"

// The requests between bots. The owner is the bot that asks.
namespace ai {

// A bot without a target asks a bot with a target, and learns all of its enemies.
class RequestEnemyTargetSignalHandler final : public ISignalHandler {
 public:
  bool Handle(AIAgent& owner, AIAgent& receiver) const override;
};

// A bot asks another one to join its squad. In a full squad, a nearer bot replaces the farthest member.
class RequestForSquadMemberHandler final : public ISignalHandler {
 public:
  bool Handle(AIAgent& owner, AIAgent& receiver) const override;
  static bool IsAbleForSquadMembership(const AIAgent& agent);
};

}  // namespace ai
