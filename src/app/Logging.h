#pragma once

namespace app {

// Sends the program's log to the console and, once that is ready, to the crash reporter. Then says what has started.
void ConfigureLogging();

}  // namespace app
