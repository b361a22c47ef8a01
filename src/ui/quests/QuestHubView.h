#pragma once

#include <functional>

#include "engine/scope/EntryPoints.h"
#include "ui/framework/BaseView.h"
#include "ui/framework/GenericListController.h"

namespace core {
struct UniqueId;
}

namespace ui {

class ButtonController;
class DropdownListView;
class ItemSelectionController;
class QuestFullController;
class QuestGuidelineManager;
class QuestPreviewView;

// The screen of quests: lists of them at one side, the details of the selected one at the other.
class QuestHubView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(QuestHubView)
  void InjectFrom(engine::Scope& scope) override;
  // Begins with empty lists.
  void Initialize(std::function<void()> showMoreQuestsCallback);
  void Shutdown();

  // --- The quests
  QuestPreviewView& AddInProgressQuest() { return Add(_inProgressDropdownListView); }
  QuestPreviewView& AddAvailableQuest() { return Add(_availableDropdownListView); }
  QuestPreviewView& AddCompleteQuest() { return Add(_completeDropdownListView); }
  int32_t QuestViewCount() const { return _questViewList.Count(); }  // in all lists
  QuestPreviewView& GetPreview(int32_t index) const;
  // By the id of the quest or of its data; null when it isn't listed.
  QuestPreviewView* GetQuestPreview(const core::UniqueId& id) const;
  void RemoveQuestPreview(const QuestPreviewView& preview);
  void Clear() { _questViewList.Clear(); }

  // --- What is shown
  void SetState(bool hasInProgress, bool hasAvailable, bool hasComplete) const;
  void ShowMoreQuests(bool visible) const;
  void SetSelected(const core::UniqueId& questId) const;
  void DisableAlerts() const;
  void SetVisibleSelectQuest(bool value) const;  // asks the player to select one
  void SetVisibleNoQuest(bool value) const;      // in place of lists and details
  QuestFullController& GetQuestFullController() const { return *_questFullController.Get(); }
  using BaseView::SetVisible;
  void SetVisible(bool value) override;
  // Marks the orders that guidelines point at, unless one points at the selected order, and then what else of the
  // screen they name. The owner has the player follow them.
  void UpdateGuidelines(bool hasGuidelineForSelection, const engine::RefTarget& owner);

  void OnCreate() override;

 private:
  QuestPreviewView& Add(const engine::Ref<DropdownListView>& list);

  GenericListController _questViewList;
  engine::Ref<DropdownListView> _inProgressDropdownListView;
  engine::Ref<DropdownListView> _availableDropdownListView;
  engine::Ref<DropdownListView> _completeDropdownListView;
  engine::Ref<QuestFullController> _questFullController;
  engine::Ref<BaseView> _selectQuestView;
  engine::Ref<BaseView> _questsListRoot;
  engine::Ref<BaseView> _questsDescriptionRoot;
  engine::Ref<BaseView> _noQuestView;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ButtonController> _showMoreQuestsButton;

  std::function<void()> _showMoreQuestsCallback;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
