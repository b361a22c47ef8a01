#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/damage/BodyPartState.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/session/BattlePlayerStatistics.h"

namespace items {
class Equipment;
}

namespace battle {

// Counts what players do in a raid, and turns it into experience. Nothing happens for players who haven't joined.
class IServerExperienceManager {
 public:
  virtual ~IServerExperienceManager() = default;

  // What the player brings along is never rewarded. Begins anew for one who has joined before.
  virtual void PlayerJoined(int32_t playerId, const items::Equipment& equipment) = 0;
  // Forgets the player: ask for the skills first. The equipment is what he ends with, if anything.
  virtual meta::PlayerExperienceEarned GetFinalEarnedExperience(meta::FinishedBattleResult finishedBattleResult,
                                                                const items::Equipment* equipment,
                                                                int32_t playerId) = 0;
  virtual std::optional<std::vector<meta::SkillExperienceEarned>> GetSkillsExperience(int32_t playerId) const = 0;

  // These two give the experience of the kill.
  virtual int32_t HandleHumanPlayerKilled(int32_t killerPlayerId, int32_t victimLevel) = 0;
  virtual int32_t HandleAIPlayerKilled(int32_t killerPlayerId, int32_t experienceForKill) = 0;
  virtual void HandlePlayerSprinted(int32_t playerId, float seconds) = 0;
  virtual void HandleHealthRestore(int32_t playerId, float health) = 0;
  // Cured on the player; caused to others.
  virtual void HandleStatusRestore(int32_t playerId, items::BodyPartStatus status) = 0;
  virtual void HandleStatusCause(int32_t playerId, items::BodyPartStatus status) = 0;
  // With an empty template id, that of the item counts.
  virtual void HandleItemUsage(int32_t playerId, const core::UniqueId& itemId, const core::UniqueId& itemTemplateId,
                               const core::UniqueId& subItemTemplateId, int32_t count) = 0;
};

// For the shelter, where nothing earns experience.
class NullServerExperienceManager final : public IServerExperienceManager {
 public:
  void PlayerJoined(int32_t, const items::Equipment&) override {}
  meta::PlayerExperienceEarned GetFinalEarnedExperience(meta::FinishedBattleResult, const items::Equipment*,
                                                        int32_t) override {
    return {};
  }
  std::optional<std::vector<meta::SkillExperienceEarned>> GetSkillsExperience(int32_t) const override { return {}; }
  int32_t HandleHumanPlayerKilled(int32_t, int32_t) override { return 0; }
  int32_t HandleAIPlayerKilled(int32_t, int32_t) override { return 0; }
  void HandlePlayerSprinted(int32_t, float) override {}
  void HandleHealthRestore(int32_t, float) override {}
  void HandleStatusRestore(int32_t, items::BodyPartStatus) override {}
  void HandleStatusCause(int32_t, items::BodyPartStatus) override {}
  void HandleItemUsage(int32_t, const core::UniqueId&, const core::UniqueId&, const core::UniqueId&, int32_t) override {
  }
};

}  // namespace battle
