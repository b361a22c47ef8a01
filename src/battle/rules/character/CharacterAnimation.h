#pragma once

#include "battle/stage/animation/AnimatorParameterIds.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

struct CharacterAnimationSettingsData;

// Turns the speed of characters into the playback speed of their move animations: 1 is the speed that these were made
// for. Server and clients each do so for the characters that they simulate; clients receive it for other characters.
class CharacterMovementAnimationUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterMovementAnimationUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
};

// Passes the state of each character to the animator of its figure, in each update.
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
