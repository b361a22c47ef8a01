/*
 * Shows the end of a raid: first a wait for the results, then an animated list of killer,
 * experience and loot, while the level bar fills. The controller calls SetLevelAndExperience,
 * SetResult and ShowStatistics in this order, because the statistics read what the first two have
 * stored. PlayStatistics is a coroutine that awaits one row after the other. A click on the button
 * sets the shared _animationDuration to 0, which lets the remaining rows appear at once, and calls
 * the continue callback only if _finished is set. After the tutorial, a plain message box takes
 * the place of all this.
 */
#include "ui/hud/EndGame.h"

#include <array>
#include <cmath>

#include "battle/client/localization/CurrencyTexts.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/locale/Variables.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsManager.h"
#include "items/model/Item.h"
#include "meta/account/Account.h"
#include "meta/experience/IExperienceCalculator.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"
#include "ui/rewards/PlayerLevelView.h"
#include "ui/screens/UiManager.h"

namespace ui {

using engine::LocalizedString;
using Row = EndSessionStatisticElementController;
using View = EndGameEarnedExperienceView;

// --- EndSessionStatisticElementController

void Row::Describe(engine::TypeBuilder<Row>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &Row::_view);
  t.Field("_titleLocalizeStringEvent", &Row::_titleLocalizeStringEvent);
  t.Field("_titleLabel", &Row::_titleLabel);
  t.Field("_valueLocalizeStringEvent", &Row::_valueLocalizeStringEvent);
  t.Field("_valueLabel", &Row::_valueLabel);
  t.Field("_animationDuration", &Row::_animationDuration);
  t.Field("_animationEase", &Row::_animationEase);
}

void Row::SetText(const LocalizedString& text, const engine::Ref<engine::LocalizedText>& target) {
  if (!target) return;
  // Setting a plain value disables the component, so it has to be enabled again for a localized
  // one.
  target->SetEnabled(true);
  target->SetString(text);
}

void Row::SetValue(const std::string& value) const {
  if (!_valueLocalizeStringEvent || !_valueLabel) return;
  // The localized text is switched off first, as it could otherwise write its own string over the
  // plain one.
  _valueLocalizeStringEvent->SetEnabled(false);
  _valueLabel->SetText(value);
}

void Row::SetValue(const LocalizedString& value) const {
  // An empty text clears the label instead of leaving the former one there.
  if (value.IsEmpty()) return SetValue(std::string());
  SetText(value, _valueLocalizeStringEvent);
}

void Row::SetVisibleCharacters(int count) const {
  _titleLabel->SetMaxVisibleCharacters(count);
  if (_valueLabel) _valueLabel->SetMaxVisibleCharacters(count);
}

void Row::PrepareAnimation() {
  // Without the kill, a running animation would make the characters visible again.
  _sequence.Kill();
  SetVisibleCharacters(0);
}

void Row::StopAnimation() {
  _sequence.Kill();
  SetVisibleCharacters(kMaxVisibleCharacters);
}

// Returns how many seconds the caller has to wait until the row is complete, or 0 if it is shown
// at once. Title and value have to be set before, because the number of characters to reveal is
// read here.
float Row::PlayAnimation(bool skip) {
  StopAnimation();
  if (skip) return 0;
  SetVisibleCharacters(0);
  engine::Sequence sequence(this);
  const auto reveal = [&](engine::Label& label) {
    sequence.Append(engine::TweenTo<int>(
                        &label, [&label] { return label.MaxVisibleCharacters(); },
                        [&label](int count) { label.SetMaxVisibleCharacters(count); }, label.CharacterCount(),
                        _animationDuration)
                        .SetEase(_animationEase));
    // Lifts the limit after the reveal, so that a longer text set later isn't cut. An experience
    // row is revealed with a 0 and then counts up to more digits.
    sequence.Call([&label] { label.SetMaxVisibleCharacters(kMaxVisibleCharacters); });
  };
  reveal(*_titleLabel);
  // The value is appended, so it starts when the title is complete. A row with both labels thus
  // takes twice _animationDuration: 0.3 s each make 0.6 s.
  if (_valueLabel) reveal(*_valueLabel);
  _sequence = sequence.Play();
  return _sequence.Duration();
}

// --- EndGameEarnedExperienceView

