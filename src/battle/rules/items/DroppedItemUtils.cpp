/*
 * Works out where and how an item enters the world, and writes that into a DroppedItemSpawnRequest
 * through a command buffer. RequestDroppedItemSpawn starts from a spawn point or an owner,
 * ShootOffFrom from a place on a character. When the request is carried out, GetPosition settles
 * the final place and CreateDroppedItem writes the components. No state is kept here between
 * calls, but the world changes at once in places: the entity that showed the item is destroyed,
 * the character's hands are cleared, and servers run the operation for a shot off item.
 */
#include "battle/rules/items/DroppedItemUtils.h"

#include <cmath>
#include <numbers>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "core/random/RandomUtils.h"
#include "core/values/MathUtils.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/PhysicsStep.h"
#include "items/components/RepairComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ShootOffItemOperation.h"

namespace battle::DroppedItemUtils {

using core::UniqueId;
using engine::Entity;
using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("DroppedItemUtils");

// Hits the map as well as usable things. The searches below then look at the category of the body
// that was hit: a usable one means that the place is taken.
constexpr engine::CollisionFilter kGround{.belongsTo = CollisionCategory::kUsable | CollisionCategory::kQueries,
                                          .collidesWith = CollisionCategory::kMap | CollisionCategory::kUsable};
constexpr int kMaxChecks = 11;

// The velocities of the pose matter just for dynamic items. For others no body is added, and the
// missing body later tells GetPosition and FillIn that the item doesn't fall.
void RequestItemSpawn(engine::CommandBuffer& commandBuffer, const items::SpawnItemEventArgs& eventArgs,
                      const ItemSpawnConfiguration& pose, bool findSpawnPosition) {
  const Entity request = commandBuffer.Create();
  commandBuffer.Add(request, DroppedItemSpawnRequest{eventArgs.ItemId, pose.Position, pose.Rotation, findSpawnPosition,
                                                     eventArgs.PersonalForPlayerId, eventArgs.SpawnOptions});
  if (eventArgs.IsDynamic)
    commandBuffer.Add(request, DroppedItemDynamicBody{.Mass = eventArgs.Mass,
                                                      .LinearVelocity = pose.LinearVelocity,
                                                      .AngularVelocity = pose.AngularVelocity});
}

// Returns the character item of the player whose equipment holds the source, else the source itself.
UniqueId GetItemOwnerId(const BattleSession& battleSession, const UniqueId& sourceId) {
  // An item in a player's equipment is dropped by the character, so the character's place counts.
  // If no equipment holds the source, or no player has that equipment, the source stands for
  // itself.
  const items::Equipment* equipment = battleSession.FindEquipmentContainingItem(sourceId);
  const std::optional<int32_t> playerId = equipment ? battleSession.FindPlayerIdByEquipment(*equipment) : std::nullopt;
  return playerId ? battleSession.GetCharacterItemId(*playerId) : sourceId;
}

// Returns where an item comes to lie that leaves its owner at `position`: at the feet of a standing character, else on
// the ground below.
Vec3 GetPositionOnGround(const engine::World& world, Entity owner, Vec3 position) {
  const auto* locomotion = world.Get<LocomotionState>(owner);
  // Keeps x and z and takes the height from the character: an item at (2, 1.3, 5) whose owner's
  // feet are at 0.2 goes to (2, 0.2, 5).
  if (locomotion && locomotion->IsOnGround()) return {position.x, PoseOf(world, owner).position.y, position.z};
  // For owners in the air or without a LocomotionState. The ray starts half a metre higher, so
  // that a position slightly under the surface still finds it. If there is nothing within 100
  // metres below, the position stays.
  engine::CollisionHit hit;
  const bool hasGround =
      world.Physics().Collisions().CastRay(position + Vec3{0, 0.5f, 0}, position - Vec3{0, 100, 0}, kMapRay, hit);
  return hasGround ? hit.position : position;
}

// Returns a place beside `position` where no other thing lies, on the same floor and in the same room, or else the
// position itself. Both sides find the same place.
Vec3 FindPlaceBesideOthers(Vec3 position, const engine::CollisionWorld& collisions) {
  // The first thing under the ray must be the map, at about the same height. With position.y at 0,
  // a floor at 0.05 passes. A step at 0.15 is too high, a floor at -0.2 is out of the ray's reach,
  // and an item on the floor is hit as a usable thing.
  const auto isFree = [&](Vec3 place) {
    engine::CollisionHit hit;
    constexpr float kStep = 0.1f;  // metres between two places on one floor
    return collisions.CastRay(place + Vec3{0, 1, 0}, place - Vec3{0, kStep, 0}, kGround, hit) &&
           !(collisions.Body(hit.body).filter.belongsTo & CollisionCategory::kUsable) &&
           hit.position.y < position.y + kStep;
  };
  if (isFree(position)) return position;
  // Tries eight directions, 45 degrees apart and starting at +z, first at 0.4 and then at 0.8
  // metres. With i = 2 the angle is 90 degrees, which is +x. The fixed order without random
  // numbers is what lets both sides agree, so keep it the same for both.
  for (const float distance : {0.4f, 0.8f}) {
    for (int i = 0; i < 8; ++i) {
      const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 4;
      const Vec3 place = position + Vec3{std::sin(angle), 0, std::cos(angle)} * distance;
      // The ray to the new place runs 0.3 metres above the floor, so that small bumps don't block
      // it while walls do. Without it, an item could land in the next room.
      const Vec3 above{0, 0.3f, 0};
      engine::CollisionHit wall;
      if (!collisions.CastRay(position + above, place + above, kMapRay, wall) && isFree(place)) return place;
    }
  }
  return position;
}

// Returns a point on the ground near `position` where no usable object lies. After some tries any point will do.
Vec3 FindSpawnPosition(Vec3 position, const engine::CollisionWorld& collisions) {
  const auto jitter = [] { return static_cast<float>(core::RandomUtils::NextDouble()) - 0.5f; };
  // The first check is for the given position, and the steps add up, so the search wanders away
  // from it. After the eleventh failure the position moves once more and is returned unchecked, at
  // its original height. The steps are random, so two calls may give different places.
  for (int i = 0; i < kMaxChecks; ++i) {
    engine::CollisionHit hit;
    if (collisions.CastRay(position + Vec3{0, 1, 0}, position - Vec3{0, 100, 0}, kGround, hit) &&
        !(collisions.Body(hit.body).filter.belongsTo & CollisionCategory::kUsable))
      return hit.position;
    position.x += jitter();
    position.z += jitter();
  }
  return position;
}

}  // namespace

