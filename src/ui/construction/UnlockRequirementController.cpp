/*
 * Turns an unlock requirement into rows of a list, each with a mark that tells whether it is met.
 * InitializeFrom empties the list and adds the parts in a fixed order: account level, modules,
 * quests and items. A checker decides the first three, one row for each condition, while all items
 * share one last row, whose state comes from the callbacks in `sending`. The rows take the item
 * selection controller when they are created, so the overload that sets it has to be called first.
 */
#include "ui/construction/UnlockRequirementController.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/quests/QuestData.h"

namespace ui {

using core::LocalizationUtils::CreateLocalizedString;

void UnlockRequirementController::Describe(engine::TypeBuilder<UnlockRequirementController>& t) {
  using Self = UnlockRequirementController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_requirementsList", &Self::_requirementsList);
  t.Field("_accountLevelLocalized", &Self::_accountLevelLocalized);
  t.Field("_moduleNameLocalized", &Self::_moduleNameLocalized);
}

void UnlockRequirementController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _requirementsList.SetContainer(scope);
  scope.Get(_questDataRepository, _shelterModuleFoundationDataRepository);
}

// Can be called again for another requirement, as the old rows are removed first. A minimum level
// of 0 and parts that aren't set add no row.
void UnlockRequirementController::InitializeFrom(const items::UnlockRequirement& requirement,
                                                 const items::UnlockRequirementChecker& unlockRequirementChecker,
                                                 const Sending& sending) {
  Clear();
  if (requirement.MinAccountLevel != 0) AddAccountLevel(requirement, unlockRequirementChecker);
  if (requirement.BuiltLeveledShelterModules) AddModules(requirement, unlockRequirementChecker);
  if (requirement.CompletedQuestIds) AddQuests(requirement, unlockRequirementChecker);
  // A list of items that is set but empty still adds its row, which then counts as done and has no
  // send button.
  if (requirement.Items) AddItems(*requirement.Items, sending);
}

// Gives back a row in a known state, with the send button hidden. Text requirements leave it so;
// AddItems is the one that may show it again.
ModuleRequirementController& UnlockRequirementController::AddRequirement() {
  ModuleRequirementController& row = *_requirementsList.Add().Find<ModuleRequirementController>();
  row.Clear();
  row.SetSendButtonVisible(false);
  row.InitializeFrom(_itemSelectionController);
  return row;
}

void UnlockRequirementController::AddAccountLevel(const items::UnlockRequirement& requirement,
                                                  const items::UnlockRequirementChecker& checker) {
  // Works on a copy, so the arguments don't end up in the field that serves as the template.
  engine::LocalizedString text = _accountLevelLocalized;
  text.SetArguments({std::to_string(requirement.MinAccountLevel)});
  AddRequirement().SetTextRequirement(checker.CheckAccountLevel(requirement), text);
}

// Goes by index because the checker finds the module by its place in the requirement. If the
// module at 0 is skipped, the next one is still checked with 1.
void UnlockRequirementController::AddModules(const items::UnlockRequirement& requirement,
                                             const items::UnlockRequirementChecker& checker) {
  for (size_t i = 0; i < requirement.BuiltLeveledShelterModules->size(); ++i) {
    const auto& [foundationId, minLevel] = (*requirement.BuiltLeveledShelterModules)[i];
    const auto* foundation = _shelterModuleFoundationDataRepository->TryGetData(foundationId);
    if (!foundation) continue;
    // Each row gets its own string, made from the template's table and entry, so the variables set
    // below belong to this module alone.
    engine::LocalizedString text(_moduleNameLocalized.Table(), _moduleNameLocalized.Entry());
    text.Variables().Set("module-name",
                         std::make_shared<engine::LocalizedString>(CreateLocalizedString(foundation->LocalizedName)));
    text.Variables().Set("module-level", std::make_shared<engine::IntVariable>(minLevel));
    AddRequirement().SetTextRequirement(checker.CheckBuiltLeveledShelterModule(requirement, i), text);
  }
}

// As with modules, the index passed to the checker is the quest's place in the requirement, not
// the number of its row.
void UnlockRequirementController::AddQuests(const items::UnlockRequirement& requirement,
                                            const items::UnlockRequirementChecker& checker) {
  for (size_t i = 0; i < requirement.CompletedQuestIds->size(); ++i) {
    const auto* quest = _questDataRepository->TryGetData((*requirement.CompletedQuestIds)[i]);
    if (quest)
      AddRequirement().SetTextRequirement(checker.CheckCompletedQuest(requirement, i),
                                          CreateLocalizedString(quest->LocalizedName));
  }
}

// Collects the state of all items, then fills a single row. If 10 of 10 pieces of one item and 2
// of 5 of another are sent, the row isn't done, and its button can be pressed only if ItemsChecker
// accepts the second item. ItemDataProvider and ItemsCountChecker are called without a check, so
// they must be set when there are items.
void UnlockRequirementController::AddItems(const std::vector<items::ItemAsResource>& requiredItems,
                                           const Sending& sending) {
  _itemRequirementsCache.clear();
  bool isAllDone = true;
  bool canSendAnything = false;
  for (const items::ItemAsResource& required : requiredItems) {
    items::ItemPtr item = sending.ItemDataProvider(required.ItemTemplateId);
    // A skipped item has no effect on the row's status. If all items are skipped, the row counts
    // as done.
    if (!item) continue;
    const int32_t sentCount = sending.ItemsCountChecker(required.ItemTemplateId);
    const bool isDone = sentCount == required.Count;
    // ItemsChecker isn't asked about an item that is already done.
    const bool canBeSent = !isDone && sending.ItemsChecker(required);
    isAllDone = isAllDone && isDone;
    canSendAnything = canSendAnything || canBeSent;
    _itemRequirementsCache.push_back({.Item = std::move(item),
                                      .ShowOnlyRequiredCount = isDone || !sending.CanSendResources,
                                      .CanSendResource = canBeSent,
                                      .CountRequired = required.Count,
                                      .CountSent = sentCount});
  }
  ModuleRequirementController& row = AddRequirement();
  row.SetSendButtonCallback(sending.SendResourcesCallback);
  row.AddItemRequirements(_itemRequirementsCache);
  // One item that can be sent is enough. With none the button may still be visible, but it can't
  // be pressed.
  row.SetSendButtonInteractable(canSendAnything);
  row.SetStatus(isAllDone);
  // Has to come after AddRequirement, which hides the button.
  row.SetSendButtonVisible(sending.CanSendResources && !isAllDone);
}

}  // namespace ui
