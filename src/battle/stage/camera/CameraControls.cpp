/*
 * Works out where each kind of character camera wants to be and how far it must move to stay clear
 * of walls. The authoring components give an entity the data that the query of its system asks
 * for. The orbital and the follow system write the wanted pose and the look-at points; the
 * collision system reads both to fill the correction, so these two are placed before it. The
 * first-person and sight cameras take their pose from the eyes instead. A camera whose target has
 * no position keeps its last pose.
 */
#include "battle/stage/camera/CameraControls.h"

#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

using engine::Entity;
using engine::Quat;
using engine::Vec3;

// Makes the entity a camera whose pose is copied to the component's object.
void AddCamera(engine::ConvertContext& context, engine::Component& component) {
  context.Add<CameraTarget>();
  context.Add<CameraTransform>();
  context.Add<CameraCorrection>();
  context.Add<CameraLookAt>();
  // This reference names the object to which CopyToObject applies; the two belong together.
  context.Add(engine::Ref<engine::Transform>(&component.GetTransform()));
  context.Add<engine::CopyToObject>();
}

// Returns the part of `way` that is covered in a frame, when 99 % of the way take `duration` seconds.
float Damp(float way, float duration, float frame) {
  constexpr float kEpsilon = 0.0001f;
  // The natural logarithm of 100: after `duration` seconds exp(-kLn100) = 0.01 of the way is left.
  // With a duration of 1 s, a frame of 0.1 s covers 1 - exp(-0.46) = 37 % of the way. Two frames
  // of 0.05 s cover just as much, so the movement doesn't depend on the frame rate.
  constexpr float kLn100 = 4.60517f;
  // A duration of zero means no delay, and must not reach the division below. A tiny rest is
  // covered at once, so that the movement ends exactly at its goal.
  if (duration < kEpsilon || std::abs(way) < kEpsilon) return way;
  return frame < kEpsilon ? 0 : way * (1 - std::exp(-kLn100 * frame / duration));
}
// Damps the axes separately, so that the camera can lag more in one direction than in another.
Vec3 Damp(Vec3 way, Vec3 duration, float frame) {
  return {Damp(way.x, duration.x, frame), Damp(way.y, duration.y, frame), Damp(way.z, duration.z, frame)};
}

// Blending two level rotations that differ in both yaw and pitch can give one that is tilted.
// Setting the roll to zero keeps the horizon level.
Quat WithoutRoll(const Quat& rotation) {
  const Vec3 angles = engine::EulerAngles(rotation);
  return Quat::Euler(angles.x, angles.y, 0);
}

// Returns the point that follows the target with the camera's damping.
Vec3 Follow(const OrbitalCameraControl& control, Vec3 target, Vec3 offset, const Quat& rotation, float frame) {
  // In the first frame there is no earlier position, and the camera would otherwise glide in from
  // wherever the field happens to point.
  if (!control.PrevPositionIsValid) return target;
  const bool isAway = offset.x >= 1e-5f || offset.y >= 1e-5f || offset.z >= 1e-5f;
  const Quat axes = isAway ? Quat::LookRotation(offset) : rotation;
  // The way is expressed in the chosen axes, because the three damping times apply to those and
  // not to the world's axes. The damped part is turned back below.
  const Vec3 way = engine::Rotate(engine::Inverse(axes), target - control.PrevTargetPosition);
  return control.PrevTargetPosition + engine::Rotate(axes, Damp(way, control.PositionDamping, frame));
}

}  // namespace

// --- OrbitalCameraControl

void OrbitalCameraControlAuthoring::Describe(engine::TypeBuilder<OrbitalCameraControlAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("Right", &OrbitalCameraControlAuthoring::Right);
  t.Field("Height", &OrbitalCameraControlAuthoring::Height);
  t.Field("Distance", &OrbitalCameraControlAuthoring::Distance);
  t.Field("XDamping", &OrbitalCameraControlAuthoring::XDamping);
  t.Field("YDamping", &OrbitalCameraControlAuthoring::YDamping);
  t.Field("ZDamping", &OrbitalCameraControlAuthoring::ZDamping);
  t.Field("RotationDamping", &OrbitalCameraControlAuthoring::RotationDamping);
}
void OrbitalCameraControlAuthoring::Convert(engine::ConvertContext& context) {
  AddCamera(context, *this);
  context.Add<CameraInput>();
  // The distance is entered as a positive number and negated here, as forward is +z: a Distance of
  // 3 puts the camera at z = -3, behind the character.
  context.Add(OrbitalCameraControl{.Offset = {Right, Height, -Distance},
                                   .PositionDamping = {XDamping, YDamping, ZDamping},
                                   .RotationDamping = RotationDamping});
}