// Keeps the last two in their order: five items A to E become D and E. The size check is needed
// because end() - 2 would lie before the beginning of a shorter list.
void KeepSwapChoices(std::vector<const items::Item*>& worn) {
  if (worn.size() > 2) worn.erase(worn.begin(), worn.end() - 2);
}

void RequestDroppedItemSpawn(engine::CommandBuffer& commandBuffer, const BattleSession& battleSession,
                             const items::SpawnItemEventArgs& eventArgs) {
  engine::World& world = battleSession.EntityManager();
  const ISceneObjectManager& sceneObjectManager = battleSession.SceneObjectManager();
  ItemSpawnConfiguration pose;
  // A spawn point's pose is used as it is, without a search for ground or free space. If the point
  // has no full pose, no request is made at all.
  if (const Entity spawnPoint = sceneObjectManager.FindItemSpawnPoint(eventArgs.SpawnSourceId)) {
    if (!TryGetSpawnPositionAndRotationFromEntity(world, spawnPoint, pose))
      return kLog.Error("An item spawn point has no place in the world (SpawnPointId={SpawnPointId})",
                        eventArgs.SpawnSourceId);
    return RequestItemSpawn(commandBuffer, eventArgs, pose, false);
  }

  // Removes the entity that has shown the item so far, such as the weapon in the character's hands.
  if (const Entity shown = sceneObjectManager.FindItemEntity(eventArgs.ItemId)) world.Destroy(shown);
  const Entity owner = sceneObjectManager.FindItemEntity(GetItemOwnerId(battleSession, eventArgs.SpawnSourceId));
  const bool hasPose = TryGetSpawnPositionAndRotationFromEntity(world, owner, pose);
  // A missing pose isn't fatal: the request still goes out with whatever the pose holds.
  if (!hasPose)
    kLog.Error(
        "Can't to determine position or rotation of entity {Entity}. Dropped item will be spawned at {Position} and "
        "rotated at {Rotation}",
        owner.index, pose.Position, pose.Rotation);
  if (!eventArgs.IsDynamic)
    pose.Position =
        FindPlaceBesideOthers(GetPositionOnGround(world, owner, pose.Position), world.Physics().Collisions());
  // Both the weapon in hand and the one being switched to may name the dropped item. The ids are
  // cleared so that the character doesn't refer to an item that has left it.
  if (auto* character = world.Get<CharacterState>(owner))
    for (UniqueId* inHands : {&character->ActiveEquipmentId, &character->NextActiveEquipmentId})
      if (*inHands == eventArgs.ItemId) *inHands = {};
  // The random search is left for items that neither have a known pose nor fall. Others have been
  // placed above or get their place from physics.
  RequestItemSpawn(commandBuffer, eventArgs, pose, !hasPose && !eventArgs.IsDynamic);
}

