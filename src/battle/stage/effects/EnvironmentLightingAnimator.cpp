/*
 * Lets an animation drive fog, ambient light, sky material and the main directional light, and
 * puts the old values back when the component is disabled. The scene's values are captured once,
 * before animated ones are written. OnAnimated only marks a change; OnLateUpdate then blends from
 * the captured values to the animated ones by _animatedLerp and writes the result through Apply.
 * OnDisable sends the captured values through the same Apply, so the same flags decide what is
 * animated and what is restored.
 */
#include "battle/stage/effects/EnvironmentLightingAnimator.h"

#include <algorithm>
#include <tuple>

#include "battle/stage/effects/LightingManager.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Color;
using engine::Quat;
using engine::Vec3;
using engine::Vec4;
using Animate = EnvironmentLightingAnimator::AnimateSettings;
using Settings = EnvironmentLightingAnimator::Settings;

namespace {

// Ties a property name of the sky material to its flag and its value. The member pointers let one
// loop serve any AnimateSettings or Settings object.
template <class Value>
struct SkyProperty {
  const char* name;
  bool Animate::*isAnimated;
  Value Settings::*value;
};

// Capturing, blending and applying all run over this table, so a sky property without a row here
// takes part in none of them. It is a tuple because the rows differ in type.
constexpr std::tuple kSky{
    SkyProperty<float>{"_FogLine", &Animate::AnimateSkyboxFogLine, &Settings::SkyboxFogLine},
    SkyProperty<float>{"_FogLineContrast", &Animate::AnimateSkyboxFogLineContrast, &Settings::SkyboxFogLineContrast},
    SkyProperty<Color>{"_TopColor", &Animate::AnimateNewSkyboxTopColor, &Settings::NewSkyboxTopColor},
    SkyProperty<Color>{"_BottomColor", &Animate::AnimateNewSkyboxBottomColor, &Settings::NewSkyboxBottomColor},
    SkyProperty<Color>{"_SunColor", &Animate::AnimateNewSkyboxSunColor, &Settings::NewSkyboxSunColor},
    SkyProperty<Vec3>{"_SunDirection", &Animate::AnimateNewSkyboxSunDirection, &Settings::NewSkyboxSunDirection},
    SkyProperty<float>{"_SunSize", &Animate::AnimateNewSkyboxSunSize, &Settings::NewSkyboxSunSize},
    SkyProperty<Color>{"_CloudColor", &Animate::AnimateNewSkyboxCloudColor, &Settings::NewSkyboxCloudColor},
    SkyProperty<float>{"_CloudSpeed", &Animate::AnimateNewSkyboxCloudSpeed, &Settings::NewSkyboxCloudSpeed},
    SkyProperty<float>{"_CloudIntensity", &Animate::AnimateNewSkyboxCloudIntensity, &Settings::NewSkyboxCloudIntensity},
    SkyProperty<Color>{"_FogColor", &Animate::AnimateNewSkyboxFogColor, &Settings::NewSkyboxFogColor},
    SkyProperty<float>{"_FogHeight", &Animate::AnimateNewSkyboxFogHeight, &Settings::NewSkyboxFogHeight},
    SkyProperty<float>{"_FogSmoothness", &Animate::AnimateNewSkyboxFogSmoothness, &Settings::NewSkyboxFogSmoothness}};

// Calls the function once for each row. It has to be generic, as a row may hold a float, a Color
// or a Vec3.
template <class Function>
void ForSky(Function function) {
  // The fold over the comma operator runs the calls in the order of the table.
  std::apply([&](const auto&... properties) { (function(properties), ...); }, kSky);
}

// Sky values are read from the material as four-component vectors whatever their type; the
// overload for the value's type picks the components it needs, here x alone.
void Read(float& value, Vec4 from) {
  value = from.x;
}
void Read(Color& value, Vec4 from) {
  value = {from.x, from.y, from.z, from.w};
}
void Read(Vec3& value, Vec4 from) {
  value = from.Xyz();
}
// The reverse of Read: components that the type lacks become 0, so a value that goes through
// ToVector and then Read comes back unchanged.
Vec4 ToVector(float value) {
  return {value, 0, 0, 0};
}
Vec4 ToVector(const Color& value) {
  return {value.r, value.g, value.b, value.a};
}
Vec4 ToVector(Vec3 value) {
  return {value.x, value.y, value.z, 0};
}

// Starts from default Settings and fills in the mixed fields, so a field that is not mixed here
// would end up with its default instead of a value between the two.
Settings Blend(const Settings& from, const Settings& to, float factor) {
  // Keeps the result between the two ends: a factor of -0.5 gives from, and 1.5 gives to.
  const float t = std::clamp(factor, 0.0f, 1.0f);
  Settings blend;
  // Takes a member pointer of any type that Lerp accepts. A FogStartDistance of 20 in from and 60
  // in to gives 30 at t = 0.25.
  const auto mix = [&](auto Settings::*value) { blend.*value = engine::Lerp(from.*value, to.*value, t); };
  mix(&Settings::FogColor);
  mix(&Settings::FogStartDistance);
  mix(&Settings::FogEndDistance);
  ForSky([&](const auto& property) { mix(property.value); });
  mix(&Settings::AmbientLightColor);
  mix(&Settings::MainDirectionalLightColor);
  mix(&Settings::MainDirectionalLightIntensity);
  mix(&Settings::MainDirectionalLightIndirectMultiplier);
  // Slerp turns along the arc between the rotations, so this field doesn't go through mix.
  blend.MainDirectionalLightRotation = Slerp(from.MainDirectionalLightRotation, to.MainDirectionalLightRotation, t);
  return blend;
}

}  // namespace

