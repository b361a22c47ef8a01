#pragma once

#include <array>
#include <cstdint>

#include "engine/math/Types.h"

namespace engine {
class LayoutRegistry;
}

// How characters move. In every tick their control writes a LocomotionInput; out of it the state, the movement request
// and its result come one after the other. All of these are components of the character.
namespace battle {

enum class LocomotionMode : int32_t { None = 0, Walk = 1, Run = 2, Sprint = 4 };
enum class LocomotionMoveType : int32_t {
  Free = 0,   // the body turns to where it goes
  Strafe = 1  // it keeps facing where it looks
};
enum class LocomotionPose : int32_t { Stand = 0, Crouch = 1, ClimbLadder = 2, Prone = 3, MaxPose = 4 };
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

// What the character wants. Each world works it out by itself.
struct LocomotionInput {
  engine::Vec2 InputVelocity;  // x to the right of where it looks, y ahead; 1 at most
  float LookYaw = 0;           // degrees
  float MoveSpeed = 0;         // times the base speed of the pose
  float JumpHeightModifier = 0;
  LocomotionMoveType DesiredMoveType{};
  LocomotionPose DesiredPose{};
  LocomotionAction DesiredAction{};
  LocomotionMode DesiredMode{};
};

// Played ahead by the character's own client, and shown by the others. Speeds are in metres a second.
struct LocomotionState {
  engine::Vec3 CurrentVelocity;
  float CurrentMaxMoveSpeed = 0;
  float CurrentSpeedModifier = 0;
  // For its animations.
  engine::Vec2 AnimatorLocalVelocity;  // x to the right of the body, y ahead
  float AnimatorVelocityMagnitude = 0;
  float AnimatorMoveSpeedModifier = 0;
  LocomotionMoveType MoveType{};
  LocomotionPose Pose{};
  LocomotionPhase Phase{};
  uint32_t PhaseStartTick = 0;
  bool IsLegDisabled = false;

  // The rest isn't sent. The last four come from the last moment on the ground, for the way through the air.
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

// Something pushes the character away.
struct LocomotionImpactState {
  engine::Vec2 ImpactLocalVelocity;  // against LastInputDirection: x to the right, y ahead
  float Deceleration = 0;            // from the end on, in m/s²
  uint32_t TickEnded = 0;
  // Not sent.
  uint32_t TickStarted = 0;
  bool IsAffecting = false;

  engine::Vec3 ImpactVelocity() const { return {ImpactLocalVelocity.x, 0, ImpactLocalVelocity.y}; }
};

// --- By design, the same for a character's whole life

struct LocomotionSettings {
  float MoveSpeedThreshold = 0;  // who wants to go slower stands still
  float GroundFriction = 0;      // a second
  float GroundAcceleration = 0;
  float AirFriction = 0;
  float AirAcceleration = 0;
  float MinHeightToFall = 0;  // metres
  float JumpAscentHeight = 0;
  float JumpAscentDuration = 0;  // seconds
  float JumpSpeedMultiplier = 0;
  float LandingTouchDuration = 0;  // takes the speed away
  float LandingFullDuration = 0;
  float StartClimbLadderDurationBottom = 0;
  float StartClimbLadderDurationTop = 0;
  float FinishClimbLadderDurationBottom = 0;
  float FinishClimbLadderDurationTop = 0;
  float LadderClimbingPointsHeightDelta = 0;  // from rung to rung
};

struct LocomotionPoseSettings {
  struct Data {
    float MoveSpeed = 0;
    float RotationSpeed = 0;  // part of the way a second
  };
  struct Settings {
    float ColliderHeight = 0;
    float ColliderRadius = 0;
    engine::Vec3 ColliderCenter;  // from the character's position
    Data FreeData;
    Data StrafeData;
  };

  std::array<Settings, static_cast<size_t>(LocomotionPose::MaxPose)> Poses;

  const Settings& Get(LocomotionPose pose) const { return Poses.at(static_cast<size_t>(pose)); }
};

void RegisterLocomotionLayouts(engine::LayoutRegistry& layouts);

}  // namespace battle
