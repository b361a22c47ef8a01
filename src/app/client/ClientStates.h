#pragma once

#include <exception>
#include <functional>
#include <optional>
#include <string>

#include "app/client/ClientGameLoop.h"
#include "battle/client/loading/SceneDescription.h"
#include "battle/client/localization/MessageBoxConfiguration.h"

namespace battle {
class EquipmentVisualController;
}
namespace core {
class CommonNetworkProblemEventArgs;
class ConfigVarManager;
}  // namespace core
namespace meta {
struct SessionServerInformationDto;
}
namespace ui {
class GlobalMapFakeManager;
class LogoScreenController;
class ShelterUiController;
class UiManager;
}  // namespace ui

namespace app {

class IClientContentUpdater;
class ShelterServices;
class ShelterWorld;

// A state that fails leads to the lobby, which tells the player why.
class ClientState : public IGameState, public engine::TaskOwner {
 public:
  using Message = std::optional<battle::MessageBoxConfiguration>;

  explicit ClientState(ClientGameLoop& owner) : _owner(owner) {}

  void Enter() override { RunAndWatch(); }
  void Update() override {}
  void Leave() override;

 protected:
  virtual engine::Task<> Run() = 0;
  // What the state leads to when Run has failed.
  virtual void HandleFailure(const battle::MessageBoxConfiguration& message);
  // To the lobby, which shows the message. What was prepared for a raid in this process is taken back.
  void ReturnToLobby(const battle::MessageBoxConfiguration& message);
  // For the states to which others lead: shows the message here, and begins anew once the player has read it.
  engine::Task<> TryAgain(battle::MessageBoxConfiguration message, std::function<void()> begin);

  // Waits until the game is there. It stays covered until ShowScene. Fails when it can't be loaded.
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
  // Asks the player whether he goes back to the raid there. For GoToBattle everything is ready when he does.
  void OfferReturn(const meta::SessionServerInformationDto& server, std::function<void()> accept,
                   std::function<void()> decline);

  ClientGameLoop& _owner;

 private:
  engine::Task<> RunAndWatch();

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
  void HandleFailure(const battle::MessageBoxConfiguration& message) override;
  // That of the scene, else one of its own.
  engine::Task<> FindLogoScreen();
  std::unique_ptr<IGameState> MakeNextState();

  engine::Ref<ui::LogoScreenController> _logoScreen;
  engine::Ref<engine::SceneObject> _ownLogoScreen;
  std::unique_ptr<IClientContentUpdater> _contentUpdater;
};

// Where the player lives between battles.
class ClientShelterState final : public ClientState, public IGameStateWorldLifetimeController {
 public:
  // The message is what the player has to know about his way here.
  explicit ClientShelterState(ClientGameLoop& owner, Message message = {});
  ~ClientShelterState() override;
  bool RecreateOnLeave() const override { return true; }
  void Update() override;
  void Leave() override;

 private:
  engine::Task<> Run() override;

  engine::Task<> LoadScreens();
  // To a raid that goes on without the player, if there is one.
  engine::Task<> CheckLastSession();
  engine::Task<> CancelLastSession();
  void OnNetworkProblem(const core::CommonNetworkProblemEventArgs& eventArgs);
  void DressFigure();

  // --- The way to a raid
  void SubscribeToScreens();
  engine::Task<> FindMatch(std::string mapName);
  engine::Task<> CancelMatch();

  const Message _message;
  std::unique_ptr<ShelterServices> _services;
  std::unique_ptr<ShelterWorld> _shelterWorld;
  engine::Ref<ui::ShelterUiController> _screens;  // thin clients have none, and no map
  engine::Ref<ui::GlobalMapFakeManager> _globalMap;
  engine::Ref<battle::EquipmentVisualController> _figure;  // stands in the shelter for the player
  int32_t _figureVersion = -1;                             // of the equipment that the figure wears
  engine::Task<> _matchmaking;                             // as long as it runs, a raid is being looked for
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
