/*
 * Switches the look of body parts between whole and destroyed, and back. Damage arrives by body
 * part id, is matched against the described parts, and destroys a part once, either by swapping
 * its objects or by playing a material animation on them. Descriptions and run-time states lie in
 * two lists that share their indices, so OnCreate has to size the states before damage or renewal
 * is handled. The calls for offscreen bounds and layers read only the descriptions and ignore
 * whether a part is destroyed.
 */
#include "battle/rules/damage/BodyPartVisualController.h"

#include <algorithm>

#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/stage/effects/MaterialAnimationAsset.h"
#include "engine/log/Log.h"
#include "engine/render/Renderers.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::SceneObject;
using items::BodyPartStatus;

namespace {

const engine::Logger kLog = engine::Logger::Get("BodyPartVisualController");

void SetUpdateWhenOffScreen(const std::vector<engine::Ref<SceneObject>>& objects, bool value) {
  for (const auto& object : objects)
    if (auto* skin = object ? object->Find<engine::SkinnedMeshRenderer>() : nullptr)
      skin->SetUpdateWhenOffScreen(value);
}

void SetActive(const std::vector<engine::Ref<SceneObject>>& objects, bool isActive) {
  for (const auto& object : objects)
    if (object) object->SetActive(isActive);
}

}  // namespace

void BodyPartVisualController::PartDescription::Describe(engine::TypeBuilder<PartDescription>& t) {
  t.Field("Id", &PartDescription::Id);
  t.Field("EnableDamagedVisualFromShader", &PartDescription::EnableDamagedVisualFromShader);
  t.Field("DontSupportHighlightDisableForDismemberedParts",
          &PartDescription::DontSupportHighlightDisableForDismemberedParts);
  t.Field("NormalVisual", &PartDescription::NormalVisual);
  t.Field("DamagedVisual", &PartDescription::DamagedVisual);
  t.Field("DamagedVisualMaterialAnimation", &PartDescription::DamagedVisualMaterialAnimation);
}
// Only the set-up data is described; the states, the controller reference and the initialized flag
// are filled in by OnCreate.
void BodyPartVisualController::Describe(engine::TypeBuilder<BodyPartVisualController>& t) {
  t.Base<engine::Component>();
  t.Field("_parts", &BodyPartVisualController::_parts);
  t.Field("_optimizedMeshWithoutDamageSupport", &BodyPartVisualController::_optimizedMeshWithoutDamageSupport);
  t.Field("_meshesThatCanBeDismembered", &BodyPartVisualController::_meshesThatCanBeDismembered);
}

void BodyPartVisualController::OnCreate() {
  _partStates.resize(_parts.size());
  // States and flag are ready before the registration below, so an update that comes from there on
  // isn't rejected.
  _initialized = true;
  _damagedPartsController = Object().FindAbove<DamagedPartsController>();
  if (_damagedPartsController) _damagedPartsController->TryAddBodyPartVisual(*this);
}

void BodyPartVisualController::OnDestroy() {
  if (_damagedPartsController) _damagedPartsController->RemoveBodyPartVisual(*this);
  // The sequences work on renderers' materials and must not outlive this component.
  for (Part& part : _partStates) part.DestructionSequence.Kill();
}

bool BodyPartVisualController::ContainsBodyPartId(int32_t bodyPartId) const {
  // A single mesh without described parts answers yes for any id, though health updates then find
  // nothing to change.
  return (_optimizedMeshWithoutDamageSupport && _parts.empty()) ||
         std::ranges::find(_parts, bodyPartId, &PartDescription::Id) != _parts.end();
}

// Several entries may share an id; each of them is updated.
void BodyPartVisualController::UpdatePartHealthAndStatus(int32_t partId, int32_t health, BodyPartStatus status) {
  for (size_t i = 0; i < _parts.size(); ++i)
    if (_parts[i].Id == partId) UpdatePartHealth(static_cast<int32_t>(i), health, status);
}

void BodyPartVisualController::UpdatePartHealth(int32_t partIndex, int32_t health, BodyPartStatus status) {
  if (!_initialized) return kLog.Error("Body part visual controller in not initialized yet!");
  const auto place = static_cast<size_t>(partIndex);
  Part& part = _partStates[place];
  // Both conditions are needed: health 0 without Disabled changes nothing, nor does Disabled with
  // health 5. A part already destroyed is skipped, so repeated updates don't restart its
  // animation.
  if (health > 0 || part.IsDestroyed || !HasStatus(status, BodyPartStatus::Disabled)) return;
  // Set before the visuals change, so a part whose animation is missing logs its error once, not
  // on each update.
  part.IsDestroyed = true;
  DestroyPart(_parts[place], part);
}

void BodyPartVisualController::RenewPart(int32_t partId) {
  for (size_t i = 0; i < _parts.size(); ++i) {
    // The exchange clears the flag and tells whether it was set, so parts that are still whole are
    // left alone.
    if (_parts[i].Id != partId || !std::exchange(_partStates[i].IsDestroyed, false)) continue;
    _partStates[i].DestructionSequence.Rewind();
    SetActive(_parts[i].NormalVisual, true);
    SetActive(_parts[i].DamagedVisual, false);
  }
}

void BodyPartVisualController::DestroyPart(const PartDescription& description, Part& part) const {
  if (!description.EnableDamagedVisualFromShader) {
    SetActive(description.NormalVisual, false);
    SetActive(description.DamagedVisual, true);
    return;
  }
  // On this path the normal objects stay active, because the animation runs on their own
  // materials.
  const auto& animation = description.DamagedVisualMaterialAnimation;
  if (!animation) return kLog.Error("Animation is not set for part {PartId}", description.Id);
  engine::Sequence sequence(this);
  for (const auto& object : description.NormalVisual)
    if (auto* renderer = object ? object->Find<engine::Renderer>() : nullptr)
      sequence.Join(animation->CreateSequence(renderer->GetMaterial(), *renderer));
  // Kept so that RenewPart can rewind it and OnDestroy can kill it.
  part.DestructionSequence = sequence.Play().Keep();
}

void BodyPartVisualController::SetOffscreenBoundUpdate(int32_t partId, bool value) const {
  for (const PartDescription& part : _parts) {
    if (part.Id != partId) continue;
    SetUpdateWhenOffScreen(part.NormalVisual, value);
    SetUpdateWhenOffScreen(part.DamagedVisual, value);
  }
  // These meshes aren't tied to one part, so they are switched for whatever id is passed, even one
  // that no entry has.
  if (_optimizedMeshWithoutDamageSupport) SetUpdateWhenOffScreen(_meshesThatCanBeDismembered, value);
}

void BodyPartVisualController::SetLayerRecursively(int32_t partId, int layer) const {
  for (const PartDescription& part : _parts) {
    if (part.Id != partId || part.DontSupportHighlightDisableForDismemberedParts) continue;
    // Covers both sets of objects, so the layer still fits after a later swap.
    for (const auto* objects : {&part.NormalVisual, &part.DamagedVisual})
      for (const auto& object : *objects)
        if (object) engine::SetLayerRecursively(*object, layer);
  }
}

}  // namespace battle
