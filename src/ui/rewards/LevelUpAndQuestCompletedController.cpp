/*
 * Fills and plays the panel that reports a completed quest, a new level, or both. One of the two
 * Initialize methods has to run first: it fills the sections and decides which are visible.
 * SetVisible(true) then fades in the visible ones one after another, and accepts clicks again when
 * the sequence is over. A click hides the panel and runs the callback stored for it, unless a
 * guideline that must be followed holds the panel open.
 */
#include "ui/rewards/LevelUpAndQuestCompletedController.h"

#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "items/data/RewardData.h"
#include "meta/account/Account.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/state/QuestReward.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/rewards/LevelExperienceController.h"

namespace ui {

void LevelUpAndQuestCompletedController::Describe(engine::TypeBuilder<LevelUpAndQuestCompletedController>& t) {
  using Self = LevelUpAndQuestCompletedController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_elementGuideline", &Self::_elementGuideline);
  t.Field("_overlayView", &Self::_overlayView);
  t.Field("_completeOrderView", &Self::_completeOrderView);
  t.Field("_levelExperienceController", &Self::_levelExperienceController);
  t.Field("_levelUView", &Self::_levelUView);
  t.Field("_levelChangingStringEvent", &Self::_levelChangingStringEvent);
  t.Field("_updatePointsStringEvent", &Self::_updatePointsStringEvent);
  t.Field("_rewardsView", &Self::_rewardsView);
  t.Field("_rewardContainer", &Self::_rewardContainer);
  t.Field("_claimRewardsButton", &Self::_claimRewardsButton);
  t.Field("_closeButton", &Self::_closeButton);
  t.Field("_continueButtonRect", &Self::_continueButtonRect);
  t.Field("_continueButton", &Self::_continueButton);
  t.Field("_continueButtonText", &Self::_continueButtonText);
  t.Field("_animationTime", &Self::_animationTime);
  t.Field("_rootCanvasGroup", &Self::_rootCanvasGroup);
  t.Field("_ordersFadeAnimation", &Self::_ordersFadeAnimation);
  t.Field("_levelFadeAnimation", &Self::_levelFadeAnimation);
  t.Field("_skillPointFadeAnimation", &Self::_skillPointFadeAnimation);
  t.Field("_rewardsFadeAnimation", &Self::_rewardsFadeAnimation);
  t.Field("_continueButtonAnimation", &Self::_continueButtonAnimation);
  t.Field("_closeFadeAnimation", &Self::_closeFadeAnimation);
}

void LevelUpAndQuestCompletedController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiItemsManager);
  _rewardContainer.InjectFrom(scope);
}

void LevelUpAndQuestCompletedController::OnCreate() {
  _claimRewardsButton->OnClick().Add(this, [this] { OnContinueClick(); });
  _closeButton->OnClick().Add(this, [this] { OnCloseClick(); });
  // This button closes the panel like _closeButton does. OnContinueClick belongs to the button for
  // claiming rewards.
  _continueButton->OnClick().Add(this, [this] { OnCloseClick(); });
  _continueButton->SetName(_continueButtonText);
  engine::VariableList& levels = _levelChangingStringEvent->GetString().Variables();
  // The variables are attached once, and SetLevelUp later changes just their values.
  levels.Set("level", _currentLevelVariable);
  levels.Set("new-level", _nextLevelVariable);
  _updatePointsStringEvent->GetString().Variables().Set("count", _updatePointsVariable);
}

// --- Content

void LevelUpAndQuestCompletedController::InitializeFrom(const Report& report) {
  _questDataId = report.QuestDataId;
  // The pointer is kept for later clicks and guideline updates, so the manager has to outlive its
  // use here. The callbacks are copied, and the reward is read during this call.
  _questGuidelineManager = report.Guidelines;
  _continueCallback = report.ContinueCallback;
  _closeCallback = report.CloseCallback;
  // Only the first result is shown. With an empty list the pointer is null, which hides both the
  // experience and the level-up section.
  const meta::UpdateExperienceResult* result =
      report.UpdateExperienceResults.empty() ? nullptr : &report.UpdateExperienceResults.front();
  _completeOrderView->SetVisible(report.Reward);
  SetUpdateExperience(report.Account, result);
  SetLevelUp(report.Account, result);
  SetRewards(report.Reward);
  _continueButtonRect->SetActive(false);
  _closeButton->SetVisible(true);
  _overlayView->SetVisible(report.OverlayVisible);
  // An optional hook that lets the caller adjust the claim button, after the panel's content is
  // set.
  if (report.CheckContinueForBusy) report.CheckContinueForBusy(*_claimRewardsButton);
}

