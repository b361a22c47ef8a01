#pragma once

#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// How characters find what they can use, and begin to use it.
namespace battle {

class BattleSession;
struct InteractionSearch;
struct Ladder;

// On characters of people, on a client on its own: the zone in front of them.
struct InteractionZoneLink {
  engine::Entity Value;
};
// On a client's own character: what the player could use now, or null.
struct CharacterLookingAt {
  engine::Entity InteractiveObject;
};

// Both components and the zone itself, where they belong.
void AddInteractionZone(engine::World& world, engine::Entity character, bool isLocalPlayer);

// Makes the zone as large as the character reaches.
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

// Does what the player's wishes about interactions ask for: things get an Interaction, and who searches something or
// climbs a ladder is busy with it.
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
