/*
 * Answers four requests about letters and notifications directly from the caller's account
 * context. The callbacks work on the context that AddForAccount passes to them, keep no state of
 * their own and finish at once, without a task.
 */
#include "net/offline/handlers/OfflineMailboxHandler.h"

#include "meta/api/MailboxApi.h"
#include "meta/api/NotificationsApi.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "net/offline/OfflineAccount.h"

namespace net {

void OfflineMailboxHandler::RegisterHandlers(HandlerRegistration& registration) {
  registration.AddForAccount<meta::GetMailboxRequest>([](auto& context, const auto&, auto& response) {
    response.MailboxDto = meta::MailboxManagerUtils::GetMailboxDto(context);
  });
  registration.AddForAccount<meta::MarkLetterAsReadRequest>([](auto& context, const auto& request, auto& response) {
    response.ReadTimeUtc = meta::MailboxManagerUtils::TryMarkLetterAsRead(request.LetterId, context);
  });
  registration.AddForAccount<meta::GetNotificationsRequest>(
      [](auto& context, const auto&, auto& response) { response.Notifications = context.GetNotifications(); });
  // Nothing is put into the response, so its parameter is unnamed and it stays as AddForAccount
  // passed it.
  registration.AddForAccount<meta::MarkNotificationsAsReadRequest>(
      [](auto& context, const auto& request, auto&) { context.MarkNotificationsAsRead(request.NotificationIds); });
}

}  // namespace net
