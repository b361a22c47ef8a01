#pragma once

#include <functional>

#include "ui/controllers/AbstractController.h"
#include "ui/globalmap/GlobalMapLocationInformationView.h"

namespace ui {

// Fills the panel of a location. Its callbacks tell whether the player wants to go there, or to know why it is closed.
class GlobalMapLocationInformationController final : public GenericController<GlobalMapLocationInformationView> {
 public:
  ENGINE_TYPE(GlobalMapLocationInformationController)
  using OnClicked =
      std::function<void(const meta::GlobalMapLocation& location, GlobalMapLocationInformationController& panel)>;

  void InitializeFrom(const meta::GlobalMapLocation& location);
  void SetOnInformationClicked(OnClicked onDeployClicked, OnClicked onUnknownClicked);

  const std::string& GetMapName() const { return _location.Settings->MapName; }
  int32_t GetMapId() const { return _location.Settings ? _location.Settings->MapId : -1; }
  void SetDeployOperationInProgress(bool value) const { View().SetDeployOperationInProgress(value); }
  void SetDeployGuidelineVisible(bool visible) const { View().SetDeployGuidelineVisible(visible); }

 private:
  void DeployToMission();

  meta::GlobalMapLocation _location;
  OnClicked _onDeployClicked;
  OnClicked _onUnknownClicked;
};

}  // namespace ui
