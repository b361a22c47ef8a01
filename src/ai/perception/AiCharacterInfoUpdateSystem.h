#pragma once

#include "ai/agents/AiComponents.h"
#include "ai/agents/AiSystemGroups.h"
#include "engine/entity/World.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace ai {

// Updates the data of all characters for bots. Bots know a new character from the next tick on.
class AiCharacterInfoUpdateSystem final : public net::SystemBaseWithCommandBuffer<EndAiSimulationCommandBufferSystem> {
 public:
  ENGINE_TYPE(AiCharacterInfoUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  // On characters whose body parts are already listed.
  struct AIBodyPartsTargetInfoHandledTag {};

  void OnCreate() override;
  void OnUpdate() override;
  void UpdateInfos();
  void UpdateWeapon(AICharacterInfo& info, engine::Entity weapon) const;
  void InitializeBodyPartsInfo();
  void Release();
  void Initialize();

  engine::EntityQuery _known, _withoutBodyParts, _gone, _new;
};

}  // namespace ai
