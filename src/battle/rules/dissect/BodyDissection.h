#pragma once

#include <cstdint>
#include <map>

#include "battle/rules/damage/Health.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// What players cut off dead characters comes off their ragdolls, in every world.
namespace core {
class EventManager;
}
namespace items {
class DissectBodyEventArgs;
}

namespace battle {

class BattleSession;
class ObjectsPool;

// On every character with a figure, until the effect was shown. Stays when the character is removed before.
struct DissectState {
  static constexpr bool kIsCleanup = true;
  int32_t PlayerId = 0;
  bool IsDissected = false;
  engine::Vec3 Position;  // of the body when it was cut
};

// From the server to everybody: parts were cut off a body.
struct DissectBodyMessage {
  struct DissectedPart {
    uint8_t BodyPartId = 0;
    BodyPartJointType JointType = BodyPartJointType::None;
  };
  int32_t PlayerId = 0;                               // the dead character's player
  engine::DynamicList<DissectedPart> DissectedParts;  // at most 30
};

void RegisterDissectLayouts(engine::LayoutRegistry& layouts);

namespace DissectUtils {

// Cuts the parts off the dead character's ragdoll and pushes them away. Parts without a joint stay.
void DestroyBodyPartJoints(engine::World& world, engine::CommandBuffer& commands, engine::Entity character,
                           const engine::DynamicList<DissectBodyMessage::DissectedPart>& parts);

}  // namespace DissectUtils

// For servers: takes the parts off the body and drops their items, unless the player has taken them already.
class DissectHandleSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                  public engine::IInjectable {
 public:
  ENGINE_TYPE(DissectHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnUpdate() override {}
  void OnDestroy() override;
  void HandleDissectBodyEvent(const items::DissectBodyEventArgs& eventArgs);
  DissectBodyMessage CreateDissectMessage(const items::DissectBodyEventArgs& eventArgs) const;
  void DissectBodyPart(engine::Entity character, int32_t playerId, const DissectBodyMessage::DissectedPart& part);

  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// For clients: takes the parts off the figures.
class DissectBodyMessageHandleSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                             public engine::IInjectable {
 public:
  ENGINE_TYPE(DissectBodyMessageHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(const DissectBodyMessage& message);

  engine::EntityQuery _messages;
  const BattleSession* _battleSession = nullptr;
};

// Shows an effect at a body that was cut, once.
class DissectingFxSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DissectingFxSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newCharacters, _dissected, _gone;
  std::map<int32_t, engine::AssetRef<engine::Template>> _dissectFxCache;  // by player id
  ObjectsPool* _objectsPool = nullptr;
};

}  // namespace battle
