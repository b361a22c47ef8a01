/*
 * Turns changes in the health and status of body parts into effects on the figure. Initialize or
 * InitializeOnlyData has to come first: they size the part states, which share their index with
 * _parts, and until then the update loops find nothing to do. Updates, dismemberment and death get
 * their instances from Spawn and keep the handles in slots or lists, through which SetFxEnabled
 * later ends them. OnDeath also starts a countdown that OnUpdate runs down, after which the
 * remaining effects end.
 */
#include "battle/rules/damage/DamagedPartsController.h"

#include <algorithm>

#include "battle/rules/damage/BodyPartVisualController.h"
#include "battle/stage/effects/EffectStateAnimation.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/Project.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/EquipmentUtils.h"

namespace battle {

using engine::SceneObject;
using items::BodyPartStatus;

static const engine::Logger kLog = engine::Logger::Get("DamagedPartsController");

void DamagedPartsController::StatusFxDescription::Describe(engine::TypeBuilder<StatusFxDescription>& t) {
  t.Field("Status", &StatusFxDescription::Status);
  t.Field("FxTemplate", &StatusFxDescription::FxTemplate);
}
void DamagedPartsController::PartDescription::Describe(engine::TypeBuilder<PartDescription>& t) {
  t.Field("Id", &PartDescription::Id);
  t.Field("JointType", &PartDescription::JointType);
  t.Field("Transform", &PartDescription::Transform);
  t.Field("DestroyFxTemplate", &PartDescription::DestroyFxTemplate);
  t.Field("DismemberFxTemplate", &PartDescription::DismemberFxTemplate);
  t.Field("StatusFxTemplates", &PartDescription::StatusFxTemplates);
}
void DamagedPartsController::FxDescription::Describe(engine::TypeBuilder<FxDescription>& t) {
  t.Field("LastHitBodyPartFilter", &FxDescription::LastHitBodyPartFilter);
  t.Field("LastHitBodyPart", &FxDescription::LastHitBodyPart);
  t.Field("Transform", &FxDescription::Transform);
  t.Field("FxTemplate", &FxDescription::FxTemplate);
}
void DamagedPartsController::Describe(engine::TypeBuilder<DamagedPartsController>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate).Mark(engine::Requires::kOnePerObject);
  t.Field("_afterDeathDisableDelay", &DamagedPartsController::_afterDeathDisableDelay);
  t.Field("_parts", &DamagedPartsController::_parts);
  t.Field("_onDeathEffect", &DamagedPartsController::_onDeathEffect);
}

// --- Initialization

void DamagedPartsController::Initialize(ObjectsPool& pool) {
  // Has to run before the flag is cleared below, because it turns the effects off itself.
  InitializeOnlyData();
  _objectsPool = &pool;
  _disableFx = false;
  // Announces to the pool the templates that Spawn may ask for later. Templates are optional, so
  // empty references are skipped.
  const auto prepare = [&](const engine::AssetRef<engine::Template>& effect) {
    if (effect) pool.Prepare(effect->Root());
  };
  for (const PartDescription& part : _parts) {
    prepare(part.DestroyFxTemplate);
    prepare(part.DismemberFxTemplate);
    for (const StatusFxDescription& status : part.StatusFxTemplates) prepare(status.FxTemplate);
  }
  for (const FxDescription& death : _onDeathEffect) prepare(death.FxTemplate);
}

// Starts the account afresh: no part is destroyed and all have the status Normal. Each part gets
// one empty effect slot per status template, so that UpdatePartStatus can use the template's index
// for the slot too.
void DamagedPartsController::InitializeOnlyData() {
  _partStates.assign(_parts.size(), {});
  for (size_t i = 0; i < _parts.size(); ++i) _partStates[i].StatusFx.resize(_parts[i].StatusFxTemplates.size());
  _initialized = _disableFx = true;
}

void DamagedPartsController::OnCreate() {
  SetEnabled(false);  // OnUpdate only ends effects after a death
}

// --- Effects

SceneObject* DamagedPartsController::Effect::Get() const {
  // An instance counts as ours only while it still hangs below the place where it was spawned.
  // This keeps an old handle from ending an effect that the pool has since put elsewhere.
  SceneObject* instance = Instance.Get();
  if (!instance || instance->Parent() != Place.Get()) return nullptr;
  // The pool may be destroyed before the figure, and its objects with it.
  return instance->Find<OwnerPoolData>()->GetOwnerPool() ? instance : nullptr;
}

