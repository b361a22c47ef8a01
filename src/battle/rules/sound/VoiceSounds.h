#pragma once

#include <map>
#include <utility>

#include "core/values/Handle.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace engine {
class LayoutRegistry;
}

namespace battle {

class BattleSession;
class ISoundSystem;

// From the server to all clients: a character begins or stops a call.
struct ControlVoiceSoundMessage {
  int32_t PlayerId = -1;
  int32_t SoundIndex = 0;  // in BattleSounds::Voices
  bool ShouldPlay = false;
};
void RegisterVoiceSoundLayouts(engine::LayoutRegistry& layouts);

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
  void Handle(const ControlVoiceSoundMessage& message);

  engine::EntityQuery _messages;
  engine::AssetHandle<engine::Template> _sounds;
  const BattleSession* _battleSession = nullptr;
  ISoundSystem* _soundSystem = nullptr;
  std::map<std::pair<int32_t, int32_t>, core::Handle> _playing;  // the newest sound, by player and index
};

}  // namespace battle
