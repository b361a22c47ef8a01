/*
 * Samples the player's devices on a client and stores the result as UserCommands for the current
 * tick in the character's ring. OnUpdate starts from the previous commands, runs the firing aids
 * on the readback of the tick before, and then samples buttons, movement and look. This order
 * matters: the buttons include what the aids press, and the look needs to know whether Fire is
 * down. A chosen interaction waits in _chosenAction, moves to _sentAction, and is repeated for
 * some ticks. A tick is often sampled in several frames, so counters and one-time effects go by
 * tick, not by frame.
 */
#include "battle/rules/control/SampleUserInputSystem.h"

#include <cmath>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/control/InputReadback.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/items/ItemInteractionSystems.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/camera/CameraManager.h"
#include "core/events/EventManager.h"
#include "core/prefs/GamePreferences.h"
#include "core/values/MathUtils.h"
#include "engine/entity/World.h"
#include "engine/input/Devices.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

namespace {

// In the units of the Look action. Movement below this on both axes is dropped when a pointer goes
// down or up while the view is at rest.
constexpr float kControllerButtonMovementOnPressThreshold = 0.03f;

// Selects the camera sensitivity that applies. Modes that aren't listed use the one for
// third-person aiming.
core::InputSettings::CameraType CameraTypeOf(ControlModeType mode) {
  using Type = core::InputSettings::CameraType;
  switch (mode) {
    case ControlModeType::FirstPerson:
      return Type::FirstPersonAiming;
    case ControlModeType::AimDownSight:
      return Type::AimDownSight;
    case ControlModeType::ThirdPersonAimDownSight:
      return Type::ThirdPersonAimDownSight;
    default:
      return Type::ThirdPersonAiming;
  }
}

// Presses `button` and releases the other two buttons that use ActionIndex.
void SetAction(UserCommands& commands, Buttons::Keys button, int32_t index) {
  // `button` is one of these three, so it can only be pressed after the release.
  commands.Buttons.SetPressed(Buttons::Action | Buttons::FastRepair | Buttons::SelectEquipSlot, false);
  commands.Buttons.SetPressed(button, true);
  commands.ActionIndex = index;
}

// Rounds the commands as sending them does. Otherwise client and server could disagree on who walks and who runs.
UserCommands RoundAsSent(const UserCommands& commands) {
  // Writing and reading back uses the real format, so no second set of rounding rules has to be
  // kept in step with it.
  engine::BitWriter writer;
  WriteUserCommands(writer, commands, {});
  engine::BitReader reader(writer.Data());
  UserCommands received;
  ReadUserCommands(reader, received, {});
  return received;
}

// Adds the recoil's offset to the look when the player moves the view while he fires. Does so once a tick, though a
// tick is sampled in several frames.
void TakeOver(float movement, float offset, float& look, float& taken) {
  // A `taken` other than 0 means that this tick already has the offset. With a look of 10 and an
  // offset of 2, the first frame with movement gives 12, and later frames of the tick add nothing
  // more.
  if (taken != 0 || !AimingState::HadLookMovement(movement)) return;
  look += offset;
  taken = offset;
}

}  // namespace

void SampleUserInputSystem::Describe(engine::TypeBuilder<SampleUserInputSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void SampleUserInputSystem::Place(engine::SystemPlace& p) {
  p.In("InputSystemGroup").On(engine::WorldKind::Client).NeedsServices().Requires<net::GlobalGameTime>();
}

void SampleUserInputSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_input, _preferences, _eventManager);
  const GameplayActions& actions = _input->InputActions().Gameplay;
  const items::GameplayConstantsData& constants = scope.Get<items::IGameplayConstantsDataRepository>().GetData();
  // The aids are built anew with each injection, because they keep references to the actions and
  // constants of the scope.
  _rightFireButton.emplace(constants.InputSettings, actions, _preferences->GameplaySettings.AimOnRightFireButton.Value);
  _autoShoot.emplace(actions);
  _autoReloadAndSwap.emplace(constants.InputSettings);
  _aimAssist.emplace(constants, GetWorld());
  // May be null; there is no aim assist then.
  _cameras = scope.TryGet<ICameraManager>();
  // Drops the handler of an earlier injection, so that a repeated one doesn't leave two.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<AimOnFireButtonToggleEventArgs>(
      [this](const auto& eventArgs) { _rightFireButton->HandleAimOnFireButtonToggle(eventArgs); }, this);
}

