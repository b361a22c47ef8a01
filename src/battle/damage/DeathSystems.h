#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace battle {

class BattleSession;
class IServerExperienceManager;
struct DamageLastHit;

// Finds out who has died of this tick's hits, and all that follows from it: the victim's chip tells of its killer, who
// earns experience, and the session hears of the kill.
class HandleDeathServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HandleDeathServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void HandleDeath(engine::Entity character, int32_t victimPlayerId, const DamageLastHit& lastHit);
  void HandleExperience(engine::Entity character, int32_t victimPlayerId, int32_t killerPlayerId);
  std::optional<core::UniqueId> ProcessVictimAndGetAuthenticatorChipId(int32_t victimPlayerId, int32_t killerPlayerId,
                                                                       const DamageLastHit& lastHit);

  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
  IServerExperienceManager* _serverExperienceManager = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// Clients see by its health that a character is dead, those who come later as well.
class HandleDeathClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(HandleDeathClientSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

}  // namespace battle
