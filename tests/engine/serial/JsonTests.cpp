/*
 * Checks JSON writing, reading and merging through the type descriptions of a few sample types.
 * Three option sets lead to different results for the same data: they differ in the name of the
 * type property, in whether zeros are written, and in whether zeros and nulls that were read
 * replace existing values. The fixture connects each set to one type registry, and failures are
 * compared as a path followed by a message. Later tests cover map keys, number kinds, byte framing
 * and a custom value reader.
 */
#include <limits>

#include <gtest/gtest.h>

#include "engine/base/Encoding.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

struct Place2D {
  ENGINE_RECORD(Place2D)
  int32_t X = 0;
  int32_t Y = 0;
};
void Place2D::Describe(TypeBuilder<Place2D>& t) {
  t.Field("X", &Place2D::X);
  t.Field("Y", &Place2D::Y);
}

struct Key {
  ENGINE_RECORD(Key)
  Guid Value;
  std::string ToString() const { return Value.ToString(); }
  // An empty result tells the reader that the text is no key.
  static std::optional<Key> Parse(std::string_view text) {
    std::optional<Guid> id = Guid::Parse(text);
    return id ? std::optional(Key{*id}) : std::nullopt;
  }
  friend bool operator==(const Key&, const Key&) = default;
};
void Key::Describe(TypeBuilder<Key>& t) {
  // The text form takes the place of an object with the member Value, which also lets the type
  // serve as a map key.
  t.AsText<&Key::ToString, &Key::Parse>();
  t.Field("Value", &Key::Value);
}

enum class Level : uint8_t { Low, High };
void Describe(TypeBuilder<Level>& t) {
  t.Value("Low", Level::Low).Value("High", Level::High);
}

// Can't be created itself, so reading a pointer to it needs a type id in the text, unless an
// object is already there to merge into.
class AbstractBase {
 public:
  ENGINE_TYPE(AbstractBase)
  virtual ~AbstractBase() = default;
  virtual void Run() = 0;
  int32_t _a = 0;
  std::unique_ptr<Place2D> _b;
};
void AbstractBase::Describe(TypeBuilder<AbstractBase>& t) {
  t.Field("_a", &AbstractBase::_a);
  t.Field("_b", &AbstractBase::_b);
}
class Registered : public AbstractBase {
 public:
  ENGINE_TYPE(Registered)
  void Run() override {}
};
void Registered::Describe(TypeBuilder<Registered>& t) {
  // The text leads to the number 4373 that the tests expect in the type property. Plain below has
  // no id, and so can be read just where its type is already known.
  t.TypeId("BaseComponent").Base<AbstractBase>();
}
class Plain : public AbstractBase {
 public:
  ENGINE_TYPE(Plain)
  void Run() override {}
};
void Plain::Describe(TypeBuilder<Plain>& t) {
  t.Base<AbstractBase>();
}

// Most members start with values other than zero, so a test can tell a member that was left alone
// from one that was overwritten.
struct Settings {
  ENGINE_RECORD(Settings)
  Place2D cell{-1, -1};
  double real = 0;
  Level level = Level::High;
  std::optional<int32_t> count;
  std::vector<int32_t> list{1};
  std::string text = "old";
  OrderedMap<std::string, AnyValue> any;
  std::unique_ptr<AbstractBase> part;
  std::unique_ptr<Place2D> spot = std::make_unique<Place2D>(Place2D{7, 8});
  int32_t lowest = 0;
  int32_t value = 5;
  // The result depends on lowest at the time of the call: 3 stays 3 while lowest is 0, but becomes
  // 10 once lowest is 10.
  void SetValue(int32_t wanted) { value = std::max(wanted, lowest); }
};
void Settings::Describe(TypeBuilder<Settings>& t) {
  // Described ahead of lowest, so setting members in order of description would clamp against the
  // old bound.
  t.Field("value", &Settings::value, &Settings::SetValue);
  t.Field("lowest", &Settings::lowest);
  t.Field("cell", &Settings::cell);
  t.Field("real", &Settings::real);
  t.Field("level", &Settings::level);
  t.Field("count", &Settings::count);
  t.Field("list", &Settings::list);
  t.Field("text", &Settings::text);
  t.Field("any", &Settings::any);
  t.Field("part", &Settings::part);
  t.Field("spot", &Settings::spot);
}

