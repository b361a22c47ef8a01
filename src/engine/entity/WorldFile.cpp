/*
 * Turns the entities of a world into bytes and back, and moves them between worlds. Save gives
 * each wanted entity a place, counted from 0, and writes the components kind by kind, with places
 * instead of entity references. Load lets ReadAll create all entities before any component, so
 * that ReadComponent can turn every place back into an entity. Both use the same entries, while
 * MoveAll works on the component types alone.
 */
#include "engine/entity/WorldFile.h"

#include <exception>
#include <unordered_map>

#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/serial/Json.h"

// A file is: mark, version, number of entities; then for each kind of component its name, the number of its holders,
// and for each of these its place in the file, the size of the component and the component. Inside components, entities
// are named by that place + 1, with version 1.
namespace engine {

namespace {

const Logger kLog = Logger::Get("WorldFile");

constexpr uint32_t kMark = 0x444C5257;  // "WRLD"
constexpr uint8_t kVersion = 1;

// A component outside of any world, which ends with this object.
class LooseComponent {
 public:
  // Dividing and adding one gives enough whole units for any size: with units of 16 bytes, a size
  // of 24 takes 2 units, and a size of 0 still takes 1.
  explicit LooseComponent(const ComponentType& type) : _type(type), _memory(type.size / sizeof(std::max_align_t) + 1) {}
  LooseComponent(const LooseComponent&) = delete;
  LooseComponent& operator=(const LooseComponent&) = delete;
  ~LooseComponent() {
    if (_isMade) _type.Destroy(_memory.data());
  }

  template <class F>
  void* Make(F make) {
    make(_memory.data());
    // Set only after make has returned: if it throws, there is no component for the destructor to
    // end.
    _isMade = true;
    return _memory.data();
  }

