#pragma once

#include <vector>

#include "battle/rules/state/CharacterState.h"
#include "battle/stage/visuals/CharacterWeaponAttachPointsAsset.h"
#include "battle/stage/visuals/IHighlightAnchor.h"
#include "engine/scene/Component.h"

namespace engine {
class Renderer;
}

namespace battle {

// What a character's figure shows in one mode.
struct CharacterVisualModeGroup {
  ENGINE_RECORD(CharacterVisualModeGroup)
  std::vector<engine::Ref<engine::SceneObject>>
      ShadowOnlyObjects;                                         // drawn in other modes; cast only shadows in this one
  std::vector<engine::Ref<engine::SceneObject>> VisibleObjects;  // inactive in other modes
  std::vector<engine::Ref<engine::Renderer>> VisibleRenderers;   // disabled in other modes

  void Show() const;
  // Spares the objects and renderers that the other group shows.
  void Hide(const CharacterVisualModeGroup& except) const;
  void Add(const CharacterVisualModeGroup& group);
  void Remove(const CharacterVisualModeGroup& group);
};

// Belongs on a character's figure: shows what suits the player's view. Pieces that are attached later can join it with
// a BodyPartVisualModeRepresentation.
class CharacterVisualRepresentation : public engine::Component {
 public:
  ENGINE_TYPE(CharacterVisualRepresentation)

  enum class VisualMode : int32_t { Undefined = 0, ThirdPerson = 1, FirstPerson = 2, AimDownSight = 3 };

  static VisualMode GetVisualMode(ControlModeType controlMode);
  void SetControlMode(ControlModeType controlMode) { SetVisualMode(GetVisualMode(controlMode)); }
  virtual void SetVisualMode(VisualMode mode);
  VisualMode CurrentVisualMode() const { return _currentVisualMode; }

  void AddVisualModeGroups(const CharacterVisualModeGroup& firstPerson, const CharacterVisualModeGroup& thirdPerson,
                           const CharacterVisualModeGroup& aimDownSight);
  void RemoveVisualModeGroups(const CharacterVisualModeGroup& firstPerson, const CharacterVisualModeGroup& thirdPerson,
                              const CharacterVisualModeGroup& aimDownSight);

  // For servers, which draw nothing.
  void DisableRenderers() const;

  engine::SceneObject* RootBone() const { return _rootBone.Get(); }
  // How the figure holds weapons; null: like all figures without such a table.
  const engine::AssetRef<CharacterWeaponAttachPointsAsset>& WeaponAttachPointsAsset() const {
    return _weaponAttachPoints;
  }

 protected:
  // Returns false if the mode is the same as before.
  bool ChangeMode(VisualMode mode);

  CharacterVisualModeGroup _firstPersonModeVisual;
  CharacterVisualModeGroup _thirdPersonModeVisual;
  CharacterVisualModeGroup _aimDownSightModeVisual;

 private:
  engine::Ref<engine::SceneObject> _rootBone;
  engine::AssetRef<CharacterWeaponAttachPointsAsset> _weaponAttachPoints;
  VisualMode _currentVisualMode = VisualMode::Undefined;
};

// Belongs on the figure that the player sees from inside: the arms and the camera between them. It shows its
// third-person group to the player, and its aim-down-sight group while the player sees the whole character.
class CharacterFirstPersonVisualRepresentation final : public CharacterVisualRepresentation {
 public:
  ENGINE_TYPE(CharacterFirstPersonVisualRepresentation)

  void SetVisualMode(VisualMode mode) override;

  engine::Transform* CameraTransform() const { return _cameraTransform.Get(); }
  engine::Transform* ArmsTransform() const { return _armsTransform.Get(); }
  engine::Transform* WeaponTransform() const { return _weaponTransform.Get(); }
  float ArmsCameraFollowStrength() const { return _armsCameraFollowStrength; }
  float ArmsSwayDrag() const { return _armsSwayDrag; }
  float ArmsSpringForce() const { return _armsSpringForce; }
  float PoseChangeTime() const { return _poseChangeTime; }

 private:
  engine::Ref<engine::Transform> _cameraTransform;
  engine::Ref<engine::Transform> _armsTransform;
  engine::Ref<engine::Transform> _weaponTransform;
  float _armsCameraFollowStrength = 0.85f;  // the part of the camera's turn that the arms follow at once
  float _armsSwayDrag = 30;                 // a second
  float _armsSpringForce = 360;             // pulls the arms back to the camera
  float _poseChangeTime = 0.1f;             // seconds
};

// Belongs on a piece of clothing or of the body: joins the groups of the figure on which the piece is worn, from the
// next change of the mode on.
class BodyPartVisualModeRepresentation final : public engine::Component, public IHighlightAnchor {
 public:
  ENGINE_TYPE(BodyPartVisualModeRepresentation)

  engine::Transform* SkinnedHighlightAnchor() const { return _skinnedHighlightAnchor.Get(); }
  engine::SceneObject* HighlightAnchor() const override;

  void OnEnable() override;
  void OnDestroy() override;

 private:
  CharacterVisualModeGroup _firstPersonModeVisual;
  CharacterVisualModeGroup _thirdPersonModeVisual;
  CharacterVisualModeGroup _aimDownSightModeVisual;
  engine::Ref<engine::Transform> _skinnedHighlightAnchor;
  engine::Ref<CharacterVisualRepresentation> _visualRepresentation;
};

}  // namespace battle
