#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"

namespace engine {
class LocalizedText;
}
namespace meta {
class ShelterModulesManager;
struct TabData;
}  // namespace meta

namespace ui {

class AbstractSwitcher;
class ButtonController;
class ShelterModuleInfoView;

// The panel about the block of the shelter at which the player looks: its name, its modules, and a button to enter it.
// Special blocks, such as the exit, have another button and no modules.
class BlockInformationPanelView final : public BaseView {
 public:
  ENGINE_TYPE(BlockInformationPanelView)
  using SelectBlock = std::function<void()>;

  void InjectFrom(engine::Scope& scope);
  void SetSelectModuleCallback(SelectBlock callback) { _selectModuleCallback = std::move(callback); }
  // Shows the block of that module. Does nothing for modules without a block.
  void InitializeFrom(const core::UniqueId& moduleId);
  void SetGuidelineVisible(bool value) const;

  void OnCreate() override;

 private:
  void OnSelectClick() const;
  void ClearLines();
  void AddLine(const core::UniqueId& foundationId);

  engine::Ref<AbstractSwitcher> _specialBlockSwitcher;
  engine::Ref<engine::LocalizedText> _moduleNameLocalizeStringEvent;
  engine::Ref<engine::SceneObject> _moduleInfoRoot;
  engine::Ref<ButtonController> _selectBlockButton;
  engine::Ref<ButtonController> _deployButton;
  GrowOnlyBehaviourPool _moduleViewPool;
  std::vector<engine::Ref<ShelterModuleInfoView>> _moduleViews;  // the shown lines

  const meta::ShelterModulesManager* _moduleManager = nullptr;
  SelectBlock _selectModuleCallback;
  std::optional<core::UniqueId> _currentModule;
};

}  // namespace ui