class Json : public testing::Test {
 protected:
  Json() {
    types.Add<AbstractBase, Registered, Plain, Settings>();
    // The options hold a pointer to the registry, which is declared before them and so outlives
    // them.
    meta.types = design.types = plain.types = &types;
  }

  template <class T>
  static std::string Failure(std::string_view text, const JsonOptions& options) {
    // Gives "path: message", or "none" if the text was read. Exceptions of other types pass
    // through and fail the test.
    try {
      FromJson<T>(text, options);
    } catch (const JsonError& error) {
      return error.Path() + ": " + error.Message();
    }
    return "none";
  }

  TypeRegistry types;
  JsonOptions meta = JsonOptions::Meta();
  JsonOptions design = JsonOptions::Design();
  JsonOptions plain = JsonOptions::Plain();
};

TEST_F(Json, TypeIdDecidesOnZeros) {
  // A type with an id keeps its zero number, though its null pointer is still left out. Without an
  // id both go, and the plain options write both but no type.
  EXPECT_EQ(ToJson(Registered(), meta), R"({"$t":4373,"_a":0})");
  EXPECT_EQ(ToJson(Plain(), meta), "{}");
  EXPECT_EQ(ToJson(Plain(), plain), R"({"_a":0,"_b":null})");
  EXPECT_TRUE(FromJson<std::unique_ptr<Plain>>("{}", meta));

  // The id may follow other members and may be a text, so the reader has to find it before it can
  // create the object.
  auto read = FromJson<std::unique_ptr<AbstractBase>>(R"({"_a":3,"$t":"4373"})", meta);
  EXPECT_TRUE(As<Registered>(read.get()));
  EXPECT_EQ(read->_a, 3);
  EXPECT_TRUE(FromJson<std::unique_ptr<AbstractBase>>(R"({"$type":4373})", design));
  // An empty text gives an empty value and no error.
  EXPECT_EQ(FromJson("", Settings::StaticType(), meta), AnyValue());
  EXPECT_EQ(FromJson(R"({"real":2})", Settings::StaticType(), meta).AsObject<Settings>()->real, 2);
}

TEST_F(Json, TypeIdsThatFail) {
  const std::pair<const char*, const char*> broken[] = {
      {"{}", "part: $t property is not found during json object deserialization!"},
      {R"({"$t":""})", "part: $t property is not found during json object deserialization!"},
      {R"({"$t":"x"})", "part: Json object $t property should be of type ushort!"},
      {R"({"$t":65536})", "part: Json object $t property should be of type ushort!"},
      {R"({"$t":1})", "part: Can't find type for typeId 1"}};
  for (auto [part, message] : broken)
    EXPECT_EQ(Failure<Settings>("{\"part\":" + std::string(part) + "}", meta), message);
  // With the design options the type property must come first: here it follows _a and counts as
  // missing. The path names the element and its member.
  EXPECT_EQ(Failure<std::vector<Settings>>(R"([{}, {"part":{"_a":1,"$type":4373}}])", design),
            "[1].part: $type property is not found during json object deserialization!");
}

TEST_F(Json, ZeroAndNullLeaveTheConstructorsValue) {
  const char* text = R"({"cell":{"X":0,"Y":0},"level":0,"text":null,"list":[],"spot":null,"count":0})";
  Settings read = FromJson<Settings>(text, meta);
  // Under the meta options a cell whose members are all zero counts as zero itself, so -1 stays.
  EXPECT_EQ(read.cell.X, -1);
  EXPECT_EQ(read.level, Level::High);
  EXPECT_EQ(read.text, "old");
  // An empty list isn't a zero and replaces the old one. Likewise, 0 is a real value for an
  // optional number.
  EXPECT_TRUE(read.list.empty());
  EXPECT_TRUE(read.spot);
  EXPECT_EQ(read.count, 0);
  // One member other than zero makes the whole cell count. It then starts from zeros, so the
  // missing X becomes 0 and not the -1 of Settings.
  EXPECT_EQ(FromJson<Settings>(R"({"cell":{"Y":4}})", meta).cell.X, 0);

  read = FromJson<Settings>(text, plain);
  EXPECT_EQ(read.cell.Y, 0);
  EXPECT_EQ(read.level, Level::Low);
  // A null text turns into an empty one here, and the null pointer really clears spot.
  EXPECT_EQ(read.text, "");
  EXPECT_FALSE(read.spot);
}

