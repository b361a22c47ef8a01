#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "meta/shelter/ShelterTabId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/UiStyleConfig.h"

namespace core {
class IEventPublisher;
}

namespace ui {

class ButtonController;
class CountdownWithProgressController;

// The player wants to improve the module that he is using.
class UpgradeButtonClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(UpgradeButtonClickedEventArgs)
  UpgradeButtonClickedEventArgs(meta::ShelterTabId calledFromTab, const core::UniqueId& moduleFoundationId)
      : CalledFromTab(calledFromTab), ModuleFoundationId(moduleFoundationId) {}
  meta::ShelterTabId CalledFromTab;
  core::UniqueId ModuleFoundationId;
};

// Leads from a module to its next level, and shows the time while that is built. Pressed, it tells the shelter's
// screens, unless it has a callback.
class UpgradeButtonWidgetController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(UpgradeButtonWidgetController)

  enum class State { Default = 0, CanBeUpgraded = 1, Building = 2 };

  void InjectFrom(engine::Scope& scope) override;

  void SetupModuleLevel(int32_t moduleNewLevel) { _moduleUpgradeToVariable->Set(moduleNewLevel); }
  // Whether the player could start it now.
  void SetModuleCanBeUpgraded(bool value);
  // Of the build that is under way.
  void SetWillBeReadyAtUtc(std::optional<engine::UtcTime> dateTime);
  void SetCurrentTab(meta::ShelterTabId tabName) { _currentTabName = tabName; }
  void SetModuleFoundationId(const core::UniqueId& moduleFoundationId) {
    _currentModuleFoundationId = moduleFoundationId;
  }
  void SetOnClickCallback(std::function<void()> callback) { _clickedCallback = std::move(callback); }
  // In place of the usual name.
  void SetName(const engine::LocalizedString& buttonsName) const;
  // In seconds.
  void SetTime(float duration, float timeLeft) const;

  // As if the button were pressed; for screens with a button of their own.
  void OnUpgradeButtonClicked();

  void OnCreate() override;

 private:
  void UpdateView() const;

  engine::Ref<ButtonController> _upgradeButton;
  engine::Ref<CountdownWithProgressController> _timerController;
  engine::LocalizedString _upgradeLocalizedString;
  UiStyleGroupConfig<State> _uiStyleGroupConfig;

  const std::shared_ptr<engine::IntVariable> _moduleUpgradeToVariable = std::make_shared<engine::IntVariable>();
  core::IEventPublisher* _eventPublisher = nullptr;
  bool _moduleCanBeUpgraded = false;
  std::optional<engine::UtcTime> _willBeReadyAtUtc;
  meta::ShelterTabId _currentTabName = meta::ShelterTabId::NullTab;
  core::UniqueId _currentModuleFoundationId;
  std::function<void()> _clickedCallback;
};
void Describe(engine::TypeBuilder<UpgradeButtonWidgetController::State>& t);

}  // namespace ui
