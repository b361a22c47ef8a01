/*
 * Finds services through a chain of scopes, makes them on demand, and drives the entry points
 * among them. Find and ForEach pick a service by its roles and let Make construct it in the scope
 * that registered it. CallEntryPoints runs Initialize, Start and the ticks, and counts in _entered
 * how many such calls are active. Dispose and the deleter look at that count: above zero they only
 * set a flag, and the last call to leave does the work.
 */
#include "engine/scope/Scope.h"

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/log/ReadableName.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/ScopeBuilder.h"

namespace engine {

using detail::Service;

namespace {

const Logger kLog = Logger::Get("Scope");

const detail::Role* FindRole(const Service& service, const detail::ServiceType& type) {
  for (const detail::Role& role : service.roles)
    if (role.type == type) return &role;
  return nullptr;
}

template <class Interface>
void Call(const char* what, const Service& service, Interface& part, void (Interface::*method)()) {
  try {
    (part.*method)();
  } catch (...) {
    kLog.Error(std::current_exception(), "{Method} of {Service} failed", what, SimpleClassName(*service.type));
  }
}

}  // namespace

bool detail::ServiceType::operator==(const ServiceType& other) const {
  // The std::type_info is compared by value when either side has no description, as one type may
  // have several type_info objects.
  return info && other.info ? info == other.info : *type == *other.type;
}

Scope::Scope(Scope* parent, std::vector<std::unique_ptr<Service>> services)
    : _parent(parent), _services(std::move(services)) {
  if (FrameHost* host = FrameHost::Current()) {
    _tick = host->Attach(FrameStep::Tick, "Scope", [this] { Tick(); });
    _lateTick = host->Attach(FrameStep::LateTick, "Scope", [this] { LateTick(); });
  }
}

Scope::~Scope() {
  EndServices();
}

// --- Finding and making services

void* Scope::Find(const detail::ServiceType& type, bool isNeeded) {
  // The nearest scope wins, and in it the last registration. Make runs on the scope that was
  // found, so a parent's service never gets dependencies from the child that asked for it.
  for (Scope* scope = this; scope; scope = scope->_parent)
    for (auto service = scope->_services.rbegin(); service != scope->_services.rend(); ++service)
      if (const detail::Role* role = FindRole(**service, type)) return role->convert(scope->Make(**service));
  if (isNeeded) throw KeyNotFound(SimpleClassName(*type.type));
  return nullptr;
}

void Scope::ForEach(const detail::ServiceType& type, bool withParents, const std::function<void(void*)>& visit) {
  if (withParents && _parent) _parent->ForEach(type, true, visit);
  for (const auto& service : _services)
    if (const detail::Role* role = FindRole(*service, type)) visit(role->convert(Make(*service)));
}

void* Scope::Make(Service& service) {
  // Instances have their object from the start, so they never get as far as _made, and the scope
  // neither disposes nor destroys them.
  if (service.object) return service.object;
  // If A's factory gets B and B's factory gets A, the second request for A ends here instead of
  // recursing.
  if (service.isBeingMade) throw InvalidOperation(SimpleClassName(*service.type) + " needs itself to be made.");
  if (_phase == Phase::Ended) throw InvalidOperation("The scope of " + SimpleClassName(*service.type) + " has ended.");
  service.isBeingMade = true;
  ScopeGuard made([&] { service.isBeingMade = false; });
  service.owned = service.make(*this);
  if (!service.owned) throw InvalidOperation("The factory of " + SimpleClassName(*service.type) + " made nothing.");
  service.object = service.owned.get();
  service.hooks = service.hooksOf(service.object);
  // Added after the factory has returned, so dependencies stand before their users, and the
  // reverse order ends users first.
  _made.push_back(&service);
  return service.object;
}

// --- Entry points

void Scope::Start(const std::vector<std::function<void(Scope&)>>& onBuilt) {
  // Make fills the hooks only of services that it constructs; an instance gets them here.
  for (const auto& service : _services)
    if (service->isEntryPoint) service->hooks = service->hooksOf(Make(*service));
  for (const auto& callback : onBuilt) callback(*this);
  CallEntryPoints("Initialize", &detail::ServiceHooks::initializable, &IInitializable::Initialize);
  CallEntryPoints("Start", &detail::ServiceHooks::startable, &IStartable::Start);
  // An Initialize or Start may have disposed the scope, which then has to stay Ended.
  if (_phase == Phase::Building) _phase = Phase::Running;
}

void Scope::Tick() {
  if (_phase == Phase::Running) CallEntryPoints("Tick", &detail::ServiceHooks::tickable, &ITickable::Tick);
}

void Scope::LateTick() {
  if (_phase == Phase::Running)
    CallEntryPoints("LateTick", &detail::ServiceHooks::lateTickable, &ILateTickable::LateTick);
}

// Calls an operation of all entry points. The scope may be gone when this function returns.
template <class Interface>
void Scope::CallEntryPoints(const char* what, Interface* detail::ServiceHooks::*hook, void (Interface::*method)()) {
  // Parents are counted too, because an entry point may dispose or delete a parent whose services
  // are still in use here.
  for (Scope* scope = this; scope; scope = scope->_parent) ++scope->_entered;
  for (const auto& service : _services) {
    if (_disposeOnLeave || _deleteOnLeave) break;
    Interface* entryPoint = service->isEntryPoint ? service->hooks.*hook : nullptr;
    if (entryPoint) Call(what, *service, *entryPoint, method);
  }
  for (Scope* scope = this; scope;) {
    // Read before the scope can be deleted. The first pass may delete this, so nothing after it
    // may use a member.
    Scope* parent = scope->_parent;
    if (--scope->_entered == 0) {
      if (scope->_deleteOnLeave) {
        delete scope;
      } else if (scope->_disposeOnLeave) {
        scope->EndServices();
      }
    }
    scope = parent;
  }
}

// --- Disposal

void Scope::Dispose() {
  if (_entered > 0) {
    _disposeOnLeave = true;
  } else {
    EndServices();
  }
}

// Disposes all services before it destroys the first, because they may still use each other.
void Scope::EndServices() {
  if (_phase == Phase::Ended) return;
  // Set before anything else: a nested Dispose returns at once, and Make constructs nothing more,
  // so _made can't grow while the loops below run through it.
  _phase = Phase::Ended;
  _tick.End();
  _lateTick.End();
  const auto endTasks = [](Service& service) {
    if (service.hooks.taskOwner) service.hooks.taskOwner->EndTasks();
  };
  for (auto service = _made.rbegin(); service != _made.rend(); ++service) endTasks(**service);
  for (auto service = _made.rbegin(); service != _made.rend(); ++service)
    if (IDisposable* disposable = (*service)->hooks.disposable)
      Call("Dispose", **service, *disposable, &IDisposable::Dispose);
  for (; !_made.empty(); _made.pop_back()) {
    endTasks(*_made.back());  // tasks that a Dispose began
    // Cleared before the destruction, so that a destructor asking for this service gets an
    // exception and not a dying object.
    _made.back()->object = nullptr;
    _made.back()->owned.reset();
  }
}

}  // namespace engine

void std::default_delete<engine::Scope>::operator()(engine::Scope* scope) const {
  if (scope->_entered > 0) {
    // The unique_ptr is already giving up the scope, so from here on CallEntryPoints is
    // responsible for deleting it.
    scope->_deleteOnLeave = true;
  } else {
    delete scope;
  }
}
