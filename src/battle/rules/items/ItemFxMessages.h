#pragma once

#include "core/values/UniqueId.h"
#include "engine/entity/Query.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace engine {
class LayoutRegistry;
}

namespace battle {

class BattleSession;

enum class FxAction : uint8_t { Play = 0, Stop = 1 };

// From the server to all clients: the object that shows an item starts or stops one of its sounds.
struct ItemSoundFxMessage {
  core::UniqueId ItemId;
  int32_t FxIndex = 0;  // in the object's SoundFxController
  FxAction Action = FxAction::Play;

  void Send(engine::CommandBuffer& commands) const;
};
// From the server to all clients: the object that shows an item shows or hides one of its effects.
struct ItemVisualFxMessage {
  core::UniqueId ItemId;
  int32_t FxIndex = 0;  // in the object's VisualFxController
  FxAction Action = FxAction::Play;

  void Send(engine::CommandBuffer& commands) const;
};
void RegisterItemFxLayouts(engine::LayoutRegistry& layouts);

class ItemSoundFxMessageHandleSystem final : public net::SystemBaseWithCommandBuffer<engine::BeginInitializationPoint>,
                                             public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemSoundFxMessageHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _messages;
  const BattleSession* _battleSession = nullptr;
};

class ItemVisualFxMessageHandleSystem final : public net::SystemBaseWithCommandBuffer<engine::BeginInitializationPoint>,
                                              public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemVisualFxMessageHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _messages;
  const BattleSession* _battleSession = nullptr;
};

}  // namespace battle
