#include "meta/api/NotificationsApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetMailboxResponse::Describe(engine::TypeBuilder<GetMailboxResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("MailboxDto", &GetMailboxResponse::MailboxDto);
}

void MarkLetterAsReadRequest::Describe(engine::TypeBuilder<MarkLetterAsReadRequest>& t) {
  t.Field("LetterId", &MarkLetterAsReadRequest::LetterId);
}

void MarkLetterAsReadResponse::Describe(engine::TypeBuilder<MarkLetterAsReadResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ReadTimeUtc", &MarkLetterAsReadResponse::ReadTimeUtc);
}

void GetNotificationsRequest::Describe(engine::TypeBuilder<GetNotificationsRequest>& t) {
  t.Field("LoginId", &GetNotificationsRequest::LoginId);
  t.Field("ContentVersionId", &GetNotificationsRequest::ContentVersionId);
}

void GetNotificationsResponse::Describe(engine::TypeBuilder<GetNotificationsResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("Notifications", &GetNotificationsResponse::Notifications);
}

void MarkNotificationsAsReadRequest::Describe(engine::TypeBuilder<MarkNotificationsAsReadRequest>& t) {
  t.Field("NotificationIds", &MarkNotificationsAsReadRequest::NotificationIds);
}

}  // namespace meta