void OrbitalCameraControlSystem::Describe(engine::TypeBuilder<OrbitalCameraControlSystem>& t) {
  t.Base<engine::System>();
}
void OrbitalCameraControlSystem::Place(engine::SystemPlace& p) {
  p.In("CameraUpdateSystemGroup").Before("CameraCollisionSystem");
}

void OrbitalCameraControlSystem::OnCreate() {
  _cameras = NewQuery().All<CameraInput, CameraTarget, CameraTransform, OrbitalCameraControl, CameraLookAt>();
}

void OrbitalCameraControlSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const float frame = world.Time().delta;
  Each(_cameras, [&](Entity camera) {
    const Entity target = world.Get<CameraTarget>(camera)->Entity;
    // Also skips the damping state, so the camera resumes from its last followed position when the
    // target has one again.
    if (!world.Has<engine::Position>(target)) return;
    const CameraInput& input = *world.Get<CameraInput>(camera);
    auto& transform = *world.Get<CameraTransform>(camera);
    auto& control = *world.Get<OrbitalCameraControl>(camera);

    const Quat desired = Quat::Euler(input.LookPitch, input.LookYaw, 0);
    // Damp(1, ...) gives the share of the remaining turn for this frame, which is what Slerp
    // expects. With a RotationDamping of 0 it is 1, and the camera turns at once.
    const Quat rotation =
        WithoutRoll(engine::Slerp(transform.Rotation, desired, Damp(1, control.RotationDamping, frame)));
    const Vec3 height = {0, control.Offset.y, 0};
    // Only the parts to the side and backwards turn with the view. The height is added afterwards,
    // so it stays vertical when the player looks up or down.
    const Vec3 offset = engine::Rotate(rotation, {control.Offset.x, 0, control.Offset.z}) + height;
    const Vec3 position = engine::PoseOf(world, target).position;
    // Follow reads PrevPositionIsValid to recognise the first frame, so the flag may be set only
    // after this call. The result is stored without the offset; otherwise turning the view would
    // be damped a second time as movement.
    control.PrevTargetPosition = Follow(control, position, offset, rotation, frame);
    control.PrevPositionIsValid = true;
    transform = {control.PrevTargetPosition + offset, rotation};

    // The look-at points use the character's present position and not the delayed one, so the
    // collision test starts from where the character really is.
    const Vec3 centre = position + height;
    *world.Get<CameraLookAt>(camera) = {centre + engine::Rotate(rotation, {control.Offset.x, 0, 0}), centre};
  });
}

// --- FollowTargetCamera

void FollowTargetCameraAuthoring::Describe(engine::TypeBuilder<FollowTargetCameraAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_point", &FollowTargetCameraAuthoring::_point);
}
void FollowTargetCameraAuthoring::Convert(engine::ConvertContext& context) {
  AddCamera(context, *this);
  context.Add(FollowTargetCamera{_point});
}

void FollowTargetCameraSystem::Describe(engine::TypeBuilder<FollowTargetCameraSystem>& t) {
  t.Base<engine::System>();
}
void FollowTargetCameraSystem::Place(engine::SystemPlace& p) {
  p.In("CameraUpdateSystemGroup").Before("CameraCollisionSystem");
}

void FollowTargetCameraSystem::OnCreate() {
  _cameras = NewQuery().All<CameraTarget, FollowTargetCamera, CameraTransform, CameraLookAt>();
}

void FollowTargetCameraSystem::OnUpdate() {
  constexpr float kHeight = 2;  // metres above the ground, from where the camera sees a lying character beside a wall
  engine::World& world = GetWorld();
  Each(_cameras, [&](Entity camera) {
    const auto* place = world.Get<engine::Position>(world.Get<CameraTarget>(camera)->Entity);
    if (!place) return;
    const engine::Transform* point = world.Get<FollowTargetCamera>(camera)->Point.Get();
    // Writes the translation alone; the rotation keeps the value it had. If the point is null, the
    // character's position takes its place.
    world.Get<CameraTransform>(camera)->Translation = point ? point->Position() : place->value;
    // This camera has no shoulder side, so both points are the same. In the collision system a
    // single line, from here to the camera, then decides whether it is hidden.
    const Vec3 above = place->value + Vec3{0, kHeight, 0};
    *world.Get<CameraLookAt>(camera) = {above, above};
  });
}

