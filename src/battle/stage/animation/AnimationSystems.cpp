/*
 * Places two system groups in the update order of client and server worlds and copies animator
 * parameters from entity lists to the animators. CopyAnimatorPropertiesSystem runs inside the
 * update group, so the place of that group decides which state of the lists it sees. It only reads
 * the lists; emptying or refilling them is left to the code that writes them.
 */
#include "battle/stage/animation/AnimationSystems.h"

#include "battle/stage/animation/AnimatorLink.h"
#include "engine/anim/Animator.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::DynamicList;
using engine::WorldKind;

void AnimationInitializationSystemGroup::Describe(engine::TypeBuilder<AnimationInitializationSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AnimationInitializationSystemGroup::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(WorldKind::Client, WorldKind::Server);
}

void AnimationUpdateSystemGroup::Describe(engine::TypeBuilder<AnimationUpdateSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AnimationUpdateSystemGroup::Place(engine::SystemPlace& p) {
  // Coming after both groups lets the copy use parameters derived from replicated and predicted
  // state of the same tick.
  p.In("SimulationGroup").After("ReplicaGroup").After("AfterPredictionSystemGroup").Before("TransformGroup");
  p.On(WorldKind::Client, WorldKind::Server);
}

void CopyAnimatorPropertiesSystem::Describe(engine::TypeBuilder<CopyAnimatorPropertiesSystem>& t) {
  t.Base<engine::System>();
}
void CopyAnimatorPropertiesSystem::Place(engine::SystemPlace& p) {
  p.In("AnimationUpdateSystemGroup").On(WorldKind::Client, WorldKind::Server);
}

void CopyAnimatorPropertiesSystem::OnCreate() {
  // An entity that lacks even one of these components isn't matched, and none of its parameters
  // reach the animator. OnUpdate relies on this when it dereferences the lists without a check.
  _animated = NewQuery()
                  .All<AnimatorLink, DynamicList<AnimatorIntProperty>, DynamicList<AnimatorFloatProperty>,
                       DynamicList<AnimatorBoolProperty>, DynamicList<AnimatorTriggerProperty>>()
                  .All<DynamicList<AnimatorLayerWeight>>();
}

void CopyAnimatorPropertiesSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  Each(_animated, [&](engine::Entity entity) {
    engine::Animator* animator = world.Get<AnimatorLink>(entity)->Animator.Get();
    // A link can be empty; the entity is then skipped and its lists stay as they are.
    if (!animator) return;
    for (const auto& each : *world.Get<DynamicList<AnimatorIntProperty>>(entity))
      animator->SetInt(each.PropertyId, each.Value);
    for (const auto& each : *world.Get<DynamicList<AnimatorFloatProperty>>(entity))
      animator->SetFloat(each.PropertyId, each.Value);
    for (const auto& each : *world.Get<DynamicList<AnimatorBoolProperty>>(entity))
      animator->SetBool(each.PropertyId, each.Value);
    // Elements act in list order: a set followed by a reset of the same trigger leaves it unset,
    // the other order leaves it set.
    for (const auto& each : *world.Get<DynamicList<AnimatorTriggerProperty>>(entity))
      each.Reset ? animator->ResetTrigger(each.PropertyId) : animator->SetTrigger(each.PropertyId);
    for (const auto& each : *world.Get<DynamicList<AnimatorLayerWeight>>(entity))
      animator->SetLayerWeight(each.LayerIndex, each.Value);
  });
}

}  // namespace battle