void SampleUserInputSystem::OnDestroy() {
  // The manager is null if the system is destroyed before it was injected.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void SampleUserInputSystem::DisableGameplayInput() const {
  _input->InputActions().Gameplay.Disable();
}
void SampleUserInputSystem::DisableOpenInventoryInput() const {
  _input->InputActions().GameplayUI.OpenInventory.Disable();
  _input->InputActions().GameplayUI.OpenStatus.Disable();  // its screen has a tab for the inventory
}
void SampleUserInputSystem::EnableMoveInput() const {
  _input->InputActions().Gameplay.Move.Enable();
}
void SampleUserInputSystem::DisableMoveInput() const {
  _input->InputActions().Gameplay.Move.Disable();
}
bool SampleUserInputSystem::IsMoveInputEnabled() const {
  return _input->InputActions().Gameplay.Move.IsEnabled();
}
void SampleUserInputSystem::EnableLookInput() const {
  _input->InputActions().Gameplay.Look.Enable();
}
void SampleUserInputSystem::DisableLookInput() const {
  _input->InputActions().Gameplay.Look.Disable();
}
void SampleUserInputSystem::EnableSprintInput() const {
  _input->InputActions().Gameplay.Sprint.Enable();
}
void SampleUserInputSystem::EnableSwitchAimModeInput() const {
  _input->InputActions().Gameplay.AimSwitch.Enable();
}
void SampleUserInputSystem::EnableFireInput() const {
  _input->InputActions().Gameplay.Fire1.Enable();
  _input->InputActions().Gameplay.Fire2.Enable();
}

void SampleUserInputSystem::OnCreate() {
  // The ring of readbacks isn't demanded here, so OnUpdate has to look it up and cope without it.
  _characters = NewQuery()
                    .All<net::UnderPlayerControlTag, CharacterCommands, CharacterSettings>()
                    .All<engine::CommandRing<UserCommands>, RecoilTakeover>();
}

// Adds the buttons that the player has pressed and already released again in the commands from `tick` on, which are
// about to be replaced. Otherwise short presses would get lost.
static void AddShortPresses(UserCommands& commands, const engine::CommandRing<UserCommands>& ring, uint32_t tick) {
  // These three share ActionIndex, so commands can carry only one of them.
  constexpr uint32_t kWithIndex = Buttons::Action | Buttons::FastRepair | Buttons::SelectEquipSlot;
  const UserCommands* before = ring.Get(tick - 1);
  // Buttons that were already down in the tick before are held, not newly pressed, and must not be
  // added again.
  const uint32_t known = before ? before->Buttons.GetAll() : 0;
  // Walks from the newest entry back to `tick`, and relies on the ring being ordered by tick.
  // Example: Jump is up in tick 9, an earlier frame stored it as pressed in tick 10, and the
  // current sample of tick 10 has it released. Jump is then added, and the tap survives.
  for (uint32_t i = ring.Count(); i-- > 0 && !engine::IsNewer(tick, ring.Tick(i));) {
    uint32_t pressed = ring[i].Buttons.GetAll() & ~known;
    // An interaction in the new commands keeps its index, and older ones are dropped. Otherwise
    // the index and the player come along with the button, which would point to the wrong thing
    // without them. As the walk starts at the newest entry, the latest press wins.
    if (commands.Buttons.IsPressed(kWithIndex)) {
      pressed &= ~kWithIndex;
    } else if ((pressed & kWithIndex) != 0) {
      commands.ActionIndex = ring[i].ActionIndex;
      commands.TargetPlayerId = ring[i].TargetPlayerId;
    }
    commands.Buttons.SetPressed(pressed, true);
  }
}

