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

// Animates the fog, the ambient light, the sky and the sun of a map. Clips change its settings and a blend factor,
// which blends from the map's values to the settings. When the component is disabled, it restores the map's values. The
// sky's material must contain all animated values, since the defaults of its shader are unknown here.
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
  // Which of the settings are animated.
  struct AnimateSettings {
    ENGINE_RECORD(AnimateSettings)
    bool AnimateFog = false;  // the fog's colour and distances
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

  // Uses the first directional light below the root as the sun.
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
      _mainDirectionalLightRotationProvider;  // if set, its local rotation is used for the sun

  std::optional<Settings> _initialSettings;
  engine::Ref<engine::Light> _mainDirectionalLight;
  bool _dirtyFromAnimation = false;
};

}  // namespace battle
