#pragma once

#include <vector>

#include "battle/rules/damage/Health.h"
#include "engine/scene/Template.h"

namespace items {
class Equipment;
}

namespace battle {

class BodyPartVisualController;
class ObjectsPool;

// On a character's figure: shows what has happened to the parts of the character's body, and its death, by effects. The
// pieces of the figure that change with their parts join it by themselves, see BodyPartVisualController.
class DamagedPartsController final : public engine::Component {
 public:
  ENGINE_TYPE(DamagedPartsController)

  // Shows nothing before this call.
  void Initialize(ObjectsPool& pool);
  // Instead, for figures that nobody sees: only keeps account of the parts.
  void InitializeOnlyData();
  bool Initialized() const { return _initialized; }
  // The joints at which the figure can lose the part.
  BodyPartJointType GetJointTypes(int32_t partId) const;

  void UpdatePartHealthAndStatus(int32_t partId, int32_t health, items::BodyPartStatus status);
  // The part was cut off at that joint; None for parts that were lost before anybody looked.
  void DismemberPart(int32_t partId, BodyPartJointType jointType);
  // Hides a limb or a head that was cut off: it now lies somewhere else, as a thing.
  void SetPartVisible(int32_t partId, bool value) const;
  // Shows those that the body still has.
  void ShowParts(const items::Equipment& body) const;
  // Parts that were exchanged since the last call look whole again, if the new ones have any health.
  void RenewParts(const items::Equipment& body);
  // A few seconds later, all effects end.
  void OnDeath(int32_t lastHitBodyPartId);

  // With `andDetach`, the effects end where they are, even if the figure goes on or ends.
  void DisableDismemberEffects(bool andDetach);
  void DisableOnDeathEffects(bool andDetach) { Disable(_onDeathActiveEffects, andDetach); }
  void DisableDestroyEffects(bool andDetach) { Disable(_destroyActiveEffects, andDetach); }
  void DisableAllEffects(bool andDetach);

  bool TryAddBodyPartVisual(BodyPartVisualController& visual);
  void RemoveBodyPartVisual(const BodyPartVisualController& visual);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct StatusFxDescription {
    ENGINE_RECORD(StatusFxDescription)
    items::BodyPartStatus Status = items::BodyPartStatus::Normal;
    engine::AssetRef<engine::Template> FxTemplate;
  };
  struct PartDescription {
    ENGINE_RECORD(PartDescription)
    int32_t Id = 0;                                         // of the body part
    BodyPartJointType JointType = BodyPartJointType::None;  // the joint with the dismember effect
    engine::Ref<engine::SceneObject> Transform;             // the parent of all effects of this part
    engine::AssetRef<engine::Template> DestroyFxTemplate;
    engine::AssetRef<engine::Template> DismemberFxTemplate;
    std::vector<StatusFxDescription> StatusFxTemplates;
  };
  struct FxDescription {
    ENGINE_RECORD(FxDescription)
    bool LastHitBodyPartFilter = false;  // only for deadly hits on the parts below
    std::vector<int32_t> LastHitBodyPart;
    engine::Ref<engine::SceneObject> Transform;
    engine::AssetRef<engine::Template> FxTemplate;
  };

  // The pool may give the instance to somebody else when it runs short. Then it hangs elsewhere.
  struct Effect {
    engine::SceneObject* Get() const;  // null when the effect is over

    engine::Ref<engine::SceneObject> Instance;
    engine::Ref<engine::SceneObject> Place;
  };
  struct PartState {
    std::vector<Effect> StatusFx;  // one for each of the part's StatusFxTemplates
    bool IsDestroyed = false;      // until the part is exchanged
    items::BodyPartStatus Status = items::BodyPartStatus::Normal;
  };

  Effect Spawn(const engine::AssetRef<engine::Template>& effect, const engine::Ref<engine::SceneObject>& place) const;
  static void SetFxEnabled(const Effect& effect, bool enable, bool andDetach);
  static void Disable(std::vector<Effect>& effects, bool andDetach);
  void UpdatePartHealth(size_t place, int32_t health, items::BodyPartStatus status);
  void UpdatePartStatus(size_t place, items::BodyPartStatus status);

  float _afterDeathDisableDelay = 10;  // seconds
  std::vector<PartDescription> _parts;
  std::vector<FxDescription> _onDeathEffect;
  std::vector<PartState> _partStates;  // one for each of _parts
  std::vector<core::UniqueId> _items;  // the parts' items; one for each of _parts
  std::vector<engine::Ref<BodyPartVisualController>> _bodyPartVisuals;
  std::vector<Effect> _onDeathActiveEffects;
  std::vector<Effect> _destroyActiveEffects;
  std::vector<Effect> _dismemberActiveEffects;
  ObjectsPool* _objectsPool = nullptr;
  float _timeTillEffectsDisable = 0;
  bool _initialized = false;
  bool _disableFx = false;
};

// On characters whose figure has such a controller.
struct DamagedPartsControllerLink {
  struct PartCache {
    int32_t Health = 0;
    items::BodyPartStatus Status = items::BodyPartStatus::Normal;

    friend bool operator==(const PartCache&, const PartCache&) = default;
  };

  engine::Ref<DamagedPartsController> Controller;
  std::vector<PartCache> PartsCache;  // what the figure shows, one for each entry of the character's BodyPartsList
};

}  // namespace battle
