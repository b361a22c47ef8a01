/*
 * Tests the mailbox screen and the panel in which the rewards of a letter are claimed. Send adds a
 * letter to both sides and publishes the changed mailbox, so the client learns of it by the event.
 * The tests then select letters or press buttons, let frames pass, and check the stash, the
 * rewards left in the letter and the message shown. One fixture on top of MailboxTest makes the
 * whole screen, the other only the claim panel.
 */
#include "ShelterScreenFixture.h"
#include "battle/client/home/MailboxManager.h"
#include "engine/ui/Label.h"
#include "items/dto/ItemFactory.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/TakeItemsFromMailboxLetterOperation.h"
#include "meta/account/AccountContext.h"
#include "meta/api/MailboxApi.h"
#include "meta/mailbox/MailboxEvents.h"
#include "net/account/AccountManager.h"
#include "ui/controllers/DropdownListView.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/mailbox/MailboxController.h"
#include "ui/mailbox/MailboxLetterPreviewView.h"
#include "ui/rewards/ClaimLetterItemsController.h"

namespace ui {

using core::UniqueId;

class MailboxTest : public ShelterItemsTest {
 protected:
  MailboxTest() {
    people.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                          core::JsonAbstractionSerializer::Form::DesignData));
    // An empty list: the repository is there to be injected but knows nobody, and the senders in
    // these tests are plain texts.
    people.Load("[]");
    engine::ScopeBuilder b(shelter.get());
    b.Instance(mailbox);
    b.Instance(people).As<meta::INpcBioDataRepository>();
    withMailbox = b.Build();
    mailbox.Initialize({});
  }

  template <class T>
  T& ShowInShelter(std::string_view address) {
    // Injects from withMailbox, because the mailbox manager and the people are registered there
    // and not in the scope it is built on.
    T& screen = Make<T>(address);
    InjectScreen(*withMailbox, screen.Object());
    return screen;
  }

  // Sends a letter to both sides. Each side has its own copy of the rewards.
  UniqueId Send(const std::vector<meta::TestTemplate>& rewards, std::string from = "Board",
                std::optional<int32_t> rewardsExpireAfter = {}) {
    items::LetterDescription description;
    const auto sender = std::make_shared<items::StringRewardText>();
    sender->Text = std::move(from);
    description.From = sender;
    description.RewardsExpiresAfterSending = rewardsExpireAfter;
    std::vector<items::ItemWithContainerDto> records;
    // These items only serve to produce the records. They aren't registered, so they don't turn up
    // among the items of the meta side.
    for (const meta::TestTemplate itemTemplate : rewards)
      records.push_back(items::ItemFactory::CreateDtoWithContainerFrom(
          *metaSide.Items.CreateWithoutRegistration(meta::IdOf(itemTemplate))));
    // Called once per side, because a letter holds its rewards by shared pointer. With a mere copy
    // of the letter, taking an item on one side would take it from the other as well.
    const auto makeLetter = [&] {
      const auto reward = std::make_shared<items::ItemsReward>();
      const auto origin = std::make_shared<items::PurchaseItemsOrigin>();
      // All letters with rewards get the same tracking id, by which the claim panel is told to
      // wait for its letter.
      origin->TrackingId = kPurchase;
      reward->RewardOrigin = origin;
      reward->Items = records;
      items::LetterToSendDescription letter{{}, description};
      // Without records the letter has no reward at all, rather than a reward with no items.
      if (!records.empty()) letter.Rewards = {reward};
      return items::MailboxUtils::CreateLetter(std::move(letter));
    };
    items::Letter known = makeLetter(), real = makeLetter();
    // Both letters have to answer to one id, since requests name the letter by it.
    real.Id = known.Id;
    metaSide.Mailbox.AddLetter(real);
    account.Mailbox.AddLetter(known);  // copies of a letter share their rewards
    // The event carries the whole mailbox, so the new letter is appended to the present ones. A
    // letter missing from the event disappears from the client, as TheLatestLetterIsOnTop shows.
    items::MailboxDto dto = mailbox.GetMailbox().GetDto();
    dto.Letters.push_back(known);
    events.Publish(meta::UpdateMailboxFromDtoEventArgs(std::move(dto)));
    // Delivers the event, so the screens know the letter by the time its id is returned.
    Pass();
    return known.Id;
  }
  // Fills the stash except for a single cell.
  void FillStash() {
    // Puts 99 pieces on the 10 x 10 cells and leaves only {0, 0} free.
    for (int32_t i = 0; i < 10; ++i)
      for (int32_t j = 0; j < 10; ++j)
        if (i != 0 || j != 0) PutInStash(meta::Rubbish, {i, j});
  }

  static inline const UniqueId kPurchase = UniqueId::New();
  battle::MailboxManager mailbox{sender, events, accountManager};
  meta::NpcBioDataRepository people;
  std::unique_ptr<engine::Scope> withMailbox;
};

