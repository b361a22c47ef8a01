/*
 * Registers the names under which the type builder knows the sound settings' fields and the
 * listener kinds that key their maximum distances.
 */
#include "battle/stage/sound/SoundSettingsData.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<SoundSystemType>& t) {
  t.Value("AiSystem", SoundSystemType::AiSystem);
}
void SoundSettingsData::Describe(engine::TypeBuilder<SoundSettingsData>& t) {
  t.Field("Id", &SoundSettingsData::Id);
  t.Field("Alias", &SoundSettingsData::Alias);
  t.Field("MaxDistanceSettings", &SoundSettingsData::MaxDistanceSettings);
}

}  // namespace battle
