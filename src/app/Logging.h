#pragma once

namespace engine {
class TaskOwner;
}

namespace app {

// Sends the program's log to the console and, once it is ready, to the crash reporter.
void ConfigureLogging(engine::TaskOwner& owner);

}  // namespace app