struct MailboxScreenTest : MailboxTest {
  MailboxScreenTest() {
    screen.InitializeFrom({.DataProvider = context.DataProvider(),
                           .AccountContext = *accountContext,
                           .Equipment = account.Loadout,
                           .Inventory = *account.StashItem->Container(),
                           .ItemsCache = itemsCache});
  }
  // The base class members are destroyed after this body, so the screen shuts down while the
  // mailbox and the services still exist.
  ~MailboxScreenTest() override { screen.Shutdown(); }

  // The senders from top to bottom, with letters in the trash at the end.
  std::string Listed() const {
    std::string senders;
    for (const auto* row : screen.Object().FindAllBelow<MailboxLetterPreviewView>())
      if (row->Object().IsActiveSelf()) senders += row->Object().FindChild("Sender")->Find<engine::Label>()->Text();
    // Joins the names without a separator, so tests use senders of one letter: "CBA" means that C
    // is at the top.
    return senders;
  }
  std::string TimeLeft() const {
    const auto* row = screen.Object().FindBelow<MailboxLetterPreviewView>();
    return row->Object().FindChild("Time")->Find<engine::Label>()->Text();
  }

  // Made after the constructor of MailboxTest has built withMailbox, and before the body of this
  // fixture's constructor initializes the screen.
  MailboxController& screen = ShowInShelter<MailboxController>("UI/Screens/MailboxView");
};

TEST_F(MailboxScreenTest, TheLatestLetterIsOnTop) {
  // A and B arrive while the screen is closed, C while it is open, so both ways into the list are
  // covered.
  for (const char* from : {"A", "B"}) Send({}, from);
  screen.SetVisible(true);
  const UniqueId letterId = Send({}, "C");
  EXPECT_EQ(Listed(), "CBA");

  EXPECT_TRUE(alerts.HasAlert<meta::MailboxNotification>(letterId));
  // Selecting the letter reads it: the alert goes away and a request to mark it as read is sent.
  screen.SetSelectedLetter(letterId, false);
  Pass();
  EXPECT_FALSE(alerts.HasAlert<meta::MailboxNotification>(letterId));
  EXPECT_EQ(sender.Answer<meta::MarkLetterAsReadRequest>().LetterId, letterId);

  items::MailboxDto rest = mailbox.GetMailbox().GetDto();
  // Letters are stored with the latest at the end, in the reverse order of the list, so this
  // removes C.
  rest.Letters.pop_back();
  events.Publish(meta::UpdateMailboxFromDtoEventArgs(rest));
  Pass();
  EXPECT_EQ(Listed(), "BA");
}

TEST_F(MailboxScreenTest, FoldedLettersAreBackAtTheNextVisit) {
  Send({}, "A");
  screen.SetVisible(true);
  // Folding hides a row through its parent, which only the state in the hierarchy reveals; the row
  // itself may still be active.
  const auto isShown = [this] {
    return screen.Object().FindBelow<MailboxLetterPreviewView>()->Object().IsActiveInHierarchy();
  };
  screen.Object().FindBelow<DropdownListView>()->Object().FindBelow<ButtonController>()->Click();
  EXPECT_FALSE(isShown());
  screen.SetVisible(false);
  screen.SetVisible(true);
  EXPECT_TRUE(isShown());
}

