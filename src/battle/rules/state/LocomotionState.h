#pragma once

#include <array>
#include <cstdint>

#include "engine/math/Types.h"
#include "engine/types/TypeInfo.h"

namespace engine {
class LayoutRegistry;
}

// How characters move. In every tick their control writes a LocomotionInput; from it follow the state, the movement
// request and its result, in this order. All structs here are components of the character.
namespace battle {

enum class LocomotionMode : int32_t { None = 0, Walk = 1, Run = 2, Sprint = 4 };
enum class LocomotionMoveType : int32_t {
  Free = 0,   // the body turns in the direction of movement
  Strafe = 1  // the body keeps facing the view's direction
};
enum class LocomotionPose : int32_t { Stand = 0, Crouch = 1, ClimbLadder = 2, Prone = 3, MaxPose = 4 };
void Describe(engine::TypeBuilder<LocomotionPose>& t);
enum class LocomotionPhase : int32_t {
  OnGround = 0,
  Jump = 1,
  InAir = 2,
  Landing = 3,
  StartClimbLadder = 4,
  ClimbLadder = 5,
  FinishClimbLadder = 6
};
enum class LocomotionAction : int32_t { None = 0, Jump = 1, ClimbLadder = 2 };
enum class SupportGroundState : uint32_t {
  Unsupported = 0,
  Sliding = 1,  // the ground is too steep to stand on
  Supported = 2
};

namespace LocomotionUtils {

constexpr bool IsOnGround(LocomotionPhase phase) {
  return phase == LocomotionPhase::OnGround || phase == LocomotionPhase::Landing;
}
constexpr bool IsOnLadder(LocomotionPhase phase) {
  return phase >= LocomotionPhase::StartClimbLadder && phase <= LocomotionPhase::FinishClimbLadder;
}

}  // namespace LocomotionUtils

// The movement that the character wants. Each world calculates it.
struct LocomotionInput {
  engine::Vec2 InputVelocity;  // x to the right of the view, y ahead; length 1 at most
  float LookYaw = 0;           // degrees
  float MoveSpeed = 0;         // factor for the base speed of the pose
  float JumpHeightModifier = 0;
  LocomotionMoveType DesiredMoveType{};
  LocomotionPose DesiredPose{};
  LocomotionAction DesiredAction{};
  LocomotionMode DesiredMode{};
};

// Predicted by the character's own client, interpolated by others. Speeds are in metres a second.
struct LocomotionState {
  engine::Vec3 CurrentVelocity;
  float CurrentMaxMoveSpeed = 0;
  float CurrentSpeedModifier = 0;
  // For the character's animations.
  engine::Vec2 AnimatorLocalVelocity;  // x to the right of the body, y ahead
  float AnimatorVelocityMagnitude = 0;
  float AnimatorMoveSpeedModifier = 0;
  LocomotionMoveType MoveType{};
  LocomotionPose Pose{};
  LocomotionPhase Phase{};
  uint32_t PhaseStartTick = 0;
  bool IsLegDisabled = false;

  // The fields from here on aren't sent. In the air, the last four keep their values from the ground.
  battle::SupportGroundState SupportGroundState{};
  LocomotionAction Action{};
  LocomotionMode Mode{};
  float MoveSpeedThreshold = 0;
  float JumpGravity = 0;
  float JumpAscentDuration = 0;  // seconds
  engine::Quat LastInputDirection;
  engine::Vec3 LastInputVelocity;
  float FullSpeedModifier = 0;

  bool IsOnGround() const { return LocomotionUtils::IsOnGround(Phase); }
};

// A push that moves the character.
struct LocomotionImpactState {
  engine::Vec2 ImpactLocalVelocity;  // relative to LastInputDirection: x to the right, y ahead
  float Deceleration = 0;            // after TickEnded, in m/s²
  uint32_t TickEnded = 0;
  // The fields below aren't sent.
  uint32_t TickStarted = 0;
  bool IsAffecting = false;

  engine::Vec3 ImpactVelocity() const { return {ImpactLocalVelocity.x, 0, ImpactLocalVelocity.y}; }
};

// --- Design data, the same for a character's whole life

struct LocomotionSettings {
  float MoveSpeedThreshold = 0;  // a character that wants to go slower stands still
  float GroundFriction = 0;      // a second
  float GroundAcceleration = 0;
  float AirFriction = 0;
  float AirAcceleration = 0;
  float MinHeightToFall = 0;  // metres
  float JumpAscentHeight = 0;
  float JumpAscentDuration = 0;  // seconds
  float JumpSpeedMultiplier = 0;
  float LandingTouchDuration = 0;  // in this time landing takes the jump speed away
  float LandingFullDuration = 0;
  float StartClimbLadderDurationBottom = 0;
  float StartClimbLadderDurationTop = 0;
  float FinishClimbLadderDurationBottom = 0;
  float FinishClimbLadderDurationTop = 0;
  float LadderClimbingPointsHeightDelta = 0;  // from rung to rung
};

struct LocomotionPoseSettings {
  struct Data {
    ENGINE_RECORD(Data)
    float MoveSpeed = 0;
    float RotationSpeed = 0;  // part of the remaining turn a second
  };
  struct Settings {
    ENGINE_RECORD(Settings)
    float ColliderHeight = 0;
    float ColliderRadius = 0;
    engine::Vec3 ColliderCenter;  // relative to the character's position
    Data FreeData;
    Data StrafeData;
  };

  std::array<Settings, static_cast<size_t>(LocomotionPose::MaxPose)> Poses;

  const Settings& Get(LocomotionPose pose) const { return Poses.at(static_cast<size_t>(pose)); }
};

void RegisterLocomotionLayouts(engine::LayoutRegistry& layouts);

}  // namespace battle
