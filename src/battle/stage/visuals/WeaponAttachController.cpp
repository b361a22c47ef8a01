/*
 * Moves registered weapon models between the hands and the places on a figure's body by changing
 * their parent and, on request, letting them glide into position. SetWeaponActive either places a
 * model at once or notes it in _weaponToTake or _weaponToRemove, and the clip's event later calls
 * SetWeaponActive again to finish the move. Both paths end in Place, which starts the glides that
 * OnUpdate advances. A model must be registered with AddWeapon before it can be moved.
 */
#include "battle/stage/visuals/WeaponAttachController.h"

#include <algorithm>
#include <utility>

#include "battle/stage/visuals/WeaponVisual.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Ref;
using engine::SceneObject;
using engine::Transform;

namespace {

const engine::Logger kLog = engine::Logger::Get("WeaponAttachController");

engine::Vec3 GetHoldingPoint(const SceneObject& weapon) {
  const auto* visual = weapon.Find<WeaponVisual>();
  return visual ? visual->GetWeaponHoldingLocalPoint() : engine::Vec3();
}

}  // namespace

void InactiveAttachPoint::Describe(engine::TypeBuilder<InactiveAttachPoint>& t) {
  t.Field("Type", &InactiveAttachPoint::Type);
  t.Field("InactiveSide", &InactiveAttachPoint::InactiveSide);
  t.Field("AttachPoint", &InactiveAttachPoint::AttachPoint);
  t.Field("AttachBlockingPoints", &InactiveAttachPoint::AttachBlockingPoints);
}

void WeaponAttachController::Describe(engine::TypeBuilder<WeaponAttachController>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_smoothAttachDuration", &WeaponAttachController::_smoothAttachDuration);
  t.Field("_defaultActiveAttachPoint", &WeaponAttachController::_defaultActiveAttachPoint);
  t.Field("_defaultInactiveAttachPoint", &WeaponAttachController::_defaultInactiveAttachPoint);
  t.Field("_inactiveAttachPoints", &WeaponAttachController::_inactiveAttachPoints);
  t.Method("OnTakeEquipmentAnimationEvent", &WeaponAttachController::OnTakeEquipmentAnimationEvent);
  t.Method("OnRemoveEquipmentAnimationEvent", &WeaponAttachController::OnRemoveEquipmentAnimationEvent);
}

void WeaponAttachController::OnDestroy() {
  while (!_weapons.empty()) Unregister(_weapons.back());
}

// --- Registration

const WeaponAttachController::AttachData* WeaponAttachController::FindData(const SceneObject* weapon) const {
  // An entry whose reference has become null would match a null argument, hence the extra check
  // below. The result points into _weapons, so adding or removing an entry makes it invalid.
  const auto data = std::ranges::find(_weapons, weapon, [](const AttachData& known) { return known.Weapon.Get(); });
  if (weapon && data != _weapons.end()) return &*data;
  kLog.Error("Weapon wasn't registered. You should AddWeapon first (TransformName={TransformName})",
             weapon ? weapon->Name() : std::string());
  return nullptr;
}

// A model that is already known keeps its entry and handle, and the other arguments are ignored.
// After ClearWeapons its handle is 0, which gives -1 here until the model is removed and added
// again. Handles count up from 1, so valid ones are positive.
int32_t WeaponAttachController::AddWeapon(SceneObject& weapon, int32_t inactiveAttachPointId, bool showWhenInactive) {
  const auto known = std::ranges::find(_weapons, &weapon, [](const AttachData& data) { return data.Weapon.Get(); });
  if (known != _weapons.end()) {
    if (known->Handle != 0) return known->Handle;
    kLog.Error("Invalid handle for added weapon (TransformName={TransformName})", weapon.Name());
    return -1;
  }
  auto* visual = weapon.Find<WeaponVisual>();
  _weapons.push_back({&weapon, _nextTransformHandle, visual, inactiveAttachPointId, showWhenInactive});
  // A model that arrives while the weapons are hidden must be hidden too, since SetWeaponsVisible
  // does nothing when the state doesn't change.
  if (visual && !_weaponsVisible) visual->SetRenderersVisible(false, false);
  return _nextTransformHandle++;
}

