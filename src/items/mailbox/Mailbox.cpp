#include "items/mailbox/Mailbox.h"

#include "engine/types/TypeBuilder.h"

namespace items {

void Letter::Describe(engine::TypeBuilder<Letter>& t) {
  t.Field("Id", &Letter::Id);
  t.Field("LetterDescription", &Letter::LetterDescription);
  t.Field("SendingTimeUtc", &Letter::SendingTimeUtc);
  t.Field("ReadTimeUtc", &Letter::ReadTimeUtc);
  t.Field("InitialRewardsCount", &Letter::InitialRewardsCount);
  t.Field("Rewards", &Letter::Rewards);
}

void MailboxDto::Describe(engine::TypeBuilder<MailboxDto>& t) {
  t.Field("Id", &MailboxDto::Id);
  t.Field("Letters", &MailboxDto::Letters);
}

}  // namespace items
