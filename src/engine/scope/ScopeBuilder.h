#pragma once

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/scope/Scope.h"
#include "engine/tasks/TaskOwner.h"

namespace engine {

namespace detail {

// How a service is seen by the scope, whatever its class.
struct ServiceHooks {
  TaskOwner* taskOwner = nullptr;
  IInitializable* initializable = nullptr;
  IStartable* startable = nullptr;
  ITickable* tickable = nullptr;
  ILateTickable* lateTickable = nullptr;
  IDisposable* disposable = nullptr;
};

template <class T>
ServiceHooks HooksOf(void* object) {
  T* service = static_cast<T*>(object);
  if constexpr (std::is_polymorphic_v<T>) {
    return {dynamic_cast<TaskOwner*>(service),     dynamic_cast<IInitializable*>(service),
            dynamic_cast<IStartable*>(service),    dynamic_cast<ITickable*>(service),
            dynamic_cast<ILateTickable*>(service), dynamic_cast<IDisposable*>(service)};
  } else if constexpr (std::is_base_of_v<TaskOwner, T>) {
    return {service};
  } else {
    return {};
  }
}

struct Role {
  ServiceType type;
  std::function<void*(void*)> convert;  // from the service's class
};

struct Service {
  const std::type_info* type;
  ServiceHooks (*hooksOf)(void*);
  std::function<std::shared_ptr<void>(Scope&)> make;  // none for an instance
  std::vector<Role> roles;
  bool isEntryPoint = false;

  void* object = nullptr;
  std::shared_ptr<void> owned;
  ServiceHooks hooks;
  bool isBeingMade = false;
};

void AddInterfaces(Service& service, const TypeInfo& type);

}  // namespace detail

// One registration: tells under which types the service is found. At first that is its own class.
template <class T>
class Registration {
 public:
  explicit Registration(detail::Service& service) : _service(service) {}

  template <class I>
  Registration& As() {
    // A plain function here and in Single: std::function compiles once, not for every class.
    void* (*convert)(void*) = [](void* object) -> void* { return static_cast<I*>(static_cast<T*>(object)); };
    _service.roles.push_back({detail::ServiceType::Of<I>(), convert});
    return *this;
  }
  // All that the description of the class lists, inherited ones too.
  Registration& AsInterfaces() {
    static_assert(detail::ServiceType::HasDescription<T>(), "the class needs an ENGINE_TYPE of its own");
    detail::AddInterfaces(_service, T::StaticType());
    return *this;
  }
  // The same without the class itself.
  template <class I>
  Registration& OnlyAs() {
    _service.roles.clear();
    return As<I>();
  }
  Registration& OnlyAsInterfaces() {
    _service.roles.clear();
    return AsInterfaces();
  }

  // Made with the scope, and called by it as far as it implements the interfaces of EntryPoints.h.
  Registration& EntryPoint() {
    _service.isEntryPoint = true;
    return *this;
  }

 private:
  detail::Service& _service;
};

// Lists the services of a scope and makes it.
//
//   engine::ScopeBuilder b(&_parentScope);
//   b.Instance(_eventManager).AsInterfaces();
//   b.Single<AccountManager, IMetaServiceSender, IEventPublisher>().EntryPoint();
//   b.Make<MatchmakerManager>([this](engine::Scope& s) {
//     return std::make_unique<MatchmakerManager>(s.Get<IMatchmakingServiceSender>(), _sceneClock);
//   }).EntryPoint();
//   _scope = b.Build();
class ScopeBuilder {
 public:
  // The parent must live longer than the scope.
  explicit ScopeBuilder(Scope* parent = nullptr) : _parent(parent) {}

  // An object that stays its owner's.
  template <class T>
  Registration<T> Instance(T& object) {
    detail::Service& service = Add<T>(nullptr);
    service.object = &object;
    return Registration<T>(service);
  }
  // One object of the class; Dependencies are the types of the constructor's parameters, each taken by reference.
  template <class T, class... Dependencies>
  Registration<T> Single() {
    std::shared_ptr<void> (*make)(Scope&) = [](Scope& scope) -> std::shared_ptr<void> {
      return std::shared_ptr<T>(new T{scope.Get<Dependencies>()...});
    };
    return Registration<T>(Add<T>(make));
  }
  // One object, made by factory(scope), which gives a unique_ptr.
  template <class T, class Factory>
  Registration<T> Make(Factory factory) {
    return Registration<T>(Add<T>([factory = std::move(factory)](Scope& scope) -> std::shared_ptr<void> {
      return std::shared_ptr<T>(factory(scope));
    }));
  }

  void OnBuilt(std::function<void(Scope&)> callback) { _onBuilt.push_back(std::move(callback)); }

  // Once. In this order: constructs the entry points as registered, each after what it depends on; calls OnBuilt
  // callbacks; calls Initialize of all entry points, then Start of all; then they tick with the frames. What throws
  // while services are made, or in an OnBuilt callback, ends the scope and comes out here; entry points that throw
  // later are logged.
  std::unique_ptr<Scope> Build();

 private:
  template <class T>
  detail::Service& Add(std::function<std::shared_ptr<void>(Scope&)> make) {
    return Add(detail::ServiceType::Of<T>(), detail::HooksOf<T>, std::move(make));
  }
  detail::Service& Add(detail::ServiceType type, detail::ServiceHooks (*hooksOf)(void*),
                       std::function<std::shared_ptr<void>(Scope&)> make);

  Scope* _parent;
  std::vector<std::unique_ptr<detail::Service>> _services;
  std::vector<std::function<void(Scope&)>> _onBuilt;
};

}  // namespace engine
