/*
 * Registers the fields of the notification contracts; MarkNotificationsAsReadResponse has none
 * beside ErrorInfo and so needs no function here.
 */
#include "meta/api/NotificationsApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetNotificationsRequest::Describe(engine::TypeBuilder<GetNotificationsRequest>& t) {
  t.Field("LoginId", &GetNotificationsRequest::LoginId);
  t.Field("ContentVersionId", &GetNotificationsRequest::ContentVersionId);
}

void GetNotificationsResponse::Describe(engine::TypeBuilder<GetNotificationsResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Notifications", &GetNotificationsResponse::Notifications);
}

void MarkNotificationsAsReadRequest::Describe(engine::TypeBuilder<MarkNotificationsAsReadRequest>& t) {
  // A list, so one request can mark several notifications.
  t.Field("NotificationIds", &MarkNotificationsAsReadRequest::NotificationIds);
}

}  // namespace meta
