#include "battle/raid/InGameUiController.h"

#include "battle/client/localization/CurrencyTexts.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "battle/raid/InGameView.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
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

}  // namespace

InGameUiController::InGameUiController(engine::SceneObject& parent, std::function<void()> exitFromSession)
    : _exitFromSession(std::move(exitFromSession)) {
  AssetLoadUtils::InstantiateWithCallback(
      *this, "UI/Screens/RaidResultView", [this](engine::SceneObject& object) { Initialize(object); }, &parent);
}

InGameUiController::~InGameUiController() {
  EndTasks();
  if (const InGameView* view = _view.Get())
    for (engine::Button* button : {view->ContinueButton(), view->ActionButton()})
      if (button) button->OnClick().Remove(view);
  if (_object) AssetLoadUtils::ReleaseInstance(_object);
}

void InGameUiController::Initialize(engine::SceneObject& object) {
  _object = &object;
  const InGameView* view = object.Find<InGameView>();
  if (!view) return kLog.Error("The screen of the raid lacks its view");
  _view = view;
  if (engine::Button* action = view->ActionButton()) action->OnClick().Add(view, [this] { ActionClicked.Raise(); });
  if (engine::Button* next = view->ContinueButton()) next->OnClick().Add(view, [this] { _exitFromSession(); });
  Show();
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
  view->SetAction(_action);
}

}  // namespace battle
