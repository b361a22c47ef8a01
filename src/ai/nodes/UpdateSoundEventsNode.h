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
  core::UniqueId DurationSinceLastSoundPropertyId;   // the largest float before the first one
  std::vector<int32_t> LastSoundTrackingCategories;  // that count for it
};

// What a bot hears alarms it, and makes it suspect somebody there: as its settings say for each kind of sound.
class UpdateSoundEventsNode final : public AgentNode<UpdateSoundEventsNode, UpdateSoundEventsNodeData> {
 public:
  ENGINE_TYPE(UpdateSoundEventsNode)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void Hear(const SoundEventData& sound);
  // Null when the bot doesn't care for it.
  const AiSoundHearingData* FindSettings(const SoundEventData& sound, float distance) const;
  bool IsAccepted(const AiSoundSourceSettingsData& filter, const SoundEventData& sound, float distance) const;
  // False when that sound has alarmed it already.
  bool IncreaseAlert(const AiSoundHearingData& settings, const SoundEventData& sound, float distance);
  void Suspect(const AiSoundHearingData& settings, const SoundEventData& sound, float distance);

  const AIAgentsManager* _agentsManager = nullptr;
  core::FloatProperty* _durationSinceLastSound = nullptr;
  uint32_t _lastSoundTick = 0;  // 0: none
};

}  // namespace ai
