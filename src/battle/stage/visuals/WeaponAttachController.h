#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/effects/VisualFxLodGroup.h"
#include "battle/stage/visuals/WeaponModes.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

class WeaponVisual;

// A place on the body for weapons that aren't in the hands.
struct InactiveAttachPoint {
  ENGINE_RECORD(InactiveAttachPoint)
  int32_t Type = 0;  // the InactiveAttachPoint of the items that belong here
  WeaponSide InactiveSide = WeaponSide::Right;
  engine::Ref<engine::Transform> AttachPoint;
  std::vector<engine::Ref<engine::Transform>> AttachBlockingPoints;  // while something hangs there, this place is taken
};

// Belongs on a figure: hangs the models of its weapons into the hands and on the body. The models belong to others, who
// register them. While the figure takes or removes a weapon with an animation, the weapon waits for the clip's event.
class WeaponAttachController final : public engine::Component {
 public:
  ENGINE_TYPE(WeaponAttachController)

  // Registers a model, and returns its handle, which is never used again. Doesn't move the model. All weapons share one
  // place in the hands; `inactiveAttachPointId` is the type of its places on the body.
  int32_t AddWeapon(engine::SceneObject& weapon, int32_t inactiveAttachPointId, bool showWhenInactive);
  bool HasWeapon(const engine::SceneObject& weapon) const;
  void RemoveWeapon(int32_t handle);  // does nothing for an unknown handle
  void RemoveWeapon(engine::SceneObject& weapon);
  // Forgets all handles, and no longer shows or hides the models. They keep their places.
  void ClearWeapons();

  // Moves a model into the hands or to its place on the body: at once, or with the clip's next event. With
  // `smoothAttach` it glides there.
  void SetWeaponActive(engine::SceneObject& weapon, bool isActive, bool withAnimation, bool smoothAttach,
                       bool isAnimationEvent = false);
  void SetWeaponActive(int32_t handle, bool isActive, bool withAnimation, bool smoothAttach);

  // The model in the hands, or on its way there; null for none.
  engine::SceneObject* CurrentActiveWeapon() const;
  bool ActiveWeaponIsNotTaken() const { return _weaponToTake.Get() != nullptr; }  // it waits for its event
  // The side on which the model hangs, or would hang. Right if there is no place for it.
  WeaponSide GetInactiveAttachPointSide(const engine::SceneObject& weapon, int32_t inactiveAttachPointId) const;

  void SetWeaponsVisible(bool visible);
  void SetVisualFxLodGroup(VisualFxLodGroup visualFxLodGroup);
  void SetWeaponsAnimatorEnabled(bool value);

  // Called by the clips, in the middle of the movement.
  void OnTakeEquipmentAnimationEvent();
  void OnRemoveEquipmentAnimationEvent();

  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct AttachData {
    engine::Ref<engine::SceneObject> Weapon;
    int32_t Handle = 0;                // 0 after ClearWeapons
    engine::Ref<WeaponVisual> Visual;  // null after ClearWeapons
    int32_t InactiveAttachPointId = 0;
    bool ShowWhenInactive = false;
  };
  // A model on its way to its place.
  struct Glide {
    engine::Ref<engine::SceneObject> Weapon;
    engine::Vec3 Start;
    float Time = 0;
  };

  const AttachData* FindData(const engine::SceneObject* weapon) const;
  void Unregister(const AttachData& data);
  void PutAway(const AttachData& data, bool smoothAttach);
  // Only one model waits to be removed: the former one goes at once.
  void RemoveLater(const engine::Ref<engine::SceneObject>& weapon);
  const InactiveAttachPoint* ChooseInactivePoint(const engine::SceneObject& weapon, int32_t id) const;
  bool IsFree(const InactiveAttachPoint& point) const;
  bool IsAttachPoint(const engine::SceneObject& object) const;
  void Place(engine::SceneObject& weapon, const engine::Ref<engine::Transform>& point, bool isVisible,
             bool smoothAttach);

  float _smoothAttachDuration = 0.1f;                          // seconds
  engine::Ref<engine::Transform> _defaultActiveAttachPoint;    // the hands
  engine::Ref<engine::Transform> _defaultInactiveAttachPoint;  // for weapons whose places are taken
  std::vector<InactiveAttachPoint> _inactiveAttachPoints;      // the first free one is used
  std::vector<AttachData> _weapons;                            // in the order of their registration
  std::vector<Glide> _glides;
  int32_t _nextTransformHandle = 1;
  engine::Ref<engine::SceneObject> _weaponActive;  // in the hands, or on its way there
  engine::Ref<engine::SceneObject> _weaponToTake;  // these two wait for an event
  engine::Ref<engine::SceneObject> _weaponToRemove;
  bool _weaponsVisible = true;
};

}  // namespace battle
