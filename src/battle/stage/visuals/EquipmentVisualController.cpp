/*
 * Keeps the item models on a figure in step with its equipment. UpdateFrom goes through the
 * supported slots, and where an item's template has changed, it drops the old model and starts to
 * load the new one. Loads end in callbacks that attach the model or apply its material and then
 * call ShowWhenLoaded, which acts once nothing is loading any more. Entries of _visuals match
 * _supportedSlots by index, and the callbacks keep that index, so neither list may be reordered
 * after the first update.
 */
#include "battle/stage/visuals/EquipmentVisualController.h"

#include <algorithm>

#include "battle/stage/effects/MaterialAnimationAsset.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/visuals/IHighlightAnchor.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "battle/stage/visuals/MaterialOverrideController.h"
#include "engine/log/Log.h"
#include "engine/render/Renderer.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DescriptiveComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/BaseComponent.h"

namespace battle {

using items::Equipment;
using items::EquipmentSlotType;
using items::Item;
using VisualState = EquipmentVisualController::AttachedVisual::VisualState;

namespace {

const engine::Logger kLog = engine::Logger::Get("EquipmentVisualController");

const SlotItemReplaceFx* FindFx(const std::vector<SlotItemReplaceFx>& effects, int32_t slotTypeId) {
  const auto found = std::ranges::find(effects, slotTypeId, &SlotItemReplaceFx::SlotTypeId);
  return found == effects.end() ? nullptr : &*found;
}

// Returns the figure's attach point for items in the slot.
AttachPointId GetAttachPointId(EquipmentSlotType slotType) {
  // These are ids in the figure's own list of attach points. Vest and armor share 1, and every
  // slot type not named here gets 0.
  switch (slotType) {
    case EquipmentSlotType::Helmet:
      return {2};
    case EquipmentSlotType::AssaultVest:
    case EquipmentSlotType::Armor:
      return {1};
    default:
      return {0};
  }
}

// A template id with the state Empty means that the model is on its way. Loaded and Invalid both
// end the wait, so a failed load does not hold up the others. A material is waited for separately.
bool IsLoading(const EquipmentVisualController::AttachedVisual& attached) {
  return (!attached.ItemTemplateId.IsEmpty() && attached.State == VisualState::Empty) ||
         (attached.Material && !attached.Material.IsDone());
}

// Called when the model arrives and when the material does, since either may come first. Without a
// model it does nothing, and the call after the model's arrival makes up for it.
void UpdateMaterial(const EquipmentVisualController::AttachedVisual& attached) {
  const engine::SceneObject* visual = attached.Visual.Get();
  auto* material = visual ? visual->FindBelow<MaterialOverrideController>() : nullptr;
  if (material) material->Initialize(attached.Material.Result().Get());
}

}  // namespace

void Describe(engine::TypeBuilder<SlotAttachment::VisualTypeId>& t) {
  using enum SlotAttachment::VisualTypeId;
  t.Value("Default", Default).Value("DroppedVisual", DroppedVisual);
}
void SlotAttachment::Describe(engine::TypeBuilder<SlotAttachment>& t) {
  t.Field("SlotType", &SlotAttachment::SlotType);
  t.Field("VisualType", &SlotAttachment::VisualType);
}
void MaterialOverrideSlotSetting::Describe(engine::TypeBuilder<MaterialOverrideSlotSetting>& t) {
  t.Field("Slot", &MaterialOverrideSlotSetting::Slot);
  t.Field("MaterialOverrideSlot", &MaterialOverrideSlotSetting::MaterialOverrideSlot);
}
void SlotItemReplaceFx::Describe(engine::TypeBuilder<SlotItemReplaceFx>& t) {
  t.Field("SlotTypeId", &SlotItemReplaceFx::SlotTypeId);
  t.Field("AttachPoint", &SlotItemReplaceFx::AttachPoint);
  t.Field("Template", &SlotItemReplaceFx::Template);
}
void MovingPlace::Describe(engine::TypeBuilder<MovingPlace>& t) {
  t.Field("SlotType", &MovingPlace::SlotType);
  t.Field("Place", &MovingPlace::Place);
  t.Field("WithoutItem", &MovingPlace::WithoutItem);
  t.Field("WithItem", &MovingPlace::WithItem);
}
void OptimizedSlotVisual::Describe(engine::TypeBuilder<OptimizedSlotVisual>& t) {
  t.Field("SlotTypeId", &OptimizedSlotVisual::SlotTypeId);
  t.Field("HiddenPropertyName", &OptimizedSlotVisual::HiddenPropertyName);
}
void EquipmentVisualController::Describe(engine::TypeBuilder<EquipmentVisualController>& t) {
  using Self = EquipmentVisualController;
  t.Base<Component>().Implements<IAttachmentContext>();
  t.Field("_supportedSlots", &Self::_supportedSlots);
  t.Field("_attachPoints", &Self::_attachPoints);
  t.Field("_materialOverrideSlots", &Self::_materialOverrideSlots);
  t.Field("_slotItemReplaceFxList", &Self::_slotItemReplaceFxList);
  t.Field("_slotItemBrokenFxList", &Self::_slotItemBrokenFxList);
  t.Field("_movingPlaces", &Self::_movingPlaces);
  // These two lists work together: the property of each slot in the first is set on each renderer
  // in the second.
  t.Field("_optimizedSlotsVisualList", &Self::_optimizedSlotsVisualList);
  t.Field("_optimizedVisualRendererList", &Self::_optimizedVisualRendererList);
}

// Until this has run, UpdateFrom spawns no effects. Each effect in both lists needs a template,
// which is used here without a test.
void EquipmentVisualController::InitializeFrom(ObjectsPool& objectsPool) {
  _objectsPool = &objectsPool;
  for (const auto* effects : {&_slotItemReplaceFxList, &_slotItemBrokenFxList})
    for (const SlotItemReplaceFx& fx : *effects) objectsPool.Prepare(fx.Template->Root());
}

// --- Updating the visuals

void EquipmentVisualController::UpdateFrom(const Equipment& equipment, bool playFxOnReplace) {
  // Null stands for all supported slots.
  UpdateFrom(equipment, nullptr, playFxOnReplace);
}

void EquipmentVisualController::UpdateFrom(const Equipment& equipment,
                                           const std::vector<EquipmentSlotType>* visibleSlots,
                                           std::function<void()> fullyLoadedCallback) {
  // Stored before the update, which may run it before returning if nothing has to be loaded. A
  // callback still waiting from an earlier call is replaced and will not run.
  _fullyLoadedCallback = std::move(fullyLoadedCallback);
  UpdateFrom(equipment, visibleSlots, false);
}

void EquipmentVisualController::UpdateFrom(const Equipment& equipment,
                                           const std::vector<EquipmentSlotType>* visibleSlots, bool playFxOnReplace) {
  // Happens on the first update only. Until then IsAssetsLoaded is false for a figure that has
  // slots.
  if (_visuals.empty()) _visuals.resize(_supportedSlots.size());
  UpdateCombinedBody(equipment);
  MovePlaces(equipment);
  for (size_t i = 0; i < _visuals.size(); ++i) {
    const EquipmentSlotType slotType = _supportedSlots[i].SlotType;
    // A slot left out is not emptied: it keeps the model it has.
    if (visibleSlots && std::ranges::find(*visibleSlots, slotType) == visibleSlots->end()) continue;
    // The item that customizes a slot's look sits in a slot of its own, which this setting names.
    const auto setting = std::ranges::find(_materialOverrideSlots, slotType, &MaterialOverrideSlotSetting::Slot);
    const Item* customization =
        setting == _materialOverrideSlots.end() ? nullptr : equipment.GetItemFromSlot(setting->MaterialOverrideSlot);
    const bool isNew = EquipItem(i, equipment.GetItemFromSlot(slotType), customization);
    // Emptying a slot plays no effect, because EquipItem then returns false.
    const SlotItemReplaceFx* fx =
        isNew && playFxOnReplace && _objectsPool ? GetReplacerFxBySlotTypeId(static_cast<int32_t>(slotType)) : nullptr;
    if (fx && fx->AttachPoint) _objectsPool->Spawn(fx->Template->Root(), fx->AttachPoint->Object());
  }
  // Needed when no load was started, as no callback would come to show the models and report the
  // end.
  ShowWhenLoaded();
}

// Compares templates, not items: another item of the same template keeps the model and only renews
// the item reference, the customization and the modules. Returns true if the template changed and
// the model or material is still loading.
bool EquipmentVisualController::EquipItem(size_t slot, const Item* item, const Item* customization) {
  AttachedVisual& attached = _visuals[slot];
  const core::UniqueId templateId = item ? item->TemplateId() : core::UniqueId();
  const bool isNew = attached.ItemTemplateId != templateId;
  if (isNew) UnloadVisual(attached);
  // A weak reference, so the figure does not keep the item alive.
  attached.Item = item ? item->weak_from_this() : std::weak_ptr<const Item>();
  Customize(slot, item ? customization : nullptr);
  if (isNew && item) LoadVisual(slot, *item);
  // For a new item this waits until its model has arrived, in OnVisualLoaded.
  if (!isNew) ShowModules(attached);
  return isNew && IsLoading(attached);
}

void EquipmentVisualController::LoadVisual(size_t slot, const Item& item) {
  AttachedVisual& attached = _visuals[slot];
  attached.ItemTemplateId = item.TemplateId();
  const auto* base = item.GetComponent<items::BaseComponent>();
  if (!base) {
    kLog.Error("Can't find BaseComponent on {TemplateId}", item.TemplateId());
    // The template id stays set, so later updates with the same template do not try again.
    attached.State = VisualState::Invalid;
    return;
  }
  const bool isDropped = _supportedSlots[slot].VisualType == SlotAttachment::VisualTypeId::DroppedVisual;
  const std::string& address = isDropped ? base->DroppedVisualName() : base->VisualName();
  if (address.empty()) {
    // An item without a model is treated as an empty slot, or IsLoading would wait for it forever.
    // The next update finds it new again and ends here once more.
    attached.ItemTemplateId = {};
    return;
  }
  constexpr engine::Vec3 kOutOfSight = {0, -1000, 0};
  // The instance starts far below the scene, so that it is not seen in a wrong place before it is
  // attached.
  attached.Loading = engine::InstantiateAsync(address, &Object(), engine::Pose{kOutOfSight, {}});
  attached.Loading.OnDone(this, [this, slot](engine::InstanceResult result) { OnVisualLoaded(slot, result); });
}

void EquipmentVisualController::OnVisualLoaded(size_t slot, engine::InstanceResult result) {
  AttachedVisual& attached = _visuals[slot];
  engine::SceneObject* visual = result.object.Get();
  if (!visual) {
    kLog.Error("Can't load visual for an item template {TemplateId}", attached.ItemTemplateId);
    attached.State = VisualState::Invalid;
    // A failure may be the last load that the other models were waiting for, so it has to report
    // as well.
    return ShowWhenLoaded();
  }
  attached.Visual = visual;
  attached.State = VisualState::Loaded;
  // Must come before the attachment: a skinned model's bones leave it then, and the recursion
  // would no longer reach them.
  engine::SetLayerRecursively(*visual, Object().Layer());
  attached.Attachment = visual->Find<BaseAttachment>();
  if (BaseAttachment* attachment = attached.Attachment.Get()) {
    attachment->Attach(*this);
  } else {
    kLog.Error("Visual of item {TemplateId} name {VisualName} doesn't have an attachment component",
               attached.ItemTemplateId, visual->Name());
  }
  // If the figure is to be hidden until complete, the model stays inactive until ShowWhenLoaded.
  // Otherwise each model appears as it arrives.
  visual->SetActive(_attachmentsVisible && !_whenEmptyHideTillFullyLoaded);
  UpdateMaterial(attached);
  ShowModules(attached);
  ShowWhenLoaded();
}

// Also runs for slots that are empty or still loading. The material is left alone, since Customize
// decides next whether it can stay for the new model.
void EquipmentVisualController::UnloadVisual(AttachedVisual& attached) {
  attached.Loading = {};
  // Has to precede the release, or the bones of a skinned model would stay behind on the figure.
  if (BaseAttachment* attachment = attached.Attachment.Get()) attachment->Detach(*this);
  attached.Attachment = {};
  AssetLoadUtils::ReleaseInstance(attached.Visual);
  attached.ItemTemplateId = {};
  attached.State = VisualState::Empty;
}

void EquipmentVisualController::Customize(size_t slot, const Item* customization) {
  AttachedVisual& attached = _visuals[slot];
  const auto* material = customization ? customization->GetComponent<items::MaterialOverrideComponent>() : nullptr;
  // An item without a material component counts as no customization. If the id is unchanged, the
  // material that is loaded or on its way is kept.
  const core::UniqueId templateId = material ? customization->TemplateId() : core::UniqueId();
  if (templateId == attached.MaterialTemplateId) return;
  attached.MaterialTemplateId = templateId;
  attached.MaterialLoading = {};
  attached.Material = {};
  if (!material) return UpdateMaterial(attached);
  attached.Material = engine::Load<MaterialAnimationAsset>(material->MaterialAnimationPath());
  // The material may come after the model and be the last thing that IsLoading waits for, hence
  // both calls.
  attached.MaterialLoading = attached.Material.OnDone([this, slot] {
    UpdateMaterial(_visuals[slot]);
    ShowWhenLoaded();
  });
}

// Shows the items in the item's own slots on its model. Runs on updates with an unchanged template
// too, because the modules can change while the template does not. An item that no longer exists
// is skipped.
void EquipmentVisualController::ShowModules(const AttachedVisual& attached) const {
  const engine::SceneObject* visual = attached.Visual.Get();
  const std::shared_ptr<const Item> item = attached.Item.lock();
  auto* controller = visual ? visual->Find<ItemVisualController>() : nullptr;
  const items::SlotItemsContainer* slots = item ? items::GetSlots(*item) : nullptr;
  if (controller && slots) controller->UpdateFrom(*slots, false, true);
}

void EquipmentVisualController::MovePlaces(const Equipment& equipment) const {
  for (const MovingPlace& moving : _movingPlaces) {
    // The place hangs below one of two parents, depending on whether the slot is filled. If that
    // parent is not set, the place stays where it is.
    const auto& parent = equipment.GetItemFromSlot(moving.SlotType) ? moving.WithItem : moving.WithoutItem;
    if (moving.Place && parent) moving.Place->Object().SetParent(&parent->Object(), false);
  }
}

void EquipmentVisualController::UpdateCombinedBody(const Equipment& equipment) {
  const auto isFilled = [&equipment](const OptimizedSlotVisual& part) {
    return equipment.GetItemFromSlot(static_cast<EquipmentSlotType>(part.SlotTypeId)) != nullptr;
  };
  // Materials stay untouched as long as every listed slot is filled. After the first gap the flag
  // stays set and each update writes all the properties, so that a slot filled again goes back
  // from 1 to 0.
  if (!_hasOwnBodyMaterials && std::ranges::all_of(_optimizedSlotsVisualList, isFilled)) return;
  _hasOwnBodyMaterials = true;
  for (const OptimizedSlotVisual& part : _optimizedSlotsVisualList)
    for (const auto& renderer : _optimizedVisualRendererList)
      if (renderer)
        renderer->GetMaterial().SetFloat(engine::PropertyId(part.HiddenPropertyName), isFilled(part) ? 0 : 1);
}

// --- Visibility and visuals of slots

bool EquipmentVisualController::IsAssetsLoaded() const {
  // A figure without slots has nothing to wait for. One with slots but no update so far does not
  // count as loaded.
  return _supportedSlots.empty() || (!_visuals.empty() && std::ranges::none_of(_visuals, IsLoading));
}

// Runs after every load, but only the last one to finish gets past the first line.
void EquipmentVisualController::ShowWhenLoaded() {
  if (!IsAssetsLoaded()) return;
  for (const AttachedVisual& attached : _visuals)
    if (attached.Visual) attached.Visual->SetActive(_attachmentsVisible);
  // The callback is taken out before it runs, so it runs once, and a new one that it sets through
  // UpdateFrom is not lost.
  if (const auto callback = std::exchange(_fullyLoadedCallback, {})) callback();
}

void EquipmentVisualController::SetAttachmentsVisible(bool visible) {
  if (visible == _attachmentsVisible) return;
  _attachmentsVisible = visible;
  // Models held back during loading stay hidden even if switched on now; ShowWhenLoaded reads the
  // new flag and shows them later.
  const bool isSeen = visible && (!_whenEmptyHideTillFullyLoaded || IsAssetsLoaded());
  for (const AttachedVisual& attached : _visuals)
    if (attached.Visual) attached.Visual->SetActive(isSeen);
}

engine::SceneObject* EquipmentVisualController::GetAttachedVisualFromSlot(EquipmentSlotType slotType) const {
  // If several supported slots have the same type, the first one with a model wins.
  for (size_t i = 0; i < _visuals.size(); ++i)
    if (_supportedSlots[i].SlotType == slotType && _visuals[i].Visual) return _visuals[i].Visual.Get();
  return nullptr;
}

// Falls back from the model's anchor to the model itself, and without a model to the figure, so
// there is always an object to return.
engine::SceneObject& EquipmentVisualController::GetAttachedVisualHighlightAnchorFromSlot(
    EquipmentSlotType slotType) const {
  engine::SceneObject* visual = GetAttachedVisualFromSlot(slotType);
  if (!visual) return Object();
  const auto* anchored = visual->Find<IHighlightAnchor>();
  engine::SceneObject* anchor = anchored ? anchored->HighlightAnchor() : nullptr;
  return anchor ? *anchor : *visual;
}

// --- Attach points

const AttachPoint* EquipmentVisualController::GetAttachPoint(AttachPointId id) const {
  const auto point = std::ranges::find(_attachPoints, id, &AttachPoint::Id);
  return point == _attachPoints.end() ? nullptr : &*point;
}

engine::Transform* EquipmentVisualController::GetAttachTransformForSlotType(EquipmentSlotType slotType) const {
  const AttachPoint* point = GetAttachPoint(GetAttachPointId(slotType));
  return point ? point->Transform.Get() : nullptr;
}

// Without a point the result is the zero vector, which looks like a real position.
// GetAttachTransformForSlotType tells the two apart.
engine::Vec3 EquipmentVisualController::GetAttachPointForSlotType(EquipmentSlotType slotType) const {
  const engine::Transform* transform = GetAttachTransformForSlotType(slotType);
  return transform ? transform->Position() : engine::Vec3();
}

const SlotItemReplaceFx* EquipmentVisualController::GetReplacerFxBySlotTypeId(int32_t slotTypeId) const {
  return FindFx(_slotItemReplaceFxList, slotTypeId);
}
// InitializeFrom prepares these effects as well, but UpdateFrom spawns only those for replaced
// items.
const SlotItemReplaceFx* EquipmentVisualController::GetBrokenFxBySlotTypeId(int32_t slotTypeId) const {
  return FindFx(_slotItemBrokenFxList, slotTypeId);
}

}  // namespace battle