void View::Describe(engine::TypeBuilder<View>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_headerStringEvent", &View::_headerStringEvent);
  t.Field("_levelView", &View::_levelView);
  t.Field("_experienceProgressBar", &View::_experienceProgressBar);
  t.Field("_characterVisualController", &View::_characterVisualController);
  t.Field("_earnedExperienceEntryAnimationDuration", &View::_earnedExperienceEntryAnimationDuration);
  t.Field("_endStatisticsAnimationPause", &View::_endStatisticsAnimationPause);
  t.Field("_levelUpBackgroundAlpha", &View::_levelUpBackgroundAlpha);
  t.Field("_closeButton", &View::_closeButton);
  t.Field("_continueButton", &View::_continueButton);
  t.Field("_retrievingInformationView", &View::_retrievingInformationView);
  t.Field("_statisticElementList", &View::_statisticElementList);
  t.Field("_statisticElementTitleList", &View::_statisticElementTitleList);
  t.Field("_rigOfflineStatus", &View::_rigOfflineStatus);
  t.Field("_guestStatus", &View::_guestStatus);
  t.Field("_bodyPartDisabledPrefix", &View::_bodyPartDisabledPrefix);
  t.Field("_skipAnimationButtonText", &View::_skipAnimationButtonText);
  t.Field("_continueButtonText", &View::_continueButtonText);
  t.Field("_killerInfoTitleText", &View::_killerInfoTitleText);
  t.Field("_killerNameText", &View::_killerNameText);
  t.Field("_selfDestructText", &View::_selfDestructText);
  t.Field("_noKillerText", &View::_noKillerText);
  t.Field("_killerWeaponNameText", &View::_killerWeaponNameText);
  t.Field("_killerAmmoNameText", &View::_killerAmmoNameText);
  t.Field("_killerDistanceText", &View::_killerDistanceText);
  t.Field("_distanceText", &View::_distanceText);
  t.Field("_killerBodyPartText", &View::_killerBodyPartText);
  t.Field("_bodyPartText", &View::_bodyPartText);
  t.Field("_experienceTitleText", &View::_experienceTitleText);
  t.Field("_experienceCombatText", &View::_experienceCombatText);
  t.Field("_experienceLootingText", &View::_experienceLootingText);
  t.Field("_experienceHealingText", &View::_experienceHealingText);
  t.Field("_experienceMobilityText", &View::_experienceMobilityText);
  t.Field("_experienceSurviveText", &View::_experienceSurviveText);
  t.Field("_bonusTitleEscapedTooEarly", &View::_bonusTitleEscapedTooEarly);
  t.Field("_bonusTitleEscapedSuccessfully", &View::_bonusTitleEscapedSuccessfully);
  t.Field("_totalExpText", &View::_totalExpText);
  t.Field("_collectedLootTitle", &View::_collectedLootTitle);
  t.Field("_collectedLootCount", &View::_collectedLootCount);
  t.Field("_collectedLootPrice", &View::_collectedLootPrice);
  t.Field("_collectedMoney", &View::_collectedMoney);
  t.Field("_escapedSuccessfullyText", &View::_escapedSuccessfullyText);
  t.Field("_escapedTooEarlyText", &View::_escapedTooEarlyText);
  t.Field("_diedText", &View::_diedText);
  t.Field("_lostSignalText", &View::_lostSignalText);
  t.Field("_experiencePointsName", &View::_experiencePointsName);
}

void View::InjectFrom(engine::Scope& scope) {
  scope.Get(_itemsManager, _experienceCalculator, _levelUpAndQuestCompletedController, _uiManager);
}

void View::OnCreate() {
  // Either button may be absent from the template, and both do the same.
  for (const auto& button : {_continueButton, _closeButton})
    if (button) button->OnClick().Add(this, [this] { OnContinueClick(); });
}

void View::SetInitialAccountInformation(const meta::Account& account) const {
  _characterVisualController->InitializeFrom(account.GetEquipment(), account.GetCharacterTemplateId(), false);
}

// The notice about waiting and the parts that need results are never shown together: whatever is
// switched on here for one is switched off for the other.
void View::SetRetrievingInformation(bool retrieving) const {
  _retrievingInformationView->SetVisible(retrieving);
  ShowButtons(!retrieving);
  _headerStringEvent->Object().SetActive(!retrieving);
  _experienceProgressBar->SetVisible(!retrieving);
  _levelView->SetLevelVisible(!retrieving);
}

