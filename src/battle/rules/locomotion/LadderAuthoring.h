#pragma once

#include "battle/rules/locomotion/Ladders.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Transform.h"

namespace battle {

// Makes its object a ladder. Empty child objects mark where climbing begins and ends.
class LadderAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(LadderAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  using Point = engine::Ref<const engine::Transform>;

  Point _bottomAnimStartPoint, _bottomAttachPoint, _bottomDetachPoint, _bottomFinishPoint;
  Point _upperAnimStartPoint, _upperAttachPoint, _upperDetachPoint, _upperFinishPoint;
};

// Makes the zone on its object the place where characters get on a ladder. Belongs below the ladder's object.
class LadderAttachPermissionZoneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(LadderAttachPermissionZoneAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  LadderZone _ladderZone = LadderZone::Bottom;
  engine::Ref<const LadderAuthoring> _ladder;
};

}  // namespace battle
