#pragma once

#include "core/events/GameEventArgs.h"
#include "items/mailbox/Mailbox.h"

namespace meta {

// The player may have got a letter: the client requests the mailbox.
class RequestMailboxRefreshEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestMailboxRefreshEventArgs)
};

// The answer to another request contains the mailbox.
class UpdateMailboxFromDtoEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(UpdateMailboxFromDtoEventArgs)
  explicit UpdateMailboxFromDtoEventArgs(items::MailboxDto mailboxDto) : MailboxDto(std::move(mailboxDto)) {}
  items::MailboxDto MailboxDto;
};

}  // namespace meta
