#pragma once

#include "battle/rules/state/CharacterState.h"
#include "engine/entity/System.h"
#include "engine/math/Types.h"

namespace battle {

// Each client shows its own player's character in first person by a figure of its own, which has the character's arms
// and the camera between them. The figure is the companion of an entity with this component.
struct CharacterFirstPersonVisual {
  engine::Entity Owner;  // the character
  int32_t LastEquipmentVersion = -1;
};
// Added when the figure is there.
struct CharacterFirstPersonVisualAnimationState {
  float EyeHeightVelocity = 0;   // metres a second
  engine::Vec3 AngularVelocity;  // of the arms, degrees a second, in world space
  engine::Quat LastCameraRotation;
  bool IsErrorReported = false;
};

// On the character that has such a figure.
struct CharacterPreviousState {
  ControlModeType PreviousControlModeType = ControlModeType::None;  // the mode that the figures show
};

// Gives the player's own character its figure for the first person. The character's CharacterBase leads to it.
void AddFirstPersonVisual(engine::World& world, engine::Entity character, const std::string& visualName);

// Moves the first-person figure with its character: the camera turns with the view, and the arms follow a little late.
// The arms' animator gets what the character's animator got in the update before.
class CharacterFirstPersonAnimationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterFirstPersonAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void SetUp(engine::Entity visual) const;
  void CopyParameters(engine::Entity visual) const;
  void MoveFigure(engine::Entity visual) const;

  engine::EntityQuery _new;
  engine::EntityQuery _visuals;
  engine::EntityQuery _figures;
};

}  // namespace battle
