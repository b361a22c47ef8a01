#pragma once

#include "engine/entity/System.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

// How the cameras of a character follow it.
namespace battle {

// Turns the camera around the character's shoulder, with a small delay.
struct OrbitalCameraControl {
  engine::Vec3 Offset;           // to the right of the character, up, and backwards
  engine::Vec3 PositionDamping;  // seconds to catch up, along the camera's axes
  float RotationDamping = 0;
  engine::Vec3 PrevTargetPosition;  // the delayed position
  bool PrevPositionIsValid = false;
};

class OrbitalCameraControlAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(OrbitalCameraControlAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  float Right = 0;
  float Height = 0;
  float Distance = 0;
  float XDamping = 1;
  float YDamping = 1;
  float ZDamping = 1;
  float RotationDamping = 1;
};

class OrbitalCameraControlSystem final : public engine::System {
 public:
  ENGINE_TYPE(OrbitalCameraControlSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _cameras;
};

// Puts the camera where the character is, or at a point that moves with him.
struct FollowTargetCamera {
  engine::Ref<engine::Transform> Point;
};

class FollowTargetCameraAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(FollowTargetCameraAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  engine::Ref<engine::Transform> _point;  // null: the character's position
};

class FollowTargetCameraSystem final : public engine::System {
 public:
  ENGINE_TYPE(FollowTargetCameraSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _cameras;
};

// Sees what the character sees. CharacterCameraSyncSystem provides the point in the figure's first-person view.
struct FirstPersonCamera {
  engine::Ref<engine::Transform> CameraTransform;
};

class FirstPersonCameraAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(FirstPersonCameraAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

class FirstPersonCameraSystem final : public engine::System {
 public:
  ENGINE_TYPE(FirstPersonCameraSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _cameras;
};

// Looks through the sight of the character's weapon. CharacterCameraSyncSystem provides all of this.
struct AimDownSightCamera {
  engine::Ref<engine::Transform> CameraTransform;  // the eyes
  float ViewRollOffset = 0;                        // degrees
  engine::Pose WeaponAttachPoint;                  // the weapon's place relative to the eyes
  engine::Vec3 SightPoint;                         // relative to the weapon
  float FromFov = 0;                               // vertical, in degrees: while the camera is off
  float BaseFov = 0;                               // without magnification
  float Magnification = 0;                         // 1 or less: none
};
struct AimDownSightCameraState {
  float FovVelocity = 0;
};

class AimDownSightCameraAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(AimDownSightCameraAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

class AimDownSightCameraSystem final : public engine::System {
 public:
  ENGINE_TYPE(AimDownSightCameraSystem)
  static void Place(engine::SystemPlace& p);
  // Both in degrees.
  static float CalculateZoomedFov(float baseFov, float magnification);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _cameras;
};

// Keeps the camera out of walls.
struct CameraCollision {
  float Size = 0;  // free space around the camera, metres
};

class CameraCollisionAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(CameraCollisionAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  float _size = 0.1f;
};

class CameraCollisionSystem final : public engine::System {
 public:
  ENGINE_TYPE(CameraCollisionSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _cameras;
};

}  // namespace battle
