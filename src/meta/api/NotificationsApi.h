/*
 * Defines two contracts: one fetches notifications and sends LoginId and ContentVersionId with the
 * request, the other marks notifications as read by their ids.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/values/UniqueId.h"
#include "meta/api/HttpContracts.h"
#include "meta/state/AccountNotifications.h"

// Requests for notifications.
namespace meta {

namespace Routes::Meta {
inline constexpr std::string_view kGetNotifications = "notifications/get-notifications";
// The path has the singular although the request carries a list of ids. It is the server's address
// for the call, so it can't be changed on this side alone.
inline constexpr std::string_view kMarkNotificationsAsRead = "notifications/mark-notification-as-read";
}  // namespace Routes::Meta

struct GetNotificationsRequest : AbstractHttpRequest<struct GetNotificationsResponse, Routes::Meta::kGetNotifications> {
  ENGINE_TYPE(GetNotificationsRequest)
  std::string LoginId;
  std::string ContentVersionId;
};
struct GetNotificationsResponse : AbstractHttpResponse<GetNotificationsRequest> {
  // Notifications can be empty even when there is no ErrorInfo.
  ENGINE_TYPE(GetNotificationsResponse)
  std::optional<AccountNotifications> Notifications;
};

struct MarkNotificationsAsReadRequest
    : AbstractHttpRequest<struct MarkNotificationsAsReadResponse, Routes::Meta::kMarkNotificationsAsRead> {
  ENGINE_TYPE(MarkNotificationsAsReadRequest)
  std::vector<core::UniqueId> NotificationIds;
};
// Without fields of its own it can't say which of the ids were marked; there is only ErrorInfo or
// its absence.
struct MarkNotificationsAsReadResponse : AbstractHttpResponse<MarkNotificationsAsReadRequest> {};

}  // namespace meta
