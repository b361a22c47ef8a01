#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeInfo.h"

// Rankings of all accounts by what they have achieved in raids since Monday.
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

// One row, as clients get it.
struct LeaderboardTopProjection {
  ENGINE_RECORD(LeaderboardTopProjection)
  core::UniqueId AccountId;
  int64_t Value = 0;
  std::optional<std::string> Nickname;
  std::optional<int32_t> RatingNumber;  // the place, from 1; absent for who isn't ranked
  LeaderboardType Type = LeaderboardType::KilledEntities;

  friend bool operator==(const LeaderboardTopProjection&, const LeaderboardTopProjection&) = default;
};

// Keeps them.
class ILeaderboardManager {
 public:
  virtual ~ILeaderboardManager() = default;

  // The best first.
  virtual engine::Task<std::vector<LeaderboardTopProjection>> GetTop(LeaderboardType type) = 0;
  // Nothing for an account that has no value there.
  virtual engine::Task<std::optional<LeaderboardRating>> GetRating(LeaderboardType type, core::UniqueId accountId) = 0;
  // What the account has achieved this week.
  virtual engine::Task<> SetValue(LeaderboardType type, core::UniqueId accountId, int64_t value) = 0;

  // For services without rankings: nobody is in them.
  static ILeaderboardManager& Null();
};

}  // namespace items
