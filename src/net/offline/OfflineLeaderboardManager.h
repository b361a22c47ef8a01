#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "items/account/ILeaderboardManager.h"

namespace net {

// The rankings of offline play: the player's accounts, which last until the process ends, and invented opponents, whose
// values depend on the date alone and grow during the week. All begin anew each Monday, 0:00 UTC.
class OfflineLeaderboardManager final : public items::ILeaderboardManager {
 public:
  static constexpr size_t kTopSize = 100;

  // Adds `size` opponents.
  void GenerateTop(int32_t size);
  void UpdateNickname(const core::UniqueId& accountId, std::string nickname) {
    _nicknames.Set(accountId, std::move(nickname));
  }

  engine::Task<std::vector<items::LeaderboardTopProjection>> GetTop(items::LeaderboardType type) override;
  engine::Task<std::optional<items::LeaderboardRating>> GetRating(items::LeaderboardType type,
                                                                  core::UniqueId accountId) override;
  engine::Task<> SetValue(items::LeaderboardType type, core::UniqueId accountId, int64_t value) override;

 private:
  struct Row {
    core::UniqueId Id;
    engine::UtcTime CreatedAtUtc;
    engine::UtcTime SetAtUtc;
    int64_t Value = 0;
  };

  // The ranking of this week, the best first. Equal values stay in the order of their addition.
  std::vector<Row> GetRanking(items::LeaderboardType type) const;

  std::array<std::vector<Row>, 4> _tables;  // the accounts, by LeaderboardType
  std::vector<core::UniqueId> _opponents;
  engine::OrderedMap<core::UniqueId, std::string> _nicknames;
};

}  // namespace net
