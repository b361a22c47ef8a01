/*
 * Turns the movement settings that designers fill in into the components of a character's entity.
 * The Describe functions register the fields, GetSettings copies the plain values, and
 * CopyPoseSettings spreads the listed poses over a table with a place for every pose. Convert
 * joins these with blank input, state and result components. Missing settings are replaced where
 * that is possible; without the Stand pose the pose table is left out, and the movement systems
 * then pass the character by.
 */
#include "battle/rules/locomotion/LocomotionSettingsAsset.h"

#include <algorithm>

#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/locomotion/Ladders.h"
#include "engine/bridge/Conversion.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("LocomotionAuthoring");
// Holds even if an asset says 0, so that the test against the threshold can still bring a
// character to a full stop.
constexpr float kLowestMoveSpeedThreshold = 0.001f;

// The first entry wins if a pose is listed twice. The pointer leads into the asset's own list, so
// it is good only while that list stays unchanged.
const LocomotionPoseSettings::Settings* TryFindPoseSettings(const LocomotionSettingsAsset& asset, LocomotionPose pose) {
  const auto found = std::ranges::find(asset.GetPoseSettings(), pose, &LocomotionSettingsAsset::PoseSettings::Pose);
  return found == asset.GetPoseSettings().end() ? nullptr : &found->Settings;
}

}  // namespace

void Describe(engine::TypeBuilder<LocomotionPose>& t) {
  // MaxPose gets no name, since it serves as the size of the pose table and not as a pose.
  t.Value("Stand", LocomotionPose::Stand).Value("Crouch", LocomotionPose::Crouch);
  t.Value("ClimbLadder", LocomotionPose::ClimbLadder).Value("Prone", LocomotionPose::Prone);
}
void LocomotionPoseSettings::Data::Describe(engine::TypeBuilder<Data>& t) {
  t.Field("MoveSpeed", &Data::MoveSpeed);
  t.Field("RotationSpeed", &Data::RotationSpeed);
}
void LocomotionPoseSettings::Settings::Describe(engine::TypeBuilder<Settings>& t) {
  t.Field("ColliderHeight", &Settings::ColliderHeight);
  t.Field("ColliderRadius", &Settings::ColliderRadius);
  t.Field("ColliderCenter", &Settings::ColliderCenter);
  t.Field("FreeData", &Settings::FreeData);
  t.Field("StrafeData", &Settings::StrafeData);
}
void LocomotionSettingsAsset::PoseSettings::Describe(engine::TypeBuilder<PoseSettings>& t) {
  t.Field("Pose", &PoseSettings::Pose);
  t.Field("Settings", &PoseSettings::Settings);
}
void LocomotionSettingsAsset::Describe(engine::TypeBuilder<LocomotionSettingsAsset>& t) {
  using Asset = LocomotionSettingsAsset;
  t.Base<SettingsAsset>();
  t.Field("_moveSpeedThreshold", &Asset::_moveSpeedThreshold);
  t.Field("_groundFriction", &Asset::_groundFriction);
  t.Field("_groundAcceleration", &Asset::_groundAcceleration);
  t.Field("_airFriction", &Asset::_airFriction);
  t.Field("_airAcceleration", &Asset::_airAcceleration);
  t.Field("_minHeightToFall", &Asset::_minHeightToFall);
  t.Field("_startClimbLadderDurationBottom", &Asset::_startClimbLadderDurationBottom);
  t.Field("_finishClimbLadderDurationBottom", &Asset::_finishClimbLadderDurationBottom);
  t.Field("_startClimbLadderDurationTop", &Asset::_startClimbLadderDurationTop);
  t.Field("_finishClimbLadderDurationTop", &Asset::_finishClimbLadderDurationTop);
  t.Field("_ladderClimbingPointsHeightDelta", &Asset::_ladderClimbingPointsHeightDelta);
  t.Field("_jumpAscentHeight", &Asset::_jumpAscentHeight);
  t.Field("_jumpAscentDuration", &Asset::_jumpAscentDuration);
  t.Field("_jumpSpeedMultiplier", &Asset::_jumpSpeedMultiplier);
  t.Field("_landingTouchDuration", &Asset::_landingTouchDuration);
  t.Field("_landingFullDuration", &Asset::_landingFullDuration);
  t.Field("_poseSettings", &Asset::_poseSettings);
}

