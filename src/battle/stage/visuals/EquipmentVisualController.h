#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "battle/stage/visuals/Attachments.h"
#include "core/values/UniqueId.h"
#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "items/model/EquipmentSlotType.h"

namespace engine {
class Renderer;
}
namespace items {
class Equipment;
class Item;
}  // namespace items

namespace battle {

class MaterialAnimationAsset;
class ObjectsPool;

// An equipment slot whose item is seen on the figure.
struct SlotAttachment {
  ENGINE_RECORD(SlotAttachment)
  enum class VisualTypeId : int32_t { Default = 0, DroppedVisual = 1 };

  items::EquipmentSlotType SlotType = items::EquipmentSlotType::None;
  VisualTypeId VisualType = VisualTypeId::Default;  // which model of the item is shown
};
void Describe(engine::TypeBuilder<SlotAttachment::VisualTypeId>& t);

// A slot for camouflages: its item colours the visual of another slot.
struct MaterialOverrideSlotSetting {
  ENGINE_RECORD(MaterialOverrideSlotSetting)
  items::EquipmentSlotType Slot = items::EquipmentSlotType::None;
  items::EquipmentSlotType MaterialOverrideSlot = items::EquipmentSlotType::None;
};

// An effect that is played when the item of a slot changes.
struct SlotItemReplaceFx {
  ENGINE_RECORD(SlotItemReplaceFx)
  int32_t SlotTypeId = 0;  // an EquipmentSlotType
  engine::Ref<engine::Transform> AttachPoint;
  engine::AssetRef<engine::Template> Template;
};

// A place on the figure that makes way for a worn item: weapons hang on the back, or beside the backpack.
struct MovingPlace {
  ENGINE_RECORD(MovingPlace)
  items::EquipmentSlotType SlotType = items::EquipmentSlotType::None;
  engine::Ref<engine::Transform> Place;
  engine::Ref<engine::Transform> WithoutItem, WithItem;  // the place is moved below one of these
};

// A property of the body's material. The value 1 hides the part of the body that belongs to an empty slot.
struct OptimizedSlotVisual {
  ENGINE_RECORD(OptimizedSlotVisual)
  int32_t SlotTypeId = 0;
  std::string HiddenPropertyName;
};

// Belongs on a figure: dresses it in the items of an equipment. The models are loaded one after the other.
class EquipmentVisualController final : public engine::Component, public IAttachmentContext {
 public:
  ENGINE_TYPE(EquipmentVisualController)

  // The visual that is shown for a slot.
  struct AttachedVisual {
    enum class VisualState { Empty, Loaded, Invalid };  // Empty also while the model is loaded; Invalid if that failed

    core::UniqueId ItemTemplateId;  // the shown item; empty for none
    std::weak_ptr<const items::Item> Item;
    engine::Ref<engine::SceneObject> Visual;
    engine::Ref<BaseAttachment> Attachment;
    VisualState State = VisualState::Empty;
    engine::InstanceLoad Loading;

    core::UniqueId MaterialTemplateId;  // the camouflage; empty for none
    engine::AssetHandle<MaterialAnimationAsset> Material;
    engine::Subscription MaterialLoading;
  };

  // Provides the pool for effects, which has to outlive them. Without this call, the figure shows no effects.
  void InitializeFrom(ObjectsPool& objectsPool);

  // Shows the current items of the equipment: in all slots, or only in the listed ones, while the other slots keep
  // their visuals. An item of the same kind as before keeps its model.
  void UpdateFrom(const items::Equipment& equipment, bool playFxOnReplace);
  void UpdateFrom(const items::Equipment& equipment, const std::vector<items::EquipmentSlotType>* visibleSlots,
                  bool playFxOnReplace);
  // Calls back once all models have loaded or failed, at once if there are none to load. A newer call replaces the
  // callback.
  void UpdateFrom(const items::Equipment& equipment, const std::vector<items::EquipmentSlotType>* visibleSlots,
                  std::function<void()> fullyLoadedCallback);
  // Whether all models have loaded or failed. False until the figure has been dressed for the first time.
  bool IsAssetsLoaded() const;

  // With true, loaded models stay hidden until the last model is loaded.
  void SetWhenEmptyHideTillFullyLoaded(bool value) { _whenEmptyHideTillFullyLoaded = value; }
  void SetAttachmentsVisible(bool visible);

  // Returns null if the slot has no visual.
  engine::SceneObject* GetAttachedVisualFromSlot(items::EquipmentSlotType slotType) const;
  // The object to highlight for a slot: its visual's anchor or the visual, or this figure if the slot has none.
  engine::SceneObject& GetAttachedVisualHighlightAnchorFromSlot(items::EquipmentSlotType slotType) const;
  // The place of the slot's items on the figure. If there is none, returns null or the world's origin.
  engine::Transform* GetAttachTransformForSlotType(items::EquipmentSlotType slotType) const;
  engine::Vec3 GetAttachPointForSlotType(items::EquipmentSlotType slotType) const;
  const AttachPoint* GetAttachPoint(AttachPointId id) const override;

  // Returns null if the slot has no effect.
  const SlotItemReplaceFx* GetReplacerFxBySlotTypeId(int32_t slotTypeId) const;
  const SlotItemReplaceFx* GetBrokenFxBySlotTypeId(int32_t slotTypeId) const;

  void OnDestroy() override { _visuals.clear(); }  // the visuals end with the figure

 private:
  bool EquipItem(size_t slot, const items::Item* item, const items::Item* customization);
  void LoadVisual(size_t slot, const items::Item& item);
  void OnVisualLoaded(size_t slot, engine::InstanceResult result);
  void UnloadVisual(AttachedVisual& attached);
  void Customize(size_t slot, const items::Item* customization);
  void ShowModules(const AttachedVisual& attached) const;
  void ShowWhenLoaded();
  void MovePlaces(const items::Equipment& equipment) const;
  void UpdateCombinedBody(const items::Equipment& equipment);

  std::vector<SlotAttachment> _supportedSlots;
  std::vector<AttachPoint> _attachPoints;
  std::vector<MaterialOverrideSlotSetting> _materialOverrideSlots;
  std::vector<SlotItemReplaceFx> _slotItemReplaceFxList;
  std::vector<SlotItemReplaceFx> _slotItemBrokenFxList;
  std::vector<MovingPlace> _movingPlaces;
  std::vector<OptimizedSlotVisual> _optimizedSlotsVisualList;
  std::vector<engine::Ref<engine::Renderer>> _optimizedVisualRendererList;  // of the body, which is one model

  std::vector<AttachedVisual> _visuals;  // one for each supported slot; none before the first update
  ObjectsPool* _objectsPool = nullptr;
  bool _whenEmptyHideTillFullyLoaded = false;
  bool _attachmentsVisible = true;
  bool _hasOwnBodyMaterials = false;
  std::function<void()> _fullyLoadedCallback;
};

}  // namespace battle
