/*
 * Shows the data of one location in the widgets of its panel and reports clicks on the button.
 * InitializeFrom can run again with other data: it overwrites the texts, style, icon and callback
 * and shows or hides the timer. The click subscription is made once in OnCreate and reads the
 * callback that InitializeFrom stored last.
 */
#include "ui/globalmap/GlobalMapLocationInformationView.h"

#include "core/time/DateTimeUtils.h"
#include "engine/ui/Label.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/controllers/progress/CountdownTimerController.h"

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
  t.Field("_lockDeployText", &GlobalMapLocationInformationView::_lockDeployText);
  t.Field("_unlockDeployText", &GlobalMapLocationInformationView::_unlockDeployText);
  t.Field("_uiStyleGroupConfig", &GlobalMapLocationInformationView::_uiStyleGroupConfig);
}

void GlobalMapLocationInformationView::InitializeFrom(const LocationInformation& information,
                                                      DeployCallback deployCallback) {
  _deployCallback = std::move(deployCallback);
  _nameLocalizeStringEvent->SetString(information.Name);
  const bool isOpen = information.State == meta::GlobalMapLocation::Status::Available;
  // The location's own text wins. Without one, the view's text for open or locked places is used,
  // and every status other than Available, such as Unknown, counts as locked.
  _descriptionLocalizeStringEvent->SetString(information.Text.value_or(isOpen ? _unlockDescription : _lockDescription));
  _deployButton->SetName(isOpen ? _unlockDeployText : _lockDeployText);
  _uiStyleGroupConfig.SetValue(information.State);
  _icon->SetVisible(!information.SpriteName.empty());
  _icon->InitializeFrom(information.AtlasName, information.SpriteName);
  CountdownTimerController& timer = *_timerController;
  timer.SetVisible(information.UnlockTime.has_value());
  // The timer takes a remaining duration, not a point in time: an unlock time 90 seconds from now
  // starts it at 90. Without an unlock time it stays hidden and is not started.
  if (information.UnlockTime) timer.StartCountdown((*information.UnlockTime - core::DateTimeUtils::UtcNow()).Seconds());
}

void GlobalMapLocationInformationView::SetDeployOperationInProgress(bool value) const {
  _deployButton->SetOperationInProgress(value);
}

void GlobalMapLocationInformationView::SetDeployGuidelineVisible(bool visible) const {
  _deployButton->SetGuidelineVisible(visible, nullptr);
}

void GlobalMapLocationInformationView::OnCreate() {
  // The callback is looked up at the moment of the click, so InitializeFrom can replace it without
  // a new subscription. Before the first InitializeFrom a click does nothing.
  _deployButton->OnClick().Add(this, [this] {
    if (_deployCallback) _deployCallback();
  });
}

}  // namespace ui
