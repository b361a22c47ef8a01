#pragma once

#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"
#include "meta/guidance/SceneObjectIdProperty.h"

namespace core {
class EventManager;
}

namespace battle {

class BattleSession;

struct ActivateExitZoneNodeData {
  ENGINE_RECORD(ActivateExitZoneNodeData)
  core::BlackboardPropertyParam<meta::SceneObjectIdProperty> SceneObjectIdParam;
  core::BlackboardPropertyParam<core::BooleanProperty> ActiveParam;
  core::PlayerPropertyParam PlayerParam;  // whose nearest exit, when the id asks for the nearest
};

// Opens or closes an exit.
class ActivateExitZoneNode final : public core::ScriptNode<ActivateExitZoneNode, ActivateExitZoneNodeData> {
 public:
  ENGINE_TYPE(ActivateExitZoneNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // Without a player, `playerId` is -1. False without such an exit.
  bool SetExitZoneActive(const meta::SceneObjectId& id, int32_t playerId) const;

  const BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  const meta::SceneObjectIdProperty* _sceneObjectId = nullptr;
  const core::BooleanProperty* _isActive = nullptr;
};

}  // namespace battle
