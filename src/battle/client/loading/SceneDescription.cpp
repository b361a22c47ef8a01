/*
 * Describes the scene records and their enums to the engine's type system, corrects the list of
 * scenes once its fields are set, and searches it. The searches walk the list in its stored order
 * through one helper and return pointers into the container's own vector. The overrides of a scene
 * are passed to a SettingsManager and taken back by a matching pair of methods.
 */
#include "battle/client/loading/SceneDescription.h"

#include <algorithm>

#include "battle/client/settings/SettingsManager.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("SceneDescription");

// The result points into the vector that is passed in, so it stays valid only as long as that
// vector lives and isn't changed. Of several matches the earliest entry wins.
template <class Test>
const SceneDescription* FindFirst(const std::vector<SceneDescription>& descriptions, Test test) {
  const auto found = std::ranges::find_if(descriptions, test);
  return found == descriptions.end() ? nullptr : &*found;
}

}  // namespace

// The described names are texts of their own: renaming an enumerator in C++ leaves them as they
// are, and a new enumerator needs its own line here.
void Describe(engine::TypeBuilder<SceneType>& t) {
  t.Value("Generic", SceneType::Generic);
  t.Value("Logo", SceneType::Logo);
  t.Value("Lobby", SceneType::Lobby);
  t.Value("Shelter", SceneType::Shelter);
  t.Value("Map", SceneType::Map);
  t.Value("Loading", SceneType::Loading);
  t.Value("CoreTutorial", SceneType::CoreTutorial);
}
void Describe(engine::TypeBuilder<SceneDescription::LoadingMode>& t) {
  t.Value("Single", SceneDescription::LoadingMode::Single);
  t.Value("Additive", SceneDescription::LoadingMode::Additive);
}
void Describe(engine::TypeBuilder<SceneDescription::LoadingSourceType>& t) {
  t.Value("ByAddress", SceneDescription::LoadingSourceType::ByAddress);
  t.Value("InBuild", SceneDescription::LoadingSourceType::InBuild);
}

void SceneDescription::SceneLoadingData::Describe(engine::TypeBuilder<SceneLoadingData>& t) {
  t.Field("Name", &SceneLoadingData::Name);
  t.Field("LoadingSourceType", &SceneLoadingData::LoadingSourceType);
  t.Field("LoadingMode", &SceneLoadingData::LoadingMode);
  t.Field("IsServerOnly", &SceneLoadingData::IsServerOnly);
}
void SceneDescription::Describe(engine::TypeBuilder<SceneDescription>& t) {
  t.Field("Id", &SceneDescription::Id);
  t.Field("Name", &SceneDescription::Name);
  t.Field("Type", &SceneDescription::Type);
  t.Field("MainScene", &SceneDescription::MainScene);
  t.Field("AdditionalScenes", &SceneDescription::AdditionalScenes);
  t.Field("SettingOverrides", &SceneDescription::SettingOverrides);
}
void SceneDescriptionsContainer::Describe(engine::TypeBuilder<SceneDescriptionsContainer>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("_descriptions", &SceneDescriptionsContainer::_descriptions);
}

// Entries of the list may be null and are skipped. The manager receives the object itself, not the
// shared pointer.
void SceneDescription::RegisterValidSettingOverrides(SettingsManager& settingsManager) const {
  for (const auto& setting : SettingOverrides)
    if (setting) settingsManager.RegisterOrReplaceSettingOverride(*setting);
}

// Passes the same objects as the registration did, so call it on the same description with an
// unchanged list.
void SceneDescription::UnregisterValidSettingOverrides(SettingsManager& settingsManager) const {
  for (const auto& setting : SettingOverrides)
    if (setting) settingsManager.UnregisterSettingOverride(*setting);
}

// Keeps the rule that additional scenes are additive. SceneLoadingData starts with Single, so an
// additional scene whose mode was never set arrives here too, gets a warning and becomes Additive.
// SceneManager::Load can therefore use the mode as it stands.
void SceneDescriptionsContainer::OnFieldsSet() {
  for (SceneDescription& description : _descriptions)
    for (SceneDescription::SceneLoadingData& scene : description.AdditionalScenes) {
      if (scene.LoadingMode != SceneDescription::LoadingMode::Single) continue;
      kLog.Warn("[SceneDescription] Loading mode for additional scenes can't be LoadingMode.Single");
      scene.LoadingMode = SceneDescription::LoadingMode::Additive;
    }
}

const SceneDescription* SceneDescriptionsContainer::Find(int32_t id) const {
  return FindFirst(_descriptions, [&](const SceneDescription& d) { return d.Id == id; });
}
// Compares the game's name of the scene, exactly and with case, and not the path in
// MainScene.Name.
const SceneDescription* SceneDescriptionsContainer::Find(std::string_view sceneName) const {
  return FindFirst(_descriptions, [&](const SceneDescription& d) { return d.Name == sceneName; });
}
const SceneDescription* SceneDescriptionsContainer::FindFirstOf(SceneType type) const {
  return FindFirst(_descriptions, [&](const SceneDescription& d) { return d.Type == type; });
}
// Goes from an additional scene back to the description that lists it. The argument is a full path
// such as "Scenes/Harbour.scene"; the path of a main scene isn't compared, so it finds nothing by
// itself.
const SceneDescription* SceneDescriptionsContainer::FindMainScene(std::string_view additionalScenePath) const {
  return FindFirst(_descriptions, [&](const SceneDescription& d) {
    return std::ranges::any_of(d.AdditionalScenes,
                               [&](const auto& scene) { return scene.Name == additionalScenePath; });
  });
}

// The names keep the order of the list, and a name that occurs twice is returned twice. Without
// maps the result is empty.
std::vector<std::string> SceneDescriptionsContainer::GetMapNames() const {
  std::vector<std::string> names;
  for (const SceneDescription& description : _descriptions)
    if (description.Type == SceneType::Map) names.push_back(description.Name);
  return names;
}

}  // namespace battle
