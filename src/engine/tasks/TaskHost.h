#pragma once

#include <cstdint>
#include <string>
#include <vector>

// The functions for tasks that the frame host and the process call. Not for other code.

namespace engine::tasks {

struct FrameMoment {
  uint64_t number = 0;
  double scaled = 0;  // in seconds
  double real = 0;
};

// Makes the calling thread the main thread.
void ClaimMainThread();

// Step 1: runs the posted functions and the finished delays, up to the time of this call.
void BeginFrame(const FrameMoment& now);
// Step 6: continues the routines whose frame waits are over.
void ResumeFrameWaits();
// Step 13, after drawing: continues the routines that wait for the end of the frame.
void ResumeEndOfFrame();

// Call it after the last frame: cancels all frame waits, and removes the posted functions.
void EndFrames();

// Completes the delays that are due. A thread calls it automatically; tests that set the clock have to call it.
void FireDelays();

// For the end of the process: all waiting delays end with TaskCancelled.
void CancelDelays();
// Ends the worker threads. Returns the names of the jobs that are still running after that time; they aren't stopped.
// Later jobs start new workers.
std::vector<std::string> EndWorkers(double seconds);

}  // namespace engine::tasks
