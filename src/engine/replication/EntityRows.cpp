/*
 * Moves the components of a replica, from its root and linked entities, into rows of 32-bit words
 * and back, and into plain memory backups. All four row functions walk the layout's parts in the
 * same order, and that order alone says where data belongs. A row has a fixed section first; a
 * list keeps only its count there, and its elements follow after the section. Components that
 * can't be found are skipped when reading or restoring.
 */
#include "engine/replication/EntityRows.h"

#include <cstring>

#include "engine/entity/LinkedEntities.h"
#include "engine/entity/World.h"

namespace engine {
namespace {

// Rounds up to the strictest normal alignment. If that is 16, then 8 becomes 16 and 17 becomes 32.
constexpr size_t Aligned(size_t size) {
  return (size + alignof(std::max_align_t) - 1) / alignof(std::max_align_t) * alignof(std::max_align_t);
}

}  // namespace

int LinkedCount(const World& world, Entity root) {
  const LinkedEntities* linked = world.Get<LinkedEntities>(root);
  return linked ? linked->Count() : 0;
}

Entity MemberOf(const World& world, Entity root, int member) {
  if (member == 0) return root;
  // Linked entities are stored from index 0, so member 1 is element 0.
  return member <= LinkedCount(world, root) ? (*world.Get<LinkedEntities>(root))[member - 1].value : Entity();
}

void WriteRow(World& world, Entity root, const RowLayout& layout, const IReplicaNames& names, RowWords& row) {
  row.assign(layout.Words(), 0);
  for (const RowLayout::Part& part : layout.Parts()) {
    const ComponentLayout& component = *part.layout;
    void* from = component.Find(world, MemberOf(world, root, part.member));
    if (!from) continue;
    if (!component.IsList()) {
      component.Write(from, &row[part.firstWord], names);
      continue;
    }
    const std::span<std::byte> elements = component.Elements(from);
    const size_t count = elements.size() / component.Size();
    row[part.firstWord] = static_cast<uint32_t>(count);
    // Elements are appended behind everything written so far. Example: with 10 fixed words, a list
    // of 3 elements of 4 words fills words 10 to 21, and the next list starts at 22. The resize
    // may move the row, so pointers into it are taken only afterwards.
    size_t word = row.size();
    row.resize(word + count * component.Words());
    for (size_t i = 0; i < count; ++i, word += component.Words())
      component.Write(&elements[i * component.Size()], &row[word], names);
  }
}

void ReadRow(World& world, Entity root, const RowLayout& layout, const IReplicaNames& names, const RowMoment& moment,
             CopyKind kind) {
  for (const RowLayout::Part& part : layout.Parts()) {
    const ComponentLayout& component = *part.layout;
    void* to = layout.Reaches(part, kind) ? component.Find(world, MemberOf(world, root, part.member)) : nullptr;
    if (!to) continue;
    if (!component.IsList()) {
      component.Read(
          to, {&(*moment.before)[part.firstWord], &(*moment.after)[part.firstWord], moment.factor, moment.beyond},
          names);
      continue;
    }
    // Lists aren't blended, but jump from row to row.
    const RowWords& row = moment.beyond ? *moment.after : *moment.before;
    const size_t count = row[part.firstWord];
    // The position has to be found for each row, as it depends on the lengths of the lists before
    // it.
    const uint32_t* words = row.data() + layout.FirstElement(part, row);
    // Resized before Elements is called, so that the span covers the new count.
    component.Resize(to, count);
    const std::span<std::byte> elements = component.Elements(to);
    for (size_t i = 0; i < count; ++i, words += component.Words())
      component.Read(&elements[i * component.Size()], {words, words}, names);
  }
}

// Stores for each part its size in bytes and then its memory, both padded so that the next item
// starts aligned. A missing component gets the size 0, so that each part has an entry.
void KeepRow(World& world, Entity root, const RowLayout& layout, RowBackup& backup) {
  backup.clear();
  const auto append = [&](const void* data, size_t size) {
    const auto* bytes = static_cast<const std::byte*>(data);
    backup.insert(backup.end(), bytes, bytes + size);
    backup.resize(Aligned(backup.size()));
  };
  for (const RowLayout::Part& part : layout.Parts()) {
    const ComponentLayout& component = *part.layout;
    void* from = component.Find(world, MemberOf(world, root, part.member));
    const std::span<std::byte> bytes = !from ? std::span<std::byte>()
                                       : component.IsList()
                                           ? component.Elements(from)
                                           : std::span(static_cast<std::byte*>(from), component.Size());
    const size_t size = bytes.size();
    append(&size, sizeof(size));
    append(bytes.data(), size);
  }
}

// Needs the layout that KeepRow was given, since the backup doesn't say which part an entry
// belongs to.
void RestoreRow(World& world, Entity root, const RowLayout& layout, const RowBackup& backup) {
  const std::byte* from = backup.data();
  for (const RowLayout::Part& part : layout.Parts()) {
    const ComponentLayout& component = *part.layout;
    size_t size;
    std::memcpy(&size, from, sizeof(size));
    from += Aligned(sizeof(size));
    void* to = component.Find(world, MemberOf(world, root, part.member));
    // A list is resized even for the size 0, which empties it. Another component with the size 0
    // was missing when the backup was made, so there is nothing to restore and it stays as it is.
    if (to && component.IsList()) {
      component.Resize(to, size / component.Size());
      const std::span<std::byte> elements = component.Elements(to);
      for (size_t at = 0; at < size; at += component.Size()) component.Restore(&elements[at], from + at);
    } else if (to && size > 0) {
      component.Restore(to, from);
    }
    // Also steps over the data of a component that no longer exists; otherwise all later parts
    // would read the wrong bytes.
    from += Aligned(size);
  }
}

}  // namespace engine
