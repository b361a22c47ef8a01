/*
 * Turns one map location into what its panel shows and routes the panel's click to one of two
 * handlers. InitializeFrom keeps a copy of the location, fills the view and hands it
 * DeployToMission as the click callback. A click then comes back through DeployToMission, which
 * chooses the handler by the status in that copy, so a changed status takes effect only after
 * another InitializeFrom.
 */
#include "ui/globalmap/GlobalMapLocationInformationController.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

using core::LocalizationUtils::CreateLocalizedString;
using core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty;

void GlobalMapLocationInformationController::Describe(engine::TypeBuilder<GlobalMapLocationInformationController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &GlobalMapLocationInformationController::_view);
}

void GlobalMapLocationInformationController::InitializeFrom(const meta::GlobalMapLocation& location) {
  _location = location;
  // The location must have settings here, while GetMapId returns -1 as long as there are none.
  const meta::MapSettingsData& map = *location.Settings;
  const bool isOpen = location.CurrentStatus == meta::GlobalMapLocation::Status::Available;
  View().InitializeFrom(
      {.Name = CreateLocalizedString(map.GlobalMapSettings.LocalizedName),
       .State = location.CurrentStatus,
       .AtlasName = map.IconAtlasName,
       .SpriteName = map.IconSpriteName,
       .Text = CreateLocalizedStringOrNullIfEmpty(isOpen ? map.UnlockedShortText : map.LockedShortText),
       .UnlockTime = location.UnlockTime},
      [this] { DeployToMission(); });
}

void GlobalMapLocationInformationController::SetOnInformationClicked(OnClicked onDeployClicked,
                                                                     OnClicked onUnknownClicked) {
  _onDeployClicked = std::move(onDeployClicked);
  _onUnknownClicked = std::move(onUnknownClicked);
}

void GlobalMapLocationInformationController::DeployToMission() {
  const bool isOpen = _location.CurrentStatus == meta::GlobalMapLocation::Status::Available;
  const OnClicked& onClicked = isOpen ? _onDeployClicked : _onUnknownClicked;
  // A handler that was not set is skipped. The panel passes itself along so that the handler can
  // show progress on it.
  if (onClicked) onClicked(_location, *this);
}

}  // namespace ui
