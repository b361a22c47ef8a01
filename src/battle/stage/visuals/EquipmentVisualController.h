#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "battle/stage/visuals/Attachments.h"
#include "core/values/UniqueId.h"
#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"
#include "items/equipment/EquipmentSlotType.h"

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

// A slot of the equipment that is seen on the figure.
struct SlotAttachment {
  ENGINE_RECORD(SlotAttachment)
  enum class VisualTypeId : int32_t { Default = 0, DroppedVisual = 1 };

  items::EquipmentSlotType SlotType = items::EquipmentSlotType::None;
  VisualTypeId VisualType = VisualTypeId::Default;  // which model of the item
};
void Describe(engine::TypeBuilder<SlotAttachment::VisualTypeId>& t);

// The item of one slot, a camouflage, colours what is seen of another one.
struct MaterialOverrideSlotSetting {
  ENGINE_RECORD(MaterialOverrideSlotSetting)
  items::EquipmentSlotType Slot = items::EquipmentSlotType::None;
  items::EquipmentSlotType MaterialOverrideSlot = items::EquipmentSlotType::None;
};

// An effect for what happens to the item of a slot.
struct SlotItemReplaceFx {
  ENGINE_RECORD(SlotItemReplaceFx)
  int32_t SlotTypeId = 0;  // an EquipmentSlotType
  engine::Ref<engine::Transform> AttachPoint;
  engine::AssetRef<engine::Template> Template;
};

// A property of the body's material that hides what belongs to an empty slot, when it is 1.
struct OptimizedSlotVisual {
  ENGINE_RECORD(OptimizedSlotVisual)
  int32_t SlotTypeId = 0;
  std::string HiddenPropertyName;
};

// On a figure: dresses it in what is in the slots of an equipment. The models come by and by.
class EquipmentVisualController final : public engine::Component, public IAttachmentContext {
 public:
  ENGINE_TYPE(EquipmentVisualController)

  // What is shown for a slot.
  struct AttachedVisual {
    enum class VisualState { Empty, Loaded, Invalid };  // Empty also while it is loaded, Invalid when that failed

    core::UniqueId ItemTemplateId;  // empty for nothing
    std::weak_ptr<const items::Item> Item;
    engine::Ref<engine::SceneObject> Visual;
    engine::Ref<BaseAttachment> Attachment;
    VisualState State = VisualState::Empty;
    engine::InstanceLoad Loading;

    core::UniqueId MaterialTemplateId;  // of the camouflage
    engine::AssetHandle<MaterialAnimationAsset> Material;
    engine::Subscription MaterialLoading;
  };

  // For the effects; without it there are none. The pool has to outlive them.
  void InitializeFrom(ObjectsPool& objectsPool);

  // Shows what the equipment has now: in all slots, or in the listed ones only, while the others keep what they show.
  // An item of the same kind as before keeps its model.
  void UpdateFrom(const items::Equipment& equipment, bool playFxOnReplace);
  void UpdateFrom(const items::Equipment& equipment, const std::vector<items::EquipmentSlotType>* visibleSlots,
                  bool playFxOnReplace);
  // Calls back once everything has loaded or failed: at once when nothing is to be loaded. A newer call takes its
  // place.
  void UpdateFrom(const items::Equipment& equipment, const std::vector<items::EquipmentSlotType>* visibleSlots,
                  std::function<void()> fullyLoadedCallback);
  // Whether all models are there, or couldn't be had. False until it has been dressed for the first time.
  bool IsAssetsLoaded() const;

  // Models that are loaded stay hidden until the last one is there.
  void SetWhenEmptyHideTillFullyLoaded(bool value) { _whenEmptyHideTillFullyLoaded = value; }
  void SetAttachmentsVisible(bool visible);

  // Null when nothing of that slot is seen.
  engine::SceneObject* GetAttachedVisualFromSlot(items::EquipmentSlotType slotType) const;
  // What to highlight for a slot: this object when nothing of it is seen.
  engine::SceneObject& GetAttachedVisualHighlightAnchorFromSlot(items::EquipmentSlotType slotType) const;
  // Where on the figure the items of a slot are. Null, and the world's origin, when it has no such place.
  engine::Transform* GetAttachTransformForSlotType(items::EquipmentSlotType slotType) const;
  engine::Vec3 GetAttachPointForSlotType(items::EquipmentSlotType slotType) const;
  const AttachPoint* GetAttachPoint(AttachPointId id) const override;

  // Null without an effect.
  const SlotItemReplaceFx* GetReplacerFxBySlotTypeId(int32_t slotTypeId) const;
  const SlotItemReplaceFx* GetBrokenFxBySlotTypeId(int32_t slotTypeId) const;

  void OnDestroy() override { _visuals.clear(); }  // what is worn ends with the figure

 private:
  bool EquipItem(size_t slot, const items::Item* item, const items::Item* customization);
  void LoadVisual(size_t slot, const items::Item& item);
  void OnVisualLoaded(size_t slot, engine::InstanceResult result);
  void UnloadVisual(AttachedVisual& attached);
  void Customize(size_t slot, const items::Item* customization);
  void ShowModules(const AttachedVisual& attached) const;
  void ShowWhenLoaded();
  void UpdateCombinedBody(const items::Equipment& equipment);

  std::vector<SlotAttachment> _supportedSlots;
  std::vector<AttachPoint> _attachPoints;
  std::vector<MaterialOverrideSlotSetting> _materialOverrideSlots;
  std::vector<SlotItemReplaceFx> _slotItemReplaceFxList;
  std::vector<SlotItemReplaceFx> _slotItemBrokenFxList;
  std::vector<OptimizedSlotVisual> _optimizedSlotsVisualList;
  std::vector<engine::Ref<engine::Renderer>> _optimizedVisualRendererList;  // of the body, which is one model

  std::vector<AttachedVisual> _visuals;  // of the supported slots, none before the first update
  ObjectsPool* _objectsPool = nullptr;
  bool _whenEmptyHideTillFullyLoaded = false;
  bool _attachmentsVisible = true;
  bool _hasOwnBodyMaterials = false;
  std::function<void()> _fullyLoadedCallback;
};

}  // namespace battle
