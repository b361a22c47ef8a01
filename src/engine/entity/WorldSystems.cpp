/*
 * Chooses, creates, finds and ends the systems of one world. Create asks SystemChoice which
 * registered systems the world gets, makes them all, puts them into their groups and notes the
 * root groups and command points; only then does it run Create of each system. Systems added later
 * go through Add, which leaves the group to the caller. Destroyed systems move to a second list,
 * where they stay until FreeEnded.
 */
#include "engine/entity/WorldSystems.h"

#include <algorithm>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("World");

// Registers the systems that every world starts with.
void RegisterBasicSystems(SystemRegistry& r) {
  r.Add<ReceiveGroup, InitializationGroup, SimulationGroup, PresentationGroup>();
  r.Add<InputGroup, FixedStepGroup, TransformGroup, LateSimulationGroup>();
  r.Add<BeginInitializationPoint, EndInitializationPoint, BeginSimulationPoint, EndSimulationPoint, EndFixedStepPoint,
        BeginPresentationPoint>();
  r.Add<TransformSystem>();
}

bool IsRoot(const TypeInfo& type) {
  return &type == &ReceiveGroup::StaticType() || &type == &InitializationGroup::StaticType() ||
         &type == &SimulationGroup::StaticType() || &type == &PresentationGroup::StaticType();
}

}  // namespace

// Decides which registered systems a world gets: systems for its kind of world whose groups it has, too.
class SystemChoice {
 public:
  SystemChoice(const World& world, const SystemRegistry& registry) : _world(world) {
    SystemRegistry basic;
    RegisterBasicSystems(basic);
    // Basic systems come first: the check of neighbours below starts after them, and Each passes
    // them on before the others.
    for (const SystemRegistry* source : {&std::as_const(basic), &registry})
      for (const SystemRegistry::Entry& entry : source->Entries()) {
        Candidate& candidate = _candidates.emplace_back(Candidate{entry, {}, false, false});
        entry.place(candidate.place);
      }
    // Needs a loop of its own, since pointers to candidates would break while the vector still
    // grows.
    for (Candidate& candidate : _candidates) {
      _byName.emplace(candidate.entry.type->Name(), &candidate);
      for (const TypeInfo* type = candidate.entry.type; type; type = type->Base()) _neighbours.insert(type->Name());
    }
    // Basic systems aren't checked: they have places by systems that some programs lack.
    for (size_t i = basic.Entries().size(); i < _candidates.size(); ++i) CheckNeighbours(_candidates[i]);
  }

  template <class F>
  void Each(F make) {
    for (Candidate& candidate : _candidates)
      if (IsWanted(candidate)) make(candidate.entry, candidate.place);
  }

 private:
  struct Candidate {
    SystemRegistry::Entry entry;
    SystemPlace place;
    bool isDecided, isWanted;
  };

  // Follows the groups upwards and keeps the answer. A candidate counts as decided, with the
  // answer no, before its group is asked, so that a circle ends: with A in B and B in A, neither
  // is wanted.
  bool IsWanted(Candidate& candidate) {
    if (std::exchange(candidate.isDecided, true)) return candidate.isWanted;
    const TypeInfo& type = *candidate.entry.type;
    if (IsRoot(type)) {
      // Without presentation, this group is left out, and the systems in it follow without an
      // error.
      candidate.isWanted = &type != &PresentationGroup::StaticType() || _world.HasPresentation();
    } else if (candidate.place.IsOn(_world.Kind()) && !candidate.place._isByHand) {
      const auto group = _byName.find(candidate.place._group);
      if (group == _byName.end())
        kLog.Error("{System} has no place: there is no {Group}", type.Name(), candidate.place._group);
      else
        candidate.isWanted = IsWanted(*group->second);
    }
    return candidate.isWanted;
  }

