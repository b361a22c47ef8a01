#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Worlds.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// On a character's figure: reports when a foot touches or leaves the ground, and the ground's material. Servers don't
// animate figures: there a moving character makes a step at intervals. Needs SetWorld, and disables itself without.
class FootOnGround final : public engine::Component {
 public:
  ENGINE_TYPE(FootOnGround)

  enum class StateType : int32_t { OnGround = 0, InAir = 1 };
  struct FootStateChangedEventArgs {
    int32_t Id = 0;  // the foot's place among _transformsToWatch
    StateType State = StateType::OnGround;
    int32_t SurfaceMaterialType = 0;  // a SurfaceMaterial; 0: unknown
    engine::Vec3 Position;
  };
  engine::HandlerList<const FootStateChangedEventArgs&> FootStateChanged;

  void SetWorld(const engine::World& world);
  void SetServerMode();
  // The material under the foot's last step; 0 for an unknown foot.
  int32_t GetLastSurfaceMaterial(int32_t footId) const;

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  struct FootState {
    engine::Ref<engine::Transform> FootPoint;
    StateType State = StateType::OnGround;
    int32_t LastMaterialType = 0;
  };

  void UpdateFoot(int32_t id);
  void UpdateOnServer();
  int32_t GetMaterialTypeUnder(engine::Vec3 position) const;

  std::vector<engine::Ref<engine::Transform>> _transformsToWatch;
  float _onGroundThreshold = 0.05f;  // metres up to which a foot counts as on the ground
  float _maxCheckDistance = 0.3f;    // metres from the foot down to the ground

  std::vector<FootState> _states;
  engine::WorldRef _world;
  bool _serverMode = false;
  engine::Vec3 _lastPosition;
  float _moveDuration = 0;  // seconds since the last step
};

}  // namespace battle
