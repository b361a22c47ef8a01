/*
 * Shows a cartridge's class as that many pooled pips, and creates or destroys only the difference
 * when the level changes.
 */
#include "ui/items/views/item/LevelCartridgeView.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/components/CartridgeComponent.h"
#include "items/model/Item.h"

namespace ui {

void LevelCartridgeView::Describe(engine::TypeBuilder<LevelCartridgeView>& t) {
  t.Base<ItemComponentView>();
  t.Field("_levelViewPool", &LevelCartridgeView::_levelViewPool);
  t.Field("_showLevel", &LevelCartridgeView::_showLevel);
}

bool LevelCartridgeView::SetLevel(const items::Item& item) {
  const auto* cartridge = item.GetComponent<items::CartridgeComponent>();
  if (!cartridge || !_showLevel) return false;
  SetLevel(cartridge->Class());
  return true;
}

void LevelCartridgeView::SetLevel(int32_t level) {
  // A negative level counts as 0; cast directly, it would become a huge count. Going from 5 pips
  // to 3 destroys the last two, each before its reference is popped.
  const auto count = static_cast<size_t>(std::max(level, 0));
  while (_views.size() < count) _views.emplace_back(&_levelViewPool.Instantiate(Object()));
  for (; _views.size() > count; _views.pop_back()) _levelViewPool.Destroy(*_views.back());
}

}  // namespace ui
