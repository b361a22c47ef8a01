/*
 * Declares the server system that stands between area requests and single bot spawns. Requests
 * gather in a queue between updates, and each update works off all that are waiting. Injection has
 * to come first, as it makes the subscription that fills the queue.
 */
#pragma once

#include <vector>

#include "ai/spawn/SpawnBotEvents.h"
#include "engine/base/Random.h"
#include "engine/entity/System.h"
#include "engine/math/Types.h"
#include "engine/scope/EntryPoints.h"

namespace battle {
class BattleSession;
class ISceneObjectManager;
}  // namespace battle
namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core

namespace ai {

class AreaManager;
class NavmeshManager;

// Answers each SpawnBotsInAreaEventArgs with a SpawnBotEventArgs for each bot.
class SpawnBotsInAreaSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(SpawnBotsInAreaSystem)
  static void Place(engine::SystemPlace& p);
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnUpdate() override;
  void OnDestroy() override;
  void Spawn(const SpawnBotsInAreaRequest& request);
  // Empty, with a log entry, when there is no place.
  std::vector<engine::Vec3> FindPlaces(const SpawnBotsInAreaRequest& request, engine::Entity area,
                                       engine::Entity player) const;

  // Filled by the event handler and swapped out whole by OnUpdate.
  std::vector<SpawnBotsInAreaRequest> _requests;
  // Seeded anew from the clock ticks on each injection.
  engine::Xorshift32 _random;
  core::EventManager* _eventManager = nullptr;
  // This and the next three pointers may be null; Spawn checks them together before using any.
  const AreaManager* _areaManager = nullptr;
  const NavmeshManager* _navmeshManager = nullptr;
  const battle::BattleSession* _battleSession = nullptr;
  const battle::ISceneObjectManager* _sceneObjectManager = nullptr;
};

}  // namespace ai
