/*
 * Gives the actions from the JSON table typed names, so that callers use members instead of
 * strings. InputActions finds each map once while it is constructed, and the map's struct then
 * looks up its actions and keeps references to them. Later use costs no lookup, but the references
 * depend on the action set staying alive.
 */
#pragma once

#include <string_view>

#include "engine/input/InputActions.h"

namespace battle {

// Gives access to the actions of one engine::InputActionMap by their names.
class ActionMap {
 public:
  // The map is dereferenced at once, so it must not be null: the name given to FindMap has to
  // exist in the table.
  explicit ActionMap(engine::InputActionMap* map) : _map(*map) {}

  engine::InputActionMap& Get() const { return _map; }
  void Enable() const { _map.Enable(); }
  void Disable() const { _map.Disable(); }

 protected:
  // The name must match the table exactly, including spaces, since a missing action would mean
  // dereferencing null.
  engine::InputAction& Named(std::string_view name) const { return *_map.Find(name); }

 private:
  engine::InputActionMap& _map;
};

// The inherited constructor sets _map first, and only then do the member initializers below run
// Named on it.
struct GameplayActions : ActionMap {
  using ActionMap::ActionMap;
  engine::InputAction& Fire1 = Named("Fire1");
  engine::InputAction& Fire2 = Named("Fire2");
  engine::InputAction& Jump = Named("Jump");
  engine::InputAction& AimSwitch = Named("AimSwitch");
  engine::InputAction& CrouchSwitch = Named("CrouchSwitch");
  engine::InputAction& Reload = Named("Reload");
  engine::InputAction& Move = Named("Move");
  engine::InputAction& Look = Named("Look");
  engine::InputAction& Sprint = Named("Sprint");
  engine::InputAction& Walk = Named("Walk");
  engine::InputAction& ChangeFireMode = Named("ChangeFireMode");
  // The names of the slot actions contain spaces, unlike the members.
  engine::InputAction& EquipSlot1 = Named("Equip Slot 1");
  engine::InputAction& EquipSlot2 = Named("Equip Slot 2");
  engine::InputAction& EquipSlot3 = Named("Equip Slot 3");
  engine::InputAction& EquipSlot4 = Named("Equip Slot 4");
  engine::InputAction& EquipSlot5 = Named("Equip Slot 5");
  engine::InputAction& FastThrow = Named("FastThrow");
  engine::InputAction& FastHealing = Named("FastHealing");
  engine::InputAction& FastRepairDisabled = Named("FastRepairDisabled");
  engine::InputAction& FastRepairLeaking = Named("FastRepairLeaking");
  engine::InputAction& FastRepairJammed = Named("FastRepairJammed");
  engine::InputAction& ChangeGrenade = Named("ChangeGrenade");
};

// The table's Confirm action has no member here; it can be found through Get().
struct GameplayUiActions : ActionMap {
  using ActionMap::ActionMap;
  engine::InputAction& OpenInventory = Named("OpenInventory");
  engine::InputAction& Action = Named("Action");
  engine::InputAction& Close = Named("Close");
  engine::InputAction& OpenStatus = Named("OpenStatus");
  engine::InputAction& OpenMap = Named("OpenMap");
  engine::InputAction& SecondAction = Named("SecondAction");
  engine::InputAction& ThirdAction = Named("ThirdAction");
};

// Actions for developers.
struct CheatingActions : ActionMap {
  using ActionMap::ActionMap;
  engine::InputAction& SelfHarm = Named("SelfHarm");
  engine::InputAction& HideUI = Named("HideUI");
};

// All actions of the player. InputActions.cpp binds them to keys, buttons and touch controls.
class InputActions final : public engine::InputActionSet {
 public:
  InputActions();

  // The scheme must exist in the table, as the result is dereferenced unchecked.
  const engine::ControlScheme& DesktopScheme() const { return *FindScheme("Desktop"); }
  const engine::ControlScheme& TouchScreenScheme() const { return *FindScheme("TouchScreen"); }

  // Being const fixes which actions the members refer to, yet the actions can still be enabled and
  // disabled through them.
  const GameplayActions Gameplay{FindMap("Gameplay")};
  const GameplayUiActions GameplayUI{FindMap("GameplayUI")};
  const CheatingActions Cheating{FindMap("Cheating")};
};

}  // namespace battle