// Stores the commands for the tick, and replaces those of later ticks. On a slow device the client's time sometimes
// goes back a little: the older commands for later ticks would then interrupt the player's current ones, as if he had
// pressed a button twice.
static void PutCommands(engine::CommandRing<UserCommands>& ring, uint32_t tick, const UserCommands& commands) {
  UserCommands current = commands;
  // Must come before Put, which replaces the entry that the short presses are read from.
  AddShortPresses(current, ring, tick);
  ring.Put(tick, current);
  // Later ticks get the commands without the short presses, because a tap belongs to `tick` alone
  // and would otherwise last longer.
  for (uint32_t i = ring.Count(); i-- > 0 && engine::IsNewer(ring.Tick(i), tick);) ring.Put(ring.Tick(i), commands);
}

void SampleUserInputSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  Each(_characters, [&](engine::Entity character) {
    const CharacterCommands& before = *world.Get<CharacterCommands>(character);
    RecoilTakeover& taken = *world.Get<RecoilTakeover>(character);
    // A new tick clears what was taken over; further frames of the same tick keep it, so that
    // TakeOver acts once.
    if (taken.Tick != tick) taken = {tick};
    UserCommands commands;
    if (SampleInput) {
      // Look angles add up from here. Buttons carry over too, so each one has to be released
      // explicitly when it is no longer pressed.
      commands = before.CurrentCommands;
      const auto* readbacks = world.Get<engine::CommandRing<InputReadback>>(character);
      // Without an entry for the previous tick the defaults apply: an idle weapon, no count of
      // ammunition and no limit for the view.
      const InputReadback* played = readbacks ? readbacks->Get(tick - 1) : nullptr;
      const InputReadback readback = played ? *played : InputReadback();
      // In the shelter SampleButtons doesn't read the aids either.
      if (!_isShelterMode) RunFiringAids(character, readback);
      SampleButtons(commands, tick, readback.WeaponAction);
      _waitingRequest.Process(commands, tick, readback.WeaponAction);
      SampleMovement(commands, world.Get<CharacterSettings>(character)->Value.WalkInputSpeedRange.Max);
      SampleLook(character, commands, readback, taken);
    } else {
      _waitingRequest = {};
      // Commands start blank here, which releases buttons and movement. The look is carried over
      // so that the character doesn't turn, and an interaction that is already being sent runs to
      // its end, but no new one starts.
      commands.LookYaw = before.CurrentCommands.LookYaw;
      commands.LookPitch = before.CurrentCommands.LookPitch;
      ContinueAction(commands, tick);
    }
    if (world.Has<SearchRefusedTag>(character)) {
      // Removed at once, so that a refusal ends the action a single time.
      world.Remove<SearchRefusedTag>(character);
      _actionFinished.SetState(true);
    }
    commands.Buttons.SetPressed(Buttons::ActionFinished,
                                _actionFinished.UpdateState(tick) || _waitingRequest.EndsReload(tick));
    PutCommands(*world.Get<engine::CommandRing<UserCommands>>(character), tick, RoundAsSent(commands));
  });
}

