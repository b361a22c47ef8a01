#pragma once

#include <cstdint>

#include "engine/scene/SceneObject.h"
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
  // Lets a weapon blink that the player has chosen and that comes later.
  void SetAwaited(bool awaited) const { _awaitedMark->SetActive(awaited); }

  ui::ItemView& ItemView() const;

  void OnStart() override;

 private:
  engine::Ref<ui::ItemView> _itemView;
  engine::Ref<HighlightingView> _availabilityHighlightingView;
  engine::Ref<engine::SceneObject> _awaitedMark;
  UiColorPresetGroupConfig<State> _uiStyleGroupConfig;
};
void Describe(engine::TypeBuilder<HudEquipSlotView::State>& t);

}  // namespace ui
