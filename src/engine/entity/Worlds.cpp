/*
 * Keeps the list of all worlds of the process, updates them and finds them by number for WorldRef.
 */
#include "engine/entity/Worlds.h"

#include <algorithm>

#include "engine/process/FrameClock.h"
#include "engine/process/FrameHost.h"

namespace engine {

namespace {

// Never destroyed: a world that nobody ended ends with the process.
std::vector<World*>& List() {
  static auto& worlds = *new std::vector<World*>;
  return worlds;
}

}  // namespace

World& Worlds::Create(std::string name, WorldKind kind, const SystemRegistry& systems) {
  // Numbers start with 1, so that the 0 of an empty WorldRef finds no world.
  static uint32_t newest = 0;
  auto* world = new World(std::move(name), ++newest, kind, systems);
  List().push_back(world);
  return *world;
}

std::vector<World*> Worlds::All() {
  return List();
}

void Worlds::Update(double seconds) {
  // Updates may create or dispose worlds: a disposed one gives null here, and a new one waits for
  // the next call.
  std::vector<WorldRef> worlds(List().size());
  std::transform(List().begin(), List().end(), worlds.begin(), [](const World* world) { return WorldRef(*world); });
  for (const WorldRef& ref : worlds)
    if (World* world = ref.Get()) world->Update(seconds);
}

Subscription Worlds::Attach(FrameHost& host) {
  return host.Attach(FrameStep::Worlds, "Worlds", [] { Update(FrameClock::Get().Delta()); });
}

void Worlds::End(World& world) {
  // Comes before the destructor, so that a WorldRef already gives null while the systems end.
  std::erase(List(), &world);
  delete &world;
}

World* Worlds::Find(uint32_t number) {
  const auto place =
      std::find_if(List().begin(), List().end(), [&](World* world) { return world->Number() == number; });
  return place == List().end() ? nullptr : *place;
}

}  // namespace engine
