#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "meta/missions/MissionDto.h"
#include "meta/missions/MissionTemplateData.h"

namespace items {
class Equipment;
class IItemsManager;
}  // namespace items

namespace meta {

class AccountContext;
class IPaymentService;

// The meta server's rules for missions on the global map. An account gets a mission for items that it has lost in a
// raid, can pay for its start, and gets the reward by letter. Times are those of the system's clock.
namespace GlobalMapMissionManagerUtils {

// The mission templates for clients.
std::vector<MissionTemplateData> GetMissionTemplates(const AccountContext& accountContext);

// The equipments for the figures on the map: those that players have at the beginning and after a death.
std::vector<items::EquipmentDto> GetBotEquipments(const AccountContext& accountContext);

// All missions, the newest first. Before that, sends the rewards of finished missions, and removes those that have
// expired or are too many.
GetMissionsResultDto GetMissions(AccountContext& accountContext);
// Takes the payment and starts the mission. Calls back with nothing if it can't start.
void StartMission(const core::UniqueId& missionId, AccountContext& accountContext, IPaymentService& paymentService,
                  bool useAlternativePrice, std::function<void(std::optional<MissionDto>)> callback);
// Does nothing for a mission that was started.
void DeleteMission(const core::UniqueId& missionId, AccountContext& accountContext);

// --- Prices

struct MissionPrice {
  std::shared_ptr<const IPrice> Main;
  std::shared_ptr<const IPrice> Alternative;  // null: no alternative
  float DurationMultiplier = 1;
};
// Nothing, with an error in the log, when the template has no settings for the account's level.
std::optional<MissionPrice> TryGetPriceAndDurationMultiplier(AccountContext& accountContext,
                                                             const InsuranceMission& insurance,
                                                             const items::PriceDto& itemsPrice);

// --- Insurance

struct FinishedSession {
  std::string MapName;
  std::string SessionId;
  float Duration = 0;  // seconds
};
// Call it when the raid is over for the player: adds a mission for each unlocked template that insures lost items.
// `lastSeenItemsStates` has the brought items that still exist, as they are then; what it lacks was used up.
void AddInsuranceMissions(const FinishedSession& session, std::span<const items::ItemDto> lastSeenItemsStates,
                          const items::EquipmentDto& equipmentBefore, const items::Equipment& equipmentAfter,
                          AccountContext& accountContext);
// Call it when the raid is over for all players: `leftItems` can be returned. With `isIdReused`, earlier raids may have
// had the same id, and their missions stay as they are.
void UpdateInsuranceMissions(const std::string& sessionId, std::span<const items::ItemDto> leftItems,
                             AccountContext& accountContext, bool isIdReused = false);
// Call it when a raid has ended together with its server, so that nobody tells what was left: everything was.
void FinishAbandonedSession(const std::string& sessionId, AccountContext& accountContext);

}  // namespace GlobalMapMissionManagerUtils
}  // namespace meta
