#include "engine/replication/Prediction.h"

#include <bit>
#include <cmath>
#include <cstring>

#include "engine/entity/World.h"
#include "engine/replication/ClientClock.h"
#include "engine/replication/ReplicaCopies.h"
#include "engine/replication/Ticks.h"

namespace engine {
namespace {

constexpr uint32_t kMostTicks = 64;     // played again at once
constexpr uint32_t kExpectedRows = 64;  // kept to be compared with the server's
constexpr int32_t kToleratedSteps = 4;  // the server goes on from unrounded values, the client from rounded ones
constexpr float kToleratedFloat = 0.001f;

bool IsClose(const FieldLayout& field, uint32_t a, uint32_t b) {
  if (field.form == FieldForm::Quantized) return std::abs(static_cast<int32_t>(a - b)) <= kToleratedSteps;
  if (field.form == FieldForm::Float)
    return std::abs(std::bit_cast<float>(a) - std::bit_cast<float>(b)) <= kToleratedFloat;
  return a == b;
}

// Returns whether the row that was played for a tick is, up to rounding, the row that the server sent.
bool IsClose(const RowLayout& layout, const RowWords& played, const RowWords& row, CopyKind kind) {
  if (played.size() != row.size()) return false;
  for (const RowLayout::Part& part : layout.Parts()) {
    if (!layout.Reaches(part, kind) || part.layout->IsList()) continue;
    size_t word = part.firstWord;
    for (const FieldLayout& field : part.layout->Fields())
      for (int i = 0; i < field.words; ++i, ++word)
        if (!IsClose(field, played[word], row[word])) return false;
  }
  return true;
}

}  // namespace

// A component beside Predicted, with all that the entity needs to go back to an earlier tick.
struct Prediction::State {
  static constexpr bool kIsCopied = false;

  struct Expectation {
    uint32_t tick = 0;
    RowWords row;
  };

  int32_t type = 0;
  uint32_t rowTick = 0;  // tick of the newest server row that the entity went back to
  uint32_t backupTick = 0;
  RowBackup backup;
  std::vector<Expectation> expected;  // by tick, only for replicas
};

Prediction::Prediction(World& world, Replicas& replicas, ReplicaCopies& copies)
    : _world(world),
      _replicas(replicas),
      _copies(copies),
      _predicted(world.NewQuery().All<Predicted>()),
      _spawned(world.NewQuery().All<Predicted>().None<State>()) {}

void Prediction::Run(const ClientClock& clock, float interval, FunctionRef<void()> play) {
  _ticks.clear();
  if (!clock.IsRunning()) return;
  const uint32_t now = clock.PlayedTick();
  uint32_t start = now - 1;
  _played.clear();
  Each(_predicted, [this](Entity entity) { _played.push_back(entity); });
  for (Entity entity : _played) {
    Predicted& predicted = *_world.Get<Predicted>(entity);
    predicted.start = GoBack(entity, predicted.start);
    if (IsNewer(start, predicted.start)) start = predicted.start;
  }
  if (now - start > kMostTicks) start = now - kMostTicks;

  for (_tick = start + 1; !IsNewer(_tick, now); ++_tick) {
    _isFinal = _tick == now;
    if (_isFinal) Keep(now - 1);
    _ticks.push_back({_tick, _isFinal ? clock.PlayedPart() : 1});
    _world.PushTime({_world.Time().elapsed, interval * _ticks.back().part});
    play();
    _world.PopTime();
    if (!_spawned.IsEmpty()) TakeUpSpawns(_tick);
    if (!_isFinal) Expect(_tick);
  }
  _tick = now;
}

// Sets the entity back to the server's newest row, or to its stored state when there is no new row. Returns the tick at
// whose end the entity stands now.
uint32_t Prediction::GoBack(Entity entity, uint32_t spawnTick) {
  if (!_world.Has<State>(entity)) TakeUp(entity, spawnTick);
  State* state = _world.Get<State>(entity);
  const Replica* replica = _world.Get<Replica>(entity);
  const RowLayout& layout = _replicas.Templates()[state->type].layout;
  const ReplicaCopy* copy = replica ? _copies.Find(replica->name) : nullptr;
  if (!copy || copy->rows.IsEmpty() || copy->rows[0].last == state->rowTick) {
    RestoreRow(_world, entity, layout, state->backup);
    return state->backupTick;
  }
  const RowHistory::Entry& row = copy->rows[0];
  state->rowTick = row.last;
  if (!state->expected.empty()) {
    const State::Expectation& expected = state->expected[row.last % kExpectedRows];
    if (expected.tick == row.last && !IsClose(layout, expected.row, row.words, copy->kind)) ++_errors;
  }
  ReadRow(_world, entity, layout, _copies, {&row.words, &row.words}, copy->kind);
  return row.last;
}

// Stores the entity's present state, that of the end of the tick, so that the entity can go back to it.
void Prediction::TakeUp(Entity entity, uint32_t tick) {
  const Replica* replica = _world.Get<Replica>(entity);
  State* state = _world.Add(entity, State());
  state->type = replica ? replica->type : _world.Get<ReplicaSettings>(entity)->type;
  state->backupTick = tick;
  KeepRow(_world, entity, _replicas.Templates()[state->type].layout, state->backup);
}

void Prediction::TakeUpSpawns(uint32_t tick) {
  for (Entity entity : _spawned.ToList()) {
    TakeUp(entity, tick);
    _played.push_back(entity);
  }
}

// Stores the state after that tick, which the next update may start from. Entities that began later keep the tick of
// their start.
void Prediction::Keep(uint32_t tick) {
  for (Entity entity : _played)
    if (State* state = _world.Get<State>(entity)) {
      const uint32_t start = _world.Get<Predicted>(entity)->start;
      state->backupTick = IsNewer(start, tick) ? start : tick;
      KeepRow(_world, entity, _replicas.Templates()[state->type].layout, state->backup);
    }
}

void Prediction::Expect(uint32_t tick) {
  for (Entity entity : _played) {
    State* state = _world.Get<State>(entity);
    if (!state || !_world.Has<Replica>(entity) || !IsNewer(tick, _world.Get<Predicted>(entity)->start)) continue;
    state->expected.resize(kExpectedRows);
    State::Expectation& expected = state->expected[tick % kExpectedRows];
    expected.tick = tick;
    WriteRow(_world, entity, _replicas.Templates()[state->type].layout, _copies, expected.row);
  }
}

}  // namespace engine
