#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "items/components/RepairComponents.h"
#include "items/equipment/EquipmentSlotType.h"
#include "items/filters/IItemsFilter.h"

// An animated finger that shows the player where to tap, or what to drag where.
namespace meta {

// A place for the finger: whatever on the screen has that id, and fits.
class AbstractFingerHintAnchor {
 public:
  ENGINE_TYPE(AbstractFingerHintAnchor)
  virtual ~AbstractFingerHintAnchor() = 0;

  int32_t AnchorId = 0;
  int32_t AnchorOrder = 0;
};

class FingerHintIdAnchor final : public AbstractFingerHintAnchor {
 public:
  ENGINE_TYPE(FingerHintIdAnchor)
};

class FingerHintInteractionAnchor final : public AbstractFingerHintAnchor {
 public:
  ENGINE_TYPE(FingerHintInteractionAnchor)
  items::InteractiveActionType ActionType = items::InteractiveActionType::Undefined;  // has to be on offer
};

class FingerHintEquipmentSlotAnchor final : public AbstractFingerHintAnchor {
 public:
  ENGINE_TYPE(FingerHintEquipmentSlotAnchor)
  items::EquipmentSlotType SlotType = items::EquipmentSlotType::None;
};

class FingerHintItemAnchor final : public AbstractFingerHintAnchor {
 public:
  ENGINE_TYPE(FingerHintItemAnchor)
  items::ItemsFilterPtr Filter;
};

class FingerHintUiElementAnchor final : public AbstractFingerHintAnchor {
 public:
  ENGINE_TYPE(FingerHintUiElementAnchor)
  int32_t UiElementId = 0;
};

enum class FingerHintLoopType : int32_t { Loop = 0, Once = 1 };
void Describe(engine::TypeBuilder<FingerHintLoopType>& t);

struct FingerHintConfiguration {
  ENGINE_RECORD(FingerHintConfiguration)
  struct DisplaySettingsData {
    ENGINE_RECORD(DisplaySettingsData)
    bool ShowInPopupCanvas = false;  // only while a window is open, else only while none is
    bool ShowMultiFingerHint = false;
  };
  struct LoopSettingsData {
    ENGINE_RECORD(LoopSettingsData)
    FingerHintLoopType Loop = FingerHintLoopType::Loop;
    float FirstTimeDelayDuration = 0;  // seconds
    float RepeatDelayDuration = 0;     // how long a finger that comes once stays
  };

  int32_t Appearance = 0;
  DisplaySettingsData DisplaySettings;
  LoopSettingsData LoopSettings;
  std::vector<std::shared_ptr<const AbstractFingerHintAnchor>> Anchors;
};

}  // namespace meta
