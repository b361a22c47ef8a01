/*
 * Switches a character's figure from animation to ragdoll and back. InitializeFrom supplies the
 * world, the character, its bones and its hit colliders. ActivateRagdoll, called directly or by
 * the death animation's event, then turns the animator off and hands the bones to physics, and
 * RollbackRagdoll turns the animator and hit colliders on again. The world and the animator are
 * looked up at each use, and most steps are skipped when they are gone.
 */
#include "battle/rules/ragdoll/CharacterRagdollController.h"

#include <algorithm>
#include <utility>

#include "battle/rules/character/CharacterScriptableLodGroup.h"
#include "battle/rules/damage/BodyPartVisualController.h"
#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/physics/Bodies.h"
#include "engine/render/RendererGroup.h"
#include "engine/scene/Project.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

static const engine::Logger kLog = engine::Logger::Get("CharacterRagdollController");

void CharacterRagdollController::Describe(engine::TypeBuilder<CharacterRagdollController>& t) {
  t.Base<engine::Component>();
  t.Field("_animator", &CharacterRagdollController::_animator);
  // Registered by name because no method here calls it.
  t.Method("OnDeathAnimationFinishedEvent", &CharacterRagdollController::OnDeathAnimationFinishedEvent);
}

// Null if the character has no figure, or the figure has no such controller.
CharacterRagdollController* CharacterRagdollController::Of(const engine::World& world, Entity character) {
  const engine::SceneObject* figure = FindCompanion(world, character);
  return figure ? figure->Find<CharacterRagdollController>() : nullptr;
}

void CharacterRagdollController::InitializeFrom(engine::World& world, Entity character,
                                                std::vector<Entity> ragdollBones, std::vector<Entity> hitColliders) {
  _world = world;
  _characterEntity = character;
  _ragdollBonesList = std::move(ragdollBones);
  _hitColliderList = std::move(hitColliders);
  // Comes last because it reads the world and the character set above. It checks neither, so the
  // world must exist and the character must have a BodyPartsList.
  InitializeDismemberBodyParts();
}

void CharacterRagdollController::InitializeDismemberBodyParts() {
  // Cleared first, so that a repeated initialization doesn't list parts twice.
  _dismemberBodyParts.clear();
  for (const BodyPart& part : *_world.Get()->Get<BodyPartsList>(_characterEntity))
    if (part.IsDismembered()) _dismemberBodyParts.push_back(part.Id);
}

bool CharacterRagdollController::IsAnimatorEnabled() const {
  const engine::Animator* animator = _animator.Get();
  return animator && animator->IsEnabled();
}

void CharacterRagdollController::ActivateRagdoll() {
  // Cleared first, so that an event arriving later from the death animation doesn't activate the
  // ragdoll again.
  _activationFromAnimationEnabled = false;
  // Goes before the bones are switched, so that the animator no longer writes to the transforms
  // that physics is about to drive.
  DisableAnimator();
  EnableRagdoll();
}

void CharacterRagdollController::OnDeathAnimationFinishedEvent() {
  // The event has an effect only while activation from the animation is awaited.
  if (!_activationFromAnimationEnabled) return;
  kLog.Info("Activate ragdoll from animation");
  ActivateRagdoll();
}

void CharacterRagdollController::DisableAnimator() {
  if (engine::Animator* animator = _animator.Get()) animator->SetEnabled(false);
  if (auto* lodGroup = Find<CharacterScriptableLodGroup>()) lodGroup->SetAnimatorDisabledForcibly(true);
  if (engine::World* world = _world.Get()) world->Add(_characterEntity, AnimatorExclude());
}

