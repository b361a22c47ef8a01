#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeInfo.h"

// Rankings of all accounts by their achievements in raids since Monday.
namespace items {

enum class LeaderboardType : int32_t {
  KilledEntities = 0,
  DistancePassed = 1,
  LootPriceCollected = 2,
  LootWeightCollected = 3
};
void Describe(engine::TypeBuilder<LeaderboardType>& t);

struct LeaderboardRating {
  int32_t RatingNumber = 0;  // the account's place, from 1
  int64_t RatingValue = 0;
};

// One row of a ranking, as clients receive it.
struct LeaderboardTopProjection {
  ENGINE_RECORD(LeaderboardTopProjection)
  core::UniqueId AccountId;
  int64_t Value = 0;
  std::optional<std::string> Nickname;
  std::optional<int32_t> RatingNumber;  // the place, from 1; absent for accounts without one
  LeaderboardType Type = LeaderboardType::KilledEntities;

  friend bool operator==(const LeaderboardTopProjection&, const LeaderboardTopProjection&) = default;
};

// Stores the rankings.
class ILeaderboardManager {
 public:
  virtual ~ILeaderboardManager() = default;

  // The best accounts, in descending order.
  virtual engine::Task<std::vector<LeaderboardTopProjection>> GetTop(LeaderboardType type) = 0;
  // Nothing for an account that has no value in that ranking.
  virtual engine::Task<std::optional<LeaderboardRating>> GetRating(LeaderboardType type, core::UniqueId accountId) = 0;
  // Sets the account's value for this week.
  virtual engine::Task<> SetValue(LeaderboardType type, core::UniqueId accountId, int64_t value) = 0;

  // For services without rankings: all rankings are empty.
  static ILeaderboardManager& Null();
};

}  // namespace items
