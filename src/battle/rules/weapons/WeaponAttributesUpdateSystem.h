#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/attributes/AttributeModificationsData.h"

namespace core {
class ConfigVarManager;
}

namespace battle {

class BattleSession;

// Updates the attributes of weapons when their modules or the attributes of their owners have changed.
class WeaponAttributesUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponAttributesUpdateSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  // Both return true when they have changed a modifier.
  bool UpdateWeaponModifiers(engine::Entity weapon) const;
  bool UpdateCharacterModifiers(engine::Entity weapon) const;

  engine::EntityQuery _weapons;
  const BattleSession* _battleSession = nullptr;
  const items::IAttributeModificationsDataRepository* _modifications = nullptr;
};

}  // namespace battle
