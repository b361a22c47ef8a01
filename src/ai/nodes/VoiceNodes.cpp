/*
 * Starts or stops a voice sound of the bot by sending one message to all players. Both nodes share
 * the same data and differ only in the shouldPlay flag they pass to SendVoiceSound.
 */
#include "ai/nodes/VoiceNodes.h"

#include "battle/rules/character/CharacterFxMessages.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

// Returns Success as soon as the message is handed over, so a node does not wait for the sound to
// finish.
static NodeState SendVoiceSound(const AIAgent& agent, int32_t soundIndex, bool shouldPlay) {
  engine::Call(agent.DataSource.Commands(), battle::ControlVoiceSoundMessage{agent.PlayerId, soundIndex, shouldPlay},
               engine::ToAll());
  return NodeState::Success;
}

void VoiceSoundNodeData::Describe(engine::TypeBuilder<VoiceSoundNodeData>& t) {
  t.Field("SoundIndex", &VoiceSoundNodeData::SoundIndex);
}

void MakeSoundNode::Describe(engine::TypeBuilder<MakeSoundNode>& t) {
  DescribeNode(t);
}

NodeState MakeSoundNode::OnUpdate() {
  return SendVoiceSound(Agent(), Data().SoundIndex, true);
}

void StopSoundNode::Describe(engine::TypeBuilder<StopSoundNode>& t) {
  DescribeNode(t);
}

NodeState StopSoundNode::OnUpdate() {
  return SendVoiceSound(Agent(), Data().SoundIndex, false);
}

}  // namespace ai
