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

// What the nodes of session scripts find around them: services of the session's scope, given to nodes that are an
// engine::IInjectable, and those registered here. The battle session and the event bus are; libraries above this one
// add their own.
class SessionServerScriptingContext final : public core::IBehaviorTreeContext {
 public:
  SessionServerScriptingContext(engine::Scope& container, BattleSession& battleSession,
                                core::EventManager& eventManager);

  float GetTickRate() const override { return 30; }
  float GetTimeSinceStartup() const override;
  engine::Random& GetRandomizer() override { return _random; }
  void InitializeDependencies(core::AbstractNode& node) override;

  // Throws when there is one of that type. Null stands for a service that this session does without.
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
