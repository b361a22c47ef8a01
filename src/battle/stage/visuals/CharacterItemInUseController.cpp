/*
 * Holds one item's model on a figure and passes the events of clips on to it. The controller is
 * itself the attachment context: it hands itself to the model's attachment, which calls back for
 * the point it needs. All events work on _itemInUse, which Attach sets and Detach clears, and they
 * do nothing while it is empty. An item must be detached before another takes its place, and
 * Attach and OnDestroy see to that.
 */
#include "battle/stage/visuals/CharacterItemInUseController.h"

#include <algorithm>

#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/effects/VisualFxController.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterItemInUseController");

BaseAttachment* FindAttachment(const engine::SceneObject& itemInUse) {
  auto* attachment = itemInUse.Find<BaseAttachment>();
  if (!attachment) kLog.Error("Item visual {Name} doesn't have attachment component", itemInUse.Name());
  return attachment;
}

}  // namespace

void CharacterItemInUseController::Describe(engine::TypeBuilder<CharacterItemInUseController>& t) {
  using Controller = CharacterItemInUseController;
  t.Base<engine::Component>().Implements<IAttachmentContext>();
  t.Field("_attachPoints", &Controller::_attachPoints);
  t.Field("_leftHandId", &Controller::_leftHandId);
  t.Field("_rightHandId", &Controller::_rightHandId);
  t.Method("OnHealAnimationEvent", &Controller::OnHealAnimationEvent);
  t.Method("OnShowItemInUseInHand", &Controller::OnShowItemInUseInHand);
  t.Method("OnAnimationPlaySoundOnItem", &Controller::OnAnimationPlaySoundOnItem);
  t.Method("OnAnimationStopSoundOnItem", &Controller::OnAnimationStopSoundOnItem);
  t.Method("OnAnimationPlayVisualOnItem", &Controller::OnAnimationPlayVisualOnItem);
  t.Method("OnAnimationStopVisualOnItem", &Controller::OnAnimationStopVisualOnItem);
  t.Method("OnShowItemInUse", &Controller::OnShowItemInUse).Method("OnHideItemInUse", &Controller::OnHideItemInUse);
}

// The first match wins. The pointer leads into _attachPoints, so it holds only as long as that
// list is not changed.
const AttachPoint* CharacterItemInUseController::GetAttachPoint(AttachPointId id) const {
  const auto point = std::ranges::find(_attachPoints, id, &AttachPoint::Id);
  return point == _attachPoints.end() ? nullptr : &*point;
}

void CharacterItemInUseController::Attach(engine::SceneObject* itemInUse) {
  // Comes before the check of the new model, so a model without an attachment component leaves the
  // figure with no item.
  if (_itemInUse) Detach(_itemInUse.Get());
  BaseAttachment* attachment = itemInUse ? FindAttachment(*itemInUse) : nullptr;
  if (!attachment) return;
  attachment->Attach(*this);
  // Set even if the attachment found no point, so a later clip event can still put the item in a
  // hand.
  _itemInUse = itemInUse;
}

void CharacterItemInUseController::Detach(engine::SceneObject* itemInUse) {
  // Null passes this test when nothing is in use, and the rest then changes nothing.
  if (itemInUse != _itemInUse.Get()) return kLog.Error("Trying to detach item which is not in use");
  BaseAttachment* attachment = itemInUse ? FindAttachment(*itemInUse) : nullptr;
  if (attachment) attachment->Detach(*this);
  _itemInUse = nullptr;
}

// Moves the item from its present place to a hand and shows it. Any id but 0 means the right hand,
// so 1 and 5 do the same.
void CharacterItemInUseController::OnShowItemInUseInHand(int32_t handId) {
  engine::SceneObject* item = _itemInUse.Get();
  if (!item) return;
  if (BaseAttachment* attachment = FindAttachment(*item))
    attachment->Attach(*this, handId == 0 ? _leftHandId : _rightHandId);
  item->SetActive(true);
}
void CharacterItemInUseController::OnShowItemInUse() {
  if (_itemInUse) _itemInUse->SetActive(true);
}
void CharacterItemInUseController::OnHideItemInUse() {
  // Only hides the model: it stays attached and in use, so OnShowItemInUse can bring it back.
  if (_itemInUse) _itemInUse->SetActive(false);
}

template <class T>
T* CharacterItemInUseController::FindFx() const {
  // The flag holds for stops as well as for plays, since both come through here.
  return _fxEnabled && _itemInUse ? _itemInUse->Find<T>() : nullptr;
}

void CharacterItemInUseController::OnAnimationPlaySoundOnItem(int32_t index) {
  if (auto* sounds = FindFx<SoundFxController>()) sounds->Play(index);
}
void CharacterItemInUseController::OnAnimationStopSoundOnItem(int32_t index) {
  if (auto* sounds = FindFx<SoundFxController>()) sounds->Stop(index);
}
void CharacterItemInUseController::OnAnimationPlayVisualOnItem(int32_t index) {
  if (auto* effects = FindFx<VisualFxController>()) effects->Play(index);
}
void CharacterItemInUseController::OnAnimationStopVisualOnItem(int32_t index) {
  if (auto* effects = FindFx<VisualFxController>()) effects->Stop(index);
}

void CharacterItemInUseController::OnDestroy() {
  // Brings the item out from below the figure. For a skinned item, this also fetches its bones
  // back from the figure's skeleton.
  if (_itemInUse) Detach(_itemInUse.Get());
}

}  // namespace battle
