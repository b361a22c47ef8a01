#include <vector>

#include "OperationsFixture.h"
#include "core/events/NetworkProblems.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/ManualClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/operations/processing/BaseContinuousOperation.h"
#include "items/operations/processing/CompositeOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

namespace {

using engine::LogCapture;
using engine::LogLevel;
using Steps = std::vector<std::string>;

// Steps on both sides, such as "client +1", "server +1" and "undone 1" for operation 1.
Steps _steps;

// An operation that only records its steps.
class Step final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(Step)
  Step() = default;
  explicit Step(int32_t number, bool isRefused = false) : Number(number), IsRefused(isRefused) {}

  int32_t Number = 0;
  bool IsRefused = false;     // the server refuses the operation
  bool IsImpossible = false;  // from now on, the operation fails on the client
  core::UniqueId TouchedId;
  bool SkipCanExecute = false;
  std::optional<int32_t> AccessOverride;

  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return !IsImpossible && Note("client +", true);
  }
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return Note("undone ", true); }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    if (SkipCanExecute || AccessOverride) ErrorCode = ErrorCodes::NotCompatibleItems;
    return Respond(Note(SkipCanExecute || AccessOverride ? "tricked " : "server +", !IsRefused));
  }

 private:
  bool Note(const std::string& what, bool result) const {
    _steps.push_back(what + std::to_string(Number));
    return result;
  }
};

void Step::Describe(engine::TypeBuilder<Step>& t) {
  t.TypeId("Step").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("Number", &Step::Number).Key(2);
  t.Field("IsRefused", &Step::IsRefused).Key(3);
  t.Field("TouchedId", &Step::TouchedId).Key(4);
  t.Field("SkipCanExecute", &Step::SkipCanExecute).Key(5);
  t.Field("AccessOverride", &Step::AccessOverride).Key(6);
}

// An operation that only servers may start.
class ServerStep final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(ServerStep)
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    _steps.push_back("repeated");
    return true;
  }
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    _steps.push_back("started");
    return Succeeded();
  }
};

void ServerStep::Describe(engine::TypeBuilder<ServerStep>& t) {
  t.TypeId("ServerStep").Base<AbstractItemOperation>().Layout(2);
}

// A continuous operation that counts its actions.
class Work final : public BaseContinuousOperation {
 public:
  ENGINE_TYPE(Work)
  struct FinishConfirmation final : AbstractFinishConfirmation {
    ENGINE_TYPE(FinishConfirmation)
    int32_t Done = 0;
  };

  // A result that the type registry doesn't know, so it can't be sent.
  struct Secret final : AbstractFinishConfirmation {
    ENGINE_TYPE(Secret)
  };

  static constexpr int32_t kTooMany = 99;  // a number of actions at which servers throw an exception
  static constexpr int32_t kSecret = 98;   // a number of actions after which servers can't send the result

  Work() = default;
  Work(int32_t actions, float duration) : Actions(actions), Duration(duration) {}

  int32_t Actions = 1;
  float Duration = 1;  // seconds for each action
  int32_t Done = 0;
  int32_t Confirmed = -1;
  bool IsImpossible = false;  // from now on, the operation fails on the client

  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }

 protected:
  bool BeforeStart(ItemsOperationContext&, const core::ConnectionIdPtr&, bool isAuthority) override {
    SetActionsToDo(Actions);
    return isAuthority ? Actions > 0 : !IsImpossible;
  }
  std::optional<float> GetActionDuration(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return Duration > 0 ? std::optional(Duration) : std::nullopt;
  }
  bool ExecuteOneTime(ItemsOperationContext&, const core::ConnectionIdPtr&, bool isAuthority) override {
    if (isAuthority && Actions == kTooMany) throw std::runtime_error("exhausted");
    return ++Done > 0;
  }
  ItemOperationPtr CreateFinishConfirmation(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    if (Actions == kSecret) return std::make_shared<Secret>();
    auto confirmation = std::make_shared<FinishConfirmation>();
    confirmation->Done = Done;
    return confirmation;
  }
  bool ApplyFinishConfirmation(ItemsOperationContext&, const AbstractFinishConfirmation& confirmation,
                               const core::ConnectionIdPtr&) override {
    const auto* own = engine::As<FinishConfirmation>(&confirmation);
    if (own) Confirmed = own->Done;
    return own;
  }
};

