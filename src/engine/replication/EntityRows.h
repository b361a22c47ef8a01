#pragma once

#include "engine/entity/Entity.h"
#include "engine/replication/RowLayout.h"

namespace engine {

class World;

// The moment of a copy between two rows, or at one row (then both are the same).
struct RowMoment {
  const RowWords* before = nullptr;
  const RowWords* after = nullptr;
  float factor = 0;
  bool beyond = false;
};

// The root of a replica is member 0, its linked entities follow from 1 on. Null when there is none.
int LinkedCount(const World& world, Entity root);
Entity MemberOf(const World& world, Entity root, int member);

// The components of a replica as a row; what it lacks stands as zeros.
void WriteRow(World& world, Entity root, const RowLayout& layout, const IReplicaNames& names, RowWords& row);
// Back into the components that this kind of copy is sent, fields that travel alone.
void ReadRow(World& world, Entity root, const RowLayout& layout, const IReplicaNames& names, const RowMoment& moment,
             CopyKind kind);

// The same components as they are in memory, to go back to them.
using RowBackup = std::vector<std::byte>;
void KeepRow(World& world, Entity root, const RowLayout& layout, RowBackup& backup);
void RestoreRow(World& world, Entity root, const RowLayout& layout, const RowBackup& backup);

}  // namespace engine
