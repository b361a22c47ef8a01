#pragma once

#include "battle/rules/projectiles/ProjectileSystemGroups.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

struct IBattleSessionConfiguration;

// Updates firearms by the wishes of the characters that hold them: fires, charges and reloads them, and changes their
// fire mode. Each shot requests its bullets. Clients predict the weapons of their own player.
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