void Work::Describe(engine::TypeBuilder<Work>& t) {
  t.TypeId("Work").Base<BaseContinuousOperation>().Mark(core::kSentByClients);
  t.Field("Actions", &Work::Actions).Key(3);
  t.Field("Duration", &Work::Duration).Key(4);
}

void Work::FinishConfirmation::Describe(engine::TypeBuilder<Work::FinishConfirmation>& t) {
  t.TypeId("Work.FinishConfirmation").Base<AbstractFinishConfirmation>();
  t.Field("Done", &Work::FinishConfirmation::Done).Key(2);
}

void Work::Secret::Describe(engine::TypeBuilder<Work::Secret>& t) {
  t.Base<AbstractFinishConfirmation>();
}

class Steps3 final : public CompositeOperation {
 public:
  ENGINE_TYPE(Steps3)
  explicit Steps3(int32_t refused = 0) : _refused(refused) {}

 protected:
  bool CollectOperations(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    for (int32_t i = 1; i <= 3; ++i) {
      auto step = std::make_shared<Step>(i, i == _refused);
      step->ErrorCode = static_cast<ErrorCodes>(i);
      AddOperation(std::move(step));
    }
    return true;
  }
  void OnSuccess(ItemsOperationContext&, const core::ConnectionIdPtr&) override { _steps.push_back("success"); }
  void OnFail(ItemsOperationContext&, const core::ConnectionIdPtr&) override { _steps.push_back("fail"); }

 private:
  int32_t _refused;
};

void Steps3::Describe(engine::TypeBuilder<Steps3>& t) {
  t.Base<CompositeOperation>();
}

class ProcessorTest : public OperationsTest {
 protected:
  static void SetUpTestSuite() {
    engine::TypeRegistry::Shared().Add<Step, ServerStep, Work, Work::FinishConfirmation>();
  }
  ProcessorTest() {
    _steps.clear();
    client.Events.Subscribe<core::CommonNetworkProblemEventArgs>([this](const auto&) { ++problems; }, this);
  }
  int Problems() {
    client.Events.Update();
    return problems;
  }

  int problems = 0;
};

}  // namespace

TEST_F(ProcessorTest, AppliesOperationsAtOnceAndSendsOneAtATime) {
  SetDelay(0.5f);
  int confirmed = 0;
  for (int32_t i = 1; i <= 2; ++i)
    clientProcessor.Execute(std::make_shared<Step>(i), [&](const Result& result) { confirmed += result.Success; });
  EXPECT_EQ(_steps, (Steps{"client +1", "client +2"}));
  Pass(0.9f);
  EXPECT_EQ(_steps, (Steps{"client +1", "client +2", "server +1"}));
  Pass(2);
  EXPECT_EQ(_steps, (Steps{"client +1", "client +2", "server +1", "server +2"}));
  EXPECT_EQ(confirmed, 2);
}

TEST_F(ProcessorTest, RefusalRevertsAllLaterOperations) {
  std::vector<std::string> callbacks;
  for (int32_t i = 1; i <= 3; ++i)
    clientProcessor.Execute(std::make_shared<Step>(i, i == 1), [&, i](const Result& result) {
      callbacks.push_back(std::to_string(i) + (result.Success ? " done" : " refused"));
      // A callback may start the next operation.
      clientProcessor.Execute(std::make_shared<Step>(4));
    });
  Pass(1);
  EXPECT_EQ(_steps, (Steps{"client +1", "client +2", "client +3", "server +1", "undone 3", "undone 2", "undone 1",
                           "client +4", "server +4"}));
  EXPECT_EQ(callbacks, (std::vector<std::string>{"1 refused"}));
  EXPECT_EQ(Problems(), 0);
}

