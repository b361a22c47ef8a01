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

// The interfaces of a service that the scope uses, independent of its class.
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
  std::function<void*(void*)> convert;  // converts from the service's class
};

struct Service {
  const std::type_info* type;
  ServiceHooks (*hooksOf)(void*);
  std::function<std::shared_ptr<void>(Scope&)> make;  // empty for an instance
  std::vector<Role> roles;
  bool isEntryPoint = false;

  void* object = nullptr;
  std::shared_ptr<void> owned;
  ServiceHooks hooks;
  bool isBeingMade = false;
};

void AddInterfaces(Service& service, const TypeInfo& type);

}  // namespace detail

// A registered service, with the types under which it can be found. Initially that is only its own class.
template <class T>
class Registration {
 public:
  explicit Registration(detail::Service& service) : _service(service) {}

  template <class I>
  Registration& As() {
    // Uses plain functions here and in Single, so that std::function isn't compiled for every class.
    void* (*convert)(void*) = [](void* object) -> void* { return static_cast<I*>(static_cast<T*>(object)); };
    _service.roles.push_back({detail::ServiceType::Of<I>(), convert});
    return *this;
  }
  // Adds all interfaces in the class's description, including inherited ones.
  Registration& AsInterfaces() {
    static_assert(detail::ServiceType::HasDescription<T>(), "the class needs an ENGINE_TYPE of its own");
    detail::AddInterfaces(_service, T::StaticType());
    return *this;
  }
  // Adds an interface and removes the class itself.
  template <class I>
  Registration& OnlyAs() {
    _service.roles.clear();
    return As<I>();
  }
  Registration& OnlyAsInterfaces() {
    _service.roles.clear();
    return AsInterfaces();
  }

  // Makes the service together with the scope, which calls the functions of EntryPoints.h that it implements.
  Registration& EntryPoint() {
    _service.isEntryPoint = true;
    return *this;
  }

 private:
  detail::Service& _service;
};

// Collects the services of a scope, and makes the scope.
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
  // The parent has to outlive the scope.
  explicit ScopeBuilder(Scope* parent = nullptr) : _parent(parent) {}

  // Registers an existing object, which the scope doesn't own.
  template <class T>
  Registration<T> Instance(T& object) {
    detail::Service& service = Add<T>(nullptr);
    service.object = &object;
    return Registration<T>(service);
  }
  // Registers a class with a single object. Dependencies are the types of its constructor's reference parameters.
  template <class T, class... Dependencies>
  Registration<T> Single() {
    std::shared_ptr<void> (*make)(Scope&) = [](Scope& scope) -> std::shared_ptr<void> {
      return std::shared_ptr<T>(new T{scope.Get<Dependencies>()...});
    };
    return Registration<T>(Add<T>(make));
  }
  // Registers a single object, made by factory(scope), which returns a unique_ptr.
  template <class T, class Factory>
  Registration<T> Make(Factory factory) {
    return Registration<T>(Add<T>([factory = std::move(factory)](Scope& scope) -> std::shared_ptr<void> {
      return std::shared_ptr<T>(factory(scope));
    }));
  }

  void OnBuilt(std::function<void(Scope&)> callback) { _onBuilt.push_back(std::move(callback)); }

  // Call it once. Constructs the entry points in the order of registration, each after its dependencies; calls the
  // OnBuilt callbacks; calls Initialize on all entry points, then Start; from then on they tick in each frame. An
  // exception during the construction or in an OnBuilt callback destroys the scope and is thrown here; later ones are
  // logged.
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
