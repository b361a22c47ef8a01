/*
 * Registers the ranking type and row with the type system, and supplies a manager that keeps no
 * data. Its coroutines finish with empty results, so callers can await it like a real one and need
 * no null check.
 */
#include "items/account/ILeaderboardManager.h"

#include "engine/types/TypeBuilder.h"

namespace items {

namespace {

class NullLeaderboardManager final : public ILeaderboardManager {
 public:
  engine::Task<std::vector<LeaderboardTopProjection>> GetTop(LeaderboardType) override { co_return {}; }
  engine::Task<std::optional<LeaderboardRating>> GetRating(LeaderboardType, core::UniqueId) override {
    co_return std::nullopt;
  }
  // The value is dropped, so a later GetRating for the same account still returns nothing.
  engine::Task<> SetValue(LeaderboardType, core::UniqueId, int64_t) override { co_return; }
};

}  // namespace

void Describe(engine::TypeBuilder<LeaderboardType>& t) {
  t.Value("KilledEntities", LeaderboardType::KilledEntities);
  t.Value("DistancePassed", LeaderboardType::DistancePassed);
  t.Value("LootPriceCollected", LeaderboardType::LootPriceCollected);
  t.Value("LootWeightCollected", LeaderboardType::LootWeightCollected);
}

void LeaderboardTopProjection::Describe(engine::TypeBuilder<LeaderboardTopProjection>& t) {
  t.Field("AccountId", &LeaderboardTopProjection::AccountId);
  t.Field("Value", &LeaderboardTopProjection::Value);
  t.Field("Nickname", &LeaderboardTopProjection::Nickname);
  t.Field("RatingNumber", &LeaderboardTopProjection::RatingNumber);
  t.Field("Type", &LeaderboardTopProjection::Type);
}

// The local static is built once, on the first call, and is shared by all callers, who get a
// reference and must not delete it.
ILeaderboardManager& ILeaderboardManager::Null() {
  static NullLeaderboardManager manager;
  return manager;
}

}  // namespace items
