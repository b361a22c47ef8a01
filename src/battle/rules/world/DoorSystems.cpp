/*
 * Runs doors from linking to turning. The server creates a network door for each unlinked door of
 * the map, and clients pair their own doors with the copies by id. When a player uses a linked
 * door, the server changes its state and puts a DoorRotatingProcess on the network door; the
 * rotating system then turns that entity a little each update until the process is finished and
 * removed. The door of the map follows as a child of the network door, so nothing here turns it
 * directly.
 */
#include "battle/rules/world/DoorSystems.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "battle/rules/world/SceneObjectReplication.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/repair/DecreaseDurabilityItemOperation.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

namespace {

constexpr float kDoorOpeningAngle = 90;
// Compared with the dot product of the door's right vectors before and during the turn, which is
// the cosine of the angle turned: 1 at the start, 0.01 at about 89.4 degrees. This suits only a
// quarter turn. With an opening angle of 120, the door would jump from about 90 to its target.
constexpr float kRotationFinishThreshold = 0.01f;

// Filled by RegisterConfigVars, which has to run before DoorRotatingSystem::OnCreate reads the
// value.
core::ConfigVar* _rotationVelocityDegrees;

// Gives the scene's door the pose of the network door, and makes it turn with that one.
void LinkSceneDoorToNetworkDoor(engine::World& world, Entity door, Entity networkDoor) {
  const engine::Pose pose = PoseOf(world, networkDoor);
  world.Add(door, engine::Parent{networkDoor});
  // Position and rotation are now relative to the parent, so their defaults put the door exactly
  // on the network door. The world matrix is set as well, so that it agrees with the new parent at
  // once.
  world.Add(door, engine::Position());
  world.Add(door, engine::Rotation());
  world.Add(door, engine::WorldMatrix{engine::ToMatrix(pose.position, pose.rotation, Vec3::One())});
  world.Add(door, NetworkDoorLink{networkDoor});
}

}  // namespace

// --- Linking of doors to network doors

void DoorLinkingServerSystem::Describe(engine::TypeBuilder<DoorLinkingServerSystem>& t) {
  t.Base<engine::System>();
}
void DoorLinkingServerSystem::Place(engine::SystemPlace& p) {
  // OnUpdate reads the template singleton without a null check and relies on this requirement.
  p.In("InitializationGroup").On(engine::WorldKind::Server).Requires<NetworkDoorTemplate>();
}
void DoorLinkingServerSystem::OnCreate() {
  // Linking adds NetworkDoorLink, which takes the door out of this query, so it gets only one
  // network door.
  _doors = NewQuery().All<Door, ActiveObjectOnScene, InteractiveObject>().None<NetworkDoorLink>();
}

void DoorLinkingServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_doors, [&](Entity entity) {
    const Door& door = *world.Get<Door>(entity);
    int32_t& state = world.Get<InteractiveObject>(entity)->CurrentStateId;
    if (world.Has<DoorLockedServerInitializationTag>(entity)) {
      state = door.LockedStateId;
      world.Remove<SceneObjectStateSent>(entity);
      world.Remove<InteractiveObjectSetStateRequest>(entity);  // would unlock the door
    }
    // Locked comes from the state, not from the tag, so a door that is already in its locked state
    // counts as locked too.
    const NetworkDoor networkDoor{world.Get<ActiveObjectOnScene>(entity)->Id, state == door.LockedStateId};
    // Has to be read before linking, which resets the door's own position and rotation. The same
    // pose is stored in ServerDoorState as the one to which closing returns.
    const engine::Pose pose = PoseOf(world, entity);
    const Entity network = world.Instantiate(world.Single<NetworkDoorTemplate>()->Entity);
    *world.Get<NetworkDoor>(network) = networkDoor;
    world.Get<engine::Position>(network)->value = pose.position;
    world.Get<engine::Rotation>(network)->value = pose.rotation;
    LinkSceneDoorToNetworkDoor(world, entity, network);
    world.Add(entity, ServerDoorState{pose});
    world.Remove<DoorLockedServerInitializationTag>(entity);
  });
}

void DoorLinkingClientSystem::Describe(engine::TypeBuilder<DoorLinkingClientSystem>& t) {
  t.Base<engine::System>();
}
void DoorLinkingClientSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client);
}
void DoorLinkingClientSystem::OnCreate() {
  _doors = NewQuery().All<Door, ActiveObjectOnScene>().None<NetworkDoorLink>();
  _linkedDoors = NewQuery().All<Door, NetworkDoorLink>();
  _networkDoors = NewQuery().All<NetworkDoor>();
}

void DoorLinkingClientSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // The return ends the search for this door only. A door whose network door hasn't arrived stays
  // in the query and is tried again in the next update.
  Each(_doors, [&](Entity door) {
    for (const Entity networkDoor : _networkDoors.ToList())
      if (world.Get<NetworkDoor>(networkDoor)->Id == world.Get<ActiveObjectOnScene>(door)->Id)
        return LinkSceneDoorToNetworkDoor(world, door, networkDoor);
  });
  // Without the link, the door matches _doors again and can be paired with a new network door that
  // has the same id.
  Each(_linkedDoors, [&](Entity door) {
    if (!world.Exists(world.Get<NetworkDoorLink>(door)->NetworkDoor)) world.Remove<NetworkDoorLink>(door);
  });
}

// --- Opening and closing

