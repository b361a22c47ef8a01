#pragma once

#include <functional>

#include "engine/scope/EntryPoints.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/lists/GenericListController.h"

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

// The screen of quests: the lists of quests at one side, and the details of the selected quest at the other.
class QuestHubView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(QuestHubView)
  void InjectFrom(engine::Scope& scope) override;
  // Shows empty lists.
  void Initialize(std::function<void()> showMoreQuestsCallback);
  void Shutdown();

  // --- The quests
  QuestPreviewView& AddInProgressQuest() { return Add(_inProgressDropdownListView); }
  QuestPreviewView& AddAvailableQuest() { return Add(_availableDropdownListView); }
  QuestPreviewView& AddCompleteQuest() { return Add(_completeDropdownListView); }
  int32_t QuestViewCount() const { return _questViewList.Count(); }  // the number of quests in all lists
  QuestPreviewView& GetPreview(int32_t index) const;
  // The id may be that of the quest or of its data. Returns null if the quest isn't listed.
  QuestPreviewView* GetQuestPreview(const core::UniqueId& id) const;
  void RemoveQuestPreview(const QuestPreviewView& preview);
  void Clear() { _questViewList.Clear(); }

  // --- The shown parts
  void SetState(bool hasInProgress, bool hasAvailable, bool hasComplete) const;
  void ShowMoreQuests(bool visible) const;
  void SetSelected(const core::UniqueId& questId) const;
  void DisableAlerts() const;
  void SetVisibleSelectQuest(bool value) const;  // asks the player to select a quest
  void SetVisibleNoQuest(bool value) const;      // replaces the lists and the details
  QuestFullController& GetQuestFullController() const { return *_questFullController; }
  using BaseView::SetVisible;
  void SetVisible(bool value) override;
  // Marks the orders to which guidelines point, unless a guideline points at the selected order, then the other marked
  // parts of the screen. The owner gets the guideline that the player has to follow.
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
  engine::Ref<BaseView> _alwaysGuideline;  // says how to go on, unless a finger shows it
  engine::Ref<BaseView> _questsListRoot;
  engine::Ref<BaseView> _questsDescriptionRoot;
  engine::Ref<BaseView> _noQuestView;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ButtonController> _showMoreQuestsButton;

  std::function<void()> _showMoreQuestsCallback;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
