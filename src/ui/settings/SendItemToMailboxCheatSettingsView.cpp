/*
 * Lets a tester send items to the mailbox by typing part of a name or id and a count. The input
 * rows store each finished edit in _lastEditedItem and _lastEditedCount, and the button runs
 * ExecuteCheat, which checks both, looks up a template and a preset, and hands a filled request to
 * the cheating manager. The result comes back later through OnOperationFinished. InitializeFrom
 * has to run before the button is used, as it supplies the cheat and the manager.
 */
#include "ui/settings/SendItemToMailboxCheatSettingsView.h"

#include "cheats/AccountCheatOperations.h"
#include "cheats/CheatingManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DescriptiveComponents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/screens/UiManager.h"
#include "ui/settings/SettingsButtons.h"

namespace ui {

using core::UniqueId;

// Returns whether the text contains `searchText`, which has to be in capitals. The text's own case doesn't matter.
static bool Contains(const std::string& text, const std::string& searchText) {
  // An empty search text would be found in every text, so ExecuteCheat rejects it beforehand.
  return engine::ToUpperInvariant(text).find(searchText) != std::string::npos;
}

void SendItemToMailboxCheatSettingsView::Describe(engine::TypeBuilder<SendItemToMailboxCheatSettingsView>& t) {
  using Self = SendItemToMailboxCheatSettingsView;
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_editItem", &Self::_editItem);
  t.Field("_editCount", &Self::_editCount);
  t.Field("_editItemLabel", &Self::_editItemLabel);
  t.Field("_editCountLabel", &Self::_editCountLabel);
  t.Field("_executeButton", &Self::_executeButton);
  t.Field("_incorrectInputError", &Self::_incorrectInputError);
}

void SendItemToMailboxCheatSettingsView::OnCreate() {
  _executeButton->OnClick().Add(this, [this] { ExecuteCheat(); });
}

void SendItemToMailboxCheatSettingsView::InjectFrom(engine::Scope& scope) {
  // Either repository may be missing from the scope. ExecuteCheat then shows the input error
  // instead of searching.
  _itemTemplatesRepository = scope.TryGet<items::IItemTemplatesRepository>();
  _itemPresetDataRepository = scope.TryGet<items::IItemPresetDataRepository>();
}

void SendItemToMailboxCheatSettingsView::InitializeFrom(const cheats::CheatOperationData& cheat,
                                                        cheats::CheatingManager& cheatingManager,
                                                        std::function<void()> closeCallback) {
  _cheat = &cheat;
  _cheatingManager = &cheatingManager;
  _closeCallback = std::move(closeCallback);
  // The rows don't report texts set by code, so the stored copies are reset here as well. An
  // untouched item field is trimmed to nothing and rejected.
  _lastEditedItem = _lastEditedCount = kSpace;
  _editItem->InitializeFrom(std::string(kSpace), _editItemLabel, {},
                            [this](const std::string& text) { _lastEditedItem = text; }, {});
  _editCount->InitializeFrom(std::string(kSpace), _editCountLabel, {},
                             [this](const std::string& text) { _lastEditedCount = text; }, {});
  _executeButton->SetName(core::LocalizationUtils::CreateLocalizedString(cheat.LocalizedName));
}

void SendItemToMailboxCheatSettingsView::ExecuteCheat() {
  // Contains expects capitals, so " medkit " is searched as "MEDKIT".
  const std::string searchText = engine::ToUpperInvariant(engine::TrimBlanks(_lastEditedItem));
  // Text that isn't a number becomes 0 and is rejected together with negative counts.
  const int32_t count = engine::ParseInt32(_lastEditedCount).value_or(0);
  if (!_itemTemplatesRepository || !_itemPresetDataRepository || searchText.empty() || count <= 0)
    return ShowIncorrectInputError();
  // Both lookups run, and one hit is enough. The request may therefore carry two ids, or one id
  // and one empty one.
  const UniqueId templateId = FindTemplate(searchText), presetId = FindPreset(searchText);
  if (templateId.IsEmpty() && presetId.IsEmpty()) return ShowIncorrectInputError();
  const cheats::CheatOperationPtr operation = _cheat->CreateCheatOperation();
  // The cast throws std::bad_cast if the cheat creates another kind of operation, so this form
  // fits only the mailbox cheat. The request is the operation itself, seen as its real type.
  auto& request = dynamic_cast<cheats::SendItemToMailboxCheatOperationRequest&>(*operation);
  request.ItemTemplateId = templateId;
  request.ItemPresetId = presetId;
  request.Count = count;
  // Set before the call, so that even an immediate answer clears the progress state after it was
  // set.
  _executeButton->SetOperationInProgress(true);
  // The form may be destroyed before the answer arrives, so the callback holds a reference it can
  // test instead of a bare pointer.
  const auto onFinished = [self = engine::Ref<const SendItemToMailboxCheatSettingsView>(this)](const auto& result) {
    if (self) self->OnOperationFinished(result.Success);
  };
  _cheatingManager->ExecuteCheatOperation(operation, onFinished, nullptr);
}

UniqueId SendItemToMailboxCheatSettingsView::FindTemplate(const std::string& searchText) const {
  // The first match in the repository's order wins, so a short text may pick an unexpected item,
  // and a longer part of the id narrows it down. Items without editor data can be found only by
  // id.
  for (const auto& item : _itemTemplatesRepository->GetAllData()) {
    const auto* editorData = item->GetComponent<items::EditorDataComponent>();
    if ((editorData && Contains(editorData->Name, searchText)) || Contains(item->Id().ToString(), searchText))
      return item->Id();
  }
  return UniqueId::Empty;
}

UniqueId SendItemToMailboxCheatSettingsView::FindPreset(const std::string& searchText) const {
  for (const auto& preset : _itemPresetDataRepository->GetAllData())
    if (Contains(preset->Alias, searchText) || Contains(preset->Id.ToString(), searchText)) return preset->Id;
  return UniqueId::Empty;
}

void SendItemToMailboxCheatSettingsView::OnOperationFinished(bool success) const {
  _executeButton->SetOperationInProgress(false);
  // The close callback goes to the box after a failure too. The form has to be below a UiManager,
  // since the lookup isn't tested.
  Object().FindAbove<UiManager>()->ShowMessageBox(engine::Format("Status: {0}", success), _closeCallback, false, {},
                                                  false, 0, 0);
}

void SendItemToMailboxCheatSettingsView::ShowIncorrectInputError() const {
  Object().FindAbove<UiManager>()->ShowMessageBox(_incorrectInputError, {}, false, {}, false, 0, 0);
}

}  // namespace ui
