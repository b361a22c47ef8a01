#pragma once

#include "battle/rules/zones/ExitZones.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class IInGameUiController;

// An event, as an entity of its own: the player is in an exit that isn't open, and has to hear why.
struct ExitZoneNotificationEvent {
  engine::Entity ExitZoneEntity;
};

// For clients: keeps the tags of the exits as the server's messages say, and shows how long the player still has to
// stay in the current exit. The shown countdown goes on when the player walks straight into another exit; the server
// measures its own.
class ExitZoneClientSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ExitZoneClientSystem)
  static void Place(engine::SystemPlace& p);

  void InjectFrom(engine::Scope& scope) override;

 private:
  // On an open exit while the player is inside.
  struct ExitCountdown {
    uint32_t CountdownStartTick = 0;
  };

  void OnCreate() override;
  void OnUpdate() override;
  void HandleMessages();
  engine::Entity FindZone(int32_t uniqueId) const;  // null for an unknown id
  // Returns whether the exit is open for the player.
  bool SetStatus(engine::Entity zone, bool isActive, bool conditionsAreMet);
  bool ContainsLocalPlayer(engine::Entity zone) const;
  void UpdateCountdown();
  void UpdateTimer();

  engine::EntityQuery _assigned;
  engine::EntityQuery _changed;
  engine::EntityQuery _zones;
  engine::EntityQuery _countdowns;
  engine::Entity _shownExit;                           // whose countdown the player sees; may be null
  IInGameUiController* _inGameUiController = nullptr;  // null for clients without screens
};

}  // namespace battle
