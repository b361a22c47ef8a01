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
// change the attributes of characters in steps until they have their full strength: on the server for all players, on a
// client, which predicts the server, for its own player in the same ticks. Clients also show their visual effects.
class EnvironmentalConditionsManager final : public engine::ITickable, public engine::TaskOwner {
 public:
  enum class Mode : int32_t { WithVisualEffects = 0, WithoutVisualEffects = 1 };

  // All services have to outlive the manager.
  struct Services {
    core::EventManager& EventManager;
    battle::BattleSession& BattleSession;
    const items::IItemTemplatesRepository& ItemTemplatesRepository;
    IVisualFxManager& VisualFxManager;
    const ILightingManager& LightingManager;
  };

  EnvironmentalConditionsManager(Mode mode, const Services& services);
  // Adds the manager to the scope of a raid, on server or client.
  static void AddTo(engine::ScopeBuilder& builder, Mode mode);
  ~EnvironmentalConditionsManager() override;

  bool IsEnvironmentalConditionExist(const core::UniqueId& id) const;
  // The position that the visual effects around the player follow; null: none.
  void SetTargetForAttachableVisualEffects(PositionProviderPtr positionProvider);
  void Tick() override;

 private:
  struct EnvironmentalCondition {
    core::UniqueId Id;
    const items::EnvironmentalConditionComponent* Component = nullptr;          // from the condition's template
    core::Handle EffectHandle;                                                  // null until the visual effect is shown
    std::shared_ptr<items::AttributeDynamicModificationsSource> DynamicSource;  // null when the strength is fixed
    uint32_t StartTick = 0;
    float DegradationDuration = 0;  // seconds
  };

  void HandleCharacterSpawned(int32_t playerId);
  void HandleStart(const EnvironmentalConditionStartEventArgs& eventArgs);
  void AddModifications(const items::Item& conditionTemplate, EnvironmentalCondition& condition);
  engine::Task<> ShowEffect(EnvironmentalConditionStartEventArgs eventArgs, std::string effectName);
  void Attach(const EnvironmentalCondition& condition) const;  // attaches the visual effect if it follows the player
  // The strength, from 0 to 1.
  static float CalculateStrength(const EnvironmentalCondition& condition, const net::GameTime& time);
  void UpdatePlayers() const;

  const Mode _mode;
  const Services _services;
  std::vector<EnvironmentalCondition> _environmentalConditions;      // the oldest first
  items::AttributeModificationsSourceGroup _attributeModifications;  // the modifiers of all conditions
  std::vector<std::weak_ptr<CharacterAttributes>> _players;          // the players who have the modifiers
  PositionProviderPtr _attachedEffectsPositionProvider;
};

}  // namespace battle
