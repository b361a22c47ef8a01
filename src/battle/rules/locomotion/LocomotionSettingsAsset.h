#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/rules/state/LocomotionState.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

// How fast characters of one kind move in each pose, how high they jump, and how they get on ladders.
class LocomotionSettingsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(LocomotionSettingsAsset)

  struct PoseSettings {
    ENGINE_RECORD(PoseSettings)
    LocomotionPose Pose{};
    LocomotionPoseSettings::Settings Settings;
  };

  LocomotionSettings GetSettings() const;
  const std::vector<PoseSettings>& GetPoseSettings() const { return _poseSettings; }

 private:
  float _moveSpeedThreshold = 0.001f;
  float _groundFriction = 13;
  float _groundAcceleration = 15;
  float _airFriction = 1;
  float _airAcceleration = 0.5f;
  float _minHeightToFall = 0.3f;
  float _startClimbLadderDurationBottom = 0.5f;
  float _finishClimbLadderDurationBottom = 0.5f;
  float _startClimbLadderDurationTop = 0.5f;
  float _finishClimbLadderDurationTop = 0.5f;
  float _ladderClimbingPointsHeightDelta = 0.333f;
  float _jumpAscentHeight = 1;
  float _jumpAscentDuration = 0.2f;
  float _jumpSpeedMultiplier = 1.25f;
  float _landingTouchDuration = 0.05f;
  float _landingFullDuration = 0.4f;
  std::vector<PoseSettings> _poseSettings;  // poses that aren't listed are as Stand
};

// On the template of a character's entity: adds all components that its movement needs.
class LocomotionAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(LocomotionAuthoring)
  void Convert(engine::ConvertContext& context) override;

  // Without an asset, the character moves, but jumps weakly.
  static LocomotionSettings CreateLocomotionSettings(const LocomotionSettingsAsset* asset);
  // None without an asset or its settings for Stand, which is logged with that name: such a character can't be moved.
  static std::optional<LocomotionPoseSettings> CopyPoseSettings(const std::string& objectName,
                                                                const LocomotionSettingsAsset* asset);

 private:
  engine::AssetRef<LocomotionSettingsAsset> _settings;
};

}  // namespace battle