TEST_F(MailboxScreenTest, LastMinuteIsRoundedUp) {
  // 59 is just short of a full minute. The label shows 1 in its last field, where cutting off
  // would give zero for rewards that haven't expired yet.
  Send({meta::Rubbish}, "A", 59);
  screen.SetVisible(true);
  EXPECT_EQ(TimeLeft(), "00:00:01");
}

TEST_F(MailboxScreenTest, EternalLettersShowNoTime) {
  // The largest value means that the rewards don't expire, so the label stays empty instead of
  // showing a huge time.
  Send({meta::Rubbish}, "A", std::numeric_limits<int32_t>::max());
  screen.SetVisible(true);
  EXPECT_EQ(TimeLeft(), "");
}

TEST_F(MailboxScreenTest, TheButtonOfTheFormerLetterTakesNothing) {
  const UniqueId full = Send({meta::Rubbish}), empty = Send({});
  screen.SetVisible(true);
  screen.SetSelectedLetter(full, false);
  Pass(1);
  // No frames pass between this selection and the press, otherwise the former button would be
  // gone. The press is asserted, because without it the last check would prove nothing.
  screen.SetSelectedLetter(empty, false);
  ASSERT_TRUE(Press(screen, "Claim")) << "the button is still visible while its letter fades out";
  EXPECT_FALSE(screen.View().Object().FindBelow<ClaimLetterItemsController>()->IsVisible());
}

TEST_F(MailboxScreenTest, TakesRewardsThatFit) {
  FillStash();
  // One cell is free. The engine needs more than that, while the rubbish fits, which makes 100
  // items in the stash and leaves the engine in the letter.
  const UniqueId letterId = Send({meta::Engine, meta::Rubbish});
  screen.SetVisible(true);
  screen.SetSelectedLetter(letterId, false);
  Pass(1);
  Press(screen, "Claim");
  Pass();
  Press(screen, "TakeAll");
  Pass();
  const auto* left = mailbox.GetMailbox().GetLetter(letterId)->GetReward<items::ItemsReward>();
  ASSERT_EQ(left->Items.size(), 1u);
  EXPECT_EQ(left->Items[0].Item.TemplateId, meta::IdOf(meta::Engine));
  EXPECT_EQ(account.StashItem->Container()->ItemsCount(), 100);
  EXPECT_EQ(ShownMessage(), "error-not-all-items-taken");
}

struct ClaimLetterItemsTest : MailboxTest {
  ClaimLetterItemsTest() {
    panel.InitializeFrom(*account.StashItem->Container(), [this] { hasReturned = true; });
  }
  ~ClaimLetterItemsTest() override { panel.Shutdown(); }

  // Skips hidden cells, and throws if no visible one shows the item, so a test can't go on with
  // the wrong cell.
  const ItemView& CellOf(const items::Item& item) const {
    for (const ItemView* cell : panel.Object().FindAllBelow<ItemView>())
      if (cell->ItemId() == item.Id() && cell->IsVisible()) return *cell;
    throw std::runtime_error("not shown");
  }

  ClaimLetterItemsController& panel = ShowInShelter<ClaimLetterItemsController>("UI/Rewards/ClaimLetterItems");
  bool hasReturned = false;
};