TEST_F(Json, NumbersReadBackWithTheirKind) {
  OrderedMap<std::string, AnyValue> values;
  values["real"] = 5.0;
  values["whole"] = 5;
  values["small"] = 0.1f;
  values["large"] = 1e300;
  values["none"] = std::numeric_limits<double>::quiet_NaN();
  const std::string text = ToJson(values, meta);
  // The ".0" is what lets 5.0 come back as a double while 5 comes back as an integer. The float is
  // written with its own shortest digits, and NaN, for which JSON has no number, becomes a text.
  EXPECT_EQ(text, R"({"real":5.0,"whole":5,"small":0.1,"large":1E+300,"none":"NaN"})");
  auto read = FromJson<OrderedMap<std::string, AnyValue>>(text, meta);
  EXPECT_EQ(read.At("real").GetKind(), AnyValue::Kind::Double);
  EXPECT_EQ(read.At("whole").GetKind(), AnyValue::Kind::Int64);
  EXPECT_TRUE(std::isnan(FromJson<float>("\"NaN\"", meta)));
  // The largest unsigned 64-bit number would not fit through a signed integer, nor exactly through
  // a double.
  EXPECT_EQ(FromJson<uint64_t>("18446744073709551615", meta), 18446744073709551615u);
}

TEST_F(Json, MergesMemberByMember) {
  Settings settings;
  settings.part = std::make_unique<Registered>();
  settings.part->_a = 1;
  settings.any["kept"] = 1;
  const std::string before = ToJson(settings, plain);
  MergeJson("{}", settings, plain);
  EXPECT_EQ(ToJson(settings, plain), before);
  // Objects are changed in place, so X keeps its 7 and part needs no type id. The list is replaced
  // as a whole, while the map keeps its old entry and gains one.
  MergeJson(R"({"spot":{"Y":0},"part":{"_a":2},"list":[4],"any":{"new":2}})", settings, plain);
  EXPECT_EQ(settings.spot->X, 7);
  EXPECT_EQ(settings.spot->Y, 0);
  EXPECT_EQ(settings.part->_a, 2);
  EXPECT_EQ(settings.list, std::vector{4});
  EXPECT_EQ(settings.any.Count(), 2u);
}

TEST_F(Json, SettersRunAfterPlainFields) {
  // The value comes first in the text, yet max(3, 10) shows that lowest was already set when the
  // setter ran. In the order of the text the result would be 3.
  EXPECT_EQ(FromJson<Settings>(R"({"value":3,"lowest":10})", meta).value, 10);
}

TEST_F(Json, MapKeysAreTexts) {
  const Key key{*Guid::Parse("00112233-4455-6677-8899-aabbccddeeff")};
  OrderedMap<Level, OrderedMap<Guid, Key>> map;
  map[Level::High][key.Value] = key;
  const std::string text = ToJson(map, meta);
  // The enum key is written as its number, in quotes because JSON keys are texts. Its name is
  // accepted as well when reading.
  EXPECT_EQ(text, R"({"1":{"00112233-4455-6677-8899-aabbccddeeff":"00112233-4455-6677-8899-aabbccddeeff"}})");
  EXPECT_EQ((FromJson<OrderedMap<Level, OrderedMap<Guid, Key>>>(text, meta)), map);
  EXPECT_TRUE((FromJson<OrderedMap<Level, int>>(R"({"High":1})", meta).Has(Level::High)));
}

TEST_F(Json, SetsDropRepetitions) {
  // The first occurrence keeps its place.
  EXPECT_EQ(ToJson(FromJson<OrderedSet<std::string>>(R"(["b","a","b"])", meta), meta), R"(["b","a"])");
}

