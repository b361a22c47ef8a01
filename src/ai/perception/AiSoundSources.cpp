/*
 * Collects the playing sounds and works out which of them a legacy listener hears. The sound
 * system calls VisitPlayingEvent for the sounds, which fills the list that both ways of hearing
 * read. Execute then compares a power level in decibels with the listener's threshold for each
 * source.
 */
#include "ai/perception/AiSoundSources.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/math/Vector.h"

namespace ai {

// Copies all that the bots need later, so that nothing here refers to the event or its player
// after the visit. A sound without a player gets owner 0.
void AiSoundEventsOwner::VisitPlayingEvent(core::Handle soundHandle, const battle::SoundEvent& soundEvent,
                                           const battle::SoundOverrideParameters& overrideParameters,
                                           const battle::TrackableSoundEventsPlayer* owner, engine::Vec3 position,
                                           float volume, float maxDistance) {
  _soundSources.push_back({.OwnerId = owner ? owner->OwnerId : 0,
                           .SoundId = soundEvent.SoundId(),
                           .Handle = soundHandle,
                           .Category = soundEvent.Category(),
                           .ClipRms = soundEvent.ClipRms(),
                           .Position = position,
                           .Volume = volume,
                           .MinDistance = soundEvent.MinDistance(),
                           .MaxDistance = maxDistance,
                           .RolloffMode = soundEvent.RolloffMode(),
                           .OverrideParameters = overrideParameters});
}

void GatherSoundsEvents::Execute(const std::vector<AiSoundSourceData>& sources,
                                 std::vector<SoundEventData>& soundEvents) const {
  for (const AiSoundSourceData& source : sources) {
    if (source.OwnerId == ListenerId) continue;
    const bool isInside = AreaUtils::IsExtendedAreaContainsPoint(AreaBoxes, AreaExtends, source.Position, true);
    const float sensitivity = isInside ? InsideSensitivity : OutsideSensitivity;
    // Also protects the division below from a zero sensitivity.
    if (sensitivity <= 0) continue;
    // Sensitivity shrinks the distance: 40 at sensitivity 2 counts as 20, so a sound with a
    // MaxDistance of 20 is still heard.
    const float level =
        CalculatePowerLevelAtDistance(source, engine::Distance(ListenerPosition, source.Position) / sensitivity);
    if (!(level > MinSoundLevel)) continue;  // also skips NaN
    soundEvents.push_back({.OwnerId = source.OwnerId,
                           .Handle = source.Handle,
                           .Category = source.Category,
                           .Position = source.Position,
                           .PowerLevel = level,
                           .MaxDistance = source.MaxDistance});
  }
}

float GatherSoundsEvents::CalculatePowerLevelAtDistance(const AiSoundSourceData& source, float distance) const {
  // Within MaxDistance, including the limit itself, the level does not depend on the distance.
  const float volume = distance > source.MaxDistance ? 0 : source.Volume;
  // The caller wants a level above MinSoundLevel, so returning the minimum itself means unheard.
  if (volume <= 0) return MinSoundLevel;
  // Volume 0.5 and ClipRms 0.2 give 10 * log10(0.1) = -10. A ClipRms of 0 gives minus infinity,
  // which the clamp raises to the minimum.
  const float level = 10 * std::log10(volume * source.ClipRms);
  return std::isnan(level) ? level : std::clamp(level, MinSoundLevel, std::numeric_limits<float>::max());
}

}  // namespace ai
