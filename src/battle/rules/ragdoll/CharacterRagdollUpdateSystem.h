#pragma once

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "engine/scope/EntryPoints.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace items {
struct InteractionSettingsData;
}

namespace battle {

// Updates ragdolls that physics moves: limits their speed, lets players search bodies that lie still, takes resting
// ragdolls out of the simulation and puts them back when something wakes them. Removes the ragdolls of characters that
// are gone.
class CharacterRagdollUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                           public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterRagdollUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void LimitSummaryImpactForce(engine::Entity character);
  void UpdatePhysicsDisable(engine::Entity bone, const net::GameTime& time);
  void UpdateFullRagdollDisable(engine::Entity character, const net::GameTime& time);
  void UpdateBodyLootingEnable(engine::Entity character, const net::GameTime& time);
  void UpdateWakeUp(engine::Entity ragdoll, const net::GameTime& time);
  void DespawnRagdoll(engine::Entity character);

  const engine::DynamicList<RagdollBoneGroup>& BonesOf(engine::Entity ragdoll) const;

  engine::EntityQuery _moving, _bones, _awake, _unsearchable, _woken, _gone;
  const items::InteractionSettingsData* _interactionSettingsData = nullptr;
};

}  // namespace battle
