#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class BattleSession;

// For clients: begins to cut the item or body open that the player has chosen. A refusal becomes the character's
// LastInteractionError.
class ItemDissectionClientSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemDissectionClientSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void StartDissectItemOperation(engine::Entity entity, engine::Entity character);

  engine::EntityQuery _dissected;
  const BattleSession* _battleSession = nullptr;
};

}  // namespace battle
