#pragma once

#include <cstdint>
#include <string>

#include "core/data/MultiObjectDataRepository.h"
#include "engine/base/OrderedMap.h"
#include "engine/types/TypeInfo.h"

namespace battle {

// The kind of listener that uses the settings.
enum class SoundSystemType : int32_t { AiSystem = 0 };
void Describe(engine::TypeBuilder<SoundSystemType>& t);

// The distance up to which each kind of listener hears a sound.
struct SoundSettingsData {
  ENGINE_RECORD(SoundSettingsData)
  int32_t Id = 0;  // the SoundId of the SoundEvent
  std::string Alias;
  engine::OrderedMap<SoundSystemType, int32_t> MaxDistanceSettings;  // metres

  int32_t GetId() const { return Id; }
};

using ISoundSettingsDataRepository = core::IMultiObjectDataRepository<SoundSettingsData, int32_t>;
class SoundSettingsDataRepository final : public core::MultiObjectDataRepository<SoundSettingsData, int32_t> {
 public:
  std::string_view FilePath() const override { return "sounds.json"; }
};

}  // namespace battle
