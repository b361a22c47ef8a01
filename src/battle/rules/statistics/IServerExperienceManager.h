#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/BodyPartState.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/session/BattlePlayerStatistics.h"

namespace items {
class Equipment;
}

namespace battle {

// Counts the actions of players in a raid, and turns them into experience. Ignores players who haven't joined.
class IServerExperienceManager {
 public:
  virtual ~IServerExperienceManager() = default;

  // The player gets no experience for items in this initial equipment. A second call starts the count anew.
  virtual void PlayerJoined(int32_t playerId, const items::Equipment& equipment) = 0;
  // Also forgets the player, so get the skills before. `equipment` is the player's final equipment; it may be null.
  virtual meta::PlayerExperienceEarned GetFinalEarnedExperience(meta::FinishedBattleResult finishedBattleResult,
                                                                const items::Equipment* equipment,
                                                                int32_t playerId) = 0;
  virtual std::optional<std::vector<meta::SkillExperienceEarned>> GetSkillsExperience(int32_t playerId) const = 0;

  // These two return the experience for the kill.
  virtual int32_t HandleHumanPlayerKilled(int32_t killerPlayerId, int32_t victimLevel) = 0;
  virtual int32_t HandleAIPlayerKilled(int32_t killerPlayerId, int32_t experienceForKill) = 0;
  virtual void HandlePlayerSprinted(int32_t playerId, float seconds) = 0;
  virtual void HandleHealthRestore(int32_t playerId, float health) = 0;
  // HandleStatusRestore is for the player's own body parts, HandleStatusCause for those of other characters.
  virtual void HandleStatusRestore(int32_t playerId, items::BodyPartStatus status) = 0;
  virtual void HandleStatusCause(int32_t playerId, items::BodyPartStatus status) = 0;
  // With an empty `itemTemplateId` the item's own template counts.
  virtual void HandleItemUsage(int32_t playerId, const core::UniqueId& itemId, const core::UniqueId& itemTemplateId,
                               const core::UniqueId& subItemTemplateId, int32_t count) = 0;
};

// For the shelter, where players earn no experience.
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
