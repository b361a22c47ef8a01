#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scope/EntryPoints.h"
#include "engine/types/TypeInfo.h"

namespace engine {

namespace detail {
struct Service;
struct ServiceHooks;

// Identifies a type in a scope: by its own description if it has one, otherwise by its std::type_info.
struct ServiceType {
  const std::type_info* type;
  const TypeInfo* info;

  template <class T>
  static ServiceType Of() {
    if constexpr (HasDescription<T>()) {
      return {&typeid(T), &T::StaticType()};
    } else {
      return {&typeid(T), nullptr};
    }
  }
  // False for a class that only inherits the description of its base.
  template <class T>
  static constexpr bool HasDescription() {
    return requires {
      requires std::is_same_v<decltype(&T::GetType), const TypeInfo& (T::*)() const>;
    };
  }
  bool operator==(const ServiceType& other) const;
};

}  // namespace detail

// The services of one part of the program, with their lifetimes. A scope finds its own services and those of its
// parents, but not those of siblings. ScopeBuilder.h makes scopes. Main thread only.
//
// A service is made at its first use, and owned by the scope that has registered it: it gets its dependencies from that
// scope, and is destroyed with it.
class Scope {
 public:
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;

  // Returns the last registration of T in the nearest scope that has one. Throws when there is none, and for circular
  // dependencies.
  template <class T>
  T& Get() {
    return *static_cast<T*>(Find(detail::ServiceType::Of<T>(), true));
  }
  // Sets each pointer to the service of its type: scope.Get(_uiManager, _eventManager).
  template <class... T>
  requires(sizeof...(T) > 0) void Get(T*&... services) { ((services = &Get<std::remove_const_t<T>>()), ...); }
  // Null when T isn't registered.
  template <class T>
  T* TryGet() {
    return static_cast<T*>(Find(detail::ServiceType::Of<T>(), false));
  }
  // All services of type T in the order of registration. Those of the parents come first.
  template <class T>
  std::vector<T*> GetAll() {
    return Collect<T>(true);
  }
  // All services of type T in this scope, without its parents.
  template <class T>
  std::vector<T*> GetOwn() {
    return Collect<T>(false);
  }

  // Gives services to an object that the scope hasn't made.
  void Inject(IInjectable& target) { target.InjectFrom(*this); }

  // Ends the scope: first its ticks and the tasks of its services, then disposes every service that it has made, and
  // destroys them, in reverse order. Exceptions are logged. Destroying the unique_ptr has the same effect. During a
  // tick of this scope, or of one below, both wait until the end of the tick.
  void Dispose();

 private:
  friend class ScopeBuilder;
  friend struct std::default_delete<Scope>;

  Scope(Scope* parent, std::vector<std::unique_ptr<detail::Service>> services);
  ~Scope();

  void Start(const std::vector<std::function<void(Scope&)>>& onBuilt);
  void* Find(const detail::ServiceType& type, bool isNeeded);
  void* Make(detail::Service& service);
  void ForEach(const detail::ServiceType& type, bool withParents, const std::function<void(void*)>& visit);
  template <class T>
  std::vector<T*> Collect(bool withParents) {
    std::vector<T*> services;
    ForEach(detail::ServiceType::Of<T>(), withParents,
            [&](void* service) { services.push_back(static_cast<T*>(service)); });
    return services;
  }

  void Tick();
  void LateTick();
  template <class Interface>
  void CallEntryPoints(const char* what, Interface* detail::ServiceHooks::*hook, void (Interface::*method)());
  void EndServices();

  enum class Phase : uint8_t { Building, Running, Ended };

  Scope* _parent;
  std::vector<std::unique_ptr<detail::Service>> _services;  // in the order of registration
  std::vector<detail::Service*> _made;                      // in the order of construction
  Subscription _tick;
  Subscription _lateTick;
  Phase _phase = Phase::Building;
  int _entered = 0;  // running calls of entry points in this scope and those below
  bool _disposeOnLeave = false;
  bool _deleteOnLeave = false;
};

}  // namespace engine

// A scope may be destroyed by one of its own ticks.
template <>
struct std::default_delete<engine::Scope> {
  void operator()(engine::Scope* scope) const;
};
