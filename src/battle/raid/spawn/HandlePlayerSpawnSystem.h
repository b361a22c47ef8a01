#pragma once

#include <functional>
#include <optional>

#include "engine/scene/Ref.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class ConfigVarManager;
}

namespace net {
struct ReadyForBattleResponse;
}

namespace battle {

class CharacterCameraController;
class ICameraManager;

// Waits until the own character of a client is there with all that is seen of it, and hands it to the player: from then
// on his commands go to it, and the cameras show it.
class HandlePlayerSpawnSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                      public engine::IInjectable {
 public:
  ENGINE_TYPE(HandlePlayerSpawnSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

  // The player has got his character, and has lost it.
  void SetListeners(std::function<void(int32_t playerId)> onPlayerSpawned, std::function<void()> onPlayerDespawned) {
    _onPlayerSpawned = std::move(onPlayerSpawned);
    _onPlayerDespawned = std::move(onPlayerDespawned);
  }
  // Where the character looks at first.
  void HandleReadyForBattleResponse(const net::ReadyForBattleResponse& response);
  // How long the player sees his dead character; none without a camera that follows it.
  std::optional<float> GetDeathCameraDuration() const;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool IsReady(engine::Entity character);
  void HandleSpawn(engine::Entity character);
  void SetUpCamera(engine::Entity character);

  engine::EntityQuery _characters;
  engine::EntityQuery _receivingItems;
  engine::EntityQuery _connections;
  engine::EntityQuery _cameraRigs;
  engine::EntityQuery _cameras;
  ICameraManager* _cameraManager = nullptr;

  engine::Entity _playerEntity;  // null until it is handed over
  engine::Ref<CharacterCameraController> _playerCameraController;
  int32_t _notReceivingItemsFramesCount = 0;
  std::optional<float> _playerAppearDelay;  // seconds left, since the character was seen first
  float _playerInitialYaw = 0;
  float _playerInitialPitch = 0;
  std::function<void(int32_t)> _onPlayerSpawned;  // these two may be empty
  std::function<void()> _onPlayerDespawned;
};

}  // namespace battle
