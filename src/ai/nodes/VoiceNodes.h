#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"

// Nodes that play the voice of a bot for all players.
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

}  // namespace ai
