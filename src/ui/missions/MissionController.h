#pragma once

#include <optional>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "meta/missions/GlobalMapMissionManagerUtils.h"
#include "ui/controllers/AbstractController.h"
#include "ui/missions/MissionView.h"

namespace battle {
class PriceLocalizationService;
}
namespace meta {
class IMapSettingsDataRepository;
}

namespace ui {

class IUiItemsManager;
class UiManager;

// An entry in the list of missions. Asks the player to confirm actions, and leaves them to its owner.
class MissionController final : public GenericController<MissionView>, public MissionView::IEventsHandler {
 public:
  ENGINE_TYPE(MissionController)

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void DeleteMission(const core::UniqueId& missionId) = 0;
    virtual void StartMission(const core::UniqueId& missionId, bool useAlternativePrice) = 0;
    virtual meta::GlobalMapMissionManagerUtils::MissionPrice GetPrice(const meta::MissionDto& mission) const = 0;
    virtual bool CanPayForStart(const meta::MissionDto& mission, bool useAlternativePrice) const = 0;
  };

  void InjectFrom(engine::Scope& scope) override;
  // Both handlers have to outlive the controller.
  void InitializeFrom(IEventsHandler& eventsHandler, ItemView::IClickEventsHandler& itemViewClickEventsHandler);
  void SetMission(const meta::MissionDto& mission);
  void SetBusyIndicator(bool value) const { View().SetBusyIndicator(value); }

  void OnStartMission(bool useAlternativePrice) override;
  void OnDeleteMission() override;

 private:
  // Roughly how long the mission will take: players learn the exact time when it starts.
  int32_t EstimateMinutes(float durationMultiplier) const;

  battle::MessageBoxConfiguration _startConfirmation;
  battle::MessageBoxConfiguration _deleteConfirmation;

  IUiItemsManager* _uiItemsManager = nullptr;
  const meta::IMapSettingsDataRepository* _mapSettingsDataRepository = nullptr;
  const meta::IMissionTemplateDataRepository* _missionTemplates = nullptr;
  battle::PriceLocalizationService* _priceLocalization = nullptr;
  UiManager* _uiManager = nullptr;
  IEventsHandler* _eventsHandler = nullptr;
  meta::MissionDto _mission;  // the mission that is shown
};

}  // namespace ui
