#include "net/offline/OfflineLeaderboardManager.h"

#include <algorithm>
#include <tuple>

#include "core/random/RandomUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/base/TextFormat.h"

namespace net {

using core::UniqueId;
using items::LeaderboardType;

void OfflineLeaderboardManager::GenerateTop(int32_t size) {
  constexpr std::pair<LeaderboardType, int32_t> kLeastValues[] = {{LeaderboardType::DistancePassed, 1000},
                                                                  {LeaderboardType::KilledEntities, 10},
                                                                  {LeaderboardType::LootPriceCollected, 10000},
                                                                  {LeaderboardType::LootWeightCollected, 100}};
  for (int32_t i = 0; i < size; ++i) {
    const UniqueId id = UniqueId::New();
    UpdateNickname(id, engine::Format("Talven_{0:X}", core::RandomUtils::Next()));
    for (const auto& [type, least] : kLeastValues) {
      SetValue(type, id, core::RandomUtils::Next(least, 2 * least));
      _tables.at(static_cast<size_t>(type)).back().SetAtUtc = engine::UtcTime::Max();  // stays in the table every week
    }
  }
}

static engine::UtcTime GetLastMonday() {
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  const int daysSinceMonday = (engine::CalendarTime::From(now.Ticks()).dayOfWeek + 6) % 7;
  return now.Date() - engine::Duration::FromDays(daysSinceMonday);
}

std::vector<OfflineLeaderboardManager::Row> OfflineLeaderboardManager::GetRanking(LeaderboardType type) const {
  std::vector<Row> ranking = _tables.at(static_cast<size_t>(type));
  std::erase_if(ranking, [monday = GetLastMonday()](const Row& row) { return row.SetAtUtc < monday; });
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
