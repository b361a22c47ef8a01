/*
 * Keeps the lots and traders of the loaded accounts in two tables in memory and answers market
 * requests from them. AddTrader copies an account's trader and lots in, StoreTrader copies them
 * back out, and in between the lot and trader classes change the stored records in place through
 * shared pointers. Tick first sends overdue lots back by letter and then refreshes the lot counts.
 * The count getters read that cache, so they can lag behind the table by ten seconds or so, while
 * pages and purchases read the table itself.
 */
#include "net/offline/OfflineMarket.h"

#include <algorithm>

#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "meta/account/OfflineAccountContextSource.h"
#include "meta/market/MarketDtos.h"

namespace net {

using core::UniqueId;
using meta::market::MarketLotPtr;
using meta::market::MarketLotState;
using meta::market::MarketLotTable;
using meta::market::MarketTraderPtr;
using meta::market::MarketTraderTable;

static const engine::Logger kLog = engine::Logger::Get("OfflineMarketService");

static constexpr double kTickTimeout = 10;  // seconds

// --- Lots

bool OfflineLots::CreateLot(MarketLotPtr lot) {
  // Read before the move: within a single call the pointer might already be empty when the id is
  // read.
  const UniqueId lotId = lot->Id;
  return _dbContext.LotTable.Add(lotId, std::move(lot));
}

bool OfflineLots::DeleteLot(const MarketLotTable& lot) {
  // The key is a copy, since lot may be the stored record itself and could die with its entry
  // while the erase still uses the id.
  return _dbContext.LotTable.Erase(UniqueId(lot.Id));
}

// Marks the lot but leaves it in the table. Cancelling needs the state ReadyToBuy, so a second
// cancel gets nullptr and the first time stays.
MarketLotPtr OfflineLots::CancelLot(const UniqueId& traderId, const UniqueId& lotId) {
  const MarketLotPtr* lot = _dbContext.LotTable.Find(lotId);
  if (!lot || (*lot)->TraderId != traderId || (*lot)->State != MarketLotState::ReadyToBuy) return nullptr;
  (*lot)->State = MarketLotState::CancelRequested;
  (*lot)->CanceledAtUtc = core::DateTimeUtils::UtcNow();
  return *lot;
}

bool OfflineLots::UpdateLot(const MarketLotTable& lot) {
  return _dbContext.LotTable.Has(lot.Id);  // the caller has changed the stored lot itself
}

int32_t OfflineLots::GetLotsCountForItemTemplate(const UniqueId& itemTemplateId) const {
  return _marketLotsCountCache.GetLotsCountForItemTemplate(itemTemplateId);
}

int32_t OfflineLots::GetLotsCountForCategory(const UniqueId& categoryId) const {
  return _marketLotsCountCache.GetLotsCountForCategory(categoryId);
}

engine::OrderedMap<UniqueId, int32_t> OfflineLots::GetLotsCountInsideCategory(const UniqueId& categoryId) const {
  return _marketLotsCountCache.GetLotsCountInsideCategory(categoryId);
}

std::vector<UniqueId> OfflineLots::GetItemTemplatesForCategory(const UniqueId& categoryId) const {
  return _marketLotsCountCache.GetItemTemplatesForCategory(categoryId);
}

// Counts in the table, not in the cache, and counts lots rather than goods: two offered lots of
// one template with 5 and 3 items give 2. A template without an offered lot gets no entry instead
// of a zero.
std::vector<OfflineLots::IdAndCount> OfflineLots::GetLotsCountFromDatabase(
    std::span<const UniqueId> itemTemplateIds) const {
  engine::OrderedSet<UniqueId> wanted;
  for (const UniqueId& templateId : itemTemplateIds) wanted.Add(templateId);
  engine::OrderedMap<UniqueId, int32_t> counts;
  for (const auto& [lotId, lot] : _dbContext.LotTable)
    if (lot->IsOffered() && wanted.Has(lot->ItemTemplateId)) ++counts[lot->ItemTemplateId];
  std::vector<IdAndCount> result;
  for (const auto& [templateId, count] : counts) result.push_back({templateId, count});
  return result;
}

// Takes goods off a lot for a buyer, who can't be its own trader. Buying 5 of 5 leaves the lot
// stored with a count of 0, so that RevertDecreaseLotCount can still find it; TryDeleteEmptyLot
// removes it later. A count below 1 is refused, because a negative one would add goods.
MarketLotPtr OfflineLots::TryDecreaseLotCount(const UniqueId& lotId, int32_t count, const UniqueId& consumerId) {
  const MarketLotPtr* lot = _dbContext.LotTable.Find(lotId);
  if (!lot || count < 1 || (*lot)->TraderId == consumerId || (*lot)->Count < count || !(*lot)->IsOffered())
    return nullptr;
  (*lot)->Count -= count;
  return *lot;
}

// Undoes TryDecreaseLotCount, so it has to come before TryDeleteEmptyLot. The state isn't checked:
// a lot cancelled in the meantime gets its goods back too.
bool OfflineLots::RevertDecreaseLotCount(const UniqueId& lotId, int32_t count) {
  const MarketLotPtr* lot = _dbContext.LotTable.Find(lotId);
  if (!lot) return false;
  (*lot)->Count += count;
  return true;
}

void OfflineLots::TryDeleteEmptyLot(const UniqueId& lotId) {
  const MarketLotPtr* lot = _dbContext.LotTable.Find(lotId);
  if (lot && (*lot)->Count <= 0 && (*lot)->IsOffered()) _dbContext.LotTable.Erase(lotId);
}

// Page numbers start at 0. With 50 offers and a page size of 20, page 2 begins at 40 and ends at
// min(60, 50), so it has 10 rows; page 3 begins at 60 and is empty.
std::vector<meta::market::LotProjection> OfflineLots::GetLotsOnPage(std::span<const UniqueId> itemTemplateIds,
                                                                    int32_t pageNumber, int32_t pageSize) const {
  engine::OrderedSet<UniqueId> wanted;
  for (const UniqueId& templateId : itemTemplateIds) wanted.Add(templateId);
  std::vector<std::pair<uint64_t, size_t>> offers;  // price and index in the table, which orders equal prices
  const auto lots = _dbContext.LotTable.begin();
  for (size_t i = 0; i < _dbContext.LotTable.Count(); ++i) {
    const MarketLotTable& lot = *lots[static_cast<ptrdiff_t>(i)].second;
    if (lot.IsOffered() && wanted.Has(lot.ItemTemplateId)) offers.emplace_back(lot.NormalizedPrice, i);
  }
  const auto count = static_cast<int64_t>(offers.size());
  // Multiplied in 64 bits, so a large page number gives a start beyond the offers and not an
  // overflow.
  const int64_t begin = int64_t{pageNumber} * pageSize;
  if (begin < 0 || begin >= count) return {};
  const int64_t end = std::min(begin + pageSize, count);
  // Sorts only this page, so that it costs little among many lots.
  std::ranges::nth_element(offers, offers.begin() + begin);
  // After nth_element no offer from begin on is cheaper than those before it, so sorting the front
  // of the rest gives the same rows as a full sort.
  std::partial_sort(offers.begin() + begin, offers.begin() + end, offers.end());

  std::vector<meta::market::LotProjection> page;
  for (int64_t i = begin; i < end; ++i) {
    const MarketLotPtr& lot = lots[static_cast<ptrdiff_t>(offers[static_cast<size_t>(i)].second)].second;
    meta::market::LotProjection& row = page.emplace_back(lot);
    if (const MarketTraderPtr* trader = _dbContext.TraderTable.Find(lot->TraderId)) {
      row.TraderRating = (*trader)->Rating;
      row.TraderNickname = (*trader)->Nickname;
    }
  }
  return page;
}

// --- Traders

void OfflineTraders::UpdateRatingByDelta(const UniqueId& traderId, float ratingDelta) {
  if (const MarketTraderPtr* trader = _dbContext.TraderTable.Find(traderId)) (*trader)->Rating += ratingDelta;
}

void OfflineTraders::UpdateNickname(const UniqueId& traderId, std::string nickname) {
  if (const MarketTraderPtr* trader = _dbContext.TraderTable.Find(traderId)) (*trader)->Nickname = std::move(nickname);
}

// The copy shares its lots with the table: changes to a lot reach the market, while changes to the
// trader's own fields stay in the copy and need UpdateRatingByDelta or UpdateNickname.
MarketTraderPtr OfflineTraders::GetTraderWithLots(const UniqueId& traderId) {
  const MarketTraderPtr* stored = _dbContext.TraderTable.Find(traderId);
  if (!stored) return nullptr;
  const auto trader = std::make_shared<MarketTraderTable>(**stored);  // a copy: the table keeps no sold lots
  for (const auto& [lotId, lot] : _dbContext.LotTable)
    if (lot->TraderId == traderId) trader->Lots.push_back(lot);
  return trader;
}

MarketTraderPtr OfflineTraders::CreateOrGetWithLots(const UniqueId& traderId) {
  if (!_dbContext.TraderTable.Has(traderId)) {
    const auto trader = std::make_shared<MarketTraderTable>();
    trader->Id = traderId;
    trader->Rating = _marketConfiguration.GetData().DefaultRating;
    _dbContext.TraderTable.Add(traderId, trader);
  }
  return GetTraderWithLots(traderId);
}

// --- The service

OfflineMarketService::OfflineMarketService(
    const items::IItemTemplatesRepository& itemTemplates,
    const items::IUnclassifiedGameParametersDataRepository& unclassifiedGameParameters,
    const meta::market::IMarketConfigurationDataRepository& marketConfiguration, const core::TypeResolver& typeResolver)
    : _itemTemplates(itemTemplates),
      _marketConfiguration(marketConfiguration),
      _serializer(typeResolver),
      _mailboxManager(itemTemplates, marketConfiguration),
      _marketLotsCountCache({itemTemplates, unclassifiedGameParameters}),
      _lots(_context, _marketLotsCountCache),
      _traders(_context, marketConfiguration) {}

// The first call runs at once, because the stopwatch doesn't exist yet, and fills the cache; later
// calls within ten seconds return early. Lots go back before the count, so the counts leave them
// out.
void OfflineMarketService::Tick(SendLetter sendLetter) {
  if (_sinceLastUpdate && _sinceLastUpdate->Seconds() < kTickTimeout) return;
  ReturnLots(sendLetter);
  if (_sinceLastUpdate) {
    _marketLotsCountCache.UpdateLotsCountCache(_lots);
  } else {
    _marketLotsCountCache.Initialize(_lots);
  }
  // Starts the next ten seconds and marks the cache as filled. An exception above skips this, so
  // the next call tries again.
  _sinceLastUpdate.emplace();
}

void OfflineMarketService::ReturnLots(SendLetter sendLetter) {
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  // Collected first, because deleting inside the loop would change the table under it. These
  // pointers also keep a lot alive for its letter after its entry is gone.
  std::vector<MarketLotPtr> due;
  for (const auto& [lotId, lot] : _context.LotTable)
    if (meta::market::MarketDataExtensions::ComputeWillBeDeletedAtUtc(*lot, GetConfiguration()) <= now)
      due.push_back(lot);
  for (const MarketLotPtr& lot : due) {
    _lots.DeleteLot(*lot);
    std::optional<items::LetterToSendDescription> letter = CreateReturnLetter(*lot);
    if (letter) sendLetter(lot->TraderId, std::move(*letter));
  }
}

std::optional<items::ItemWithContainerDto> OfflineMarketService::TryReadGoods(const MarketLotTable& lot) const {
  try {
    return _serializer.DeserializeObject<items::ItemWithContainerDto>(lot.LotItemJson);
  } catch (const std::exception& exception) {
    kLog.Error(exception, "Can't read the goods of a lot (LotId={LotId};Count={Count})", lot.Id, lot.Count);
  }
  return std::nullopt;
}

std::optional<items::LetterToSendDescription> OfflineMarketService::CreateReturnLetter(
    const MarketLotTable& lot) const {
  const auto item = TryReadGoods(lot);
  if (!item) return std::nullopt;
  // The goods describe one unit and the count is what is left: of 10 units with 4 sold, 6 go back.
  return _mailboxManager.CreateLetter(
      *item, lot.Count, GetConfiguration().LetterWithLotItemForConsumer.value_or(items::LetterDescription()), lot.Id,
      lot.TraderId, items::ItemStatusId::None);
}

// --- Accounts

void OfflineMarketService::AddTrader(const meta::OfflineAccountContextSource& source) {
  const UniqueId& accountId = source.AccountDto.AccountId;
  // Otherwise lots from an earlier load would stay beside the new ones.
  RemoveTrader(accountId);
  if (source.MarketTrader)
    _context.TraderTable.Set(accountId, std::make_shared<MarketTraderTable>(*source.MarketTrader));
  for (const MarketLotTable& lot : source.MarketLots) {
    if (_itemTemplates.TryGetData(lot.ItemTemplateId)) {
      _lots.CreateLot(std::make_shared<MarketLotTable>(lot));
    } else {
      // StoreTrader rebuilds the list from the table, so a lot skipped here is no longer in the
      // source after that.
      kLog.Error("Nobody knows the goods of a lot any more (ItemTemplateId={ItemTemplateId};Count={Count})",
                 lot.ItemTemplateId, lot.Count);
    }
  }
}

// Replaces the source's trader and lots with copies from the tables. Call it before RemoveTrader:
// afterwards it would find nothing and empty them.
void OfflineMarketService::StoreTrader(meta::OfflineAccountContextSource& source) const {
  const UniqueId& accountId = source.AccountDto.AccountId;
  const MarketTraderPtr* trader = _context.TraderTable.Find(accountId);
  source.MarketTrader = trader ? std::optional(**trader) : std::nullopt;
  source.MarketLots.clear();
  for (const auto& [lotId, lot] : _context.LotTable)
    if (lot->TraderId == accountId) source.MarketLots.push_back(*lot);
}

// Reads the source and not the table, so StoreTrader has to run first if lots have changed. Lots
// that are not on offer give no goods.
std::vector<items::ItemPtr> OfflineMarketService::MakeGoods(const meta::OfflineAccountContextSource& source,
                                                            items::IItemsManager& itemsManager) const {
  std::vector<items::ItemPtr> goods;
  for (const MarketLotTable& lot : source.MarketLots) {
    const auto unit = lot.IsOffered() ? TryReadGoods(lot) : std::nullopt;
    if (!unit) continue;
    const auto made = items::ItemWithOptionalContainerUtils::CreateItems(*unit, lot.Count, itemsManager);
    if (made) goods.insert(goods.end(), made->begin(), made->end());
  }
  return goods;
}

void OfflineMarketService::RemoveTrader(const UniqueId& accountId) {
  _context.TraderTable.Erase(accountId);
  _context.LotTable.EraseIf([&](const auto& entry) { return entry.second->TraderId == accountId; });
}

}  // namespace net