  // Logs neighbours that don't exist. Sorting passes over unknown names: a misspelt one would leave the order to
  // chance.
  void CheckNeighbours(const Candidate& candidate) const {
    for (const auto* names : {&candidate.place._before, &candidate.place._after})
      for (std::string_view name : *names)
        if (!_neighbours.contains(name))
          kLog.Error("{System} has its place by {Other}, but there is no such system", candidate.entry.type->Name(),
                     name);
  }

  const World& _world;
  std::vector<Candidate> _candidates;
  std::unordered_map<std::string_view, Candidate*> _byName;
  std::unordered_set<std::string_view> _neighbours;  // names of all systems and of their base classes
};

// Groups are filled in a second pass, since a member may be registered before its group. The
// number of systems is taken before the last loop: for those that join during it, Add has already
// run Create.
void WorldSystems::Create(const SystemRegistry& registry) {
  std::unordered_map<std::string_view, SystemGroup*> groups;
  SystemChoice(_world, registry).Each([&](const SystemRegistry::Entry& entry, const SystemPlace& place) {
    System& system = Join(entry.create(), place);
    if (auto* group = As<SystemGroup>(&system)) groups.emplace(entry.type->Name(), group);
  });
  for (const auto& system : _systems)
    if (!IsRoot(system->GetType())) groups.at(system->_place._group)->Append(*system);

  _roots = {Find<ReceiveGroup>(), Find<InitializationGroup>(), Find<SimulationGroup>(), Find<PresentationGroup>()};
  // The order is that of Point, whose value is the index in PointAt: EndFixedStep is 4 and finds
  // EndFixedStepPoint.
  _points = {Find<BeginInitializationPoint>(), Find<EndInitializationPoint>(), Find<BeginSimulationPoint>(),
             Find<EndSimulationPoint>(),       Find<EndFixedStepPoint>(),      Find<BeginPresentationPoint>()};
  // By index, since systems may add others by hand.
  for (size_t i = 0, count = _systems.size(); i < count; ++i) _systems[i]->Create();
}

System& WorldSystems::Join(std::unique_ptr<System> system, const SystemPlace& place) {
  system->_place = place;
  system->Join(_world);
  return *_systems.emplace_back(std::move(system));
}

void WorldSystems::Add(std::unique_ptr<System> system, void (*place)(SystemPlace&)) {
  SystemPlace wanted;
  place(wanted);
  Join(std::move(system), wanted).Create();
}

// The object goes to the ended list first, so that Find no longer returns it and a second call
// from its own Destroy does nothing. The reference stays valid, because the pointer moves and not
// the object. The system leaves its group last.
void WorldSystems::Destroy(System& system) {
  const auto place =
      std::find_if(_systems.begin(), _systems.end(), [&](const auto& known) { return known.get() == &system; });
  if (place == _systems.end()) return;
  _ended.push_back(std::move(*place));
  _systems.erase(place);
  system.Destroy();
  if (system.Group()) system.Group()->Remove(system);
}

WorldSystems::~WorldSystems() {
  // Looks at the list anew in each round, because ending a system may add or destroy others.
  while (!_systems.empty()) {
    Destroy(*_systems.back());
    FreeEnded();
  }
}

System* WorldSystems::Find(const TypeInfo& type) const {
  const auto place =
      std::find_if(_systems.begin(), _systems.end(), [&](const auto& system) { return &system->GetType() == &type; });
  return place == _systems.end() ? nullptr : place->get();
}

// Goes depth first, with a group before its members. In the last loop, a group that is in no other
// group brings its members along.
std::vector<System*> WorldSystems::All() const {
  std::vector<System*> all;
  auto add = [&](auto& self, System& system) -> void {
    all.push_back(&system);
    if (auto* group = As<SystemGroup>(&system))
      for (System* member : group->Members()) self(self, *member);
  };
  for (SystemGroup* root : _roots)
    if (root) add(add, *root);
  for (const auto& system : _systems)
    if (!system->Group() && !IsRoot(system->GetType())) add(add, *system);
  return all;
}

}  // namespace engine
