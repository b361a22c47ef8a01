#pragma once

#include "engine/entity/Entity.h"
#include "engine/replication/RowLayout.h"

namespace engine {

class World;

// The state of a copy between two rows. For the state of a single row, both are the same.
struct RowMoment {
  const RowWords* before = nullptr;
  const RowWords* after = nullptr;
  float factor = 0;
  bool beyond = false;
};

// The root of a replica is member 0; its linked entities start at 1. MemberOf returns null for a missing member.
int LinkedCount(const World& world, Entity root);
Entity MemberOf(const World& world, Entity root, int member);

// Writes the components of a replica to a row; missing ones become zeros.
void WriteRow(World& world, Entity root, const RowLayout& layout, const IReplicaNames& names, RowWords& row);
// Reads a row into the components that this kind of copy receives. Only changes replicated fields.
void ReadRow(World& world, Entity root, const RowLayout& layout, const IReplicaNames& names, const RowMoment& moment,
             CopyKind kind);

// Stores a copy of these components' memory, in order to restore it later.
using RowBackup = std::vector<std::byte>;
void KeepRow(World& world, Entity root, const RowLayout& layout, RowBackup& backup);
void RestoreRow(World& world, Entity root, const RowLayout& layout, const RowBackup& backup);

}  // namespace engine
