#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/UniqueId.h"
#include "engine/locale/LocalizedString.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/daily/DynamicQuestRefresh.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/lists/GenericListController.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/rewards/RewardItemsList.h"

namespace battle {
class PlaySoundEvent;
class PriceLocalizationService;
}  // namespace battle
namespace engine {
class LocalizedText;
}
namespace items {
class IAccountItemsProvider;
struct UnclassifiedGameParametersData;
}  // namespace items
namespace meta {
class RelativeTimeObjective;
}

namespace ui {

class ButtonController;
class CountdownTimerController;
class ItemActionListController;
class ItemSelectionController;
class MultipleItemsSelectionController;
class QuestGuidelineManager;
class QuestObjectiveController;
class ScrollViewAutoScrollTo;
class UiManager;

// The details of one quest: its description, objectives and rewards, and the time that is left. It only shows quests;
// the screen that contains it handles the player's actions. Raids show the same details, but tell the player to come
// home first.
class QuestFullController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(QuestFullController)
  // The functions that handle the player's actions. The buttons are busy until the returned tasks have ended.
  using OnGiveQuestItemsClicked =
      std::function<engine::Task<>(const core::UniqueId& questId, int32_t stageIndex, int32_t objectiveIndex,
                                   const std::vector<core::UniqueId>& itemIds)>;
  using OnTakeItemsClicked =
      std::function<engine::Task<>(const core::UniqueId& questId, int32_t stageIndex, int32_t objectiveIndex)>;
  using RefreshPrice = meta::DynamicQuestsSettingsExtensions::RefreshPrice;
  using RefreshPriceGetter = std::function<std::optional<RefreshPrice>()>;

  void InjectFrom(engine::Scope& scope) override;
  // Call it before the first quest is shown. The provider may be null, and the functions may be empty.
  void InitializeFrom(const items::IAccountItemsProvider* itemsProvider, OnTakeItemsClicked onTakeItemsClicked,
                      OnGiveQuestItemsClicked onGiveQuestItemsClicked, RefreshPriceGetter refreshPriceGetter,
                      bool isInSession);
  void SetAcceptClickCallback(std::function<engine::Task<>()> callback) { _acceptClickCallback = std::move(callback); }
  void SetTakeRewardsClickCallback(std::function<engine::Task<>()> callback) {
    _takeRewardsClickCallback = std::move(callback);
  }
  void SetRefreshClickCallback(std::function<engine::Task<>(int32_t priceIndex)> callback) {
    _refreshClickCallback = std::move(callback);
  }
  void Shutdown();

  // Shows a quest that is running, or has been running.
  void SetQuest(const meta::QuestPtr& quest, meta::QuestState questState);
  // Shows a quest that the player hasn't started, or of which only the design data is known.
  void SetQuest(const meta::QuestDataPtr& questData, meta::QuestState questState,
                const std::optional<meta::QuestReward>& reward);
  void SetName(const engine::LocalizedString& name) const;
  void SetDescription(const engine::LocalizedString& description) const;

  void OnCreate() override;

 private:
  void SetQuest(const core::UniqueId& id, const meta::QuestDataPtr& data, meta::QuestState state,
                const std::optional<meta::QuestReward>& reward);
  void SetState(meta::QuestState state);
  void SetRefreshStatus(bool isDynamicMission);
  void SetRewards(const std::optional<meta::QuestReward>& reward);
  void ClearObjectives();
  void AddObjective(const meta::QuestObjective* objective, int32_t stageIndex, int32_t objectiveIndex, bool isHidden);
  bool UpdateSendButton(QuestObjectiveController& row, const meta::QuestObjective& objective, int32_t stageIndex,
                        int32_t objectiveIndex);
  bool UpdateTakeButton(QuestObjectiveController& row, const meta::QuestObjective& objective, int32_t stageIndex,
                        int32_t objectiveIndex) const;
  bool AddItems(QuestObjectiveController& row, const meta::QuestObjective& objective);
  void ForceRebuildLayout() const;
  void UpdateScroll() const;

