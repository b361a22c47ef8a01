/*
 * Switches what is drawn of a character between first person, third person and aiming down sight,
 * by turning groups of objects and renderers on and off. Body parts add their groups to those of
 * the representation above them when they are first enabled, and take them out when destroyed.
 * Adding and removing change only the lists; what is visible changes with the next real change of
 * mode. The base class shows the group of the mode itself, while
 * CharacterFirstPersonVisualRepresentation picks between the third-person and the aiming group.
 */
#include "battle/rules/character/CharacterVisualRepresentation.h"

#include <algorithm>

#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using Group = CharacterVisualModeGroup;
using Mode = CharacterVisualRepresentation::VisualMode;

namespace {

// Keeps duplicates, which RemoveEach relies on. The two lists must be different ones, since a
// vector cannot insert a range of its own.
template <class T>
void AddAll(std::vector<T>& to, const std::vector<T>& from) {
  to.insert(to.end(), from.begin(), from.end());
}

// Removes one occurrence for each element, so what two groups have added stays until both are
// removed: [a, b, a] without [a] is [b, a]. Elements that are not found are skipped. The lists
// must be different, because erasing would break the loop over the second.
template <class T>
void RemoveEach(std::vector<T>& from, const std::vector<T>& what) {
  for (const T& element : what)
    if (const auto found = std::ranges::find(from, element); found != from.end()) from.erase(found);
}

// Sets how the objects cast shadows. Renderers without a shadow stay without one.
void SetShadows(const std::vector<engine::Ref<engine::SceneObject>>& objects, engine::ShadowMode mode) {
  for (const auto& object : objects) {
    if (!object) continue;
    for (engine::Renderer* renderer : object->FindAllBelow<engine::Renderer>())
      if (renderer->Shadows() != engine::ShadowMode::Off) renderer->SetShadows(mode);
  }
}

}  // namespace

// --- CharacterVisualModeGroup

void Group::Describe(engine::TypeBuilder<Group>& t) {
  t.Field("ShadowOnlyObjects", &Group::ShadowOnlyObjects);
  t.Field("VisibleObjects", &Group::VisibleObjects);
  t.Field("VisibleRenderers", &Group::VisibleRenderers);
}

// Objects in ShadowOnlyObjects are not switched on here: their renderers keep casting a shadow but
// are no longer drawn themselves.
void Group::Show() const {
  for (const auto& object : VisibleObjects)
    if (object) object->SetActive(true);
  for (const auto& renderer : VisibleRenderers)
    if (renderer) renderer->SetEnabled(true);
  SetShadows(ShadowOnlyObjects, engine::ShadowMode::Only);
}

// Leaves on what the excepted group also shows, so shared objects are not switched off and on
// again. Shadows are reset to On without regard to that group, so Show must come after Hide: an
// object that is shadow-only in both groups first becomes On and then Only.
void Group::Hide(const Group& except) const {
  for (const auto& object : VisibleObjects)
    if (object && std::ranges::find(except.VisibleObjects, object) == except.VisibleObjects.end())
      object->SetActive(false);
  for (const auto& renderer : VisibleRenderers)
    if (renderer && std::ranges::find(except.VisibleRenderers, renderer) == except.VisibleRenderers.end())
      renderer->SetEnabled(false);
  SetShadows(ShadowOnlyObjects, engine::ShadowMode::On);
}

// Appends without showing or hiding anything, so the new elements keep their current state until a
// later Show or Hide.
void Group::Add(const Group& group) {
  AddAll(ShadowOnlyObjects, group.ShadowOnlyObjects);
  AddAll(VisibleObjects, group.VisibleObjects);
  AddAll(VisibleRenderers, group.VisibleRenderers);
}

// Undoes one Add of the same group. What is removed keeps the visibility it has at that moment.
void Group::Remove(const Group& group) {
  RemoveEach(ShadowOnlyObjects, group.ShadowOnlyObjects);
  RemoveEach(VisibleObjects, group.VisibleObjects);
  RemoveEach(VisibleRenderers, group.VisibleRenderers);
}

// --- CharacterVisualRepresentation

void CharacterVisualRepresentation::Describe(engine::TypeBuilder<CharacterVisualRepresentation>& t) {
  t.Base<engine::Component>();
  t.Field("_rootBone", &CharacterVisualRepresentation::_rootBone);
  t.Field("_firstPersonModeVisual", &CharacterVisualRepresentation::_firstPersonModeVisual);
  t.Field("_thirdPersonModeVisual", &CharacterVisualRepresentation::_thirdPersonModeVisual);
  t.Field("_aimDownSightModeVisual", &CharacterVisualRepresentation::_aimDownSightModeVisual);
  // Registered without the leading underscore that the other names have. The name is a plain
  // string, so renaming the member does not change it.
  t.Field("WeaponAttachPoints", &CharacterVisualRepresentation::_weaponAttachPoints);
}

// Control modes other than these two, among them aiming down sight in third person, are drawn as
// third person.
Mode CharacterVisualRepresentation::GetVisualMode(ControlModeType controlMode) {
  if (controlMode == ControlModeType::FirstPerson) return Mode::FirstPerson;
  return controlMode == ControlModeType::AimDownSight ? Mode::AimDownSight : Mode::ThirdPerson;
}

// Stores the new mode and compares it with the old one in a single step, so it returns true only
// for a real change. Both versions of SetVisualMode start with it.
bool CharacterVisualRepresentation::ChangeMode(VisualMode mode) {
  return std::exchange(_currentVisualMode, mode) != mode;
}

