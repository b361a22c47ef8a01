/*
 * Resolves a preset into settings objects and registers them with the SettingsManager. A preset
 * holds pairs of collection id and index; Find picks the collection by its id and At picks the
 * entry. The registered objects are elements of the repository's own vectors, so that data must
 * stay in place while they are registered. Choosing a preset doesn't apply it: that takes a later
 * call of SettingsManager::Apply.
 */
#include "battle/client/settings/PresetManager.h"

#include "battle/client/settings/SettingsManager.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("PresetManager");

template <class T>
const ISettings* At(const SettingsCollectionData::Settings<T>& settings, int32_t index) {
  const std::vector<T>& collection = settings.Collection._collection;
  // In a collection of three, 0 to 2 are found, while -1 and 3 give null.
  return index >= 0 && index < std::ssize(collection) ? &collection[static_cast<size_t>(index)] : nullptr;
}

}  // namespace

template <class T>
void SettingsCollectionData::SettingsCollection<T>::Describe(engine::TypeBuilder<SettingsCollection>& t) {
  t.Field("_collection", &SettingsCollection::_collection);
}
template <class T>
void SettingsCollectionData::Settings<T>::Describe(engine::TypeBuilder<Settings>& t) {
  t.Field("Id", &Settings::Id);
  t.Field("Collection", &Settings::Collection);
}
void SettingsCollectionData::Describe(engine::TypeBuilder<SettingsCollectionData>& t) {
  t.Field("_objectDrawDistanceSettings", &SettingsCollectionData::_objectDrawDistanceSettings);
  t.Field("_lodBiasSettings", &SettingsCollectionData::_lodBiasSettings);
}

void PresetData::SettingsReference::Describe(engine::TypeBuilder<SettingsReference>& t) {
  t.Field("Id", &SettingsReference::Id);
  t.Field("Index", &SettingsReference::Index);
}
void PresetData::Describe(engine::TypeBuilder<PresetData>& t) {
  t.Field("Id", &PresetData::Id);
  t.Field("Settings", &PresetData::Settings);
}

const ISettings* SettingsCollectionData::Find(const core::UniqueId& collectionId, int32_t index) const {
  // The collections differ in element type, so each needs its own line here, as well as a field
  // and a line in Describe.
  if (collectionId == _objectDrawDistanceSettings.Id) return At(_objectDrawDistanceSettings, index);
  if (collectionId == _lodBiasSettings.Id) return At(_lodBiasSettings, index);
  return nullptr;
}

bool PresetManager::ChoosePreset(int32_t presetId) {
  const PresetData* preset = _presetDataRepository.TryGetData(presetId);
  if (!preset) {
    kLog.Error("Can't find preset with id {PresetId}", presetId);
    return false;
  }
  const SettingsCollectionData& settings = _settingsCollectionDataRepository.GetData();
  for (const PresetData::SettingsReference& reference : preset->Settings) {
    if (const ISettings* setting = settings.Find(reference.Id, reference.Index)) {
      // Replaces by class, so a later reference to the same collection wins. Settings from an
      // earlier preset stay registered if this one has none of their class.
      _settingsManager.RegisterOrReplaceSetting(*setting);
    } else {
      kLog.Error("Can't find settings: {Reference}", reference.Id.ToString() + " " + std::to_string(reference.Index));
    }
  }
  return true;
}

}  // namespace battle