bool WeaponAttachController::HasWeapon(const SceneObject& weapon) const {
  return std::ranges::any_of(_weapons, [&](const AttachData& data) { return data.Weapon.Get() == &weapon; });
}

void WeaponAttachController::RemoveWeapon(int32_t handle) {
  const auto data = std::ranges::find(_weapons, handle, &AttachData::Handle);
  // ClearWeapons leaves entries with handle 0, so 0 would find one of them without the first
  // check.
  if (handle > 0 && data != _weapons.end()) Unregister(*data);
}

void WeaponAttachController::RemoveWeapon(SceneObject& weapon) {
  const AttachData* data = FindData(&weapon);
  if (!data) return;
  if (data->Handle == 0) kLog.Error("Weapon handle wasn't registered (TransformName={TransformName})", weapon.Name());
  Unregister(*data);
}

void WeaponAttachController::Unregister(const AttachData& data) {
  // A copy, because `data` may refer to the very entry that the next line erases.
  const Ref<SceneObject> weapon = data.Weapon;
  std::erase_if(_weapons, [&](const AttachData& known) { return known.Weapon == weapon; });
  std::erase_if(_glides, [&](const Glide& glide) { return glide.Weapon == weapon; });
  // RemoveLater uses the result of FindData unchecked, so no slot may keep a model that has left
  // _weapons.
  for (Ref<SceneObject>* slot : {&_weaponActive, &_weaponToTake, &_weaponToRemove})
    if (*slot == weapon) *slot = nullptr;
  const SceneObject* parent = weapon ? weapon->Parent() : nullptr;
  if (!parent || !parent->Parent() || !IsAttachPoint(*parent->Parent())) return;
  SceneObject* root = &Object();
  while (root->Parent()) root = root->Parent();
  weapon->SetParent(root);
}

void WeaponAttachController::ClearWeapons() {
  for (AttachData& data : _weapons) {
    data.Handle = 0;
    data.Visual = nullptr;
  }
}

// --- Taking into hands and putting away

void WeaponAttachController::SetWeaponActive(int32_t handle, bool isActive, bool withAnimation, bool smoothAttach) {
  const auto data = std::ranges::find(_weapons, handle, &AttachData::Handle);
  SceneObject* weapon = handle > 0 && data != _weapons.end() ? data->Weapon.Get() : nullptr;
  if (weapon) return SetWeaponActive(*weapon, isActive, withAnimation, smoothAttach);
  kLog.Error("Weapon wasn't registered. You should AddWeapon first (TransformHandle={TransformHandle})", handle);
}

// Taking a weapon records it in _weaponActive right away, even if it reaches the hands only with
// the event. With isAnimationEvent, putting away leaves _weaponActive and _weaponToTake alone: if
// A is being removed and is taken again before the clip's event, all three slots hold A, and the
// event must put it away and still find it in _weaponToTake.
void WeaponAttachController::SetWeaponActive(SceneObject& weapon, bool isActive, bool withAnimation, bool smoothAttach,
                                             bool isAnimationEvent) {
  const AttachData* data = FindData(&weapon);
  if (!data) return;
  // While the weapons are hidden, the requested model is placed at once even with an animation.
  const bool waitsForEvent = withAnimation && _weaponsVisible;
  if (isActive) {
    if (_weaponActive.Get() != &weapon) {
      if (_weaponToRemove.Get() == &weapon && !withAnimation) _weaponToRemove = nullptr;
      // Say A is removed and then B taken, both with animation: A already waits and _weaponActive
      // is null, so RemoveLater(null) would put A away before its event.
      if (!_weaponToRemove || !withAnimation) RemoveLater(_weaponActive);
      _weaponActive = &weapon;
    }
    // Placing at once also ends a wait; OnTakeEquipmentAnimationEvent relies on this to empty the
    // slot.
    _weaponToTake = waitsForEvent ? &weapon : nullptr;
    if (!waitsForEvent) Place(weapon, _defaultActiveAttachPoint, true, smoothAttach);
    return;
  }
  if (_weaponActive.Get() == &weapon && !isAnimationEvent) _weaponActive = nullptr;
  if (_weaponToTake.Get() == &weapon && !isAnimationEvent) _weaponToTake = nullptr;
  if (waitsForEvent)
    RemoveLater(&weapon);
  else
    PutAway(*data, smoothAttach);
}

