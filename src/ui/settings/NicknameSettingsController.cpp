/*
 * Runs the settings row that shows the player's nickname and carries a new one through to the meta
 * server. AddRow gives the row two callbacks: CanChangeNickname decides whether editing is
 * allowed, and AskWhetherToChange receives the finished text and opens a confirmation box.
 * Confirming starts Change, which waits for the server, reports the answer through Tell and puts
 * the account's nickname back into the row. The open box is remembered in
 * _nicknameChangeMessageBox, which also tells Change whether the question still stands. AddRow has
 * to come before Refresh, because it sets the pointers that Refresh uses.
 */
#include "ui/settings/NicknameSettingsController.h"

#include <algorithm>

#include "core/config/ConfigVarManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/Account.h"
#include "meta/api/AccountApi.h"
#include "net/account/AccountManager.h"
#include "ui/controllers/MessageBox.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/SettingsButtons.h"
#include "ui/settings/SettingsRows.h"

namespace ui {

using battle::MessageBoxConfiguration;

namespace {

const engine::Logger kLog = engine::Logger::Get("GamePreferencesController");

// CanChangeNickname reads this without a null check, so RegisterConfigVars has to run before the
// player can use the row.
core::ConfigVar* _canChangeNickname;

}  // namespace

void NicknameSettingsController::Describe(engine::TypeBuilder<NicknameSettingsController>& t) {
  using Self = NicknameSettingsController;
  t.Base<engine::Component>();
  t.Field("_nicknameHeaderText", &Self::_nicknameHeaderText);
  t.Field("_nicknameButtonText", &Self::_nicknameButtonText);
  t.Field("_comingSoonMessage", &Self::_comingSoonMessage);
  t.Field("_changeNicknameMessage", &Self::_changeNicknameMessage);
  t.Field("_nicknameChangeSuccessMessage", &Self::_nicknameChangeSuccessMessage);
  t.Field("_nicknameChangeFailedMessage", &Self::_nicknameChangeFailedMessage);
  t.Field("_nicknameChangeRateLimitMessage", &Self::_nicknameChangeRateLimitMessage);
  t.Field("_nicknameChangeAlreadyTakenMessage", &Self::_nicknameChangeAlreadyTakenMessage);
  t.Field("_nicknameChangeInvalidContentMessage", &Self::_nicknameChangeInvalidContentMessage);
  t.Field("_nicknameChangeInvalidCharsetMessage", &Self::_nicknameChangeInvalidCharsetMessage);
  t.Field("_nicknameChangeTooShortMessage", &Self::_nicknameChangeTooShortMessage);
  t.Field("_nicknameChangeTooLongMessage", &Self::_nicknameChangeTooLongMessage);
}

void NicknameSettingsController::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_canChangeNickname, {"game.can_change_nickname", "true", "Players can change their nickname"});
}

void NicknameSettingsController::AddRow(const SettingsRows& rows, engine::SceneObject& section, UiManager& uiManager,
                                        net::AccountManager& accountManager, std::function<void()> onChanged) {
  _uiManager = &uiManager;
  _accountManager = &accountManager;
  _onChanged = std::move(onChanged);
  InputTextSettingsController& row = rows.AddText(section);
  // The row starts with an empty text and shows the nickname only after Refresh. Both callbacks
  // capture this controller, so it has to live as long as the row can call them.
  row.InitializeFrom(
      {}, _nicknameHeaderText, _nicknameButtonText, [this](const std::string& text) { AskWhetherToChange(text); },
      [this] { return CanChangeNickname(); });
  _nicknameInputController = &row;
}

void NicknameSettingsController::Refresh() const {
  const meta::Account* account = Account();
  // SetText also resets the text that the row compares edits with, so typing the current nickname
  // again doesn't count as a change.
  _nicknameInputController->SetText(account ? account->GetNickname() : std::string());
}

const meta::Account* NicknameSettingsController::Account() const {
  const meta::Account* account = _accountManager->GetAccount();
  // An account with an empty id counts as not logged in, so callers need only one null test.
  return account && !account->GetId().IsEmpty() ? account : nullptr;
}

// --- Checks and confirmation

bool NicknameSettingsController::CanChangeNickname() const {
  if (!_canChangeNickname->BoolValue()) {
    _uiManager->ShowMessageBox(_comingSoonMessage, {});
    return false;
  }
  const meta::Account* account = Account();
  // Refuses without a message, unlike the other two refusals.
  if (!account) return false;
  const engine::UtcTime nextPossibleChange = account->GetNextPossibleNicknameChangeAtUtc();
  // The exact moment is already allowed: with a next change at 12:00:00, the check passes at
  // 12:00:00, while at 11:59:59 the player is told to wait one second.
  if (nextPossibleChange <= core::DateTimeUtils::UtcNow()) return true;
  _uiManager->ShowMessageBox(RateLimitMessage(nextPossibleChange), {});
  return false;
}

