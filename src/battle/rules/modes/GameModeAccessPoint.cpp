/*
 * Lets code that has just the world reach the running game mode and its map settings, through a
 * singleton that holds a plain pointer and doesn't own the mode.
 */
#include "battle/rules/modes/GameModeAccessPoint.h"

#include "engine/entity/World.h"
#include "net/time/GameTime.h"

namespace battle {

void ServerEmptyGameMode::InitializeFrom(engine::World& world, BattleSession*, core::OperationProcessor*) {
  // Main time starts at once here, at the current tick.
  _mainTimeStartTick = net::GlobalGameTimeProvider(world).GetGameTime().Tick;
}

IServerGameMode* GameModeAccessPoint::TryGetGameMode(engine::World& world) {
  const auto* accessPoint = world.Single<GameModeAccessPoint>();
  return accessPoint ? accessPoint->GameMode : nullptr;
}

const meta::MapSettingsData* GameModeAccessPoint::TryGetMapSettings(engine::World& world) {
  const IServerGameMode* gameMode = TryGetGameMode(world);
  return gameMode ? gameMode->MapSettings() : nullptr;
}

}  // namespace battle
