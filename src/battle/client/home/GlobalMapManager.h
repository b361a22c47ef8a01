#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/operations/processing/ErrorCodes.h"
#include "meta/maps/GlobalMapLocation.h"
#include "meta/missions/MissionDto.h"
#include "meta/missions/MissionTemplateData.h"

namespace core {
class EventManager;
}
namespace items {
class IEquipmentSettingsRepository;
class IItemsManager;
}  // namespace items
namespace meta {
class AccountContext;
class IAlertNotificationManager;
class IMetaServiceSender;
class IPaymentService;
namespace GlobalMapMissionManagerUtils {
struct MissionPrice;
}
}  // namespace meta
namespace net {
class AccountManager;
}

namespace battle {

class ClientMetaQuestManager;
class IUiManager;

// The global map on the client: the player's missions, and the maps that the player can go to. Loads the missions every
// minute, when one has ended, and on request. Draws nothing: the map's scene and screen do.
class GlobalMapManager final : public engine::TaskOwner, public engine::ITickable {
 public:
  // All services have to outlive the manager.
  struct Services {
    core::EventManager& EventManager;
    const items::IGameplayConstantsDataRepository& GameplayConstants;
    const items::IEquipmentSettingsRepository& EquipmentSettings;
    const meta::IMapSettingsDataRepository& MapSettings;
    items::IItemsManager& ItemsManager;
    net::AccountManager& AccountManager;
    IUiManager& UiManager;
    meta::IAlertNotificationManager& AlertNotificationManager;
    meta::IMetaServiceSender& MetaServiceSender;
    const ClientMetaQuestManager& QuestManager;
    meta::IPaymentService& PaymentService;
  };
  // Functions by which the map's screen reacts to changes.
  struct Callbacks {
    std::function<void()> ShowNotEnoughUnitsMessage;
    std::function<void()> UpdateUnitsCount;
    std::function<void()> UpdateAllLocationInformation;
  };

  explicit GlobalMapManager(const Services& services);
  ~GlobalMapManager() override;

  void InitializeFrom(Callbacks callbacks);
  // Loads data that never changes: templates, locations, and the equipment of the figures on the map. When the services
  // refuse it, there are no missions.
  engine::Task<> InitializeData();
  // Loads the missions, unless a request is under way.
  engine::Task<> InitializeMissions();
  void SetAccountContext(std::shared_ptr<meta::AccountContext> accountContext);
  // Ends the use of the callbacks that InitializeFrom got.
  void Shutdown();

  // --- Missions

  const std::vector<meta::MissionDto>& GetMissions() const { return _missions; }
  const meta::MissionTemplateData* GetMissionTemplate(const core::UniqueId& templateId) const;  // null is logged
  // Leaves out an alternative price that the player can't pay now.
  meta::GlobalMapMissionManagerUtils::MissionPrice GetPrice(const meta::MissionDto& mission) const;
  // False without an error when the mission has no such price.
  bool CanStartMission(const meta::MissionDto& mission, bool useAlternativePrice, items::ErrorCodes& error) const;
  // Takes the price from the player. Returns the started mission, or nothing.
  engine::Task<std::optional<meta::MissionDto>> StartMission(core::UniqueId missionId, bool useAlternativePrice);
  // False for a mission that was started, and when the meta services refuse.
  engine::Task<bool> DeleteMission(core::UniqueId missionId);

  int32_t CurrentUnitsCount() const { return _currentUnitsCount; }
  int32_t MaxUnitsCount() const { return _maxUnitsCount; }

  // --- Locations

  const std::vector<meta::GlobalMapLocation>& GetLocations() const { return _locations; }
  // Checks again which locations are open. Passes `forceRefresh` on to the screen.
  void UpdateLocationsStatus(bool forceRefresh);

  // --- The equipment of figures on the map

  std::unique_ptr<items::Equipment> GetRandomBotEquipment() const;  // null when there is no equipment
  std::unique_ptr<items::Equipment> GetDefaultBotEquipment() const;

  void Tick() override;

 private:
  engine::Task<> UpdateMissions();
  void TakeMissions(meta::GetMissionsResultDto result);
  meta::MissionDto* FindMission(const core::UniqueId& missionId);  // null when the mission is gone
  void CreateLocations();

  const Services _services;
  Callbacks _callbacks;
  std::shared_ptr<meta::AccountContext> _accountContext;
  engine::OrderedMap<core::UniqueId, meta::MissionTemplateData> _missionTemplates;
  std::vector<items::EquipmentDto> _botEquipments;
  std::vector<meta::GlobalMapLocation> _locations;
  bool _initialized = false;

  std::vector<meta::MissionDto> _missions;  // in the order of the meta services
  int32_t _currentUnitsCount = 0;
  int32_t _maxUnitsCount = 0;
  engine::UtcTime _nextNearestUpdate = engine::UtcTime::Max();
  engine::Task<> _updateMissionsTask;  // empty while no request is under way
};

}  // namespace battle
