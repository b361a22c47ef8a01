#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/EventList.h"
#include "engine/tween/Sequence.h"

namespace engine {

// One step of a SequencePlayer: brings a described field of a component to a value, or without target just waits. Then
// it raises its event.
struct SequenceStep {
  ENGINE_RECORD(SequenceStep)
  Ref<Component> target;
  std::string field;   // "alpha", "color", "scale"; "_settings.FogColor" reaches into records
  AnyValue to;         // a number, true or false, a list of numbers, a colour as text
  AnyValue from;       // null: the value that the field has when the step is played first
  float duration = 0;  // seconds
  float delay = 0;     // before it
  Ease ease = Ease::OutQuad;
  bool joins = false;  // runs together with the step before
  EventList onDone;    // not when played backwards
};

// An animation of a screen, written in its template:
//
//   { "type": "SequencePlayer", "steps": [
//       {"target": {"ref": "group"}, "field": "alpha", "from": 0, "to": 1, "duration": 0.3},
//       {"target": {"ref": "icon"}, "field": "scale", "to": [1.2, 1.2, 1], "duration": 0.3, "joins": true},
//       {"duration": 2} ],
//     "onFinished": [ {"ref": "view", "call": "EnterAnimationFinished"} ] }
class SequencePlayer final : public Component {
 public:
  ENGINE_TYPE(SequencePlayer)

  void Play();           // goes on, forwards; from the start when it was at its end
  void PlayBackwards();  // from where it is
  void Pause();
  void Restart();
  void Rewind();    // to its start, and waits there
  void Complete();  // jumps to the end of its way, with all events
  bool IsPlaying() const { return _sequence && _sequence->IsPlaying(); }
  float Duration() const;

  // Steps are counted from 0; others than there are do nothing.
  void SetStepLength(size_t step, float seconds);

  EventList& Finished() { return _onFinished; }                    // reached its end
  EventList& FinishedBackwards() { return _onFinishedBackwards; }  // reached its start, played backwards

 private:
  // Made when first needed.
  Sequence& Steps() const;

  std::vector<SequenceStep> _steps;
  int _loops = 1;  // -1 for ever
  Loop _loopKind = Loop::Restart;
  bool _isRealTime = false;
  EventList _onFinished;
  EventList _onFinishedBackwards;
  bool _isBackwards = false;
  mutable std::optional<Sequence> _sequence;
  mutable std::vector<Tween> _tweens;  // of the steps
};

}  // namespace engine
