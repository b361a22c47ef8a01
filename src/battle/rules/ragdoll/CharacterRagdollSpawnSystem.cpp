/*
 * Copies the prepared template for a dead character and ties each bone to the transform of the
 * same name in the figure. Spawn collects the parts of the copy, binds the bones, takes off lost
 * limbs and then hands everything to the CharacterRagdollController, which decides between
 * animator and physics. Bones follow the figure at first, except those of lost limbs, which
 * physics moves from the start. Each update ends by activating ragdolls whose RagdollInstanceLink
 * has been marked as Activated.
 */
#include "battle/rules/ragdoll/CharacterRagdollSpawnSystem.h"

#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/ragdoll/CharacterRagdollController.h"
#include "battle/rules/ragdoll/RagdollUtils.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/physics/Bodies.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterRagdollSpawnSystem");

// Limbs collide with the map and with searches for hits. RagdollSettings tell whether they collide with each other.
constexpr uint32_t kCollidesWith = CollisionCategory::kMap | CollisionCategory::kQueries;

}  // namespace

void CharacterRagdollSystemGroup::Describe(engine::TypeBuilder<CharacterRagdollSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter);
}
void CharacterRagdollSystemGroup::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("ProcessDamageSystemGroup").Before("AttributesUpdateSystemGroup");
  p.On(engine::WorldKind::Client, engine::WorldKind::Server);
}

