#pragma once

#include <vector>

#include "engine/entity/System.h"
#include "engine/scene/Component.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class BattleSession;
class SampleUserInputSystem;

// On a trigger zone: the input that is disabled for a player whose character is inside, while the zone is active.
struct DisableInputZone {
  bool DisableMovement = false;
  bool DisableLooking = false;
  bool ActiveAtStart = false;
};

// Belongs beside a TriggerZoneAuthoring.
class DisableInputZoneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DisableInputZoneAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _disableMovement = false;
  bool _disableLooking = false;
  bool _enabledAtStart = false;
};

// Disables the player's input while the character is in an active zone, and enables it again when the character leaves
// or the zone is no longer active. Until then, other zones change nothing.
class DisableInputZoneUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DisableInputZoneUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // Activates the first zone whose TriggerZone has that id, if there is one.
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
