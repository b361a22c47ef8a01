/*
 * Takes a system through its life in a world: joining, creation, updates, stops and destruction.
 * Join has to come first, since Guard reaches the world through the pointer it sets. Update checks
 * the conditions each time, and starts or stops the system when their result changes. Hooks run
 * through Guard, which logs an exception instead of passing it on.
 */
#include "engine/entity/System.h"

#include <exception>

#include "engine/base/Clock.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/EntryPoints.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("System");

}  // namespace

void System::Describe(TypeBuilder<System>& t) {
  t.Nothing();
}

bool SystemPlace::IsOn(WorldKind kind) const {
  if (kind == WorldKind::ThinClient) kind = kind | WorldKind::Client;
  return _kinds == WorldKind() || HasAny(_kinds, kind);
}

QueryBuilder System::NewQuery() const {
  return _world->NewQuery();
}

void System::Join(World& world) {
  _world = &world;
  for (const ComponentType* type : _place._required) _conditions.push_back(world.QueryFor(*type));
}

void System::Create() {
  Guard(&System::OnCreate);
}

void System::Update() {
  if (!CanRun()) return Stop();
  if (!_isRunning) {
    // Set before OnStart, so that a failed start isn't repeated and a stop still follows it.
    _isRunning = true;
    Guard(&System::OnStart);
  }
  if (_isMeasured) _lastStart = CurrentClock().Nanoseconds();
  Guard(&System::RunUpdate);
  if (_isMeasured) _lastEnd = CurrentClock().Nanoseconds();
}

void System::Stop() {
  if (std::exchange(_isRunning, false)) Guard(&System::RunStop);
}

void System::Destroy() {
  Stop();
  Guard(&System::OnDestroy);
}

bool System::CanRun() const {
  return _isEnabled && (_hasServices || !_place._needsServices) &&
         std::none_of(_conditions.begin(), _conditions.end(), [](const EntityQuery& query) { return query.IsEmpty(); });
}

void System::Inject(Scope& scope) {
  auto* injectable = dynamic_cast<IInjectable*>(this);
  if (!injectable) return;
  injectable->InjectFrom(scope);
  _hasServices = true;
}

// A group runs its members inside its own hook, so the outer system is put back after each call.
// World::LogStepFailure reads _running to name the system at work.
void System::Guard(void (System::*hook)()) {
  System* outer = std::exchange(_world->_running, this);
  try {
    (this->*hook)();
  } catch (...) {
    kLog.Error(std::current_exception(), "{System} failed (World={World})", GetType().Name(), _world->Name());
  }
  _world->_running = outer;
}

}  // namespace engine