TEST_F(ClaimLetterItemsTest, OpensWhenItsLetterComes) {
  panel.TryOpenLetterWithRewards<items::PurchaseItemsOrigin>(kPurchase);
  // A letter without rewards has no origin that could match, so the panel keeps waiting for the
  // next one.
  Send({}, "somebody else");
  EXPECT_FALSE(panel.IsVisible());
  const UniqueId letterId = Send({meta::Rubbish, meta::Board});
  ASSERT_TRUE(panel.IsVisible());
  EXPECT_EQ(panel.LetterId(), letterId);

  Press(panel, "TakeAll");
  // The panel returns with a delay: not yet after these 0.3 seconds, but by the end of the 0.5
  // seconds that follow. In between, the taken items are on view in the stash.
  Pass(0.3);
  EXPECT_EQ(account.StashItem->Container()->ItemsCount(), 2);
  for (const items::Item& item : account.StashItem->Container()->GetItems(false))
    EXPECT_FALSE(CellOf(item).Object().FindChild("Dim")->IsActiveSelf()) << "taken items aren't dimmed";
  EXPECT_FALSE(hasReturned);
  Pass(0.5);
  EXPECT_TRUE(hasReturned);
  panel.SetVisible(false);
  EXPECT_EQ(ShownMessage(), "");
}

TEST_F(ClaimLetterItemsTest, RemindsOfTheRestOnly) {
  // Two taken items leave nothing to be reminded of, one leaves the other. The round without a
  // message comes first, since a message from an earlier round could still be found.
  for (const int taken : {2, 1}) {
    panel.TryOpenLetterWithRewards<items::PurchaseItemsOrigin>(kPurchase);
    const UniqueId letterId = Send({meta::Rubbish, meta::Board});
    for (int i = 0; i < taken; ++i) {
      // Index 0 works both times, because the second reward moves up once the first is taken.
      processor.Execute(items::TakeItemsFromMailboxLetterOperationRequest::TakeSingleItem(
          letterId, 0, account.StashItem->Id(), items::Cell::None, false));
      Pass();
    }
    panel.SetVisible(false);
    EXPECT_EQ(ShownMessage().empty(), taken == 2);
  }
}

TEST_F(ClaimLetterItemsTest, AddsCoinsToAnExistingStack) {
  const items::Item& coins = PutInStash(meta::Coins, {0, 0}, 5);
  panel.TryOpenLetterWithRewards<items::PurchaseItemsOrigin>(kPurchase);
  Send({meta::Coins});
  Press(panel, "TakeAll");
  Pass(0.3);
  EXPECT_EQ(account.StashItem->Container()->ItemsCount(), 1);
  // Five coins and the one from the letter. The reference still points to the stack put there
  // before, so that stack has grown and wasn't replaced.
  EXPECT_EQ(items::ItemUtils::GetQuantity(coins), 6);
}

// Both panels show the same stash. The first has to let go of it when it closes, or the second
// couldn't open with it.
TEST_F(ClaimLetterItemsTest, LeavesTheStashToTheNextPanel) {
  auto& next = ShowInShelter<ClaimLetterItemsController>("UI/Rewards/ClaimLetterItems");
  next.InitializeFrom(*account.StashItem->Container(), {});
  panel.InitializeOnOpening(*mailbox.GetMailbox().GetLetter(Send({meta::Rubbish})));
  panel.SetVisible(true);
  panel.SetVisible(false);
  next.InitializeOnOpening(*mailbox.GetMailbox().GetLetter(Send({meta::Board})));
  next.SetVisible(true);
  EXPECT_TRUE(next.IsVisible());
  // The fixture's destructor shuts down only its own panel.
  next.Shutdown();
}

TEST_F(ClaimLetterItemsTest, RefusesRewardsWithoutRoom) {
  FillStash();
  panel.TryOpenLetterWithRewards<items::PurchaseItemsOrigin>(kPurchase);
  const UniqueId letterId = Send({meta::Engine});
  Press(panel, "TakeAll");
  Pass();
  // Nothing could be taken here, which gives another error than in TakesRewardsThatFit, where a
  // part was. The letter keeps its reward.
  EXPECT_EQ(ShownMessage(), "error-not-enough-space-in-storage");
  EXPECT_TRUE(mailbox.GetMailbox().GetLetter(letterId)->HasRewards());
}

}  // namespace ui
