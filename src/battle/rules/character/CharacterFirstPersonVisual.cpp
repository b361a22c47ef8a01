/*
 * Gives a character a separate figure for the first-person view and keeps it in step with the
 * character on clients. AddFirstPersonVisual creates an entity that names its owner; once its
 * companion exists, the system links the animator, hides the figure and adds the animation state,
 * which marks it as set up. From then on each update copies the owner's animator parameters, sets
 * position, eye height and view, and lets the arms follow the camera on a damped spring. The
 * spring's velocity and the last camera rotation are kept in that state between updates.
 */
#include "battle/rules/character/CharacterFirstPersonVisual.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/anim/Animator.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::DynamicList;
using engine::Entity;
using engine::Quat;
using engine::Vec3;

namespace {

using Representation = CharacterFirstPersonVisualRepresentation;

template <class Property>
void CopyList(engine::World& world, Entity from, Entity to) {
  if (const auto* list = world.Get<DynamicList<Property>>(from)) world.Add(to, DynamicList<Property>(*list));
}

Vec3 ToHalfCircles(Vec3 angles) {
  // The spring needs the short way round, so 350 becomes -10, while 180 stays as it is.
  const auto wrap = [](float angle) { return angle > 180 ? angle - 360 : angle; };
  return {wrap(angles.x), wrap(angles.y), wrap(angles.z)};
}

void SwayArms(engine::Transform& arms, const Quat& camera, const Representation& settings,
              CharacterFirstPersonVisualAnimationState& state, float seconds) {
  constexpr float kLongestStep = 1.0f / 30;  // seconds; in longer steps the spring would throw the arms past the camera
  seconds = std::min(seconds, kLongestStep);
  // Drag takes away a share of the velocity: a drag of 6 over 1/30 second leaves 1 - 0.2 = 0.8 of
  // it. The floor of 0 keeps a strong drag from reversing the motion.
  state.AngularVelocity *= std::max(0.0f, 1 - settings.ArmsSwayDrag() * seconds);
  // Applies to the arms the turn that the camera has made since the last update. A follow strength
  // of 1 gives them the whole turn, 0 leaves all of it to the spring.
  const Quat target = arms.Rotation() * engine::Inverse(state.LastCameraRotation) * camera;
  arms.SetRotation(engine::Slerp(arms.Rotation(), target, settings.ArmsCameraFollowStrength()));
  // Stored before the return below, or the next update would apply this turn again.
  state.LastCameraRotation = camera;
  if (settings.ArmsCameraFollowStrength() >= 1) return;
  const Vec3 offset = ToHalfCircles(engine::EulerAngles(engine::Inverse(arms.Rotation()) * camera));
  // The velocity is kept in world space because the arms' own frame turns between updates. It is
  // brought back into that frame only for this step's turn.
  state.AngularVelocity += arms.DirectionToWorld(offset) * (settings.ArmsSpringForce() * seconds);
  const Vec3 turn = arms.DirectionToLocal(state.AngularVelocity * seconds);
  arms.SetRotation(arms.Rotation() * Quat::Euler(turn.x, turn.y, turn.z));
}

}  // namespace

void AddFirstPersonVisual(engine::World& world, Entity character, const std::string& visualName) {
  const Entity visual =
      world.Create(CharacterFirstPersonVisual{character}, engine::Position(), engine::Rotation(),
                   HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, visualName});
  // The character must already have a CharacterBase, as this is written without a check.
  world.Get<CharacterBase>(character)->FirstPersonVisual = visual;
  world.Add(character, CharacterPreviousState());
}

void CharacterFirstPersonAnimationUpdateSystem::Describe(
    engine::TypeBuilder<CharacterFirstPersonAnimationUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterFirstPersonAnimationUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
  p.After("CharacterVisualSystem").Before("CharacterAnimationUpdateSystemGroup");
}

void CharacterFirstPersonAnimationUpdateSystem::OnCreate() {
  _visuals = NewQuery().All<CharacterFirstPersonVisual>();
  // A companion without the animation state is one that SetUp still has to deal with.
  _new = NewQuery()
             .All<CharacterFirstPersonVisual, HybridCompanionLink>()
             .None<CharacterFirstPersonVisualAnimationState>();
  _figures = NewQuery().All<CharacterFirstPersonVisual, CharacterFirstPersonVisualAnimationState>();
}

void CharacterFirstPersonAnimationUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  // Visuals without an owner go first, because the steps below read the owner's components without
  // asking whether it exists.
  Each(_visuals, [&](Entity visual) {
    if (!world.Exists(world.Get<CharacterFirstPersonVisual>(visual)->Owner)) world.Destroy(visual);
  });
  // SetUp adds the state directly to the world, so a new figure is already moved in this same
  // update.
  Each(_new, [this](Entity visual) { SetUp(visual); });
  Each(_figures, [this](Entity visual) {
    CopyParameters(visual);
    MoveFigure(visual);
  });
}

void CharacterFirstPersonAnimationUpdateSystem::SetUp(Entity visual) const {
  engine::SceneObject* figure = FindCompanion(GetWorld(), visual);
  // The state isn't added in this case, so SetUp is tried again in the next update.
  if (!figure) return;
  if (auto* animator = figure->FindBelow<engine::Animator>())
    Utils::LinkAnimatorToEntity(*animator, visual, GetWorld());
  figure->SetActive(false);  // until the player switches to the first-person view
  GetWorld().Add(visual, CharacterFirstPersonVisualAnimationState());
}

void CharacterFirstPersonAnimationUpdateSystem::CopyParameters(Entity visual) const {
  const Entity owner = GetWorld().Get<CharacterFirstPersonVisual>(visual)->Owner;
  if (!GetWorld().Has<AnimatorLink>(visual)) return;
  CopyList<AnimatorIntProperty>(GetWorld(), owner, visual);
  CopyList<AnimatorFloatProperty>(GetWorld(), owner, visual);
  CopyList<AnimatorBoolProperty>(GetWorld(), owner, visual);
  CopyList<AnimatorTriggerProperty>(GetWorld(), owner, visual);
}

void CharacterFirstPersonAnimationUpdateSystem::MoveFigure(Entity visual) const {
  static const engine::Logger kLog = engine::Logger::Get("CharacterFirstPersonAnimationUpdateSystem");
  engine::World& world = GetWorld();
  const Entity owner = world.Get<CharacterFirstPersonVisual>(visual)->Owner;
  const engine::SceneObject* figure = FindCompanion(world, visual);
  const auto* representation = figure ? figure->Find<Representation>() : nullptr;
  engine::Transform* camera = representation ? representation->CameraTransform() : nullptr;
  if (!camera) return;
  const float seconds = world.Time().delta;
  const AimingState& aiming = *world.Get<AimingState>(owner);
  auto& state = *world.Get<CharacterFirstPersonVisualAnimationState>(visual);
  // Only the position goes to the entity; the direction of view is set on the camera inside the
  // figure.
  world.Get<engine::Position>(visual)->value = world.Get<engine::Position>(owner)->value;

  const float eyeHeight =
      world.Get<CharacterSettings>(owner)->GetPoseSettings(world.Get<LocomotionState>(owner)->Pose).EyeHeight;
  // Starts from the camera's present height, so when the eye height falls from 1.7 to 1.1 the
  // camera glides down over roughly PoseChangeTime. The velocity has to last between updates for
  // that.
  const float height = engine::SmoothDamp(camera->LocalPosition().y, eyeHeight, state.EyeHeightVelocity,
                                          representation->PoseChangeTime(), seconds);
  // Comes before SwayArms, which reads the camera's new rotation.
  camera->SetLocalPose({0, height, 0}, Quat::Euler(aiming.ViewPitch, aiming.ViewYaw, 0));

  engine::Transform* arms = representation->ArmsTransform();
  engine::Transform* weapon = representation->WeaponTransform();
  if (arms) {
    SwayArms(*arms, camera->Rotation(), *representation, state, seconds);
    // Local coordinates are copied as they are, so the arms meet the camera only if their parents
    // coincide.
    arms->SetLocalPosition(camera->LocalPosition());
    if (weapon) weapon->SetLocalRotation(Quat::Euler(aiming.LocalAimOffsetPitch, aiming.LocalAimOffsetYaw, 0));
  }
  // The flag is touched only when a transform is missing, so a visual logs this once and not in
  // every update. If both are missing, the message names the arms.
  if ((arms && weapon) || std::exchange(state.IsErrorReported, true)) return;
  kLog.Error(arms ? "Can't find weaponTransform for character {Name}" : "Can't find armsTransform for character {Name}",
             figure->Name());
}

}  // namespace battle
