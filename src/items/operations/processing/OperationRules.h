#pragma once

#include <cstdint>
#include <optional>

#include "core/wire/IConnectionId.h"

namespace core {
class ConfigVarManager;
}

namespace items {

enum class AttributeId : int32_t;
class Equipment;
struct GameplayConstantsData;
class IItemsFilter;
struct InteractionSettingsData;
class Item;
class ItemsOperationContext;

// Settings and checks that many operations use.
namespace Utils {

void RegisterConfigVars(core::ConfigVarManager& vars);
// Whether swapping may replace body parts that belong to the character's frame.
bool SwapBodyPartsToFrameEnabled();

// The value of the player's attribute; nothing when the player has no such attribute.
std::optional<float> GetAttributeValue(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                       AttributeId attributeId);
// Whether the filter accepts any item of the equipment, at any depth. `blockingItem` becomes the first such item.
bool IsSessionEntranceRestrictedByItem(const IItemsFilter* filter, const Equipment& equipment, Item*& blockingItem);
// Both return null when the design data is missing.
const GameplayConstantsData* GetGameplayConstants(const ItemsOperationContext& context);
const InteractionSettingsData* GetInteractionSettings(const ItemsOperationContext& context);
float GetSpawnDelayDuration(const ItemsOperationContext& context);  // seconds

}  // namespace Utils
}  // namespace items
