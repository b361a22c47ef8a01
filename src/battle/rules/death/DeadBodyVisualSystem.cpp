/*
 * Sets up the figures of dead bodies that are items, then keeps their clothes and hit colliders in
 * step with the equipment. A body is new until it gets a LyingBodyState, which is added once its
 * figure exists. From then on, the equipment version stored in that state decides whether the
 * figure has to be refreshed. A refresh dresses the figure and destroys the colliders of parts
 * that are no longer on the body.
 */
#include "battle/rules/death/DeadBodyVisualSystem.h"

#include "battle/rules/character/CharacterDeadVisualRepresentation.h"
#include "battle/rules/character/CharacterScriptableLodGroup.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/CharacterMultitoolPresentationController.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"

namespace battle {

using engine::Entity;

namespace {

// Its presence marks a body that is already set up. The version starts at -1 so that the first
// equipment found counts as a change.
struct LyingBodyState {
  int32_t ClothesVersion = -1;  // of the equipment that the figure wears
};

// Returns whether the body still has the part. Parts without a slot of their own belong to every body.
bool IsOnBody(int32_t partId, const items::Equipment& equipment) {
  // An empty slot means the part is gone. An item that stands for another part settles nothing, so
  // the search goes on with the next mapping.
  for (const auto& mapping : equipment.Settings().BodyPartIdToSlotMapping) {
    if (mapping.BodyPartId != partId) continue;
    const items::Item* item = equipment.GetItemFromSlot(mapping.SlotType);
    if (!item) return false;
    const auto* part = item->GetComponent<items::BodyPartComponent>();
    if (part && part->BodyPartId() == partId) return !part->BodyPartState().IsDismembered;
  }
  return true;
}

void LayDown(const engine::SceneObject& figure) {
  if (auto* lodGroup = figure.Find<CharacterScriptableLodGroup>()) lodGroup->SetAnimatorDisabledForcibly(true);
  if (auto* animator = figure.Find<engine::Animator>()) animator->SetEnabled(false);
  if (auto* tool = figure.Find<CharacterMultitoolPresentationController>()) tool->SetEnabled(false);
  if (const auto* looks = figure.Find<CharacterDeadVisualRepresentation>()) looks->SetIsDeadState(true);
  const auto* representation = figure.Find<CharacterVisualRepresentation>();
  // The root bone is turned and raised a little only after the animator is off, because a running
  // animator sets bone poses itself.
  if (engine::SceneObject* root = representation ? representation->RootBone() : nullptr)
    root->GetTransform().SetLocalPose({0, 0.15f, 0}, engine::Quat::Euler(0, 0, -90));
}

}  // namespace

void DeadBodyVisualSystem::Describe(engine::TypeBuilder<DeadBodyVisualSystem>& t) {
  t.Base<engine::System>();
}
void DeadBodyVisualSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
}

void DeadBodyVisualSystem::OnCreate() {
  _newBodies = NewQuery().All<DroppedItem, EquipmentAccess, HybridCompanionLink>().None<LyingBodyState>();
  _bodies = NewQuery().All<DroppedItem, EquipmentAccess, HybridCompanionLink, LyingBodyState>();
  _bodyParts = NewQuery().All<HitColliderOwner, BodyPartLink>();
}

void DeadBodyVisualSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newBodies, [&](Entity body) {
    const engine::SceneObject* figure = FindCompanion(world, body);
    // The body gets no LyingBodyState here, so it is tried again in the next update, until its
    // figure is there.
    if (!figure) return;
    // A reused figure already lies as it fell, and laying it down would replace that pose.
    // Colliders are needed in both cases.
    if (!world.Has<DroppedItemReuseVisual>(body)) LayDown(*figure);
    AddHitColliders(world, body, *figure, InteractiveObjectCollidersUtils::kInteractionFilter);
    world.Add(body, LyingBodyState());
  });
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  if (!session) return;
  Each(_bodies, [&](Entity body) {
    // Null until the server has sent the equipment.
    const items::Equipment* equipment = session->FindEquipment(world.Get<EquipmentAccess>(body)->EquipmentId);
    int32_t& version = world.Get<LyingBodyState>(body)->ClothesVersion;
    // The exchange stores the new version and returns the old one. With -1 stored and equipment at
    // version 4, it stores 4 and the figure is updated; the next update compares 4 with 4 and does
    // nothing. Without equipment the stored version stays, so the body is dressed when the
    // equipment arrives.
    if (equipment && std::exchange(version, equipment->Version()) != equipment->Version())
      UpdateFigure(body, *equipment);
  });
}

void DeadBodyVisualSystem::UpdateFigure(Entity body, const items::Equipment& equipment) {
  engine::World& world = GetWorld();
  const engine::SceneObject* figure = FindCompanion(world, body);
  if (auto* clothes = figure ? figure->Find<EquipmentVisualController>() : nullptr)
    clothes->UpdateFrom(equipment, false);
  // The query holds the collider parts of all owners, so the owner is compared first. This also
  // runs for a body without a figure to dress.
  Each(_bodyParts, [&](Entity part) {
    if (world.Get<HitColliderOwner>(part)->Value == body && !IsOnBody(world.Get<BodyPartLink>(part)->Id, equipment))
      world.Destroy(part);
  });
}

}  // namespace battle
