#pragma once

#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

class BattleSession;

// Removes characters and their weapons from the world. Whoever requested the removal handles the characters' items.
class CharacterDespawnSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                     public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterDespawnSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _requests;
  BattleSession* _battleSession = nullptr;
};

}  // namespace battle
