#pragma once

#include <cstdint>

#include "battle/rules/damage/Health.h"
#include "engine/scope/EntryPoints.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

class IServerExperienceManager;

// The group of the systems that count the progress of players. Doesn't run in the shelter.
class ProgressSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ProgressSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class ServerExperienceProgressSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ServerExperienceProgressSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Reports experience for restored health, for body part statuses that players have cured on themselves or caused on
// others, and for seconds of sprinting.
class ServerExperienceProgressSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                             public engine::IInjectable {
 public:
  ENGINE_TYPE(ServerExperienceProgressSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  static constexpr float kHealthRestoreTolerance = 0.1f;  // smaller changes of health don't count

  // The counted state of a body part. Characters have a list, in the order of their parts.
  struct BodyPartTrackingState {
    core::UniqueId ItemId;
    float LastHealth = 0;
    items::BodyPartStatus LastStatus = items::BodyPartStatus::Normal;
  };
  using TrackedBodyParts = engine::DynamicList<BodyPartTrackingState>;

  enum class StatusChangeType : int32_t { NotChanged = 0, Resorted = 1, Caused = 2 };
  static StatusChangeType GetStatusChange(items::BodyPartStatus lastStatus, items::BodyPartStatus currentStatus,
                                          items::BodyPartStatus flag);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void TrackBodyParts(engine::Entity character, const net::GameTime& gameTime);
  void TrackBodyPart(const BodyPart& bodyPart, BodyPartTrackingState& counted, int32_t ownerId, int32_t assaulterId);
  // -1 when no player has hit the character lately.
  int32_t GetAssaulterId(const DamageLastHit& lastHit, const net::GameTime& gameTime) const;

  engine::EntityQuery _bodies;
  engine::EntityQuery _characters;
  IServerExperienceManager* _serverExperienceManager = nullptr;
  float _lastHitKillTrackingDuration = 0;  // seconds
};

}  // namespace battle
