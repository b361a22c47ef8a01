/*
 * Fills the detailed view of one quest and turns clicks on its buttons into calls of the callbacks
 * it was given. InjectFrom and InitializeFrom must run before the first SetQuest. A quest is shown
 * either from its running instance or from its data alone; both ways go through a common SetQuest
 * that stores the id, data and state and clears the old rows, then add the objectives, rebuild the
 * layout and scroll. The stored state decides which buttons appear and is read again at the click.
 * In a session nothing can be sent, taken or claimed, so those clicks end in a message.
 */
#include "ui/quests/QuestFullController.h"

#include "battle/client/localization/PriceLocalizationService.h"
#include "battle/stage/sound/PlaySoundEvent.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RectTransform.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/data/RewardData.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/ItemUtils.h"
#include "items/model/StatusesComponent.h"
#include "meta/quests/QuestUtils.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/controllers/progress/CountdownTimerController.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/interactions/QuestItems.h"
#include "ui/items/views/item/ItemViewVisualExtensions.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/quests/QuestObjectiveController.h"
#include "ui/quests/QuestTimeLeft.h"
#include "ui/screens/UiManager.h"

namespace ui {

using core::LocalizationUtils::CreateLocalizedString;
using meta::QuestState;

void QuestFullController::Describe(engine::TypeBuilder<QuestFullController>& t) {
  using Self = QuestFullController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_questNameLocalizeEvent", &Self::_questNameLocalizeEvent);
  t.Field("_descriptionLocalizeEvent", &Self::_descriptionLocalizeEvent);
  t.Field("_objectivesList", &Self::_objectivesList);
  t.Field("_rewardContainer", &Self::_rewardContainer);
  t.Field("_giantUglyGuidelineShowMeAlways", &Self::_giantUglyGuidelineShowMeAlways);
  t.Field("_completeButtonRoot", &Self::_completeButtonRoot);
  t.Field("_confirmButton", &Self::_confirmButton);
  t.Field("_refreshButtonRoot", &Self::_refreshButtonRoot);
  t.Field("_refreshButton", &Self::_refreshButton);
  t.Field("_refreshButtonLocalization", &Self::_refreshButtonLocalization);
  t.Field("_noRefreshesAvailable", &Self::_noRefreshesAvailable);
  t.Field("_refreshIsCurrentlyUnavailable", &Self::_refreshIsCurrentlyUnavailable);
  t.Field("_refreshButtonConfig", &Self::_refreshButtonConfig);
  t.Field("_uiStyleGroupConfig", &Self::_uiStyleGroupConfig);
  t.Field("_timerController", &Self::_timerController);
  t.Field("_autoScrollTo", &Self::_autoScrollTo);
  t.Field("_delayForAutoScroll", &Self::_delayForAutoScroll);
  t.Field("_autoScrollPadding", &Self::_autoScrollPadding);
  t.Field("_takeRewardsSound", &Self::_takeRewardsSound);
  t.Field("_itemSelectionController", &Self::_itemSelectionController);
  t.Field("_itemActionList", &Self::_itemActionList);
  t.Field("_multipleItemsSelectionController", &Self::_multipleItemsSelectionController);
  t.Field("_acceptButtonText", &Self::_acceptButtonText);
  t.Field("_completeButtonText", &Self::_completeButtonText);
  t.Field("_needCompleteQuestMessage", &Self::_needCompleteQuestMessage);
  t.Field("_returnToShelterAndTakeReward", &Self::_returnToShelterAndTakeReward);
  t.Field("_selectContainerWithItemsError", &Self::_selectContainerWithItemsError);
  t.Field("_sendItemOperationNoItemError", &Self::_sendItemOperationNoItemError);
  t.Field("_sendItemOperationUnavailableError", &Self::_sendItemOperationUnavailableError);
  t.Field("_sendItemButtonEnabledStyle", &Self::_sendItemButtonEnabledStyle);
  t.Field("_sendItemButtonDisabledStyle", &Self::_sendItemButtonDisabledStyle);
}

void QuestFullController::OnCreate() {
  // Both handlers are set once and look at the current state when clicked, so showing another
  // quest doesn't need to set them again.
  _confirmButton->SetAsyncOnClickHandler([this] { return ConfirmAsyncHandler(); });
  _refreshButton->SetAsyncOnClickHandler([this] { return RefreshAsyncHandler(); });
}

void QuestFullController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiItemsManager, _uiManager, _questGuidelineManager, _priceLocalizationService);
  // Kept for SetRewards, which shows experience points as an item and needs a template for it.
  _xpItemTemplateId = scope.Get<items::IUnclassifiedGameParametersDataRepository>().GetData().XpItemTemplateId;
  _objectivesList.SetContainer(scope);
  _rewardContainer.InjectFrom(scope);
}

