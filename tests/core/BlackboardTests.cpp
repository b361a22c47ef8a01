/*
 * Covers the blackboard, a store of typed properties found by id, and the objects that read from
 * it or write to it. Lookups pass from a board to its parents; properties can be compared, copied
 * and cloned; settings write a value into an existing property. Params, read here from design
 * data, yield either a constant of their own or a property of the board. Several tests count log
 * messages, because a failed lookup returns null and reports itself only there.
 */
#include <memory>

#include <gtest/gtest.h>

#include "core/scripting/BlackboardData.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/ListProperties.h"
#include "core/scripting/Register.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Error.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"

namespace core {

using engine::LogCapture;
using engine::LogLevel;

namespace {

constexpr auto kEqual = CompareResult::Equal, kNotEqual = CompareResult::NotEqual;
// An ordered result carries the NotEqual bit too, so a check for inequality also holds for greater
// and less.
constexpr auto kGreater = CompareResult::Greater | kNotEqual, kLess = CompareResult::Less | kNotEqual;

}  // namespace

TEST(Blackboard, AsksItsParents) {
  LogCapture log;
  const UniqueId known = UniqueId::New(), hidden = UniqueId::New(), unknown = UniqueId::New();
  // Parents come first, because the children point to them and are destroyed before them.
  Blackboard root, middle(&root), leaf(&middle);
  root.Add(known, std::make_shared<IntegerProperty>(1));
  root.Add(hidden, std::make_shared<IntegerProperty>(2));
  // The id is now present in leaf but without a property. TryGet looks past such an entry and
  // finds the 2 in root, while Get stops at it and returns null.
  leaf.Add(hidden, nullptr);

  EXPECT_EQ(leaf.Get<IntegerProperty>(known)->Value, 1);
  EXPECT_EQ(leaf.TryGet<IntegerProperty>(hidden)->Value, 2);
  EXPECT_EQ(leaf.TryGet(unknown), nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.Text();
  EXPECT_EQ(leaf.Get(hidden), nullptr);
  // A single error, because the empty entry in leaf ends the search there.
  EXPECT_EQ(log.Count(LogLevel::Error, "Blackboard property not found! (propertyId=" + hidden.ToString()), 1);
  EXPECT_EQ(leaf.Get(unknown), nullptr);
  // Each of the three boards on the way up logs its own miss.
  EXPECT_EQ(log.Count(LogLevel::Error, "Blackboard property not found! (propertyId=" + unknown.ToString()), 3);
  // A property of the wrong kind throws, unlike a missing one.
  EXPECT_THROW(leaf.Get<FloatProperty>(known), engine::Error);

  // The second Add is logged and dropped; the first value stays.
  root.Add(known, std::make_shared<IntegerProperty>(9));
  EXPECT_EQ(log.Count(LogLevel::Error, "Blackboard already contains property!"), 1);
  EXPECT_EQ(root.Get<IntegerProperty>(known)->Value, 1);
}

TEST(BlackboardProperty, ComparesTheArgumentWithItself) {
  // The result describes the argument as seen from the property: with 1 as own and 2 as value it
  // is greater.
  const auto compare = [](const IBlackboardProperty& own, const IBlackboardProperty& value) {
    return own.Compare(&value);
  };
  using Vector = Vector3Property;
  EXPECT_EQ(compare(FloatProperty(1), FloatProperty(2)), kGreater);
  // Pins the numeric value of the combined flags, so renumbering CompareResult fails here.
  EXPECT_EQ(static_cast<int>(kGreater), 5);
  EXPECT_EQ(compare(FloatProperty(2), FloatProperty(1)), kLess);
  EXPECT_EQ(compare(FloatProperty(2), FloatProperty(2)), kEqual);
  // Different kinds are unequal without an order, even though both hold 2.
  EXPECT_EQ(compare(FloatProperty(2), IntegerProperty(2)), kNotEqual);
  EXPECT_EQ(FloatProperty(2).Compare(nullptr), kNotEqual);
  // Vectors are compared with a tolerance: a difference of 0.00005 still counts as equal.
  EXPECT_EQ(compare(Vector({0, 0, 0}), Vector({0.00005f, 0, 0})), kEqual);
  // One smaller component is enough to leave the vectors unordered; {1, 1, 1} is larger in all
  // three and therefore greater.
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
  // Taken before the change below, so its 1 proves that cloning copies the elements, whereas Set
  // shares them.
  const auto clone = first.Clone();
  first.Value->front()->Value = 7;
  EXPECT_EQ(second.Value->front()->Value, 7);
  EXPECT_EQ(engine::As<ListIntegerProperty>(clone.get())->Value->front()->Value, 1);
}

TEST(BlackboardPropertySettings, KeepsTheKind) {
  const UniqueId id = UniqueId::New();
  Blackboard blackboard;
  blackboard.Add(id, std::make_shared<IntegerProperty>(1));
  // True doesn't mean that a value was written: the float is ignored, and the integer keeps its 1.
  EXPECT_TRUE(BlackboardPropertySettings(id, std::make_shared<FloatProperty>(2)).ConfigureProperty(blackboard));
  EXPECT_EQ(blackboard.Get<IntegerProperty>(id)->Value, 1);
  EXPECT_TRUE(BlackboardPropertySettings(id, std::make_shared<IntegerProperty>(2)).ConfigureProperty(blackboard));
  EXPECT_EQ(blackboard.Get<IntegerProperty>(id)->Value, 2);
  EXPECT_FALSE(BlackboardPropertySettings(UniqueId::New(), nullptr).ConfigureProperty(blackboard));
}

TEST(BlackboardParams, ComeFromDesignData) {
  engine::TypeRegistry types;
  RegisterScriptingTypes(types);
  const TypeResolver resolver(types);
  const JsonAbstractionSerializer design(resolver, JsonAbstractionSerializer::Form::DesignData);
  const auto read = [&]<class T>(std::type_identity<T>, const char* text) {
    return design.DeserializeObject<T>(engine::WithTypeIds(text));
  };
  Blackboard blackboard;
  // The same id stands in the design texts below; they have to change together.
  const UniqueId id = *UniqueId::Parse("5d0ffd4d-58c4-44b4-8ba0-9c8d0ab5f7e3");
  blackboard.Add(id, std::make_shared<IntegerProperty>(7));

  const auto constant = read(std::type_identity<BlackboardPropertyParam<FloatProperty>>(),
                             R"({"_data": {"PropertyValue": {"$type": "@FloatProperty", "Value": 2.5}}})");
  EXPECT_EQ(constant.GetExactProperty(blackboard)->Value, 2.5f);
  const auto variable = read(std::type_identity<BlackboardPropertyParam<>>(),
                             R"({"$type": "@BlackboardPropertyParam", "_data": {"UseValueFromBlackboard": true,
                                 "PropertyId": "5d0ffd4d-58c4-44b4-8ba0-9c8d0ab5f7e3"}})");
  // The pointers are equal, so the param hands out the board's own property and not a copy.
  EXPECT_EQ(variable.GetProperty(blackboard), blackboard.Get(id));
  const auto wrongKind = read(std::type_identity<BlackboardPropertyParam<FloatProperty>>(),
                              R"({"_data": {"UseValueFromBlackboard": true,
                                  "PropertyId": "5d0ffd4d-58c4-44b4-8ba0-9c8d0ab5f7e3"}})");
  // Here a wrong kind gives null, where Blackboard::Get throws.
  EXPECT_EQ(wrongKind.GetExactProperty(blackboard), nullptr);
  const auto player = read(std::type_identity<PlayerPropertyParam>(),
                           R"({"$type": "@PlayerPropertyParam", "_data": {"PlayerType": 1,
                               "PropertyId": "5d0ffd4d-58c4-44b4-8ba0-9c8d0ab5f7e3"}})");
  EXPECT_EQ(player.GetProperty(blackboard), blackboard.Get(id));
  // Read through the interface, so the $type in the text alone decides which class is created.
  const auto list = read(std::type_identity<std::unique_ptr<IBlackboardProperty>>(),
                         R"({"$type": "@ListIntegerProperty", "Value": [{"$type": "@IntegerProperty", "Value": 3}]})");
  EXPECT_EQ(engine::As<ListIntegerProperty>(list.get())->Value->front()->Value, 3);
}

}  // namespace core
