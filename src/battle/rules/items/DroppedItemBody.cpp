/*
 * Gives the entities of dropped items their interaction colliders and, while they fall, a dynamic
 * body. UpdateItemPhysics wakes the item, then tries to leave it on the character that wears it;
 * failing that, it chooses a collider by the kind of item and starts the fall if a
 * DroppedItemDynamicBody is there. A falling item loses Pickable and Inspectable, and Settle gives
 * them back through the same AllowUse that granted them at first.
 */
#include "battle/rules/items/DroppedItemBody.h"

#include <algorithm>

#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractionColliderLink.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectShape.h"
#include "battle/rules/world/PhysicsBodyFactory.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/AtRest.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "items/components/BodyComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/UsageComponents.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "net/world/TransformUtils.h"

namespace battle::DroppedItemBody {

using engine::Entity;
using engine::Vec3;
using items::ItemSpawnOptions;

namespace {

const engine::Logger kLog = engine::Logger::Get("DroppedItemSpawnHandlerSystem");

// Returns the item's entity and those of its colliders; colliders may be missing.
std::array<Entity, 3> GetParts(const engine::World& world, Entity entity) {
  // The array has three places in either case. Without a link the last two are null entities,
  // which is why Rest asks whether a part exists.
  const auto* colliders = world.Get<InteractionColliderLink>(entity);
  if (!colliders) return {entity};
  return {entity, colliders->Value, colliders->Environment};
}

// A cube around the origin: a size of 0.2 reaches from -0.1 to 0.1 on each axis.
constexpr engine::Aabb BoxOf(float size) {
  return {{-size / 2, -size / 2, -size / 2}, {size / 2, size / 2, size / 2}};
}
constexpr engine::Aabb kWithoutVisual = BoxOf(0.2f);
constexpr engine::Aabb kPartOfBody = BoxOf(0.05f);
constexpr engine::Aabb kDeadBody{{-0.9f, 0, -0.9f}, {0.9f, 0.5f, 0.9f}};  // whichever way the body has fallen
// Used when the shape brings no settings of its own. Falling items collide with the map and with
// each other, and with nothing else.
constexpr engine::ShapeSettings kFalling{{.friction = 0.3f, .restitution = 0.5f},
                                         {.belongsTo = CollisionCategory::kFallingItems,
                                          .collidesWith = CollisionCategory::kFallingItems | CollisionCategory::kMap}};

// Adds the components that make an item usable; NonPickable withholds both of them. Equipment can
// be inspected even if its item alone could not, because players search what it holds.
void AllowUse(engine::World& world, Entity entity, const items::Item& item) {
  if (HasAny(world.Get<DroppedItem>(entity)->SpawnOptions, ItemSpawnOptions::NonPickable)) return;
  if (item.HasComponent<items::IsPickableComponent>()) world.Add(entity, Pickable());
  if (item.HasComponent<items::EquipmentComponent>() || item.IsInspectable()) world.Add(entity, Inspectable());
}

// --- Items that lie by themselves

// True when players can touch the item anywhere in its bounds: weapons, and modules that hold other modules.
bool IsReachedByBounds(const items::Item& item) {
  // A module whose slots are empty keeps the finer colliders of its shape. IsContainer has to be
  // asked before Container() is used.
  return item.HasComponent<items::FirearmComponent>() || (item.HasComponent<items::WeaponModuleComponent>() &&
                                                          item.IsContainer() && item.Container()->ItemsCount() > 0);
}

void SetDroppedItemInteractionCollider(engine::World& world, Entity entity, const items::Item& item,
                                       const InteractiveObjectShape* shape) {
  using namespace InteractiveObjectCollidersUtils;
  const auto* box = world.Get<OverrideInteractionCollider>(entity);
  // The order of the cases matters: a box set for the place wins over everything, and a missing
  // shape is caught before the cases that read it. The box is given by centre and size, so a
  // centre of (0, 1, 0) with a size of (2, 2, 2) reaches from (-1, 0, -1) to (1, 2, 1).
  if (box && box->Override) {
    AddInteractiveColliderWithCustomBounds(world, entity,
                                           {box->Center - box->Size * 0.5f, box->Center + box->Size * 0.5f});
  } else if (item.HasComponent<items::EquipmentComponent>()) {
    // Clients reach for the parts of the figure, see DeadBodyVisualSystem.
    if (!world.HasPresentation() || !FindCompanion(world, entity))
      AddInteractiveColliderWithCustomBounds(world, entity, kDeadBody);
  } else if (!shape) {
    AddInteractiveColliderWithCustomBounds(world, entity, kWithoutVisual);
  } else if (IsReachedByBounds(item)) {
    AddInteractiveColliderWithCustomBounds(world, entity, shape->Bounds);
  } else {
    AddColliders(world, entity, *shape);
  }
  AllowUse(world, entity, item);
}

void SetDroppedItemDynamic(engine::World& world, Entity entity, const DroppedItemDynamicBody& body,
                           const InteractiveObjectShape* shape) {
  constexpr float kLightest = 0.01f;  // kg: an item without weight can't be pushed
  constexpr float kBevel = 0.01f;     // metres
  const engine::Aabb bounds = shape ? shape->Bounds : kWithoutVisual;
  const engine::ShapeSettings& settings = shape && shape->FallingBody ? *shape->FallingBody : kFalling;
  // The bevel takes 0.01 from both sides, so no edge may be shorter than 0.02. A sheet 0.001 thick
  // falls as a box 0.02 thick.
  const Vec3 size = engine::Max(bounds.Size(), Vec3::One() * (2 * kBevel));
  // Read before the new body is made. If the visual changes in mid-air this runs a second time,
  // and the item then keeps its present speed instead of starting again with the one it was
  // dropped with.
  const bool isFalling = world.Has<engine::Velocity>(entity);
  PhysicsBodyFactory::CreateDynamicBody(
      entity, world, std::max(body.Mass, kLightest), body.GravityFactor,
      engine::Collider::Box({.center = bounds.Center(), .size = size, .bevel = kBevel}, settings.filter,
                            settings.material));
  if (!isFalling) world.Add(entity, engine::Velocity{body.LinearVelocity, body.AngularVelocity});
  if (world.IsClient()) world.Add(entity, HighlightExclude());
  // SetDroppedItemInteractionCollider has just allowed the use, so this must run after it.
  world.Remove<Pickable>(entity);
  world.Remove<Inspectable>(entity);
}

// --- Items that stay on a character

void SetEquippedItemInteractions(engine::World& world, Entity entity, const items::Equipment& equipment,
                                 const items::Item& item) {
  // An item in none of the slots, index -1, or in a slot closed to others keeps its colliders but
  // can't be picked up or inspected.
  const int32_t slotIndex = equipment.GetSlotIndexForItem(item.Id());
  if (slotIndex != -1 && equipment.IsSlotPickable(slotIndex, items::ItemSlotAccess::ForOthers))
    AllowUse(world, entity, item);
}

// Returns the entity of the character that wears the equipment. Null, with a message in the log, when nobody does.
Entity FindItemEntityByEquipment(const BattleSession& session, const items::Equipment& equipment) {
  const std::optional<int32_t> playerId = session.FindPlayerIdByEquipment(equipment);
  if (playerId) return session.SceneObjectManager().FindItemEntity(session.GetCharacterItemId(*playerId));
  kLog.Error("Can't find playerId by equipment (equipmentId={EquipmentId})", equipment.Id());
  return {};
}

// Links the hit boxes of a body part to the part's item. False when the body has no hit box for the item.
bool TakeOverHitColliders(engine::World& world, Entity entity, const items::Item& item, Entity owner) {
  const auto* part = item.GetComponent<items::BodyPartComponent>();
  if (!part) return false;
  const engine::EntityQuery hitColliders = world.NewQuery().All<HitColliderOwner, BodyPartLink>();
  bool isFound = false;
  for (const Entity hitCollider : hitColliders.ToList()) {
    const Entity current = world.Get<HitColliderOwner>(hitCollider)->Value;
    // Hit boxes that already belong to the item count as well. Otherwise a second call would find
    // none on the owner, return false and make the body part lie by itself.
    if ((current != owner && current != entity) || world.Get<BodyPartLink>(hitCollider)->Id != part->BodyPartId())
      continue;
    world.Add(hitCollider, HitColliderOwner{entity});
    isFound = true;
  }
  return isFound;
}

// Gives an item that stays on its owner its colliders. False when the item has to lie by itself like any other.
bool UpdateEquipmentVisualPhysics(engine::World& world, Entity entity, const items::Item& item,
                                  const items::Equipment& equipment, Entity owner,
                                  const InteractiveObjectShape* shape) {
  using namespace InteractiveObjectCollidersUtils;
  const ItemSpawnOptions options = world.Get<DroppedItem>(entity)->SpawnOptions;
  if (HasAny(options, ItemSpawnOptions::UseRagdollRigidbodies)) {
    // Fails before anything has been added, so the caller can go on with the item as a loose one.
    if (!TakeOverHitColliders(world, entity, item, owner)) return false;
    AddInteractiveColliderWithCustomBounds(world, entity, kPartOfBody);
    // Replaces the render bounds that UpdateItemPhysics took from the shape with the small box.
    world.Add(entity, LocalRenderBounds{kPartOfBody});
  } else {
    // The parent is set once; calls after a change of the visual find it there and leave it.
    if (HasAny(options, ItemSpawnOptions::CopyTransformFromSceneObject) && !world.Has<engine::Parent>(entity))
      net::TransformUtils::SetParentForNewEntity(entity, owner, world);
    AddInteractiveColliderWithCustomBounds(world, entity, shape ? shape->Bounds : kWithoutVisual);
  }
  SetEquippedItemInteractions(world, entity, equipment, item);
  return true;
}

// Sets up an item that stays on its owner. True also when the owner is gone: nothing is left to do in both cases.
bool StaysOnOwner(engine::World& world, Entity entity, const items::Item& item, const InteractiveObjectShape* shape) {
  const ItemSpawnOptions options = world.Get<DroppedItem>(entity)->SpawnOptions;
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  if (!HasAny(options, ItemSpawnOptions::UseEquipmentVisual) || !session) return false;
  // A falling item has left its owner, unless the bodies of the ragdoll carry it.
  if (world.Has<DroppedItemDynamicBody>(entity) && !HasAny(options, ItemSpawnOptions::UseRagdollRigidbodies))
    return false;
  const items::Equipment* equipment = session->FindEquipmentContainingItem(item.Id());
  const Entity owner = equipment ? FindItemEntityByEquipment(*session, *equipment) : Entity();
  // An owner is found only through equipment, so the equipment can't be null once the left side is
  // false.
  return !owner || UpdateEquipmentVisualPhysics(world, entity, item, *equipment, owner, shape);
}

}  // namespace

void UpdateItemPhysics(engine::World& world, Entity entity, const InteractiveObjectShape* shape) {
  // Held as a copy, like the falling body below, so that neither depends on where the world keeps
  // its components while others are added.
  const items::ItemPtr item = world.Get<ItemLink>(entity)->Item;
  for (const Entity part : GetParts(world, entity)) world.Remove<engine::AtRest>(part);
  if (shape && shape->Bounds.Size() == Vec3()) shape = nullptr;  // a visual without meshes can't be touched
  if (shape) world.Add(entity, LocalRenderBounds{shape->Bounds});
  // Items that stay on a character end here and never start to fall, but they have been woken and
  // have their render bounds.
  if (StaysOnOwner(world, entity, *item, shape)) return;
  SetDroppedItemInteractionCollider(world, entity, *item, shape);
  if (const auto* body = world.Get<DroppedItemDynamicBody>(entity))
    SetDroppedItemDynamic(world, entity, DroppedItemDynamicBody(*body), shape);
}

void Rest(engine::World& world, Entity entity) {
  for (const Entity part : GetParts(world, entity))
    if (world.Exists(part)) world.Add(part, engine::AtRest());
}

void Settle(engine::World& world, Entity entity) {
  if (auto* object = world.Get<InteractiveObject>(entity)) object->InteractableOnClient = true;
  // Without this component a later UpdateItemPhysics gives the item new colliders but doesn't let
  // it fall again.
  world.Remove<DroppedItemDynamicBody>(entity);
  world.Remove<HighlightExclude>(entity);
  PhysicsBodyFactory::RemovePhysicsWithoutColliderDispose(entity, world);
  // The temporary ItemPtr lives until AllowUse returns, so the item stays valid while components
  // are added to its entity.
  AllowUse(world, entity, *items::ItemPtr(world.Get<ItemLink>(entity)->Item));
}

}  // namespace battle::DroppedItemBody