// Fills in just the item and the options; position, rotation and player keep the defaults of the
// request. The caller can use the returned entity to add more parts, such as a
// DroppedItemDynamicBody or a DroppedItemReuseVisual, which RequestParts picks up.
Entity RequestDroppedItemSpawn(engine::CommandBuffer& commandBuffer, const UniqueId& itemId,
                               items::ItemSpawnOptions spawnOptions) {
  const Entity request = commandBuffer.Create();
  commandBuffer.Add(request, DroppedItemSpawnRequest{.ItemId = itemId, .SpawnOptions = spawnOptions});
  return request;
}

// The rotation comes from the character in either case; the attachment point gives just the
// position. Without a figure, clothes or a point for the slot, the height is estimated: with the
// feet at 10, a helmet starts at 11.7 and anything else at 11.3. An item that isn't worn counts as
// slot type None.
engine::Pose GetPlaceOnCharacter(const BattleSession& battleSession, int32_t playerId, const items::Item& item) {
  const engine::World& world = battleSession.EntityManager();
  const Entity character = battleSession.GetPlayerEntity(playerId);
  const items::Equipment* equipment = battleSession.GetPlayerEquipment(playerId);
  const int32_t slotIndex = equipment ? equipment->GetSlotIndexForItem(item.Id()) : -1;
  const auto slotType = slotIndex == -1 ? items::EquipmentSlotType::None : equipment->GetSlotType(slotIndex);
  engine::Pose place = PoseOf(world, character);
  const engine::SceneObject* figure = FindCompanion(world, character);
  const auto* clothes = figure ? figure->Find<EquipmentVisualController>() : nullptr;
  if (const auto* point = clothes ? clothes->GetAttachTransformForSlotType(slotType) : nullptr) {
    place.position = point->Position();
  } else {
    constexpr float kHead = 1.7f, kChest = 1.3f;  // metres above the feet
    place.position.y += slotType == items::EquipmentSlotType::Helmet ? kHead : kChest;
  }
  return place;
}

Entity ShootOff(engine::CommandBuffer& commandBuffer, const BattleSession& battleSession, int32_t playerId,
                const items::Item& item, Vec3 push) {
  return ShootOffFrom(GetPlaceOnCharacter(battleSession, playerId, item), commandBuffer, battleSession, playerId, item,
                      push, items::ItemSpawnOptions::None);
}

// Reads the slot, the access and the weight before servers run the operation at the end, which
// takes the item out of the equipment.
Entity ShootOffFrom(const engine::Pose& place, engine::CommandBuffer& commandBuffer, const BattleSession& battleSession,
                    int32_t playerId, const items::Item& item, Vec3 push, items::ItemSpawnOptions options) {
  const bool isServer = battleSession.EntityManager().IsServer();
  const items::Equipment* equipment = battleSession.GetPlayerEquipment(playerId);
  const int32_t slotIndex = equipment ? equipment->GetSlotIndexForItem(item.Id()) : -1;
  // On servers a missing item gives an empty entity, with no request and no operation, so callers
  // have to check the result before they add to it.
  if (slotIndex == -1 && isServer) return {};  // clients may have lost the item already
  // A cut off body part can be taken, though its slot is closed to other players.
  if (slotIndex != -1 && !equipment->IsBodyPartSlot(slotIndex) &&
      !equipment->IsSlotPickable(slotIndex, items::ItemSlotAccess::ForOthers))
    options = options | items::ItemSpawnOptions::NonPickable;
  const auto* component = item.GetComponent<items::ShootOffComponent>();
  const items::ImpulseSettingsData impulse =
      component ? component->SpawnImpulse() : items::ImpulseSettingsData{.GravityFactor = 1};
  // A global impulse is already in world axes; others are relative to the place and turn with it.
  // The push is added after the turn, so it has to be in world axes.
  const auto turned = [&](const core::Vector3Data& v) {
    return impulse.IsGlobal ? core::ToVector3(v) : engine::Rotate(place.rotation, core::ToVector3(v));
  };
  const Entity request = commandBuffer.Create();
  commandBuffer.Add(request, DroppedItemSpawnRequest{.ItemId = item.Id(),
                                                     .Position = place.position,
                                                     .Rotation = place.rotation,
                                                     .PersonalForPlayerId = -1,
                                                     .SpawnOptions = options});
  commandBuffer.Add(request, DroppedItemDynamicBody{.Mass = items::ItemUtils::CalculateWeight(item),
                                                    .GravityFactor = impulse.GravityFactor,
                                                    .LinearVelocity = turned(impulse.LinearVelocity) + push,
                                                    .AngularVelocity = turned(impulse.AngularVelocity)});
  // The player's client removes the item from the equipment, too.
  if (isServer)
    battleSession.ItemsOperationProcessor().Execute(std::make_shared<items::ShootOffItemOperation>(item.Id()), {},
                                                    battleSession.GetPlayerConnectionId(playerId));
  return request;
}