// --- FirstPersonCamera

void FirstPersonCameraAuthoring::Describe(engine::TypeBuilder<FirstPersonCameraAuthoring>& t) {
  t.Base<engine::Component>();
}
void FirstPersonCameraAuthoring::Convert(engine::ConvertContext& context) {
  AddCamera(context, *this);
  // The reference to the eyes is still null here, and the system passes over the camera until it
  // is filled.
  context.Add<FirstPersonCamera>();
}

void FirstPersonCameraSystem::Describe(engine::TypeBuilder<FirstPersonCameraSystem>& t) {
  t.Base<engine::System>();
}
void FirstPersonCameraSystem::Place(engine::SystemPlace& p) {
  p.In("CameraUpdateSystemGroup");
}

void FirstPersonCameraSystem::OnCreate() {
  _cameras = NewQuery().All<CameraTarget, FirstPersonCamera, CameraTransform>();
}

void FirstPersonCameraSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_cameras, [&](Entity camera) {
    const auto* place = world.Get<engine::Position>(world.Get<CameraTarget>(camera)->Entity);
    const engine::Transform* eyes = world.Get<FirstPersonCamera>(camera)->CameraTransform.Get();
    // The local position is added without being turned or scaled, so the sum is the place of the
    // eyes only while their parent stands at the character's position with its axes along the
    // world's.
    if (place && eyes) *world.Get<CameraTransform>(camera) = {place->value + eyes->LocalPosition(), eyes->Rotation()};
  });
}

// --- AimDownSightCamera

void AimDownSightCameraAuthoring::Describe(engine::TypeBuilder<AimDownSightCameraAuthoring>& t) {
  t.Base<engine::Component>();
}
void AimDownSightCameraAuthoring::Convert(engine::ConvertContext& context) {
  // The system's query also needs CameraEnabled and VirtualCameraLink, which aren't added here.
  // CameraEnabledAuthoring adds both.
  AddCamera(context, *this);
  context.Add<AimDownSightCamera>();
  context.Add<AimDownSightCameraState>();
}

void AimDownSightCameraSystem::Describe(engine::TypeBuilder<AimDownSightCameraSystem>& t) {
  t.Base<engine::System>();
}
void AimDownSightCameraSystem::Place(engine::SystemPlace& p) {
  p.In("CameraUpdateSystemGroup");
}

// Magnification divides the tangent of half the angle, not the angle itself: 60 degrees at 2x
// gives atan(0.577 / 2) * 2 = 32.2 degrees, not 30. Values below 1 count as 1, so a magnification
// of 0 returns the base angle and doesn't divide by zero.
float AimDownSightCameraSystem::CalculateZoomedFov(float baseFov, float magnification) {
  // Turns a full angle in degrees into half of it in radians; dividing by it goes back.
  constexpr float kHalfRadians = 0.017453292f / 2;
  return std::atan(std::tan(baseFov * kHalfRadians) / std::max(magnification, 1.0f)) / kHalfRadians;
}

void AimDownSightCameraSystem::OnCreate() {
  _cameras = NewQuery()
                 .All<CameraTarget, CameraEnabled, AimDownSightCamera, AimDownSightCameraState, CameraTransform>()
                 .All<VirtualCameraLink>();
}

