#include "engine/tween/SequencePlayer.h"

#include "engine/anim/AnimatedField.h"
#include "engine/log/Log.h"
#include "engine/math/Rotation.h"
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

const Logger logger = Logger::Get("Tweens");

// What a template writes for a field's value.
FieldParts PartsOf(const AnyValue& value, size_t count) {
  FieldParts parts{};
  if (const std::string* text = value.AsText()) {
    const Color color = Color::Parse(*text).value_or(Color());
    return {color.r, color.g, color.b, color.a};
  }
  const AnyValue::List* list = value.AsList();
  if (!list) return {static_cast<float>(value.AsDouble().value_or(value.AsBool().value_or(false)))};
  for (size_t i = 0; i < std::min(list->size(), parts.size()); ++i)
    parts[i] = static_cast<float>((*list)[i].AsDouble().value_or(0));
  if (list->size() == 3 && count == 4) {
    const Quat rotation = Quat::Euler(parts[0], parts[1], parts[2]);
    return {rotation.x, rotation.y, rotation.z, rotation.w};
  }
  return parts;
}

class FieldTarget final : public TweenTarget {
 public:
  FieldTarget(Component& component, const AnimatedField& field, const SequenceStep& step)
      : _component(&component), _field(field), _to(PartsOf(step.to, field.PartCount())) {
    if (!step.from.IsNull()) _from = PartsOf(step.from, field.PartCount());
  }

  void Start() override {
    if (const Component* component = _component.Get(); component && !_from) _from = _field.Read(*component);
  }
  void Set(float factor) override {
    Component* component = _component.Get();
    if (!component) return;
    FieldParts parts = _to;
    if (factor != 1)
      for (size_t i = 0; i < parts.size(); ++i) parts[i] = Lerp((*_from)[i], _to[i], factor);
    _field.Write(*component, parts);
    ComponentLife::Call(*component, "OnAnimated", [&] { component->OnAnimated(); });
  }

 private:
  Ref<Component> _component;
  AnimatedField _field;
  std::optional<FieldParts> _from;
  FieldParts _to;
};

}  // namespace

Sequence& SequencePlayer::Steps() const {
  if (!_tweens.empty() || _steps.empty()) return _sequence;
  auto* self = const_cast<SequencePlayer*>(this);
  _sequence = Sequence(this);
  _sequence.Keep().SetLoops(_loops, _loopKind).OnDone([self] {
    (self->_isBackwards ? self->_onFinishedBackwards : self->_onFinished).Raise();
  });
  if (_isRealTime) _sequence.SetRealTime();
  for (size_t i = 0; i < _steps.size(); ++i) {
    const SequenceStep& step = _steps[i];
    std::unique_ptr<TweenTarget> target;
    if (Component* component = step.target.Get()) {
      if (const auto field = AnimatedField::Find(component->GetType(), step.field)) {
        target = std::make_unique<FieldTarget>(*component, *field, step);
      } else {
        logger.Error("{Object}: step {Step} can't move {Class}.{Field}", Object().Path(), i,
                     component->GetType().Name(), step.field);
      }
    }
    Tween& tween = _tweens.emplace_back(this, std::move(target), step.duration);
    tween.SetEase(step.ease).SetDelay(step.delay).OnDone([self, i] { self->_steps[i].onDone.Raise(); });
    if (step.joins) {
      _sequence.Join(tween);
    } else {
      _sequence.Append(tween);
    }
  }
  return _sequence;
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
  _sequence.Pause();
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
  _steps[step].duration = seconds;
  Steps();
  _tweens[step].SetLength(seconds);
}

}  // namespace engine
