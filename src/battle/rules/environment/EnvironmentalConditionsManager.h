#pragma once

#include <memory>
#include <vector>

#include "battle/rules/environment/EnvironmentalConditionEvents.h"
#include "battle/stage/effects/PositionProviders.h"
#include "core/values/Handle.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/components/EnvironmentalConditionComponent.h"
#include "items/model/ItemTemplatesRepository.h"

namespace core {
class EventManager;
}
namespace engine {
class ScopeBuilder;
}
namespace net {
struct GameTime;
}

namespace battle {

class BattleSession;
class ILightingManager;
class IVisualFxManager;
struct CharacterAttributes;

// The conditions of a raid's map, such as rain or gas. A script starts them, and they last until the raid ends. They
// change characters in steps, more and more until they have their full strength: on the server those of all players, on
// a client, which plays ahead of the server, its own in the same ticks. Players see their effects.
class EnvironmentalConditionsManager final : public engine::ITickable, public engine::TaskOwner {
 public:
  enum class Mode : int32_t { WithVisualEffects = 0, WithoutVisualEffects = 1 };

  // All of them outlive it.
  struct Services {
    core::EventManager& EventManager;
    battle::BattleSession& BattleSession;
    const items::IItemTemplatesRepository& ItemTemplatesRepository;
    IVisualFxManager& VisualFxManager;
    const ILightingManager& LightingManager;
  };

  EnvironmentalConditionsManager(Mode mode, const Services& services);
  // To the scope of a raid, on either side.
  static void AddTo(engine::ScopeBuilder& builder, Mode mode);
  ~EnvironmentalConditionsManager() override;

  bool IsEnvironmentalConditionExist(const core::UniqueId& id) const;
  // What the effects follow that belong to the player; null for nothing.
  void SetTargetForAttachableVisualEffects(PositionProviderPtr positionProvider);
  void Tick() override;

 private:
  struct EnvironmentalCondition {
    core::UniqueId Id;
    const items::EnvironmentalConditionComponent* Component = nullptr;          // of its template
    core::Handle EffectHandle;                                                  // null until it is shown
    std::shared_ptr<items::AttributeDynamicModificationsSource> DynamicSource;  // null when its strength is fixed
    uint32_t StartTick = 0;
    float DegradationDuration = 0;  // seconds
  };

  void HandleCharacterSpawned(int32_t playerId);
  void HandleStart(const EnvironmentalConditionStartEventArgs& eventArgs);
  void AddModifications(const items::Item& conditionTemplate, EnvironmentalCondition& condition);
  engine::Task<> ShowEffect(EnvironmentalConditionStartEventArgs eventArgs, std::string effectName);
  void Attach(const EnvironmentalCondition& condition) const;  // its effect, if it follows the player
  // 0 to 1.
  static float CalculateStrength(const EnvironmentalCondition& condition, const net::GameTime& time);
  void UpdatePlayers() const;

  const Mode _mode;
  const Services _services;
  std::vector<EnvironmentalCondition> _environmentalConditions;      // in the order in which they began
  items::AttributeModificationsSourceGroup _attributeModifications;  // of all of them
  std::vector<std::weak_ptr<CharacterAttributes>> _players;          // who have them
  PositionProviderPtr _attachedEffectsPositionProvider;
};

}  // namespace battle
