/*
 * Declares the registration of the audio types, with the registry only forward-declared.
 */
#pragma once

namespace engine {

class TypeRegistry;

void RegisterAudioTypes(TypeRegistry& r);

}  // namespace engine
