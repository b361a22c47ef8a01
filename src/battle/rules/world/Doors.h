#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace engine {
class LayoutRegistry;
class World;
}  // namespace engine
namespace items {
class IAccountItemsProvider;
class Item;
}  // namespace items

// Only the server turns doors. Each door of the map belongs to a network door, which is replicated: the door follows
// the network door's rotation, on the server and on all clients.
namespace battle {

// The direction in which the door opens, seen along its z axis.
enum class DoorRotationAlongBlueAxis : uint8_t { Clockwise = 0, Counterclockwise = 1 };
void Describe(engine::TypeBuilder<DoorRotationAlongBlueAxis>& t);

// --- On a door of the map

struct Door {
  core::UniqueId KeyTemplateId;  // empty: only the master key opens the door
  // States of the door's InteractiveObject.
  int32_t CloseStateId = 0;
  int32_t OpenStateId = 0;
  int32_t LockedStateId = 0;
  DoorRotationAlongBlueAxis RotationAlongBlueAxis{};
};
struct DoorLockedServerInitializationTag {};  // the door begins locked
struct NetworkDoorLink {
  engine::Entity NetworkDoor;
};
struct ServerDoorState {
  engine::Pose ClosedTransform;
  int32_t LastOpeningDirectionMultiplier = 0;  // 1 or -1; 0 until the door is first opened
};

// --- On a network door

struct NetworkDoor {
  int32_t Id = 0;  // the id of the door's ActiveObjectOnScene
  bool Locked = false;
};
struct DoorRotatingProcess {
  engine::Vec3 InitialRight;
  engine::Quat TargetRotation;
  int32_t RotationDirectionMultiplier = 0;
};

void RegisterDoorLayouts(engine::LayoutRegistry& layouts);
void AddNetworkDoorTemplate(engine::World& world);
// Singleton: the entity from which network doors are copied.
struct NetworkDoorTemplate {
  engine::Entity Entity;
};

namespace DoorsSystemUtils {

// Finds the key, or the master key, among the items that the player wears or has found in the raid. Null without one.
items::Item* FindKey(const items::IAccountItemsProvider& itemsProvider, const core::UniqueId& keyTemplateId);

}  // namespace DoorsSystemUtils

// Makes its object a door, which turns about its own up axis. Belongs beside an ActiveObjectOnSceneAuthoring.
class DoorAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DoorAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _isLocked = false;
  core::UniqueId _keyTemplateId;
  DoorRotationAlongBlueAxis _rotationAlongBlueAxis{};
  int32_t _closeStateId = 1;
  int32_t _openStateId = 2;
  int32_t _lockedStateId = 3;
};

}  // namespace battle