void SampleUserInputSystem::RunFiringAids(engine::Entity character, const InputReadback& readback) {
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  const auto* link = world.Get<WeaponLink>(character);
  const engine::Entity weapon = link ? link->Value : engine::Entity();
  // Runs first, because NeedsWeapon below asks for this frame's Fire().
  _rightFireButton->ProcessInput(time, readback, world.Has<SupportAdsMode>(weapon));

  const auto* autoShoot = world.Get<AutoShootActiveSetting>(character);  // off in the tutorial, whatever the settings
  _autoShoot->ProcessInput(
      time.Tick, readback,
      {autoShoot && autoShoot->AutoShootActive, _preferences->GameplaySettings.AutoShootLimitRangeInHipFire.Value},
      world.Has<FirearmWeaponTag>(weapon));

  // Anything in the hands that isn't a weapon leaves WeaponId empty, which the aid takes as having
  // none.
  const auto* usable = world.Has<Weapon>(weapon) ? world.Get<UsableItem>(weapon) : nullptr;
  const auto* typeInfo = world.Get<WeaponTypeInfo>(weapon);
  const auto* playerId = world.Get<net::PlayerId>(character);
  // Looked up only with a player id, so wherever `session` is set below, `playerId` can be
  // dereferenced.
  const BattleSession* session = playerId ? BattleSessionAccessPoint::Find(world) : nullptr;
  const auto* state = world.Get<CharacterState>(character);
  const bool hasFreeHands = state && state->Action == CharacterBase::Action::None && state->ActiveEquipmentId.IsEmpty();
  _autoReloadAndSwap->ProcessInput(
      time.Tick, readback,
      {.WeaponId = usable ? usable->ItemId : core::UniqueId(),
       .CanBeReloaded = typeInfo && typeInfo->CanBeReloaded,
       .NeedsWeapon = hasFreeHands && _rightFireButton->Fire(),
       .Equipment = session ? session->GetPlayerEquipment(playerId->Value) : nullptr,
       .ItemStatusProvider = session ? session->GetItemStatusProvider(playerId->Value) : nullptr});
}

void SampleUserInputSystem::SampleButtons(UserCommands& commands, uint32_t tick, Weapon::Action weaponAction) {
  if (_isShelterMode) {
    // The shelter knows only interactions. The button carries over from the previous commands, so
    // without the release it would stay down after the last repeat.
    if (!ContinueAction(commands, tick) && !StartAction(commands, tick, weaponAction))
      commands.Buttons.SetPressed(Buttons::Action, false);
    return;
  }
  const GameplayActions& actions = _input->InputActions().Gameplay;
  const bool shootsByItself = _autoShoot->Enabled();
  commands.Buttons.SetPressed(Buttons::Fire,
                              _rightFireButton->Fire() || (shootsByItself && _autoShoot->Fire.UpdateState(tick)));
  commands.Buttons.SetPressed(Buttons::Jump, GetButton(actions.Jump));
  commands.Buttons.SetPressed(Buttons::AimingState, _rightFireButton->Aim());
  commands.Buttons.SetPressed(Buttons::Crouch, GetButton(actions.CrouchSwitch));
  // Automatic shooting has its own reload, so only one of the two aids is asked.
  VirtualButton& reload = shootsByItself ? _autoShoot->Reload : _autoReloadAndSwap->Reload;
  const bool reloadsByItself = reload.UpdateState(tick);  // always called, because it counts the ticks
  commands.Buttons.SetPressed(Buttons::Reload, GetButton(actions.Reload) || reloadsByItself);
  commands.Buttons.SetPressed(Buttons::Sprint, GetButton(actions.Sprint));
  commands.Buttons.SetPressed(Buttons::ChangeFireMode, GetButton(actions.ChangeFireMode));
  commands.Buttons.SetPressed(Buttons::ChangeThrowable, GetButton(actions.ChangeGrenade));
  commands.Buttons.SetPressed(Buttons::FastThrow, GetButton(actions.FastThrow));
  SampleActions(commands, tick, weaponAction);
}

// Sends at most one button of those that share ActionIndex. A running interaction comes first,
// then a new one, then quick healing and repair, then the weapon slots; the first match wins.
void SampleUserInputSystem::SampleActions(UserCommands& commands, uint32_t tick, Weapon::Action weaponAction) {
  if (ContinueAction(commands, tick) || StartAction(commands, tick, weaponAction)) return;
  commands.Buttons.SetPressed(Buttons::Action | Buttons::FastRepair | Buttons::SelectEquipSlot, false);
  const GameplayActions& actions = _input->InputActions().Gameplay;
  // The index is the place in the list, so the order must not change: FastHealing sends 0 and
  // FastRepairLeaking sends 2.
  int32_t index = 0;
  for (const engine::InputAction* action :
       {&actions.FastHealing, &actions.FastRepairDisabled, &actions.FastRepairLeaking, &actions.FastRepairJammed}) {
    if (GetButton(*action)) return SetAction(commands, Buttons::FastRepair, index);
    ++index;
  }
  // Slots count up from PrimaryWeaponSlot, so EquipSlot3 sends that value plus 2. `taken` moves in
  // step, so that a slot reacts alike to the player's key and to the aid's button.
  index = static_cast<int32_t>(EquipSlotActionIndex::PrimaryWeaponSlot);
  VirtualButton* taken = _autoReloadAndSwap->EquipSlots.data();
  for (const engine::InputAction* action :
       {&actions.EquipSlot1, &actions.EquipSlot2, &actions.EquipSlot3, &actions.EquipSlot4, &actions.EquipSlot5}) {
    if (GetButton(*action) || taken->UpdateState(tick)) return SetAction(commands, Buttons::SelectEquipSlot, index);
    ++index;
    ++taken;
  }
}

