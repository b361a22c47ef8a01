#pragma once

#include <optional>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace engine {
class Light;
class Transform;
}  // namespace engine

namespace battle {

class LightingRootTag;

// Changes the fog, the light that comes from everywhere, the sky and the sun of a map while clips move its settings:
// from how they were when it was enabled to the settings, as far as the blend factor says. Once disabled, all is as it
// was. The material of the sky must have all values that change: the defaults of its shader are unknown here.
class EnvironmentLightingAnimator final : public engine::Component {
 public:
  ENGINE_TYPE(EnvironmentLightingAnimator)

  struct Settings {
    ENGINE_RECORD(Settings)
    engine::Color FogColor;
    float FogStartDistance = 0;
    float FogEndDistance = 0;
    float SkyboxFogLine = 0;
    float SkyboxFogLineContrast = 0;
    engine::Color NewSkyboxTopColor;
    engine::Color NewSkyboxBottomColor;
    engine::Color NewSkyboxSunColor;
    engine::Vec3 NewSkyboxSunDirection;
    float NewSkyboxSunSize = 0;
    engine::Color NewSkyboxCloudColor;
    float NewSkyboxCloudSpeed = 0;
    float NewSkyboxCloudIntensity = 0;
    engine::Color NewSkyboxFogColor;
    float NewSkyboxFogHeight = 0;
    float NewSkyboxFogSmoothness = 0;
    engine::Color AmbientLightColor;
    engine::Color MainDirectionalLightColor;
    float MainDirectionalLightIntensity = 0;
    float MainDirectionalLightIndirectMultiplier = 0;
    engine::Quat MainDirectionalLightRotation;
  };
  // What of it changes.
  struct AnimateSettings {
    ENGINE_RECORD(AnimateSettings)
    bool AnimateFog = false;  // its colour and distances
    bool AnimateSkyboxFogLine = false;
    bool AnimateSkyboxFogLineContrast = false;
    bool AnimateNewSkyboxTopColor = false;
    bool AnimateNewSkyboxBottomColor = false;
    bool AnimateNewSkyboxSunColor = false;
    bool AnimateNewSkyboxSunDirection = false;
    bool AnimateNewSkyboxSunSize = false;
    bool AnimateNewSkyboxCloudColor = false;
    bool AnimateNewSkyboxCloudSpeed = false;
    bool AnimateNewSkyboxCloudIntensity = false;
    bool AnimateNewSkyboxFogColor = false;
    bool AnimateNewSkyboxFogHeight = false;
    bool AnimateNewSkyboxFogSmoothness = false;
    bool AnimateAmbientLight = false;
    bool AnimateMainDirectionalLightColor = false;
    bool AnimateMainDirectionalLightIntensity = false;
    bool AnimateMainDirectionalLightIndirectMultiplier = false;
    bool AnimateMainDirectionalLightRotation = false;
  };

  // The sun is the first directional light below the root.
  void Setup(const LightingRootTag* lightingRoot);

  void OnEnable() override;
  void OnDisable() override;
  void OnAnimated() override;
  void OnLateUpdate() override;

 private:
  void CaptureInitialSettings();
  void Apply(const Settings& settings) const;

  Settings _settings;
  AnimateSettings _animateSettings;
  float _animatedLerp = 1;
  engine::Ref<engine::Transform>
      _mainDirectionalLightRotationProvider;  // its local rotation is the sun's, if it is set

  std::optional<Settings> _initialSettings;
  engine::Ref<engine::Light> _mainDirectionalLight;
  bool _dirtyFromAnimation = false;
};

}  // namespace battle
