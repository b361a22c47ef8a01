#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "battle/client/modes/BattleResults.h"
#include "engine/locale/LocalizedString.h"
#include "engine/tasks/Task.h"
#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/lists/GenericListController.h"

namespace engine {
class Label;
class LocalizedText;
}  // namespace engine
namespace items {
class IItemsManager;
}
namespace meta {
class Account;
class IExperienceCalculator;
}  // namespace meta

namespace ui {

class ButtonController;
class CharacterVisualController;
class LevelUpAndQuestCompletedController;
class PlayerLevelView;
class ProgressBarController;
class UiManager;

// A row of the results: a title and a value, which appear letter by letter.
class EndSessionStatisticElementController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(EndSessionStatisticElementController)

  void SetTitle(const engine::LocalizedString& title) const { SetText(title, _titleLocalizeStringEvent); }
  void SetValue(const std::string& value) const;
  void SetValue(const engine::LocalizedString& value) const;

  void PrepareAnimation();  // hides the letters
  void StopAnimation();     // shows them all
  // Returns the seconds until everything is visible.
  float PlayAnimation(bool skip);

 private:
  static constexpr int kMaxVisibleCharacters = 99999;
  static void SetText(const engine::LocalizedString& text, const engine::Ref<engine::LocalizedText>& target);
  void SetVisibleCharacters(int count) const;

  engine::Ref<engine::LocalizedText> _titleLocalizeStringEvent;
  engine::Ref<engine::Label> _titleLabel;
  engine::Ref<engine::LocalizedText> _valueLocalizeStringEvent;
  engine::Ref<engine::Label> _valueLabel;
  float _animationDuration = 0.15f;  // seconds for each text
  engine::Ease _animationEase = engine::Ease::Linear;
  engine::Tween _sequence;
};

