#pragma once

#include "engine/entity/World.h"

namespace battle {

struct MapSettingsData;

// Decides how a session runs.
class IServerGameMode {
 public:
  virtual ~IServerGameMode() = default;
  virtual const MapSettingsData* MapSettings() const = 0;  // null when the mode needs none
};

// How others find the running game mode: a singleton of the server's world.
struct GameModeAccessPoint {
  IServerGameMode* GameMode = nullptr;

  // Null when no mode is running.
  static const MapSettingsData* TryGetMapSettings(engine::World& entityManager) {
    const auto* accessPoint = entityManager.Single<GameModeAccessPoint>();
    return accessPoint && accessPoint->GameMode ? accessPoint->GameMode->MapSettings() : nullptr;
  }
};

}  // namespace battle