void View::ShowButtons(bool visible) const {
  for (const auto& button : {_continueButton, _closeButton})
    if (button) button->Object().SetActive(visible);
}

void View::WaitForResults(std::function<void()> continueCallback) {
  _continueCallback = std::move(continueCallback);
  // There is no animation to skip during the wait, so a click has to leave at once.
  _finished = true;
  SetRetrievingInformation(true);
  // The task isn't awaited, so the buttons come back by themselves while the view goes on waiting.
  ShowButtonsLater();
}

// Lets the player leave when the results don't come in time. At home he would still find what he had before the raid.
engine::Task<> View::ShowButtonsLater() {
  constexpr double kPatience = 15;  // seconds
  co_await engine::Seconds(kPatience);
  ShowButtons(true);
}

void View::SetResult(const battle::BattleResults& battleResults) {
  _battleResults = battleResults;
  // This shows the bar and the level, and SetBattleResult may show the offline status. The lines
  // at the end hide them again for results that aren't kept, so they have to come last.
  SetRetrievingInformation(false);
  SetBattleResult(battleResults.EarnedExperience.BattleResult);
  _guestStatus->SetActive(!battleResults.IsKept);
  if (battleResults.IsKept) return;
  _experienceProgressBar->SetVisible(false);
  _levelView->SetLevelVisible(false);
  _rigOfflineStatus->SetActive(false);
}

void View::SetBattleResult(meta::BattleResultType battleResult) const {
  using enum meta::BattleResultType;
  // Stays null for a value that is none of the four results, which leads to the exception below
  // instead of a wrong header.
  const LocalizedString* header = nullptr;
  switch (battleResult) {
    case EscapedSuccessfully:
      header = &_escapedSuccessfullyText;
      break;
    case EscapedTooEarly:
      header = &_escapedTooEarlyText;
      break;
    case Died:
      header = &_diedText;
      break;
    case LostSignal:
      header = &_lostSignalText;
      break;
  }
  if (!header) throw engine::Argument("battleResult");
  _headerStringEvent->SetString(*header);
  // A raid that ended by death or a lost signal shows the character as a ghost, with the rig's
  // offline status.
  const bool isLost = battleResult == Died || battleResult == LostSignal;
  using Layer = CharacterVisualController::CharacterLayer;
  _characterVisualController->SetLayer(isLost ? Layer::Ghost : Layer::Default);
  _rigOfflineStatus->SetActive(isLost);
}

void View::OnContinueClick() {
  // The first click during the statistics only takes effect here: the coroutine reads the duration
  // anew for each row and each counting step. A click after the end then passes the check below.
  _animationDuration = 0;
  if (!_finished) return;
  // The copy keeps the function alive while it runs, even if it leads to a new callback being set.
  if (const auto callback = _continueCallback) callback();
}

void View::Shutdown() {
  EndTasks();
  _characterVisualController->Shutdown();
}

void View::ShowStatistics(std::function<void()> continueCallback) {
  // An earlier run has to end before the lists are cleared, since it holds references to their
  // rows and would go on adding more.
  EndTasks();
  _continueCallback = std::move(continueCallback);
  _statisticElementList.Clear();
  _statisticElementTitleList.Clear();
  // An earlier click may have left the duration at 0, so each run restores it.
  _animationDuration = _earnedExperienceEntryAnimationDuration;
  _finished = false;
  SetVisible(true);
  PlayStatistics();
}

bool View::HasExperience() const {
  // ShowLevelUp and AddExperienceProgress use the account, and the former the update result too,
  // without checking again. Both rely on this condition.
  return _account && _battleResults.UpdateExperienceResult && _battleResults.IsKept;
}