// Chooses the first active directional light below the root. With no root, or no such light, the
// reference stays as it was. The scene's present values become the ones to restore, so this
// belongs before the animation has changed them.
void EnvironmentLightingAnimator::Setup(const LightingRootTag* lightingRoot) {
  if (lightingRoot)
    for (engine::Light* light : lightingRoot->Object().FindAllBelow<engine::Light>(engine::Search::Active))
      if (light->Kind() == engine::LightKind::Directional) {
        _mainDirectionalLight = light;
        break;
      }
  // Dropped first, because CaptureInitialSettings keeps an existing capture. One taken in OnEnable
  // before the light was known would hold only defaults for the light.
  _initialSettings.reset();
  CaptureInitialSettings();
}

void EnvironmentLightingAnimator::OnEnable() {
  CaptureInitialSettings();
}

// Puts the captured values back and then forgets them, so that the next OnEnable captures the
// scene as it is by then.
void EnvironmentLightingAnimator::OnDisable() {
  if (_initialSettings) Apply(*_initialSettings);
  _initialSettings.reset();
}

// Makes sure of a capture before the first animated values are written. Several calls before the
// next late update lead to a single Apply.
void EnvironmentLightingAnimator::OnAnimated() {
  CaptureInitialSettings();
  _dirtyFromAnimation = true;
}

void EnvironmentLightingAnimator::OnLateUpdate() {
  // Reads and clears the mark in one step. Without a new animated change nothing is written, so
  // values set by other code stay in place.
  if (!std::exchange(_dirtyFromAnimation, false)) return;
  // A copy, so that the provider's rotation below doesn't overwrite the animated fields
  // themselves.
  Settings target = _settings;
  if (const engine::Transform* sun = _mainDirectionalLightRotationProvider.Get())
    target.MainDirectionalLightRotation = sun->LocalRotation();
  // With _animatedLerp at 0.25 the scene is a quarter of the way from the captured values to the
  // target. From 1 on, or without a capture, the target is used directly.
  Apply(_animatedLerp < 1 && _initialSettings ? Blend(*_initialSettings, target, _animatedLerp) : target);
}

