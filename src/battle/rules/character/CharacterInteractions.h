#pragma once

#include <optional>

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"

// How characters find objects that they can use, and begin to use them.
namespace battle {

// On characters of people; each client makes its own: the zone in front of the character.
struct InteractionZoneLink {
  engine::Entity Value;
};
// On a client's own character: the object that the player could use now, or null.
struct CharacterLookingAt {
  engine::Entity InteractiveObject;
};

// Adds the zone, an InteractionZoneLink, and for the local player a CharacterLookingAt and the zone in which things are
// outlined.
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

  // Replaces the distance of the design data, in metres.
  void SetInteractiveObjectsMaxCastDistance(float distance) { _maxCastDistance = distance; }

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
  const items::InteractionSettingsData* _interactionSettings = nullptr;
  std::optional<float> _maxCastDistance;
};

namespace CharacterInteractions {

// The player of an idle character has pressed the button: what the character can use gets an Interaction. The character
// is busy with it then if it searches something or climbs a ladder. Distances are in metres.
void Perform(engine::World& world, engine::Entity character, float maxCastDistance);

}  // namespace CharacterInteractions
}  // namespace battle
