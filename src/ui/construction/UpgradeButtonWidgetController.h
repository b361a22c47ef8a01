#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "meta/state/ShelterTabId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace core {
class IEventPublisher;
}

namespace ui {

class ButtonController;
class CountdownWithProgressController;

// The player has pressed the upgrade button of the module in use.
class UpgradeButtonClickedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(UpgradeButtonClickedEventArgs)
  UpgradeButtonClickedEventArgs(meta::ShelterTabId calledFromTab, const core::UniqueId& moduleFoundationId)
      : CalledFromTab(calledFromTab), ModuleFoundationId(moduleFoundationId) {}
  meta::ShelterTabId CalledFromTab;
  core::UniqueId ModuleFoundationId;
};

// The button that leads from a module to its next level, and shows the time that is left while the level is being
// built. A press calls the button's callback or, without one, tells the shelter's screens.
class UpgradeButtonWidgetController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(UpgradeButtonWidgetController)

  enum class State { Default = 0, CanBeUpgraded = 1, Building = 2 };

  void InjectFrom(engine::Scope& scope) override;

  void SetupModuleLevel(int32_t moduleNewLevel) { _moduleUpgradeToVariable->Set(moduleNewLevel); }
  // Whether the player could start the upgrade now.
  void SetModuleCanBeUpgraded(bool value);
  // The end of the running build; nothing if there is none.
  void SetWillBeReadyAtUtc(std::optional<engine::UtcTime> dateTime);
  void SetCurrentTab(meta::ShelterTabId tabName) { _currentTabName = tabName; }
  void SetModuleFoundationId(const core::UniqueId& moduleFoundationId) {
    _currentModuleFoundationId = moduleFoundationId;
  }
  void SetOnClickCallback(std::function<void()> callback) { _clickedCallback = std::move(callback); }
  // Replaces the button's usual name.
  void SetName(const engine::LocalizedString& buttonsName) const;
  // Both times are in seconds.
  void SetTime(float duration, float timeLeft) const;

  // Acts like a press of the button; for screens that have their own button.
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