// Keeps the first capture until OnDisable or Setup drops it. Otherwise a repeated call from
// OnAnimated would take animated values for the original ones.
void EnvironmentLightingAnimator::CaptureInitialSettings() {
  if (_initialSettings) return;
  // Begins with defaults, which remain for the sky and light fields if there is no sky or no light
  // to read.
  Settings& initial = *(_initialSettings = Settings());
  const engine::Environment& environment = engine::Environment::Get();
  initial.FogColor = environment.fogColor;
  initial.FogStartDistance = environment.fogStart;
  initial.FogEndDistance = environment.fogEnd;
  initial.AmbientLightColor = environment.ambient;
  if (environment.sky)
    ForSky([&](const auto& property) {
      Read(initial.*property.value, environment.sky->GetVector(engine::PropertyId(property.name)));
    });
  if (const engine::Light* light = _mainDirectionalLight.Get()) {
    initial.MainDirectionalLightColor = light->GetColor();
    initial.MainDirectionalLightIntensity = light->Intensity();
    initial.MainDirectionalLightIndirectMultiplier = light->IndirectFactor();
    initial.MainDirectionalLightRotation = light->Object().Rotation();
  }
}

// Writes only the values whose flags are on and leaves the others to whatever else sets them.
void EnvironmentLightingAnimator::Apply(const Settings& settings) const {
  engine::Environment& environment = engine::Environment::Get();
  if (_animateSettings.AnimateFog) {
    environment.fogColor = settings.FogColor;
    environment.fogStart = settings.FogStartDistance;
    environment.fogEnd = settings.FogEndDistance;
  }
  if (_animateSettings.AnimateAmbientLight) environment.ambient = settings.AmbientLightColor;
  ForSky([&](const auto& property) {
    if (!(_animateSettings.*property.isAnimated)) return;
    // Requested only once a flag is found on, so with no sky property animated OwnSky is never
    // called. Null skips the property.
    if (engine::Material* sky = environment.OwnSky())
      sky->SetVector(engine::PropertyId(property.name), ToVector(settings.*property.value));
  });
  engine::Light* light = _mainDirectionalLight.Get();
  // The light comes last, so that fog, ambient light and sky are still applied when there is none.
  if (!light) return;
  if (_animateSettings.AnimateMainDirectionalLightColor) light->SetColor(settings.MainDirectionalLightColor);
  if (_animateSettings.AnimateMainDirectionalLightIntensity)
    light->SetIntensity(settings.MainDirectionalLightIntensity);
  if (_animateSettings.AnimateMainDirectionalLightIndirectMultiplier)
    light->SetIndirectFactor(settings.MainDirectionalLightIndirectMultiplier);
  if (_animateSettings.AnimateMainDirectionalLightRotation)
    light->GetTransform().SetRotation(settings.MainDirectionalLightRotation);
}

// --- Descriptions

void EnvironmentLightingAnimator::Settings::Describe(engine::TypeBuilder<Settings>& t) {
  // A field added to Settings needs a line here to be part of the type's description, besides its
  // handling in Blend, CaptureInitialSettings and Apply.
  t.Field("FogColor", &Settings::FogColor);
  t.Field("FogStartDistance", &Settings::FogStartDistance);
  t.Field("FogEndDistance", &Settings::FogEndDistance);
  t.Field("SkyboxFogLine", &Settings::SkyboxFogLine);
  t.Field("SkyboxFogLineContrast", &Settings::SkyboxFogLineContrast);
  t.Field("NewSkyboxTopColor", &Settings::NewSkyboxTopColor);
  t.Field("NewSkyboxBottomColor", &Settings::NewSkyboxBottomColor);
  t.Field("NewSkyboxSunColor", &Settings::NewSkyboxSunColor);
  t.Field("NewSkyboxSunDirection", &Settings::NewSkyboxSunDirection);
  t.Field("NewSkyboxSunSize", &Settings::NewSkyboxSunSize);
  t.Field("NewSkyboxCloudColor", &Settings::NewSkyboxCloudColor);
  t.Field("NewSkyboxCloudSpeed", &Settings::NewSkyboxCloudSpeed);
  t.Field("NewSkyboxCloudIntensity", &Settings::NewSkyboxCloudIntensity);
  t.Field("NewSkyboxFogColor", &Settings::NewSkyboxFogColor);
  t.Field("NewSkyboxFogHeight", &Settings::NewSkyboxFogHeight);
  t.Field("NewSkyboxFogSmoothness", &Settings::NewSkyboxFogSmoothness);
  t.Field("AmbientLightColor", &Settings::AmbientLightColor);
  t.Field("MainDirectionalLightColor", &Settings::MainDirectionalLightColor);
  t.Field("MainDirectionalLightIntensity", &Settings::MainDirectionalLightIntensity);
  t.Field("MainDirectionalLightIndirectMultiplier", &Settings::MainDirectionalLightIndirectMultiplier);
  t.Field("MainDirectionalLightRotation", &Settings::MainDirectionalLightRotation);
}

