#pragma once

#include <string>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core
namespace engine {
class AudioSource;
class CanvasGroup;
class LocalizedText;
class TextField;
}  // namespace engine
namespace meta {
class Account;
}

namespace ui {

class ButtonController;
class CharacterVisualController;
class SocialButtonsController;

// The screen before the shelter. The lobby's state reports the progress of the login and of the matchmaking to the
// screen, and gets the player's actions by events.
class LobbyUiController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(LobbyUiController)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  void InjectFrom(engine::Scope& scope) override;
  // Call it once all parts of the screen have their services.
  void Initialize();
  void Shutdown();

  // Covers the screen until the player is logged in, and with another cover while the account is being loaded.
  void SetLoggedIn(bool loggedIn);
  void SetRetrievingInformation(bool retrieving);
  void SetSearchingForMatch(bool searching);
  // Shows the player's character. Call ForgetAccount before the account's equipment is destroyed.
  void SetAccount(const meta::Account& account);
  void ForgetAccount();  // call it before the account's equipment is destroyed
  // Shows a field for the address of a battle server, which replaces the matchmaking.
  void SetCustomServerEnabled(bool enabled);
  void SetCustomServerAddress(std::string address);  // an empty one is ignored
  void SetBuildVersion(std::string version);
  // The player has to accept this before the first login. Its arguments are the addresses of the terms and the policy.
  const battle::MessageBoxConfiguration& GetTermsAndPolicyMessage() const { return _termsAndPolicyMessage; }

  ButtonController& FindMatchButton() const;
  ButtonController& ManageShelterButton() const;

  void SetVisible(bool value) override;
  void OnCreate() override;

 private:
  void NameMusicButton();

  battle::MessageBoxConfiguration _termsAndPolicyMessage;
  engine::Ref<BaseView> _cbtWarningView;
  engine::Ref<engine::CanvasGroup> _loginView;
  engine::Ref<engine::CanvasGroup> _retrievingInformationView;
  engine::Ref<BaseView> _customServerView;
  engine::Ref<BaseView> _matchmakingView;
  engine::Ref<engine::TextField> _inputField;
  engine::Ref<ButtonController> _connectButton;
  engine::Ref<ButtonController> _findMatchButton;
  std::string _mapName;  // the map that the matchmaking uses
  engine::Ref<ButtonController> _musicOffButton;
  engine::Ref<engine::AudioSource> _music;
  engine::Ref<ButtonController> _manageShelterButton;
  engine::Ref<ButtonController> _settingsButton;
  engine::Ref<CharacterVisualController> _accountCharacterVisual;
  engine::Ref<SocialButtonsController> _socialButtons;
  engine::Ref<engine::LocalizedText> _buildInfo;

  core::EventManager* _eventManager = nullptr;
  engine::Tween _loginFade;
  engine::Tween _retrievingInformationFade;
};

}  // namespace ui
