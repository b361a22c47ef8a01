/*
 * Tests taking rewards out of a letter between raids. Write puts the same letter on both sides,
 * and Take plays one exchange by hand: the client checks the request, the server carries it out,
 * and the client applies the response. No channel or processor takes part, so Take itself sends
 * the messages through JSON and compares both sides after each attempt, refused or not.
 */
#include "OperationsFixture.h"
#include "core/events/GameEvents.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "items/dto/ItemFactory.h"
#include "items/events/ItemEvents.h"
#include "items/mailbox/ItemsReward.h"
#include "items/operations/moving/TakeItemsFromMailboxLetterOperation.h"

namespace items {

namespace {

using Request = TakeItemsFromMailboxLetterOperationRequest;
using Response = TakeItemsFromMailboxLetterOperationResponse;

class MailboxLetterTest : public OperationsTest {
 protected:
  MailboxLetterTest() {
    world.IsBattleSession = false;
    // Both sides report into the same members, so one event on each side gives two entries in
    // emptied or adds 2 to balanceChanges.
    for (TestSide* side : {&client, &server}) {
      side->Player(kMe).Inventory = side->Items.Find(inventory);
      side->Events.Subscribe<TakeAllQuestCompleteRewardEventArgs>(
          [this](const auto& e) { emptied.push_back(e.QuestDataId); }, this);
      side->Events.Subscribe<core::AccountBalanceChangedEventArgs>([this](const auto&) { ++balanceChanges; }, this);
    }
  }

  // Sends a value through JSON, as all messages between raids.
  template <class T>
  static T Send(const T& value) {
    // The result is a new object, so the two sides share no reward or item data, and a field lost
    // in JSON shows up in the tests.
    const core::TypeResolver types;
    const core::JsonAbstractionSerializer json(types);
    return json.DeserializeObject<T>(json.SerializeObject(value));
  }

  void Write(std::initializer_list<TestTemplate> templates) {
    auto origin = std::make_shared<QuestCompleteRewardOrigin>();
    origin->QuestDataId = quest;
    auto reward = std::make_shared<ItemsReward>();
    reward->RewardOrigin = origin;
    for (const TestTemplate itemTemplate : templates) {
      // Rewards aren't registered, since they exist only as data in the letter until they are
      // taken.
      const ItemPtr item = server.Items.CreateWithoutRegistration(IdOf(itemTemplate));
      // A bag comes with stones inside, to show that contents travel with their container.
      if (itemTemplate == Bag) item->Container()->AddItem(*server.Items.CreateWithoutRegistration(IdOf(Stones)));
      reward->Items.push_back(ItemFactory::CreateDtoWithContainerFrom(*item));
    }
    const MailboxDto mailbox{.Letters = {{.Id = letter, .Rewards = {reward}}}};
    for (TestSide* side : {&client, &server}) side->Letters = Mailbox(Send(mailbox));
  }
  // Needs a letter from Write, as the result isn't checked. Take also calls it after the last item
  // is gone, so an emptied reward must still be found.
  const ItemsReward& Left(const TestSide& side) const {
    return *ItemsRewardUtils::TryGetItemsReward(side.Context, letter);
  }

  // Takes rewards from a letter; null if the server refuses.
  std::shared_ptr<Response> Take(const std::shared_ptr<Request>& request) {
    const auto before = client.Describe();
    // On the client the request is only a check: it says whether the items can be taken and must
    // not move any. The move comes later, with the response.
    const bool canTake = request->ExecuteLocally(client.Context, client.Player(kMe).Connection);
    EXPECT_EQ(client.Describe(), before);
    const ItemOperationPtr received = Send<ItemOperationPtr>(request);
    const auto response =
        engine::As<Response>(Send(received->ExecuteAuthoritative(server.Context, server.Player(kMe).Connection)));
    // Client and server have to reach the same verdict, or the client would offer something that
    // the server then refuses.
    EXPECT_EQ(response != nullptr, canTake);
    EXPECT_TRUE(!response || response->ExecuteLocally(client.Context, client.Player(kMe).Connection));
    ExpectSameItems();
    EXPECT_EQ(Left(client).GetCount(), Left(server).GetCount());
    client.Events.Update();
    server.Events.Update();
    return response;
  }

