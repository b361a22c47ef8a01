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

// The meta side's rules of missions on the global map. An account gets one for what it loses in a raid, may pay to have
// it started, and finds the reward in its mailbox when it is done. Times are those of the system's clock.
namespace GlobalMapMissionManagerUtils {

// What clients are told of the templates.
std::vector<MissionTemplateData> GetMissionTemplates(const AccountContext& accountContext);

// For the figures on the map: what players have at the beginning and after a death.
std::vector<items::EquipmentDto> GetBotEquipments(const AccountContext& accountContext);

// All missions, the newest first. Before, those that are done send their reward, and those that have expired or are too
// many are forgotten.
GetMissionsResultDto GetMissions(AccountContext& accountContext);
// Has it paid and begins it. Answers nothing when it can't begin.
void StartMission(const core::UniqueId& missionId, AccountContext& accountContext, IPaymentService& paymentService,
                  bool useAlternativePrice, std::function<void(std::optional<MissionDto>)> callback);
// Unless it has been started.
void DeleteMission(const core::UniqueId& missionId, AccountContext& accountContext);

// --- Prices

struct MissionPrice {
  std::shared_ptr<const IPrice> Main;
  std::shared_ptr<const IPrice> Alternative;  // null without one
  float DurationMultiplier = 1;
};
// Nothing, and an Error in the log, when the template has no settings for the account's level.
std::optional<MissionPrice> TryGetPriceAndDurationMultiplier(AccountContext& accountContext,
                                                             const InsuranceMission& insurance,
                                                             const items::PriceDto& itemsPrice);

// --- Insurance

struct FinishedSession {
  std::string MapName;
  std::string SessionId;
  float Duration = 0;  // seconds
};
// When the raid is over for a player: one mission for each unlocked template that insures something of what is lost.
void AddInsuranceMissions(const FinishedSession& session, std::span<const items::ItemDto> lastSeenItemsStates,
                          const items::EquipmentDto& equipmentBefore, const items::Equipment& equipmentAfter,
                          AccountContext& accountContext);
// When it is over for everybody: what is still there can come back.
void UpdateInsuranceMissions(const std::string& sessionId, std::span<const items::ItemDto> leftItems,
                             AccountContext& accountContext);

}  // namespace GlobalMapMissionManagerUtils
}  // namespace meta
