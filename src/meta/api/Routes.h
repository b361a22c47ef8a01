/*
 * Holds the paths of the service requests as compile-time constants. The nested namespaces Auth,
 * Matchmaking, Meta and Market match the values of UrlType, so the namespace, not the first part
 * of a path, tells which service's address a path belongs to. Request types take their route as a
 * template argument. Being inline, a constant is one object in the whole program; with a copy per
 * translation unit, a template that binds to it by reference would be another type in each.
 */
#pragma once

#include <string_view>

// The routes of all requests, relative to the address of their service.
namespace meta::Routes {

namespace Auth {
inline constexpr std::string_view kLogin = "auth/login";
inline constexpr std::string_view kRefreshToken = "auth/refresh-token";
// A path isn't always the constant's name in other letters: this one lacks the word operation.
// Renaming a constant leaves the request as it is, changing the string doesn't.
inline constexpr std::string_view kExecuteItemOperationAsAdmin = "auth/execute-item-as-admin";
inline constexpr std::string_view kResetAccountRelativeUrl = "auth/reset-account";
inline constexpr std::string_view kCheckContentUpdate = "auth/check-content-update";
// These are used by battle servers.
inline constexpr std::string_view kLoginAsSessionServer = "auth/login-as-session-server";
// The internal paths from here to the end of the namespace belong to the Auth service too, despite
// their other first part.
inline constexpr std::string_view kAccountConnectedToSession = "internal/game-session/account-connected-to-session";
inline constexpr std::string_view kAccountStartedSession = "internal/game-session/account-started-session";
inline constexpr std::string_view kAccountFinishedSession = "internal/game-session/account-finished-session";
inline constexpr std::string_view kCheckAccountCanceledSession = "internal/game-session/check-account-canceled-session";
inline constexpr std::string_view kSessionFinished = "internal/game-session/session-finished";
}  // namespace Auth

namespace Matchmaking {
inline constexpr std::string_view kCreateMatchmakingTicketRelativeUrl = "matchmaking/create-matchmaking-ticket";
inline constexpr std::string_view kGetMatchmakingTicketRelativeUrl = "matchmaking/get-matchmaking-ticket";
inline constexpr std::string_view kGetMatchRelativeUrl = "matchmaking/get-match";
inline constexpr std::string_view kCancelMatchmakingTicketRelativeUrl = "matchmaking/cancel-matchmaking-ticket";
inline constexpr std::string_view kGetQosServersRelativeUrl = "matchmaking/get-qos-servers";
}  // namespace Matchmaking

namespace Meta {
inline constexpr std::string_view kGetUpdates = "account/get-updates";  // never requested
inline constexpr std::string_view kGetAccountInfo = "account/get-account-info";
inline constexpr std::string_view kSetAccountNickname = "account/set-account-nickname";
inline constexpr std::string_view kSkillLevelIncrease = "account/account-skill-level-increase";
inline constexpr std::string_view kCancelLastSession = "account/cancel-last-session";
inline constexpr std::string_view kGetSessionForReconnect = "account/get-session-for-reconnect";
inline constexpr std::string_view kFirstLinkToExternalLoginProvider = "account/first-link-to-external-login-provider";
inline constexpr std::string_view kGetEquipment = "equipment/get-equipment";
// The path of kGetEquipment is the beginning of this one, and the same goes for kGetInventory and
// kGetShelterModule with their longer neighbours. Compare whole paths, not beginnings.
inline constexpr std::string_view kGetEquipmentSlotsOnly = "equipment/get-equipment-slots-only";
inline constexpr std::string_view kGetInitialInformation = "global-map/get-initial-information";
inline constexpr std::string_view kGetMissions = "global-map/get-missions";
inline constexpr std::string_view kStartMission = "global-map/start-mission";
inline constexpr std::string_view kDeleteMission = "global-map/delete-mission";
inline constexpr std::string_view kGetProducts = "in-app-purchase/get-products";
inline constexpr std::string_view kCanPurchaseProduct = "in-app-purchase/can-purchase-product";
inline constexpr std::string_view kProductPurchasePaid = "in-app-purchase/product-purchase-completed";
inline constexpr std::string_view kGetInventory = "inventory/get-inventory";
// The request for this path is declared with the shelter requests, though the path starts with
// inventory.
inline constexpr std::string_view kGetInventoryConfigurationUpdate = "inventory/get-inventory-configuration-update";
inline constexpr std::string_view kExecuteItemOperation = "item-operation/execute-item-operation";
inline constexpr std::string_view kGetMailbox = "mailbox/get-mailbox";
inline constexpr std::string_view kMarkLetterAsRead = "mailbox/mark-letter-as-read";
inline constexpr std::string_view kGetNotifications = "notifications/get-notifications";
// Plural in the name, singular in the path.
inline constexpr std::string_view kMarkNotificationsAsRead = "notifications/mark-notification-as-read";
inline constexpr std::string_view kGetQuestInfo = "quest/get-quest-info";
inline constexpr std::string_view kAcceptQuest = "quest/accept-quest";
inline constexpr std::string_view kGetAllDataForShelter = "shelter/get-all-data-for-shelter";
// Its request takes no argument and is answered with the shelter, while that of kGetShelterModule,
// one letter shorter, needs the id of a foundation.
inline constexpr std::string_view kGetShelterModules = "shelter/get-shelter-modules";
inline constexpr std::string_view kGetShelterModule = "shelter/get-shelter-module";
inline constexpr std::string_view kStartBuildShelterModule = "shelter/start-build-shelter-module";
inline constexpr std::string_view kGetShops = "shopping/get-shops";
inline constexpr std::string_view kGetShopDetails = "shopping/get-shop-details";
inline constexpr std::string_view kCheckShopsState = "shopping/check-shops-state";
}  // namespace Meta

namespace Market {
// Belongs to IMarketServiceSender, which marks its calls with UrlType::Market;
// kExecuteItemOperation belongs to the Meta service instead.
inline constexpr std::string_view kExecuteOperation = "market/execute-operation";
}  // namespace Market

}  // namespace meta::Routes
