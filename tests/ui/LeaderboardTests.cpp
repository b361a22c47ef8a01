/*
 * Checks the leaderboard screen with answers that arrive when, and in the order, a test wants.
 * `questions` keeps a copy of the operations sent through `asking`; AnswerRanking and Answer pick
 * one, remove it and pass the response back with its id. Shown then gives the visible rows as one
 * line of text. What is left in questions.Sent are the open requests, so an empty list proves that
 * the screen is waiting for nothing.
 */
#include "engine/ui/Label.h"
#include "items/ItemsUiFixture.h"
#include "items/operations/moving/GetEquipmentForAccountOperation.h"
#include "meta/account/AccountEvents.h"
#include "meta/operations/GetLeaderboardTopOperation.h"
#include "net/rpc/RpcConnectionId.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/social/LeaderboardController.h"
#include "ui/social/UiLeaderboardManager.h"

namespace ui {

using items::LeaderboardType;

// Keeps the screen's requests until the test answers them.
class LeaderboardTest : public ItemsUiTest {
 protected:
  LeaderboardTest() {
    account.Account.SetAccountId(core::UniqueId::New());
    asking.SetLocalConnectionId(net::RpcConnectionId::Empty());
    engine::ScopeBuilder b(services.get());
    b.Instance(manager);
    b.Instance(texts);
    b.Instance(design.Templates).As<items::IItemTemplatesRepository>();
    b.Instance(design.Constants).As<items::IGameplayConstantsDataRepository>();
    shelter = b.Build();
    screen = engine::Instantiate(app.LoadTemplate("UI/Screens/LeaderboardView"), &uiManager.BaseCanvas().Object())
                 ->FindBelow<LeaderboardController>();
    InjectScreen(*shelter, screen->Object());
    screen->InitializeFrom({.DataProvider = dataProvider,
                            .AccountContext = *accountContext,
                            .Equipment = account.Loadout,
                            .Inventory = *account.StashItem->Container(),
                            .ItemsCache = itemsCache});
    screen->SetVisible(true);
    // Lets the first request go out: the tests can answer KilledEntities without selecting it.
    PassAll();
  }
  // Runs before the members are destroyed, several of which the screen was initialized with.
  ~LeaderboardTest() override { screen->Shutdown(); }

  // Answers the first open request for this ranking.
  void AnswerRanking(LeaderboardType type, std::vector<items::LeaderboardTopProjection> top) {
    const auto response = std::make_shared<meta::GetLeaderboardTopOperationResponse>();
    // Without a Value and a RatingNumber the player's own row reads "-- me 0 ".
    response->MyRating = {.AccountId = account.Account.GetId(), .Nickname = "me"};
    response->Top = std::move(top);
    Answer<meta::GetLeaderboardTopOperationRequest>(response, [type](const auto& r) { return r.Type == type; });
  }
  template <class TRequest, class Condition>
  void Answer(const std::shared_ptr<items::AbstractItemOperation>& response, Condition condition) {
    for (auto question = questions.Sent.begin(); question != questions.Sent.end(); ++question) {
      const auto* request = dynamic_cast<const TRequest*>(question->get());
      if (!request || !condition(*request)) continue;
      // The id ties the answer to its request. It is copied before the erase, which destroys the
      // request.
      response->OperationId = request->OperationId;
      questions.Sent.erase(question);
      asking.ReceiveOperation(response, net::RpcConnectionId::Empty());
      return PassAll();
    }
    // FAIL leaves only this function; the test itself goes on.
    FAIL() << "the screen has sent no such request";
  }
  // Pass doesn't drive `asking`, so the two take turns. Several rounds leave time for an answer
  // that leads to another request, as a ranking leads to one for a player's equipment.
  void PassAll() {
    for (int i = 0; i < 5; ++i) {
      asking.Update(0.02f);
      Pass(0.04);
    }
  }
  void Select(size_t ranking) {
    screen->Object().FindChild("Toggles")->Child(ranking).FindBelow<ButtonController>()->Click();
    PassAll();
  }
  // The rows from top to bottom, with a line before the player's own row.
  std::string Shown() const {
    std::string text;
    for (const auto* row : screen->Object().FindAllBelow<LeaderboardEntryView>()) {
      if (!row->Object().IsActiveInHierarchy()) continue;
      // An empty label adds just its space, so an own row without data reads as "|" and four
      // spaces.
      if (row->Object().Name() == "Own") text += "| ";
      for (const char* part : {"Place", "Name", "Score"})
        text += row->Object().FindChild(part)->Find<engine::Label>()->Text() + " ";
    }
    return text;
  }

