/*
 * Turns components into 32-bit words and back through a ComponentLayout and compares the results
 * with values worked out by hand. Write scales or copies the fields, Read blends an earlier and a
 * later list of words by a factor, and Restore copies fields from struct to struct without words.
 * RowLayout then packs such words against a foretold baseline.
 */
#include <gtest/gtest.h>

#include "engine/base/Guid.h"
#include "engine/base/Numeric.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/DeltaPredictor.h"
#include "engine/replication/RowLayout.h"

namespace engine {
namespace {

// 200 doesn't fit a signed byte, so a wrong sign extension would show up as -56.
enum class Mode : uint8_t { Off, On = 200 };
struct Generator {
  uint32_t state = 0;
};
struct Armor {
  float durability = 0;
};

struct Sample {
  int16_t number = 0;
  Mode mode = Mode::Off;
  bool flag = false;
  float speed = 0;
  float local = 0;  // not part of the layout
  Vec3 velocity;
  Armor armor;
  Guid id;
  Generator random;
  Entity owner;
  uint32_t tick = 0;
};

// Entity {5, 1} goes out as replica {7, 90} and comes back as {6, 1}. The two entities differ so
// that a plain copy can't pass for a translation by name.
struct Names final : IReplicaNames {
  ReplicaId NameOf(Entity entity) const override { return entity.index == 5 ? ReplicaId{7, 90} : ReplicaId(); }
  Entity FindReplica(ReplicaId name) const override { return name == ReplicaId{7, 90} ? Entity{6, 1} : Entity(); }
};

// The order of the fields is the order of the words: number to velocity fill words 0 to 6,
// durability takes word 7, and id starts at word 8.
struct SampleLayout {
  ComponentLayout layout;
  SampleLayout() {
    LayoutBuilder<Sample>(layout)
        .Field("number", &Sample::number)
        .Field("mode", &Sample::mode)
        .Field("flag", &Sample::flag)
        .Field("speed", &Sample::speed, Factor(1000))
        .Field("velocity", &Sample::velocity, Factor(1000, Smoothing::Extrapolate))
        .Field("armor.durability", &Sample::armor, &Armor::durability, {.smoothing = Smoothing::Interpolate})
        .Field("id", &Sample::id)
        .Field("random", &Sample::random)
        .Field("owner", &Sample::owner)
        .Field("tick", &Sample::tick);
  }
  std::vector<uint32_t> Write(const Sample& sample) const {
    std::vector<uint32_t> words(layout.Words());
    layout.Write(&sample, words.data(), Names());
    return words;
  }
};

TEST(Layout, EveryFormComesBack) {
  const SampleLayout sample;
  Sample sent{.number = -3,
              .mode = Mode::On,
              .flag = true,
              .speed = 0.0125f,
              .local = 4,
              .velocity = {1.1875f, -1.0625f, 0.0005f}};
  sent.armor.durability = 37.12345f;
  sent.id = *Guid::Parse("01020304-0506-0708-090a-0b0c0d0e0f10");
  sent.random.state = 0xFFFFFFFF;
  sent.owner = {5, 1};
  sent.tick = 0x80000001;
  std::vector<uint32_t> words = sample.Write(sent);
  const std::vector<uint32_t> start(words.begin(), words.begin() + 7);
  // Floats with Factor(1000) are rounded to whole thousandths, and halves go to the even number:
  // 12.5 becomes 12, 1187.5 becomes 1188, -1062.5 becomes -1062 and 0.5 becomes 0.
  EXPECT_EQ(start, (std::vector<uint32_t>{uint32_t(-3), 200, 1, 12, 1188, uint32_t(-1062), 0}));
  EXPECT_EQ(words[8], 0x01020304u);

  words[2] = 2;  // any word but 0 reads as true
  Sample got{.local = 9};
  sample.layout.Read(&got, {words.data(), words.data()}, Names());
  EXPECT_EQ(got.number, -3);
  EXPECT_EQ(got.mode, Mode::On);
  EXPECT_TRUE(got.flag);
  EXPECT_EQ(got.speed, 12 * 0.001f);
  EXPECT_EQ(got.local, 9);
  EXPECT_EQ(got.velocity, (Vec3{1188 * 0.001f, -1062 * 0.001f, 0}));
  EXPECT_EQ(got.armor.durability, 37.12345f);
  EXPECT_EQ(got.id, sent.id);
  EXPECT_EQ(got.random.state, 0xFFFFFFFF);
  EXPECT_EQ(got.owner, (Entity{6, 1}));
  EXPECT_EQ(got.tick, 0x80000001);

  Sample restored{.local = 1};
  // Restore takes the owner as it is, not by name, and leaves local alone because the layout
  // doesn't know it.
  sample.layout.Restore(&restored, &sent);
  EXPECT_EQ(restored.speed, 0.0125f) << "a backup keeps the exact float";
  EXPECT_EQ(restored.owner, sent.owner);
  EXPECT_EQ(restored.local, 1);
}

TEST(Layout, FieldsBlendByTheirSmoothing) {
  const SampleLayout sample;
  Sample a{.number = 1, .speed = 1, .velocity = {1, 0, 0}}, b{.number = 2, .speed = 2, .velocity = {2, 0, 0}};
  a.armor.durability = 10;
  b.armor.durability = 20;
  const auto before = sample.Write(a), after = sample.Write(b);
  struct Case {
    float factor;
    bool beyond;
    int16_t number;
    float speed, velocity, durability;
  };
  // Halfway, number and speed keep the earlier value, having no smoothing. A factor below 0 is
  // held at the earlier state. Beyond the later state, Extrapolate goes on to 2.5, while
  // Interpolate stops at 20 and unsmoothed fields take the later value.
  for (const Case& c : {Case{0.5f, false, 1, 1, 1.5f, 15}, {-0.3f, false, 1, 1, 1, 10}, {1.5f, true, 2, 2, 2.5f, 20}}) {
    Sample got;
    sample.layout.Read(&got, {before.data(), after.data(), c.factor, c.beyond}, Names());
    EXPECT_EQ(got.number, c.number);
    EXPECT_FLOAT_EQ(got.speed, c.speed);
    EXPECT_FLOAT_EQ(got.velocity.x, c.velocity);
    EXPECT_FLOAT_EQ(got.armor.durability, c.durability) << c.factor;
  }
}

TEST(Layout, AnglesBlendAlongTheShorterWay) {
  ComponentLayout layout;
  LayoutBuilder<Armor>(layout).Field("angle", &Armor::durability, Factor(100, Smoothing::Angle));
  // A quarter of the shorter way is added: 350 to 20 is +30, which gives 357.5, and 10 to 350 is
  // -20, which gives 5. From 359 to 3 the result reaches 360 and comes back as 0, while -2.5 stays
  // negative.
  for (const auto& [from, to, expected] :
       {std::tuple(350.0f, 20.0f, 357.5f), {359, 3, 0}, {10, 350, 5}, {2, 354, 0}, {10, 90, 30}, {-5, 5, -2.5f}}) {
    // The step through int32_t is needed for -5: a negative float cast straight to an unsigned
    // type is undefined.
    const auto before = static_cast<uint32_t>(static_cast<int32_t>(from * 100));
    const auto after = static_cast<uint32_t>(static_cast<int32_t>(to * 100));
    Armor got;
    layout.Read(&got, {&before, &after, 0.25f}, Names());
    EXPECT_NEAR(got.durability, expected, 0.001f) << from;
  }
}

TEST(Layout, PropertiesAreSetAfterPlainFields) {
  ComponentLayout layout;
  // The property is declared first, yet its setter must run after durability is read; otherwise
  // the exact 37.12345 would overwrite the trimmed 37.123.
  LayoutBuilder<Armor>(layout)
      .Property(
          "trimmed", [](const Armor& armor) { return armor.durability; },
          [](Armor& armor, float value) { armor.durability = Trim(value, 1000); })
      .Field("durability", &Armor::durability);
  Armor armor{37.12345f};
  uint32_t words[2];
  layout.Write(&armor, words, Names());
  Armor got;
  layout.Read(&got, {words, words}, Names());
  EXPECT_EQ(got.durability, 37.123f);
}

TEST(Layout, ExchangedFieldsChangeTheHash) {
  ComponentLayout one, other;
  LayoutBuilder<Vec2>(one).Field("x", &Vec2::x).Field("y", &Vec2::y);
  LayoutBuilder<Vec2>(other).Field("y", &Vec2::y).Field("x", &Vec2::x);
  EXPECT_NE(one.Hash(), other.Hash());
}

TEST(RowLayout, SteadyChangeCostsNothing) {
  struct Counter {
    uint32_t value;
  };
  ComponentLayout counter;
  LayoutBuilder<Counter>(counter).Field("value", &Counter::value);
  RowLayout rows;
  rows.Add(counter, 0);

  RowWords baseline{120};
  // The values 100, 110 and 120 belong to ticks 10, 11 and 12, so the foretold value for tick 13
  // is 130. The row equals it and costs one bit; the reader needs the same foretold baseline.
  rows.Foretell(baseline, {110}, {100}, DeltaPredictor(13, 12, 11, 10));
  BitWriter writer;
  rows.Write(writer, {130}, baseline, {});
  EXPECT_EQ(writer.LengthInBits(), 1u);

  RowWords row;
  BitReader reader(writer.Data());
  rows.Read(reader, row, baseline, {});
  EXPECT_EQ(row, RowWords{130});
}

}  // namespace
}  // namespace engine
