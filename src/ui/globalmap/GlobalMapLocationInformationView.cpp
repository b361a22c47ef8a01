#include "ui/globalmap/GlobalMapLocationInformationView.h"

#include "battle/stage/scene/AssetLoadUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/CountdownTimerController.h"
#include "ui/framework/UiStyleConfigType.h"

namespace ui {

void GlobalMapLocationInformationView::Describe(engine::TypeBuilder<GlobalMapLocationInformationView>& t) {
  t.Base<BaseView>();
  t.Field("_nameLocalizeStringEvent", &GlobalMapLocationInformationView::_nameLocalizeStringEvent);
  t.Field("_descriptionLocalizeStringEvent", &GlobalMapLocationInformationView::_descriptionLocalizeStringEvent);
  t.Field("_icon", &GlobalMapLocationInformationView::_icon);
  t.Field("_deployButton", &GlobalMapLocationInformationView::_deployButton);
  t.Field("_timerController", &GlobalMapLocationInformationView::_timerController);
  t.Field("_lockDescription", &GlobalMapLocationInformationView::_lockDescription);
  t.Field("_unlockDescription", &GlobalMapLocationInformationView::_unlockDescription);
  t.Field("_uiStyleGroupConfig", &GlobalMapLocationInformationView::_uiStyleGroupConfig);
}

void GlobalMapLocationInformationView::InitializeFrom(const LocationInformation& information,
                                                      DeployCallback deployCallback) {
  _deployCallback = std::move(deployCallback);
  _nameLocalizeStringEvent.Get()->SetString(information.Name);
  const bool isOpen = information.State == meta::GlobalMapLocation::Status::Available;
  _descriptionLocalizeStringEvent.Get()->SetString(
      information.Text.value_or(isOpen ? _unlockDescription : _lockDescription));
  _uiStyleGroupConfig.SetValue(information.State);
  SetIcon(information.AtlasName, information.SpriteName);
  CountdownTimerController& timer = *_timerController.Get();
  timer.SetVisible(information.UnlockTime.has_value());
  if (information.UnlockTime) timer.StartCountdown((*information.UnlockTime - core::DateTimeUtils::UtcNow()).Seconds());
}

void GlobalMapLocationInformationView::SetIcon(const std::string& atlasName, const std::string& spriteName) {
  std::string address = spriteName.empty() ? std::string() : atlasName + "[" + spriteName + "]";
  if (address == _iconAddress) return;  // lists are filled anew every minute, with the same locations
  _iconAddress = std::move(address);
  _icon.Get()->Object().SetActive(false);
  _iconLoading.Stop();
  if (_iconAddress.empty()) return;
  _iconLoading = battle::AssetLoadUtils::LoadAssetWithCallback<engine::Sprite>(
      *this, _iconAddress, [this](engine::AssetRef<engine::Sprite> sprite) {
        _icon.Get()->SetSprite(std::move(sprite));
        _icon.Get()->Object().SetActive(true);
      });
}

void GlobalMapLocationInformationView::SetDeployOperationInProgress(bool value) const {
  _deployButton.Get()->SetOperationInProgress(value);
}

void GlobalMapLocationInformationView::SetDeployGuidelineVisible(bool visible) const {
  _deployButton.Get()->SetGuidelineVisible(visible, nullptr);
}

void GlobalMapLocationInformationView::OnCreate() {
  _deployButton.Get()->OnClick().Add(this, [this] {
    if (_deployCallback) _deployCallback();
  });
}

}  // namespace ui
