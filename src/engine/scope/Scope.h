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

// Names a type in a scope: by its description when it has one of its own, else by the compiler's.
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
  // False for a class that only inherits its base's.
  template <class T>
  static constexpr bool HasDescription() {
    return requires {
      requires std::is_same_v<decltype(&T::GetType), const TypeInfo& (T::*)() const>;
    };
  }
  bool operator==(const ServiceType& other) const;
};

}  // namespace detail

// The services of one part of the program, and their lifetime. A scope sees its own services and those of its parents,
// never those of a sibling. ScopeBuilder.h tells how one is made. Main thread only.
//
// A service is made when it is first asked for, and belongs to the scope that registered it: it gets its own
// dependencies from there and ends with that scope.
class Scope {
 public:
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;

  // The last registration of T in the nearest scope that has one. Throws when there is none, or when making the service
  // asks for itself.
  template <class T>
  T& Get() {
    return *static_cast<T*>(Find(detail::ServiceType::Of<T>(), true));
  }
  // Null when nobody registered T.
  template <class T>
  T* TryGet() {
    return static_cast<T*>(Find(detail::ServiceType::Of<T>(), false));
  }
  // Every T in order of registration, those of the parents first.
  template <class T>
  std::vector<T*> GetAll() {
    return Collect<T>(true);
  }
  // The same without the parents.
  template <class T>
  std::vector<T*> GetOwn() {
    return Collect<T>(false);
  }

  // Gives an object that the scope hasn't made what it needs.
  void Inject(IInjectable& target) { target.InjectFrom(*this); }

  // Ends the scope: no more ticks; tasks of its services end; then every service that it made is disposed and after
  // that destroyed, the last made first. What throws is logged. The end of the unique_ptr does the same. Called within
  // a tick of this scope or of one below it, both take effect after that tick.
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
  std::vector<std::unique_ptr<detail::Service>> _services;  // as registered
  std::vector<detail::Service*> _made;                      // as constructed
  Subscription _tick;
  Subscription _lateTick;
  Phase _phase = Phase::Building;
  int _entered = 0;  // calls of entry points under way, here and below
  bool _disposeOnLeave = false;
  bool _deleteOnLeave = false;
};

}  // namespace engine

// The end of a scope may come from one of its own ticks.
template <>
struct std::default_delete<engine::Scope> {
  void operator()(engine::Scope* scope) const;
};