void QuestFullController::InitializeFrom(const items::IAccountItemsProvider* itemsProvider,
                                         OnTakeItemsClicked onTakeItemsClicked,
                                         OnGiveQuestItemsClicked onGiveQuestItemsClicked,
                                         RefreshPriceGetter refreshPriceGetter, bool isInSession) {
  // The provider is kept as a plain pointer, so it has to outlive its use here. It may be null,
  // and then no items can be sent. The callbacks may be empty as well, and each is tested before
  // it is called.
  _itemsProvider = itemsProvider;
  _onTakeItemsClicked = std::move(onTakeItemsClicked);
  _onGiveQuestItemsClicked = std::move(onGiveQuestItemsClicked);
  _refreshPriceGetter = std::move(refreshPriceGetter);
  _isInSession = isInSession;

  const auto always = [](const items::Item&) { return true; };
  // The action list and the selection controller are set up with each other: the list gets the
  // controller here, and the controller gets the list in the next call.
  _itemActionList->InitializeFrom(
      *_itemSelectionController,
      {.InfoOnlyAvailableCheck = always,
       .CanShowInformationCheck =
           [this](const items::Item&) { return _questGuidelineManager->CanShowItemInformationView(); },
       .ShowDescriptionFirstCheck = always});
  // Ids in the selection are looked up as templates, not as items of the player, so rewards and
  // asked items can be described even if the player owns none.
  _itemSelectionController->InitializeFrom(
      [this](const core::UniqueId& itemId) { return _uiItemsManager->GetTemplateAsItem(itemId).get(); },
      _itemActionList.Get(), {.AutoExpand = ItemSelectionController::AutoExpandInfo::Always});
}

void QuestFullController::Shutdown() {
  _itemActionList->Shutdown();
}

// --- The quest

void QuestFullController::SetQuest(const meta::QuestPtr& quest, QuestState questState) {
  using meta::QuestCompletionType;
  // Shows a running quest, with its own progress, stage description and timer. The quest is kept
  // as a member, because the rows and their handlers refer to its objectives.
  _quest = quest;
  // A completed quest shows the reward for the way it was completed. Before that the full reward
  // is shown, as what can still be earned.
  const QuestCompletionType completion = quest->IsCompleted() ? quest->GetCompletionType() : QuestCompletionType::Fully;
  SetQuest(quest->Id, quest->Data, questState, quest->GetReward(completion));

  core::LocalizedReference description = meta::QuestUtils::GetActiveStageDescription(*quest);
  // A stage without a description of its own falls back to the text of the whole quest.
  if (description.IsEmpty()) description = quest->Data->LocalizedDescription;
  SetDescription(CreateLocalizedString(description));
  const meta::RelativeTimeObjective* timed = meta::QuestUtils::GetTimedObjective(*quest);
  _timerController->SetVisible(timed);
  // Without a timed objective the pointer is null, and the timer has just been hidden.
  if (timed) ShowTimeLeft(*_timerController, *timed);

  meta::QuestUtils::AddActiveVisibleObjectives(quest->Root, [&](int32_t stageIndex, bool isHidden) {
    const meta::AbstractQuestStage& stage = *quest->GetStage(stageIndex);
    // Both indexes go on to the button handlers, where they tell which objective the player acts
    // on. They count the skipped objectives, too, so they aren't row numbers.
    for (int32_t i = 0; i < stage.GetObjectivesCount(); ++i)
      AddObjective(stage.GetObjective(i), stageIndex, i, isHidden);
  });
  ForceRebuildLayout();
  UpdateScroll();
}

void QuestFullController::SetQuest(const meta::QuestDataPtr& questData, QuestState questState,
                                   const std::optional<meta::QuestReward>& reward) {
  // Shows a quest that has only its data, such as one not accepted yet. There is no instance, so
  // the id of the data serves as the quest's id, also in the callbacks, and no time is shown.
  _quest = nullptr;
  SetQuest(questData->Id, questData, questState, reward);
  SetDescription(CreateLocalizedString(questData->LocalizedDescription));
  _timerController->SetVisible(false);
  // With no progress to ask, the state alone tells whether the stages count as completed.
  const bool isCompleted = questState == QuestState::ReadyToGiveReward || questState == QuestState::Completed;
  meta::QuestUtils::AddActiveVisibleObjectives(*questData, -1, isCompleted, [&](int32_t stageIndex, bool isHidden) {
    const auto& objectives = questData->Stages[static_cast<size_t>(stageIndex)].Objectives;
    for (size_t i = 0; i < objectives.size(); ++i)
      AddObjective(objectives[i].get(), stageIndex, static_cast<int32_t>(i), isHidden);
  });
  ForceRebuildLayout();
  UpdateScroll();
}

