/*
 * Joins the entities, systems and clock of one world, and drives its frames. Update limits the
 * time step, decides whether a server has ticks due, and runs the groups in order: receive,
 * initialization, simulation and presentation. A server plays the simulation once for each tick,
 * with a time of its own pushed for it; other worlds play it once a frame. Work that would pull
 * systems or the world away from under a running update waits until its end.
 */
#include "engine/entity/World.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/TickRate.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/WorldSystems.h"
#include "engine/entity/Worlds.h"
#include "engine/log/Log.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("World");

template <class T>
T& Needed(T* part, const char* what, const std::string& world) {
  if (!part) throw InvalidOperation("World " + world + " has no " + what);
  return *part;
}

// Without a TickRate in the world, the defaults apply; values of 0 are replaced as well, so
// callers can divide by the rate.
TickRate RateOf(World& world) {
  const TickRate* settings = world.Single<TickRate>();
  return settings ? settings->Resolved() : TickRate().Resolved();
}

}  // namespace

World::World(std::string name, uint32_t number, WorldKind kind, const SystemRegistry& registry)
    : _name(std::move(name)), _number(number), _kind(kind), _times(1), _systems(std::make_unique<WorldSystems>(*this)) {
  // Set before the systems are made, so that they can find the rate from their creation on.
  if (IsClient()) SetSingle(TickRate{});
  _systems->Create(registry);
}

// The systems go first, while the network and physics that their last hooks may use still exist.
World::~World() {
  _systems.reset();
  _net.reset();
  _physics.reset();
}

Entity World::Instantiate(Entity source) {
  if (!Exists(source)) return {};
  const Entity copy = _entities.Reserve();
  CopyTo(copy, source);
  return copy;
}

// Copies the source and its linked entities in two passes: first the components, then the entities
// named in them. If the source is gone, the reserved entity is given back.
void World::CopyTo(Entity reserved, Entity source) {
  if (!Exists(source)) return _entities.Free(reserved);
  // Borrows the list for its memory, and gives it back at the end.
  std::vector<std::pair<Entity, Entity>> copies = std::exchange(_copies, {});
  // The source is always the first pair. Its own list may name it too, so the loop below skips it
  // to avoid a second copy.
  copies.emplace_back(source, reserved);
  if (const auto* members = Get<LinkedEntities>(source))
    for (const LinkedEntity& member : *members)
      if (member.value != source && Exists(member.value)) copies.emplace_back(member.value, _entities.Reserve());

  for (const auto& [original, copy] : copies) {
    _entities.Begin(copy);
    for (const ComponentType* type : _entities.TypesOf(original)) {
      // Only the source loses its parent. Linked entities keep theirs, which the next pass turns
      // to the copy.
      const bool staysBehind = type == &componentType<IsTemplate> ||
                               (type == &componentType<Parent> && original == source) || !type->CanCopy();
      if (!staysBehind) _entities.Copy(copy, original, *type);
    }
  }
  // Runs when all copies have their components. If 5 and its child 6 are copied to 9 and 10, the
  // parent of 10 changes from 5 to 9. An entity outside the set stays as it is, so copies can
  // share it.
  for (const auto& [original, copy] : copies)
    for (const ComponentType* type : _entities.TypesOf(copy))
      type->EachEntity(_entities.Find(copy, *type), [&](Entity& named) {
        const auto known = std::find_if(copies.begin(), copies.end(), [&](auto& pair) { return pair.first == named; });
        if (known != copies.end()) named = known->second;
      });
  copies.clear();
  _copies = std::move(copies);
}

// The list is moved out first, because it is destroyed with its entity. Lists may name their own
// entity or each other: an entity that is already gone has its list read no more, which ends the
// recursion.
void World::Destroy(Entity entity) {
  LinkedEntities members;
  if (auto* linked = Exists(entity) ? Get<LinkedEntities>(entity) : nullptr) members = std::move(*linked);
  _entities.Destroy(entity);
  for (const LinkedEntity& member : members) Destroy(member.value);
}

void World::DestroyAll(const EntityQuery& query) {
  Each(query, [&](Entity entity) { Destroy(entity); });
}

// Makes the query for a type at the first request and keeps it under the type's number. The term
// is added directly, as the type is known only at run time here.
const EntityQuery& World::QueryFor(const ComponentType& type) {
  const uint32_t number = type.Number();
  if (number >= _queries.size()) _queries.resize(number + 1);
  if (!_queries[number].IsValid()) {
    QueryBuilder builder = NewQuery();
    builder._terms.all.push_back(&type);
    _queries[number] = builder;
  }
  return _queries[number];
}

void* World::FindSingle(const ComponentType& type) {
  return _entities.Find(QueryFor(type).Only(), type);
}

// Reuses the entity that already has the component, so that setting a value again doesn't make a
// second holder.
void* World::PutSingle(const ComponentType& type, void* value) {
  const Entity holder = QueryFor(type).First();
  return _entities.Add(holder ? holder : Create(), type, value);
}

