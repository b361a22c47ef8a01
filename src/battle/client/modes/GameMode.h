#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace battle {

enum class GameMode : int32_t { None = 0, Raid = 1, Tutorial = 2 };
void Describe(engine::TypeBuilder<GameMode>& t);

enum class GameModePhase : int32_t {
  None = 0,  // for modes without phases
  WaitForPlayers = 1,
  Countdown = 2,
  MainTime = 3,
  ExtraTime = 4,  // new players can't join
  Shutdown = 5
};
void Describe(engine::TypeBuilder<GameModePhase>& t);

}  // namespace battle