LocomotionSettings LocomotionSettingsAsset::GetSettings() const {
  // The values are copied as they are, apart from the threshold. Designated initializers must stay
  // in the order in which LocomotionSettings declares its fields.
  return {.MoveSpeedThreshold = std::max(_moveSpeedThreshold, kLowestMoveSpeedThreshold),
          .GroundFriction = _groundFriction,
          .GroundAcceleration = _groundAcceleration,
          .AirFriction = _airFriction,
          .AirAcceleration = _airAcceleration,
          .MinHeightToFall = _minHeightToFall,
          .JumpAscentHeight = _jumpAscentHeight,
          .JumpAscentDuration = _jumpAscentDuration,
          .JumpSpeedMultiplier = _jumpSpeedMultiplier,
          .LandingTouchDuration = _landingTouchDuration,
          .LandingFullDuration = _landingFullDuration,
          .StartClimbLadderDurationBottom = _startClimbLadderDurationBottom,
          .StartClimbLadderDurationTop = _startClimbLadderDurationTop,
          .FinishClimbLadderDurationBottom = _finishClimbLadderDurationBottom,
          .FinishClimbLadderDurationTop = _finishClimbLadderDurationTop,
          .LadderClimbingPointsHeightDelta = _ladderClimbingPointsHeightDelta};
}

void LocomotionAuthoring::Describe(engine::TypeBuilder<LocomotionAuthoring>& t) {
  t.Base<Component>();
  t.Field("_settings", &LocomotionAuthoring::_settings);
}

void LocomotionAuthoring::Convert(engine::ConvertContext& context) {
  const engine::Pose pose = context.Object().GetTransform().WorldPose();
  // The ladder data and the impact state aren't part of the movement systems' query, yet those
  // systems read them without a check, so they have to be added together with the rest.
  context.Add(LocomotionInput());
  context.Add(LocomotionState());
  context.Add(LadderLocomotionData());
  context.Add(LocomotionImpactState());
  context.Add(CreateLocomotionSettings(_settings.Get()));
  // The query of the movement systems asks for LocomotionPoseSettings, so a character without them
  // keeps its other components but isn't moved.
  if (const auto poses = CopyPoseSettings(context.Object().Name(), _settings.Get())) context.Add(*poses);
  // A freely moving character without input keeps the rotation of its last request. Starting from
  // the placed rotation keeps it from turning away on its own in the first ticks.
  context.Add(MovementRequest{.StartPosition = pose.position, .Rotation = pose.rotation});
  context.Add(MoveResult());
}

LocomotionSettings LocomotionAuthoring::CreateLocomotionSettings(const LocomotionSettingsAsset* asset) {
  // The defaults of a fresh asset stand in for a missing one.
  LocomotionSettings settings = asset ? asset->GetSettings() : LocomotionSettingsAsset().GetSettings();
  if (!asset) {
    // With the default height of 1 m, an ascent of 1 s makes a gravity of -2 and a start at 2 m/s,
    // against -50 and 10 m/s with the default 0.2 s. A multiplier of 1 adds no speed in the air.
    settings.JumpAscentDuration = settings.JumpSpeedMultiplier = 1;
    // With both equal, the landing lasts no longer than it takes to lose the speed.
    settings.LandingTouchDuration = settings.LandingFullDuration = 0.1f;
  }
  return settings;
}

std::optional<LocomotionPoseSettings> LocomotionAuthoring::CopyPoseSettings(const std::string& objectName,
                                                                            const LocomotionSettingsAsset* asset) {
  if (!asset) {
    kLog.Error("{Name} has no locomotion settings", objectName);
    return {};
  }
  const LocomotionPoseSettings::Settings* stand = TryFindPoseSettings(*asset, LocomotionPose::Stand);
  // Stand is required because it fills in for the poses that aren't listed.
  if (!stand) {
    kLog.Error("The locomotion settings of {Name} lack the required pose {Pose}", objectName, "Stand");
    return {};
  }
  LocomotionPoseSettings poses;
  // The index is taken as the pose's value, so the poses must count up from 0 without gaps, with
  // MaxPose last. If an asset lists Stand and Crouch, places 2 and 3 get copies of Stand, and Get
  // finds usable settings for each pose.
  for (size_t i = 0; i < poses.Poses.size(); ++i) {
    const auto* own = TryFindPoseSettings(*asset, static_cast<LocomotionPose>(i));
    poses.Poses[i] = own ? *own : *stand;
  }
  return poses;
}

}  // namespace battle
