/*
 * Describes the bot equipment places and the record of ids and lists that the game's code looks
 * up. The three BotPreset lists hold values of the enum described first, and the repository in the
 * header names the JSON file for the record.
 */
#include "items/data/UnclassifiedGameParametersData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// Pairs each enumerator with its name. All 24 are given, so a new one needs a line here as well as
// in the enum.
void Describe(engine::TypeBuilder<BotEquipmentSlotTypes>& t) {
  using enum BotEquipmentSlotTypes;
  t.Value("PrimaryWeapon", PrimaryWeapon);
  t.Value("SecondaryWeapon", SecondaryWeapon);
  t.Value("Handgun", Handgun);
  t.Value("MeleeWeapon", MeleeWeapon);
  t.Value("Backpack", Backpack);
  t.Value("Helmet", Helmet);
  t.Value("AssaultVest", AssaultVest);
  t.Value("Armor", Armor);
  t.Value("BodyPartTorso", BodyPartTorso);
  t.Value("BodyPartArms", BodyPartArms);
  t.Value("BodyPartLegs", BodyPartLegs);
  t.Value("BodyPartHead", BodyPartHead);
  t.Value("SafeStash", SafeStash);
  t.Value("AuthenticatorChip", AuthenticatorChip);
  t.Value("BodyPartLeftArm", BodyPartLeftArm);
  t.Value("BodyPartRightArm", BodyPartRightArm);
  t.Value("BodyPartLeftLeg", BodyPartLeftLeg);
  t.Value("BodyPartRightLeg", BodyPartRightLeg);
  t.Value("InvisibleStorage", InvisibleStorage);
  t.Value("BodyPartHeadCamouflage", BodyPartHeadCamouflage);
  // Each content value is the negated number of its slot: Backpack is 5 and BackpackContent is -5,
  // SafeStash is 13 and SafeStashContent is -13. Keep the pairs in step when you change a number.
  t.Value("BackpackContent", BackpackContent);
  t.Value("AssaultVestContent", AssaultVestContent);
  t.Value("SafeStashContent", SafeStashContent);
  t.Value("InvisibleStorageContent", InvisibleStorageContent);
}

void UnclassifiedGameParametersData::Describe(engine::TypeBuilder<UnclassifiedGameParametersData>& t) {
  t.Field("XpItemTemplateId", &UnclassifiedGameParametersData::XpItemTemplateId);
  t.Field("DefaultShelterModuleItemTemplateId", &UnclassifiedGameParametersData::DefaultShelterModuleItemTemplateId);
  t.Field("DefaultShelterItemTemplateId", &UnclassifiedGameParametersData::DefaultShelterItemTemplateId);
  t.Field("MarketCategories", &UnclassifiedGameParametersData::MarketCategories);
  t.Field("MarketCategoryRarity", &UnclassifiedGameParametersData::MarketCategoryRarity);
  t.Field("AccountTemplateId", &UnclassifiedGameParametersData::AccountTemplateId);
  t.Field("OrderedInventoryTemplateIds", &UnclassifiedGameParametersData::OrderedInventoryTemplateIds);
  // All three lists have the same element type, so the compiler doesn't stop a place from being in
  // the wrong list or in several.
  t.Field("BotPresetSingleItemTypes", &UnclassifiedGameParametersData::BotPresetSingleItemTypes);
  t.Field("BotPresetContainerWithContentTypes", &UnclassifiedGameParametersData::BotPresetContainerWithContentTypes);
  t.Field("BotPresetWeaponItemTypes", &UnclassifiedGameParametersData::BotPresetWeaponItemTypes);
}

}  // namespace items
