/*
 * Drives an OperationProcessor over a transport that hands its own messages back, so that Send
 * followed by Update makes a full round trip. Other tests put raw MessagePack bytes straight into
 * the transport's queue to see how Update copes with input that Send would not produce. The
 * operation classes differ in one trait each: the client mark, a handler, a MessagePack form or
 * their registration. Results are read from the string the handlers append to, from the captured
 * log and from the number of disconnects.
 */
#include <deque>
#include <functional>
#include <string>

#include <gtest/gtest.h>

#include "core/Register.h"
#include "core/serial/Serializer.h"
#include "core/wire/ITransport.h"
#include "core/wire/OperationProcessor.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/ManualClock.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

using engine::LogCapture;
using engine::LogLevel;
using Bytes = std::vector<uint8_t>;

// Its MessagePack form is an array whose first element is the list of magazines, so one magazine
// of 5 rounds is 0x91 0x91 0x05.
class Reload : public AbstractOperation {
 public:
  ENGINE_TYPE(Reload)
  std::vector<int32_t> Magazines;
};
void Reload::Describe(engine::TypeBuilder<Reload>& t) {
  t.TypeId("Reload").Base<AbstractOperation>().Mark(kSentByClients);
  t.Field("Magazines", &Reload::Magazines).Key(0);
}

// Inherits from a class that has both a handler and the client mark, to show that neither carries
// over to it.
class FastReload final : public Reload {
 public:
  ENGINE_TYPE(FastReload)
};
void FastReload::Describe(engine::TypeBuilder<FastReload>& t) {
  t.TypeId("FastReload").Base<Reload>().Layout(1);
}

// Registered and serializable, but without the mark for operations sent by clients.
class Wave final : public AbstractOperation {
 public:
  ENGINE_TYPE(Wave)
};
void Wave::Describe(engine::TypeBuilder<Wave>& t) {
  t.TypeId("Wave").Base<AbstractOperation>().Layout(0);
}

// A class without a MessagePack form, though its base class has such a form.
class Purchase final : public Reload {
 public:
  ENGINE_TYPE(Purchase)
  int32_t Price = 0;
};
void Purchase::Describe(engine::TypeBuilder<Purchase>& t) {
  t.TypeId("Purchase").Base<Reload>();
  t.Field("Price", &Purchase::Price);
}

// Left out of SetUpTestSuite on purpose, so that sending it must fail.
class Unregistered final : public AbstractOperation {
 public:
  ENGINE_TYPE(Unregistered)
};
void Unregistered::Describe(engine::TypeBuilder<Unregistered>& t) {
  t.TypeId("Unregistered").Base<AbstractOperation>().Layout(0);
}

// A transport that returns all messages to their sender.
class Loopback final : public ITransport {
 public:
  std::deque<Bytes> Messages;
  int Disconnects = 0;

  void Send(std::span<const uint8_t> data, const ConnectionIdPtr&) override {
    Messages.emplace_back(data.begin(), data.end());
  }
  // Hands messages out in the order they were sent; false means that the queue is empty.
  bool Receive(Bytes& data, ConnectionIdPtr&) override {
    if (Messages.empty()) return false;
    data = std::move(Messages.front());
    Messages.pop_front();
    return true;
  }
  // Counts the call but keeps the queue, so messages that are still waiting can be received after
  // a disconnect.
  void Disconnect(const ConnectionIdPtr&) override { ++Disconnects; }
};

struct ReloadHandler final : GenericOperationHandler<Reload> {
  std::function<void(const Reload&)> Act;
  void HandleOperation(const Reload& operation, const ConnectionIdPtr&) override { Act(operation); }
};

// Builds a message as it travels: 0xCD announces a 16-bit unsigned integer in MessagePack, then
// follows the type id with its high byte first, then the body. An id of 0x1234 gives CD 12 34.
Bytes WithId(std::string_view typeId, const Bytes& rest) {
  const uint16_t id = engine::TypeRegistry::ComputeId(typeId);
  Bytes bytes = {0xCD, static_cast<uint8_t>(id >> 8), static_cast<uint8_t>(id)};
  bytes.insert(bytes.end(), rest.begin(), rest.end());
  return bytes;
}

class OperationProcessorTest : public testing::Test {
 protected:
  // Runs once for the whole suite, because the registry is shared by the process.
  static void SetUpTestSuite() {
    RegisterTypes(engine::TypeRegistry::Shared());
    engine::TypeRegistry::Shared().Add<Reload, FastReload, Wave, Purchase>();
  }

  LogCapture log;
  Loopback transport;
  MessagePackSerializer serializer;
  OperationProcessor processor{transport, serializer};
  std::string calls;
};

}  // namespace