 private:
  const ComponentType& _type;
  std::vector<std::max_align_t> _memory;
  bool _isMade = false;
};

// Works on a copy, because EachEntity changes references in place and the component in the world
// must keep its own. An entity at place 4 becomes index 5; one that isn't saved becomes null.
void WriteComponent(ByteWriter& w, const WorldFile::Entry& entry, const void* component,
                    const std::unordered_map<Entity, uint32_t>& places) {
  LooseComponent copy(*entry.type);
  void* value = copy.Make([&](void* to) { entry.type->Copy(to, component); });
  entry.type->EachEntity(value, [&](Entity& named) {
    const auto place = places.find(named);
    named = place == places.end() ? Entity() : Entity{place->second + 1, 1};
  });
  // The content gets a buffer of its own, since its size has to stand before it. The size lets
  // ReadAll pass over components it doesn't know.
  ByteWriter content;
  entry.write(content, value);
  w.VarInt(content.Bytes().size());
  w.Raw(content.Bytes());
}

// Lets the entry read into a default value, then maps references back: index 5 becomes
// entities[4], while 0 or an index above the number of entities becomes null. The holder gets the
// component only when reading has succeeded.
bool ReadComponent(std::span<const uint8_t> bytes, const WorldFile::Entry& entry, World& world, Entity holder,
                   const std::vector<Entity>& entities) {
  LooseComponent loose(*entry.type);
  void* value = loose.Make(entry.make);
  ByteReader content(bytes);
  if (!entry.read(content, value) || content.Failed()) return false;
  entry.type->EachEntity(value, [&](Entity& named) {
    named = named.index > 0 && named.index <= entities.size() ? entities[named.index - 1] : Entity();
  });
  world.Entities().Add(holder, *entry.type, value);
  return true;
}

}  // namespace

// Both functions start as stubs, which stay for a type without a description: nothing is written,
// and reading succeeds. The entry keeps the address of the type, which must outlive it.
void WorldFile::AddDescribed(std::string_view name, const ComponentType& type, void (*make)(void* to)) {
  const auto description = type.functions.description;
  Entry& entry = _entries.emplace_back(
      Entry{std::string(name), &type, make, [](ByteWriter&, const void*) {}, [](ByteReader&, void*) { return true; }});
  if (!description) return;
  entry.write = [description](ByteWriter& w, const void* value) {
    const std::string text = ObjectToJson(description(), value, JsonOptions::Plain());
    w.Raw({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
  };
  entry.read = [description](ByteReader& r, void* value) {
    const std::span<const uint8_t> text = r.Raw(r.Left());
    MergeObject({reinterpret_cast<const char*>(text.data()), text.size()}, description(), value, JsonOptions::Plain());
    return true;
  };
}

void AddEntityFileTypes(WorldFile& file) {
  file.Add<Position>("Position");
  file.Add<Rotation>("Rotation");
  file.Add<Scale>("Scale");
  file.Add<Parent>("Parent");
  file.Add<WorldMatrix>("WorldMatrix");  // without content: the next transform group fills it
  file.Add<LinkedEntities>(
      "LinkedEntities",
      [](ByteWriter& w, const LinkedEntities& members) {
        for (const LinkedEntity& member : members) w.U32(member.value.index);
      },
      [](ByteReader& r, LinkedEntities& members) {
        while (r.Left() > 0) members.Add({{r.U32(), 1}});
        return true;
      });
}

// Fills the list of entities as it goes, so that Load can destroy them even when reading stops
// halfway or throws.
bool WorldFile::ReadAll(ByteReader& r, World& world, std::vector<Entity>& entities) const {
  if (r.U32() != kMark || r.U8() != kVersion) return false;
  // Refuses a count that can't be true before creating entities: each has a component, which takes at least two bytes.
  const uint64_t count = r.VarInt();
  // With 10 bytes left, at most 5 entities pass.
  if (count > r.Left() / 2) return false;
  for (uint64_t i = 0; i < count; ++i) entities.push_back(world.Create());

  while (r.Left() > 0) {
    const std::span<const uint8_t> letters = r.Raw(r.VarInt());
    const std::string_view name(reinterpret_cast<const char*>(letters.data()), letters.size());
    const auto entry =
        std::find_if(_entries.begin(), _entries.end(), [&](const Entry& known) { return known.name == name; });
    if (entry == _entries.end()) kLog.Warn("Unknown component {Name}", name);
    // Runs for unknown names, too: the content is read and dropped, so that the reader gets to the
    // next name.
    for (uint64_t holders = r.VarInt(); holders > 0; --holders) {
      const uint64_t place = r.VarInt();
      const std::span<const uint8_t> content = r.Raw(r.VarInt());
      // Comes before the place is used as an index. A huge number of holders also ends here, once
      // the bytes run out.
      if (r.Failed() || place >= count) return false;
      if (entry != _entries.end() && !ReadComponent(content, *entry, world, entities[place], entities)) return false;
    }
  }
  return !r.Failed();
}

std::vector<uint8_t> WorldFile::Save(World& world) const {
  EntityStore& entities = world.Entities();
  std::unordered_map<Entity, uint32_t> places;
  std::vector<Entity> saved;
  for (const Entity entity : entities.All()) {
    // Leaves out destroyed entities that only keep cleanup components, and entities without a
    // known component. The check of the count in ReadAll relies on the latter.
    const bool isWanted = world.Exists(entity) && std::any_of(_entries.begin(), _entries.end(), [&](const auto& entry) {
                            return entities.Find(entity, *entry.type) != nullptr;
                          });
    if (!isWanted) continue;
    places.emplace(entity, static_cast<uint32_t>(saved.size()));
    saved.push_back(entity);
  }

  ByteWriter w;
  w.U32(kMark);
  w.U8(kVersion);
  w.VarInt(saved.size());
  for (const WorldFile::Entry& entry : _entries) {
    std::vector<uint32_t> holders;
    for (uint32_t place = 0; place < saved.size(); ++place)
      if (entities.Find(saved[place], *entry.type)) holders.push_back(place);
    if (holders.empty()) continue;
    w.VarInt(entry.name.size());
    w.Raw({reinterpret_cast<const uint8_t*>(entry.name.data()), entry.name.size()});
    w.VarInt(holders.size());
    for (const uint32_t place : holders) {
      w.VarInt(place);
      WriteComponent(w, entry, entities.Find(saved[place], *entry.type), places);
    }
  }
  return w.Take();
}

bool WorldFile::Load(std::span<const uint8_t> bytes, World& world) const {
  std::vector<Entity> entities;
  try {
    ByteReader r(bytes);
    if (ReadAll(r, world, entities)) return true;
    kLog.Warn("The file of world {World} is broken", world.Name());
  } catch (const std::exception& exception) {
    kLog.Warn(exception, "The file of world {World} is broken", world.Name());
  }
  // Goes to the store directly: the list has every entity created here, so links needn't be
  // followed.
  for (const Entity entity : entities) world.Entities().Destroy(entity);
  return false;
}

// Maps references in a second pass, because an entity may refer to one that is moved later.
// References to entities that weren't moved become null.
void WorldFile::MoveAll(World& from, World& to) {
  EntityStore& source = from.Entities();
  EntityStore& target = to.Entities();
  std::unordered_map<Entity, Entity> moved;
  for (const Entity entity : source.All()) {
    if (!source.Exists(entity)) continue;
    const Entity copy = moved[entity] = target.Create();
    for (const ComponentType* type : source.TypesOf(entity)) target.Add(copy, *type, source.Find(entity, *type));
  }
  for (const auto& [old, copy] : moved)
    for (const ComponentType* type : target.TypesOf(copy))
      type->EachEntity(target.Find(copy, *type), [&](Entity& named) {
        const auto place = moved.find(named);
        named = place == moved.end() ? Entity() : place->second;
      });
  source.Clear();
}

}  // namespace engine
