#pragma once

#include <span>
#include <vector>

#include "engine/tasks/Task.h"
#include "meta/shelter/ShelterModuleFoundationData.h"
#include "ui/missions/MissionController.h"
#include "ui/screens/ShelterScreen.h"

namespace battle {
class AnalyticManager;
class GlobalMapManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace meta {
class IAlertNotificationManager;
}  // namespace meta

namespace ui {

class ItemActionListController;
class ItemSelectionController;

// The list of missions that one module of the shelter offers.
class ShelterModuleMissionsView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(ShelterModuleMissionsView)

  void InjectFrom(engine::Scope& scope) override { _missionsList.SetContainer(scope); }

  // Adds an entry if there is none at that position.
  MissionController& GetMissionController(int32_t index) {
    return *_missionsList.GetOrAdd(index).Find<MissionController>();
  }
  int32_t GetMissionCount() const { return _missionsList.Count(); }
  // Removes the entries after this number.
  void SetMissionCount(int32_t count);

 private:
  GenericListController _missionsList;
  engine::Ref<BaseView> _noMissions;
};

// Missions that bring back items that the player has lost in raids, for a price. The screen shows the available and the
// running missions.
class ShelterModuleMissionsController final : public GenericController<ShelterModuleMissionsView>,
                                              public IShelterScreen,
                                              public MissionController::IEventsHandler {
 public:
  ENGINE_TYPE(ShelterModuleMissionsController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;
  // Shows the missions of the first module in the list.
  void UpdateWithDisplayList(std::span<const core::UniqueId> moduleIds) override;

  void DeleteMission(const core::UniqueId& missionId) override { Delete(missionId); }
  void StartMission(const core::UniqueId& missionId, bool useAlternativePrice) override {
    Start(missionId, useAlternativePrice);
  }
  meta::GlobalMapMissionManagerUtils::MissionPrice GetPrice(const meta::MissionDto& mission) const override;
  bool CanPayForStart(const meta::MissionDto& mission, bool useAlternativePrice) const override;

 protected:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

 private:
  void Refresh();
  engine::Task<> Start(core::UniqueId missionId, bool useAlternativePrice);
  engine::Task<> Delete(core::UniqueId missionId);

  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<engine::LocalizedText> _moduleDescription;

  battle::GlobalMapManager* _globalMapManager = nullptr;
  UiManager* _uiManager = nullptr;
  const meta::IShelterModuleFoundationDataRepository* _foundationsRepository = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  battle::AnalyticManager* _analyticManager = nullptr;

  core::UniqueId _foundationId;                 // empty until a module is shown
  std::vector<core::UniqueId> _busyMissionIds;  // missions with a running request
};

}  // namespace ui
