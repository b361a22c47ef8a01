#include <memory>

#include <gtest/gtest.h>

#include "core/scripting/BlackboardData.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "engine/base/Error.h"
#include "engine/testing/LogCapture.h"

namespace core {

using engine::LogCapture;
using engine::LogLevel;

namespace {

constexpr auto kEqual = CompareResult::Equal, kNotEqual = CompareResult::NotEqual;
constexpr auto kGreater = CompareResult::Greater | kNotEqual, kLess = CompareResult::Less | kNotEqual;

}  // namespace

TEST(Blackboard, AsksItsParents) {
  LogCapture log;
  const UniqueId known = UniqueId::New(), hidden = UniqueId::New(), unknown = UniqueId::New();
  Blackboard root, middle(&root), leaf(&middle);
  root.Add(known, std::make_shared<IntegerProperty>(1));
  root.Add(hidden, std::make_shared<IntegerProperty>(2));
  leaf.Add(hidden, nullptr);

  EXPECT_EQ(leaf.Get<IntegerProperty>(known)->Value, 1);
  EXPECT_EQ(leaf.TryGet<IntegerProperty>(hidden)->Value, 2);
  EXPECT_EQ(leaf.TryGet(unknown), nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.Text();
  EXPECT_EQ(leaf.Get(hidden), nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error, "Blackboard property not found! (propertyId=" + hidden.ToString()), 1);
  EXPECT_EQ(leaf.Get(unknown), nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error, "Blackboard property not found! (propertyId=" + unknown.ToString()), 3);
  EXPECT_THROW(leaf.Get<FloatProperty>(known), engine::Error);

  root.Add(known, std::make_shared<IntegerProperty>(9));
  EXPECT_EQ(log.Count(LogLevel::Error, "Blackboard already contains property!"), 1);
  EXPECT_EQ(root.Get<IntegerProperty>(known)->Value, 1);
}

TEST(BlackboardProperty, ComparesTheArgumentWithItself) {
  const auto compare = [](const IBlackboardProperty& own, const IBlackboardProperty& value) {
    return own.Compare(&value);
  };
  using Vector = Vector3Property;
  EXPECT_EQ(compare(FloatProperty(1), FloatProperty(2)), kGreater);
  EXPECT_EQ(static_cast<int>(kGreater), 5);
  EXPECT_EQ(compare(FloatProperty(2), FloatProperty(1)), kLess);
  EXPECT_EQ(compare(FloatProperty(2), FloatProperty(2)), kEqual);
  EXPECT_EQ(compare(FloatProperty(2), IntegerProperty(2)), kNotEqual);
  EXPECT_EQ(FloatProperty(2).Compare(nullptr), kNotEqual);
  EXPECT_EQ(compare(Vector({0, 0, 0}), Vector({0.00005f, 0, 0})), kEqual);
  EXPECT_EQ(compare(Vector({0, 0, 0}), Vector({1, 1, -1})), kNotEqual);
  EXPECT_EQ(compare(Vector({0, 0, 0}), Vector({1, 1, 1})), kGreater);
  EXPECT_EQ(compare(EntityProperty({1, 2}), EntityProperty({1, 1})), kLess);
  EXPECT_EQ(compare(EntityProperty({1, 2}), FloatProperty(1)), kEqual);
  EXPECT_EQ(compare(ExitZoneIdProperty(1), LocationIdProperty(1)), kNotEqual);
  EXPECT_THROW(compare(ListFloatProperty(), ListFloatProperty()), engine::Error);
}

TEST(BlackboardProperty, ListsShareTheirElementsUntilCloned) {
  ListIntegerProperty first, second;
  first.Value = {std::make_shared<IntegerProperty>(1)};
  second.Set(&first);
  const auto clone = first.Clone();
  first.Value->front()->Value = 7;
  EXPECT_EQ(second.Value->front()->Value, 7);
  EXPECT_EQ(engine::As<ListIntegerProperty>(clone.get())->Value->front()->Value, 1);
}

TEST(BlackboardPropertySettings, KeepsTheKind) {
  const UniqueId id = UniqueId::New();
  Blackboard blackboard;
  blackboard.Add(id, std::make_shared<IntegerProperty>(1));
  EXPECT_TRUE(BlackboardPropertySettings(id, std::make_shared<FloatProperty>(2)).ConfigureProperty(blackboard));
  EXPECT_EQ(blackboard.Get<IntegerProperty>(id)->Value, 1);
  EXPECT_TRUE(BlackboardPropertySettings(id, std::make_shared<IntegerProperty>(2)).ConfigureProperty(blackboard));
  EXPECT_EQ(blackboard.Get<IntegerProperty>(id)->Value, 2);
  EXPECT_FALSE(BlackboardPropertySettings(UniqueId::New(), nullptr).ConfigureProperty(blackboard));
}

}  // namespace core
