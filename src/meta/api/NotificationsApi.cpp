#include "meta/api/NotificationsApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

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

void MarkNotificationsAsReadRequest::Describe(engine::TypeBuilder<MarkNotificationsAsReadRequest>& t) {
  t.Field("NotificationIds", &MarkNotificationsAsReadRequest::NotificationIds);
}

}  // namespace meta