// Repeats the interaction that is being sent, for some ticks. Returns false when there is none, and in the tick after
// the last one: characters only notice a button that was up before, so the next interaction has to wait for that tick.
bool SampleUserInputSystem::ContinueAction(UserCommands& commands, uint32_t tick) {
  if (!_sentAction) return false;
  // Counts ticks, not frames. If RepeatCount() were 3, an interaction started in tick 10 would be
  // sent in 10, 11 and 12. In tick 13 the count reaches 4 and the interaction ends.
  if (tick != _lastSentTick) ++_sentCount;
  // Also set in the tick that ends the interaction. StartAction compares with it, so in the
  // example above the next one starts in tick 14 at the earliest.
  _lastSentTick = tick;
  if (_sentCount > VirtualButton::RepeatCount()) {
    _sentAction.reset();
    return false;
  }
  SetAction(commands, Buttons::Action, *_sentAction);
  commands.TargetPlayerId = _sentTargetPlayerId;
  return true;
}

bool SampleUserInputSystem::StartAction(UserCommands& commands, uint32_t tick, Weapon::Action weaponAction) {
  // The choice isn't lost when it can't start yet: it stays in _chosenAction until the weapon is
  // idle and the pause tick is over.
  if (!_chosenAction || tick == _lastSentTick || weaponAction != Weapon::Action::Idle) return false;
  // Emptied on the way, so that one choice is sent as one interaction.
  _sentAction = std::exchange(_chosenAction, std::nullopt);
  _sentTargetPlayerId = _targetPlayerId;
  // Set together with the last tick before ContinueAction is called, which would otherwise count
  // the first tick twice.
  _sentCount = 1;
  _lastSentTick = tick;
  // A finish left over from before must not end the new interaction.
  _actionFinished.SetState(false);
  return ContinueAction(commands, tick);
}

void SampleUserInputSystem::SampleMovement(UserCommands& commands, float walkSpeed) const {
  const GameplayActions& actions = _input->InputActions().Gameplay;
  const engine::Vec2 move = actions.Move.Vector();
  // The vertical axis of the stick becomes z, because movement lies in the ground plane.
  commands.Velocity = {move.x, 0, move.y};
  // Walking limits the speed and keeps the direction. With a walk speed of 0.5, a full push of (0,
  // 0, 1) becomes (0, 0, 0.5), while a push of length 0.3 stays as it is.
  if (GetButton(actions.Walk))
    commands.Velocity =
        engine::Normalize(commands.Velocity) * engine::MinFirst(engine::Length(commands.Velocity), walkSpeed);
}

