#pragma once

#include <vector>

#include "engine/entity/System.h"
#include "engine/scene/Component.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class BattleSession;
class SampleUserInputSystem;

// On a trigger zone: who controls the character inside can't do these while the zone is active.
struct DisableInputZone {
  bool DisableMovement = false;
  bool DisableLooking = false;
  bool ActiveAtStart = false;
};

// Stands beside a TriggerZoneAuthoring.
class DisableInputZoneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DisableInputZoneAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _disableMovement = false;
  bool _disableLooking = false;
  bool _enabledAtStart = false;
};

// Takes the player's input away where he stands in an active zone, and gives it back when he is out or the zone rests.
// As long as it is taken away, other zones change nothing.
class DisableInputZoneUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DisableInputZoneUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // The first zone whose TriggerZone has that id, if there is one.
  void ActivateTriggerZone(int32_t id);
  void DeactivateTriggerZones() { _activeZones.clear(); }
  bool IsAnyInputDisabled() const { return _isMovementDisabled || _isLookingDisabled; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  const DisableInputZone* FindZoneAround(engine::Entity character) const;

  engine::EntityQuery _zones;
  BattleSession* _battleSession = nullptr;
  SampleUserInputSystem* _sampleUserInputSystem = nullptr;
  std::vector<engine::Entity> _activeZones;
  bool _isMovementDisabled = false;
  bool _isLookingDisabled = false;
};

}  // namespace battle