void QuestFullController::SetQuest(const core::UniqueId& id, const meta::QuestDataPtr& data, QuestState state,
                                   const std::optional<meta::QuestReward>& reward) {
  // The common part of both ways to show a quest. The order matters: SetRefreshStatus reads the
  // state that SetState stores, and the callers add objectives afterwards, which needs the state,
  // the data and an empty list.
  if (id != _questId) _itemSelectionController->ResetSelection();
  _questId = id;
  _questData = data;
  SetName(CreateLocalizedString(data->LocalizedName));
  ClearObjectives();
  SetRewards(reward);
  SetState(state);
  SetRefreshStatus(data->DisplayInfo.IsDynamicQuest());
}

void QuestFullController::SetName(const engine::LocalizedString& name) const {
  _questNameLocalizeEvent->SetString(name);
}

void QuestFullController::SetDescription(const engine::LocalizedString& description) const {
  _descriptionLocalizeEvent->SetString(description);
}

void QuestFullController::SetState(QuestState state) {
  // Stored before anything else, since the refresh button, the objectives, the scrolling and the
  // click handlers all go by it.
  _currentState = state;
  const bool isReady = state == QuestState::ReadyToGiveReward;  // rewards are only taken at home
  // In a session, a quest that is ready for its reward takes the style of a completed one. At home
  // it keeps its own style and gets the complete button and the guideline mark.
  _uiStyleGroupConfig.SetValue(_isInSession && isReady ? QuestState::Completed : state);
  const bool waitsForTaking = !_isInSession && isReady;
  const bool isDoneInSession = _isInSession && state == QuestState::Completed;
  _completeButtonRoot->SetVisible(waitsForTaking || isDoneInSession);
  // The mark is optional and may be null.
  if (engine::SceneObject* mark = _giantUglyGuidelineShowMeAlways.Get()) mark->SetActive(waitsForTaking);
  _confirmButton->SetVisible(_isInSession || state != QuestState::Completed);  // at home, its reward has been taken
  // Only an available quest offers to be accepted; in the other states the button has the text for
  // completing.
  _confirmButton->SetName(state == QuestState::Available ? _acceptButtonText : _completeButtonText);
}

void QuestFullController::SetRefreshStatus(bool isDynamicMission) {
  // Only a dynamic quest in progress can be exchanged, and only at home. SetState must have run
  // for this quest before, or the test would use the state of the previous one.
  const bool isVisible = isDynamicMission && _currentState == QuestState::InProgress && !_isInSession;
  _refreshButtonRoot->SetVisible(isVisible);
  if (!isVisible) return;
  ButtonController& button = *_refreshButton;
  bool isInteractable = false;
  // There are three outcomes: no price means that no refresh is left, a price that can't be paid
  // gives a disabled button with another text, and a payable one is shown on the button. A missing
  // getter counts as no price.
  const std::optional<RefreshPrice> refresh = _refreshPriceGetter ? _refreshPriceGetter() : std::nullopt;
  if (!refresh) {
    button.SetName(_noRefreshesAvailable);
  } else if (!refresh->CanPay) {
    button.SetName(_refreshIsCurrentlyUnavailable);
  } else {
    // Remembered for RefreshAsyncHandler, so that the click pays with the price that was on the
    // button.
    _currentPriceIndex = refresh->Index;
    if (const auto price = _priceLocalizationService->Localize(refresh->Price.get())) {
      _refreshButtonLocalization.Variables().Set("price", std::make_shared<engine::LocalizedString>(*price));
      button.SetName(_refreshButtonLocalization);
      // The button is enabled only once its price could be put into words, so the player can't pay
      // an amount that isn't shown.
      isInteractable = true;
    }
  }
  button.SetInteractable(isInteractable);
  _refreshButtonConfig.SetValue(isInteractable);
}

