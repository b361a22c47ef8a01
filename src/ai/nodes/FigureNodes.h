#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"

// Nodes that switch sounds and effects of a bot's figure, for all players.
namespace ai {

struct VoiceSoundNodeData {
  ENGINE_RECORD(VoiceSoundNodeData)
  int32_t SoundIndex = 0;  // in the SoundFxController of the figure
};

class MakeSoundNode final : public AgentNode<MakeSoundNode, VoiceSoundNodeData> {
 public:
  ENGINE_TYPE(MakeSoundNode)

 protected:
  core::NodeState OnUpdate() override;
};

class StopSoundNode final : public AgentNode<StopSoundNode, VoiceSoundNodeData> {
 public:
  ENGINE_TYPE(StopSoundNode)

 protected:
  core::NodeState OnUpdate() override;
};

struct ControlVisualEffectNodeData {
  ENGINE_RECORD(ControlVisualEffectNodeData)
  int32_t EffectIndex = 0;  // in the VisualFxController of the figure
  bool ShouldPlay = false;
};

// Switches an effect of the figure on or off, for all players.
class ControlVisualEffectNode final : public AgentNode<ControlVisualEffectNode, ControlVisualEffectNodeData> {
 public:
  ENGINE_TYPE(ControlVisualEffectNode)

 protected:
  core::NodeState OnUpdate() override;
};

}  // namespace ai
