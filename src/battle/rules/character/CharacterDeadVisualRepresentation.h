#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace battle {

// Belongs on a character's figure: shows some of its objects only while the character is dead, and others only while it
// lives. Pieces that are attached later can join it with a BodyPartDeadVisualController.
class CharacterDeadVisualRepresentation final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterDeadVisualRepresentation)
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;

  void SetIsDeadState(bool isDead) const;

  // Objects that are only seen on the dead, and those that are only seen on the living.
  void AddObjects(const Objects& visible, const Objects& invisible);
  void RemoveObjects(const Objects& visible, const Objects& invisible);

 private:
  Objects _visibleObjects;
  Objects _invisibleObjects;
};

// Belongs on a piece of clothing or of the body: joins the figure on which the piece is worn, from the next death on.
class BodyPartDeadVisualController final : public engine::Component {
 public:
  ENGINE_TYPE(BodyPartDeadVisualController)
  void OnEnable() override;
  void OnDestroy() override;

 private:
  CharacterDeadVisualRepresentation::Objects _visibleObjects;
  CharacterDeadVisualRepresentation::Objects _invisibleObjects;
  engine::Ref<CharacterDeadVisualRepresentation> _representation;
};

}  // namespace battle