void QuestFullController::SetRewards(const std::optional<meta::QuestReward>& reward) {
  _rewardContainer.Clear();
  // The container is cleared before this test, so a quest without a reward doesn't keep the items
  // of the previous one.
  if (!reward) return;
  ItemSelectionController& selection = *_itemSelectionController;
  for (const items::RewardDataPtr& each : reward->Rewards) {
    // Items are added as they are, and experience is wrapped into an item below. Rewards of other
    // kinds are passed over without a row.
    if (const auto* items = engine::As<items::ItemsRewardData>(each.get())) {
      _rewardContainer.Add(*items, selection);
    } else if (const auto* experience = engine::As<items::ExperiencePointsRewardData>(each.get())) {
      items::ItemWithOptionalContainer points;
      points.ItemTemplateId = _xpItemTemplateId;
      // The points become the count of a single item: 250 points are one view with a count of 250,
      // not 250 views.
      points.Count = experience->ExperiencePoints;
      _rewardContainer.Add(points, items::ItemStatusId::None, selection);
    }
  }
}

void QuestFullController::ForceRebuildLayout() const {
  _itemSelectionController->ResetSelection();
  const auto& rect = static_cast<engine::RectTransform&>(GetTransform());
  // The rebuild starts at the parent, because a longer or shorter list can change the size of this
  // panel within it. It runs at once, so that UpdateScroll, which the callers run next, finds the
  // new positions.
  if (engine::RectTransform* parent = rect.ParentRect()) engine::RebuildNow(*parent);
}

void QuestFullController::UpdateScroll() const {
  using ClampPosition = ScrollToOptions::ClampPosition;
  ScrollViewAutoScrollTo& scroll = *_autoScrollTo;
  // Starts from the reset position, which is also where the view stays if there is no target, as
  // for an available quest or one in progress with all its rows completed.
  scroll.ResetScroll();
  const engine::SceneObject* target = nullptr;
  ClampPosition position = ClampPosition::Start;
  if (_currentState == QuestState::InProgress) {
    // The loop ends at the first row that isn't completed. With rows done, open, open it stops at
    // index 1.
    for (int32_t i = 0; i < _objectivesList.Count() && !target; ++i)
      if (!_objectivesList.Get(i)->Find<QuestObjectiveController>()->IsCompletedState())
        target = _objectivesList.Get(i);
  } else if (_currentState == QuestState::ReadyToGiveReward) {
    // Here the objectives are done, so the view goes to the rewards instead, aligned to their end.
    target = _rewardContainer.ItemsRoot();
    position = ClampPosition::End;
  }
  if (!target) return;
  scroll.ScrollToWithDelay(
      *engine::RectTransform::Of(*target),
      {.Position = position, .SkipIfInside = true, .ClampToEnd = true, .Padding = _autoScrollPadding}, 1,
      _delayForAutoScroll);
}

// --- Objectives

void QuestFullController::ClearObjectives() {
  // The rows go first, since they show the items that are released last. The selector list holds
  // plain pointers to the player's items and is emptied, so that none is left over from the
  // previous quest.
  _objectivesList.Clear();
  _itemsForSelector.clear();
  ReleaseUiItems(*_uiItemsManager, _objectiveItems);
}

void QuestFullController::AddObjective(const meta::QuestObjective* objective, int32_t stageIndex,
                                       int32_t objectiveIndex, bool isHidden) {
  // Missing objectives and those marked as hidden in the list get no row, but they still use up an
  // index.
  if (!objective || objective->Data->HideInObjectives) return;
  bool isNew = false;
  // The list may hand back a row it already had. Only a new one gets the selection controller and
  // the lookup; the objective itself is set for each row below.
  auto& row = *_objectivesList.Add(&isNew).Find<QuestObjectiveController>();
  if (isNew)
    row.InitializeFrom(*_itemSelectionController, [this](const core::UniqueId& itemTemplateId) {
      // The lookup reads the list at the time of the call, so a row kept for another quest sees
      // the current items.
      return std::ranges::find(_itemsForSelector, itemTemplateId, &items::Item::TemplateId) != _itemsForSelector.end();
    });
  const bool isDone = _currentState == QuestState::ReadyToGiveReward || _currentState == QuestState::Completed;
  row.InitializeFrom(*objective, isHidden, isDone, _questData->Alias, _questData->Id);
  row.SetVisible(true);

  // A hidden objective gets no button. The take button is only tried if the send button isn't
  // shown, so the order of the two calls gives sending precedence.
  const bool hasButton = !isHidden && (UpdateSendButton(row, *objective, stageIndex, objectiveIndex) ||
                                       UpdateTakeButton(row, *objective, stageIndex, objectiveIndex));
  row.ShowButtonsRoot(hasButton);
  const bool hasItems = AddItems(row, *objective);
  row.SetItemsVisible(hasItems);
  row.SetItemsRootVisible(hasItems || hasButton);
}

