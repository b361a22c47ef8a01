#pragma once

#include <optional>

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/BodyPartState.h"
#include "net/time/GameTime.h"

namespace battle {

class BattleSession;

// What characters do, apart from moving: each goes on with its CharacterBase::Action, or begins the one that its
// control wishes. Then passes this tick's control to the weapons in hand. Clients play their own characters ahead.
class CharacterUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // How far characters reach for what they look at, in metres; otherwise the design data decides.
  void SetInteractiveObjectsMaxCastDistance(float distance) { _maxCastDistance = distance; }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateCurrentAction(engine::Entity character) const;
  void BeginDesiredAction(engine::Entity character, uint32_t tick) const;
  void RepairBody(engine::Entity character, items::BodyPartStatus status, uint32_t tick) const;
  // A stunned character stops its action.
  void UpdateStun(engine::Entity character, const net::GameTime& time) const;
  void UpdateWeaponControls(engine::Entity character) const;

  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
  std::optional<float> _maxCastDistance;
};

}  // namespace battle
