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

// The screen before the shelter. The lobby's state tells it how far the login and the search for a match are, and hears
// by events what the player wants.
class LobbyUiController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(LobbyUiController)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  void InjectFrom(engine::Scope& scope) override;
  // Once all that it shows has its services.
  void Initialize();
  void Shutdown();

  // A cover lies over the screen until the player is logged in, and another one while the account is on its way.
  void SetLoggedIn(bool loggedIn);
  void SetRetrievingInformation(bool retrieving);
  void SetSearchingForMatch(bool searching);
  // Shows the player's character, as long as the account has its equipment.
  void SetAccount(const meta::Account& account);
  void ForgetAccount();  // before its equipment goes
  // A field for the address of a battle server, instead of the search for one.
  void SetCustomServerEnabled(bool enabled);
  void SetCustomServerAddress(std::string address);  // an empty one is ignored
  void SetBuildVersion(std::string version);
  // To be accepted before the first login; asks for the addresses of both texts as arguments.
  const battle::MessageBoxConfiguration& GetTermsAndPolicyMessage() const { return _termsAndPolicyMessage; }

  ButtonController& FindMatchButton() const;
  ButtonController& ManageShelterButton() const;

  void SetVisible(bool value) override;
  void OnCreate() override;

 private:
  void ToggleMusic();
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
  std::string _mapName;  // where the search leads
  engine::Ref<ButtonController> _musicOffButton;
  engine::Ref<engine::AudioSource> _music;
  engine::Ref<ButtonController> _manageShelterButton;
  engine::Ref<CharacterVisualController> _accountCharacterVisual;
  engine::Ref<SocialButtonsController> _socialButtons;
  engine::Ref<engine::LocalizedText> _buildInfo;

  core::EventManager* _eventManager = nullptr;
  engine::Tween _loginFade;
  engine::Tween _retrievingInformationFade;
};

}  // namespace ui
