#pragma once

#include "ai/agents/AiComponents.h"
#include "ai/agents/AiSystemGroups.h"
#include "engine/entity/World.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace ai {

// Keeps up to date what bots know of all characters. New ones are known from the next tick on.
class AiCharacterInfoUpdateSystem final : public net::SystemBaseWithCommandBuffer<EndAiSimulationCommandBufferSystem> {
 public:
  ENGINE_TYPE(AiCharacterInfoUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  // The parts of its body are listed.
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
