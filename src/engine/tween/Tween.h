#pragma once

#include <cmath>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/scene/Ref.h"
#include "engine/tween/Ease.h"

namespace engine {

namespace detail {
class Motion;
}

// The change that a tween makes. Tweens for the values of a class are declared beside that class, and use TweenTo; only
// changes of other things than plain values need a class derived from this one.
class TweenTarget {
 public:
  virtual ~TweenTarget() = default;
  // Called before the first Set: stores the current value as the start.
  virtual void Start() = 0;
  // 0 means the start, 1 exactly the end.
  virtual void Set(float factor) = 0;
};

enum class Loop : uint8_t { Restart, Yoyo };
void Describe(TypeBuilder<Loop>& t);

// A change over time. It runs automatically from the next frame on, until it is finished or its owner is destroyed:
//
//   FadeTo(*_group, 0, 0.3f).SetEase(Ease::OutSine).OnDone([this] { SetVisible(false); });
//
// This object is a handle, which may be copied and destroyed while the tween runs on. When the tween is finished, all
// functions do nothing. Main thread only.
class Tween {
 public:
  Tween() = default;
  // Ends without calling OnDone when the owner is destroyed; null for no owner.
  Tween(const RefTarget* owner, std::unique_ptr<TweenTarget> target, float seconds);

  // --- Settings. Set them before the first step

  Tween& SetEase(Ease ease);  // by default OutQuad; sequences have none
  Tween& SetDelay(float seconds);
  Tween& SetLoops(int count, Loop kind = Loop::Restart);  // -1: endless; in a sequence only once instead
  Tween& SetRealTime();                                   // runs during a pause of the game, too
  Tween& OnDone(std::function<void()> f);                 // called at the end; at the start when played backwards
  // When the tween is finished, it can be played again as long as a handle exists.
  Tween& Keep();
  // Replaces the duration without delay and loops, even in a running sequence.
  Tween& SetLength(float seconds);

  // --- Control of a running tween

  void Kill();      // keeps the current values, without callbacks
  void Complete();  // jumps to the end, with all callbacks; an endless tween ends its current loop
  void Pause();
  Tween& Play();  // continues forwards
  Tween& PlayBackwards();
  void Restart();  // restarts with the delay
  void Rewind();   // goes to the start, and stops there

  bool IsActive() const;   // neither finished nor killed
  bool IsPlaying() const;  // active and not paused
  // The whole duration in seconds, including delay and loops; infinite for an endless tween.
  float Duration() const;

 protected:
  friend class Sequence;
  explicit Tween(std::shared_ptr<detail::Motion> motion) : _motion(std::move(motion)) {}

  std::shared_ptr<detail::Motion> _motion;

 private:
  template <class F>
  Tween& Run(F begin);
};

// Kills all tweens of that owner, even those in sequences of other owners.
void KillAll(const RefTarget* owner);
// Calls f after that many seconds.
Tween After(float seconds, std::function<void()> f, const RefTarget* owner = nullptr);

namespace detail {

inline int Between(int from, int to, float factor) {
  return static_cast<int>(std::lround(from + (double{1} * to - from) * factor));
}
template <class T>
T Between(const T& from, const T& to, float factor) {
  return Lerp(from, to, factor);
}

template <class T>
struct TweenedValue final : TweenTarget {
  TweenedValue(std::function<T()> g, std::function<void(T)> s, T t) : get(std::move(g)), set(std::move(s)), to(t) {}
  void Start() override {
    if (!from) from = get();
  }
  void Set(float factor) override { set(factor == 1 ? to : Between(*from, to, factor)); }

  std::function<T()> get;
  std::function<void(T)> set;
  std::optional<T> from;
  T to;
};

}  // namespace detail

// A tween for a float, int, vector or colour.
template <class T>
class ValueTween : public Tween {
 public:
  ValueTween(const RefTarget* owner, std::function<T()> get, std::function<void(T)> set, T to, float seconds)
      : ValueTween(owner, new detail::TweenedValue<T>(std::move(get), std::move(set), to), seconds) {}

  // Sets the value at once and starts there. Otherwise the tween starts at the value that it finds at its first step.
  Tween& From(T value) {
    if (IsActive()) {
      _value->from = value;
      _value->set(value);
    }
    return *this;
  }

 private:
  ValueTween(const RefTarget* owner, detail::TweenedValue<T>* value, float seconds)
      : Tween(owner, std::unique_ptr<TweenTarget>(value), seconds), _value(value) {}

  detail::TweenedValue<T>* _value;  // valid as long as the tween is active
};

// Animates a value that `get` and `set` access:
//
//   ValueTween<float> FadeTo(CanvasGroup& group, float alpha, float seconds) {
//     return TweenTo<float>(&group, [&group] { return group.Alpha(); }, [&group](float a) { group.SetAlpha(a); },
//     alpha,
//                           seconds);
//   }
//
// Neither function is called after the owner's end, so both may refer to it.
template <class T>
ValueTween<T> TweenTo(const RefTarget* owner, std::function<T()> get, std::function<void(T)> set,
                      std::type_identity_t<T> to, float seconds) {
  return ValueTween<T>(owner, std::move(get), std::move(set), to, seconds);
}

}  // namespace engine