void CharacterRagdollController::EnableRagdoll() {
  engine::World* world = _world.Get();
  if (!world) return;
  // Torn off limbs may fly out of the group's culling sphere.
  if (auto* group = Find<engine::RendererGroup>()) group->SetEnabled(false);
  // Empties the list, so a second call finds no bones until InitializeFrom gives new ones. Skipped
  // bones are dropped with the others.
  for (const Entity bone : std::exchange(_ragdollBonesList, {})) {
    // Bones that are already excluded from the animator or orphaned keep their present state.
    if (world->Has<AnimatorExclude>(bone) || world->Has<RagdollBoneOrphanTag>(bone)) continue;
    const auto* link = world->Get<engine::Ref<engine::Transform>>(bone);
    if (!link) {
      kLog.Error("Can't find Transform component in ragoll bone entity");
      continue;
    }
    const engine::Transform* transform = link->Get();
    if (!transform) {
      kLog.Error("Transform has been destroyed before ragdoll activation");
      continue;
    }
    // The entity takes over the last animated pose before the copying is reversed. Otherwise the
    // visible bone would jump to whatever pose the entity held.
    world->Add(bone, engine::Position{transform->Position()});
    world->Add(bone, engine::Rotation{transform->Rotation()});
    world->Remove<RagdollImpulseCache>(bone);
    // The bone must copy one way only: until now from the scene object to the entity, from here on
    // from the entity to the object.
    world->Remove<engine::CopyFromObject>(bone);
    world->Add(bone, engine::CopyToObject());
  }
}

// Undoes DisableAnimator. It also drops an awaited activation, so that a late animation event
// can't start the ragdoll after all.
void CharacterRagdollController::TriggerDisable() {
  _activationFromAnimationEnabled = false;
  if (engine::Animator* animator = _animator.Get()) animator->SetEnabled(true);
  if (auto* lodGroup = Find<CharacterScriptableLodGroup>()) lodGroup->SetAnimatorDisabledForcibly(false);
  if (engine::World* world = _world.Get()) world->Remove<AnimatorExclude>(_characterEntity);
}

// Leaves the bones alone. Their list is empty after an activation, so another ragdoll needs
// InitializeFrom first.
void CharacterRagdollController::RollbackRagdoll() {
  TriggerDisable();
  if (auto* group = Find<engine::RendererGroup>()) group->SetEnabled(true);
  EnableHitColliders();
}

void CharacterRagdollController::EnableHitColliders() {
  engine::World* world = _world.Get();
  if (!world) return;
  for (const Entity collider : _hitColliderList) world->Add(collider, engine::InPhysics());
  // Without hit colliders the damaged parts are left as they are.
  if (auto* parts = Find<DamagedPartsController>(); parts && !_hitColliderList.empty())
    parts->DisableDismemberEffects(false);
}

engine::Quat CharacterRagdollController::CalculateLookDirection() const {
  engine::Vec3 forward = ForwardOf(GetTransform().Rotation());
  // Dropping the height keeps the rotation upright: a forward of (0.6, 0.8, 0) leaves only the
  // heading along x.
  forward.y = 0;
  return engine::Quat::LookRotation(forward);
}

// --- Dismembered body parts

void CharacterRagdollController::UpdateVisualForDismemberedBodyPart(int32_t bodyPartId,
                                                                    BodyPartJointType jointType) const {
  // Id -1 means no body part, so nothing is torn off.
  if (auto* parts = Find<DamagedPartsController>(); parts && bodyPartId != -1)
    parts->DismemberPart(bodyPartId, jointType);
}

void CharacterRagdollController::DisableHighlightForDismemberedBodyParts() const {
  // Searched once for all ids, and among active objects only, so hidden visuals keep their layer.
  const auto visuals = Object().FindAllBelow<BodyPartVisualController>(engine::Search::Active);
  for (const int32_t id : _dismemberBodyParts) DisableHighlightForBodyPart(visuals, id);
}

void CharacterRagdollController::DisableHighlightForBodyPart(std::span<BodyPartVisualController* const> bodyPartVisuals,
                                                             int32_t bodyPartId) {
  const auto visual = std::ranges::find_if(
      bodyPartVisuals, [&](const auto* candidate) { return candidate->ContainsBodyPartId(bodyPartId); });
  // Changes the first visual that contains the part. An id that no visual contains is ignored.
  if (visual != bodyPartVisuals.end()) (*visual)->SetLayerRecursively(bodyPartId, engine::FindLayer("Default"));
}

}  // namespace battle