  core::UniqueId letter = core::UniqueId::New(), quest = core::UniqueId::New();
  // The page is put into the inventory, so the inventory must be declared first. Both exist before
  // the constructor's body looks the inventory up.
  core::UniqueId inventory = PutIntoWorld(Bag), page = Put(Bag, inventory, {0, 0});
  std::vector<core::UniqueId> emptied;
  int balanceChanges = 0;
};

}  // namespace

TEST_F(MailboxLetterTest, TakesOnlyRewardsWithRoom) {
  // Leaves room for the coins in the inventory, and for a single plank in the page.
  for (int32_t i = 0; i < 4; ++i) {
    // In column 0 the stones start at row 2, in the others at row 0. That leaves {0, 0} and {0, 1}
    // free in the page, just enough for a plank of 1 by 2. In the inventory the page covers {0,
    // 0}, so only {0, 1} is left.
    for (int32_t j = i > 0 ? 0 : 2; j < 6; ++j) {
      Put(Stones, inventory, {i, j});
      Put(Stones, page, {i, j});
    }
  }
  Write({Plank, Plank, Coins});
  const core::UniqueId second = Left(server).Items[1].Item.Id;
  const auto response = Take(Request::TakeAllItems(letter));
  ASSERT_TRUE(response);
  EXPECT_EQ(response->AddedItems.size(), 2u);
  EXPECT_EQ(response->ChangedContainerIds, (std::vector{page, inventory}));
  EXPECT_TRUE(response->TookCurrencyFromReward);
  ASSERT_EQ(Left(server).GetCount(), 1);
  EXPECT_EQ(Left(server).Items[0].Item.Id, second);
  EXPECT_EQ(balanceChanges, 2);
  // The second plank is still in the letter, so the reward isn't reported as emptied.
  EXPECT_TRUE(emptied.empty());
  EXPECT_FALSE(Take(Request::TakeAllItems(letter)));
}

TEST_F(MailboxLetterTest, PutsNothingIntoWeapons) {
  // The rifle has a slot for silencers, so the refusal is due to the target being a weapon, not to
  // a lack of room.
  const core::UniqueId rifle = Put(Rifle, page, {0, 0});
  Write({Suppressor});
  EXPECT_FALSE(Take(Request::TakeSingleItem(letter, 0, rifle, Cell::None, false)));
}

TEST_F(MailboxLetterTest, TakesAnItemToTheChosenPlace) {
  Write({Bag, Plank});
  // In order: an index past the two rewards, a target that isn't a container, a cell covered by
  // the page, and an upright plank that would need row 6 where the last row is 5.
  const struct {
    int32_t index;
    core::UniqueId target;
    Cell position;
    ErrorCodes errorCode;
  } refused[] = {{2, page, {0, 0}, ErrorCodes::None},
                 {0, letter, {0, 0}, ErrorCodes::None},
                 {1, inventory, {0, 0}, ErrorCodes::NotEnoughSpace},
                 {1, page, {0, 5}, ErrorCodes::NotEnoughSpace}};
  for (const auto& c : refused) {
    const auto request = Request::TakeSingleItem(letter, c.index, c.target, c.position, false);
    EXPECT_FALSE(Take(request)) << &c - refused;
    EXPECT_EQ(request->ErrorCode, c.errorCode) << &c - refused;
  }
  EXPECT_EQ(Left(server).GetCount(), 2);

  // Turned, the plank covers {1, 5} and {2, 5} and so fits into the last row.
  const auto plank = Take(Request::TakeSingleItem(letter, 1, page, {1, 5}, true));
  ASSERT_TRUE(plank);
  EXPECT_EQ(plank->AddedItems[0].Item.Position, (Cell{1, 5}));
  EXPECT_TRUE(emptied.empty());
  // Without a target or cell, the operation has to find a place itself.
  const auto bag = Take(Request::TakeSingleItem(letter, 0, {}, Cell::None, false));
  ASSERT_TRUE(bag);
  EXPECT_EQ(server.Items.Find(bag->AddedItems[0].Item.Id)->Container()->ItemsCount(), 1);
  EXPECT_EQ(emptied, (std::vector{quest, quest}));
}

}  // namespace items