engine::Task<> View::PlayStatistics() {
  const bool hasExperience = HasExperience();
  _continueButton->SetName(_skipAnimationButtonText);
  // Counting begins at 0 on top of the experience from before the raid, which the bar shows first.
  _countedExperience = 0;
  if (hasExperience) ShowLevel(_account->GetOldExperience(), false);

  // Each section is awaited before the next begins, so the rows appear in a fixed order. The
  // killer's section is there only after a death.
  if (_battleResults.Result == meta::FinishedBattleResult::Died) {
    const engine::Task<> killer = AddKiller(_battleResults.KillerInfo);
    co_await killer;
  }
  const engine::Task<> experience = AddExperience(_battleResults.EarnedExperience);
  co_await experience;
  const engine::Task<> loot = AddLoot();
  co_await loot;
  // Sets the bar to the account's real new state, whatever the counting during the animation has
  // arrived at.
  if (hasExperience) ShowLevel(_account->GetExperience(), false);
  // _finished is set only after this pause, so a hasty click meant to skip the last row doesn't
  // close the screen.
  co_await engine::Seconds(_endStatisticsAnimationPause);
  _finished = true;
  _continueButton->SetName(_continueButtonText, true);
  // Comes last, because the modal screen would cover statistics that are still running.
  if (hasExperience) ShowLevelUp();
}

void View::ShowLevelUp() const {
  // The update result is present here, as HasExperience was true.
  const std::array results{*_battleResults.UpdateExperienceResult};
  // The modal screen opens only if the controller reports that there is a new level to show.
  if (_levelUpAndQuestCompletedController->InitializeOnlyLevelUp(*_account, results, false))
    _uiManager->ShowModalWithFade(*_levelUpAndQuestCompletedController, _levelUpBackgroundAlpha);
}

void View::ShowLevel(const meta::ExperienceDto& experience, bool animate) {
  // The new level is stored in any case, but the level view is touched only if the level has
  // changed or no animation is wanted. While experience is counted, this method runs for each
  // step, and would otherwise start the level's animation over and over.
  if (const int32_t former = std::exchange(_shownLevel, experience.Level); former != _shownLevel || !animate)
    _levelView->SetLevel(_shownLevel, animate);
  // The goal differs from level to level, so it is set before the progress that is measured
  // against it.
  _experienceProgressBar->SetMaxProgress(static_cast<float>(experience.NextLevelExperienceGoal));
  _experienceProgressBar->SetProgress(static_cast<float>(experience.ExperiencePoints), false);
}

// --- Sections of the statistics

engine::Task<> View::AddKiller(const std::optional<meta::BattleKillerInfo>& info) {
  AddTitle(_killerInfoTitleText);
  // Without any information about the killer, a single row says so and the section ends.
  if (!info) {
    const engine::Task<> row = AddText(_killerNameText, _noKillerText);
    co_await row;
    co_return;
  }
  const meta::BattleKillerInfo& killer = *info;
  // For a self-inflicted death only the name is replaced. Weapon, body part and distance still
  // follow.
  if (killer.SelfDestruct) {
    const engine::Task<> row = AddText(_killerNameText, _selfDestructText);
    co_await row;
  } else {
    // A nickname is free text, so its markup is escaped to appear as typed instead of formatting
    // the label.
    std::string name = engine::EscapeMarkup(killer.KillerNickname);
    // A nickname that is empty or made of blanks gives way to the localized first and last name,
    // where a missing part counts as an empty reference.
    if (engine::TrimBlanks(name).empty())
      name = LocalizedReferenceUtils::GetLocalizedName(killer.KillerFirstName.value_or(core::LocalizedReference()),
                                                       killer.KillerLastName.value_or(core::LocalizedReference()));
    const engine::Task<> row = AddText(_killerNameText, name);
    co_await row;
  }
  // NameOf looks for the very item first and for its template second. If neither has a name, the
  // row is left out.
  if (const auto weapon = NameOf(killer.AssaultingItemId, killer.AssaultingItemTemplateId)) {
    const engine::Task<> row = AddText(_killerWeaponNameText, *weapon);
    co_await row;
  }
  // Only the template of the cartridge is known, so the item's id is left empty.
  if (const auto cartridge = NameOf({}, killer.CartridgeTemplateId)) {
    const engine::Task<> row = AddText(_killerAmmoNameText, *cartridge);
    co_await row;
  }
  // The key is made of the prefix and the body part's number, in the table of _bodyPartText. A
  // prefix of "part" and body part 3 would give "part3".
  const LocalizedString bodyPart(_bodyPartText.Table(), {_bodyPartDisabledPrefix + std::to_string(killer.BodyPart)});
  const engine::Task<> bodyPartRow = AddText(_killerBodyPartText, bodyPart);
  co_await bodyPartRow;
  // The arguments are set on a copy, so the text from the template stays unchanged.
  LocalizedString distance = _distanceText;
  // The distance is rounded to a whole number: 12.6 is shown as 13.
  distance.SetArguments({static_cast<int32_t>(std::round(killer.Distance))});
  const engine::Task<> distanceRow = AddText(_killerDistanceText, distance);
  co_await distanceRow;
}

