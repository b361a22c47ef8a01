#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/stage/visuals/Attachments.h"
#include "core/values/UniqueId.h"
#include "engine/scene/Template.h"

namespace engine {
class Animator;
class Renderer;
}  // namespace engine

namespace items {
class Item;
class SlotItemsContainer;
}  // namespace items

namespace battle {

// On the visual of an item with slots, such as a weapon: shows the items in the slots on its attach points, and so on
// for the slots of these items. Loads the visuals one after the other.
class ItemVisualController : public engine::Component, public IAttachmentContext {
 public:
  ENGINE_TYPE(ItemVisualController)

  // An item in one of the slots.
  struct Attachment {
    core::UniqueId ItemId;
    std::string VisualName;
    bool Hidden = false;                       // the item isn't shown
    engine::Ref<ItemVisualController> Visual;  // null until it is loaded
    engine::InstanceLoad Loading;
  };

  // Shows the items of the container. In photo mode, uses the visuals for icons. Unless `recursive`, an item that is
  // itself in a slot is left to the visual of the outer item.
  void UpdateFrom(const items::SlotItemsContainer& itemsContainer, bool photoMode, bool recursive);
  // Whether all visuals are loaded. Call it repeatedly after UpdateFrom: only these calls raise OnAssetsLoaded, each
  // one until the visuals are loaded.
  bool CheckAssetsLoaded();
  bool AssetsLoaded() const { return _assetsLoaded; }  // the result of the last check
  engine::HandlerList<> OnAssetsLoaded;

  // Apply to all attached items, also to items that are loaded later. With `force`, also when the value is the same.
  void SetRenderersVisible(bool visible, bool force);
  virtual void SetAnimatorEnabled(bool animatorEnabled, bool force);
  // For battle servers, which draw nothing.
  void DisableRenderers();
  // Moves all objects to the layer, except for those on the excluded layer. The first excluded layer stays in use.
  void ExcludeFromLayerOverride(int layer, std::optional<int> excludeFromLayerOverride);

  const AttachPoint* GetAttachPoint(AttachPointId id) const override;
  const std::vector<Attachment>& Attachments() const { return _attachments; }

  void OnFieldsSet() override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  const items::SlotItemsContainer* Container() const;
  void Attach(const items::Item& item, bool photoMode);
  void LoadVisual(Attachment& attachment, const items::Item& item, bool photoMode);
  void OnVisualLoaded(const core::UniqueId& itemId, engine::InstanceResult result, bool photoMode);
  void Detach(size_t place);

  std::vector<AttachPoint> _attachPoints;
  engine::Ref<TransformAttachment> _transformAttachment;
  std::vector<Attachment> _attachments;
  std::vector<engine::Ref<engine::Renderer>> _renderers;
  std::vector<engine::Ref<engine::Animator>> _animators;
  bool _renderersVisible = true;
  bool _animatorsEnabled = true;
  std::optional<int> _excludeFromLayerOverride;
  bool _assetsLoaded = true;
  std::weak_ptr<const items::Item> _item;  // the item whose slots are shown
};

}  // namespace battle
