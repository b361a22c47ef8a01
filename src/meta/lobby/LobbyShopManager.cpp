/*
 * Mirrors the meta server's shops as items and fills them with commodities on demand. Tick starts
 * a reload when one was requested or a shop's status is due to change; RequestShops then passes
 * the answer to UpdateLocalShops, which keeps, creates or removes shop items. GetShopDetails loads
 * a missing pricelist, so other methods set Pricelist to null to have it loaded again. Reloads and
 * detail requests wait for each other through _reloading and _cachedRequests.
 * ShopsUpdatedEventArgs then makes LobbyPriceManager rebuild its sell prices from one shop's
 * pricelist.
 */
#include "meta/lobby/LobbyShopManager.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/account/AccountEvents.h"
#include "meta/api/ServiceSenders.h"
#include "meta/api/ShopApi.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/shops/Commodities.h"
#include "meta/shops/ShopEvents.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/state/ShopComponent.h"

namespace meta {

using core::UniqueId;
using engine::Task;
using engine::UtcTime;
using items::ItemPtr;

static const engine::Logger kLog = engine::Logger::Get("LobbyShopManager");
// Seconds.
static constexpr double kCheckShopsStateTimeout = 60;
static constexpr double kRetryTimeout = 60;

void ShopsUpdatedEventArgs::Describe(engine::TypeBuilder<ShopsUpdatedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

LobbyShopManager::LobbyShopManager(IMetaServiceSender& metaServiceSender,
                                   const INpcBioDataRepository& npcBioDataRepository,
                                   IAlertNotificationManager& alertNotificationManager,
                                   core::EventManager& eventManager)
    : _metaServiceSender(metaServiceSender),
      _npcBioDataRepository(npcBioDataRepository),
      _alertNotificationManager(alertNotificationManager),
      _eventManager(eventManager) {
  // Only sets a flag: several events before the next Tick cost one reload, and Tick can hold it
  // back until running requests have finished.
  const auto request = [this](const auto&) { _updateShopsRequested = true; };
  _eventManager.Subscribe<AccountExperienceChangedEventArgs>(request, this);
  _eventManager.Subscribe<RequestUpdateShopsEventArgs>(request, this);
  _alertNotificationManager.Subscribe([this] { DeactivateExpiredNotifications(); }, this, false);
}

LobbyShopManager::~LobbyShopManager() {
  EndTasks();
  _alertNotificationManager.UnsubscribeByKey(this);
  _eventManager.UnsubscribeByKey(this);
}

void LobbyShopManager::InitializeFrom(items::IItemsManager& itemsManager, std::vector<ShopDto> shops,
                                      items::NonAuthoritativeItemsOperationProcessor* operationProcessor) {
  _itemsManager = &itemsManager;
  _operationProcessor = operationProcessor;
  UpdateLocalShops(std::move(shops));
  ComputeNearestUpdate();
  DeactivateExpiredNotifications();
  _lastCheckShopsState = core::DateTimeUtils::UtcNow();
}

// Applies an answer of the meta server without losing the player's latest operations, which the answer doesn't know
// yet.
void LobbyShopManager::ApplyState(engine::FunctionRef<void()> change) const {
  // The changes capture their callers' locals by reference, so they have to run before this
  // returns. Without a processor there are no operations to preserve.
  _operationProcessor ? _operationProcessor->ApplyState(change) : change();
}

// --- The list of shops

void LobbyShopManager::Tick() {
  std::erase_if(_cachedRequests, [](const auto& request) { return request.second.IsFinished(); });
  // A reload waits for running detail requests, since it could remove the shop or reset the
  // pricelist that they are about to fill.
  if (!_itemsManager || !_reloading.IsFinished() || !_cachedRequests.empty()) return;
  const UtcTime now = core::DateTimeUtils::UtcNow();
  if (_updateShopsRequested) {
    _updateShopsRequested = false;
    // A timed reload keeps the pricelists of shops whose next status change is the same; a
    // requested one drops them all, so they are loaded anew on demand.
    for (const ItemPtr& shop : _shops) ComponentOf(*shop).Pricelist = nullptr;
    Reload();
  } else if (now > _nearestUpdate) {
    Reload();
  } else if (now > _lastCheckShopsState + kCheckShopsStateTimeout) {
    _lastCheckShopsState = now;
    CheckShopsState();
  }
}

Task<> LobbyShopManager::CheckShopsState() {
  const CheckShopsStateApi::Response response = co_await _metaServiceSender.Send(CheckShopsStateApi::Request());
  if (!response.ErrorInfo && response.ShopChanged) _updateShopsRequested = true;
}

void LobbyShopManager::Reload() {
  // Has to precede the request, which sets the real time at its end; the other way round, a
  // request that finished at once would lose it.
  _nearestUpdate = UtcTime::Max();
  _reloading = RequestShops();
}

Task<> LobbyShopManager::RequestShops() {
  const GetShopsResponse response = co_await _metaServiceSender.Send(GetShopsRequest());
  if (response.ErrorInfo) {  // keeps the shops that are known
    // Reload left the maximum here, which Tick doesn't reach. An error at 12:00:00 thus leads to
    // another request after 12:01:00.
    _nearestUpdate = core::DateTimeUtils::UtcNow() + kRetryTimeout;
  } else {
    ApplyState([&] { UpdateLocalShops(response.Shops); });
    ComputeNearestUpdate();
  }
  _eventManager.Publish(ShopsUpdatedEventArgs());
}

void LobbyShopManager::UpdateLocalShops(std::vector<ShopDto> shops) {
  // Every old shop counts as gone until the answer names it. With A and B known and an answer of C
  // (order 1) and A (order 2), C is created, A moves back, B is removed, and _shops becomes C, A.
  std::vector<ItemPtr> gone = std::exchange(_shops, {});
  std::ranges::stable_sort(shops, {}, &ShopDto::OrderNumber);
  for (const ShopDto& dto : shops) {
    const auto known = std::ranges::find(gone, dto.Id, [](const ItemPtr& shop) { return shop->Id(); });
    if (known == gone.end()) {
      if (const ItemPtr shop = CreateShop(dto)) _shops.push_back(shop);
      continue;
    }
    ShopComponent& component = ComponentOf(**known);
    // The time of the next status change serves as the mark of a changed shop. If it is the same,
    // the old data and the pricelist stay.
    if (component.Shop.NextStatusWillBeAtUtc != dto.NextStatusWillBeAtUtc) {
      component.Shop = dto;
      component.Pricelist = nullptr;
    }
    _shops.push_back(std::move(*known));
    gone.erase(known);
  }
  for (const ItemPtr& shop : gone) _itemsManager->Remove(shop->Id());
  if (!gone.empty()) DeactivateExpiredNotifications();
  // This makes LobbyNotificationManager request notifications at once, or as soon as it can if a
  // request is under way.
  _eventManager.Publish(core::ForceUpdateNotificationsEventArgs());
  _eventManager.Publish(ShopsUpdatedEventArgs());
}

// Null leaves the shop out of _shops, so the next answer that still has it tries again.
ItemPtr LobbyShopManager::CreateShop(const ShopDto& dto) {
  const ItemPtr shop = _itemsManager->Create(dto.Id, dto.TemplateId);
  if (!shop || !shop->IsContainer()) {
    kLog.Error("Can't find or create create shop as item (ShopId={ShopId};ShopTemplateId={ShopTemplateId})", dto.Id,
               dto.TemplateId);
    return nullptr;
  }
  const NpcBioData* npc = _npcBioDataRepository.TryGetData(dto.NpcBioId);
  if (!npc) {
    kLog.Error("Can't get npc bio data for shop (NpcBioId={NpcBioId})", dto.NpcBioId);
    // The item exists already at this point; left in the manager, it would have no ShopComponent
    // and no entry in _shops.
    _itemsManager->Erase(dto.Id);
    return nullptr;
  }
  shop->Container()->SetInspected(true);
  auto component = std::make_unique<ShopComponent>();
  component->Shop = dto;
  component->Npc = npc;
  shop->AddComponent(std::move(component));
  return shop;
}

void LobbyShopManager::ComputeNearestUpdate() {
  // Without shops this stays at the maximum, and no reload is due by time.
  _nearestUpdate = UtcTime::Max();
  for (const ItemPtr& shop : _shops)
    _nearestUpdate = std::min(_nearestUpdate, ComponentOf(*shop).Shop.NextStatusWillBeAtUtc);
}

// --- Details of one shop

Task<ItemPtr> LobbyShopManager::GetShopDetails(UniqueId shopId) {
  // Callers who ask for the same shop while its request runs share the one task. The entry also
  // keeps Tick from reloading.
  for (const auto& [id, request] : _cachedRequests)
    if (id == shopId && !request.IsFinished()) return request;
  const Task<ItemPtr> request = RequestDetails(shopId);
  if (!request.IsFinished()) _cachedRequests.emplace_back(shopId, request);
  return request;
}

Task<ItemPtr> LobbyShopManager::RequestDetails(UniqueId shopId) {
  const Task<> reloading = _reloading;
  // The reload may change or drop the shop, so the lookup and the current time come after it.
  if (!reloading.IsFinished()) co_await reloading;
  const UtcTime now = core::DateTimeUtils::UtcNow();
  items::Item* found = GetShop(shopId);
  if (!found) {
    kLog.Error("Can't find correct shop locally (shopId={shopId})", shopId);
    co_return nullptr;
  }
  // Keeps the item, and with it the component, alive across the request, even if it leaves _shops
  // meanwhile.
  const ItemPtr shop = found->shared_from_this();
  ShopComponent& component = ComponentOf(*shop);
  const bool isOutdated = component.Shop.NextStatusWillBeAtUtc < now;
  const ShopStatus status = component.Shop.Status;
  // A locked shop is asked for even past its time, an opened one only before it. For an opened
  // shop without a pricelist whose status changes at 12:00, 11:59 leads to a request and 12:01 to
  // null until a reload brings the new status.
  const bool isAsked =
      !component.Pricelist && (status == ShopStatus::Locked || (status == ShopStatus::Opened && !isOutdated));
  if (!isAsked) {
    if (isOutdated) co_return nullptr;
    if (status == ShopStatus::Closed) component.Pricelist = nullptr;
    co_return shop;
  }

  GetShopDetailsRequest request;
  request.ShopId = shopId;
  GetShopDetailsResponse response = co_await _metaServiceSender.Send(std::move(request));
  if (response.ErrorInfo) {
    kLog.Error("Can't get information for shop (ShopId={ShopId})", shopId);
    // Stored like an answer: the empty list isn't null, so the shop isn't asked for again until
    // something resets Pricelist.
    response.Pricelist = {};
  }
  ApplyState([&] { SetPricelist(*shop, std::move(response.Pricelist)); });
  co_return shop;
}

void LobbyShopManager::SetPricelist(items::Item& shop, PricelistDto pricelist) {
  // The ids are gathered while the container still has the articles, because they have to be
  // erased from the items manager as well.
  std::vector<UniqueId> old;
  for (const items::Item& article : shop.Container()->GetItems(false)) old.push_back(article.Id());
  shop.Container()->RemoveAllItems();
  for (const UniqueId& id : old) _itemsManager->Erase(id);

  std::ranges::stable_sort(pricelist.Commodities, {}, &CommodityDto::PositionViewPriority);
  kLog.Debug("Creating commodities for shop (shopId={shopId};npcId={npcId})", shop.Id(),
             ComponentOf(shop).Shop.NpcBioId);
  for (const CommodityDto& commodity : pricelist.Commodities)
    if (!ShoppingUtils::TryCreateCommodityItem(commodity, *_itemsManager))
      kLog.Error("Can't create item for commodity (CommodityDtoId={CommodityDtoId})", commodity.Id);
  ComponentOf(shop).Pricelist = std::make_shared<const PricelistDto>(std::move(pricelist));
}

// --- Queries

ShopComponent& LobbyShopManager::ComponentOf(items::Item& shop) {
  // Only for shops made by CreateShop, which adds the component; there is no check for other
  // items.
  return *shop.GetComponent<ShopComponent>();
}

ptrdiff_t LobbyShopManager::IndexOf(const UniqueId& shopId) const {
  const auto shop = std::ranges::find(_shops, shopId, [](const ItemPtr& item) { return item->Id(); });
  return shop == _shops.end() ? -1 : shop - _shops.begin();
}

items::Item* LobbyShopManager::GetShop(const UniqueId& shopId) const {
  const ptrdiff_t index = IndexOf(shopId);
  return index < 0 ? nullptr : _shops[static_cast<size_t>(index)].get();
}

const ShopComponent* LobbyShopManager::TryGetShopDetailsWithoutUpdate(const UniqueId& shopId) const {
  items::Item* shop = GetShop(shopId);
  return shop ? &ComponentOf(*shop) : nullptr;
}

std::vector<UniqueId> LobbyShopManager::GetShopIds() const {
  std::vector<UniqueId> ids;
  for (const ItemPtr& shop : _shops) ids.push_back(shop->Id());
  return ids;
}

UniqueId LobbyShopManager::GetFirstShopId() const {
  return _shops.empty() ? UniqueId::Empty : _shops.front()->Id();
}

UniqueId LobbyShopManager::GetNeighbour(const UniqueId& shopId, ptrdiff_t step) const {
  const ptrdiff_t index = IndexOf(shopId);
  if (index < 0) return UniqueId::Empty;
  // The ends are their own neighbours: of three shops, a step of 1 from index 2 gives 3, which is
  // clamped back to 2.
  return _shops[static_cast<size_t>(std::clamp<ptrdiff_t>(index + step, 0, std::ssize(_shops) - 1))]->Id();
}

UniqueId LobbyShopManager::FindShopIdByShopTemplateDataId(const UniqueId& shopTemplateDataId) const {
  for (const ItemPtr& shop : _shops)
    if (ComponentOf(*shop).Shop.ShopTemplateDataId == shopTemplateDataId) return shop->Id();
  return UniqueId::Empty;
}

UniqueId LobbyShopManager::GetShopIdWithActiveMerchant() const {
  // The merchant of the in-app shop comes first.
  const auto rankOf = [](const ShopDto& shop) { return std::pair(shop.InAppShop, shop.OrderNumber); };
  // An in-app shop with order 1 beats another with 5, and among the others 5 beats 3. A tie keeps
  // the earlier shop. A negative order rules out a shop that isn't in-app.
  const ShopDto* best = nullptr;
  for (const ItemPtr& item : _shops) {
    const ShopDto& shop = ComponentOf(*item).Shop;
    const bool isThere =
        shop.SpawnAsBotInShelter && (shop.Status == ShopStatus::Opened || !shop.HideBotInShelterWhenClosed);
    if (isThere && (shop.InAppShop || shop.OrderNumber >= 0) && (!best || rankOf(shop) > rankOf(*best))) best = &shop;
  }
  return best ? best->Id : UniqueId::Empty;
}

// --- Alerts

bool LobbyShopManager::HasShopNotification(const UniqueId& shopId) const {
  return !shopId.IsEmpty() && (_alertNotificationManager.HasAlert<UnlockShopNotification>(shopId) ||
                               _alertNotificationManager.HasAlert<UnlockItemsInShopNotification>(shopId));
}

bool LobbyShopManager::HasShopNotification(std::span<const ItemPtr> shops) const {
  return std::ranges::any_of(shops, [this](const ItemPtr& shop) { return HasShopNotification(shop->Id()); });
}

bool LobbyShopManager::HasAlertForPreviousShop(const UniqueId& shopId) const {
  const ptrdiff_t index = IndexOf(shopId);
  // Index 0 has no shop before it and -1 is unknown; both give false.
  return index > 0 && HasShopNotification(std::span(_shops).first(static_cast<size_t>(index)));
}

bool LobbyShopManager::HasAlertForNextShop(const UniqueId& shopId) const {
  const ptrdiff_t index = IndexOf(shopId);
  return index >= 0 && HasShopNotification(std::span(_shops).subspan(static_cast<size_t>(index) + 1));
}

UniqueId LobbyShopManager::TryGetFirstShopWithNotification() const {
  for (const ItemPtr& shop : _shops)
    if (HasShopNotification(shop->Id()) && !ComponentOf(*shop).Shop.DoNotOpenAutomatically) return shop->Id();
  return UniqueId::Empty;
}

void LobbyShopManager::DeactivateExpiredNotifications() {
  // The alert subscription exists before InitializeFrom, when every shop would look unknown and
  // its alerts expired.
  if (!_itemsManager) return;
  std::vector<std::shared_ptr<const core::INotificationData>> expired;
  for (const auto& alert : _alertNotificationManager.GetAllAlertsWithInterface<AbstractShopNotification>())
    if (!ContainsShop(alert->ShopId)) expired.push_back(alert);
  // The check also ends the recursion if DeactivateAlert notifies the subscription made in the
  // constructor.
  if (!expired.empty()) _alertNotificationManager.DeactivateAlert(expired);
}

// --- LobbyPriceManager

LobbyPriceManager::LobbyPriceManager(LobbyShopManager& lobbyShopManager, items::IItemsManager& itemsManager,
                                     core::EventManager& eventManager, const items::ShopSettingsData& shopSettings)
    : _lobbyShopManager(lobbyShopManager),
      _itemsManager(itemsManager),
      _eventManager(eventManager),
      _shopSettings(shopSettings) {
  _eventManager.Subscribe<ShopsUpdatedEventArgs>([this](const auto&) { ConfigurePriceManager(); }, this);
}

LobbyPriceManager::~LobbyPriceManager() {
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

Task<> LobbyPriceManager::ConfigurePriceManager() {
  UniqueId shopId = _lobbyShopManager.FindShopIdByShopTemplateDataId(_shopSettings.BasePriceShopTemplateId);
  if (shopId.IsEmpty()) shopId = _lobbyShopManager.GetFirstShopId();
  if (shopId.IsEmpty()) co_return;
  // When the event comes out of a reload, _reloading hasn't finished yet, and GetShopDetails waits
  // for it.
  const Task<ItemPtr> asked = _lobbyShopManager.GetShopDetails(shopId);
  const ItemPtr shop = co_await asked;
  const ShopComponent* component = shop ? shop->GetComponent<ShopComponent>() : nullptr;
  // The former prices stay if the shop is unavailable or has no pricelist, as a closed one.
  if (!component || !component->Pricelist) co_return;
  _priceManager.emplace(_itemsManager, _shopSettings, component->Pricelist->SellToShopDatas,
                        component->Pricelist->AuthenticatorChipLevelCoefficient);
}

}  // namespace meta