CommandBuffer& World::Commands(Point point) {
  return Needed(_systems->PointAt(point), "such point", _name).Commands();
}

void World::AddSystem(std::unique_ptr<System> system, void (*place)(SystemPlace&)) {
  _systems->Add(std::move(system), place);
}

System* World::FindSystem(const TypeInfo& type) const {
  return _systems->Find(type);
}

// During an update the system's memory has to stay, since its own code or a group's walk may still
// be using it. Update frees it at the end.
void World::Destroy(System& system) {
  _systems->Destroy(system);
  if (!_isUpdating) _systems->FreeEnded();
}

void World::EachSystem(FunctionRef<void(System&)> visit) {
  for (System* system : _systems->All()) visit(*system);
}

// Disabled systems are passed over, and get their services only if Inject is called again after
// they are enabled.
void World::Inject(Scope& scope) {
  EachSystem([&](System& system) {
    if (system.IsEnabled()) system.Inject(scope);
  });
}

SystemGroup& World::Initialization() {
  return _systems->Initialization();
}
SystemGroup& World::Simulation() {
  return _systems->Simulation();
}
SystemGroup& World::Presentation() {
  return Needed(_systems->Presentation(), "presentation", _name);
}
engine::Physics& World::Physics() const {
  return Needed(_physics.get(), "physics", _name);
}
engine::Net& World::Net() const {
  return Needed(_net.get(), "network", _name);
}

void World::Update(double seconds) {
  if (std::exchange(_isUpdating, true)) throw InvalidOperation("World " + _name + " is being updated");
  const double step = std::min<double>(seconds, _maxDelta);
  // A server does nothing in frames without a tick. While its simulation is off there are no ticks, but it still has to
  // receive in every frame: else its connections would be lost.
  const bool hasTicks = IsServer() && _systems->Simulation().IsEnabled();
  const int ticks = hasTicks ? TakeDueTicks(step) : 0;
  // Collects the time of frames that a server skips, so that the next delta covers them. At 60
  // ticks per second and frames of 8 ms, the first frame has no tick, and the second runs with a
  // delta of 16 ms.
  _waited += step;
  _times.front().elapsed += step;
  if (!hasTicks || ticks > 0) {
    _times.front().delta = static_cast<float>(std::exchange(_waited, 0));
    _systems->Receive().Update();
    _systems->Initialization().Update();
    if (hasTicks) {
      PlayTicks(ticks);
    } else {
      _systems->Simulation().Update();
    }
  }
  if (HasPresentation()) _systems->Presentation()->Update();
  // Cleared before the cleanup, so that a call to Dispose or Destroy from there on acts at once.
  _isUpdating = false;
  _systems->FreeEnded();
  // Stays last: nothing of the world is used after this call.
  if (_isEnding) Worlds::End(*this);
}

int World::TakeDueTicks(double step) {
  // Seconds by which a frame may come early and still get its tick.
  constexpr double kTolerance = 0.001;
  const TickRate rate = RateOf(*this);
  _owed += step;
  const double due = std::floor((_owed + kTolerance) / rate.Interval());
  // Takes off all due ticks, even those above the limit, so that a slow server doesn't fall
  // further behind. A step of 0.1 s at 60 ticks per second makes 6 due; by default 4 are played
  // and 2 are lost. The tolerance can leave a debt just below zero, which the next frame makes up
  // for.
  _owed -= due * rate.Interval();
  return std::min(static_cast<int>(due), rate.maxStepsPerFrame);
}

void World::PlayTicks(int count) {
  const double interval = RateOf(*this).Interval();
  for (int left = count - 1; left >= 0; --left) {
    // Update has already received for the first tick.
    if (left + 1 < count) _systems->Receive().Update();
    ++_tick;
    // The last tick ends where the unspent time begins, and earlier ones lie whole intervals
    // before it. With 1.05 s elapsed, 0.05 s owed and an interval of 0.1 s, two ticks get the
    // times 0.9 and 1.0.
    PushTime({_times.front().elapsed - _owed - left * interval, static_cast<float>(interval)});
    _systems->Simulation().Update();
    PopTime();
  }
}

// Logs at most one failure in ten seconds for each system, so that a fault in many entities
// doesn't flood the log. Walks outside a system share one such time in the world.
void World::LogStepFailure(Entity entity, const std::exception_ptr& exception) {
  constexpr int64_t kQuiet = 10'000'000'000;
  int64_t& quietUntil = _running ? _running->_quietUntil : _quietUntil;
  const int64_t now = CurrentClock().Nanoseconds();
  if (now < quietUntil) return;
  quietUntil = now + kQuiet;
  kLog.Error(exception, "{System} failed for an entity (World={World};Entity={Index}:{Version})",
             _running ? _running->GetType().Name() : "A walk", _name, entity.index, entity.version);
}

void World::Dispose() {
  if (_isUpdating) {
    _isEnding = true;
  } else {
    Worlds::End(*this);
  }
}

}  // namespace engine
