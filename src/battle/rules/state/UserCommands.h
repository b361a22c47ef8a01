#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "items/model/EquipmentSlotType.h"

namespace engine {
class BitReader;
class BitWriter;
class LayoutRegistry;
}  // namespace engine

// A player's input for the character in one tick. Clients write it into the character's
// engine::CommandRing<UserCommands>, and the server reads it there.
namespace battle {

class Buttons {
 public:
  enum Keys : uint32_t {
    Fire = 1,
    AlternateFire = 2,
    Jump = 4,
    AimingState = 8,
    Crouch = 16,
    Reload = 32,
    Sprint = 64,
    // An interaction from the list on the screen. Excludes SelectEquipSlot and FastRepair, which use ActionIndex, too.
    Action = 128,
    ActionFinished = 256,
    ChangeFireMode = 512,
    SelectEquipSlot = 1024,
    ChangeThrowable = 2048,
    FastThrow = 4096,
    FastRepair = 8192
  };

  void SetAll(uint32_t buttons) { _buttons = buttons; }
  uint32_t GetAll() const { return _buttons; }
  void Clear() { _buttons = 0; }
  // Whether any of the keys is pressed.
  bool IsPressed(uint32_t keys) const { return (_buttons & keys) != 0; }
  void SetPressed(uint32_t keys, bool pressed) { _buttons = pressed ? _buttons | keys : _buttons & ~keys; }

 private:
  uint32_t _buttons = 0;
};

enum class EquipSlotActionIndex : int32_t {
  PrimaryWeaponSlot = 1,
  SecondaryWeaponSlot = 2,
  HandgunWeaponSlot = 3,
  MeleeWeaponSlot = 4,
  AngleGrinderSlot = 5
};
// The slots in that order; the first has the index 1.
inline constexpr items::EquipmentSlotType kSelectableSlots[] = {
    items::EquipmentSlotType::PrimaryWeapon, items::EquipmentSlotType::SecondaryWeapon,
    items::EquipmentSlotType::Handgun, items::EquipmentSlotType::MeleeWeapon, items::EquipmentSlotType::AngleGrinder};

struct UserCommands {
  engine::Vec3 Velocity;  // x to the right, z forward; length 1 at most
  float LookYaw = 0;      // degrees, from 0 to 360
  float LookPitch = 0;    // degrees, 90 looks straight down
  battle::Buttons Buttons;
  // Index of the interaction; an EquipSlotActionIndex; or for FastRepair 0 for healing, and 1 to 3 for the repair of a
  // disabled, a leaking or a jammed part.
  int32_t ActionIndex = 0;
  int32_t TargetPlayerId = 0;  // the player at whom the interaction is aimed; -1: nobody
  // In place of that player, for a pickup: the client requests it in another way. The server would find the next thing.
  static constexpr int32_t kPickedUpByClient = -2;
};

// Write and read a command as its difference to `baseline`, the command before it.
void WriteUserCommands(engine::BitWriter& writer, const UserCommands& commands, const UserCommands& baseline);
void ReadUserCommands(engine::BitReader& reader, UserCommands& commands, const UserCommands& baseline);
void RegisterUserCommandsLayout(engine::LayoutRegistry& layouts);

}  // namespace battle