void CharacterRagdollSpawnSystem::Describe(engine::TypeBuilder<CharacterRagdollSpawnSystem>& t) {
  t.Base<engine::System>();
}
void CharacterRagdollSpawnSystem::Place(engine::SystemPlace& p) {
  p.In("CharacterRagdollSystemGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>();
}

void CharacterRagdollSpawnSystem::OnCreate() {
  // A character that dies while its template is still loading lacks the loaded tag and is picked
  // up in a later update. Spawn adds RagdollState, so a character gets only one ragdoll.
  _dead = NewQuery()
              .All<RagdollTemplateLink, RagdollTemplateLoadedTag, HybridCompanionLink, CharacterSettings, BodyPartsList,
                   IsDeadState>()
              .None<RagdollState>();
  _withoutRagdoll = NewQuery().All<IsDeadState>().None<RagdollState>();
  _inactive = NewQuery().All<RagdollInstanceLink, HybridCompanionLink>().None<AnimatorExclude>();
  _hitColliders = NewQuery().All<HitColliderOwner, BodyPartLink>();
}

void CharacterRagdollSpawnSystem::OnUpdate() {
  Each(_dead, [this](Entity character) { Spawn(character); });
  Each(_withoutRagdoll, [this](Entity character) {
    // While the template is merely loading, the flag is left alone, because a ragdoll may still
    // come.
    if (!RagdollUtils::IsRagdollEnabled() || GetWorld().Has<HybridCompanionFailedTag>(character))
      GetWorld().Get<IsDeadState>(character)->RagdollEnabled = false;
  });
  ActivateRagdoll();
}

void CharacterRagdollSpawnSystem::Spawn(Entity character) {
  engine::World& world = GetWorld();
  IsDeadState& death = *world.Get<IsDeadState>(character);
  const Entity source = world.Get<RagdollTemplateLink>(character)->Template;
  auto* controller = CharacterRagdollController::Of(world, character);
  if (!controller || !world.Has<RagdollSettings>(source)) {
    death.RagdollEnabled = false;  // without a ragdoll the character only plays its death animation
    return;
  }
  Ragdoll ragdoll{character, world.Instantiate(source), *controller, {}, {}, {}};
  const RagdollState state{ragdoll.Root, world.Single<net::GlobalGameTime>()->Time.Tick, false};
  // True only if a death animation is to play before physics takes over. A character that was
  // spawned dead gets false even if its settings ask for the animation.
  const bool isAnimated = world.Get<CharacterSettings>(character)->Value.IsRagdollActivateAfterAnimation() &&
                          !death.IsSpawnedDead && !death.EnableRagdollInstantly;
  world.Add(character, RagdollInstanceLink{.Entity = ragdoll.Root});
  world.Add(ragdoll.Root, RagdollOwnerLink{character});
  // The order matters: DismemberBodyParts undoes bindings that InitializeRagdollBones has made,
  // and it shortens the list of joints that is stored on the root below.
  GatherRagdollEntityGroups(ragdoll);
  InitializeRagdollBones(ragdoll, state, isAnimated);
  DismemberBodyParts(ragdoll);

  engine::DynamicList<RagdollBoneGroup> bones;
  for (const Entity bone : ragdoll.Bones) bones.Add({bone});
  engine::DynamicList<RagdollJointGroup> joints;
  for (const Entity joint : ragdoll.Joints) joints.Add({joint});
  world.Add(ragdoll.Root, std::move(bones));
  world.Add(ragdoll.Root, std::move(joints));
  world.Add(character, state);
  world.Add(character, engine::DynamicList<RagdollJointScheduledDestroy>());
  InitializeRagdollController(ragdoll, death);
  death.RagdollEnabled = death.RagdollSpawned = true;
}

void CharacterRagdollSpawnSystem::GatherRagdollEntityGroups(Ragdoll& ragdoll) const {
  engine::World& world = GetWorld();
  // Joints are sorted out first; a bone needs both a mass and a RagdollBoneLink, and other members
  // are ignored. The hit colliders belong to the character, not to the copy, so they are searched
  // by owner.
  for (const engine::LinkedEntity& member : *world.Get<engine::LinkedEntities>(ragdoll.Root)) {
    if (world.Has<engine::Joint>(member.value)) {
      ragdoll.Joints.push_back(member.value);
    } else if (world.Has<engine::Mass>(member.value) && world.Has<RagdollBoneLink>(member.value)) {
      ragdoll.Bones.push_back(member.value);
    }
  }
  Each(_hitColliders, [&](Entity collider) {
    if (world.Get<HitColliderOwner>(collider)->Value == ragdoll.Character) ragdoll.HitColliders.push_back(collider);
  });
}

void CharacterRagdollSpawnSystem::InitializeRagdollBones(const Ragdoll& ragdoll, const RagdollState& state,
                                                         bool keepsImpulse) {
  engine::World& world = GetWorld();
  engine::SceneObject& figure = ragdoll.Controller.Object();
  const RagdollSettings settings = *world.Get<RagdollSettings>(ragdoll.Root);
  for (const Entity bone : ragdoll.Bones) {
    const RagdollBoneLink& link = *world.Get<RagdollBoneLink>(bone);
    engine::SceneObject* object = figure.FindChild(link.BoneName);
    if (!object) {
      kLog.Error(
          "Can't find bone transform to bing with ragdoll (PlayerId={PlayerId};BoneName={BoneName};"
          "RootTransfrom={RootName}))",
          world.Get<net::PlayerId>(ragdoll.Character)->Value, link.BoneName, figure.Name());
      world.Add(bone, RagdollBoneOrphanTag());  // a bone without a transform stays out of the simulation
      continue;
    }
    if (link.IsBaseBone) world.Get<RagdollInstanceLink>(ragdoll.Character)->BaseBoneEntity = bone;
    world.Add(bone, engine::Ref<engine::Transform>(&object->GetTransform()));
    // Until physics takes over, the bone follows the figure. Its position and rotation are also
    // set directly, so that it starts in the figure's pose and not in that of the template.
    world.Add(bone, engine::CopyFromObject());
    world.Add(bone, engine::Position{object->Position()});
    world.Add(bone, engine::Rotation{object->Rotation()});
    world.Add(bone, RagdollOwnerLink{ragdoll.Character});
    world.Add(bone, state);
    // With this cache CharacterRagdollLateUpdate gives the bone the speed of the animation; other
    // bones don't need it.
    if (keepsImpulse) world.Add(bone, RagdollImpulseCache());
    InitializeRagdollBone(bone, settings);
  }
  for (const Entity joint : ragdoll.Joints) world.Add(joint, engine::InPhysics());
}

void CharacterRagdollSpawnSystem::InitializeRagdollBone(Entity bone, const RagdollSettings& settings) {
  engine::World& world = GetWorld();
  world.Add(bone, engine::GravityFactor{settings.GravityFactor});
  world.Add(bone, engine::Damping{settings.LinearDumping, settings.AngularDumping});
  world.Add(bone, engine::InPhysics());
  auto* collider = world.Get<engine::Collider>(bone);
  if (!collider) return;
  // Belonging to kRagdolls lets the impact system find the bone. All ragdolls share this category,
  // so EnableSelfCollision also covers limbs of different ragdolls.
  collider->SetFilter(
      {.belongsTo = CollisionCategory::kRagdolls,
       .collidesWith = kCollidesWith | (settings.EnableSelfCollision ? CollisionCategory::kRagdolls : 0)});
  if (!world.Get<RagdollBoneLink>(bone)->TriggerRagdollActivation) return;
  // The material is a copy, so the changed response has to be written back. Bones without the
  // trigger keep the response from the template.
  engine::PhysicsMaterial material = collider->Material();
  material.response = engine::CollisionResponse::CollideAndRaiseEvents;
  collider->SetMaterial(material);
}

// Takes the limbs that the character has lost off its ragdoll.
void CharacterRagdollSpawnSystem::DismemberBodyParts(Ragdoll& ragdoll) {
  engine::World& world = GetWorld();
  BodyPartsList& parts = *world.Get<BodyPartsList>(ragdoll.Character);
  const engine::Quat look = ragdoll.Controller.CalculateLookDirection();
  // Goes from the end because joints are erased on the way: erasing index 3 of 5 moves only index
  // 4, which is already done.
  for (size_t i = ragdoll.Joints.size(); i-- > 0;) {
    const Entity joint = ragdoll.Joints[i];
    // bodyA is the limb itself and bodyB the bone it hangs on; DisconnectBone relies on the same
    // order.
    const Entity bone = world.Get<engine::Joint>(joint)->bodyA;
    auto* link = world.Get<RagdollJointLink>(bone);
    const BodyPart* part = link ? FindBodyPart(parts, link->BodyPartId) : nullptr;
    if (!part || !HasAny(part->DismemberedJointTypes, link->JointType)) continue;
    link->JointDestroyed = true;
    const int32_t partId = link->BodyPartId;
    const BodyPartJointType jointType = link->JointType;
    // The linear velocity is set relative to the figure, so it is turned to where the figure
    // looks. The angular velocity is used as it stands.
    world.Add(bone, engine::Velocity{Rotate(look, link->DismemberLinearVelocity), link->DismemberAngularVelocity});
    // Must happen before the joint is destroyed, since DisconnectBone reads the Joint component of
    // every entry in this list.
    ragdoll.Joints.erase(ragdoll.Joints.begin() + static_cast<std::ptrdiff_t>(i));
    DisconnectBone(bone, ragdoll.Joints);
    world.Destroy(joint);
    const bool isOldWound = world.Get<IsDeadState>(ragdoll.Character)->IsSpawnedDead;
    ragdoll.Controller.UpdateVisualForDismemberedBodyPart(partId, isOldWound ? BodyPartJointType::None : jointType);
    DisableHitColliders(ragdoll, partId);
  }
}

void CharacterRagdollSpawnSystem::DisconnectBone(Entity bone, const std::vector<Entity>& joints) {
  engine::World& world = GetWorld();
  // Stops at bones that are already free or have no transform. If arm and hand are both cut off
  // and the arm comes first, the hand is freed along with it, and its own cut ends here.
  if (world.Has<AnimatorExclude>(bone) || world.Has<RagdollBoneOrphanTag>(bone)) return;
  world.Remove<engine::CopyFromObject>(bone);
  // Without this, the late update would replace the velocity from the cut with that of the
  // animation.
  world.Remove<RagdollImpulseCache>(bone);
  world.Add(bone, engine::CopyToObject());
  world.Add(bone, AnimatorExclude());
  // Follows the joints outwards: from an upper arm to the forearm whose joint has it as bodyB,
  // then on to the hand.
  for (const Entity joint : joints) {
    const engine::Joint& link = *world.Get<engine::Joint>(joint);
    if (link.bodyB == bone) DisconnectBone(link.bodyA, joints);
  }
}

void CharacterRagdollSpawnSystem::DisableHitColliders(const Ragdoll& ragdoll, int32_t bodyPartId) {
  // Out of physics, the collider can't be hit any more where the lost limb used to be.
  for (const Entity collider : ragdoll.HitColliders)
    if (GetWorld().Get<BodyPartLink>(collider)->Id == bodyPartId) GetWorld().Remove<engine::InPhysics>(collider);
}

void CharacterRagdollSpawnSystem::InitializeRagdollController(const Ragdoll& ragdoll, const IsDeadState& death) const {
  CharacterRagdollController& controller = ragdoll.Controller;
  controller.InitializeFrom(GetWorld(), ragdoll.Character, ragdoll.Bones, ragdoll.HitColliders);
  const items::CharacterSettingsData& settings = GetWorld().Get<CharacterSettings>(ragdoll.Character)->Value;
  // These cases come first and win over the animation setting. With the animator off, for example,
  // no clip would run to report its end. If neither branch applies, the ragdoll waits until it is
  // marked as Activated.
  if (death.EnableRagdollInstantly || death.IsSpawnedDead || !controller.IsAnimatorEnabled() ||
      settings.IsRagdollActivateInstantly()) {
    controller.ActivateRagdoll();
  } else if (settings.IsRagdollActivateAfterAnimation()) {
    controller.ActivateRagdollFromAnimation();
  }
}

// Activates the ragdolls that have touched something.
void CharacterRagdollSpawnSystem::ActivateRagdoll() {
  const engine::World& world = GetWorld();
  Each(_inactive, [&](Entity character) {
    if (!world.Get<RagdollInstanceLink>(character)->Activated) return;
    if (auto* controller = CharacterRagdollController::Of(world, character)) controller->ActivateRagdoll();
  });
}

}  // namespace battle
