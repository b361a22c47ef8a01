#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "items/account/ILeaderboardManager.h"

namespace net {

// The rankings of offline play: the player's accounts and invented opponents. They last until the process ends. The
// accounts leave them each Monday, 0:00 UTC.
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

  std::array<std::vector<Row>, 4> _tables;  // by LeaderboardType
  engine::OrderedMap<core::UniqueId, std::string> _nicknames;
};

}  // namespace net