TEST_F(OperationProcessorTest, HandsOperationsToTheHandlersOfTheirExactClass) {
  ReloadHandler first, second;
  first.Act = [&](const Reload& reload) {
    calls += "first " + std::to_string(reload.Magazines.at(1)) + ", ";
    // A handler may remove itself while it is being called; the second handler must still get the
    // same message.
    processor.UnregisterOperationHandler(first);
  };
  second.Act = [&](const Reload&) { calls += "second, "; };
  processor.RegisterOperationHandler(first);
  processor.RegisterOperationHandler(second);
  // Registering a handler again adds nothing: the single removal above is enough to silence it.
  processor.RegisterOperationHandler(first);

  Reload reload;
  reload.Magazines = {30, 12};
  processor.Send(reload, nullptr);
  processor.Send(FastReload(), nullptr);
  processor.Send(reload, nullptr);
  processor.Update();
  // The first reload reaches both handlers, the FastReload reaches none, and the last reload finds
  // just the second handler.
  EXPECT_EQ(calls, "first 12, second, second, ");
  EXPECT_EQ(log.Count(LogLevel::Error, "Unhandled operation type FastReload"), 1) << log.Text();
}

TEST_F(OperationProcessorTest, NoMessageHoldsUpTheNext) {
  // Time stands still until Advance, so all messages of the first Update fall into one period of
  // error logging.
  engine::ManualClock clock;
  ReloadHandler handler;
  handler.Act = [&](const Reload& reload) {
    calls += std::to_string(reload.Magazines.size()) + " ";
    if (reload.Magazines.size() == 1) throw std::runtime_error("jammed");
  };
  processor.RegisterOperationHandler(handler);

  // The first eight messages can't be read and the ninth makes the handler throw. The last three
  // reach the handler, with 1, 0 and 2 magazines. 0x91 opens an array of one element and 0x92 an
  // array of two, so in the last message 0x07 is an extra field that is skipped.
  transport.Messages = {
      WithId("Wave", Bytes(1'000'000, 0x91)),            // arrays nested a million times
      WithId("Reload", Bytes(1'000'000, 0x91)),          //
      WithId("Purchase", {0x91, 0x05}),                  // no MessagePack form
      WithId("CleanMessagesFromNpc", {0x90}),            // not an operation
      WithId("Reload", {0xC0}),                          // null
      {0xCD, 0xFF, 0xFF},                                // an unknown id
      {0xC0},                                            // no id at all
      {},                                                //
      WithId("Reload", {0x91, 0x91, 0x05}),              // the handler throws
      WithId("Reload", {0x91, 0xC0}),                    // a null list counts as an empty list
      WithId("Reload", {0x92, 0x92, 0x05, 0x06, 0x07}),  // more fields, from a newer program
  };
  processor.Update();
  EXPECT_EQ(calls, "1 0 2 ");
  EXPECT_EQ(log.Count(LogLevel::Error, "Received not an operation"), 1) << log.Text();
  clock.Advance(engine::Duration::FromSeconds(5));
  processor.Update();
  // Nine messages failed, the one with the throwing handler included. One was logged at once,
  // which leaves eight for the summary.
  EXPECT_EQ(log.Count(LogLevel::Error, "A peer has sent 8 more messages"), 1) << log.Text();

  transport.Messages = {WithId("Reload", {0x91, 0x91, 0x05})};
  processor.Update();
  // The first failure of the handler went into the summary, so this is the first one logged with
  // its type.
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't handle operation (Type=Reload)"), 1);
}

TEST_F(OperationProcessorTest, SendersOfRubbishAreDisconnected) {
  engine::ManualClock clock;
  // Two rounds of 400 bad messages, six seconds apart, are borne. 10,000 in one round end the
  // connection, with one call and not one for every further message.
  for (const auto& [count, disconnects] : {std::pair(400, 0), {400, 0}, {10'000, 1}}) {
    transport.Messages.assign(static_cast<size_t>(count), {0xC0});
    processor.Update();
    EXPECT_EQ(transport.Disconnects, disconnects);
    clock.Advance(engine::Duration::FromSeconds(6));
  }
  // One full error for each round: the pause between the rounds lets the next one be logged again.
  EXPECT_EQ(log.Count(LogLevel::Error, "Received not an operation"), 3);
}

TEST_F(OperationProcessorTest, ServersRejectOperationsNotMeantForClients) {
  const MessagePackSerializer ofClients(MessagePackSerializer::Source::Clients);
  OperationProcessor server(transport, ofClients);
  ReloadHandler handler;
  handler.Act = [&](const Reload&) { calls += "reload "; };
  server.RegisterOperationHandler(handler);
  // The Wave is well formed and registered, so it is refused for its missing mark alone; the
  // Reload behind it still arrives.
  transport.Messages = {WithId("Wave", {0x90}), WithId("Reload", {0x91, 0x91, 0x05})};
  server.Update();
  EXPECT_EQ(calls, "reload ");
  EXPECT_EQ(log.Count(LogLevel::Error, "Received not an operation (Reason=Clients don't send Wave)"), 1) << log.Text();
}

TEST_F(OperationProcessorTest, SendsNoPartOfAnUnserializableOperation) {
  EXPECT_THROW(processor.Send(Purchase(), nullptr), engine::Error);
  EXPECT_THROW(processor.Send(Unregistered(), nullptr), engine::Error);
  // Nothing may reach the transport before the whole operation has been serialized, or the
  // receiver would get a torn message.
  EXPECT_TRUE(transport.Messages.empty());
}

TEST(AbstractOperation, SentByClientsMarkIsNotInherited) {
  EXPECT_TRUE(CanBeSentByClients(Reload()));
  EXPECT_FALSE(CanBeSentByClients(FastReload()));
  EXPECT_FALSE(CanBeSentByClients(Wave()));
}

}  // namespace core
