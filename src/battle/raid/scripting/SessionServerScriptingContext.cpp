/*
 * Serves script nodes in two ways: InitializeDependencies injects from the session's scope, and
 * FindInstance answers lookups by type from a table that RegisterInstance fills. The table stores
 * untyped pointers and owns none of them, so each service must outlive its use by the scripts.
 */
#include "battle/raid/scripting/SessionServerScriptingContext.h"

#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "core/random/RandomUtils.h"
#include "core/scripting/AbstractNode.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/log/ReadableName.h"
#include "engine/process/FrameClock.h"
#include "engine/scope/Scope.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("SessionServerScriptingContext");

SessionServerScriptingContext::SessionServerScriptingContext(engine::Scope& container, BattleSession& battleSession,
                                                             core::EventManager& eventManager)
    : _container(container), _random(core::RandomUtils::CreateRandom()) {
  RegisterInstance(&battleSession);
  RegisterInstance(&eventManager);
}

float SessionServerScriptingContext::GetTimeSinceStartup() const {
  return static_cast<float>(engine::FrameClock::Get().SinceStart());
}

void SessionServerScriptingContext::InitializeDependencies(core::AbstractNode& node) {
  if (auto* injectable = dynamic_cast<engine::IInjectable*>(&node)) _container.Inject(*injectable);
}

// The key is the exact type: a service registered as a base class isn't found under its derived
// class. On a duplicate, emplace keeps the first entry and the call throws.
void SessionServerScriptingContext::RegisterInstance(const std::type_info& type, void* instance) {
  if (!_singletonList.emplace(type, instance).second)
    throw engine::Argument("Scripts have a " + engine::SimpleClassName(type) + " already");
}

void* SessionServerScriptingContext::FindInstance(const std::type_info& type) const {
  const auto found = _singletonList.find(type);
  // An entry registered as null is returned without a message, unlike a type that was not
  // registered.
  if (found != _singletonList.end()) return found->second;
  kLog.Error("Can't find singleton of type (singletonType={Type})", engine::SimpleClassName(type));
  return nullptr;
}

}  // namespace battle
