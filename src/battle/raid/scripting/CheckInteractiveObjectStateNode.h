#pragma once

#include <cstdint>

#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "core/scripting/ScriptNode.h"
#include "engine/entity/Entity.h"
#include "meta/guidance/SceneObjectIdProperty.h"

namespace core {
class EventManager;
}
namespace meta {
class ActiveObjectOnSceneInteractionEventArgs;
class InteractWithItemEventArgs;
}  // namespace meta

namespace battle {

class BattleSession;

struct CheckInteractiveObjectStateNodeData {
  ENGINE_RECORD(CheckInteractiveObjectStateNodeData)
  // The older form names an object of the map by its number, the other one items by a filter. Each has a state of its
  // own to wait for.
  bool IsLegacy = false;
  core::BlackboardPropertyParam<> ActiveObjectOnSceneParam;
  int32_t ObjectStateId = 0;  // 0: any
  core::BlackboardPropertyParam<> SceneObjectIdParam;
  core::BlackboardPropertyParam<> ObjectStateIdParam;  // optional; without it: any
  core::PlayerPropertyParam PlayerParam;
};

// Succeeds once after one of the players has used an object that was in the wanted state. Objects change their state in
// the frame after that.
class CheckInteractiveObjectStateNode final
    : public core::ScriptNode<CheckInteractiveObjectStateNode, CheckInteractiveObjectStateNodeData> {
 public:
  ENGINE_TYPE(CheckInteractiveObjectStateNode)

 protected:
  bool OnInitialize() override;
  void OnStart() override;
  core::NodeState OnUpdate() override;
  void OnShutdown() override;

 private:
  void OnInteractWithObjectHandler(const meta::ActiveObjectOnSceneInteractionEventArgs& eventArgs);
  void OnInteractWithItemHandler(const meta::InteractWithItemEventArgs& eventArgs);
  bool IsObjectStateCompatible() const;
  int32_t GetStateOf(engine::Entity object) const;

  const BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  const core::IntegerProperty* _playerId = nullptr;
  const core::ActiveObjectOnSceneIdProperty* _activeObjectId = nullptr;
  const meta::SceneObjectIdProperty* _sceneObjectId = nullptr;
  const core::IntegerProperty* _objectStateId = nullptr;
  int32_t _lastObjectStateId = 0;
  int32_t _lastInteractedPlayerId = 0;
  bool _wasChanged = false;
};

}  // namespace battle
