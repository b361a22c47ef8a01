/*
 * Turns registrations into service records, and hands them to a new scope that starts itself. Add
 * gives each record its own class as the first role; AddInterfaces appends one for each described
 * interface.
 */
#include "engine/scope/ScopeBuilder.h"

namespace engine {

// Described interfaces are always looked for by their descriptions, so the compiler's name can stay the class's.
void detail::AddInterfaces(Service& service, const TypeInfo& type) {
  for (const TypeInfo* interface : type.Interfaces())
    service.roles.push_back(
        {{service.type, interface}, [&type, interface](void* object) { return type.Cast(object, *interface); }});
}

detail::Service& ScopeBuilder::Add(detail::ServiceType type, detail::ServiceHooks (*hooksOf)(void*),
                                   std::function<std::shared_ptr<void>(Scope&)> make) {
  auto service = std::make_unique<detail::Service>();
  service->type = type.type;
  service->hooksOf = hooksOf;
  service->make = std::move(make);
  service->roles.push_back({type, [](void* object) { return object; }});
  // The record has its own allocation, so the returned reference survives growth of the vector.
  return *_services.emplace_back(std::move(service));
}

std::unique_ptr<Scope> ScopeBuilder::Build() {
  // Owned before Start runs, so an exception there ends the services already made.
  std::unique_ptr<Scope> scope(new Scope(_parent, std::move(_services)));
  scope->Start(_onBuilt);
  return scope;
}

}  // namespace engine