bool LevelUpAndQuestCompletedController::InitializeOnlyLevelUp(
    const meta::Account& account, std::span<const meta::UpdateExperienceResult> updateExperienceResults,
    bool overlayVisible) {
  // Callbacks from an earlier report must not run here, so a click just closes the panel.
  _continueCallback = {};
  _closeCallback = {};
  _completeOrderView->SetVisible(false);
  // Null hides the experience bar: in this mode a new level is shown without the points that led
  // to it.
  SetUpdateExperience(account, nullptr);
  const bool isLevelUp =
      SetLevelUp(account, updateExperienceResults.empty() ? nullptr : &updateExperienceResults.front());
  SetRewards(nullptr);
  _continueButtonRect->SetActive(true);
  _closeButton->SetVisible(false);  // it does the same as the other button
  _overlayView->SetVisible(overlayVisible);
  return isLevelUp;
}

void LevelUpAndQuestCompletedController::SetUpdateExperience(const meta::Account& account,
                                                             const meta::UpdateExperienceResult* result) {
  LevelExperienceController& experience = *_levelExperienceController;
  if (result) {
    // Resets the bar before the new points are added. AddNewExperiencePoints can turn the glow for
    // a new level on but not off, so without this call the glow of an earlier report would stay.
    experience.InitializeFrom(&account);
    experience.AddNewExperiencePoints(&account, *result, 0);
  }
  experience.SetVisible(result);
}

bool LevelUpAndQuestCompletedController::SetLevelUp(const meta::Account& account,
                                                    const meta::UpdateExperienceResult* result) {
  const bool isLevelUp = result && result->IsLevelIncreased && !account.GetExperience().IsMaxLevelReached();
  if (isLevelUp) {
    // The old level is capped at one below the new one, so the text shows a rise even if the old
    // experience is already updated. Going from 5 to 8 gives min(5, 7) = 5; with an old level of 8
    // it gives min(8, 7) = 7.
    _currentLevelVariable->Set(std::min(account.GetOldExperience().Level, account.GetLevel() - 1));
    _nextLevelVariable->Set(account.GetLevel());
    _updatePointsVariable->Set(account.GetSkillPointsCount());
    _updatePointsStringEvent->Object().SetActive(account.HasUpdatePoint());
  }
  _levelUView->SetVisible(isLevelUp);
  return isLevelUp;
}

void LevelUpAndQuestCompletedController::SetRewards(const meta::QuestReward* reward) {
  // The container keeps its content between reports, so the former rewards are removed even when
  // there are no new ones.
  _rewardContainer.Clear();
  if (reward)
    for (const items::RewardDataPtr& each : reward->Rewards)
      if (const auto* items = engine::As<items::ItemsRewardData>(each.get())) _rewardContainer.Add(*items, *this);
  // Just item rewards are added above. A quest that gives other kinds of rewards alone has a count
  // of 0, and its section is hidden.
  _rewardsView->SetVisible(_rewardContainer.Count() > 0);
}

// --- Animation

void LevelUpAndQuestCompletedController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  // Each call with true plays the animation from the start, also when the panel is already
  // visible. The sections must be set up before, because their visibility decides what is played.
  if (value) ShowWithAnimation();
}

