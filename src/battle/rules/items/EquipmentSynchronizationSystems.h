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

// Send the equipment of characters to other players. A player's own equipment changes by the player's own operations.
namespace battle {

class BattleSession;

// From a client to which a character has appeared.
struct RequestVisibleEquipment {
  core::UniqueId EquipmentId;
};
void RegisterEquipmentLayouts(engine::LayoutRegistry& layouts);

// For clients: requests the equipment, once for each character and dead body of other players.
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

// Sends an equipment that has changed to the other players. Also removes the items that represent bodies together with
// those bodies.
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
