#pragma once

#include <functional>
#include <memory>
#include <span>

#include "core/values/UniqueId.h"
#include "engine/locale/Variables.h"
#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/FadeAnimation.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/rewards/RewardItemsList.h"

namespace engine {
class CanvasGroup;
class LocalizedText;
}  // namespace engine
namespace meta {
class Account;
struct QuestReward;
struct UpdateExperienceResult;
}  // namespace meta

namespace ui {

class ButtonController;
class LevelExperienceController;

// Tells over all else what a finished order or a raid has brought: experience, a new level with its skill points, and
// items. Its parts appear one after the other, and only then it can be used.
class LevelUpAndQuestCompletedController final : public GenericController<BaseView>,
                                                 public ItemView::IClickEventsHandler {
 public:
  ENGINE_TYPE(LevelUpAndQuestCompletedController)
  struct Report {
    const meta::Account& Account;  // has the experience already, and outlives the screen
    std::span<const meta::UpdateExperienceResult> UpdateExperienceResults;  // only the first one is shown
    const meta::QuestReward* Reward = nullptr;                              // null when no order was completed
    QuestGuidelineManager* Guidelines = nullptr;
    core::UniqueId QuestDataId;
    // Keeps the button that claims the rewards busy for as long as they aren't there.
    std::function<void(const ButtonController& claimRewardsButton)> CheckContinueForBusy;
    std::function<void(const core::UniqueId& questDataId)> ContinueCallback;  // the player wants his rewards
    std::function<void()> CloseCallback;
    bool OverlayVisible = true;  // darkens what lies behind
  };

  void InjectFrom(engine::Scope& scope) override;
  // To be shown afterwards.
  void InitializeFrom(const Report& report);
  // False when there is no new level to tell of.
  bool InitializeOnlyLevelUp(const meta::Account& account,
                             std::span<const meta::UpdateExperienceResult> updateExperienceResults,
                             bool overlayVisible);
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // Marks the screen while a quest points at it.
  void UpdateGuideline();

  void OnItemClick(engine::PointerEvent& e, ItemView& itemView, bool enableClickInteraction, bool& playSound) override;
  void ResetClick(engine::PointerEvent&, ItemView&) override {}

  void OnCreate() override;

 private:
  void SetUpdateExperience(const meta::Account& account, const meta::UpdateExperienceResult* result);
  bool SetLevelUp(const meta::Account& account, const meta::UpdateExperienceResult* result);
  void SetRewards(const meta::QuestReward* reward);
  void ShowWithAnimation();
  void OnContinueClick();
  void OnCloseClick();
  void Close();

  QuestUiElementGuideline _elementGuideline;
  engine::Ref<BaseView> _overlayView;
  engine::Ref<BaseView> _completeOrderView;
  engine::Ref<LevelExperienceController> _levelExperienceController;
  engine::Ref<BaseView> _levelUView;                             // the new level
  engine::Ref<engine::LocalizedText> _levelChangingStringEvent;  // knows {level} and {new-level}
  engine::Ref<engine::LocalizedText> _updatePointsStringEvent;   // {count}
  engine::Ref<BaseView> _rewardsView;
  RewardItemsList _rewardContainer;
  engine::Ref<ButtonController> _claimRewardsButton;
  engine::Ref<ButtonController> _closeButton;
  engine::Ref<engine::SceneObject> _continueButtonRect;
  engine::Ref<ButtonController> _continueButton;
  engine::LocalizedString _continueButtonText;
  float _animationTime = 0.5f;  // after this part of each fade the next one begins
  engine::Ref<engine::CanvasGroup> _rootCanvasGroup;
  FadeAnimation _ordersFadeAnimation;
  FadeAnimation _levelFadeAnimation;
  FadeAnimation _skillPointFadeAnimation;
  FadeAnimation _rewardsFadeAnimation;
  FadeAnimation _continueButtonAnimation;
  FadeAnimation _closeFadeAnimation;

  const std::shared_ptr<engine::IntVariable> _currentLevelVariable = std::make_shared<engine::IntVariable>();
  const std::shared_ptr<engine::IntVariable> _nextLevelVariable = std::make_shared<engine::IntVariable>();
  const std::shared_ptr<engine::IntVariable> _updatePointsVariable = std::make_shared<engine::IntVariable>();
  IUiItemsManager* _uiItemsManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;  // null in raids
  core::UniqueId _questDataId;
  std::function<void(const core::UniqueId& questDataId)> _continueCallback;
  std::function<void()> _closeCallback;
  engine::Tween _sequence;
};

}  // namespace ui
