#pragma once

#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// How characters find objects that they can use, and begin to use them.
namespace battle {

class BattleSession;
struct InteractionSearch;
struct Ladder;

// On characters of people; each client makes its own: the zone in front of the character.
struct InteractionZoneLink {
  engine::Entity Value;
};
// On a client's own character: the object that the player could use now, or null.
struct CharacterLookingAt {
  engine::Entity InteractiveObject;
};

// Adds the zone, an InteractionZoneLink, and for the local player a CharacterLookingAt.
void AddInteractionZone(engine::World& world, engine::Entity character, bool isLocalPlayer);

// Gives the zone the size of the character's reach.
class InteractionZoneUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(InteractionZoneUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
  const items::InteractionSettingsData* _interactionSettings = nullptr;
};

class CharacterLookingAtUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterLookingAtUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
  const items::InteractionSettingsData* _interactionSettings = nullptr;
};

// Carries out the player's wishes about interactions: objects get an Interaction, and characters that search something
// or climb a ladder are busy with it.
class CharacterInteractionSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                         public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterInteractionSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  engine::Entity GetInteractiveEntity(engine::Entity character, const net::GameTime& time) const;
  void DoInteraction(engine::Entity character, engine::Entity interactive, const net::GameTime& time);
  void PerformInteractionWithLadder(engine::Entity character, engine::Entity ladderEntity, const Ladder& ladder,
                                    uint32_t tick) const;

  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
  const items::InteractionSettingsData* _interactionSettings = nullptr;
};

}  // namespace battle
