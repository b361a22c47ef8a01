#include "battle/rules/modes/GameModeAccessPoint.h"

#include "engine/entity/World.h"
#include "net/time/GameTime.h"

namespace battle {

void ServerEmptyGameMode::InitializeFrom(engine::World& world, BattleSession*, core::OperationProcessor*) {
  _mainTimeStartTick = net::GlobalGameTimeProvider(world).GetGameTime().Tick;
}

IServerGameMode* GameModeAccessPoint::TryGetGameMode(engine::World& entityManager) {
  const auto* accessPoint = entityManager.Single<GameModeAccessPoint>();
  return accessPoint ? accessPoint->GameMode : nullptr;
}

const meta::MapSettingsData* GameModeAccessPoint::TryGetMapSettings(engine::World& entityManager) {
  const IServerGameMode* gameMode = TryGetGameMode(entityManager);
  return gameMode ? gameMode->MapSettings() : nullptr;
}

}  // namespace battle
