/*
 * Checks which operations the manager runs for clients, what it answers, and how it waits for slow
 * ones. Small operation types count their runs, a fake shop manager can be told to fail, and a
 * context counts how often its events are processed. Run sends one operation as a client would and
 * returns the refusal code together with that last count. The asynchronous test goes around Run,
 * because its operation finishes when the test supplies the answer.
 */
#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/operations/ItemOperationManager.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

using items::ErrorCodes;
using items::ItemOperationPtr;

// --- Operations that only note that they ran

int _executed;
// The counters live outside the operations because Run creates those itself and doesn't hand them
// back.
int _disposed;

// The base class decides which checks of the manager apply, so the same body serves for a cheat
// and a purchase.
template <class Base>
class Counted : public Base {
 public:
  ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context, const core::ConnectionIdPtr&) override {
    ++_executed;
    EXPECT_FALSE(context.IsBattleSession());
    return nullptr;  // null means success
  }
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  void Dispose() override { ++_disposed; }
};

class Cheat final : public Counted<items::AbstractCheatOperation> {
 public:
  ENGINE_TYPE(Cheat)
};
void Cheat::Describe(engine::TypeBuilder<Cheat>& t) {
  t.Base<items::AbstractCheatOperation>().Mark(core::kSentByClients);
}

class Buy final : public Counted<items::AbstractShopItemOperationRequest> {
 public:
  ENGINE_TYPE(Buy)
};
void Buy::Describe(engine::TypeBuilder<Buy>& t) {
  t.Base<items::AbstractShopItemOperationRequest>().Mark(core::kSentByClients);
}

// Stays unfinished until the test sets Answer. Unlike Cheat and Buy it lacks the kSentByClients
// mark, so the manager has to refuse it when it comes from a client.
class AskMarket final : public items::AbstractItemOperation, public items::IExecuteAuthoritativeAsync {
 public:
  ENGINE_TYPE(AskMarket)
  engine::TaskSource<ItemOperationPtr> Answer;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return ExecuteAuthoritativeNotImplemented();
  }
  engine::Task<ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext&,
                                                           core::ConnectionIdPtr) override {
    return Answer.GetTask();
  }
};
void AskMarket::Describe(engine::TypeBuilder<AskMarket>& t) {
  t.Base<AbstractItemOperation>().Implements<items::IExecuteAuthoritativeAsync>();
}

class CountingContext final : public AccountContext {
 public:
  using AccountContext::AccountContext;
  int Processed = 0;
  // Counts and leaves the base class out, so no real event handling can change the outcome.
  void ProcessEvents() override { ++Processed; }
};

class TestShops final : public IServerShoppingManager {
 public:
  // The two flags fail different steps: without IsThere a purchase is refused, without
  // CanBeUpdated it still goes through.
  bool IsThere = true;
  bool CanBeUpdated = true;
  bool CheckShopsStateChanged(AccountContext&) override { return false; }
  void GetShops(AccountContext&) override {}
  bool ConfigureItemsManager(const core::UniqueId&, AccountContext&) override { return IsThere; }
  bool UpdateShop(const core::UniqueId&, AccountContext&) override { return CanBeUpdated; }
};

class ItemOperationManagerTest : public testing::Test {
 protected:
  // The counters are global and would otherwise carry over from one test to the next.
  ItemOperationManagerTest() { _executed = _disposed = 0; }

  // The error that the client gets, and whether the account's rules have processed the operation.
  template <class T>
  std::pair<std::optional<ErrorCodes>, bool> Run(bool cheatingEnabled = false) {
    context->Processed = 0;
    const engine::Task<ItemOperationPtr> task =
        manager.ExecuteClientOperationAsync(context, std::make_shared<T>(), cheatingEnabled, nullptr);
    // No frames are stepped here, so the operation has to finish within the call to have a result.
    const ItemOperationPtr response = task.Result();
    return {items::IsRefusal(response.get()) ? std::optional(response->ErrorCode) : std::nullopt,
            context->Processed == 1};
  }

  engine::LogCapture log;
  TestAccount account;
  TestShops shops;
  std::shared_ptr<CountingContext> context = account.MakeContext<CountingContext>();
  // Declared after shops, which it is built from; tests change the flags of shops later and expect
  // the manager to notice.
  ItemOperationManager manager{{}, {TestDesignData::Get(), shops, {}}};
};

}  // namespace

TEST_F(ItemOperationManagerTest, OpensShopsAndKeepsCheatsOut) {
  using Outcome = std::pair<std::optional<ErrorCodes>, bool>;
  // A refusal with the code None is still a refusal; success is the empty optional.
  EXPECT_EQ(Run<Cheat>(), Outcome(ErrorCodes::None, false));
  EXPECT_EQ(_executed, 0);
  EXPECT_EQ(Run<Cheat>(true), Outcome(std::nullopt, true));
  EXPECT_EQ(Run<Buy>(), Outcome(std::nullopt, true));
  shops.CanBeUpdated = false;
  EXPECT_EQ(Run<Buy>(), Outcome(std::nullopt, true)) << "a shop that can't be updated still sells";
  // One cheat and two purchases ran. The refused cheat adds neither to this count nor to the
  // disposed ones.
  EXPECT_EQ(_executed, 3);
  EXPECT_EQ(_disposed, 3);
  shops.IsThere = false;
  EXPECT_EQ(Run<Buy>(), Outcome(ErrorCodes::ShopOutdated, false));
  EXPECT_EQ(_executed, 3);
}

TEST_F(ItemOperationManagerTest, WaitsForServicesButNotForPretendingClients) {
  EXPECT_TRUE(Run<AskMarket>().first);
  engine::TestFrames frames;
  const auto operation = std::make_shared<AskMarket>();
  const auto task = manager.ExecuteItemOperationAsync(context, operation, false, nullptr);
  // The test gives up its own reference while the answer is pending. Whatever still held the
  // context after the end, such as the finished task, would make the last check fail.
  const std::weak_ptr<CountingContext> kept = std::exchange(context, nullptr);  // the player logs out
  frames.Step();
  EXPECT_FALSE(task.IsFinished());
  const ItemOperationPtr answer = items::SuccessItemOperationResponse::Create(3);
  operation->Answer.Set(answer);
  frames.Step();
  ASSERT_TRUE(task.IsFinished());
  EXPECT_EQ(task.Result(), answer);
  EXPECT_TRUE(kept.expired());
}

}  // namespace meta
