/*
 * Declares the script node that starts a condition, together with the parameters it is set up
 * with. The parameters say where on the blackboard the values are; OnInitialize turns them into
 * the property pointers below, and OnUpdate reads through those. The template is the one input
 * that OnUpdate can't do without.
 */
#pragma once

#include "battle/rules/scripting/NotificationNodes.h"

namespace core {
class EventManager;
}

namespace battle {

struct InitiateEnvironmentalConditionsNodeData {
  ENGINE_RECORD(InitiateEnvironmentalConditionsNodeData)
  core::BlackboardPropertyParam<core::UniqueIdProperty> IdParam;  // gets the condition's id; may name none
  core::BlackboardPropertyParam<core::ItemTemplateIdProperty> ConditionTemplateParam;
  core::BlackboardPropertyParam<core::FloatProperty> DegradationDurationParam;
  core::BlackboardPropertyParam<core::Vector3Property> PositionParam;
  core::BlackboardPropertyParam<core::Vector3Property> RotationParam;
};

// Starts an environmental condition (EnvironmentalConditionsManager.h) on the map, for all players.
class InitiateEnvironmentalConditionsNode final
    : public core::ScriptNode<InitiateEnvironmentalConditionsNode, InitiateEnvironmentalConditionsNodeData,
                              AbstractSendNotificationNode> {
 public:
  ENGINE_TYPE(InitiateEnvironmentalConditionsNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  core::EventManager* _eventPublisher = nullptr;
  // The one property that the node writes to, so its pointer isn't const; null when no property
  // takes the id.
  core::UniqueIdProperty* _id = nullptr;
  const core::ItemTemplateIdProperty* _conditionTemplate = nullptr;
  const core::FloatProperty* _degradationDuration = nullptr;
  const core::Vector3Property* _position = nullptr;
  const core::Vector3Property* _rotation = nullptr;
};

}  // namespace battle
