/*
 * Switches a figure's scene objects between their look in life and in death, and lets attached
 * pieces bring their own objects along. A piece finds the figure above it when it is enabled, adds
 * its objects there, and takes them back when it is destroyed. Joining changes only the lists; the
 * objects are switched with the next SetIsDeadState.
 */
#include "battle/rules/character/CharacterDeadVisualRepresentation.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using Objects = CharacterDeadVisualRepresentation::Objects;

static void RemoveEach(Objects& from, const Objects& what) {
  // Removes every equal entry. The two lists must be different ones, since erasing from the list
  // being walked would break the loop.
  for (const auto& object : what) std::erase(from, object);
}

void CharacterDeadVisualRepresentation::Describe(engine::TypeBuilder<CharacterDeadVisualRepresentation>& t) {
  t.Base<engine::Component>();
  t.Field("_visibleObjects", &CharacterDeadVisualRepresentation::_visibleObjects);
  t.Field("_invisibleObjects", &CharacterDeadVisualRepresentation::_invisibleObjects);
}

void CharacterDeadVisualRepresentation::SetIsDeadState(bool isDead) const {
  // Empty references are skipped. An object in both lists ends up as the second loop leaves it.
  for (const auto& object : _invisibleObjects)
    if (object) object->SetActive(!isDead);
  for (const auto& object : _visibleObjects)
    if (object) object->SetActive(isDead);
}

void CharacterDeadVisualRepresentation::AddObjects(const Objects& visible, const Objects& invisible) {
  _visibleObjects.insert(_visibleObjects.end(), visible.begin(), visible.end());
  _invisibleObjects.insert(_invisibleObjects.end(), invisible.begin(), invisible.end());
}

void CharacterDeadVisualRepresentation::RemoveObjects(const Objects& visible, const Objects& invisible) {
  RemoveEach(_visibleObjects, visible);
  RemoveEach(_invisibleObjects, invisible);
}

void BodyPartDeadVisualController::Describe(engine::TypeBuilder<BodyPartDeadVisualController>& t) {
  t.Base<engine::Component>();
  t.Field("_visibleObjects", &BodyPartDeadVisualController::_visibleObjects);
  t.Field("_invisibleObjects", &BodyPartDeadVisualController::_invisibleObjects);
}

void BodyPartDeadVisualController::OnEnable() {
  // Being enabled again must not add the objects twice. If no figure was found, the next time
  // searches again.
  if (_representation) return;
  _representation = Object().FindAbove<CharacterDeadVisualRepresentation>();
  if (_representation) _representation->AddObjects(_visibleObjects, _invisibleObjects);
}

void BodyPartDeadVisualController::OnDestroy() {
  if (_representation) _representation->RemoveObjects(_visibleObjects, _invisibleObjects);
}

}  // namespace battle