void SampleUserInputSystem::SampleLook(engine::Entity character, UserCommands& commands, const InputReadback& readback,
                                       RecoilTakeover& taken) {
  const CharacterCommands& before = *GetWorld().Get<CharacterCommands>(character);
  engine::Vec2 delta = _input->InputActions().Gameplay.Look.Vector();
  engine::InputDevices& devices = engine::InputDevices::Current();
  // Remembers the device that last moved the view. If neither moves, the old answer stays, so aim
  // assist doesn't flicker between movements.
  if (devices.Find("<Mouse>/delta")->Value() != engine::Vec2()) {
    _looksWithMouse = true;
  } else if (devices.Find("<Gamepad>/rightStick")->IsPressed()) {
    _looksWithMouse = false;
  }
  // Look doesn't tell its source, so its value is compared with the stick's. Both are also equal
  // at zero, where the scaling below changes nothing.
  const bool isFromStick = delta == devices.Find("<Gamepad>/rightStick")->Value();
  const auto isSmall = [](float way) { return std::abs(way) < kControllerButtonMovementOnPressThreshold; };
  // A tap on the screen doesn't nudge the view.
  const engine::Vec2 turn{commands.LookYaw - before.PrevCommands.LookYaw,
                          commands.LookPitch - before.PrevCommands.LookPitch};
  if (devices.WasPointerPressedOrReleased() && isSmall(delta.x) && isSmall(delta.y) &&
      engine::LengthSquared(turn) < 1e-10f)
    delta = {};
  // Only while the weapon fired in the last prediction and the trigger is still held, which is why
  // the buttons are sampled before the look.
  if (readback.IsFiring && commands.Buttons.IsPressed(Buttons::Fire)) {
    TakeOver(delta.y, readback.OffsetPitch, commands.LookPitch, taken.Pitch);
    TakeOver(delta.x, readback.OffsetYaw, commands.LookYaw, taken.Yaw);
  }
  const auto& sensitivity = _preferences->InputSettings.GetCameraSensitivitySettings(
      CameraTypeOf(readback.CurrentControlModeType), readback.WeaponMagnification);
  delta = {delta.x * sensitivity.Horizontal.Value(), delta.y * sensitivity.Vertical.Value()};
  // Kept to find out below whether aim assist has changed the movement.
  const engine::Vec2 own = delta;
  // Gets the tick's duration itself, so only a movement that it leaves untouched is scaled below.
  // At 30 ticks a second the factor is 60 / 30 = 2.
  AssistAim(character, delta);
  // A stick tells how fast the view turns, not how far: the same on all devices, in degrees for 1/60 s.
  if (isFromStick && delta == own) delta = own * (60 * GetWorld().Single<net::GlobalGameTime>()->Time.TickDuration);

  // Moving up lowers the pitch. It ends at straight up and straight down: from 85, a movement of
  // -10 gives 90 and not 95.
  commands.LookPitch = core::MathUtils::Clamp(commands.LookPitch - delta.y, -90.0f, 90.0f);
  using Operation = InputReadback::CustomYawOperation;
  // While the character is being turned, the player's own horizontal movement is ignored.
  commands.LookYaw = core::RotationUtils::ClampTo360(
      readback.YawOperation == Operation::Override ? readback.CustomYaw : commands.LookYaw + delta.x);
  // The range can cross north: a yaw of 350 with an angle of 30 allows 320 to 20. The result is
  // therefore brought back into one turn.
  if (readback.YawOperation == Operation::ClampToCustomAngle)
    commands.LookYaw = core::RotationUtils::ClampTo360(
        core::RotationUtils::ClampToCustomAngle(readback.CustomYaw, readback.YawClampingAngle, commands.LookYaw));
}

bool SampleUserInputSystem::IsAimAssistEnabled() const {
  // A mouse rules out the assist only under the desktop scheme.
  return !_isTutorial && _preferences && _preferences->GameplaySettings.AimAssist.Value &&
         AimAssistController::AimAssistConfigEnabled() && !(_looksWithMouse && _input->IsDesktopSchemeEnabled());
}

void SampleUserInputSystem::AssistAim(engine::Entity character, engine::Vec2& look) {
  engine::World& world = GetWorld();
  const engine::Camera* camera = _cameras ? _cameras->MainCamera() : nullptr;
  const auto* weapon = world.Get<WeaponLink>(character);
  const auto* type = weapon ? world.Get<WeaponTypeInfo>(weapon->Value) : nullptr;
  // If anything is missing, `look` stays exactly as it was, which SampleLook's comparison relies
  // on.
  if (camera && type && IsAimAssistEnabled())
    _aimAssist->ApplyAssistInput(look, character, camera->GetTransform().WorldPose(),
                                 world.Single<net::GlobalGameTime>()->Time.TickDuration, type->AimAssistType);
}

}  // namespace battle
