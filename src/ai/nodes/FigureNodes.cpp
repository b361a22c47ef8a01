/*
 * Switches voice sounds and visual effects of a bot by sending messages to all receivers. The
 * sound nodes share one helper and keep no state, while the effect node also records in the agent
 * which effects are on. Updates succeed at once, without waiting for a sound or effect to end, and
 * a repeated update sends its message again.
 */
#include "ai/nodes/FigureNodes.h"

#include "battle/rules/character/CharacterFxMessages.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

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

void ControlVisualEffectNodeData::Describe(engine::TypeBuilder<ControlVisualEffectNodeData>& t) {
  t.Field("EffectIndex", &ControlVisualEffectNodeData::EffectIndex);
  t.Field("ShouldPlay", &ControlVisualEffectNodeData::ShouldPlay);
}

void ControlVisualEffectNode::Describe(engine::TypeBuilder<ControlVisualEffectNode>& t) {
  DescribeNode(t);
}

NodeState ControlVisualEffectNode::OnUpdate() {
  AIAgent& agent = Agent();
  // The names are bound by the order of the fields in ControlVisualEffectNodeData. If the two
  // fields changed places, index and flag would be mixed up, and the implicit conversions could
  // hide it.
  const auto [effect, isShown] = Data();
  if (isShown) {
    agent.ShownEffects.insert(effect);
  } else {
    agent.ShownEffects.erase(effect);
  }
  engine::Call(agent.DataSource.Commands(), battle::ControlVisualEffectMessage{agent.PlayerId, effect, isShown},
               engine::ToAll());
  return NodeState::Success;
}

}  // namespace ai
