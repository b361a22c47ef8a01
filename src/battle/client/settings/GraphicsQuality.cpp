/*
 * Turns the player's graphics settings into the engine's render scale, shadow distance, window
 * mode and frame rate. Apply first picks the quality level, because that decides whether shadows
 * are touched, and stops there if nothing is drawn. The frame rate is set in up to two passes:
 * ApplyFrameRate follows the player's mode, then LimitFrameRate may lower the result. The DPI
 * config vars must be registered before a render scale is calculated from them.
 */
#include "battle/client/settings/GraphicsQuality.h"

#include <algorithm>
#include <string>

#include "battle/stage/camera/RenderPipelineHelper.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Numeric.h"
#include "engine/device/IDevice.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/process/FrameHost.h"
#include "engine/render/IRenderer.h"

namespace battle {

using Settings = core::GraphicsQualitySettings;

namespace {

constexpr std::string_view kWeakChips[] = {"GE8320"};
constexpr std::string_view kLowQualityLevel = "Mobile_Low_NoShadows";
constexpr float kLowRenderScaleOfPcs = 0.65f;
constexpr int32_t kDisplayPace = -1;  // a target frame rate: that of the display

const engine::Logger kLog = engine::Logger::Get("GraphicsQualitySettings");

core::ConfigVar* _renderScaleOptimalDpi;
core::ConfigVar* _renderScaleLowDpi;

// A target of 280 on a screen of 420 dpi gives about 0.67. On one of 200 dpi it gives 1.4, which
// is cut to 1, so nothing is drawn larger than the screen.
float CalculateRenderScale(float targetDpi) {
  const float dpi = engine::IDevice::Current().Dpi();
  // Avoids dividing by zero when the density is unknown. With 1, usual targets end at the full
  // scale.
  const float currentDpi = dpi > 0 ? dpi : 1;
  const float scale = targetDpi / currentDpi;
  kLog.Info("CalculateRenderScale: target {0} current {1} calculated {2}", targetDpi, currentDpi, scale);
  return std::min(scale, 1.0f);
}

// Returns pictures per second; 0 when unknown.
int32_t RefreshRate() {
  // Rounds before truncating, so 59.94 becomes 60. Truncation alone would give 59, which
  // FrameRateCap can't divide evenly.
  return engine::TruncToInt32(engine::RoundHalfEven(engine::IDevice::Current().RefreshRate()));
}

// Returns a whole part of the refresh rate, so that every frame is shown equally long.
int32_t FrameRateCap(Settings::FrameRateMode mode, int32_t refreshRate) {
  // From Low to Ultra, 60 Hz gives 15, 30, 60 and 60, while 120 Hz gives 20, 40, 60 and 120. An
  // unknown rate of 0 gives 0 in these modes.
  switch (mode) {
    case Settings::FrameRateMode::Low:
      if (refreshRate <= 80) return refreshRate / 4;
      if (refreshRate >= 100 && refreshRate % 6 == 0) return refreshRate / 6;
      // 90 Hz gives 18 here and 88 Hz gives 22 below; 91 Hz divides by neither and gets the fixed
      // 15.
      if (refreshRate % 5 == 0) return refreshRate / 5;
      return refreshRate % 4 == 0 ? refreshRate / 4 : 15;
    case Settings::FrameRateMode::Normal:
      return refreshRate <= 80 ? refreshRate / 2 : refreshRate / 3;
    case Settings::FrameRateMode::High:
      return refreshRate > 80 ? refreshRate / 2 : refreshRate;
    case Settings::FrameRateMode::Ultra:
      return refreshRate;
  }
  // Reached only by a value that none of the cases covers.
  kLog.Warn("Unsupported FrameRateMode {Mode}", static_cast<int32_t>(mode));
  return kDisplayPace;
}

void SetFrameRate(int32_t targetFrameRate, bool verticalSync) {
  // Without a frame host, only the vertical sync is set.
  if (engine::FrameHost* frames = engine::FrameHost::Current()) frames->SetTargetRate(targetFrameRate);
  engine::IRenderer::Current().SetVerticalSync(verticalSync);
}

void LimitFrameRate() {
  const int32_t refreshRate = RefreshRate();
  // Where the player can't choose a mode, the limit follows the display alone: 144 Hz gives 72, 60
  // Hz stays 60.
  if (!GraphicsQuality::AllowFrameRateModeChange())
    return SetFrameRate(refreshRate > 100 ? refreshRate / 2 : refreshRate, false);
  const engine::FrameHost* frames = engine::FrameHost::Current();
  // Reads the rate that was set last, so the player's mode has to be applied first. Rates up to
  // 100 are low enough and stay.
  if (!frames || frames->TargetRate() <= 100) return;
  // A display of 120 Hz gives 60, 144 Hz gives 72 and 240 Hz gives 100.
  SetFrameRate(refreshRate < 122 ? 60 : refreshRate < 202 ? refreshRate / 2 : 100, false);
}

}  // namespace

void GraphicsQuality::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_renderScaleOptimalDpi,
                         {"graphics.render_scale_optimal_dpi", "280", "DPI for optimal render scale mode"});
  vars.RegisterConfigVar(_renderScaleLowDpi, {"graphics.render_scale_low_dpi", "225", "DPI for low render scale mode"});
}

