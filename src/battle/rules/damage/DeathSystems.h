#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace items {
struct CharacterSettingsData;
struct DamageSettingsData;
}  // namespace items

namespace battle {

class BattleSession;
class IServerExperienceManager;
struct DamageLastHit;
struct IsDeadState;
struct LocomotionState;

// Finds the characters that died of this tick's hits, chooses how they fall, and applies the results: the victim's chip
// records the killer, players earn experience, and the session and all clients are told of the kill.
class HandleDeathServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HandleDeathServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  IsDeadState MakeDeadState(engine::Entity character, const DamageLastHit& lastHit, uint32_t tick) const;
  bool CheckIfRagdollMustBeEnabledInstantly(const items::CharacterSettingsData& settings,
                                            const LocomotionState& locomotion, const DamageLastHit& lastHit) const;
  void HandleDeath(engine::Entity character, int32_t victimPlayerId, const DamageLastHit& lastHit,
                   const IsDeadState& state);
  int32_t HandleExperience(engine::Entity character, int32_t victimPlayerId, int32_t killerPlayerId);
  std::optional<core::UniqueId> ProcessVictimAndGetAuthenticatorChipId(int32_t victimPlayerId, int32_t killerPlayerId,
                                                                       const DamageLastHit& lastHit);

  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
  IServerExperienceManager* _serverExperienceManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  const items::DamageSettingsData* _damageSettings = nullptr;
};

}  // namespace battle
