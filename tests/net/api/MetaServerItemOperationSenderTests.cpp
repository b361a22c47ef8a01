/*
 * Sends item and market operations to the test's web server and checks that the processor receives
 * an answer for them, also when the service reports an error or the login is lost. The fixture's
 * Send sets the operation's id, steps frames until Receiver holds an answer, and turns it into
 * text that a test can compare. InitializeFrom has to run before the first Send, as it tells the
 * sender where answers go.
 */
#include "SenderFixture.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"
#include "items/Register.h"
#include "items/operations/moving/RemoveFromParentOperation.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/Register.h"
#include "meta/market/MarketQueries.h"
#include "net/api/MetaServerItemOperationSender.h"
#include "net/rpc/RpcConnectionId.h"
#include "tests/items/operations/IdleProcessor.h"

namespace net {

namespace {

// The smallest concrete market request. Its method bodies just satisfy the base class; the tests
// use the type to reach the market's address.
class AskForPrice final : public meta::market::AbstractMarketOperationRequest {
 public:
  ENGINE_TYPE(AskForPrice)
  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  engine::Task<items::ItemOperationPtr> ExecuteAuthoritativeAsync(items::ItemsOperationContext&,
                                                                  core::ConnectionIdPtr) override {
    return {};
  }
};
void AskForPrice::Describe(engine::TypeBuilder<AskForPrice>& t) {
  t.TypeId("AskForPrice").Base<meta::market::AbstractMarketOperationRequest>();
}

// Derives from AbstractOperation directly and is no item operation, so the sender has to refuse
// it.
class NoItemOperation final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(NoItemOperation)
};
void NoItemOperation::Describe(engine::TypeBuilder<NoItemOperation>& t) {
  t.Base<core::AbstractOperation>();
}

// Keeps the answer that it receives.
class Receiver final : public items::IdleProcessor {
 public:
  items::ItemOperationPtr received;

  void ReceiveOperation(const items::ItemOperationPtr& operation, const core::ConnectionIdPtr& sender) override {
    // The answer must name a sender, but one whose entity is the empty one.
    EXPECT_TRUE(sender && RpcConnectionId::EntityOf(sender) == engine::Entity());
    received = operation;
  }
};

class MetaServerItemOperationSenderTest : public SenderFixture {
 protected:
  // The resolver needs these types to turn the "$t" numbers of the messages into classes and back.
  // AskForPrice belongs to neither assembly and is registered alone.
  MetaServerItemOperationSenderTest() {
    types.RegisterAssembly(items::RegisterTypes);
    types.RegisterAssembly(meta::RegisterTypes);
    types.RegisterType(AskForPrice::StaticType());
  }

  // Returns the class of the answer, and its error.
  std::string Send(items::AbstractItemOperation& operation) {
    // The prepared success answers carry the same id 7. Clearing the receiver makes the loop below
    // wait for a new answer; it ends only when one arrives.
    operation.OperationId = 7;
    receiver.received = nullptr;
    itemSender.Send(operation, nullptr);
    while (!receiver.received) frames.Step(0);
    EXPECT_EQ(receiver.received->OperationId, 7);
    return std::string(receiver.received->GetType().Name()) + " " + engine::EnumText(receiver.received->ErrorCode);
  }

  int reloads = 0;
  Receiver receiver;
  // The base class constructor has already made the sender, so both pointers are set here.
  MetaServerItemOperationSender itemSender{*metaService, *market};
};

const std::string kItems = "/meta-service/item-operation/execute-item-operation";
const std::string kMarket = "/market-service/market/execute-operation";

}  // namespace

TEST_F(MetaServerItemOperationSenderTest, EveryOperationGetsAnAnswer) {
  itemSender.InitializeFrom(receiver, [this] { ++reloads; });
  // Asked from the resolver, so the test doesn't depend on a particular type number.
  const std::string success = std::to_string(types.ResolveIdByType(items::SuccessItemOperationResponse::StaticType()));
  struct Case {
    bool isMarket;
    std::string answer;
    std::string received;
  };
  const std::string failed = "FailedItemOperationResponse None";
  // An item operation fails the same way for an empty answer and for an error. For the market the
  // code matters: 4 is a plain failure, while 1 and 3 report the market as unavailable and also
  // call the reload function.
  for (const Case& c :
       {Case{false, R"({"ItemOperation":{"$t":)" + success + R"(,"OperationId":7}})",
             "SuccessItemOperationResponse None"},
        {false, "{}", failed},
        {false, R"({"ErrorInfo":{"ErrorCode":3}})", failed},
        {true, R"({"Result":{"$t":)" + success + R"(,"OperationId":7}})", "SuccessItemOperationResponse None"},
        {true, "{}", failed},
        {true, R"({"ErrorInfo":{"ErrorCode":4}})", failed},
        {true, R"({"ErrorInfo":{"ErrorCode":1}})", "MarketUnavailableResponse ServiceUnavailable"},
        {true, R"({"ErrorInfo":{"ErrorCode":3}})", "MarketUnavailableResponse ServiceUnavailable"}}) {
    // Logging in again clears the recorded posts, so Posts().at(0) below belongs to this case.
    LogIn();
    Answer(c.isMarket ? kMarket : kItems, {{200, c.answer}});
    AskForPrice price;
    items::RemoveFromParentOperation remove;
    // The two arms have different classes. Casting one to the base gives both a common reference
    // type, and no operation is copied.
    items::AbstractItemOperation& operation = c.isMarket ? static_cast<items::AbstractItemOperation&>(price) : remove;
    EXPECT_EQ(Send(operation), c.received) << c.answer;
    const std::string type = std::to_string(types.ResolveIdByType(operation.GetType()));
    EXPECT_TRUE(Posts().at(0).Body.find("{\"$t\":" + type + ",\"OperationId\":7") != std::string::npos)
        << Posts()[0].Body;
  }

  // The market may have done what it was asked for. A question changes nothing.
  EXPECT_EQ(reloads, 2);
  // The market's last answer is repeated, so the question meets the same error as the case before
  // it, yet the count must stay at 2.
  meta::market::GetSlotsItemOperationRequest question;
  EXPECT_EQ(Send(question), "MarketUnavailableResponse ServiceUnavailable");
  EXPECT_EQ(reloads, 2);

  // A request that loses the login also fails the operations behind it in the queue.
  Answer(kItems, {{500}});
  // Receiver keeps the newest answer, so second's must have replaced first's when Send returns.
  // The check for id 7 there proves it, since Send gives that id to second.
  items::RemoveFromParentOperation first, second;
  itemSender.Send(first, nullptr);
  EXPECT_EQ(Send(second), failed);
}

TEST_F(MetaServerItemOperationSenderTest, RefusesOtherOperations) {
  // Before InitializeFrom there is nobody to answer, so Send throws. Afterwards the same operation
  // is merely logged as an error.
  EXPECT_THROW(itemSender.Send(NoItemOperation(), nullptr), engine::Error);
  itemSender.InitializeFrom(receiver, {});
  engine::LogCapture log;
  itemSender.Send(NoItemOperation(), nullptr);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "was called with operation of type NoItemOperation!"), 1) << log.Text();
}

}  // namespace net
