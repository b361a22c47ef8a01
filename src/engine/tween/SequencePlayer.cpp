/*
 * Builds a sequence from a component's described steps and plays it. Steps() makes it at the first
 * use, whichever function that comes from, with one tween for each step, and later calls return
 * the same one. A tween with a target changes its field through a FieldTarget, which reads, blends
 * and writes the field's parts. _isBackwards is set before the sequence starts, because the one
 * end callback reads it to choose the event to raise.
 */
#include "engine/tween/SequencePlayer.h"

#include "engine/anim/AnimatedField.h"
#include "engine/log/Log.h"
#include "engine/scene/ComponentLife.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void SequenceStep::Describe(TypeBuilder<SequenceStep>& t) {
  t.Field("target", &SequenceStep::target);
  t.Field("field", &SequenceStep::field);
  t.Field("to", &SequenceStep::to);
  t.Field("from", &SequenceStep::from);
  t.Field("duration", &SequenceStep::duration);
  t.Field("delay", &SequenceStep::delay);
  t.Field("ease", &SequenceStep::ease);
  t.Field("joins", &SequenceStep::joins);
  t.Field("onDone", &SequenceStep::onDone);
}

void SequencePlayer::Describe(TypeBuilder<SequencePlayer>& t) {
  t.Base<Component>();
  t.Field("steps", &SequencePlayer::_steps);
  t.Field("loops", &SequencePlayer::_loops);
  t.Field("loopKind", &SequencePlayer::_loopKind);
  t.Field("isRealTime", &SequencePlayer::_isRealTime);
  t.Field("onFinished", &SequencePlayer::_onFinished);
  t.Field("onFinishedBackwards", &SequencePlayer::_onFinishedBackwards);
  t.Method("Play", &SequencePlayer::Play);
  t.Method("PlayBackwards", &SequencePlayer::PlayBackwards);
  t.Method("Pause", &SequencePlayer::Pause);
  t.Method("Restart", &SequencePlayer::Restart);
  t.Method("Rewind", &SequencePlayer::Rewind);
  t.Method("Complete", &SequencePlayer::Complete);
}

namespace {

const Logger kLog = Logger::Get("Tweens");

class FieldTarget final : public TweenTarget {
 public:
  FieldTarget(Component& component, const AnimatedField& field, std::optional<FieldParts> from, const FieldParts& to)
      : _component(&component), _field(field), _from(from), _to(to) {}

  void Start() override {
    // A given start value is kept. Otherwise the field is read once, so later loops begin from the
    // same value.
    if (const Component* component = _component.Get(); component && !_from) _from = _field.Read(*component);
  }
  void Set(float factor) override {
    Component* component = _component.Get();
    // The tween is owned by the player, not by this component, which may be gone earlier.
    if (!component) return;
    _field.Write(*component, factor == 1 ? _to : _field.Blend(*_from, _to, factor));
    ComponentLife::Call(*component, "OnAnimated", [&] { component->OnAnimated(); });
  }

 private:
  Ref<Component> _component;
  AnimatedField _field;
  std::optional<FieldParts> _from;
  FieldParts _to;
};

// Returns null when the component has no such field, or the values don't fit it.
std::unique_ptr<TweenTarget> MakeTarget(Component& component, const SequenceStep& step) {
  const std::optional<AnimatedField> field = AnimatedField::Find(component.GetType(), step.field);
  const std::optional<FieldParts> to = field ? field->Parse(step.to) : std::nullopt;
  const std::optional<FieldParts> from = field && !step.from.IsNull() ? field->Parse(step.from) : std::nullopt;
  // A start value that was given but doesn't fit fails too, while a null one is left for Start to
  // read.
  if (!to || (!from && !step.from.IsNull())) return nullptr;
  return std::make_unique<FieldTarget>(component, *field, from, *to);
}

}  // namespace

Sequence& SequencePlayer::Steps() const {
  if (_sequence) return *_sequence;
  auto* self = const_cast<SequencePlayer*>(this);
  // The player is the owner, so the callbacks below, which hold a plain pointer to it, aren't
  // called after its end.
  Sequence& sequence = _sequence.emplace(this);
  // Without Keep, the sequence would be inactive after its first end, and Play would do nothing.
  sequence.Keep().SetLoops(_loops, _loopKind).OnDone([self] {
    (self->_isBackwards ? self->_onFinishedBackwards : self->_onFinished).Raise();
  });
  if (_isRealTime) sequence.SetRealTime();
  for (size_t i = 0; i < _steps.size(); ++i) {
    const SequenceStep& step = _steps[i];
    Component* component = step.target.Get();
    std::unique_ptr<TweenTarget> target = component ? MakeTarget(*component, step) : nullptr;
    if (component && !target)
      kLog.Error("{Object}: step {Step} can't bring {Class}.{Field} to its value", Object().Path(), i,
                 component->GetType().Name(), step.field);
    // Made even without a target, so that the step still takes its time and _tweens has the same
    // indices as _steps.
    Tween& tween = _tweens.emplace_back(this, std::move(target), step.duration);
    tween.SetEase(step.ease).SetDelay(step.delay).OnDone([self, i] { self->_steps[i].onDone.Raise(); });
    if (step.joins) {
      sequence.Join(tween);
    } else {
      sequence.Append(tween);
    }
  }
  return sequence;
}

void SequencePlayer::Play() {
  _isBackwards = false;
  Steps().Play();
}
void SequencePlayer::PlayBackwards() {
  _isBackwards = true;
  Steps().PlayBackwards();
}
void SequencePlayer::Pause() {
  Steps().Pause();
}
void SequencePlayer::Restart() {
  _isBackwards = false;
  Steps().Restart();
}
void SequencePlayer::Rewind() {
  _isBackwards = false;
  Steps().Rewind();
}
void SequencePlayer::Complete() {
  Steps().Complete();
}

float SequencePlayer::Duration() const {
  return Steps().Duration();
}

void SequencePlayer::SetStepLength(size_t step, float seconds) {
  if (step >= _steps.size()) return;
  // Stored first, so that a sequence made by Steps() here already has the new length; SetLength
  // then updates one that was made earlier.
  _steps[step].duration = seconds;
  Steps();
  _tweens[step].SetLength(seconds);
}

}  // namespace engine
