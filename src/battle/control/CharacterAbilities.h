#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace battle {

// What a character can do now. Bits.
enum class CharacterAbilities : int32_t {
  None = 0,
  Walk = 1,
  Run = 2,
  Sprint = 4,
  Jump = 8,
  Crouch = 16,
  Stand = 32,
  AimDownSight = 64,
  Attack = 128
};
void Describe(engine::TypeBuilder<CharacterAbilities>& t);

}  // namespace battle