// The slot is overwritten first, then the model it held is put away without a glide. Queueing the
// same model again just keeps it waiting.
void WeaponAttachController::RemoveLater(const Ref<SceneObject>& weapon) {
  const Ref<SceneObject> former = std::exchange(_weaponToRemove, weapon);
  if (former && former != weapon) PutAway(*FindData(former.Get()), false);
}

void WeaponAttachController::PutAway(const AttachData& data, bool smoothAttach) {
  SceneObject& weapon = *data.Weapon;
  const InactiveAttachPoint* point = ChooseInactivePoint(weapon, data.InactiveAttachPointId);
  Place(weapon, point ? point->AttachPoint : _defaultInactiveAttachPoint, data.ShowWhenInactive, smoothAttach);
}

// A model in both slots was taken again before its removal was carried out; until then it doesn't
// count as being in the hands.
SceneObject* WeaponAttachController::CurrentActiveWeapon() const {
  return _weaponActive == _weaponToRemove ? nullptr : _weaponActive.Get();
}

void WeaponAttachController::OnTakeEquipmentAnimationEvent() {
  // The removal comes first, since a model that sits in both slots has to end up in the hands.
  if (SceneObject* weapon = std::exchange(_weaponToRemove, nullptr).Get())
    SetWeaponActive(*weapon, false, false, false, true);
  if (SceneObject* weapon = _weaponToTake.Get()) SetWeaponActive(*weapon, true, false, true, true);
}

void WeaponAttachController::OnRemoveEquipmentAnimationEvent() {
  if (SceneObject* weapon = std::exchange(_weaponToRemove, nullptr).Get())
    SetWeaponActive(*weapon, false, false, true, true);
}

// --- Attach points

bool WeaponAttachController::IsAttachPoint(const SceneObject& object) const {
  const auto is = [&](const Ref<Transform>& point) { return point && &point->Object() == &object; };
  return is(_defaultActiveAttachPoint) || is(_defaultInactiveAttachPoint) ||
         std::ranges::any_of(_inactiveAttachPoints, is, &InactiveAttachPoint::AttachPoint);
}

// A place where the model already hangs wins whatever its type: its own model makes it look taken
// to IsFree, so the search by type would send it elsewhere. Otherwise the first free place of the
// type in list order is used.
const InactiveAttachPoint* WeaponAttachController::ChooseInactivePoint(const SceneObject& weapon, int32_t id) const {
  for (const InactiveAttachPoint& point : _inactiveAttachPoints)
    if (point.AttachPoint && weapon.Parent() == &point.AttachPoint->Object()) return &point;
  for (const InactiveAttachPoint& point : _inactiveAttachPoints)
    if (point.Type == id && IsFree(point)) return &point;
  return nullptr;
}

// A missing blocking point is logged but doesn't block; a missing attach point rules the place
// out.
bool WeaponAttachController::IsFree(const InactiveAttachPoint& point) const {
  if (!point.AttachPoint) {
    kLog.Error("Missing inactive attach point on {Name}", Object().Name());
    return false;
  }
  if (point.AttachPoint->Object().ChildCount() > 0) return false;
  return std::ranges::none_of(point.AttachBlockingPoints, [&](const Ref<Transform>& blocking) {
    if (!blocking) kLog.Error("Missing interfering attach point on {Name}", Object().Name());
    return blocking && blocking->Object().ChildCount() > 0;
  });
}

