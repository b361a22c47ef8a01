#pragma once

#include <functional>
#include <memory>
#include <span>

#include "core/values/UniqueId.h"
#include "engine/locale/Variables.h"
#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/animation/FadeAnimation.h"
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

// Shows the results of a finished order or a raid over all other screens: experience, a new level with its skill
// points, and items. The parts appear one after the other; the player can use the screen once all are visible.
class LevelUpAndQuestCompletedController final : public GenericController<BaseView>,
                                                 public ItemView::IClickEventsHandler {
 public:
  ENGINE_TYPE(LevelUpAndQuestCompletedController)
  struct Report {
    const meta::Account& Account;  // already has the new experience; has to outlive the screen
    std::span<const meta::UpdateExperienceResult> UpdateExperienceResults;  // only the first result is shown
    const meta::QuestReward* Reward = nullptr;                              // null if no order was completed
    QuestGuidelineManager* Guidelines = nullptr;
    core::UniqueId QuestDataId;
    // Keeps the button for claiming the rewards busy until the rewards have arrived.
    std::function<void(const ButtonController& claimRewardsButton)> CheckContinueForBusy;
    std::function<void(const core::UniqueId& questDataId)> ContinueCallback;  // the player claims the rewards
    std::function<void()> CloseCallback;
    bool OverlayVisible = true;  // darkens the screens behind
  };

  void InjectFrom(engine::Scope& scope) override;
  // Sets the content. The caller shows the screen afterwards.
  void InitializeFrom(const Report& report);
  // Returns false if there is no new level.
  bool InitializeOnlyLevelUp(const meta::Account& account,
                             std::span<const meta::UpdateExperienceResult> updateExperienceResults,
                             bool overlayVisible);
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // Marks the screen while a guideline points at it.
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
  engine::Ref<BaseView> _levelUView;                             // shows the new level
  engine::Ref<engine::LocalizedText> _levelChangingStringEvent;  // contains {level} and {new-level}
  engine::Ref<engine::LocalizedText> _updatePointsStringEvent;   // contains {count}
  engine::Ref<BaseView> _rewardsView;
  RewardItemsList _rewardContainer;
  engine::Ref<ButtonController> _claimRewardsButton;
  engine::Ref<ButtonController> _closeButton;
  engine::Ref<engine::SceneObject> _continueButtonRect;
  engine::Ref<ButtonController> _continueButton;
  engine::LocalizedString _continueButtonText;
  float _animationTime = 0.5f;  // the fraction of a fade after which the next part begins to appear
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
