/*
 * Turns an item's armor class and durability into a row of coloured pips. The overload for items
 * works out the current and the full class, and the overload for numbers creates, colours and
 * hides the pips.
 */
#include "ui/items/views/equipment/LevelArmorView.h"

#include <algorithm>

#include "battle/rules/damage/Armor.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "items/components/BodyComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/model/Item.h"

namespace ui {

void LevelArmorView::Describe(engine::TypeBuilder<LevelArmorView>& t) {
  t.Base<ItemComponentView>();
  t.Field("_levelTemplate", &LevelArmorView::_levelTemplate);
  t.Field("_normalColor", &LevelArmorView::_normalColor);
  t.Field("_emptyColor", &LevelArmorView::_emptyColor);
  t.Field("_brokenColor", &LevelArmorView::_brokenColor);
}

bool LevelArmorView::SetLevel(const items::Item& item) {
  const auto* armor = item.GetComponent<items::ArmorComponent>();
  const auto* durability = item.GetComponent<items::DurabilityComponent>();
  if (!armor) {
    SetLevel(0, -1);
  } else if (!durability) {
    SetLevel(armor->ArmorClass(), -1);
  } else {
    // The class calculation takes the fraction that is left, not the points: 20 of 80 gives 0.25.
    const float left = durability->Durability() / durability->MaxDurability();
    SetLevel(
        battle::ArmorUtils::CalculateArmorCurrentClass(armor->ArmorClass(), left, armor->DecreaseArmorClassThreshold()),
        armor->ArmorClass());
  }
  return armor != nullptr;
}

void LevelArmorView::SetLevel(int32_t currentLevel, int32_t maxLevel) {
  // Negative levels are clamped before the cast, since -1 as size_t would be a huge count.
  const auto filled = static_cast<size_t>(std::max(currentLevel, 0));
  const size_t count = std::max(filled, static_cast<size_t>(std::max(maxLevel, 0)));
  while (_levels.size() < count)
    _levels.emplace_back(engine::Instantiate(*_levelTemplate, &Object())->Find<engine::Image>());
  for (size_t i = 0; i < _levels.size(); ++i) {
    engine::Image& pip = *_levels[i];
    // With levels 2 of 5, pips 0 and 1 are normal and 2 to 4 empty; with 0 of 5, all five get the
    // broken colour. Pips beyond count stay in _levels but are switched off.
    pip.SetColor(ColorOf(i < filled ? _normalColor : filled > 0 ? _emptyColor : _brokenColor));
    pip.Object().SetActive(i < count);
  }
}

}  // namespace ui