bool QuestFullController::AddItems(QuestObjectiveController& row, const meta::QuestObjective& objective) {
  // Once a quest is ready or completed, its objectives no longer show items.
  if (_currentState != QuestState::Available && _currentState != QuestState::InProgress) return false;
  std::vector<items::ItemPtr> items;
  QuestUtils::CollectUiItemsForObjective(*_uiItemsManager, objective, items);
  for (const items::ItemPtr& item : items) {
    const DisplayedQuantity displayed = ItemViewVisualExtensions::GetDisplayedQuantity(item.get());
    std::optional<int32_t> quantity;  // of what is given; things that the quest asks for are single samples
    // A stack of 30 passes on 30, while a stack of 1, or a quantity of another type, passes
    // nothing.
    if (displayed.Type == ItemQuantityType::StackAmount && displayed.Quantity > 1) quantity = displayed.Quantity;
    const auto* statuses = item->GetComponent<items::StatusesComponent>();
    row.AddItemView(*item, statuses ? statuses->CompositeStatuses() : items::ItemStatusId::None, quantity);
  }
  // Kept until ClearObjectives releases them, because the rows go on showing them after this
  // method returns.
  _objectiveItems.insert(_objectiveItems.end(), items.begin(), items.end());
  return !items.empty();
}

bool QuestFullController::UpdateSendButton(QuestObjectiveController& row, const meta::QuestObjective& objective,
                                           int32_t stageIndex, int32_t objectiveIndex) {
  const bool isVisible = _currentState == QuestState::InProgress && meta::QuestUtils::IsSendButtonAvailable(objective);
  row.SetSendItemsButtonVisible(isVisible);
  if (!isVisible) return false;
  // In a session or without a provider the search isn't run at all. Otherwise it also fills the
  // selector list with the items found.
  const bool hasItems =
      !_isInSession && _itemsProvider && meta::QuestUtils::HasItemFor(*_itemsProvider, objective, _itemsForSelector);
  row.SetSendItemsButtonStyle(hasItems ? _sendItemButtonEnabledStyle : _sendItemButtonDisabledStyle);
  row.SetSendButtonGuidelineVisible(hasItems);
  if (hasItems) {
    // The handler holds the objective by reference, so the objective has to outlive it, while the
    // indexes are copied.
    row.SetSendItemsButtonClickCallback(
        [this, &objective, stageIndex, objectiveIndex] { OnSendItemsClick(objective, stageIndex, objectiveIndex); });
  } else {
    // Both messages are members, so the reference that the handler captures stays valid after this
    // method returns.
    const battle::MessageBoxConfiguration& reason =
        _isInSession ? _sendItemOperationUnavailableError : _sendItemOperationNoItemError;
    row.SetSendItemsButtonClickCallback([this, &reason] { _uiManager->ShowMessageBox(reason, {}); });
  }
  // True means that the button is shown, even in its disabled style: it can still be clicked and
  // then tells the reason.
  return true;
}

bool QuestFullController::UpdateTakeButton(QuestObjectiveController& row, const meta::QuestObjective& objective,
                                           int32_t stageIndex, int32_t objectiveIndex) const {
  // Unlike sending, taking is also offered before the quest is accepted, as some quests hand out
  // their items first.
  const bool isVisible = (_currentState == QuestState::Available || _currentState == QuestState::InProgress) &&
                         meta::QuestUtils::IsTakeButtonAvailable(objective);
  row.SetTakeItemsButtonVisible(isVisible);
  if (!isVisible) return false;
  row.SetTakeItemsButtonStyle(_isInSession ? _sendItemButtonDisabledStyle : _sendItemButtonEnabledStyle);
  // The session flag and the quest id are read at the click, the indexes are those of the row.
  // After a message, or without a callback, the handler returns an empty task.
  row.SetTakeItemsButtonClickCallback([this, stageIndex, objectiveIndex]() -> engine::Task<> {
    if (_isInSession)
      _uiManager->ShowMessageBox(_sendItemOperationUnavailableError, {});
    else if (_onTakeItemsClicked)
      return _onTakeItemsClicked(_questId, stageIndex, objectiveIndex);
    return {};
  });
  return true;
}

// --- Sending items

