/*
 * Registers the tutorial stages, and the event that reports a completed one, by name with the
 * engine's type system.
 */
#include "meta/guidance/TutorialStage.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void Describe(engine::TypeBuilder<TutorialStage>& t) {
  using enum TutorialStage;
  // The list is kept by hand: a stage added to the enum has no name here until it gets its own
  // Value call.
  t.Value("None", None).Value("CalibrationFinished", CalibrationFinished).Value("TableReached", TableReached);
  t.Value("PistolPickedUp", PistolPickedUp).Value("DoorReached", DoorReached).Value("DoorOpened", DoorOpened);
  t.Value("BotDisconnected", BotDisconnected).Value("Escaped", Escaped);
  t.Value("MoveForwardFinished", MoveForwardFinished).Value("GetCloserToTarget", GetCloserToTarget);
  t.Value("ShownWelcomeMessage1", ShownWelcomeMessage1).Value("ShownWelcomeMessage2", ShownWelcomeMessage2);
  t.Value("LookedAtCube0", LookedAtCube0).Value("LookedAtCube1", LookedAtCube1);
  t.Value("LookedAtCube2", LookedAtCube2).Value("LookedAtCube3", LookedAtCube3);
}

void TutorialStageCompletedEventArgs::Describe(engine::TypeBuilder<TutorialStageCompletedEventArgs>& t) {
  // Base repeats the inheritance from the class declaration, so a change of the base class has to
  // be made in both places.
  t.TypeId("TutorialStageCompletedEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("TutorialStage", &TutorialStageCompletedEventArgs::TutorialStage);
  t.Field("DelayBeforeTrigger", &TutorialStageCompletedEventArgs::DelayBeforeTrigger);
}

}  // namespace meta
