#pragma once

#include <cstdint>

#include "engine/entity/Query.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace engine {
class LayoutRegistry;
}

namespace battle {

class BattleSession;

// From the server to all clients: the figure of a player or bot shows or hides one of its effects.
struct ControlVisualEffectMessage {
  int32_t PlayerId = -1;
  int32_t EffectIndex = 0;  // in the figure's VisualFxController
  bool ShouldPlay = false;
};
// From the server to all clients: the figure of a player or bot begins or stops one of its sounds.
struct ControlVoiceSoundMessage {
  int32_t PlayerId = -1;
  int32_t SoundIndex = 0;  // in the figure's SoundFxController
  bool ShouldPlay = false;
};
void RegisterCharacterFxLayouts(engine::LayoutRegistry& layouts);

class ControlVisualEffectMessageClientHandleSystem final
    : public net::SystemBaseWithCommandBuffer<engine::BeginInitializationPoint>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(ControlVisualEffectMessageClientHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _messages;
  const BattleSession* _battleSession = nullptr;
};

class ControlVoiceSoundMessageClientHandleSystem final
    : public net::SystemBaseWithCommandBuffer<engine::BeginInitializationPoint>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(ControlVoiceSoundMessageClientHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _messages;
  const BattleSession* _battleSession = nullptr;
};

}  // namespace battle