TEST_F(ProcessorTest, ReappliesPendingOperationsOnANewState) {
  SetDelay(0.5f);
  for (int32_t i = 1; i <= 2; ++i) clientProcessor.Execute(std::make_shared<Step>(i));
  Pass(0.1f);  // operation 1 is underway to the server
  _steps.clear();
  clientProcessor.ApplyState([] { _steps.push_back("state"); });
  EXPECT_EQ(_steps, (Steps{"undone 2", "undone 1", "state", "client +1", "client +2"}));
}

TEST_F(ProcessorTest, RepeatsOperationsStartedByTheServer) {
  SetDelay(0.3f);
  clientProcessor.Execute(std::make_shared<Step>(1));
  serverProcessor.Execute(std::make_shared<ServerStep>(), {}, server.Player(kMe).Connection);
  Pass(1);
  // The client repeats the server's operation before its own, which was still underway: the server's order.
  EXPECT_EQ(_steps, (Steps{"client +1", "started", "undone 1", "repeated", "client +1", "server +1"}));
  EXPECT_EQ(Problems(), 0);
}

TEST_F(ProcessorTest, RefusesForbiddenClientOperations) {
  LogCapture log;
  const core::UniqueId othersBag = Equip(Bag, kOther, BackpackSlot);
  const core::UniqueId othersStones = Put(Stones, othersBag, {0, 0});

  SuccessItemOperationResponse response;
  EXPECT_TRUE(IsRefusal(SendToServer(response).get()));
  ServerStep serverStep;
  EXPECT_TRUE(IsRefusal(SendToServer(serverStep).get()));
  for (const core::UniqueId& id : {othersStones, server.Player(kOther).Loadout->Id()}) {
    Step step(1);
    step.TouchedId = id;
    EXPECT_TRUE(IsRefusal(SendToServer(step).get()));
  }
  EXPECT_EQ(_steps, Steps());
  // A cancellation that comes too late gets no answer.
  EXPECT_FALSE(SendToServer(*CancelContinuousItemOperationRequest::Create(7)));

  world.DeadPlayers = {kOther};
  Step loot(2);
  loot.TouchedId = othersStones;
  loot.SkipCanExecute = true;
  loot.AccessOverride = 3;
  const ItemOperationPtr answer = SendToServer(loot);
  ASSERT_TRUE(answer);
  EXPECT_FALSE(IsRefusal(answer.get()));
  EXPECT_EQ(_steps, (Steps{"server +2"}));

  server.Items.Find(othersBag)->Container()->SetInspected(false);
  loot.TouchedId = othersBag;
  EXPECT_TRUE(IsRefusal(SendToServer(loot).get())) << "a bag can't be taken before it was searched";
  server.Player(kMe).Statuses.Inspected = {othersBag};
  EXPECT_FALSE(IsRefusal(SendToServer(loot).get()));
}

TEST_F(ProcessorTest, ClientsCantFillTheLog) {
  engine::ManualClock clock;
  const LogCapture log;
  ServerStep forbidden;
  for (int i = 0; i < 1000; ++i) EXPECT_TRUE(IsRefusal(SendToServer(forbidden).get()));
  EXPECT_EQ(log.Count(LogLevel::Error, "Operation is not for clients to send"), 200);
  EXPECT_EQ(log.Count(LogLevel::Warn, "A client sends too many requests"), 1);
  clock.Advance(engine::Duration::FromSeconds(6));
  SendToServer(forbidden);
  EXPECT_EQ(log.Count(LogLevel::Error, "Operation is not for clients to send"), 201);
}

// --- Operations that take their time

