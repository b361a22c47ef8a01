#include "battle/raid/InGameUiController.h"

#include <cmath>

#include "battle/client/localization/CurrencyTexts.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "battle/client/photostudio/PhotoStudioManager.h"
#include "battle/client/services/IUiManager.h"
#include "battle/raid/InGameView.h"
#include "battle/rules/damage/DamageMessages.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "core/events/EventManager.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("InGameUiController");

bool IsTooEarly(const BattleResults& results) {
  return results.Result == meta::FinishedBattleResult::Escaped &&
         results.EarnedExperience.BattleResult == meta::BattleResultType::EscapedTooEarly;
}

std::string_view HeaderOf(const BattleResults& results) {
  switch (results.Result) {
    case meta::FinishedBattleResult::Died:
      return "died";
    case meta::FinishedBattleResult::LostSignal:
      return "lost-signal";
    case meta::FinishedBattleResult::Escaped:
      break;
  }
  return IsTooEarly(results) ? "escaped-too-early" : "escaped-successfully";
}

// Money is no loot to the statistics, and has a line of its own.
std::string LootOf(const BattleResults& results) {
  const auto loot = results.Statistics ? results.Statistics->GetRawData() : meta::BattlePlayerStatistics::Data();
  std::string money;
  if (results.MoneyBroughtHome > 0)
    money = TextOf("Raid", "money-found", {CurrencyTypeUtils::FormatCurrency(results.MoneyBroughtHome)});
  if (loot.LootPriceCollected > 0)
    return money + (money.empty() ? "" : "\n") +
           TextOf("Raid", "loot-price", {CurrencyTypeUtils::FormatCurrency(loot.LootPriceCollected)});
  if (!money.empty()) return money;
  return TextOf("Raid", loot.LootCollected > 0 ? "loot-without-price" : "no-loot");
}

std::string DetailsOf(const BattleResults& results) {
  if (!results.ResultDataExists) return TextOf("Raid", "retrieving");
  std::string text;
  if (results.KillerInfo && !results.KillerInfo->SelfDestruct && !results.KillerInfo->KillerNickname.empty())
    text += TextOf("Raid", "killed-by", {engine::EscapeMarkup(results.KillerInfo->KillerNickname)}) + "\n";
  if (IsTooEarly(results))
    text += TextOf("Raid", "too-early-details", {results.EarnedExperience.ExperienceBonus}) + "\n";
  text += TextOf("Raid", "experience", {results.EarnedExperience.GetOverallExperience()}) + "\n";
  return text + LootOf(results);
}

std::string TimeText(int32_t seconds) {
  const std::string rest = std::to_string(seconds % 60);
  return std::to_string(seconds / 60) + (rest.size() < 2 ? ":0" : ":") + rest;
}

}  // namespace

InGameUiController::InGameUiController(core::EventManager& eventManager, PhotoStudioManager& photoStudio,
                                       IUiManager& uiManager, std::function<void()> exitFromSession)
    : _eventManager(eventManager),
      _photoStudio(photoStudio),
      _uiManager(uiManager),
      _exitFromSession(std::move(exitFromSession)) {
  AssetLoadUtils::InstantiateWithCallback(*this, "UI/Screens/InGameView",
                                          [this](engine::SceneObject& object) { Initialize(object); });
  _eventManager.Subscribe<CharacterDamagedEventArgs>([this](const auto& eventArgs) { ShowDamage(eventArgs); }, this);
}

InGameUiController::~InGameUiController() {
  _eventManager.UnsubscribeByKey(this);
  EndTasks();
  if (const InGameView* view = _view.Get())
    for (engine::Button* button : {view->LeaveButton(), view->ContinueButton(), view->ActionButton()})
      if (button) button->OnClick().Remove(view);
  if (_object) AssetLoadUtils::ReleaseInstance(_object);
}

void InGameUiController::ShowDamage(const CharacterDamagedEventArgs& eventArgs) const {
  const InGameView* view = _view.Get();
  if (!view) return;
  if (eventArgs.IsPlayerTarget) return view->ShowHurt();
  if (eventArgs.IsPlayerAssaulter) view->ShowHit(eventArgs.IsHeadShot);
}

void InGameUiController::Initialize(engine::SceneObject& object) {
  _object = &object;
  if (const auto* canvas = object.Find<engine::Canvas>()) _photoStudio.LinkBaseCanvas(*canvas);
  const InGameView* view = object.Find<InGameView>();
  if (!view) return kLog.Error("The screen of the raid lacks its view");
  _view = view;
  if (engine::Button* leave = view->LeaveButton()) leave->OnClick().Add(view, [this] { AskWhetherToLeave(); });
  if (engine::Button* action = view->ActionButton()) action->OnClick().Add(view, [this] { ActionClicked.Raise(); });
  if (engine::Button* next = view->ContinueButton()) next->OnClick().Add(view, [this] { _exitFromSession(); });
  Show();
}

void InGameUiController::AskWhetherToLeave() {
  const auto leave = [this] {
    if (!_canLeave) return;  // not any more
    OfferToLeave(false);
    _eventManager.Publish(LeaveSessionClickedEventArgs());
  };
  _uiManager.ShowMessageBox(_view->LeaveMessageConfiguration(), leave, true);
}

void InGameUiController::OfferToLeave(bool isOffered) {
  _canLeave = isOffered;
  Show();
}

void InGameUiController::ShowTimeLeft(int32_t seconds) {
  if (!_hasCountdown || seconds == _secondsLeft) return;
  _secondsLeft = seconds;
  Show();
}

void InGameUiController::ShowTimeToExit(std::optional<float> seconds) {
  const int32_t rounded = seconds ? static_cast<int32_t>(std::ceil(*seconds)) : -1;
  if (std::exchange(_secondsToExit, rounded) != rounded) Show();
}

void InGameUiController::ShowHealth(float health) {
  const int32_t rounded = static_cast<int32_t>(std::ceil(health));
  if (std::exchange(_health, rounded) != rounded) Show();
}

void InGameUiController::SetConnectionLost(bool isLost) {
  _isConnectionLost = isLost;
  Show();
}

void InGameUiController::ShowWeapon(const std::string& text) {
  if (text == _weapon) return;
  _weapon = text;
  Show();
}

void InGameUiController::ShowWeaponGlow(float glow, bool hasTarget) const {
  if (const InGameView* view = _view.Get()) view->SetWeaponGlow(glow, hasTarget);
}

void InGameUiController::ShowAction(const std::string& text) {
  if (text == _action) return;
  _action = text;
  Show();
}

void InGameUiController::ShowEndGameView(const BattleResults& battleResults) {
  _battleResults = battleResults;
  Show();
}

void InGameUiController::Show() const {
  const InGameView* view = _view.Get();
  if (!view) return;
  if (_battleResults) return view->ShowResult(TextOf("Raid", HeaderOf(*_battleResults)), DetailsOf(*_battleResults));
  view->SetTimeLeft(_secondsLeft < 0 ? std::string() : TextOf("Raid", "time-left", {TimeText(_secondsLeft)}));
  view->SetHealth(TextOf("Raid", "health", {_health}));
  if (engine::Button* leave = view->LeaveButton()) leave->SetInteractable(_canLeave);
  view->SetAction(_action);
  view->SetWeapon(_weapon);
  if (_isConnectionLost) return view->SetMessage(TextOf("Raid", "connection-lost"));
  view->SetMessage(_secondsToExit < 0 ? std::string() : TextOf("Raid", "stay-to-exit", {_secondsToExit}));
}

}  // namespace battle