void CharacterVisualRepresentation::SetVisualMode(VisualMode mode) {
  if (!ChangeMode(mode)) return;
  // Hides both other groups before showing the wanted one, as the shadow modes need this order.
  const auto show = [](const Group& shown, const Group& hidden, const Group& alsoHidden) {
    hidden.Hide(shown);
    alsoHidden.Hide(shown);
    shown.Show();
  };
  if (mode == Mode::ThirdPerson) show(_thirdPersonModeVisual, _aimDownSightModeVisual, _firstPersonModeVisual);
  if (mode == Mode::FirstPerson) show(_firstPersonModeVisual, _aimDownSightModeVisual, _thirdPersonModeVisual);
  if (mode == Mode::AimDownSight) show(_aimDownSightModeVisual, _firstPersonModeVisual, _thirdPersonModeVisual);
}

// Does not apply the current mode to the new groups; SetVisualMode with the same mode would return
// early and not do it either.
void CharacterVisualRepresentation::AddVisualModeGroups(const Group& firstPerson, const Group& thirdPerson,
                                                        const Group& aimDownSight) {
  _firstPersonModeVisual.Add(firstPerson);
  _thirdPersonModeVisual.Add(thirdPerson);
  _aimDownSightModeVisual.Add(aimDownSight);
}

void CharacterVisualRepresentation::RemoveVisualModeGroups(const Group& firstPerson, const Group& thirdPerson,
                                                           const Group& aimDownSight) {
  _firstPersonModeVisual.Remove(firstPerson);
  _thirdPersonModeVisual.Remove(thirdPerson);
  _aimDownSightModeVisual.Remove(aimDownSight);
}

// Reaches all renderers below the object, including those in no group. The stored mode stays, so
// setting the same mode again does not bring them back.
void CharacterVisualRepresentation::DisableRenderers() const {
  for (engine::Renderer* renderer : Object().FindAllBelow<engine::Renderer>()) renderer->SetEnabled(false);
}

// --- CharacterFirstPersonVisualRepresentation

void CharacterFirstPersonVisualRepresentation::Describe(
    engine::TypeBuilder<CharacterFirstPersonVisualRepresentation>& t) {
  using Arms = CharacterFirstPersonVisualRepresentation;
  t.Base<CharacterVisualRepresentation>();
  t.Field("_cameraTransform", &Arms::_cameraTransform);
  t.Field("_armsTransform", &Arms::_armsTransform);
  t.Field("_weaponTransform", &Arms::_weaponTransform);
  t.Field("_armsCameraFollowStrength", &Arms::_armsCameraFollowStrength);
  t.Field("_armsSwayDrag", &Arms::_armsSwayDrag);
  t.Field("_armsSpringForce", &Arms::_armsSpringForce);
  t.Field("_poseChangeTime", &Arms::_poseChangeTime);
}

void CharacterFirstPersonVisualRepresentation::SetVisualMode(VisualMode mode) {
  if (!ChangeMode(mode)) return;
  // The two inner modes show the third-person group, and third person shows the aiming group.
  // Going from FirstPerson to AimDownSight therefore hides and shows the same groups again.
  const bool isSeenFromInside = mode == Mode::FirstPerson || mode == Mode::AimDownSight;
  const Group& shown = isSeenFromInside ? _thirdPersonModeVisual : _aimDownSightModeVisual;
  (isSeenFromInside ? _aimDownSightModeVisual : _thirdPersonModeVisual).Hide(shown);
  // The first-person group is hidden in each mode, apart from elements it shares with the shown
  // group.
  _firstPersonModeVisual.Hide(shown);
  shown.Show();
}

// --- BodyPartVisualModeRepresentation

void BodyPartVisualModeRepresentation::Describe(engine::TypeBuilder<BodyPartVisualModeRepresentation>& t) {
  t.Base<engine::Component>().Implements<IHighlightAnchor>();
  t.Field("_firstPersonModeVisual", &BodyPartVisualModeRepresentation::_firstPersonModeVisual);
  t.Field("_thirdPersonModeVisual", &BodyPartVisualModeRepresentation::_thirdPersonModeVisual);
  t.Field("_aimDownSightModeVisual", &BodyPartVisualModeRepresentation::_aimDownSightModeVisual);
  t.Field("_skinnedHighlightAnchor", &BodyPartVisualModeRepresentation::_skinnedHighlightAnchor);
}

engine::SceneObject* BodyPartVisualModeRepresentation::HighlightAnchor() const {
  const engine::Transform* anchor = SkinnedHighlightAnchor();
  return anchor ? &anchor->Object() : nullptr;
}

void BodyPartVisualModeRepresentation::OnEnable() {
  // Enabling a part again must not add its groups twice, since the lists keep duplicates and
  // OnDestroy removes only one set. If no representation was found, the next enabling searches
  // again.
  if (_visualRepresentation) return;
  _visualRepresentation = Object().FindAbove<CharacterVisualRepresentation>();
  if (_visualRepresentation)
    _visualRepresentation->AddVisualModeGroups(_firstPersonModeVisual, _thirdPersonModeVisual, _aimDownSightModeVisual);
}

// Removal waits for destruction and does not happen on disabling, so a part that is switched off
// for a while keeps its groups in the lists and can be shown again through them.
void BodyPartVisualModeRepresentation::OnDestroy() {
  if (_visualRepresentation)
    _visualRepresentation->RemoveVisualModeGroups(_firstPersonModeVisual, _thirdPersonModeVisual,
                                                  _aimDownSightModeVisual);
}

}  // namespace battle
