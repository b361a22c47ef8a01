#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

namespace ai {

class AreaManager;

struct UpdateOutOfGuardAreaNodeData {
  ENGINE_RECORD(UpdateOutOfGuardAreaNodeData)
  core::UniqueId OutOfGuardAreaPropertyId;
  core::UniqueId InsideGuardAreaPositionPropertyId;  // the bot's last position inside the area
};

// Reports when a guard has gone too far from its area, or was away for too long, until it has returned.
class UpdateOutOfGuardAreaNode final : public AgentNode<UpdateOutOfGuardAreaNode, UpdateOutOfGuardAreaNodeData> {
 public:
  ENGINE_TYPE(UpdateOutOfGuardAreaNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  bool IsAwayForTooLong() const;

  const AreaManager* _areaManager = nullptr;
  core::BooleanProperty* _outOfGuardArea = nullptr;
  core::Vector3Property* _insideGuardAreaPosition = nullptr;
  bool _isOutOfArea = false;
  float _outOfAreaStartTime = 0;
};

}  // namespace ai
