/*
 * Gives the engine's type system the names of the player settings and of their enum values. Each
 * group lists its fields, and each field is a settings value with a description of its own, so a
 * group becomes a nested record. The names are plain text, independent of the C++ identifiers, and
 * several differ from them.
 */
#include "core/prefs/PlayerSettings.h"

#include "engine/types/TypeBuilder.h"

namespace core {

// Found by argument-dependent lookup, as the friend declaration in the struct makes it visible for
// this enum.
void Describe(engine::TypeBuilder<GraphicsQualitySettings::RenderScaleMode>& t) {
  using Mode = GraphicsQualitySettings::RenderScaleMode;
  t.Value("Optimal", Mode::Optimal).Value("Native", Mode::Native).Value("Low", Mode::Low).Value("Custom", Mode::Custom);
}
void Describe(engine::TypeBuilder<GraphicsQualitySettings::FrameRateMode>& t) {
  using Mode = GraphicsQualitySettings::FrameRateMode;
  t.Value("Low", Mode::Low).Value("Normal", Mode::Normal).Value("High", Mode::High).Value("Ultra", Mode::Ultra);
}
void Describe(engine::TypeBuilder<GraphicsQualitySettings::WindowMode>& t) {
  using Mode = GraphicsQualitySettings::WindowMode;
  t.Value("ExclusiveFullScreen", Mode::ExclusiveFullScreen).Value("FullScreenWindow", Mode::FullScreenWindow);
  t.Value("MaximizedWindow", Mode::MaximizedWindow).Value("Windowed", Mode::Windowed);
}

void GraphicsQualitySettings::Describe(engine::TypeBuilder<GraphicsQualitySettings>& t) {
  // Registered name and member differ here: renaming the member leaves the name as it is, while
  // changing the text changes the name for data.
  t.Field("FrameRateModeNew", &GraphicsQualitySettings::FrameRate);
  t.Field("FullScreenModeNew", &GraphicsQualitySettings::FullScreenMode);
  t.Field("RenderScaleModeNew", &GraphicsQualitySettings::CurrentRenderScaleMode);
  // The slider's number, a separate entry from the mode registered just above under a similar
  // name.
  t.Field("RenderScale", &GraphicsQualitySettings::RenderScale);
  t.Field("ShadowDistance", &GraphicsQualitySettings::ShadowDistance);
}

void SoundSettings::Describe(engine::TypeBuilder<SoundSettings>& t) {
  t.Field("_musicVolume", &SoundSettings::MusicVolume);
  t.Field("_soundsVolume", &SoundSettings::SoundsVolume);
}

void GameplaySettings::Describe(engine::TypeBuilder<GameplaySettings>& t) {
  t.Field("_displayDebugInfo", &GameplaySettings::DisplayDebugInfo);
  t.Field("_autoShoot", &GameplaySettings::AutoShoot);
  t.Field("_autoShootLimitRangeInHipFire", &GameplaySettings::AutoShootLimitRangeInHipFire);
  t.Field("_aimOnRightFireButton", &GameplaySettings::AimOnRightFireButton);
  t.Field("_sprintStopsAiming", &GameplaySettings::SprintStopsAiming);
  t.Field("_aimAssist", &GameplaySettings::AimAssist);
}

}  // namespace core
