#include "net/offline/OfflineLeaderboardManager.h"

#include <algorithm>
#include <tuple>

#include "core/time/DateTimeUtils.h"
#include "engine/base/Random.h"
#include "engine/base/TextFormat.h"

namespace net {

using core::UniqueId;
using items::LeaderboardType;

// What the weakest opponent reaches in a week, by LeaderboardType. The best one reaches twice as much.
static constexpr std::array kLeastValues = {10, 1000, 10000, 100};

void OfflineLeaderboardManager::GenerateTop(int32_t size) {
  engine::Random random(0);  // the same names after each start of the program
  for (int32_t i = 0; i < size; ++i) {
    _opponents.push_back(UniqueId::New());
    UpdateNickname(_opponents.back(), engine::Format("Talven_{0:X}", random.Next()));
  }
}

static engine::UtcTime GetLastMonday(engine::UtcTime now) {
  const int daysSinceMonday = (engine::CalendarTime::From(now.Ticks()).dayOfWeek + 6) % 7;
  return now.Date() - engine::Duration::FromDays(daysSinceMonday);
}

std::vector<OfflineLeaderboardManager::Row> OfflineLeaderboardManager::GetRanking(LeaderboardType type) const {
  const auto table = static_cast<size_t>(type);
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  const engine::UtcTime monday = GetLastMonday(now);
  std::vector<Row> ranking = _tables.at(table);
  std::erase_if(ranking, [monday](const Row& row) { return row.SetAtUtc < monday; });
  engine::Random random(static_cast<uint64_t>(monday.Ticks()) + table);
  for (const UniqueId& id : _opponents) {
    const int32_t wholeWeek = random.Next(kLeastValues.at(table), 2 * kLeastValues.at(table));
    const auto value = static_cast<int64_t>(wholeWeek * (now - monday).Days() / 7);
    if (value > 0) ranking.push_back({.Id = id, .Value = value});
  }
  std::ranges::stable_sort(ranking, [](const Row& a, const Row& b) {
    return std::tie(b.Value, a.CreatedAtUtc) < std::tie(a.Value, b.CreatedAtUtc);
  });
  return ranking;
}

engine::Task<std::vector<items::LeaderboardTopProjection>> OfflineLeaderboardManager::GetTop(LeaderboardType type) {
  std::vector<items::LeaderboardTopProjection> top;
  for (const Row& row : GetRanking(type)) {
    if (top.size() == kTopSize) break;
    const std::string* nickname = _nicknames.Find(row.Id);
    top.push_back({.AccountId = row.Id,
                   .Value = row.Value,
                   .Nickname = nickname ? std::optional(*nickname) : std::nullopt,
                   .RatingNumber = static_cast<int32_t>(top.size() + 1),
                   .Type = type});
  }
  co_return top;
}

engine::Task<std::optional<items::LeaderboardRating>> OfflineLeaderboardManager::GetRating(LeaderboardType type,
                                                                                           UniqueId accountId) {
  const std::vector<Row> ranking = GetRanking(type);
  const auto row = std::ranges::find(ranking, accountId, &Row::Id);
  if (row == ranking.end()) co_return std::nullopt;
  co_return items::LeaderboardRating{static_cast<int32_t>(row - ranking.begin()) + 1, row->Value};
}

engine::Task<> OfflineLeaderboardManager::SetValue(LeaderboardType type, UniqueId accountId, int64_t value) {
  std::vector<Row>& table = _tables.at(static_cast<size_t>(type));
  const auto row = std::ranges::find(table, accountId, &Row::Id);
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  if (row == table.end()) {
    table.push_back({accountId, now, now, value});
  } else {
    row->Value = value;
    row->SetAtUtc = now;
  }
  co_return;
}

}  // namespace net
