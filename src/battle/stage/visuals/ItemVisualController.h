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

// On the visual of an item with slots, such as a weapon: shows what is in them, each on an attach point, and what is in
// the slots of that, and so on. The visuals come by and by.
class ItemVisualController : public engine::Component, public IAttachmentContext {
 public:
  ENGINE_TYPE(ItemVisualController)

  // An item in one of the slots.
  struct Attachment {
    core::UniqueId ItemId;
    std::string VisualName;
    bool Hidden = false;                       // it isn't to be seen there
    engine::Ref<ItemVisualController> Visual;  // null until it is loaded
    engine::InstanceLoad Loading;
  };

  // Shows what the container has now, from the visuals for icons in photo mode. Unless `recursive`, an item that is in
  // a slot itself is left to the visual of the outer one.
  void UpdateFrom(const items::SlotItemsContainer& itemsContainer, bool photoMode, bool recursive);
  // Whether all visuals are there. To be asked again and again after UpdateFrom: only this raises OnAssetsLoaded, each
  // time until they are.
  bool CheckAssetsLoaded();
  bool AssetsLoaded() const { return _assetsLoaded; }  // what the last check found
  engine::HandlerList<> OnAssetsLoaded;

  // These reach the whole tree, and with `force` also when nothing changes. What is loaded later is as visible as this.
  void SetRenderersVisible(bool visible, bool force);
  virtual void SetAnimatorEnabled(bool animatorEnabled, bool force);
  // For battle servers, which never draw.
  void DisableRenderers();
  // Puts it on a layer, but for the objects on the excluded one. The first excluded layer that is given stays.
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
  std::weak_ptr<const items::Item> _item;  // whose slots it shows
};

}  // namespace battle
