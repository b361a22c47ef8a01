/*
 * Loads one AI settings record from JSON that gives few of its fields, and checks that these are
 * taken over while the others get their defaults, also deep inside nested objects and lists.
 */
#include <gtest/gtest.h>

#include "ai/settings/AiSettings.h"
#include "core/Register.h"
#include "core/scripting/Properties.h"
#include "engine/serial/TypeNames.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"

namespace ai {

TEST(AiSettings, MissingFieldsGetDefaults) {
  // The types have to be registered before loading, because the JSON picks some of its objects by
  // type name.
  core::RegisterTypes(engine::TypeRegistry::Shared());
  items::RegisterTypes(engine::TypeRegistry::Shared());
  const core::TypeResolver types;
  AISettingsDataRepository repository;
  repository.InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  ASSERT_TRUE(repository.Load(engine::WithTypeIds(R"([{
    "Id": "00000000-0000-0000-0000-000000000001",
    "RangeFightSettings": {"AccuracyBase": 0.7, "DamageData": {"Damage": 12}},
    "AttributeModifications": {"$type": "@AttributeModificationsSource", "AttributeModifiers": []},
    "OverrideBodyPartData": [{"BodyPartType": 4, "StatusChanceMultiplier": {"Jammed": 0.5}}],
    "AlertStateSettings": {"ImpactSettings": {"ImpactSourceInvestigationPriority": [{"ThreatLevel": 3}]},
                           "HearingSettings": {"MinSoundLevel": 4}},
    "BlackboardProperties": [{"PropertyId": "00000000-0000-0000-0000-000000000002",
                              "PropertyValue": {"$type": "@FloatProperty", "Value": 8}}]}])")));
  const AISettingsData& data = *repository.GetAllData().at(0);
  EXPECT_FLOAT_EQ(data.RangeFightSettings.AccuracyBase, 0.7f);
  // The JSON has RangeFightSettings but not this field, so a partly given object must keep the
  // defaults of the rest. AlertSettings, below, is missing as a whole.
  EXPECT_EQ(data.RangeFightSettings.FirstAttackTimeout, 1);
  EXPECT_EQ(data.RangeFightSettings.DamageData.Damage, 12);
  EXPECT_EQ(data.AlertSettings.AlertDuration, 15);
  EXPECT_TRUE(data.AttributeModifications);
  ASSERT_EQ(data.OverrideBodyPartData.size(), 1u);
  // Elements of a list get defaults too: this one gives its type and one multiplier, but no
  // health.
  EXPECT_EQ(data.OverrideBodyPartData[0].MaxHealth, 50);
  EXPECT_EQ(data.OverrideBodyPartData[0].StatusChanceMultiplier.At(items::BodyPartStatus::Jammed), 0.5f);
  EXPECT_EQ(data.AlertStateSettings.ImpactSettings.ImpactSourceInvestigationPriority.at(0).ThreatLevel, 3);
  // The JSON gives the number 4 here, while the status "Jammed" above is given by name. Both forms
  // must be read.
  EXPECT_EQ(data.AlertStateSettings.HearingSettings.MinSoundLevel, AiSoundLevel::Average);
  const auto* value = engine::As<const core::FloatProperty>(data.BlackboardProperties.at(0).PropertyValue.get());
  // Stops the test if the value was read as another type, since the next line follows the pointer.
  ASSERT_TRUE(value);
  EXPECT_EQ(value->Value, 8);
}

}  // namespace ai
