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

// The global map on the client: the player's missions, and the maps to which they may go. Lists the missions every
// minute, when one is done, and when somebody asks for it. It draws nothing; the scene and the screen of the map do.
class GlobalMapManager final : public engine::TaskOwner, public engine::ITickable {
 public:
  // All of these have to outlive it.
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
  // What a screen does about changes.
  struct Callbacks {
    std::function<void()> ShowNotEnoughUnitsMessage;
    std::function<void()> UpdateUnitsCount;
    std::function<void()> UpdateAllLocationInformation;
  };

  explicit GlobalMapManager(const Services& services);
  ~GlobalMapManager() override;

  void InitializeFrom(Callbacks callbacks);
  // Loads what stays the same: templates, locations, what the figures on the map wear. Without it there are no
  // missions.
  engine::Task<> InitializeData();
  // Lists the missions, unless that is under way.
  engine::Task<> InitializeMissions();
  void SetAccountContext(std::shared_ptr<meta::AccountContext> accountContext);
  // Ends what InitializeFrom began.
  void Shutdown();

  // --- Missions

  const std::vector<meta::MissionDto>& GetMissions() const { return _missions; }
  const meta::MissionTemplateData* GetMissionTemplate(const core::UniqueId& templateId) const;  // null is logged
  // An alternative that can't be paid now is left out.
  meta::GlobalMapMissionManagerUtils::MissionPrice GetPrice(const meta::MissionDto& mission) const;
  // False without an error when there is no such price.
  bool CanStartMission(const meta::MissionDto& mission, bool useAlternativePrice, items::ErrorCodes& error) const;
  // Has the player pay. Gives the started mission, or nothing.
  engine::Task<std::optional<meta::MissionDto>> StartMission(core::UniqueId missionId, bool useAlternativePrice);
  // False for one that has been started, and when the meta side refuses.
  engine::Task<bool> DeleteMission(core::UniqueId missionId);

  int32_t CurrentUnitsCount() const { return _currentUnitsCount; }
  int32_t MaxUnitsCount() const { return _maxUnitsCount; }

  // --- Locations

  const std::vector<meta::GlobalMapLocation>& GetLocations() const { return _locations; }
  // Asks again which of them are open. The screen hears of it with `forceRefresh`.
  void UpdateLocationsStatus(bool forceRefresh);

  // --- What figures on the map wear

  std::unique_ptr<items::Equipment> GetRandomBotEquipment() const;  // null without any
  std::unique_ptr<items::Equipment> GetDefaultBotEquipment() const;

  void Tick() override;

 private:
  engine::Task<> UpdateMissions();
  void TakeMissions(meta::GetMissionsResultDto result);
  meta::MissionDto* FindMission(const core::UniqueId& missionId);  // null when it is gone
  void CreateLocations();

  const Services _services;
  Callbacks _callbacks;
  std::shared_ptr<meta::AccountContext> _accountContext;
  engine::OrderedMap<core::UniqueId, meta::MissionTemplateData> _missionTemplates;
  std::vector<items::EquipmentDto> _botEquipments;
  std::vector<meta::GlobalMapLocation> _locations;
  bool _initialized = false;

  std::vector<meta::MissionDto> _missions;  // in the order of the meta side
  int32_t _currentUnitsCount = 0;
  int32_t _maxUnitsCount = 0;
  engine::UtcTime _nextNearestUpdate = engine::UtcTime::Max();
  engine::Task<> _updateMissionsTask;  // empty while none is in flight
};

}  // namespace battle
