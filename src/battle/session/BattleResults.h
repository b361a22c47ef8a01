#pragma once

#include <optional>

#include "battle/session/BattleOperations.h"

namespace battle {

// How a raid has ended for the player of this client, as its screens show it.
struct BattleResults {
  BattleResults() = default;
  explicit BattleResults(const BattleFinishedMessage& message)
      : Result(message.Result),
        EarnedExperience(message.EarnedExperience),
        UpdateExperienceResult(message.UpdateExperienceResult),
        ResultDataExists(message.ResultDataExists),
        KillerInfo(message.KillerInfo) {
    if (ResultDataExists) Statistics.emplace().InitializeFrom(message.Statistics);
  }

  meta::FinishedBattleResult Result = meta::FinishedBattleResult::Escaped;
  std::optional<meta::BattlePlayerStatistics> Statistics;  // this and the next two are there when the data is
  meta::PlayerExperienceEarned EarnedExperience;
  std::optional<meta::UpdateExperienceResult> UpdateExperienceResult;
  bool ResultDataExists = false;  // it comes a little later than the news that it is over
  std::optional<meta::BattleKillerInfo> KillerInfo;
};

}  // namespace battle
