#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/EventList.h"
#include "engine/tween/Sequence.h"

namespace engine {

// One step of a SequencePlayer: animates a described field of a component to a value, or only waits if there is no
// target. Then raises its event.
struct SequenceStep {
  ENGINE_RECORD(SequenceStep)
  Ref<Component> target;
  std::string field;   // "alpha", "color", "scale"; "_settings.FogColor" means a field in a record
  AnyValue to;         // a number, true or false, a list of numbers, a colour as text
  AnyValue from;       // null: the field's value when the step first starts
  float duration = 0;  // in seconds
  float delay = 0;     // before the step, in seconds
  Ease ease = Ease::OutQuad;
  bool joins = false;  // runs at the same time as the previous step
  EventList onDone;    // not raised when played backwards
};

// An animation of a screen, described in its template:
//
//   { "type": "SequencePlayer", "steps": [
//       {"target": {"ref": "group"}, "field": "alpha", "from": 0, "to": 1, "duration": 0.3},
//       {"target": {"ref": "icon"}, "field": "scale", "to": [1.2, 1.2, 1], "duration": 0.3, "joins": true},
//       {"duration": 2} ],
//     "onFinished": [ {"ref": "view", "call": "EnterAnimationFinished"} ] }
class SequencePlayer final : public Component {
 public:
  ENGINE_TYPE(SequencePlayer)

  void Play();           // continues forwards; restarts if it was at its end
  void PlayBackwards();  // from the current position
  void Pause();
  void Restart();
  void Rewind();    // goes to its start, and stops there
  void Complete();  // jumps to the end and raises all events
  bool IsPlaying() const { return _sequence && _sequence->IsPlaying(); }
  float Duration() const;

  // The index of the first step is 0. Does nothing for an invalid index.
  void SetStepLength(size_t step, float seconds);

  EventList& Finished() { return _onFinished; }                    // raised at the end
  EventList& FinishedBackwards() { return _onFinishedBackwards; }  // raised at the start, when played backwards

 private:
  // Makes the sequence at the first call.
  Sequence& Steps() const;

  std::vector<SequenceStep> _steps;
  int _loops = 1;  // -1: endless
  Loop _loopKind = Loop::Restart;
  bool _isRealTime = false;
  EventList _onFinished;
  EventList _onFinishedBackwards;
  bool _isBackwards = false;
  mutable std::optional<Sequence> _sequence;
  mutable std::vector<Tween> _tweens;  // one for each step
};

}  // namespace engine
