/*
 * Checks how objects become JSON, framed JSON, MessagePack and token payloads, and what readers do
 * with broken input. A TypeResolver maps type ids to classes, and the JSON serializers are built
 * on one, so types must be registered before polymorphic objects are read. Bad data yields false
 * or an empty optional, except in JsonAbstractionSerializer, which throws. Most expected errors
 * are counted in a LogCapture, created before the code that logs.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/JwtPayload.h"
#include "core/serial/Serializer.h"
#include "core/wire/AbstractOperation.h"
#include "engine/base/Encoding.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

using engine::LogCapture;
using engine::LogLevel;

// The one concrete operation read back through a pointer to its base, which shows whether a
// serializer keeps the class.
class Move : public AbstractOperation {
 public:
  ENGINE_TYPE(Move)
  int32_t Steps = 0;
};
void Move::Describe(engine::TypeBuilder<Move>& t) {
  t.TypeId("Move").Base<AbstractOperation>();
  t.Field("Steps", &Move::Steps).Key(0);
}

class Impostor : public AbstractOperation {
 public:
  ENGINE_TYPE(Impostor)
};
void Impostor::Describe(engine::TypeBuilder<Impostor>& t) {
  // The same id string as Move, on purpose, to make the two types clash.
  t.TypeId("Move").Base<AbstractOperation>();
}

// Has no type id, so it can be serialized as itself but not found through a TypeResolver.
struct Plain {
  ENGINE_RECORD(Plain)
  int32_t Count = 0;
};
void Plain::Describe(engine::TypeBuilder<Plain>& t) {
  t.Field("Count", &Plain::Count);
}

}  // namespace

TEST(TypeResolver, FirstTypeKeepsAnId) {
  LogCapture log;
  engine::TypeRegistry types;
  TypeResolver resolver(types);
  // The order matters: Move comes before Impostor and so keeps the id, while Impostor is left with
  // kNoId.
  resolver.RegisterAssembly([](engine::TypeRegistry& r) { r.Add<Move, Impostor, Plain>(); });
  resolver.RegisterType(Plain::StaticType());

  const uint16_t id = engine::TypeRegistry::ComputeId("Move");
  EXPECT_EQ(resolver.ResolveTypeById(id), &Move::StaticType());
  EXPECT_EQ(resolver.ResolveIdByType(Impostor::StaticType()), engine::TypeRegistry::kNoId);
  EXPECT_EQ(log.Count(LogLevel::Error, "Type Impostor is already registered. Type Move"), 1);
  // Plain is passed in twice, with the assembly and by itself, yet exactly one error is expected.
  EXPECT_EQ(log.Count(LogLevel::Error, "Type Plain doesn't have TypeId attribute"), 1);
}

TEST(JsonAbstractionSerializer, ReadsBothForms) {
  engine::TypeRegistry types;
  types.Add<Move>();
  const TypeResolver resolver(types);
  const std::string id = std::to_string(engine::TypeRegistry::ComputeId("Move"));
  const JsonAbstractionSerializer meta(resolver), design(resolver, JsonAbstractionSerializer::Form::DesignData);

  // The default form writes the id first and as a bare number; the next line shows that it also
  // reads the id as a string.
  EXPECT_EQ(meta.SerializeObject(Move()), "{\"$t\":" + id + ",\"Steps\":0}");
  using Operation = std::unique_ptr<AbstractOperation>;
  // The default form finds $t even behind other fields.
  EXPECT_TRUE(engine::As<Move>(meta.DeserializeObject<Operation>("{\"Steps\":1,\"$t\":\"" + id + "\"}").get()));
  EXPECT_TRUE(engine::As<Move>(design.DeserializeObject<Operation>("{\"$type\":\"" + id + "\",\"Steps\":1}").get()));
  // Design data uses $type instead, and it must be the first field: the same content in the other
  // order throws.
  EXPECT_THROW(design.DeserializeObject<Operation>("{\"Steps\":1,\"$type\":\"" + id + "\"}"), engine::JsonError);
}

TEST(JsonSerializer, FramesItsText) {
  LogCapture log;
  engine::TypeRegistry types;
  const TypeResolver resolver(types);
  const JsonSerializer serializer(resolver);

  const std::vector<uint8_t> bytes = serializer.Serialize(Plain());
  EXPECT_EQ(bytes, engine::ToFramedBytes("{\"Count\":0}"));
  // Starts with 7, so that the 0 read from the text can be told from an untouched object.
  Plain read{7};
  EXPECT_TRUE(serializer.Deserialize(bytes, read));
  EXPECT_EQ(read.Count, 0);
  read.Count = 7;
  EXPECT_FALSE(serializer.Deserialize(engine::ToFramedBytes("{\"Count\":true}"), read));
  // Three bytes are too few for the framed text, so reading must fail without running past the
  // end.
  EXPECT_FALSE(serializer.Deserialize(std::span(bytes).first(3), read));
  // After the failed reads the 7 is gone: a caller can't count on its old value surviving.
  EXPECT_EQ(read.Count, 0);
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't deserialize data {\"Count\":true} into type Plain"), 1) << log.Text();
}

TEST(MessagePackSerializer, OperationsKeepTheirClass) {
  LogCapture log;
  // The serializer gets no resolver, so Move goes into the shared registry and its base is added
  // as a root. The tests above use registries of their own, which keeps the clash with Impostor
  // out of this one.
  engine::TypeRegistry::Shared().Add<Move>();
  engine::AddMsgPackRoot(AbstractOperation::StaticType());
  const MessagePackSerializer serializer;
  Move move;
  move.Steps = 3;

  std::unique_ptr<AbstractOperation> read;
  ASSERT_TRUE(serializer.Deserialize(serializer.Serialize(move), read));
  ASSERT_TRUE(engine::As<Move>(read.get()));
  EXPECT_EQ(engine::As<Move>(read.get())->Steps, 3);
  // MessagePack never uses the byte 0xC1, so no reader can accept it. The operation read before is
  // dropped, not kept.
  EXPECT_FALSE(serializer.Deserialize(std::vector<uint8_t>{0xC1}, read));
  EXPECT_EQ(read, nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't deserialize data into type (Type=AbstractOperation)"), 1);
}

TEST(JwtPayloadUtils, ReadsItsOwnTokens) {
  const TypeResolver resolver;
  const JsonAbstractionSerializer serializer(resolver);
  const UniqueId account = UniqueId::New();
  const std::string token = JwtPayloadUtils::CreateTokenWithSuffix("LOCAL", account, serializer);
  // The payload stands between the two dots; the text given to CreateTokenWithSuffix appears on
  // both sides and also begins the base URL below.
  ASSERT_TRUE(token.starts_with("LOCAL.") && token.ends_with(".LOCAL"));

  const std::optional<JwtPayload> payload = JwtPayloadUtils::ParseToken(token, serializer);
  ASSERT_TRUE(payload);
  EXPECT_EQ(payload->AccountId, account);
  EXPECT_EQ(payload->LoginId, "");
  EXPECT_EQ(payload->MetaServiceBaseUrl, "LOCAL_META");
  EXPECT_EQ(payload->ClientVersion, std::nullopt);
}

TEST(JwtPayloadUtils, TakesNothingFromBrokenTokens) {
  const TypeResolver resolver;
  const JsonAbstractionSerializer serializer(resolver);
  // In turn: nothing, no separator, an empty payload, characters outside base64, and base64 text
  // that holds no payload. None of them may throw.
  for (const char* token : {"", "no dots", "a.", "a.!!!.b", "a.bm8ganNvbg.b"})
    EXPECT_FALSE(JwtPayloadUtils::ParseToken(token, serializer)) << token;
  // The token's payload is {"LoginId":"x"}, without padding.
  EXPECT_EQ(JwtPayloadUtils::ParseToken("a.eyJMb2dpbklkIjoieCJ9", serializer).value().LoginId, "x");
}

TEST(JwtPayloadUtils, SendsNoBlankToken) {
  // A token of spaces counts as none, so its header is left out altogether and only the request id
  // is sent.
  EXPECT_EQ(JwtPayloadUtils::CreateHeaders(" ", "1"), (JwtPayloadUtils::Headers{{"REQ-ID", "1"}}));
  EXPECT_EQ(JwtPayloadUtils::GetTokenFromHeaders(JwtPayloadUtils::CreateHeaders("t", "1")), "t");
  EXPECT_EQ(JwtPayloadUtils::GetTokenFromHeaders({}), "");
}

}  // namespace core
