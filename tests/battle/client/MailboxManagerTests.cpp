/*
 * Checks that the mailbox follows the server and tells screens and player only about real changes.
 * The manager is driven by hand through time, ticks and events, while a scripted sender holds each
 * request until the test answers it or lets it fail. What the manager announces is gathered in one
 * string, so order and number are compared together. A second test covers the sender's name shown
 * for a letter.
 */
#include <gtest/gtest.h>

#include "battle/client/home/MailboxManager.h"
#include "core/events/EventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "items/mailbox/ItemsReward.h"
#include "meta/api/MailboxApi.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/missions/MissionEvents.h"
#include "meta/notifications/NotificationEvents.h"
#include "metatest/TestAccountContext.h"
#include "net/account/AccountManager.h"
#include "tests/net/ScriptedSender.h"

namespace battle {

using core::UniqueId;

namespace {

items::Letter MakeLetter(bool isRead = false, bool hasItems = false) {
  items::Letter letter;
  letter.Id = UniqueId::New();
  // Having a time at all makes the letter read; its value doesn't matter.
  if (isRead) letter.ReadTimeUtc = engine::UtcTime();
  auto reward = std::make_shared<items::ItemsReward>();
  // Without this entry the letter still has a reward, but one with no items in it.
  if (hasItems) reward->Items.emplace_back();
  letter.Rewards = {reward};
  return letter;
}

}  // namespace

TEST(MailboxManager, AnnouncesNewAndRemovedLetters) {
  engine::TestFrames frames;
  core::EventManager events;
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager(meta::TestDesignData::Get().Equipments, sender, auth, events, [] {});
  MailboxManager manager(sender, events, accountManager);
  // The handlers hold a reference to this string and its address is their key. It is destroyed
  // before the event manager, hence the unsubscribing at the end.
  std::string told;  // notifications to the screens and the player, in order
  const auto onNew = manager.OnNewLetterReceived.Subscribe([&](const auto&) { told += "+"; });
  const auto onDeleted = manager.OnLetterDeleted.Subscribe([&](const auto&) { told += "-"; });
  events.Subscribe<meta::NewNotificationsEventArgs>(
      [&](const auto& e) { told += std::to_string(e.Notifications.size()) + " "; }, &told);
  // Events are processed twice, with a short frame between, so work begun by the tick can finish
  // and report in the same pass. The text is cleared on return, and each call yields only its own
  // announcements.
  const auto pass = [&](float seconds) {
    frames.Step(seconds);
    manager.Tick();
    events.ProcessEvents(0);
    frames.Step(0.01f);
    events.ProcessEvents(0);
    return std::exchange(told, {});
  };

  const items::Letter kept = MakeLetter(true, true);
  manager.Initialize({UniqueId::New(), {kept, MakeLetter(true), MakeLetter()}});
  EXPECT_EQ(pass(50), "2 ") << "letters count unless they are read and empty";
  EXPECT_EQ(sender.Count(), 0u);
  // No request after 50 seconds, one after about 70: the mailbox is fetched periodically.
  pass(20);
  EXPECT_EQ(sender.Count(), 1u);
  events.Publish(meta::RequestMailboxRefreshEventArgs());
  pass(70);
  EXPECT_EQ(sender.Count(), 1u) << "only a single request for the mailbox runs at a time";

  meta::GetMailboxResponse response;
  response.MailboxDto.emplace().Letters = {kept, MakeLetter(), MakeLetter()};
  const UniqueId newLetter = response.MailboxDto->Letters[1].Id;
  sender.Answer<meta::GetMailboxRequest>(response);
  // The two letters missing from the answer are removed first, then the two unknown ones are
  // added. The number is 2, not 3, because the kept letter was announced before.
  EXPECT_EQ(pass(0.1f), "--++2 ");
  events.Publish(meta::RequestMailboxRefreshEventArgs());
  pass(0.1f);
  // The same letters again change nothing, so nothing is announced.
  sender.Answer<meta::GetMailboxRequest>(response);
  EXPECT_EQ(pass(0.1f), "");

  events.Publish(meta::GlobalMapMissionsUpdatedEventArgs());  // a finished mission sends a letter
  pass(0.1f);
  sender.Answer<meta::GetMailboxRequest>(response);
  EXPECT_EQ(pass(0.1f), "");

  manager.MarkLetterAsRead(newLetter);
  // After a failure the letter stays unread and can be marked again; it becomes read only with the
  // server's answer.
  sender.Fail<meta::MarkLetterAsReadRequest>(meta::ErrorInfo::Code::UnknownError);
  pass(0.1f);
  EXPECT_FALSE(manager.GetMailbox().GetLetter(newLetter)->IsRead());
  manager.MarkLetterAsRead(newLetter);
  meta::MarkLetterAsReadResponse read;
  read.ReadTimeUtc = engine::UtcTime();
  sender.Answer<meta::MarkLetterAsReadRequest>(read);
  pass(0.1f);
  EXPECT_TRUE(manager.GetMailbox().GetLetter(newLetter)->IsRead());
  events.UnsubscribeByKey(&told);
}

TEST(MailboxManager, NamesTheSender) {
  meta::NpcBioDataRepository people;
  people.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                        core::JsonAbstractionSerializer::Form::DesignData));
  // An empty list of people, so any reference to one must fail to resolve.
  people.Load("[]");
  items::StringRewardText plain;
  plain.Text = "Board";
  const struct {
    // The temporaries bound to this reference live as long as the array, because it is initialized
    // with braces.
    const items::IRewardText& text;
    std::string name;
    int errors;
  } cases[] = {{plain, "Board", 0}, {items::EmptyRewardText(), "", 0}, {items::NpcReferenceRewardText(), "", 1}};
  for (const auto& test : cases) {
    engine::LogCapture log;
    EXPECT_EQ(MailboxTexts::GetSenderName(&test.text, people), test.name);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't get npc bio data for mailbox"), test.errors) << log.Text();
  }
  // Without any text the name is a single space, not an empty string.
  EXPECT_EQ(MailboxTexts::GetSenderName(nullptr, people), " ");
}

}  // namespace battle
