/*
 * Turns received snapshots into rows for each replica, and those rows into entities of a client's
 * world. Read decodes a snapshot against stored rows and touches no entity: ended replicas go into
 * _vanished, new ones get a copy with rows. The steps of the update then destroy, list, make and
 * show the entities. ListArrivals and MakeArrivals share _arriving, whose raw pointers lead into
 * _copies, so no snapshot may be read between the two.
 */
#include "engine/replication/ReplicaCopies.h"

#include <algorithm>

#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/DeltaPredictor.h"
#include "engine/replication/Ticks.h"

namespace engine {
namespace {

const Logger kLog = Logger::Get("Replicas");

constexpr uint32_t kMostReplicas = 1 << 16;
constexpr uint32_t kMostExtrapolation = 20;  // ticks
constexpr uint32_t kSpawnPatience = 5;       // ticks for which an own spawn waits for its replica

// Returns where the shown moment lies between the stored rows.
RowMoment MomentAt(const RowHistory& rows, double shown) {
  const RowWords* newest = &rows[0].words;
  if (shown >= rows[0].first) {
    // A newest row that has held for more than one tick belongs to a replica at rest, and a single
    // row gives no direction, so neither is extrapolated.
    const bool stands = rows.Count() == 1 || rows[0].last != rows[0].first;
    if (stands) return {newest, newest, 0, true};
    // The fraction goes above 1 to extrapolate: with rows at ticks 10 and 12, moment 13 gives (13
    // - 10) / (12 - 10) = 1.5. From moment 32 on it stays at 11.
    const double from = rows[1].last, to = rows[0].first;
    return {&rows[1].words, newest, static_cast<float>((std::min(shown, to + kMostExtrapolation) - from) / (to - from)),
            true};
  }
  for (size_t age = 1; age < rows.Count(); ++age) {
    const RowHistory::Entry& before = rows[age];
    if (shown < before.first) continue;
    // A row that held until tick 10, with the next one at 14, is shown unchanged up to 10; moment
    // 11 gives (11 - 10) / (14 - 10) = 0.25.
    const double from = before.last, to = rows[age - 1].first;
    if (shown <= from) return {&before.words, &before.words, 0, false};
    return {&before.words, &rows[age - 1].words, static_cast<float>((shown - from) / (to - from)), false};
  }
  const RowWords* oldest = &rows[rows.Count() - 1].words;
  return {oldest, oldest, 0, false};
}

}  // namespace

ReplicaCopies::ReplicaCopies(World& world, Replicas& replicas)
    : _world(world), _replicas(replicas), _ownSpawns(world.NewQuery().All<PredictedSpawn>()) {}
ReplicaCopies::~ReplicaCopies() = default;

bool ReplicaCopies::Read(BitReader& reader) {
  const uint32_t packet = reader.U32();
  const uint32_t tick = reader.U32();
  // A packet may have the same tick as the newest. The newest numbers change only after the rows
  // were read, so a failed snapshot stays unconfirmed.
  if (reader.Failed() || !IsNewer(packet, _newestPacket) || IsNewer(_newestTick, tick)) return false;
  if (_world.HasPresentation() && !ReadRows(reader, tick)) return false;

  const uint32_t ahead = packet - _newestPacket;
  // Bit 0 stands for the packet just before the newest. When packet 10 follows 7, the old bits
  // move up by 3 and bit 2 is set for packet 7, while bits 0 and 1 stay clear for 9 and 8.
  // Shifting by 32 or more is undefined, hence the other cases.
  _packetsBefore = ahead < 32 ? _packetsBefore << ahead | 1u << (ahead - 1) : ahead == 32 ? 1u << 31 : 0;
  _newestPacket = packet;
  _newestTick = tick;
  return true;
}

bool ReplicaCopies::ReadRows(BitReader& reader, uint32_t tick) {
  const uint32_t ends = reader.PackedUInt(0);
  for (uint32_t i = 0, index = 0; i < ends && !reader.Failed(); ++i) {
    // Each index is read against the one before it, so an index without a copy still serves as the
    // base for the next.
    index = reader.PackedUInt(index);
    if (index >= _copies.size() || !_copies[index]) continue;
    if (_copies[index]->entity != Entity()) _vanished.push_back(_copies[index]->entity);
    _copies[index] = nullptr;
  }
  for (uint32_t index = 0; reader.Bool();) {
    index = reader.PackedUInt(index);
    // The limit keeps a damaged index from growing _copies without bound.
    if (index >= kMostReplicas || !ReadReplica(reader, index, tick)) return false;
  }
  return !reader.Failed();
}

bool ReplicaCopies::ReadReplica(BitReader& reader, uint32_t index, uint32_t tick) {
  if (index >= _copies.size()) _copies.resize(index + 1);
  std::unique_ptr<ReplicaCopy>& copy = _copies[index];
  if (reader.Bool()) {
    if (!copy) return false;
    // Ticks are sent as distances back: for tick 500 and a distance of 4, the baseline is the row
    // valid at 496. Without that row the replica can't be decoded, and the whole snapshot fails.
    const uint32_t t0 = tick - reader.PackedUInt(0);
    const RowWords* newest = copy->rows.At(t0);
    if (!newest) return false;
    // A copy, because Foretell changes the baseline and the stored row has to stay as received.
    _baseline = *newest;
    if (reader.Bool()) {
      const uint32_t t1 = t0 - reader.PackedUInt(1);
      const uint32_t t2 = t1 - reader.PackedUInt(1);
      const RowWords *second = copy->rows.At(t1), *third = copy->rows.At(t2);
      if (!second || !third) return false;
      _replicas.Templates()[copy->type].layout.Foretell(_baseline, *second, *third, {tick, t0, t1, t2});
    }
  } else {
    const ReplicaId name{static_cast<int32_t>(index + 1), tick - reader.PackedUInt(0)};
    const uint32_t type = reader.PackedUInt(0);
    CopyKind kind;
    kind.predicted = reader.Bool();
    kind.owned = reader.Bool();
    if (type >= _types.size()) return false;
    // The same index with another spawn tick is another replica, so the old entity goes even if
    // its end was never received.
    if (copy && copy->name != name) {
      _vanished.push_back(copy->entity);
      copy = nullptr;
    }
    if (!copy) {
      copy = std::make_unique<ReplicaCopy>();
      copy->name = name;
      copy->type = _types[type];
    } else if (copy->kind.predicted != kind.predicted) {
      // MakeArrivals replaces the entity when prediction starts or stops. The old rows go too,
      // since the parts that are sent depend on the kind. A change of owner alone keeps both.
      copy->isOutdated = true;
      copy->rows.Clear();
    }
    copy->kind = kind;
    _replicas.Templates()[copy->type].layout.MakeZero(_baseline);
  }
  _replicas.Templates()[copy->type].layout.Read(reader, _row, _baseline, copy->kind);
  if (reader.Failed()) return false;
  copy->rows.Store(tick, _row);
  return true;
}

void ReplicaCopies::ExpectTemplates(TemplateList templates) {
  _expected = std::move(templates);
  _types.clear();
}

bool ReplicaCopies::MatchTemplates() {
  for (const auto& [hash, name] : std::exchange(_expected, {})) {
    const auto& ours = _replicas.Templates();
    const auto found = std::ranges::find(ours, hash, &ReplicaTemplate::hash);
    if (found == ours.end()) {
      kLog.Error("The server's template {Name} is missing here or has another layout", name);
      return false;
    }
    _types.push_back(static_cast<int32_t>(found - ours.begin()));
  }
  return true;
}

void ReplicaCopies::DropAll() {
  for (std::unique_ptr<ReplicaCopy>& copy : _copies)
    if (copy && copy->entity) _vanished.push_back(copy->entity);
  _copies.clear();
  _arriving.clear();
  _types.clear();
  // With the old numbers, Read would refuse the snapshots of a new link that counts from the start
  // again.
  _newestPacket = _packetsBefore = _newestTick = 0;
}

void ReplicaCopies::DestroyVanished() {
  for (Entity entity : std::exchange(_vanished, {})) _world.Destroy(entity);
}

void ReplicaCopies::ListArrivals(const ClientClock& clock) {
  std::vector<NewReplica>& arrivals = _replicas.Arrivals();
  arrivals.clear();
  _arriving.clear();
  if (!clock.IsRunning()) return;
  for (const std::unique_ptr<ReplicaCopy>& copy : _copies) {
    if (!copy || copy->rows.IsEmpty() || (copy->entity && !copy->isOutdated)) continue;
    const RowHistory::Entry& oldest = copy->rows[copy->rows.Count() - 1];
    // An interpolated copy waits until its oldest row is due: one that begins at tick 100 isn't
    // listed at interpolation tick 98. A predicted copy is listed at once.
    if (!copy->kind.predicted && IsNewer(oldest.first, clock.InterpolationTick())) continue;
    _arriving.push_back(copy.get());
    arrivals.push_back({copy->type, copy->name.spawnTick, copy->kind.predicted});
  }
  std::vector<OwnSpawn>& spawns = _replicas.OwnSpawns();
  spawns.clear();
  Each(_ownSpawns, [&](Entity spawn) {
    if (const ReplicaSettings* settings = _world.Get<ReplicaSettings>(spawn))
      spawns.push_back({spawn, settings->type, _world.Get<PredictedSpawn>(spawn)->tick});
  });
}

void ReplicaCopies::MakeArrivals(const ClientClock& clock) {
  const std::vector<NewReplica>& arrivals = _replicas.Arrivals();
  for (size_t i = 0; i < _arriving.size() && i < arrivals.size(); ++i) {
    ReplicaCopy& copy = *_arriving[i];
    const ReplicaTemplate& type = _replicas.Templates()[copy.type];
    if (copy.isOutdated) _world.Destroy(copy.entity);
    copy.isOutdated = false;
    copy.entity = arrivals[i].takeOver;
    // Covers both an arrival without a match and a chosen spawn that no longer exists.
    if (!_world.Exists(copy.entity)) copy.entity = _world.Instantiate(type.entity);
    // Without this, the loop at the end would destroy a spawn that was taken over.
    _world.Remove<PredictedSpawn>(copy.entity);
    _world.Remove<ReplicaSettings>(copy.entity);
    _world.Add(copy.entity, Replica{copy.name, copy.type});
    if (copy.kind.predicted) _world.Add(copy.entity, Predicted{});
    for (const RowLayout::Part& part : type.layout.Parts())
      if (!Includes(part.layout->KeptOn(), copy.kind.predicted))
        part.layout->Remove(_world, MemberOf(_world, copy.entity, part.member));
  }
  // Reads rows in a second pass, so that replicas that came together know each other.
  for (ReplicaCopy* copy : _arriving) {
    // A predicted copy starts from its newest row, an interpolated one from its oldest, which
    // ListArrivals has found to be due.
    const RowWords& row = copy->rows[copy->kind.predicted ? 0 : copy->rows.Count() - 1].words;
    ReadRow(_world, copy->entity, _replicas.Templates()[copy->type].layout, *this, {&row, &row}, copy->kind);
  }
  _arriving.clear();
  Each(_ownSpawns, [&](Entity spawn) {
    // A spawn made at tick 200 that found no match is destroyed once the interpolation tick
    // reaches 205.
    const uint32_t patience = _world.Get<PredictedSpawn>(spawn)->tick + kSpawnPatience;
    if (!IsNewer(patience, clock.InterpolationTick())) _world.Destroy(spawn);
  });
}

void ReplicaCopies::ShowInterpolated(const ClientClock& clock) {
  const double shown = clock.InterpolationTick() + double{clock.InterpolationFraction()};
  // An outdated copy is left out, because its rows already belong to the new kind and its entity
  // still to the old one.
  for (const std::unique_ptr<ReplicaCopy>& copy : _copies)
    if (copy && copy->entity && !copy->kind.predicted && !copy->isOutdated)
      ReadRow(_world, copy->entity, _replicas.Templates()[copy->type].layout, *this, MomentAt(copy->rows, shown),
              copy->kind);
}

ReplicaId ReplicaCopies::NameOf(Entity entity) const {
  const Replica* replica = _world.Get<Replica>(entity);
  return replica ? replica->name : ReplicaId();
}

const ReplicaCopy* ReplicaCopies::Find(ReplicaId name) const {
  // An id of 0 wraps to the largest index and finds nothing. The whole name is compared, since a
  // later replica can have the same index.
  const auto index = static_cast<uint32_t>(name.id - 1);
  const ReplicaCopy* copy = index < _copies.size() ? _copies[index].get() : nullptr;
  return copy && copy->name == name ? copy : nullptr;
}

Entity ReplicaCopies::FindReplica(ReplicaId name) const {
  const ReplicaCopy* copy = Find(name);
  return copy ? copy->entity : Entity();
}

}  // namespace engine