void DoorInteractionSystem::Describe(engine::TypeBuilder<DoorInteractionSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DoorInteractionSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").Before("DoorRotatingSystem").On(engine::WorldKind::Server).NeedsServices();
}
void DoorInteractionSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void DoorInteractionSystem::OnCreate() {
  _usedDoors = NewQuery().All<Door, NetworkDoorLink, Interaction, InteractiveObject, ServerDoorState>();
}
void DoorInteractionSystem::OnUpdate() {
  Each(_usedDoors, [this](Entity door) { Use(door); });
}

// True only if a key is found and the operation that takes 1 from its durability succeeds. Without
// a key, no operation is executed.
bool DoorInteractionSystem::TryUnlockDoor(const Door& door, const Interaction& interaction) const {
  const items::Item* key =
      DoorsSystemUtils::FindKey(_battleSession->GetPlayerItemsProvider(interaction.PlayerId), door.KeyTemplateId);
  return key && _battleSession->ItemsOperationProcessor().Execute(
                    std::make_shared<items::DecreaseDurabilityItemOperation>(key->Id(), 1.0f), {},
                    _battleSession->GetPlayerConnectionId(interaction.PlayerId));
}

void DoorInteractionSystem::Use(Entity doorEntity) {
  engine::World& world = GetWorld();
  const Entity network = world.Get<NetworkDoorLink>(doorEntity)->NetworkDoor;
  // A door that is still turning ignores the player. The new turn is measured from the current
  // rotation, which has to be that of a door at rest.
  if (!world.Has<NetworkDoor>(network) || world.Has<DoorRotatingProcess>(network)) return;
  world.Remove<SceneObjectStateSent>(doorEntity);
  const Door& door = *world.Get<Door>(doorEntity);
  const Interaction interaction = *world.Get<Interaction>(doorEntity);
  auto& state = *world.Get<ServerDoorState>(doorEntity);
  int32_t& stateId = world.Get<InteractiveObject>(doorEntity)->CurrentStateId;
  // A locked door needs only one use: once unlocked, it counts as closed and goes on to open
  // below. If unlocking fails, it keeps its state and doesn't turn.
  if (stateId == door.LockedStateId) {
    const bool isUnlocked = TryUnlockDoor(door, interaction);
    world.Get<NetworkDoor>(network)->Locked = !isUnlocked;
    if (!isUnlocked) return;
    stateId = door.CloseStateId;
  }

  const engine::Quat rotation = PoseOf(world, network).rotation;
  DoorRotatingProcess process{.InitialRight = engine::RightOf(rotation)};
  if (stateId == door.CloseStateId) {
    stateId = door.OpenStateId;
    // The door opens away from the player, if the designer has set RotationAlongBlueAxis.
    const bool looksAlong = Dot(interaction.LookDirection, engine::ForwardOf(state.ClosedTransform.rotation)) >= 0;
    const bool isClockwise = door.RotationAlongBlueAxis == DoorRotationAlongBlueAxis::Clockwise;
    // With Clockwise, a player who looks along the closed door's forward axis gives 1 and a target
    // of +90 degrees; one who looks against it gives -1 and -90. Counterclockwise swaps the two. A
    // look exactly sideways counts as along.
    process.RotationDirectionMultiplier = looksAlong == isClockwise ? 1 : -1;
    state.LastOpeningDirectionMultiplier = process.RotationDirectionMultiplier;
    process.TargetRotation =
        rotation *
        engine::Quat::Euler(0, kDoorOpeningAngle * static_cast<float>(process.RotationDirectionMultiplier), 0);
  } else {
    stateId = door.CloseStateId;
    process.RotationDirectionMultiplier = -state.LastOpeningDirectionMultiplier;
    // Closing aims at the stored rotation instead of turning back by 90 degrees, so errors can't
    // add up over many uses.
    process.TargetRotation = state.ClosedTransform.rotation;
  }
  // The state has changed already, but the process appears on the network door only when the
  // command buffer is played back.
  Commands().Add(network, process);
}

void DoorRotatingSystem::Describe(engine::TypeBuilder<DoorRotatingSystem>& t) {
  t.Base<engine::System>();
}
void DoorRotatingSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Server);
}
void DoorRotatingSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_rotationVelocityDegrees,
                         {"game.door_rotation_velocity", "100.0", "Door opening angular velocity in degrees"});
}

void DoorRotatingSystem::OnCreate() {
  _turningDoors = NewQuery().All<DoorRotatingProcess, NetworkDoor, engine::Rotation>();
  // Read once, so a later change of the variable doesn't affect a system that already exists.
  _rotationVelocity = _rotationVelocityDegrees->FloatValue();
}

void DoorRotatingSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_turningDoors, [&](Entity door) {
    const DoorRotatingProcess& process = *world.Get<DoorRotatingProcess>(door);
    engine::Quat& rotation = world.Get<engine::Rotation>(door)->value;
    const float angle =
        world.Time().delta * _rotationVelocity * static_cast<float>(process.RotationDirectionMultiplier);
    // At 100 degrees a second and a delta of 0.05 s, each step is 5 degrees: the door has turned
    // 85 after 17 steps and is finished at 90 after 18. Multiplying on the right turns it about
    // its own up axis.
    rotation = rotation * engine::Quat::Euler(0, angle, 0);
    // A door that was open from the start has no opening direction: it closes at once.
    const bool isFinished = process.RotationDirectionMultiplier == 0 ||
                            Dot(engine::RightOf(rotation), process.InitialRight) <= kRotationFinishThreshold;
    if (!isFinished) return;
    // The last step may stop short of the target or go past it, so the exact rotation is set.
    rotation = process.TargetRotation;
    Commands().Remove<DoorRotatingProcess>(door);
  });
}

}  // namespace battle
