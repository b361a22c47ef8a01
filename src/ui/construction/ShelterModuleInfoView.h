#pragma once

#include <memory>

#include "core/values/LocalizedReference.h"
#include "engine/locale/Variables.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class LocalizedText;
}

namespace ui {

class AbstractSwitcher;
class CountdownWithProgressController;
class ToggleView;

// One line about a module: its level, and whether it is built or how long the build still takes.
class ShelterModuleInfoView final : public BaseView {
 public:
  ENGINE_TYPE(ShelterModuleInfoView)

  enum class State { NotBuild = 0, IsBuild = 1, Building = 2 };

  // Shows a module that is being built. Times are in seconds.
  void InitializeFrom(const core::LocalizedReference& moduleName, int32_t level, float duration, float timeLeft) const;
  void InitializeFrom(const core::LocalizedReference& moduleName, int32_t level, bool isBuilt) const;
  void SetNameAndLevel(const core::LocalizedReference& moduleName, int32_t level) const;
  void SetName(const core::LocalizedReference& moduleName) const;
  void SetLevel(int32_t level) const;  // the level 0 isn't shown

  void OnCreate() override;

 private:
  engine::Ref<AbstractSwitcher> _buildSwitcher;
  engine::Ref<ToggleView> _toggleView;
  engine::Ref<CountdownWithProgressController> _countdownWithProgress;
  engine::Ref<engine::LocalizedText> _nameLocalizeString;
  engine::Ref<engine::LocalizedText> _levelLocalizeString;
  UiStyleGroupConfig<State> _uiStyleConfig;
  const std::shared_ptr<engine::IntVariable> _level = std::make_shared<engine::IntVariable>();
};
void Describe(engine::TypeBuilder<ShelterModuleInfoView::State>& t);

}  // namespace ui
