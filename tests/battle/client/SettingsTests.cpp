/*
 * Drives the graphics settings and checks what arrives at the frame host, the renderer and the
 * camera, with a headless app and a null renderer standing in for a device. The first two tests
 * change a device property or a setting, call Apply on GraphicsQuality and read the result back.
 * The last one loads presets and collections from JSON, picks a preset through PresetManager, then
 * lays the overrides of a place over it. Both share one SettingsManager, whose Apply pushes the
 * merged values out, so each change there is followed by Apply before anything is checked.
 */
#include <gtest/gtest.h>

#include "battle/client/Register.h"
#include "battle/client/loading/SceneDescription.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "battle/client/settings/PresetManager.h"
#include "battle/client/settings/SettingsManager.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/camera/RenderPipelineHelper.h"
#include "core/config/ConfigVarManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/Phone.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

namespace {

class GraphicsQualityTest : public testing::Test {
 protected:
  GraphicsQualityTest() {
    // The body runs once all members exist, and gtest builds a new fixture for each test, so every
    // test begins from default config values.
    RegisterClientConfigVars(vars);
    vars.ResetAllToDefault();
  }

  core::ConfigVarManager vars;
  engine::HeadlessApp app;
  engine::NullRenderer renderer{true};
  core::GraphicsQualitySettings settings;
};

}  // namespace

// Each rate is the display rate divided by a whole number, with the fraction cut off: 75 Hz gives
// 75 / 4 = 18 and 75 / 2 = 37, and 165 Hz gives 165 / 2 = 82. The limited rate isn't a plain
// minimum: 120 Hz drops to 60, but 240 Hz goes to 100, which is no whole part of it.
TEST_F(GraphicsQualityTest, FrameRatesAreWholePartsOfTheDisplays) {
  using Mode = core::GraphicsQualitySettings::FrameRateMode;
  const engine::Phone phone;
  const struct {
    int display;
    std::array<int, 4> rates;
    int limited;  // the highest rate while the fix for allocations limits it
  } cases[] = {{60, {15, 30, 60, 60}, 60},    {75, {18, 37, 75, 75}, 75},   {90, {18, 30, 45, 90}, 90},
               {120, {20, 40, 60, 120}, 60},  {144, {24, 48, 72, 144}, 72}, {165, {33, 55, 82, 165}, 82},
               {240, {40, 80, 120, 240}, 100}};
  const engine::FrameHost& frames = *engine::FrameHost::Current();
  for (const auto& c : cases) {
    // Displays report slightly less than their nominal rate, such as 59.94 for 60. The rate has to
    // be rounded first: cut to 59, it would give 59 / 4 = 14 instead of the expected 15.
    app.Device().SetRefreshRate(static_cast<float>(c.display) - 0.06f);
    GraphicsQuality quality(settings);
    for (int mode = 0; mode < 4; ++mode) {
      settings.FrameRate.Value = static_cast<Mode>(mode);
      quality.Apply();
      EXPECT_EQ(frames.TargetRate(), c.rates[static_cast<size_t>(mode)]) << c.display << " Hz, mode " << mode;
    }
    // The loop leaves the last mode on, which asks for the full rate. There is no Apply here, so
    // the switch itself has to update the target rate, both when it goes on and when it goes off.
    quality.SetInternalAllocationSpamFixEnabled(true);
    EXPECT_EQ(frames.TargetRate(), c.limited) << c.display;
    quality.SetInternalAllocationSpamFixEnabled(false);
    EXPECT_EQ(frames.TargetRate(), c.display);
  }
}

// Optimal aims at 280 dpi and Low at 225, so a 420 dpi screen gets 280 / 420, about 0.67. At 200
// dpi the quotient would be 1.4 and the scale stops at 1. A density of 0 must not be divided by
// and also gives 1. Low still saves work on a sparse screen: 225 / 96 is above 2, yet 0.65 is
// expected. Native ignores the density, and Custom takes the 0.5 set below.
TEST_F(GraphicsQualityTest, DenseScreensAndWeakChipsDrawLess) {
  using Mode = core::GraphicsQualitySettings::RenderScaleMode;
  settings.RenderScale.SetValue(0.5f);
  settings.ShadowDistance.SetValue(70);
  const struct {
    float dpi;
    Mode mode;
    float scale;
  } cases[] = {{420, Mode::Optimal, 280 / 420.0f}, {200, Mode::Optimal, 1}, {0, Mode::Optimal, 1},
               {420, Mode::Low, 225 / 420.0f},     {96, Mode::Low, 0.65f},  {420, Mode::Native, 1},
               {420, Mode::Custom, 0.5f}};
  GraphicsQuality quality(settings);
  for (const auto& c : cases) {
    app.Device().SetDpi(c.dpi);
    settings.CurrentRenderScaleMode.Value = c.mode;
    quality.Apply();
    EXPECT_FLOAT_EQ(renderer.Quality().renderScale, c.scale);
  }
  EXPECT_EQ(renderer.Quality().shadowDistance, 70);

  // A render scale that is set behind a full screen applies once the screen closes.
  RenderPipelineHelper::ForceNativeRenderScale(true);
  // The last case left the mode at Custom, so 0.75 is the scale that counts once the native scale
  // is no longer forced.
  settings.RenderScale.SetValue(0.75f);
  quality.Apply();
  EXPECT_EQ(renderer.Quality().renderScale, 1);
  RenderPipelineHelper::ForceNativeRenderScale(false);
  // No Apply comes after the release, so ending the forced scale has to bring the waiting value in
  // by itself.
  EXPECT_EQ(renderer.Quality().renderScale, 0.75f);

  // With this device name the second level, index 1, is chosen. Both levels give just a name, so
  // their shadow distance is the default one, and the 70 from the settings must not overwrite it.
  renderer.SetDevice("PowerVR Rogue GE8320", {{.name = "Mobile_High"}, {.name = "Mobile_Low_NoShadows"}});
  quality.Apply();
  EXPECT_EQ(renderer.CurrentLevel(), 1u);
  EXPECT_EQ(renderer.Quality().shadowDistance, engine::QualityLevel().shadowDistance);
  EXPECT_FALSE(quality.IsSupportShadows());
}

