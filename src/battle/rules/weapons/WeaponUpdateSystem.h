#pragma once

#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

struct IBattleSessionConfiguration;

// Firearms do what the characters that hold them want: they fire, are charged and reloaded, and change their mode. Each
// shot makes requests for its bullets. Clients play their own weapons ahead.
class WeaponUpdateSystem final
    : public net::SystemBaseWithCommandBuffer<BeginProjectileProcessEntityCommandBufferSystem>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _firearms;
  const IBattleSessionConfiguration* _configuration = nullptr;
};

}  // namespace battle
