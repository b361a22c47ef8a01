#pragma once

#include "core/values/UniqueId.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace engine {
class LayoutRegistry;
}
namespace items {
class Equipment;
}

// What characters wear, for the players who see them. The player himself has his own things from what he does.
namespace battle {

class BattleSession;

// From a client that has met a character whose equipment it doesn't know.
struct RequestVisibleEquipment {
  core::UniqueId EquipmentId;
};
void RegisterEquipmentLayouts(engine::LayoutRegistry& layouts);

// Has a client ask, once for each character and dead body of others.
class CharacterEquipmentRequestSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterEquipmentRequestSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  struct HandledTag {};

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _wearers;
  const BattleSession* _battleSession = nullptr;
};

// Tells the others when somebody has changed his equipment, and lets the items that bodies are made of share the fate
// of those bodies.
class EquipmentSynchronizationSystem final : public engine::System {
 public:
  ENGINE_TYPE(EquipmentSynchronizationSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void SendToOthers(BattleSession& session, const items::Equipment& equipment);
  void UpdateBodyPartItems(const BattleSession& session, engine::Entity character);

  engine::EntityQuery _wearers;
  engine::EntityQuery _bodies;
};

class RequestVisibleEquipmentServerHandleSystem final : public engine::System {
 public:
  ENGINE_TYPE(RequestVisibleEquipmentServerHandleSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Answer(BattleSession& session, const core::UniqueId& equipmentId, engine::Entity connection);

  engine::EntityQuery _requests;
};

}  // namespace battle
