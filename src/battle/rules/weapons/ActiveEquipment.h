#pragma once

#include "battle/rules/session/BattleSession.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace battle {

// Points each character's WeaponLink at what is in its hands, by the id that its actions have left.
class CharacterActiveWeaponUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterActiveWeaponUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Activate(engine::Entity character, const core::UniqueId& itemId) const;

  engine::EntityQuery _characters;
};

// On characters whose player wants another kind of throwable.
struct ChangeThrowableRequest {};

// On characters of servers: the throwable that was chosen last.
struct ActiveThrowableState {
  core::UniqueId ItemId;
  core::UniqueId ItemTemplateId;  // the kind; empty while none is chosen
};

// Servers: chooses the throwable for a quick throw from the assault vest. The kind stays as long as there is any of it.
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
