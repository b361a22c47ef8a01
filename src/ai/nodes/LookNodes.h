/*
 * Declares one base with the optional look settings and four nodes that differ in where their
 * direction comes from. The settings live in the data record of the derived node, so the base gets
 * them as an argument of InitializeLook. A derived node calls that from OnInitialize, and passes
 * its direction to LookAt in OnUpdate.
 */
#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"

// Nodes that choose the direction in which a bot looks, and aims. UpdateAimingInputNode then turns the bot.
namespace ai {

// Parameters are optional: by default the bot doesn't aim, and turns at the normal speed.
struct LookNodeData {
  ENGINE_RECORD(LookNodeData)
  core::BlackboardPropertyParam<core::FloatProperty> TurnSpeedMultiplierParam;
  core::BlackboardPropertyParam<core::BooleanProperty> DoAimingParam;
  core::BlackboardPropertyParam<core::BooleanProperty> DoAimDownSightParam;
};

class AbstractLookNode : public AbstractNodeWithAgent {
 public:
  ENGINE_TYPE(AbstractLookNode)

 protected:
  // Without this call the pointers below stay null and the defaults apply, whatever the script
  // sets. It also runs OnInitialize of AbstractNodeWithAgent, so derived nodes return its result
  // and don't call that themselves.
  bool InitializeLook(const LookNodeData& data);
  core::NodeState LookAt(engine::Vec3 direction);

 private:
  // Null means that the parameter isn't set, which is a valid state here.
  const core::FloatProperty* _turnSpeedMultiplier = nullptr;
  const core::BooleanProperty* _doAiming = nullptr;
  const core::BooleanProperty* _doAimDownSight = nullptr;
};

// Extends LookNodeData, so that the whole record can be passed to InitializeLook.
struct LookAtDirectionNodeData : LookNodeData {
  ENGINE_RECORD(LookAtDirectionNodeData)
  core::BlackboardPropertyParam<core::Vector3Property> LookDirectionParam;
};

class LookAtDirectionNode final
    : public core::ScriptNode<LookAtDirectionNode, LookAtDirectionNodeData, AbstractLookNode> {
 public:
  ENGINE_TYPE(LookAtDirectionNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // Unlike the settings in the base, this has no default: while it is null, each update returns
  // Error.
  const core::Vector3Property* _direction = nullptr;
};

class LookAtFrontDirectionNode final
    : public core::ScriptNode<LookAtFrontDirectionNode, LookNodeData, AbstractLookNode> {
 public:
  ENGINE_TYPE(LookAtFrontDirectionNode)

 protected:
  bool OnInitialize() override { return InitializeLook(Data()); }
  // Reads the facing anew on each update, so the look point follows the character when something
  // else turns it.
  core::NodeState OnUpdate() override { return LookAt(Agent().CharacterInfo.Direction); }
};

// Looks at the next point of the bot's path. Fails while the bot doesn't move.
class LookAtMovementDirectionNode final
    : public core::ScriptNode<LookAtMovementDirectionNode, LookNodeData, AbstractLookNode> {
 public:
  ENGINE_TYPE(LookAtMovementDirectionNode)

 protected:
  bool OnInitialize() override { return InitializeLook(Data()); }
  core::NodeState OnUpdate() override;
};

struct LookAtPointDirectionNodeData : LookNodeData {
  ENGINE_RECORD(LookAtPointDirectionNodeData)
  core::BlackboardPropertyParam<core::Vector3Property> LookPointParam;
};

class LookAtPointDirectionNode final
    : public core::ScriptNode<LookAtPointDirectionNode, LookAtPointDirectionNodeData, AbstractLookNode> {
 public:
  ENGINE_TYPE(LookAtPointDirectionNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  // A position in the world and not a direction. OnUpdate derives the direction from the eye
  // position each time, so it stays right while the bot moves.
  const core::Vector3Property* _point = nullptr;
};

}  // namespace ai