TEST_F(Json, RefusesBrokenTexts) {
  // Among these are text after the end of the value, a trailing comma, a byte that can't occur in
  // UTF-8, a number beyond 32 bits and a fraction for an integer.
  for (const char* broken : {"{", "{} {}", "[1,]", "\"\xFF\"", "3000000000", "1.5", "{\"a\":NaN}"})
    EXPECT_NE(Failure<int32_t>(broken, meta), "none") << broken;
  // A byte vector can be read from a text instead of an array.
  EXPECT_EQ(Failure<std::vector<uint8_t>>("\"AQI=\"", meta), "none");
  EXPECT_EQ(Failure<Settings>(R"({"cell":{"X":"a"}})", meta), "cell.X: the text doesn't fit");
  auto nested = [](size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  // 512 levels are the deepest nesting accepted.
  EXPECT_EQ(Failure<AnyValue>(nested(512), meta), "none");
  EXPECT_NE(Failure<AnyValue>(nested(513), meta), "none");
  // A UTF-8 byte order mark and blanks before the value are passed over.
  EXPECT_EQ(FromJson<int32_t>("\xEF\xBB\xBF 4", meta), 4);
}

TEST_F(Json, TextsAreEscapedAndIndented) {
  const std::string odd = "\"\\\n\x01\u00e4/\x7F";
  // Quotes, backslashes and control characters below the blank are escaped; the umlaut, the slash
  // and 0x7F go out as they are.
  EXPECT_EQ(ToJson(odd, meta), "\"\\\"\\\\\\n\\u0001\u00e4/\x7F\"");
  EXPECT_EQ(FromJson<std::string>(ToJson(odd, meta), meta), odd);
  // The zero Y is left out, and a cell of zeros becomes {} without a line break inside.
  EXPECT_EQ(ToJson(std::vector<Place2D>{{1, 0}, {}}, meta.Indented()), "[\n  {\n    \"X\": 1\n  },\n  {}\n]");
}

TEST_F(Json, FramesItsBytes) {
  // The length comes first: 02 for the two bytes of {}. A length of 300, as below, no longer fits
  // one byte.
  EXPECT_EQ(ToHex(ToFramedBytes("{}")), "027b7d");
  const std::string longer(300, 'x');
  EXPECT_EQ(FromFramedBytes(ToFramedBytes(longer)), longer);
  // Three bytes are announced but one is there, which gives no text instead of a shorter one.
  EXPECT_EQ(FromFramedBytes(std::vector<uint8_t>{3, 'a'}), std::nullopt);
}

// Reads cells from pairs, like a library that has its own file format.
class PairReader : public IJsonValueReader {
 public:
  bool Read(const ValueKind& kind, void* value, const JsonNode& node) override {
    // Kinds are told apart by address. False hands the value back to the usual reader, which is
    // how the vector around the cells gets read before its elements are offered here.
    if (&kind != &valueKind<Place2D>) return false;
    std::vector<JsonNode> numbers = node.Elements();
    // Thrown without a path; the reader around it adds the place, as in "[0]: not a pair".
    if (numbers.size() != 2) throw JsonError("not a pair");
    *static_cast<Place2D*>(value) = {static_cast<int32_t>(*numbers[0].AsInt64()),
                                     static_cast<int32_t>(*numbers[1].AsInt64())};
    return true;
  }
};

TEST_F(Json, LibrariesReadValuesTheirWay) {
  PairReader pairs;
  // The options keep just the pointer, so pairs must live as long as they are used for reading.
  meta.values = &pairs;
  const JsonTree tree(R"({"cells":[[1,2],[3,4]]})");
  std::vector<Place2D> cells;
  // Reading may start at a node inside a tree, with the target given as an untyped pointer that
  // must match the kind.
  ValueFromJson(*tree.Root().Find("cells"), valueKind<std::vector<Place2D>>, &cells, meta);
  ASSERT_EQ(cells.size(), 2u);
  EXPECT_EQ(cells[1].Y, 4);
  EXPECT_EQ(Failure<std::vector<Place2D>>("[[1]]", meta), "[0]: not a pair");
}

}  // namespace
}  // namespace engine
