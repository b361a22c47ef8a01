/*
 * Checks how the player picks items to hand over, from the choice on the action list to the
 * request and its answer. Messages go round in memory: confirming makes the controller send a
 * request, the next update of the connection delivers it to the fixture, which notes the
 * quantities, and a test's answer takes the same way back. Nothing is delivered until the
 * connection is updated, so a test can look at the state between a request and its answer.
 */
#include <deque>

#include "ItemsUiFixture.h"
#include "core/serial/Serializer.h"
#include "core/wire/ITransport.h"
#include "core/wire/OperationProcessor.h"
#include "items/operations/moving/GetEquipmentForAccountOperation.h"
#include "meta/crafting/CraftProcesses.h"
#include "ui/hud/InteractiveObjectActionsListView.h"
#include "ui/items/screens/containers/PlaceItemsController.h"
#include "ui/items/screens/information/CraftProcessInteractionController.h"

namespace ui {

// Tests both sides at once: the test sends the client's messages back to the same processor, as the server's.
struct PlaceItemsTest : ItemsUiTest, core::ITransport, core::GenericOperationHandler<battle::PlaceItemRequest> {
  void Send(std::span<const uint8_t> data, const core::ConnectionIdPtr&) override {
    messages.emplace_back(data.begin(), data.end());
  }
  bool Receive(std::vector<uint8_t>& data, core::ConnectionIdPtr&) override {
    if (messages.empty()) return false;
    data = std::move(messages.front());
    messages.pop_front();
    return true;
  }
  // Adds to the quantities of earlier requests instead of replacing them. Sends no answer; that is
  // left to the test.
  void HandleOperation(const battle::PlaceItemRequest& request, const core::ConnectionIdPtr&) override {
    for (const core::CountedUniqueId& item : request.DesiredItemsToPlace) units.push_back(item.Count);
  }

  PlaceItemsTest() {
    connection.RegisterOperationHandler<battle::PlaceItemRequest>(*this);
    // The connection is offered in this inner scope, from which `place` is injected; `selection`
    // gets by with the outer one.
    engine::ScopeBuilder b(services.get());
    b.Instance(connection);
    raid = b.Build();
    selection.InjectFrom(*services);
    place.InjectFrom(*raid);
    list.SetVisible(true);
  }
  // Runs while the scope and the connection still exist, as members are destroyed only after this
  // body.
  ~PlaceItemsTest() override { place.Shutdown(); }

  // Preselects all the items offered, so that Confirm can follow without a click on them. `count`
  // is the total wanted, which may be less than the stacks hold together.
  void Choose(std::vector<items::ItemPtr> items, int32_t count) {
    HudPlaceItemsInfo info{.ItemsForSelector = std::move(items), .RequiredItemCount = count};
    for (const items::ItemPtr& item : info.ItemsForSelector) info.PreselectedItems.push_back(item->Id());
    list.SetPlaceItems(std::move(info), {}, [this] { ++placed; });
    list.ShowPlaceItemsSelection();
  }
  // Updates the connection after the click, so a request that was sent is already in `units` on
  // return.
  void Confirm() {
    for (ButtonController* button : selection.Object().FindAllBelow<ButtonController>())
      if (button->Object().Name() == "Confirm") button->Click();
    connection.Update();
  }
  bool IsChoosing() const { return selection.Object().IsActiveInHierarchy(); }
  void Answer(bool confirmed) {
    battle::PlaceItemResponse response;
    response.Confirmed = confirmed;
    connection.Send(response, {});
    connection.Update();
  }

