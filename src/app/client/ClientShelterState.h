#pragma once

#include <memory>
#include <optional>
#include <string>

#include "app/client/CharacterInput.h"
#include "app/client/ClientStates.h"
#include "app/client/ShelterBotSpawnManager.h"
#include "app/client/ShelterEquipmentUpdateManager.h"
#include "app/client/ShelterModuleCameraChangedHandler.h"
#include "app/client/ShelterWorldPause.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/BattleServerConnection.h"

namespace battle {
class ClientShelterStateSystem;
class ShelterHudDataProvider;
class ShelterModulesVisual;
}  // namespace battle
namespace ui {
class GlobalMapFakeManager;
class ShelterUiController;
}  // namespace ui

namespace app {

class ShelterServices;
class ShelterWorld;

// The shelter, where the player lives between raids and walks around in the clothes of the account.
class ClientShelterState final : public ClientState, public IGameStateWorldLifetimeController {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // The message is shown to the player on arrival. With `awaitsResults`, those of the last raid aren't saved yet: when
  // they are, the player enters home anew.
  explicit ClientShelterState(ClientGameLoop& owner, Message message = {}, bool awaitsResults = false);
  ~ClientShelterState() override;
  bool RecreateOnLeave() const override { return true; }
  void Update() override;
  void Leave() override;

 private:
  engine::Task<> Run() override;

  // --- The way in
  engine::Task<> LoadScreens();
  void InitializeScreens();
  void ShowModules();
  void AddSystem();
  void BuildClientWorldScope();
  void OnPlayerSpawned(int32_t playerId);
  void AddCompany();
  // Offers to return to a raid that goes on without the player, if there is one.
  engine::Task<> CheckLastSession();
  engine::Task<> AwaitResults();
  engine::Task<> CancelLastSession();

  void HandleUserInput();
  // Whether the player sees nothing of the shelter.
  bool IsCovered() const;
  void SubscribeToEvents();
  void OnNetworkProblem(const core::CommonNetworkProblemEventArgs& eventArgs);

  // --- The way to a raid
  void SubscribeToScreens();
  engine::Task<> FindMatch(std::string mapName);
  engine::Task<> CancelMatch();

  const Message _message;
  const bool _awaitsResults;
  bool _wasRaidRunning = false;  // when the data of the shelter was requested, which then lacks the raid's results
  const engine::Stopwatch _loadingTimer;  // since the state's beginning
  std::unique_ptr<ShelterWorld> _shelterWorld;
  std::unique_ptr<ShelterServices> _services;
  engine::Ref<ui::ShelterUiController> _screens;
  engine::Ref<ui::GlobalMapFakeManager> _globalMap;
  engine::Ref<battle::ShelterModulesVisual> _modulesVisual;

  // The client's own world.
  std::optional<net::BattleServerConnection> _connection;
  std::optional<net::OperationChannel> _channel;
  battle::ClientShelterStateSystem* _system = nullptr;  // belongs to the world
  std::unique_ptr<engine::Scope> _clientWorldScope;     // the services of the world's systems
  std::optional<CharacterInput> _characterInput;
  std::unique_ptr<battle::ShelterHudDataProvider> _hudDataProvider;  // null until the player's character is there
  std::optional<ShelterWorldPause> _pause;
  std::optional<ShelterBotSpawnManager> _merchants;
  std::optional<ShelterEquipmentUpdateManager> _clothes;  // absent in demonstrations, where nobody changes clothes
  std::optional<ShelterModuleCameraChangedHandler> _moduleCameras;
  bool _isInputEnabled = true;  // scripts can disable the player's input

  engine::Task<> _matchmaking;  // runs while a raid is being looked for
  bool _hasToldThatItIsTooLate = false;
  bool _returnToLobbyRequested = false;
};

}  // namespace app
