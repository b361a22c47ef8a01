#include "battle/rules/items/DroppedItemBody.h"

#include <algorithm>

#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/items/ItemEntityComponents.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/PhysicsBodyFactory.h"
#include "engine/entity/World.h"
#include "engine/physics/Bodies.h"
#include "items/components/BodyComponents.h"
#include "items/components/UsageComponents.h"

namespace battle::DroppedItemBody {

using engine::Entity;

namespace {

constexpr engine::Aabb kBounds{{-0.1f, -0.1f, -0.1f}, {0.1f, 0.1f, 0.1f}};
constexpr engine::Aabb kDeadBody{{-0.9f, 0, -0.9f}, {0.9f, 0.5f, 0.9f}};  // whichever way it has fallen
constexpr engine::CollisionFilter kFallingItems{.belongsTo = 1 << 11, .collidesWith = 1 << 11 | 1};
constexpr engine::PhysicsMaterial kMaterial{.friction = 0.3f, .restitution = 0.5f};

void SetDroppedItemInteractionCollider(engine::World& world, Entity entity, const items::Item& item) {
  const auto* box = world.Get<OverrideInteractionCollider>(entity);
  const bool isBody = item.HasComponent<items::EquipmentComponent>();
  const engine::Aabb bounds = box && box->Override
                                  ? engine::Aabb{box->Center - box->Size * 0.5f, box->Center + box->Size * 0.5f}
                              : isBody ? kDeadBody
                                       : kBounds;
  InteractiveObjectCollidersUtils::AddInteractiveColliderWithCustomBounds(world, entity, bounds);
  if (HasOption(world.Get<DroppedItem>(entity)->SpawnOptions, items::ItemSpawnOptions::NonPickable)) return;
  if (item.HasComponent<items::IsPickableComponent>()) world.Add(entity, Pickable());
  if (isBody || item.IsInspectable()) world.Add(entity, Inspectable());
}

void SetDroppedItemDynamic(engine::World& world, Entity entity, const DroppedItemDynamicBody& body) {
  constexpr float kLightest = 0.01f;  // kg: what weighs nothing can't be pushed
  const auto collider =
      engine::Collider::Box({.center = kBounds.Center(), .size = kBounds.Size()}, kFallingItems, kMaterial);
  PhysicsBodyFactory::CreateDynamicBody(entity, world, std::max(body.Mass, kLightest), body.GravityFactor, collider);
  world.Add(entity, engine::Velocity{body.LinearVelocity, body.AngularVelocity});
  world.Remove<Pickable>(entity);
  world.Remove<Inspectable>(entity);
}

}  // namespace

void UpdateItemPhysics(engine::World& world, Entity entity) {
  const items::ItemPtr item = world.Get<ItemLink>(entity)->Item;
  SetDroppedItemInteractionCollider(world, entity, *item);
  if (const auto* body = world.Get<DroppedItemDynamicBody>(entity)) SetDroppedItemDynamic(world, entity, *body);
}

void Settle(engine::World& world, Entity entity) {
  if (auto* object = world.Get<InteractiveObject>(entity)) object->InteractableOnClient = true;
  world.Remove<DroppedItemDynamicBody>(entity);
  PhysicsBodyFactory::RemovePhysicsWithoutColliderDispose(entity, world);
  const items::ItemPtr item = world.Get<ItemLink>(entity)->Item;
  SetDroppedItemInteractionCollider(world, entity, *item);
}

}  // namespace battle::DroppedItemBody