// Lifts an item that has sunk into the ground and leaves the position alone otherwise. With
// position.y at 0, ground at 0.2 and bounds 0.4 high, the result is 0.2 + 0.2 = 0.4.
Vec3 GetPositionAboveTheGround(const engine::CollisionWorld& collisions, Vec3 position, const engine::Aabb& bounds) {
  engine::CollisionHit hit;
  Vec3 above = position + Vec3{0, 1, 0};
  constexpr float kDeepest = 0.3f;  // metres in the ground: what is farther above is a low ceiling, not the ground
  // Under a low ceiling the downward ray would start above it and take it for the ground. With a
  // ceiling 0.6 above the position, the ray starts at 0.3 instead.
  if (collisions.CastRay(position, above, kMapRay, hit) && hit.position.y > position.y + kDeepest)
    above = (position + hit.position) / 2;
  const bool isInGround =
      collisions.CastRay(above, position - Vec3{0, 100, 0}, kMapRay, hit) && hit.position.y > position.y;
  return isInGround ? hit.position + Vec3{0, bounds.Size().y / 2, 0} : position;
}

// Prefers the spawn source on the entity's visual, which can also give velocities. Otherwise the
// transform is used, where a WorldMatrix counts as both position and rotation.
bool TryGetSpawnPositionAndRotationFromEntity(const engine::World& world, Entity entity, ItemSpawnConfiguration& pose) {
  if (const engine::SceneObject* visual = FindCompanion(world, entity)) {
    if (auto* source = visual->FindBelow<ItemSpawnSourceController>()) {
      pose = source->GetItemSpawnConfiguration();
      return true;
    }
  }
  const bool hasMatrix = world.Has<engine::WorldMatrix>(entity);
  const bool hasPosition = hasMatrix || world.Has<engine::Position>(entity);
  const bool hasRotation = hasMatrix || world.Has<engine::Rotation>(entity);
  if (!hasPosition) kLog.Error("An entity has neither WorldMatrix nor Position (Entity={Entity})", entity.index);
  if (!hasRotation) kLog.Error("An entity has neither WorldMatrix nor Rotation (Entity={Entity})", entity.index);
  // With neither part the caller's pose stays untouched. With one of the two, the pose is filled
  // in but the result is still false, so a caller may use it as a rough place.
  if (!hasPosition && !hasRotation) return false;
  const engine::Pose place = PoseOf(world, entity);
  pose.Position = place.position;
  pose.Rotation = place.rotation;
  return hasPosition && hasRotation;
}

// An item inside another item or in someone's equipment isn't loose. The server's request handler
// relies on this to turn down a drop of an item that somebody has taken meanwhile.
bool IsLoose(const BattleSession& battleSession, const items::Item& item) {
  if (item.HasParent()) return false;
  const items::Equipment* owner = battleSession.FindEquipmentContainingItem(item.Id());
  return !owner || owner->Id() == item.Id();  // the equipment's own item can lie in the world
}

// A falling item keeps its exact start, since physics moves it from there. For the others the
// search comes before the trimming, so the place that was found is trimmed as well.
Vec3 GetPosition(const DroppedItemSpawnRequest& request, bool isFalling, const engine::CollisionWorld& collisions) {
  if (isFalling) return request.Position;
  const Vec3 position = request.FindSpawnPosition ? FindSpawnPosition(request.Position, collisions) : request.Position;
  return core::Quantization::Trim(position, 1000);
}

// The InteractiveObject is set anew here, because the template's own value allows interaction from
// the start, which must not hold for a falling item. Personal items also get a list with one
// player: for player 7 it holds just 7. Other items get no such list.
void CreateDroppedItem(engine::World& world, Entity entity, const DroppedItem& item, Vec3 position,
                       const engine::Quat& rotation, bool isInteractionEnabled) {
  world.Add(entity, item);
  world.Add(entity, engine::Position{position});
  world.Add(entity, engine::Rotation{rotation});
  world.Add(entity, InteractiveObject{.EasyInteraction = true, .InteractableOnClient = isInteractionEnabled});
  if (HasAny(item.SpawnOptions, items::ItemSpawnOptions::Personal))
    world.Add(entity, engine::DynamicList<AvailableFor>{{item.PersonalForPlayerId}});
}

}  // namespace battle::DroppedItemUtils
