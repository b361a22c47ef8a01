/*
 * Describes the finger hint data to the engine's type system: the kinds of anchor, the loop mode
 * and the configuration that brings them together. The concrete anchors name the abstract anchor
 * as their base and add just their own data to its id and order. The two groups of settings are
 * records nested in the configuration and are described separately from it.
 */
#include "meta/guidance/FingerHints.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

// The header declares this destructor pure virtual, which keeps the class abstract. It still needs
// a body, because the destructors of the derived anchors call it; without one the program would
// not link.
AbstractFingerHintAnchor::~AbstractFingerHintAnchor() = default;

void AbstractFingerHintAnchor::Describe(engine::TypeBuilder<AbstractFingerHintAnchor>& t) {
  t.Field("AnchorId", &AbstractFingerHintAnchor::AnchorId);
  t.Field("AnchorOrder", &AbstractFingerHintAnchor::AnchorOrder);
}

// Adds no field: the inherited id and order are all that such an anchor holds.
void FingerHintIdAnchor::Describe(engine::TypeBuilder<FingerHintIdAnchor>& t) {
  t.TypeId("FingerHintIdAnchor").Base<AbstractFingerHintAnchor>();
}

void FingerHintInteractionAnchor::Describe(engine::TypeBuilder<FingerHintInteractionAnchor>& t) {
  t.TypeId("FingerHintInteractionAnchor").Base<AbstractFingerHintAnchor>();
  t.Field("ActionType", &FingerHintInteractionAnchor::ActionType);
}

void FingerHintEquipmentSlotAnchor::Describe(engine::TypeBuilder<FingerHintEquipmentSlotAnchor>& t) {
  t.TypeId("FingerHintEquipmentSlotAnchor").Base<AbstractFingerHintAnchor>();
  t.Field("SlotType", &FingerHintEquipmentSlotAnchor::SlotType);
}

void FingerHintItemAnchor::Describe(engine::TypeBuilder<FingerHintItemAnchor>& t) {
  t.TypeId("FingerHintItemAnchor").Base<AbstractFingerHintAnchor>();
  t.Field("Filter", &FingerHintItemAnchor::Filter);
}

void FingerHintUiElementAnchor::Describe(engine::TypeBuilder<FingerHintUiElementAnchor>& t) {
  t.TypeId("FingerHintUiElementAnchor").Base<AbstractFingerHintAnchor>();
  t.Field("UiElementId", &FingerHintUiElementAnchor::UiElementId);
}

// A free function, since an enum can't have member functions.
void Describe(engine::TypeBuilder<FingerHintLoopType>& t) {
  t.Value("Loop", FingerHintLoopType::Loop).Value("Once", FingerHintLoopType::Once);
}

void FingerHintConfiguration::DisplaySettingsData::Describe(engine::TypeBuilder<DisplaySettingsData>& t) {
  t.Field("ShowInPopupCanvas", &DisplaySettingsData::ShowInPopupCanvas);
  t.Field("ShowMultiFingerHint", &DisplaySettingsData::ShowMultiFingerHint);
}

void FingerHintConfiguration::LoopSettingsData::Describe(engine::TypeBuilder<LoopSettingsData>& t) {
  t.Field("Loop", &LoopSettingsData::Loop);
  t.Field("FirstTimeDelayDuration", &LoopSettingsData::FirstTimeDelayDuration);
  t.Field("RepeatDelayDuration", &LoopSettingsData::RepeatDelayDuration);
}

void FingerHintConfiguration::Describe(engine::TypeBuilder<FingerHintConfiguration>& t) {
  t.TypeId("FingerHintConfiguration");
  t.Field("Appearance", &FingerHintConfiguration::Appearance);
  t.Field("DisplaySettings", &FingerHintConfiguration::DisplaySettings);
  t.Field("LoopSettings", &FingerHintConfiguration::LoopSettings);
  // The elements are pointers to the abstract anchor, so the field's type doesn't tell the kind of
  // anchor. The type ids of the concrete classes tell them apart.
  t.Field("Anchors", &FingerHintConfiguration::Anchors);
}

}  // namespace meta
