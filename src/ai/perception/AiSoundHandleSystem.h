#pragma once

#include <vector>

#include "ai/agents/AIAgent.h"
#include "ai/perception/AiSoundSources.h"
#include "battle/stage/sound/SoundSettingsData.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace battle {
class BattleSession;
}
namespace core {
class ConfigVarManager;
}
namespace items {
struct GameplayConstantsData;
}

namespace ai {

class AIAgentsManager;

// Finds the playing sounds that each bot begins to hear.
class AiSoundHandleSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(AiSoundHandleSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // The area that a bot guards.
  struct Area {
    const AreaBoxesList* Boxes = nullptr;  // null: the bot guards no area, and every point counts as inside
    engine::Vec3 Extends;
    float OutsideSensitivity = 1;
  };

  void OnCreate() override;
  void OnUpdate() override;
  Area GetArea(const AIAgent& agent) const;
  void SoundHandleUpdate(const AIAgent& agent, const AIControllerComponent& controller);
  void LegacySoundHandleUpdate(AIAgent& agent, const AIControllerComponent& controller, const Area& area);
  // All steps have the same sound; their range depends on the character.
  void HackPatchSoundData(SoundEventData& soundEventData) const;
  float GetRange(const AiSoundSourceData& source, int32_t soundId) const;
  void HandleSoundEvents(AIAgent& agent, const AIControllerComponent& controller, const Area& area);

  engine::EntityQuery _bots;
  AiSoundEventsOwner _soundEventsOwner;
  std::vector<SoundEventData> _soundEvents;  // the sounds near the current bot
  std::vector<core::Handle> _handled;
  battle::ISoundSystem* _soundSystem = nullptr;
  AIAgentsManager* _agentsManager = nullptr;
  const battle::BattleSession* _battleSession = nullptr;
  const items::GameplayConstantsData* _constants = nullptr;
  const battle::ISoundSettingsDataRepository* _soundSettings = nullptr;
};

}  // namespace ai
