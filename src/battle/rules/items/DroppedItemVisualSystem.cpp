#include "battle/rules/items/DroppedItemVisualSystem.h"

#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/items/ItemEntityComponents.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/visuals/ItemBakedVisualController.h"
#include "engine/base/Random.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BaseComponent.h"

namespace battle {

using engine::Entity;
using items::ItemSpawnOptions;

namespace {

// It is shown soon, or has nothing to show.
struct InitializedDroppedItemTag {};
struct LiesSomehow {};

// Things that can lie about in several ways are found in any of them.
void LieAnyhow(const engine::SceneObject& visual) {
  auto* baked = visual.Find<ItemBakedVisualController>();
  if (baked && baked->BakedCount() > 0) baked->Apply(engine::PresentationRandom::Int(0, baked->BakedCount()));
}

}  // namespace

void DroppedItemVisualSystem::Describe(engine::TypeBuilder<DroppedItemVisualSystem>& t) {
  t.Base<engine::System>();
}
void DroppedItemVisualSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
}

void DroppedItemVisualSystem::OnCreate() {
  _newItems = NewQuery().All<DroppedItem, ItemLink>().None<InitializedDroppedItemTag>();
  _newVisuals = NewQuery().All<DroppedItem, HybridCompanionLink>().None<LiesSomehow>();
}

void DroppedItemVisualSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newItems, [&](Entity entity) {
    if (TryInitializeVisual(entity)) world.Add(entity, InitializedDroppedItemTag());
  });
  Each(_newVisuals, [&](Entity entity) {
    world.Add(entity, LiesSomehow());
    if (const engine::SceneObject* visual = FindCompanion(world, entity)) LieAnyhow(*visual);
  });
}

bool DroppedItemVisualSystem::TryInitializeVisual(Entity entity) {
  engine::World& world = GetWorld();
  const DroppedItem& dropped = *world.Get<DroppedItem>(entity);
  const items::ItemPtr item = world.Get<ItemLink>(entity)->Item;
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  if (!base) return true;
  const auto has = [&](ItemSpawnOptions option) { return HasOption(dropped.SpawnOptions, option); };
  const auto copyType = has(ItemSpawnOptions::CopyTransformFromSceneObject)
                            ? TransformationCopyType::SceneObjectToEntity
                            : TransformationCopyType::EntityToSceneObject;
  const auto* reuse = world.Get<DroppedItemReuseVisual>(entity);
  const bool staysOnOwner = has(ItemSpawnOptions::UseEquipmentVisual);
  if (staysOnOwner && !(reuse && world.Exists(reuse->VisualOwner)))
    return TryBorrowVisual(entity, dropped.Id, copyType);

  auto* companions = world.Find<HybridCompanionSystem>();
  const bool looksAsBefore =
      staysOnOwner || has(ItemSpawnOptions::DontUseDroppedVisual) ||
      (has(ItemSpawnOptions::UseReusableVisual) && companions && companions->IsReusableVisualExists(dropped.Id));
  const std::string& address = looksAsBefore ? base->VisualName() : base->DroppedVisualName();
  if (address.empty()) return true;
  if (reuse)
    world.Add(entity,
              HybridCompanionReusable{base->VisualName(), dropped.Id, reuse->VisualOwner, reuse->ForceUnlinkFromOwner});
  world.Add(entity, HybridCompanionAssetTemplate{copyType, address});
  return true;
}

bool DroppedItemVisualSystem::TryBorrowVisual(Entity entity, const core::UniqueId& itemId,
                                              TransformationCopyType copyType) {
  engine::World& world = GetWorld();
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  const items::Equipment* equipment = session ? session->FindEquipmentContainingItem(itemId) : nullptr;
  const std::optional<int32_t> playerId = equipment ? session->FindPlayerIdByEquipment(*equipment) : std::nullopt;
  if (!playerId) return false;
  const Entity owner = session->GetPlayerEntity(*playerId);
  auto* companions = world.Find<HybridCompanionSystem>();
  engine::SceneObject* visual = companions ? companions->FindReusableVisual(itemId) : nullptr;
  if (!visual) return false;
  const auto* reusable = world.Get<HybridCompanionReusable>(owner);
  LinkCompanion(entity, *visual, copyType, world);
  world.Add(entity, HybridCompanionUnsafeLink{visual, owner, reusable ? reusable->ReusableVisualId : core::UniqueId()});
  return true;
}

}  // namespace battle
