#pragma once

#include "core/events/GameEventArgs.h"
#include "items/mailbox/Mailbox.h"

namespace meta {

// Something may have sent the player a letter: the client asks for his mailbox.
class RequestMailboxRefreshEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestMailboxRefreshEventArgs)
};

// The mailbox came along with the answer to something else.
class UpdateMailboxFromDtoEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(UpdateMailboxFromDtoEventArgs)
  explicit UpdateMailboxFromDtoEventArgs(items::MailboxDto mailboxDto) : MailboxDto(std::move(mailboxDto)) {}
  items::MailboxDto MailboxDto;
};

}  // namespace meta