// Without a template, a place or a pool the result is an empty Effect. Callers can store it like
// any other, since Get returns null for it and SetFxEnabled then does nothing. A figure set up
// with InitializeOnlyData alone has no pool, so OnDeath shows nothing there although it doesn't
// check _disableFx.
DamagedPartsController::Effect DamagedPartsController::Spawn(const engine::AssetRef<engine::Template>& effect,
                                                             const engine::Ref<SceneObject>& place) const {
  if (!effect || !place || !_objectsPool) return {};
  return {_objectsPool->Spawn(effect->Root(), *place), place};
}

void DamagedPartsController::SetFxEnabled(const Effect& effect, bool enable, bool andDetach) {
  SceneObject* instance = effect.Get();
  if (!instance) return;
  // The instance must be fetched before this, as Get no longer accepts it once it has left its
  // place.
  if (andDetach) instance->SetParent(nullptr);
  // With an animation the effect gets its new state and can play its own ending. Without one it is
  // switched on, or handed back to the pool, at once.
  if (auto* animation = instance->Find<EffectStateAnimation>()) {
    animation->SetState(enable);
  } else if (enable) {
    instance->SetActive(true);
  } else {
    ObjectsPool::DestroyObject(*instance);
  }
}

void DamagedPartsController::Disable(std::vector<Effect>& effects, bool andDetach) {
  // The list is emptied before the loop, so a second call finds nothing left to end.
  for (const Effect& effect : std::exchange(effects, {})) SetFxEnabled(effect, false, andDetach);
}

void DamagedPartsController::DisableDismemberEffects(bool andDetach) {
  if (!_disableFx) Disable(_dismemberActiveEffects, andDetach);
}

// The status slots are emptied but not removed, so their indexes stay valid. The recorded Status
// stays as well: a status that is still set doesn't start its effect again until it has been
// cleared and set anew.
void DamagedPartsController::DisableAllEffects(bool andDetach) {
  for (PartState& part : _partStates)
    for (Effect& effect : part.StatusFx) SetFxEnabled(std::exchange(effect, {}), false, andDetach);
  DisableOnDeathEffects(andDetach);
  DisableDestroyEffects(andDetach);
  DisableDismemberEffects(andDetach);
}

// --- Body parts

void DamagedPartsController::UpdatePartHealthAndStatus(int32_t partId, int32_t health, BodyPartStatus status) {
  // One body part can have several entries, for instance one per joint, so the loop goes on after
  // the first match.
  for (size_t i = 0; i < _partStates.size(); ++i) {
    if (_parts[i].Id != partId) continue;
    UpdatePartHealth(i, health, status);
    UpdatePartStatus(i, status);
  }
  for (const auto& visual : _bodyPartVisuals)
    if (visual) visual->UpdatePartHealthAndStatus(partId, health, status);
}

void DamagedPartsController::UpdatePartHealth(size_t place, int32_t health, BodyPartStatus status) {
  PartState& state = _partStates[place];
  // Two things must come together: no health left and the Disabled status. A part with health 0
  // and status Normal stays as it is; with Disabled it counts as destroyed, and further calls stop
  // here, so the destroy effect appears once. The flag is also kept when effects are off.
  if (health >= 1 || state.IsDestroyed || !HasStatus(status, BodyPartStatus::Disabled)) return;
  state.IsDestroyed = true;
  if (!_disableFx) _destroyActiveEffects.push_back(Spawn(_parts[place].DestroyFxTemplate, _parts[place].Transform));
}

void DamagedPartsController::UpdatePartStatus(size_t place, BodyPartStatus status) {
  const PartDescription& part = _parts[place];
  PartState& state = _partStates[place];
  if (_disableFx) return;
  // Only differences between the old and the new status matter below. If a status was set before
  // and still is, its effect simply runs on.
  const BodyPartStatus before = std::exchange(state.Status, status);
  for (size_t i = 0; i < part.StatusFxTemplates.size(); ++i) {
    const auto& [which, effect] = part.StatusFxTemplates[i];
    const bool isOn = HasStatus(status, which);
    if (isOn == HasStatus(before, which)) continue;
    if (isOn && !state.StatusFx[i].Get()) state.StatusFx[i] = Spawn(effect, part.Transform);
    SetFxEnabled(state.StatusFx[i], isOn, false);
    // The handle may go only after the effect was told to end, because nothing else here could
    // reach the instance.
    if (!isOn) state.StatusFx[i] = {};
  }
}

// Joins the joints of all entries with this Id. An unknown Id gives None.
BodyPartJointType DamagedPartsController::GetJointTypes(int32_t partId) const {
  BodyPartJointType types = BodyPartJointType::None;
  for (const PartDescription& part : _parts)
    if (part.Id == partId) types = types | part.JointType;
  return types;
}

