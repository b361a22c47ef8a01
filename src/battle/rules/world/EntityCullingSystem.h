#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class IScriptableCullingManager;

// Adds the figures of other players and dropped items to the culling groups that they ask for.
class EntityCullingSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(EntityCullingSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool IsOwnCharacter(engine::Entity entity) const;

  IScriptableCullingManager* _scriptableCullingManager = nullptr;
  engine::EntityQuery _newVisuals;
};

}  // namespace battle
