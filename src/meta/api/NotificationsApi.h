#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/mailbox/Mailbox.h"
#include "meta/api/HttpContracts.h"
#include "meta/api/Routes.h"
#include "meta/notifications/AccountNotifications.h"

// Requests for letters and notifications.
namespace meta {

struct GetMailboxRequest : AbstractHttpRequest<struct GetMailboxResponse, Routes::Meta::kGetMailbox> {};
struct GetMailboxResponse : AbstractHttpResponse<GetMailboxRequest> {
  ENGINE_TYPE(GetMailboxResponse)
  std::optional<items::MailboxDto> MailboxDto;
};

struct MarkLetterAsReadRequest : AbstractHttpRequest<struct MarkLetterAsReadResponse, Routes::Meta::kMarkLetterAsRead> {
  ENGINE_TYPE(MarkLetterAsReadRequest)
  core::UniqueId LetterId;
};
struct MarkLetterAsReadResponse : AbstractHttpResponse<MarkLetterAsReadRequest> {
  ENGINE_TYPE(MarkLetterAsReadResponse)
  std::optional<engine::UtcTime> ReadTimeUtc;
};

struct GetNotificationsRequest : AbstractHttpRequest<struct GetNotificationsResponse, Routes::Meta::kGetNotifications> {
  ENGINE_TYPE(GetNotificationsRequest)
  std::string LoginId;
  std::string ContentVersionId;
};
struct GetNotificationsResponse : AbstractHttpResponse<GetNotificationsRequest> {
  ENGINE_TYPE(GetNotificationsResponse)
  std::optional<AccountNotifications> Notifications;
};

struct MarkNotificationsAsReadRequest
    : AbstractHttpRequest<struct MarkNotificationsAsReadResponse, Routes::Meta::kMarkNotificationsAsRead> {
  ENGINE_TYPE(MarkNotificationsAsReadRequest)
  std::vector<core::UniqueId> NotificationIds;
};
struct MarkNotificationsAsReadResponse : AbstractHttpResponse<MarkNotificationsAsReadRequest> {};

}  // namespace meta
