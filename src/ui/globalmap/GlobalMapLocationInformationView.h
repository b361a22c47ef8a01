#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "engine/locale/LocalizedString.h"
#include "meta/maps/GlobalMapLocation.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class LocalizedText;
}  // namespace engine

namespace ui {

class AssetImageController;
class ButtonController;
class CountdownTimerController;

// The panel of a location on the global map: its name, whether it is open, and the button that leads there.
class GlobalMapLocationInformationView final : public BaseView {
 public:
  ENGINE_TYPE(GlobalMapLocationInformationView)
  using DeployCallback = std::function<void()>;

  struct LocationInformation {
    engine::LocalizedString Name;
    meta::GlobalMapLocation::Status State = meta::GlobalMapLocation::Status::Unknown;
    std::string AtlasName;
    std::string SpriteName;                       // empty without an icon
    std::optional<engine::LocalizedString> Text;  // nothing: the view shows its own text
    std::optional<engine::UtcTime> UnlockTime;
  };

  void InitializeFrom(const LocationInformation& information, DeployCallback deployCallback);
  void SetDeployOperationInProgress(bool value) const;
  void SetDeployGuidelineVisible(bool visible) const;

  void OnCreate() override;

 private:
  engine::Ref<engine::LocalizedText> _nameLocalizeStringEvent;
  engine::Ref<engine::LocalizedText> _descriptionLocalizeStringEvent;
  engine::Ref<AssetImageController> _icon;
  engine::Ref<ButtonController> _deployButton;
  engine::Ref<CountdownTimerController> _timerController;
  engine::LocalizedString _lockDescription;
  engine::LocalizedString _unlockDescription;
  engine::LocalizedString _lockDeployText;  // for a locked location; a click then tells the reason
  engine::LocalizedString _unlockDeployText;
  UiStyleGroupConfig<meta::GlobalMapLocation::Status> _uiStyleGroupConfig;

  DeployCallback _deployCallback;
};

}  // namespace ui
