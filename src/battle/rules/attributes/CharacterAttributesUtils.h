#pragma once

#include "battle/rules/attributes/AttributesHolders.h"

namespace items {
class Equipment;
struct OverweightSettingsData;
}  // namespace items

namespace battle {

struct CharacterAttributesState;

// Fills the groups of a character's attributes anew.
namespace CharacterAttributesUtils {

void UpdateModificationsFromEquipment(const items::Equipment& equipment, CharacterAttributes& attributes);
// From what the host knows of the weapon in hand, which its old ergonomics are no part of.
void UpdateModificationsFromErgonomics(const items::IAttributeModificationsDataRepository& modifications,
                                       CharacterAttributes& attributes);
// True when the state that the simulation reads has to follow.
bool UpdateModificationsFromOverweight(const items::OverweightSettingsData& settings,
                                       const items::IAttributeModificationsDataRepository& modifications,
                                       const items::Equipment& equipment, CharacterAttributes& attributes,
                                       CharacterOverweightState& overweightState);

}  // namespace CharacterAttributesUtils
}  // namespace battle