// The results of a raid. The numbers count up one after the other; the first press of a button finishes them, the next
// one leads on.
class EndGameEarnedExperienceView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(EndGameEarnedExperienceView)

  void InjectFrom(engine::Scope& scope) override;
  void SetInitialAccountInformation(const meta::Account& account) const;
  // While the server hasn't sent the results yet. The player needn't wait for them: the button calls back at once.
  void WaitForResults(std::function<void()> continueCallback);
  void SetLevelAndExperience(const meta::Account& account) { _account = &account; }
  void SetResult(const battle::BattleResults& battleResults);
  void ShowStatistics(std::function<void()> continueCallback);
  void Shutdown();

  void OnCreate() override;

 private:
  void SetRetrievingInformation(bool retrieving) const;
  void ShowButtons(bool visible) const;
  engine::Task<> ShowButtonsLater();
  void OnContinueClick();
  bool HasExperience() const;  // whether the account has got the experience of this raid
  engine::Task<> PlayStatistics();
  engine::Task<> AddKiller(const std::optional<meta::BattleKillerInfo>& info);
  engine::Task<> AddExperience(const meta::PlayerExperienceEarned& earned);
  engine::Task<> AddLoot();
  engine::Task<> AddText(const engine::LocalizedString& title, engine::LocalizedString value);
  engine::Task<> AddText(const engine::LocalizedString& title, std::string value);
  // Counts up to the value, and fills the bar meanwhile if it `isEarned` experience.
  engine::Task<> AddExperience(const engine::LocalizedString& title, int32_t value, bool isEarned);
  EndSessionStatisticElementController& AddRow(const engine::LocalizedString& title);
  void AddTitle(const engine::LocalizedString& title);
  void AddExperienceProgress(float value);
  void SetBattleResult(meta::BattleResultType battleResult) const;
  void ShowLevel(const meta::ExperienceDto& experience, bool animate);
  void ShowLevelUp() const;
  std::optional<engine::LocalizedString> NameOf(const core::UniqueId& itemId, const core::UniqueId& templateId) const;

  engine::Ref<engine::LocalizedText> _headerStringEvent;
  engine::Ref<PlayerLevelView> _levelView;
  engine::Ref<ProgressBarController> _experienceProgressBar;
  engine::Ref<CharacterVisualController> _characterVisualController;
  float _earnedExperienceEntryAnimationDuration = 0.3f;  // seconds for each number
  float _endStatisticsAnimationPause = 0.5f;
  float _levelUpBackgroundAlpha = 0.98f;
  engine::Ref<ButtonController> _closeButton;
  engine::Ref<ButtonController> _continueButton;
  engine::Ref<BaseView> _retrievingInformationView;
  GenericListController _statisticElementList;
  GenericListController _statisticElementTitleList;    // the titles of the sections, between the rows
  engine::Ref<engine::SceneObject> _rigOfflineStatus;  // a mark for characters that didn't come home
  engine::Ref<engine::SceneObject> _guestStatus;       // a mark for players whose account stays as it was
  std::string _bodyPartDisabledPrefix = "BODY_PART_";

  engine::LocalizedString _skipAnimationButtonText;
  engine::LocalizedString _continueButtonText;
  engine::LocalizedString _killerInfoTitleText;
  engine::LocalizedString _killerNameText;
  engine::LocalizedString _selfDestructText;
  engine::LocalizedString _noKillerText;
  engine::LocalizedString _killerWeaponNameText;
  engine::LocalizedString _killerAmmoNameText;
  engine::LocalizedString _killerDistanceText;
  engine::LocalizedString _distanceText;  // with {0} for the metres
  engine::LocalizedString _killerBodyPartText;
  engine::LocalizedString _bodyPartText;  // names the table with the names of body parts
  engine::LocalizedString _experienceTitleText;
  engine::LocalizedString _experienceCombatText;
  engine::LocalizedString _experienceLootingText;
  engine::LocalizedString _experienceHealingText;
  engine::LocalizedString _experienceMobilityText;
  engine::LocalizedString _experienceSurviveText;
  engine::LocalizedString _bonusTitleEscapedTooEarly;
  engine::LocalizedString _bonusTitleEscapedSuccessfully;
  engine::LocalizedString _totalExpText;
  engine::LocalizedString _collectedLootTitle;
  engine::LocalizedString _collectedLootCount;
  engine::LocalizedString _collectedLootPrice;
  engine::LocalizedString _collectedMoney;
  engine::LocalizedString _escapedSuccessfullyText;
  engine::LocalizedString _escapedTooEarlyText;
  engine::LocalizedString _diedText;
  engine::LocalizedString _lostSignalText;
  engine::LocalizedString _experiencePointsName;  // the unit after the numbers

  items::IItemsManager* _itemsManager = nullptr;
  LevelUpAndQuestCompletedController* _levelUpAndQuestCompletedController = nullptr;
  UiManager* _uiManager = nullptr;
  const meta::IExperienceCalculator* _experienceCalculator = nullptr;
  const meta::Account* _account = nullptr;
  battle::BattleResults _battleResults;
  float _countedExperience = 0;  // the earned experience that the bar contains so far
  int32_t _shownLevel = 0;
  float _animationDuration = 0;  // seconds for each number; 0 once the player has skipped them
  bool _finished = false;
  std::function<void()> _continueCallback;
};

class EndGameEarnedExperienceController final : public GenericController<EndGameEarnedExperienceView> {
 public:
  ENGINE_TYPE(EndGameEarnedExperienceController)

  void InitializeFrom(const meta::Account& account) const { View().SetInitialAccountInformation(account); }
  void ShowRetrievingInformation(std::function<void()> continueCallback);
  void DisplayNewExperienceReceived(const meta::Account& account, const battle::BattleResults& battleResults,
                                    std::function<void()> continueCallback);
  void Shutdown() const { View().Shutdown(); }
};

// The end of the first raid: a message instead of results.
class EndGameTutorialController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(EndGameTutorialController)

  void InjectFrom(engine::Scope& scope) override;
  void AddOnContinueListener(std::function<void()> callback) { _continueCallback = std::move(callback); }
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  battle::MessageBoxConfiguration _message;
  std::function<void()> _continueCallback;
  UiManager* _uiManager = nullptr;
};

}  // namespace ui
