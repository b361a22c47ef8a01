/*
 * Defines two contracts: one fetches the whole mailbox, the other marks a single letter by its id
 * and gets back the time of reading.
 */
#pragma once

#include <optional>
#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/mailbox/Mailbox.h"
#include "meta/api/HttpContracts.h"

// Requests for letters.
namespace meta {

namespace Routes::Meta {
inline constexpr std::string_view kGetMailbox = "mailbox/get-mailbox";
inline constexpr std::string_view kMarkLetterAsRead = "mailbox/mark-letter-as-read";
}  // namespace Routes::Meta

// Has no fields, so the body doesn't say whose mailbox is meant.
struct GetMailboxRequest : AbstractHttpRequest<struct GetMailboxResponse, Routes::Meta::kGetMailbox> {};
struct GetMailboxResponse : AbstractHttpResponse<GetMailboxRequest> {
  ENGINE_TYPE(GetMailboxResponse)
  std::optional<items::MailboxDto> MailboxDto;
};

struct MarkLetterAsReadRequest : AbstractHttpRequest<struct MarkLetterAsReadResponse, Routes::Meta::kMarkLetterAsRead> {
  ENGINE_TYPE(MarkLetterAsReadRequest)
  core::UniqueId LetterId;
};
// ReadTimeUtc can be empty even without ErrorInfo, so both need a check before the time is used.
struct MarkLetterAsReadResponse : AbstractHttpResponse<MarkLetterAsReadRequest> {
  ENGINE_TYPE(MarkLetterAsReadResponse)
  std::optional<engine::UtcTime> ReadTimeUtc;
};

}  // namespace meta
