/*
 * Moves tweens and sequences along their time and calls back when they finish. Outside of a
 * sequence, Advance adds a frame's time, GoTo seeks there, and Seek splits the time into delay,
 * round and position for the virtual Move. A TweenMotion turns the position into an eased factor
 * for its target; a SequenceMotion passes it on to its parts through their Seek. Callbacks may
 * play, rewind or kill the same motion in the middle of this, which _jumps reveals: the running
 * functions compare it before and after, and stop when it differs.
 */
#include "engine/tween/Motion.h"

#include <algorithm>
#include <cmath>

#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"

namespace engine::detail {

namespace {

const Logger kLog = Logger::Get("Tweens");
uint64_t lastNumber = 0;
// Seconds. Shorter rounds aren't counted: there would be countless ones a frame.
constexpr double kShortestRound = 0.001;

}  // namespace

Motion::Motion(const RefTarget* owner) : _owner(owner), _hasOwner(owner), _number(++lastNumber) {}

double Motion::Length() const {
  return loops < 0 ? INFINITY : delay + RoundLength() * std::max(loops, 1);
}

// Arrange ends by calling this for the sequence itself, so a change climbs through all surrounding
// sequences.
void Motion::LengthChanged() {
  if (_sequence) _sequence->Arrange();
}

// --- Playing

void Motion::Play(bool backwards) {
  if (!_isActive) return;
  if (!backwards && _isAtEnd) Seek(-1);
  ++_jumps;
  _isBackwards = backwards;
  _isPlaying = true;
  _playedIn = FrameClock::Get().FrameNumber();
}

void Motion::Advance(double seconds) {
  GoTo(_isBackwards ? _time - seconds : _time + seconds);
}

void Motion::GoTo(double time) {
  const uint32_t jumps = _jumps;
  const bool hasEnded = Seek(time);
  if (jumps != _jumps || !(hasEnded || (_isBackwards && time <= 0))) return;
  _isPlaying = false;
  // Set before the callback runs, so that the callback can start a kept motion again.
  _isActive = isKept;
  CallDone();
}

void Motion::Complete() {
  if (!_isActive) return;
  ++_jumps;
  const int planned = loops;
  // Counts the loops up to the current one: at time 2.3 with a delay of 0.3 and rounds of 0.8, 2.0
  // / 0.8 gives 2, plus 1 is 3, and the length becomes 2.7.
  if (loops < 0)
    loops = RoundLength() >= kShortestRound ? static_cast<int>(std::max(_time - delay, 0.0) / RoundLength()) + 1 : 1;
  GoTo(_isBackwards ? 0 : Length());
  loops = planned;
}

void Motion::Kill() {
  ++_jumps;
  _isActive = _isPlaying = false;
}

void Motion::Rewind(bool plays) {
  if (!_isActive) return;
  Seek(-1);
  ++_jumps;
  _isBackwards = false;
  _isPlaying = plays;
  _playedIn = FrameClock::Get().FrameNumber();
}

void Motion::KillOf(const AnyRef& owner) {
  if (_hasOwner && _owner == owner) Kill();
}

// --- Seeking

bool Motion::Seek(double time) {
  const double length = Length(), round = RoundLength();
  const double played = time - delay;
  _time = std::clamp(time, 0.0, length);
  if (played < 0) {
    _isAtEnd = false;
    if (std::exchange(_isBegun, false)) Move(0, 0);
    return false;
  }
  _isBegun = true;
  const uint32_t jumps = _jumps;
  if (time >= length || round < kShortestRound) {
    Move(std::max(loops, 1) - 1, round);
  } else {
    // With a delay of 0.2 and rounds of 0.5, time 1.3 means 1.1 played: round 2 at 0.1.
    const double rounds = std::floor(played / round);
    Move(static_cast<int64_t>(rounds), std::min(played - rounds * round, round));
  }
  if (jumps != _jumps) return false;
  // True only on arrival: a second seek at the end reports nothing, so the callback isn't
  // repeated.
  const bool wasAtEnd = std::exchange(_isAtEnd, time >= length);
  return _isAtEnd && !wasAtEnd;
}

void Motion::CallDone() {
  if (!onDone || IsOrphan()) return;
  // The callback may be replaced while it runs.
  std::function<void()> call = std::exchange(onDone, nullptr);
  try {
    call();
  } catch (...) {
    const RefTarget* owner = _owner.Target();
    kLog.Error(std::current_exception(), "A callback of a tween failed ({Owner})",
               owner ? owner->GetType().Name() : "no owner");
  }
  if (!onDone) onDone = std::move(call);
}

void Motion::Jump(bool toEnd) {
  _isBegun = _isAtEnd = toEnd;
  _time = toEnd ? Length() : 0;
}

void Motion::Join(SequenceMotion& sequence) {
  _sequence = &sequence;
  _isPlaying = false;
  // An endless part would give the parts appended after it an infinite start time.
  if (loops < 0) loops = 1;
}

// --- Tweens

void TweenMotion::SetRoundLength(float seconds) {
  _seconds = seconds;
  LengthChanged();
}

void TweenMotion::Move(int64_t round, double at) {
  if (!_target) return;
  if (!std::exchange(_isStarted, true)) _target->Start();
  const float part = _seconds > 0 ? static_cast<float>(at / _seconds) : 1;
  _target->Set(Eased(ease, IsTurned(round) ? 1 - part : part));
}

// --- Sequences

SequenceMotion::~SequenceMotion() {
  // Handles may keep the parts longer than the sequence, so their plain pointers to it are
  // cleared.
  for (const Part& part : _parts) part.motion->_sequence = nullptr;
}

void SequenceMotion::Add(std::shared_ptr<Motion> motion, bool joins) {
  motion->Join(*this);
  _parts.push_back({std::move(motion), joins});
  Arrange();
}

// A joined part shares the start of the last appended one. Appending 0.5, joining 0.8 and
// appending 0.2 gives the starts 0, 0 and 0.8, and a length of 1.0.
void SequenceMotion::Arrange() {
  double start = 0;
  _length = 0;
  for (Part& part : _parts) {
    if (!part.joins) start = _length;
    part.start = start;
    _length = std::max(_length, start + part.motion->Length());
  }
  LengthChanged();
}

void SequenceMotion::KillOf(const AnyRef& owner) {
  Motion::KillOf(owner);
  for (const Part& part : _parts) part.motion->KillOf(owner);
}

void SequenceMotion::Jump(bool toEnd) {
  Motion::Jump(toEnd);
  _round = toEnd ? std::max(loops, 1) - 1 : 0;
  JumpParts(toEnd);
}

void SequenceMotion::JumpParts(bool toEnd) {
  _at = toEnd ? _length : 0;
  for (const Part& part : _parts) part.motion->Jump(toEnd);
}

void SequenceMotion::Move(int64_t round, double at) {
  const uint32_t jumps = _jumps;
  // Finishes skipped rounds one by one, so that even in a long frame the parts reach their ends
  // and make their calls in each round.
  while (_round < round) {
    Follow(IsTurned(_round) ? 0 : _length);
    if (jumps != _jumps) return;
    ++_round;
    if (loopKind == Loop::Restart) JumpParts(false);
  }
  // Going back over whole rounds calls nothing: only the last place counts.
  if (std::exchange(_round, round) > round && loopKind == Loop::Restart) JumpParts(true);
  Follow(IsTurned(round) ? _length - at : at);
}

void SequenceMotion::Follow(double to) {
  const bool isForward = to >= _at;
  _at = to;
  const uint32_t jumps = _jumps;
  for (size_t i = 0; i < _parts.size() && jumps == _jumps; ++i) {
    const Part part = _parts[isForward ? i : _parts.size() - 1 - i];  // copied: callbacks may add parts
    if (!part.motion->IsActive()) continue;
    const double at = to - part.start;
    if (isForward) {
      if (at >= 0 && !part.motion->IsAtEnd() && part.motion->Seek(at)) part.motion->CallDone();
    } else if (part.motion->IsBegun() && at < part.motion->Length()) {
      // The -1 also clears IsBegun and IsAtEnd, so the part can run and call again when the time
      // goes forwards.
      part.motion->Seek(at > 0 ? at : -1);
    }
  }
}

}  // namespace engine::detail
