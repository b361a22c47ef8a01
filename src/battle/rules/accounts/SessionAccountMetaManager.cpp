/*
 * Lets accounts into a session by asking the auth service and polling for its answer. The first
 * call sends a request and stores its task; later calls find the task, and once it is finished
 * they pass the answer's equipment, quests and notifications to the repositories and keep the
 * account data and currencies here. The remaining methods read that stored data or add purchases
 * to it. A refused or failed answer is dropped so that it can be requested again, and forgetting
 * an account undoes what an accepted one had set up.
 */
#include "battle/rules/accounts/SessionAccountMetaManager.h"

#include "battle/rules/accounts/ISessionAccountEquipmentRepository.h"
#include "core/serial/JwtPayload.h"
#include "engine/log/Log.h"
#include "items/dto/ItemFactory.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/shops/Commodities.h"
#include "meta/shops/SellPriceManager.h"
#include "meta/shops/ShopTemplateData.h"

namespace battle {

using core::UniqueId;
using net::AccountConnectedStatus;

namespace {

const engine::Logger kLog = engine::Logger::Get("SessionAccountMetaManager");

// Stands in wherever no client version is known: for accounts without info, and for tokens that
// can't be parsed or don't carry one.
const std::string _unknownVersion = "0.0.0.0";

}  // namespace

SessionAccountMetaManager::SessionAccountMetaManager(
    meta::IAuthServiceSender& authServiceSender, SessionAccountQuestRepository& quests,
    SessionAccountNotificationRepository& notifications, ISessionAccountEquipmentRepository& equipments,
    items::IItemsManager& itemsManager, const items::ShopSettingsData& shopSettings,
    const meta::PricelistTemplateData& pricelist, const core::JsonAbstractionSerializer& serializer)
    : _authServiceSender(authServiceSender),
      _quests(quests),
      _notifications(notifications),
      _equipments(equipments),
      _itemsManager(itemsManager),
      _shopSettings(shopSettings),
      _pricelist(pricelist),
      _serializer(serializer) {}

std::string SessionAccountMetaManager::GetClientVersion(const UniqueId& accountId) const {
  const AccountInfo* info = _accountInfos.Find(accountId);
  return info ? info->ClientVersion : _unknownVersion;
}

// Meant to be called repeatedly. Without a stored task it sends the request, with a running one it
// just reports Processing, and with a finished one it evaluates the answer. It doesn't wait in any
// of these cases.
AccountConnectedStatus SessionAccountMetaManager::AccountStartedSession(
    const UniqueId& accountId, const std::string& accessToken, const net::ISessionServer::Configuration& configuration,
    float sessionDuration) {
  const auto* started = _startedSessions.Find(accountId);
  if (started && !started->IsFinished()) return AccountConnectedStatus::Processing;

  const std::optional<core::JwtPayload> payload = core::JwtPayloadUtils::ParseToken(accessToken, _serializer);
  const std::string clientVersion = payload && payload->ClientVersion ? *payload->ClientVersion : _unknownVersion;
  if (started) {
    // Denied is the starting value so that an exception, from the task or from handling its
    // answer, counts as a refusal and doesn't reach the caller.
    AccountConnectedStatus status = AccountConnectedStatus::Denied;
    try {
      // An allowed account keeps its finished task, so a further call comes through here again
      // with the same answer. HandleStartedSession therefore has to bear being repeated.
      status = HandleStartedSession(accountId, clientVersion, configuration, sessionDuration, started->Result());
    } catch (const std::exception& exception) {
      kLog.Error(exception, "Can't check and get data, task failed (accountId={accountId})", accountId);
    } catch (const engine::TaskCancelled&) {
      kLog.Error("Can't check and get data, task failed (accountId={accountId})", accountId);
    }
    if (status == AccountConnectedStatus::Denied) _startedSessions.Erase(accountId);  // the next try asks again
    return status;
  }

  kLog.Info("Getting account information for session (accountId={accountId})", accountId);
  meta::AccountStartedSessionApi::Request request;
  request.AccountId = accountId;
  request.ClientVersion = clientVersion;
  request.SessionInformation =
      meta::SessionInformation{.SessionServerInformation = configuration.SessionServerInformationDto,
                               .SessionDuration = sessionDuration,
                               .State = meta::SessionState::Started,
                               .MapName = configuration.SessionInfo.MapName,
                               .SessionId = configuration.SessionId,
                               .ServerPlatform = configuration.ServerPlatform,
                               .ServerPlatformSessionId = configuration.ServerPlatformSessionId,
                               .BuildId = configuration.BuildId};
  // From now on the stored task marks the account as asked, which keeps later calls from sending a
  // second request.
  _startedSessions.Set(accountId, _authServiceSender.Send(std::move(request)));
  return AccountConnectedStatus::Processing;
}

// Applies an answer. An error in it returns before anything is stored, so a denied account leaves
// nothing to clean up.
AccountConnectedStatus SessionAccountMetaManager::HandleStartedSession(
    const UniqueId& accountId, const std::string& clientVersion,
    const net::ISessionServer::Configuration& configuration, float sessionDuration,
    const meta::AccountStartedSessionApi::Response& response) {
  if (response.ErrorInfo) {
    kLog.Warn(
        "Can't send AccountStartedSession "
        "(AccountId={AccountId};SessionId={SessionId};SessionDuration={SessionDuration};ErrorInfo={ErrorInfo})",
        accountId, configuration.SessionId, sessionDuration, *response.ErrorInfo);
    return AccountConnectedStatus::Denied;
  }
  // The counter in the answer doesn't include this session yet: a value of 41 is logged as session
  // number 42.
  kLog.Info("Got account information for session (sessionNumber={sessionNumber};accountId={accountId})",
            response.AccountDto.Counters.GetValue(items::CounterType::SessionNumber) + 1, accountId);
  // The false means that the items lose their mint state on entering the session.
  _equipments.SetEquipmentFor(accountId, response.EquipmentDto, false);
  _quests.SetQuestsFor(accountId, response.AccountQuests);
  _notifications.SetNotificationsFor(accountId, response.AccountNotifications);
  // On a repeated answer the existing info has to stay. Replacing it would lose the list of bought
  // items and convert the currencies a second time.
  if (_accountInfos.Has(accountId)) {
    kLog.Info("Account info already set (accountId={accountId})", accountId);
  } else {
    const items::ItemPtr currencies =
        meta::ShoppingUtils::ConvertCurrencies(_itemsManager, response.EquipmentDto.Id, response.SessionCurrencies);
    // No list of bought items exists yet; HandleItemsBought creates it with the first purchase.
    _accountInfos.Set(response.AccountDto.AccountId, {response.AccountDto, currencies, std::nullopt, clientVersion});
  }
  return AccountConnectedStatus::Allowed;
}

// Undoes an accepted answer: the task, the currencies, the info, the equipment, the quests and the
// notifications. An account that was never asked about, or whose answer is still pending, is left
// as it is.
void SessionAccountMetaManager::ForgetAccount(const UniqueId& accountId) {
  const auto* started = _startedSessions.Find(accountId);
  // While the services are slow, a player who tries again needs the answer to the first question.
  if (!started || !started->IsFinished()) return;
  _startedSessions.Erase(accountId);
  // Has to run before the info is erased, since the currencies are found through it. The list is a
  // copy, because erasing items while walking the container's own sequence could disturb the
  // iteration.
  if (const items::ItemPtr currencies = GetAccountCurrencies(accountId))
    for (const items::Item* currency : currencies->Container()->GetItems(false).ToList())
      _itemsManager.Erase(currency->Id());
  _accountInfos.Erase(accountId);
  _equipments.TakeBackEquipmentOf(accountId);
  _quests.ForgetActiveQuestsFor(accountId);
  _notifications.ForgetNotificationsFor(accountId);
}

// Points into the stored info and isn't a copy, so it must not be used after ForgetAccount.
const meta::AccountDto* SessionAccountMetaManager::TryGetAccountInfo(const UniqueId& accountId) const {
  const AccountInfo* info = _accountInfos.Find(accountId);
  return info ? &info->AccountDto : nullptr;
}

items::ItemPtr SessionAccountMetaManager::GetAccountCurrencies(const UniqueId& accountId) const {
  const AccountInfo* info = _accountInfos.Find(accountId);
  return info ? info->SessionCurrencies : nullptr;
}

// Nothing means that the account is unknown or has no currency item; an empty list means that the
// item is there but holds no currencies.
std::optional<std::vector<items::ItemDto>> SessionAccountMetaManager::GetAccountCurrencyDtos(
    const UniqueId& accountId) const {
  const items::ItemPtr currencies = GetAccountCurrencies(accountId);
  if (!currencies) return std::nullopt;
  std::vector<items::ItemDto> dtos;
  for (const items::Item& item : currencies->Container()->GetItems(false))
    dtos.push_back(items::ItemFactory::CreateDtoFrom(item));
  return dtos;
}

// Appends to what was bought before, in order and without removing duplicates. For an unknown
// account the ids are logged as an error and dropped.
void SessionAccountMetaManager::HandleItemsBought(const UniqueId& accountId, const std::vector<UniqueId>& itemIds) {
  AccountInfo* info = _accountInfos.Find(accountId);
  if (!info) return kLog.Error("No account info, but items nought (AccountId={AccountId})", accountId);
  if (!info->BoughtItemIds) info->BoughtItemIds.emplace();
  info->BoughtItemIds->insert(info->BoughtItemIds->end(), itemIds.begin(), itemIds.end());
}

// Returns a copy. Nothing can mean either an unknown account or one that hasn't bought anything
// yet.
std::optional<std::vector<UniqueId>> SessionAccountMetaManager::GetBoughtItemIds(const UniqueId& accountId) const {
  const AccountInfo* info = _accountInfos.Find(accountId);
  return info ? info->BoughtItemIds : std::nullopt;
}

// The price manager is a temporary, built anew from the shop settings and the pricelist for each
// call, so no pricing state is kept between equipments.
void SessionAccountMetaManager::ConfigureInSessionPrices(const items::Equipment& equipment) const {
  meta::SellPriceManager(_itemsManager, _shopSettings, _pricelist.SellToShopDatas,
                         _pricelist.AuthenticatorChipLevelCoefficient)
      .ConfigurePrices(equipment);
}

// The shop data travels as serialized text inside the DTO, while the coefficient is a plain field.
// Both come from the same pricelist that ConfigureInSessionPrices uses, which keeps the two in
// agreement.
meta::SessionPricelistDto SessionAccountMetaManager::GetSessionPricelist() const {
  return {_pricelist.AuthenticatorChipLevelCoefficient, _serializer.SerializeObject(_pricelist.SellToShopDatas)};
}

}  // namespace battle
