/*
 * Checks which game events a client operation may bring into an account, and how an event about an
 * opened shelter module is compared with a pattern. The first test sends each operation through
 * JSON and back, executes it against a test account and watches the account's event manager for
 * what comes out. The second runs a table of pattern and opened pairs.
 */
#include "core/events/GameEvents.h"
#include "engine/testing/LogCapture.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/Register.h"
#include "meta/api/ItemOperationApi.h"
#include "meta/events/TrustedEvents.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/operations/SendTrustedGameEventArgsOperation.h"
#include "metatest/TestAccountContext.h"

namespace meta {

TEST(SendTrustedGameEventArgsOperation, BringsOnlyTrustedEventsToTheAccount) {
  const engine::LogCapture log;
  RegisterTypes(engine::TypeRegistry::Shared());
  TestAccount account;
  const std::shared_ptr<AccountContext> accountContext = account.MakeContext();
  const auto context = ItemsOperationContextFactory::Create(*accountContext, TestDesignData::Get());
  std::vector<int32_t> closedWindows;
  // Counts deliveries of the untrusted event, so the test can tell a refusal from an event that
  // was refused and published all the same.
  int cleaned = 0;
  account.Events.Subscribe<UiWindowInteractEventArgs>(
      [&](const UiWindowInteractEventArgs& eventArgs) {
        if (eventArgs.InteractionType == UiWindowInteractionType::Close) closedWindows.push_back(eventArgs.WindowId);
      },
      &account);
  account.Events.Subscribe<core::CleanMessagesFromNpc>([&](const core::CleanMessagesFromNpc&) { ++cleaned; }, &account);

  const core::JsonAbstractionSerializer json(TestDesignData::Get().TypeResolver);
  const auto send = [&](std::shared_ptr<const core::GameEventArgs> eventArgs) {
    ExecuteItemOperationRequest request;
    request.ItemOperation = std::make_shared<SendTrustedGameEventArgsOperation>(std::move(eventArgs));
    // The operation executed is the one read back from JSON, so the event's type and members have
    // to survive the trip as well.
    const auto received = json.DeserializeObject<ExecuteItemOperationRequest>(json.SerializeObject(request));
    const items::ItemOperationPtr response = received.ItemOperation->ExecuteAuthoritative(*context, nullptr);
    // Queued events are handed out before the lambda returns, so the subscribers' results can be
    // checked right after each send.
    account.Events.ProcessEvents();
    return !items::IsRefusal(response.get());
  };
  EXPECT_TRUE(send(std::make_shared<UiWindowInteractEventArgs>(7, UiWindowInteractionType::Close)));
  EXPECT_EQ(closedWindows, std::vector{7});
  EXPECT_FALSE(send(std::make_shared<core::CleanMessagesFromNpc>()));
  // An operation that carries no event is refused like an untrusted one, without a crash.
  EXPECT_FALSE(send(nullptr));
  EXPECT_EQ(cleaned, 0);
}

TEST(ShelterModuleOpenedEventArgs, MatchesByModulesAndOrigin) {
  using Ids = std::vector<core::UniqueId>;
  const core::UniqueId a = core::UniqueId::New(), b = core::UniqueId::New();
  using enum ShelterTabId;
  // A member the pattern leaves unset asks for nothing: a bare Craft pattern accepts modules {a}
  // opened from Orders. A member that is set must be met, so {a} accepts {a, b} but not {b}, and
  // an origin of Orders rejects both a missing origin and Mailbox. An empty module list still
  // counts as set and does not match an opening without a list.
  const struct {
    ShelterModuleOpenedEventArgs pattern, opened;
    bool isMatched;
  } cases[] = {
      {{Craft, Ids{a}}, {Craft, Ids{a, b}}, true},
      {{Craft, Ids{a}}, {Craft, Ids{b}}, false},
      {{Craft, Ids{a}}, {Orders, Ids{a}}, false},
      {{Craft, Ids{}}, {Craft, std::nullopt}, false},
      {{Craft, std::nullopt}, {Craft, Ids{a}, Orders}, true},
      {{Craft, std::nullopt, Orders}, {Craft, std::nullopt}, false},
      {{Craft, std::nullopt, Orders}, {Craft, std::nullopt, Orders}, true},
      {{Craft, std::nullopt, Orders}, {Craft, std::nullopt, Mailbox}, false},
  };
  // The loop takes cases by reference because the address of c, less the start of the array, gives
  // the index printed on a failure.
  for (const auto& c : cases) EXPECT_EQ(c.pattern.IsMatched(c.opened), c.isMatched) << &c - cases;
  // An event of another type is simply no match.
  EXPECT_FALSE(ShelterModuleOpenedEventArgs().IsMatched(UiWindowInteractEventArgs()));
}

}  // namespace meta
