#pragma once

#include "battle/rules/state/AttributesHolders.h"

namespace items {
class Equipment;
struct OverweightSettingsData;
}  // namespace items

namespace battle {

struct CharacterAttributesState;

// Functions that fill the groups of a character's modifiers anew.
namespace CharacterAttributesUtils {

void UpdateModificationsFromEquipment(const items::Equipment& equipment, CharacterAttributes& attributes);
// Uses the ergonomics of the weapon in hand, without the modifiers that its ergonomics gave before.
void UpdateModificationsFromErgonomics(const items::IAttributeModificationsDataRepository& modifications,
                                       CharacterAttributes& attributes);
// Returns true when the character's CharacterAttributesState has to be updated.
bool UpdateModificationsFromOverweight(const items::OverweightSettingsData& settings,
                                       const items::IAttributeModificationsDataRepository& modifications,
                                       const items::Equipment& equipment, CharacterAttributes& attributes,
                                       CharacterOverweightState& overweightState);

}  // namespace CharacterAttributesUtils
}  // namespace battle
