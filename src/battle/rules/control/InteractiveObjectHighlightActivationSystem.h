#pragma once

#include "engine/entity/System.h"
#include "engine/math/Types.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"

namespace engine {
class SceneObject;
}

namespace battle {

class IVisualFxManager;

// For clients: outlines the objects near the player's character, and restores those that it has left behind. The zone
// in which it looks for them belongs to the character itself. The settings are in HighlightedObject.h.
class InteractiveObjectHighlightActivationSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(InteractiveObjectHighlightActivationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  void PrepareEffects();
  void UpdatePositionAndEntitiesInTrigger(engine::Entity character);
  void UpdateEntityInTrigger(engine::Entity entity);
  void EnableHighlighting(engine::Entity entity, int highlightLayer, engine::SceneObject& visual);
  void DisableHighlighting(engine::Entity entity);
  void SetLayer(engine::SceneObject& visual, int layer) const;
  int GetHighlightLayer(engine::Entity entity) const;

  engine::EntityQuery _characters, _leaveEvents, _gone;
  IVisualFxManager* _visualFxManager = nullptr;
  const items::HighlightSystemSettingsData* _highlightSystemSettings = nullptr;
  bool _effectsInitialized = false;
  int _highlightAvailableLayer = 0, _highlightTargetLayer = 0, _highlightTargetLayerNoStroke = 0, _photoStudioLayer = 0;
  int32_t _endDistanceParameterId = 0, _playerPositionParameterId = 0;
  float _renderDistance = 1;
};

}  // namespace battle
