#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/rules/accounts/SessionAccountRepositories.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/model/Item.h"
#include "meta/account/AccountDto.h"
#include "meta/api/GameSessionApi.h"
#include "meta/shops/SessionPricelistDto.h"
#include "net/session/HandshakeMessages.h"
#include "net/session/ISessionServer.h"

namespace items {
class Equipment;
class IItemsManager;
struct ShopSettingsData;
}  // namespace items
namespace meta {
class IAuthServiceSender;
struct PricelistTemplateData;
}  // namespace meta

namespace battle {

class ISessionAccountEquipmentRepository;

// A battle server's link to the meta services, for one session: asks whether accounts may join, keeps the answers, and
// reports how the raid ended for each account. Main thread only.
class SessionAccountMetaManager final : public engine::TaskOwner {
 public:
  // All arguments have to outlive the manager. The pricelist has the items that players may sell in the raid.
  SessionAccountMetaManager(meta::IAuthServiceSender& authServiceSender, SessionAccountQuestRepository& quests,
                            SessionAccountNotificationRepository& notifications,
                            ISessionAccountEquipmentRepository& equipments, items::IItemsManager& itemsManager,
                            const items::ShopSettingsData& shopSettings, const meta::PricelistTemplateData& pricelist,
                            const core::JsonAbstractionSerializer& serializer);
  ~SessionAccountMetaManager() { EndTasks(); }

  // Asks the meta services about the account, and returns Processing until they answer. Once they have allowed it, that
  // holds for the rest of the session. The caller has verified the token; the duration is in seconds.
  net::AccountConnectedStatus AccountStartedSession(const core::UniqueId& accountId, const std::string& accessToken,
                                                    const net::ISessionServer::Configuration& configuration,
                                                    float sessionDuration);
  // Makes AccountStartedSession ask again about an account that never came in: it may have changed at home.
  void ForgetAccount(const core::UniqueId& accountId);
  // Tells the meta services. They offer the way back only to players who they know are in the raid.
  engine::Task<> AccountConnectedToSession(core::UniqueId accountId);

  // --- Accounts that may take part. For other accounts these return null or nothing.

  const meta::AccountDto* TryGetAccountInfo(const core::UniqueId& accountId) const;
  items::ItemPtr GetAccountCurrencies(const core::UniqueId& accountId) const;  // the item that holds them
  std::optional<std::vector<items::ItemDto>> GetAccountCurrencyDtos(const core::UniqueId& accountId) const;
  void HandleItemsBought(const core::UniqueId& accountId, const std::vector<core::UniqueId>& itemIds);
  std::optional<std::vector<core::UniqueId>> GetBoughtItemIds(const core::UniqueId& accountId) const;

  // --- Prices of the raid's shop

  // Puts prices on all items of the equipment.
  void ConfigureInSessionPrices(const items::Equipment& equipment) const;
  meta::SessionPricelistDto GetSessionPricelist() const;

  // --- Reports. Those about the end of a raid are sent again for some minutes while the meta services can't be
  // reached.

  // Returns nothing when the meta services have no result.
  engine::Task<std::optional<meta::UpdateExperienceResult>> AccountFinishedSession(
      meta::AccountFinishedSessionParameter parameter);
  // Reports the items that the finished accounts left behind. Ends when every report was answered or has failed.
  engine::Task<> SessionFinished(std::string sessionId);
  // Whether the player has given up the session on another device. False without an account.
  engine::Task<bool> CheckAccountCanceledSession(std::optional<core::UniqueId> accountId);

 private:
  struct AccountInfo {
    meta::AccountDto AccountDto;
    items::ItemPtr SessionCurrencies;
    std::optional<std::vector<core::UniqueId>> BoughtItemIds;
    std::string ClientVersion;
  };

  std::string GetClientVersion(const core::UniqueId& accountId) const;
  net::AccountConnectedStatus HandleStartedSession(const core::UniqueId& accountId, const std::string& clientVersion,
                                                   const net::ISessionServer::Configuration& configuration,
                                                   float sessionDuration,
                                                   const meta::AccountStartedSessionApi::Response& response);
  template <class Request>
  engine::Task<typename Request::Response> Deliver(Request report);
  engine::Task<> ReportLeftItems(items::SessionEquipmentDto equipment);

  meta::IAuthServiceSender& _authServiceSender;
  SessionAccountQuestRepository& _quests;
  SessionAccountNotificationRepository& _notifications;
  ISessionAccountEquipmentRepository& _equipments;
  items::IItemsManager& _itemsManager;
  const items::ShopSettingsData& _shopSettings;
  const meta::PricelistTemplateData& _pricelist;
  const core::JsonAbstractionSerializer& _serializer;

  engine::OrderedMap<core::UniqueId, AccountInfo> _accountInfos;
  engine::OrderedMap<core::UniqueId, engine::Task<meta::AccountStartedSessionApi::Response>> _startedSessions;
  std::vector<meta::AccountFinishedSessionParameter> _finishedSessions;
};

}  // namespace battle