  struct Questions final : core::IOperationSender {
    std::vector<std::unique_ptr<core::AbstractOperation>> Sent;
    void Send(const core::AbstractOperation& operation, const core::ConnectionIdPtr&) override {
      // The operation is only lent for the call, so a deep copy is stored.
      Sent.push_back(engine::DeepCopy(operation));
    }
  };

  meta::TestDesignData& design = meta::TestDesignData::Get();
  Questions questions;
  // The order of these members matters: context, data provider, operation context, processor and
  // manager are built one from another.
  std::shared_ptr<meta::AccountContext> accountContext = account.MakeContext(false);
  meta::ItemsOperationContextDataProvider dataProvider{*accountContext, design};
  items::ItemsOperationContext askingContext{dataProvider, account.Items, questions, events};
  items::NonAuthoritativeItemsOperationProcessor asking{askingContext};
  UiLeaderboardManager manager{asking, design.Templates, design.Equipments, events};
  LocalizationHelper texts{design.Templates, design.Foundations};
  ItemsProviderCache itemsCache{account.ItemsProvider, false, account.Items};
  std::unique_ptr<engine::Scope> shelter;
  LeaderboardController* screen = nullptr;
};

TEST_F(LeaderboardTest, LateAnswersAreDropped) {
  const items::LeaderboardTopProjection me = {.AccountId = account.Account.GetId(), .Value = 5, .Nickname = "me"};
  Select(1);
  // This answers the ranking that Select(1) has left, so it must not appear. It is kept all the
  // same: Select(0) later shows its two rows without a new request.
  AnswerRanking(LeaderboardType::KilledEntities, {me, me});
  EXPECT_EQ(Shown(), "|    ");
  AnswerRanking(LeaderboardType::DistancePassed, {me});
  EXPECT_EQ(Shown(), "-- me 5 | -- me 0 ");
  Select(0);  // this ranking is already loaded
  EXPECT_EQ(Shown(), "-- me 5 -- me 5 | -- me 0 ");
  EXPECT_TRUE(questions.Sent.empty());  // no request for the player's equipment, either

  // Both rankings were loaded, so the one new request shows that a changed nickname makes kept
  // answers invalid.
  events.Publish(meta::AccountNicknameChangedEventArgs());
  PassAll();
  Select(1);
  EXPECT_EQ(questions.Sent.size(), 1u);
}

TEST_F(LeaderboardTest, ShowsTheEquipmentOfOtherPlayers) {
  const core::UniqueId other = core::UniqueId::New();
  // The nickname looks like markup and has to reach the label unchanged. The ranking alone doesn't
  // end the loading: that takes the answer about this player's equipment.
  AnswerRanking(LeaderboardType::KilledEntities,
                {{.AccountId = other, .Value = 9, .Nickname = "<b>", .RatingNumber = 1}});
  EXPECT_EQ(Shown(), "1 <b> 9 | -- me 0 ");
  EXPECT_TRUE(screen->Object().FindChild("Loading")->IsActiveSelf());
  Answer<items::GetEquipmentForAccountOperationRequest>(
      std::make_shared<items::GetEquipmentForAccountOperationResponse>(),
      [other](const auto& request) { return request.AccountId == other; });
  EXPECT_FALSE(screen->Object().FindChild("Loading")->IsActiveSelf());

  Select(1);
  // An empty ranking brings up the object "Nobody", but the player's own row remains.
  AnswerRanking(LeaderboardType::DistancePassed, {});
  EXPECT_TRUE(screen->Object().FindChild("Nobody")->IsActiveInHierarchy());
  EXPECT_EQ(Shown(), "| -- me 0 ");
}

TEST(LeaderboardEntryViewData, SelectedComesBeforeOwn) {
  using Style = LeaderboardEntryViewData::Style;
  LeaderboardEntryViewData row;
  row.OwnEntry.OnNext(true);
  EXPECT_EQ(row.PanelStyle.Value(), Style::Own);
  row.SetSelected(true);
  EXPECT_EQ(row.PanelStyle.Value(), Style::Selected);
  // Losing the selection has to bring back Own, so being selected must not overwrite whose row it
  // is.
  row.SetSelected(false);
  EXPECT_EQ(row.PanelStyle.Value(), Style::Own);
}

}  // namespace ui
