#pragma once

#include "battle/rules/damage/LimbUse.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/DamageSettingsData.h"

namespace battle {

struct BodyPart;

// For clients: the player's own character shows that hurt limbs hurt, as if a hit from nowhere had landed. The server
// takes the health, and doesn't tell.
class UpdateStatusDamageFxClientSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(UpdateStatusDamageFxClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  struct StatusDamageFxState {
    LimbUse Use;
  };

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool Hurts(engine::Entity character, const BodyPart& part, LimbUse& use) const;

  engine::EntityQuery _newCharacters, _characters;
  items::DamageSettingsData _settings;
};

}  // namespace battle
