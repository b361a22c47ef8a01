/*
 * Tells apart the kinds of session a server can run.
 */
#pragma once

#include <cstdint>

#include "engine/types/TypeInfo.h"

namespace battle {

enum class GameMode : int32_t { None = 0, Raid = 1, Tutorial = 2 };
void Describe(engine::TypeBuilder<GameMode>& t);

}  // namespace battle
