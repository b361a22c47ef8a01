#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/values/LocalizedReference.h"
#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class LocalizedText;
}

namespace ui {

class AssetImageController;
class UpgradeButtonWidgetController;

// The head of a page about one level of a module: its name, its picture and its description.
class ShelterModuleView final : public BaseView {
 public:
  ENGINE_TYPE(ShelterModuleView)

  struct Data {
    core::LocalizedReference ModuleNameTemplate;  // with {module-name} and {module-level}; empty for the usual title
    core::LocalizedReference ModuleName;
    core::LocalizedReference ModuleDescription;
    int32_t CurrentLevel = 0;
    bool CanBeUpgraded = false;
    bool UpgradeButtonVisible = false;
    std::optional<engine::UtcTime> WillBeReadyAtUtc;
    std::string IconAtlasName;
    std::string IconSpriteName;
  };
  void InitializeFrom(const Data& data);

  void SetNameTemplate(const core::LocalizedReference& moduleName);
  void SetName(const core::LocalizedReference& moduleName) const;
  void SetLevel(int32_t level) const { _moduleLevelVariable->Set(level); }
  void SetCanBeUpgraded(bool canBeUpgraded) const { _upgradeViewStyleConfig.SetValue(canBeUpgraded); }
  void SetUpgradeButtonVisible(bool visible) const;
  void SetDescription(const core::LocalizedReference& moduleDescription) const;
  void SetIcon(const std::string& atlasName, const std::string& spriteName) const;
  // The upgrade button calls this instead of its own action.
  void SetUpgradeCallback(std::function<void()> upgradeCallback);

  void OnCreate() override;
  void OnEnable() override { ConnectUpgradeButton(true); }
  void OnDisable() override { ConnectUpgradeButton(false); }

 private:
  void ConnectUpgradeButton(bool connected) const;

  engine::Ref<AssetImageController> _icon;
  engine::Ref<engine::LocalizedText> _moduleName;
  engine::Ref<engine::LocalizedText> _moduleDescription;
  engine::Ref<UpgradeButtonWidgetController> _upgradeButton;
  engine::Ref<BaseView> _upgradeButtonRect;
  UiStyleGroupConfig<bool> _upgradeViewStyleConfig;

  const std::shared_ptr<engine::IntVariable> _moduleLevelVariable = std::make_shared<engine::IntVariable>();
  const std::shared_ptr<engine::LocalizedString> _moduleNameVariable = std::make_shared<engine::LocalizedString>();
  std::optional<engine::LocalizedString> _defaultNameTemplate;  // the template's own text, while another one is shown
  std::function<void()> _upgradeCallback;
};

}  // namespace ui
