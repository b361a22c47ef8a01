/*
 * Registers the item components of the header and their records with the engine's type system, and
 * saves and restores the changing part of VisualStateComponent. A record's Describe binds names to
 * its members. The Describe of a component with such a record gives a type id and a base, and
 * registers _data, which leads to the record. CreateDto leaves out values that ApplyDto can fill
 * in again, so the two must agree on keys and defaults.
 */
#include "items/components/DescriptiveComponents.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/ItemDtoAdditionalDataContainer.h"

namespace items {

// The owner key that CreateDto and ApplyDto share. The type id in Describe is a separate literal
// with the same text, so changing one leaves the other as it is.
static constexpr std::string_view kVisualState = "VisualStateComponent";

// Stores both values without comparing them to the old ones: setting the current state again still
// moves its start to the new tick.
void VisualStateComponent::SetState(int32_t stateId, uint32_t tick) {
  _currentStateId = stateId;
  _tickStarted = tick;
}

void VisualStateComponent::CreateDto(ItemDtoAdditionalDataContainer& data) const {
  // With an InitialStateId of 0, SetState(2, 500) leads to "cst" 2 and "tck" 500. Back in state 0
  // at tick 700, only "tck" is written, and the reader takes the state from its own
  // InitialStateId.
  if (_currentStateId != _data->InitialStateId) data.TryAdd(kVisualState, "cst", _currentStateId);
  if (_tickStarted != 0) data.TryAdd(kVisualState, "tck", _tickStarted);
}

void VisualStateComponent::ApplyDto(const ItemDtoAdditionalDataContainer& data) {
  // A missing "cst" means the initial state, the same value that CreateDto compares with. A
  // missing "tck" stands for tick 0, so the round trip relies on what RetrieveUInt returns for an
  // absent key.
  SetState(data.RetrieveInt(kVisualState, "cst", _data->InitialStateId), data.RetrieveUInt(kVisualState, "tck"));
}

// An enum can't have member functions, so a free overload takes its builder. The names are written
// by hand: a new style needs a line here too.
void Describe(engine::TypeBuilder<AttributeInfo::Style>& t) {
  using enum AttributeInfo::Style;
  t.Value("Default", Default);
  t.Value("Green", Green);
  t.Value("Red", Red);
  t.Value("Orange", Orange);
  t.Value("Yellow", Yellow);
  t.Value("White", White);
}

void Describe(engine::TypeBuilder<HighlightedObjectOverrideData::HighlightType>& t) {
  using enum HighlightedObjectOverrideData::HighlightType;
  t.Value("Default", Default);
  t.Value("Special", Special);
}

void TagComponentData::Describe(engine::TypeBuilder<TagComponentData>& t) {
  t.Field("Tags", &TagComponentData::Tags);
}

void TagComponent::Describe(engine::TypeBuilder<TagComponent>& t) {
  t.TypeId("TagComponent").Base<AbstractItemComponent>();
  t.Field("_data", &TagComponent::_data);
}

void CategoryComponentData::Describe(engine::TypeBuilder<CategoryComponentData>& t) {
  t.Field("CategoryId", &CategoryComponentData::CategoryId);
  t.Field("SubCategoryId", &CategoryComponentData::SubCategoryId);
}

void CategoryComponent::Describe(engine::TypeBuilder<CategoryComponent>& t) {
  t.TypeId("CategoryComponent").Base<AbstractItemComponent>();
  t.Field("_data", &CategoryComponent::_data);
}

void RarityComponentData::Describe(engine::TypeBuilder<RarityComponentData>& t) {
  t.Field("RarityId", &RarityComponentData::RarityId);
}

void RarityComponent::Describe(engine::TypeBuilder<RarityComponent>& t) {
  t.TypeId("RarityComponent").Base<AbstractItemComponent>();
  t.Field("_data", &RarityComponent::_data);
}

void AttributeInfo::Describe(engine::TypeBuilder<AttributeInfo>& t) {
  t.Field("Title", &AttributeInfo::Title);
  t.Field("Value", &AttributeInfo::Value);
  // Both style fields have the enum type whose value names the free Describe above lists.
  t.Field("TitleStyle", &AttributeInfo::TitleStyle);
  t.Field("ValueStyle", &AttributeInfo::ValueStyle);
  t.Field("AfterMainAttributes", &AttributeInfo::AfterMainAttributes);
}

void InfoComponentData::Describe(engine::TypeBuilder<InfoComponentData>& t) {
  t.Field("Attributes", &InfoComponentData::Attributes);
}

void InfoComponent::Describe(engine::TypeBuilder<InfoComponent>& t) {
  t.TypeId("InfoComponent").Base<AbstractItemComponent>();
  t.Field("_data", &InfoComponent::_data);
}

void EditorDataComponent::Describe(engine::TypeBuilder<EditorDataComponent>& t) {
  // This component has no separate record, so Name is registered on the component itself instead
  // of a _data field.
  t.TypeId("EditorDataComponent").Base<AbstractItemComponent>();
  t.Field("Name", &EditorDataComponent::Name);
}

void VisualComponentData::Describe(engine::TypeBuilder<VisualComponentData>& t) {
  t.Field("HiddenInParent", &VisualComponentData::HiddenInParent);
}

void VisualComponent::Describe(engine::TypeBuilder<VisualComponent>& t) {
  t.TypeId("VisualComponent").Base<AbstractItemComponent>();
  t.Field("_data", &VisualComponent::_data);
}

void MaterialOverrideComponentData::Describe(engine::TypeBuilder<MaterialOverrideComponentData>& t) {
  t.Field("MaterialAnimationPath", &MaterialOverrideComponentData::MaterialAnimationPath);
}

void MaterialOverrideComponent::Describe(engine::TypeBuilder<MaterialOverrideComponent>& t) {
  t.TypeId("MaterialOverrideComponent").Base<AbstractItemComponent>();
  t.Field("_data", &MaterialOverrideComponent::_data);
}

void HighlightedObjectOverrideData::Describe(engine::TypeBuilder<HighlightedObjectOverrideData>& t) {
  t.Field("DisableTargetHighlight", &HighlightedObjectOverrideData::DisableTargetHighlight);
  t.Field("DisableStroke", &HighlightedObjectOverrideData::DisableStroke);
  t.Field("DisableEffectHighlight", &HighlightedObjectOverrideData::DisableEffectHighlight);
  t.Field("EffectHighlightType", &HighlightedObjectOverrideData::EffectHighlightType);
}

void HighlightedObjectOverride::Describe(engine::TypeBuilder<HighlightedObjectOverride>& t) {
  // The id differs from the class name by its suffix, so it can't be derived from the class.
  t.TypeId("HighlightedObjectOverride_1").Base<AbstractItemComponent>();
  t.Field("_data", &HighlightedObjectOverride::_data);
}

void NetworkPrototypeComponentData::Describe(engine::TypeBuilder<NetworkPrototypeComponentData>& t) {
  t.Field("PrototypeId", &NetworkPrototypeComponentData::PrototypeId);
}

void NetworkPrototypeComponent::Describe(engine::TypeBuilder<NetworkPrototypeComponent>& t) {
  t.TypeId("NetworkPrototypeComponent").Base<AbstractItemComponent>();
  t.Field("_data", &NetworkPrototypeComponent::_data);
}

void VisualStateComponentData::Describe(engine::TypeBuilder<VisualStateComponentData>& t) {
  t.Field("InitialStateId", &VisualStateComponentData::InitialStateId);
}

// The current state and its tick are not registered as fields: OnInitialize sets them, and
// CreateDto and ApplyDto carry them.
void VisualStateComponent::Describe(engine::TypeBuilder<VisualStateComponent>& t) {
  t.TypeId("VisualStateComponent").Base<AbstractItemComponent>();
  t.Field("_data", &VisualStateComponent::_data);
}

}  // namespace items