void AimDownSightCameraSystem::OnUpdate() {
  constexpr float kZoomTime = 0.15f;  // seconds
  engine::World& world = GetWorld();
  Each(_cameras, [&](Entity camera) {
    const AimDownSightCamera& sight = *world.Get<AimDownSightCamera>(camera);
    const auto* place = world.Get<engine::Position>(world.Get<CameraTarget>(camera)->Entity);
    const engine::Transform* eyes = sight.CameraTransform.Get();
    if (!place || !eyes) return;
    // Chains the poses from the outside in: the eyes in the world, then the weapon relative to the
    // eyes. The order of the factors matters. The sight point is carried through the result, and
    // the roll is multiplied on the right so that it turns about the weapon's own axis.
    const engine::Pose weapon =
        engine::Pose{place->value + eyes->LocalPosition(), eyes->Rotation()} * sight.WeaponAttachPoint;
    *world.Get<CameraTransform>(camera) = {engine::TransformPoint(weapon, sight.SightPoint),
                                           weapon.rotation * Quat::Euler(0, 0, sight.ViewRollOffset)};

    engine::VirtualCamera* shown = world.Get<VirtualCameraLink>(camera)->VirtualCamera.Get();
    // The pose is already written at this point; without a virtual camera only the zoom is left
    // out.
    if (!shown) return;
    // The angle is also updated while the camera is off. It then returns to FromFov, from where
    // the next zoom starts.
    const float target = world.Get<CameraEnabled>(camera)->Value
                             ? CalculateZoomedFov(sight.BaseFov, sight.Magnification)
                             : sight.FromFov;
    // Starts from the angle now shown, so a zoom that is reversed halfway doesn't jump. The
    // velocity has to last from frame to frame, which is why it is kept in a component.
    shown->SetFieldOfView(engine::SmoothDamp(shown->GetLens().fieldOfView, target,
                                             world.Get<AimDownSightCameraState>(camera)->FovVelocity, kZoomTime,
                                             world.Time().delta));
  });
}

// --- CameraCollision

void CameraCollisionAuthoring::Describe(engine::TypeBuilder<CameraCollisionAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_size", &CameraCollisionAuthoring::_size);
}
void CameraCollisionAuthoring::Convert(engine::ConvertContext& context) {
  context.Add(CameraCollision{_size});
}

void CameraCollisionSystem::Describe(engine::TypeBuilder<CameraCollisionSystem>& t) {
  t.Base<engine::System>();
}
void CameraCollisionSystem::Place(engine::SystemPlace& p) {
  p.In("CameraUpdateSystemGroup");
}

void CameraCollisionSystem::OnCreate() {
  _cameras = NewQuery().All<CameraTransform, CameraLookAt, CameraCollision, CameraCorrection>();
}

void CameraCollisionSystem::OnUpdate() {
  // Rays also stop at camera blockers, while the push at the end considers the map alone: a
  // blocker can bring the camera forward but doesn't push it aside.
  constexpr engine::CollisionFilter kRays = {
      .belongsTo = CollisionCategory::kQueries,
      .collidesWith = CollisionCategory::kMap | CollisionCategory::kCameraBlockers};
  // With a size of 0.1 and a wall 0.04 m away, the push is 0.06 m along the wall's normal.
  constexpr engine::CollisionFilter kWalls = {.collidesWith = CollisionCategory::kMap};
  engine::World& world = GetWorld();
  const engine::CollisionWorld& collisions = world.Physics().Collisions();
  Each(_cameras, [&](Entity entity) {
    const Vec3 camera = world.Get<CameraTransform>(entity)->Translation;
    const CameraLookAt& lookAt = *world.Get<CameraLookAt>(entity);
    const float size = world.Get<CameraCollision>(entity)->Size;
    Vec3& correction = world.Get<CameraCorrection>(entity)->Translation;
    // The wanted pose doesn't contain the last correction, so this one is built from zero and
    // doesn't add up over the frames.
    correction = {};

    // Moves the camera in front of an obstacle between it and the character. An obstacle that hides only one of the two
    // points is thin, and soon out of the way.
    engine::CollisionHit hit;
    const bool isHidden = collisions.CastRay(lookAt.Position, lookAt.CenteredPosition, kRays, hit) ||
                          collisions.CastRay(lookAt.Position, camera, kRays, hit);
    // This ray must be the last one cast, as its hit is used below. If the camera is 4 m from the
    // centred point and the wall 2.5 m, a size of 0.1 moves the camera 1.5 + 0.1 = 1.6 m forward,
    // to 2.4 m, just in front of the wall.
    if (isHidden && collisions.CastRay(lookAt.CenteredPosition, camera, kRays, hit))
      correction =
          engine::Normalize(lookAt.CenteredPosition - camera) * (engine::Distance(hit.position, camera) + size);

    // Walls that are too near push the camera away.
    if (collisions.Distance(camera + correction, size, kWalls, hit)) correction += hit.normal * (size - hit.fraction);
  });
}

}  // namespace battle
