#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/tween/Tween.h"

// The implementation of Tween.h and Sequence.h.

namespace engine {
class TweenHost;
}

namespace engine::detail {

class SequenceMotion;

// The state of a tween, shared by its handles: an animation that can be set to any time, forwards and backwards. After
// a delay, it runs in loops. Callbacks may change or end it; running functions then stop.
class Motion {
 public:
  explicit Motion(const RefTarget* owner);
  Motion(const Motion&) = delete;
  Motion& operator=(const Motion&) = delete;
  virtual ~Motion() = default;

  // --- Settings

  Ease ease = Ease::OutQuad;
  float delay = 0;
  int loops = 1;  // -1: endless
  Loop loopKind = Loop::Restart;
  bool isRealTime = false;
  bool isKept = false;
  std::function<void()> onDone;

  double Length() const;  // including all loops and the delay
  virtual double RoundLength() const = 0;
  virtual void SetRoundLength(float seconds) { static_cast<void>(seconds); }
  // Call it after each change of the settings, so that a surrounding sequence can be updated.
  void LengthChanged();

  // --- For motions outside of a sequence

  void Play(bool backwards);
  void Pause() { _isPlaying = false; }
  // Advances the motion by one frame.
  void Advance(double seconds);
  void Complete();
  void Kill();
  // Goes back to the start; continues there if `plays` is set.
  void Rewind(bool plays);
  virtual void KillOf(const AnyRef& owner);

  bool IsActive() const { return _isActive && !IsOrphan(); }
  bool IsPlaying() const { return _isPlaying && IsActive(); }
  bool IsOrphan() const { return _hasOwner && !_owner; }

  // --- For parts of a sequence, which sets their time

  void Join(SequenceMotion& sequence);
  bool IsPart() const { return _sequence; }
  bool IsAtEnd() const { return _isAtEnd; }
  bool IsBegun() const { return _isBegun; }
  // Sets the time; below 0 is before the start. True when the motion has just reached its end.
  bool Seek(double time);
  void CallDone();
  // Sets the state at the start or the end without callbacks, for the next loop.
  virtual void Jump(bool toEnd);

 protected:
  friend class engine::TweenHost;
  friend class SequenceMotion;

  // Sets the position in a loop, from 0 to the loop's length.
  virtual void Move(int64_t round, double at) = 0;
  bool IsTurned(int64_t round) const { return loopKind == Loop::Yoyo && round % 2 == 1; }

  uint32_t _jumps = 0;  // the number of calls that have ended or moved the motion

 private:
  // Runs the motion up to that time, and finishes it at its end.
  void GoTo(double time);

  AnyRef _owner;
  bool _hasOwner;
  bool _isActive = true;
  bool _isPlaying = false;
  bool _isBackwards = false;
  bool _isBegun = false;
  bool _isAtEnd = false;
  bool _isListed = false;  // the host has the motion in its list
  uint64_t _number;        // in the order of creation
  uint64_t _playedIn = 0;  // the frame in which the motion was started
  double _time = 0;
  SequenceMotion* _sequence = nullptr;
};

// Changes one target; without a target, only waits.
class TweenMotion final : public Motion {
 public:
  TweenMotion(const RefTarget* owner, std::unique_ptr<TweenTarget> target, float seconds)
      : Motion(owner), _target(std::move(target)), _seconds(seconds) {}

  double RoundLength() const override { return _seconds; }
  void SetRoundLength(float seconds) override;

 protected:
  void Move(int64_t round, double at) override;

 private:
  std::unique_ptr<TweenTarget> _target;
  bool _isStarted = false;
  float _seconds;
};

class SequenceMotion final : public Motion {
 public:
  using Motion::Motion;
  ~SequenceMotion() override;

  void Add(std::shared_ptr<Motion> motion, bool joins);
  // Calculates the start times of all parts.
  void Arrange();

  double RoundLength() const override { return _length; }
  void KillOf(const AnyRef& owner) override;
  void Jump(bool toEnd) override;

 protected:
  void Move(int64_t round, double at) override;

 private:
  struct Part {
    std::shared_ptr<Motion> motion;
    bool joins;
    double start = 0;
  };

  void Follow(double to);
  void JumpParts(bool toEnd);

  std::vector<Part> _parts;
  double _length = 0;
  int64_t _round = 0;
  double _at = 0;
};

}  // namespace engine::detail
