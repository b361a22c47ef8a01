/*
 * Checks that the settings of a scene override those of the chosen preset and give way to them
 * again when they are withdrawn. The PresetManager looks up the preset's entries in the
 * collections and hands the found ones to the SettingsManager; Apply() then brings them into
 * effect on the camera and in the renderer's quality.
 */
#include <gtest/gtest.h>

#include "battle/Register.h"
#include "battle/scenes/SceneDescription.h"
#include "battle/settings/PresetManager.h"
#include "battle/settings/SettingsManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

TEST(SettingsManager, PlacesOverridePresets) {
  RegisterTypes(engine::TypeRegistry::Shared());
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
  // An entry picks one setting, by index, from the collection with its id. The draw distance
  // collection has one element, so its index 1 is missing and logged, yet the preset is still
  // chosen; index 1 of the other gives a bias of 1.5.
  ASSERT_TRUE(presets.Load(R"([{"Id": 0, "Settings": [
      {"Id": "00000000-0000-4000-8000-000000000001", "Index": 0},
      {"Id": "00000000-0000-4000-8000-000000000001", "Index": 1},
      {"Id": "00000000-0000-4000-8000-000000000002", "Index": 1}]}])"));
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
  // The bad layer 40 is reported and skipped; layer 3 from the same list still gets its 25.
  EXPECT_EQ(camera.LayerDistances()[3], 25);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Invalid layer index 40"), 1);

  const std::string lodBias = R"("SettingOverrides": [{"$type": 15081, "_lodBias": )";
  app.Assets().AddFile("Places", R"({"format": 1, "type": "SceneDescriptionsContainer", "_descriptions": [
      {"Id": 1, )" + lodBias + R"(0.5}]}, {"Id": 2, )" +
                                     lodBias + "0.005}]}]}");
  auto places = engine::Load<SceneDescriptionsContainer>("Places");
  places.Wait();
  ASSERT_TRUE(places.IsSucceeded());
  const float& detailBias = engine::IRenderer::Current().Quality().detailBias;
  // The bias of place 1 is taken over, but the 0.005 of place 2 is not valid, so the preset's 1.5
  // stays. Withdrawing the overrides leaves 1.5 in both cases.
  for (const auto& [place, bias] : {std::pair(1, 0.5f), {2, 1.5f}}) {
    places.Result()->Find(place)->RegisterValidSettingOverrides(manager);
    manager.Apply();
    EXPECT_EQ(detailBias, bias);
    places.Result()->Find(place)->UnregisterValidSettingOverrides(manager);
    manager.Apply();
    EXPECT_EQ(detailBias, 1.5f);
  }
}

}  // namespace battle