void EnvironmentLightingAnimator::AnimateSettings::Describe(engine::TypeBuilder<AnimateSettings>& t) {
  // This one flag governs the fog colour and both distances, while each sky property in kSky has a
  // flag of its own.
  t.Field("AnimateFog", &AnimateSettings::AnimateFog);
  t.Field("AnimateSkyboxFogLine", &AnimateSettings::AnimateSkyboxFogLine);
  t.Field("AnimateSkyboxFogLineContrast", &AnimateSettings::AnimateSkyboxFogLineContrast);
  t.Field("AnimateNewSkyboxTopColor", &AnimateSettings::AnimateNewSkyboxTopColor);
  t.Field("AnimateNewSkyboxBottomColor", &AnimateSettings::AnimateNewSkyboxBottomColor);
  t.Field("AnimateNewSkyboxSunColor", &AnimateSettings::AnimateNewSkyboxSunColor);
  t.Field("AnimateNewSkyboxSunDirection", &AnimateSettings::AnimateNewSkyboxSunDirection);
  t.Field("AnimateNewSkyboxSunSize", &AnimateSettings::AnimateNewSkyboxSunSize);
  t.Field("AnimateNewSkyboxCloudColor", &AnimateSettings::AnimateNewSkyboxCloudColor);
  t.Field("AnimateNewSkyboxCloudSpeed", &AnimateSettings::AnimateNewSkyboxCloudSpeed);
  t.Field("AnimateNewSkyboxCloudIntensity", &AnimateSettings::AnimateNewSkyboxCloudIntensity);
  t.Field("AnimateNewSkyboxFogColor", &AnimateSettings::AnimateNewSkyboxFogColor);
  t.Field("AnimateNewSkyboxFogHeight", &AnimateSettings::AnimateNewSkyboxFogHeight);
  t.Field("AnimateNewSkyboxFogSmoothness", &AnimateSettings::AnimateNewSkyboxFogSmoothness);
  t.Field("AnimateAmbientLight", &AnimateSettings::AnimateAmbientLight);
  t.Field("AnimateMainDirectionalLightColor", &AnimateSettings::AnimateMainDirectionalLightColor);
  t.Field("AnimateMainDirectionalLightIntensity", &AnimateSettings::AnimateMainDirectionalLightIntensity);
  t.Field("AnimateMainDirectionalLightIndirectMultiplier",
          &AnimateSettings::AnimateMainDirectionalLightIndirectMultiplier);
  t.Field("AnimateMainDirectionalLightRotation", &AnimateSettings::AnimateMainDirectionalLightRotation);
}

void EnvironmentLightingAnimator::Describe(engine::TypeBuilder<EnvironmentLightingAnimator>& t) {
  // The late update step is where marked changes are applied. The captured values, the found light
  // and the change mark are left out of the fields below, as they are set while running.
  t.Base<Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_settings", &EnvironmentLightingAnimator::_settings);
  t.Field("_animateSettings", &EnvironmentLightingAnimator::_animateSettings);
  t.Field("_animatedLerp", &EnvironmentLightingAnimator::_animatedLerp);
  t.Field("_mainDirectionalLightRotationProvider", &EnvironmentLightingAnimator::_mainDirectionalLightRotationProvider);
}

}  // namespace battle