  void OnSendItemsClick(const meta::QuestObjective& objective, int32_t stageIndex, int32_t objectiveIndex);
  engine::Task<> OnConfirmItemsSelectionClick(std::vector<core::UniqueId> itemIds, int32_t stageIndex,
                                              int32_t objectiveIndex);
  bool ValidateOnSelectItem(const items::Item& item, bool showError) const;
  engine::Task<> ConfirmAsyncHandler();
  engine::Task<> RefreshAsyncHandler();
  void ShowMessage(const engine::LocalizedString& message) const;

  // --- From the template
  engine::Ref<engine::LocalizedText> _questNameLocalizeEvent;
  engine::Ref<engine::LocalizedText> _descriptionLocalizeEvent;
  GenericListController _objectivesList;  // its elements have a QuestObjectiveController
  RewardItemsList _rewardContainer;
  engine::Ref<engine::SceneObject> _giantUglyGuidelineShowMeAlways;  // marks the rewards that can be taken
  engine::Ref<BaseView> _completeButtonRoot;
  engine::Ref<ButtonController> _confirmButton;
  engine::Ref<BaseView> _refreshButtonRoot;
  engine::Ref<ButtonController> _refreshButton;
  engine::LocalizedString _refreshButtonLocalization;  // contains {price}
  engine::LocalizedString _noRefreshesAvailable;
  engine::LocalizedString _refreshIsCurrentlyUnavailable;
  UiStyleGroupConfig<bool> _refreshButtonConfig;  // whether the button can be used
  UiStyleGroupConfig<meta::QuestState> _uiStyleGroupConfig;
  engine::Ref<CountdownTimerController> _timerController;
  engine::Ref<ScrollViewAutoScrollTo> _autoScrollTo;
  float _delayForAutoScroll = 0.2f;  // seconds
  engine::Vec2 _autoScrollPadding = {0, 25};
  engine::Ref<battle::PlaySoundEvent> _takeRewardsSound;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ItemActionListController> _itemActionList;
  engine::Ref<MultipleItemsSelectionController> _multipleItemsSelectionController;
  engine::LocalizedString _acceptButtonText;
  engine::LocalizedString _completeButtonText;
  engine::LocalizedString _needCompleteQuestMessage;
  engine::LocalizedString _returnToShelterAndTakeReward;
  battle::MessageBoxConfiguration _selectContainerWithItemsError;
  battle::MessageBoxConfiguration _sendItemOperationNoItemError;
  battle::MessageBoxConfiguration _sendItemOperationUnavailableError;
  UiStyle _sendItemButtonEnabledStyle{};
  UiStyle _sendItemButtonDisabledStyle{};

  core::UniqueId _questId;  // the id of the quest's data if the quest was never running
  meta::QuestDataPtr _questData;
  meta::QuestPtr _quest;  // null if only the quest's data is shown
  meta::QuestState _currentState = meta::QuestState::Unavailable;
  int32_t _currentPriceIndex = 0;
  bool _isInSession = false;
  const items::IAccountItemsProvider* _itemsProvider = nullptr;
  std::vector<items::Item*> _itemsForSelector;  // the items that fit the last row with a button to hand them in
  std::vector<items::ItemPtr> _objectiveItems;  // the example items of the rows
  OnGiveQuestItemsClicked _onGiveQuestItemsClicked;
  OnTakeItemsClicked _onTakeItemsClicked;
  RefreshPriceGetter _refreshPriceGetter;
  std::function<engine::Task<>()> _acceptClickCallback;
  std::function<engine::Task<>()> _takeRewardsClickCallback;
  std::function<engine::Task<>(int32_t priceIndex)> _refreshClickCallback;
  IUiItemsManager* _uiItemsManager = nullptr;
  UiManager* _uiManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  const battle::PriceLocalizationService* _priceLocalizationService = nullptr;
  core::UniqueId _xpItemTemplateId;  // the item that represents experience
};

}  // namespace ui