TEST_F(ProcessorTest, CountsActionsWhateverTheTicks) {
  Work slow(3, 2), fast(3, 2), idle(3, 0);
  for (Work* work : {&slow, &fast, &idle}) work->BeforeStartLocally(client.Context, nullptr);
  for (int tick = 1; tick <= 6; ++tick) EXPECT_EQ(slow.UpdateLocally(1, client.Context, nullptr), tick == 6) << tick;
  EXPECT_TRUE(fast.UpdateLocally(7, client.Context, nullptr));
  EXPECT_EQ(fast.Done, 3);
  EXPECT_TRUE(idle.UpdateLocally(1, client.Context, nullptr));
  EXPECT_EQ(idle.Done, 0);
}

TEST_F(ProcessorTest, BothSidesWorkAndTheServerTellsTheResult) {
  for (const float delay : {0.0f, 0.3f}) {
    SetDelay(delay);
    const auto work = std::make_shared<Work>(3, 0.5f);
    EXPECT_TRUE(Execute(work).Success);
    EXPECT_EQ(work->Confirmed, 3);
  }
  // The operation ends before the client hears that it has begun.
  SetDelay(0.3f);
  const auto instant = std::make_shared<Work>(1, 0.01f);
  EXPECT_TRUE(Execute(instant).Success);
  EXPECT_EQ(instant->Confirmed, 1);
  EXPECT_FALSE(Execute(std::make_shared<Work>(0, 1.0f)).Success);
  EXPECT_EQ(Problems(), 0);
}

TEST_F(ProcessorTest, TheServerGoesOnAfterAnOperationThatBreaksDown) {
  int ended = 0;
  server.Events.Subscribe<ContinuousOperationFinishedEventArgs>([&](const auto&) { ++ended; }, this);
  for (const int32_t actions : {Work::kTooMany, Work::kSecret}) {
    LogCapture log;
    ended = 0;
    EXPECT_FALSE(Execute(std::make_shared<Work>(actions, 0.01f)).Success);
    EXPECT_EQ(log.Count(LogLevel::Error, "Can't go on with operation"), 1) << log.Text();
    EXPECT_GT(ended, 0);
    EXPECT_TRUE(Execute(std::make_shared<Work>(1, 0.5f)).Success);
    EXPECT_EQ(Problems(), 0);
  }
}

// The result of the first operation makes the second impossible on the client. The second is underway already, so the
// server decides.
TEST_F(ProcessorTest, LeavesSentOperationsToTheServer) {
  for (const bool isRefused : {true, false}) {
    _steps.clear();
    SetDelay(0.3f);
    clientProcessor.Execute(std::make_shared<Work>(1, 1.0f));
    Pass(1.4f);
    const auto step = std::make_shared<Step>(1, isRefused);
    std::vector<bool> answers;
    clientProcessor.Execute(step, [&](const Result& result) { answers.push_back(result.Success); });
    Pass(0.1f);
    step->IsImpossible = true;
    Pass(1);
    EXPECT_EQ(_steps, (Steps{"client +1", "undone 1", "server +1"}));
    EXPECT_EQ(answers, std::vector{false});
    EXPECT_EQ(Problems(), isRefused ? 0 : 1);
  }
}

// The start and the end of the work are told together, when the client has already given it up.
TEST_F(ProcessorTest, ForgetsWorkThatHasBecomeImpossible) {
  SetDelay(0.3f);
  const auto work = std::make_shared<Work>(1, 0.01f);
  std::vector<bool> answers;
  clientProcessor.Execute(work, [&](const Result& result) { answers.push_back(result.Success); });
  serverProcessor.Execute(std::make_shared<ServerStep>(), {}, server.Player(kMe).Connection);
  Pass(0.1f);
  work->IsImpossible = true;
  Pass(1);
  EXPECT_EQ(answers, std::vector{false});
  EXPECT_EQ(Problems(), 0);
  EXPECT_TRUE(Execute(std::make_shared<Work>(1, 0.5f)).Success);
}