  core::MessagePackSerializer serializer;
  core::OperationProcessor connection{*this, serializer};
  std::deque<std::vector<uint8_t>> messages;
  std::unique_ptr<engine::Scope> raid;
  // The order of these members matters: `place` and `selection` are looked up below `list`, which
  // must exist by then.
  InteractiveObjectActionsListView& list =
      *engine::Instantiate(app.LoadTemplate("UI/Hud/ActionsList"), &uiManager.BaseCanvas().Object())
           ->Find<InteractiveObjectActionsListView>();
  PlaceItemsController& place = *list.Object().FindBelow<PlaceItemsController>();
  MultipleItemsSelectionController& selection = *list.Object().FindBelow<MultipleItemsSelectionController>();
  std::vector<int32_t> units;
  int placed = 0;
};

TEST_F(PlaceItemsTest, SendsNoMoreThanIsWanted) {
  std::vector<items::ItemPtr> rations;
  for (int32_t i = 0; i < 3; ++i) rations.push_back(PutInStash(meta::Ration, {i, 0}, 5).shared_from_this());
  Choose(rations, 12);
  EXPECT_TRUE(IsChoosing());
  EXPECT_TRUE(list.IsInputBlock());
  Confirm();
  // Three stacks of 5 hold 15, but 12 are wanted: two go whole and the last gives 12 - 10 = 2.
  EXPECT_EQ(units, (std::vector{5, 5, 2}));

  Answer(false);
  EXPECT_FALSE(IsChoosing());
  EXPECT_FALSE(list.IsInputBlock());
  list.ShowPlaceItemsSelection();  // the player may choose again after a refusal
  Confirm();
  Answer(true);
  EXPECT_FALSE(IsChoosing());
  // One refusal and one confirmation make one call, so a refusal doesn't count as placed.
  EXPECT_EQ(placed, 1);

  place.SetVisible(false);
  Answer(true);  // the answer comes after the screen has closed
  EXPECT_EQ(placed, 1);
}

// The request waits behind a refused one, so it never gets an answer.
TEST_F(PlaceItemsTest, TheInputComesBackWithoutAnAnswerFromAMachine) {
  items::Item& ration = PutInStash(meta::Ration, {0, 0}, 5);
  meta::CraftProcessDescription recipe;
  recipe.Inputs = {{ration.TemplateId(), 1}};
  list.SetCraftItems({.ItemForInteract = account.StashItem,
                      .PreselectedItems = {ration.shared_from_this()},
                      .Recipe = std::make_shared<const meta::CraftProcessDescription>(recipe)},
                     {}, {});
  list.Object().FindBelow<CraftProcessInteractionController>()->InjectFrom(*services);
  list.ShowPlaceItemsForCraftSelection();
  refusal = items::ErrorCodes::None;
  // Has to run before Confirm, so that the craft request finds this one ahead of it.
  processor.Execute(std::make_shared<items::GetEquipmentForAccountOperationRequest>());
  Confirm();
  EXPECT_TRUE(list.IsInputBlock());
  Pass();
  EXPECT_FALSE(list.IsInputBlock());
  EXPECT_FALSE(IsChoosing());
}

TEST_F(PlaceItemsTest, SendsNothingWhenAnItemIsGone) {
  items::Item& ration = PutInStash(meta::Ration, {0, 0}, 5);
  Choose({ration.shared_from_this()}, 5);
  account.Items.Remove(ration.Id());
  Confirm();
  // Confirm has updated the connection, so a request would have shown up here.
  EXPECT_TRUE(units.empty());
  EXPECT_FALSE(IsChoosing());
}

TEST_F(PlaceItemsTest, OffersTheChoiceAgainWhenNoAnswerCame) {
  items::Item& ration = PutInStash(meta::Ration, {0, 0}, 5);
  // `units` isn't cleared between the rounds and each request adds one entry, so the second round
  // must end with 2. It would stay at 1 if the unanswered request of the first round still barred
  // the way.
  for (const size_t requests : {1u, 2u}) {
    Choose({ration.shared_from_this()}, 5);
    Confirm();
    EXPECT_EQ(units.size(), requests);
    list.SetVisible(false);  // as when the connection is lost
    list.SetVisible(true);
  }
}

}  // namespace ui
