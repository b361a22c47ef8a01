/*
 * Declares small item components that pair a per-item object with a constant record. The record
 * holds the configured values, and the component reads them through _data, so its getters need
 * _data to be set. Two components go further: InfoComponent can swap its record for a new one, and
 * VisualStateComponent keeps a state and a start tick of its own beside the record.
 * EditorDataComponent has no record and stores its value directly.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "items/model/AbstractItemComponent.h"

// Components that describe an item, and tell how it is shown.
namespace items {

struct TagComponentData {
  ENGINE_RECORD(TagComponentData)
  std::vector<int32_t> Tags;
};

class TagComponent final : public DataComponent<TagComponent, TagComponentData> {
 public:
  ENGINE_TYPE(TagComponent)
  using DataComponent::DataComponent;

  // Returns a reference into the record, without a copy: it is valid only as long as that record
  // lives.
  const std::vector<int32_t>& Tags() const { return _data->Tags; }
};

struct CategoryComponentData {
  ENGINE_RECORD(CategoryComponentData)
  int32_t CategoryId = 0;
  int32_t SubCategoryId = 0;
};

class CategoryComponent final : public DataComponent<CategoryComponent, CategoryComponentData> {
 public:
  ENGINE_TYPE(CategoryComponent)
  using DataComponent::DataComponent;

  int32_t CategoryId() const { return _data->CategoryId; }
  int32_t SubCategoryId() const { return _data->SubCategoryId; }
};

struct RarityComponentData {
  ENGINE_RECORD(RarityComponentData)
  int32_t RarityId = 0;
};

class RarityComponent final : public DataComponent<RarityComponent, RarityComponentData> {
 public:
  ENGINE_TYPE(RarityComponent)
  using DataComponent::DataComponent;

  int32_t RarityId() const { return _data->RarityId; }
};

// A line of the item's information screen.
struct AttributeInfo {
  ENGINE_RECORD(AttributeInfo)
  enum class Style : int32_t { Default = 0, Green = 1, Red = 2, Orange = 3, Yellow = 4, White = 5 };

  core::LocalizedReference Title;
  std::string Value;
  Style TitleStyle = Style::Default;
  Style ValueStyle = Style::Default;
  bool AfterMainAttributes = false;
};
// Declared beside the struct in the namespace of the enum, so that a call with this builder can
// find it by argument-dependent lookup.
void Describe(engine::TypeBuilder<AttributeInfo::Style>& t);

struct InfoComponentData {
  ENGINE_RECORD(InfoComponentData)
  std::vector<AttributeInfo> Attributes;
};

class InfoComponent final : public DataComponent<InfoComponent, InfoComponentData> {
 public:
  ENGINE_TYPE(InfoComponent)
  using DataComponent::DataComponent;

  // The reference points into the current record. Don't keep it across SetAttributes, which drops
  // this component's hold on that record and may thereby destroy it.
  const std::vector<AttributeInfo>& Attributes() const { return _data->Attributes; }
  // Replaces the lines of this item only, not of its template.
  void SetAttributes(std::vector<AttributeInfo> attributes) {
    // Builds a new record instead of changing the old one, which is const and may have other
    // owners: they keep their lines. The braces fill the members in order, so Attributes has to
    // stay the first member of InfoComponentData.
    _data = std::make_shared<const InfoComponentData>(InfoComponentData{std::move(attributes)});
  }
};

// Notes for designers.
class EditorDataComponent final : public AbstractItemComponent {
 public:
  ENGINE_TYPE(EditorDataComponent)
  std::string Name;

  // The class derives directly from AbstractItemComponent, so it supplies its own Clone. The copy
  // constructor duplicates Name, and the caller owns the result.
  std::unique_ptr<AbstractItemComponent> Clone() const override { return std::make_unique<EditorDataComponent>(*this); }
};

// --- Components for the item's look in the world

struct VisualComponentData {
  ENGINE_RECORD(VisualComponentData)
  bool HiddenInParent = false;
};

// The item's visual. Can hide the item while it is attached to another one.
class VisualComponent final : public DataComponent<VisualComponent, VisualComponentData> {
 public:
  ENGINE_TYPE(VisualComponent)
  using DataComponent::DataComponent;

  bool HiddenInParent() const { return _data->HiddenInParent; }
};

struct MaterialOverrideComponentData {
  ENGINE_RECORD(MaterialOverrideComponentData)
  std::string MaterialAnimationPath;
};

class MaterialOverrideComponent final : public DataComponent<MaterialOverrideComponent, MaterialOverrideComponentData> {
 public:
  ENGINE_TYPE(MaterialOverrideComponent)
  using DataComponent::DataComponent;

  const std::string& MaterialAnimationPath() const { return _data->MaterialAnimationPath; }
};

struct HighlightedObjectOverrideData {
  ENGINE_RECORD(HighlightedObjectOverrideData)
  enum class HighlightType : int32_t { Default = 0, Special = 1 };

  // With the defaults, the three switches are off and the effect type is Default. The switches are
  // separate fields, and setting one doesn't change the others.
  bool DisableTargetHighlight = false;
  bool DisableStroke = false;
  bool DisableEffectHighlight = false;
  HighlightType EffectHighlightType = HighlightType::Default;
};
void Describe(engine::TypeBuilder<HighlightedObjectOverrideData::HighlightType>& t);

class HighlightedObjectOverride final : public DataComponent<HighlightedObjectOverride, HighlightedObjectOverrideData> {
 public:
  ENGINE_TYPE(HighlightedObjectOverride)
  using DataComponent::DataComponent;

  // Hands out the whole record instead of one getter for each field, so a new field is available
  // to callers without a change here.
  const HighlightedObjectOverrideData& Data() const { return *_data; }
};

struct NetworkPrototypeComponentData {
  ENGINE_RECORD(NetworkPrototypeComponentData)
  int32_t PrototypeId = 0;
};

// The kind of network object that represents the item in the world of a battle.
class NetworkPrototypeComponent final : public DataComponent<NetworkPrototypeComponent, NetworkPrototypeComponentData> {
 public:
  ENGINE_TYPE(NetworkPrototypeComponent)
  using DataComponent::DataComponent;

  int32_t PrototypeId() const { return _data->PrototypeId; }
};

struct VisualStateComponentData {
  ENGINE_RECORD(VisualStateComponentData)
  int32_t InitialStateId = 0;
};

// Gives an item several looks, such as whole and dissected.
class VisualStateComponent final : public DataComponent<VisualStateComponent, VisualStateComponentData> {
 public:
  ENGINE_TYPE(VisualStateComponent)
  using DataComponent::DataComponent;

  int32_t CurrentStateId() const { return _currentStateId; }
  uint32_t TickStarted() const { return _tickStarted; }  // the tick in which the state began
  // Takes the id as it is, without checking that such a state exists. The caller supplies the
  // tick, as the component has no clock.
  void SetState(int32_t stateId, uint32_t tick);

  void CreateDto(ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const ItemDtoAdditionalDataContainer& data) override;

 protected:
  // Needs _data, so the record must be in place before initialization. Tick 0 and the initial
  // state are the values that CreateDto leaves out: an item whose state was never set adds no
  // entries.
  void OnInitialize() override { SetState(_data->InitialStateId, 0); }

 private:
  // These two belong to the single item, unlike the record. They hold 0 until OnInitialize,
  // SetState or ApplyDto runs, even if the initial state has another id.
  int32_t _currentStateId = 0;
  uint32_t _tickStarted = 0;
};

}  // namespace items