WeaponSide WeaponAttachController::GetInactiveAttachPointSide(const SceneObject& weapon,
                                                              int32_t inactiveAttachPointId) const {
  const InactiveAttachPoint* point = ChooseInactivePoint(weapon, inactiveAttachPointId);
  return point ? point->InactiveSide : WeaponSide::Right;
}

void WeaponAttachController::Place(SceneObject& weapon, const Ref<Transform>& point, bool isVisible,
                                   bool smoothAttach) {
  if (!point) return kLog.Error("Can't find attach point for transform {Name}", weapon.Name());
  // At most one glide per model: an older one would go on pulling it from its former start.
  std::erase_if(_glides, [&](const Glide& glide) { return glide.Weapon.Get() == &weapon; });
  weapon.SetParent(&point->Object(), smoothAttach);
  Transform& transform = weapon.GetTransform();
  // Read after SetParent, because the position is relative to the new parent, as is the end of the
  // glide. Only the position glides; the rotation is reset at once.
  if (smoothAttach) _glides.push_back({&weapon, transform.LocalPosition()});
  SetTicking(!_glides.empty());
  // Resets the rotation that a model from the ground still has.
  transform.SetLocalPose(smoothAttach ? transform.LocalPosition() : GetHoldingPoint(weapon), engine::Quat());
  weapon.SetActive(isVisible);
}

void WeaponAttachController::OnUpdate() {
  // The lower bound keeps a duration of 0 from dividing by zero. With 0.1 seconds, a glide that
  // has run for 0.04 stands at 0.4 of its way; at 0.12 the share is capped at 1.
  const float duration = std::max(_smoothAttachDuration, 0.01f);
  for (Glide& glide : _glides) {
    SceneObject* weapon = glide.Weapon.Get();
    if (!weapon) continue;
    glide.Time += engine::FrameClock::Get().Delta();
    const float way = std::min(glide.Time / duration, 1.0f);
    weapon->GetTransform().SetLocalPosition(engine::Lerp(glide.Start, GetHoldingPoint(*weapon), way));
  }
  std::erase_if(_glides, [&](const Glide& glide) { return !glide.Weapon || glide.Time >= duration; });
  SetTicking(!_glides.empty());
}

// --- Settings for all weapons

void WeaponAttachController::SetWeaponsVisible(bool visible) {
  if (visible == _weaponsVisible) return;
  SceneObject* removed = _weaponToRemove.Get();
  // A removal still waiting is carried out now, unless the same model is also the active one,
  // which the last line places in the hands.
  if (visible && removed && _weaponToRemove != _weaponActive) {
    _weaponToRemove = nullptr;
    SetWeaponActive(*removed, false, false, false);
  }
  _weaponsVisible = visible;
  for (const AttachData& data : _weapons)
    if (WeaponVisual* visual = data.Visual.Get()) visual->SetRenderersVisible(visible, false);
  if (SceneObject* weapon = _weaponActive.Get(); visible && weapon) SetWeaponActive(*weapon, true, false, false);
}

void WeaponAttachController::SetVisualFxLodGroup(VisualFxLodGroup visualFxLodGroup) {
  for (const AttachData& data : _weapons)
    if (WeaponVisual* visual = data.Visual.Get()) visual->SetVisualFxLodGroup(visualFxLodGroup);
}

void WeaponAttachController::SetWeaponsAnimatorEnabled(bool value) {
  for (const AttachData& data : _weapons)
    if (WeaponVisual* visual = data.Visual.Get()) visual->SetAnimatorEnabled(value, false);
}

}  // namespace battle
