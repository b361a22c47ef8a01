/*
 * Defines the stages of the tutorial and the event that carries a completed stage together with a
 * delay.
 */
#pragma once

#include <cstdint>

#include "core/events/GameEventArgs.h"

namespace meta {

// The stages of the tutorial that its quest reports.
enum class TutorialStage : int32_t {
  // The numbers are written out, so a stage inserted in between doesn't shift the others.
  None = 0,
  CalibrationFinished = 1,
  TableReached = 2,
  PistolPickedUp = 3,
  DoorReached = 4,
  DoorOpened = 5,
  BotDisconnected = 6,
  Escaped = 7,
  MoveForwardFinished = 8,
  GetCloserToTarget = 9,
  ShownWelcomeMessage1 = 10,
  ShownWelcomeMessage2 = 11,
  LookedAtCube0 = 12,
  LookedAtCube1 = 13,
  LookedAtCube2 = 14,
  LookedAtCube3 = 15
};
void Describe(engine::TypeBuilder<TutorialStage>& t);

class TutorialStageCompletedEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(TutorialStageCompletedEventArgs)
  TutorialStageCompletedEventArgs() = default;
  TutorialStageCompletedEventArgs(meta::TutorialStage tutorialStage, float delayBeforeTrigger)
      : TutorialStage(tutorialStage), DelayBeforeTrigger(delayBeforeTrigger) {}

  // The member has the same name as its type, so the type needs the meta:: qualifier inside this
  // class.
  meta::TutorialStage TutorialStage = meta::TutorialStage::None;
  float DelayBeforeTrigger = 0;  // seconds; only used in design data
};

}  // namespace meta
