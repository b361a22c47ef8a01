/*
 * Keeps a tree of item visuals in step with a tree of items in slots. UpdateFrom drops the entries
 * whose items have left and adds the new ones; each new entry loads its model asynchronously, and
 * OnVisualLoaded then attaches the model and calls UpdateFrom on it for its own slots. An entry
 * therefore exists before its visual does, and code that walks the entries has to expect a null
 * Visual. Visibility and layer are handed down as each model arrives, and CheckAssetsLoaded asks
 * down the same tree.
 */
#include "battle/stage/visuals/ItemVisualController.h"

#include <algorithm>

#include "battle/stage/scene/AssetLoadUtils.h"
#include "engine/anim/Animator.h"
#include "engine/log/Log.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DescriptiveComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/BaseComponent.h"

namespace battle {

using items::GetSlots;
using items::Item;
using items::SlotItemsContainer;

namespace {

const engine::Logger kLog = engine::Logger::Get("ItemVisualController");

}

void ItemVisualController::Describe(engine::TypeBuilder<ItemVisualController>& t) {
  t.Base<Component>().Implements<IAttachmentContext>();
  t.Mark(engine::Requires::kSiblings, {&TransformAttachment::StaticType()});
  t.Field("_transformAttachment", &ItemVisualController::_transformAttachment);
  t.Field("_attachPoints", &ItemVisualController::_attachPoints);
}

void ItemVisualController::OnFieldsSet() {
  // A reference that the fields already supply is kept; the search is only a fallback.
  if (!_transformAttachment) _transformAttachment = Find<TransformAttachment>();
}

void ItemVisualController::OnCreate() {
  for (engine::Renderer* renderer : Object().FindAllBelow<engine::Renderer>()) _renderers.emplace_back(renderer);
  for (engine::Animator* animator : Object().FindAllBelow<engine::Animator>()) _animators.emplace_back(animator);
  // A setter called before this point found empty lists and could only store its value. Force is
  // needed to apply it now, as the setter would otherwise return because the value is unchanged.
  if (!_renderersVisible) SetRenderersVisible(false, true);
  if (!_animatorsEnabled) SetAnimatorEnabled(false, true);
}

// Attached visuals are scene objects below this one, and are destroyed with it.
void ItemVisualController::OnDestroy() {
  _attachments.clear();
  _renderers.clear();
  _animators.clear();
}

// --- Visuals of attached items

const SlotItemsContainer* ItemVisualController::Container() const {
  // Null if the item is gone or has no slots. The result doesn't keep the item alive, so use it at
  // once and don't store it.
  const std::shared_ptr<const Item> item = _item.lock();
  return item ? GetSlots(*item) : nullptr;
}

void ItemVisualController::UpdateFrom(const SlotItemsContainer& itemsContainer, bool photoMode, bool recursive) {
  const Item* owner = itemsContainer.Owner();
  _item = owner->weak_from_this();
  _assetsLoaded = false;
  // For example, a direct update for a scope that sits in a weapon's slot stops here: it counts as
  // loaded and its entries stay untouched. The weapon's visual reaches it with `recursive` set.
  if (!recursive && owner->HasParent() && GetSlots(*owner->Parent())) {
    _assetsLoaded = true;
    return;
  }
  // Runs backwards because Detach erases the entry: when entry 1 of 3 goes, the former entry 2
  // moves to place 1, and it has already been checked.
  for (size_t i = _attachments.size(); i-- > 0;)
    if (!itemsContainer.ContainsItem(_attachments[i].ItemId)) Detach(i);
  for (const Item& item : itemsContainer.GetItems(false)) Attach(item, photoMode);
}

void ItemVisualController::Attach(const Item& item, bool photoMode) {
  const auto known = std::ranges::find(_attachments, item.Id(), &Attachment::ItemId);
  if (known == _attachments.end()) {
    _attachments.push_back({.ItemId = item.Id()});
    LoadVisual(_attachments.back(), item, photoMode);
  } else if (ItemVisualController* visual = known->Visual.Get()) {
    if (const SlotItemsContainer* slots = GetSlots(item)) visual->UpdateFrom(*slots, photoMode, true);
  }
}

void ItemVisualController::LoadVisual(Attachment& attachment, const Item& item, bool photoMode) {
  const auto* visual = item.GetComponent<items::VisualComponent>();
  if (visual && visual->HiddenInParent()) {
    attachment.Hidden = true;
    return;
  }
  const auto* base = item.GetComponent<items::BaseComponent>();
  if (!base) {
    kLog.Error("Can't find BaseComponent on {TemplateId}", item.TemplateId());
    // The entry stays in the list, so later updates find it and neither try again nor repeat the
    // error.
    attachment.Hidden = true;  // there is no visual to wait for
    return;
  }
  attachment.VisualName = photoMode ? base->IconVisualName() : base->VisualName();
  attachment.Loading = engine::InstantiateAsync(attachment.VisualName, &Object());
  // Captures the item's id and not the entry, since entries move in memory and change places when
  // others are added or erased.
  attachment.Loading.OnDone(this, [this, itemId = item.Id(), photoMode](engine::InstanceResult result) {
    OnVisualLoaded(itemId, result, photoMode);
  });
}

void ItemVisualController::OnVisualLoaded(const core::UniqueId& itemId, engine::InstanceResult result, bool photoMode) {
  const auto attachment = std::ranges::find(_attachments, itemId, &Attachment::ItemId);
  const auto place = static_cast<size_t>(attachment - _attachments.begin());
  engine::SceneObject* object = result.object.Get();
  const SlotItemsContainer* container = Container();
  // The item may have left its slot during loading, so it is looked up again and not captured.
  const Item* item = container ? container->GetItem(itemId) : nullptr;
  auto* visual = object ? object->Find<ItemVisualController>() : nullptr;
  // An item that left in the meantime is no error, so its loaded model is released without a
  // message. In each of these cases the entry is removed, which means that CheckAssetsLoaded
  // doesn't wait for it, and that the next update loads it again if the item is still in its slot.
  if (!visual || !item) {
    if (!result.succeeded) {
      kLog.Error("Can't load visual for an item template {VisualName}", attachment->VisualName);
    } else if (item) {
      kLog.Error("There is no ItemVisualController on {VisualName}", attachment->VisualName);
    }
    if (object) AssetLoadUtils::ReleaseInstance(result.object);
    return Detach(place);
  }
  attachment->Visual = visual;
  visual->ExcludeFromLayerOverride(Object().Layer(), _excludeFromLayerOverride);
  if (TransformAttachment* transform = visual->_transformAttachment.Get()) transform->Attach(*this);
  visual->SetRenderersVisible(_renderersVisible, false);
  // Comes last, so that the model already has its layer and visibility, which it hands on to the
  // visuals in its own slots.
  if (const SlotItemsContainer* slots = GetSlots(*item)) visual->UpdateFrom(*slots, photoMode, true);
}

void ItemVisualController::Detach(size_t place) {
  // Moved out before the erase, which would otherwise destroy the reference to the visual that is
  // still to be taken apart. Nested visuals are detached first, then this one is detached and
  // released.
  Attachment attachment = std::move(_attachments[place]);
  _attachments.erase(_attachments.begin() + static_cast<ptrdiff_t>(place));
  ItemVisualController* visual = attachment.Visual.Get();
  if (!visual) return;
  while (!visual->_attachments.empty()) visual->Detach(visual->_attachments.size() - 1);
  if (TransformAttachment* transform = visual->_transformAttachment.Get()) transform->Detach(*this);
  AssetLoadUtils::ReleaseInstance(attachment.Visual);
}

bool ItemVisualController::CheckAssetsLoaded() {
  // A visual counts as loaded only if everything below it is loaded too; one without entries is
  // loaded at once. The search ends at the first entry that isn't ready, so the visuals after it
  // aren't checked in this call.
  const bool areLoaded = std::ranges::all_of(_attachments, [](const Attachment& attachment) {
    ItemVisualController* visual = attachment.Visual.Get();
    return attachment.Hidden || (visual && visual->CheckAssetsLoaded());
  });
  if (!_assetsLoaded) OnAssetsLoaded.Raise();
  _assetsLoaded = areLoaded;
  return areLoaded;
}

const AttachPoint* ItemVisualController::GetAttachPoint(AttachPointId id) const {
  const auto point = std::ranges::find(_attachPoints, id, &AttachPoint::Id);
  return point == _attachPoints.end() ? nullptr : &*point;
}

// --- Settings for all attached visuals

void ItemVisualController::SetRenderersVisible(bool visible, bool force) {
  // An unchanged value also ends the walk down the tree here; only `force` reaches the attached
  // visuals then.
  if (!force && visible == _renderersVisible) return;
  _renderersVisible = visible;
  for (const auto& renderer : _renderers)
    if (renderer) renderer->SetEnabled(visible);
  for (const Attachment& attachment : _attachments)
    if (ItemVisualController* visual = attachment.Visual.Get()) visual->SetRenderersVisible(visible, force);
}

void ItemVisualController::SetAnimatorEnabled(bool animatorEnabled, bool force) {
  if (!force && animatorEnabled == _animatorsEnabled) return;
  _animatorsEnabled = animatorEnabled;
  for (const auto& animator : _animators)
    if (animator) animator->SetEnabled(animatorEnabled);
  for (const Attachment& attachment : _attachments)
    if (ItemVisualController* visual = attachment.Visual.Get()) visual->SetAnimatorEnabled(animatorEnabled, force);
}

void ItemVisualController::DisableRenderers() {
  // Searches anew and leaves `_renderersVisible` as it is, so a later forced
  // SetRenderersVisible(true) switches the collected renderers on again.
  for (engine::Renderer* renderer : Object().FindAllBelow<engine::Renderer>()) renderer->SetEnabled(false);
}

void ItemVisualController::ExcludeFromLayerOverride(int layer, std::optional<int> excludeFromLayerOverride) {
  // If the first call excludes layer 8 and a later one layer 9, 8 stays in use. A call without a
  // value fixes nothing, so a later call can still set it.
  if (!_excludeFromLayerOverride) _excludeFromLayerOverride = excludeFromLayerOverride;
  engine::SetLayerRecursively(Object(), layer, _excludeFromLayerOverride.value_or(-1));
}

}  // namespace battle