engine::Task<> View::AddExperience(const meta::PlayerExperienceEarned& earned) {
  AddTitle(_experienceTitleText);
  const std::pair<const LocalizedString*, int32_t> rows[] = {{&_experienceCombatText, earned.BattleExperience},
                                                             {&_experienceLootingText, earned.LootingExperience},
                                                             {&_experienceHealingText, earned.HealingExperience},
                                                             {&_experienceMobilityText, earned.MobilityExperience},
                                                             {&_experienceSurviveText, earned.SurviveExperience}};
  for (const auto& [title, value] : rows) {
    // Sources that brought nothing get no row.
    if (value <= 0) continue;
    const engine::Task<> row = AddExperience(*title, value, true);
    co_await row;
  }
  if (earned.ExperienceBonus >= 1) {
    const bool isInTime = earned.BattleResult == meta::BattleResultType::EscapedSuccessfully;
    const engine::Task<> bonus = AddExperience(isInTime ? _bonusTitleEscapedSuccessfully : _bonusTitleEscapedTooEarly,
                                               earned.ExperienceBonus, true);
    co_await bonus;
  }
  // The total doesn't count as earned, since its parts have already moved the bar. Earning 300 and
  // 200 and then 500 again would fill it twice. The row appears even if the total is 0.
  const engine::Task<> total = AddExperience(_totalExpText, earned.GetOverallExperience(), false);
  co_await total;
}

engine::Task<> View::AddLoot() {
  if (!_battleResults.IsKept) co_return;  // nothing comes home
  AddTitle(_collectedLootTitle);
  // Without statistics, a default record takes their place, so the rows for count and price appear
  // all the same.
  const auto loot =
      _battleResults.Statistics ? _battleResults.Statistics->GetRawData() : meta::BattlePlayerStatistics::Data();
  const engine::Task<> count = AddText(_collectedLootCount, std::to_string(loot.LootCollected));
  co_await count;
  const engine::Task<> price =
      AddText(_collectedLootPrice, battle::CurrencyTypeUtils::FormatCurrency(loot.LootPriceCollected));
  co_await price;
  // The row for money is left out when none was brought home.
  if (_battleResults.MoneyBroughtHome <= 0) co_return;
  const engine::Task<> money =
      AddText(_collectedMoney, battle::CurrencyTypeUtils::FormatCurrency(_battleResults.MoneyBroughtHome));
  co_await money;
}

std::optional<LocalizedString> View::NameOf(const core::UniqueId& itemId, const core::UniqueId& templateId) const {
  const items::Item* item = _itemsManager->Find(itemId);
  if (!item) item = _itemsManager->TryGetTemplate(templateId);
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  // Callers take the empty result as a sign to leave out the row.
  if (!base) return std::nullopt;
  return core::LocalizationUtils::CreateLocalizedString(base->LocalizedName());
}

// --- Rows

Row& View::AddRow(const LocalizedString& title) {
  engine::SceneObject& object = _statisticElementList.Add();
  object.SetLastSibling();  // below the section's title
  auto& row = *object.FindBelow<Row>();
  row.SetTitle(title);
  // Hides the texts until PlayAnimation, which the caller starts once the value is set, reveals
  // them. The returned row belongs to the list and may be used until the list is cleared.
  row.PrepareAnimation();
  return row;
}

void View::AddTitle(const LocalizedString& title) {
  engine::SceneObject& object = _statisticElementTitleList.Add();
  // Titles and rows come from two lists. Moving each new object to the end keeps them in the order
  // in which they were added.
  object.SetLastSibling();
  auto& row = *object.FindBelow<Row>();
  row.SetTitle(title);
  // Nobody waits for the title, so the section's first row starts to appear along with it.
  row.PlayAnimation(_animationDuration <= 0);
}

engine::Task<> View::AddText(const LocalizedString& title, LocalizedString value) {
  Row& row = AddRow(title);
  // The value goes in before PlayAnimation, which counts its characters.
  row.SetValue(value);
  if (const float duration = row.PlayAnimation(_animationDuration <= 0); duration > 0)
    co_await engine::Seconds(duration);
}

