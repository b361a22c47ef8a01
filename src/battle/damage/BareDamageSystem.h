#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class BattleSession;

// What hits do until the game has its own rules for them: those that kill at once do, all others nothing.
class BareDamageSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(BareDamageSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _hits;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
