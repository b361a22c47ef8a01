/*
 * Decides how an object may be highlighted, either from an item's overrides or from the settings
 * of a scene object. For items, the override can sit on the item itself or on a chip in its
 * equipment, and the two are merged.
 */
#include "battle/rules/world/HighlightedObject.h"

#include "engine/bridge/Conversion.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/Item.h"

namespace battle {

using HighlightType = HighlightedObject::HighlightType;
using items::HighlightedObjectOverride;

static const HighlightedObjectOverride* GetHighlightedOverride(const items::Item& item) {
  // The cast gives null for an item without a container or with one of another kind, and the
  // lookup then ends with no override.
  const auto* equipment = dynamic_cast<const items::EquipmentContainerAdapter*>(item.Container());
  const items::Item* chip =
      equipment ? equipment->Equipment().GetItemFromSlot(items::EquipmentSlotType::AuthenticatorChip) : nullptr;
  return chip ? chip->GetComponent<HighlightedObjectOverride>() : nullptr;
}

std::optional<HighlightedObject> HighlightUtils::TryGetHighlightedObject(const items::Item& item) {
  const auto* own = item.GetComponent<HighlightedObjectOverride>();
  const auto* chip = GetHighlightedOverride(item);
  if (!own && !chip) return std::nullopt;
  // The two sources have opposite priority: the switches come from the item first, the effect type
  // from the chip first. If both exist, the item decides whether the effect is shown and the chip
  // which type it has. If only one exists, it supplies everything.
  const items::HighlightedObjectOverrideData& data = (own ? own : chip)->Data();
  return HighlightedObject::Create(HighlightType::Available, (chip ? chip : own)->Data().EffectHighlightType,
                                   !data.DisableTargetHighlight, !data.DisableEffectHighlight, !data.DisableStroke);
}

void HighlightedObjectAuthoring::Describe(engine::TypeBuilder<HighlightedObjectAuthoring>& t) {
  t.Base<engine::Component>();
  t.Field("_supportStroke", &HighlightedObjectAuthoring::_supportStroke);
  t.Field("_supportTargetHighlight", &HighlightedObjectAuthoring::_supportTargetHighlight);
  t.Field("_supportEffectHighlight", &HighlightedObjectAuthoring::_supportEffectHighlight);
}

void HighlightedObjectAuthoring::Convert(engine::ConvertContext& context) {
  // Create takes target, effect and stroke in that order, unlike the fields above. All three are
  // bools, so a mix-up would still compile.
  context.Add(HighlightedObject::Create(HighlightType::Available, EffectHighlightType::Default, _supportTargetHighlight,
                                        _supportEffectHighlight, _supportStroke));
}

}  // namespace battle