TEST(SettingsManager, PlacesOverridePresets) {
  // The "$type" numbers in the JSON below are ids of registered types, so registration comes
  // before any loading.
  RegisterClientTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  engine::LogCapture log;
  engine::SceneObject& view = engine::CreateObject("Main Camera");
  view.SetTag("MainCamera");
  const auto& camera = view.AddComponent<engine::Camera>();

  const core::TypeResolver types(engine::TypeRegistry::Shared());
  const core::JsonAbstractionSerializer serializer(types, core::JsonAbstractionSerializer::Form::DesignData);
  PresetDataRepository presets;
  SettingsCollectionDataRepository collections;
  presets.InitializeFrom(serializer);
  collections.InitializeFrom(serializer);
  // The second entry points at index 1 of a collection that holds a single element. It costs one
  // logged error, while the preset is still chosen and its third entry still brings the LOD bias
  // 1.5.
  ASSERT_TRUE(presets.Load(R"([{"Id": 0, "Settings": [
      {"Id": "00000000-0000-4000-8000-000000000001", "Index": 0},
      {"Id": "00000000-0000-4000-8000-000000000001", "Index": 1},
      {"Id": "00000000-0000-4000-8000-000000000002", "Index": 1}]}])"));
  // Layer 40 is out of range and is refused with an error; layer 3, listed after it, must still
  // get its 25.
  ASSERT_TRUE(collections.Load(R"({
      "_objectDrawDistanceSettings": {"Id": "00000000-0000-4000-8000-000000000001", "Collection": {"_collection": [
          {"$type": 48948, "_layerSettings": [{"LayerIndex": 40, "MaxDistance": 1}, {"LayerIndex": 3, "MaxDistance": 25}]}]}},
      "_lodBiasSettings": {"Id": "00000000-0000-4000-8000-000000000002", "Collection": {"_collection": [
          {"$type": 15081, "_lodBias": 1}, {"$type": 15081, "_lodBias": 1.5}]}}})"));
  SettingsManager manager;
  PresetManager presetManager(presets, collections, manager);
  EXPECT_FALSE(presetManager.ChoosePreset(1));
  EXPECT_TRUE(presetManager.ChoosePreset(0));
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find settings: "), 1);
  manager.Apply();
  EXPECT_EQ(camera.LayerDistances()[3], 25);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Invalid layer index 40"), 1);

  const std::string lodBias = R"("SettingOverrides": [{"$type": 15081, "_lodBias": )";
  app.Assets().AddFile("Places", R"({"format": 1, "type": "SceneDescriptionsContainer", "_descriptions": [
      {"Id": 1, )" + lodBias + R"(0.5}]}, {"Id": 2, )" +
                                     lodBias + "0.005}]}]}");
  auto places = engine::Load<SceneDescriptionsContainer>("Places");
  places.Wait();
  ASSERT_TRUE(places.IsSucceeded());
  // A reference into the renderer's live quality, so the loop sees the effect of each Apply
  // without asking again.
  const float& detailBias = engine::IRenderer::Current().Quality().detailBias;
  // Place 1 replaces the preset's 1.5 with 0.5. The 0.005 of place 2 doesn't count as valid, so
  // 1.5 stays. After unregistering, both places must end at the preset's value.
  for (const auto& [place, bias] : {std::pair(1, 0.5f), {2, 1.5f}}) {
    places.Result()->Find(place)->RegisterValidSettingOverrides(manager);
    manager.Apply();
    EXPECT_EQ(detailBias, bias);
    places.Result()->Find(place)->UnregisterValidSettingOverrides(manager);
    manager.Apply();
    EXPECT_EQ(detailBias, 1.5f);
  }

  // The view distance depends on the cameras of the place.
  const auto distance = engine::FromJson<std::shared_ptr<const ISettings>>(
      R"({"$type": )" + std::to_string(engine::TypeRegistry::ComputeId("CameraRenderDistanceSettings")) +
          R"(, "_maxDistance": 150})",
      engine::JsonOptions::Design());
  manager.RegisterOrReplaceSettingOverride(*distance);
  manager.Apply();
  // The override is registered, but without a scope there is no camera manager to reach the camera
  // through, so Apply leaves the far plane alone.
  EXPECT_NE(camera.Far(), 150);
  engine::ScopeBuilder place;
  place.Single<CameraManager>().As<ICameraManager>();
  const auto scope = place.Build();
  // The override stays registered from before; giving the manager the scope and applying once more
  // is enough.
  manager.SetCurrentScopeContainer(scope.get());
  manager.Apply();
  EXPECT_EQ(camera.Far(), 150);
}

}  // namespace battle
