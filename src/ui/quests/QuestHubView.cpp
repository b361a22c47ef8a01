/*
 * Shows the quest lists beside the details of the selected quest. The three drop-down lists share
 * one list of previews, so lookups, selection, alerts and guideline marks loop over a single index
 * range, whichever drop-down holds a preview. The view doesn't decide what is listed: its caller
 * adds previews, then sets which parts are visible. Initialize empties the list first, and
 * Shutdown empties it again and ends the details.
 */
#include "ui/quests/QuestHubView.h"

#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/DropdownListView.h"
#include "ui/fingers/FingerHintManager.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/quests/QuestFullController.h"
#include "ui/quests/QuestPreviewView.h"

namespace ui {

void QuestHubView::Describe(engine::TypeBuilder<QuestHubView>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_questViewList", &QuestHubView::_questViewList);
  t.Field("_inProgressDropdownListView", &QuestHubView::_inProgressDropdownListView);
  t.Field("_availableDropdownListView", &QuestHubView::_availableDropdownListView);
  t.Field("_completeDropdownListView", &QuestHubView::_completeDropdownListView);
  t.Field("_questFullController", &QuestHubView::_questFullController);
  t.Field("_selectQuestView", &QuestHubView::_selectQuestView);
  t.Field("_alwaysGuideline", &QuestHubView::_alwaysGuideline);
  t.Field("_questsListRoot", &QuestHubView::_questsListRoot);
  t.Field("_questsDescriptionRoot", &QuestHubView::_questsDescriptionRoot);
  t.Field("_noQuestView", &QuestHubView::_noQuestView);
  t.Field("_itemSelectionController", &QuestHubView::_itemSelectionController);
  t.Field("_showMoreQuestsButton", &QuestHubView::_showMoreQuestsButton);
}

void QuestHubView::InjectFrom(engine::Scope& scope) {
  scope.Get(_questGuidelineManager);
  scope.Get<FingerHintManager>().AddHideWhenShowingHints(_alwaysGuideline->Object());
}

void QuestHubView::OnCreate() {
  _showMoreQuestsButton->OnClick().Add(this, [this] {
    // Calls a copy, so the running function stays alive even if it leads to Initialize, which
    // replaces the member. Without a callback, the click does nothing.
    if (const auto callback = _showMoreQuestsCallback) callback();
  });
}

void QuestHubView::Initialize(std::function<void()> showMoreQuestsCallback) {
  _showMoreQuestsCallback = std::move(showMoreQuestsCallback);
  Clear();
}

void QuestHubView::Shutdown() {
  Clear();
  GetQuestFullController().Shutdown();
}

void QuestHubView::SetVisible(bool value) {
  // Only hiding drops the item selection; showing the screen leaves it as it is.
  if (!value) _itemSelectionController->ResetSelection();
  BaseView::SetVisible(value);
}

// --- The list of quests

QuestPreviewView& QuestHubView::Add(const engine::Ref<DropdownListView>& list) {
  // The new element is placed under the drop-down's root but recorded in the shared list, which is
  // why Clear empties all three drop-downs at once.
  return *_questViewList.Add(list->ElementsRoot()).Find<QuestPreviewView>();
}

QuestPreviewView& QuestHubView::GetPreview(int32_t index) const {
  return *_questViewList.Get(index)->Find<QuestPreviewView>();
}

QuestPreviewView* QuestHubView::GetQuestPreview(const core::UniqueId& id) const {
  // Either id matches, and the first preview in list order wins.
  for (int32_t i = 0; i < QuestViewCount(); ++i)
    if (QuestPreviewView& preview = GetPreview(i); preview.QuestId == id || preview.QuestDataId == id) return &preview;
  return nullptr;
}

void QuestHubView::RemoveQuestPreview(const QuestPreviewView& preview) {
  _questViewList.Remove(preview.Object());
}

// --- Visible parts and marks

void QuestHubView::SetState(bool hasInProgress, bool hasAvailable, bool hasComplete) const {
  _inProgressDropdownListView->SetVisible(hasInProgress);
  _availableDropdownListView->SetVisible(hasAvailable);
  _completeDropdownListView->SetVisible(hasComplete);
}

void QuestHubView::ShowMoreQuests(bool visible) const {
  _showMoreQuestsButton->SetVisible(visible);
}

void QuestHubView::SetSelected(const core::UniqueId& questId) const {
  // Compares only QuestId, unlike GetQuestPreview: a data id that differs from the preview's
  // QuestId selects nothing. Previews that don't match are deselected in the same pass.
  for (int32_t i = 0; i < QuestViewCount(); ++i) GetPreview(i).SetSelected(GetPreview(i).QuestId == questId);
}

void QuestHubView::DisableAlerts() const {
  for (int32_t i = 0; i < QuestViewCount(); ++i) GetPreview(i).SetAlertVisible(false, meta::QuestNotificationType::Max);
}

void QuestHubView::SetVisibleSelectQuest(bool value) const {
  _selectQuestView->SetVisible(value);
}

void QuestHubView::SetVisibleNoQuest(bool value) const {
  _noQuestView->SetVisible(value);
  // Both roots are always the opposite of the no-quest view, so the two states never show
  // together.
  _questsListRoot->SetVisible(!value);
  _questsDescriptionRoot->SetVisible(!value);
}

void QuestHubView::UpdateGuidelines(bool hasGuidelineForSelection, const engine::RefTarget& owner) {
  // While the screen is hidden, marks and the active guideline stay unchanged, so a call is needed
  // once it is visible.
  if (!IsVisible()) return;
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  bool hasActiveGuideline = false;
  for (int32_t i = 0; i < QuestViewCount(); ++i) {
    QuestPreviewView& preview = GetPreview(i);
    const auto notification = _questGuidelineManager->GetOrderGuidelineNotification(preview.QuestDataId);
    // A guideline for the selection turns this false for each preview, which also removes marks
    // left by an earlier call.
    const bool isMarked = notification && !hasGuidelineForSelection;
    preview.SetGuidelineVisible(isMarked);
    // A mark alone doesn't make a guideline active. If two of three previews have notifications
    // and one of those requires following, both are marked but only that one is set as active.
    if (!isMarked || !notification->QuestGuidelineInfo.IsFollowGuidelineRequired) continue;
    _questGuidelineManager->SetActiveFollowingGuideline(notification, &preview.Object(), owner);
    hasActiveGuideline = true;
  }
  // Runs even when no preview is marked, and then passes false.
  _questGuidelineManager->UpdateUiElementsGuidelines(*this, hasActiveGuideline);
}

}  // namespace ui
