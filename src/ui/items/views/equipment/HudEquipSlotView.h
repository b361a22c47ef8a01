#pragma once

#include <cstdint>

#include "ui/framework/style/UiStyleConfig.h"

namespace ui {

class HighlightingView;
class ItemView;

// A weapon in the quick bar of a raid.
class HudEquipSlotView final : public BaseView {
 public:
  ENGINE_TYPE(HudEquipSlotView)

  enum class State : uint8_t { Empty, Selected, NotSelected, ReloadNeeded, ReloadImpossible, Hidden };
  void SetSlotState(State state);
  // Marks a weapon that can't be used now.
  void SetAvailabilityHighlighting(bool available) const;

  ui::ItemView& ItemView() const;

  void OnStart() override;

 private:
  engine::Ref<ui::ItemView> _itemView;
  engine::Ref<HighlightingView> _availabilityHighlightingView;
  UiColorPresetGroupConfig<State> _uiStyleGroupConfig;
};
void Describe(engine::TypeBuilder<HudEquipSlotView::State>& t);

}  // namespace ui
