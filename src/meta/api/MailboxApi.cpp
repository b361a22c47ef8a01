/*
 * Registers the fields of the mailbox contracts, with ErrorInfo coming through the base of both
 * responses.
 */
#include "meta/api/MailboxApi.h"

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
  // Optional, so a missing time can be told apart from a real one.
  t.Field("ReadTimeUtc", &MarkLetterAsReadResponse::ReadTimeUtc);
}

}  // namespace meta
