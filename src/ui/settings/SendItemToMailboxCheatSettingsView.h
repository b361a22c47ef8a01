#pragma once

#include <functional>
#include <string>

#include "engine/locale/LocalizedString.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/spawn/ItemPresets.h"
#include "ui/framework/data/BaseView.h"

namespace cheats {
class CheatingManager;
struct CheatOperationData;
}  // namespace cheats

namespace ui {

class ButtonController;
class InputTextSettingsController;

// The form for a cheat that sends items to the player's mailbox. Testers type a part of an item's name or id, and a
// count.
class SendItemToMailboxCheatSettingsView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(SendItemToMailboxCheatSettingsView)

  void InjectFrom(engine::Scope& scope) override;
  // Empties the form. `closeCallback` is called when the cheat was executed. The other arguments have to outlive the
  // form.
  void InitializeFrom(const cheats::CheatOperationData& cheat, cheats::CheatingManager& cheatingManager,
                      std::function<void()> closeCallback);

  void OnCreate() override;

 private:
  static constexpr std::string_view kSpace = " ";  // the text of an empty field

  void ExecuteCheat();
  core::UniqueId FindTemplate(const std::string& searchText) const;  // empty if there is none
  core::UniqueId FindPreset(const std::string& searchText) const;    // the same
  void OnOperationFinished(bool success) const;
  void ShowIncorrectInputError() const;

  engine::Ref<InputTextSettingsController> _editItem;
  engine::Ref<InputTextSettingsController> _editCount;
  engine::LocalizedString _editItemLabel;
  engine::LocalizedString _editCountLabel;
  engine::Ref<ButtonController> _executeButton;
  engine::LocalizedString _incorrectInputError;

  std::string _lastEditedItem;
  std::string _lastEditedCount;
  const cheats::CheatOperationData* _cheat = nullptr;
  std::function<void()> _closeCallback;
  cheats::CheatingManager* _cheatingManager = nullptr;
  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  const items::IItemPresetDataRepository* _itemPresetDataRepository = nullptr;
};

}  // namespace ui
