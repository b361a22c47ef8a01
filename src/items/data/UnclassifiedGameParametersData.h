#pragma once

#include <cstdint>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"

namespace items {

// A place in a bot's equipment. Positive numbers are equipment slots; negative numbers are the content of the container
// in that slot.
enum class BotEquipmentSlotTypes : int32_t {
  PrimaryWeapon = 1,
  SecondaryWeapon = 2,
  Handgun = 3,
  MeleeWeapon = 4,
  Backpack = 5,
  Helmet = 6,
  AssaultVest = 7,
  Armor = 8,
  BodyPartTorso = 9,
  BodyPartArms = 10,
  BodyPartLegs = 11,
  BodyPartHead = 12,
  SafeStash = 13,
  AuthenticatorChip = 14,
  BodyPartLeftArm = 16,
  BodyPartRightArm = 17,
  BodyPartLeftLeg = 18,
  BodyPartRightLeg = 19,
  InvisibleStorage = 21,
  BodyPartHeadCamouflage = 25,
  BackpackContent = -5,
  AssaultVestContent = -7,
  SafeStashContent = -13,
  InvisibleStorageContent = -21
};
void Describe(engine::TypeBuilder<BotEquipmentSlotTypes>& t);

// Ids of design data that the code uses, and that belong to no other settings.
struct UnclassifiedGameParametersData {
  ENGINE_RECORD(UnclassifiedGameParametersData)
  core::UniqueId XpItemTemplateId;
  core::UniqueId DefaultShelterModuleItemTemplateId;
  core::UniqueId DefaultShelterItemTemplateId;
  core::UniqueId MarketCategories;
  int32_t MarketCategoryRarity = 0;
  core::UniqueId AccountTemplateId;
  std::vector<core::UniqueId> OrderedInventoryTemplateIds;
  std::vector<BotEquipmentSlotTypes> BotPresetSingleItemTypes;
  std::vector<BotEquipmentSlotTypes> BotPresetContainerWithContentTypes;
  std::vector<BotEquipmentSlotTypes> BotPresetWeaponItemTypes;
};

using IUnclassifiedGameParametersDataRepository = core::ISingleObjectDataRepository<UnclassifiedGameParametersData>;

class UnclassifiedGameParametersDataRepository final
    : public core::SingleObjectDataRepository<UnclassifiedGameParametersData> {
 public:
  std::string_view FilePath() const override { return "unclassified_game_parameters.json"; }
};

}  // namespace items
