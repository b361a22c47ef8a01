/*
 * Checks the MessagePack writer and reader down to their bytes, then the records built on them
 * from type descriptions. Small helpers turn bytes into hex and back, so expectations are written
 * as hex text. Records become arrays with one place per key, and members behind an interface are
 * named either by type id or by a union number. That choice is registered per interface for the
 * whole process, so the fixture sets it again before each test. A last test covers the plain byte
 * writer and reader.
 */
#include <gtest/gtest.h>

#include "engine/base/Encoding.h"
#include "engine/base/Error.h"
#include "engine/serial/Bytes.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace engine {
namespace {

template <class F>
std::string Written(F write) {
  MsgPackWriter w;
  write(w);
  return ToHex(w.Bytes());
}

std::vector<uint8_t> FromHex(std::string_view hex) {
  std::vector<uint8_t> bytes;
  // Takes two digits per byte. A single digit left at the end would count as a byte of its own.
  for (size_t i = 0; i < hex.size(); i += 2)
    bytes.push_back(static_cast<uint8_t>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
  return bytes;
}

// Returns the message of a MsgPackError or "none"; other exceptions pass through.
template <class F>
std::string Failure(F read) {
  try {
    read();
  } catch (const MsgPackError& error) {
    return error.what();
  }
  return "none";
}

enum class Shade : int8_t { Dark = -100, None = 0, Light = 1 };
void Describe(TypeBuilder<Shade>& t) {
  t.Value("Dark", Shade::Dark).Value("None", Shade::None);
}

class IPart {
 public:
  ENGINE_INTERFACE(IPart)
};
class Wheel : public IPart {
 public:
  ENGINE_TYPE(Wheel)
  uint8_t size = 7;
};
void Wheel::Describe(TypeBuilder<Wheel>& t) {
  t.TypeId("Wheel").Implements<IPart>();
  // The key is the field's place in the array, so changing it changes the format of stored data.
  t.Field("size", &Wheel::size).Key(0);
}
class Horn : public IPart {
 public:
  ENGINE_TYPE(Horn)
};
void Horn::Describe(TypeBuilder<Horn>& t) {
  // There are no keyed fields to derive an array from. With this layout a Horn is written as an
  // empty array, 90.
  t.TypeId("Horn").Implements<IPart>().Layout(0);
}

struct Car {
  ENGINE_RECORD(Car)
  Guid id;
  Shade shade = Shade::None;
  std::optional<int32_t> price;
  std::vector<std::unique_ptr<IPart>> parts;
  std::unique_ptr<Wheel> spare;
  OrderedMap<int32_t, AnyValue> notes;
  int32_t dropped = 3;
  std::string unsent = "local";
};
void Car::Describe(TypeBuilder<Car>& t) {
  // Described first but written at place 6: the key decides, not the order of these lines. No
  // field has key 3, so that place is written as nil.
  t.Field("parts", &Car::parts).Key(6);
  t.Field("id", &Car::id).Key(0);
  t.Field("shade", &Car::shade).Key(1);
  t.Field("price", &Car::price).Key(2);
  t.Field("spare", &Car::spare).Key(4);
  t.Field("notes", &Car::notes).Key(5);
  // Still written to its place, but ignored when reading, so the 3 from the declaration remains.
  t.Field("dropped", &Car::dropped).Key(7).Dropped();
  // Without a key it is neither written nor read.
  t.Field("unsent", &Car::unsent);
}

// A part that can be written only if its contents can.
class Trailer : public IPart {
 public:
  ENGINE_TYPE(Trailer)
  AnyValue load;
};
void Trailer::Describe(TypeBuilder<Trailer>& t) {
  t.TypeId("Trailer").Implements<IPart>();
  t.Field("load", &Trailer::load).Key(0);
}

class MsgPackRecord : public testing::Test {
 protected:
  // The shared registry outlives the suite, so the types are added once and not before each test.
  static void SetUpTestSuite() { TypeRegistry::Shared().Add<Wheel, Horn, Trailer>(); }
  // Undoes a union that an earlier test registered for the same interface.
  void SetUp() override { AddMsgPackRoot(IPart::StaticType()); }
};

TEST(MsgPack, WritesTheShortestForms) {
  // The values lie at the edges of the forms: 127 and -32 still fit a single byte, 128 and -33
  // need a code in front, and 4294967296 is the first number beyond 32 bits.
  const std::pair<int64_t, const char*> integers[] = {{0, "00"},
                                                      {127, "7f"},
                                                      {128, "cc80"},
                                                      {255, "ccff"},
                                                      {256, "cd0100"},
                                                      {65536, "ce00010000"},
                                                      {-1, "ff"},
                                                      {-32, "e0"},
                                                      {-33, "d0df"},
                                                      {-129, "d1ff7f"},
                                                      {-40000, "d2ffff63c0"},
                                                      {4294967296, "cf0000000100000000"},
                                                      {-4294967296, "d3ffffffff00000000"}};
  for (auto [number, bytes] : integers) {
    EXPECT_EQ(Written([&](MsgPackWriter& w) { w.Int(number); }), bytes);
    EXPECT_EQ(MsgPackReader(FromHex(bytes)).Int64(), number);
  }
  // Takes five bytes even for a small number, where Int would need one.
  EXPECT_EQ(Written([](MsgPackWriter& w) { w.Int32Fixed(12); }), "d20000000c");
  EXPECT_EQ(Written([](MsgPackWriter& w) { w.F32(1); }), "ca3f800000");
  // Lengths count bytes, not letters: two umlauts of two bytes each give a4.
  EXPECT_EQ(Written([](MsgPackWriter& w) { w.Text("\u00e4\u00f6"); }), "a4c3a4c3b6");
  std::string twenty;
  for (int i = 0; i < 20; ++i) twenty += "\u00e4";
  // Twenty umlauts are 40 bytes, hex 28. That exceeds the 31 of the short form, so the length gets
  // a byte of its own.
  EXPECT_EQ(Written([&](MsgPackWriter& w) { w.Text(twenty); }).substr(0, 4), "d928");
}

TEST(MsgPack, TimesTakeTheSmallestForm) {
  const std::pair<UtcTime, const char*> times[] = {
      {UtcTime(), "c70cff00000000fffffff1886e0900"},
      {UtcTime::Max(), "c70cff3b9ac99c0000003afff4417f"},
      {UtcTime::FromDate(1970, 1, 1, 0, 0, 1), "d6ff00000001"},
      {UtcTime::FromTicks(UtcTime::kUnixEpochTicks + 1), "d7ff0000019000000000"},
      {UtcTime::FromTicks(UtcTime::kUnixEpochTicks - 1), "c70cff3b9ac99cffffffffffffffff"}};
  for (auto [time, bytes] : times) {
    EXPECT_EQ(Written([&](MsgPackWriter& w) { w.Time(time); }), bytes);
    EXPECT_EQ(MsgPackReader(FromHex(bytes)).Time(), time);
  }
}

TEST(MsgPack, RefusesWrongTypesAndCutData) {
  EXPECT_EQ(Failure([] { MsgPackReader(FromHex("a161")).Int32(); }),
            "Unexpected msgpack code 161 (fixstr) encountered.");
  EXPECT_EQ(Failure([] { MsgPackReader(FromHex("01")).Bool(); }),
            "Unexpected msgpack code 1 (positive fixint) encountered.");
  // 256 and -1 lie just outside a byte. The number below is 2^63, one more than a signed 64-bit
  // integer holds.
  for (const char* tooLarge : {"cd0100", "ff"}) EXPECT_THROW(MsgPackReader(FromHex(tooLarge)).UInt8(), MsgPackError);
  EXPECT_THROW(MsgPackReader(FromHex("cf8000000000000000")).Int64(), MsgPackError);
  // Each text announces more than it holds. The array of 2147483647 elements must end in an error
  // at the end of the data, not in a huge allocation or loop.
  for (const char* cutShort : {"", "cd01", "a361", "dd7fffffff00", "df0000000200"})
    EXPECT_THROW(MsgPackReader(FromHex(cutShort)).Skip(), MsgPackError) << cutShort;
  // The broken byte becomes the replacement character, and the byte after it is kept as a letter
  // of its own.
  EXPECT_EQ(MsgPackReader(FromHex("a2c328")).Text(), "\uFFFD(");
}

TEST(MsgPack, SkipsWholeValuesAndRefusesDepth) {
  // A million arrays, each inside the other, around one nil. The 5 behind them shows that Skip
  // took exactly one value, at a depth where a recursive one would risk the stack.
  std::vector<uint8_t> nested(1'000'000, 0x91);
  nested.push_back(0xC0);
  nested.push_back(0x05);
  MsgPackReader skipping(nested);
  skipping.Skip();
  EXPECT_EQ(skipping.UInt8(), 5);
  // Building values from the same bytes is limited to 500 levels.
  EXPECT_EQ(Failure([&] { FromMsgPack<AnyValue>(nested); }),
            "This msgpack sequence has an object graph that exceeds the maximum depth allowed of 500.");

  // An array of seven values in different forms, followed by a 7 that lies outside it. A wrong
  // length for one of them would make the next read miss that 7.
  const std::vector<uint8_t> mixed =
      FromHex("9782a16101a16202c403010203d6010000000ac70100ffcb0000000000000000d902616192c0c307");
  MsgPackReader r(mixed);
  r.Skip();
  EXPECT_EQ(r.UInt8(), 7);
}

TEST_F(MsgPackRecord, LaysFieldsOutByKey) {
  Car car;
  car.id = *Guid::Parse("00112233-4455-6677-8899-aabbccddeeff");
  car.shade = Shade::Dark;
  car.parts.push_back(std::make_unique<Wheel>());
  car.parts.push_back(std::make_unique<Horn>());
  car.notes[5] = 5;
  car.dropped = 9;
  const std::vector<uint8_t> bytes = ToMsgPack(car);
  // 98 opens eight places for the keys 0 to 7. After the id and the shade, d09c for -100, three
  // nils stand for price, the unused key 3 and spare. The 92 counts the parts, though each takes
  // two values: its type number and its own array.
  EXPECT_EQ(ToHex(bytes), "98d924" + ToHex(BytesOf(car.id.ToString())) + "d09c" + "c0" + "c0" + "c0" + "810505" + "92" +
                              Written([](MsgPackWriter& w) { w.UInt(TypeRegistry::ComputeId("Wheel")); }) + "9107" +
                              Written([](MsgPackWriter& w) { w.UInt(TypeRegistry::ComputeId("Horn")); }) + "90" + "09");

  Car read = FromMsgPack<Car>(bytes);
  EXPECT_EQ(read.id, car.id);
  EXPECT_EQ(read.shade, Shade::Dark);
  ASSERT_EQ(read.parts.size(), 2u);
  EXPECT_TRUE(As<Horn>(read.parts[1].get()));
  // A free value takes the kind of its stored form, so the int 5 returns as a byte.
  EXPECT_EQ(read.notes.At(5).GetKind(), AnyValue::Kind::UInt8);
  EXPECT_EQ(read.notes.At(5).AsInt64(), 5);
  EXPECT_EQ(read.dropped, 3);
  EXPECT_EQ(read.unsent, "local");
}

TEST_F(MsgPackRecord, ReadsShorterAndLongerArrays) {
  // Places missing at the end leave the defaults.
  EXPECT_EQ(FromMsgPack<std::unique_ptr<Wheel>>(FromHex("90"))->size, 7);
  // Extra places are skipped whole, here an array behind the size.
  EXPECT_EQ(FromMsgPack<std::unique_ptr<Wheel>>(FromHex("92059101"))->size, 5);
  EXPECT_EQ(FromMsgPack<std::unique_ptr<Wheel>>(FromHex("c0")), nullptr);
  // A pointer can take nil, but a record held by value has no way to show it.
  EXPECT_EQ(Failure([] { FromMsgPack<Car>(FromHex("c0")); }), "typecode is null, struct not supported");
  EXPECT_EQ(Failure([] { FromMsgPack<Guid>(FromHex("a161")); }), "Unexpected length of string.");
  // The key 1 occurs twice, which is refused and not settled by the last one.
  EXPECT_THROW((FromMsgPack<OrderedMap<int, int>>(FromHex("8201010102"))), MsgPackError);
}

TEST_F(MsgPackRecord, UnionsNameTheMemberByNumber) {
  // A member's number is its place in this list. The nullptr keeps number 2 occupied without a
  // type.
  AddMsgPackUnion(IPart::StaticType(), {&Wheel::StaticType(), &Horn::StaticType(), nullptr});
  std::unique_ptr<IPart> part = std::make_unique<Horn>();
  // The writer uses the fixed five-byte form for the number; the reader below takes the short form
  // too.
  EXPECT_EQ(ToHex(ToMsgPack(part)), "92d20000000190");
  EXPECT_TRUE(As<Horn>(FromMsgPack<std::unique_ptr<IPart>>(FromHex("920190")).get()));
  // Number 5 is beyond the list and number 2 has no type. Both give null instead of an error.
  for (const char* unknown : {"92059101", "92029101"})
    EXPECT_EQ(FromMsgPack<std::unique_ptr<IPart>>(FromHex(unknown)), nullptr);
  // A union is a pair of number and content, so an array of three is refused.
  EXPECT_THROW(FromMsgPack<std::unique_ptr<IPart>>(FromHex("93019090")), MsgPackError);
  part.reset();
  EXPECT_EQ(ToHex(ToMsgPack(part)), "c0");
  AddMsgPackRoot(IPart::StaticType());
  // The same null pointer that a union writes as nil can't be written at the root once the
  // interface is registered this way again.
  EXPECT_THROW(ToMsgPack(part), Error);
}

TEST_F(MsgPackRecord, AMemberThatCannotBeWrittenIsLeftOut) {
  LogCapture log;
  AddMsgPackUnion(IPart::StaticType(), {&Wheel::StaticType(), &Trailer::StaticType()});
  auto trailer = std::make_unique<Trailer>();
  // The Guid can't be written inside a free value. It stands second in the list, so the failure
  // comes in the middle of the trailer.
  trailer->load = AnyValue::List{1, Guid()};
  Car car;
  car.parts.push_back(std::make_unique<Wheel>());
  car.parts.push_back(std::move(trailer));
  car.parts.push_back(std::make_unique<Wheel>());
  const Car read = FromMsgPack<Car>(ToMsgPack(car));
  ASSERT_EQ(read.parts.size(), 3u);
  // The failed member leaves a null in its place. Without that the count of three would be wrong
  // and the last wheel unreadable.
  EXPECT_TRUE(read.parts[0] && !read.parts[1] && read.parts[2]);
  EXPECT_EQ(log.Count(LogLevel::Error, "A Trailer can't be written"), 1) << log.Text();
}

TEST(Bytes, ReadsBackAndStopsAtTheEnd) {
  ByteWriter w;
  w.U16(0x1234);
  w.VarInt(300);
  w.F32(-0.5f);
  w.I64(-2);
  // The low byte comes first in U16. The variable form holds seven bits per byte, lowest first:
  // 300 = 44 + 2 * 128, and the ac is 44 with the mark for more to come.
  EXPECT_EQ(ToHex(w.Bytes().first(4)), "3412ac02");
  ByteReader r(w.Bytes());
  EXPECT_EQ(r.U16(), 0x1234);
  EXPECT_EQ(r.VarInt(), 300u);
  EXPECT_EQ(r.F32(), -0.5f);
  EXPECT_EQ(r.I64(), -2);
  EXPECT_FALSE(r.Failed());
  // Reading past the end gives zero and sets a lasting mark instead of throwing, so a caller can
  // read on and check Failed once.
  EXPECT_EQ(r.U8(), 0);
  EXPECT_TRUE(r.Failed());
}

}  // namespace
}  // namespace engine