void LevelUpAndQuestCompletedController::ShowWithAnimation() {
  for (FadeAnimation* fade : {&_ordersFadeAnimation, &_levelFadeAnimation, &_skillPointFadeAnimation,
                              &_rewardsFadeAnimation, &_continueButtonAnimation, &_closeFadeAnimation})
    fade->ForceHide();
  // A sequence left from an earlier showing would otherwise go on fading in sections that have
  // just been hidden.
  _sequence.Kill();
  engine::Sequence sequence(this);
  float shownAfter = 0;
  const auto show = [&](FadeAnimation& fade) {
    // _animationTime is a factor, not a duration: a fade time of 0.5 with a factor of 2 makes the
    // next section wait for 1. A factor below 1 lets the sections overlap.
    const float interval = fade.AnimationTime() * _animationTime;
    // The lambda outlives this method, but the reference stays valid because the fades passed to
    // it are members of the controller.
    sequence.Call([&fade] { fade.Play(); }).Wait(interval);
    shownAfter += interval;
  };
  // Clicks are blocked until the last step of the sequence, so the player can't press a button
  // that is still fading in.
  _rootCanvasGroup->SetBlocksPointer(false);
  if (_completeOrderView->IsVisible()) show(_ordersFadeAnimation);
  LevelExperienceController& experience = *_levelExperienceController;
  if (experience.IsVisible()) {
    // SetUpdateExperience has already started the points without a delay. They are rewound here
    // and started again once their section has been shown.
    experience.StopAnimation();
    show(_levelFadeAnimation);
    sequence.Call([&experience, shownAfter] { experience.RestartAnimation(shownAfter); });
  }
  if (_levelUView->IsVisible()) show(_skillPointFadeAnimation);
  if (_rewardsView->IsVisible()) show(_rewardsFadeAnimation);
  // Adds no waiting time, so this button and the close button fade in together.
  if (_continueButtonRect->IsActiveSelf()) sequence.Call([this] { _continueButtonAnimation.Play(); });
  show(_closeFadeAnimation);
  // The sequence is kept so that the next showing can stop it.
  _sequence = sequence.Call([this] { _rootCanvasGroup->SetBlocksPointer(true); }).Play();
}

// --- Guidelines

void LevelUpAndQuestCompletedController::UpdateGuideline() {
  // The guideline starts hidden and is shown again only if the manager has a notification for this
  // element. Without a manager it stays hidden.
  _elementGuideline.SetGuidelineVisible(false);
  if (!_questGuidelineManager) return;
  // Removes what this panel registered earlier, so that an outdated guideline doesn't keep
  // blocking OnCloseClick.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  const auto guideline = _questGuidelineManager->GetUiElementGuidelineNotification(_elementGuideline.UiElementId);
  if (!guideline) return;
  _elementGuideline.SetGuidelineVisible(true);
  if (guideline->QuestGuidelineInfo.IsFollowGuidelineRequired)
    _questGuidelineManager->SetActiveFollowingGuideline(guideline, _elementGuideline.UiElement.Get(), *this);
}

// --- Clicks

void LevelUpAndQuestCompletedController::OnCloseClick() {
  if (_questGuidelineManager && _questGuidelineManager->IsFollowingGuidelineRequired(*this)) return;
  // The copy keeps the function alive if the callback fills the panel again and thereby replaces
  // the member. This callback runs before the panel is hidden, so anything it shows in this same
  // panel is hidden by Close.
  if (const auto callback = _closeCallback) callback();
  Close();
}

void LevelUpAndQuestCompletedController::OnContinueClick() {
  // Here the panel is closed first, so the callback may fill it and show it again without Close
  // hiding it afterwards.
  Close();
  if (const auto callback = _continueCallback) callback(_questDataId);
}

void LevelUpAndQuestCompletedController::Close() {
  // The guideline is released together with the panel, since its element can't be clicked while
  // hidden.
  if (_questGuidelineManager) _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  SetVisible(false);
}

void LevelUpAndQuestCompletedController::OnItemClick(engine::PointerEvent&, ItemView& itemView, bool, bool& playSound) {
  // The click stays silent unless there is a manager and the template is known.
  playSound = false;
  if (!_questGuidelineManager) return;
  if (!_uiItemsManager->GetTemplateAsItem(itemView.ItemTemplateId())) return;
  playSound = true;
  _questGuidelineManager->CanShowItemInformationView();  // shows the guideline's message when one has to be followed
}

}  // namespace ui
