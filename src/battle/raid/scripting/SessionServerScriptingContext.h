#pragma once

#include <type_traits>
#include <typeindex>
#include <typeinfo>
#include <unordered_map>

#include "core/scripting/IBehaviorTreeContext.h"
#include "engine/base/Random.h"

namespace core {
class EventManager;
}
namespace engine {
class Scope;
}

namespace battle {

class BattleSession;

// Gives the nodes of session scripts their services: those of the session's scope, for nodes that are an
// engine::IInjectable, and services that are registered here. The battle session and the event bus are registered;
// libraries above this one register further ones.
class SessionServerScriptingContext final : public core::IBehaviorTreeContext {
 public:
  SessionServerScriptingContext(engine::Scope& container, BattleSession& battleSession,
                                core::EventManager& eventManager);

  float GetTickRate() const override { return 30; }
  float GetTimeSinceStartup() const override;
  engine::Random& GetRandomizer() override { return _random; }
  void InitializeDependencies(core::AbstractNode& node) override;

  // Throws when a service of that type is registered already. Null stands for a service that this session lacks.
  template <class T>
  void RegisterInstance(T* instance) {
    RegisterInstance(typeid(T), const_cast<std::remove_const_t<T>*>(instance));
  }
  void RegisterInstance(const std::type_info& type, void* instance);

 protected:
  void* FindInstance(const std::type_info& type) const override;

 private:
  engine::Scope& _container;
  std::unordered_map<std::type_index, void*> _singletonList;
  engine::Random _random;
};

}  // namespace battle
