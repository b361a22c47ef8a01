#pragma once

#include <string>

#include "app/client/ClientGameLoop.h"
#include "battle/client/loading/SceneDescription.h"

namespace battle {
class LogoScreenController;
}
namespace core {
class CommonNetworkProblemEventArgs;
class ConfigVarManager;
}  // namespace core
namespace ui {
class GlobalMapFakeManager;
class ShelterUiController;
class UiManager;
}  // namespace ui

namespace app {

class IClientContentUpdater;
class ShelterServices;
class ShelterWorld;

class ClientState : public IGameState, public engine::TaskOwner {
 public:
  explicit ClientState(ClientGameLoop& owner) : _owner(owner) {}

  void Enter() override { Run(); }
  void Update() override {}
  void Leave() override;

 protected:
  virtual engine::Task<> Run() = 0;

  // Waits until the game is there. It stays covered until ShowScene.
  engine::Task<> GoToScene(std::string name);
  void ShowScene();
  const std::string& NameOfScene(battle::SceneType type) const;
  // Those of the place where the game is now hold as long as the state; the scope has its services.
  void ApplySettings(engine::Scope* scope = nullptr);
  // What sounds in the world; the screens are still heard.
  void SetEffectsMuted(bool muted);
  // The world is left, with its listener.
  void StopSounds();
  // Loads what the state's screens stand on. The login asks the player there, too.
  engine::Task<> LoadUi();
  ui::UiManager& Ui() const;
  // What the player has chosen, as far as the place makes a difference.
  void ApplyGameplaySettings();
  // To the battle server that the matchmaker has found.
  void GoToBattle();

  ClientGameLoop& _owner;

 private:
  const battle::SceneDescription* _settingOverrides = nullptr;
  engine::Ref<engine::SceneObject> _uiBaseSystems;
  engine::Ref<ui::UiManager> _uiManager;
};

// Brings the content up to date and loads the game, behind its name; then to the lobby or to the first raid.
class ClientLogoScreenState final : public ClientState {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit ClientLogoScreenState(ClientGameLoop& owner);
  ~ClientLogoScreenState() override;
  void Leave() override;

 private:
  engine::Task<> Run() override;
  // That of the scene, else one of its own.
  engine::Task<> FindLogoScreen();
  std::unique_ptr<IGameState> MakeNextState();

  engine::Ref<battle::LogoScreenController> _logoScreen;
  engine::Ref<engine::SceneObject> _ownLogoScreen;
  std::unique_ptr<IClientContentUpdater> _contentUpdater;
};

// Where the player lives between battles.
class ClientShelterState final : public ClientState, public IGameStateWorldLifetimeController {
 public:
  explicit ClientShelterState(ClientGameLoop& owner);
  ~ClientShelterState() override;
  bool RecreateOnLeave() const override { return true; }
  void Update() override;
  void Leave() override;

 private:
  engine::Task<> Run() override;

  engine::Task<> LoadScreens();
  void OnNetworkProblem(const core::CommonNetworkProblemEventArgs& eventArgs);

  // --- The way to a raid
  void SubscribeToScreens();
  engine::Task<> FindMatch(std::string mapName);
  engine::Task<> CancelMatch();

  std::unique_ptr<ShelterServices> _services;
  std::unique_ptr<ShelterWorld> _shelterWorld;
  engine::Ref<ui::ShelterUiController> _screens;  // thin clients have none, and no map
  engine::Ref<ui::GlobalMapFakeManager> _globalMap;
  engine::Task<> _matchmaking;  // as long as it runs, a raid is being looked for
  bool _hasToldThatItIsTooLate = false;
  bool _returnToLobbyRequested = false;
};

// Makes the first raid ready, which is played in this process.
class PrepareForCoreTutorialClientState final : public ClientState {
 public:
  using ClientState::ClientState;

 private:
  engine::Task<> Run() override;
};

}  // namespace app
