#pragma once

#include <cstdint>
#include <vector>

#include "battle/client/settings/RenderSettings.h"
#include "core/data/MultiObjectDataRepository.h"
#include "core/data/SingleObjectDataRepository.h"
#include "core/values/UniqueId.h"

namespace battle {

class SettingsManager;

// The collections of settings from which presets choose.
struct SettingsCollectionData {
  ENGINE_RECORD(SettingsCollectionData)

  template <class T>
  struct SettingsCollection {
    ENGINE_RECORD(SettingsCollection)
    std::vector<T> _collection;
  };
  template <class T>
  struct Settings {
    ENGINE_RECORD(Settings)
    core::UniqueId Id;
    SettingsCollection<T> Collection;
  };

  Settings<ObjectsDrawDistanceSettings> _objectDrawDistanceSettings;
  Settings<LodBiasSettings> _lodBiasSettings;

  // Null for an unknown collection or index.
  const ISettings* Find(const core::UniqueId& collectionId, int32_t index) const;
};
using ISettingsCollectionDataRepository = core::ISingleObjectDataRepository<SettingsCollectionData>;
class SettingsCollectionDataRepository final : public core::SingleObjectDataRepository<SettingsCollectionData> {
 public:
  std::string_view FilePath() const override { return "settings_collection.json"; }
};

struct PresetData {
  ENGINE_RECORD(PresetData)

  struct SettingsReference {
    ENGINE_RECORD(SettingsReference)
    core::UniqueId Id;  // the id of the collection
    int32_t Index = 0;
  };

  int32_t Id = 0;
  std::vector<SettingsReference> Settings;

  int32_t GetId() const { return Id; }
};
using IPresetDataRepository = core::IMultiObjectDataRepository<PresetData, int32_t>;
class PresetDataRepository final : public core::MultiObjectDataRepository<PresetData, int32_t> {
 public:
  std::string_view FilePath() const override { return "presets.json"; }
};

// Applies presets to a client. A preset chooses one group of settings from each of its collections.
class PresetManager {
 public:
  PresetManager(const IPresetDataRepository& presetDataRepository,
                const ISettingsCollectionDataRepository& settingsCollectionDataRepository,
                SettingsManager& settingsManager)
      : _presetDataRepository(presetDataRepository),
        _settingsCollectionDataRepository(settingsCollectionDataRepository),
        _settingsManager(settingsManager) {}

  // Registers the preset's settings. False for an unknown preset; missing settings are only logged.
  bool ChoosePreset(int32_t presetId);

 private:
  const IPresetDataRepository& _presetDataRepository;
  const ISettingsCollectionDataRepository& _settingsCollectionDataRepository;
  SettingsManager& _settingsManager;
};

}  // namespace battle