bool QuestFullController::ValidateOnSelectItem(const items::Item& item, bool showError) const {
  // Used for the player's choice in the dialog and for the preselection. The latter passes false
  // for showError, so that an item that doesn't fit is skipped without a message.
  const bool isValid = items::ItemsContainerUtils::IsEmptyContainer(item);
  if (!isValid && showError) _uiManager->ShowMessageBox(_selectContainerWithItemsError, {});
  return isValid;
}

void QuestFullController::OnSendItemsClick(const meta::QuestObjective& objective, int32_t stageIndex,
                                           int32_t objectiveIndex) {
  // The player's items may have changed since the button was shown.
  if (!_itemsProvider || !meta::QuestUtils::HasItemFor(*_itemsProvider, objective, _itemsForSelector)) return;
  // What is still missing: with a target of 5 and a progress of 2, 3 are needed.
  const auto needed = static_cast<int32_t>(objective.TargetProgress() - objective.Progress());
  MultipleItemsSelectionController::Items choice;
  std::vector<core::UniqueId> preselected;
  int32_t preselectedCount = 0;
  for (items::Item* item : _itemsForSelector) {
    choice.push_back(item->shared_from_this());
    // Each item is offered in the dialog, but preselecting stops once enough are chosen. With 3
    // needed and stacks of 2, 2 and 2, the first two are preselected, which makes 4; stacks are
    // taken whole, so the sum can exceed the need.
    if (preselectedCount >= needed || !ValidateOnSelectItem(*item, false)) continue;
    preselected.push_back(item->Id());
    preselectedCount += items::ItemUtils::GetQuantity(*item);
  }
  MultipleItemsSelectionController& dialog = *_multipleItemsSelectionController;
  dialog.InitializeFrom(
      std::move(choice), needed, MultipleItemsSelectionController::Selection::AllowPartial,
      [&dialog] { dialog.SetVisible(false); },
      [this](const items::Item& item, bool showError) { return ValidateOnSelectItem(item, showError); });
  dialog.SetPreselectedItems(preselected);
  if (const items::Equipment* equipment = _itemsProvider->Equipment()) dialog.MarkWornItems(*equipment);
  // The handler takes the indexes by value, as the dialog outlasts this call. The quest id is only
  // read on confirmation.
  dialog.SetAsyncOnConfirmClick([this, stageIndex, objectiveIndex](std::vector<core::UniqueId> itemIds) {
    return OnConfirmItemsSelectionClick(std::move(itemIds), stageIndex, objectiveIndex);
  });
  dialog.Open();
}

engine::Task<> QuestFullController::OnConfirmItemsSelectionClick(std::vector<core::UniqueId> itemIds,
                                                                 int32_t stageIndex, int32_t objectiveIndex) {
  // The dialog stays open until the sending has ended and is then closed, whatever came of it. It
  // is closed without a callback, too.
  if (_onGiveQuestItemsClicked) {
    const engine::Task<> sending = _onGiveQuestItemsClicked(_questId, stageIndex, objectiveIndex, itemIds);
    co_await sending;
  }
  _multipleItemsSelectionController->SetVisible(false);
}

// --- Buttons of the quest

void QuestFullController::ShowMessage(const engine::LocalizedString& message) const {
  _uiManager->ShowMessageBox(message, {}, false, {}, false, 0, 0);
}

engine::Task<> QuestFullController::ConfirmAsyncHandler() {
  // Stays empty on the paths that only show a message or have no callback, and the test at the end
  // then skips the wait.
  engine::Task<> answer;
  // The session comes first, so that no state can lead to taking a reward or accepting a quest
  // away from home.
  if (_isInSession) {
    ShowMessage(_returnToShelterAndTakeReward);
  } else if (_currentState == QuestState::ReadyToGiveReward) {
    if (!_takeRewardsClickCallback) co_return;
    if (battle::PlaySoundEvent* sound = _takeRewardsSound.Get()) sound->Play();
    answer = _takeRewardsClickCallback();
  } else if (_currentState == QuestState::Available) {
    if (_acceptClickCallback) answer = _acceptClickCallback();
  } else {
    ShowMessage(_needCompleteQuestMessage);
  }
  if (!answer) co_return;
  co_await answer;
}

engine::Task<> QuestFullController::RefreshAsyncHandler() {
  // The state is tested again at the click, as it may have changed since the button was shown.
  if (_currentState != QuestState::InProgress || !_refreshClickCallback) co_return;
  const engine::Task<> answer = _refreshClickCallback(_currentPriceIndex);
  co_await answer;
}

}  // namespace ui
