#pragma once

#include "battle/rules/session/BattleSession.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace battle {

class WeaponAttachController;

namespace WeaponUtils {

// On the figure of a character; null while the character has none.
WeaponAttachController* FindAttachController(const engine::World& world, engine::Entity character);
// Also moves the weapon's model, if it is there: into the hands, or back to its place on the figure.
void SetWeaponActiveAndAttach(engine::World& world, engine::Entity weapon, bool isActive,
                              WeaponAttachController* controller, bool withAnimation);
// Notes on which side of the figure the weapon hangs, or would hang. Does nothing while a model is missing.
void UpdateInactiveSide(engine::World& world, engine::Entity character, const core::UniqueId& weaponItemId);

}  // namespace WeaponUtils

// Sets each character's WeaponLink to the weapon in its hands, by the character's ActiveEquipmentId.
class CharacterActiveWeaponUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterActiveWeaponUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void ChangeWeapon(engine::Entity character, WeaponAttachController* controller) const;

  engine::EntityQuery _characters;
};

// On a character: the player wants to change the kind of throwable.
struct ChangeThrowableRequest {};

// On characters of servers: the throwable that the player has chosen.
struct ActiveThrowableState {
  core::UniqueId ItemId;
  core::UniqueId ItemTemplateId;  // the kind of throwable; empty: none chosen
};

// For servers: chooses the throwable for a quick throw from the assault vest. Keeps the kind while there are any left.
class CharacterActiveThrowableUpdateServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterActiveThrowableUpdateServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void ChangeActiveThrowable(engine::Entity character) const;
  void HandleContainerChanged(const core::UniqueId& containerItemId) const;
  const items::IItemsContainer* FindVest(const items::Equipment& equipment, int32_t playerId) const;
  void Choose(engine::Entity character, const items::Item* throwable) const;

  engine::EntityQuery _new;
  engine::EntityQuery _requests;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
