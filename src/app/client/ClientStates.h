#pragma once

#include <exception>
#include <functional>
#include <optional>
#include <string>

#include "app/client/ClientGameLoop.h"
#include "battle/client/loading/SceneDescription.h"
#include "battle/client/localization/MessageBoxConfiguration.h"

namespace core {
class CommonNetworkProblemEventArgs;
class ConfigVarManager;
}  // namespace core
namespace meta {
struct SessionServerInformationDto;
}
namespace ui {
class LogoScreenController;
class UiManager;
}  // namespace ui

namespace app {

class IClientContentUpdater;

// The base of all states of clients. A state that fails leads to the lobby, which tells the player why.
class ClientState : public IGameState, public engine::TaskOwner {
 public:
  using Message = std::optional<battle::MessageBoxConfiguration>;

  explicit ClientState(ClientGameLoop& owner) : _owner(owner) {}

  void Enter() override { RunAndWatch(); }
  void Update() override {}
  void Leave() override;

 protected:
  virtual engine::Task<> Run() = 0;
  // Called when Run has failed: goes to the next state with the message.
  virtual void HandleFailure(const battle::MessageBoxConfiguration& message);
  // Goes to the lobby, which shows the message. Undoes the preparations for a raid in this process.
  void ReturnToLobby(const battle::MessageBoxConfiguration& message);
  // For states to which failures lead: shows the message, and begins anew when the player has read it.
  engine::Task<> TryAgain(battle::MessageBoxConfiguration message, std::function<void()> begin);

  // Loads a scene and waits for it. The picture stays covered until ShowScene. Fails if the scene can't be loaded.
  // Through the loading scene, the old scene has left the memory before the new one is loaded.
  enum class Way : uint8_t { ThroughLoadingScene, Direct };
  engine::Task<> GoToScene(std::string name, Way way = Way::ThroughLoadingScene);
  // Loads the map of a raid, like GoToScene. A battle server in this process gets its part of the map, too.
  engine::Task<> GoToMap(std::string name);
  void ShowScene();
  const std::string& NameOfScene(battle::SceneType type) const;
  // Applies the settings for the current place for as long as the state lasts. The scope has the place's services.
  void ApplySettings(engine::Scope* scope = nullptr);
  // Mutes the sounds of the world. The sounds of screens are still heard.
  void SetEffectsMuted(bool muted);
  // Stops all sounds of the world. Call it when the world, with its listener, is left.
  void StopSounds();
  // Loads the UiManager for the state's screens. The login uses it, too, to ask the player.
  engine::Task<> LoadUi();
  ui::UiManager& Ui() const;
  // Logs the player out, and returns to the logo screen, which updates the content.
  void ReturnToLogoScreen();
  // Loads the cameras that follow the player's character.
  engine::Task<> LoadCharacterCamera();
  // Applies the player's gameplay settings, as far as they differ between places.
  void ApplyGameplaySettings();
  // Goes to the battle server that the matchmaker has found.
  void GoToBattle();
  // Asks the player whether to return to the raid on that server. If the player accepts, GoToBattle can be called.
  void OfferReturn(const meta::SessionServerInformationDto& server, std::function<void()> accept,
                   std::function<void()> decline);

  ClientGameLoop& _owner;
  engine::Ref<engine::SceneObject> _characterCameraSetup;

 private:
  engine::Task<> RunAndWatch();
  engine::Task<> Load(std::string name, bool isServer, Way way);

  const battle::SceneDescription* _settingOverrides = nullptr;
  engine::Ref<engine::SceneObject> _uiBaseSystems;
  engine::Ref<ui::UiManager> _uiManager;
};

// Updates the content and loads the game behind the logo screen. Leads to the lobby or to the first raid.
class ClientLogoScreenState final : public ClientState {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  explicit ClientLogoScreenState(ClientGameLoop& owner);
  ~ClientLogoScreenState() override;
  void Leave() override;

 private:
  engine::Task<> Run() override;
  void HandleFailure(const battle::MessageBoxConfiguration& message) override;
  // Finds the logo screen of the scene, or creates one.
  engine::Task<> FindLogoScreen();
  std::unique_ptr<IGameState> MakeNextState();

  engine::Ref<ui::LogoScreenController> _logoScreen;
  engine::Ref<engine::SceneObject> _ownLogoScreen;
  std::unique_ptr<IClientContentUpdater> _contentUpdater;
};

// Prepares the first raid, which is played in this process.
class PrepareForCoreTutorialClientState final : public ClientState {
 public:
  using ClientState::ClientState;

 private:
  engine::Task<> Run() override;
};

}  // namespace app
