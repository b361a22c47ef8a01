#include "battle/rules/death/DeadBodyVisualSystem.h"

#include "battle/rules/character/CharacterDeadVisualRepresentation.h"
#include "battle/rules/character/CharacterScriptableLodGroup.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/items/ItemEntityComponents.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/CharacterMultitoolPresentationController.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"

namespace battle {

namespace {

struct LaidDownTag {};

void LayDown(const engine::SceneObject& figure) {
  if (auto* lodGroup = figure.Find<CharacterScriptableLodGroup>()) lodGroup->SetAnimatorDisabledForcibly(true);
  if (auto* animator = figure.Find<engine::Animator>()) animator->SetEnabled(false);
  if (auto* tool = figure.Find<CharacterMultitoolPresentationController>()) tool->SetEnabled(false);
  if (const auto* looks = figure.Find<CharacterDeadVisualRepresentation>()) looks->SetIsDeadState(true);
  const auto* representation = figure.Find<CharacterVisualRepresentation>();
  if (engine::SceneObject* root = representation ? representation->RootBone() : nullptr)
    root->GetTransform().SetLocalPose({0, 0.15f, 0}, engine::Quat::Euler(0, 0, -90));
}

}  // namespace

void DeadBodyVisualSystem::Describe(engine::TypeBuilder<DeadBodyVisualSystem>& t) {
  t.Base<engine::System>();
}
void DeadBodyVisualSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("DroppedItemVisualSystem").On(engine::WorldKind::Client);
}

void DeadBodyVisualSystem::OnCreate() {
  _bodies = NewQuery()
                .All<DroppedItem, ItemLink, EquipmentAccess, HybridCompanionLink>()
                .None<DroppedItemReuseVisual, LaidDownTag>();
}

void DeadBodyVisualSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  Each(_bodies, [&](engine::Entity body) {
    const auto* worn = world.Get<ItemLink>(body)->Item->GetComponent<items::EquipmentComponent>();
    const items::Equipment* equipment = session && worn ? session->FindEquipment(worn->EquipmentId()) : nullptr;
    const engine::SceneObject* figure = FindCompanion(world, body);
    if (!figure) return;
    LayDown(*figure);
    auto* clothes = figure->Find<EquipmentVisualController>();
    if (!equipment && clothes) return;  // the server is still asked for it
    if (clothes) clothes->UpdateFrom(*equipment, false);
    world.Add(body, LaidDownTag());
  });
}

}  // namespace battle
