#include "battle/rules/items/DroppedItemUtils.h"

#include "battle/rules/character/CharacterState.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "core/random/RandomUtils.h"
#include "core/values/MathUtils.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/physics/CollisionWorld.h"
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

constexpr engine::CollisionFilter kGround{.belongsTo = 0xA0, .collidesWith = 0x21};
constexpr int kMaxChecks = 11;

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

// The character of whose equipment it is or was a part, else the source itself.
UniqueId GetItemOwnerId(const BattleSession& battleSession, const UniqueId& sourceId) {
  const items::Equipment* equipment = battleSession.FindEquipmentContainingItem(sourceId);
  const std::optional<int32_t> playerId = equipment ? battleSession.FindPlayerIdByEquipment(*equipment) : std::nullopt;
  return playerId ? battleSession.GetCharacterItemId(*playerId) : sourceId;
}

// Where the figure wears the items of that slot. Characters without a figure stand upright.
Vec3 FindWornPlace(const engine::World& world, Entity character, Vec3 feet, items::EquipmentSlotType slot) {
  const engine::SceneObject* figure = FindCompanion(world, character);
  const auto* clothes = figure ? figure->Find<EquipmentVisualController>() : nullptr;
  if (const engine::Transform* point = clothes ? clothes->GetAttachTransformForSlotType(slot) : nullptr)
    return point->Position();
  constexpr float kHead = 1.7f, kChest = 1.3f;  // metres
  return feet + Vec3{0, slot == items::EquipmentSlotType::Helmet ? kHead : kChest, 0};
}

// Ground near that position on which nothing lies that players can use. A little off when all is full.
Vec3 FindSpawnPosition(Vec3 position, const engine::CollisionWorld& collisions) {
  const auto jitter = [] { return static_cast<float>(core::RandomUtils::NextDouble()) - 0.5f; };
  for (int i = 0; i < kMaxChecks; ++i) {
    engine::CollisionHit hit;
    if (collisions.CastRay(position + Vec3{0, 1, 0}, position - Vec3{0, 100, 0}, kGround, hit) &&
        !(collisions.Body(hit.body).filter.belongsTo & InteractiveObjectCollidersUtils::kInteractionCategory))
      return hit.position;
    position.x += jitter();
    position.z += jitter();
  }
  return position;
}

}  // namespace

void RequestDroppedItemSpawn(engine::CommandBuffer& commandBuffer, const BattleSession& battleSession,
                             const items::SpawnItemEventArgs& eventArgs) {
  engine::World& world = battleSession.EntityManager();
  const ISceneObjectManager& sceneObjectManager = battleSession.SceneObjectManager();
  ItemSpawnConfiguration pose;
  if (const Entity spawnPoint = sceneObjectManager.FindItemSpawnPoint(eventArgs.SpawnSourceId)) {
    if (!TryGetSpawnPositionAndRotationFromEntity(world, spawnPoint, pose))
      return kLog.Error("An item spawn point has no place in the world (SpawnPointId={SpawnPointId})",
                        eventArgs.SpawnSourceId);
    return RequestItemSpawn(commandBuffer, eventArgs, pose, false);
  }

  // The weapon that the character held, for instance.
  if (const Entity shown = sceneObjectManager.FindItemEntity(eventArgs.ItemId)) world.Destroy(shown);
  const Entity owner = sceneObjectManager.FindItemEntity(GetItemOwnerId(battleSession, eventArgs.SpawnSourceId));
  const bool hasPose = TryGetSpawnPositionAndRotationFromEntity(world, owner, pose);
  if (!hasPose)
    kLog.Error(
        "Can't to determine position or rotation of entity {Entity}. Dropped item will be spawned at {Position} and "
        "rotated at {Rotation}",
        owner.index, pose.Position, pose.Rotation);
  if (auto* character = world.Get<CharacterState>(owner))
    for (UniqueId* inHands : {&character->ActiveEquipmentId, &character->NextActiveEquipmentId})
      if (*inHands == eventArgs.ItemId) *inHands = {};
  RequestItemSpawn(commandBuffer, eventArgs, pose, !hasPose && !eventArgs.IsDynamic);
}

