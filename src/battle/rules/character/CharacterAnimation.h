#pragma once

#include "battle/stage/animation/AnimatorParameterIds.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

struct CharacterAnimationSettingsData;

// Turns the speed of characters into what their move animations are played by: 1 is as fast as these were made for.
// Each side does so for those that it plays; clients are told of the others.
class CharacterMovementAnimationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterMovementAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

// Tells the animators of the figures what their characters do, anew in each update.
class CharacterAnimationUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Animate(engine::Entity character);

  engine::EntityQuery _characters;
  const CharacterAnimationSettingsData* _settings = nullptr;
  AnimatorParameterIds _parameterIds;
};

}  // namespace battle
