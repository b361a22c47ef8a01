/*
 * Drives a mailbox through expiry, reward pickup and reading, at times that the tests choose.
 * Letters go in through MailboxUtils::AddLetter, with an explicit sending time or, where a
 * ManualClock sets the time, without one. Rewards are shared pointers, so a test can take items
 * out of a reward after posting it and watch the letter and the trash react.
 */
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/testing/ManualClock.h"
#include "items/mailbox/MailboxUtils.h"

namespace items {

namespace {

const engine::UtcTime sent = engine::UtcTime::FromDate(2026, 12, 22);

std::shared_ptr<ItemsReward> RewardOf(size_t count) {
  auto reward = std::make_shared<ItemsReward>();
  reward->Items.resize(count);
  for (ItemWithContainerDto& entry : reward->Items) entry.Item.Id = core::UniqueId::New();
  return reward;
}

}  // namespace

TEST(Mailbox, KeepsLettersForTheirTime) {
  Mailbox mailbox;
  MailboxUtils::AddLetter(mailbox, {}, sent);  // a letter without a lifetime of its own lasts 150 days
  MailboxUtils::AddLetter(mailbox, {.LetterDescription = {.ExpiresAfterSending = 60}}, sent);
  MailboxUtils::AddLetter(mailbox, {.LetterDescription = MailboxUtils::CreateEternalLetter(nullptr, nullptr)}, sent);

  // A lifetime of 60 seconds ends at second 60 itself: the letter survives 59 and is deleted at
  // 60.
  EXPECT_FALSE(mailbox.DeleteExpiredLetters(sent + 59.0));
  EXPECT_TRUE(mailbox.DeleteExpiredLetters(sent + 60.0));
  // 150 days of 86,400 seconds make 12,960,000 seconds. After that the eternal letter is the one
  // left.
  EXPECT_FALSE(mailbox.DeleteExpiredLetters(sent + 12'959'999.0));
  EXPECT_TRUE(mailbox.DeleteExpiredLetters(sent + 12'960'000.0));
  EXPECT_EQ(mailbox.Count(), 1);
}

TEST(Mailbox, PutsLettersIntoTheTrashWhenNothingIsLeftToTake) {
  engine::ManualClock clock(sent);
  Mailbox mailbox;
  const std::shared_ptr<ItemsReward> reward = RewardOf(2);
  MailboxUtils::AddLetter(mailbox, {.Rewards = {reward}});
  MailboxUtils::AddLetter(mailbox, {});
  MailboxUtils::AddLetter(mailbox, {.Rewards = {RewardOf(1)}, .LetterDescription = {.RewardsExpiresAfterSending = 60}});
  // The copy shares its reward with the letter in the mailbox, so it must report later removals
  // too.
  const Letter copy = *mailbox.begin();
  EXPECT_TRUE(copy.IsIntactRewards());

  const core::UniqueId taken = reward->Items[1].Item.Id;
  ItemsRewardUtils::RemoveItemFromRewards(*reward, 1);
  EXPECT_TRUE(reward->IsRemovedItem(taken));
  EXPECT_FALSE(reward->IsRemovedItem(reward->Items[0].Item.Id));
  EXPECT_FALSE(copy.IsIntactRewards());
  EXPECT_EQ(mailbox.TrashCount(), 0);
  ItemsRewardUtils::RemoveItemFromRewards(*reward, 0);
  EXPECT_TRUE(copy.IsDeleted());
  EXPECT_EQ(mailbox.TrashCount(), 1);

  clock.Advance(engine::Duration::FromSeconds(60));
  EXPECT_EQ(mailbox.InboxCount(), 2);
  // Rewards outlast second 60 itself and end one tick later, unlike the lifetime of a whole
  // letter, which ends on the second.
  clock.Advance(engine::Duration::FromTicks(1));
  EXPECT_EQ(mailbox.InboxCount(), 1);
}

TEST(Mailbox, RemembersOnlyTheFirstReading) {
  const engine::Logger kLog = engine::Logger::Get("Mailbox");
  Mailbox mailbox;
  MailboxUtils::AddLetter(mailbox, {}, sent);
  const core::UniqueId id = mailbox.begin()->Id;
  EXPECT_TRUE(mailbox.TryMarkLetterAsRead(id, sent + 1.0, kLog));
  EXPECT_FALSE(mailbox.TryMarkLetterAsRead(id, sent + 2.0, kLog));
  EXPECT_FALSE(mailbox.TryMarkLetterAsRead(core::UniqueId::New(), sent, kLog));
  EXPECT_EQ(mailbox.GetLetter(id)->ReadTimeUtc, sent + 1.0);
}

}  // namespace items
