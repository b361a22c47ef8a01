#pragma once

#include <optional>

#include "battle/client/localization/LocalizationConstants.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class IEventPublisher;
}

namespace battle {

class ObjectsPool;
struct CharacterAttributesState;
struct LegsStaminaState;

// On a character's figure: the effects that it shows. Each may be missing.
class CharacterVfx final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterVfx)

  engine::AssetRef<engine::Template> DissectEffect;
  engine::AssetRef<engine::Template> OverloadEffect;  // the stamina of the legs has run out
  engine::AssetRef<engine::Template> LandingEffect;
  engine::Ref<engine::SceneObject> OverloadAttachPoint;  // the parent of the overload effect
};

// The effects of a character that were shown last. Clients add it to all characters.
struct CharacterFxState {
  uint32_t LastOverloadTick = 0;
  LocomotionPhase LastLocomotionPhase = LocomotionPhase::OnGround;
  uint32_t LastRestrictionTick = 0;  // of the last alert or the last overload
  float RestrictionTimeout = 0;      // seconds after LastRestrictionTick without another alert
};

class CharacterFxInitSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                    public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterFxInitSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _characters;
  ObjectsPool* _objectsPool = nullptr;
};

// Shows the effects of living characters, and tells players why they can't sprint or jump.
class CharacterFxSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterFxSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

  // Why the character can't do what its player wants; nothing while its legs are exhausted, since they show that.
  static std::optional<RestrictionReason> GetRestrictionReason(const CharacterAbilitiesState& abilities,
                                                               const CharacterAttributesState& attributes,
                                                               const LegsStaminaState& legs,
                                                               const BodyPartsList& bodyParts);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateOverload(engine::Entity character, CharacterFxState& shown) const;
  void UpdateLanding(engine::Entity character, CharacterFxState& shown) const;
  void UpdateRestrictions(engine::Entity character, CharacterFxState& shown) const;

  engine::EntityQuery _characters;
  ObjectsPool* _objectsPool = nullptr;
  core::IEventPublisher* _eventPublisher = nullptr;
};

}  // namespace battle