void ShootOff(engine::CommandBuffer& commandBuffer, const BattleSession& battleSession, int32_t playerId,
              const items::Item& item, Vec3 push) {
  const items::Equipment* equipment = battleSession.GetPlayerEquipment(playerId);
  const int32_t slotIndex = equipment ? equipment->GetSlotIndexForItem(item.Id()) : -1;
  if (slotIndex == -1) return;
  const Entity character = battleSession.GetPlayerEntity(playerId);
  const engine::Pose place = PoseOf(battleSession.EntityManager(), character);
  const auto* component = item.GetComponent<items::ShootOffComponent>();
  const items::ImpulseSettingsData impulse =
      component ? component->SpawnImpulse() : items::ImpulseSettingsData{.GravityFactor = 1};
  const auto turned = [&](const core::Vector3Data& v) {
    return impulse.IsGlobal ? core::ToVector3(v) : engine::Rotate(place.rotation, core::ToVector3(v));
  };
  const bool isForOthers = equipment->IsSlotPickable(slotIndex, items::ItemSlotAccess::ForOthers);
  const Entity request = commandBuffer.Create();
  commandBuffer.Add(
      request, DroppedItemSpawnRequest{
                   .ItemId = item.Id(),
                   .Position = FindWornPlace(battleSession.EntityManager(), character, place.position,
                                             equipment->GetSlotType(slotIndex)),
                   .Rotation = place.rotation,
                   .PersonalForPlayerId = -1,
                   .SpawnOptions = isForOthers ? items::ItemSpawnOptions::None : items::ItemSpawnOptions::NonPickable});
  commandBuffer.Add(request, DroppedItemDynamicBody{.Mass = items::ItemUtils::CalculateWeight(item),
                                                    .GravityFactor = impulse.GravityFactor,
                                                    .LinearVelocity = turned(impulse.LinearVelocity) + push,
                                                    .AngularVelocity = turned(impulse.AngularVelocity)});
  // The player's client takes it off, too.
  battleSession.ItemsOperationProcessor().Execute(std::make_shared<items::ShootOffItemOperation>(item.Id()), {},
                                                  battleSession.GetPlayerConnectionId(playerId));
}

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
  if (!hasPosition && !hasRotation) return false;
  const engine::Pose place = PoseOf(world, entity);
  pose.Position = place.position;
  pose.Rotation = place.rotation;
  return hasPosition && hasRotation;
}

bool IsLoose(const BattleSession& battleSession, const items::Item& item) {
  if (item.HasParent()) return false;
  const items::Equipment* owner = battleSession.FindEquipmentContainingItem(item.Id());
  return !owner || owner->Id() == item.Id();  // a body shows its loadout, but is no part of it
}

Vec3 GetPosition(const DroppedItemSpawnRequest& request, bool isFalling, const engine::CollisionWorld& collisions) {
  if (isFalling) return request.Position;
  const Vec3 position = request.FindSpawnPosition ? FindSpawnPosition(request.Position, collisions) : request.Position;
  return core::Quantization::Trim(position, 1000);
}

void CreateDroppedItem(engine::World& world, Entity entity, const DroppedItem& item, Vec3 position,
                       const engine::Quat& rotation, bool isInteractionEnabled) {
  world.Add(entity, item);
  world.Add(entity, engine::Position{position});
  world.Add(entity, engine::Rotation{rotation});
  world.Add(entity, InteractiveObject{.EasyInteraction = true, .InteractableOnClient = isInteractionEnabled});
  if (HasOption(item.SpawnOptions, items::ItemSpawnOptions::Personal))
    world.Add(entity, engine::DynamicList<AvailableFor>{{item.PersonalForPlayerId}});
}

}  // namespace battle::DroppedItemUtils
