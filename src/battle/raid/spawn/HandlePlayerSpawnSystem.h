#pragma once

#include <functional>
#include <optional>

#include "engine/base/Clock.h"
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

class AnalyticManager;
class CharacterCameraController;
class ICameraManager;

// Waits until the client's own character is complete, with its clothes, weapons and items, and gives the player control
// over it: from then on the player's commands go to the character, and the cameras show it.
class HandlePlayerSpawnSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                      public engine::IInjectable {
 public:
  ENGINE_TYPE(HandlePlayerSpawnSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

  // The functions are called when the player gets a character, and when the player loses it.
  void SetListeners(std::function<void(int32_t playerId)> onPlayerSpawned, std::function<void()> onPlayerDespawned) {
    _onPlayerSpawned = std::move(onPlayerSpawned);
    _onPlayerDespawned = std::move(onPlayerDespawned);
  }
  // From now on, the player hears from behind his character. Before, from the scene's camera, wherever it looks.
  void EnableAudioListenerOnPlayer() { _enableAudioListenerOnPlayer = true; }
  // Sets the direction in which the character looks at first.
  void HandleReadyForBattleResponse(const net::ReadyForBattleResponse& response);
  // How long the player sees the dead character; nothing without a camera that follows it.
  std::optional<float> GetDeathCameraDuration() const;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool IsReady(engine::Entity character);
  bool IsVisualMissing(engine::Entity entity) const;
  bool IsDressed(engine::Entity character) const;
  bool IsArmed(engine::Entity character) const;
  void HandleSpawn(engine::Entity character);
  void SetUpCamera(engine::Entity character);

  engine::EntityQuery _characters;
  engine::EntityQuery _receivingItems;
  engine::EntityQuery _connections;
  engine::EntityQuery _cameraRigs;
  engine::EntityQuery _cameras;
  ICameraManager* _cameraManager = nullptr;
  AnalyticManager* _analyticManager = nullptr;  // null in tests

  engine::Entity _playerEntity;  // null until the player controls the character
  engine::Ref<CharacterCameraController> _playerCameraController;
  int32_t _notReceivingItemsFramesCount = 0;
  std::optional<engine::Stopwatch> _playerEquipmentLoading;  // runs from the first sight of the character on
  float _playerAppearDelay = 0;                              // seconds left until the player gets control
  bool _enableAudioListenerOnPlayer = false;
  float _playerInitialYaw = 0;
  float _playerInitialPitch = 0;
  std::function<void(int32_t)> _onPlayerSpawned;  // this and the next may be empty
  std::function<void()> _onPlayerDespawned;
};

}  // namespace battle