TEST_F(ProcessorTest, RunsOneContinuousOperationThatCanBeCancelled) {
  SetDelay(0.2f);
  const auto work = std::make_shared<Work>(10, 0.5f);
  int ended = 0;
  clientProcessor.Execute(work, [&](const Result& result) { ended += result.Success; });
  EXPECT_EQ(Execute(std::make_shared<Work>(1, 1.0f)).ErrorInfo, ErrorCodes::ContinuousOperationAlreadyInProgress);
  Pass(2);
  // Only a cancellation request ends the work, not a different operation with the same id.
  Step step(1);
  step.OperationId = work->OperationId;
  const ItemOperationPtr answer = SendToServer(step);
  ASSERT_TRUE(answer);
  EXPECT_FALSE(IsRefusal(answer.get()));
  EXPECT_TRUE(serverProcessor.HasContinuousOperationInProgress(kMe, work->OperationId));
  clientProcessor.Cancel(0, nullptr);
  Pass(1);
  EXPECT_EQ(ended, 1);
  EXPECT_GE(work->Confirmed, 5);
  EXPECT_LT(work->Confirmed, 7);
  EXPECT_FALSE(serverProcessor.HasContinuousOperationInProgress(kMe, work->OperationId));

  // The work is cancelled as soon as it was started, before the server knows of it.
  const auto unwanted = std::make_shared<Work>(10, 0.5f);
  clientProcessor.Execute(unwanted);
  clientProcessor.Cancel(0, nullptr);
  Pass(1);
  EXPECT_EQ(unwanted->Confirmed, 0);
  EXPECT_EQ(Problems(), 0);
}

TEST_F(ProcessorTest, ContinuousWorkWaitsForUnansweredOperations) {
  const auto work = std::make_shared<Work>(10, 0.1f);
  SetDelay(0.3f);
  clientProcessor.Execute(work);
  Pass(0.65f);
  const int32_t done = work->Done;
  EXPECT_GT(done, 0);
  clientProcessor.Execute(std::make_shared<Step>(1));
  Pass(0.25f);
  EXPECT_EQ(work->Done, done);
  Pass(2);
  EXPECT_EQ(work->Confirmed, 10);
  EXPECT_EQ(Problems(), 0);
}

TEST_F(ProcessorTest, WaitsForTheCharacter) {
  world.HasStartedContinuousOperations = false;
  const auto work = std::make_shared<Work>(1, 0.5f);
  work->BlockTillPreparationFinished = true;
  clientProcessor.Execute(work);
  Pass(2);
  EXPECT_EQ(work->TimePassed(), 0);
  world.HasStartedContinuousOperations = true;
  Pass(2);
  EXPECT_EQ(work->Confirmed, 1);
}

// --- Composite operations

TEST_F(ProcessorTest, StepsSucceedTogetherOrNotAtAll) {
  Steps3 refused(2);
  EXPECT_TRUE(IsRefusal(refused.ExecuteAuthoritative(server.Context, nullptr).get()));
  EXPECT_EQ(_steps, (Steps{"server +1", "server +2", "undone 1", "fail"}));
  EXPECT_EQ(refused.ErrorCode, static_cast<ErrorCodes>(2));

  _steps.clear();
  Steps3 done;
  EXPECT_TRUE(done.ExecuteLocally(server.Context, nullptr));
  EXPECT_TRUE(done.RevertLocally(server.Context, nullptr));
  EXPECT_EQ(_steps, (Steps{"client +1", "client +2", "client +3", "success", "undone 3", "undone 2", "undone 1"}));
  _steps.clear();
  refused.ExecuteLocally(server.Context, nullptr);
  EXPECT_EQ(_steps, (Steps{"client +1", "client +2", "client +3", "success"})) << "a new attempt begins with new steps";
  done.Dispose();
  EXPECT_TRUE(done.RevertLocally(server.Context, nullptr));
}

}  // namespace items
