#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/tween/Tween.h"

// The inner side of Tween.h and Sequence.h.

namespace engine {
class TweenHost;
}

namespace engine::detail {

class SequenceMotion;

// What the handles share: a way through time that can be followed to any place, forwards and backwards. It goes in
// rounds after a delay. Callbacks may do anything to it meanwhile: whoever follows it then stops.
class Motion {
 public:
  explicit Motion(const RefTarget* owner);
  Motion(const Motion&) = delete;
  Motion& operator=(const Motion&) = delete;
  virtual ~Motion() = default;

  // --- Settings

  Ease ease = Ease::OutQuad;
  float delay = 0;
  int loops = 1;  // -1 for ever
  Loop loopKind = Loop::Restart;
  bool isRealTime = false;
  bool isKept = false;
  std::function<void()> onDone;

  double Length() const;  // of all rounds and the delay
  virtual double RoundLength() const = 0;
  virtual void SetRoundLength(float seconds) { static_cast<void>(seconds); }
  // To be called after each change of these: a sequence has to know.
  void LengthChanged();

  // --- By itself

  void Play(bool backwards);
  void Pause() { _isPlaying = false; }
  // One step of the frame.
  void Advance(double seconds);
  void Complete();
  void Kill();
  // To the start; plays on from there or waits.
  void Rewind(bool plays);
  virtual void KillOf(const AnyRef& owner);

  bool IsActive() const { return _isActive && !IsOrphan(); }
  bool IsPlaying() const { return _isPlaying && IsActive(); }
  bool IsOrphan() const { return _hasOwner && !_owner; }

  // --- As part of a sequence, which moves it

  void Join(SequenceMotion& sequence);
  bool IsPart() const { return _sequence; }
  bool IsAtEnd() const { return _isAtEnd; }
  bool IsBegun() const { return _isBegun; }
  // Goes to that time; below 0 is before the start. True when it reached its end just now.
  bool Seek(double time);
  void CallDone();
  // As if it had been at its start or end all along: for the next round.
  virtual void Jump(bool toEnd);

 protected:
  friend class engine::TweenHost;
  friend class SequenceMotion;

  // To a place in a round, 0 to its length.
  virtual void Move(int64_t round, double at) = 0;
  bool IsTurned(int64_t round) const { return loopKind == Loop::Yoyo && round % 2 == 1; }

  uint32_t _jumps = 0;  // calls that ended or moved it, whoever was following it

 private:
  // As far as that; ends there when it is the last place of the way.
  void GoTo(double time);

  AnyRef _owner;
  bool _hasOwner;
  bool _isActive = true;
  bool _isPlaying = false;
  bool _isBackwards = false;
  bool _isBegun = false;
  bool _isAtEnd = false;
  bool _isListed = false;  // by the host
  uint64_t _number;        // in the order of creation
  uint64_t _playedIn = 0;  // the frame in which it was started
  double _time = 0;
  SequenceMotion* _sequence = nullptr;
};

// Changes one target, or only takes its time.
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
  // Works out anew when each part begins.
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
