#pragma once

#include "engine/entity/System.h"
#include "engine/math/Types.h"
#include "engine/scope/EntryPoints.h"

namespace battle {
class BattleSession;
}
namespace core {
class EventManager;
}
namespace meta {
struct WaypointHighlightConfiguration;
}

namespace ui {

// Makes objects the targets of the way that is shown to the player, when quests and scripts ask for it.
class HighlightWaypointHandleSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(HighlightWaypointHandleSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnDestroy() override;
  // Ignores the null entity.
  void ActivateWaypointHighlightForEntity(engine::Entity entity, bool isActive,
                                          const meta::WaypointHighlightConfiguration& configuration);

  const battle::BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace ui
