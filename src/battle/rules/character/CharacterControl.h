#pragma once

#include <cstdint>

#include "battle/rules/state/WeaponState.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/EquipmentSlotType.h"
#include "net/time/GameTime.h"

namespace battle {

struct IBattleSessionConfiguration;

// On every character: the actions that its player wants in this tick, apart from moving. A wish that can't be fulfilled
// at once is forgotten.
struct CharacterStateControl {
  enum class Action : int32_t {
    None = 0,
    ChangeActiveEquipment = 1,
    PerformInteraction = 2,
    FinishInteraction = 3,
    FastThrow = 4,
    FastRepairHealth = 5,
    FastRepairDisabled = 6,
    FastRepairLeaking = 7,
    FastRepairJammed = 8,
    ChangeActiveThrowable = 9
  };

  Action DesiredAction = Action::None;
  WeaponControl::Action DesiredWeaponAction = WeaponControl::Action::None;
  // The fields below keep their values from tick to tick.
  items::EquipmentSlotType NewActiveSlot{};
  int32_t InteractiveObjectActionIndex = 0;
  int32_t InteractionTargetPlayerId = 0;
  engine::Entity InteractiveObject;  // what the last PerformInteraction has found

  // For what must not happen twice, though a client plays a tick again and again. False when this tick, or a later one,
  // had its turn already.
  bool IsFirstTime(uint32_t tick);

 private:
  uint32_t _lastTick = 0;
};

// Ends the wishes of a character whose player no longer controls it.
void StopControl(engine::World& world, engine::Entity character);

// On one's own character: what its look has taken over of the recoil in the newest tick, in degrees. Whatever the view
// loses there the look gains, so that the view stays where it is.
struct RecoilTakeover {
  uint32_t Tick = 0;
  float Pitch = 0;
  float Yaw = 0;
};

// Turns the commands of a tick into the character's wishes: where it looks and goes, how fast, and which actions it
// does. Then takes the cost from the character's stamina.
class CharacterControlSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterControlSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  struct Controlled;

  void OnCreate() override;
  void OnUpdate() override;
  void ReadCommands(engine::Entity character, const net::GameTime& time) const;
  void TakeOverRecoil(engine::Entity entity, const Controlled& character, uint32_t tick) const;
  void UpdateStamina(const Controlled& character, const net::GameTime& time) const;

  engine::EntityQuery _characters;
  const IBattleSessionConfiguration* _configuration = nullptr;
  const items::GameplayConstantsData* _constants = nullptr;
};

}  // namespace battle
