#pragma once

#include <vector>

#include "battle/stage/visuals/Attachments.h"

namespace battle {

// Belongs on a figure: holds the model of an item that is being used, such as a medkit, and lets clips show and hide
// it.
class CharacterItemInUseController final : public engine::Component, public IAttachmentContext {
 public:
  ENGINE_TYPE(CharacterItemInUseController)

  // Attaches a model to the place that the model asks for. Null only detaches the former one.
  void Attach(engine::SceneObject* itemInUse);
  void Detach(engine::SceneObject* itemInUse);
  engine::SceneObject* ItemInUse() const { return _itemInUse.Get(); }  // null for none
  // Whether clips may play the item's sounds and effects.
  void SetFxEnabled(bool value) { _fxEnabled = value; }

  const AttachPoint* GetAttachPoint(AttachPointId id) const override;

  // Called by clips. 0 is the left hand.
  void OnHealAnimationEvent(int32_t handId) { OnShowItemInUseInHand(handId); }
  void OnShowItemInUseInHand(int32_t handId);
  void OnShowItemInUse();
  void OnHideItemInUse();
  // Called by clips: sounds and effects of the item, by their index.
  void OnAnimationPlaySoundOnItem(int32_t index);
  void OnAnimationStopSoundOnItem(int32_t index);
  void OnAnimationPlayVisualOnItem(int32_t index);
  void OnAnimationStopVisualOnItem(int32_t index);

  void OnDestroy() override;

 private:
  // Null without an item, or without such effects on it.
  template <class T>
  T* FindFx() const;

  std::vector<AttachPoint> _attachPoints;
  AttachPointId _leftHandId;
  AttachPointId _rightHandId;
  engine::Ref<engine::SceneObject> _itemInUse;
  bool _fxEnabled = true;
};

}  // namespace battle
