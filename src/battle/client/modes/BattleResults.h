#pragma once

#include <optional>

#include "meta/experience/IExperienceCalculator.h"
#include "meta/experience/PlayerExperienceEarned.h"
#include "meta/session/BattlePlayerStatistics.h"

namespace battle {

// The result of a raid for this client's player, for screens.
struct BattleResults {
  meta::FinishedBattleResult Result = meta::FinishedBattleResult::Escaped;
  std::optional<meta::BattlePlayerStatistics> Statistics;  // this and the next two need ResultDataExists
  meta::PlayerExperienceEarned EarnedExperience;
  std::optional<meta::UpdateExperienceResult> UpdateExperienceResult;
  bool ResultDataExists = false;  // false in the first message about the end
  std::optional<meta::BattleKillerInfo> KillerInfo;
  int32_t MoneyBroughtHome = 0;  // more than the player went with; the statistics count only what can be sold
  bool IsKept = true;            // false when the player's account stays as it was before the raid
};

}  // namespace battle