void DamagedPartsController::DismemberPart(int32_t partId, BodyPartJointType jointType) {
  const auto visual = std::ranges::find_if(
      _bodyPartVisuals, [&](const auto& candidate) { return candidate && candidate->ContainsBodyPartId(partId); });
  if (!_disableFx && visual != _bodyPartVisuals.end()) {
    (*visual)->SetOffscreenBoundUpdate(partId, true);  // the part may come to lie far from the rest of the figure
    (*visual)->SetLayerRecursively(partId, engine::FindLayer("Default"));
  }
  for (size_t i = 0; i < _partStates.size(); ++i) {
    if (_parts[i].Id != partId) continue;
    // Losing a part also destroys it, so the destroy effect appears too unless the part was
    // destroyed before. This happens for all entries of the part, while the dismember effect below
    // needs the matching joint.
    UpdatePartHealth(i, 0, BodyPartStatus::Disabled);
    if (_parts[i].JointType == jointType && !_disableFx)
      _dismemberActiveEffects.push_back(Spawn(_parts[i].DismemberFxTemplate, _parts[i].Transform));
  }
}

// Works by scale, so the object stays active and remains the parent of the part's effects. Entries
// for other joints are left alone.
void DamagedPartsController::SetPartVisible(int32_t partId, bool value) const {
  for (const PartDescription& part : _parts)
    if (part.Id == partId && part.JointType == BodyPartJointType::ToBodyConnection && part.Transform)
      part.Transform->GetTransform().SetLocalScale(value ? engine::Vec3::One() : engine::Vec3());
}

void DamagedPartsController::ShowParts(const items::Equipment& body) const {
  for (const PartDescription& part : _parts)
    SetPartVisible(part.Id, items::EquipmentUtils::FindEquippedItemByBodyPartId(body, part.Id));
}

void DamagedPartsController::RenewParts(const items::Equipment& body) {
  _items.resize(_parts.size());
  for (size_t i = 0; i < _parts.size(); ++i) {
    const items::Item* item = items::EquipmentUtils::FindEquippedItemByBodyPartId(body, _parts[i].Id);
    // The new id is stored in any case, for the comparison in the next call. The first call has no
    // earlier ids, so it only records them and renews nothing.
    const core::UniqueId before = std::exchange(_items[i], item ? item->Id() : core::UniqueId());
    const bool isExchanged = item && !before.IsEmpty() && before != item->Id();
    if (!isExchanged || item->GetComponent<items::BodyPartComponent>()->BodyPartState().Health <= 0) continue;
    // This can run before the states are set up, hence the check of the size. Clearing the flag
    // lets the destroy effect appear again when the new part breaks.
    if (i < _partStates.size()) _partStates[i].IsDestroyed = false;
    for (const auto& visual : _bodyPartVisuals)
      if (visual) visual->RenewPart(_parts[i].Id);
  }
}

// A visual that was added twice would get each update twice, so the second attempt is refused with
// false.
bool DamagedPartsController::TryAddBodyPartVisual(BodyPartVisualController& visual) {
  if (std::ranges::find(_bodyPartVisuals, &visual, &engine::Ref<BodyPartVisualController>::Get) !=
      _bodyPartVisuals.end()) {
    kLog.Error("Body part visual controller already added (ObjectName={ObjectName})", visual.Object().Name());
    return false;
  }
  _bodyPartVisuals.emplace_back(&visual);
  return true;
}

void DamagedPartsController::RemoveBodyPartVisual(const BodyPartVisualController& visual) {
  std::erase_if(_bodyPartVisuals, [&](const auto& known) { return known.Get() == &visual; });
}

// --- Death

void DamagedPartsController::OnDeath(int32_t lastHitBodyPartId) {
  for (const FxDescription& death : _onDeathEffect) {
    // With the filter on and the parts 3 and 4 listed, a last hit on part 7 skips the effect. With
    // the filter off, the list is ignored.
    if (death.LastHitBodyPartFilter &&
        std::ranges::find(death.LastHitBodyPart, lastHitBodyPartId) == death.LastHitBodyPart.end())
      continue;
    _onDeathActiveEffects.push_back(Spawn(death.FxTemplate, death.Transform));
    SetFxEnabled(_onDeathActiveEffects.back(), true, false);
  }
  // Another death during the countdown starts it from the full delay again.
  _timeTillEffectsDisable = _afterDeathDisableDelay;
  SetEnabled(true);
}

void DamagedPartsController::OnUpdate() {
  _timeTillEffectsDisable -= engine::FrameClock::Get().Delta();
  if (_timeTillEffectsDisable > 0) return;
  // Stops further updates until OnDeath enables them again.
  SetEnabled(false);
  DisableAllEffects(true);
}

void DamagedPartsController::OnDestroy() {
  // The effects hang below the figure's parts. Detaching takes them out, so that they can end
  // without the figure.
  DisableAllEffects(true);
}

}  // namespace battle
