#pragma once

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "core/scripting/Properties.h"

namespace core {
class ConfigVarManager;
}

namespace ai {

class AIAgentsManager;

struct UpdateSoundEventsNodeData {
  ENGINE_RECORD(UpdateSoundEventsNodeData)
  core::UniqueId DurationSinceLastSoundPropertyId;   // the maximum of float before the first sound
  std::vector<int32_t> LastSoundTrackingCategories;  // the sounds that reset this duration
};

// Sounds raise a bot's alert level, and add suspect areas at their source. The bot's settings for each sound apply.
class UpdateSoundEventsNode final : public AgentNode<UpdateSoundEventsNode, UpdateSoundEventsNodeData> {
 public:
  ENGINE_TYPE(UpdateSoundEventsNode)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void Hear(const SoundEventData& sound);
  // Null when the bot ignores the sound.
  const AiSoundHearingData* FindSettings(const SoundEventData& sound, float distance) const;
  bool IsAccepted(const AiSoundSourceSettingsData& filter, const SoundEventData& sound, float distance) const;
  // False when the same sound has already raised the alert level.
  bool IncreaseAlert(const AiSoundHearingData& settings, const SoundEventData& sound, float distance);
  void Suspect(const AiSoundHearingData& settings, const SoundEventData& sound, float distance);

  const AIAgentsManager* _agentsManager = nullptr;
  core::FloatProperty* _durationSinceLastSound = nullptr;
  uint32_t _lastSoundTick = 0;  // 0: no sound yet
};

}  // namespace ai
