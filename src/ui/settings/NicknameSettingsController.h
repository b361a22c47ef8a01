#pragma once

#include <functional>
#include <memory>
#include <string>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/scene/Component.h"
#include "engine/tasks/Task.h"

namespace core {
class ConfigVarManager;
}
namespace meta {
class Account;
struct SetAccountNicknameResult;
}  // namespace meta
namespace net {
class AccountManager;
}

namespace ui {

class InputTextSettingsController;
class MessageBox;
class SettingsRows;
class UiManager;

// The row of the settings with the player's nickname. A new one has to be confirmed by the player, and then by the meta
// server, which may refuse it.
class NicknameSettingsController final : public engine::Component {
 public:
  ENGINE_TYPE(NicknameSettingsController)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // `onChanged` is called after each answer of the meta server. The services have to outlive the row.
  void AddRow(const SettingsRows& rows, engine::SceneObject& section, UiManager& uiManager,
              net::AccountManager& accountManager, std::function<void()> onChanged);
  // Shows the nickname of the current account.
  void Refresh() const;

 private:
  // What the player is told about an answer.
  struct Reply {
    const battle::MessageBoxConfiguration& Message;
    bool OffersAnotherTry = false;
  };

  const meta::Account* Account() const;  // null until an account is logged in
  bool CanChangeNickname() const;
  void AskWhetherToChange(const std::string& nickname);
  engine::Task<> Change(std::string nickname);
  void CloseMessageBox();
  Reply ReplyTo(const meta::SetAccountNicknameResult& result) const;
  void Tell(const meta::SetAccountNicknameResult& result) const;
  battle::MessageBoxConfiguration RateLimitMessage(engine::UtcTime nextPossibleChange) const;

  engine::LocalizedString _nicknameHeaderText;
  engine::LocalizedString _nicknameButtonText;
  battle::MessageBoxConfiguration _comingSoonMessage;
  battle::MessageBoxConfiguration _changeNicknameMessage;
  battle::MessageBoxConfiguration _nicknameChangeSuccessMessage;
  battle::MessageBoxConfiguration _nicknameChangeFailedMessage;
  battle::MessageBoxConfiguration _nicknameChangeRateLimitMessage;  // {time} is the time until the next change
  battle::MessageBoxConfiguration _nicknameChangeAlreadyTakenMessage;
  battle::MessageBoxConfiguration _nicknameChangeInvalidContentMessage;
  battle::MessageBoxConfiguration _nicknameChangeInvalidCharsetMessage;
  battle::MessageBoxConfiguration _nicknameChangeTooShortMessage;  // {nickname-length-constraint} is the limit
  battle::MessageBoxConfiguration _nicknameChangeTooLongMessage;

  engine::Ref<InputTextSettingsController> _nicknameInputController;
  engine::Ref<MessageBox> _nicknameChangeMessageBox;  // asks whether to change it
  UiManager* _uiManager = nullptr;
  net::AccountManager* _accountManager = nullptr;
  std::function<void()> _onChanged;
  // The {account-nickname} of all messages.
  const std::shared_ptr<engine::StringVariable> _newNicknameVariable = std::make_shared<engine::StringVariable>();
};

}  // namespace ui
