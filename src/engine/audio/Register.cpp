/*
 * Adds the source, listener and mixer types to a registry, after naming the module "audio".
 */
#include "engine/audio/Register.h"

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

void RegisterAudioTypes(TypeRegistry& r) {
  r.Module("audio");
  r.Add<AudioSource>();
  r.Add<AudioListener>();
  r.Add<AudioMixer>();
}

}  // namespace engine
