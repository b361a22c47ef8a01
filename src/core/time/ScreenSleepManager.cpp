/*
 * Switches the device between staying awake and its system settings through a state machine. Each
 * Tick samples the input first and then updates the current state, which may switch to another.
 * RegisterConfigVars has to come before the first Tick, because the Normal state reads the
 * variable.
 */
#include "core/time/ScreenSleepManager.h"

#include <utility>

#include "core/config/ConfigVarManager.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

ConfigVar* _screenSleepTime;

double Now() {
  return engine::FrameClock::Get().SinceStart();
}

}  // namespace

void Describe(engine::TypeBuilder<ScreenSleepManager::State>& t) {
  using State = ScreenSleepManager::State;
  t.Value("Normal", State::Normal).Value("SystemSettings", State::SystemSettings).Value("NoSleep", State::NoSleep);
}

void ScreenSleepManager::RegisterConfigVars(ConfigVarManager& vars) {
  vars.RegisterConfigVar(_screenSleepTime,
                         {"mobile.screen_awake_time", "30",
                          "Specifies how many second should pass before switching back to system settings"});
}

ScreenSleepManager::ScreenSleepManager(Device device) : _device(std::move(device)) {
  _stateMachine.Add(
      State::Normal,
      [this] {
        // Restarts the wait, so that the full time is also granted after NoSleep, without any
        // input.
        _lastInputTime = Now();
        SetNeverSleeps(true);
      },
      [this] {
        // With a value of 30, input at 100 s keeps the screen awake until the first tick after 130
        // s.
        if (Now() - _lastInputTime > _screenSleepTime->FloatValue()) _stateMachine.SwitchTo(State::SystemSettings);
      });
  _stateMachine.Add(
      State::SystemSettings, [this] { SetNeverSleeps(false); },
      [this] {
        if (_hadInputInThisFrame) _stateMachine.SwitchTo(State::Normal);
      });
  _stateMachine.Add(State::NoSleep, [this] { SetNeverSleeps(true); });
  _stateMachine.SwitchTo(State::Normal);
}

void ScreenSleepManager::Tick() {
  _hadInputInThisFrame = _device.HasInput();
  if (_hadInputInThisFrame) _lastInputTime = Now();
  _stateMachine.Update();
}

void ScreenSleepManager::ForceNoSleep(bool value) {
  const State target = value ? State::NoSleep : State::Normal;
  // Entering Normal again would restart the wait, so repeated calls change nothing.
  if (!_stateMachine.CurrentStateIs(target)) _stateMachine.SwitchTo(target);
}

}  // namespace core