MessageBoxConfiguration NicknameSettingsController::RateLimitMessage(engine::UtcTime nextPossibleChange) const {
  // The clock is read again here, so the moment may have passed since the caller's check. The
  // lower bound keeps the player from seeing a negative time.
  const engine::Duration left = std::max(nextPossibleChange - core::DateTimeUtils::UtcNow(), engine::Duration());
  MessageBoxConfiguration message = _nicknameChangeRateLimitMessage;
  // The backslashes make the unit letters and colons literal: 1 day, 2 hours, 3 minutes and 4
  // seconds become 01d:02h:03m:04s.
  message.Message.Variables().Set(
      "time", std::make_shared<engine::StringVariable>(engine::FormatDuration(left, R"(dd\d\:hh\h\:mm\m\:ss\s)")));
  return message;
}

void NicknameSettingsController::AskWhetherToChange(const std::string& nickname) {
  // The row has already accepted the empty text, so Refresh is needed to bring the nickname back.
  if (nickname.empty()) return Refresh();
  // Only the displayed name is escaped, so that typed markup appears as plain text. Change gets
  // the name as it was typed.
  _newNicknameVariable->Set(engine::EscapeMarkup(nickname));
  MessageBoxConfiguration message = _changeNicknameMessage;
  // The box has to stay open while the request runs, because Change locks input with its confirm
  // button. In return, both answers must close it through CloseMessageBox.
  message.DisableClosingByConfirmOrCancelClick = true;
  message.Message.Variables().Set("account-nickname", _newNicknameVariable);
  const auto cancel = [this] {
    Refresh();
    CloseMessageBox();
  };
  // The nickname is captured by value, since the reference parameter may be gone by the time the
  // player answers.
  _nicknameChangeMessageBox =
      &_uiManager->ShowMessageBox(message, [this, nickname] { Change(nickname); }, true, cancel, false, {});
}

void NicknameSettingsController::CloseMessageBox() {
  if (_nicknameChangeMessageBox) _nicknameChangeMessageBox->CloseManually();
  // With the pointer cleared, a second call does nothing and a late Change returns at once.
  _nicknameChangeMessageBox = nullptr;
}

// --- Changing the nickname

engine::Task<> NicknameSettingsController::Change(std::string nickname) {
  if (!_nicknameChangeMessageBox) co_return;
  InputLock lock(_uiManager, &_nicknameChangeMessageBox->ConfirmButton());
  const meta::SetAccountNicknameResult result = co_await _accountManager->ChangeNickname(nickname);
  kLog.Info("Got nickname change result (status={status})", result.Status);
  // The lock was given a button of the box, so it is released before the box closes and before
  // Tell shows another one that needs an answer.
  lock = {};
  CloseMessageBox();
  Tell(result);
  // CanChangeNickname reads this time, so the next attempt that comes too early is refused without
  // asking the server.
  if (result.NextPossibleNicknameChange)
    _accountManager->GetAccount()->SetNextPossibleNicknameChangeAtUtc(*result.NextPossibleNicknameChange);
  Refresh();
  _onChanged();
}

NicknameSettingsController::Reply NicknameSettingsController::ReplyTo(
    const meta::SetAccountNicknameResult& result) const {
  // The reply refers to a message field of this controller and must not outlive it. Another try is
  // offered where a different name could succeed, so not after a success, a rate limit or a
  // general failure.
  switch (result.Status) {
    using enum meta::SetAccountNicknameStatus;
    case Success:
      return {_nicknameChangeSuccessMessage};
    case AlreadyTaken:
      return {_nicknameChangeAlreadyTakenMessage, true};
    case InvalidContent:
      return {_nicknameChangeInvalidContentMessage, true};
    case InvalidCharset:
      return {_nicknameChangeInvalidCharsetMessage, true};
    case RateLimitExceeded:
      return {_nicknameChangeRateLimitMessage};
    case LengthLimitsViolated:
      // The maximum is tested first, here and in Tell, so that message and number agree: a maximum
      // of 15 gives "too long" with 15, and a minimum of 3 alone gives "too short" with 3.
      if (result.MaxNicknameLength) return {_nicknameChangeTooLongMessage, true};
      if (result.MinNicknameLength) return {_nicknameChangeTooShortMessage, true};
      return {_nicknameChangeFailedMessage, true};
    case Failed:
      break;
  }
  return {_nicknameChangeFailedMessage};
}

void NicknameSettingsController::Tell(const meta::SetAccountNicknameResult& result) const {
  const Reply reply = ReplyTo(result);
  const bool isTooSoon = result.Status == meta::SetAccountNicknameStatus::RateLimitExceeded;
  // The rate limit message is built separately because its {time} has to be filled in.
  MessageBoxConfiguration message =
      isTooSoon ? RateLimitMessage(result.NextPossibleNicknameChange.value_or(engine::UtcTime())) : reply.Message;
  message.Message.Variables().Set("account-nickname", _newNicknameVariable);
  if (const auto limit = result.MaxNicknameLength ? result.MaxNicknameLength : result.MinNicknameLength)
    message.Message.Variables().Set("nickname-length-constraint",
                                    std::make_shared<engine::StringVariable>(std::to_string(*limit)));
  std::function<void()> confirm;
  // The retry goes through FocusInputField, so CanChangeNickname is asked again. Change has called
  // Refresh by then, and editing starts from the account's nickname.
  if (reply.OffersAnotherTry) confirm = [row = _nicknameInputController] { row->FocusInputField(); };
  _uiManager->ShowMessageBox(message, std::move(confirm), reply.OffersAnotherTry);
}

}  // namespace ui