bool GraphicsQuality::AllowFullScreenModeChange() {
  using enum engine::PlatformKind;
  const engine::PlatformKind platform = engine::Platform();
  return platform == Windows || platform == MacOs || platform == Linux;
}

bool GraphicsQuality::AllowFrameRateModeChange() {
  return engine::IsMobile() || engine::IsEditor();
}

void GraphicsQuality::Apply() {
  // Has to come before IsSupportShadows is asked below, since it can switch shadows off.
  UseLowQualityOnWeakChips();
  engine::IRenderer& renderer = engine::IRenderer::Current();
  if (!renderer.IsDrawing()) return;
  const float renderScale = RenderScale();
  const float shadowDistance = _settings.ShadowDistance.Value();
  kLog.Info("Apply graphics settings: RenderScale {0} ShadowDistance {1}", renderScale, shadowDistance);
  RenderPipelineHelper::SetRenderScale(renderScale);
  // On the low level the distance isn't written, so the level's own value stays.
  if (IsSupportShadows()) renderer.Quality().shadowDistance = shadowDistance;
  if (AllowFullScreenModeChange())
    renderer.SetWindowMode(static_cast<engine::WindowMode>(_settings.FullScreenMode.Value));
  ApplyFrameRate();
  // ApplyFrameRate has just replaced the limited rate, so the limit is put back.
  if (_internalAllocationSpamFixEnabled) LimitFrameRate();
}

void GraphicsQuality::UseLowQualityOnWeakChips() {
  engine::IRenderer& renderer = engine::IRenderer::Current();
  const std::string device = renderer.DeviceName();
  const auto isThis = [&](std::string_view chip) { return device.find(chip) != std::string::npos; };
  // Once the level has been lowered, later calls return here. A chip matches when its name occurs
  // anywhere in the device's name.
  if (_lowQualitySettingsEnabled || std::ranges::none_of(kWeakChips, isThis)) return;
  const auto& levels = renderer.QualityLevels();
  const auto level = std::ranges::find(levels, kLowQualityLevel, &engine::QualityLevel::name);
  const auto index = static_cast<size_t>(level - levels.begin());
  // If the level doesn't exist or is current already, nothing changes, the flag included.
  if (level == levels.end() || index == renderer.CurrentLevel()) return;
  renderer.SetLevel(index);
  kLog.Info("Apply graphics settings: Low Quality for (graphicsDeviceName={graphicsDeviceName})", device);
  _lowQualitySettingsEnabled = true;
}

float GraphicsQuality::RenderScale() const {
  switch (_settings.CurrentRenderScaleMode.Value) {
    case Settings::RenderScaleMode::Native:
      return 1;
    case Settings::RenderScaleMode::Low: {
      // Few screens of PCs are dense enough for the formula to make a difference.
      const float scale = CalculateRenderScale(_renderScaleLowDpi->FloatValue());
      // A PC screen of 96 dpi would get the full scale from the formula, so PCs are held to 0.65
      // at most.
      return engine::IsMobile() ? scale : std::min(scale, kLowRenderScaleOfPcs);
    }
    case Settings::RenderScaleMode::Custom:
      return _settings.RenderScale.Value();
    default:
      return CalculateRenderScale(_renderScaleOptimalDpi->FloatValue());
  }
}

void GraphicsQuality::ApplyFrameRate() const {
  // Here the vertical sync sets the pace; the other calls switch it off and rely on the target
  // rate.
  if (!AllowFrameRateModeChange()) return SetFrameRate(kDisplayPace, true);
  const int32_t refreshRate = RefreshRate();
  const int32_t current = FrameRateCap(_settings.FrameRate.Value, refreshRate);
  kLog.Info("Apply FrameRate: {Current} Screen Refresh: {RefreshRate}", current, refreshRate);
  SetFrameRate(current, false);
}

void GraphicsQuality::SetInternalAllocationSpamFixEnabled(bool enabled) {
  _internalAllocationSpamFixEnabled = enabled;
  // LimitFrameRate doesn't remember the rate it replaces, so switching the limit off works the
  // rate out again from the player's mode.
  if (enabled) {
    LimitFrameRate();
  } else {
    ApplyFrameRate();
  }
}

}  // namespace battle
