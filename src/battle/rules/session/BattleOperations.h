#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/client/modes/GameMode.h"
#include "core/wire/AbstractOperation.h"
#include "engine/base/OrderedMap.h"
#include "items/dto/ItemDto.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/session/BattlePlayerStatistics.h"
#include "meta/shops/SessionPricelistDto.h"
#include "meta/state/AccountNotifications.h"
#include "meta/state/AccountQuests.h"

// The operations with which a player enters a battle or the shelter, and leaves it.
namespace battle {

// From a client that is ready to enter the battle.
class GoInBattleRequest final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(GoInBattleRequest)
  core::UniqueId AccountId;
};

// Why a player can't be in the raid.
enum class RaidRefusal : int32_t {
  Unknown = 0,
  IsFinished = 1,   // the player has a result already, and the raid goes on
  IsTakenOver = 2,  // the same account has come in over another connection
  HostHasLeft = 3   // the battle server belongs to another player, who has gone home
};
void Describe(engine::TypeBuilder<RaidRefusal>& t);

// The session as the player may know it; also sent when the player comes back.
class GoInBattleResponse final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(GoInBattleResponse)
  static GoInBattleResponse Refuse(RaidRefusal reason, float timeLeft = 0);

  int32_t PlayerId = 0;  // -1: refused
  items::EquipmentDto EquipmentDto;
  GameMode GameModeType = GameMode::None;
  std::optional<std::vector<meta::QuestStateCompressed>> ActiveQuest;  // never sent: see AccountQuests
  std::optional<meta::AccountNotifications> Notifications;
  std::optional<meta::AccountQuests> AccountQuests = meta::AccountQuests();
  std::optional<std::vector<items::ItemDto>> SessionCurrencies;
  std::optional<meta::SessionPricelistDto> Pricelist;
  RaidRefusal Refusal = RaidRefusal::Unknown;
  float TimeLeft = 0;  // for players who have finished the raid: until it ends, in seconds
};

// The raid is over for this player. Sent at once, and again with the data when the meta services have sent them.
class BattleFinishedMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(BattleFinishedMessage)
  meta::FinishedBattleResult Result = meta::FinishedBattleResult::Escaped;
  meta::BattlePlayerStatistics::Data Statistics;
  bool ResultDataExists = false;
  meta::PlayerExperienceEarned EarnedExperience;
  std::optional<meta::BattleKillerInfo> KillerInfo;
  std::optional<meta::UpdateExperienceResult> UpdateExperienceResult;
};

// From the client: the player wants to leave the raid and gives the character up.
class ApplySelfKill final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(ApplySelfKill)
};

// From a client under development: the values of the client's config variables.
class UpdateConfigVarsMessage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(UpdateConfigVarsMessage)
  engine::OrderedMap<std::string, std::string> ConfigVars;
};

}  // namespace battle
