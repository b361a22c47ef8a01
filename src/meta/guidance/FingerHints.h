#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "items/components/RepairComponents.h"
#include "items/model/EquipmentSlotType.h"
#include "items/model/IItemsFilter.h"

// An animated finger on the screen that shows the player where to tap, or which item to drag where.
namespace meta {

// The target of the finger: an element of the screen that has the anchor's id and matches the anchor.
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
  items::InteractiveActionType ActionType = items::InteractiveActionType::Undefined;  // must be on offer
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
    bool ShowInPopupCanvas = false;  // true: only while a window is open; false: only while none is open
    bool ShowMultiFingerHint = false;
  };
  struct LoopSettingsData {
    ENGINE_RECORD(LoopSettingsData)
    FingerHintLoopType Loop = FingerHintLoopType::Loop;
    float FirstTimeDelayDuration = 0;  // seconds
    float RepeatDelayDuration = 0;     // seconds that a finger without a loop stays
  };

  int32_t Appearance = 0;
  DisplaySettingsData DisplaySettings;
  LoopSettingsData LoopSettings;
  std::vector<std::shared_ptr<const AbstractFingerHintAnchor>> Anchors;
};

}  // namespace meta
