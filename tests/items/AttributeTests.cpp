/*
 * Checks how an attribute's value is worked out from its base value and the modifiers of its
 * sources. The fixture loads two attributes, the number 7 with a base of 100 and the switch 52,
 * and Read turns short JSON texts into modification sources for the host. Types have to be
 * registered before any such text is read, because the modifiers are created by their type names.
 */
#include <gtest/gtest.h>

#include "core/Register.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "items/Register.h"
#include "items/attributes/AttributeHost.h"

namespace items {

namespace {

constexpr auto kNumber = AttributeId::JumpHeightMultiplier;
constexpr auto kSwitch = AttributeId::MiniMapAbility;

class AttributeTest : public testing::Test {
 protected:
  AttributeTest() {
    core::RegisterTypes(engine::TypeRegistry::Shared());
    RegisterTypes(engine::TypeRegistry::Shared());
    // The host was built on this repository while it was still empty, so it has to see attributes
    // that are loaded later.
    attributes.InitializeFrom(json);
    EXPECT_TRUE(attributes.Load(R"([{"Id": 7, "FloatBaseValue": 100}, {"Id": 52, "AttributeType": 1}])"));
  }

  AttributeModificationSourcePtr Read(const std::string& type, const std::string& modifiers) const {
    // The text becomes valid JSON only when WithTypeIds has replaced the names after @.
    return json.DeserializeObject<AttributeModificationSourcePtr>(
        engine::WithTypeIds("{\"$type\": @" + type + ", \"AttributeModifiers\": [" + modifiers + "]}"));
  }

  const core::TypeResolver typeResolver;
  const core::JsonAbstractionSerializer json{typeResolver, core::JsonAbstractionSerializer::Form::DesignData};
  AttributeDataRepository attributes;
  AttributeHost host{attributes};
};

}  // namespace

TEST_F(AttributeTest, SumsUpChanges) {
  const std::string early = R"({"$type": @AttributeAbsoluteModifier, "AttributeId": 7, "AbsoluteChange": 10,
                                "ApplyBeforeRelativeModifiers": true})";
  const std::string late = R"({"$type": @AttributeAbsoluteModifier, "AttributeId": 7, "AbsoluteChange": 1})";
  const auto relative = [](const char* change) {
    return R"({"$type": @AttributeRelativeModifier, "AttributeId": 7, "RelativeChange": )" + std::string(change) + "}";
  };
  const auto overwrite = [](const char* value, const char* priority) {
    return R"({"$type": @AttributeOverwriteModifier, "AttributeId": 7, "Value": )" + std::string(value) +
           R"(, "Priority": )" + priority + "}";
  };
  // In the second case the early change comes first, then the relative one, then the late one:
  // (100 + 10) * 1.5 + 1 = 166. A decrease by more than everything ends at 0.1, not below zero. Of
  // the overwriting modifiers the highest priority wins, and the first one listed among equals; it
  // also ignores the late change. A negative priority has no effect, nor has a switch modifier on
  // a number.
  const std::pair<std::string, float> cases[] = {
      {"", 100},
      {late + "," + relative("0.5") + "," + early, 166},  // changes apply in a fixed order, however they are listed
      {relative("0.25") + "," + relative("0.25"), 150},   // relative increases add up
      {relative("-0.5") + "," + relative("-0.5"), 25},    // relative decreases multiply
      {relative("-2"), 0.1f},
      {overwrite("5", "2") + "," + overwrite("6", "3") + "," + overwrite("7", "3") + "," + late, 6},
      {overwrite("5", "-1"), 100},
      {R"({"$type": @AttributeSwitchModifier, "AttributeId": 7, "Value": true})", 100}};
  for (const auto& [modifiers, value] : cases) {
    // Sources stay with the host, so without this the modifiers of earlier cases would count as
    // well.
    host.ClearAttributeModificationSources();
    host.AddAttributeModificationSource(Read("AttributeModificationsSource", modifiers));
    EXPECT_FLOAT_EQ(host.TryGetFloatValue(kNumber).value_or(-1), value) << modifiers;
  }

  host.SetAttributeValue(kNumber, {.FloatBaseValue = 40});
  host.ClearAttributeModificationSources();
  AttributeModificationsSourceGroup group;
  // The host takes the group itself, not what it holds now: the loop below replaces its content,
  // and the value follows without another call.
  host.RegisterAttributeModificationSourceGroup(group);
  const AttributeModificationSourcePtr growing =
      Read("AttributeDynamicModificationsSource", relative("0.25") + "," + late);
  // The multiplier scales each change before it is applied. With 2 the value is 40 * (1 + 0.5) + 2
  // = 62, with -2 it is 40 * (1 - 0.5) - 2 = 18, and 0 leaves the base of 40.
  for (const auto& [multiplier, value] : {std::pair(2.0f, 62.0f), {0.0f, 40.0f}, {-2.0f, 18.0f}}) {
    group = {WithMultiplier(growing, multiplier)};
    EXPECT_EQ(host.TryGetFloatValue(kNumber), value);
  }
  EXPECT_EQ(host.TryGetFloatBaseValue(kNumber), 40);
}

TEST_F(AttributeTest, KeepsNumbersAndSwitchesApart) {
  const engine::LogCapture log;
  host.AddAttributeModificationSource(
      Read("AttributeModificationsSource", R"({"$type": @AttributeSwitchModifier, "AttributeId": 52, "Value": true})"));
  EXPECT_EQ(host.TryGetBooleanValue(kSwitch), true);
  // Asking for the wrong kind of value gives nothing rather than a converted one, and so does an
  // attribute that wasn't loaded.
  EXPECT_FALSE(host.TryGetFloatValue(kSwitch));
  EXPECT_FALSE(host.TryGetBooleanValue(kNumber));
  EXPECT_FALSE(host.TryGetFloatValue(AttributeId::WalkAbility));
}

}  // namespace items
