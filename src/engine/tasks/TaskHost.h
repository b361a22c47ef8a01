#pragma once

#include <cstdint>
#include <string>
#include <vector>

// What the frame host and the process do for tasks; nobody else calls this.

namespace engine::tasks {

struct FrameMoment {
  uint64_t number = 0;
  double scaled = 0;  // seconds
  double real = 0;
};

// The calling thread is the main thread from now on.
void ClaimMainThread();

// Step 1: runs what was posted, and the delays that were due, before this call.
void BeginFrame(const FrameMoment& now);
// Step 6: goes on with the routines whose frame waits are over.
void ResumeFrameWaits();
// Step 13, after drawing.
void ResumeEndOfFrame();

// No frame will come any more: ends who still waits for one, and forgets what was posted.
void EndFrames();

// Completes the delays that are due by the clock. A thread does so in time; who moves the clock by hand calls it.
void FireDelays();

// The end of the process. Whoever awaits a delay gets TaskCancelled.
void CancelDelays();
// Lets the workers end. Gives the names of the jobs that still run after that time; they are left alone. What is posted
// to workers later starts new ones.
std::vector<std::string> EndWorkers(double seconds);

}  // namespace engine::tasks