// The value is taken by value, because callers pass temporaries that a coroutine could outlive.
// The title is needed only before the first wait.
engine::Task<> View::AddText(const LocalizedString& title, std::string value) {
  Row& row = AddRow(title);
  row.SetValue(value);
  if (const float duration = row.PlayAnimation(_animationDuration <= 0); duration > 0)
    co_await engine::Seconds(duration);
}

// Reveals a row with 0 and then counts up to the value, moving the level bar along if isEarned is
// true.
engine::Task<> View::AddExperience(const LocalizedString& title, int32_t value, bool isEarned) {
  constexpr double kStep = 1 / 60.0;  // seconds
  Row& row = AddRow(title);
  const auto show = [this, &row](float number) {
    // Fractions are cut off while counting, so the number never runs ahead of what has been added.
    row.SetValue(std::to_string(static_cast<int32_t>(number)) + " " + _experiencePointsName.Text());
  };
  // Gives the row a text to reveal, as counting starts only after that.
  show(0);
  if (const float duration = row.PlayAnimation(_animationDuration <= 0); duration > 0)
    co_await engine::Seconds(duration);
  const auto end = static_cast<float>(value);
  // A value of 0 skips the loop and leaves the 0 on display.
  for (float current = 0; current < end;) {
    // When the player has skipped the animation, the whole rest is added at once.
    const float step = _animationDuration > 0 ? end / _animationDuration * static_cast<float>(kStep) : end;
    // The last step is shortened to end exactly at the value, so the bar gets no more than was
    // earned.
    const float next = std::min(current + step, end);
    if (isEarned) AddExperienceProgress(next - current);
    current = next;
    show(current);
    // There is no wait after the last step, so the next row follows at once.
    if (current < end) co_await engine::Seconds(kStep);
  }
  // A reveal that is still running, as after a click, is ended here, and the whole row becomes
  // visible.
  row.StopAnimation();
  show(end);
}

// Adds experience to the bar, which starts again at each new level.
void View::AddExperienceProgress(float value) {
  if (!HasExperience()) return;
  // The sum is kept with its fractions and rounded only for display. A value of 10 over 0.5 s
  // comes in steps of about 0.33, which would each round to 0.
  _countedExperience += value;
  const auto counted = static_cast<int32_t>(std::round(_countedExperience));
  // The level is computed from the old experience and the whole sum each time, not from the last
  // step, so rounding errors don't add up.
  ShowLevel(_experienceCalculator->CalculateNewExperience(_account->GetOldExperience(), counted).NewExperience, true);
}

// --- Controllers

void EndGameEarnedExperienceController::Describe(engine::TypeBuilder<EndGameEarnedExperienceController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &EndGameEarnedExperienceController::_view);
}

void EndGameEarnedExperienceController::ShowRetrievingInformation(std::function<void()> continueCallback) {
  // The view is switched to waiting before it becomes visible, so the parts for the results don't
  // show up first.
  View().WaitForResults(std::move(continueCallback));
  SetVisible(true);
}

void EndGameEarnedExperienceController::DisplayNewExperienceReceived(const meta::Account& account,
                                                                     const battle::BattleResults& battleResults,
                                                                     std::function<void()> continueCallback) {
  SetVisible(true);
  View().SetLevelAndExperience(account);
  View().SetResult(battleResults);
  View().ShowStatistics(std::move(continueCallback));
}

void EndGameTutorialController::Describe(engine::TypeBuilder<EndGameTutorialController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &EndGameTutorialController::_view);
  t.Field("_message", &EndGameTutorialController::_message);
}

void EndGameTutorialController::InjectFrom(engine::Scope& scope) {
  // The base class has injections of its own, which this override would otherwise cut off.
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager);
}

void EndGameTutorialController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  // Only showing opens the message box. Hiding this controller doesn't close it.
  if (!value) return;
  // The box may outlast this controller, so the function holds a Ref and checks it before use. The
  // callback is read on confirmation, so it may still be set after the box has opened.
  const auto confirm = [self = engine::Ref<EndGameTutorialController>(this)] {
    if (self && self->_continueCallback) self->_continueCallback();
  };
  _uiManager->ShowMessageBox(_message, confirm, false);
}

}  // namespace ui
